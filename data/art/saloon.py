"""Where dice and cards are played: the bar, its green table and who deals."""
import copy

from cast import PEOPLE
from clothes import bust
from faces import head, jaw_gap, lip
from kit import add, dark, ellipse, figure, light, picture, rounded, smooth
from people import HEAD_H, HEAD_W, figure_jaw
from street_houses import bottle

WIDE = dict(scale=2, density=0.5, paint=0.05, tile=True)


def frange(start, end, step):
    while start < end:
        yield start
        start += step


def hanging_lamp(a, x, y):
    a.line(f'M{x},-10V{y - 40}', 'ink', 6)
    a.line(f'M{x},-10V{y - 40}', 'brass', 2.6)
    a.glow(x, y + 60, 330, 'glass', 0.5, 260)
    a.form(f'M{x - 74},{y + 18}Q{x - 60},{y - 34} {x - 16},{y - 44}H{x + 16}Q{x + 60},{y - 34} {x + 74},{y + 18}z', 'leafD', ol=5, shade=8, rim=5)
    a.form(f'M{x - 74},{y + 12}H{x + 74}L{x + 78},{y + 24}H{x - 78}z', 'brass', ol=4, shade=3, rim=2)
    a.form(f'M{x - 26},{y + 24}H{x + 26}Q{x + 20},{y + 46} {x},{y + 46}Q{x - 20},{y + 46} {x - 26},{y + 24}z', 'glass', ol=4, shade=0, rim=3)
    a.glow(x, y + 32, 70, '#fff3c4', 0.9)


def shelf(a, x, y, w, bottles):
    a.soft(f'M{x},{y + 14}H{x + w}V{y + 40}H{x}z', 'ink', 0.5, 9)
    r = a.random
    at = x + 26
    while at < x + w - 34:
        c, s = r.choice(bottles), r.uniform(0.85, 1.12)
        kind = r.random()
        with a.at(at, y, 0, s):
            if kind < 0.72:
                size = 0.86 if kind < 0.4 else 0.72
                bottle(a, 0, -60 * size, size, c)
            elif kind < 0.88:
                a.box(-17, -36, 34, 36, 'glass', r=5, ol=3.6, shade=5, rim=3)
                a.flat('M-13,-20H13V-4H-13z', c, 0.8)
            else:
                a.disc(0, -24, 24, 'woodL', ol=4, shade=6, rim=3)
                a.line('M-23,-30H23M-23,-18H23', 'ironD', 4)
        at += r.uniform(46, 62)
    a.box(x, y - 2, w, 17, 'wood', r=3, ol=4, shade=4, rim=3)


@picture('games/saloon', 2560, 640, pivot=(0.5, 0), **WIDE)
def saloon(a):
    """Ends where the table begins. Its upper part shows on tall screens only."""
    w, h = a.w, a.h
    a.raw(f'<rect width="{w}" height="{h}" fill="{a.gradient(((0, "#3c1f24"), (0.5, "#6b3a2c"), (1, "#7d452c")))}"/>')
    for i, x in enumerate(frange(0, w, 80)):  # boards
        a.flat(f'M{x},0h80v{h}h-80z', 'woodD' if i % 2 else 'plum', 0.14)
        a.line(f'M{x},0V{h}', 'ink', 4, 0.5)
        a.line(f'M{x + 4},0V{h}', '#ffd9a0', 2, 0.12)
    a.box(-20, 452, w + 40, 230, '#5b3022', ol=5, shade=10, rim=5)  # panels below the boards
    for x in frange(20, w, 212):
        a.box(x, 480, 172, 200, '#6d3b28', r=6, ol=4.4, shade=9, rim=4)
    a.box(-20, 438, w + 40, 24, 'wood', ol=4.6, shade=5, rim=4)
    # a long mirror and its reflections
    a.soft(rounded(884, 78, 792, 340, 26), 'ink', 0.6, 14)
    a.form(rounded(880, 66, 800, 344, 26), 'brass', ol=6, shade=12, rim=7)
    a.form(rounded(904, 90, 752, 296, 14), '#7c6a62', ol=5, shade=16, rim=0, to='#4e3a40')
    with a.inside(rounded(904, 90, 752, 296, 14)):
        for x, o in ((960, 0.2), (1060, 0.1), (1420, 0.2)):
            a.flat(f'M{x},400L{x + 170},80h70L{x + 70},400z', '#fff3cf', o)
        for x in (1010, 1280, 1550):
            a.glow(x, 170, 120, 'glass', 0.75)
            a.flat(ellipse(x, 170, 22, 15), '#fff6d8', 0.85)
        a.soft('M900,400V330Q1000,290 1080,330T1260,320T1460,328T1660,312V400z', 'ink', 0.45, 10)
    for x in (880, 1680):
        a.disc(x, 66, 22, 'red', ol=5, shade=5, rim=4)
        a.disc(x, 410, 22, 'red', ol=5, shade=5, rim=4)
    a.form('M1180,70Q1196,22 1280,14Q1364,22 1380,70Q1330,52 1280,58Q1230,52 1180,70z', 'brass', ol=5, shade=7, rim=5)
    a.form('M1280,20Q1298,44 1293,56A14,13 0 0 1 1267,56Q1262,44 1280,20z', 'oil', ol=4, shade=0, rim=3)
    drinks = ('teal', 'ochre', 'red', 'leaf', 'plum', 'glass', 'water')
    for x, width in ((60, 720), (1780, 720)):
        for y in (196, 318, 436):
            shelf(a, x, y, width, drinks)
        a.box(x - 18, 76, 20, 372, 'wood', ol=4.6, shade=6, rim=4)
        a.box(x + width - 2, 76, 20, 372, 'wood', ol=4.6, shade=6, rim=4)
        a.form(f'M{x - 30},78L{x - 14},46H{x + width + 14}L{x + width + 30},78z', 'woodL', ol=5, shade=7, rim=5)
    for x in (430, 1280, 2130):
        hanging_lamp(a, x, 60 if x != 1280 else -200)
    a.flat(f'M0,0H{w}V{h}H0z', a.gradient(((0, '#2a1020', 0.55), (0.35, '#2a1020', 0.12), (0.8, '#2a1020', 0), (1, '#2a1020', 0.4))))


def felt(a, c):
    w, h, top = a.w, a.h, 52
    a.raw(f'<rect width="{w}" height="{h}" fill="{c}"/>')
    r = a.random
    for _ in range(900):
        x, y = r.random() * w, top + r.random() * (h - top)
        a.line(f'M{x:.0f},{y:.0f}l{r.uniform(6, 26):.0f},{r.uniform(-2, 2):.0f}', light(c, 0.5) if r.random() < 0.5 else dark(c, 0.7), 2, 0.1)
    a.glow(w / 2, h * 0.46, w * 0.46, '#ffe9a8', 0.3, h * 0.62)
    a.flat(f'M0,{top}H{w}V{h}H0z', a.gradient(((0, '#10251d', 0.6), (0.1, '#10251d', 0), (0.7, '#10251d', 0), (1, '#10251d', 0.5))))
    for inset, o, line in ((0, 0.75, 5), (13, 0.45, 2.4)):  # a seam of gold thread
        a.line(f'M-20,{top + 42 + inset}H{w + 20}', 'brass', line, o)
    # the padded rim on the dealer's side
    a.soft(f'M0,{top - 6}H{w}V{top + 16}H0z', 'ink', 0.7, 9)
    a.form(f'M-20,4H{w + 20}V{top}H-20z', 'wood', ol=6, shade=11, rim=7)
    a.line(f'M-20,{top - 13}H{w + 20}', 'ink', 3, 0.4)
    for x in frange(40, w, 108):
        a.disc(x, 29, 9, 'brass', ol=3.6, shade=2.5, rim=2)


add('games/table', lambda a: felt(a, '#3f6a4c'), 2560, 860, pivot=(0.5, 1), **{**WIDE, 'paint': 0})


# --- the dealer: like a portrait, but the head moves and the face shows the state of the game
ZEPHAN = PEOPLE['zephan']
BIG = dict(scale=1.9, density=0.62)


def face(**changes):
    p = copy.copy(ZEPHAN)
    for key, value in changes.items():
        setattr(p, key, value)
    return p


def dealer_head(a, p, still):
    with a.at(200, 230):
        head(a, p, still=still)
        if still:
            jaw_gap(a, p)


def dealer_lip(a):
    with a.at(200, 230):
        lip(a, ZEPHAN)


def dealer_body(a):
    with a.at(230, -62):
        bust(a, ZEPHAN)
        for s in (-1, 1):  # garters
            a.form(f'M{3 + s * 165},208L{3 + s * 124},204L{3 + s * 123},226L{3 + s * 174},232z', 'teal', ol=4.6, shade=4, rim=3)


def dealer_hands(a):
    """They lie on the edge of the table, before it; the elbows hide where the body ends."""
    skin = ZEPHAN.skin
    for s in (-1, 1):
        with a.at(230, 50, 0, s, 1):
            a.soft('M178,66Q140,78 66,78Q60,92 84,94Q150,94 182,78z', 'ink', 0.45, 3)
            a.limb(((166, 0), (176, 36), (148, 56)), 46, 'cream', 5)
            for x, y, tip_x, tip_y in ((125, 64, 118, 84), (111, 64, 102, 86), (98, 61, 87, 84), (87, 55, 74, 77)):  # the little finger first
                a.limb(((x, y), ((x + tip_x) / 2 - 2, (y + tip_y) / 2), (tip_x, tip_y)), 11, skin, 2.6)
                a.line(f'M{tip_x - 3},{tip_y + 2.5}h5', light(skin, 0.8), 3, 0.9)
            a.form('M146,40Q118,32 96,40Q78,47 79,58Q84,68 98,70Q118,77 136,74z', skin, ol=4, shade=4, rim=3)
            a.line('M95,69L98,61M108,73L110,65M122,74L123,67', 'ink', 2.6, 0.55)
            a.limb(((108, 43), (88, 47), (70, 60)), 11, skin, 3)
            a.flat('M97,43Q112,36 126,42L120,54L100,51z', skin)
            a.form('M164,33L130,38L132,77L166,80Q174,56 164,33z', 'teal', ol=4.6, shade=4, rim=3)
            a.disc(142, 66, 4, 'brass', ol=2, shade=0, rim=1)


HEAD = dict(pivot=(0.5, (HEAD_H - 340) / HEAD_H), **BIG)
add('games/zephan_head', lambda a: dealer_head(a, ZEPHAN, True), HEAD_W, HEAD_H, **HEAD)
add('games/zephan_jaw', lambda a: figure_jaw(a, ZEPHAN), HEAD_W, HEAD_H, **HEAD)
add('games/zephan_lip', dealer_lip, HEAD_W, HEAD_H, **HEAD)
add('games/zephan_gloats', lambda a: dealer_head(a, face(mouth='grin', brows='arch', lids=0.5), False), HEAD_W, HEAD_H, **HEAD)
add('games/zephan_suffers', lambda a: dealer_head(a, face(mouth='teeth', brows='worried', lids=0), False), HEAD_W, HEAD_H, **HEAD)
add('games/zephan_body', dealer_body, 460, 230, pivot=(0.5, 0), **BIG)
add('games/zephan_hands', dealer_hands, 460, 150, pivot=(0.5, 2 / 3), **BIG)
figure(
    'games/zephan',
    ('body', 'games/zephan_body', 0, 0),
    ('head', 'games/zephan_head', 0, (230 + 62 - 110) * BIG['scale']),
    ('jaw', 'games/zephan_jaw', 0, 0, 'head'),
    ('lip', 'games/zephan_lip', 0, 0, 'head'),
)


# --- objects on the table
@picture('games/slate', 700, 480, border=(345, 236, 345, 236), paint=0.5)
def slate(a):
    """Hangs on a string; what the house pays is chalked on it."""
    w, h = a.w, a.h
    a.soft(rounded(14, 24, w - 28, h - 30, 20), 'ink', 0.6, 10)
    a.form(rounded(8, 8, w - 16, h - 26, 20), 'woodL', ol=6, shade=9, rim=6)
    a.form(rounded(34, 34, w - 68, h - 78, 8), '#3b4a48', ol=5, shade=7, rim=0)
    with a.inside(rounded(34, 34, w - 68, h - 78, 8)):
        r = a.random
        for _ in range(16):
            x, y = r.random() * w, r.random() * h
            a.soft(f'M{x:.0f},{y:.0f}q80,-20 170,10q-60,26 -170,-10z', '#dfe8dc', 0.08, 10)
    a.box(w - 150, h - 46, 64, 14, '#fbf6e6', r=4, ol=3.6, shade=2, rim=1)


@picture('games/tray', 1420, 300, paint=0.6)
def tray(a):
    """Five hollows for the dice that are kept. They are round, since dice lie at any angle."""
    w, h = a.w, a.h
    a.soft(rounded(16, 30, w - 32, h - 36, 50), 'ink', 0.65, 12)
    a.form(rounded(8, 8, w - 16, h - 34, 50), 'wood', ol=7, shade=13, rim=8, detail=a.planks(8, 8, w, h, 62, nails=False))
    a.line(rounded(24, 24, w - 48, h - 66, 38), 'brass', 5, 0.85)
    for i in range(5):
        x = w / 2 + (i - 2) * 262
        a.form(rounded(x - 119, 22, 238, 238, 119), '#4a2c22', ol=6, shade=0, rim=0)
        a.soft(rounded(x - 78, 32, 156, 56, 28), 'ink', 0.55, 12)
        a.line(f'M{x - 74},222Q{x},282 {x + 74},222', '#ffe0a6', 4, 0.4)


TUBE = 'M62,44H158V700Q158,748 110,748Q62,748 62,700z'


@picture('games/tube', 220, 800, paint=0.5)
def tube(a):
    a.soft('M50,60H180V730Q180,772 118,772Q50,772 50,730z', 'ink', 0.5, 12)
    a.form(TUBE, '#cfd8c6', ol=6, shade=9, rim=0, to='#93a398')


@picture('games/tube_oil', 96, 704, paint=0)
def tube_oil(a):
    """Filled from below; as wide as the glass inside."""
    a.flat('M0,0H96V656Q96,704 48,704Q0,704 0,656z', 'oil')
    a.flat('M12,6H26V640Q26,664 38,680Q12,672 12,640z', '#8a6a52', 0.75)
    a.flat('M76,6H84V640Q84,656 80,664z', '#5f4436', 0.8)


@picture('games/tube_front', 220, 800, paint=0.5)
def tube_front(a):
    a.line(TUBE, 'ink', 7)
    a.flat('M76,60H90V690Q90,706 96,716Q76,706 76,690z', '#ffffff', 0.55)
    for i in range(1, 21):
        y = 748 - 704 * i / 21
        a.line(f'M{158 - (34 if i % 5 == 0 else 18)},{y:.0f}H156', 'cream', 7)
        a.line(f'M{158 - (34 if i % 5 == 0 else 18)},{y:.0f}H156', 'ink', 3.6)
    a.box(46, 20, 128, 34, 'brass', r=9, ol=5.4, shade=5, rim=4)
    a.box(52, 724, 116, 36, 'brass', r=12, ol=5.4, shade=5, rim=4)


@picture('games/tube_spill', 260, 330, pivot=(0.5, 0.86), paint=0.6)
def tube_spill(a):
    """It runs over."""
    a.form(
        smooth([(60, 66), (84, 20), (118, 40), (140, 8), (172, 38), (206, 30), (214, 84), (204, 170), (214, 250), (198, 300), (184, 244), (178, 130), (130, 92), (86, 120), (80, 210), (68, 250), (56, 200), (58, 120)], tension=1),
        'oil',
        ol=6,
        shade=6,
        rim=6,
    )
    for x, y, r in ((34, 40, 12), (238, 24, 14), (228, 320, 10)):
        a.disc(x, y, r, 'oil', ol=4, shade=0, rim=3)
