"""What lies and stands on the mayor's table when land is sold: his bench, hammer and clock, marks for the map."""
import math
import random

from kit import add, ellipse, picture, polygon, rounded

INK = '#4a2f20'


# --- the auctioneer's bench: people stand on its upper edge, 148 units above the floor
def bench(a):
    w, h = a.w, a.h
    a.soft(f'M0,10H{w}V60H0z', 'ink', 0.5, 9)
    a.form(f'M-20,34H{w + 20}V{h + 20}H-20z', 'wood', ol=5, shade=0, rim=0, detail=a.planks(-20, 34, w + 40, h, 400, nails=False))
    a.form(f'M-20,18H{w + 20}V52H-20z', 'woodL', ol=5, shade=5, rim=4, vert=True)
    a.line(f'M-20,74H{w + 20}', 'ink', 4, 0.4)
    a.line(f'M-20,79H{w + 20}', 'brass', 5, 0.9)
    a.soft(f'M-20,52H{w + 20}V72H-20z', 'ink', 0.4, 5)


add('auction/bench', bench, 400, 180, border=(198, 100, 198, 40), paint=0.5)


def plaque(a):
    a.form(rounded(8, 8, a.w - 16, a.h - 16, 18), 'brass', ol=5, shade=6, rim=4)
    a.form(rounded(18, 18, a.w - 36, a.h - 36, 10), '#4b2c20', ol=3.4, shade=0, rim=0)
    for x in (16, a.w - 16):
        a.disc(x, a.h / 2, 5, 'woodD', ol=2.4, shade=1, rim=1)


add('auction/plaque', plaque, 160, 100, border=(60, 48, 60, 48), paint=0.4)


# --- the hammer, which turns about the end of its handle
@picture('auction/hammer', 300, 130, pivot=(0.06, 0.5))
def hammer(a):
    a.beam(14, 66, 230, 66, 20, 'woodL', ol=4.6, shade=5, rim=3)
    a.disc(20, 66, 15, 'wood', ol=4.6, shade=4, rim=3)
    a.box(196, 10, 74, 110, 'red', 16, ol=5, shade=9, rim=5)
    for y in (24, 96):
        a.box(190, y, 86, 14, 'brass', 5, ol=3.8, shade=3, rim=2)


@picture('auction/block', 240, 66, pivot=(0.5, 0))
def block(a):
    a.soft(ellipse(120, 56, 112, 9), 'ink', 0.4, 4)
    a.box(18, 24, 204, 34, 'woodD', 10, ol=5, shade=6, rim=3)
    a.box(34, 8, 172, 24, 'wood', 8, ol=5, shade=5, rim=3)


# --- the auctioneer's clock, which strikes when everybody has land
@picture('auction/clock', 330, 340, pivot=(0.5, 0.5))
def clock(a):
    for x, t in ((74, 28), (256, -28)):
        with a.at(x, 306, t):
            a.box(-13, -26, 26, 52, 'brass', 9, ol=5, shade=5, rim=3)
    for x, t in ((92, -34), (238, 34)):
        with a.at(x, 50, t):
            a.form('M-36,14A36,36 0 0 1 36,14z', 'brass', ol=5, shade=6, rim=4)
            a.beam(0, -20, 0, -32, 9, 'brass', ol=4)
    a.beam(165, 40, 165, 12, 12, 'woodD', ol=4.4)
    a.disc(165, 12, 10, 'red', ol=4.4, shade=3, rim=2)
    a.disc(165, 176, 136, 'brass', ol=6, shade=16, rim=9)
    a.disc(165, 176, 108, 'cream', ol=5, shade=0, rim=0)


@picture('auction/dial', 230, 230)
def dial(a):
    """Over the colours of those who have land."""
    a.raw(f'<path d="{ellipse(115, 115, 104)}" fill="none" stroke="#3a1730" stroke-opacity=".28" stroke-width="16" filter="{a.blur(5)}"/>')
    for k in range(12):
        with a.at(115, 115, k * 30):
            a.line('M0,-98V-' + ('78' if k % 3 == 0 else '88'), 'ink', 7 if k % 3 == 0 else 4)


@picture('auction/hand', 40, 130, pivot=(0.5, 0.16))
def hand(a):
    a.form('M20,4L31,40L24,112H16L9,40z', 'ink', ol=3, shade=0, rim=2)
    a.disc(20, 109, 13, 'red', ol=4, shade=3, rim=2)


# --- marks on the map
def cross(a, seed):
    """Where there may be a treasure."""
    dice = random.Random(seed)
    w = lambda v: v + dice.uniform(-3, 3)
    d = f'M{w(20)},{w(22)}Q{w(42)},{w(44)} {w(72)},{w(74)}M{w(74)},{w(20)}Q{w(50)},{w(42)} {w(20)},{w(72)}'
    a.line(d, '#fbeecb', 31, 0.95)
    a.line(d, '#7e2416', 19)
    a.line(d, '#c93f25', 13)
    a.line(d, '#ee8a62', 3.4, 0.7)


for k in range(3):
    add(f'auction/cross_{k}', lambda a, k=k: cross(a, f'cross{k}'), 94, 94, paint=0)


@picture('auction/plot', 96, 96, paint=0)
def plot(a):
    """White, for its owner's colour."""
    a.flat(ellipse(48, 50, 44), INK, 0.35)
    a.flat(ellipse(48, 47, 43), INK)
    a.flat(ellipse(48, 47, 38.5), '#ffffff')
    a.raw(f'<path d="{ellipse(48, 47, 34)}" fill="none" stroke="#d8d8d8" stroke-width="3" stroke-dasharray="5 4"/>')


@picture('auction/gem', 60, 56, paint=0)
def gem(a):
    a.form('M14,4H46L57,20L30,53L3,20z', '#7fd4d8', ol=5, shade=5, rim=3)
    a.line('M3,20H57M14,4L21,20L30,53L39,20L46,4M30,4L21,20M30,4L39,20', INK, 2.6, 0.7)


@picture('auction/best', 120, 150, pivot=(0.5, 0.05), paint=0.3)
def best(a):
    points = [(60 + (r := 46 if k % 2 == 0 else 20) * math.sin(k * math.pi / 5), 52 - r * math.cos(k * math.pi / 5)) for k in range(10)]
    a.form('M42,104H78L60,142z', 'red', ol=5, shade=3, rim=2)
    a.form(polygon(points), 'brass', ol=5.4, shade=8, rim=5)


@picture('auction/coin', 72, 36, paint=0)
def coin(a):
    a.form('M4,13V21A32,12 0 0 0 68,21V13z', 'ochre', ol=3.6, shade=0, rim=0)
    a.disc(36, 14, 32, 'brass', ry=11, ol=3.6, shade=2, rim=2)
    a.line(ellipse(36, 14, 21, 6.4), 'ochre', 2.6)


def tag(a):
    """White, for a tenant's colour."""
    d = rounded(5, 4, a.w - 10, a.h - 12, 14)
    with a.at(0, 5):
        a.flat(d, INK, 0.5)
    a.flat(d, '#ffffff')
    a.line(d, INK, 4.6)


add('auction/tag', tag, 80, 80, border=(38, 38, 38, 38), paint=0)


@picture('auction/foot', 150, 56, paint=0)
def foot(a):
    """White: what a pawn stands on."""
    a.flat(ellipse(75, 31, 70, 23), INK)
    a.flat(ellipse(75, 27, 65, 20), '#bbbbbb')
    a.flat(ellipse(75, 23, 65, 19), '#ffffff')


@picture('auction/tail', 72, 84, pivot=(0.5, 1 - 28 / 84), paint=0)
def tail(a):
    """Of a speech bubble. Its root fades into the bubble's paper and covers its outline there."""
    a.raw(f'<path d="M12,0H60V28Q54,56 26,78Q24,52 12,28z" fill="{a.gradient(((0, "paper", 0), (.3, "paper"), (1, "#e6cf9f")))}"/>')
    a.flat('M46,28H60Q54,56 26,78Q44,54 46,28z', '#b98a4e', 0.3)
    a.line('M12,28Q24,52 26,78Q54,56 60,28', 'ink', 4.4)


# --- objects on the auctioneer's table, seen from above
@picture('auction/mug', 300, 240, paint=0.5)
def mug(a):
    a.soft(ellipse(128, 136, 104, 100), 'ink', 0.5, 9)
    a.limb([(200, 90), (262, 96), (258, 156), (196, 152)], 24, 'teal', ol=5)
    a.disc(118, 118, 98, 'teal', ol=6, shade=12, rim=8)
    a.disc(118, 118, 76, '#4a2a1a', ol=5, shade=0, rim=0)
    a.line('M72,104Q92,64 136,66', '#c98a5a', 7, 0.5)
    for x, y, r in ((140, 140, 10), (124, 156, 6), (152, 124, 5)):
        a.line(ellipse(x, y, r), '#c98a5a', 3, 0.6)


@picture('auction/lens', 420, 250, paint=0.5)
def lens(a):
    a.soft('M190,150L400,236L392,250L170,180z', 'ink', 0.45, 7)
    a.beam(196, 148, 396, 222, 30, 'woodD', ol=5, shade=7, rim=4)
    a.beam(186, 144, 226, 159, 24, 'brass', ol=5, shade=4, rim=3)
    a.soft(ellipse(112, 122, 104), 'ink', 0.3, 8)
    a.flat(ellipse(106, 110, 88), '#dcebe4', 0.42)
    a.line('M48,98Q62,50 112,42', '#ffffff', 10, 0.6)
    a.line(ellipse(106, 110, 92), 'ink', 26)
    a.line(ellipse(106, 110, 92), 'brass', 17)
    a.line(ellipse(104, 107, 92), '#ffe9b0', 4, 0.7)


@picture('auction/quill', 420, 330, paint=0.5)
def quill(a):
    a.soft(ellipse(112, 236, 84, 80), 'ink', 0.5, 8)
    a.disc(104, 224, 80, 'navy', ol=6, shade=12, rim=7)
    a.disc(104, 224, 42, 'brass', ol=5, shade=5, rim=4)
    a.disc(104, 224, 28, '#1d1512', ol=4, shade=0, rim=0)
    a.soft('M110,226Q220,150 400,60L380,110Q240,190 118,236z', 'ink', 0.35, 8)
    a.form('M104,222Q190,110 396,22Q410,70 330,122Q220,190 112,228z', 'cream', ol=5, shade=8, rim=4)
    a.line('M104,224Q220,130 384,34', 'ink', 4, 0.6)
    for x in range(170, 350, 34):
        y = 224 - (x - 104) * 0.66
        a.line(f'M{x},{y + 12}l44,-4', 'ochre', 3, 0.6)


@picture('auction/purse', 330, 240, paint=0.5)
def purse(a):
    """Somebody has paid already."""
    dice = random.Random(5)
    a.soft(ellipse(170, 140, 150, 88), 'ink', 0.35, 10)
    for x, y in ((60, 150), (120, 190), (106, 112), (182, 168), (250, 186), (170, 92), (238, 118), (290, 140), (196, 54)):
        a.disc(x, y, 36, 'brass', ol=5, shade=6, rim=4)
        a.line(ellipse(x, y, 24), 'ochre', 4)
        with a.at(x, y, dice.randrange(90)):
            a.line('M-8,-9L0,0L8,-9M0,0V12M-9,3H9', '#8a5a1e', 4)
