"""Money that piles up where stocks are sold, and the faces and marks of those who pay it."""
import json
from pathlib import Path

from cast import PEOPLE
from kit import add, dark, ellipse, light, picture, rounded
from people import portrait

NOTE = '#8fae86'
CONTENT = Path(__file__).resolve().parents[1] / 'content'


def edges(a, x, y, w, h, count):
    """Detail for form(): the notes of a bundle, seen from the side."""
    out = ''
    for i in range(1, count):
        yy = y + h * i / count
        out += f'<path d="M{x},{yy:.1f}q{w / 2},{a.random.uniform(-2.5, 2.5):.1f} {w},0" fill="none" stroke="{dark(NOTE, .55) if i % 2 else light(NOTE, .7)}" stroke-width="2.4" stroke-opacity=".6"/>'
    return out


@picture('stocks/stack', 316, 94, pivot=(0.5, 4 / 94), paint=0.6)
def stack(a):
    """Ten thousand, in a paper band."""
    a.form('M14,22Q160,2 302,22L308,36H8z', light(NOTE, 0.3), ol=5, shade=0, rim=3)
    a.form('M8,32H308V86Q160,92 8,86z', NOTE, ol=5.4, shade=6, rim=3, detail=edges(a, 8, 32, 300, 54, 9))
    a.form('M126,8Q158,4 190,8V89H126z', 'red', ol=5, shade=6, rim=4)
    a.disc(158, 58, 19, 'brass', ol=4.4, shade=4, rim=3)


@picture('stocks/bill', 316, 40, pivot=(0.5, 6 / 40), paint=0.4)
def bill(a):
    """A thousand, lying there."""
    a.form('M24,6H292L310,32Q160,36 6,32z', light(NOTE, 0.22), ol=4.6, shade=3, rim=2)
    a.line('M40,13H276L286,26H30z', dark(NOTE, 0.35), 2.6, 0.6)
    a.disc(158, 19, 26, 'ochre', ry=7, ol=2.6, shade=0, rim=1)


@picture('stocks/coin', 112, 40, pivot=(0.5, 8 / 40), paint=0.4)
def coin(a):
    a.form('M6,16V26A50,12 0 0 0 106,26V16z', dark('brass', 0.15), ol=4.6, shade=3, rim=0)
    a.disc(56, 16, 50, 'brass', ry=12, ol=4.6, shade=2, rim=2)
    a.line(ellipse(56, 16, 34, 7), dark('brass', 0.4), 2.6, 0.7)


@picture('stocks/bundle', 150, 74, pivot=(0.5, 4 / 74), paint=0.5)
def bundle(a):
    """The same thrown from afar."""
    a.form('M12,20Q75,4 140,20L144,30H8z', light(NOTE, 0.3), ol=5, shade=0, rim=2)
    a.form('M8,28H144V66H8z', NOTE, ol=5.4, shade=5, rim=2, detail=edges(a, 8, 28, 136, 38, 5))
    a.form('M58,9Q76,6 94,9V68H58z', 'red', ol=5, shade=4, rim=3)


# --- faces on the rim of the clock
def token(a, p, c):
    d = ellipse(100, 92, 74)
    a.soft(ellipse(104, 106, 84), 'ink', 0.5, 7)
    a.disc(100, 92, 88, 'brass', ol=6.4, shade=8, rim=6)
    a.disc(100, 92, 74, c, ol=0, shade=0, rim=0, to=dark(c, 0.3))
    with a.inside(d):
        with a.at(100 - 220 * 0.37, 92 - 236 * 0.37, 0, 0.37):
            a.weight = 1.35
            portrait(a, p)
            a.weight = 1
    a.line(d, 'ink', 5)


for tenant in json.loads((CONTENT / 'tenants.json').read_text())['tenantMaps']:
    name = tenant['tenantName']
    add(f'stocks/token_{name}', lambda a, p=PEOPLE[name], c=tenant['tenantColor']: token(a, p, c), 200, 204, pivot=(0.5, 1 - 92 / 204))


@picture('stocks/token_tip', 76, 60, pivot=(0.5, 1))
def token_tip(a):
    """Says where on the rim he stands."""
    a.form('M6,4H70L38,54z', 'brass', ol=5.4, shade=4, rim=3)


# --- the winner's stamp
@picture('stocks/stamp', 300, 300, paint=1.4)
def stamp(a):
    """Pressed on in a hurry; the word comes from code."""
    for r, w in ((138, 11), (118, 4.6)):
        a.line(ellipse(150, 150, r), 'red', w, 0.92)
    a.form(rounded(2, 106, 296, 88, 12), '#f3dcae', ol=0, shade=0, rim=0)
    a.line(rounded(7, 110, 286, 80, 10), 'red', 9, 0.95)
    for x in (96, 150, 204):
        for y in (62, 238):
            a.flat(f'M{x},{y - 17}l5,11 12,1 -9,8 3,12 -11,-6 -11,6 3,-12 -9,-8 12,-1z', 'red', 0.9)


@picture('stocks/rays', 700, 700, density=0.3, paint=0)
def rays(a):
    """Turns behind whoever has won."""
    import math

    for k in range(14):
        t, w = k * math.tau / 14, math.tau / 56
        points = [(350 + math.cos(t + s * w) * 350, 350 + math.sin(t + s * w) * 350) for s in (-1, 1)]
        g = a.id()
        a.defs.append(f'<radialGradient id="{g}" gradientUnits="userSpaceOnUse" cx="350" cy="350" r="345"><stop offset="0" stop-color="#fff" stop-opacity=".9"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>')
        a.raw(f'<path d="M350,350L{points[0][0]:.1f},{points[0][1]:.1f}L{points[1][0]:.1f},{points[1][1]:.1f}z" fill="url(#{g})"/>')


@picture('stocks/share', 170, 130, paint=0.6)
def share(a):
    """A piece of the town, on good paper."""
    with a.at(85, 62, -5):
        a.form('M-74,-50Q0,-57 74,-50V46Q0,53 -74,46z', '#f6e3b4', ol=5.4, shade=7, rim=3)
        a.line('M-62,-38H62V34H-62z', 'teal', 4, 0.9)
        a.line('M-40,-20H40M-46,-4H46M-46,10H10', 'ink', 4, 0.5)
        a.disc(40, 20, 17, 'red', ol=4, shade=4, rim=3)
