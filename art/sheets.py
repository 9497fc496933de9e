#!/usr/bin/python3
"""Contact sheets of all that art/ makes, for a look at everything at once: art/sheets/*.webp.

    sheets.py [bodies] [clips] [sprites]        needs `show` and the pictures of a build, and what `make` left in art/build

A new clip, head or icon belongs on them: draw them again with it."""
import json, os, struct, subprocess, sys, tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

from PIL import Image, ImageDraw, ImageFont

HERE = Path(__file__).resolve().parent
GAME, OUT = HERE.parent, HERE / 'sheets'
BUILD = Path(os.environ.get('BUILD', GAME / 'build'))
PLAYERS = GAME / 'assets/baked/players'
FONT = ImageFont.truetype('/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf', 11)
NAVY = (14, 22, 52)


def sheet(name, cells, columns, width, height):
    """Pictures with their names below, row by row."""
    rows = -(-len(cells) // columns)
    whole = Image.new('RGB', (columns * width, rows * (height + 16)), NAVY)
    pen = ImageDraw.Draw(whole)
    for i, (label, picture) in enumerate(cells):
        x, y = i % columns * width, i // columns * (height + 16)
        picture.thumbnail((width - 6, height - 2))
        whole.paste(picture, (x + (width - picture.width) // 2, y + (height - picture.height) // 2), picture.convert('RGBA'))
        pen.text((x + width / 2, y + height), label, (190, 202, 235), FONT, anchor='ma')
    whole.save(OUT / (name + '.webp'), quality=72, method=6)


def bodies():
    """Heads, hair, beards and glasses, all dresses, and men of the three heights."""
    subprocess.run([HERE / 'body/show.py', 'faces', 'hair', 'kits', 'team'], check=True)
    parts = [Image.open(HERE / f'body/{part}.jpg') for part in ('players', 'faces', 'hair', 'kits')]
    parts = [part.resize((1600, round(part.height * 1600 / part.width))) for part in parts]
    whole = Image.new('RGB', (1600, sum(part.height for part in parts)))
    y = 0
    for part in parts:
        whole.paste(part, (0, y))
        y += part.height
    whole.save(OUT / 'bodies.webp', quality=72, method=6)
    for part in 'faces', 'hair', 'kits': (HERE / f'body/{part}.jpg').unlink()


def clips():
    """Every clip at five moments."""
    file = (HERE / 'build/body/clips.glb').read_bytes()
    names = sorted(clip['name'] for clip in json.loads(file[20:20 + struct.unpack('<I', file[12:16])[0]])['animations'])
    skin = PLAYERS / 'skin-212.webp'
    slots = 'skin', 'shoulder', 'leg.L', 'shin.L', 'leg.R', 'shin.R', 'arm.L', 'forearm.L', 'arm.R', 'forearm.R', 'face'
    dress = [f'{slot}={skin}' for slot in slots] + [f'shirt={PLAYERS}/kit-01-home.webp', f'shoe={PLAYERS}/shoe-1.webp', f'emblem={PLAYERS}/emblem-01.webp', f'number={PLAYERS}/kit-01-home.webp', f'eye={skin}']
    with tempfile.TemporaryDirectory() as folder:
        def picture(name):
            to = f'{folder}/{name.replace("/", " ")}.png'
            subprocess.run([next(BUILD.rglob('tools/bake/show')), PLAYERS / 'player.model', to, 'body.court', 'head21.court', 'shoes1.court', *dress, f'clip={PLAYERS}/player.clips:{name}', 'yaw=140', 'pitch=10', 'size=260', 'moments=5'], check=True)
            return name, Image.open(to).convert('RGB')
        with ThreadPoolExecutor(3) as pool: cells = list(pool.map(picture, names))
    sheet('clips', cells, 6, 320, 108)


def sprites():
    """All that screens call by name, as tools/pictures baked it, and every player's card."""
    folder = BUILD / 'assets/pictures'
    data, at = (folder / 'pictures').read_bytes(), 0

    def take(form):
        nonlocal at
        at += struct.calcsize(form)
        return struct.unpack_from(form, data, at - struct.calcsize(form))
    text = lambda: take('<%ds' % take('<B')[0])[0].decode()
    text()
    wide, high, _, count = take('<4I')
    atlas = Image.frombytes('RGBa', (wide, high), (folder / 'atlas').read_bytes()[:wide * high * 4]).convert('RGBA')
    cells = []
    for _ in range(count):
        name, _, (x, y, width, height, *_), own = text(), take('<2f'), take('<8H'), text()
        cells.append((name.split('/')[-1][:17], atlas.crop((x, y, x + width, y + height)) if width else Image.open(folder / own)))
    sheet('sprites', sorted(cells, key=lambda cell: cell[0]), 18, 96, 80)
    cards = sorted((GAME / 'assets/baked/portraits').glob('*.webp'), key=lambda path: path.stem.zfill(12))
    sheet('portraits', [(path.stem, Image.open(path)) for path in cards], 24, 80, 94)


if __name__ == '__main__':
    OUT.mkdir(exist_ok=True)
    for part in sys.argv[1:] or ('bodies', 'clips', 'sprites'): globals()[part]()
