"""What lies behind the houses, and the street before them. Drawn for the widest and the tallest window at once."""
import math
import random

from kit import GRAIN_ONLY, PALETTE, add, color, dark, ellipse, light, mix, n, smooth
import plants
from plants import barn, bush, far, fence, pole, poplar, rocks, tree, tuft, windmill
from provinces import LAND, WIDE, at, cloud, fields, gullies, land, ridge, smoke, spots
from street_walls import frange, stroke

HIGH = 2880
ROAD = 2190  # where the houses' ground begins
INK = PALETTE['ink']


def heaven(a, stops):
    a.raw(f'<rect x="-40" y="-40" width="{WIDE + 80}" height="{HIGH + 80}" fill="{a.gradient(stops)}"/>')


def streaks(a, seed, c, count=34, low=1700):
    r = random.Random(seed)
    for _ in range(count):
        x, y, w = r.randrange(-200, WIDE), r.randrange(60, low), r.randrange(420, 1300)
        a.glow(x + w / 2, y, w / 2, c, r.uniform(0.25, 0.55), w * r.uniform(0.014, 0.03))


def derrick(a, x, y, s=1, haze=0.3, air='sky', ol=5):
    with a.at(x, y, 0, s):
        c = far('woodD', haze, air)
        for x1, x2 in ((-62, -12), (62, 12)):
            a.beam(x1, 4, x2, -290, 13, c, ol=ol * 0.8)
        for i, (w, yy) in enumerate(((52, -40), (41, -104), (30, -168), (20, -230))):
            a.beam(-w, yy, w, yy, 10, c, ol=ol * 0.7)
            a.line(f'M{-w},{yy}L{w - 9},{yy - 62}M{w},{yy}L{9 - w},{yy - 62}', mix(INK, air, haze), 6)
        a.box(-24, -306, 48, 22, far('red', haze, air), ol=ol * 0.8, shade=3, rim=2)
        a.box(66, -56, 84, 60, far('red', haze, air), ol=ol * 0.8, shade=5, rim=3)
        a.form('M58,-52L108,-88L158,-52z', far('stoneD', haze, air), ol=ol * 0.8, shade=4, rim=3)


def back_house(a, x, y, w, h, c, roof, haze, air):
    """Someone lives behind the main street, too."""
    c, roof = far(c, haze, air), far(roof, haze, air)
    a.box(x, y - h, w, h + 6, c, ol=4.4, shade=9, rim=4, detail=a.planks(x, y - h, w, h, 22, nails=False))
    a.form(f'M{x - 18},{y - h + 6}L{x + w * .24},{y - h - w * .34}H{x + w * .76}L{x + w + 18},{y - h + 6}z', roof, ol=4.4, shade=7, rim=4)
    for px in frange(x + w * 0.16, x + w * 0.8, w * 0.28):
        a.box(px, y - h + 34, w * 0.15, h * 0.26, far('glass', haze * 0.6, air), ol=3.8, shade=0, rim=0)


# --- Gushmere: prairie, wheat, and the first derricks on the hills
def gushmere(a):
    air = '#f7e4b2'
    heaven(a, ((0, '#5f9fb4'), (0.34, '#9cc6bf'), (0.6, '#ecdfb0'), (0.78, '#fbe3a8')))
    a.glow(1500, 1560, 900, '#fff0c4', 0.7)
    a.glow(1500, 1560, 260, '#fff8e0', 0.8)
    a.flat(ellipse(1500, 1560, 92), '#fffbe8', 0.95)
    streaks(a, 'gushmere', '#ffffff')
    # Only the small clouds at the horizon; street_gushmere.json has those that move.
    for x, y, s in ((180, 1390, 0.8), (820, 1240, 1.0), (2170, 1440, 0.7), (3420, 1330, 0.9), (4390, 1420, 0.8), (5010, 1180, 1.2)):
        cloud(a, x, y, s, '#fff6e0', 0.85)
    with a.at(0, ROAD - LAND + 40):
        hills = ridge('g1', 1100, 330, 3)
        land(a, hills, '#7f9f92', air, 0.52, 4)
        mid = ridge('g2', 1200, 250, 2)
        land(a, mid, '#a3aa55', air, 0.34, 4, strokes=60)
        fields(a, mid, air, 0.26, 9, ('#d6ab49', '#8aa04a', '#b98a4e', '#c9b75c'), 10)
        for x, s in spots('gt', 26, 0.4, 0.62):
            tree(a, x, at(mid, x) + 26, s, 'leaf', 0.36, air, 4)
        for x, s in ((460, 0.66), (1010, 0.5), (2330, 0.6), (3560, 0.72), (3780, 0.5), (4700, 0.66)):
            derrick(a, x, at(mid, x) + 22, s, 0.36, air)
        near = ridge('g3', 1350, 110, 2)
        land(a, near, '#93a04a', air, 0.14, 4.4, strokes=110)
        for x, s in ((250, 1.5), (4840, 1.6)):
            windmill(a, x, at(near, x) + 30, s, 0.16, air, 4)
        barn(a, 4480, at(near, 4480) + 40, 1.3, haze=0.18, air=air)
        for x, s in spots('gu', 38, 0.7, 1.2):
            (poplar if int(x) % 4 == 0 else tree)(a, x, at(near, x) + 50, s, 'leaf' if int(x) % 3 else 'ochre', 0.14, air, 4.4)
    # houses in the background
    houses = ((640, 250, 230, '#c98a6a', 'stoneD'), (1330, 230, 300, '#9fb0a0', 'red'), (2030, 260, 250, '#dcb877', 'teal'), (2900, 250, 330, '#b98a7a', 'stoneD'), (3420, 240, 260, '#a9b29a', 'red'), (4110, 260, 240, '#dcb877', 'teal'))  # fmt: skip
    for x, w, h, c, roof in houses:
        back_house(a, x, ROAD, w, h, c, roof, 0.22, air)
    for x in range(-60, WIDE, 168):
        fence(a, x, ROAD + 12, 1.05, 5, 0.08, air, 4)
    for x, s in spots('gb', 30, 0.7, 1.2):
        bush(a, x, ROAD + 14, s, 'leaf' if int(x) % 3 else 'grass', 0.06, air, berries='red' if int(x) % 4 == 0 else None)
    for x in range(120, WIDE, 760):
        pole(a, x, ROAD + 8, 2.3, 0.12, air, 2.6)
        a.line(f'M{x - 64},{ROAD - 352}q380,76 760,0M{x + 64},{ROAD - 352}q380,70 760,0', mix(INK, air, 0.25), 3.4, 0.8)


# --- Vantrel: a mining town at the foot of a volcano
def volcano(a, x, foot, w, h, c, air, haze, lit=True):
    top, crater = foot - h, w * 0.08
    c = far(c, haze, air)
    d = (
        f'M{x - w / 2},{foot + 30}Q{x - w * .2},{foot - h * .42} {x - crater},{top}Q{x - crater * .5},{top + 30} {x},{top + 14}'
        f'Q{x + crater * .5},{top + 34} {x + crater},{top - 6}Q{x + w * .2},{foot - h * .42} {x + w / 2},{foot + 30}z'
    )
    if lit:
        a.glow(x, top - 10, 760, 'lava', 0.8, 420)
        r = random.Random(7)
        balls = []
        for i in range(44):  # smoke that drifts to the right
            k = i / 43
            size = 80 + 300 * k
            balls.append((x + 1900 * k**1.9 + r.uniform(-0.5, 0.5) * size, top + 24 - 1230 * k + r.uniform(-0.34, 0.34) * size, size * r.uniform(0.62, 1)))
        smoke(a, balls, '#705966')
    a.form(d, c, ol=5, shade=56, rim=12)
    with a.inside(d):
        gullies(a, x, top, w, h, crater, c)
        a.form(f'M{x - crater},{top - 8}Q{x},{top + 70} {x + crater},{top - 10}L{x + crater},{top - 60}H{x - crater}z', dark(c, 0.5), ol=5, shade=0, rim=0)
        if lit:
            streams = (
                (f'M{x - 40},{top}Q{x - 110},{top + 150} {x - 70},{top + 290}T{x - 260},{top + 620}T{x - 330},{top + 900}', 46),
                (f'M{x + 60},{top}Q{x + 140},{top + 130} {x + 124},{top + 240}T{x + 300},{top + 520}', 34),
                (f'M{x - 70},{top + 290}Q{x + 20},{top + 420} {x + 6},{top + 560}', 24),
            )
            for path, wide in streams:
                a.raw(f'<path d="{path}" fill="none" stroke="{color("lava")}" stroke-opacity=".35" stroke-width="{wide * 3}" filter="{a.blur(24)}"/>')
            for path, wide in streams:
                a.line(path, '#7e2a2a', wide + 20)
            for path, wide in streams:
                a.line(path, 'lava', wide)
            for path, wide in streams:
                a.line(path, 'glass', wide * 0.36)


def headframe(a, x, y, s, haze, air):
    """The wheel over a shaft."""
    with a.at(x, y, 0, s):
        c = far('woodD', haze, air)
        a.beam(-50, 4, -14, -250, 15, c, ol=4.4)
        a.beam(50, 4, 14, -250, 15, c, ol=4.4)
        a.beam(110, 4, 20, -210, 13, c, ol=4.4)
        for yy, w in ((-60, 42), (-130, 33), (-196, 23)):
            a.beam(-w, yy, w, yy, 10, c, ol=4)
        a.wheel(0, -264, 40, 8, far('iron', haze, air), back=far('coal', haze, air))
        a.box(72, -74, 120, 78, far('#8e4630', haze, air), ol=4.4, shade=7, rim=4)
        a.form('M62,-70L84,-106H182L204,-70z', far('#5b4a52', haze, air), ol=4.4, shade=5, rim=3)
        for px in (92, 144):
            a.box(px, -50, 26, 26, far('glass', haze * 0.5, air), ol=3.6, shade=0, rim=0)


RAILS = 1544  # of the high line; the train's wheels stand there


def trestle(a, air):
    c = far('woodD', 0.12, air)
    for x in range(-100, WIDE + 200, 460):
        for dx in (-1, 1):
            a.beam(x + dx * 84, 2150, x + dx * 40, RAILS + 30, 24, c, ol=4.6)
        for y, w in ((1690, 52), (1850, 64), (2010, 76)):
            a.beam(x - w - 16, y, x + w + 16, y, 17, c, ol=4.4)
        for y1, y2, w1, w2 in ((1690, 1850, 50, 62), (1850, 2010, 62, 74)):
            a.line(f'M{x - w1},{y1}L{x + w2},{y2}M{x + w1},{y1}L{x - w2},{y2}', INK, 13)
            a.line(f'M{x - w1},{y1}L{x + w2},{y2}M{x + w1},{y1}L{x - w2},{y2}', far('wood', 0.12, air), 6)
    for x in range(-100, WIDE + 200, 460):
        a.line(f'M{x + 42},{RAILS + 110}L{x + 130},{RAILS + 40}M{x + 418},{RAILS + 110}L{x + 330},{RAILS + 40}', INK, 19)
        a.line(f'M{x + 42},{RAILS + 110}L{x + 130},{RAILS + 40}M{x + 418},{RAILS + 110}L{x + 330},{RAILS + 40}', c, 11)
    a.box(-40, RAILS + 12, WIDE + 80, 32, far('wood', 0.12, air), ol=5, shade=6, rim=4, detail=a.planks(-40, RAILS + 12, WIDE + 80, 32, 40, vert=True, nails=False))
    a.box(-40, RAILS, WIDE + 80, 12, far('steel', 0.12, air), ol=4.4, shade=2, rim=3)


def viaduct(a, c):
    """The same line below: cut from the rock."""
    d = f'M-60,{RAILS + 10}H{WIDE + 60}V2190H-60z'
    for x in range(-260, WIDE + 200, 520):
        d += f'M{x + 60},2200V{RAILS + 270}A200,190 0 0 1 {x + 460},{RAILS + 270}V2200z'
    a.raw(f'<path d="{d}" fill-rule="evenodd" fill="{a.gradient(((0, light(c, .16)), (.4, c), (1, dark(c, .25))))}" stroke="{INK}" stroke-width="5"/>')
    for x in range(-260, WIDE + 200, 520):
        a.line(f'M{x + 44},{RAILS + 280}A216,206 0 0 1 {x + 476},{RAILS + 280}', light(c, 0.5), 7, 0.45)
        for k in range(9):
            t = math.pi * (k + 0.5) / 9
            with a.at(x + 260 - math.cos(t) * 216, RAILS + 274 - math.sin(t) * 206, math.degrees(t) - 90):
                a.line('M-30,-14V14', INK, 4, 0.4)
    a.box(-40, RAILS + 6, WIDE + 80, 26, light(c, 0.12), ol=5, shade=5, rim=4)
    a.box(-40, RAILS - 4, WIDE + 80, 11, 'steel', ol=4.4, shade=2, rim=3)


def vantrel(a):
    air = '#eab98c'
    heaven(a, ((0, '#4a4766'), (0.3, '#8b6076'), (0.52, '#d98a6c'), (0.74, '#f9c47c')))
    a.glow(900, 1700, 900, '#ffd890', 0.75)
    a.flat(ellipse(900, 1690, 110), '#fff0c4', 0.95)
    streaks(a, 'vantrel', '#f8d0a4', 40)
    r = random.Random(9)
    for i in range(9):
        cloud(a, (i * 1890 + 200) % WIDE, 1420 - i * 130 + r.randrange(50), 0.9 + i * 0.1, '#d48a7a', 0.55)
    volcano(a, 420, 2080, 1700, 620, '#6d5560', air, 0.46, False)
    volcano(a, 4700, 2080, 1500, 520, '#6d5560', air, 0.48, False)
    volcano(a, 3060, 2150, 2900, 1180, '#6b4c55', air, 0.22)
    with a.at(0, ROAD - LAND):
        mid = [(x, y + (-1) ** i * 14) for i, (x, y) in enumerate(ridge('h2', 1250, 150, 4, 90))]
        land(a, mid, '#7c565c', air, 0.24, 4.4, sharp=True, strokes=70, stroke='M-30,10l24,-18l32,10')
        for x, s in ((330, 0.8), (1180, 0.66), (1990, 0.74), (4230, 0.8), (4810, 0.66)):
            headframe(a, x, at(mid, x) + 30, s, 0.22, air)
        near = [(x, y + (-1) ** i * 16) for i, (x, y) in enumerate(ridge('h3', 1400, 120, 4, 100))]
        land(a, near, '#5f464e', air, 0.08, 5, sharp=True, strokes=90, stroke='M-30,10l24,-18l32,10')
        for x, s in spots('hr', 30, 0.7, 1.4):
            rocks(a, x, at(near, x) + 60, s, '#6d545a', 0.06, air)
    trestle(a, air)
    for x, w, h, c in ((690, 230, 200, '#8e6a5a'), (1500, 240, 250, '#7a6068'), (2240, 230, 220, '#9a6a4a'), (3560, 240, 230, '#8e6a5a'), (4420, 250, 220, '#7a6068')):
        back_house(a, x, ROAD + 10, w, h, c, '#6a4038', 0.12, air)


# --- Underground: the town has moved into a large cave
def rock_edge(seed, y, amp, step=130, spikes=0.0, down=True):
    """The rim of a vault; now and then a dripstone."""
    r = random.Random(seed)
    pts, x = [], -200
    while x < WIDE + 300:
        yy = y + amp * math.sin(x / 640 + r.random()) * 0.5 + r.uniform(-amp, amp) * 0.3
        if r.random() < spikes:
            long = r.uniform(0.8, 2.6) * amp * (1 if down else -1)
            pts += [(x - 44, yy), (x - 12, yy + long * 0.7), (x, yy + long), (x + 13, yy + long * 0.66), (x + 48, yy)]
        else:
            pts.append((x, yy))
        x += r.uniform(0.7, 1.3) * step
    return pts


def vault(a, pts, c, up, ol=5, strokes=60, seed=1):
    """Rock from these points to the top or to the bottom."""
    end = -60 if up else HIGH + 60
    d = smooth(pts, closed=False, tension=0.8) + f'L{pts[-1][0]},{end}L{pts[0][0]},{end}z'
    stops = ((0, dark(c, 0.5)), (0.7, c), (1, light(c, 0.1))) if up else ((0, light(c, 0.2)), (0.35, c), (1, dark(c, 0.4)))
    a.raw(f'<path d="{d}" fill="{a.gradient(stops)}"/>')
    with a.inside(d):
        r = random.Random(seed)
        top = smooth(pts, closed=False, tension=0.8)
        a.raw(f'<path d="{top}" fill="none" stroke="{light(c, .6)}" stroke-opacity=".5" stroke-width="12" transform="translate(0,{-7 if up else 7})"/>')
        for _ in range(strokes):
            x = r.randrange(0, WIDE)
            y = at(pts, x) + (-1 if up else 1) * (30 + r.random() ** 1.5 * 420)
            a.line(f'M{x - 46},{n(y)}l{r.randrange(20, 50)},{r.randrange(-18, 18)}l{r.randrange(20, 60)},{r.randrange(-14, 14)}', light(c, 0.4) if r.random() < 0.4 else dark(c, 0.45), 6, 0.4)
    a.line(smooth(pts, closed=False, tension=0.8), INK, ol)


def crystals(a, x, y, s, c='#6fb7ae'):
    with a.at(x, y, 0, s):
        a.glow(0, -50, 170, c, 0.5)
        for turn, h, w in ((-34, 84, 24), (30, 92, 26), (-12, 128, 30), (12, 104, 24)):
            with a.at(0, 0, turn):
                a.form(f'M{-w / 2},6L{-w / 2},{-h * .74}L0,{-h}L{w / 2},{-h * .7}V6z', c, ol=4.4, shade=5, rim=4)
                a.line(f'M0,{-h + 12}V0', light(c, 0.7), 3.4, 0.7)


def cave_house(a, x, y, s, seed):
    """A front cut into the far wall, with light behind its windows."""
    r = random.Random(seed)
    with a.at(x, y, 0, s):
        a.glow(0, -70, 210, 'glass', 0.4)
        w, h = r.choice((120, 150, 180)), r.choice((130, 170, 210))
        a.form(f'M{-w / 2},6V{-h}Q0,{-h - 50} {w / 2},{-h}V6z', '#7d6068', ol=4.4, shade=10, rim=4)
        for px in frange(-w / 2 + 18, w / 2 - 22, 38):
            for py in frange(-h + 20, -50, 54):
                if r.random() < 0.8:
                    a.form(f'M{n(px)},{n(py + 34)}V{n(py + 8)}Q{n(px + 12)},{n(py - 6)} {n(px + 24)},{n(py + 8)}V{n(py + 34)}z', 'glass', ol=3.6, shade=3, rim=0)
        a.form('M-16,6V-34Q0,-52 16,-34V6z', 'woodD', ol=4, shade=3, rim=2)
        a.box(-w / 2 - 30, 2, w + 60, 13, 'wood', ol=4, shade=3, rim=2)


def lights(a, x1, y1, x2, y2, count, sag=120, seed=0):
    at_ = lambda k: (x1 + (x2 - x1) * k, y1 + (y2 - y1) * k + sag * 4 * k * (1 - k))
    for i in range(1, count):
        a.glow(*at_(i / count), 76, 'glass', 0.55)
    a.line(f'M{x1},{y1}Q{(x1 + x2) / 2},{(y1 + y2) / 2 + sag * 2} {x2},{y2}', INK, 5)
    for i in range(1, count):
        x, y = at_(i / count)
        a.disc(x, y + 14, 13, 'glass', ry=15, ol=4, shade=2, rim=0)


def pillar(a, x, top, foot, w, c):
    """Where a stone from above has met one from below."""
    middle, tall = (top + foot) / 2, foot - top
    right = [(x + w * 2.6, top - 60), (x + w * 1.3, top + tall * 0.09), (x + w * 0.72, top + tall * 0.24), (x + w * 0.62, middle), (x + w * 0.84, foot - tall * 0.2), (x + w * 1.5, foot - tall * 0.06), (x + w * 2.4, foot)]
    left = [(2 * x - px + w * 0.2 * (i % 2), py + tall * 0.02 * (i % 2)) for i, (px, py) in enumerate(right)]
    d = smooth(right, closed=False, tension=0.9) + 'L' + smooth(left[::-1], closed=False, tension=0.9)[1:] + 'z'
    a.form(d, c, ol=5, shade=30, rim=9)
    with a.inside(d):
        for k in range(-4, 5):
            a.line(f'M{n(x + k * w * .6)},{top}C{n(x + k * w * .12)},{n(top + tall * .23)} {n(x + k * w * .12)},{n(foot - tall * .23)} {n(x + k * w * .56)},{foot}', dark(c, 0.45) if k % 2 else light(c, 0.4), 7, 0.34)


def windows_far(a, seed, count):
    """The rest of the town: its lights along the ledges."""
    r = random.Random(seed)
    for _ in range(count):
        x, y = r.randrange(0, WIDE), r.choice((930, 1060, 1180, 1320, 1450)) + r.randrange(-14, 14)
        a.glow(x, y, 34, 'glass', 0.5)
        for k in range(r.randrange(1, 4)):
            a.flat(f'M{x + k * 20 - 6},{y + 9}V{y - 4}q6,-7 12,0V{y + 9}z', '#ffdf92', 0.9)


def waterfall(a, x, top, foot):
    d = f'M{x - 40},{top}Q{x - 30},{top + 60} {x - 66},{top + 300}T{x - 96},{foot}H{x + 100}Q{x + 60},{top + 500} {x + 70},{top + 280}T{x + 44},{top}z'
    a.raw(f'<path d="{d}" fill="{a.gradient(((0, "#8fa8a4"), (.5, "#7c9aa0"), (1, "#b4ccc4")))}"/>')
    a.line(d, dark('#5f97a6', 0.5), 5, 0.7)
    with a.inside(d):
        for k in range(-4, 5):
            a.line(f'M{x + k * 8},{top}Q{x + k * 13},{(top + foot) / 2} {x + k * 17},{foot}', '#eafaf6', 5, 0.55)
    a.soft(ellipse(x, foot, 150, 46), '#eafaf6', 0.6, 18)


def ledges(a, heights, top, low):
    """A far wall that comes down in steps, from one colour to the other."""
    for i, y in enumerate(heights):
        pts = [(px, y + 30 * math.sin(px / 410 + i * 2) + 18 * math.sin(px / 130 + i)) for px in range(-60, WIDE + 120, 60)]
        d = smooth(pts, closed=False)
        c = mix(top, low, min(1, i / (len(heights) - 2)))
        a.raw(f'<path d="{d}L{WIDE + 60},{y + 190}H-60z" fill="{a.gradient(((0, light(c, .2)), (.5, c), (1, dark(c, .2))))}" fill-opacity=".85"/>')
        a.line(d, dark(c, 0.5), 5, 0.6)
        with a.at(0, 7):
            a.line(d, light(c, 0.55), 5, 0.4)


def great_lamp(a, x, top, y, s=1.25):
    """A lamp at height y, on a chain from the rock at height `top`."""
    a.line(f'M{x},{n(top)}V{y}', INK, 7.2 * s)
    a.line(f'M{x},{n(top)}V{y}', 'iron', 3.2 * s)
    a.glow(x, y + 42 * s, 264 * s, 'glass', 0.62)
    with a.at(x, y, 0, s):
        a.form('M-36,14H36L26,84H-26z', 'glass', ol=5, shade=7, rim=0)
        a.flat(ellipse(0, 50, 13, 22), '#fffbe6')
        a.line('M-14,16L-10,82M14,16L10,82', 'ink', 4)
        a.form('M-46,18L0,-22L46,18z', '#c9763f', ol=5, shade=5, rim=4)
        a.box(-30, 82, 60, 13, '#c9763f', r=4, ol=4.4, shade=3, rim=2)


def underground(a):
    heaven(a, ((0, '#2c2030'), (0.24, '#3f2c3a'), (0.4, '#73505a'), (0.56, '#a8745c'), (0.76, '#8d6262')))
    ledges(a, (760, 880, 1010, 1130, 1260, 1390, 1526), '#4a3442', '#a3705c')
    a.glow(2360, 1420, 2300, '#ffc879', 0.5, 620)
    windows_far(a, 5, 120)
    a.form('M2990,1060Q3010,930 3070,916Q3130,880 3196,920Q3260,940 3276,1060Q3130,1090 2990,1060z', '#6a4a56', ol=5, shade=12, rim=6)  # the spring's mouth
    a.form('M3060,1050Q3064,964 3130,956Q3200,964 3204,1050z', '#2c2030', ol=5, shade=0, rim=0)
    waterfall(a, 3130, 1010, 2100)
    # a shaft to the surface, for the balloon
    for d, o in ((f'M3560,-40H4100L4420,{ROAD}H3240z', 0.6), (f'M3640,-40H4020L4180,{ROAD}H3480z', 0.6)):
        a.raw(f'<path d="{d}" fill="{a.gradient(((0, "#fff6d8", o), (.5, "#ffe8b0", o * .6), (1, "#ffe2a0", 0)))}" filter="{a.blur(40)}"/>')
    for x, y, s in ((360, 1530, 1.2), (1060, 1530, 1.0), (2080, 1530, 1.15), (2700, 1530, 1.0), (4560, 1530, 1.2), (4960, 1530, 0.9)):
        cave_house(a, x, y, s, int(x))
    viaduct(a, '#76525a')
    for x, w, c in ((90, 150, '#5b404c'), (1130, 74, '#6b4c58'), (4500, 120, '#5b404c'), (5060, 160, '#523a46')):
        pillar(a, x, 420, ROAD + 20, w, c)
    vault(a, rock_edge('u1', 2070, 80, 150, 0.2, False), '#5a414c', False, 5, 60, 5)
    for x, s, c in ((560, 1.3, '#6fb7ae'), (1420, 0.9, '#b98ac0'), (2300, 1.0, '#6fb7ae'), (3240, 1.1, '#b98ac0'), (4700, 1.5, '#6fb7ae')):
        crystals(a, x, ROAD - 90, s, c)
    # the cave's ceiling, with a hole for the light
    pts = rock_edge('u2', 600, 170, 150, 0.42)
    hole = [(3480, 560), (3560, 300), (3600, -80), (4080, -80), (4110, 280), (4200, 540)]
    vault(a, [p for p in pts if p[0] < 3440] + hole + [p for p in pts if p[0] > 4250], '#43303f', True, 6, 160, 8)
    for x, y in ((300, 830), (1690, 850), (2500, 880)):
        for px, py in ((x, y), (x + 940, y + 30)):  # a cord holds each end
            a.line(f'M{px},560V{py}', INK, 5)
        lights(a, x, y, x + 940, y + 30, 9, 100)
    for x, y in ((860, 1000), (1560, 1090), (2330, 980), (2890, 1060), (4600, 1010)):
        great_lamp(a, x, 560, y)
    for x in (3620, 3700, 4060):  # roots that hang through the hole
        a.limb(((x, -30), (x + 20, 160), (x - 14, 330), (x + 10, 470)), 13, 'woodD', 4)


# --- the streets
GROUND = 720


def pebbles(a, seed, c, count=240):
    r = random.Random(seed)
    for _ in range(count):
        t = r.random()
        x, y, w = r.randrange(0, WIDE), 70 + t * (GROUND - 80), 5 + t * 14
        a.flat(ellipse(x, y, w, w * 0.5), dark(c, 0.5), 0.3)
        a.line(f'M{n(x - w * .6)},{n(y - w * .15)}q{n(w * .5)},{n(-w * .25)} {n(w)},0', light(c, 0.7), 3, 0.5)


def ruts(a, c, rows):
    for i, y in enumerate(rows):
        d = f'M-40,{y}' + ''.join(f'q160,{(-9, 11, -5, 7)[(k + i) % 4]} 320,0' for k in range(17))
        a.line(d, dark(c, 0.42), 13 + i * 3, 0.22)
        with a.at(0, 7):
            a.line(d, light(c, 0.6), 4, 0.35)


def road(a, c, edge=0):
    a.raw(f'<path d="M-40,{edge}H{WIDE + 40}V{GROUND + 40}H-40z" fill="{a.gradient(((0, dark(c, .22)), (.12, c), (.55, light(c, .16)), (1, dark(c, .12))))}"/>')


def gushmere_ground(a):
    c = '#d9ae74'
    road(a, c, 30)
    ruts(a, c, (210, 290, 400, 500))
    pebbles(a, 'g', c)
    a.soft(f'M-40,70H{WIDE + 40}V112H-40z', '#3a1730', 0.28, 12)  # in the houses' shade
    a.box(-20, 14, WIDE + 40, 44, 'woodL', ol=5, shade=5, rim=4, detail=a.planks(0, 14, WIDE, 44, 60, vert=True))
    a.box(-20, 56, WIDE + 40, 17, 'woodD', ol=4.6, shade=3, rim=2)
    r = random.Random(3)
    for _ in range(44):
        x, y = r.randrange(0, WIDE), r.choice((92, 96, 104, 120, 128))
        tuft(a, x, y, r.uniform(0.6, 1.3), 'grass')


def vantrel_ground(a):
    c = '#a07464'
    road(a, c, 30)
    ruts(a, c, (190, 420, 520))
    pebbles(a, 'v', c, 330)
    a.soft(f'M-40,70H{WIDE + 40}V112H-40z', '#3a1730', 0.34, 12)
    a.box(-20, 14, WIDE + 40, 58, '#7a626a', ol=5, shade=6, rim=4, detail=''.join(stroke(f'M{x},14v58', w=4, o=0.45) for x in frange(0, WIDE, 118)))
    for x in frange(20, WIDE, 88):  # a narrow track for mine carts
        a.box(x, 262, 40, 76, '#6a4a40', ol=3.6, shade=3, rim=2)
    for y, w in ((272, 9), (316, 11)):
        a.box(-20, y, WIDE + 40, w, 'steel', ol=4, shade=2, rim=3)
    r = random.Random(5)
    for _ in range(16):  # bare rock
        x, y = r.randrange(0, WIDE), r.choice((150, 190, 220, 390, 430))
        a.glow(x, y, 84, 'lava', 0.5, 36)
        a.line(f'M{x - 44},{y}l22,-9l18,12l30,-10l20,6', '#7e2a2a', 11)
        a.line(f'M{x - 44},{y}l22,-9l18,12l30,-10l20,6', 'lava', 6)
        a.line(f'M{x - 30},{y - 2}l12,-5l16,10l24,-8', 'glass', 2.4)


def underground_ground(a):
    c = '#86625c'
    road(a, dark(c, 0.3), 30)
    r = random.Random(6)
    # Worn paving stones.
    for row, (y, h) in enumerate(((76, 56), (132, 70), (202, 86), (288, 104), (392, 124), (516, 150))):
        x = -r.random() * 200
        while x < WIDE:
            w = h * r.uniform(1.9, 3.2)
            stone = mix(c, r.choice(('#a58a80', '#7a5c5e', '#98766a')), 0.28)
            a.form(smooth([(x + 6, y + 6), (x + w / 2, y + 3), (x + w - 6, y + 6), (x + w - 4, y + h - 6), (x + w / 2, y + h - 3), (x + 6, y + h - 5)], tension=0.5), stone, ol=0, shade=5, rim=2)
            x += w
    for x in frange(200, WIDE, 560):
        a.glow(x, 190, 300, 'glass', 0.34, 110)
    a.soft(f'M-40,70H{WIDE + 40}V112H-40z', '#2a1126', 0.4, 12)
    a.box(-20, 14, WIDE + 40, 58, '#7d6a72', ol=5, shade=6, rim=4, detail=''.join(stroke(f'M{x},14v58', w=4, o=0.45) for x in frange(0, WIDE, 150)))


def fade_out(a, c, height):
    """For windows that are taller than the picture: its upper edge ends in the colour that the layout shows above it."""
    a.raw(f'<rect x="-40" y="-40" width="{WIDE + 80}" height="{height + 40}" fill="{a.gradient(((0, c), (.1, c), (1, c, 0)))}"/>')


for town, back, ground, above in (
    ('gushmere', gushmere, gushmere_ground, '#6ba6b7'),
    ('vantrel', vantrel, vantrel_ground, '#57506a'),
    ('underground', underground, underground_ground, '#482d3c'),
):
    for half in (0, 1):  # two halves of each picture, so that they can be drawn in parallel
        k = dict(left=half * WIDE // 2, density=0.5, pivot=(1 - half, 0), tile=True, paint=GRAIN_ONLY, seed=town)
        add(f'{town}/backdrop_{half + 1}', lambda a, draw=back, c=above: (draw(a), fade_out(a, c, 620)), WIDE // 2, HIGH, **k)
        add(f'{town}/ground_{half + 1}', ground, WIDE // 2, GROUND, **k)
