#!/usr/bin/env python3
"""Plays the three-point contest's stages by machine and says what is unfair:   check.py [LEVEL …]

Somebody with usual eyes and hands must get three stars in each stage, in fewer tries from level to level but without
leaps. A beginner must win now and then even in the last one; who lets go anywhere must lose. Only the first stage is
kinder: there a newcomer has a star after two tries. With levels behind it, it tells how those go.
"""
import re
import sys
from math import erf, hypot, sqrt
from pathlib import Path

sys.path.append(str(Path(__file__).parents[1]))
import minigames
from minigames import figure

# Seconds from eye to hand. For so long he guesses how far the bar has come, and is wrong by a part of it; then the thumb
# comes up a little early or late.
LATE, WRONG, SHAKE = 0.2, 0.08, 0.025
BEGINNER = {"wrong": 0.25, "shake": 0.05}
NEWCOMER = {"wrong": 0.3, "shake": 0.053}  # 0.08 seconds in all
THREE, WON, LUCK = 0.4, 0.35, 0.1  # shares of all tries: three stars; won by a beginner; won by who doesn't look
FIRST_STAR = 0.95                  # share of newcomers who have it after two tries
LEAP = 0.13                        # how far a share may be from the mean of the three levels before

SPEED = figure("game/minigames/MiniShootingManager.h", r"fSliderIncrease = ([\d.]+)")  # of the bar in a second
HEIGHT = figure("assets/screens/MiniShootingManager.xml", r'name="BarSlider"[^>]* size="\d+ (\d+)"')
ZERO = figure("assets/screens/MiniShootingManager.xml", r'inset="0 (\d+)" size="0"><Box name="BarPlusRate"')
PURPLE = figure("game/core/Protocol.h", r"purpleBall = (\d+)")
# For each ball of a spot: how high its mark stands, and between which powers it goes in.
AIM = (minigames.ROOT / "game/minigames/ContestAim.cpp").read_text()
BALLS = [tuple(map(float, ball)) for ball in re.findall(r"\{(-?\d+), ([\d.]+)f, [\d.]+f, [\d.]+f, ([\d.]+)f,", AIM)]


def stops_below(power, mark, spread):
    """How often the bar is stopped below this power by who wants to stop it at the mark."""
    return (1 + erf((power - mark) / spread / sqrt(2))) / 2


def hits(wrong=WRONG, shake=SHAKE):
    """How often each ball of a spot goes in."""
    spread = SPEED * hypot(LATE * wrong, shake)
    aims = [((ZERO + mark) / HEIGHT, low, high) for mark, low, high in BALLS]
    return [stops_below(high, aim, spread) - stops_below(low, aim, spread) for aim, low, high in aims]


def reach(spots, goal, hits):
    """How often that many points are made. The last ball of a spot is purple."""
    points = {0: 1.0}
    for balls in spots:
        for ball in range(balls):
            worth, after = PURPLE if ball == balls - 1 else 1, {}
            for made, share in points.items():
                after[made] = after.get(made, 0) + share * (1 - hits[ball])
                after[made + worth] = after.get(made + worth, 0) + share * hits[ball]
            points = after
    return sum(share for made, share in points.items() if made >= goal)


def main(levels):
    stages = [row["begin"]["stage"] for row in minigames.stages(minigames.CONTEST)]
    good, beginner, blind = hits(), hits(**BEGINNER), [high - low for _, low, high in BALLS]
    faults, before = [], []
    for level, _, _, one, _, three, *spots in stages:
        stars, won, luck = reach(spots, three, good), reach(spots, one, beginner), reach(spots, one, blind)
        if level in levels:
            print(f"level {level}: three stars {stars:.0%}, won by a beginner {won:.0%}, without looking {luck:.0%}")
        if stars < THREE:
            faults.append(f"level {level}: a good player gets three stars in only {stars:.0%} of all tries")
        if won < WON:
            faults.append(f"level {level}: a beginner wins only {won:.0%} of all tries")
        if level == 1:
            lost = 1 - reach(spots, one, hits(**NEWCOMER))
            if 1 - lost**2 < FIRST_STAR:
                faults.append(f"a newcomer loses the first stage twice in {lost**2:.0%} of all cases")
        elif luck > LUCK:
            faults.append(f"level {level}: without looking {luck:.0%} of all tries are won")
        for share, of, what in zip((stars, won), zip(*before[-3:]), ("three stars come", "a beginner wins")):
            if abs(share - sum(of) / len(of)) > LEAP:
                faults.append(f"level {level}: {what} in {share:.0%} of all tries, but in {sum(of) / len(of):.0%} before")
        if level > 1:
            before.append((stars, won))
    if any(later[0] > sooner[0] for sooner, later in zip(before, before[1:])):
        faults.append("three stars don't get rarer from level to level")
    return minigames.tell(len(stages), faults)


if __name__ == "__main__":
    sys.exit(main([int(word) for word in sys.argv[1:]]))
