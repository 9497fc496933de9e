"""The dark rim around icons, and around the small pictures of props that stand beside them on screens."""
import numpy as np
from PIL import Image
from scipy import ndimage

RIM, INK = 0.024, np.array((8, 12, 34)) / 255           # how wide it is, as a part of the picture's width


def premultiplied(picture):
    pixels = np.asarray(picture.convert("RGBA"), np.float32) / 255
    pixels[..., :3] *= pixels[..., 3:]
    return pixels


def around(page, part=RIM):
    """`page`: colours times cover, and cover, with room for the rim."""
    high, size = page.shape[:2]
    fine = ndimage.zoom(page[..., 3], 2, order=1)
    away = ndimage.distance_transform_edt(fine < 0.5) / 2
    wide = size * part
    below = np.full_like(away, size)                                                                # heavier at its foot
    below[int(wide * 0.9):] = away[:-int(wide * 0.9)]
    rim = np.clip(wide + 0.5 - np.minimum(away, below), 0, 1).reshape(high, 2, size, 2).mean((1, 3))
    alpha = np.maximum(rim, page[..., 3])
    colour = page[..., :3] + INK * (alpha - page[..., 3])[..., None]
    out = np.concatenate([colour / np.maximum(alpha, 1e-3)[..., None], alpha[..., None]], 2)
    return Image.fromarray((np.clip(out, 0, 1) * 255 + 0.5).astype(np.uint8), "RGBA")


def framed(picture, size, part=RIM):
    """A finished picture in that size, with so much air that the rim fits in."""
    if not part:
        return picture.resize((size, size), Image.LANCZOS)
    room = round(size * (1 - 2.4 * part))
    pixels = premultiplied(picture)
    page, at = np.zeros((size, size, 4), np.float32), (size - room) // 2
    for k in range(4):
        page[at:at + room, at:at + room, k] = np.clip(Image.fromarray(pixels[..., k]).resize((room, room), Image.LANCZOS), 0, 1)
    return around(page, part)
