#!/usr/bin/python3
"""Draws the emblems of attacks, defences and skills: assets/pictures/icons/attack-1.svg and so on.

Each shows its play in a few thick signs, to be read at 40 units: attacks and defences from above with the basket at the
top, skills from the side with the basket at the right. White discs are one's own men, dark ones with a cross the rivals;
yellow is what happens.
"""
import math
from pathlib import Path

ICONS = Path(__file__).resolve().parents[2] / 'assets/pictures/icons'
INK, WHITE, YELLOW, BALL, RED = '#0A1030', '#FFFFFF', '#FFDF3F', '#FF8A1F', '#FF4F5E'
GROUNDS = {'attack': ('#FF9A3C', '#D8380E', '#FFC982'), 'defence': ('#4C9BFF', '#1B3FCB', '#A5D2FF'), 'skill': ('#B66BFF', '#5A1FC8', '#E0BFFF')}


class Emblem:
    """Signs on a ground. All dark edges lie below all colours, so that signs which touch become one."""

    def __init__(self):
        self.ground, self.edges, self.fills, self.marks = [], [], [], []

    def stroke(self, d, colour=YELLOW, width=8.0, dash=''):
        dashed = f' stroke-dasharray="{dash}"' if dash else ''
        line = f'd="{d}" fill="none" stroke-linecap="round" stroke-linejoin="round"{dashed}'
        self.edges.append(f'<path {line} stroke="{INK}" stroke-width="{width + 7}"/><path {line} stroke="{INK}" stroke-width="{width + 4}" transform="translate(0 3)"/>')
        self.fills.append(f'<path {line} stroke="{colour}" stroke-width="{width}"/>')

    def shape(self, d, colour):
        self.edges.append(f'<path d="{d}" fill="{INK}" stroke="{INK}" stroke-width="7" stroke-linejoin="round"/><path d="{d}" fill="{INK}" stroke="{INK}" stroke-width="4" transform="translate(0 3)"/>')
        self.fills.append(f'<path d="{d}" fill="{colour}" stroke="{colour}" stroke-width="1.5" stroke-linejoin="round"/>')

    def below(self, d, colour):
        """Under everything else."""
        self.ground.append(f'<path d="{d}" fill="{colour}" stroke="{colour}" stroke-width="3" stroke-linejoin="round"/>')

    def arrow(self, *points, colour=YELLOW, width=8.0, head=11.0, dash=''):
        """A smooth way through the points."""
        d = f'M{points[0][0]} {points[0][1]}'
        line = [points[0], *points, points[-1]]
        for a, b, c, e in zip(line, line[1:], line[2:], line[3:]):
            one, two = [b[i] + (c[i] - a[i]) / 6 for i in (0, 1)], [c[i] - (e[i] - b[i]) / 6 for i in (0, 1)]
            d += 'C' + ' '.join(f'{v:.1f}' for v in (*one, *two, *c))
        self.stroke(d, colour, width, dash)
        if head:
            (ax, ay), (bx, by) = points[-2:]
            if len(points) > 2:                                 # the way's last direction is rounder than its last chord
                (zx, zy) = points[-3]
                ax, ay = ax * 1.0 + (ax - zx) * 0.12, ay * 1.0 + (ay - zy) * 0.12
            self.head((bx, by), math.atan2(by - ay, bx - ax), head, colour)

    def head(self, tip, way, size, colour=YELLOW):
        at = lambda ahead, aside: f'{tip[0] + math.cos(way) * ahead - math.sin(way) * aside:.1f} {tip[1] + math.sin(way) * ahead + math.cos(way) * aside:.1f}'
        self.shape(f'M{at(size * 0.95, 0)}L{at(-size * 0.25, size)}L{at(-size * 0.25, -size)}Z', colour)

    def man(self, x, y, r=9.5, colour=WHITE):
        self.shape(f'M{x - r} {y}a{r} {r} 0 1 0 {2 * r} 0a{r} {r} 0 1 0 {-2 * r} 0Z', colour)

    def star(self, x, y, r=15):
        self.man(x, y, r, YELLOW)
        points = [(x + math.sin(k * math.pi / 5) * r * (0.66, 0.30)[k % 2], y - math.cos(k * math.pi / 5) * r * (0.66, 0.30)[k % 2]) for k in range(10)]
        self.marks.append(f'<path d="M{"L".join(f"{a:.1f} {b:.1f}" for a, b in points)}Z" fill="#B84A00" stroke="#B84A00" stroke-linejoin="round"/>')

    def rival(self, x, y, r=10):
        self.man(x, y, r, '#2A3A86')
        c = r * 0.42
        self.marks.append(f'<path d="M{x - c} {y - c}L{x + c} {y + c}M{x + c} {y - c}L{x - c} {y + c}" stroke="{WHITE}" stroke-width="{r * 0.36:.1f}" stroke-linecap="round"/>')

    def ball(self, x, y, r=9.5):
        self.man(x, y, r, WHITE)                                # a white edge holds it off the orange ground
        r *= .8
        self.marks.append(f'<circle cx="{x}" cy="{y}" r="{r:.1f}" fill="{BALL}"/>')
        k = r * 0.72
        self.marks.append(f'<g fill="none" stroke="#4A1804" stroke-width="{r * 0.2:.1f}"><path d="M{x - r} {y}H{x + r}M{x} {y - r}V{y + r}M{x - k} {y - k}Q{x - r * 0.1} {y} {x - k} {y + k}M{x + k} {y - k}Q{x + r * 0.1} {y} {x + k} {y + k}"/></g>')

    def basket(self, y=17):
        """Draws it from above."""
        self.stroke(f'M33 {y}H67', WHITE, 6)
        self.stroke(f'M41.5 {y + 12}a8.5 8.5 0 1 0 17 0a8.5 8.5 0 1 0 -17 0', WHITE, 4.5)

    def hoop(self):
        """Draws board, rim and net from the side."""
        self.stroke('M86 20V50', WHITE, 6.5)
        self.stroke('M62 46L66 62H76L80 46', '#E4D4FF', 3)
        self.stroke('M60 45H83', BALL, 6)

    def line3(self, colour=WHITE, width=4.5):
        """The three-point line."""
        self.stroke('M15 22V34A35 36 0 0 0 85 34V22', colour, width)

    def svg(self, kind):
        light, dark, edge = GROUNDS[kind]
        shape = {'attack': 'M26 5H74Q95 5 95 26V72Q95 93 74 93H26Q5 93 5 72V26Q5 5 26 5Z',
                 'defence': 'M24 5H76Q95 5 95 24V56Q95 70 84 78L60 92Q50 97 40 92L16 78Q5 70 5 56V24Q5 5 24 5Z',
                 'skill': 'M50 4a45.500 45.500 0 1 0 0.010 0Z'}[kind]
        return (f'<!-- Drawn by art/drawings/tactics.py. --><svg width="320" height="320" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">'
                f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/><stop offset="1" stop-color="{dark}"/></linearGradient>'
                f'<linearGradient id="e" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#FFF8EC"/><stop offset=".3" stop-color="{edge}"/><stop offset="1" stop-color="{dark}"/></linearGradient></defs>'
                f'<path d="{shape}" transform="translate(0 2)" fill="{INK}" stroke="{INK}" stroke-width="5"/><path d="{shape}" fill="url(#e)" stroke="{INK}" stroke-width="5" paint-order="stroke"/>'
                f'<path d="{shape}" transform="translate(50 49) scale(.91) translate(-50 -49)" fill="url(#g)"/>'
                f'{"".join(self.ground)}<g opacity=".62">{"".join(self.edges)}</g>{"".join(self.fills)}{"".join(self.marks)}</svg>\n')


# ---------------------------------------------------------------- attacks

def a_bit_of_everything(e):
    e.basket()
    e.arrow((20, 80), (20, 58), (27, 42), colour=WHITE)
    e.arrow((80, 80), (80, 58), (73, 42), colour=WHITE)
    e.arrow((50, 82), (50, 58), width=9.5, head=13)


def rainmakers(e):
    e.line3(YELLOW, 6)
    e.basket()
    for x, y in ((20, 54), (50, 72), (80, 54)):
        e.ball(x, y, 13)


def inside_out(e):
    e.basket(15)
    e.arrow((20, 80), (36, 56), (50, 47), (64, 56), (77, 74), width=9, head=13)


def screen(e):
    e.stroke('M24 54H54', WHITE, 9)
    e.stroke('M39 54V70', WHITE, 7)


def pick_and_roll(e):
    e.basket()
    screen(e)
    e.arrow((50, 83), (70, 76), (75, 60), (66, 47), width=9, head=12)


def pick_and_pop(e):
    e.basket()
    screen(e)
    e.arrow((60, 46), (72, 56), (76, 74), width=9, head=12)


def fast_break(e):
    for k, colour in enumerate((WHITE, '#FFEFA0', YELLOW)):
        y = 82 - k * 22
        e.stroke(f'M25 {y}L50 {y - 19}L75 {y}', colour, 10.5)


def post_office(e):
    e.basket()
    e.arrow((18, 80), (34, 70), colour=WHITE, width=6.5, head=0, dash='0.1 10')
    e.ball(54, 61, 20)


def five_out(e):
    e.basket()
    for x, y in ((19, 36), (81, 36), (24, 65), (76, 65)):
        e.man(x, y, 9)
    e.arrow((50, 74), (50, 53), width=8, head=11)
    e.man(50, 77, 9, YELLOW)


def clear_the_stage(e):
    e.basket()
    for x, y in ((19, 32), (81, 32), (19, 77), (81, 77)):
        e.man(x, y, 6.5)
    e.arrow((50, 70), (50, 52), width=9, head=12)
    e.star(50, 72, 14)


def whistle_hunt(e):
    e.basket(15)
    points = [(50 + math.sin(k * math.pi / 7) * (26, 16)[k % 2], 60 - math.cos(k * math.pi / 7) * (27, 16)[k % 2]) for k in range(14)]
    e.below(f'M{"L".join(f"{x:.1f} {y:.1f}" for x, y in points)}Z', YELLOW)
    e.man(28, 62, 14)
    e.rival(72, 62, 14)


# ---------------------------------------------------------------- defences

def shadow(e):
    for x, y in ((29, 35), (67, 31), (50, 64)):
        e.rival(x + 7, y + 7, 11.5)
        e.man(x - 4, y - 3, 11.5)


def zone(e):
    e.below('M14 38H86V56H14Z', '#8FC2FF')
    e.basket(15)
    for x in (22, 50, 78):
        e.man(x, 47, 10)
    for x in (35, 65):
        e.man(x, 71, 10, YELLOW)


def arc_patrol(e):
    e.line3(YELLOW, 7)
    e.basket()
    for x, y in ((20, 52), (50, 70), (80, 52)):
        e.man(x, y, 10.5)


def switch_everything(e):
    e.arrow((24, 30), (42, 36), (58, 56), (72, 61), colour=WHITE, width=9, head=12)
    e.arrow((24, 61), (42, 56), (58, 36), (72, 30), width=9, head=12)


def trapdoor(e):
    e.rival(50, 50, 13)
    e.arrow((14, 30), (26, 38), width=9, head=11)
    e.arrow((86, 30), (74, 38), width=9, head=11)
    e.stroke('M24 66Q50 90 76 66', WHITE, 9)


def everybody_back(e):
    e.basket(15)
    for x, y in ((24, 48), (50, 48), (76, 48)):
        e.arrow((x, 78 if x != 50 else 84), (x, 58), width=7, head=0, dash='0.1 10.5')
        e.man(x, y, 11)


def double_trouble(e):
    e.man(22, 50, 14)
    e.man(78, 50, 14)
    e.rival(50, 50, 14)
    e.stroke('M32 26Q50 15 68 26', YELLOW, 7)
    e.stroke('M32 74Q50 85 68 74', YELLOW, 7)


def full_court_press(e):
    e.stroke('M16 48H84', '#BFDCFF', 4)
    e.stroke('M40 48a10 10 0 1 0 20 0a10 10 0 1 0 -20 0', '#BFDCFF', 4)
    for x, y in ((24, 56), (50, 72), (76, 56)):
        e.arrow((x, 20), (x, y), width=9, head=12, colour=YELLOW if x == 50 else WHITE)


# ---------------------------------------------------------------- skills

def windmill(e):
    e.hoop()
    e.arrow((44, 72), (24, 66), (16, 46), (26, 26), (46, 20), (62, 27), width=9, head=12)
    e.ball(44, 70, 10)


def stairs_in_the_air(e):
    e.hoop()
    e.stroke('M17 74H31V61H45V48H54', WHITE, 8)
    e.ball(48, 29, 10.5)


def self_service(e):
    e.hoop()
    e.arrow((26, 66), (77, 30), width=7, head=0, colour=WHITE)
    e.arrow((77, 30), (44, 27), width=8.5, head=12)
    e.ball(25, 67, 11.5)


def postcard(e):
    e.hoop()
    e.stroke('M24 72H50', WHITE, 6)
    e.arrow((18, 64), (26, 34), (46, 19), (66, 30), width=7.5, head=10, dash='')
    e.ball(20, 62, 10.5)


def ankle_breaker(e):
    e.arrow((22, 76), (38, 60), (28, 44), (52, 34), (66, 22), width=9.5, head=12)
    e.rival(68, 62, 14)


def long_distance_call(e):
    e.hoop()
    e.arrow((22, 58), (30, 30), (50, 18), width=6.5, colour=WHITE, head=0, dash='0.1 11')
    e.man(20, 66, 11)
    e.ball(62, 24, 11)


def magic_hands(e):
    e.stroke('M50 50C40 32 16 32 16 50S40 68 50 50S84 32 84 50S60 68 50 50Z', YELLOW, 9)
    e.ball(50, 50, 13.5)


def merry_go_round(e):
    e.arrow((24, 60), (20, 38), (36, 21), (58, 22), (70, 30), width=9, head=11)
    e.arrow((76, 42), (80, 62), (64, 79), (42, 78), (30, 70), width=9, head=11, colour=WHITE)
    e.man(50, 50, 13)


def silk_fingers(e):
    e.hoop()
    for k, x in enumerate((20, 32, 44)):
        e.stroke(f'M{x} 78V{56 - k * 5}', WHITE, 9)
    e.ball(46, 29, 11.5)


def paper_plane(e):
    e.shape('M14 46L84 20L58 78L44 57Z', WHITE)
    e.shape('M44 57L84 20L47 74Z', '#D6BCFF')


def lean_back(e):
    e.hoop()
    e.stroke('M45 77L33 55', WHITE, 13)
    e.man(25, 40, 10)
    e.arrow((38, 30), (50, 20), (65, 29), width=7.5, head=9)


def hook(e):
    e.hoop()
    e.stroke('M28 78V46C28 16 68 14 70 32', YELLOW, 10)
    e.ball(28, 72, 11)


PLAYS = {'attack': (a_bit_of_everything, rainmakers, inside_out, pick_and_roll, pick_and_pop, fast_break, post_office, five_out, clear_the_stage, whistle_hunt),
         'defence': (shadow, zone, arc_patrol, switch_everything, trapdoor, everybody_back, double_trouble, full_court_press),
         'skill': (windmill, stairs_in_the_air, self_service, postcard, ankle_breaker, long_distance_call, magic_hands, merry_go_round, silk_fingers, paper_plane, lean_back, hook)}

if __name__ == '__main__':
    for kind, plays in PLAYS.items():
        for number, play in enumerate(plays, 1):
            emblem = Emblem()
            play(emblem)
            (ICONS / f'{kind}-{number}.svg').write_text(emblem.svg(kind))
