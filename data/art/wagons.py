"""Wagons with horse and driver, in the colours of the buyers; everything that moves is a part of its own."""
import itertools

from kit import add, dark, ellipse, figure, rounded
from tanks import slit

# The wagons' colours: one for each buyer and product.
COLOURS = dict(blue='#3f6f9c', green='#5f8f4e', red='#b5482f', yellow='#d9a136', neutral='#a97c50')
LENGTHS = dict(short=170, long=250)


def bed(a, c):
    """Frame, seat and shaft; the tank stands on it."""
    w = a.w - 96
    a.box(8, 128, w + 20, 20, c, ol=4, shade=5, rim=2.6, detail=a.planks(8, 128, w + 20, 20, 34, vert=True))
    a.box(w + 2, 84, 12, 46, 'woodD', ol=3.4, shade=3, rim=1.5)
    a.box(w - 2, 78, 50, 12, c, r=4, ol=3.6, shade=3, rim=2)
    a.beam(w + 26, 134, w + 58, 96, 9, 'woodD')
    a.disc(22, 120, 10, 'glass', ol=3.4, shade=2, rim=2)
    a.line('M22,110v-12', 'ink', 4)


def tank(a, c):
    """A barrel on its side with a window, the load shows through."""
    w, h = a.w - 12, a.h - 24
    x, y = 6, 18
    d = f'M{x + 16},{y}H{x + w - 16}Q{x + w + 6},{y + h / 2} {x + w - 16},{y + h}H{x + 16}Q{x - 6},{y + h / 2} {x + 16},{y}z'
    gx, gw, gy, gh = x + 40, w - 80, y + 18, h - 34
    a.box(x + w / 2 - 20, 4, 40, 18, 'iron', r=4, ol=3.4, shade=3, rim=2)
    a.form(d + slit(gx, gy, gw, gh, 9), c, ol=4.4, shade=9, rim=4, detail=a.planks(x, y, w, h, 15, nails=False))
    for hx in (x + 24, x + w - 36):
        a.form(
            f'M{hx},{y - 1}q-8,{h / 2} 0,{h + 2}h12q-8,{-h / 2} 0,{-h - 2}z'
            if hx < w / 2
            else f'M{hx},{y - 1}q8,{h / 2} 0,{h + 2}h12q8,{-h / 2} 0,{-h - 2}z',
            'iron',
            ol=3,
            shade=2,
            rim=2,
        )
    a.line(rounded(gx - 2, gy - 2, gw + 4, gh + 4, 10), 'ink', 10)
    a.line(rounded(gx - 2, gy - 2, gw + 4, gh + 4, 10), 'brass', 5.4)


def tank_back(a):
    a.flat(rounded(42, 32, a.w - 84, a.h - 50, 9), '#b99b74')


SCALE = 0.72
for length, w in LENGTHS.items():
    for name, c in COLOURS.items():
        add(
            f'world/wagon_{length}_{name}',
            lambda a, c=c: bed(a, c),
            w + 96,
            152,
            scale=SCALE,
            pivot=((w + 20) / 2 / (w + 96), 0),
            twin=True,
        )
        add(
            f'world/tank_{length}_{name}',
            lambda a, c=c: tank(a, c),
            w,
            116,
            scale=SCALE,
            pivot=(0.5, 0),
            twin=True,
            points=dict(fill=(0, 22), fill_size=(w - 92, 58)),
        )
    add(f'world/tank_{length}_back', tank_back, w, 116, scale=SCALE, pivot=(0.5, 0))
add('world/wagon_wheel', lambda a: a.wheel(46, 46, 41, 6, 'woodL'), 92, 92, scale=SCALE)


# --- the horse: a body, a neck, four legs of two parts each, and a tail. Each coat has a colour for the hair and one for the mane.
COATS = {'': ('horse', 'woodD'), '_bay': ('#6b4231', '#2f201f'), '_grey': ('#c2b5a3', '#7d7069')}


def horse_body(a, c):
    # rump, belly, shoulder
    a.form(
        'M20,72Q12,38 46,28Q90,40 134,32Q170,20 190,48Q202,76 184,100Q150,122 104,112Q60,124 34,108Q20,96 20,72z',
        c,
        ol=4.6,
        shade=12,
        rim=5,
    )
    a.form('M150,26Q168,22 180,30L188,98Q176,108 162,110Q156,64 150,26z', 'red', ol=4, shade=4, rim=2)
    a.line('M12,72Q80,82 152,76', 'ink', 8)
    a.line('M12,72Q80,82 152,76', 'woodL', 4)
    a.disc(170, 70, 6, 'brass', ol=2.6, shade=1, rim=1)


def horse_neck(a, c, mane):
    a.form(
        'M14,104Q18,58 54,36Q56,22 66,10L72,28Q88,34 112,62Q120,72 112,80Q104,88 94,80Q84,78 76,70Q72,96 60,122Q34,132 14,104z',
        c,
        ol=4.6,
        shade=8,
        rim=4,
    )
    a.form('M66,14Q34,24 24,58Q14,84 2,92Q30,98 42,70Q54,48 58,38Q72,38 80,26z', mane, ol=4, shade=5, rim=2.5)
    a.disc(82, 46, 4.6, 'oil', ol=0, shade=0, rim=0)
    a.flat(ellipse(80.6, 44.4, 1.7), '#fff7e0')
    a.disc(108, 72, 2.4, 'oil', ol=0, shade=0, rim=0)
    a.line('M60,72L92,48M92,48L98,82M66,28L88,56', 'ink', 6.4)
    a.line('M60,72L92,48M92,48L98,82M66,28L88,56', 'red', 3.2)
    a.disc(93, 49, 4, 'brass', ol=2, shade=0, rim=1)


def leg_upper(a, c, front):
    c = dark(c, 0.05)
    a.form('M8,8Q4,34 14,62H36Q46,30 44,8Q26,-4 8,8z' if front else 'M4,8Q0,36 16,62H38Q54,30 46,6Q24,-6 4,8z', c, ol=4.4, shade=5, rim=3)


def leg_lower(a, c):
    a.form('M8,6Q8,30 10,52H28Q30,28 28,6Q18,0 8,6z', c, ol=4.2, shade=4, rim=2.5)
    a.form('M8,36Q18,42 30,36L32,54H6z', 'cream', ol=3.4, shade=3, rim=1.5)
    a.form('M8,52H30L36,68H4z', 'ironD', ol=4, shade=3, rim=2)


def tail(a, c):
    a.form('M44,8Q14,10 10,44Q10,78 2,98Q22,96 30,70Q38,40 52,22z', c, ol=4, shade=5, rim=3)


HORSE = dict(scale=SCALE, twin=True)
for coat, (c, mane) in COATS.items():
    add('world/horse_body' + coat, lambda a, c=c: horse_body(a, c), 210, 130, pivot=(0.5, 0.5), **HORSE)
    add('world/horse_neck' + coat, lambda a, c=c, m=mane: horse_neck(a, c, m), 124, 134, pivot=(0.3, 0.25), **HORSE)
    add('world/horse_leg_front' + coat, lambda a, c=c: leg_upper(a, c, True), 54, 70, pivot=(0.5, 0.85), **HORSE)
    add('world/horse_leg_back' + coat, lambda a, c=c: leg_upper(a, c, False), 54, 70, pivot=(0.5, 0.85), **HORSE)
    add('world/horse_shin' + coat, lambda a, c=c: leg_lower(a, c), 40, 72, pivot=(0.45, 0.9), **HORSE)
    add('world/horse_tail' + coat, lambda a, c=mane: tail(a, c), 58, 104, pivot=(0.85, 0.85), **HORSE)


# --- the driver, asleep with the reins in his hands
def driver(a):
    a.form('M20,66Q10,84 26,96L66,98L70,120H92L88,84Q70,74 48,74z', 'woodD', ol=4, shade=5, rim=2.5)
    a.form('M14,80Q8,28 36,18Q66,22 64,80Q40,92 14,80z', 'navy', ol=4.4, shade=8, rim=4)
    a.line('M28,24L34,78M50,24L46,80', 'ink', 6)
    a.line('M28,24L34,78M50,24L46,80', 'ochre', 3)
    a.limb(((38, 38), (58, 56), (84, 54)), 12, 'navy', 3.6)
    a.disc(88, 53, 8, 'skin', ol=3.6, shade=2, rim=1.5)


def driver_head(a):
    a.disc(38, 42, 22, 'skin', ol=4.2, shade=6, rim=3)
    a.form('M60,38Q72,44 60,50z', 'skinD', ol=3.4, shade=1, rim=1)
    a.form('M20,44Q36,54 60,50Q64,72 44,76Q20,72 20,44z', 'woodD', ol=4, shade=5, rim=2.5)
    a.line('M48,38l8,0', 'ink', 3.4)
    a.form('M4,32Q38,16 76,30Q72,40 38,34Q10,42 4,32z', 'cream', ol=4, shade=3, rim=2)
    a.form('M18,29Q16,2 38,6Q60,2 58,28Q38,22 18,29z', 'cream', ol=4, shade=5, rim=3)
    a.line('M19,26Q38,20 57,25', 'red', 4)


add('world/driver', driver, 104, 126, pivot=(0.3, 0.25), **HORSE)
add('world/driver_head', driver_head, 80, 80, pivot=(0.48, 0.1), **HORSE)

for length, w in LENGTHS.items():
    right = w * SCALE / 2
    wheels = (
        (('wheelMiddle', 'world/wagon_wheel', -6, 33),)
        if length == 'short'
        else (('wheelLeft', 'world/wagon_wheel', -62, 33), ('wheelRight', 'world/wagon_wheel', 62, 33))
    )
    hx, hy = right + 126, 105
    for colour, coat in itertools.product(COLOURS, COATS):
        figure(
            f'world/wagon_{length}_{colour}{coat}',
            ('legFrontFar', 'world/horse_leg_front' + coat, hx + 30, hy - 21),
            ('shinFrontFar', 'world/horse_shin' + coat, 1, -33, 'legFrontFar'),
            ('legBackFar', 'world/horse_leg_back' + coat, hx - 36, hy - 21),
            ('shinBackFar', 'world/horse_shin' + coat, 1, -33, 'legBackFar'),
            ('legFrontNear', 'world/horse_leg_front' + coat, hx + 52, hy - 24),
            ('shinFrontNear', 'world/horse_shin' + coat, 1, -34, 'legFrontNear'),
            ('legBackNear', 'world/horse_leg_back' + coat, hx - 56, hy - 24),
            ('shinBackNear', 'world/horse_shin' + coat, 1, -34, 'legBackNear'),
            ('body', 'world/horse_body' + coat, hx, hy),
            ('neck', 'world/horse_neck' + coat, hx + 54, hy + 12),
            ('tankBack', f'world/tank_{length}_back', 0, 52),
            ('contents', 'world/fill_oil', 0, 64, None, dict(hidden=True)),
            ('tank', f'world/tank_{length}_{colour}', 0, 50),
            ('wagon', f'world/wagon_{length}_{colour}', 0, 36),
            ('driver', 'world/driver', right + 10, 100),
            ('driverHead', 'world/driver_head', right + 16, 140),
            ('tail', 'world/horse_tail' + coat, hx - 60, hy + 16),
            *wheels,
        )

figure(
    'world/horse',
    ('legFrontFar', 'world/horse_leg_front', 30, 84),
    ('shinFrontFar', 'world/horse_shin', 1, -33, 'legFrontFar'),
    ('legBackFar', 'world/horse_leg_back', -36, 84),
    ('shinBackFar', 'world/horse_shin', 1, -33, 'legBackFar'),
    ('legFrontNear', 'world/horse_leg_front', 52, 81),
    ('shinFrontNear', 'world/horse_shin', 1, -34, 'legFrontNear'),
    ('legBackNear', 'world/horse_leg_back', -56, 81),
    ('shinBackNear', 'world/horse_shin', 1, -34, 'legBackNear'),
    ('body', 'world/horse_body', 0, 105),
    ('neck', 'world/horse_neck', 54, 117),
    ('tail', 'world/horse_tail', -60, 121),
)
