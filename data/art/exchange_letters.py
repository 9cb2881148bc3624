"""The letter room: a wall of pigeonholes, a desk, and offers that nobody may read too early."""
import math

from kit import color, dark, ellipse, light, picture, rounded, smooth

PAPER = '#f4e3ba'


# --- the room
def letters(a, x, y, w, h):
    """What lies in one hole."""
    r = a.random
    kind = r.random()
    if kind < 0.22:
        return
    if kind < 0.6:  # letters that stand upright
        px = x + 14
        while px < x + w - 30 and r.random() < 0.86:
            wide, high = r.uniform(11, 19), r.uniform(0.55, 0.86) * h
            with a.at(px + wide / 2, y + h - 3, r.uniform(-2, 7)):
                c = r.choice((PAPER, '#e6cf9c', '#d9b88a', '#e9d3ae', '#b9c0a4'))
                a.box(-wide / 2, -high, wide, high, c, ol=3.4, shade=4, rim=1.6)
                if r.random() < 0.4:
                    a.box(-wide / 2, -high * 0.62, wide, 9, 'red', ol=2.4, shade=0, rim=0)
            px += wide + 3
        return
    yy = y + h - 3  # letters that lie in a pile
    for _ in range(r.randint(2, 6)):
        high = r.uniform(8, 13)
        wide = w * r.uniform(0.6, 0.86)
        a.box(x + (w - wide) * r.uniform(0.2, 0.8), yy - high, wide, high, r.choice((PAPER, '#e0c794', '#cfae80', '#c4c9ae')), r=2, ol=3.2, shade=2, rim=1.4)
        yy -= high


@picture('stocks/pigeonholes', 1200, 880, tile=True, alone=True, density=0.6, paint=0.6)
def pigeonholes(a):
    a.raw(f'<rect x="-20" y="-20" width="1240" height="920" fill="{color("wood")}"/>')
    w, h = 200, 176
    for row in range(5):
        for column in range(6):
            x, y = column * w + 13, row * h + 13
            a.form(f'M{x},{y}h{w - 26}v{h - 26}h{26 - w}z', '#3d231f', ol=5, shade=0, rim=0, to='#54302a')
            with a.inside(f'M{x},{y}h{w - 26}v{h - 26}h{26 - w}z'):
                letters(a, x, y, w - 26, h - 26)
                a.soft(f'M{x - 20},{y - 20}h{w + 20}v52h{-w - 20}z', '#1a0c12', 0.75, 11)
                a.soft(f'M{x - 20},{y - 20}h40v{h}h-40z', '#1a0c12', 0.5, 9)
            a.line(f'M{x - 8},{y + h - 20}h{w - 10}', '#ffe0a0', 3, 0.4)
            a.box(x + w / 2 - 39, y + h - 25, 52, 22, 'brass', r=5, ol=3.4, shade=2, rim=2)


@picture('stocks/desk', 900, 700, tile=True, density=0.6)
def desk(a):
    """Its front edge comes towards us; leather lies on the top."""
    a.raw(f'<rect x="-20" y="-20" width="940" height="740" fill="{color("woodD")}"/>')
    a.form('M-30,14H930V420H-30z', '#7a3328', ol=6, shade=0, rim=0, vert=True, to='#5c2722')
    a.line('M-30,40H930M-30,392H930', 'brass', 5, 0.8)
    a.line('M-30,52H930M-30,380H930', 'brass', 2.4, 0.6)
    a.form('M-30,420H930V486H-30z', 'wood', ol=6, shade=10, rim=6, vert=True)
    a.raw(a.planks(-20, 486, 940, 240, 74, o=0.35, nails=False))
    for x in (45, 195, 345, 495, 645, 795):
        a.disc(x, 453, 10, 'brass', ol=3.6, shade=3, rim=2)


# --- on the desk


@picture('stocks/sealing_wax', 280, 420, pivot=(0.5, 0.04))
def sealing_wax(a):
    """A candle, and a stick of wax beside it."""
    a.soft(ellipse(140, 396, 120, 16), 'ink', 0.5, 7)
    a.disc(140, 378, 104, 'brass', ry=22, ol=5.4, shade=7, rim=5)
    a.form('M104,150Q140,136 176,150L180,366Q140,384 100,366z', '#f0dfb8', ol=5.4, shade=11, rim=6)
    a.form('M104,150Q140,136 176,150L178,214Q166,226 164,200Q160,186 152,196Q148,260 138,244Q134,186 124,190Q116,230 106,216z', '#fbf0d2', ol=0, shade=0, rim=3)
    a.line('M140,144V122', 'ink', 6)
    a.beam(196, 372, 262, 240, 25, 'red', ol=5, shade=5, rim=3)


@picture('stocks/flame', 120, 190, pivot=(0.5, 0.12), paint=0)
def flame(a):
    a.glow(60, 120, 60, '#ffb74a', 0.7, 80)
    a.flat('M60,20Q96,88 88,130Q82,164 60,168Q38,164 32,130Q26,92 60,20z', '#ff9d3c', 0.95)
    a.flat('M60,62Q82,108 78,134Q74,158 60,160Q46,158 42,134Q40,110 60,62z', '#ffe089')
    a.flat('M60,110Q70,134 68,146Q60,158 52,146Q50,132 60,110z', '#fffbe8')


@picture('stocks/letter', 1500, 1040, density=0.6)
def letter(a):
    """The sheet on which an offer is written; it was folded once."""
    d = 'M40,34Q700,20 1462,36Q1474,520 1460,1000Q760,1014 42,996Q28,500 40,34z'
    with a.at(10, 20):
        a.soft(d, 'ink', 0.5, 13)
    a.form(d, PAPER, ol=6, shade=14, rim=6)
    with a.inside(d):
        a.soft('M0,338H1500V352H0zM0,676H1500V690H0z', 'ochre', 0.55, 8)
        a.line('M0,338H1500M0,676H1500', '#fffaf0', 4, 0.8)
        for x in (84, 1416):
            a.line(f'M{x},84V956', 'ochre', 4, 0.6)
        a.line('M84,84H1416M84,956H1416', 'ochre', 4, 0.6)
        a.line('M100,100H1400V940H100z', 'ochre', 2.4, 0.5)
        for x, y, s, t in ((100, 100, 1, 1), (1400, 100, -1, 1), (100, 940, 1, -1), (1400, 940, -1, -1)):
            a.line(f'M{x + 16 * s},{y + 70 * t}Q{x + 16 * s},{y + 16 * t} {x + 70 * s},{y + 16 * t}Q{x + 40 * s},{y + 40 * t} {x + 16 * s},{y + 70 * t}', 'red', 4, 0.7)


# --- an envelope: the part behind the letter, the flap, and the front
W, H = 560, 360
SHADE = '#e3c68f'


@picture('stocks/envelope_back', W, H)
def envelope_back(a):
    a.soft(rounded(14, 30, W - 28, H - 34, 14), 'ink', 0.5, 9)
    a.form(rounded(10, 10, W - 20, H - 28, 12), '#b48f5e', ol=6, shade=0, rim=0, vert=True)


@picture('stocks/envelope_front', W, H)
def envelope_front(a):
    d = f'M10,20L{W / 2},{H * .62}L{W - 10},20V{H - 28}Q{W - 10},{H - 18} {W - 22},{H - 18}H22Q10,{H - 18} 10,{H - 28}z'
    a.form(d, SHADE, ol=6, shade=9, rim=5)
    a.line(f'M20,{H - 26}L{W * .42},{H * .55}M{W - 20},{H - 26}L{W * .58},{H * .55}', 'ink', 3.6, 0.4)


@picture('stocks/envelope_flap', W, 250, pivot=(0.5, 1))
def envelope_flap(a):
    """It hangs from its upper edge."""
    a.form(f'M10,6H{W - 10}L{W / 2 + 34},212Q{W / 2},242 {W / 2 - 34},212z', PAPER, ol=6, shade=10, rim=5)


@picture('stocks/seal', 150, 150)
def seal(a):
    """Red wax with a drop of oil in it."""
    a.soft(ellipse(78, 84, 62), 'ink', 0.45, 6)
    a.form(smooth([(74, 8), (106, 20), (132, 38), (140, 74), (134, 110), (104, 134), (70, 142), (36, 128), (12, 104), (10, 66), (24, 34), (46, 18)]), 'red', ol=5.6, shade=9, rim=6)
    a.disc(75, 75, 43, dark('red', 0.12), ol=3.4, shade=0, rim=4)
    a.form('M75,44Q98,76 92,90A18,17 0 0 1 58,90Q52,76 75,44z', light('red', 0.16), ol=3.4, shade=4, rim=3)


# --- the certificates for each year
@picture('stocks/certificate', 200, 260, density=0.8)
def certificate(a):
    """A share of the town; its number is written between the lines."""
    d = 'M12,12Q100,6 188,14Q194,130 187,246Q100,252 13,245Q7,130 12,12z'
    with a.at(4, 7):
        a.soft(d, 'ink', 0.45, 6)
    a.form(d, '#f6ead0', ol=5, shade=8, rim=4)
    a.line('M28,28H172V230H28z', 'ochre', 3.4, 0.8)
    a.line('M37,37H163V221H37z', 'ochre', 2, 0.6)
    for x, s in ((28, 1), (172, -1)):
        for y, t in ((28, 1), (230, -1)):
            a.line(f'M{x + 6 * s},{y + 34 * t}Q{x + 8 * s},{y + 8 * t} {x + 34 * s},{y + 6 * t}', 'red', 3.4, 0.6)
    a.line('M58,62H142M70,76H130', 'ink', 3, 0.22)
    a.line('M52,176H148', 'ink', 3, 0.22)


@picture('stocks/trophy', 180, 200, density=0.8)
def trophy(a):
    """Who wins a final takes it home."""
    a.soft(ellipse(92, 186, 62, 9), 'ink', 0.45, 5)
    for s in (1, -1):
        d = f'M{90 + 46 * s},44Q{90 + 86 * s},36 {90 + 80 * s},72Q{90 + 74 * s},104 {90 + 38 * s},106'
        a.line(d, 'ink', 17)
        a.line(d, 'brass', 8)
    a.form('M74,128H106L112,160H68z', 'brass', ol=5, shade=7, rim=4)
    a.box(46, 156, 88, 28, 'wood', r=5, ol=5, shade=7, rim=4)
    a.form('M36,18H144Q146,104 104,130Q90,136 76,130Q34,104 36,18z', 'brass', ol=5.4, shade=12, rim=7)
    a.disc(90, 20, 55, light('brass', 0.2), ry=9, ol=4, shade=0, rim=2)
    a.form('M90,50Q106,72 102,84A12,12 0 0 1 78,84Q74,72 90,50z', 'red', ol=3.4, shade=4, rim=3)
    a.line('M50,40Q50,84 66,106', '#fff3c4', 7, 0.6)


def leaves():
    """The places of the leaves on the left half of a wreath: number, side of the stem, x, y and angle."""
    stem = [(184, 376), (112, 336), (62, 262), (52, 176), (80, 92), (132, 34)]
    for i in range(11):
        t = i / 10 * (len(stem) - 1.001)
        k, f = int(t), t - int(t)
        (x1, y1), (x2, y2) = stem[k], stem[k + 1]
        way = math.degrees(math.atan2(x2 - x1, y1 - y2))
        for side in (-1, 1):
            yield i, side, x1 + (x2 - x1) * f, y1 + (y2 - y1) * f, way + side * 42


@picture('stocks/laurel', 200, 400, density=0.8, twin=True)
def laurel(a):
    """The left half of a wreath; its foot is where both halves meet."""
    with a.at(18, 26, 0, 0.86):
        a.line('M184,376Q50,330 52,190Q56,90 132,34', 'ink', 15)
        a.line('M184,376Q50,330 52,190Q56,90 132,34', '#8a9a3c', 7)
        for i, side, x, y, turn in leaves():
            with a.at(x, y, turn):
                a.form('M0,4Q-21,-26 0,-66Q21,-26 0,4z', 'brass' if (i + side) % 3 else '#c9a83c', ol=4.4, shade=7, rim=4)
                a.line('M0,-2V-46', 'ink', 2.4, 0.35)


@picture('stocks/laurel_sheen', 200, 400, density=0.8, paint=0)
def laurel_sheen(a):
    """Light on the leaves, which moves over the wreath."""
    with a.at(18, 26, 0, 0.86):
        for _, _, x, y, turn in leaves():
            with a.at(x, y, turn):
                a.flat('M0,0Q-18,-26 0,-62Q18,-26 0,0z', '#fffbe6', 0.75)
