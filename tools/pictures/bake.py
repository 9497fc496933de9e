#!/usr/bin/python3
"""Makes the pictures that screens call by name ready to load.

    bake.py FOLDER

Icons lie in assets/pictures/icons, drawings and photographs in assets/pictures; a drawing's width and height say how
large it is at most on a screen 1080 units wide. Emblems and small pictures of buildings, hats and cups are made by art/.
Small pictures go into one atlas, large ones become files that the game loads when it needs them.
engine/graphics/Pictures.cpp reads both.
"""
import base64
import io
import re
import shutil
import struct
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from typing import NamedTuple

import numpy
from PIL import Image, ImageFilter

HERE = Path(__file__).resolve().parent
ASSETS = HERE.parent.parent / "assets"
ICONS = ASSETS / "pictures/icons"
ICON = 96        # pixels of an icon in the atlas; where it is drawn larger, its own file takes over
LARGE = 320      # the same for an icon's own file, if it is a drawing
SHADE = 24       # the same for its shadow, which reaches beyond it by a quarter at each side
EMBLEM = 128     # an emblem is larger: who founds a club sees thirty of them at once, all from the atlas
SHARPER = 4 / 3  # drawings have more pixels than units: most phones do, too
SMALL = 136      # units; what is larger gets a file of its own
PAD = 4          # empty pixels around each picture, so that its smaller copies do not mix with the next one
WIDE, LEVELS = 2048, 5


class Entry(NamedTuple):
    """What the game knows of a picture."""
    name: str
    width: float         # in units
    height: float
    key: str = ""        # in the atlas
    shade: str = ""      # its shadow, there too
    file: str = ""       # of its own


# ---------------------------------------------------------------- icons

def open_icon(name):
    """An icon, or a club's emblem by its file's name."""
    for path in (ICONS / f"{name}.webp", ASSETS / "baked/players" / f"{name}.webp"):
        if path.exists():
            return Image.open(path).convert("RGBA")
    if not (ICONS / f"{name}.svg").exists():
        sys.exit(f"{ICONS} has no {name}")
    return draw((ICONS / f"{name}.svg").read_text(), LARGE, LARGE)


def shade_of(icon):
    """The soft shadow below an icon: white, to be coloured when it is drawn."""
    whole = Image.new("L", (SHADE * 12, SHADE * 12))
    whole.paste(icon.getchannel("A").resize((SHADE * 8, SHADE * 8)), (SHADE * 2, SHADE * 2))
    alpha = whole.filter(ImageFilter.GaussianBlur(SHADE * 8 * 0.055)).resize((SHADE * 3 // 2, SHADE * 3 // 2), Image.BOX)
    return numpy.repeat(numpy.asarray(alpha, dtype=numpy.float32)[..., None], 4, axis=2)


# ---------------------------------------------------------------- pixels

def size_of(drawing):
    return [float(re.search(rf'<svg [^>]*\b{side}="([\d.]+)"', drawing)[1]) for side in ("width", "height")]


def draw(text, width, height):
    """An SVG as a picture; `icon:ball` in it stands for that icon."""
    def embedded(match):
        data = io.BytesIO()
        open_icon(match[1]).save(data, "PNG")
        return "data:image/png;base64," + base64.b64encode(data.getvalue()).decode()
    text = re.sub(r"icon:([\w-]+)", embedded, text)
    done = subprocess.run(["rsvg-convert", "-w", str(width), "-h", str(height), "--unlimited"], input=text.encode(), capture_output=True, check=True)
    return Image.open(io.BytesIO(done.stdout)).convert("RGBA")


def premultiplied(picture):
    pixels = numpy.asarray(picture.convert("RGBA"), dtype=numpy.float32)
    return numpy.concatenate([pixels[..., :3] * pixels[..., 3:] / 255, pixels[..., 3:]], axis=2)


def resized(pixels, width, height):
    parts = [Image.fromarray(pixels[..., part]).resize((width, height), Image.LANCZOS) for part in range(4)]
    return numpy.clip(numpy.stack([numpy.asarray(part) for part in parts], axis=2), 0, 255)


def shrunk(picture, size=ICON):
    return resized(premultiplied(picture), size, size)


# ---------------------------------------------------------------- what becomes of each kind

class Bakery:
    def __init__(self, folder):
        self.folder = folder
        self.kept = (folder / "done").exists()     # what is there can stay unless it is older than its drawing
        self.small = {}                            # what goes into the atlas, by key

    def all(self):
        drawings, emblems = (ASSETS / "pictures").glob("*.svg"), (ASSETS / "baked/players").glob("emblem-*.webp")
        photographs = [path for place in ("pictures", "baked/thumbs") for path in sorted((ASSETS / place).glob("*.webp"))]
        entries = []
        with ThreadPoolExecutor(4) as pool:
            for make, things in ((self.icon, sorted({path.stem for path in ICONS.iterdir()})), (self.drawing, sorted(drawings)), (self.emblem, sorted(emblems)), (self.photograph, photographs)):
                entries += pool.map(make, things)
        return list({entry.name: entry for entry in entries}.values())     # a drawing comes before an icon of the same name

    def icon(self, name):
        picture, file, key = open_icon(name), f"icon-{name}.webp", f"icon {name}"
        if (ICONS / f"{name}.webp").exists():
            shutil.copy(ICONS / f"{name}.webp", self.folder / file)
        else:
            picture.save(self.folder / file, quality=92, method=1)
        self.small[key], self.small[key + " shade"] = shrunk(picture), shade_of(picture)
        return Entry(name, ICON, ICON, key, key + " shade", file)

    def drawing(self, path):
        text, name, file = path.read_text(), path.stem, self.folder / f"{path.stem}.webp"
        width, height = size_of(text)
        if max(width, height) <= SMALL:
            self.small[name] = premultiplied(draw(text, round(width * SHARPER), round(height * SHARPER)))
            return Entry(name, width, height, key=name)
        shown = [icon for name in re.findall(r"icon:([\w-]+)", text) for place in (ICONS, ASSETS / "baked/players") for icon in place.glob(f"{name}.*")]
        changed = max(source.stat().st_mtime for source in (path, Path(__file__), *shown))
        if not self.kept or not file.exists() or file.stat().st_mtime <= changed:
            draw(text, round(width), round(height)).save(file, quality=92, method=1)
        return Entry(name, width, height, file=file.name)

    def emblem(self, path):
        self.small[path.stem] = shrunk(Image.open(path), EMBLEM)
        shutil.copy(path, self.folder)
        return Entry("emblems/" + path.stem, ICON, ICON, key=path.stem, file=path.name)

    def photograph(self, path):
        shutil.copy(path, self.folder)
        return Entry(path.stem, *Image.open(path).size, file=path.name)


# ---------------------------------------------------------------- writing

def pack(pictures):
    """Rows of pictures, high ones first. Returns the page and where each picture lies."""
    places, x, y, high = {}, 0, 0, 0
    step = 8  # so that smaller copies begin on whole pixels
    for key, pixels in sorted(pictures.items(), key=lambda item: (-item[1].shape[0], item[0])):
        height, width = (-(-(n + 2 * PAD) // step) * step for n in pixels.shape[:2])
        if x + width > WIDE:
            x, y, high = 0, y + high, 0
        places[key] = (x + PAD, y + PAD, pixels.shape[1], pixels.shape[0])
        x, high = x + width, max(high, height)
    page = numpy.zeros((-(-(y + high) // 64) * 64, WIDE, 4), numpy.float32)
    for key, (left, top, width, height) in places.items():
        page[top:top + height, left:left + width] = pictures[key]
    return page, places


def for_narrow_screens(page):
    """With three quarters of the pixels across, which are enough up to 800."""
    return resized(page, page.shape[1] * 3 // 4, page.shape[0] * 3 // 4)


def write_atlas(path, page):
    """The page, and copies of it, each half as large as the one before."""
    with open(path, "wb") as file:
        for level in range(LEVELS):
            if level:
                page = page.reshape(page.shape[0] // 2, 2, page.shape[1] // 2, 2, 4).mean(axis=(1, 3))
            file.write((page + 0.5).astype(numpy.uint8).tobytes())


def write_list(path, entries, places, height):
    text = lambda value: bytes([len(value)]) + value.encode()
    nowhere = (0,) * 4
    with open(path, "wb") as file:
        file.write(text("pictures 1") + struct.pack("<4I", WIDE, height, LEVELS, len(entries)))
        for entry in entries:
            file.write(text(entry.name) + struct.pack("<2f", entry.width, entry.height))
            file.write(struct.pack("<8H", *places.get(entry.key, nowhere), *places.get(entry.shade, nowhere)) + text(entry.file))


def bake(folder):
    folder.mkdir(parents=True, exist_ok=True)
    bakery, done = Bakery(folder), folder / "done"
    entries = bakery.all()
    page, places = pack(bakery.small)
    write_atlas(folder / "atlas", page)
    write_atlas(folder / "atlas-narrow", for_narrow_screens(page))
    write_list(folder / "pictures", entries, places, page.shape[0])
    print(f"{len(entries)} pictures, the atlas is {WIDE} x {page.shape[0]}")
    done.touch()


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    bake(Path(sys.argv[1]))
