"""Those whom online players are: a dozen newcomers, each with a figure, and the frames round them."""
import math

from cast import DARK, DEEP, OLIVE, ROSY, TAN
from faces import person
from kit import PALETTES, add, ellipse, light, mix, polygon, rounded, smooth
from people import add_figure, portrait

PLAYERS = dict(
    nell=person(skin=ROSY, hair='tail', hairc='#a8502a', hat='cowboy', hatc='#8a5a3a', band='teal', nose='button', wide=84, jaw=56,
                freckles=True, lashes=True, lips='#b5553f', brow='#8e4424', eye='green', mouth='grin', wear='vest', cloth='teal',
                shirt='cream', tie='red'),
    gus=person(skin=TAN, hair='sides', hairc='#7a5338', hat='flat', hatc='#6f7a5a', moustache='walrus', nose='bulb', wide=98, jaw=80,
               brows='bushy', brow='#7a5338', lids=0.2, wear='overall', cloth='navy', shirt='brass', extras=('soot',), build=1.14),
    hana=person(skin='#ecc091', hair='bun', hairc='#2b2430', glasses='round', nose='button', wide=80, jaw=48, lashes=True, lips='red',
                brows='thin', brow='#2b2430', eye='woodD', wear='apron', cloth='plum', shirt='#e9cfa0', tie='teal'),
    kofi=person(skin=DEEP, hair=None, hat='hard', hatc='brass', band='red', beard='stubble', nose='broad', wide=88, jaw=66,
                mouth='laugh', brows='arch', brow='#2b1b18', eye='woodD', wear='coat', cloth='ochre', shirt='cream', build=1.08),
    odette=person(skin=ROSY, hair='curls', hairc='#e0b45a', hat='bonnet', hatc='#f0dcb4', band='plum', nose='button', wide=84, jaw=52,
                  lashes=True, lips='#b84a4a', lids=0.16, brows='raised', brow='#b58a3c', eye='blue', wear='dress',
                  cloth='plum', shirt='cream', extras=('pearls',)),
    tomas=person(skin=OLIVE, hair='short', hairc='#2e2226', hat='straw', hatc='#d8b060', moustache='drooping', nose='hook', wide=86,
                 jaw=62, lids=0.3, brows='bushy', brow='#2e2226', eye='woodD', mouth='flat', wear='poncho', cloth='leafD',
                 shirt='cream'),
    freya=person(skin=ROSY, hair='short', hairc='#d8a252', hat='pilot', hatc='#7a4a30', nose='long', wide=84, jaw=58, lashes=True,
                 brows='arch', brow='#a87a34', eye='blue', mouth='grin', wear='coat', cloth='red', shirt='cream'),
    bram=person(skin=ROSY, hair='sides', hairc='#ece5d8', hat='captain', hatc='navy', band='brass', beard='full', moustache='walrus',
                nose='bulb', wide=92, jaw=66, brows='bushy', brow='#ece5d8', wrinkles=True, eye='blue', wear='uniform', cloth='navy',
                shirt='cream', extras=('pipe',)),
    zadie=person(skin=DARK, hair='afro', hairc='#2b1b1e', nose='broad', wide=82, jaw=54, lashes=True, lips='#a83a4a', brows='arch',
                 brow='#2b1b1e', eye='woodD', mouth='smile', wear='vest', cloth='brass', shirt='plum', tie='cream',
                 extras=('earrings',)),
    percy=person(skin=ROSY, hair='sides', hairc='#c98a4a', hat='bowler', hatc='#5d6b52', band='brass', beard='mutton', glasses='monocle',
                 nose='long', wide=80, jaw=54, lids=0.3, brows='raised', brow='#b0743a', eye='green', mouth='smirk', wear='suit',
                 cloth='#5d6b52', shirt='cream', tie='red'),
    vera=person(skin='#e8c7a2', hair='crown', hairc='#d5ccc0', hat='fur', hatc='#8a6a52', nose='hook', wide=80, jaw=54, lashes=True,
                lips='plum', wrinkles=True, lids=0.24, brows='stern', brow='#a79c90', eye='iron', wear='fur', cloth='plum',
                shirt='brass'),
    ike=person(skin=DARK, hair=None, hat='pith', hatc='#e2d2a8', band='leafD', glasses='round', moustache='pencil', nose='broad', wide=82,
               jaw=56, brows='worried', brow='#2b1d1e', eye='woodD', mouth='smile', wear='vest', cloth='leafD', shirt='#e9d8b0',
               tie='bow'),
)

for name, p in PLAYERS.items():
    add('portrait/' + name, lambda a, p=p: portrait(a, p), 440, 500, scale=0.9, pivot=(0.5, 0), group='players')
    add_figure(name, p, group='players')
PALETTES['people'].update({name: mix(p.cloth, 'cream', 0.25) for name, p in PLAYERS.items()})


# --- frames: the portrait's hat is drawn in front of the upper edge, and its chest behind the lower one
W, H = 400, 480
X, Y, RIGHT, FOOT = 26, 92, 374, 464  # outer edges of the frame
BAR = 40
SHOULDERS = 250  # below this line the frame is drawn in front of the portrait
OPENING = f'M{X + BAR},{Y + BAR}V{FOOT - BAR}H{RIGHT - BAR}V{Y + BAR}z'


def shadow(a):
    a.soft(rounded(X + 4, Y + 10, RIGHT - X - 4, FOOT - Y - 2, 18) + OPENING, 'ink', 0.5, 6)


def ring(a, c, r=18, **k):
    """Boards round the opening."""
    shadow(a)
    a.form(rounded(X, Y, RIGHT - X, FOOT - Y, r) + OPENING, c, **{**dict(ol=5, shade=7, rim=4), **k})


def corners(inset=20):
    return [(x, y) for x in (X + inset, RIGHT - inset) for y in (Y + inset, FOOT - inset)]


def boards(a):
    shadow(a)
    for x in (X + 6, RIGHT - BAR - 2):
        a.box(x, Y + 4, BAR - 4, FOOT - Y - 8, 'wood', r=6, ol=5, shade=6, rim=3)
        for i in range(5):
            a.line(f'M{x + 9 + i * 5},{Y + 50 + i * 37}q3,24 0,50', 'ink', 2.4, 0.35)
    for y, dx in ((Y, 0), (FOOT - BAR, 3)):
        a.box(X - 8 + dx, y, RIGHT - X + 12, BAR, 'woodL', r=6, ol=5, shade=6, rim=3)
        for i in range(6):
            a.line(f'M{X + 24 + i * 54},{y + 10 + i % 3 * 8}q24,3 42,0', 'ink', 2.4, 0.35)
    for x, y in corners():
        a.disc(x, y, 7, 'iron', ol=3.4, shade=2, rim=1.5)


def gilt(a):
    ring(a, 'brass')
    a.line(rounded(X + 13, Y + 13, RIGHT - X - 26, FOOT - Y - 26, 10), 'ink', 3, 0.45)
    a.line(rounded(X + 28, Y + 28, RIGHT - X - 56, FOOT - Y - 56, 6), '#fff3c4', 3, 0.7)
    for x, y in corners(18):
        a.disc(x, y, 24, 'brass', ol=5, shade=6, rim=3)
        a.disc(x, y, 12, 'red', ol=4, shade=4, rim=2)
    for x in (X + 10, RIGHT - 10):  # leaves on the sides
        for s in (1, -1):
            a.form(f'M{x},{(Y + FOOT) / 2}q-17,{s * 22} 0,{s * 56}q17,{-s * 34} 0,{-s * 56}z', 'brass', ol=4, shade=4, rim=2)
    a.form(smooth([(150, FOOT - 20), (170, FOOT - 40), (200, FOOT - 30), (230, FOOT - 40), (250, FOOT - 20), (230, FOOT), (200, FOOT + 6), (170, FOOT)]),
           'brass', ol=5, shade=6, rim=3)
    a.disc(200, FOOT - 17, 11, 'teal', ol=4, shade=4, rim=2)


def twist(a, x1, y1, x2, y2, w=32, c='#d9b173'):
    """A rope between two points."""
    a.limb(((x1, y1), ((x1 + x2) / 2, (y1 + y2) / 2), (x2, y2)), w, c, 5)
    length, turn = math.hypot(x2 - x1, y2 - y1), math.degrees(math.atan2(y2 - y1, x2 - x1))
    with a.at(x1, y1, turn):
        for i in range(int(length / 17)):
            a.line(f'M{i * 17 + 2},{w / 2 - 2}q3,{-w / 2} 14,{4 - w}', 'ink', 3, 0.5)


def lasso(a):
    ring(a, 'woodD', 26)
    m = 21
    for x1, y1, x2, y2 in ((X + m, Y + m, X + m, FOOT - m), (RIGHT - m, Y + m, RIGHT - m, FOOT - m), (X + m, Y + m, RIGHT - m, Y + m), (X + m, FOOT - m, RIGHT - m, FOOT - m)):
        twist(a, x1, y1, x2, y2)
    for x, y in corners(m):
        a.disc(x, y, 25, '#c99a58', ol=5, shade=7, rim=3)
        for r in (7, 15):
            a.line(ellipse(x, y, r), 'ink', 3, 0.5)


def horseshoe(a, x, y, turn, s=1):
    with a.at(x, y, turn, s):
        d = 'M-34,34Q-46,-36 0,-40Q46,-36 34,34L16,36Q26,-16 0,-18Q-26,-16 -16,36z'
        a.form(d, 'steel', ol=5, shade=6, rim=3)
        for px, py in ((-30, 12), (30, 12), (-27, -14), (27, -14), (0, -29)):
            a.disc(px, py, 3.4, 'ironD', ol=0, shade=0, rim=0)


def luck(a):
    ring(a, 'red', 12)
    a.line(rounded(X + 11, Y + 11, RIGHT - X - 22, FOOT - Y - 22, 6), 'brass', 4, 0.9)
    for x, y, turn in ((X + 22, Y + 22, -45), (RIGHT - 22, Y + 22, 45), (X + 22, FOOT - 22, -135), (RIGHT - 22, FOOT - 22, 135)):
        horseshoe(a, x, y, turn, 0.78)
    for x in (X + 20, RIGHT - 20):
        a.disc(x, (Y + FOOT) / 2, 10, 'brass', ol=4, shade=3, rim=2)
    horseshoe(a, 200, FOOT - 18, 180, 0.9)


def pipework(a):
    m, c = 20, 'teal'
    shadow(a)
    for x in (X + m, RIGHT - m):
        a.box(x - 16, Y + 20, 32, FOOT - Y - 40, c, ol=5, shade=7, rim=4)
    for y in (Y + m, FOOT - m):
        a.box(X + 20, y - 16, RIGHT - X - 40, 32, c, ol=5, shade=7, rim=4, vert=True)
    for x, y in corners(m):
        a.disc(x, y, 25, c, ol=5, shade=8, rim=4)
        a.disc(x, y, 9, 'brass', ol=3.4, shade=2, rim=1.5)
    for y in (Y + 66, (Y + FOOT) / 2, FOOT - 66):
        for x in (X + m, RIGHT - m):
            a.box(x - 22, y - 9, 44, 18, 'brass', r=5, ol=4.4, shade=4, rim=2, vert=True)
    for x in (X + 90, RIGHT - 90):
        for y in (Y + m, FOOT - m):
            a.box(x - 9, y - 22, 18, 44, 'brass', r=5, ol=4.4, shade=4, rim=2)
    a.line(ellipse(200, FOOT - m, 27), 'ink', 17)
    a.line(ellipse(200, FOOT - m, 27), 'red', 9)
    for k in range(3):
        u = math.radians(120 * k - 90)
        a.beam(200, FOOT - m, 200 + math.cos(u) * 25, FOOT - m + math.sin(u) * 25, 8, 'red')
    a.disc(200, FOOT - m, 8, 'brass', ol=3.4, shade=2, rim=1.5)


def rose(a, x, y, c, s=1):
    with a.at(x, y, x * 7 % 90, s):
        for k in range(5):
            u = math.radians(72 * k)
            a.disc(math.cos(u) * 13, math.sin(u) * 13, 13, c, ol=4, shade=4, rim=2)
        a.disc(0, 0, 9, light(c, 0.35), ol=3, shade=2, rim=1)


def roses(a):
    ring(a, 'cream', 20, shade=6)
    r = a.random
    spots = [(x, y) for x in range(X + 18, RIGHT, 47) for y in (Y + 18, FOOT - 18)] + [(x, y) for y in range(Y + 62, FOOT - 30, 46) for x in (X + 18, RIGHT - 18)]
    for x, y in spots:
        for _ in range(3):
            with a.at(x, y, r.random() * 360):
                a.form('M0,0Q16,-20 40,0Q16,18 0,0z', r.choice(('leaf', 'leafD')), ol=3.6, shade=4, rim=2)
    for i, (x, y) in enumerate(spots):
        rose(a, x, y, ('red', '#d98a7a', 'brass')[i % 3], 0.92 if i % 2 else 0.72)


def gusher(a):
    ring(a, 'iron', 10)
    a.rivets([(x, y) for x in range(X + 20, RIGHT - 10, 44) for y in (Y + 20, FOOT - 20)] + [(x, y) for y in range(Y + 64, FOOT - 40, 44) for x in (X + 20, RIGHT - 20)], 5)
    drips = [(X - 6, 78), (X + 30, 150), (X + 62, 60), (112, 44), (150, 58), (196, 40), (240, 62), (286, 46), (RIGHT - 66, 88), (RIGHT - 24, 190), (RIGHT + 6, 66)]
    d = f'M{X - 12},{Y + 14}Q{X - 10},{Y - 14} {X + 22},{Y - 12}'
    d += f'Q110,{Y - 30} 160,{Y - 14}T260,{Y - 16}T{RIGHT - 20},{Y - 12}Q{RIGHT + 12},{Y - 12} {RIGHT + 12},{Y + 14}'
    for x, down in reversed(drips):
        d += f'Q{x + 13},{Y + 26} {x + 9},{Y + down - 12}Q{x},{Y + down + 10} {x - 9},{Y + down - 12}Q{x - 13},{Y + 26} {x - 16},{Y + 28}'
    a.form(d + 'z', 'oil', ol=4, shade=0, rim=4)
    for x, down in drips:
        a.line(f'M{x - 3},{Y + 14}V{Y + down * 0.6:.0f}', '#9a8a96', 4, 0.65)
    pool = [(120, FOOT - 22), (160, FOOT - 38), (204, FOOT - 32), (250, FOOT - 40), (290, FOOT - 20), (262, FOOT + 4), (200, FOOT + 8), (146, FOOT + 4)]
    a.form(smooth(pool), 'oil', ol=4, shade=0, rim=4)
    a.line(f'M150,{FOOT - 22}q34,-12 70,-4', '#9a8a96', 5, 0.7)


def poster(a):
    """Torn from a wall, and pinned up again."""
    c = '#e9cf98'
    r = a.random
    edge = []
    for i in range(15):
        edge.append((X - 4 + (RIGHT - X + 8) * i / 15, Y - 4 + r.uniform(-5, 7)))
    for i in range(15):
        edge.append((RIGHT + 4 + r.uniform(-7, 5), Y + (FOOT - Y) * i / 15))
    for i in range(15):
        edge.append((RIGHT + 4 - (RIGHT - X + 8) * i / 15, FOOT + r.uniform(-7, 5)))
    for i in range(15):
        edge.append((X - 4 + r.uniform(-5, 7), FOOT - (FOOT - Y) * i / 15))
    shadow(a)
    a.form(polygon(edge) + OPENING, c, ol=4.4, shade=5, rim=0)
    a.line(rounded(X + 10, Y + 10, RIGHT - X - 20, FOOT - Y - 20, 2), 'woodD', 3, 0.8)
    a.line(f'M{X + 30},{Y + 26}H{RIGHT - 30}M{X + 30},{FOOT - 26}H{RIGHT - 30}', 'woodD', 8, 0.75)
    a.line(OPENING, 'woodD', 5)
    for x, y, s in ((X + 20, Y + 24, 1), (RIGHT - 20, Y + 24, 1), (X + 20, FOOT - 24, 1), (RIGHT - 20, FOOT - 24, 1)):
        star = [(x + math.sin(math.pi * k / 5) * (13 if k % 2 == 0 else 5.4), y - math.cos(math.pi * k / 5) * (13 if k % 2 == 0 else 5.4)) for k in range(10)]
        a.flat(polygon(star), 'red', 0.9)
    a.disc(200, Y + 2, 15, 'red', ol=4.4, shade=5, rim=2)
    a.flat(ellipse(194, Y - 4, 4, 3), '#ffffff', 0.7)


def front(a, draw):
    with a.inside(f'M0,{SHOULDERS}H{W}V{H}H0z'):
        draw(a)


for draw in (boards, gilt, lasso, luck, pipework, roses, gusher, poster):
    add(f'players/{draw.__name__}', draw, W, H, scale=1.2, paint=0.5, seed=draw.__name__)
    add(f'players/{draw.__name__}_front', lambda a, d=draw: front(a, d), W, H, scale=1.2, paint=0.5, seed=draw.__name__)
