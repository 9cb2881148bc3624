"""The derrick: tower, engine shed and tank, with its wheels and rods cut out to turn."""
from kit import add, dark, figure, light, n

W, H, GROUND = 380, 560, 540  # in drawn units; the derrick is drawn larger than displayed


def snow_on(a, x, y, w, depth=12):
    """A cap of snow along the top of something."""
    d, i, steps = (
        f'M{n(x - 4)},{n(y + 3)}Q{n(x - 6)},{n(y - depth)} {n(x + 10)},{n(y - depth)}H{n(x + w - 10)}Q{n(x + w + 6)},{n(y - depth)} {n(x + w + 4)},{n(y + 3)}',
        x + w + 4,
        max(2, int(w / 22)),
    )
    for k in range(steps):
        step = (w + 8) / steps
        d += f'q{n(-step * .5)},{n((6, 14, 9)[k % 3])} {n(-step)},0'
    a.form(d + 'z', 'snow', ol=3, shade=4, rim=0)


def ladder(a, x, y1, y2, w=14, c='iron'):
    a.line(f'M{x},{y1}V{y2}M{x + w},{y1}V{y2}', 'ink', 5)
    a.line(f'M{x},{y1}V{y2}M{x + w},{y1}V{y2}', c, 2.4)
    y = y1 + 8
    while y < y2:
        a.line(f'M{x},{y}h{w}', 'ink', 4)
        a.line(f'M{x},{y}h{w}', light(c, 0.2), 1.6)
        y += 13


def tower(a, snow=False, deep=False):
    tip, foot, left, right = 66, GROUND - 24, 92, 288
    mid = (left + right) / 2
    L = lambda t: (left + t * 76, foot - t * (foot - tip))  # noqa: E731
    R = lambda t: (right - t * 76, foot - t * (foot - tip))  # noqa: E731
    wood = 'woodL' if not deep else 'steel'
    wood2, wood3 = ('wood', 'woodD') if not deep else ('iron', 'ironD')
    a.beam(left + 34, foot, mid - 12, tip + 14, 9, dark(wood2, 0.5))
    a.beam(right - 34, foot, mid + 12, tip + 14, 9, dark(wood2, 0.5))
    steps = [0, 0.2, 0.38, 0.54, 0.68, 0.8, 0.91]
    for t, u in zip(steps, steps[1:]):
        a.beam(*L(t), *R(u), 8, wood3)
        a.beam(*R(t), *L(u), 8, wood2)
    for t in steps[1:]:
        a.beam(L(t)[0] - 6, L(t)[1], R(t)[0] + 6, R(t)[1], 11, wood)
    a.beam(*L(-0.01), *L(1), 17, wood, ol=4, shade=5, rim=2)
    a.beam(*R(-0.01), *R(1), 17, wood2, ol=4, shade=5, rim=2)
    for t in steps[1:]:
        a.rivets((L(t), R(t)), 3.4, 'brass' if not deep else 'iron')
    # the top with its pulley, and a pennant as the only accent
    a.beam(mid, 26, mid, 4, 4, 'iron')
    a.form(f'M{mid + 2},4L{mid + 46},13L{mid + 2},24z', 'red', ol=3, shade=2, rim=1.5)
    a.box(mid - 46, tip - 12, 92, 18, wood, detail=a.planks(mid - 46, tip - 12, 92, 18, 9, nails=False))
    a.disc(mid, tip - 26, 20, 'iron', ol=4, shade=4, rim=2)
    a.disc(mid, tip - 26, 7, 'brass', shade=0, rim=0, ol=3)
    a.line(f'M{mid},{tip - 10}V{foot - 60}', 'ink', 4.6)
    a.line(f'M{mid},{tip - 10}V{foot - 60}', 'brass', 2)
    if snow:
        snow_on(a, mid - 46, tip - 12, 92, 9)


def shed(a, snow=False, deep=False):
    x, y, w, h = 18, GROUND - 118, 122, 98
    a.box(x, y, w, h, 'red' if not deep else 'teal', detail=a.planks(x, y, w, h, 15, vert=True), shade=8)
    a.box(x + 72, y + 34, 34, h - 34, 'woodD', detail=a.planks(x + 72, y + 34, 34, h - 34, 11, vert=True, nails=False), shade=4)
    a.disc(x + 78, y + 70, 2.6, 'brass', ol=1.5, shade=0, rim=0)
    a.window(x + 16, y + 36, 40, 34)
    a.form(
        f'M{x - 14},{y + 6}L{x + 16},{y - 36}H{x + w - 14}L{x + w + 14},{y + 6}z',
        'teal' if not deep else 'red',
        detail=a.planks(x - 14, y - 36, w + 30, 44, 11, nails=False),
        shade=6,
    )
    # the boiler's chimney
    a.box(x + 22, y - 78, 20, 50, 'ironD', ol=3.5, shade=4, rim=2)
    a.box(x + 17, y - 84, 30, 10, 'iron', ol=3.5, shade=2, rim=1.5)
    if snow:
        snow_on(a, x + 12, y - 34, w - 26, 12)
        snow_on(a, x + 17, y - 84, 30, 7)


def tank(a, snow=False):
    """The rig's own barrel, with the slit that shows how full it is."""
    x, y, w, h = 268, GROUND - 116, 88, 96
    a.form(
        f'M{x + 4},{y}Q{x - 5},{y + h / 2} {x + 4},{y + h}H{x + w - 4}Q{x + w + 5},{y + h / 2} {x + w - 4},{y}z',
        'woodL',
        ol=4,
        shade=9,
        rim=4,
        detail=a.planks(x, y, w, h, 13, vert=True, nails=False),
    )
    for hy in (y + 14, y + h - 22):
        a.form(f'M{x - 1},{hy}h{w + 2}v9h{-w - 2}z', 'iron', ol=2.6, shade=2, rim=1.5)
    a.box(x + w / 2 - 13, y + 6, 26, h - 12, 'brass', r=9, ol=3, shade=3, rim=2)
    a.box(x + w / 2 - 7, y + 13, 14, h - 26, '#b99b74', r=6, ol=2.4, shade=0, rim=0)
    if snow:
        snow_on(a, x + 2, y + 2, w - 4, 11)


def deck(a, snow=False, deep=False):
    c = 'wood' if not deep else 'iron'
    a.box(4, GROUND - 24, W - 8, 22, c, detail=a.planks(4, GROUND - 24, W - 8, 22, 36, vert=True), shade=6)
    for x in (30, 110, 190, 270, 342):
        a.box(x - 8, GROUND - 4, 16, 22, 'woodD', ol=3, shade=3, rim=1)
    if snow:
        snow_on(a, 6, GROUND - 24, 84, 8)
        snow_on(a, 120, GROUND - 24, 130, 8)


def rig(a, snow=False, deep=False):
    tower(a, snow, deep)
    shed(a, snow, deep)
    tank(a, snow)
    deck(a, snow, deep)


SCALE = 0.8
MID, BASE = W / 2, H - GROUND
OPTIONS = dict(scale=SCALE, pivot=(0.5, BASE / H))
POINTS = dict(
    oil_start=(312 - MID, 116 - 83),
    oil_end=(312 - MID, 116 - 13),
    bore=(0, 0),
    timer=(0, 300),
    smoke=(50 - MID, 206),
    spill=(312 - MID, 118),
    speed_button=(-60, -46),
    drill_button=(60, -46),
)
add('world/rig', rig, W, H, points=POINTS, **OPTIONS)
add('world/rig_snow', lambda a: rig(a, True), W, H, points=POINTS, **OPTIONS)
add('world/rig_deep', lambda a: rig(a, deep=True), W, H, points=POINTS, **OPTIONS)


def belt_wheel(a, r, c, spokes):
    a.wheel(r + 4, r + 4, r, spokes, c)
    a.disc(r + 4, r + 4, r * 0.09, 'ink', ol=0, shade=0, rim=0)


for name, r, c, spokes in (('large', 47, 'wood', 8), ('medium', 34, 'red', 6), ('small', 24, 'brass', 5)):
    add(f'world/rig_wheel_{name}', lambda a, r=r, c=c, s=spokes: belt_wheel(a, r, c, s), 2 * r + 8, 2 * r + 8, scale=SCALE)


def drill_upgrade(a, snow=False):
    """A steam hammer clamped to the tower: this rig drills through rock."""
    a.box(44, 20, 72, 62, 'ironD', r=8, ol=4, shade=7, rim=3)
    a.rivets([(x, y) for x in (54, 106) for y in (30, 72)], 3.4, 'brass')
    a.box(30, 34, 100, 12, 'brass', ol=3.5, shade=3, rim=2)
    a.form('M58,82h44l-6,26h-32z', 'iron', ol=4, shade=4, rim=2)
    a.form('M66,108h28l-14,34z', 'steel', ol=4, shade=4, rim=2)
    a.line('M70,116L88,110M74,126L86,120', 'ink', 2.6, 0.7)
    if snow:
        snow_on(a, 44, 20, 72, 9)


add('world/rig_drill', drill_upgrade, 160, 150, scale=SCALE, pivot=(0.5, 0.66))
add('world/rig_drill_snow', lambda a: drill_upgrade(a, True), 160, 150, scale=SCALE, pivot=(0.5, 0.66))


def rod(a):
    a.box(17, 4, 10, 120, 'steel', ol=3.5, shade=3, rim=2)
    a.box(8, 100, 28, 42, 'brass', r=6, ol=4, shade=5, rim=2.5)
    a.form('M10,142h24l-6,18h-12z', 'ironD', ol=3.5, shade=3, rim=1.5)


add('world/rig_pump', rod, 44, 164, scale=SCALE, pivot=(0.5, 1))


def balloon(a, c='cream'):
    """Points down from the screen's top at something out of sight."""
    a.form('M80,176Q66,148 40,136A68,66 0 1 1 120,136Q94,148 80,176z', c, ol=5, shade=7, rim=4)
    a.disc(80, 76, 50, 'wood', ol=4, shade=0, rim=0)


add('world/balloon', balloon, 160, 184, scale=0.75, pivot=(0.5, 0))

for look in ('', '_snow', '_deep'):
    upgrade = 'world/rig_drill_snow' if look == '_snow' else 'world/rig_drill'
    figure(
        'world/rig' + look,
        ('body', 'world/rig' + look, 0, 0),
        ('pump', 'world/rig_pump', 0, 200, None, dict(hidden=look != '_deep')),
        ('drill', upgrade, 0, 112, None, dict(upgrade=True)),
        ('wheelSmall', 'world/rig_wheel_small', 0, 140, None, dict(upgrade=True)),
        ('wheelLarge', 'world/rig_wheel_large', 52, 52),
        ('wheelMedium', 'world/rig_wheel_medium', -32, 38),
    )
