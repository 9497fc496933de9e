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

MOMENTS, WIDTH, HEIGHT = 12, 1560, 300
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


def strip(name, turned, man, moments=MOMENTS, width=WIDTH, height=HEIGHT, fine=1):
    """One clip from one side, as near as its highest moment allows."""
    clip = export.all_clips()[name]
    ball_at = clips_shots.ball_at if name in clips_shots.CLIPS else poses.ball_at
    body = [p for p in who.player(**dict(man, near=False, size=256)) if p['slot'] not in ('emblem', 'number')]
    turn = poses.rot('z', turned).T
    men, bounds = [], []
    for i in range(moments):
        time = clip['length'] * i / (moments if clip.get('loop') else moments - 1)
        parts = [dict(p, v=p['v'] @ turn, n=p['n'] @ turn) for p in figure.pose(body, poses.sample(clip, time))]
        places = np.concatenate([p['v'] for p in parts])
        bounds.append((places.min(0), places.max(0)))
        if has_ball(clip):
            ball = np.asarray(ball_at(clip, time))
            if ball[2] < places[:, 2].max() + 0.5:         # one that flies higher has left the picture
                parts.append(show.ball(ball @ turn))
        men.append(parts)
    low, top = (f([bound[i][2] for bound in bounds]) for i, f in enumerate((min, max)))
    wide = max(most[0] - least[0] for least, most in bounds)
    high = max(top - low + 0.25, 2.2, wide * moments * height / width)
    apart = high * width / height / moments
    row = [dict(p, v=p['v'] + ((i - (moments - 1) / 2) * apart, 0, 0)) for i, man in enumerate(men) for p in man]
    middle = min(low, 0) - 0.1 + high / 2
    picture = draw.draw(list(by_slot(row)), (0, -60, 4), (0, 0, middle), high, width, height, ss=fine, back=show.NAVY, shadow=400, fine=.3)
    return Image.fromarray((np.clip(picture[..., :3], 0, 1) * 255).astype(np.uint8))


if __name__ == '__main__':
    out, *names = sys.argv[1:]
    with Pool(4) as pool:
        rows = pool.starmap(strip, [(name, *view) for name in names for view in VIEWS], 1)
    sheet = Image.new('RGB', (WIDTH, HEIGHT * len(rows)))
    for i, row in enumerate(rows):
        ImageDraw.Draw(row).text((4, 4), names[i // len(VIEWS)])
        sheet.paste(row, (0, HEIGHT * i))
    sheet.save(out)
