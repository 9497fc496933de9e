#!/usr/bin/python3
"""Clips as strips of twelve moments with the ball, from the side and from ahead.

strips.py OUT.png CLIP...
"""
import sys
from multiprocessing import Pool

import numpy as np
from PIL import Image, ImageDraw

import clips_shots
import draw
import export
import figure
import poses
import show
import who

MOMENTS, APART = 12, 1.25                                  # metres from man to man
WIDTH, HEIGHT = 1560, 300
VIEWS = ((90, show.MEN[3]), (-30, show.MEN[1]))            # how far he is turned, and who he is


def has_ball(clip):
    hands = [np.max(key[hand]) for _, key in clip['keys'] for hand in ('Lb', 'Rb') if hand in key]
    return bool(clip.get('air')) or max(hands, default=0) > 0


def by_slot(parts):
    """The same stuff of all men as one part: twelve men are drawn as quickly as one."""
    slots = {}
    for part in parts:
        slots.setdefault(part.get('slot', 'ball'), []).append(part)
    for same in slots.values():
        material = {k: v for k, v in same[0]['mat'].items() if k != 'normal'}
        yield dict(figure.merge_w(same), mat=material, **{k: np.concatenate([p[k] for p in same]) for k in ('n', 'uv')})


def strip(job):
    name, (turned, man) = job
    clip = export.all_clips()[name]
    ball_at = clips_shots.ball_at if name in clips_shots.CLIPS else poses.ball_at
    body = [p for p in who.player(**dict(man, near=False, size=256)) if p['slot'] not in ('emblem', 'number')]
    turn = poses.rot('z', turned).T
    row = []
    for i in range(MOMENTS):
        time = clip['length'] * i / (MOMENTS if clip.get('loop') else MOMENTS - 1)
        parts = figure.pose(body, poses.sample(clip, time))
        if has_ball(clip):
            parts.append(show.ball(np.asarray(ball_at(clip, time))))
        place = np.array([(i - (MOMENTS - 1) / 2) * APART, 0, 0])
        row += [dict(p, v=p['v'] @ turn + place, n=p['n'] @ turn) for p in parts]
    picture = draw.draw(list(by_slot(row)), (0, -60, 4), (0, 0, 1.2), 2.9, WIDTH, HEIGHT, ss=1, back=show.NAVY, shadow=400, fine=.3)
    picture = Image.fromarray((np.clip(picture[..., :3], 0, 1) * 255).astype(np.uint8))
    ImageDraw.Draw(picture).text((4, 4), '%s  %.2f s' % (name, clip['length']))
    return picture


if __name__ == '__main__':
    out, *names = sys.argv[1:]
    with Pool(4) as pool:
        rows = pool.map(strip, [(name, view) for name in names for view in VIEWS], 1)
    sheet = Image.new('RGB', (WIDTH, HEIGHT * len(rows)))
    for i, row in enumerate(rows):
        sheet.paste(row, (0, HEIGHT * i))
    sheet.save(out)
