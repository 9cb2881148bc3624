"""Stamps that a year's most remarkable levels get: wax with what they are for pressed into it."""
import math

from kit import add, dark, ellipse, light, polygon, rounded, smooth

SIZE = 168
MIDDLE = SIZE / 2


def drop(x, y, r):
    return f'M{x},{y - 1.7 * r}Q{x + 1.15 * r},{y - 0.3 * r} {x + r},{y + 0.2 * r}A{r},{r} 0 0 1 {x - r},{y + 0.2 * r}Q{x - 1.15 * r},{y - 0.3 * r} {x},{y - 1.7 * r}z'


def wax(a, c):
    """Never quite round: it ran a little before it was pressed."""
    rim = []
    for k in range(60):
        u = math.pi * k / 30
        r = 74 + 2 * math.sin(3 * u + 0.6) + 1.2 * math.sin(7 * u)
        rim.append((MIDDLE + math.cos(u) * r, MIDDLE + math.sin(u) * r))
    a.form(polygon(rim), c, ol=5, shade=9, rim=6)
    a.disc(MIDDLE, MIDDLE, 57, dark(c, 0.16), ol=0, shade=7, rim=0)
    a.line(ellipse(MIDDLE, MIDDLE, 57), dark(c, 0.42), 4, 0.7)


def price(a, c):
    for x, y in ((66, 108), (98, 96), (78, 66)):
        a.form(ellipse(x, y, 25, 19), c, ol=4, shade=4, rim=3)
        a.line(ellipse(x, y, 14, 9), dark(c, 0.4), 3, 0.7)


def sold(a, c):
    a.form('M52,56Q84,46 116,56Q124,84 116,116Q84,126 52,116Q44,84 52,56z', c, ol=4, shade=6, rim=4)
    for y in (70, 102):
        a.line(f'M49,{y}Q84,{y + 9} 119,{y}', dark(c, 0.42), 5, 0.8)
    a.form(drop(84, 90, 10), dark(c, 0.5), ol=0, shade=0, rim=0)


def pipe(a, c):
    a.form(rounded(73, 66, 22, 56, 3), c, ol=4, shade=5, rim=4)
    for y in (72, 116):
        a.form(rounded(64, y - 7, 40, 14, 4), c, ol=4, shade=4, rim=3)
    a.form(drop(84, 58, 9), light(c, 0.3), ol=3.4, shade=0, rim=0)


def wagon(a, c):
    a.form(rounded(46, 62, 76, 36, 16), c, ol=4, shade=5, rim=4)
    for x in (64, 104):
        a.disc(x, 106, 14, c, ol=4, shade=3, rim=0)
        a.disc(x, 106, 4, dark(c, 0.5), ol=0, shade=0, rim=0)


def mole(a, c):
    a.form('M46,120Q44,66 84,54Q124,66 122,120z', c, ol=4, shade=6, rim=4)
    a.form(ellipse(84, 88, 17, 11), light(c, 0.35), ol=3.4, shade=3, rim=0)
    for s in (-1, 1):
        a.disc(84 + 15 * s, 72, 4, dark(c, 0.6), ol=0, shade=0, rim=0)
        a.form(ellipse(84 + 30 * s, 114, 13, 10), light(c, 0.25), ol=3.4, shade=3, rim=0)


def clean(a, c):
    a.form(drop(84, 92, 28), c, ol=4, shade=6, rim=4)
    a.line('M70,94L81,106L101,82', dark(c, 0.6), 8, 0.9)


for name, colour, symbol in (('price', 'brass', price), ('moles', '#7a4a78', mole), ('wagons', '#46628c', wagon),
                             ('pipe', '#b8733f', pipe), ('sold', 'red', sold), ('clean', '#3f8f8a', clean)):
    def draw(a, c=colour, symbol=symbol):
        wax(a, c)
        symbol(a, light(c, 0.32))

    add(f'stamp/badge_{name}', draw, SIZE, SIZE, paint=0.4)


def splash(a):
    """Wax that spattered when the stamp was pressed; code tints and turns it."""
    def at(u, r):
        return 100 + math.cos(u) * r, 100 + math.sin(u) * r

    rim = []
    for i in range(26):
        u = math.pi * i / 13
        r = a.random.uniform(60, 70) if i % 2 else a.random.choice((66, 72, 80, 92))
        rim.append(at(u + a.random.uniform(-0.06, 0.06), r))
    a.flat(smooth(rim), '#ffffff')
    for _ in range(9):
        a.flat(ellipse(*at(a.random.uniform(0, 2 * math.pi), a.random.uniform(84, 97)), a.random.uniform(1.5, 4.5)), '#ffffff')


for k in range(3):
    add(f'stamp/splash_{k + 1}', splash, 200, 200, paint=0, seed=k + 5)
