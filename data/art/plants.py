"""Trees, bushes, rocks and the small buildings far off. Each stands with its foot at (0, 0); `haze` takes it further away."""
import math

from kit import PALETTE, dark, ellipse, light, mix, n, polygon, smooth


def far(c, haze, air='sky'):
    return mix(c, air, haze)


def crown(a, x, y, r, c, ol, haze, air, lumps=9, squash=0.86):
    """Foliage: one lumpy form with strokes of light and shade."""
    random = a.random
    pts = []
    for i in range(lumps * 2):
        t = math.pi * i / lumps
        k = r * (1.06 if i % 2 else 0.86) * (0.92 + random.random() * 0.16)
        pts.append((x + math.cos(t) * k, y + math.sin(t) * k * squash))
    d = smooth(pts, tension=1.3)
    c = far(c, haze, air)
    a.form(d, c, ol=ol, shade=r * 0.2, rim=r * 0.07)
    with a.inside(d):
        for _ in range(9):
            t, k = random.random() * 6.3, random.random() ** 0.6 * r * 0.8
            px, py = x + math.cos(t) * k, y + math.sin(t) * k * squash
            lit = px - x + py - y < 0
            a.line(
                f'M{n(px - r * .16)},{n(py)}q{n(r * .15)},{n(-r * .17)} {n(r * .3)},0',
                light(c, 0.45) if lit else dark(c, 0.45),
                max(1.5, r * 0.05),
                0.6,
            )


def tree(a, x, y, s=1, c='leaf', haze=0, air='sky', ol=4, fruit=None):
    with a.at(x, y, 0, s):
        trunk = far('woodD', haze, air)
        a.form(
            'M-12,2Q-6,-30 -10,-64L-30,-92L-22,-96L-4,-78L2,-104H10L8,-76L26,-92L32,-86L12,-62Q8,-30 14,2z', trunk, ol=ol, shade=5, rim=2.5
        )
        crown(a, -26, -112, 38, c, ol, haze, air)
        crown(a, 30, -108, 36, dark(c, 0.12), ol, haze, air)
        crown(a, 2, -142, 46, c, ol, haze, air)
        if fruit:
            for px, py in ((-34, -104), (-10, -128), (24, -146), (36, -104), (4, -164), (-18, -152), (46, -122)):
                a.disc(px, py, 6, far(fruit, haze, air), ol=2, shade=1.5, rim=1)


def poplar(a, x, y, s=1, c='leafD', haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        a.form('M-7,2L-4,-40H6L8,2z', far('woodD', haze, air), ol=ol, shade=3, rim=2)
        a.form(
            smooth([(0, -196), (16, -150), (26, -96), (22, -46), (0, -26), (-20, -44), (-26, -96), (-16, -150)], tension=1.1),
            far(c, haze, air),
            ol=ol,
            shade=9,
            rim=3,
        )


def pine(a, x, y, s=1, c='#4c6b57', haze=0, air='sky', ol=4, snow=True):
    with a.at(x, y, 0, s):
        a.form('M-9,2V-34H9V2z', far('woodD', haze, air), ol=ol, shade=3, rim=2)
        for i, (w, y0, h) in enumerate(((60, -26, 66), (48, -70, 60), (34, -112, 56))):
            a.form(
                f'M{-w},{y0}L0,{y0 - h}L{w},{y0}Q{w * .7},{y0 + 9} {w * .45},{y0 - 2}Q{w * .2},{y0 + 10} 0,{y0}Q{-w * .25},{y0 + 10} {-w * .5},{y0 - 2}Q{-w * .75},{y0 + 8} {-w},{y0}z',
                far(c, haze, air),
                ol=ol,
                shade=7,
                rim=2.5,
            )
            if snow:
                a.form(
                    f'M{-w * .62},{y0 - h * .36}L0,{y0 - h - 3}L{w * .62},{y0 - h * .36}Q{w * .4},{y0 - h * .18} {w * .2},{y0 - h * .42}Q0,{y0 - h * .1} {-w * .22},{y0 - h * .4}Q{-w * .45},{y0 - h * .16} {-w * .62},{y0 - h * .36}z',
                    far('snow', haze, air),
                    ol=ol * 0.7,
                    shade=4,
                    rim=0,
                )


def palm(a, x, y, s=1, haze=0, air='sky', ol=4, lean=26):
    with a.at(x, y, 0, s):
        d = f'M-10,2Q-6,-70 {lean - 6},-138L{lean + 7},-136Q10,-66 12,2z'
        a.form(
            d,
            far('woodL', haze, air),
            ol=ol,
            shade=5,
            rim=2.5,
            detail=''.join(
                f'<path d="M-20,{-i}q30,8 70,-4" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".45" stroke-width="2.6"/>'
                for i in range(10, 140, 15)
            ),
        )
        for t, l in ((200, 84), (345, 84), (225, 74), (315, 74), (165, 66), (15, 66), (270, 56)):
            with a.at(lean, -138, t):
                a.form(
                    f'M0,0Q{l * .5},-24 {l},10Q{l * .84},9 {l * .74},5L{l * .68},15L{l * .56},4L{l * .48},14L{l * .36},4L{l * .28},12z',
                    far('green', haze, air),
                    ol=ol * 0.85,
                    shade=4,
                    rim=2,
                )
        for dx in (-8, 7):
            a.disc(lean + dx, -130, 8, far('woodD', haze, air), ol=ol * 0.8, shade=2, rim=1.5)


def cactus(a, x, y, s=1, haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        c = far('#64814a', haze, air)
        a.limb(((0, -58), (-30, -60), (-36, -76), (-36, -104)), 18, c, ol * 0.9)
        a.limb(((0, -44), (30, -46), (36, -62), (36, -86)), 17, c, ol * 0.9)
        a.form(
            'M-14,2V-130Q-12,-148 0,-148Q12,-148 14,-130V2z',
            c,
            ol=ol,
            shade=6,
            rim=3,
            detail=f'<path d="M-5,0V-146M5,0V-146" stroke="{PALETTE["ink"]}" stroke-opacity=".3" stroke-width="2.4"/>',
        )
        a.disc(0, -150, 7, far('red', haze, air), ol=ol * 0.7, shade=2, rim=1)


def bush(a, x, y, s=1, c='leaf', haze=0, air='sky', ol=4, berries=None):
    with a.at(x, y, 0, s):
        a.form(
            smooth([(-52, 2), (-56, -20), (-36, -36), (-22, -50), (4, -54), (26, -46), (46, -34), (56, -14), (50, 2)], tension=1.1),
            far(c, haze, air),
            ol=ol,
            shade=9,
            rim=3.5,
        )
        for px, py in ((-30, -20), (-8, -32), (18, -26), (36, -14), (2, -12)):
            a.line(f'M{px - 7},{py}q7,-9 14,0', light(far(c, haze, air), 0.45), 2.6, 0.6)
        if berries:
            for px, py in ((-34, -16), (-14, -36), (10, -18), (30, -30), (-4, -6), (40, -10)):
                a.disc(px, py, 4.6, far(berries, haze, air), ol=1.8, shade=1, rim=1)


def rocks(a, x, y, s=1, c='stone', haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        a.form('M-50,2L-44,-26L-20,-44L6,-30L12,2z', far(c, haze, air), ol=ol, shade=7, rim=3.5)
        a.form('M-8,2L4,-20L30,-28L50,-12L54,2z', far(dark(c, 0.1), haze, air), ol=ol, shade=6, rim=3)


def mountain(a, x, y, w, h, c, haze, air, ol=3.4):
    """A snowy peak: a ragged outline, a face in the sun, one in the shade, and gullies that keep the snow."""
    r = a.random
    drift = r.uniform(-0.1, 0.12) * w
    summit = (x + drift, y - h)

    def slope(side):
        """From the summit to the foot, steep above and flat below, with a shoulder or two."""
        points, steps = [], 9
        for i in range(1, steps + 1):
            t = i / steps
            px = summit[0] + (x + side * w / 2 - summit[0]) * t**1.16 + r.uniform(-0.016, 0.016) * w
            points.append((px, y - h * (1 - t) + r.uniform(-0.024, 0.024) * h * (i < steps)))
        return points

    left, right = slope(-1), slope(1)
    d = polygon(left[::-1] + [summit] + right)
    crest = [summit]  # where light and shade meet
    for i in range(1, 9):
        crest.append((summit[0] + w * (0.012 + 0.011 * i) + (-1) ** i * w * r.uniform(0.012, 0.034), y - h * (1 - i / 8)))
    rock, snow = far(c, haze, air), mix('#ffffff', air, haze * 0.35)
    a.raw(f'<path d="{d}" fill="{a.gradient(((0, light(rock, 0.2)), (0.6, rock), (1, mix(rock, air, 0.5))))}"/>')
    with a.inside(d):
        line, count = [], 15  # the lower edge of the snow hangs down in the gullies
        for i in range(count + 1):
            t = i / count
            away = abs(t - 0.5 - drift / w) * 2
            line.append((x - w / 2 + w * t, y - h * (0.6 - 0.5 * away) + (0.15 if i % 2 else -0.09) * h * r.uniform(0.5, 1.2)))
        a.flat(polygon([(x - w, y - h * 1.1), (x + w, y - h * 1.1), (x + w, line[-1][1])] + line[::-1] + [(x - w, line[0][1])]), snow)
        for px, py in line[1:-1:2]:  # more snow on ledges below
            a.flat(polygon(((px - w * 0.05, py + h * 0.13), (px + w * 0.012, py + h * 0.09), (px + w * 0.04, py + h * 0.2))), snow, 0.8)
        shade = mix('#4c5f86', air, haze * 0.55)
        a.flat(polygon(crest + [(x + w, y), (x + w, y - h * 1.1)]), shade, 0.46)
        for i in range(1, 7):  # ribs: towards the light they throw a shadow, and on the other side they catch some sun
            cx, cy = crest[i]
            reach, fall = w * r.uniform(0.08, 0.15), h * r.uniform(0.2, 0.32)
            a.flat(polygon(((cx, cy), (cx - reach, cy + fall), (cx - reach * 0.3, cy + fall * 0.72))), shade, 0.34)
            cy += h * 0.05
            a.flat(polygon(((cx + w * 0.01, cy), (cx + reach, cy + fall * 0.8), (cx + reach * 0.5, cy + fall * 0.9))), snow, 0.3)
        a.line(polygon([summit] + left)[:-1], '#ffffff', 8, 0.55)
    a.line(polygon(left[::-1] + [summit] + right)[:-1], mix(PALETTE['ink'], air, min(0.9, haze + 0.22)), ol)


def mesa(a, x, y, w, h, c, haze, air, ol=3.4):
    """A table mountain: a fluted cliff below a hard cap, and the scree that has come down from it."""
    r, rock, ink = a.random, far(c, haze, air), mix(PALETTE['ink'], air, min(0.9, haze + 0.16))
    left, right, top, foot = x - w / 2, x + w / 2, y - h, y - h * 0.36
    scree = smooth([(left - h * 0.55, y + 16), (left - h * 0.2, y - h * 0.16), (left + 8, foot - 6), (right - 8, foot - 6), (right + h * 0.22, y - h * 0.15), (right + h * 0.6, y + 16)], closed=False)
    a.raw(f'<path d="{scree}" fill="{a.gradient(((0, mix(rock, air, 0.1)), (1, mix(rock, air, 0.35))))}" stroke="{ink}" stroke-width="{ol}"/>')
    flutes = [left]
    while (px := flutes[-1] + r.choice((16, 26, 44, 76)) * r.uniform(0.8, 1.2)) < right - 14:
        flutes.append(px)
    flutes.append(right)
    steps = [(px + (r.uniform(-6, 6) if 0 < i < len(flutes) - 1 else 0), top + r.choice((0, 0, 5, 12)) + (14 if i in (0, len(flutes) - 1) else 0)) for i, px in enumerate(flutes)]
    d = polygon([(left - 7, foot), (left - 2, top + h * 0.2)] + steps + [(right + 2, top + h * 0.2), (right + 8, foot)] + [(px, foot + r.uniform(-4, 16)) for px in flutes[::-1]])
    a.raw(f'<path d="{d}" fill="{a.gradient(((0, light(rock, 0.3)), (0.5, rock), (1, dark(rock, 0.12))))}"/>')
    with a.inside(d):
        for px, nx in zip(flutes, flutes[1:]):  # pillars: lit on the left, dark in the cracks on the right
            deep, low = r.uniform(5, 15), foot - h * r.choice((-0.1, -0.1, 0.12, 0.3))
            a.flat(polygon(((nx - deep * 0.7, top), (nx + 2, top), (nx + 2, low), (nx - deep * 0.5, low), (nx - deep * 1.3, (top + low) / 2))), dark(rock, 0.5), r.uniform(0.24, 0.42))
            a.line(f'M{n(px + 5)},{n(top + 12)}V{n(foot - h * r.uniform(0, 0.4))}', light(rock, 0.7), 4, 0.35)
        for t, wide in ((0.16, 7), (0.42, 4), (0.6, 9), (0.84, 4)):  # layers of stone
            ly = top + (foot - top) * t
            a.line(f'M{n(left - 20)},{n(ly)}' + ''.join(f'L{n(px)},{n(ly + r.uniform(-4, 4))}' for px in flutes) + 'h30', dark(rock, 0.4), wide, 0.32)
        a.flat(polygon(((x + w * 0.2, top - 10), (right + 20, top - 10), (right + 20, foot + 30), (x + w * 0.3, foot + 30))), dark(rock, 0.5), 0.16)
    a.raw(f'<path d="{d}" fill="none" stroke="{ink}" stroke-width="{ol}" stroke-linejoin="round"/>')
    for _ in range(int(w / 26)):  # boulders on the scree
        px, s = r.uniform(left - h * 0.2, right + h * 0.24), r.uniform(5, 12)
        a.flat(ellipse(px, foot + (y - foot) * r.uniform(0.45, 0.95), s, s * 0.62), dark(rock, 0.35), 0.5)


def tuft(a, x, y, s=1, c='grass', haze=0, air='sky', ol=2.6):
    with a.at(x, y, 0, s):
        a.form(
            'M-18,2Q-20,-14 -28,-24Q-14,-18 -9,-8Q-9,-28 -14,-42Q0,-30 1,-10Q6,-26 18,-34Q12,-16 13,-6Q20,-14 28,-16Q18,-4 17,2z',
            far(c, haze, air),
            ol=ol,
            shade=3,
            rim=1.6,
        )


def fence(a, x, y, s=1, count=5, haze=0, air='sky', ol=3.4):
    with a.at(x, y, 0, s):
        c = far('woodL', haze, air)
        for dy in (-34, -16):
            a.beam(-8, dy, count * 34 - 20, dy + 2, 8, c, ol=ol)
        for i in range(count):
            a.box(i * 34 - 5, -46, 11, 48, c, ol=ol, shade=2.5, rim=1.5)


def barn(a, x, y, s=1, c='red', roof='stoneD', haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        c, roof = far(c, haze, air), far(roof, haze, air)
        a.form(
            'M-70,2V-62L-50,-96L0,-124L50,-96L70,-62V2z',
            c,
            ol=ol,
            shade=8,
            rim=3.5,
            detail=a.planks(-70, -124, 140, 126, 13, vert=True, nails=False),
        )
        a.line('M-78,-58L-54,-100L0,-130L54,-100L78,-58', 'ink', 13 + ol)
        a.line('M-78,-58L-54,-100L0,-130L54,-100L78,-58', roof, 11)
        a.box(-26, -50, 52, 52, far('cream', haze, air), ol=ol * 0.8, shade=3, rim=0)
        a.line('M-22,-46L22,-2M22,-46L-22,-2', c, 7)
        a.box(-11, -94, 22, 22, far('woodD', haze, air), ol=ol * 0.7, shade=0, rim=0)


def windmill(a, x, y, s=1, haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        c = far('woodL', haze, air)
        for x1, x2 in ((-34, -6), (34, 6)):
            a.beam(x1, 2, x2, -150, 8, c, ol=ol * 0.8)
        for yy, w in ((-24, 30), (-68, 22), (-110, 14)):
            a.beam(-w, yy, w, yy, 6, c, ol=ol * 0.8)
        for k in range(10):
            with a.at(0, -156, k * 36 + 8):
                a.form('M6,-5L44,-13V13L6,5z', far('cream' if k % 5 else 'red', haze, air), ol=ol * 0.7, shade=2.5, rim=1.5)
        a.disc(0, -156, 8, far('iron', haze, air), ol=ol * 0.8, shade=1, rim=1)


def pole(a, x, y, s=1, haze=0, air='sky', ol=3.4):
    with a.at(x, y, 0, s):
        a.box(-5, -170, 10, 172, far('woodD', haze, air), ol=ol, shade=3, rim=2)
        for yy in (-158, -136):
            a.box(-34, yy, 68, 8, far('wood', haze, air), ol=ol, shade=2, rim=1.5)
            for px in (-28, -14, 14, 28):
                a.box(px - 3, yy - 10, 7, 10, far('teal', haze, air), r=2, ol=ol * 0.7, shade=1, rim=1)


def cottage(a, x, y, s=1, c='cream', roof='red', haze=0, air='sky', ol=4, snow=False):
    with a.at(x, y, 0, s):
        a.box(24, -122, 16, 40, far('stone', haze, air), ol=ol, shade=3, rim=2)
        a.box(-52, -60, 104, 62, far(c, haze, air), ol=ol, shade=7, rim=3)
        a.form('M-68,-56L-42,-104H42L68,-56z', far(roof, haze, air), ol=ol, shade=6, rim=3)
        if snow:
            a.form(
                'M-56,-78L-42,-110H42L56,-78Q44,-66 30,-78Q14,-64 0,-78Q-16,-64 -30,-78Q-44,-66 -56,-78z',
                far('snow', haze, air),
                ol=ol * 0.8,
                shade=4,
                rim=0,
            )
        a.box(-10, -38, 22, 40, far('woodD', haze, air), ol=ol * 0.8, shade=2, rim=1)
        for px in (-40, 22):
            a.box(px, -42, 20, 20, far('glass', haze, air), ol=ol * 0.8, shade=0, rim=0)


def hut(a, x, y, s=1, haze=0, air='sky', ol=4):
    with a.at(x, y, 0, s):
        for px in (-40, -4, 34):
            a.box(px, -34, 9, 36, far('woodD', haze, air), ol=ol * 0.8, shade=2, rim=1)
        a.box(-48, -74, 98, 44, far('woodL', haze, air), ol=ol, shade=6, rim=3)
        a.form(
            'M-74,-68Q-20,-100 0,-140Q20,-100 76,-68Q60,-60 46,-68Q30,-58 14,-68Q-2,-58 -18,-68Q-36,-58 -52,-68Q-64,-60 -74,-68z',
            far('sand', haze, air),
            ol=ol,
            shade=8,
            rim=4,
        )
        a.box(-12, -62, 24, 32, far('woodD', haze, air), ol=ol * 0.7, shade=0, rim=0)
