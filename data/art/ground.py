"""What lies, digs and flows below the grass: pipes, joints, moles, dynamite, diamonds, finds."""
import math

from kit import add, dark, ellipse, figure, light, mix, n, picture, polygon, rounded

WHITE = '#ffffff'


# --- pipes: drawn in white, tinted by tier and stretched along their length by code
def tube(a, bright, shade):
    """One lit cylinder: lighter above its middle, darker at both rims."""
    h = a.h
    a.raw(
        f'<rect width="{a.w}" height="{h}" fill="{a.gradient(((0, shade), (.12, bright), (.3, WHITE), (.45, bright), (.8, shade), (1, mix(shade, "ink", .3))))}"/>'
    )


add('pipe/outer', lambda a: tube(a, '#efe6dc', '#a8958c'), 32, 64, paint=0, tile=True, pivot=(0, 0.5))
add(
    'pipe/inner',
    lambda a: a.raw(
        f'<rect width="32" height="64" fill="{a.gradient(((0, "#8f8078"), (.18, "#d9cfc6"), (.5, WHITE), (.85, "#e9e0d8"), (1, "#b5a69d")))}"/>'
    ),
    32,
    64,
    paint=0,
    tile=True,
    pivot=(0, 0.5),
)
add(
    'pipe/shadow',
    lambda a: a.raw(
        f'<rect width="32" height="64" fill="{a.gradient(((0, "ink", 0), (.2, "ink", .42), (.8, "ink", .42), (1, "ink", 0)))}"/>'
    ),
    32,
    64,
    paint=0,
    tile=True,
    pivot=(0, 0.5),
)


def dash(a):
    """A slug of oil with one glint; both ends stay round."""
    a.raw(f'<path d="{rounded(2, 6, a.w - 4, a.h - 12, 26)}" fill="{a.gradient(((0, "#cfc6bf"), (.3, WHITE), (1, "#b9ada6")))}"/>')
    a.line(f'M26,{a.h * .32}H{a.w - 26}', WHITE, 5, 0.9)


add('pipe/oil', dash, 72, 64, paint=0, pivot=(0, 0.5), border=(34, 0, 34, 0))


@picture('pipe/gas', 64, 64)
def gas(a):
    a.disc(32, 32, 25, 'gas', ol=3.6, shade=5, rim=0)
    a.flat(ellipse(24, 22, 8, 5), '#f7ffe6', 0.9)
    a.flat(ellipse(42, 43, 3.4), '#f7ffe6', 0.5)


@picture('pipe/water', 64, 64)
def drop(a):
    a.form('M32,4Q56,34 54,44A22,19 0 0 1 10,44Q8,34 32,4z', 'water', ol=3.6, shade=5, rim=2.5)
    a.flat(ellipse(23, 42, 5, 8), '#e9fbff', 0.8)


def drill(a):
    """Sits at the working end and points along +x."""
    a.box(4, 16, 34, 64, 'ironD', r=6, ol=4.4, shade=6, rim=3)
    a.form('M36,10Q92,18 122,48Q92,78 36,86z', 'steel', ol=5, shade=8, rim=4)
    with a.inside('M36,10Q92,18 122,48Q92,78 36,86z'):
        for x in (44, 64, 84, 104):
            a.line(f'M{x + 14},0Q{x - 12},48 {x + 2},100', 'ink', 5, 0.75)
            a.line(f'M{x + 18},0Q{x - 8},48 {x + 6},100', light('steel', 0.7), 2.4, 0.7)
    a.line('M12,16V80', 'brass', 5)


add('pipe/drill', drill, 126, 96, pivot=(0.25, 0.5))


# --- joints: white shapes that the level's palette tints
def joint(a, r, dent=False):
    a.raw(f'<circle cx="64" cy="64" r="{r}" fill="{a.gradient(((0, WHITE), (.55, "#f3ebe4"), (1, "#b9aba4")))}"/>')
    if dent:
        for k in range(6):
            t = math.radians(60 * k + 30)
            a.flat(ellipse(64 + math.cos(t) * (r - 11), 64 + math.sin(t) * (r - 11), 4.4), '#8d7d76', 0.9)


add('elbow/background', lambda a: joint(a, 60, True), 128, 128, paint=0)
add('elbow/core', lambda a: joint(a, 36), 128, 128, paint=0)
add('elbow/fill', lambda a: joint(a, 50), 128, 128, paint=0)
add(
    'elbow/ring',
    lambda a: a.raw(f'<circle cx="64" cy="64" r="54" fill="none" stroke="{a.gradient(((0, WHITE), (1, "#c9bcb5")))}" stroke-width="14"/>'),
    128,
    128,
    paint=0,
)
add('elbow/plus', lambda a: a.line('M64,42V86M42,64H86', WHITE, 14), 128, 128, paint=0)
add('elbow/cross', lambda a: a.line('M48,48L80,80M80,48L48,80', WHITE, 14), 128, 128, paint=0)


def hand(a):
    """The handle of a valve, which the player turns by half."""
    a.line('M64,34V94', 'ink', 19)
    a.line('M64,34V94', 'red', 10)
    for y in (30, 98):
        a.disc(64, y, 12, 'red', ol=4, shade=3, rim=2)
    a.disc(64, 64, 15, 'brass', ol=4, shade=3, rim=2)


add('elbow/hand', hand, 128, 128, paint=0)


def target(a):
    for k in range(8):
        t = 2 * math.pi * k / 8
        x, y = math.cos(t), math.sin(t)
        u = t + 0.44
        a.raw(
            f'<path d="M{n(64 + 50 * x)},{n(64 + 50 * y)}A50,50 0 0 1 {n(64 + 50 * math.cos(u))},{n(64 + 50 * math.sin(u))}" fill="none" stroke="{WHITE}" stroke-width="10" stroke-linecap="round"/>'
        )
    a.flat(ellipse(64, 64, 18), WHITE)


add('elbow/planned', target, 128, 128, paint=0)


def valve(a, closed):
    """Lies on a joint: the wheel stands across while closed."""
    a.line(ellipse(64, 64, 40), 'ink', 18)
    a.line(ellipse(64, 64, 40), 'red' if closed else 'teal', 10)
    for k in range(4):
        t = math.radians(90 * k + (45 if closed else 0))
        a.beam(64, 64, 64 + 38 * math.cos(t), 64 + 38 * math.sin(t), 10, 'red' if closed else 'teal', ol=3.4)
    a.disc(64, 64, 13, 'brass', ol=4, shade=3, rim=2)


add('elbow/valve_open', lambda a: valve(a, False), 128, 128)
add('elbow/valve_closed', lambda a: valve(a, True), 128, 128)


# --- moles
FUR = '#6b5560'


def mole_body(a, load=''):
    """Seen from the side, digging to the right."""
    a.form('M20,96Q8,52 44,34Q88,14 122,44Q140,64 136,84Q132,112 92,118Q40,122 20,96z', FUR, ol=5, shade=11, rim=5)
    for x, y in ((48, 50), (62, 44), (78, 42), (42, 66), (58, 62), (74, 58)):
        a.line(f'M{x},{y}q4,6 2,12', light(FUR, 0.4), 2.4, 0.6)
    a.form('M64,96Q88,84 116,96Q104,116 84,117Q66,114 64,96z', light(FUR, 0.4), ol=0, shade=4, rim=0)
    # miner's lamp hat, goggles, nose, whiskers
    a.form('M128,62Q160,66 162,80Q158,92 132,92z', light(FUR, 0.15), ol=4.6, shade=4, rim=2)
    a.disc(160, 79, 9, 'rose', ol=4, shade=3, rim=2)
    a.line('M140,84l-16,8M144,88l-12,12', 'ink', 2.4, 0.7)
    a.form(
        'M86,40Q92,8 122,14Q142,22 138,52Q112,40 86,40z',
        {'diamond': 'teal', 'water': 'blue', 'dynamite': 'red'}.get(load, 'brass'),
        ol=5,
        shade=7,
        rim=4,
    )
    a.form('M78,42Q112,36 148,58Q146,64 136,62Q108,46 80,50z', dark('brass', 0.2), ol=4, shade=2, rim=2)
    a.disc(132, 32, 10, 'glass', ol=4, shade=2, rim=2)
    a.disc(124, 66, 11, 'iron', ol=4, shade=2, rim=1.5)
    a.disc(125, 66, 6, '#fff3cf', ol=2.6, shade=0, rim=0)
    a.flat(ellipse(127, 67, 2.8), 'oil')
    if load == 'dynamite':
        with a.at(46, 36, -28):
            sticks(a)
    if load == 'diamond':
        with a.at(38, 28, -12, 0.34):
            gem_cut(a, '#7fd0d8')
    if load == 'water':
        with a.at(30, 14, -14, 0.7):
            drop(a)


def sticks(a):
    for y in (0, 15, 7.5):
        a.box(-34, y - 12, 62, 15, 'red', r=4, ol=3.4, shade=3, rim=2)
    a.box(-12, -14, 14, 32, 'cream', ol=3, shade=2, rim=1)
    a.limb(((28, -2), (40, -8), (46, -20)), 3, 'woodL', 2)


def paw(a):
    a.form('M8,26Q4,6 28,8Q52,12 54,28Q56,44 34,46Q10,46 8,26z', 'rose', ol=4.4, shade=5, rim=3)
    for i, y in enumerate((14, 25, 36)):
        a.form(f'M48,{y - 5}L70,{y + 2}L48,{y + 6}z', 'bone', ol=3.2, shade=1, rim=1)


def hill(a):
    a.form('M4,62Q20,30 44,34Q54,8 84,16Q112,2 128,28Q156,30 168,62z', 'earth', ol=5, shade=9, rim=4)
    for x, y, r in ((40, 48, 7), (74, 34, 8), (112, 46, 7), (134, 54, 5), (92, 54, 5)):
        a.disc(x, y, r, light('earth', 0.25), ol=0, shade=2, rim=1.5)


for load in ('', '_diamond', '_water', '_dynamite'):
    add('world/mole' + load, lambda a, l=load[1:]: mole_body(a, l), 176, 128, scale=0.62, pivot=(0.5, 0.5), twin=True)
    figure(
        'world/mole' + load,
        ('hill', 'world/hill', -20, -34),
        ('pawFar', 'world/mole_paw', 16, -14),
        ('body', 'world/mole' + load, 0, 0),
        ('paw', 'world/mole_paw', 6, -20),
    )
add('world/mole_paw', paw, 76, 54, scale=0.62, pivot=(0.2, 0.5), twin=True)
add('world/hill', hill, 172, 66, scale=0.62, pivot=(0.5, 0))


def dynamite(a):
    with a.at(66, 86, -34, 1.5):
        sticks(a)


add('world/dynamite', dynamite, 160, 140, scale=0.6)


# --- diamonds, gems, finds
def gem_cut(a, c):
    """A brilliant of facets round (0, 0), 100 high."""
    top, girdle, foot = [(-34, -46), (34, -46)], [(-64, -14), (-22, -14), (22, -14), (64, -14)], (0, 60)
    out = [top[0], top[1], girdle[3], foot, girdle[0]]
    a.form(polygon(out), c, ol=0, shade=0, rim=0)
    facets = (
        (top[0], girdle[0], girdle[1], 0.55),
        (top[0], girdle[1], girdle[2], 0.75),
        (top[0], top[1], girdle[2], 0.35),
        (top[1], girdle[2], girdle[3], 0.05),
        (girdle[0], girdle[1], foot, 0.2),
        (girdle[1], girdle[2], foot, -0.05),
        (girdle[2], girdle[3], foot, -0.35),
    )
    for p, q, r, t in facets:
        a.flat(polygon((p, q, r)), mix(c, '#ffffff', t) if t > 0 else dark(c, -t), 1)
        a.line(polygon((p, q, r)), dark(c, 0.4), 2.4, 0.6)
    a.line(polygon(out), 'ink', 6)
    a.line('M-50,-20L-32,-40', '#ffffff', 4, 0.9)


def gem_picture(a, c):
    with a.at(75, 70, 0, 1):
        gem_cut(a, c)


add('world/diamond', lambda a: gem_picture(a, '#8fd6dc'), 150, 140, scale=0.8, paint=0.4)
add('world/gem_ruby', lambda a: gem_picture(a, '#d2403f'), 150, 140, scale=0.8, paint=0.4)


@picture('world/sparkle', 128, 128, paint=0)
def sparkle(a):
    a.glow(64, 64, 40, '#ffffff', 0.9)
    star = lambda r, s, t: polygon(
        [
            (64 + math.cos(i * math.pi / 4 + t) * (r if i % 2 == 0 else s), 64 + math.sin(i * math.pi / 4 + t) * (r if i % 2 == 0 else s))
            for i in range(8)
        ]
    )  # noqa: E731
    a.flat(star(62, 8, 0), '#fffbe8', 0.95)
    a.flat(star(34, 7, math.pi / 4), '#fffbe8', 0.8)


# --- particles
def cloud_puff(a):
    for x, y, r in ((46, 74, 30), (82, 72, 32), (62, 50, 32), (64, 78, 34)):
        a.glow(x, y, r * 1.25, '#ffffff', 0.85)


add('fx/smoke', cloud_puff, 128, 128, paint=0, density=0.5)
add('fx/dust', lambda a: (a.glow(32, 32, 30, '#ffffff', 0.9), a.flat(ellipse(32, 32, 10), '#ffffff', 0.5)), 64, 64, paint=0)


@picture('fx/drop', 48, 64, paint=0)
def white_drop(a):
    a.raw(f'<path d="M24,3Q44,32 42,42A18,18 0 0 1 6,42Q4,32 24,3z" fill="{a.gradient(((0, WHITE), (1, "#b9ada6")))}"/>')
    a.flat(ellipse(17, 42, 4, 7), WHITE)


add('fx/spark', lambda a: (a.glow(40, 12, 38, '#ffffff', 0.6, 11), a.flat('M2,12L40,7L78,12L40,17z', WHITE)), 80, 24, paint=0)
add('fx/triangle', lambda a: a.flat('M4,4L44,24L4,44z', WHITE), 48, 48, paint=0)
add('fx/ring', lambda a: a.raw(f'<circle cx="64" cy="64" r="54" fill="none" stroke="{WHITE}" stroke-width="9"/>'), 128, 128, paint=0)
add(
    'fx/wave',
    lambda a: [
        a.line(f'M{14 + i * 13},{18 + i * 24}Q64,{50 + i * 22} {114 - i * 13},{18 + i * 24}', WHITE, 9 - i, 1 - i * 0.22) for i in range(4)
    ],
    128,
    128,
    paint=0,
)


@picture('fx/fire', 72, 100, paint=0.6)
def fire(a):
    a.form('M36,4Q44,30 60,46Q74,74 52,94Q36,100 20,94Q-2,74 12,50Q18,58 22,60Q20,30 36,4z', 'lava', ol=0, shade=4, rim=2)
    a.form('M38,34Q42,52 52,64Q56,84 42,92Q28,94 22,84Q20,70 28,62Q32,66 34,66Q32,48 38,34z', 'glass', ol=0, shade=0, rim=0)


def coin(a, k=0):
    a.disc(48, 48, 40, 'brass', ol=5, shade=6, rim=4)
    a.line(ellipse(48, 48, 29), 'ochre', 4)
    a.form('M48,26Q64,46 61,56A14,13 0 0 1 35,56Q32,46 48,26z', 'ochre', ol=2.6, shade=2, rim=1.5)
    a.line('M24,36A27,27 0 0 1 38,22', '#fff7df', 4, 0.9)


add('fx/coin', coin, 96, 96)
for i, d in enumerate(('M6,40L20,8L52,4L66,30L50,58L18,60z', 'M8,20L34,4L62,18L58,48L28,58L6,44z', 'M10,48L14,14L44,6L62,36L40,58z')):
    add(f'fx/rock_{i}', lambda a, d=d: a.form(d, 'stone', ol=4, shade=6, rim=3), 72, 64, scale=0.6)
