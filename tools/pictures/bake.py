#!/usr/bin/python3
"""Makes the pictures that screens call by name ready to load.

    bake.py FOLDER

Icons come from an npm package: kit.xml names those that the game shows. Drawings and photographs lie in
assets/pictures; a drawing's width and height say how large it is at most on a screen 1080 units wide. Emblems and small
pictures of buildings, hats and cups are made by art/. Small pictures go into one atlas, large ones become files that the
game loads when it needs them. engine/graphics/Pictures.cpp reads both.
"""
import base64, io, re, shutil, struct, subprocess, sys, xml.etree.ElementTree as xml
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import numpy
from PIL import Image, ImageFilter

HERE = Path(__file__).resolve().parent
ASSETS = HERE.parent.parent / 'assets'
ICON = 96        # pixels of an icon in the atlas; where it is drawn larger, its own file takes over
SHADE = 24       # the same for its shadow, which reaches beyond it by a quarter at each side
SHARPER = 4 / 3  # drawings have more pixels than units: most phones do, too
SMALL = 136      # units; what is larger gets a file of its own
PAD = 4          # empty pixels around each picture, so that its smaller copies do not mix with the next one
WIDE, LEVELS = 2048, 5


def fetch_icons(folder):
    """The package as its lock file pins it; False when it can't be had."""
    lock = folder / 'package-lock.json'
    if (folder / 'done').exists() and lock.read_bytes() == (HERE / lock.name).read_bytes(): return True
    for name in ('package.json', 'package-lock.json'): shutil.copy(HERE / name, folder)
    done = subprocess.run(['npm', 'ci', '--ignore-scripts', '--no-audit', '--no-fund', '--prefer-offline', '--fetch-retries=0'], cwd=folder, capture_output=True, text=True)
    if done.returncode: print(done.stderr.strip().split('\n')[0], file=sys.stderr)
    return done.returncode == 0


def stand_in(name):
    """A plain disc, of another colour for each name."""
    hue = sum(map(ord, name)) * 37 % 255
    picture = Image.new('HSV', (256, 256), (hue, 130, 200)).convert('RGBA')
    mask = Image.new('L', (1024, 1024))
    from PIL import ImageDraw
    ImageDraw.Draw(mask).ellipse((60, 60, 964, 964), fill=255)
    picture.putalpha(mask.resize((256, 256), Image.LANCZOS))
    return picture


def size_of(drawing):
    return [float(re.search(rf'<svg [^>]*\b{side}="([\d.]+)"', drawing)[1]) for side in ('width', 'height')]


def draw(text, width, height, icon):
    """An SVG as a picture; `icon:1f3c0` in it stands for that picture of the package."""
    def embedded(match):
        data = io.BytesIO()
        icon(match[1]).save(data, 'PNG')
        return 'data:image/png;base64,' + base64.b64encode(data.getvalue()).decode()
    text = re.sub(r'icon:([\w-]+)', embedded, text)
    done = subprocess.run(['rsvg-convert', '-w', str(width), '-h', str(height), '--unlimited'], input=text.encode(), capture_output=True, check=True)
    return Image.open(io.BytesIO(done.stdout)).convert('RGBA')


def premultiplied(picture):
    pixels = numpy.asarray(picture.convert('RGBA'), dtype=numpy.float32)
    return numpy.concatenate([pixels[..., :3] * pixels[..., 3:] / 255, pixels[..., 3:]], axis=2)


def shrunk(pixels, size):
    parts = [Image.fromarray(pixels[..., part]).resize((size, size), Image.LANCZOS) for part in range(4)]
    return numpy.clip(numpy.stack([numpy.asarray(part) for part in parts], axis=2), 0, 255)


def shade_of(icon):
    """The soft shadow below an icon: white, to be coloured when it is drawn."""
    whole = Image.new('L', (SHADE * 12, SHADE * 12))
    whole.paste(icon.getchannel('A').resize((SHADE * 8, SHADE * 8)), (SHADE * 2, SHADE * 2))
    alpha = whole.filter(ImageFilter.GaussianBlur(SHADE * 8 * 0.055)).resize((SHADE * 3 // 2, SHADE * 3 // 2), Image.BOX)
    return numpy.repeat(numpy.asarray(alpha, dtype=numpy.float32)[..., None], 4, axis=2)


def pack(pictures):
    """Rows of pictures, high ones first. Returns the page and where each picture lies."""
    places, x, y, high = {}, 0, 0, 0
    step = 8  # so that smaller copies begin on whole pixels
    for key, pixels in sorted(pictures.items(), key=lambda item: -item[1].shape[0]):
        height, width = (-(-(n + 2 * PAD) // step) * step for n in pixels.shape[:2])
        if x + width > WIDE: x, y, high = 0, y + high, 0
        places[key] = (x + PAD, y + PAD, pixels.shape[1], pixels.shape[0])
        x, high = x + width, max(high, height)
    page = numpy.zeros((-(-(y + high) // 16) * 16, WIDE, 4), numpy.float32)
    for key, (left, top, width, height) in places.items(): page[top:top + height, left:left + width] = pictures[key]
    return page, places


def bake(folder):
    folder.mkdir(parents=True, exist_ok=True)
    done = folder / 'done'
    kept = done.exists()  # what is there can stay unless it is older than its drawing
    whole = fetch_icons(folder)
    if not whole: print('The icons can\'t be fetched from the npm registry: plain discs take their places until the next build.', file=sys.stderr)
    package = folder / 'node_modules/@lobehub/fluent-emoji-3d/assets'

    def icon(code):
        path = package / (code + '.webp')
        if path.exists(): return Image.open(path).convert('RGBA')
        if whole: sys.exit(f'The icon package has no picture {code}')
        return stand_in(code)

    def keep(picture, code):
        path = package / (code + '.webp')
        if path.exists(): shutil.copy(path, folder / f'icon-{code}.webp')
        else: picture.save(folder / f'icon-{code}.webp')

    small, entries = {}, []  # entries: name, units wide and high, key in the atlas, key of the shadow, file
    codes = {}
    for node in xml.parse(ASSETS / 'screens/kit.xml').getroot().iter('Icons'): codes.update(node.attrib)
    for code in set(codes.values()):
        picture = icon(code)
        keep(picture, code)
        small[code] = shrunk(premultiplied(picture), ICON)
        small[code + ' shade'] = shade_of(picture)
    entries += [(name, ICON, ICON, code, code + ' shade', f'icon-{code}.webp') for name, code in codes.items()]

    def drawing(path):
        text, file = path.read_text(), folder / (path.stem + '.webp')
        width, height = size_of(text)
        if max(width, height) <= SMALL:
            small[path.stem] = premultiplied(draw(text, round(width * SHARPER), round(height * SHARPER), icon))
            return path.stem, width, height, path.stem, '', ''
        if not (kept and file.exists() and file.stat().st_mtime > max(path.stat().st_mtime, Path(__file__).stat().st_mtime)):
            draw(text, round(width), round(height), icon).save(file, quality=92, method=1)
        return path.stem, width, height, '', '', file.name

    def emblem(path):
        small[path.stem] = shrunk(premultiplied(Image.open(path)), ICON)
        shutil.copy(path, folder)
        return 'emblems/' + path.stem, ICON, ICON, path.stem, '', path.name

    def photograph(path):
        shutil.copy(path, folder)
        width, height = Image.open(path).size
        return path.stem, width, height, '', '', path.name

    with ThreadPoolExecutor(4) as pool:
        entries += pool.map(drawing, sorted((ASSETS / 'pictures').glob('*.svg')))
        entries += pool.map(emblem, sorted((ASSETS / 'baked/players').glob('emblem-*.webp')))
        for place in 'pictures', 'baked/thumbs': entries += pool.map(photograph, sorted((ASSETS / place).glob('*.webp')))

    entries = {entry[0]: entry for entry in entries}.values()  # a drawing comes before an icon of the same name
    page, places = pack(small)
    with open(folder / 'atlas', 'wb') as file:
        level = page
        for smaller in range(LEVELS):
            if smaller: level = level.reshape(level.shape[0] // 2, 2, level.shape[1] // 2, 2, 4).mean(axis=(1, 3))
            file.write((level + 0.5).astype(numpy.uint8).tobytes())

    def text(value): return bytes([len(value)]) + value.encode()
    with open(folder / 'pictures', 'wb') as file:
        file.write(text('pictures 1') + struct.pack('<4I', WIDE, page.shape[0], LEVELS, len(entries)))
        for name, width, height, key, shade, own in entries:
            file.write(text(name) + struct.pack('<2f', width, height) + struct.pack('<8H', *places.get(key, (0,) * 4), *places.get(shade, (0,) * 4)) + text(own))
    print(f'{len(entries)} pictures, the atlas is {WIDE} x {page.shape[0]}')
    if whole: done.touch()
    else: done.unlink(missing_ok=True)


if __name__ == '__main__':
    if len(sys.argv) != 2: sys.exit(__doc__)
    bake(Path(sys.argv[1]))
