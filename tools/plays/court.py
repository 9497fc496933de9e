"""The court and its clock: where things are, what every action does at which moment, and a replay of a whole play.

compile.py asks it where a player stands after an action; check.py and strip.py replay finished plays with it.
Units: 1.7 a metre, seconds of match time. x runs along the court towards the attacked basket, z across it
(the viewer sits at negative z, which is the attackers' right hand). A yaw of 90 looks at the attacked basket.
"""
import heapq
import math

RIM = (21.7, 0.0)
HALF_LENGTH, HALF_WIDTH = 24.35, 12.95
FREE_THROW, THREE, CORNER, LANE = 7.1, 12.3, 11.4, 4.15
RIM_HEIGHT, HANDS, ABOVE = 5.4, 2.2, 4.8     # above: where a lob is caught
START = 0.1                                   # scripts begin this long after the set-up

# A step of an action: (moment after its start, what, ...). Lengths given as "d" are the action's own duration.
#   turn WHERE TIME     hoop, target, ball, back
#   go TURN             straight to the target over d; TURN: faces it on the way
#   step AHEAD RIGHT TIME
#   jump TIME HEIGHT
#   hold / drop / catch / take     the ball into the hand / let go / caught / taken out of the air
#   pass LEAVES END     d is the flight time; END: chest, lob, bounce, loose
#   shot FLIGHT         the ball leaves for the rim
#   dunk MOVE HANG LAND BACK
SHOT = [(0, "turn", "hoop", 0.1)]
RUNUP = [(0, "go?", True), (0, "hold")]
LOOK = (0, "turn", "target", 0.3)


def dunk(move, hang, land, back, *more):
    return [(0, "turn", "hoop", 0.0), (0, "hold?"), *more, (0, "dunk", move, hang, land, back)]


STEPS = {
    "stand": [], "stand_low": [], "stand_swing_arm": [], "stand_up_arm": [], "angry": [],
    "stand_turn": [(0.1, "turn", "hoop", "d")], "lookhoop": [(0, "turn", "hoop", "d")], "lookback": [(0, "turn", "back", "d")],
    "dropball": [(0, "drop")], "lookball": [(0, "turn", "ball", 0.3)], "looktarget": [LOOK],
    "pivot": [(0.1, "turn", "hoop", "d"), (0.1, "step", 1, 0, "d")], "pivot_back": [(0.1, "turn", "hoop", "d"), (0, "step", -1, 0, "d")],
    "trying_steal": [], "position_01": [(0, "creep", 0.057)], "position_02": [(0, "creep", 0.057)],
    "rebound_01": [(0.1, "turn", "hoop", 0.3)], "rebound_02": [(0.1, "turn", "hoop", 0.3)],
    # shots
    "jumper": SHOT + [(0.96, "shot", "jumper")], "jumper_fail": SHOT + [(0.96, "miss", "jumper")],
    "fadeaway_l": [(1.13, "step", 1, 0, 0.3), (1.33, "spin", 0.3), (1.33, "step", 1, 0, 0.3), (1.8, "step", -1, 0, 0.3), (2.1, "shot", "jumper")],
    "stepback": [(0, "hold"), (0.26, "hop", 0.2), (0.96, "shot", "jumper")],
    "paintzone": SHOT + [(0.46, "shot", "jumper")],
    "hook": [(0.5, "shot", "hook")],
    "midrange_higher": [(0, "hold"), (0.2, "step", -1, 0, 0.33), (0.9, "shot", "jumper")],
    "free_throw": [(1.7, "shot", "free_throw")],
    "layup": RUNUP + [(0.5, "shot", "layup")], "layup_fail": RUNUP + [(0.5, "miss", "layup")],
    "layup_reverse": RUNUP + [(0.91, "shot", "close")], "layup_double": RUNUP + [(1.0, "shot", "close")],
    "floater": RUNUP + [(0.73, "shot", "jumper")], "layup_scoop": RUNUP + [(1.5, "shot", "scoop")],
    "up_under": RUNUP + [(1.0, "shot", "contact")],
    "contact_shoot": RUNUP + [(0.98, "step", 1, 0, 0.4), (0.98, "shot", "contact")],
    "spin_rayup": RUNUP + [(1.05, "shot", "scoop")], "spin_rayup_l": RUNUP + [(1.05, "shot", "scoop")],
    "tipin_shoot": [(0, "take"), (0.72, "shot", "tip")], "tipin_shoot2": [(0, "take"), (0.81, "shot", "tip")], "tipin_shoot3": [(0, "take"), (0.77, "shot", "tip")],
    "shoot_fake": [(0, "hold"), (0.1, "turn", "hoop", "d")],
    # dunks
    "dunk_twohands": dunk(0.45, 0.4, 0.4, -0.3), "dunk_twohands_super": dunk(0.6, 0.6, 0.3, -0.3), "dunk_twohands_hang": dunk(0.5, 1.2, 0.1, 0),
    "dunk_onehand": dunk(0.5, 0.3, 0.3, -0.3), "dunk_onehand_super": dunk(0.5, 0.3, 0.5, -0.3), "dunk_onehand_hang": dunk(0.5, 1.1, 0.05, 0),
    "dunk_backhands": dunk(0.5, 0.2, 0.4, 0), "dunk_backhands_super": dunk(0.5, 0.2, 0.5, 0), "dunk_backhands_hang": dunk(0.4, 0.5, 0.5, 0),
    "dunk_windmil": dunk(0.9, 0.5, 0.01, 0), "dunk_windmil_super": dunk(0.9, 0.3, 0.01, 0), "dunk_double": dunk(1.0, 0.5, 0.3, 0),
    "dunk_spin": dunk(0.5, 0.5, 0.15, -0.1), "dunk_spin_super": dunk(0.5, 0.65, 0.1, -0.3),
    "dunk_alley_oop": dunk(0.5, 0.3, 0.5, 0, (0.41, "catch")), "sky_dunk": dunk(0.78, 0.3, 0.4, 0), "t_hawk_dunk": dunk(0.78, 0.3, 0.5, 0),
    "twohand_dunk_hang2": dunk(0.55, 1.5, 0.6, 0, (0.6, "catch")),
    # catches and jumps
    "get_twohands": [(0.2, "catch")], "get_onehand": [(0.2, "catch")],
    "get_twohands_jump": [(0.3, "step?", 1, 0, 0.5), (0.4, "jump", 0.5, 1), (0.66, "catch")], "get_onehand_jump": [(0.4, "jump", 0.5, 1), (0.66, "catch")],
    "twohands_jump": [(0.8, "jump", 0.5, 1.5)], "onehand_jump": [(0.4, "jump", 0.5, 1)],
    "onehand_jump_foward": [(0, "go?", True), (0.4, "jump", 0.5, 1)],
    "onehand_jump_move": [(0.5, "step?", 1.5, 0, 0.5), (0.5, "jump", 0.4, 1)], "onehand_jump_moveforwarding": [(0.5, "step?", 3, 0, 0.5), (0.5, "jump", 0.6, 1)],
    # passes
    "pass_twohands": [LOOK, (0.2, "pass", "chest")], "pass_onehands": [LOOK, (0.2, "pass", "chest")],
    "pass_twohands_up": [(0, "hold"), LOOK, (0.4, "pass", "lob")], "pass_onehands_up": [(0, "hold"), LOOK, (0.3, "pass", "lob")],
    "pass_onehands_behind": [(0, "hold"), (0.2, "pass", "chest")], "pass_onehands_behind_left": [(0, "hold"), (0.2, "pass", "chest")],
    "pass_onehands_jump": [(0, "hold"), LOOK, (0.23, "jump", 0.5, 1.5), (0.36, "pass", "chest")],
    "handoff": [(0, "hold"), LOOK, (0.3, "pass", "chest")], "handoff_stay": [(0, "hold")],
    "pass_twohands_bound": [LOOK, (0.2, "pass", "bounce")],
    "pass_twohands_miss": [LOOK, (0.2, "throw")], "pass_onehands_miss": [LOOK, (0.2, "throw")],
    "pass_twohands_fake": [(0, "hold"), LOOK], "pass_twohands_up_fake": [(0, "hold"), LOOK],
    "pass_layup_pass": [(0, "step", 2, 0, 0.5), (0, "hold"), (0.5, "pass", "lob")],
    # moves
    "walk_forward": [(0, "go?", True)], "run_forward": [(0, "go?", True)], "jogging_01": [(0, "go?", True)], "jogging_02": [(0, "go?", True)],
    "walk_side_l": [(0, "step", 0, -1, "d")], "walk_side_r": [(0, "step", 0, 1, "d")], "walk_back": [(0, "back")],
    "slowturn_01": [(0.1, "turn", "hoop", "d")], "slowturn_02": [(0.1, "turn", "hoop", "d")],
    "cross_arm": [], "hit_01": [(0.2, "step", -1, 0, 0.5)], "hit_02": [], "stand_against": [],
    # dribbles
    "dribble_stand": [(0, "hold")], "dribble_walk_forward": [(0, "go?", True), (0, "hold")], "dribble_run_forward": [(0, "go?", True), (0, "hold")],
    "dribble_walk_back": [(0, "go?", False), (0, "hold")], "dribble_postup_01": [(0, "go?", True), (0, "hold")], "dribble_postup_02": [(0, "go?", True), (0, "hold"), (0, "creep", 0.16)],
    "dribble_postup_pushback": [],
    "euro_l": [(0, "hold"), (0, "euro", -1)], "euro_r": [(0, "hold"), (0, "euro", 1)],
    "spinmove_l": [(0, "step", 2, -2, 0.5)], "spinmove_r": [(0, "step", 2, 2, 0.5)],
    "crossover_l": [(0, "hold"), (0, "cross", -1)], "crossover_r": [(0, "hold"), (0, "cross", 1)],
    "legthough_1": [], "dribble_stepback": [], "dribble_stepback_punch": [], "postup_pivot": [],
    "stop_cross_over": [(0, "go?", False), (0.1, "turn", "hoop", "d")],
    # falls, contact, notices
    "down_back": [(0, "step", -1, 0, 0.5)], "down_forward": [(0.03, "step", 1, 0, 0.5)], "down_forwardfar": [(0.03, "step", 1, 0, 1.0)],
    "down_side_l": [(0.16, "step", 0, -2, 0.5)], "down_side_r": [(0.16, "step", 0, 2, 0.5)],
    "down_back_Up": [], "down_forward_Up": [], "down_Side_L_Up": [], "down_Side_R_Up": [],
    "Steal": [(0, "steal")], "StealShot": [(0, "block")], "Violation": [], "Missed": [],
    "Foul_Back_Forward": [(0, "foul", "down_back", "down_forward")], "Foul_Forward_Back": [(0, "foul", "down_forward", "down_back")],
    "Foul_Back_Back": [(0, "foul", "down_back", "down_back")], "Foul_Forward_Forward": [(0, "foul", "down_forward", "down_forward")],
    "Posetion_End": [(0, "end")],
    "BackboardAndDunk": [(0.5, "toss"), (0.9, "play", "dunk_onehand"), (1.6, "catch")],
}
STEPS["fadeaway_r"] = STEPS["fadeaway_l"]
STEPS["stepback_side_l"] = STEPS["stepback_side_r"] = STEPS["stepback"]
NEEDS_TARGET = {k for k, v in STEPS.items() if any(s[1] in ("pass", "foul", "throw", "hop", "toss") or s[1:3] == ("turn", "target") for s in v)}
NO_FRAME = {"Posetion_End", "Steal", "StealShot", "Foul_Back_Forward", "Foul_Forward_Back", "Foul_Back_Back", "Foul_Forward_Forward", "BackboardAndDunk"}
WATCHERS = {"stand", "stand_low", "walk_side_l", "walk_side_r"}        # these turn round to watch a shot and drop the rest of their script
# What the game makes of an action towards the left basket (Mirrored in PlayerAction.cpp), and what `flip` makes of it.
MIRRORED = {"stepback_side_l": "stepback_side_r", "walk_side_l": "walk_side_r", "euro_l": "euro_r", "spinmove_l": "spinmove_r",
            "crossover_l": "crossover_r", "down_side_l": "down_side_r"}
MIRRORED |= {b: a for a, b in MIRRORED.items()} | {"spin_rayup": "spin_rayup_l", "pass_onehands_behind": "pass_onehands_behind_left"}
FLIP = MIRRORED | {b: a for a, b in MIRRORED.items()} | {"down_Side_L_Up": "down_Side_R_Up", "down_Side_R_Up": "down_Side_L_Up"}
TIME_OF = {name: next((s[0] for s in steps if s[1] in ("shot", "miss", "pass", "catch", "throw")), None) for name, steps in STEPS.items()}


def flight(kind, far):
    """How long a shot from `far` away is in the air, and how long after its launch step the ball leaves."""
    d = math.hypot(far, RIM_HEIGHT)
    hold = lambda f, lo, hi: max(lo, min(hi, f * d))
    return {"jumper": (hold(0.08, 0.9, 1.5), 0), "hook": (1.0, 0), "layup": (hold(0.06, 0.4, 1.5), 0), "close": (0.4, 0), "free_throw": (1.0, 0),
            "contact": (hold(0.03, 0.3, 1.2), 0.7), "scoop": (hold(0.07, 0.4, 1.5), 0), "tip": (0.4, 0)}[kind]


def gap(a, b):
    return math.hypot(a[0] - b[0], a[1] - b[1])


def gait(v):
    """The clip for a speed."""
    return "walk_forward" if v < 3.3 else "jogging_02" if v < 6.7 else "run_forward"


def toward(a, b, r):
    """The point r away from a in the direction of b."""
    g = gap(a, b) or 1
    return (a[0] + (b[0] - a[0]) / g * r, a[1] + (b[1] - a[1]) / g * r)


def mix(a, b, f):
    return (a[0] + (b[0] - a[0]) * f, a[1] + (b[1] - a[1]) * f)


def along(way, s):
    """The point s along a way of points."""
    for a, b in zip(way, way[1:]):
        g = gap(a, b)
        if s <= g + 1e-9:
            return mix(a, b, s / g if g else 1)
        s -= g
    return way[-1]


def yaw_to(a, b):
    return math.degrees(math.atan2(b[0] - a[0], b[1] - a[1]))


def turn_by(a, b):
    """The short way from yaw a to yaw b."""
    return (b - a + 180) % 360 - 180


class Body:
    """One player on the floor: position and facing at any moment so far decided."""

    def __init__(self, at, yaw):
        self.at0, self.yaw0 = at, yaw
        self.moves, self.turns, self.jumps = [], [], []

    def at(self, t):
        x, z = self.at0
        for a, b, dx, dz in self.moves:
            if t > a:
                f = 1.0 if t >= b else (t - a) / (b - a)
                x += dx * f
                z += dz * f
        return x, z

    def yaw(self, t):
        y = self.yaw0
        for a, b, frm, by in self.turns:
            if t >= a:
                y = frm + by * (1.0 if t >= b else (t - a) / (b - a))
        return y

    def height(self, t):
        return max([0.0] + [h * (1 - abs(2 * (t - a) / (b - a) - 1)) for a, b, h in self.jumps if a < t < b])

    def axes(self, t):
        r = math.radians(self.yaw(t))
        return (math.sin(r), math.cos(r)), (math.cos(r), -math.sin(r))

    def move(self, t, time, dx, dz):
        if time <= 0:
            time = 1e-6
        self.moves.append((t, t + time, dx, dz))

    def move_to(self, t, time, p):
        x, z = self.at(t)
        self.move(t, time, p[0] - x, p[1] - z)

    def step(self, t, time, ahead, right):
        f, r = self.axes(t)
        self.move(t, time, f[0] * ahead + r[0] * right, f[1] * ahead + r[1] * right)

    def face(self, t, time, p):
        x = self.at(t)
        if gap(x, p) < 1e-3:
            return
        y = self.yaw(t)
        self.turns.append((t, t + max(time, 1e-6), y, turn_by(y, yaw_to(x, p))))

    def stop(self, t):
        """Stops every move and turn where it is."""
        here, y = self.at(t), self.yaw(t)
        self.moves = [(a, b, dx, dz) if b <= t else (a, t, dx * (t - a) / (b - a), dz * (t - a) / (b - a)) for a, b, dx, dz in self.moves if a < t]
        self.turns = [m for m in self.turns if m[0] < t] + [(t, t + 1e-6, y, 0.0)]
        return here

    def do(self, t, what, args, d, target, rim, ball):
        """The part of a step that moves or turns the body."""
        span = lambda v: d if v == "d" else v
        if what == "turn":
            where, time = args
            x, z = self.at(t)
            f, _ = self.axes(t)
            point = {"hoop": rim, "target": target, "ball": ball, "back": (x - f[0], z - f[1])}[where]
            if point:
                self.face(t, span(time), point)
        elif what == "go?" and target:
            self.move_to(t, d, target)
            if args[0]:
                self.face(t, 0.1, target)
        elif what == "back":
            self.move_to(t, d, target) if target else self.step(t, d, -1, 0)
        elif what == "hop" and target:
            self.move_to(t, args[0], target)
        elif what == "step" or what == "step?" and target:
            self.step(t, span(args[2]), args[0], args[1])
        elif what == "creep":
            self.step(t, d, -args[0] * d, 0)
        elif what == "spin":
            y = self.yaw(t)
            self.turns.append((t, t + args[0], y, -180.0))
        elif what == "jump":
            self.jumps.append((t, t + args[0], args[1]))
        elif what in ("euro", "cross"):
            f, r = self.axes(t)
            a = args[0]
            A, B = ((0.5 * f[0] - a * r[0], 0.5 * f[1] - a * r[1]), (0.5 * f[0] + a * r[0], 0.5 * f[1] + a * r[1]))
            n = math.hypot(*A)
            A, B = (A[0] / n, A[1] / n), (B[0] / n, B[1] / n)
            if what == "euro":
                self.move(t, 0.2, *A)
                self.move(t + 0.23, 0.3, 4 * B[0], 4 * B[1])
            else:
                self.move(t + 0.4, 0.5, A[0] + 2.5 * B[0], A[1] + 2.5 * B[1])
        elif what == "dunk":
            move, hang, land, back = args
            self.face(t, 0.0, rim)
            f, _ = self.axes(t + 1e-4)
            self.move_to(t + 0.1, move, (rim[0] - 0.9 * f[0], rim[1] - 0.9 * f[1]))
            self.jumps.append((t + 0.1, t + 0.3 + move + hang + land, 2.6))
            if back:
                self.move(t + 0.3 + move + hang, land, f[0] * back, f[1] * back)


class Replay:
    """Plays a finished play (the exported record) on the engine's clock, for one direction of attack."""

    def __init__(self, play, way=1):
        self.play, self.way = play, way
        self.rim = (RIM[0] * way, 0.0)
        self.heap, self.n = [], 0
        self.names, self.body, self.log, self.events = [], {}, {}, []
        self.prev, self.cut = {}, {}           # the last action of each, and when the rest of his script was dropped
        self.ball, self.holder, self.stolen = [], None, False
        self.ends, self.scored_at, self.problems = [], None, []
        self.fail_first = play.get("bFailFirstShot", False)
        for side, list_ in (("A", play["teamLeft"]), ("D", play["teamRight"])):
            for k, man in enumerate(list_, 1):
                name = f"{side}{k}"
                self.names.append(name)
                self.body[name] = Body(self.point(man["position"]), man.get("face", 90))
                self.log[name], self.prev[name], self.cut[name] = [], "stand", None
                t = START
                for a in man["actionList"]:
                    self.at(t, self.start, name, a)
                    t += a[1]
        if play.get("ballPlayer"):
            self.holder = f"A{play['ballPlayer']}"
            self.ball.append(("held", 0.0, self.holder))
        else:
            x, y, z = play.get("ball", (0, 0.2, 0))
            self.ball.append(("rest", 0.0, (x * way, y, z)))
        while self.heap:
            t, _, f, args = heapq.heappop(self.heap)
            f(t, *args)

    def at(self, t, f, *args):
        self.n += 1
        heapq.heappush(self.heap, (t, self.n, f, args))

    def point(self, p):
        return (p[0] * self.way, p[1])

    def place(self, target):
        """A target's place: a point of the floor or where a player of the set-up stood."""
        if target is None:
            return None
        if isinstance(target, str):
            return self.body[target].at0
        return self.point(target if len(target) == 2 else (target[0], target[2]))

    def fix(self, name):
        return name if self.way == 1 else MIRRORED.get(name, name)

    # -- players
    def start(self, t, name, action):
        if self.cut[name] is not None and t >= self.cut[name] - 1e-9:
            self.events.append((t, name, "dropped", action[0]))
            return
        self.log[name].append((t, action))
        self.act(t, name, action)

    def act(self, t, name, action):
        kind, d = self.fix(action[0]), action[1]
        target = action[2] if len(action) > 2 else None
        if kind not in STEPS:
            self.problems.append(f"{name} {t:.2f}: unknown action {kind}")
            return
        for s in STEPS[kind]:
            self.at(t + s[0], self.step, name, s[1], s[2:], d, target, kind)
        if kind not in NO_FRAME:
            self.prev[name] = kind

    def step(self, t, name, what, args, d, target, kind):
        bx, _, bz = self.ball_at(t)
        self.body[name].do(t, what, args, d, self.place(target), self.rim, (bx, bz))
        deed = getattr(self, "on_" + what, None)
        if deed:
            deed(t, name, kind, args, d, target)

    def on_hold(self, t, name, kind, args, d, target):
        if self.holder != name:
            self.problems.append(f"{name} {t:.2f}: {kind} without the ball")

    def on_drop(self, t, name, kind, args, d, target):
        self.let_go(t, name, kind, ("free", t, self.ball_at(t), (0, 0, 0)))

    def on_catch(self, t, name, kind, args, d, target):
        if not self.play.get("bPassMiss"):
            self.on_take(t, name, kind, args, d, target)
            self.ball.append(("held", t, name))

    def on_take(self, t, name, kind, args, d, target):
        x, y, z = self.ball_at(t)
        self.events.append((t, name, "catch", (gap((x, z), self.body[name].at(t)), y, self.ball[-1][0], self.holder)))
        self.holder = name

    def on_pass(self, t, name, kind, args, d, target):
        if self.holder != name:
            self.problems.append(f"{name} {t:.2f}: passes without the ball")
            return
        how = args[0]
        x, z = self.body[target].at(t) if how == "bounce" and isinstance(target, str) else self.place(target)
        self.holder = None
        self.ball.append(("fly", t, t + d, self.ball_at(t), (x, ABOVE if how == "lob" else HANDS, z), {"chest": 0.0, "lob": 2.0, "bounce": -1.0}[how]))
        self.events.append((t, name, "pass", (kind, t + d, target)))

    def on_throw(self, t, name, kind, args, d, target):
        a, b = self.ball_at(t), self.place(target)
        self.let_go(t, name, kind, ("free", t, a, (b[0] - a[0], -a[1], b[1] - a[2])))

    def on_shot(self, t, name, kind, args, d, target, what="shot"):
        fl, delay = flight(args[0], gap(self.body[name].at(t), self.rim))
        self.at(t + delay, self.release, name, what, fl, kind)

    def on_miss(self, t, name, kind, args, d, target):
        self.on_shot(t, name, kind, args, d, target, "miss")

    def on_dunk(self, t, name, kind, args, d, target):
        move, hang, *_ = args
        self.at(t + 0.3 + move, self.slam, name, kind)
        self.at(t + 0.3 + move + hang, self.dunked, name, kind)

    def on_toss(self, t, name, kind, args, d, target):
        a, (x, z) = self.ball_at(t), self.place(target)
        self.holder = None
        self.ball += [("fly", t, t + 0.6, a, (x, 7.0, z), 0.5), ("fly", t + 0.6, t + 1.2, (x, 7.0, z), a, 0.0)]

    def on_play(self, t, name, kind, args, d, target):
        self.act(t, name, [args[0], 1.0])

    def on_steal(self, t, name, kind, args, d, target):
        if not self.holder:
            self.problems.append(f"{name} {t:.2f}: steals a ball that nobody holds")
        body = self.body[name]
        (x, z), _ = body.axes(t)
        self.events.append((t, name, "steal", gap(body.at(t), self.body[self.holder].at(t)) if self.holder else 99))
        self.holder, self.stolen = None, True
        self.ball.append(("free", t, self.ball_at(t), (5 * x, 0, 5 * z)))

    def on_block(self, t, name, kind, args, d, target):
        if not self.holder:
            self.problems.append(f"{name} {t:.2f}: blocks a ball that nobody holds")
            return
        a, shooter = self.body[name].at(t), self.body[self.holder].at(t)
        self.events.append((t, name, "block", gap(a, shooter)))
        b = self.place(target) or shooter
        n = gap(a, b) or 1
        x, y, z = self.ball_at(t)
        self.holder, self.stolen = None, True
        self.ball.append(("free", t, (x, y + 3.0, z), (15 * (b[0] - a[0]) / n, 0, 15 * (b[1] - a[1]) / n)))

    def on_foul(self, t, name, kind, args, d, target):
        self.events.append((t, name, "foul", gap(self.body[name].at(t), self.body[target].at(t))))
        self.act(t, target, [args[1], 1.0])
        self.at(t + 0.1, self.act, name, [args[0], 1.0])

    def on_end(self, t, name, kind, args, d, target):
        self.ends.append((t, "script", name))

    def let_go(self, t, name, kind, flight_):
        if self.holder != name:
            self.problems.append(f"{name} {t:.2f}: {kind} without the ball")
        self.holder = None
        self.ball.append(flight_)

    # -- shots
    def release(self, t, name, what, fl, kind):
        if self.stolen:
            return
        if self.holder != name:
            self.problems.append(f"{name} {t:.2f}: {kind} without the ball in hand")
            return
        a = self.ball_at(t)
        self.holder = None
        up = {"free_throw": 3.2, "floater": 2.7}.get(kind, 0.2 * gap(a[::2], self.rim) + 0.6)
        first = what == "miss" or self.fail_first
        self.fail_first = False
        self.events.append((t, name, "shot", (kind, gap(self.body[name].at(t), self.rim), first)))
        self.ball.append(("fly", t, t + fl, a, (self.rim[0] - (0.5 * self.way if first else 0), RIM_HEIGHT, 0.0), up))
        if first:
            self.ball.append(("free", t + fl, (self.rim[0] - 0.5 * self.way, RIM_HEIGHT, 0.0), (-1.1 * self.way, 5.0, 0.0)))
        else:
            self.ball.append(("free", t + fl, (self.rim[0], RIM_HEIGHT, 0.0), (0, -8.0, 0.0)))
            self.at(t + fl, self.settle, name)
        if what == "shot" and self.play.get("pointType") != 3:
            self.at(t + 0.3, self.watch, name)

    def slam(self, t, name, kind):
        if self.holder != name:
            self.events.append((t, name, "empty dunk", kind))
            return
        self.holder = None
        self.events.append((t, name, "shot", (kind, 0.0, False)))
        self.ball.append(("free", t, (self.rim[0], RIM_HEIGHT, 0.0), (0, -7.0, 0)))

    def dunked(self, t, name, kind):
        if any(e[1] == name and e[2] == "empty dunk" for e in self.events):
            return
        self.settle(t, name)
        self.at(t + 0.2, self.watch, name)

    def settle(self, t, name):
        self.scored_at = t
        self.ends.append((t, "shot", name))

    def watch(self, t, shooter):
        for name in self.names:
            if name != shooter and self.prev[name] in WATCHERS and self.cut[name] is None:
                self.cut[name] = t
                self.body[name].stop(t)
                self.body[name].face(t + 0.3, 0.4, self.rim)

    # -- the ball
    def holder_at(self, t):
        piece = next((p for p in reversed(self.ball) if p[1] <= t + 1e-9), None)
        return piece[2] if piece and piece[0] == "held" else None

    def ball_at(self, t):
        piece = next((p for p in reversed(self.ball) if p[1] <= t + 1e-9), self.ball[0] if self.ball else None)
        if piece is None:
            return (0.0, 0.2, 0.0)
        if piece[0] == "held":
            b = self.body[piece[2]]
            x, z = b.at(t)
            f, r = b.axes(t)
            return (x + 0.4 * f[0] + 0.25 * r[0], 1.7 + b.height(t), z + 0.4 * f[1] + 0.25 * r[1])
        if piece[0] == "rest":
            return piece[2]
        if piece[0] == "fly":
            _, t0, t1, a, b, up = piece
            u = max(0.0, min(1.0, (t - t0) / max(t1 - t0, 1e-6)))
            return (a[0] + (b[0] - a[0]) * u, max(0.2, a[1] + (b[1] - a[1]) * u + 4 * up * u * (1 - u)), a[2] + (b[2] - a[2]) * u)
        _, t0, (x, y, z), (vx, vy, vz) = piece
        s = t - t0                                     # falls, bounces, rolls
        x, z = x + vx * min(s, 2.0), z + vz * min(s, 2.0)
        while s > 0:
            land = (vy + math.sqrt(max(0.0, vy * vy + 2 * 9.81 * max(0.0, y - 0.2)))) / 9.81
            if s < land or land < 0.05:
                y = max(0.2, y + vy * s - 4.905 * s * s) if land >= 0.05 else 0.2
                break
            s, vy, y = s - land, 0.72 * (9.81 * land - vy), 0.2
        return (x, y, z)
