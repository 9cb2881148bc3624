"""The saloon's notice board, on which online players find games and each other: cork, papers and pins."""
import math

from kit import add, dark, ellipse, light, mix, n, polygon, rounded
from ui import brass_corner, stretch

CORK = '#b07a48'


def cork(a):
    """Repeats both ways: pressed crumbs, dark and light."""
    r, s = a.random, a.w
    a.raw(f'<rect width="{s}" height="{s}" fill="{CORK}"/>')
    for i in range(900):
        x, y, size = r.random() * s, r.random() * s, r.uniform(2, 11 if i < 300 else 6)
        c, o = (dark(CORK, r.uniform(0.12, 0.42)), 0.42) if r.random() < 0.6 else (light(CORK, r.uniform(0.1, 0.4)), 0.42)
        turn, squeeze = r.uniform(0, 180), r.uniform(0.45, 0.9)
        for dx in (-s, 0, s):
            for dy in (-s, 0, s):
                if -20 < x + dx < s + 20 and -20 < y + dy < s + 20:
                    with a.at(x + dx, y + dy, turn):
                        a.flat(ellipse(0, 0, size, size * squeeze), c, o)


add('board/cork', cork, 512, 512, paint=0, tile=True, alone=True)


def rim(a):
    """Four boards round the cork, which lies deeper."""
    t, w, h = 36, a.w, a.h
    hole = f'M{t},{t}V{h - t}H{w - t}V{t}z'
    a.soft(f'M0,0H{w}V{h}H0z' + hole, 'ink', 0.75, 9)
    a.form(f'M2,2H{w - 2}V{h - 2}H2z' + hole, 'wood', ol=5, shade=7, rim=4)
    a.line(f'M16,17H{w - 16}M16,{h - 17}H{w - 16}M17,16V{h - 16}M{w - 17},16V{h - 16}', 'ink', 2.4, 0.3)
    for x, sx in ((0, 1), (w, -1)):
        for y, sy in ((0, 1), (h, -1)):
            brass_corner(a, x, y, sx, sy, 56)


def note(a, c, edge):
    """Hangs from a pin: its foot stands off the wall and is a little worn."""
    w, h = a.w, a.h
    a.soft(polygon(((14, 20), (w - 10, 20), (w - 3, h - 6), (18, h - 3))), 'ink', 0.45, 7)
    d = f'M9,8H{w - 9}V{h - 22}l-16,7H{n(w * .5)}H28l-19,-5z'
    a.form(d, c, ol=3.4, shade=0, rim=0)
    with a.inside(d):
        a.raw(f'<path d="{d}" fill="none" stroke="{mix(c, "ochre", .6)}" stroke-opacity=".5" stroke-width="{edge}" filter="{a.blur(8)}"/>')
        a.flat(f'M0,8H{w}V14H0z', '#fffaf0', 0.5)
    a.form(f'M{w - 25},{h - 15}l2,-13l14,6z', dark(c, 0.12), ol=2.6, shade=0, rim=0)


stretch('board/note', lambda a: note(a, '#fbeccb', 20), 120, 120)
stretch('board/note_old', lambda a: note(a, '#dcc79d', 34), 120, 120)


def shine(a):
    """Behind a note that wants to be read."""
    d = rounded(30, 28, a.w - 60, a.h - 60, 10)
    a.soft(d, 'glass', 1, 14)
    a.soft(d, '#fff3b0', 1, 7)
    a.line(d, '#fff3b0', 8, 0.8)


stretch('board/note_glow', shine, 160, 160, paint=0)


def pin(a, c):
    a.soft(ellipse(33, 45, 17, 13), 'ink', 0.5, 4)
    a.beam(30, 30, 37, 47, 5, 'steel', ol=2.5, shade=1, rim=1)
    a.disc(27, 28, 18, dark(c, 0.15), ol=4, shade=5, rim=2)
    a.disc(25, 24, 12, c, ol=3, shade=3, rim=2)
    a.flat(ellipse(21, 20, 4, 3), '#ffffff', 0.75)


for colour in ('red', 'teal', 'brass'):
    add(f'board/pin_{colour}', lambda a, c=colour: pin(a, c), 60, 64, paint=0.3)

stretch('board/frame', rim, 200, 200)


def medal(a, c):
    for s in (-1, 1):
        a.form(polygon(((60, 66), (60 + 22 * s, 74), (60 + 34 * s, 132), (60 + 18 * s, 122), (60 + 6 * s, 134))), 'red' if s < 0 else dark('red', 0.15), ol=4, shade=4, rim=2)
    for k in range(14):
        u = math.pi * k / 7
        a.disc(60 + math.cos(u) * 44, 56 + math.sin(u) * 44, 11, c, ol=4, shade=3, rim=2)
    a.disc(60, 56, 46, c, ol=4, shade=8, rim=4)
    a.line(ellipse(60, 56, 35), dark(c, 0.4), 3, 0.6)


def laurel(a, c):
    """Two branches that meet below a medal."""
    for s in (-1, 1):
        a.line(f'M110,108Q{110 + 70 * s},104 {110 + 84 * s},24', dark(c, 0.5), 4)
        for k in range(6):
            t = k / 5
            x, y = 110 + s * (24 + 60 * math.sin(t * math.pi / 2)), 106 - 78 * t * t
            for way in (-1, 1):
                with a.at(x, y, s * (72 - 62 * t + way * 40), 0.5):
                    a.form('M0,4Q-17,-20 0,-52Q17,-20 0,4z', c, ol=6, shade=4, rim=3)


def replay(a, c):
    """A coin with the mark for playing a recording."""
    a.disc(50, 50, 44, c, ol=5, shade=6, rim=4)
    a.flat('M38,27L76,50L38,73z', 'ink', 0.9)


def plain_replay(a):
    """The same mark without a coin. It is white, because the game tints it."""
    a.line(ellipse(50, 50, 42), '#ffffff', 6)
    a.flat('M38,27L76,50L38,73z', '#ffffff')


for place, colour in (('first', 'brass'), ('second', 'steel'), ('third', '#b8733f')):
    add(f'board/medal_{place}', lambda a, c=colour: medal(a, c), 120, 140, paint=0.4)
    add(f'board/laurel_{place}', lambda a, c=colour: laurel(a, c), 220, 120, paint=0.4)
    add(f'board/replay_{place}', lambda a, c=colour: replay(a, c), 100, 100, paint=0.4)

add('board/replay', plain_replay, 100, 100, paint=0)
