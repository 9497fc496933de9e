"""Bakes what metal mirrors in the hall into one small picture: blender -b --python metal.py

Read at (view normal's x, y) * 0.5 + 0.5 and multiplied by the colour, it is all that cups, rings and coins need.
"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, HERE)
from picture import Stage, WORK
from solid import Solid, globe

st = Stage(even=2)
for at, power, colour, size in (((-7, -7, 7), 336, (1.0, 0.86, 0.68), 5), ((8, -5, 4), 192, (0.45, 0.62, 1.0), 5), ((0, -3, 10), 180, (1.0, 0.92, 0.82), 6),
                                ((0, -13, -2), 96, (1.0, 0.55, 0.22), 7), ((0, 0, -9), 5500, (1.0, 0.74, 0.16), 90)):  # the last one is the court
    st.lamp("AREA", at, (0, 0, 0.5), power, colour, size)
st.add(Solid().add(globe(1.0, 96, 64), (0.95, 0.95, 0.95), 0, "metal"), shade=0)
st.eye(0, wide=2.0)
st.shoot(WORK + "/metal.png", (512, 512), 64, clear=False)
os.system("convert %s/metal.png -resize 128x128 %s/metal-small.png && cwebp -quiet -q 92 %s/metal-small.png -o %s/../../assets/baked/props/metal.webp" % (WORK, WORK, WORK, HERE))
