#!/usr/bin/python3
"""Contact sheets of all that art/ makes, for a look at everything at once: art/sheets/*.webp.

    sheets.py [bodies] [clips] [sprites]        sprites need the pictures of a build

A new clip, head or icon belongs on them: draw them again with it."""
import os, struct, subprocess, sys
from multiprocessing import Pool
from pathlib import Path

from PIL import Image, ImageDraw, ImageFont

HERE = Path(__file__).resolve().parent
sys.path.insert(0, str(HERE / 'body'))
import export, show, strips

GAME, OUT = HERE.parent, HERE / 'sheets'
BUILD = Path(os.environ.get('BUILD', GAME / 'build'))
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


def moments(name):
    return strips.strip(name, 40, show.MEN[3], moments=5, width=378, height=146, fine=2)


def clips():
    """Every clip at five moments, with the ball."""
    names = sorted(export.all_clips())
    with Pool(4) as pool: sheet('clips', list(zip(names, pool.map(moments, names, 1))), 5, 384, 148)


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
