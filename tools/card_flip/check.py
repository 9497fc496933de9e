#!/usr/bin/env python3
"""Plays the card flip's stages by machine and says what is unfair:   check.py [LEVEL …]

Somebody who remembers most of what he has seen must win each stage in most tries, whether he turns new cards row by row
or anywhere; three stars must be within reach, and get rarer towards the end. Who forgets everything must lose. With
levels behind it, it tells how those go.
"""
import random
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).parents[1]))
import minigames

TRIES = 300
# Seconds: to decide and tap, until a card has turned, and until a wrong pair may be followed by the next card.
THINK, TURN, MISS = 0.7, 0.3, 0.5
WON, LUCK = 0.7, 0.1   # shares of all tries: won by a good memory; won by who forgets everything
THREE = 0.9, 0.25      # three stars at the first and at the last level, for a good memory


def play(cards, hearts, memory, chance, by_row=False):
    """Seconds until all pairs are found, or None when the hearts are gone before."""
    pick = min if by_row else chance.choice
    known, left, seconds = {}, set(range(len(cards))), 0.0

    def turn(place):
        if chance.random() < memory:
            known[place] = cards[place]
        return cards[place]

    def partner(face, of):
        return next((place for place, seen in known.items() if seen == face and place != of and place in left), None)

    while left:
        pairs = [(a, b) for a in known for b in known if a < b and known[a] == known[b] and {a, b} <= left]
        fresh = [place for place in sorted(left) if place not in known] or sorted(left)
        first, second = pairs[0] if pairs else (pick(fresh), None)
        face = turn(first)
        if second is None:
            second = partner(face, first)
        if second is None:
            second = pick([place for place in fresh if place != first] or [place for place in left if place != first])
        seconds += 2 * chance.uniform(0.8, 1.3) * THINK + TURN
        if turn(second) == face:
            left -= {first, second}
            continue
        hearts -= 1
        seconds += MISS
        if hearts == 0:
            return None
    return seconds


def judge(stage):
    begin, chance = stage["begin"], random.Random(stage["number"])
    cards, hearts = [card for line in begin["stage"] for card in line[2:]], begin["table"][1]
    good = [play(cards, hearts, 0.9, chance, by_row=n % 2) for n in range(TRIES)]
    poor = [play(cards, hearts, 0, chance) for _ in range(TRIES)]
    share = lambda tries, most: sum(time is not None and time <= most for time in tries) / TRIES
    return share(good, begin["star"][0]), share(good, begin["star"][2]), share(poor, begin["star"][0])


def main(levels):
    stages = minigames.stages(minigames.CARD_FLIP)
    faults = []
    for stage in stages:
        level = stage["level"]
        won, three, luck = judge(stage)
        if level in levels:
            print(f"level {level}: won {won:.0%}, three stars {three:.0%}, without any memory won {luck:.0%}")
        if won < WON:
            faults.append(f"level {level}: a good memory wins only {won:.0%} of all tries")
        if three < THREE[0] + (THREE[1] - THREE[0]) * (level - 1) / (len(stages) - 1):
            faults.append(f"level {level}: a good memory gets three stars in only {three:.0%} of all tries")
        if luck > LUCK:
            faults.append(f"level {level}: without any memory {luck:.0%} of all tries are won")
    return minigames.tell(len(stages), faults)


if __name__ == "__main__":
    sys.exit(main([int(word) for word in sys.argv[1:]]))
