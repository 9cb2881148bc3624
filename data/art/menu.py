"""Behind the start screen and the menu: oil country in the evening, for each kind of campaign, in two halves that overlap a little."""
import random

from kit import PICTURES, add, ellipse, mix, smooth
from provinces import WIDE, plains, volcano
from street_towns import GROUND, ROAD, underground, underground_ground

HALF, TALL, OVERLAP = 2560, 2400, 40


def country(a, draw, left):
    with a.at(-left, 0, 0, 1.62):
        with a.at(-900, -20):
            draw(a)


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


for name, draw in dict(country=plains, vantrel=volcano, underground=cave).items():
    add(f'menu/{name}_left', lambda a, d=draw: country(a, d, 0), HALF + OVERLAP, TALL, density=0.75)
    add(f'menu/{name}_right', lambda a, d=draw: country(a, d, HALF), HALF, TALL, density=0.75)


def deep(a):
    """What one sees of the land below all others: by the light of a lamp."""
    w, h = a.w, a.h
    a.raw(f'<rect width="{w}" height="{h}" fill="{a.gradient(((0, "#8a5c3c"), (.35, "#54362c"), (1, "#1e1418")))}"/>')
    r = random.Random(8)
    for _ in range(34):
        x, y, s = r.uniform(-20, w), r.uniform(30, h), r.uniform(8, 26)
        a.flat(ellipse(x, y, s, s * 0.6), mix('#8a5c3c', '#1e1418', min(1, y / h)), 0.7)
    for x, y, s in ((90, 300, 1.3), (520, 240, 1.6), (330, 372, 1.1)):
        with a.at(x, y, 0, s):
            a.form('M-60,20L-44,-22L-6,-40L38,-28L62,14L20,34L-34,32z', 'stone', ol=4, shade=7, rim=3)
    a.form(smooth([(180, 196), (300, 170), (420, 190), (400, 236), (280, 250), (196, 232)]), '#4d93ad', ol=4, shade=8, rim=4)
    a.box(w / 2 - 17, -10, 34, 150, 'steel', r=3, ol=4, shade=5, rim=3)
    a.form(f'M{w / 2 - 30},136h60l-30,50z', 'brass', ol=4, shade=6, rim=3)
    a.glow(w / 2, 130, 190, '#ffd98a', 0.6)


add('area/deepmode', deep, 640, 400, group='area', density=0.75)


def cave_town(a):
    """By the light of its lanterns."""
    size = a.w, a.h
    with a.at(-360, -274, 0, 0.29):
        street(a)
        for x, name in ((1500, 'workshop'), (1990, 'saloon'), (2590, 'townhall'), (3110, 'stable')):
            house, door = PICTURES[f'underground/{name}'], PICTURES[f'underground/{name}_door']
            for part in (house, door):
                a.w, a.h = part.w, part.h
                with a.at(x - part.w / 2, ROAD + 30 - part.h):
                    part.draw(a)
    a.w, a.h = size


add('area/underground', cave_town, 640, 400, group='area', density=0.75)
