"""What a defender has to do on time: intercept, take a charge, steal, block, foul."""
import math

from court import RIM, gap, toward


def diary(play, floor):
    """Puts what the defenders have to do on time into their diaries."""
    for deed, name, t, *more in play.deeds:
        if deed == "take":
            (x, z), passer = more                          # steps into the pass and looks at it
            floor.meet(name, t - 0.3, toward((x, z), passer, -1.03), [("looktarget", 0.1, passer), ("get_twohands", 0.32, None),
                                                                      ("dribble_run_forward", 1.26, (x - 8.5, z * 0.6)), ("dribble_run_forward", 1.26, (x - 18, z * 0.5))])
        elif deed == "charge":
            next(act for act in play.men[play.hero].acts if act[1] == "Violation")[3] = name
            floor.meet(name, t - 0.7, more[0], [("looktarget", 0.02, more[1]), ("cross_arm", 0.68, None), ("down_back", 0.7, None), ("down_back_Up", 0.9, None)])
        elif deed == "steal":
            at, (fx, fz) = more                            # in front of him, where both hands just reach the ball
            side = 3.2 if at[1] < 0 else -3.2              # clear of him, and away until the picture changes
            way = lambda back, aside: (at[0] - back * fx - aside * fz, at[1] - back * fz + aside * fx)
            past = way(0.8, side)
            floor.meet(name, t - 0.7, way(-1.5, 0), [("looktarget", 0.2, at), ("trying_steal", 0.3, None), ("get_twohands", 0.16, None), ("Steal", 0.06, None),
                                                     ("dribble_run_forward", 0.63, past), ("dribble_run_forward", 2.52, (past[0] - 20, past[1] * 0.6)), ("stand", 2.0, None)])
        elif deed == "block":
            s, body = more[0], play.men[play.hero].body
            if gap(s, RIM) > 4:
                spot = toward(s, RIM, 1.3)
                floor.meet(name, t - 0.62, spot, [("looktarget", 0.02, s), ("onehand_jump", 0.6, None), ("StealShot", 0.7, (s[0] - 6, s[1] * 2.2 + 1)), ("stand_up_arm", 2.5, None)])
            else:                                          # comes flying from behind or from the other side
                chase = name == "D" + play.hero
                spot = floor.beside(body, t - 1.5, t + 0.3, body.at(t - 0.9) if chase else (RIM[0], -s[1]))
                run = toward(spot, body.at(t - 1.1) if chase else play.men[name].at, 3.6)
                floor.meet(name, t - 0.6, run, [("onehand_jump_foward", 0.6, spot), ("StealShot", 0.7, (s[0] - 6, s[1] * 2.2 + 1)), ("stand_up_arm", 2.5, None)], late="jump")
        elif deed == "fall":
            floor.meet(name, t, toward(more[0], RIM, 1.7), [("down_back", 0.7, None), ("down_back_Up", 0.9, None)])
        elif deed == "foul":
            body = play.men[more[0]].body
            f, (x, z) = body.at(t), body.axes(t)[0]
            ring = [(math.cos(a), math.sin(a)) for a in (i * math.pi / 6 for i in range(12))]
            spots = [(f[0] + 1.15 * c, f[1] + 1.15 * s) for c, s in ring if c * x + s * z > 0.2]         # before him, since both fall back
            near = min(spots, key=lambda q: gap(q, play.men[name].at) + 2 * max(0, 1.2 - gap(q, RIM)))
            floor.meet(name, t - 0.6, near, [("looktarget", 0.02, f), ("onehand_jump", 0.58, None), ("Foul_Back_Back", 0.8, more[0]), ("down_back_Up", 0.9, None)])
        floor.busy.add(name)
