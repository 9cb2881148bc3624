"""The mayor's maps: old paintings of the land, a sheet for each campaign and a picture for each province that lies on it.
All pictures of one map have the same size, so that they fit by themselves. Units are those of the rules' maps."""
import importlib.util
import json
import math
import random
from pathlib import Path

from kit import add, color, dark, ellipse, light, mix, polygon, smooth

RULES = Path(__file__).resolve().parents[1] / 'rules'
# By its path: other files there have the names of files here.
spec = importlib.util.spec_from_file_location('land', RULES / 'campaigns/land.py')
land = importlib.util.module_from_spec(spec)
spec.loader.exec_module(land)

WIDE, HIGH = land.WIDE, land.HIGH
INK = '#4a2f20'
SEA = '#a9bfa6'
WASH = dict(fertile='#a5b45c', desert='#e0ae66', plains='#cfbd68', snow='#e6e6da', volcano='#a5807a', valley='#92ab66', cliffs='#c2ae8a')


# --- what stands on them, in ink and a little colour; x, y is the foot
def hill(a, x, y, s, c):
    d = f'M{x - 13 * s},{y}Q{x - 9 * s},{y - 9 * s} {x},{y - 10 * s}Q{x + 9 * s},{y - 9 * s} {x + 13 * s},{y}'
    a.flat(d + 'z', light(c, 0.35), 0.7)
    a.line(d, INK, 1.3, 0.75)
    for k in (3, 6, 9):
        a.line(f'M{x + k * s},{y - (10 - k * 0.6) * s}l{2.4 * s},{5 * s}', INK, 0.8, 0.45)


def mountain(a, x, y, s, c):
    top = (x - 1 * s, y - 21 * s)
    left, right = (x - 15 * s, y), (x + 14 * s, y)
    a.flat(polygon((left, (x - 8 * s, y - 9 * s), top, (x + 7 * s, y - 11 * s), right)), light(c, 0.45), 0.9)
    a.flat(polygon((top, (x + 7 * s, y - 11 * s), right, (x + 2 * s, y), (x + 3 * s, y - 9 * s))), dark(c, 0.25), 0.55)
    a.line(f'M{left[0]},{left[1]}L{x - 8 * s},{y - 9 * s}L{top[0]},{top[1]}L{x + 7 * s},{y - 11 * s}L{right[0]},{right[1]}', INK, 1.5, 0.85)
    for k in range(4):
        a.line(f'M{x + (1 + k * 2.6) * s},{y - (16 - k * 3.4) * s}l{2 * s},{6 * s}', INK, 0.9, 0.5)


def pine(a, x, y, s, c):
    a.flat(polygon(((x - 3.6 * s, y), (x, y - 13 * s), (x + 3.6 * s, y))), mix('leafD', c, 0.25), 0.9)
    a.line(f'M{x - 3.6 * s},{y}L{x},{y - 13 * s}L{x + 3.6 * s},{y}M{x},{y}v{2 * s}', INK, 1.1, 0.8)


def tree(a, x, y, s, c):
    a.line(f'M{x},{y}v{-5 * s}', INK, 1.3, 0.8)
    a.flat(ellipse(x, y - 8 * s, 4.6 * s, 4.4 * s), mix('leaf', c, 0.2), 0.9)
    a.line(f'M{x - 4.4 * s},{y - 6.6 * s}a{4.6 * s},{4.6 * s} 0 1 1 {8.8 * s},0', INK, 1.1, 0.8)


def cactus(a, x, y, s, c):
    d = f'M{x},{y}v{-13 * s}M{x},{y - 5 * s}h{-4 * s}v{-4 * s}M{x},{y - 7 * s}h{4 * s}v{-4 * s}'
    a.line(d, INK, 3, 0.8)
    a.line(d, mix('leaf', c, 0.1), 1.5)


def dune(a, x, y, s, c):
    a.line(f'M{x - 12 * s},{y}Q{x - 4 * s},{y - 7 * s} {x + 2 * s},{y - 5 * s}Q{x + 6 * s},{y - 2 * s} {x + 12 * s},{y}', INK, 1.1, 0.55)


def grass(a, x, y, s, c):
    a.line(f'M{x - 4 * s},{y}l{-2 * s},{-5 * s}M{x},{y}v{-7 * s}M{x + 4 * s},{y}l{2 * s},{-5 * s}', mix(INK, c, 0.2), 1, 0.6)


THINGS = dict(
    fertile=((tree, 5), (hill, 2), (grass, 3)),
    desert=((cactus, 3), (dune, 6), (mountain, 1)),
    plains=((grass, 8), (hill, 2), (tree, 1)),
    snow=((pine, 5), (mountain, 4)),
    volcano=((mountain, 4), (hill, 3)),
    valley=((tree, 4), (hill, 3), (grass, 2)),
    cliffs=((mountain, 4), (hill, 2), (pine, 1)),
)


def path(points, closed=True):
    return 'M' + 'L'.join(f'{x:.1f},{y:.1f}' for x, y in points) + ('z' if closed else '')


def furnish(a, m, province, c):
    """Things stand where no estate and no river is, the nearer ones in front."""
    dice = random.Random(m.name + province)
    outline, rivers = m.outlines[province], [p for r in m.rivers.get(province, []) for p in r]
    kinds = [draw for draw, often in THINGS[province] for _ in range(often)]
    taken = ESTATES[m.name][province]
    spots = []
    xs, ys = [p[0] for p in outline], [p[1] for p in outline]
    for _ in range(2600):
        p = dice.uniform(min(xs), max(xs)), dice.uniform(min(ys), max(ys))
        if any(math.dist(p, q) < 23 for q in taken) or any(math.dist(p, q) < 15 for q in spots):
            continue
        if land.inside(p, outline) and land.away(p, outline) > 13 and (not rivers or land.away(p, rivers) > 11):
            spots.append(p)
    for x, y in sorted(spots, key=lambda p: p[1]):
        dice.choice(kinds)(a, x, y + 4, dice.uniform(0.75, 1.05), c)


def province_picture(a, m, province):
    c, d = WASH[province], path(m.outlines[province])
    a.flat(d, c)
    with a.inside(d):
        dice = random.Random(province)
        for _ in range(60):  # the wash dried unevenly
            x, y, r = dice.uniform(0, WIDE), dice.uniform(0, HIGH), dice.uniform(40, 150)
            a.glow(x, y, r, light(c, 0.5) if dice.random() < 0.5 else dark(c, 0.3), 0.25, r * 0.6)
        a.raw(f'<path d="{d}" fill="none" stroke="{dark(c, .45)}" stroke-opacity=".5" stroke-width="26" filter="{a.blur(9)}"/>')
        a.line(d, dark(c, 0.3), 9, 0.55)
        for course in m.rivers.get(province, []):
            a.line(path(course, False), INK, 6.4, 0.7)
            a.line(path(course, False), '#7fa5a0', 4.2)
        furnish(a, m, province, c)
    a.line(d, INK, 2.4)


def sheet_picture(a, m):
    a.raw(f'<rect width="{WIDE}" height="{HIGH}" fill="{SEA}"/>')
    for province, outline in m.outlines.items():
        a.line(path(outline), INK, 44, 0.1)
        a.line(path(outline), INK, 28, 0.12)
        a.line(path(outline), INK, 13, 0.16)
    for province, outline in m.outlines.items():
        a.flat(path(outline), '#e8d7ab')
        a.line(path(outline), INK, 1.6, 0.7)


def read_estates(name):
    """As the rules have them; to settle them anew would take too long here."""
    areas = json.loads((RULES / f'Configs/campaign/{name}.json').read_text())['Areas']
    return {area['Province']: [(p['I'], p['J'] + 6) for p in area['EstatePositions']] for area in areas}


MAPS = {name: make() for name, make in land.MAPS.items()}
ESTATES = {name: read_estates(name) for name in MAPS}
for name, m in MAPS.items():
    options = dict(scale=2, density=0.8, paint=0.25, group=f'map_{name}')
    add(f'map/{name}', lambda a, m=m: sheet_picture(a, m), WIDE, HIGH, tile=True, **options)
    for province in m.outlines:
        add(f'map/{name}_{province}', lambda a, m=m, p=province: province_picture(a, m, p), WIDE, HIGH, **options)


# --- the table they lie on
def table(a):
    a.raw(f'<rect x="-20" y="-20" width="{a.w + 40}" height="{a.h + 40}" fill="#6b4127"/>')
    a.raw(a.planks(0, 0, a.w, a.h, 125, nails=False, o=0.5))
    a.glow(a.w / 2, a.h / 2, a.w * 0.42, '#e0a050', 0.35, a.h * 0.6)


add('map/table', table, 1700, 1000, scale=4, density=0.3, tile=True, group='map_table')
