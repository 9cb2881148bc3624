"""The cellar below the second town: a cabinet of curiosities, and those who trade in them without a shop sign.
Most pictures are drawn in units of the interface."""
import math

from clothes import bust
from faces import head, person
from kit import add, dark, ellipse, light, picture, polygon, rounded, smooth
from saloon import frange
from street_walls import bricks

FINE = dict(scale=2, density=0.62, paint=0.3)


# --- the cellar
def vault(a, x, w, top, foot):
    """A walled-up arch, a little lighter than what carries it."""
    r = w / 2
    d = f'M{x - r},{foot}V{top + r * .8}A{r},{r * .8} 0 0 1 {x + r},{top + r * .8}V{foot}z'
    a.form(d, '#5a3a3c', ol=6, shade=18, rim=0, detail=bricks(a, x - r, top, w, foot - top, 34, 84))
    with a.inside(d):
        a.soft(f'M{x - r},{top}H{x + r}V{top + 130}H{x - r}z', 'ink', 0.5, 40)
    stones = 13
    for i in range(stones):
        t = math.pi * (i + 0.5) / stones
        with a.at(x - math.cos(t) * (r + 22), top + r * 0.8 - math.sin(t) * (r * 0.8 + 22), math.degrees(t) - 90):
            a.box(-math.pi * r / stones / 2 + 3, -24, math.pi * r / stones - 6, 48, '#7a5a56', r=5, ol=4.6, shade=7, rim=4)


def barrel(a, x, y, s=1, c='wood'):
    with a.at(x, y, 0, s):
        d = 'M-52,0Q-72,-70 -52,-140H52Q72,-70 52,0z'
        a.soft(ellipse(0, 4, 76, 13), 'ink', 0.6, 8)
        a.form(d, c, ol=5, shade=13, rim=6, detail=a.planks(-70, -140, 140, 140, 22, vert=True, nails=False))
        for hoop in (-20, -50, -92, -122):
            a.line(f'M{-61 + abs(hoop + 70) / 9},{hoop}Q0,{hoop + 9} {61 - abs(hoop + 70) / 9},{hoop}', 'ink', 13)
            a.line(f'M{-60 + abs(hoop + 70) / 9},{hoop}Q0,{hoop + 9} {60 - abs(hoop + 70) / 9},{hoop}', 'iron', 7)


def jar(a, x, y, c, s=1):
    """Something floats in it."""
    with a.at(x, y, 0, s):
        a.form(rounded(-26, -70, 52, 70, 12), c, ol=4.4, shade=7, rim=4)
        a.form(smooth([(-10, -16), (-16, -34), (-2, -48), (14, -36), (8, -18), (0, -10)]), dark(c, 0.5), ol=0, shade=0, rim=2)
        a.disc(0, -34, 5, 'bone', ol=2.4, shade=0, rim=0)
        a.box(-22, -82, 44, 15, 'woodL', r=5, ol=4, shade=3, rim=2)


def crate(a, x, y, w, h, c='woodL'):
    a.soft(f'M{x - 8},{y}h{w + 22}v12h{-w - 22}z', 'ink', 0.6, 8)
    a.box(x, y - h, w, h, c, r=3, ol=5, shade=11, rim=5, detail=a.planks(x, y - h, w, h, 30))
    a.beam(x + 18, y - 14, x + w - 18, y - h + 14, 17, dark(c, 0.12), ol=4.4)
    for px in (x + 11, x + w - 11):
        a.beam(px, y - h + 4, px, y - 4, 17, dark(c, 0.08), ol=4.4)


def lantern(a, x, y):
    a.line(f'M{x},-10V{y - 44}', 'ink', 7)
    a.line(f'M{x},-10V{y - 44}', 'iron', 3)
    a.glow(x, y, 420, 'glass', 0.5)
    a.line(f'M{x - 18},{y - 26}Q{x},{y - 60} {x + 18},{y - 26}', 'ink', 6)
    a.box(x - 24, y - 26, 48, 56, 'glass', r=6, ol=5, shade=5, rim=0)
    a.glow(x, y + 2, 50, '#fff8d8', 0.95)
    a.line(f'M{x},{y - 26}V{y + 30}', 'ink', 4)
    a.form(f'M{x - 32},{y - 24}L{x - 16},{y - 42}H{x + 16}L{x + 32},{y - 24}z', 'red', ol=5, shade=4, rim=3)
    a.box(x - 30, y + 28, 60, 12, 'iron', r=4, ol=4.6, shade=3, rim=2)


@picture('collection/cellar', 2560, 1440, scale=2, density=0.34, paint=0.05)
def cellar(a):
    """The middle 1080 of its height show on most screens, the middle 1920 of its width on all."""
    w, h, floor = a.w, a.h, 1170
    a.form(f'M-20,-20H{w + 20}V{floor}H-20z', '#4a2f35', ol=0, shade=0, rim=0, detail=bricks(a, 0, 0, w, floor, 34, 84))
    for x, wide, top in ((880, 620, 214), (1840, 620, 214), (290, 330, 360), (2430, 330, 360)):
        vault(a, x, wide, top, floor)
    for y, c in ((0, '#6d4325'), (44, '#5a3420')):  # beams that support the street above the cellar
        a.form(f'M-20,{y + 60}H{w + 20}V{y + 104}H-20z', c, ol=5, shade=10, rim=5, detail=a.planks(0, y + 60, w, 44, 22, nails=False))
    for x in frange(70, w, 346):
        a.box(x, -10, 58, 176, '#6d4325', ol=5, shade=9, rim=5)
    # the floor is stamped earth with slabs
    a.raw(f'<rect x="0" y="{floor}" width="{w}" height="{h - floor}" fill="#3c2627"/>')
    r = a.random
    for row, y in enumerate((floor, floor + 70, floor + 168)):
        x = -r.random() * 120
        while x < w:
            long = r.uniform(130, 260) * (1 + row * 0.3)
            a.form(rounded(x + 4, y + 5, long - 8, (62, 90, 110)[row], 12), '#6b4d49', ol=4.6, shade=8, rim=4)
            x += long
    a.soft(f'M0,{floor - 8}H{w}V{floor + 34}H0z', 'ink', 0.7, 14)
    # barrels left by earlier owners
    for x, y, s, c in ((118, floor + 46, 1.25, 'wood'), (262, floor + 62, 1.1, 'red'), (2350, floor + 50, 1.25, 'woodL'), (2488, floor + 66, 1.1, 'wood')):
        barrel(a, x, y, s, c)
    crate(a, 2180, floor + 24, 128, 112)
    crate(a, 30, floor - 118, 170, 96, 'wood')
    for x, c in ((52, 'leaf'), (106, 'ochre'), (160, 'teal')):
        jar(a, x, floor - 214, c, 1)
    a.box(2240, 690, 300, 18, 'wood', r=3, ol=5, shade=4, rim=3)
    a.box(20, 690, 280, 18, 'wood', r=3, ol=5, shade=4, rim=3)
    for x, c in ((2276, 'teal'), (2342, 'gas'), (2404, 'rose'), (2478, 'ochre'), (62, 'rose'), (132, 'gas'), (236, 'teal')):
        jar(a, x, 690, c, 1.05)
    for x in (330, 1352, 2280):
        lantern(a, x, 330)
    a.flat(f'M0,0H{w}V{h}H0z', a.gradient(((0, '#1c0d18', 0.75), (0.28, '#1c0d18', 0.42), (0.7, '#1c0d18', 0.36), (1, '#1c0d18', 0.7))))


# --- the cabinet: its contents are drawn between its back and its front
CW, CH = 1080, 960
LEFT, TOP, CELL, SHELF = 50, 104, 245, 220


@picture('collection/cabinet_back', 4 * CELL, 3 * SHELF, tile=True, **FINE)
def cabinet_back(a):
    """Three shelves of four; a spot of light waits for each thing."""
    a.raw(f'<rect x="-20" y="-20" width="{a.w + 40}" height="{a.h + 40}" fill="#4c2437"/>')
    r = a.random
    for x in frange(0, a.w, 35):  # velvet, in folds
        a.flat(f'M{x},-20h17v{a.h + 40}h-17z', '#2e1226', 0.35)
        a.flat(f'M{x + 20},-20h5v{a.h + 40}h-5z', '#c76a78', 0.14)
    for row in range(3):
        y = row * SHELF
        for column in range(4):
            x = (column + 0.5) * CELL
            a.glow(x, y + 84, 112, '#ffd9a0', 0.42, 96)
            a.soft(ellipse(x, y + 170, 70, 9), 'ink', 0.7, 6)
        a.soft(f'M-20,{y - 6}H{a.w + 20}V{y + 26}H-20z', 'ink', 0.75, 12)
        a.box(-20, y + SHELF - 48, a.w + 40, 50, 'wood', ol=5, shade=7, rim=5, detail=a.planks(0, y + SHELF - 48, a.w, 48, 24, nails=False))
        a.line(f'M0,{y + SHELF - 42}H{a.w}', '#ffe0a6', 3, 0.5)
        for column in range(4):
            x = (column + 0.5) * CELL
            a.form(rounded(x - 102, y + SHELF - 40, 204, 35, 6), 'brass', ol=3.6, shade=4, rim=3)
            a.form(rounded(x - 94, y + SHELF - 35, 188, 25, 3), 'paper', ol=2.4, shade=3, rim=0)
            for s in (-1, 1):
                a.disc(x + s * 98, y + SHELF - 22.5, 2.6, 'woodD', ol=0, shade=0, rim=0)


@picture('collection/shutter', 4 * CELL, 3 * SHELF + 20, paint=0.3, scale=2, density=0.5, pivot=(0.5, 0.5))
def shutter(a):
    """Rolls up into the cornice."""
    slat = (a.h - 12) / 15
    for i in range(15):
        a.box(-6, i * slat, a.w + 12, slat, '#3f6f6c' if i % 2 else '#457874', ol=4, shade=9, rim=5)
        a.line(f'M0,{i * slat + 8}H{a.w}', '#d8f0d8', 2.4, 0.25)
    a.box(-6, a.h - 34, a.w + 12, 30, 'woodD', ol=5, shade=6, rim=4)
    a.form(f'M{a.w / 2 - 70},{a.h - 30}h140l-12,22h-116z', 'brass', ol=4.6, shade=4, rim=3)


@picture('collection/cabinet', CW, CH, **FINE)
def cabinet(a):
    """Its window is open; glass would only be in the way of fingers, but its light is there."""
    right, foot, wood = CW - LEFT, TOP + 3 * SHELF, '#8a4f2c'
    for x in (8, right - 4):
        a.box(x, TOP - 20, LEFT - 4, foot - TOP + 60, wood, ol=6, shade=10, rim=6, detail=a.planks(x, TOP, 46, foot - TOP + 40, 23, vert=True, nails=False))
        for y in frange(TOP + 20, foot, 110):  # turned posts on both sides of the cabinet
            a.form(f'M{x + 8},{y}h30q9,16 0,32q-12,14 0,30h-30q12,-16 0,-30q-9,-16 0,-32z', 'brass' if (y - TOP) % 220 > 100 else wood, ol=4.4, shade=5, rim=4)
    a.box(14, foot, CW - 28, CH - foot - 26, wood, r=4, ol=6, shade=14, rim=7, detail=a.planks(14, foot, CW - 28, CH - foot - 20, 56))
    for x in (40, CW - 120):
        a.form(f'M{x},{CH - 34}h80l-10,30q-30,-8 -60,0z', dark(wood, 0.2), ol=5.4, shade=6, rim=4)
    a.box(4, foot - 2, CW - 8, 26, light(wood, 0.2), r=6, ol=5.6, shade=6, rim=5)
    # the cornice, where the shutter is wound up
    a.form(f'M22,{TOP + 4}L2,52Q270,48 400,24Q540,-12 680,24Q810,48 {CW - 2},52L{CW - 22},{TOP + 4}z', wood, ol=6, shade=13, rim=8)
    a.line(f'M24,66Q280,62 404,40Q540,6 676,40Q800,62 {CW - 24},66', 'brass', 5, 0.9)
    a.box(10, TOP - 20, CW - 20, 26, light(wood, 0.2), r=6, ol=5.6, shade=6, rim=5)
    for x in (70, CW - 70):
        a.disc(x, 44, 20, 'brass', ol=5, shade=6, rim=4)
    a.soft(f'M{LEFT},{TOP + 6}H{right}V{TOP + 24}H{LEFT}z', 'ink', 0.6, 8)
    with a.inside(f'M{LEFT},{TOP}H{right}V{foot}H{LEFT}z'):
        for x, wide in ((150, 70), (250, 22), (760, 110)):
            a.flat(polygon(((x, TOP), (x + wide, TOP), (x + wide - 300, foot), (x - 300, foot))), '#fff3cf', 0.055)


@picture('collection/card', 780, 170, border=(60, 60, 60, 60), scale=2, density=0.6, paint=0.3)
def card(a):
    """What is known about a thing, in an inlaid frame."""
    a.form(rounded(6, 4, a.w - 12, a.h - 10, 12), 'brass', ol=5, shade=6, rim=4)
    a.form(rounded(18, 15, a.w - 36, a.h - 33, 6), 'paper', ol=4, shade=8, rim=0)


# --- the traders
CROP = 440, 400


def seller(name, draw):
    add('collection/' + name, draw, *CROP, pivot=(0.5, 0), scale=0.9, paint=0.6)


def someone(p, s=0.92, x=220, y=226):
    def draw(a):
        with a.at(x, y, 0, s):
            with a.at(0, -16):
                bust(a, p)
            head(a, p)

    return draw


GENTLEMAN = person(skin='#d9b48c', hair='slick', hairc='#3a2a30', hat='top', hatc='#4d3a5a', band='red', moustache='handlebar', nose='hook', wide=80, jaw=52,
                   lids=0.5, brows='raised', brow='#3a2a30', eye='green', mouth='smirk', wear='suit', cloth='#4d3a5a', shirt='cream', tie='red', extras=('goldtooth',))
WIDOW = person(skin='#ecc8a8', hair='bun', hairc='#5a4448', hat='wide', hatc='coal', band='plum', nose='long', wide=76, jaw=50, lashes=True, lids=0.25, lips='red',
               brows='worried', brow='#5a4448', eye='blue', wear='dress', cloth='coal', shirt='plum', extras=('pearls',))
PROFESSOR = person(skin='#eab892', hair='wild', hairc='#ddd6c8', beard='goatee', moustache='bushy', nose='bulb', wide=84, jaw=56, glasses='round', brows='bushy',
                   brow='#ddd6c8', eye='teal', wrinkles=True, wear='vest', cloth='ochre', shirt='cream', tie='bow')


def gentleman(a):
    someone(GENTLEMAN, 0.86, 220, 250)(a)
    for s in (-1, 1):  # a turned-up collar, one side at a time
        a.form(f'M{220 + s * 34},400L{220 + s * 58},328L{220 + s * 136},296L{220 + s * 150},400z', '#3c2c48', ol=6, shade=9, rim=5)


def widow(a):
    someone(WIDOW, 0.92, 220, 216)(a)
    veil = 'M120,140Q220,104 322,140Q330,240 300,306Q220,336 140,306Q110,240 120,140z'
    a.flat(veil, '#1d1020', 0.3)
    with a.inside(veil):
        for k in range(-8, 24):
            a.line(f'M{k * 22},100l240,260M{k * 22 + 240},100l-240,260', 'ink', 2.4, 0.5)
    a.line('M140,306Q220,336 300,306', 'ink', 5, 0.7)


def professor(a):
    someone(PROFESSOR, 0.94, 220, 206)(a)
    with a.at(352, 286, 16):  # the magnifying glass, slightly tilted
        a.box(-9, 44, 18, 80, 'wood', r=6, ol=5, shade=4, rim=3)
        a.disc(0, 0, 48, 'brass', ol=5.4, shade=5, rim=3)
        a.disc(0, 0, 36, '#bfe0d4', ol=4.4, shade=6, rim=0)
        a.flat('M-22,10Q-24,-20 8,-26L-6,-12Q-14,-4 -14,12z', '#ffffff', 0.7)


def voice(a):
    """A curtain, two eyes, and a hand that wants something."""
    a.flat('M0,0H440V400H0z', '#160b14')
    for x in (188, 244):
        a.disc(x, 158, 22, '#fff2b8', ry=17, ol=0, shade=0, rim=0)
        a.glow(x, 158, 46, '#fff2b8', 0.4)
        a.disc(x + 4, 160, 8, 'oil', ol=0, shade=0, rim=0)
        a.flat(f'M{x - 26},136h52v{18 if x < 200 else 12}q-26,7 -52,0z', '#160b14')
    for s in (-1, 1):
        edge = [(220 + s * 230, -10), (220 + s * 58, -10), (220 + s * 76, 120), (220 + s * 60, 230), (220 + s * 92, 410), (220 + s * 230, 410)]
        a.form('M' + 'L'.join(f'{x},{y}' for x, y in edge[:2]) + f'Q{edge[2][0]},{edge[2][1]} {edge[3][0]},{edge[3][1]}T{edge[4][0]},{edge[4][1]}L{edge[5][0]},{edge[5][1]}z', 'red', ol=6, shade=14, rim=6)
        for k in range(3):
            x = 220 + s * (106 + k * 42)
            a.line(f'M{x},0Q{x + s * 14},150 {x - s * 4},240T{x + s * 10},400', dark('red', 0.6), 9, 0.5)
            a.line(f'M{x + 10},0Q{x + 10 + s * 14},150 {x + 10 - s * 4},240T{x + 10 + s * 10},400', light('red', 0.6), 4, 0.4)
    a.limb(((300, 420), (286, 360), (240, 322)), 46, '#3c2c48', 6)
    a.form('M262,300Q240,276 206,282Q172,286 150,300Q140,312 158,314L196,312Q170,322 168,332Q176,342 200,334Q232,346 262,336z', '#d9b48c', ol=5.6, shade=6, rim=4)


for name, draw in dict(artefact_seller_1=gentleman, artefact_seller_2=widow, artefact_seller_3=professor, artefact_seller_4=voice).items():
    seller(name, draw)


# --- the traders' hatches
@picture('collection/stall', 780, 196, **FINE)
def stall(a):
    """A hatch in the wall, and a board that says what it is about."""
    a.soft(rounded(10, 14, a.w - 20, a.h - 16, 14), 'ink', 0.6, 9)
    a.form(rounded(5, 4, a.w - 10, a.h - 14, 12), 'woodD', ol=6, shade=10, rim=6, detail=a.planks(5, 4, a.w - 10, a.h - 14, 44))
    a.form(rounded(18, 16, 184, 156, 8), '#2a1626', ol=5, shade=0, rim=0)
    a.glow(110, 90, 92, '#e0903a', 0.5, 84)
    a.form(rounded(214, 16, a.w - 232, 156, 8), '#35514c', ol=5, shade=8, rim=0)
    a.soft(rounded(220, 20, a.w - 244, 26, 8), 'ink', 0.5, 8)
    a.line(rounded(224, 26, a.w - 252, 136, 5), 'brass', 2.6, 0.6)


@picture('collection/blind', 184, 156, scale=2, density=0.62, paint=0.3)
def blind(a):
    """Closed."""
    with a.inside(rounded(0, 0, 184, 156, 8)):
        for i in range(6):
            a.box(-6, i * 25, 196, 25, 'wood' if i % 2 else light('wood', 0.08), ol=4, shade=6, rim=4)
        a.box(-6, 146, 196, 14, 'woodD', ol=4, shade=3, rim=2)
    a.disc(92, 76, 31, 'brass', ol=5, shade=6, rim=4)
    a.form('M92,60a10,10 0 0 1 7,17l5,19h-24l5,-19a10,10 0 0 1 7,-17z', 'coal', ol=0, shade=0, rim=0)


@picture('collection/cushion', 150, 70, scale=2, density=0.7, paint=0.5)
def cushion(a):
    a.form('M14,26Q75,6 136,26Q150,40 138,56Q75,68 12,56Q0,40 14,26z', 'red', ol=5, shade=8, rim=4)
    for x, y in ((12, 26), (138, 26), (10, 57), (140, 57)):
        a.disc(x, y, 7, 'brass', ol=3.6, shade=2, rim=1.5)


@picture('collection/map', 470, 150, **FINE)
def island_map(a):
    """Rolled out only for who has found everything."""
    a.soft(polygon(((20, 26), (a.w - 20, 20), (a.w - 22, 140), (24, 142))), 'ink', 0.6, 8)
    a.form(f'M24,18Q130,26 235,16T{a.w - 24},18Q{a.w - 16},72 {a.w - 26},130Q340,122 235,132T22,128Q32,72 24,18z', 'sand', ol=5, shade=12, rim=5)
    a.form(smooth([(58, 76), (74, 44), (108, 46), (126, 66), (116, 102), (82, 110)]), 'leaf', ol=4, shade=5, rim=3)
    a.line('M88,62l16,18M104,62l-16,18', 'red', 7)
    a.line('M132,84q14,16 34,10', 'red', 4, 0.8)
    for x in (18, a.w - 18):
        a.box(x - 12, 8, 24, a.h - 20, 'paper', r=11, ol=5, shade=6, rim=4)


@picture('collection/halo', 460, 460, paint=0, density=0.5)
def halo(a):
    """Turns behind what is looked at."""
    a.glow(230, 230, 150, '#fff0b8', 0.9)
    a.defs.append('<radialGradient id="ray" gradientUnits="userSpaceOnUse" cx="230" cy="230" r="226"><stop offset=".3" stop-color="#fff3c4" stop-opacity=".7"/>'
                  '<stop offset="1" stop-color="#fff3c4" stop-opacity="0"/></radialGradient>')
    for k in range(12):
        t = math.radians(30 * k)
        ends = ((230 + 226 * math.cos(t + s), 230 + 226 * math.sin(t + s)) for s in (-0.1, 0.1))
        a.raw(f'<path d="{polygon(((230, 230), *ends))}" fill="url(#ray)"/>')
