"""Behind the start screen and the menu: oil country in the evening, for each kind of campaign, in two halves that overlap a little."""
import math
import random

from kit import PICTURES, add, dark, ellipse, light, polygon, smooth
from provinces import POSTCARD, WIDE, plains, volcano
from street_towns import GROUND, ROAD, crystals, fade_out, gushmere, gushmere_ground, underground, underground_ground, vantrel, vantrel_ground

HALF, TALL, OVERLAP = 2560, 2400, 40


def country(a, draw, left, above):
    with a.at(-left, 0, 0, 1.62):
        with a.at(-900, -20):
            draw(a)
    fade_out(a, above, 560)


def street(a):
    underground(a)
    size = a.w, a.h
    a.w, a.h = WIDE, GROUND
    with a.at(0, ROAD):
        underground_ground(a)
    a.w, a.h = size


def cave(a):
    """The town below, as the one above shows the land."""
    with a.at(900, -190, 0, 0.72):
        street(a)


# The last colour is the one above the picture, see data/layouts/palette.json.
for name, draw, above in (('country', plains, '#8fb3bc'), ('vantrel', volcano, '#75677a'), ('underground', cave, '#3a2a38')):
    add(f'menu/{name}_left', lambda a, d=draw, c=above: country(a, d, 0, c), HALF + OVERLAP, TALL, density=0.75)
    add(f'menu/{name}_right', lambda a, d=draw, c=above: country(a, d, HALF, c), HALF, TALL, density=0.75)


def put(a, name, x, y, scale):
    """Draws another picture here, with its foot at (x, y)."""
    part, size = PICTURES[name], (a.w, a.h)
    a.w, a.h = part.w, part.h
    with a.at(x - part.w * scale / 2, y - part.h * scale, 0, scale):
        part.draw(a)
    a.w, a.h = size


def drill(a, x, y):
    """A pipe from above and its toothed head, which ends at (x, y)."""
    a.box(x - 17, -30, 34, y - 60, 'steel', ol=4, shade=6, rim=4)
    for top in range(20, int(y) - 110, 62):
        a.box(x - 24, top, 48, 18, 'brass', r=4, ol=3.6, shade=3, rim=2)
    a.form(f'M{x - 30},{y - 96}H{x + 30}L{x + 46},{y - 58}H{x - 46}z', 'brass', ol=4.4, shade=6, rim=4)
    for side in (-1, 1):
        with a.at(x + side * 24, y - 34, side * 16):
            a.form(polygon([(math.cos(k * math.pi / 9) * (28 if k % 2 else 21), math.sin(k * math.pi / 9) * (31 if k % 2 else 24)) for k in range(18)]), 'steel', ol=4, shade=6, rim=3)
            a.disc(0, 0, 9, 'ironD', ol=3, shade=2, rim=2)


def deep(a):
    """The land below all others: a drill reaches the cave of the gem, where a mole is waiting with a lantern."""
    w, h = a.w, a.h
    r = random.Random(8)
    for i, c in enumerate(('#9a6842', '#7d5039', '#633f35', '#4c3033', '#38242d', '#281a25')):  # darker with each layer
        top = [(x, i * 62 - 14 + 13 * math.sin(x / 92 + i * 1.9)) for x in range(-40, int(w) + 60, 40)]
        a.raw(f'<path d="{smooth(top, closed=False)}V{h + 40}H-40z" fill="{c}"/>')
        a.line(smooth(top, closed=False), dark(c, 0.5), 4, 0.7)
        a.line(smooth([(x, y + 6) for x, y in top], closed=False), light(c, 0.5), 3, 0.35)
        for _ in range(11):
            x, y, s = r.uniform(-20, w + 20), i * 62 + r.uniform(10, 44), r.uniform(5, 15)
            a.flat(ellipse(x, y, s, s * 0.6), dark(c, 0.4), 0.6)
            a.line(f'M{x - s * .6:.0f},{y - s * .25:.0f}q{s * .6:.0f},{-s * .3:.0f} {s:.0f},0', light(c, 0.5), 2, 0.5)
    cave = smooth([(62, 330), (92, 240), (190, 192), (322, 178), (460, 192), (562, 244), (590, 330), (530, 384), (330, 396), (118, 384)])
    a.soft(cave, '#160d14', 0.6, 14)
    a.form(cave, '#4b2c33', ol=6, shade=0, rim=0, to='#231520')
    with a.inside(cave):
        a.glow(322, 316, 210, '#ff8f74', 0.7, 130)
        a.glow(170, 330, 130, 'glass', 0.55, 90)
        for x, y, s in ((120, 222, 44), (236, 184, 30), (424, 182, 40), (528, 222, 54)):  # stalactites
            a.form(f'M{x - s * .6},{y - 20}L{x - s * .1},{y + s}L{x + s * .1},{y + s}L{x + s * .6},{y - 20}z', '#3d2630', ol=4, shade=5, rim=2)
        a.form(smooth([(40, 372), (150, 344), (330, 352), (500, 340), (620, 370), (620, 440), (40, 440)]), '#6d4640', ol=4.4, shade=0, rim=5, to='#3a2430')
    drill(a, 322, 256)
    for x, y, size, c in ((482, 366, 0.62, '#6fb7ae'), (546, 376, 0.4, '#b98ac0'), (256, 376, 0.3, '#6fb7ae')):
        crystals(a, x, y, size, c)
    put(a, 'world/gem_ruby', 322, 368, 0.8)
    put(a, 'whole/mole_dynamite', 164, 372, 1)


add('area/deepmode', deep, 640, 400, **POSTCARD)


def town(name, scene, at, scale, houses):
    """The picture of a campaign: houses of its town's street, each at its place, with the scene behind."""
    def draw(a):
        size = a.w, a.h
        with a.at(*at, 0, scale):
            scene(a)
            for x, house in houses:
                for part in (PICTURES[f'{name}/{house}'], PICTURES[f'{name}/{house}_door']):
                    a.w, a.h = part.w, part.h
                    with a.at(x - part.w / 2, ROAD + 30 - part.h):
                        part.draw(a)
        a.w, a.h = size

    add(f'area/{name}', draw, 640, 400, **POSTCARD)


def plains_street(a):
    gushmere(a)
    a.w, a.h = WIDE, GROUND
    with a.at(0, ROAD):
        gushmere_ground(a)


def mining_street(a):
    vantrel(a)
    a.w, a.h = WIDE, GROUND
    with a.at(0, ROAD):
        vantrel_ground(a)


def moment(name, at, scale, things):
    """A scene of an online campaign in front of Gushmere: (middle, foot below the horizon, size, picture) from back to front."""
    def draw(a):
        size = a.w, a.h
        with a.at(*at, 0, scale):
            plains_street(a)
            for x, y, s, part in things:
                part = PICTURES[part]
                a.w, a.h = part.w, part.h
                with a.at(x - part.w * s / 2, ROAD + y - part.h * s, 0, s):
                    part.draw(a)
        a.w, a.h = size

    add(f'area/{name}', draw, 640, 400, **POSTCARD)


moment('start', (-529, -618), 0.44, ((1480, 30, 1, 'gushmere/bank'), (2280, 30, 1, 'gushmere/stable'), (1930, 150, 1.5, 'street/playwagon')))
moment('endgame', (-573, -618), 0.44, ((2030, 30, 1, 'gushmere/townhall'), (2030, 30, 1, 'gushmere/townhall_door'), (2030, 170, 1.7, 'stocks/trophy')))
town('underground', street, (-360, -274), 0.29, ((1500, 'workshop'), (1990, 'saloon'), (2590, 'townhall'), (3110, 'stable')))
town('vantrel', mining_street, (-448, -196), 0.25, ((2120, 'stable'), (2610, 'saloon2'), (3560, 'townhall'), (4090, 'factory')))
town('gushmere', plains_street, (-330, -262), 0.285, ((1480, 'stable'), (2030, 'townhall'), (2620, 'saloon'), (3090, 'workshop')))


def sign(a):
    """The game's name stands on it: enamel and brass, with a drop in its crown. Moles look over its shoulders."""
    w, h = a.w, a.h

    def board(d):
        left, right, top, low, r = 24 + d, w - 24 - d, 104 + d, h - 40 - d, 62
        m = w / 2
        return (
            f'M{left + r},{top}H{m - 270}C{m - 190},{top} {m - 170},{14 + d} {m},{14 + d}S{m + 190},{top} {m + 270},{top}H{right - r}'
            f'A{r},{r} 0 0 0 {right},{top + r}V{low - r}A{r},{r} 0 0 0 {right - r},{low}H{left + r}A{r},{r} 0 0 0 {left},{low - r}V{top + r}A{r},{r} 0 0 0 {left + r},{top}z'
        )

    a.soft(board(-2), 'ink', 0.45, 12)
    a.form(board(0), 'brass', ol=7, shade=10, rim=6, vert=True)
    a.form(board(20), 'red', ol=5, shade=12, rim=5, vert=True)
    with a.inside(board(22)):
        for k in range(-12, 13):  # rays behind the name
            t, u = math.radians(7.5 * k - 90 - 1.9), math.radians(7.5 * k - 90 + 1.9)
            x, y = w / 2, h + 180
            a.flat(polygon(((x, y), (x + 1500 * math.cos(t), y + 1500 * math.sin(t)), (x + 1500 * math.cos(u), y + 1500 * math.sin(u)))), light('red', 0.5), 0.2)
        for x, s in ((200, 1.2), (w - 200, 1.2)):  # derricks at both ends
            with a.at(x, h - 66, 0, s):
                a.line('M-58,0L-12,-250H12L58,0M-49,-50H49M-40,-100H40M-30,-150H30M-21,-200H21M-49,-50L40,-100M49,-50L-40,-100M-40,-100L30,-150M40,-100L-30,-150M-30,-150L21,-200M30,-150L-21,-200', dark('red', 0.62), 7, 0.55)
    a.line(board(40), 'brass', 4, 0.85)
    m = w / 2
    a.disc(m, 88, 50, 'brass', ol=6, shade=6, rim=4)
    a.disc(m, 88, 36, 'paper', ol=4, shade=4, rim=2)
    a.form(f'M{m},{58}Q{m + 24},{90} {m + 21},{98}A21,20 0 0 1 {m - 21},{98}Q{m - 24},{90} {m},{58}z', 'oil', ol=3, shade=3, rim=3)
    for x in (112, w - 112):
        for y in (164, h - 100):
            a.disc(x, y, 9, 'brass', ol=4, shade=2, rim=2)


add('menu/sign', sign, 1960, 600)
