"""The last evening of an online campaign: the land that all ride out into, and what they ride on. They go west, to the left."""
import math
import random

from kit import GRAIN_ONLY, PALETTE, add, dark, ellipse, light, mix, n, picture, smooth
from plants import cactus, fence, mesa, pole, tuft, windmill
from provinces import HIGH, WIDE, at, cloud, land, ridge, spots
from street_towns import back_house, derrick
from street_walls import frange

AIR = '#f0a06c'
INK = PALETTE['ink']
RAILS = HIGH - 420  # the rails' height
ROAD = HIGH - 150  # the road's height


def sky(a):
    stops = ((0, '#2c2a55'), (0.26, '#5d4272'), (0.46, '#a4567a'), (0.6, '#e27a62'), (0.72, '#f9b46c'), (0.82, '#ffdc94'))
    a.raw(f'<rect x="-40" y="-40" width="{WIDE + 80}" height="2960" fill="{a.gradient(stops)}"/>')
    a.glow(1900, 2030, 1900, '#ffd28a', 0.6, 900)
    r = random.Random('farewell')
    for _ in range(46):  # long clouds, lit from below
        x, y, w = r.randrange(-200, WIDE), r.randrange(500, 2050), r.randrange(500, 1700)
        c = mix('#6a4474', '#ffb87a', max(0, (y - 700) / 1400))
        a.glow(x + w / 2, y, w / 2, c, r.uniform(0.35, 0.7), w * r.uniform(0.012, 0.026))
        a.glow(x + w / 2 + 20, y + w * 0.014, w * 0.4, '#ffd9a0', 0.34, w * 0.006)
    for x, y, s in ((500, 1360, 1.5), (1300, 1080, 1.1), (2900, 1240, 1.7), (3700, 980, 1.3), (4500, 1420, 1.6)):
        cloud(a, x, y, s, '#d8789a', 0.36)


TOWN = ((3560, 96, 86, '#8e5a58', '#5b4a52'), (3640, 84, 116, '#7a5a68', '#6a4038'), (3730, 110, 92, '#9a6a5a', '#5b4a52'), (3850, 90, 130, '#8e5a58', '#6a4038'), (3940, 120, 88, '#7a6068', '#5b4a52'))


def country(a):
    far = ridge('w1', 900, 130, 3)
    land(a, far, '#96617f', AIR, 0.5, 4)
    for x, w, h, haze in ((270, 560, 430, 0.42), (980, 330, 240, 0.5), (2660, 300, 130, 0.56), (3150, 460, 190, 0.5), (4620, 720, 400, 0.4)):
        mesa(a, x, 930, w * 0.66, h, '#8a4a62', haze, AIR, 4)
    mid = ridge('w2', 985, 110, 2)
    land(a, mid, '#7d4a60', AIR, 0.26, 4.4, strokes=90)
    for x, s in ((700, 0.62), (1240, 0.74), (2420, 0.56), (2700, 0.7), (4280, 0.66), (4900, 0.8)):
        derrick(a, x, at(mid, x) + 22, s, 0.26, AIR)
    # the town in the background, with its lamps lit
    for x, w, h, c, roof in TOWN:
        back_house(a, x, at(mid, x) + 34, w, h, c, roof, 0.16, AIR)
    near = ridge('w3', 1062, 60, 2)
    land(a, near, '#5f3c4c', AIR, 0.1, 5, strokes=130)
    for x, s in ((420, 1.15), (4560, 1.2)):
        windmill(a, x, at(near, x) + 30, s, 0.1, AIR, 4)
    for x, s in spots('wc', 16, 0.7, 1.15):
        cactus(a, x, at(near, x) + 34, s, 0.1, AIR, 4)
    for x in range(90, WIDE, 1010):
        pole(a, x, RAILS + 6, 2.1, 0.06, AIR, 2.8)
        a.line(f'M{x - 58},{RAILS - 316}q505,84 1010,0M{x + 58},{RAILS - 316}q505,76 1010,0', mix(INK, AIR, 0.16), 3.4, 0.8)


def ground(a):
    c = '#7c4e48'
    a.raw(f'<path d="M-40,{RAILS + 30}H{WIDE + 40}V{HIGH + 40}H-40z" fill="{a.gradient(((0, dark(c, .3)), (.24, c), (.6, light(c, .12)), (1, dark(c, .42))))}"/>')
    # the railway line on its bed of gravel
    a.form(f'M-60,{RAILS + 84}L-60,{RAILS + 22}H{WIDE + 60}V{RAILS + 84}z', '#6d5258', ol=4.4, shade=9, rim=5)
    r = random.Random('gravel')
    for _ in range(900):
        x, y, s = r.randrange(0, WIDE), RAILS + r.uniform(40, 80), r.uniform(4, 10)
        a.flat(ellipse(x, y, s, s * 0.6), light('#6d5258', 0.5) if r.random() < 0.4 else dark('#6d5258', 0.5), 0.5)
    for x in range(-20, WIDE + 40, 74):
        a.box(x, RAILS + 12, 44, 20, 'woodD', ol=3.8, shade=3, rim=3)
    a.box(-40, RAILS, WIDE + 80, 13, 'steel', ol=4.4, shade=3, rim=0)
    a.line(f'M-40,{RAILS + 4}H{WIDE + 40}', '#ffd9a0', 4, 0.85)
    # the road beside the railway line
    for i, y in enumerate((ROAD - 20, ROAD + 42)):
        d = f'M-40,{y}' + ''.join(f'q160,{(-8, 10, -5, 7)[(k + i) % 4]} 320,0' for k in range(17))
        a.line(d, dark(c, 0.5), 15 + i * 5, 0.3)
        with a.at(0, 8):
            a.line(d, '#f0b080', 4, 0.4)
    for _ in range(260):
        t = r.random()
        x, y, w = r.randrange(0, WIDE), RAILS + 100 + t * 300, 5 + t * 12
        a.flat(ellipse(x, y, w, w * 0.5), dark(c, 0.55), 0.35)
        a.line(f'M{n(x - w * .6)},{n(y - w * .15)}q{n(w * .5)},{n(-w * .25)} {n(w)},0', '#f3b98c', 3, 0.5)
    for _ in range(60):
        tuft(a, r.randrange(0, WIDE), RAILS + r.choice((96, 104, 116, 150)), r.uniform(0.6, 1.3), '#8a6a4a')
    for x in range(200, WIDE, 1270):
        fence(a, x, RAILS + 128, 1.3, 6, 0, AIR, 4)


def evening(a):
    country(a)
    ground(a)


def grass(a):
    """Before all who pass: nearly black against the light."""
    r = random.Random('reeds')
    for _ in range(170):
        x, h = r.randrange(-20, WIDE), r.uniform(50, 190) * (0.5 + 0.5 * abs(math.sin(r.random() * 7)))
        lean = r.uniform(-0.3, 0.5) * h
        a.form(f'M{n(x - 9)},230Q{n(x + lean * .2 - 5)},{n(230 - h * .6)} {n(x + lean)},{n(230 - h)}Q{n(x + lean * .2 + 7)},{n(230 - h * .5)} {n(x + 10)},230z', '#4a2c3a', ol=3, shade=3, rim=2)
    pts = [(x, 196 + 14 * math.sin(x / 310) + 8 * math.sin(x / 97)) for x in range(-120, WIDE + 200, 90)]
    a.form(smooth(pts, closed=False) + f'L{WIDE + 200},260H-120z', '#4a2c3a', ol=4, shade=6, rim=4)


def stars(a):
    r = random.Random('stars')
    for _ in range(420):
        x, y, s = r.randrange(0, WIDE), 1500 * r.random() ** 1.25, r.choice((2.4, 3, 3, 4, 5.5))
        c = r.choice(('#fff8e0', '#ffe9b0', '#dfe6ff'))
        if s > 3.5:
            a.glow(x, y, s * 6, c, 0.5)
        a.flat(ellipse(x, y, s), c, r.uniform(0.55, 1))
        if s > 5:
            a.flat(f'M{x},{n(y - 22)}Q{x + 1.5},{n(y - 1.5)} {x + 22},{n(y)}Q{x + 1.5},{n(y + 1.5)} {x},{n(y + 22)}Q{x - 1.5},{n(y + 1.5)} {x - 22},{n(y)}Q{x - 1.5},{n(y - 1.5)} {x},{n(y - 22)}z', c, 0.9)


for name, draw, high, density in (('sky', sky, 2880, 0.25), ('evening', evening, HIGH, 0.5), ('grass', grass, 230, 0.5), ('stars', stars, 1600, 0.5)):
    for half in (0, 1):
        add(f'farewell/{name}_{half + 1}', draw, WIDE // 2, high, left=half * WIDE // 2, density=density, pivot=(1 - half, 1 if name == 'stars' else 0), tile=True, paint=GRAIN_ONLY, seed='farewell')


def lamps(a):
    """The town's windows at night."""
    mid = ridge('w2', 985, 110, 2)
    for x, w, h, _, _ in TOWN:
        y = at(mid, x) + 34 - h + 34
        a.glow(x + w / 2, y + 20, 150, 'glass', 0.5, 90)
        for px in frange(x + w * 0.16, x + w * 0.8, w * 0.28):
            a.glow(px + w * 0.07, y + h * 0.13, 40, '#ffe6a0', 0.9)
            a.flat(f'M{n(px)},{n(y)}h{n(w * .15)}v{n(h * .26)}h{n(-w * .15)}z', '#ffe9a8')


add('farewell/lamps', lamps, WIDE, HIGH, density=0.5, pivot=(0.5, 0), paint=0)


@picture('farewell/sun', 1400, 1400, density=0.25)
def sun(a):
    a.glow(700, 700, 690, '#ffe2a0', 0.85)
    a.glow(700, 700, 330, '#fff4d0', 0.9)
    a.flat(ellipse(700, 700, 150), '#fff6d8')


@picture('farewell/moon', 560, 560, density=0.5)
def moon(a):
    a.glow(280, 280, 270, '#ffeec4', 0.5)
    a.disc(280, 280, 92, '#f7e8c0', ol=0, shade=12, rim=6)
    for x, y, s in ((250, 250, 20), (318, 296, 26), (270, 326, 14), (314, 238, 11), (232, 300, 9)):
        a.flat(ellipse(x, y, s, s * 0.86), '#d8bd94', 0.6)


@picture('farewell/saloon_car', 900, 420, scale=1, pivot=(0.5, 0))
def saloon_car(a):
    """The winner's own, with a platform at its rear."""
    a.beam(0, 330, 40, 330, 14, 'ironD')
    a.box(20, 316, 860, 38, 'ironD', r=6, ol=5, shade=6, rim=4)
    a.box(40, 106, 590, 216, 'plum', r=8, ol=6, shade=14, rim=7, detail=a.planks(40, 250, 590, 72, 38, vert=True, nails=False))
    a.box(36, 232, 598, 14, 'brass', r=4, ol=4.4, shade=3, rim=2)
    a.box(36, 300, 598, 12, 'brass', r=4, ol=4.4, shade=3, rim=2)
    for x in (66, 178, 290, 402, 514):
        a.window(x, 126, 88, 92, frame='brass', lit=True)
        a.form(f'M{x + 8},134Q{x + 10},176 {x + 24},206H{x + 8}z', 'red', ol=3, shade=2, rim=1)
        a.form(f'M{x + 80},134Q{x + 78},176 {x + 64},206H{x + 80}z', 'red', ol=3, shade=2, rim=1)
    a.form('M18,100Q20,66 60,58H626Q664,66 672,100z', 'teal', ol=5.6, shade=9, rim=6)
    a.box(80, 34, 500, 30, 'teal', r=12, ol=5, shade=5, rim=3)
    for x in range(30, 640, 34):
        a.form(f'M{x},98h30q-2,22 -15,22q-13,0 -15,-22z', 'brass' if x // 34 % 2 else 'red', ol=3.4, shade=2, rim=1.5)
    a.glow(664, 150, 110, 'glass', 0.7)
    a.box(632, 128, 28, 8, 'brass', ol=3.6, shade=2, rim=1)
    a.form('M650,134H678L674,166H654z', 'glass', ol=4.4, shade=3, rim=0)
    a.form('M644,136L664,120L684,136z', 'brass', ol=4.4, shade=3, rim=1)


@picture('farewell/railing', 250, 110, scale=1, pivot=(0.5, 0))
def railing(a):
    for x in range(22, 240, 34):
        a.beam(x, 106, x, 14, 7, 'ironD')
    a.box(4, 4, 242, 15, 'brass', r=6, ol=4.4, shade=3, rim=2)
    a.box(4, 94, 242, 14, 'ironD', r=4, ol=4.4, shade=3, rim=2)


@picture('farewell/hand_car', 640, 110, scale=1, pivot=(0.5, 0))
def hand_car(a):
    a.box(14, 34, 612, 26, 'woodD', r=4, ol=5, shade=5, rim=3)
    a.box(2, 8, 636, 30, 'woodL', r=5, ol=5.4, shade=6, rim=4, detail=a.planks(2, 8, 636, 30, 42, vert=True))
    for x in (150, 490):
        a.box(x - 26, 56, 52, 32, 'ironD', r=5, ol=4.6, shade=4, rim=3)


@picture('farewell/hand_post', 190, 250, scale=1, pivot=(0.5, 0))
def hand_post(a):
    a.beam(30, 246, 88, 26, 18, 'red', ol=4.6)
    a.beam(160, 246, 102, 26, 18, 'red', ol=4.6)
    a.beam(52, 172, 138, 172, 14, 'red', ol=4.4)
    a.disc(95, 26, 20, 'brass', ol=5, shade=4, rim=3)


@picture('farewell/hand_lever', 400, 70, scale=1)
def hand_lever(a):
    a.beam(24, 35, 376, 35, 15, 'iron', ol=4.6)
    for x in (24, 376):
        a.box(x - 19, 20, 38, 30, 'woodL', r=10, ol=4.8, shade=4, rim=3)
    a.disc(200, 35, 13, 'brass', ol=4.4, shade=3, rim=2)


@picture('farewell/bundle', 230, 200, scale=1, pivot=(0.2, 0.15))
def bundle(a):
    """All that the last one owns, on a stick."""
    a.beam(24, 178, 196, 56, 11, 'woodL')
    a.form('M140,58Q150,36 176,40L206,30Q200,48 206,60Q228,96 208,134Q182,160 148,136Q122,108 136,78z', 'red', ol=5, shade=9, rim=5)
    for x, y in ((160, 84), (186, 76), (172, 112), (198, 106), (154, 116)):
        a.disc(x, y, 5, 'cream', ol=0, shade=0, rim=0)


@picture('farewell/tumbleweed', 200, 200, scale=1)
def tumbleweed(a):
    r = random.Random(12)
    a.soft(ellipse(100, 100, 80), '#4a2f26', 0.55, 7)
    for k in range(74):
        t, b, w = r.random() * 6.3, r.uniform(1.2, 3.1), r.uniform(60, 90)
        x1, y1 = 100 + math.cos(t) * w, 100 + math.sin(t) * w
        x2, y2 = 100 + math.cos(t + b) * w * 0.9, 100 + math.sin(t + b) * w * 0.9
        bow = r.uniform(-0.9, 1.25)
        mx, my = 100 + math.cos(t + b / 2) * w * bow, 100 + math.sin(t + b / 2) * w * bow
        d = f'M{n(x1)},{n(y1)}Q{n(mx)},{n(my)} {n(x2)},{n(y2)}'
        a.line(d, 'ink', 6.4, 0.85)
        a.line(d, r.choice(('#b98a52', '#d9ae74', '#93683e')), 3.4)
