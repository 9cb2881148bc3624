"""Silos by tier, the super silo and the refinery. Each is a front with slits cut out, a dark back, and liquids between."""
from kit import PALETTE, add, color, dark, figure, light, n, polygon, rounded
from rigs import ladder, snow_on

W, FOOT = 540, 26  # W: the width of silos and refineries, by which the game positions them


def slit(x, y, w, h, r):
    """A hole: wound the other way round."""
    return (
        f'M{n(x + r)},{n(y)}A{r},{r} 0 0 0 {n(x)},{n(y + r)}V{n(y + h - r)}A{r},{r} 0 0 0 {n(x + r)},{n(y + h)}H{n(x + w - r)}'
        f'A{r},{r} 0 0 0 {n(x + w)},{n(y + h - r)}V{n(y + r)}A{r},{r} 0 0 0 {n(x + w - r)},{n(y)}z'
    )


def gauge_frame(a, x, y, w, h, r=16, c='brass'):
    """The frame of a sight glass, with marks and one glint."""
    d = rounded(x - 5, y - 5, w + 10, h + 10, r + 4)
    a.line(d, 'ink', 16)
    a.line(d, c, 9)
    a.line(f'M{n(x - 6)},{n(y + h * .8)}V{n(y + r)}', light(c, 0.7), 2.4, 0.8)
    for i in range(1, 6):
        a.line(f'M{n(x + w - 2)},{n(y + h * i / 6)}h-{16 if i == 3 else 10}', 'ink', 5)
        a.line(f'M{n(x + w - 2)},{n(y + h * i / 6)}h-{15 if i == 3 else 9}', c, 2.6)
    a.flat(
        polygon(((x + w * 0.12, y + h * 0.55), (x + w * 0.12, y + h * 0.2), (x + w * 0.34, y + h * 0.08), (x + w * 0.34, y + h * 0.4))),
        '#fff3cf',
        0.3,
    )


def hollow(a, x, y, w, h, r=16):
    """The inside of a tank: pale, so that oil is seen at once."""
    a.flat(rounded(x - 4, y - 4, w + 8, h + 8, r), '#b99b74')
    for i in range(1, 6):
        a.line(f'M{n(x + w * i / 6)},{y}v{h}', '#8f7154', 3, 0.6)
    a.soft(f'M{x - 4},{y - 4}h{w + 8}v{h * .14}h{-w - 8}z', '#3a1730', 0.55, 10)


def drop_sign(a, x, y, r):
    a.disc(x, y, r, 'cream', ol=4, shade=4, rim=2)
    s = r * 0.62
    a.form(
        f'M{n(x)},{n(y - s)}Q{n(x + s * .85)},{n(y + s * .1)} {n(x + s * .62)},{n(y + s * .55)}A{n(s * .72)},{n(s * .62)} 0 0 1 {n(x - s * .62)},{n(y + s * .55)}Q{n(x - s * .85)},{n(y + s * .1)} {n(x)},{n(y - s)}z',
        'oil',
        ol=2,
        shade=0,
        rim=2,
    )


def footing(a, x1, x2, y, c='stone'):
    """Bricks under a heavy thing, and the grass it stands in."""
    a.box(
        x1,
        y - 20,
        x2 - x1,
        24,
        c,
        ol=4,
        shade=5,
        rim=3,
        detail=''.join(
            f'<path d="M{x1 + i},{y - 20}v12M{x1 + i + 16},{y - 8}v14" stroke="{PALETTE["ink"]}" stroke-width="2.4" stroke-opacity=".5"/>'
            for i in range(16, int(x2 - x1), 32)
        )
        + f'<path d="M{x1},{y - 8}h{x2 - x1}" stroke="{PALETTE["ink"]}" stroke-width="2.4" stroke-opacity=".5"/>',
    )


TIERS = ((198, 'woodL'), (259, 'red'), (358, 'teal'))
GLASS_X, GLASS_W = W / 2 - 62, 124


def silo(a, tier, snow=False):
    glass, c = TIERS[tier]
    ground = a.h - FOOT
    bottom = ground - 16
    top = bottom - glass - 34
    x1, x2 = 96, 444
    bulge = 14 if tier == 0 else 0
    body = f'M{x1},{top}H{x2}Q{x2 + bulge * 2},{(top + bottom) / 2} {x2},{bottom}H{x1}Q{x1 - bulge * 2},{(top + bottom) / 2} {x1},{top}z'
    gy = bottom - glass - 12
    detail = ''
    if tier == 0:
        detail = a.planks(x1 - 20, top, x2 - x1 + 40, bottom - top, 29, vert=True, nails=False)
    else:
        step = 58 if tier == 1 else 64
        for i, y in enumerate(range(int(top) + step, int(bottom), step)):
            detail += f'<path d="M{x1},{y}H{x2}" stroke="{PALETTE["ink"]}" stroke-opacity=".55" stroke-width="3"/><path d="M{x1},{y + 3}H{x2}" stroke="#ffe9b0" stroke-opacity=".35" stroke-width="2"/>'
            for x in range(x1 + 12, x2, 24):
                detail += f'<circle cx="{x}" cy="{y - 8}" r="2.6" fill="{dark(c, .5)}"/><circle cx="{x - .8}" cy="{y - 8.8}" r="1.3" fill="{light(c, .7)}"/>'
        for i, x in enumerate((x1 + 62, x1 + 290)):
            detail += f'<path d="M{x},{top}V{bottom}" stroke="{PALETTE["ink"]}" stroke-opacity=".25" stroke-width="2.6"/>'
        detail += f'<path d="M{x1 + 26},{top}V{bottom}" stroke="{light(c, .8)}" stroke-opacity=".32" stroke-width="16"/>'
    footing(a, x1 - 26, x2 + 26, ground)
    if tier == 2:  # the filling pipe up the side
        a.limb(((x2 + 40, ground - 22), (x2 + 40, top + 30), (x2 + 34, top + 4), (x2 + 8, top - 2), (x2 - 20, top - 2)), 20, 'brass')
        for y in (top + 70, bottom - 60):
            a.box(x2 - 4, y, 60, 12, 'iron', ol=3, shade=2, rim=1.5)
    a.form(body + slit(GLASS_X, gy, GLASS_W, glass, 16), c, ol=5, shade=13, rim=5, detail=detail)
    if tier == 0:
        for y in (top + 22, bottom - 40):
            for dx, w in ((x1 - 10, GLASS_X - x1 + 2), (GLASS_X + GLASS_W + 8, x2 - GLASS_X - GLASS_W + 2)):
                a.box(dx, y, w, 15, 'iron', ol=3.4, shade=3, rim=2)
                a.rivets([(dx + 14 + i * 30, y + 7) for i in range(int(w / 30))], 2.6, 'steel')
    gauge_frame(a, GLASS_X, gy, GLASS_W, glass)
    ladder(a, x1 + 22, top + 6, bottom - 4, 26)
    drop_sign(a, x2 - 56, top + 66, 32)
    # roofs: boards, a cone, a copper dome
    if tier == 0:
        a.box(
            x1 - 12,
            top - 20,
            x2 - x1 + 24,
            24,
            'wood',
            ol=5,
            shade=5,
            rim=3,
            detail=a.planks(x1 - 12, top - 20, x2 - x1 + 24, 24, 40, vert=True),
        )
        a.box(W / 2 - 30, top - 36, 60, 18, 'red', ol=4, shade=3, rim=2)
        if snow:
            snow_on(a, x1 - 10, top - 20, 130, 14)
            snow_on(a, W / 2 + 34, top - 20, 140, 14)
            snow_on(a, W / 2 - 30, top - 36, 60, 10)
    elif tier == 1:
        tip = top - 62
        d = f'M{x1 - 18},{top + 6}Q{W / 2 - 80},{top - 42} {W / 2 - 22},{tip}H{W / 2 + 22}Q{W / 2 + 80},{top - 42} {x2 + 18},{top + 6}Q{W / 2},{top + 22} {x1 - 18},{top + 6}z'
        a.form(
            d,
            'teal',
            ol=5,
            shade=9,
            rim=4,
            detail=''.join(
                f'<path d="M{W / 2 + x * .1},{tip}Q{W / 2 + x * .4},{top - 40} {W / 2 + x},{top + 20}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".4" stroke-width="2.6"/>'
                for x in range(-160, 161, 40)
            ),
        )
        a.disc(W / 2, tip - 4, 17, 'brass', ol=4, shade=3, rim=2)
        if snow:
            a.form(
                f'M{x1 + 24},{top - 14}Q{W / 2 - 80},{top - 50} {W / 2 - 24},{tip - 6}H{W / 2 + 24}Q{W / 2 + 80},{top - 50} {x2 - 24},{top - 14}q-24,14 -44,-4q-26,18 -56,2q-30,18 -64,0q-30,14 -58,2q-34,16 -76,0z',
                'snow',
                ol=4,
                shade=6,
                rim=0,
            )
    else:
        tip = top - 48
        d = f'M{x1 - 8},{top + 4}Q{x1 + 20},{tip} {W / 2},{tip}Q{x2 - 20},{tip} {x2 + 8},{top + 4}z'
        a.form(
            d,
            'brass',
            ol=5,
            shade=9,
            rim=4,
            detail=''.join(
                f'<path d="M{W / 2 + x * .3},{tip}Q{W / 2 + x},{tip + 8} {W / 2 + x * 1.1},{top + 8}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".4" stroke-width="2.6"/>'
                for x in range(-144, 145, 48)
            ),
        )
        a.box(W / 2 - 24, tip - 14, 48, 18, 'red', ol=4, shade=3, rim=2)
        a.box(x1 - 14, top - 2, x2 - x1 + 28, 15, 'red', ol=4, shade=4, rim=2)
        if snow:
            a.form(
                f'M{x1 + 22},{top - 20}Q{x1 + 60},{tip - 12} {W / 2},{tip - 12}Q{x2 - 60},{tip - 12} {x2 - 22},{top - 20}q-30,14 -56,0q-26,16 -62,2q-38,16 -70,0q-32,14 -64,0q-26,10 -52,-2z',
                'snow',
                ol=4,
                shade=6,
                rim=0,
            )
    # a barrel beside the silo
    a.form(
        f'M34,{ground - 62}Q24,{ground - 30} 34,{ground}H82Q92,{ground - 30} 82,{ground - 62}z',
        'wood',
        ol=4,
        shade=7,
        rim=3,
        detail=a.planks(24, ground - 62, 68, 62, 12, vert=True, nails=False),
    )
    for y in (ground - 50, ground - 18):
        a.box(27, y, 62, 7, 'iron', ol=2.6, shade=2, rim=1)


for tier, (glass, _) in enumerate(TIERS):
    h = glass + 34 + 16 + FOOT + (46, 92, 68)[tier]
    gy = h - FOOT - 16 - 12 - glass
    place = dict(pivot=(0.5, FOOT / h), points=dict(fill=(0, 28), fill_size=(GLASS_W, glass), buttons=(0, h - FOOT + 8)))
    for snow in (False, True):
        add(f'world/silo_{tier}{"_snow" if snow else ""}', lambda a, t=tier, s=snow: silo(a, t, s), W, h, **place)
    add(f'world/silo_{tier}_back', lambda a, y=gy, g=glass: hollow(a, GLASS_X, y, GLASS_W, g), W, h, **place)
    figure(
        f'world/silo_{tier}',
        ('background', f'world/silo_{tier}_back', 0, 0),
        ('oil', 'world/fill_oil', 0, 28),
        ('foreground', f'world/silo_{tier}', 0, 0),
    )


def liquid(a, c):
    """Stretched upwards as a tank fills; its surface stays as it is."""
    a.raw(f'<rect width="{a.w}" height="{a.h}" fill="{color(c)}"/>')
    a.flat(f'M10,0h22v{a.h}h-22z', light(c, 0.5), 0.25)
    a.flat(f'M{a.w - 26},0h26v{a.h}h-26z', dark(c, 0.7), 0.4)
    a.flat(f'M0,0h{a.w}v9h-{a.w}z', light(c, 0.45), 0.95)
    a.flat(f'M0,9h{a.w}v3h-{a.w}z', dark(c, 0.6), 0.5)


for name, c in (('oil', '#2b1a16'), ('petrol', '#d9a92c'), ('water', 'water')):
    add(f'world/fill_{name}', lambda a, c=c: liquid(a, c), GLASS_W, 40, paint=0, tile=True, pivot=(0.5, 0), border=(0, 14, 0, 4))


# --- super silo: two towers and a drum in one
SW, SH = 760, 470
SG_W, SG_H = 250, 182  # size of the gauge: 5.7 world units high for a full super silo


def super_silo(a, snow=False):
    ground = SH - FOOT
    bottom, top = ground - 16, ground - 290
    footing(a, 24, SW - 24, ground)
    for x, s in ((56, 1), (SW - 196, -1)):
        a.form(
            f'M{x},{top + 6}V{bottom}H{x + 140}V{top + 6}z',
            'red',
            ol=5,
            shade=12,
            rim=5,
            detail=''.join(
                f'<path d="M{x},{y}h140" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="3"/><path d="M{x},{y + 3}h140" stroke="#ffe9b0" stroke-opacity=".35" stroke-width="2"/>'
                for y in range(int(top) + 52, int(bottom), 50)
            ),
        )
        a.rivets([(x + 12 + i * 23, y) for y in range(int(top) + 44, int(bottom), 50) for i in range(6)], 2.8, 'red')
        a.form(
            f'M{x - 12},{top + 12}L{x + 54},{top - 62}h32L{x + 152},{top + 12}Q{x + 70},{top + 28} {x - 12},{top + 12}z',
            'teal',
            ol=5,
            shade=9,
            rim=4,
        )
        a.disc(x + 70, top - 66, 15, 'brass', ol=4, shade=3, rim=2)
        a.line(f'M{x + 70},{top - 80}v-34', 'ink', 6)
        a.form(f'M{x + 72},{top - 114}l{44},10l-44,12z', 'red', ol=3.4, shade=2, rim=1.5)
        if snow:
            a.form(
                f'M{x + 22},{top - 22}L{x + 52},{top - 68}h36L{x + 118},{top - 22}q-22,14 -44,0q-26,14 -52,0z', 'snow', ol=4, shade=5, rim=0
            )
    ladder(a, 78, top + 20, bottom - 6, 26)
    x1, x2, y1 = 176, SW - 176, bottom - SG_H - 58
    gx, gy = SW / 2 - SG_W / 2, bottom - SG_H - 14
    a.form(
        f'M{x1},{y1 + 30}Q{x1},{y1} {x1 + 40},{y1}H{x2 - 40}Q{x2},{y1} {x2},{y1 + 30}V{bottom}H{x1}z' + slit(gx, gy, SG_W, SG_H, 20),
        'woodL',
        ol=5,
        shade=13,
        rim=5,
        detail=a.planks(x1, y1, x2 - x1, bottom - y1, 30, vert=True, nails=False),
    )
    for y in (y1 + 30, bottom - 34):
        for bx, w in ((x1 - 4, gx - x1 - 4), (gx + SG_W + 8, x2 - gx - SG_W - 4)):
            a.box(bx, y, w, 16, 'iron', ol=3.4, shade=3, rim=2)
    gauge_frame(a, gx, gy, SG_W, SG_H, 20)
    a.limb(((150, top + 70), (190, top + 66), (230, top + 64), (250, y1 + 4)), 18, 'brass')
    a.limb(((SW - 150, top + 70), (SW - 190, top + 66), (SW - 230, top + 64), (SW - 250, y1 + 4)), 18, 'brass')
    if snow:
        snow_on(a, x1 + 90, y1, 230, 14)


def name_sign(a, snow=False):
    """Stands on the drum; its words are text."""
    for x in (76, 270):
        a.box(x, 96, 14, 30, 'iron', ol=4, shade=3, rim=2)
    a.form('M14,44H346L334,76L346,108H14L26,76z', 'cream', ol=5, shade=7, rim=4)
    a.line('M34,56H326M34,96H326', 'red', 3.4)
    for x in (44, 316):
        a.disc(x, 76, 7, 'brass', ol=2.6, shade=1, rim=1)
    if snow:
        snow_on(a, 22, 46, 316, 10)


place = dict(pivot=(0.5, FOOT / SH), points=dict(fill=(0, 30), fill_size=(SG_W, SG_H), sign=(0, 300)))
for snow in ('', '_snow'):
    add('world/super_silo' + snow, lambda a, s=bool(snow): super_silo(a, s), SW, SH, **place)
    add('world/super_silo_sign' + snow, lambda a, s=bool(snow): name_sign(a, s), 360, 120)
add('world/super_silo_back', lambda a: hollow(a, SW / 2 - SG_W / 2, SH - FOOT - 16 - SG_H - 14, SG_W, SG_H, 20), SW, SH, **place)
figure(
    'world/super_silo',
    ('background', 'world/super_silo_back', 0, 0),
    ('oil', 'world/fill_oil', 0, 30),
    ('foreground', 'world/super_silo', 0, 0),
    ('nameSign', 'world/super_silo_sign', 0, 296),
)

# --- refinery
RH = 430
TANKS = dict(oil=(44, 96, 150), water=(166, 84, 116), petrol=(420, 92, 150))  # x, width and height of each tank's glass


def refinery(a, broken=False, snow=False):
    ground = RH - FOOT
    bottom = ground - 14
    footing(a, 18, W - 18, ground)
    # the distillation column
    cx = 322
    if not broken:
        a.box(
            cx - 38,
            76,
            76,
            bottom - 76,
            'teal',
            r=6,
            ol=5,
            shade=11,
            rim=5,
            detail=''.join(
                f'<path d="M{cx - 38},{y}h76" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="3"/><path d="M{cx - 38},{y + 3}h76" stroke="#ffe9b0" stroke-opacity=".4" stroke-width="2"/>'
                for y in range(116, int(bottom), 40)
            ),
        )
        a.form(f'M{cx - 44},80Q{cx - 40},40 {cx},38Q{cx + 40},40 {cx + 44},80z', 'brass', ol=5, shade=6, rim=3)
        a.box(cx - 12, 12, 24, 32, 'iron', ol=4, shade=4, rim=2)
        for y in (136, 216):
            a.box(cx - 54, y, 108, 10, 'iron', ol=3.4, shade=2, rim=2)
        a.limb(((cx + 30, 100), (cx + 84, 96), (cx + 104, 118), (cx + 108, 200)), 17, 'brass')
        a.limb(((cx - 34, 170), (cx - 74, 168), (cx - 92, 190), (cx - 94, 240)), 15, 'brass')
    else:
        a.form(
            f'M{cx - 38},{bottom}V178L{cx - 20},204L{cx - 6},150L{cx + 10},196L{cx + 26},166L{cx + 38},214V{bottom}z',
            dark('teal', 0.3),
            ol=5,
            shade=10,
            rim=4,
        )
        a.flat(f'M{cx - 34},{bottom}V190L{cx - 20},214L{cx - 6},170L{cx + 8},214L{cx + 24},184V240L{cx},280z', 'coal', 0.55)
        a.form(f'M{cx + 44},{bottom - 60}l56,-36l24,40l-58,26z', dark('brass', 0.3), ol=4, shade=6, rim=3)
        a.limb(((cx + 30, 262), (cx + 62, 250), (cx + 66, 210), (cx + 92, 196)), 15, dark('brass', 0.3))
    # three tanks, each with a gauge glass
    for name, c in (('oil', 'red'), ('water', 'blue'), ('petrol', 'ochre')):
        x, w, g = TANKS[name]
        c = dark(c, 0.28) if broken else c
        top = bottom - g - 44
        a.form(
            f'M{x - 12},{top + 22}Q{x - 12},{top} {x + w / 2},{top}Q{x + w + 12},{top} {x + w + 12},{top + 22}V{bottom}H{x - 12}z'
            + slit(x + 16, bottom - g - 12, w - 32, g, 12),
            c,
            ol=5,
            shade=9,
            rim=4,
        )
        gauge_frame(a, x + 16, bottom - g - 12, w - 32, g, 12, 'brass' if not broken else dark('brass', 0.3))
        a.rivets(
            [(x - 3, y) for y in range(int(top) + 40, int(bottom), 26)] + [(x + w + 3, y) for y in range(int(top) + 40, int(bottom), 26)],
            2.8,
            c,
        )
        a.disc(x + w / 2, top, 11, 'brass', ol=3.6, shade=2, rim=1.5)
        if snow:
            snow_on(a, x, top + 8, w, 12)
    # the furnace at the foot of the column
    a.box(
        cx - 48,
        bottom - 96,
        96,
        96,
        'stoneD',
        r=10,
        ol=5,
        shade=9,
        rim=4,
        detail=''.join(
            f'<path d="M{cx - 48},{y}h96" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="2.4"/>'
            for y in range(int(bottom) - 80, int(bottom), 18)
        ),
    )
    a.form(f'M{cx - 30},{bottom - 8}V{bottom - 46}Q{cx},{bottom - 84} {cx + 30},{bottom - 46}V{bottom - 8}z', 'coal', ol=4, shade=0, rim=0)
    for x in (-16, 0, 16):
        a.line(f'M{cx + x},{bottom - 10}v-{44 if x else 54}', 'iron', 4)
    if broken:
        for x, y, s in ((120, 210, 1), (470, 250, -1), (236, 270, 1)):
            a.line(f'M{x},{y}l{14 * s},22l{-12 * s},14l{18 * s},26', 'ink', 5)
        for x, y, r in ((cx, 160, 44), (190, 250, 30), (460, 210, 36)):
            a.glow(x, y, r, 'coal', 0.75)
        for x, y, t in ((236, ground - 4, -20), (400, ground - 2, 14), (30, ground - 6, 30)):
            with a.at(x, y, t):
                a.box(-18, -13, 36, 13, 'iron', ol=3.4, shade=3, rim=2)


def refinery_back(a):
    for x, w, g in TANKS.values():
        hollow(a, x + 16, RH - FOOT - 14 - g - 12, w - 32, g, 12)


def heat_plate(a):
    """Glows in the furnace while the refinery works."""
    a.glow(50, 50, 50, 'lava', 0.8)
    for i, (x, h, c) in enumerate(((30, 40, 'lava'), (70, 38, 'lava'), (50, 58, 'ochre'), (50, 34, 'glass'))):
        a.form(
            f'M{x - 17},78Q{x - 20},{78 - h * .5} {x - 4},{78 - h}Q{x - 2},{78 - h * .6} {x + 8},{78 - h * .75}Q{x + 20},{78 - h * .4} {x + 16},78z',
            c,
            ol=2.5 if i < 3 else 0,
            shade=0,
            rim=2,
        )


foot = RH - FOOT
place = dict(
    pivot=(0.5, FOOT / RH),
    points=dict(
        smoke=(52, foot - 10),
        furnace=(52, 22),
        button=(52, 176),
        dial=(52, 250),
        **{f'{k}_fill': (v[0] + v[1] / 2 - W / 2, 26) for k, v in TANKS.items()},
        **{f'{k}_size': (v[1] - 32, v[2]) for k, v in TANKS.items()},
    ),
)
add('world/refinery', refinery, W, RH, **place)
add('world/refinery_snow', lambda a: refinery(a, snow=True), W, RH, **place)
add('world/refinery_exploded', lambda a: refinery(a, True), W, RH, **place)
add('world/refinery_back', refinery_back, W, RH, **place)
add('world/refinery_heat', heat_plate, 100, 90, pivot=(0.5, 0.12))
for name in ('', '_exploded'):
    figure(
        'world/refinery' + name,
        ('back', 'world/refinery_back', 0, 0),
        ('front', 'world/refinery' + name, 0, 0),
        *((('heat', 'world/refinery_heat', 52, 22),) if not name else ()),
    )
