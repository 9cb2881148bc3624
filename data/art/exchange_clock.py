"""The stock exchange: its hall, and the great clock whose hand falls from the full price to nothing."""
import math

from kit import add, color, dark, ellipse, mix, picture, rounded, smooth
from street_walls import gear

FACE = 1560  # the dial's width, without its case


def point(r, degrees, x=0, y=0):
    """Degrees clockwise from the top."""
    turn = math.radians(degrees)
    return x + math.sin(turn) * r, y - math.cos(turn) * r


def spoke(r1, r2, degrees):
    (x1, y1), (x2, y2) = point(r1, degrees), point(r2, degrees)
    return f'M{x1:.1f},{y1:.1f}L{x2:.1f},{y2:.1f}'


# --- the hall
GREEN = '#2f544c'


@picture('stocks/wallpaper', 320, 400, tile=True, alone=True, density=0.7)
def wallpaper(a):
    """Oil drops between leaves, in gold on green."""
    a.raw(f'<rect x="-20" y="-20" width="360" height="440" fill="{GREEN}"/>')
    for x in (0, 80, 160, 240, 320):
        a.line(f'M{x},-20V420', dark(GREEN, 0.35), 3, 0.35)
    gold = mix('brass', GREEN, 0.45)
    for x, y in ((80, 100), (240, 300), (80, 500), (240, -100), (400, 100), (-80, 300)):
        with a.at(x, y):
            for s in (1, -1):
                a.line(f'M0,64Q{58 * s},50 {50 * s},-2Q{44 * s},-44 {14 * s},-62', gold, 5, 0.75)
                a.flat(f'M{50 * s},2Q{74 * s},-8 {72 * s},-36Q{48 * s},-30 {50 * s},2z', gold, 0.7)
                a.flat(f'M{42 * s},36Q{68 * s},40 {76 * s},18Q{54 * s},10 {42 * s},36z', gold, 0.7)
            a.flat('M0,-44Q28,-6 22,14A23,22 0 0 1 -22,14Q-28,-6 0,-44z', gold, 0.85)
            a.flat('M-8,4Q-12,18 2,22Q-18,26 -14,4z', GREEN, 0.8)
            a.flat('M0,74L9,88L0,102L-9,88z', gold, 0.8)


@picture('stocks/panelling', 480, 620, tile=True, alone=True, density=0.7)
def panelling(a):
    """The lower part of the wall, with a rail above."""
    a.raw(f'<rect x="-20" y="-20" width="520" height="660" fill="{color("woodD")}"/>')
    a.raw(a.planks(-20, 0, 520, 640, 60, vert=True, o=0.3, nails=False))
    for x in (0, 240):
        a.form(f'M{x + 34},120H{x + 206}V560H{x + 34}z', dark('wood', 0.22), ol=5, shade=10, rim=0)
        a.form(f'M{x + 54},142H{x + 186}V538H{x + 54}z', dark('wood', 0.08), ol=4, shade=0, rim=6, detail=a.planks(x + 54, 142, 132, 400, 44, vert=True, o=0.25, nails=False))
    a.form('M-30,30H510V84H-30z', 'wood', ol=5, shade=9, rim=5, vert=True)
    a.form('M-30,10H510V34H-30z', 'brass', ol=4.4, shade=4, rim=3, vert=True)
    a.line('M-30,98H510', 'ink', 8, 0.25)


@picture('stocks/lamp', 220, 420, pivot=(0.5, 0.62))
def gas_lamp(a):
    a.disc(110, 268, 46, 'woodD', ry=62, ol=5, shade=6, rim=4)
    a.disc(110, 268, 30, 'brass', ry=44, ol=4.4, shade=5, rim=3)
    a.limb(((110, 276), (108, 352), (150, 372), (176, 330), (166, 280)), 12, 'brass', 4.6)
    a.limb(((110, 276), (112, 352), (70, 372), (44, 330), (54, 280)), 12, 'brass', 4.6)
    for x in (54, 166):
        a.form(f'M{x - 24},262H{x + 24}L{x + 15},286H{x - 15}z', 'brass', ol=4.6, shade=4, rim=3)
        a.form(smooth([(x - 20, 262), (x - 36, 206), (x - 20, 150), (x + 20, 150), (x + 36, 206), (x + 20, 262)]), '#ffe7a8', ol=4.6, shade=6, rim=0, to='#f5b84e')
        a.glow(x, 214, 40, '#fffbe8', 1, 56)
        a.line(f'M{x - 22},218Q{x - 24},190 {x - 12},168', '#ffffff', 6, 0.8)


# --- the clock
@picture('stocks/clock', 1960, 1960, density=0.62, paint=0.5)
def clock(a):
    """The case with its dial."""
    with a.at(980, 980):
        a.soft(ellipse(20, 44, 930), 'ink', 0.5, 26)
        for k in range(8):  # a heavy case with brass bosses
            with a.at(*point(888, k * 45 + 22.5), k * 45 + 22.5):
                a.form(rounded(-74, -64, 148, 124, 34), 'woodD', ol=8, shade=12, rim=7)
                a.disc(0, -12, 25, 'brass', ol=6, shade=5, rim=4)
        a.disc(0, 0, 918, 'wood', ol=10, shade=26, rim=12, detail=''.join(f'<circle r="{r}" fill="none" stroke="#3a1730" stroke-opacity=".22" stroke-width="4"/>' for r in (902, 884, 866)))
        a.disc(0, 0, 846, 'brass', ol=9, shade=16, rim=10)
        a.disc(0, 0, 800, dark('brass', 0.35), ol=6, shade=0, rim=0)
        a.disc(0, 0, FACE / 2, '#f7e8c6', ol=8, shade=0, rim=0, to='#ead1a0')
        a.glow(-160, -220, 720, '#fffbea', 0.75)
        a.raw(f'<circle r="745" fill="none" stroke="{dark("sand", .3)}" stroke-opacity=".45" stroke-width="64" filter="{a.blur(18)}"/>')
        for k in range(80):
            long = 62 if k % 20 == 0 else 44 if k % 4 == 0 else 24
            a.line(spoke(748 - long, 748, k * 4.5), 'red' if k % 20 == 0 else 'ink', 15 if k % 20 == 0 else 8 if k % 4 == 0 else 5, 0.9)
        for r, w, c in ((762, 6, 'ink'), (672, 4, 'ochre'), (662, 2.4, 'ochre')):
            a.line(ellipse(0, 0, r), c, w, 0.85)
        for k in (45, 135, 225, 315):  # vines in the corners of the dial
            with a.at(*point(540, k), k):
                for s in (1, -1):
                    a.line(f'M0,40Q{60 * s},30 {88 * s},-14Q{104 * s},-52 {72 * s},-58Q{48 * s},-52 {60 * s},-30', 'ochre', 7, 0.6)
                    a.flat(f'M{40 * s},24Q{52 * s},62 {92 * s},54Q{82 * s},20 {40 * s},24z', 'ochre', 0.55)
                a.flat('M0,-52Q32,-4 25,18A25,24 0 0 1 -25,18Q-32,-4 0,-52z', 'ochre', 0.65)


@picture('stocks/works', 660, 660, density=0.62, paint=0.5)
def works(a):
    """The hole in its middle, for the cogs."""
    with a.at(330, 330):
        a.disc(0, 0, 312, 'brass', ol=8, shade=10, rim=8)
        a.disc(0, 0, 276, '#2b1a20', ol=7, shade=0, rim=0)
        a.raw(f'<circle r="252" fill="none" stroke="#000000" stroke-opacity=".35" stroke-width="56" filter="{a.blur(14)}"/>')


def cog(a, teeth, c, spokes):
    m = a.w / 2
    gear(a, m, m, m - 16, c, teeth, 'woodD')
    a.disc(m, m, m * 0.56, dark(c, 0.3), ol=4.6, shade=0, rim=0)
    for k in range(spokes):
        x, y = point(m * 0.6, k * 360 / spokes)
        a.beam(m, m, m + x, m + y, 15, c, ol=4)
    a.disc(m, m, m * 0.2, c, ol=4.6, shade=4, rim=3)
    a.disc(m, m, 7, 'red', ol=3, shade=1, rim=1)


add('stocks/cog_large', lambda a: cog(a, 16, 'brass', 5), 300, 300)
add('stocks/cog_small', lambda a: cog(a, 10, '#c9763f', 4), 190, 190)


@picture('stocks/hand', 780, 130, pivot=(60 / 780, 0.5), paint=0.4)
def hand(a):
    """Points right; it turns about its boss."""
    d = 'M40,65Q200,34 420,48Q470,30 520,48L560,50Q600,8 640,44L768,65L640,86Q600,122 560,80L520,82Q470,100 420,82Q200,96 40,65z'
    with a.at(4, 12):
        a.soft(d, 'ink', 0.45, 6)
    a.form(d, 'red', ol=6, shade=8, rim=5)
    a.line('M90,62Q240,48 410,58', '#ffd9a8', 5, 0.7)
    a.disc(470, 65, 17, 'brass', ol=5, shade=3, rim=3)
    a.disc(600, 65, 20, 'brass', ol=5, shade=3, rim=3)


@picture('stocks/price', 720, 250, paint=0.5)
def price(a):
    """The window in which the price runs, before the works."""
    a.soft(rounded(16, 26, 688, 212, 44), 'ink', 0.5, 9)
    a.form(rounded(10, 10, 700, 216, 46), 'woodD', ol=7, shade=10, rim=6)
    a.form(rounded(30, 28, 660, 178, 32), 'brass', ol=6, shade=7, rim=6)
    a.form(rounded(56, 52, 608, 130, 18), '#fbeed0', ol=6, shade=0, rim=0, vert=True, to='#ecd3a2')
    with a.inside(rounded(56, 52, 608, 130, 18)):
        a.soft('M40,40H690V74H40z', 'ink', 0.4, 8)
    for x in (43, 677):
        a.disc(x, 117, 10, 'red', ol=4, shade=2, rim=2)


# --- the mayor's counter and the clock's button
@picture('stocks/counter', 1300, 340, pivot=(0.5, 0), density=0.8)
def counter(a):
    a.soft('M20,70H1280V340H20z', 'ink', 0.5, 12)
    a.form('M50,80H1250V360H50z', 'wood', ol=7, shade=16, rim=6, detail=a.planks(50, 80, 1200, 280, 100, vert=True, o=0.3, nails=False))
    for x in (90, 1010):
        a.form(f'M{x},130H{x + 200}V350H{x}z', dark('wood', 0.25), ol=5.4, shade=9, rim=0)
        a.disc(x + 100, 240, 38, 'brass', ol=5, shade=5, rim=4)
        a.disc(x + 100, 240, 19, 'red', ol=4, shade=3, rim=2)
    a.form(rounded(14, 34, 1272, 58, 18), 'woodL', ol=7, shade=9, rim=6, detail=a.planks(14, 34, 1272, 58, 24, o=0.25, nails=False))


@picture('stocks/gavel', 330, 300, pivot=(0.94, 0.16))
def gavel(a):
    """Held at the end of its handle, it strikes to the left."""
    a.beam(318, 250, 96, 112, 24, 'woodL', ol=5.4, shade=5, rim=3)
    with a.at(96, 112, 32):
        a.form(rounded(-62, -86, 124, 172, 16), 'wood', ol=6.4, shade=12, rim=6)
        for y in (-66, 44):
            a.form(f'M-66,{y}H66V{y + 22}H-66z', 'brass', ol=5, shade=4, rim=3)
        a.line('M-38,-30V30', '#ffe9b0', 7, 0.5)


@picture('stocks/block', 220, 80, pivot=(0.5, 0))
def block(a):
    a.disc(110, 54, 100, 'woodD', ry=22, ol=5.4, shade=4, rim=3)
    a.form('M18,34H202V54H18z', 'wood', ol=0, shade=0, rim=0)
    a.disc(110, 34, 92, 'woodL', ry=20, ol=5.4, shade=4, rim=4)
