"""The mayor's maps: an old sheet for each land, and a painting of each province that is laid on it when it is discovered.
All pictures of one map have the same size, so that they fit by themselves. Units are those of the rules' maps."""
import importlib.util
import json
import math
import random
from pathlib import Path

from kit import add, dark, ellipse, light, mix, polygon, smooth

RULES = Path(__file__).resolve().parents[1] / 'rules'
# land.py is loaded by path, because both folders contain files with the same names.
spec = importlib.util.spec_from_file_location('land', RULES / 'campaigns/land.py')
land = importlib.util.module_from_spec(spec)
spec.loader.exec_module(land)

WIDE, HIGH = land.WIDE, land.HIGH
EDGE = 80  # of paper, round the rules' map
INK, PAPER, SEA = '#4a2f20', '#ead8a8', '#b9c9a8'
WASH = dict(fertile='#a5b45c', desert='#e0ae66', plains='#cfbd68', snow='#e8e8dc', volcano='#a5807a', valley='#92ab66', cliffs='#c2ae8a', island='#a5b45c')


# --- a province's landmarks in ink and a little colour; x, y is the foot
def hill(a, x, y, s, c):
    d = f'M{x - 13 * s},{y}Q{x - 9 * s},{y - 9 * s} {x},{y - 10 * s}Q{x + 9 * s},{y - 9 * s} {x + 13 * s},{y}'
    a.flat(d + 'z', light(c, 0.35), 0.7)
    a.line(d, INK, 1.3, 0.75)
    for k in (3, 6, 9):
        a.line(f'M{x + k * s},{y - (10 - k * 0.6) * s}l{2.4 * s},{5 * s}', INK, 0.8, 0.45)


def mountain(a, x, y, s, c):
    top = (x - 1 * s, y - 22 * s)
    left, right = (x - 16 * s, y), (x + 15 * s, y)
    a.flat(polygon((left, (x - 8 * s, y - 9 * s), top, (x + 7 * s, y - 11 * s), right)), light(c, 0.45), 0.95)
    a.flat(polygon((top, (x + 7 * s, y - 11 * s), right, (x + 2 * s, y), (x + 3 * s, y - 9 * s))), dark(c, 0.25), 0.6)
    a.line(f'M{left[0]},{left[1]}L{x - 8 * s},{y - 9 * s}L{top[0]},{top[1]}L{x + 7 * s},{y - 11 * s}L{right[0]},{right[1]}', INK, 1.5, 0.85)
    for k in range(4):
        a.line(f'M{x + (1 + k * 2.6) * s},{y - (16 - k * 3.4) * s}l{2 * s},{6 * s}', INK, 0.9, 0.5)


def peak(a, x, y, s, c):
    mountain(a, x, y, s * 1.3, c)
    a.flat(polygon(((x - 1.3 * s, y - 28.6 * s), (x + 5 * s, y - 20 * s), (x + 1 * s, y - 18 * s), (x - 3 * s, y - 20 * s), (x - 6 * s, y - 18 * s))), '#fffaf0', 0.95)


def pine(a, x, y, s, c):
    a.flat(polygon(((x - 3.8 * s, y), (x, y - 14 * s), (x + 3.8 * s, y))), mix('leafD', c, 0.25), 0.9)
    a.line(f'M{x - 3.8 * s},{y}L{x},{y - 14 * s}L{x + 3.8 * s},{y}M{x},{y}v{2 * s}', INK, 1.1, 0.8)


def tree(a, x, y, s, c):
    a.line(f'M{x},{y}v{-5 * s}', INK, 1.3, 0.8)
    a.flat(ellipse(x, y - 8 * s, 4.6 * s, 4.4 * s), mix('leaf', c, 0.2), 0.9)
    a.line(ellipse(x, y - 8 * s, 4.6 * s, 4.4 * s), INK, 1.1, 0.8)


def mushrooms(a, x, y, s, c):
    for dx, dy, k, cap in ((-7, 0, 0.8, '#b98ac0'), (6, 1, 1, '#5fa39a')):
        u, v, k = x + dx * s, y + dy * s, k * s
        a.line(f'M{u},{v}v{-6 * k}', INK, 3.6 * k, 0.8)
        a.line(f'M{u},{v}v{-6 * k}', '#efdfb4', 2 * k)
        d = f'M{u - 5.5 * k},{v - 5 * k}Q{u - 5 * k},{v - 13 * k} {u},{v - 13 * k}Q{u + 5 * k},{v - 13 * k} {u + 5.5 * k},{v - 5 * k}z'
        a.flat(d, mix(cap, c, 0.2))
        a.line(d, INK, 1.1, 0.8)


def grove(a, x, y, s, c):
    for dx, dy in ((1, -7), (-8, -1), (8, 1)):
        tree(a, x + dx * s, y + dy * s, s, c)


def cactus(a, x, y, s, c):
    d = f'M{x},{y}v{-13 * s}M{x},{y - 5 * s}h{-4 * s}v{-4 * s}M{x},{y - 7 * s}h{4 * s}v{-4 * s}'
    a.line(d, INK, 3, 0.8)
    a.line(d, mix('leaf', c, 0.1), 1.5)


def dune(a, x, y, s, c):
    d = f'M{x - 12 * s},{y}Q{x - 4 * s},{y - 7 * s} {x + 2 * s},{y - 5 * s}Q{x + 6 * s},{y - 2 * s} {x + 12 * s},{y}'
    a.flat(d + 'z', light(c, 0.3), 0.6)
    a.line(d, INK, 1.1, 0.55)


def grass(a, x, y, s, c):
    a.line(f'M{x - 4 * s},{y}l{-2 * s},{-5 * s}M{x},{y}v{-7 * s}M{x + 4 * s},{y}l{2 * s},{-5 * s}', mix(INK, c, 0.2), 1, 0.6)


def field(a, x, y, s, c):
    """Furrows, seen from a bird's saddle."""
    d = polygon(((x - 11 * s, y), (x - 7 * s, y - 9 * s), (x + 11 * s, y - 9 * s), (x + 8 * s, y)))
    a.flat(d, mix('ochre', c, 0.35), 0.55)
    a.line(d, INK, 0.8, 0.45)
    for k in range(1, 5):
        a.line(f'M{x + (-11 + k * 3.9) * s},{y}l{3.5 * s},{-9 * s}', INK, 0.8, 0.4)


def crater(a, x, y, s, c):
    mountain(a, x, y, s * 1.2, c)
    a.flat(ellipse(x - 1 * s, y - 25 * s, 4.5 * s, 2 * s), 'lava', 0.9)
    a.line(f'M{x},{y - 28 * s}q{-5 * s},{-6 * s} {1 * s},{-10 * s}q{5 * s},{-4 * s} {0},{-9 * s}', INK, 1.1, 0.45)


def village(a, x, y, s, c):
    for dx, dy, roof in ((-9, -3, 'red'), (8, -4, 'red'), (0, 0, 'woodD')):
        u, v = x + dx * s, y + dy * s
        a.flat(f'M{u - 4 * s},{v}v{-5 * s}h{8 * s}v{5 * s}z', '#fff3d6')
        a.flat(polygon(((u - 5 * s, v - 5 * s), (u, v - 10 * s), (u + 5 * s, v - 5 * s))), roof, 0.9)
        a.line(f'M{u - 4 * s},{v}v{-5 * s}M{u + 4 * s},{v - 5 * s}v{5 * s}h{-8 * s}M{u - 5 * s},{v - 5 * s}L{u},{v - 10 * s}L{u + 5 * s},{v - 5 * s}z', INK, 1, 0.85)


THINGS = dict(
    fertile=((grove, 4), (tree, 3), (field, 4), (hill, 2)),
    desert=((cactus, 4), (dune, 8), (mountain, 3)),
    plains=((grass, 9), (hill, 3), (field, 2), (tree, 1)),
    snow=((pine, 6), (peak, 4), (hill, 1)),
    volcano=((mountain, 5), (hill, 3), (crater, 1)),
    valley=((mushrooms, 6), (hill, 4)),
    cliffs=((mountain, 5), (hill, 3), (mushrooms, 1)),
    island=((tree, 1), (hill, 1)),
)


def path(points, closed=True):
    return 'M' + 'L'.join(f'{x:.1f},{y:.1f}' for x, y in points) + ('z' if closed else '')


def brush(a, dice, c, xs, ys, count):
    """Strokes of a broad brush. The kit's own paint takes seconds on pictures as large as these."""
    for _ in range(count):
        x, y, w = dice.uniform(min(xs), max(xs)), dice.uniform(min(ys), max(ys)), dice.uniform(30, 130)
        a.line(f'M{x:.0f},{y:.0f}q{w / 2:.0f},{dice.uniform(-5, 5):.0f} {w:.0f},0', light(c, 0.6) if dice.random() < 0.5 else dark(c, 0.3), dice.uniform(2, 7), 0.1)


def furnish(a, name, province, outline, rivers, taken):
    """Things stand where no estate and no river is, the nearer ones in front."""
    dice = random.Random(name + province)
    c = WASH[province]
    kinds = [draw for draw, often in THINGS[province] for _ in range(often)]
    coast, rivers = outline[::4], rivers[::4]
    spots = []
    xs, ys = [p[0] for p in outline], [p[1] for p in outline]
    for _ in range(1500):
        p = dice.uniform(min(xs), max(xs)), dice.uniform(min(ys), max(ys))
        if any(abs(p[0] - x) < 23 and abs(p[1] - y) < 21 for x, y in taken) or any(math.dist(p, q) < 19 for q in spots):
            continue
        if land.inside(p, coast) and land.away(p, coast) > 14 and (not rivers or land.away(p, rivers) > 12):
            spots.append(p)
    for x, y in sorted(spots, key=lambda p: p[1]):
        (village if dice.random() < 0.04 else dice.choice(kinds))(a, round(x, 1), round(y + 5, 1), round(dice.uniform(0.8, 1.05), 2), c)


def ground(a, province, outline, rivers=()):
    c, d = WASH[province], path(outline)
    a.flat(d, c)
    with a.inside(d):
        dice = random.Random(province)
        xs, ys = [p[0] for p in outline], [p[1] for p in outline]
        for _ in range(36):  # spots, as in watercolour that has dried irregularly
            x, y, r = dice.uniform(min(xs), max(xs)), dice.uniform(min(ys), max(ys)), dice.uniform(40, 130)
            a.glow(x, y, r, light(c, 0.5) if dice.random() < 0.5 else dark(c, 0.3), 0.28, r * 0.6)
        brush(a, dice, c, xs, ys, int((max(xs) - min(xs)) * (max(ys) - min(ys)) / 900))
        a.raw(f'<path d="{d}" fill="none" stroke="{dark(c, .5)}" stroke-opacity=".55" stroke-width="30" filter="{a.blur(9)}"/>')
        a.line(d, dark(c, 0.35), 10, 0.55)  # each province has a border in its own colour
        a.line(d, light(c, 0.5), 14, 0.25)
        for course in rivers:
            a.line(path(course, False), INK, 6.2, 0.7)
            a.line(path(course, False), '#86aaa4', 4.2)
            a.line(path(course, False), '#c6d8c6', 1.2, 0.8)


def province_picture(a, m, province):
    rivers = m.rivers.get(province, [])
    ground(a, province, m.outlines[province], rivers)
    furnish(a, m.name, province, m.outlines[province], [p for r in rivers for p in r], ESTATES[m.name][province])
    a.line(path(m.outlines[province]), INK, 2.6)


# --- the sheet
def water_lines(a, shores):
    """A coast echoes in the sea, fainter and fainter."""
    for r, o in ((31, 0.3), (23, 0.4), (16, 0.55), (10, 0.7), (5, 0.85)):
        for d in shores:
            a.line(d, mix(INK, SEA, 1 - o), 2 * r + 1.2)
        for d in shores:
            a.line(d, mix(SEA, '#93b3a6', (31 - r) / 40), 2 * r - 1)


def rose(a, x, y, r):
    with a.at(x, y):
        for k in range(32):
            t = k * math.pi / 16
            a.line(f'M0,0L{1700 * math.cos(t):.0f},{1700 * math.sin(t):.0f}', INK, 0.8, 0.11)
        a.flat(ellipse(0, 0, r * 0.72), PAPER, 0.9)
        a.line(ellipse(0, 0, r * 0.72), INK, 1.6, 0.8)
        a.line(ellipse(0, 0, r * 0.62), INK, 0.9, 0.7)
        for turn, length, tone in ((45, 0.66, 'ochre'), (0, 1, 'red')):
            for k in range(4):
                with a.at(0, 0, turn + k * 90, r / 50):
                    a.flat(f'M0,{-48 * length}L9,-9L0,0z', tone)
                    a.flat(f'M0,{-48 * length}L-9,-9L0,0z', '#fbeecb')
                    a.line(f'M0,{-48 * length}L9,-9L0,0L-9,-9z', INK, 1.5)
        a.flat(f'M0,{-r - 16}l6,12l-6,-4l-6,4z', INK)  # an arrow to the north, without a letter


def ship(a, x, y, s):
    with a.at(x, y, 0, s):
        a.flat('M-34,4H34Q30,22 20,24H-22Q-32,18 -34,4z', 'wood', 0.9)
        for d in ('M-26,-6Q-8,-20 -24,-38Q0,-36 0,-6z', 'M4,-4Q26,-22 4,-48Q34,-38 32,-4z'):
            a.flat(d, '#f7e9c4')
            a.line(d, INK, 2)
        a.line('M-34,4H34Q30,22 20,24H-22Q-32,18 -34,4zM-12,4V-42M4,4V-54M-34,4l-14,-8M4,-54h13l-4,4l4,4h-13', INK, 2.2)
        a.line('M-46,26q8,-6 16,0t16,0t16,0t16,0t16,0', INK, 1.6, 0.6)


def serpent(a, x, y, s):
    with a.at(x, y, 0, s):
        for d in ('M-46,14Q-44,-22 -28,-22Q-12,-22 -10,14', 'M-2,14Q2,-12 14,-12Q26,-12 28,14'):
            a.line(d, INK, 13)
            a.line(d, 'teal', 9)
        d = 'M36,14Q40,-30 54,-34'
        a.line(d, INK, 12)
        a.line(d, 'teal', 8)
        a.flat('M48,-44Q66,-48 78,-34Q70,-26 54,-26Q44,-34 48,-44z', 'teal')
        a.line('M48,-44Q66,-48 78,-34Q70,-26 54,-26Q44,-34 48,-44z', INK, 2.2)
        a.flat(ellipse(59, -38, 2.6), INK)
        a.line('M-60,18q8,-6 16,0t16,0t16,0t16,0t16,0t16,0t16,0', INK, 1.6, 0.6)


def rower(a, x, y, s):
    """A mole has heard of the island."""
    with a.at(x, y, 0, s):
        a.flat('M-15,2Q-17,-26 0,-27Q17,-26 15,2z', '#6a5148')
        a.line('M-15,2Q-17,-26 0,-27Q17,-26 15,2', INK, 2.2)
        a.flat(ellipse(12, -15, 7, 5), 'rose')
        a.line(ellipse(12, -15, 7, 5), INK, 1.8)
        a.flat(ellipse(3, -20, 2), INK)
        a.flat('M-32,0H32Q24,18 0,18T-32,0z', 'wood')
        a.line('M-32,0H32Q24,18 0,18T-32,0zM-4,-8L-38,22', INK, 2.2)
        a.line('M-44,22q8,-6 16,0t16,0t16,0t16,0t16,0', INK, 1.6, 0.6)


def open_sea(m, avoid):
    """The roomiest places between the coasts, the widest first."""
    coast = [p for outline in m.outlines.values() for p in outline[::12]] + avoid
    room = []
    for x in range(10, WIDE, 30):
        for y in range(10, HIGH, 30):
            p = (x, y)
            if not any(land.inside(p, outline[::6]) for outline in m.outlines.values()):
                free = min(land.away(p, coast) - 22, x - 50, y - 10, WIDE - x - 50, HIGH - y)
                room.append((free, p))
    found = []
    for free, p in sorted(room, reverse=True):
        if all(math.dist(p, q) > r + free for r, q in found) and len(found) < 5:
            found.append((free, p))
    return found


def torn(seed, x, y, w, h, depth=5, step=26):
    dice, points = random.Random(seed), []
    corners = ((x, y), (x + w, y), (x + w, y + h), (x, y + h), (x, y))
    for (ax, ay), (bx, by) in zip(corners, corners[1:]):
        count = int(math.dist((ax, ay), (bx, by)) / step)
        for k in range(count):
            t = k / count
            points.append((ax + (bx - ax) * t + dice.uniform(-depth, depth), ay + (by - ay) * t + dice.uniform(-depth, depth)))
    return smooth(points, tension=0.7)


def sheet_picture(a, m):
    dice = random.Random(m.name)
    w, h = a.w, a.h
    edge = torn(m.name, 14, 14, w - 28, h - 28)
    a.flat(edge, PAPER)
    with a.inside(edge):
        a.raw(f'<path d="{edge}" fill="none" stroke="#8a5a34" stroke-opacity=".6" stroke-width="46" filter="{a.blur(14)}"/>')
        for _ in range(46):  # coffee stains
            x, y, r = dice.uniform(0, w), dice.uniform(0, h), dice.uniform(30, 170)
            a.glow(x, y, r, dice.choice(('#b98a4a', '#fff6dc', '#a7764a')), 0.2, r * 0.7)
    a.line(edge, '#7a4f30', 2.4, 0.8)
    with a.at(EDGE, EDGE):
        frame = f'M-30,-30H{WIDE + 30}V{HIGH + 30}H-30z'
        shores = [path(outline) for outline in m.outlines.values()]
        with a.inside(frame):
            a.flat(frame, SEA)
            for _ in range(40):
                x, y, r = dice.uniform(0, WIDE), dice.uniform(0, HIGH), dice.uniform(60, 200)
                a.glow(x, y, r, dice.choice(('#dcdcae', '#8fb0a2')), 0.3, r * 0.5)
            brush(a, dice, SEA, (-90, WIDE), (-30, HIGH + 30), 900)
            spots = open_sea(m, [BONUS[m.name]] * (BONUS[m.name] != (0, 0)))
            (free, (x, y)), others = spots[0], spots[1:]
            rose(a, x, y, min(62, max(34, free * 0.75)))
            water_lines(a, shores)
            for (free, (x, y)), thing in zip(others, (ship, serpent, rower, ship)):
                if thing is rower and BONUS[m.name] != (0, 0):  # beside the island, clear of the player who stands on it
                    x, y = BONUS[m.name][0] + 64, BONUS[m.name][1] - 53
                if free > 26:
                    thing(a, x, y, round(min(1, free / 62), 2))
            for _ in range(90):
                x, y = dice.uniform(-20, WIDE), dice.uniform(-20, HIGH)
                a.line(f'M{x:.0f},{y:.0f}q5,-4 10,0t10,0', INK, 1, 0.16)
        for d in shores:  # fills all land with blank paper, which unexplored areas keep
            a.flat(d, '#efdfb4')
        for province, outline in m.outlines.items():
            with a.inside(path(outline)):
                a.raw(f'<path d="{path(outline)}" fill="none" stroke="#b08a50" stroke-opacity=".5" stroke-width="34" filter="{a.blur(11)}"/>')
            a.raw(f'<path d="{path(outline)}" fill="none" stroke="{INK}" stroke-opacity=".75" stroke-width="1.8" stroke-dasharray="9 5"/>')
        border(a)


def border(a):
    """Miles in black and white all round."""
    for d in (30, 44):
        a.line(f'M{-d},{-d}H{WIDE + d}V{HIGH + d}H{-d}z', INK, 2.2)
    for k in range(-1, 20):
        x, y = k * WIDE / 19, k * HIGH / 17
        if k % 2 == 0 and k < 19:
            for yy in (-42, HIGH + 32):
                a.flat(f'M{x:.0f},{yy}h{WIDE / 19:.0f}v10h{-WIDE / 19:.0f}z', INK, 0.8)
        if k % 2 == 0 and k < 17:
            for xx in (-42, WIDE + 32):
                a.flat(f'M{xx},{y:.0f}v{HIGH / 17:.0f}h10v{-HIGH / 17:.0f}z', INK, 0.8)
    for x in (-37, WIDE + 37):
        for y in (-37, HIGH + 37):
            a.flat(ellipse(x, y, 13), PAPER)
            a.line(ellipse(x, y, 13), INK, 2.2)
            a.flat(ellipse(x, y, 5), 'red')


def island_picture(a, m):
    x, y = BONUS[m.name]
    dice = random.Random(m.name)
    shore = [(x + dice.uniform(30, 42) * math.cos(k * 0.449), y + dice.uniform(24, 34) * math.sin(k * 0.449)) for k in range(14)]
    shore = [p for p in land.rough(m.name + 'island', shore + shore[:1], 0.12)][:-1]
    water_lines(a, [path(shore)])
    ground(a, 'island', shore)
    for dx, dy in ((-22, 0), (20, -8), (-8, 22)):
        tree(a, x + dx, y + dy, 1, WASH['island'])
    a.line(path(shore), INK, 2.4)


def read_rules(name):
    """Where estates lie: to settle them anew would take too long here."""
    rules = json.loads((RULES / f'Configs/campaign/{name}.json').read_text())
    island = rules['BonusIslandLocation']
    BONUS[name] = island['I'], island['J']
    return {area['Province']: [(p['I'], p['J'] + 6) for p in area['EstatePositions']] for area in rules['Areas']}


BONUS = {}
MAPS = {name: make() for name, make in land.MAPS.items()}
ESTATES = {name: read_rules(name) for name in MAPS}
for name, m in MAPS.items():
    options = dict(scale=2, density=0.8, paint=0, group=f'map_{name}')
    add(f'map/{name}', lambda a, m=m: sheet_picture(a, m), WIDE + 2 * EDGE, HIGH + 2 * EDGE, **options)
    for province in m.outlines:
        add(f'map/{name}_{province}', lambda a, m=m, p=province: province_picture(a, m, p), WIDE, HIGH, **options)
    if BONUS[name] != (0, 0):
        add(f'map/{name}_island', lambda a, m=m: island_picture(a, m), WIDE, HIGH, **options)


# --- the table below the maps
def table(a):
    a.raw(f'<rect x="-20" y="-20" width="{a.w + 40}" height="{a.h + 40}" fill="#6b4127"/>')
    a.raw(a.planks(0, 0, a.w, a.h, 125, nails=False, o=0.5))


add('map/table', table, 1700, 1000, scale=4, density=0.3, tile=True, group='map_table')
