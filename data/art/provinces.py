"""The lands above: a sky in two halves, what stands in front of it, the grass at the surface, and the colours of the earth."""
import math
import random

from kit import PALETTE, PALETTES, add, color, dark, ellipse, light, mix, n, polygon, smooth
import plants
from plants import barn, bush, cactus, cottage, fence, hut, mesa, mountain, palm, pine, pole, poplar, rocks, tree, tuft, windmill

WIDE, HIGH, BELOW = 5120, 1504, 32  # in picture pixels: 160 x 46 world units, and 1 more below the surface
LAND = HIGH - BELOW


def ridge(seed, y, amp, rough=3, step=64):
    """Heights along the whole horizon."""
    r = random.Random(seed)
    waves = [(r.uniform(0.6, 1.6) * k, r.random() * 7, 1 / k**0.9) for k in range(1, rough + 3)]
    total = sum(w[2] for w in waves)
    return [
        (x, y - amp * (0.5 + 0.5 * sum(math.sin(x / WIDE * 6.3 * f * 1.7 + p) * g for f, p, g in waves) / total * 1.5))
        for x in range(-128, WIDE + 192, step)
    ]


def at(points, x):
    for (x1, y1), (x2, y2) in zip(points, points[1:]):
        if x1 <= x <= x2:
            return y1 + (y2 - y1) * (x - x1) / (x2 - x1)
    return points[-1][1]


def land(a, points, c, air, haze, ink=3.5, sharp=False, strokes=0, stroke='M-26,0q26,-9 52,0'):
    """One range of hills: darker at its foot only when near, lit along its back."""
    c = plants.far(c, haze, air)
    top = polygon(points)[:-1] if sharp else smooth(points, closed=False)
    d = top + f'L{points[-1][0]},{HIGH + 20}L{points[0][0]},{HIGH + 20}z'
    a.raw(f'<path d="{d}" fill="{a.gradient(((0, light(c, .22)), (.45, c), (1, mix(c, air, .45) if haze > .3 else dark(c, .16))))}"/>')
    with a.inside(d):
        a.raw(f'<path d="{top}" fill="none" stroke="{light(c, .65)}" stroke-opacity=".7" stroke-width="9" transform="translate(0,6)"/>')
        r = random.Random(len(points) + strokes)
        for _ in range(strokes):
            x = r.randrange(0, WIDE)
            y = at(points, x) + 20 + r.random() ** 1.4 * 190
            with a.at(x, y, 0, round(r.uniform(0.6, 1.5), 2)):
                a.line(stroke, dark(c, 0.3) if r.random() < 0.6 else light(c, 0.5), 4, 0.38)
    a.line(top, mix(PALETTE['ink'], air, min(0.9, haze + 0.12)), ink)


def sky(a, top, middle, low, sun=None, glow='#fff0c4', bands='#ffffff'):
    a.raw(f'<rect x="-20" y="-20" width="{WIDE + 40}" height="{HIGH + 40}" fill="{a.gradient(((0, top), (.64, middle), (.9, low)))}"/>')
    if sun:
        x, y, r = sun
        a.glow(x, y, r * 9, glow, 0.75)
        a.glow(x, y, r * 3, '#fff8e0', 0.8)
        a.flat(ellipse(x, y, r), '#fffbe8', 0.95)
    q = random.Random(top)
    for _ in range(26):  # long brushed streaks of cloud
        x, y, w = q.randrange(-200, WIDE), q.randrange(120, 1050), q.randrange(380, 1100)
        a.glow(x + w / 2, y, w / 2, bands, q.uniform(0.3, 0.6), w * q.uniform(0.014, 0.03))


def cloud(a, x, y, s, c='#fff6e0', o=0.9):
    with a.at(x, y, 0, s, opacity=o):
        d = 'M-150,30Q-196,26 -184,-6Q-172,-34 -134,-26Q-120,-72 -66,-64Q-34,-108 22,-88Q64,-100 86,-58Q132,-66 148,-24Q190,-24 186,8Q182,32 146,30z'
        a.raw(f'<path d="{d}" fill="{a.gradient(((0, "#fffaf0"), (.55, c), (1, mix(c, "rose", .28))))}"/>')
        with a.inside(d):
            a.soft('M-190,40Q-100,-6 -20,14Q60,-22 190,10V60H-190z', mix(c, 'rose', 0.5), 0.5, 9)
            a.line('M-130,-22Q-118,-66 -66,-60Q-34,-102 22,-84Q62,-94 82,-56', '#ffffff', 8, 0.9)


def spots(seed, count, s1, s2, avoid=()):
    r = random.Random(seed)
    return sorted(((r.randrange(20, WIDE - 20), r.uniform(s1, s2)) for _ in range(count)), key=lambda p: p[1])


def fields(a, points, air, haze, seed, colours, count=9):
    """Ploughed and sown strips side by side, which follow the hill and have hedges between them."""
    r = random.Random(seed)
    hedge = plants.far(dark('leaf', 0.1), haze, air)
    for i in range(count):
        w, parts, top, low = r.uniform(100, 170), r.choice((2, 3, 3)), r.uniform(34, 52), r.uniform(108, 160)
        middle, lean = WIDE / count * (i + r.uniform(0.35, 0.75)), r.uniform(-46, 46)

        def place(across, down):
            """A point of the fields: both from 0 to 1, across all strips and from the ridge to the viewer."""
            x = middle + (across - 0.5) * w * parts * (0.76 + 0.24 * down) + lean * (1 - down)
            return x, at(points, min(WIDE, max(0, x))) + top + (low - top) * down

        def row(across):
            return 'L'.join(f'{x:.0f},{y:.0f}' for x, y in (place(across, down / 4) for down in range(5)))

        for k, c in enumerate(r.sample(colours, parts)):
            left, right = k / parts, (k + 1) / parts
            edge = [place(left + (right - left) * t / 6, 0) for t in range(7)] + [place(right, t / 4) for t in range(1, 5)]
            edge += [place(right - (right - left) * t / 6, 1) for t in range(1, 7)] + [place(left, 1 - t / 4) for t in range(1, 4)]
            c = plants.far(c, haze, air)
            a.raw(f'<path d="{polygon(edge)}" fill="{a.gradient(((0, light(c, 0.2)), (1, c)))}"/>')
            for t in range(1, 7):
                a.line('M' + row(left + (right - left) * t / 7), dark(c, 0.34), 4, 0.42)
        for k in range(parts + 1):
            a.line('M' + row(k / parts), dark(hedge, 0.25), 9)
            a.line('M' + row(k / parts), hedge, 5)
        for down in (0, 1):
            d = 'M' + 'L'.join(f'{x:.0f},{y:.0f}' for x, y in (place(t / 12, down) for t in range(13)))
            a.line(d, dark(hedge, 0.25), 9)
            a.line(d, hedge, 5)


def sea(a, y, c, air, foam='#ffffff'):
    a.raw(
        f'<rect x="-20" y="{y}" width="{WIDE + 40}" height="{HIGH - y + 20}" fill="{a.gradient(((0, mix(c, air, .55)), (.5, c), (1, dark(c, .15))))}"/>'
    )
    a.line(f'M-20,{y}H{WIDE + 20}', mix(PALETTE['ink'], air, 0.55), 3)
    r = random.Random(y)
    for _ in range(150):
        t = r.random()
        x, yy, w = r.randrange(0, WIDE), y + 8 + t * (HIGH - y), 20 + t * 90
        a.line(f'M{x},{yy:.0f}q{w / 2:.0f},{-4 - 5 * t:.0f} {w:.0f},0', foam, 2 + 2.4 * t, 0.25 + 0.3 * r.random())


def clouds(a, seed, c='#fff6e0', count=9, o=0.8):
    """Small ones low over the horizon, larger ones above."""
    r = random.Random(seed)
    for i in range(count):
        y = 1060 - i * 105 + r.uniform(-20, 20)
        for k in range(2):
            cloud(a, (i * 1777 + k * 2600 + r.randrange(500)) % WIDE, y, 0.5 + i * 0.09, c, o)


# --- the provinces' landscapes; those of the underground are in caves.py
def fertile(a):
    air = '#f6e3b4'
    sky(a, '#7fb3bd', '#cfdcb9', '#fbe7b2', (3900, 930, 70))
    clouds(a, 'a', count=3)  # the game shows others above these, which move
    far = ridge('f1', 1130, 260, 3)
    land(a, far, '#7f9a86', air, 0.55, 3)
    mid = ridge('f2', 1240, 210, 2)
    land(a, mid, '#8fa552', air, 0.36, 3.4, strokes=50)
    fields(a, mid, air, 0.32, 5, ('#c9a94a', '#7f9a44', '#a97f4c', '#b7b65c'))
    for x, s in spots('ft', 26, 0.34, 0.5):
        tree(a, x, at(mid, x) + 26, s, 'leaf', 0.4, air, 3.4)
    near = ridge('f3', 1370, 130, 2)
    land(a, near, '#8d9c46', air, 0.16, 4, strokes=90)
    for x, s in ((620, 0.8), (2180, 0.7), (4420, 0.85)):
        barn(a, x, at(near, x) + 26, s, haze=0.2, air=air)
        fence(a, x + 90 * s, at(near, x + 150) + 34, s * 0.8, 6, 0.2, air)
    for x, s in spots('fu', 30, 0.42, 0.74):
        if min(abs(x - b) for b in (620, 2180, 4420)) > 150:
            (poplar if int(x) % 5 == 0 else tree)(a, x, at(near, x) + 28, s, 'leaf', 0.18, air, 4)


def desert(a):
    air = '#fbdca6'
    sky(a, '#6fa9b4', '#f3d7a4', '#fbcf92', (1180, 950, 84))
    clouds(a, 'i', '#fbe3bb', 4, 0.7)
    r = random.Random('mesas')
    for y, high, c, haze in ((1280, 440, '#c98560', 0.5), (1340, 330, '#c2683f', 0.26)):
        x = r.uniform(-100, 200)
        while x < WIDE + 200:
            w, h = r.uniform(130, 430), high * r.uniform(0.5, 1)
            mesa(a, x + w / 2, y, w, h, c, haze, air)
            x += w + r.uniform(220, 640)
        land(a, ridge(y, y + 14, 30, 2), mix(c, '#dba564', 0.5), air, haze, 3, strokes=60, stroke='M-40,0q40,-8 80,2')
    dunes = ridge('d3', 1390, 110, 1)
    land(a, dunes, '#dba564', air, 0.12, 4, strokes=110, stroke='M-50,0q50,-12 100,2')
    for x, s in spots('dc', 22, 0.4, 0.78):
        cactus(a, x, at(dunes, x) + 26, s, 0.14, air)
    for x, s in spots('dr', 12, 0.5, 0.9):
        rocks(a, x, at(dunes, x) + 36, s, '#b07a55', 0.12, air)


def plains(a):
    air = '#f8e6bf'
    sky(a, '#86aebc', '#dfe0c4', '#fce3ac', (2860, 1010, 84))
    clouds(a, 'b')
    far = ridge('p1', 1236, 74, 1)
    land(a, far, '#9aa27a', air, 0.55, 3)
    gold = ridge('p2', 1310, 70, 1)
    land(a, gold, '#d2a94c', air, 0.26, 3.4, strokes=170, stroke='M-8,10q4,-16 2,-26M2,10q5,-14 6,-24')
    fields(a, gold, air, 0.3, 7, ('#c99b3f', '#e0bd62', '#a9a252'), 8)
    for x in range(-90, WIDE + 300, 430):
        y1, y2 = (at(gold, min(WIDE, max(0, px))) - 100 for px in (x, x + 430))
        a.line(f'M{x},{y1:.0f}Q{x + 215},{(y1 + y2) / 2 + 44:.0f} {x + 430},{y2:.0f}', mix(PALETTE['ink'], air, 0.4), 3, 0.8)
        pole(a, x, at(gold, min(WIDE, max(0, x))) + 34, 0.78, 0.3, air)
    near = ridge('p3', 1400, 60, 1)
    land(a, near, '#b39b45', air, 0.1, 4, strokes=230, stroke='M-8,10q4,-18 2,-30M4,10q5,-16 8,-26')
    for x, s in ((520, 1.05), (2960, 0.9), (4600, 1.15)):
        windmill(a, x, at(near, x) + 24, s, 0.16, air)
        cottage(a, x + 150, at(near, x + 150) + 26, 0.72, roof='teal', haze=0.16, air=air)
    for x, s in spots('pb', 16, 0.4, 0.7):
        bush(a, x, at(near, x) + 30, s, 'grass', 0.14, air)


def snow(a):
    air = '#dfe8ee'
    sky(a, '#8fb2cb', '#d3e0e6', '#f5e8d8', (3050, 935, 62), '#fff0dc')
    clouds(a, 'd', '#f3f5f6')
    r = random.Random('peaks')
    for y, high, c, haze in ((1290, 590, '#7b8ca6', 0.5), (1300, 340, '#66788f', 0.3)):
        for x in range(-120, WIDE + 300, 340 if haze > 0.4 else 270):
            h = high * r.uniform(0.56, 1)
            mountain(a, x + r.uniform(-100, 100), y, h * r.uniform(1.7, 2.1), h, c, haze, air)
        a.flat(f'M-20,{y - high * 0.7:.0f}H{WIDE + 20}V{HIGH}H-20z', a.gradient(((0, air, 0), (0.36, air, 0.62), (1, air, 0.8))))  # mist
    foot = ridge('s2', 1330, 90, 3)
    land(a, foot, '#dfe8ee', air, 0.3, 3, strokes=60, stroke='M-60,0q60,-12 120,0')
    for x, s in spots('sf', 110, 0.2, 0.36):
        pine(a, x, at(foot, x) + 20, s, haze=0.4, air=air, ol=5)
    near = ridge('s3', 1390, 120, 2)
    land(a, near, '#e7eef2', '#e7eef2', 0.1, 4, strokes=80, stroke='M-60,0q60,-12 120,0')
    for x, s in ((900, 0.8), (3560, 0.9)):
        cottage(a, x, at(near, x) + 26, s, 'wood', 'red', 0.14, air, snow=True)
    for x, s in spots('sp', 54, 0.36, 0.84):
        if min(abs(x - b) for b in (900, 3560)) > 130:
            pine(a, x, at(near, x) + 30, s, haze=0.22, air=air)


def island(a, smoke=False):
    air = '#f9e6bd'
    sky(a, '#5fb0bf', '#c9e2cf', '#fde4ae', (1640, 960, 76))
    clouds(a, 'e', count=3)
    sea(a, 1180, '#4aa0a8', air)
    for x, w, h, c in ((700, 560, 150, '#7c9a80'), (3300, 760, 210, '#7c9a80'), (4500, 420, 110, '#88a38a')):
        pts = [
            (x - w / 2, 1186),
            (x - w * 0.3, 1180 - h * 0.5),
            (x - w * 0.08, 1180 - h),
            (x + w * 0.12, 1180 - h * 0.8),
            (x + w * 0.34, 1180 - h * 0.4),
            (x + w / 2, 1186),
        ]
        d, c = smooth(pts, closed=False) + 'z', plants.far(c, 0.3, air)
        a.form(d, c, ol=3.4, shade=16, rim=6)
        r = random.Random(x)
        with a.inside(d):
            for _ in range(w // 40):  # ridges that come down from the peak
                t = r.uniform(-0.42, 0.44)
                top, foot = 1180 - h * (0.92 - 1.5 * abs(t + 0.05)) + r.uniform(0, 20), 1180 - h * r.uniform(0, 0.2)
                a.line(f'M{x + w * t * .8:.0f},{top:.0f}q{w * t * .1:.0f},{(foot - top) * .4:.0f} {w * t * .34:.0f},{foot - top:.0f}', dark(c, 0.4) if t > -0.1 else light(c, 0.4), 6, 0.34)
            for _ in range(w // 7):  # forest along the shore
                px, size = x + w * r.uniform(-0.5, 0.5), r.uniform(7, 15)
                a.flat(ellipse(px, 1184 - r.random() ** 2 * h * 0.3, size, size * 0.7), dark(c, 0.22) if r.random() < 0.6 else mix(c, 'leaf', 0.4), 0.75)
    for x, s in ((2100, 1), (4000, 0.7)):  # a boat far out
        with a.at(x, 1262, 0, s):
            a.form('M-60,0H64L44,26H-42z', 'woodD', ol=4, shade=5, rim=2)
            a.form('M-4,-8V-112Q56,-72 58,-8z', 'cream', ol=4, shade=6, rim=0)
            a.form('M-12,-8V-96L-46,-8z', 'red', ol=4, shade=4, rim=2)
    beach = ridge('i3', 1420, 74, 1)
    a.line(smooth([(x, y - 8) for x, y in beach], closed=False), '#ffffff', 17, 0.8)
    land(a, beach, '#e8c584', air, 0.06, 4, strokes=120, stroke='M-30,0q30,-8 60,0')
    for x, s in ((1260, 0.8), (3720, 0.92)):
        hut(a, x, at(beach, x) + 24, s, 0.1, air)
    for x, s in spots('ip', 26, 0.5, 1.02):
        if min(abs(x - b) for b in (1260, 3720)) > 130:
            palm(a, x, at(beach, x) + 26, s, 0.12, air, lean=26 if int(x) % 2 else -26)
    for x, s in spots('ir', 14, 0.4, 0.7):
        bush(a, x, at(beach, x) + 34, s, 'green', 0.1, air, berries='red')


def island_dlc(a):
    """The island of the south: an evening sky, a lighthouse, black rocks."""
    air = '#fbd3a4'
    sky(a, '#6c7fa5', '#e6a58c', '#fdd08c', (2560, 1040, 112), '#ffdf9a')
    clouds(a, 'g', '#f7c0a0', 3, 0.7)
    sea(a, 1180, '#5c8ba0', air, '#ffe9b8')
    a.glow(2560, 1215, 620, '#ffe6a8', 0.7, 60)
    for x, w, h in ((520, 420, 240), (1480, 220, 150), (3560, 360, 280), (4720, 300, 190)):
        pts = [
            (x - w / 2, 1300),
            (x - w * 0.34, 1300 - h * 0.62),
            (x - w * 0.1, 1300 - h),
            (x + w * 0.1, 1300 - h * 0.86),
            (x + w * 0.22, 1300 - h * 0.5),
            (x + w / 2, 1300),
        ]
        a.form(polygon(pts), plants.far('#6d5a6a', 0.16, air), ol=4, shade=18, rim=7)
        a.line(f'M{x - w * .6:.0f},1300q{w * .6:.0f},-16 {w * 1.2:.0f},0', '#ffffff', 9, 0.6)
    with a.at(3560, 1030, 0, 1.15):
        a.form(
            'M-26,4L-18,-150H18L26,4z',
            'cream',
            ol=4.4,
            shade=8,
            rim=3,
            detail='<path d="M-40,-30h80v-34h-80zM-40,-98h80v-30h-80z" fill="#b5482f"/>',
        )
        a.box(-22, -182, 44, 32, 'glass', ol=4, shade=3, rim=2)
        a.form('M-28,-180L0,-210L28,-180z', 'red', ol=4, shade=3, rim=2)
        a.glow(0, -166, 110, '#fff0b8', 0.7)
    beach = ridge('j3', 1410, 90, 2)
    a.line(smooth([(x, y - 8) for x, y in beach], closed=False), '#fff2d8', 16, 0.8)
    land(a, beach, '#c79467', air, 0.06, 4, strokes=110, stroke='M-30,0q30,-8 60,0')
    for x, s in spots('jp', 24, 0.5, 1):
        palm(a, x, at(beach, x) + 26, s, 0.1, air, lean=-30 if int(x) % 2 else 24)
    for x, s in spots('jr', 18, 0.5, 1):
        rocks(a, x, at(beach, x) + 34, s, '#7c6570', 0.08, air)


def gullies(a, x, top, w, h, crater, c):
    """Down the sides of a volcano: of different lengths, and wider towards its foot."""
    r, size = random.Random(x), w / 1500
    for k in range(15):
        t = (k - 7 + r.uniform(-0.4, 0.4)) / 7.5
        start, end = r.uniform(0.05, 0.5), r.uniform(0.7, 1.1)
        flank = [(x + (crater + (w / 2 - crater) * u**1.7) * t, top + h * u) for u in (start + (end - start) * q / 6 for q in range(7))]
        back = [(px + (5 + 2.5 * q) * size * (0.4 + r.random()), py) for q, (px, py) in enumerate(flank)]
        a.flat(smooth(flank + back[:0:-1]), dark(c, 0.42), r.uniform(0.3, 0.5))
        a.line(smooth([(px - 6 * size, py) for px, py in flank], closed=False), light(c, 0.4), 4 * size, 0.3)


def smoke(a, balls, c):
    """One cloud of many balls: a rim round all of them, then light and shade on each."""
    shape = lambda x, y, r: smooth([(x + math.cos(t * math.pi / 5) * r * (1.07 if t % 2 else 0.93), y + math.sin(t * math.pi / 5) * r * 0.86) for t in range(10)], tension=1.2)
    for ball in balls:
        a.line(shape(*ball), dark(c, 0.5), 12)
    for x, y, r in reversed(balls):
        glow = max(0, 0.62 - r / 420)
        a.raw(f'<path d="{shape(x, y, r)}" fill="{a.gradient(((0, light(c, .3)), (.5, c), (1, mix(mix(c, "plum", .3), "lava", glow))))}"/>')
        a.line(f'M{n(x - r * .74)},{n(y - r * .2)}Q{n(x - r * .5)},{n(y - r * .74)} {n(x + r * .1)},{n(y - r * .76)}', light(c, 0.55), 8, 0.45)


def volcano(a):
    air = '#e9bb94'
    sky(a, '#6d6377', '#c98f7b', '#f4bd82', (820, 980, 70), '#ffcf8c', '#f6d3b0')
    clouds(a, 'v', '#eab094', 5, 0.7)
    for x, w, h, haze, lit in ((3300, 1500, 500, 0.34, True), (1150, 1200, 300, 0.48, False), (4900, 1100, 320, 0.46, False)):
        top = 1270 - h
        crater = w * 0.085
        c = plants.far('#6b4f55', haze, air)
        d = f'M{x - w / 2},1290Q{x - w * .2},{1270 - h * .42} {x - crater},{top}Q{x - crater * .5},{top + 22} {x},{top + 10}Q{x + crater * .5},{top + 24} {x + crater},{top - 4}Q{x + w * .2},{1270 - h * .42} {x + w / 2},1290z'
        if lit:
            a.glow(x, top - 10, 420, 'lava', 0.75, 250)
            r = random.Random(7)
            balls = []
            for i in range(26):  # smoke that drifts to the right
                k = i / 25
                size = 40 + 110 * k
                balls.append((x + 640 * k**1.6 + r.uniform(-0.5, 0.5) * size, top + 14 - 270 * k + r.uniform(-0.4, 0.4) * size, size * r.uniform(0.62, 1)))
            smoke(a, balls, '#8a6a72')
        a.form(d, c, ol=4, shade=40, rim=9)
        with a.inside(d):
            gullies(a, x, top, w, h, crater, c)
            a.form(f'M{x - crater},{top - 6}Q{x},{top + 40} {x + crater},{top - 8}L{x + crater},{top - 40}H{x - crater}z', dark(c, 0.5), ol=4, shade=0, rim=0)
            if lit:
                for d2, wd in (
                    (f'M{x - 20},{top}Q{x - 60},{top + 110} {x - 36},{top + 180}T{x - 140},{top + 360}', 28),
                    (f'M{x + 40},{top}Q{x + 84},{top + 80} {x + 76},{top + 150}T{x + 160},{top + 270}', 20),
                ):
                    a.line(d2, '#8e2f2a', wd + 14)
                    a.line(d2, 'lava', wd)
                    a.line(d2, 'glass', wd * 0.34)
    land(a, ridge('w2', 1296, 70, 3), '#7a565a', air, 0.3, 3.4, strokes=70, stroke='M-22,8l18,-14l24,8')
    near = [(x, y + (-1) ** i * 12) for i, (x, y) in enumerate(ridge('w3', 1400, 140, 4, 92))]
    land(a, near, '#5d464c', air, 0.08, 4.4, sharp=True, strokes=80, stroke='M-22,8l18,-14l24,8')
    for x, s in spots('wr', 34, 0.5, 1.2):
        rocks(a, x, at(near, x) + 34, s, '#6d545a', 0.08, air)
    for x, s in spots('wl', 12, 0.5, 0.9):
        with a.at(x, at(near, x) + 46, 0, s):
            a.glow(0, -10, 90, 'lava', 0.6, 40)
            a.form('M-54,4Q-40,-16 -4,-14Q40,-20 56,4Q20,14 -54,4z', 'lava', ol=4, shade=3, rim=4)
    for x, s in spots('wt', 16, 0.5, 0.8):  # burnt trees
        with a.at(x, at(near, x) + 26, 0, s):
            for d in ('M0,4V-96M0,-50L-34,-84M0,-66L28,-104M-18,-68L-20,-92M16,-88L34,-92',):
                a.line(d, 'ink', 15)
                a.line(d, 'coal', 8)


LOOKS = dict(
    fertile=fertile,
    desert=desert,
    plains=plains,
    snow=snow,
    island_dlc=island_dlc,
    island=island,
    volcano=volcano,
)

# The ground: three tones for covered ground, three for uncovered ground, and the style of its vegetation.
EARTH = dict(
    fertile=(('#7a4f37', '#734935', '#5f3a2d'), ('#b98a5c', '#b18253', '#a97a4d'), 'grass'),
    desert=(('#a5673f', '#985c38', '#84492f'), ('#dfb27a', '#d8a86f', '#cf9d65'), '#d9a45f'),
    plains=(('#85603a', '#7b5734', '#694629'), ('#c9a268', '#c1995f', '#b98f57'), '#bfa04a'),
    valley=(('#5f4a4a', '#574344', '#46343a'), ('#a68d7c', '#9e8574', '#957c6c'), '#6d8550'),
    snow=(('#6a5a61', '#61525a', '#50434d'), ('#a99c9c', '#a09293', '#97898b'), 'snow'),
    island=(('#94683f', '#8a5f39', '#764c30'), ('#e0bf85', '#d8b57b', '#cfab71'), '#7ea352'),
    island_dlc=(('#7c5348', '#724b42', '#603c39'), ('#c59b78', '#bc916f', '#b28766'), '#98914a'),
    volcano=(('#57424a', '#4d3a43', '#3e2d38'), ('#94797a', '#8b7072', '#82676a'), '#6e5a5c'),
    cliffs=(('#6f6062', '#675859', '#544648'), ('#b8aa9e', '#afa195', '#a6988c'), '#b9ab9b'),
    deepmode=(('#6e5248', '#654a42', '#523a37'), ('#b3917a', '#aa8872', '#a17f6a'), '#84666a'),
)
for name, (cover, ground, grass) in EARTH.items():
    cover = (cover[0], cover[1], mix(cover[1], cover[2], 0.6))  # makes the tones similar enough to look like one mass
    cover, ground = (tuple(mix(c, tones[1], 0.8) for c in tones) for tones in (cover, ground))
    PALETTES[name] = dict(cover=cover, ground=ground, grass=color(grass))


def turf(a, c, kind):
    """Repeats sideways: blades and clods that wrap round at the ends; the surface lies at its pivot."""
    w, y = a.w, 44
    r = random.Random(kind)
    hang = [(w * i / 32, y + 22 + (10 if i % 2 else -4) + r.uniform(-5, 5)) for i in range(32)]
    pts = [(x - w, py) for x, py in hang] + hang + [(x + w, py) for x, py in hang]
    lower = ''.join(f'L{n(x)},{n(py)}' for x, py in reversed(pts))
    d = f'M{-w},{y - 4}H{2 * w}{lower}z'
    a.raw(
        f'<path d="{d}" fill="{a.gradient(((0, light(c, .35)), (.5, c), (1, dark(c, .3))))}" stroke="{PALETTE["ink"]}" stroke-width="5" stroke-linejoin="round"/>'
    )
    a.line(f'M{-w},{y + 3}H{2 * w}', light(c, 0.7), 4, 0.7)
    blades = []
    for i in range(74 if kind in ('grass', 'gold') else 26):
        blades.append((r.uniform(0, w), r.uniform(0.45, 1.05), r.random()))
    for x, s, t in sorted(blades, key=lambda b: b[1]):
        for dx in (-w, 0, w):
            if not -60 < x + dx < w + 60:
                continue
            if kind in ('grass', 'gold'):
                tuft(a, x + dx, y + 6, s * 0.72, c if t > 0.3 else dark(c, 0.14))
                if t > 0.93:
                    a.disc(x + dx, y - 26 * s, 5, 'red' if t > 0.965 else 'cream', ol=2, shade=1, rim=1)
            elif kind == 'snow':
                a.form(
                    smooth(
                        [(x + dx - 40 * s, y + 8), (x + dx - 20 * s, y - 10 * s), (x + dx + 14 * s, y - 12 * s), (x + dx + 40 * s, y + 8)],
                        closed=False,
                    )
                    + 'z',
                    'snow',
                    ol=0,
                    shade=3,
                    rim=0,
                )
            else:
                a.form(
                    smooth(
                        [(x + dx - 15 * s, y + 5), (x + dx - 10 * s, y - 8 * s), (x + dx + 8 * s, y - 10 * s), (x + dx + 16 * s, y + 5)],
                        tension=0.8,
                    ),
                    mix(c, 'stone', 0.35 + t * 0.3),
                    ol=2.4,
                    shade=3,
                    rim=1.6,
                )


def strata(a, ground):
    """Laid over the earth's triangles: pebbles and veins, a little darker or lighter than what is below. Repeats both ways."""
    r, s = random.Random(ground), a.w

    def wrapped(x, y, draw):
        for dx in (-s, 0, s):
            for dy in (-s, 0, s):
                if -70 < x + dx < s + 70 and -70 < y + dy < s + 70:
                    with a.at(x + dx, y + dy):
                        draw()

    for _ in range(150):
        x, y, w, o = r.random() * s, r.random() * s, r.uniform(6, 19), r.uniform(0.08, 0.22)
        wrapped(
            x,
            y,
            lambda: (
                a.flat(ellipse(0, 0, w, w * 0.6), dark(ground, 0.7), o),
                a.line(f'M{n(-w * .6)},{n(-w * .25)}q{n(w * .5)},{n(-w * .3)} {n(w)},{n(-w * .1)}', light(ground, 0.8), 2.6, o * 1.6),
            ),
        )
    for _ in range(44):
        x, y, w = r.random() * s, r.random() * s, r.uniform(24, 66)
        wrapped(x, y, lambda: a.line(f'M{n(-w)},0q{n(w / 2)},{n(-w * .16)} {n(w)},0t{n(w)},0', dark(ground, 0.7), 3.4, 0.17))


HALF = WIDE // 2


POSTCARD = dict(group='area', density=0.75, tile=True)  # full to its edges, for frames


# What the postcards show: scale, left and upper edge. Small pictures need a landmark near the middle.
VIEWS = dict(
    fertile=(0.5, 1640, 700),
    desert=(0.46, 540, 632),
    plains=(0.54, 2420, 760),
    snow=(0.44, 2880, 592),
    island=(0.46, 2700, 632),
    island_dlc=(0.42, 2440, 550),
    volcano=(0.4, 2480, 500),
)


def postcard(a, draw, scale, left, top):
    with a.at(0, 0, 0, scale):
        with a.at(-left, -top):
            draw(a)


def add_land(look, draw, kind='grass'):
    """All pictures of a province: its sky in two halves, what grows at the surface (`kind`), and the grain of its earth."""
    for half, pivot in ((0, 1), (1, 0)):
        add(
            f'levelbackgrounds/bkg_air_{look}_wide_{half + 1}',
            draw,
            HALF,
            HIGH,
            left=half * HALF,
            density=0.6,
            pivot=(pivot, BELOW / HIGH),
            tile=True,
            group='land/' + look,
            paint=1.3,
            seed=look,
        )
    cover, _, grass = EARTH[look]
    add(f'levelbackgrounds/grass_{look}', lambda a: turf(a, color(grass), kind), 1024, 88, alone=True, tile=True, paint=0, pivot=(0, 0.5))
    add(f'levelbackgrounds/ground_{look}', lambda a: strata(a, cover[1]), 1024, 1024, alone=True, tile=True, paint=0, density=0.5)


for look, draw in LOOKS.items():
    add_land(look, draw, dict(snow='snow', desert='stones', volcano='stones', plains='gold').get(look, 'grass'))
    add(f'area/{look}', lambda a, d=draw, view=VIEWS[look]: postcard(a, d, *view), 640, 400, **POSTCARD)


for i, (w, h, s) in enumerate(((560, 200, 1.4), (460, 170, 1.15), (360, 130, 0.9), (300, 110, 0.74))):
    add(f'world/cloud_{i}', lambda a, w=w, h=h, s=s: cloud(a, w / 2, h * 0.72, s), w, h, density=0.7)
