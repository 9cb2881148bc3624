"""The lands of the underground: one cave after the other, by the light of lamps. Drawn like the town that lies there."""
import math

from kit import add, dark, light, mix, smooth
from plants import bush, far, rocks
from provinces import HIGH, POSTCARD, WIDE, add_land, at, land, postcard, ridge, spots
from street_things import mushroom
from street_towns import crystals, derrick, great_lamp, heaven, ledges, lights, pillar, rock_edge, vault, waterfall, windows_far

ROOF = 1060  # edge of the ceiling, low enough to be visible above a level in any window


def hall(a, seed, low, glow='#ffc879'):
    """The far wall of a cave, with the town's lights on its ledges; `low` is its colour near the ground."""
    heaven(a, ((0, '#2c2030'), (0.6, '#4d3543'), (0.8, mix('#73505a', low, 0.5)), (1, low)))
    ledges(a, (1000, 1080, 1160, 1240, 1325), '#4a3442', low)
    a.glow(WIDE / 2, 1330, 2300, glow, 0.5, 330)
    with a.at(0, 560, 0, 1, 0.56):
        windows_far(a, seed, 70)


def roof(a, seed, c, lamps, strings=()):
    """Rock with dripstones, and what hangs from it: roots that found the way down, lamps on chains, strings of lights."""
    edge = rock_edge(seed, ROOF, 62, 120, 0.36)
    for x, long in ((980, 130), (1030, 80), (2290, 150), (2330, 96), (3420, 140), (3462, 70), (4330, 120)):
        top = at(edge, x)
        for dx, w, k in ((0, 7, 1), (22, 4.5, 0.7), (-16, 4, 0.5)):
            a.limb(((x, top - 60), (x + dx * 0.4, top + long * 0.3 * k), (x + dx - 8, top + long * 0.7 * k), (x + dx + 5, top + long * k)), w, 'woodD', 2.6)
    for x, wide in strings:
        lights(a, x, round(at(edge, x)) - 10, x + wide, round(at(edge, x + wide)) - 10, 9, 52)
    for x, y in lamps:
        great_lamp(a, x, at(edge, x) - 90, y, 0.62)
    vault(a, edge, c, True, 6, 190, 8)
    for i, y in enumerate(range(250, ROOF - 130, 110)):  # layers of rock in the ceiling, with crystals
        seam = [(x, y + 26 * math.sin(x / 330 + i * 1.7) + 12 * math.sin(x / 97 + i)) for x in range(-60, WIDE + 120, 60)]
        a.line(smooth(seam, closed=False), light(c, 0.35) if i % 2 else dark(c, 0.4), 7, 0.4)
        for x, s in spots(f'{seed}{i}', 5, 0.3, 0.55):
            crystals(a, x, at(seam, x) + 8, s, '#6fb7ae' if (i + int(x)) % 2 else '#b98ac0')


def valley(a):
    """Green with moss, and with mushrooms that shine by themselves."""
    air = '#a8806a'
    hall(a, 11, '#b58468')
    for x, top, foot in ((1690, 1060, 1420), (4120, 1050, 1420)):
        waterfall(a, x, top, foot)
    for x, w in ((300, 60), (2230, 46), (3060, 66), (4760, 54)):
        pillar(a, x, 960, 1440, w, far('#6b4c58', 0.12, air))
    back = ridge('k1', 1370, 120, 3)
    land(a, back, '#6f8a6a', air, 0.34, 3.4, strokes=70)
    for x, s in spots('km', 26, 0.5, 0.95):
        mushroom(a, x, at(back, x) + 26, s, far('#5fa39a' if int(x) % 3 else '#b98ac0', 0.24, air))
    near = ridge('k2', 1425, 90, 2)
    land(a, near, '#6d8550', air, 0.12, 4, strokes=120)
    for x, s in spots('kb', 22, 0.4, 0.7):
        bush(a, x, at(near, x) + 32, s, 'leafD' if int(x) % 2 else 'green', 0.1, air, berries='glass' if int(x) % 3 == 0 else None)
    for x, s in spots('kn', 15, 0.6, 1.05):
        a.glow(x, at(near, x) - 40, 120 * s, '#8fd0b8', 0.5)
        mushroom(a, x, at(near, x) + 26, s, '#5fa39a' if int(x) % 2 else '#b98ac0')
    roof(a, 'k3', '#4b3544', ((760, 1190), (1480, 1216), (2060, 1180), (2760, 1216), (3640, 1190), (4520, 1216)), ((240, 480), (1560, 460), (2840, 700), (3720, 640)))


def cliffs(a):
    """White dripstone over a lake that nobody has fished."""
    air = '#a39a94'
    hall(a, 12, '#a08a86', '#ffe0b0')
    lake = 1330
    a.raw(f'<rect x="-20" y="{lake}" width="{WIDE + 40}" height="{HIGH - lake + 20}" fill="{a.gradient(((0, "#86a5a2"), (.5, "#4d7c86"), (1, "#3b5f6c")))}"/>')
    for x, w, c in ((240, 130, '#ece2d2'), (800, 70, '#ddd1c2'), (1450, 96, '#ece2d2'), (2010, 54, '#ddd1c2'), (2600, 84, '#ece2d2'), (3170, 60, '#ddd1c2'), (3700, 110, '#ece2d2'), (4300, 64, '#ddd1c2'), (4900, 140, '#ece2d2')):
        pillar(a, x, 930, lake + 34, w * 0.8, far(c, 0.24, air))
        a.line(f'M{x - w * 2},{lake + 34}q{w * 2},-12 {w * 4},0', '#e6f0ea', 6, 0.6)
    for x, s in spots('ll', 40, 0.6, 1.6):
        a.line(f'M{x},{lake + 20 + 50 * s}q{40 * s},-6 {90 * s},0', light('#86a5a2', 0.5), 3.4, 0.5)
    near = ridge('l2', 1420, 90, 3)
    land(a, near, '#b9ab9b', air, 0.12, 4, strokes=120, stroke='M-22,8l18,-10l24,6')
    for x, s in spots('lr', 22, 0.5, 1.05):
        rocks(a, x, at(near, x) + 34, s, '#cfc3b4', 0.08, air)
    for x, s in spots('lc', 14, 0.34, 0.62):
        crystals(a, x, at(near, x) + 26, s, '#6fb7ae' if int(x) % 2 else '#b98ac0')
    roof(a, 'l3', '#6b5b62', ((560, 1200), (1240, 1180), (1760, 1216), (2380, 1190), (2940, 1220), (3480, 1180), (4620, 1210)))


def depths(a):
    """Where the way down begins: bare rock, and the towers of those who have tried."""
    air = '#8f6c60'
    hall(a, 13, '#96705f')
    for x, w in ((180, 110), (1380, 84), (2120, 60), (3260, 100), (4180, 70), (4960, 120)):
        pillar(a, x, 950, 1440, w * 0.8, far('#5b404c', 0.14, air))
    back = ridge('n1', 1380, 110, 4)
    land(a, back, '#7a5a58', air, 0.3, 3.4, strokes=70, stroke='M-26,8l22,-14l28,8')
    for x, s in ((760, 0.6), (1760, 0.7), (2500, 0.54), (3000, 0.62), (3760, 0.72), (4560, 0.6)):
        derrick(a, x, at(back, x) + 20, s, 0.3, air, 4)
    near = ridge('n2', 1425, 80, 3)
    land(a, near, '#6a4c4c', air, 0.1, 4, strokes=110, stroke='M-22,8l18,-12l24,6')
    for x, s in spots('nr', 24, 0.5, 1.1):
        rocks(a, x, at(near, x) + 34, s, '#84666a', 0.08, air)
    for x, s in spots('nc', 8, 0.34, 0.6):
        crystals(a, x, at(near, x) + 26, s, '#b98ac0')
    roof(a, 'n3', '#43303f', ((520, 1190), (1140, 1216), (1880, 1190), (2640, 1216), (3480, 1200), (4380, 1190)))


for look, draw, kind in (('valley', valley, 'grass'), ('cliffs', cliffs, 'stones'), ('deepmode', depths, 'stones')):
    add_land(look, draw, kind)
for look, draw, left in (('valley', valley, 1230), ('cliffs', cliffs, 1160)):
    add(f'area/{look}', lambda a, d=draw, x=left: postcard(a, d, 0.6, x, 836), 640, 400, **POSTCARD)
