"""One man's script while it is written: where he is, what he has in his hands, and how he gets anywhere."""
import math

import court
from court import RIM, START, along, gait, gap, mix, toward, turn_by, yaw_to

WALK, JOG, RUN, SPRINT = 2.6, 5.2, 7.4, 9.0          # units a second, off the ball
ROCK = 1.2                                           # how far a man steps back while he waits with the ball
BRING, DRIBBLE, DRIVE, BREAK = 5.6, 6.0, 7.8, 9.0    # with it; BRING: to the spot that his spacing gives him

# one round of each dribble, and when in it the ball is in the hand
BEATS = {"dribble_run_forward": (0.63, ((0.0, 0.097), (0.42, 0.63))), "dribble_stand": (1.133, ((0.0, 0.02), (0.35, 0.61), (0.95, 1.133))),
         "dribble_walk_forward": (1.333, ((0.0, 0.06), (0.39, 0.68), (1.02, 1.333))), "dribble_walk_back": (1.367, ((0.0, 0.05), (0.33, 0.68), (0.97, 1.367)))}
BEAT = {"dribble_run_forward": 0.63, "dribble_walk_forward": 0.6665}
HOLDING = {"get_twohands", "get_onehand", "get_twohands_jump", "shoot_fake", "pass_twohands_fake"}
FACING = {"lookhoop", "lookball", "looktarget", "stand_turn", "free_throw"}


class Man:
    def __init__(self, play, name, at, yaw):
        self.play, self.name = play, name
        self.home = at
        self.body = court.Body(at, yaw)
        self.acts, self.t = [], START
        self.settled = False            # reached the spot that his spacing gives him
        self.screen = None              # (since, for whom) while he stands as a screen
        self.later = None               # (when, where): the next spot, for a man who only waits
        self.heading = None             # (yaw, until): his last move
        self.back = None                # how to undo his last errand
        self.hands = "empty"            # empty, live (may still dribble), bouncing, dead (must pass or shoot)
        self.done = False               # nothing more may follow (shooter, ends)

    @property
    def at(self):
        return self.body.at(self.t)

    @property
    def rest(self):
        """How he waits: defenders are always ready."""
        return "stand_low" if self.name[0] == "D" else "stand"

    @property
    def turning(self):
        """Still on his way round: a side step now would go astray."""
        return any(b > self.t + 0.01 for _, b, _, _ in self.body.turns)

    def add(self, kind, d, target=None):
        d = round(d, 2)
        if d <= 0:
            return
        if not self.acts and kind not in FACING and (target is None or kind == "walk_back"):
            look = "lookhoop" if self.hands != "empty" else "lookball"          # towards the left basket he starts the wrong way round
            self.add(look, 0.02 if look == "lookball" else 0.1)
            if kind == self.rest and d > 0.35:
                d = round(d - (self.t - START), 2)
        if isinstance(target, tuple):
            target = tuple(round(v, 2) for v in target)
        place = self.play.men[target].body.at0 if isinstance(target, str) else target if target is None or len(target) == 2 else target[::2]
        for s in court.STEPS[kind]:
            t = self.t + s[0]
            self.body.do(t, s[1], s[2:], d, place, RIM, self.play.ball_at(t))
        self.acts.append([round(self.t, 2), kind, d, target])
        self.t = round(self.t + d, 2)

    def mark(self):
        return (len(self.acts), self.t, len(self.body.moves), len(self.body.turns), self.settled, self.hands, self.home)

    def undo(self, m):
        a, self.t, b, c, self.settled, self.hands, self.home = m
        del self.acts[a:], self.body.moves[b:], self.body.turns[c:]

    # -- moving
    def travel(self, points, speed):
        """Runs a rounded way through the points."""
        way = rounded(around(self.play, self, [self.at] + [tuple(p) for p in points]))
        for a, b in zip(way, way[1:]):
            self.run(b, max(0.08, gap(a, b) / speed))

    def run(self, b, d):
        self.add(gait(gap(self.at, b) / d), d, b)

    def dribble(self, points, speed):
        """The same with the ball: whole bounces, so that it is back in the hand when the next thing starts. Unless
        the ball is there at a corner, he cuts it: his way becomes a curve."""
        way = around(self.play, self, [self.at] + [tuple(p) for p in points])
        far = sum(gap(a, b) for a, b in zip(way, way[1:]))
        if far < 0.15:
            return
        kind = "dribble_walk_forward" if speed < 3.6 else "dribble_run_forward"
        beat, least = BEAT[kind], BEATS[kind][1][1][0]             # a bounce, and how soon the ball is back
        time = far / speed
        if time < 0.55 * least:                                    # a step or two with the ball in the hand
            steps = [time / math.ceil(time / 0.09)] * math.ceil(time / 0.09)
        else:
            fits = [max(n * beat + least, min(time, (n + 1) * beat)) for n in range(int(time / beat) + 2)]
            time = min((t for t in fits if far / t < 10), key=lambda t: abs(t - time))
            steps = [beat] * math.ceil(time / beat - 1.01)
            steps.append(time - sum(steps))
        corners = [sum(gap(a, b) for a, b in zip(way[:n], way[1:n + 1])) for n in range(1, len(way) - 1)]
        done = 0.0
        for step in steps:
            done += step
            at = far * min(1.0, done / time)
            near = min(corners, key=lambda corner: abs(corner - at), default=at)
            room = step * min(0.3 * far / time, 10 - far / time)
            self.add(kind, step, along(way, near if abs(near - at) < room and at < far else at))
        self.hands = "bouncing"

    def settle(self, speed=JOG):
        """Reaches the spot of his spacing, if he has not yet."""
        if not self.settled:
            self.settled = True
            if gap(self.at, self.home) > 0.4:
                if self.hands != "empty":
                    self.dribble([self.home], BRING)
                else:
                    self.travel([self.home], speed)

    def idle(self, until):
        """Waits without the ball, awake: looks for it, now and then a step in and out again."""
        d = until - self.t
        if d < 0.02:
            return
        if d > 2.1 and self.play.rng.random() < 0.8 and gap(self.at, RIM) > 8:
            here, r = self.at, 1.1 + 0.7 * self.play.rng.random()
            inwards = toward(here, (RIM[0] - 3, 0.0), r)
            self.add("lookball", 0.02)                 # turning goes on while the next clip already runs
            self.add(self.rest, max(0.2, d - 0.02 - r / 2.8 - r / 4.6 - 0.55))
            self.add("walk_forward", r / 2.8, inwards)
            self.add("jogging_02", r / 4.6, here)
            d = until - self.t
        if d > 0.3 and abs(turn_by(self.body.yaw(self.t), yaw_to(self.at, self.play.ball_at(self.t)))) > 20:
            self.add("lookball", 0.02)
            d = until - self.t
        self.add(self.rest, d)

    def wait(self, until):
        """Waits until a moment, whatever he has in his hands."""
        if until - self.t < 0.02:
            return
        self.settle()
        if until - self.t < 0.02:
            return
        if self.hands == "empty":
            self.idle(until)
        elif self.hands in ("dead", "live") and until - self.t < 1.0:
            if until - self.t > 0.5:                       # a pump fake, or he would seem to freeze
                return self.add("shoot_fake", until - self.t)
            if self.acts[-1][1] in HOLDING:                # goes on holding it
                self.acts[-1][2], self.t = round(self.acts[-1][2] + until - self.t, 2), round(until, 2)
            else:
                self.add("stand", until - self.t)
        else:
            self.rock(on_beat("dribble_stand", until - self.t))
            self.hands = "bouncing"

    def rock(self, d):
        """Dribbles in one place for so long. If there is time, he steps back from the basket and in again: else he would
        seem to freeze."""
        here, out = self.at, toward(self.at, RIM, -ROCK)
        fits = [(a, d - a) for a in (n / 100 for n in range(39, 134)) if in_hand("dribble_walk_back", a) and in_hand("dribble_walk_forward", d - a)]
        if not fits or out[0] < 2 or abs(out[1]) > 11:
            return self.add("dribble_stand", d)
        back, forth = min(fits, key=lambda two: abs(two[0] - two[1]))
        self.add("dribble_walk_back", back, out)
        self.add("dribble_walk_forward", forth, here)


def in_hand(kind, d):
    """Whether the dribble has the ball in the hand after so long, and has bounced it."""
    return any(a <= d <= b for a, b in BEATS[kind][1][1:])


def on_beat(kind, d):
    """The shortest time from d on after which the dribble has the ball in the hand."""
    loop, windows = BEATS[kind]
    n, rest = divmod(d + 0.004, loop)
    for a, b in windows:
        if rest <= b + 0.004:
            return d if rest >= a else n * loop + a + 0.005
    return (n + 1) * loop


def around(play, man, way):
    """Leads a way past team mates who stand in it, a shoulder's breadth away."""
    out = way[:1]
    for a, b in zip(way, way[1:]):
        n = gap(a, b)
        if n > 0.3:
            ux, uz = (b[0] - a[0]) / n, (b[1] - a[1]) / n
            there = []
            for o in play.men.values():
                if o is man or o.name[0] == "D":
                    continue
                x, z = o.body.at(man.t + 0.5 * n / DRIVE)
                f, side = (x - a[0]) * ux + (z - a[1]) * uz, -(x - a[0]) * uz + (z - a[1]) * ux
                if 0.4 < f < n - 0.4 and abs(side) < 1.0:
                    s = -1.0 if side > 0 else 1.0
                    there.append((f, (x - uz * s * 1.1, z + ux * s * 1.1)))
            out += [q for _, q in sorted(there)]
        out.append(b)
    return out


def rounded(way):
    """Rounds the corners of a way: men run curves."""
    way = [way[0]] + [p for a, p in zip(way, way[1:]) if gap(a, p) > 0.15]
    out = way[:1]
    for a, b, c in zip(way, way[1:], way[2:]):
        bend = abs(turn_by(yaw_to(a, b), yaw_to(b, c)))
        r = min(2.4, 0.45 * gap(a, b), 0.45 * gap(b, c))
        if bend < 25 or r < 0.5:
            out.append(b)
            continue
        p, q = toward(b, a, r), toward(b, c, r)
        out.append(p)
        if bend > 50:
            out.append(mix(mix(p, b, 0.5), mix(b, q, 0.5), 0.5))
        out.append(q)
    return out + way[-1:] if len(way) > 1 else out
