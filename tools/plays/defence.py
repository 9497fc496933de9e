"""The men nobody mentions: five defenders, the attackers who wait, and the fight for the rebound.

Everybody plans his next second when his last errand is done: he picks the place where he ought to be, keeps out of
everybody's way, and gets there by running, backpedalling or sliding. What the ball does is known by then, so a
defender who reacts a little late looks like a man who reacts, and the man beaten by the move stays beaten.
"""
import math
import zlib

import court
import stops
from court import RIM, START, along, gap, mix, toward, turn_by, yaw_to

LATE = 0.16                       # a defender sees what the ball did this long ago
SLOW = 2.8                        # nobody creeps: he walks there and waits
ROOM = 1.15                       # nobody stands closer than this, contact apart
MATES = 3.2                       # two who help stand as far apart: one is enough in one place


def speed_of(body, t):
    a, b = body.at(t - 0.06), body.at(t + 0.06)
    return ((b[0] - a[0]) / 0.12, (b[1] - a[1]) / 0.12)


def shift(p, way, f):
    return (p[0] + way[0] * f, p[1] + way[1] * f)


def dot(a, b):
    return a[0] * b[0] + a[1] * b[1]


class Floor:
    def __init__(self, play):
        self.p = play
        self.rng = play.rng
        self.until = play.end or play.bench_time or play.settled_at + 0.05
        self.boards = (play.first_miss or play.launch or 99.0) - 0.4 * (not play.hold)     # from here on everybody thinks of the rebound
        if play.record.get("rebound") == 0:
            self.boards = 99.0                 # another throw follows
        self.jobs = None
        self.slow = {side + k: self.rng.random() for side in ("", "D") for k in "12345"}
        self.news = sorted({round(b[1] + 0.02, 2) for b in play.ball if b[1] > START} | {round(d[1] + 0.05, 2) for d in play.drives})
        for k in "12345":
            self.roll(play.men[k])
        self.clear_lane()
        self.exchange()
        self.dates, self.busy = {}, set()      # what a man has to be in time for: a contest, a steal, a foul
        self.helpers()
        for k in "12345":
            if "D" + k not in play.men:
                self.line_up(k)
        stops.diary(play, self)
        self.contest()

    def meet(self, name, time, place, acts, late=None):
        """Be there at that time and do this; late="arms": closes out with a hand up if he cannot make it."""
        self.dates.setdefault(name, []).append((time, place, acts, late))
        self.busy.add(name)

    def roll(self, man):
        """Whoever still stands as a screen lets his man by and rolls to the other side of the rim."""
        if man.screen:
            user = self.p.men[man.screen[1]]
            self.p.end_screen(man)
            side = -1.0 if user.body.at(user.t)[1] > 0 else 1.0
            man.home = (RIM[0] - 1.2, 4.6 * side)

    def clear_lane(self):
        """Whoever has ended his errand in the lane leaves it by the baseline."""
        men = [m for k, m in self.p.men.items() if k[0] != "D" and m.acts and not m.done]
        for m in men:
            x, z = m.home
            if abs(z) < court.LANE + 0.6 and x > RIM[0] - 8.5 and not m.screen:
                side = -1.0 if z < -0.3 else 1.0 if z > 0.3 else (-1.0 if self.p.ball_at(self.boards)[1] > 0 else 1.0)
                m.home = (RIM[0] - 0.6, 5.8 * side)

    def exchange(self):
        """Two men who only wait on the same side change places: their defenders have to look."""
        idle = [m for k, m in self.p.men.items() if k[0] != "D" and not m.acts and gap(m.home, RIM) > 10]
        for side in (1, -1):
            here = sorted((m for m in idle if m.home[1] * side > 2), key=lambda m: m.name)
            if len(here) >= 2 and 4 < gap(here[0].home, here[1].home) < 10 and self.rng.random() < 0.75 and not self.p.open_floor:
                t = START + 0.7 + 1.1 * self.rng.random()
                here[0].later, here[1].later = (t, here[1].home), (t + 0.15, here[0].home)
                names = here[0].name, here[1].name
                needed = self.p.modes.keys() | {deed[1] for deed in self.p.deeds}
                if not any("D" + name in needed for name in names) and self.rng.random() < 0.6:      # so their defenders change men
                    for a, b in (names, names[::-1]):
                        self.p.modes["D" + a] = [(t + 0.45, "switch", b)]

    # -- where a defender belongs
    def mode(self, name, t):
        now = ("man",)
        for since, *mode in sorted(self.p.modes.get(name, []), key=lambda m: m[0]):
            if since <= t:
                now = tuple(mode)
        return now

    def place(self, name, t, at=None):
        """Where the defender should be at t, by what he has seen of his man, or of the one whom his errand names."""
        p, see, own = self.p, max(START, t - LATE), self.p.his_man(name, t)
        errand, *whom = self.mode(name, t)
        if errand == "spot":
            return whom[0]
        body = p.men[whom[0] if errand in ("drop", "show", "under") else own].body
        man, way, ball, has = body.at(see), speed_of(body, see), p.ball_at(see), p.holder(see) == own
        pace, to_rim = math.hypot(*way), gap(man, RIM)
        if errand == "deny":
            return toward(mix(man, RIM, 0.08), ball, 1.7)
        if errand == "drop":
            return toward(man, RIM, max(2.6, 0.42 * to_rim))
        if errand == "show":
            return shift(man, way, 2.0 / (pace or 1))
        if errand == "under":
            return toward(man, RIM, 1.5)
        if errand == "lost":
            return at or toward(man, RIM, 4.5)
        if p.open_floor and name not in p.back_men and errand != "over":     # on the break they run behind their men
            behind = (1.6 if has else 2.4) + 1.2 * self.slow[name]
            return (max(-22.0, man[0] - behind), man[1] + (1.3 if man[1] < 0 else -1.3))
        beaten = pace > 6.3 and dot(way, (RIM[0] - man[0], RIM[1] - man[1])) > 0.35 * pace * to_rim
        if beaten or errand == "over":                        # he runs along, on the side where he is
            ahead = (way[0] / pace, way[1] / pace) if pace > 1 else (1.0, 0.0)
            x, z = at or mix(man, RIM, 0.2)
            side = 1.25 if dot((x - man[0], z - man[1]), (-ahead[1], ahead[0])) > 0 else -1.25
            return shift(shift(man, ahead, -0.25 if has else -0.7), (-ahead[1], ahead[0]), side)
        if has:
            if pace < 1 and to_rim > 8:                          # in front of a man who waits he does not stand still
                man = (man[0], man[1] + self.sway(name, t))
            room = max(1.6, min(3.6, 1.6 + 0.4 * (to_rim - 13.8)))       # the further out, the more he gives
            return toward(man, RIM, min(room, 0.62 * to_rim))
        if to_rim < 6.2:
            return toward(man, mix(RIM, ball, 0.4), 1.2)
        to_help, to_ball = (0.14, 0.02) if errand == "stay" else (0.20, 0.10) if gap(man, ball) < 9.5 else (0.36, 0.20)
        aim = shift(mix(man, RIM, to_help), (ball[0] - man[0], ball[1] - man[1]), to_ball)
        return toward(man, aim, min(6.0, gap(man, aim)))

    def sway(self, name, t):
        """-0.7, 0 or 0.7, another one every second."""
        return 0.7 * (zlib.crc32(b"%s %d" % (name.encode(), int(t * 1.1 + 3 * self.slow[name]))) % 3 - 1)

    def helpers(self):
        """Somebody steps in front of every drive: the man of the next receiver, else the one nearest to the rim."""
        p = self.p
        for who, t0, t1 in p.drives:
            end = p.men[who].body.at(t1)
            if gap(end, RIM) > 7.6 or p.open_floor:
                continue
            later = [b for b in p.ball if b[0] == "held" and b[1] >= t1 - 0.05 and b[2] != who]
            given = later[0][2] if later else None
            free = {self.p.guard_of(k, t0): k for k in "12345" if k != who}
            free = {name: k for name, k in free.items() if all(mode[1] == "switch" for mode in p.modes.get(name, []))}
            if not free:
                continue
            helper = next((name for name, k in free.items() if k == given), None)
            if helper is None or gap(p.men[given].body.at(t1), RIM) >= 14.5:
                helper = min(free, key=lambda name: gap(p.men[free[name]].body.at(t0), toward(RIM, end, 3)))
            if given is None and who == p.shooter and p.launch:
                meet = self.beside(p.men[who].body, t0, p.launch + 0.3, p.men[free[helper]].at)
            else:
                meet = toward(end, RIM, 1.9)
            leave = (later[0][1] - 0.3) if later else 99
            p.modes.setdefault(helper, []).extend([(t0 + 0.22, "spot", meet), (leave, "man")])

    def beside(self, body, t0, t1, wish):
        """A place next to where somebody ends, off his way, as near as can be to the wish."""
        end = body.at(t1)
        way = [body.at(t0 + (t1 - t0) * i / 20) for i in range(21)]
        ring = [inside((end[0] + r * math.cos(a * math.pi / 8), end[1] + r * math.sin(a * math.pi / 8))) for r in (1.25, 1.6, 2.1) for a in range(16)]
        return min(ring, key=lambda q: gap(q, wish) + 0.8 * gap(q, RIM) + 9 * max(0.0, 1.2 - min(gap(q, w) for w in way)))

    def contest(self):
        """The nearest defender goes up with the shot, if he can still get there."""
        p = self.p
        if p.launch is None or p.worth == "throw" or any(d[0] == "foul" for d in p.deeds):
            return
        shooter, own = p.men[p.shooter].body, self.p.guard_of(p.shooter, p.launch)
        if own not in p.men or own in self.busy:
            return
        s = shooter.at(p.launch)
        helped = any(m[1] == "spot" and p.launch - 2.6 < m[0] for m in p.modes.get(own, []))
        if helped and gap(s, RIM) > 9:                      # he had to help: comes out late, one hand up
            return self.meet(own, p.launch - 0.1, toward(s, RIM, 2.3), [("stand_up_arm", 0.8, None)], late="arms")
        if self.mode(own, p.launch)[0] == "lost":           # sees it too late and only runs at him
            return self.meet(own, p.launch + 0.15, toward(s, RIM, 3.4), [("stand_up_arm", 0.8, None)], late="arms")
        room = 2.3 if p.assist and self.rng.random() < 0.5 else 1.5
        spot = toward(s, RIM, room) if gap(s, RIM) > 4 else self.beside(shooter, p.launch - 1.6, p.launch + 0.3, toward(shooter.at(p.launch - 1.2), s, -1.0))
        self.meet(own, p.launch - 0.62, spot, [("onehand_jump", 1.0, None)], late="arms")

    # -- the first moment
    def line_up(self, k):
        p, name = self.p, "D" + k
        at = p.place_start.get(name) or self.place(name, START + (LATE if p.open_floor else 0.65))       # they pick their men up where those will be
        man = p.recruit(name, at)
        man.home = at
        taken = [m.body.at0 for m in p.men.values() if m is not man]
        best = None
        for r in (0.0, 0.7, 1.3, 2.0, 2.8):
            for a in range(0, 360, 30):
                q = (at[0] + r * math.cos(math.radians(a)), at[1] + r * math.sin(math.radians(a)))
                near = min((gap(q, o) for o in taken), default=9)
                cost = r + 6 * max(0.0, 1.5 - near)
                if best is None or cost < best[0] - 1e-9:
                    best = (cost, q)
        q = inside(best[1])
        man.body = court.Body(q, yaw_to(q, p.ball_at(START)) if gap(q, p.ball_at(START)) > 0.1 else 270)
        man.settled = True
        p.men[name] = man

    # -- keeping out of each other's way
    def others(self, man, t0, t1, after=0.3):
        """Where everybody else is at each tenth of a second until then, and a little after."""
        times = [t0 + 0.1 * i for i in range(1, max(2, int((t1 - t0 + after) / 0.1) + 1))]
        return times, [[o.body.at(t) for o in self.p.men.values() if o is not man] for t in times]

    def clash(self, way, t0, t1, crowd):
        """How much a way (points, evenly paced) bumps into others and into passes."""
        times, where = crowd
        total = sum(gap(a, b) for a, b in zip(way, way[1:])) or 1e-6
        cost, pace = 0.0, max(total / max(t1 - t0, 0.01), SLOW)
        for t, others in zip(times, where):
            x, z = along(way, min(total, (t - t0) * pace))
            weight = 1.0 if t <= t1 else 0.6
            for ox, oz in others:
                dx, dz = ox - x, oz - z
                if abs(dx) < ROOM and abs(dz) < ROOM:
                    d = math.hypot(dx, dz)
                    if d < ROOM:
                        cost += weight * (5.0 if d < 0.85 else 0.6) * (ROOM + 0.3 - d)
            for a, b, p, q in self.p.lanes:
                if a - 0.05 <= t <= b + 0.05 and off_line((x, z), p, q) < 0.75:
                    cost += 2.5
        return cost

    def detours(self, here, q, t0, t1, crowd):
        """Ways past the first man who stands in the straight one, and two wide curves."""
        n = gap(here, q)
        nx, nz = -(q[1] - here[1]) / n, (q[0] - here[0]) / n
        m = mix(here, q, 0.5)
        turns = [(m[0] + s * nx, m[1] + s * nz) for s in (1.1, -1.1, 2.0, -2.0)] if n > 2 else []
        for t, others in zip(*crowd):
            x, z = mix(here, q, min(1.0, (t - t0) / max(t1 - t0, 0.01)))
            block = next((o for o in others if gap(o, (x, z)) < 1.0), None)
            if block:
                turns += [(block[0] + s * nx, block[1] + s * nz) for s in (1.3, -1.3)]
                break
        return [[here, inside(w), q] for w in turns]

    def choose(self, man, aim, t1, top, after=0.3, strict=False):
        """The best reachable place near the aim, and the way to it; strict: that very place."""
        t0, here = man.t, man.at
        crowd = self.others(man, t0, t1, after)
        reach = top * (t1 - t0)
        aim = inside(aim)
        tries = [aim, here] + [(aim[0] + r * math.cos(a), aim[1] + r * math.sin(a)) for r in (0.7, 1.4, 2.2) for a in (i * math.pi / 4 for i in range(8))]
        best = None
        for q in tries[:1] if strict else tries:
            q = inside(toward(here, q, min(reach, gap(here, q))))
            ways = [[here, q]]
            if gap(here, q) > 1.3 and gap(q, aim) < 0.8:
                ways += self.detours(here, q, t0, t1, crowd)
            for way in ways:
                if len(way) > 2 and gap(*way[:2]) + gap(*way[1:]) > reach:
                    continue
                cost = 1.5 * gap(q, aim) + 5.0 * self.clash(way, t0, t1, crowd) + (0.35 if len(way) > 2 else 0)
                if best is None or cost < best[0]:
                    best = (cost, way)
        return best[1]

    # -- moving
    def travel(self, man, way, t1, exact=False):
        """Gets there by t1 as a defender would: runs, backpedals, slides; what time is left he waits."""
        guard = man.name[0] == "D" and not exact                # slides go in whole steps and end near enough
        if guard and any(gap(o.body.at(t1), way[-1]) < 1.7 for o in self.p.men.values() if o is not man):
            guard = False
        total = sum(gap(a, b) for a, b in zip(way, way[1:]))
        left = t1 - man.t
        if total < 0.35:
            return self.stay(man, t1)
        v = total / left
        if v < SLOW:
            left, v = total / SLOW, SLOW
        for a, b in zip(way, way[1:]):
            d = round(left * gap(a, b) / total, 2)
            if d < 0.05:
                continue
            man.heading = (yaw_to(a, b), man.t + d)
            ball = self.p.ball_at(man.t)
            off = abs(turn_by(yaw_to(a, ball), yaw_to(a, b))) if gap(a, ball) > 0.3 else 0
            yaw = man.body.yaw(man.t)
            across = turn_by(yaw, yaw_to(a, b))
            n = max(1, round(gap(a, b)))
            if guard and len(way) == 2 and man.acts and not man.turning and 60 < abs(across) < 118 and 45 < off < 135 and n / d < 4.8 and gap(a, b) > 0.75:
                side = "walk_side_r" if across > 0 else "walk_side_l"
                for _ in range(n):
                    man.add(side, d / n)
            elif off > 100 and v < 5.0 and (man.name[0] == "D" or gap(a, b) < 1.8):
                if d > 0.2 and abs(turn_by(yaw, yaw_to(a, ball))) > 30:
                    man.add("lookball", 0.02)
                    d -= 0.02
                man.add("walk_back", d, b)
            else:
                man.run(b, d)
        if t1 - man.t > 0.05:
            self.stay(man, t1)

    def stay(self, man, t1):
        d = t1 - man.t
        ball = self.p.ball_at(man.t)
        if d > 0.34 and gap(ball, man.at) > 0.3 and abs(turn_by(man.body.yaw(man.t), yaw_to(man.at, ball))) > 22:
            man.add("lookball", 0.02)
            d = t1 - man.t
        if self.p.hold and d > 0.7:                        # a moment's rest, but not for who guards
            return man.add((man.rest, "stand_swing_arm")[gap(man.at, RIM) > 8 and man.name[0] != "D"], d)
        calls = man.name[0] != "D" and d > 0.7 and gap(man.at, RIM) > 8 and self.rng.random() < 0.12 and t1 < self.boards - 0.3
        man.add("position_01" if self.posted(man) else "stand_up_arm" if calls or self.hands_up(man) else man.rest, d)

    def hands_up(self, man):
        """His man has stopped dribbling: now he may crowd him."""
        own = self.p.men[self.p.his_man(man.name, man.t)] if man.name[0] == "D" else None
        if not own or self.p.holder(man.t) != own.name or gap(own.body.at(man.t), man.at) > 2.6:
            return False
        now = next((a for a in reversed(own.acts) if a[0] <= man.t + 0.1), None)
        return bool(now) and now[1] in ("get_twohands", "shoot_fake", "pass_twohands_fake", "stand", "jumper")

    def posted(self, man):
        """His man leans on him with the ball."""
        own = self.p.men[self.p.his_man(man.name, man.t)] if man.name[0] == "D" else None
        now = own and next((a for a in reversed(own.acts) if a[0] <= man.t + 0.1), None)
        return bool(now) and now[1] in ("dribble_postup_02", "dribble_walk_back", "fadeaway_l", "hook") and gap(own.body.at(man.t), man.at) < 2.2

    def next_news(self, t, name):
        """When he next notices something: nobody is equally awake."""
        late = LATE + 0.14 * self.slow[name]
        return min((n + late for n in self.news if n + late > t + 0.35), default=99.0)

    def plan(self, man):
        t = man.t
        date = next(iter(self.dates.get(man.name, [])), None)
        if date:
            need = gap(man.at, date[1]) / 7.2
            if t + need >= date[0] - 0.45 or t >= date[0] - 0.3:
                return self.keep(man, *date)
        if t >= self.boards - 0.05 + 0.25 * self.slow[man.name]:
            return self.rebound(man)
        if self.p.turnover and t >= self.p.turnover + 0.15 + 0.35 * self.slow[man.name]:
            return self.run_back(man)
        if self.p.hold:
            return self.stay(man, max(t + 0.2, min(self.until, self.boards + 0.25 * self.slow[man.name])))
        stop = min(self.next_news(t, man.name), t + 0.75 + 0.5 * self.rng.random(), max(t + 0.3, self.boards + 0.05))
        if date:
            stop = min(stop, max(t + 0.25, date[0] - gap(man.at, date[1]) / 7.2))
        stop = min(stop, self.until)
        stop = self.run_over(man, t, stop)
        if man.name[0] == "D":
            aim, top = self.apart(man, self.place(man.name, stop, man.at), stop), 8.6
        else:
            aim, top = self.space(man, stop), 5.6
        if stop - t < 0.12:
            return self.stay(man, max(stop, t + 0.1))
        back = man.heading and t - man.heading[1] < 0.4 and abs(turn_by(man.heading[0], yaw_to(man.at, aim))) > 100      # no fidgeting
        if gap(aim, man.at) < (1.5 if back else 0.7) and self.clash([man.at, man.at], t, stop, self.others(man, t, stop)) < 0.1:
            return self.stay(man, stop)
        self.travel(man, self.choose(man, aim, stop, top), stop)

    def apart(self, man, aim, t):
        """Leaves a place that a team mate already guards, unless his own man has the ball."""
        if self.mode(man.name, t)[0] != "man" or self.p.holder(t) == self.p.his_man(man.name, t):
            return aim
        for name, mate in self.p.men.items():
            there = mate.body.at(t)
            near = gap(there, aim)
            if name[0] == "D" and mate is not man and 0.1 < near < MATES:
                aim = toward(there, aim, near + 0.7 * (MATES - near))
        return aim

    def run_back(self, man):
        """The ball is lost: one team breaks out, the other turns and chases."""
        x, z = man.at
        wide = 3.0 if man.name[0] == "D" else -1.5
        aim = (x - 7.5, z + (wide if z > 0 else -wide))
        t1 = man.t + 1.0
        ball = self.p.ball_at(t1)
        if gap(aim, ball) < 3.5:                                 # the man with the ball needs room
            aim = toward(ball, aim, 3.5)
        self.travel(man, self.choose(man, aim, t1, 7.6), t1, exact=True)

    def run_over(self, man, t, stop):
        """Plans again shortly before somebody would run into him."""
        here = man.at
        s = t + 0.3
        while s < stop + 0.4:
            if any(gap(o.body.at(s), here) < 0.95 for o in self.p.men.values() if o is not man):
                return min(stop, max(t + 0.25, s - 0.35))
            s += 0.1
        return stop

    def keep(self, man, time, place, acts, late):
        """Gets to the appointment and does what it asks."""
        self.dates[man.name].pop(0)
        strict = not callable(acts) and acts[0][0] in ("get_twohands", "looktarget")
        if late in (None, "jump"):
            t0 = man.t
            if gap(man.at, place) > 1.0 and time - man.t > 0.3:
                self.travel(man, self.choose(man, place, time, 10.0, 0.6, strict), time, exact=True)
            else:
                self.travel_to(man, place, time)
            if strict:
                self.wake(man, t0)
        else:
            t1 = max(time, man.t + gap(man.at, place) / 9.2)
            if t1 > time + 0.04:                              # too late to jump
                t1 = max(man.t + 0.1, time + 0.5)
                self.travel(man, self.choose(man, place, t1, 8.8, 1.0), t1)
                man.add("stand_up_arm", 0.7)
                return self.last(man)
            if t1 - man.t > 0.06:
                self.travel(man, self.choose(man, place, t1, 9.2, 1.0), t1, exact=True)
        for kind, d, target in acts(man) if callable(acts) else acts:
            man.add(kind, d, target)
        self.last(man)

    def last(self, man):
        """Nothing may start after the basket: what he does by then he goes on doing."""
        if self.p.launch and man.t > self.p.settled_at - 0.08:
            man.acts[-1][2] = max(4.0, man.acts[-1][2])
            man.done = True

    def wake(self, man, t0):
        """Whoever idles in the way of a man with an appointment thinks again."""
        for o in self.p.men.values():
            if o is man or o.done or not o.acts or o.acts[-1][1] != o.rest or o.t <= t0:
                continue
            hit = next((t0 + 0.1 * i for i in range(int((man.t - t0 + 0.4) / 0.1)) if gap(man.body.at(t0 + 0.1 * i), o.at) < 1.0), None)
            if hit and hit < o.t:
                since = o.acts[-1][0]
                o.t = round(max(since + 0.05, t0, hit - 0.5), 2)
                o.acts[-1][2] = round(o.t - since, 2)

    def travel_to(self, man, place, t1):
        """To that very place at that very time."""
        d = t1 - man.t
        if d < 0.02:
            return
        place = toward(man.at, place, min(gap(man.at, place), 9.6 * d))
        if gap(man.at, place) < 0.15:
            return self.stay(man, t1)
        v = gap(man.at, place) / d
        if v < 2.6:
            self.stay(man, t1 - gap(man.at, place) / 2.9)
            d = t1 - man.t
        man.run(place, d)

    # -- the attackers who wait
    def space(self, man, t):
        """Keeps the floor wide: slides along his arc away from whoever comes near."""
        p = self.p
        if man.later and t > man.later[0]:
            man.home, man.later = man.later[1], None
        home = man.home
        if gap(man.at, home) > 6 and not man.settled:
            return home
        others = [o.body.at(t) for n, o in p.men.items() if n[0] != "D" and o is not man]
        r, a = gap(home, RIM), math.atan2(-home[1], RIM[0] - home[0])
        for who, t0, t1 in p.drives:              # a drive turns the whole floor with it
            if t0 + 0.2 < t and r > 9:
                x, z = p.men[who].body.at(t1)
                way = math.atan2(-z, RIM[0] - x) - math.atan2(-p.men[who].body.at(t0)[1], RIM[0] - p.men[who].body.at(t0)[0])
                a += math.radians(13) * max(-1.0, min(1.0, 3 * way))
        a += math.radians(5) * self.sway(man.name, t / 2.2)
        best = None
        for turn in (0, 7, -7, 14, -14, 24, -24, 36, -36):
            b = a + math.radians(turn)
            q = (RIM[0] - r * math.cos(b), -r * math.sin(b))
            if q != inside(q, 0.8) or r > 9 and q[0] > 22.6:
                continue
            near = min(gap(q, o) for o in others)
            score = min(near, 6.0) - 0.045 * abs(turn) - 0.25 * gap(q, man.at)
            if best is None or score > best[0]:
                best = (score, q)
        return best[1] if best else home

    # -- the rebound
    def deal(self):
        """Who goes to the glass and who gets back, decided when the ball is in the air."""
        p = self.p
        s = p.men[p.shooter].body.at(self.boards) if p.shooter else RIM
        weak = -1.0 if s[1] > 0.5 else 1.0 if s[1] < -0.5 else (1.0 if self.rng.random() < 0.5 else -1.0)
        x = RIM[0]
        inner = [(x - 1.6, weak * 2.6), (x - 3.3, -weak * 0.6), (x - 0.9, -weak * 2.7)]
        outer = [(x - 3.3, weak * 3.6), (x - 4.9, -weak * 1.8), (x + 0.6, weak * 4.4)]
        self.jobs = {}
        near = gap(s, RIM) < 6                 # then some stand there already
        for side, spots, most in (("D", inner, 1 if near else 2), ("A", outer, 1)):
            team = [(n, m) for n, m in p.men.items() if (n[0] == "D") == (side == "D") and not m.done and n != p.shooter]
            team.sort(key=lambda nm: gap(nm[1].body.at(self.boards), RIM))
            free = list(spots)
            for n, m in team[:most]:
                here = m.body.at(self.boards)
                if gap(here, RIM) > (13.5 if side == "D" else 11.5) or not free:
                    continue
                q = min(free, key=lambda f: gap(f, here))
                free.remove(q)
                self.jobs[n] = ("board", q)

    def rebound(self, man):
        """After the shot everybody is sent back by the engine: whoever goes to the glass must be there by then."""
        if self.jobs is None:
            self.deal()
        job = self.jobs.get(man.name)
        t = man.t
        left = (self.p.settled_at if self.p.launch else t + 2.0) - t - 0.08
        guard = man.name[0] == "D"
        if job and job[0] == "board":
            if left > 0.25 and gap(man.at, job[1]) > 0.4:
                d = min(left, max(0.35, min(1.3, gap(man.at, job[1]) / 6.2)))
                way = self.choose(man, job[1], t + d, 8.0, 2.4)
                far = max(0.1, sum(gap(a, b) for a, b in zip(way, way[1:])))
                for a, b in zip(way, way[1:]):
                    if gap(a, b) > 0.15:
                        man.run(b, d * gap(a, b) / far)
            if guard and t + left - man.t > 0.4 and self.rng.random() < 0.6:
                man.add("stand_against", 0.35)
            man.add("rebound_01" if self.rng.random() < 0.5 else "rebound_02", 4.0)
        else:
            aim, top, d = (max(2.0, man.at[0] - 3.0), man.at[1] * 0.8), 2.6, 1.2
            if guard:                          # keeps his man away from the ball
                own = self.p.men[self.p.his_man(man.name, t)].body.at(t)
                aim, top, d = toward(man.at, toward(own, RIM, 1.7), 2.2), 4.0, 0.7
            d = min(d, left)
            if d > 0.3 and gap(man.at, RIM) > (5 if guard else 9) and self.rng.random() < 0.75 and not self.p.first_miss:
                q = self.choose(man, aim, t + d, top)[-1]
                if gap(q, man.at) > 0.6 and guard:
                    man.run(q, d)
                elif gap(q, man.at) > 0.6:
                    man.add("lookball", 0.02)
                    man.add("walk_back", d - 0.02, q)
            man.add("stand", 4.0)
        man.done = True

    def run(self):
        men = [m for m in self.p.men.values()]
        while True:
            free = [m for m in men if not m.done and m.t < self.until - 0.02]
            if not free:
                break
            man = min(free, key=lambda m: (m.t, m.name))
            before = man.t
            self.plan(man)
            if man.t <= before:
                man.add(man.rest, 0.1)
        for man in men:                        # whoever still has nothing to do watches
            if not man.done and man.acts and man.name not in (self.p.shooter, self.p.ender):
                man.add("stand", 3.0)


def inside(q, edge=0.5):
    return (max(-court.HALF_LENGTH + edge, min(court.HALF_LENGTH - edge, q[0])), max(-court.HALF_WIDTH + edge, min(court.HALF_WIDTH - edge, q[1])))


def off_line(p, a, b):
    dx, dz = b[0] - a[0], b[1] - a[1]
    n = dx * dx + dz * dz or 1e-9
    f = ((p[0] - a[0]) * dx + (p[1] - a[1]) * dz) / n
    if not 0.08 < f < 0.9:                    # next to the passer and the receiver there is no lane
        return 9.0
    return gap(p, (a[0] + f * dx, a[1] + f * dz))


def fill(play):
    Floor(play).run()
