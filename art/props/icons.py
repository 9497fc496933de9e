"""Photographs the game's icons: blender -b --python icons.py -- [part of all, such as 0/2] [name,name…] [draft]

icon_goods.py, icon_things.py and icon_honours.py build them, icon_stage.py has the shapes, the light and the dark rim.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
import icon_goods
import icon_honours
import icon_things
from icon_parts import ICONS

OUT = os.path.join(HERE, "../../assets/pictures/icons")


if __name__ == "__main__":
    a = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    draft, a = "draft" in a, [word for word in a if word != "draft"]
    part, of = (int(v) for v in a[0].split("/")) if a and "/" in a[0] else (0, 1)
    names = a[-1].split(",") if a and "/" not in a[-1] else list(ICONS)
    os.makedirs(OUT, exist_ok=True)
    for name in names[part::of]:
        ICONS[name]().shoot(os.path.join(OUT, name + ".webp"), draft)
