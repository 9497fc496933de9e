"""How much of its arm's turn each place of a shoulder takes: tried out against the sculpt with its arm raised.

A place does well when it lies on the flesh of a posed man as it lies on that of the resting one: then nothing folds, hangs between arm and side, or
comes through the shirt.
"""
import numpy as np
from scipy.spatial import cKDTree as Tree

import body as B
import poses
from body import ARM, S, V, both, cone, ell, melt, step

# Where the left hand is, and where the elbow points: hanging, running, passing, catching, shooting, reaching, dunking, cheering
MOMENTS = (
    ((.265, -.05, .985), (.35, 1, -.2)),
    ((.25, -.34, 1.25), (.5, 1, -.3)),
    ((.16, -.62, 1.34), (.8, .5, -.6)),
    ((.10, -.34, 1.95), (.5, -.4, -.8)),
    ((.10, -.36, 2.12), (.5, -.6, -.6)),
    ((.20, -.12, 2.22), (.9, .2, -.3)),
    ((.45, -.25, 2.00), (.9, .3, -.5)),
    ((.78, -.12, 1.75), (.3, .6, -.8)),
    ((.74, .05, 1.35), (.3, .8, -.6)),
    ((.50, -.40, 1.70), (.8, .4, -.6)),
    ((.34, .25, 1.10), (.6, .8, -.2)))
SHARES = np.linspace(0, 1, 21)
COLLAR = V(.03, 0, 1.555)                                  # where a shoulder turns
MISS = .05                                                 # farther off is no worse
NEAR, AROUND = .018, 24                                    # neighbours decide together
GIRDLE = melt(both(.03, cone, (.03, .015, 1.565), (.165, .02, 1.548), .055, .055), both(.04, ell, (.095, .072, 1.43), (.075, .05, .12)))  # rises with the arm



def turns():
    """Finds how shoulder, half the arm and arm are turned against the chest, at each moment."""
    for hand, elbow in MOMENTS:
        moment = {what: np.array(where, float) if np.ndim(where) else where for what, where in poses.STAND.items()}
        turned, _ = poses.solve({**moment, 'L': V(*hand), 'Le': V(*elbow)})
        yield [turned['chest'].T @ turned[bone + '.L'] for bone in ('shoulder', 'delt', 'upperarm')]


def carried(p):
    """How far a place of the trunk goes with the shoulder."""
    return step(.05, .17, p[:, 0]) * step(1.40, 1.54, p[:, 2]) * .75


def arm_share(p):
    """For places of the sculpt's left half: 0 stays with the trunk, 1 turns with the arm."""
    rises, flesh = carried(p)[:, None], B.upper(p)
    cost = 2e-4 * (SHARES - step(-.05, .15, (p - S) @ ARM)[:, None]) ** 2      # decides where nothing else does
    for shoulder, half, arm in turns():
        joint = COLLAR + shoulder @ (S - COLLAR)
        stays = p * (1 - rises) + (COLLAR + (p - COLLAR) @ shoulder.T) * rises
        halfway, goes = joint + (p - S) @ half.T, joint + (p - S) @ arm.T
        posed = melt((.01, B.torso), (.03, lambda x: GIRDLE(COLLAR + (x - COLLAR) @ shoulder)), (.035, lambda x: B.arm(S + (x - joint) @ arm)))
        for i, share in enumerate(SHARES):
            place = stays * max(1 - 2 * share, 0) + halfway * (1 - abs(2 * share - 1)) + goes * max(2 * share - 1, 0)
            cost[:, i] += np.minimum(np.abs(posed(place) - flesh), MISS) ** 2 / len(MOMENTS)

    facing = np.concatenate([p, B.grad(B.upper, p) * .03], 1)                   # arm and side are no neighbours
    far, near = Tree(facing).query(facing, AROUND)
    weight = np.exp(-(far / NEAR) ** 2)
    weight /= weight.sum(1, keepdims=True)
    for _ in range(3):
        cost = np.einsum('pn,pns->ps', weight, cost[near])
    share = SHARES[cost.argmin(1)]
    for _ in range(8):
        share = (weight * share[near]).sum(1)
    return share


def hang(parts):
    """Gives the skin of trunk and arms its weights about the shoulders; the arms come as if all of them turned with the arm."""
    left = [p['v'] * np.where(p['v'][:, :1] < 0, [-1, 1, 1], [1, 1, 1]) for p in parts]
    share = arm_share(np.concatenate(left))
    for part, share in zip(parts, np.split(share, np.cumsum([len(p) for p in left])[:-1])):
        trunk, arm = B.w_torso(part['v']), B.w_arm(part['v'])
        part['w'] = trunk * (1 - share)[:, None] + arm * share[:, None]
