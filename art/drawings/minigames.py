#!/usr/bin/python3
"""Cuts the pictures of card flip and number hop from the game's own screens: assets/pictures/game-cards.webp and game-numbers.webp.

Needs `rimward` of a build, $BUILD or build."""
import os
import subprocess
import tempfile
from pathlib import Path

from PIL import Image, ImageDraw, ImageFilter, ImageFont

GAME = Path(__file__).resolve().parents[2]
BUILD = Path(os.environ.get('BUILD', GAME / 'build'))
PICTURES = GAME / 'assets/pictures'
TYPE = '/usr/share/fonts/opentype/bebas-neue/BebasNeue-Bold.otf'


def screen(name):
    with tempfile.TemporaryDirectory() as folder:
        shot = Path(folder) / 'shot.png'
        subprocess.run([BUILD / 'rimward', '--scene', name, '--size', '1080x1920', '--shot', shot], check=True, capture_output=True, cwd=GAME)
        return Image.open(shot).convert('RGB')


def keep(picture, top, name):
    picture.crop((0, top, 1080, top + 580)).resize((800, 430), Image.LANCZOS).save(PICTURES / f'{name}.webp', quality=88, method=6)


def hop(picture, x, y, size, figure):
    """The ball on its way, with its figure."""
    ball = Image.open(PICTURES / 'icons/ball.webp').convert('RGBA').resize((size, size), Image.LANCZOS)
    shadow = Image.new('RGBA', picture.size)
    ImageDraw.Draw(shadow).ellipse((x - size * .36, y + size * .52, x + size * .36, y + size * .72), fill='#000418A0')
    picture.paste(shadow.convert('RGB'), mask=shadow.getchannel('A').filter(ImageFilter.GaussianBlur(8)))
    picture.paste(ball, (x - size // 2, y - size // 2), ball)
    draw = ImageDraw.Draw(picture)
    draw.text((x, y + 4), figure, '#0A1130', ImageFont.truetype(TYPE, round(size * .56)), 'mm', stroke_width=7, stroke_fill='#0A1130')
    draw.text((x, y), figure, 'white', ImageFont.truetype(TYPE, round(size * .56)), 'mm')


if __name__ == '__main__':
    keep(screen('PageMinigame2'), 500, 'game-cards')
    numbers = screen('PageMinigame1')
    hop(numbers, 406, 700, 190, '22')
    keep(numbers, 392, 'game-numbers')
