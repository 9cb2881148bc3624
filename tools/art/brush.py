"""The look of brush strokes: edges wobble, and a grain of light lies on all colours. Kept apart from the drawings, since
an SVG filter takes twenty times as long for the same."""
import functools

import numpy as np
from PIL import Image

ROWS = 64  # painted at a time: they stay in the processor's cache


@functools.cache
def lattice(seed):
    """Order and directions of Perlin's noise, as SVG's feTurbulence draws them: directions[channel, point] is (x, y)."""
    def numbers():
        nonlocal seed
        while True:
            seed = 16807 * (seed % 127773) - 2836 * (seed // 127773)
            seed += 2147483647 if seed <= 0 else 0
            yield seed

    number = numbers()
    directions = np.array([[[next(number) % 512 - 256 for _ in 'xy'] for _ in range(256)] for _ in 'rgba'], np.float64)
    directions /= np.linalg.norm(directions, axis=2, keepdims=True)
    order = list(range(256))
    for i in range(255, 0, -1):
        j = next(number) % 256
        order[i], order[j] = order[j], order[i]
    return np.array(order), directions.astype(np.float32)


def weights(places):
    """How much each place takes from the lattice lines around it: plain, and times its distance from them."""
    first = int(np.floor(places[0]))
    lines = np.arange(first, int(np.floor(places[-1])) + 2)
    away = places[:, None] - lines
    near = np.where(np.abs(away) < 1, 1 - np.abs(away), 0)
    plain = near * near * (3 - 2 * near)
    return lines & 255, plain.astype(np.float32), (plain * away).astype(np.float32)


def noise(seed, channel, xs, ys, octaves):
    """Perlin's noise sums, over lattice points, what depends on x times what depends on y: products of matrices."""
    order, directions = lattice(seed)
    total = 0
    for octave in range(octaves):
        columns, wx, dx = weights(xs * 2**octave)
        rows, wy, dy = weights(ys * 2**octave)
        points = order[(order[columns][None, :] + rows[:, None]) % 256]
        gx, gy = directions[channel, points, 0], directions[channel, points, 1]
        if len(columns) < len(rows):
            part = (wy @ gx) @ dx.T + (dy @ gy) @ wx.T
        else:
            part = wy @ (gx @ dx.T) + dy @ (gy @ wx.T)
        total = total + part / 2**octave
    return total / 2 + 0.5


def wobbles(xs, ys, octaves):
    """From -0.5 to 0.5, for x and for y. Rounded as if it had been a picture: so SVG has it, and so all was drawn once."""
    x, y, alpha = (np.rint(255 * np.clip(noise(3, channel, xs, ys, octaves), 0, 1)) for channel in (0, 1, 3))
    return (np.rint(np.rint(way * alpha / 255) * 255 / np.maximum(alpha, 1)) / 255 - 0.5 for way in (x, y))


def displaced(source, first, dx, dy):
    """Rows from the first on, each texel taken from (dx, dy) beside it. `source` has a clear border of two texels."""
    height, width = source.shape
    x = np.clip(np.arange(dx.shape[1], dtype=np.float32) + dx + 2, 0, width - 2)
    y = np.clip(np.arange(first, first + len(dy), dtype=np.float32)[:, None] + dy + 2, 0, height - 2)
    left, top = x.astype(np.int32), y.astype(np.int32)
    right, below = (x - left)[..., None], (y - top)[..., None]
    at = top * width + left

    def texels(offset):
        return source.ravel().take(at + offset).view(np.uint8).reshape(*at.shape, 4).astype(np.float32)

    upper, lower = texels(0), texels(width)
    upper += (texels(1) - upper) * right
    lower += (texels(width + 1) - lower) * right
    return upper + (lower - upper) * below


def grained(colours, light):
    """Warm light of the given strength, laid softly over premultiplied colours."""
    alpha = colours[..., 3:] / 255
    light = light[..., None] * alpha
    plain = colours[..., :3] / np.maximum(colours[..., 3:], 1)
    lifted = np.where(plain <= 0.25, ((16 * plain - 12) * plain + 4) * plain, np.sqrt(plain)) - plain
    warm = np.array([1, 0.9, 0.7], np.float32)
    colours[..., :3] += 255 * light * (warm * (1 - alpha) + alpha * (2 * warm - 1) * lifted)
    colours[..., 3:] += 255 * light * (1 - alpha)
    return colours


def paint(image, area, wobble, along, fine):
    """`image` is premultiplied; it shows an area (left, top, width, height) in drawing units.
    The grain runs along "h" or "v"; small pictures have a finer one."""
    width, height = image.size
    step = area[2] / width, area[3] / height
    xs, ys = area[0] + step[0] * np.arange(width), area[1] + step[1] * np.arange(height)
    fx, fy = (0.02, 0.16) if along == 'h' else (0.16, 0.02)
    source = np.pad(np.asarray(image).view(np.uint32)[..., 0], 2)
    result = np.empty((height, width, 4), np.uint8)
    for first in range(0, height, ROWS):
        rows = ys[first : first + ROWS]
        if wobble:
            dx, dy = wobbles(0.035 * xs, 0.035 * rows, 1 + fine)
            colours = displaced(source, first, dx * 4.5 * wobble / step[0], dy * 4.5 * wobble / step[1])
        else:
            colours = np.asarray(image)[first : first + ROWS].astype(np.float32)
        light = np.clip(1.1 * noise(8, 0, fx * xs, fy * rows, 2 + fine) - 0.42, 0, 1)
        result[first : first + ROWS] = np.clip(grained(colours, light) + 0.5, 0, 255)
    return Image.fromarray(result, 'RGBa')
