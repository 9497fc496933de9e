#!/usr/bin/env python3
"""Plays the number hop's stages by machine and says what is unfair:   check.py [LEVEL …]

Who reckons must reach the basket without losing a heart, and also when he doesn't know the hidden line yet, for most of the
blocks by which he may enter it. Who hops at random must lose hearts, and after the first levels also who always hops to
where most is left. With levels behind it, it tells how those go.
"""
import random
import sys
from pathlib import Path

TOOLS = Path(__file__).parents[1]
sys.path += [str(TOOLS), str(TOOLS / "economy")]
import minigames
from economy import greed_wins, hops, land

TRIES = 2000
BLIND = 0.4    # at least so many entries of a hidden line lead on
EASY = 3       # levels for learning
CARELESS = 0.6  # at most so many climbs at random lose no heart


def best(board, line, place, count, came=None):
    """What is left at the basket on the best way through this block; 0: no way leads there."""
    count = land(count, board[line][place])
    if count <= 0 or line == 0:
        return max(count, 0)
    return max(best(board, *to, count, (line, place)) for to in hops(line, place, came))


def arrivals(board, below, start):
    """The highest count with which a ball can stand on each place of that line, 0 for none."""
    most = [0] * 5

    def hop(line, place, count, came):
        count = land(count, board[line][place])
        if count <= 0:
            return
        if line == below:
            most[place] = max(most[place], count)
        for to in hops(line, place, came):
            if to[0] >= below:
                hop(*to, count, (line, place))

    for place in range(5):
        hop(5, place, start, None)
    return most


def blind(board, hidden, start):
    """The share of a hidden line's blocks on which somebody who has planned as far as he could sees lands well."""
    if hidden < 0:
        return 1
    counts = arrivals(board, hidden + 1, start) if hidden < 5 else [start] * 5
    entries = [(place, count) for place, count in enumerate(counts) if count]
    return sum(best(board, hidden, place, count) > 0 for place, count in entries) / max(1, len(entries))


def careless(board, start, chance):
    line, place, came, count = 5, chance.randrange(5), None, start
    while True:
        count = land(count, board[line][place])
        if count <= 0 or line == 0:
            return count > 0
        came, (line, place) = (line, place), chance.choice(hops(line, place, came))


def main(levels):
    stages = minigames.stages(minigames.NUMBER_HOP)
    faults = []
    for stage in stages:
        level, begin, chance = stage["level"], stage["begin"], random.Random(stage["number"])
        board, (_, _, start, hidden) = [line[2:] for line in begin["stage"]], begin["table"]
        left = max(best(board, 5, place, start) for place in range(5))
        led, luck = blind(board, hidden - 1, start), sum(careless(board, start, chance) for _ in range(TRIES)) / TRIES
        if level in levels:
            print(f"level {level}: {left} left at best, {led:.0%} of the hidden line lead on, at random {luck:.0%} lose no heart")
        if not left:
            faults.append(f"level {level}: no way leads to the basket")
        if led < BLIND:
            faults.append(f"level {level}: only {led:.0%} of the hidden line lead on")
        if level > EASY and greed_wins(board, start):
            faults.append(f"level {level}: who always hops to where most is left loses no heart")
        if luck > CARELESS:
            faults.append(f"level {level}: at random, {luck:.0%} lose no heart")
    return minigames.tell(len(stages), faults)


if __name__ == "__main__":
    sys.exit(main([int(word) for word in sys.argv[1:]]))
