#!/usr/bin/python3
"""Draws the cards of the memory game: assets/pictures/memo-01.svg and so on. Each shows an icon or a club's emblem."""
from pathlib import Path

PICTURES = Path(__file__).resolve().parents[2] / 'assets/pictures'
GROUNDS = ('#FFE3BC', '#CFE4FF', '#E6D3FF', '#C9F5DC')
CARDS = ('ball', 'trophy', 'jersey', 'shoe', 'list', 'target', 'fire', 'bolt', 'gem', 'crown', 'emblem-01', 'emblem-02', 'emblem-09', 'emblem-07', 'headphones', 'megaphone', 'clock', 'cap', 'pill', 'gift')


def draw(icon, ground):
    return ('<!-- Drawn by art/drawings/memory.py. --><svg width="240" height="340" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 340"><rect x="2" y="2" width="236" height="336" rx="28" fill="#0A1130"/>'
            f'<rect x="6" y="6" width="228" height="328" rx="24" fill="#fff"/><rect x="18" y="18" width="204" height="304" rx="16" fill="{ground}"/><circle cx="120" cy="170" r="88" fill="#fff" fill-opacity=".5"/>'
            f'<image href="icon:{icon}" x="32" y="82" width="176" height="176"/></svg>\n')


if __name__ == '__main__':
    for number, icon in enumerate(CARDS, 1):
        (PICTURES / f'memo-{number:02}.svg').write_text(draw(icon, GROUNDS[number % 4]))
