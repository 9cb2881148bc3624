"""The stage below the volcano on which a mayor sells his town, with a bear for a witness."""
import math

from kit import dark, ellipse, light, picture, polygon, rounded, smooth

VELVET = '#8c2f2b'


# --- the stage
@picture('stocks/backdrop', 1800, 900, tile=True, scale=2, density=0.42, pivot=(0.5, 0), paint=0.8)
def backdrop(a):
    """Painted canvas: the volcano on a better day."""
    sky = a.gradient(((0, '#5a3550'), (0.45, '#b5583f'), (0.8, '#eaa653'), (1, '#f4cd86')))
    a.raw(f'<rect x="-20" y="-20" width="1840" height="940" fill="{sky}"/>')
    a.glow(900, 330, 620, '#ffd98a', 0.7, 400)
    for k in range(18):  # rays of light on the backdrop
        t = math.pi + (k + 0.5) * math.pi / 18
        a.flat(polygon(((900, 330), (900 + math.cos(t - 0.04) * 1500, 330 + math.sin(t - 0.04) * 1500), (900 + math.cos(t + 0.04) * 1500, 330 + math.sin(t + 0.04) * 1500))), '#ffe3a0', 0.1)
    for points, c in (
        ([(-100, 620), (0, 660), (100, 620), (280, 540), (520, 600), (720, 650), (1080, 650), (1280, 600), (1520, 540), (1700, 620), (1800, 660), (1900, 620), (1900, 960), (-100, 960)], '#84485a'),
    ):
        a.form(smooth(points), c, ol=0, shade=0, rim=5, vert=True)  # both ends have the same colour, because the picture is repeated
    a.glow(900, 380, 300, 'lava', 0.75, 200)
    for x, y, r in ((900, 330, 70), (940, 262, 92), (880, 190, 112), (960, 110, 138), (880, 20, 160)):  # smoke, lit from below
        a.soft(ellipse(x, y, r * 1.15, r * 0.8), '#7d4a58', 0.75, 14)
        a.soft(ellipse(x - r * 0.25, y + r * 0.2, r * 0.7, r * 0.42), '#f2b183', 0.5, 12)
    mountain = 'M420,960Q640,760 776,452Q786,420 812,414L846,400L884,410L926,396L966,412Q1012,418 1022,452Q1180,770 1400,960z'
    a.form(mountain, '#6b3b46', ol=6, shade=26, rim=8)
    with a.inside(mountain):
        for k in range(-6, 7):  # gullies
            if abs(k) > 1:
                a.line(f'M{900 + k * 17},{430 + abs(k) * 6}Q{900 + k * 34},600 {900 + k * 78},960', dark('#6b3b46', 0.45), 7, 0.4)
        a.form('M806,420Q850,446 900,440Q956,446 996,420L1030,380H770z', '#8e2f2a', ol=5, shade=0, rim=0)
        a.form('M816,414Q856,432 900,427Q950,432 986,414L1010,380H790z', 'lava', ol=0, shade=0, rim=0)
        for d, w in (('M812,424Q798,500 762,548T742,660T690,800', 25), ('M990,424Q1004,480 1036,530T1056,640T1110,760', 21), ('M900,430V620', 22)):
            a.line(d, '#8e2f2a', w + 13)
            a.line(d, 'lava', w)
            a.line(d, 'glass', w * 0.34)
    for x, h in ((160, 180), (1590, 210), (330, 110), (1440, 120)):
        a.limb(((x, 900), (x, 900 - h)), 34, 'leafD', 5)
        a.limb(((x, 900 - h * 0.4), (x + 56, 900 - h * 0.45), (x + 56, 900 - h * 0.75)), 22, 'leafD', 5)
        a.limb(((x, 900 - h * 0.25), (x - 48, 900 - h * 0.3), (x - 48, 900 - h * 0.6)), 20, 'leafD', 5)
    a.soft('M-20,800H1820V920H-20z', '#3a1730', 0.5, 30)


def folds(a, x, w, y, h, step, o=0.5):
    for i in range(int(w / step) + 1):
        px = x + i * step
        a.soft(f'M{px},{y}h{step * .42}v{h}h{-step * .42}z', '#2c0d1a', o, 9)
        a.soft(f'M{px + step * .6},{y}h{step * .18}v{h}h{-step * .18}z', '#ff9f7a', o * 0.5, 7)


@picture('stocks/curtain', 560, 1500, density=0.5, pivot=(0, 1))
def curtain(a):
    """The left one, drawn aside; code mirrors it."""
    d = 'M-10,-10H540Q520,330 400,620Q310,830 250,900Q330,1010 330,1480H-10z'
    a.form(d, VELVET, ol=7, shade=0, rim=0)
    with a.inside(d):
        for k in range(9):
            x = -10 + k * 66
            a.raw(f'<path d="M{x},-10Q{x * .95},420 {x * .5 + 20},880Q{x * .6},1050 {x * .62},1490" fill="none" stroke="#2c0d1a" stroke-opacity=".55" stroke-width="25" filter="{a.blur(8)}"/>')
            a.raw(f'<path d="M{x + 30},-10Q{x * .95 + 28},420 {x * .5 + 36},880Q{x * .6 + 20},1050 {x * .62 + 20},1490" fill="none" stroke="#ff9f7a" stroke-opacity=".28" stroke-width="13" filter="{a.blur(6)}"/>')
    a.line(d, 'ink', 7)
    a.line('M530,-10Q510,330 390,618Q300,826 242,896M248,912Q318,1016 318,1480', 'brass', 13)
    a.form(smooth([(-20, 868), (120, 900), (262, 872), (276, 908), (120, 952), (-20, 920)]), 'brass', ol=6, shade=7, rim=5)
    for x in (196, 228):
        a.form(f'M{x},930L{x - 18},1046H{x + 26}L{x + 12},930z', 'brass', ol=5, shade=5, rim=3)
        a.disc(x + 4, 930, 17, 'red', ol=5, shade=4, rim=3)


@picture('stocks/valance', 400, 270, tile=True, density=0.6, pivot=(0.5, 1))
def valance(a):
    """Hangs over the whole stage."""
    for x in (-200, 0, 200, 400):
        d = f'M{x},-20H{x + 200}V150Q{x + 100},262 {x},150z'
        a.form(d, VELVET, ol=6, shade=14, rim=0)
        with a.inside(d):
            folds(a, x, 200, -20, 300, 50, 0.42)
        a.line(f'M{x},150Q{x + 100},262 {x + 200},150', 'brass', 17)
        a.line(f'M{x},150Q{x + 100},262 {x + 200},150', 'ink', 3, 0.5)
        a.line(''.join(f'M{x + t * 200:.0f},{150 + 4 * 56 * t * (1 - t):.0f}v24' for t in [k / 14 for k in range(15)]), 'brass', 6)
        a.form(f'M{x - 12},-20H{x + 12}V166L{x},190L{x - 12},166z', 'brass', ol=5, shade=4, rim=3)


@picture('stocks/boards', 800, 420, tile=True, density=0.6, pivot=(0.5, 1))
def boards(a):
    """The floor of the stage, its edge, and the dark before it."""
    a.raw(f'<rect x="-20" y="-20" width="840" height="460" fill="#2a1618"/>')
    a.form('M-30,-30H830V132H-30z', '#b06f3f', ol=0, shade=0, rim=0, vert=True, to='#8a4f30', detail=a.planks(-20, -30, 840, 170, 33, o=0.5, nails=False))
    for k in range(8):
        a.line(f'M{k * 100 + 40},{16 + k % 4 * 33}v33', 'ink', 4, 0.5)
    a.form('M-30,128H830V226H-30z', 'woodD', ol=6, shade=8, rim=6, vert=True)
    a.line('M-30,152H830M-30,206H830', 'brass', 5, 0.8)
    a.soft('M-30,226H830V290H-30z', '#000000', 0.5, 16)


# --- the bear
FUR = '#7a4b31'


@picture('stocks/bear', 900, 1160, pivot=(0.5, 0), density=0.7)
def bear(a):
    """Stuffed, we hope. It stands on its hind legs with its paws up; the eyes are code's."""
    a.soft(ellipse(450, 1120, 330, 32), 'ink', 0.6, 12)
    a.form(rounded(150, 1066, 600, 76, 16), 'woodD', ol=7, shade=9, rim=6)
    for s in (1, -1):  # legs
        x = 450 + s * 128
        a.form(smooth([(x - 96, 1064), (x - 116, 940), (x - 70, 800), (x + 70, 800), (x + 116, 940), (x + 96, 1064), (x, 1078)]), dark(FUR, 0.1), ol=7, shade=18, rim=7)
        for k in (-56, -18, 20, 58):
            a.form(f'M{x + k - 11},1052Q{x + k},1040 {x + k + 11},1052L{x + k + 3},1088z', 'bone', ol=4, shade=2, rim=2)
    body = smooth([(450, 330), (640, 400), (716, 580), (704, 800), (620, 960), (450, 1000), (280, 960), (196, 800), (184, 580), (260, 400)])
    a.form(body, FUR, ol=8, shade=34, rim=10)
    with a.inside(body):
        a.soft(ellipse(440, 740, 150, 210), '#b5835a', 0.75, 34)
        for _ in range(150):
            x, y = a.random.uniform(200, 700), a.random.uniform(380, 980)
            a.line(f'M{x:.0f},{y:.0f}q{a.random.uniform(-8, 8):.0f},14 {a.random.uniform(-6, 6):.0f},30', dark(FUR, 0.5) if a.random.random() < 0.6 else light(FUR, 0.45), 4, 0.4)
    # The bear wears what is left of a mayor's sash.
    with a.inside(body):
        a.form('M200,440L290,400L716,840L650,920z', 'teal', ol=6.4, shade=9, rim=6)
        a.line('M232,456L672,900M278,420L700,852', 'brass', 7)
    a.line(body, 'ink', 8)
    a.disc(546, 716, 50, 'brass', ol=6, shade=7, rim=6)
    a.disc(546, 716, 27, 'red', ol=4.6, shade=4, rim=3)
    for s in (1, -1):  # paws in the air
        a.limb(((450 + s * 214, 500), (450 + s * 330, 470), (450 + s * 352, 330)), 118, FUR, 7)
        x, y = 450 + s * 354, 290
        a.disc(x, y, 78, FUR, ry=70, ol=7, shade=13, rim=6)
        a.disc(x, y + 16, 34, '#4a2c24', ry=26, ol=4, shade=3, rim=0)
        for k in (-50, -18, 16, 48):
            a.form(f'M{x + k - 13},{y - 40}Q{x + k - 4 + k * .16:.0f},{y - 112} {x + k + 4 + k * .3:.0f},{y - 116}Q{x + k + 12},{y - 70} {x + k + 13},{y - 40}z', 'bone', ol=4.6, shade=3, rim=3)
            a.disc(x + k, y - 34, 19, FUR, ol=4.6, shade=3, rim=3)
    for s in (1, -1):  # head
        a.disc(450 + s * 134, 152, 52, FUR, ol=7, shade=9, rim=6)
        a.disc(450 + s * 132, 158, 26, '#b06f5a', ol=4.4, shade=3, rim=0)
    a.form(smooth([(450, 110), (560, 140), (618, 236), (596, 336), (530, 404), (450, 424), (370, 404), (304, 336), (282, 236), (340, 140)]), FUR, ol=8, shade=20, rim=9)
    for s in (1, -1):
        a.disc(450 + s * 74, 232, 33, '#3d2119', ry=30, ol=4.6, shade=0, rim=0)
        a.limb(((450 + s * 112, 182), (450 + s * 76, 186), (450 + s * 38, 206)), 17, dark(FUR, 0.35), 4)
    a.form(smooth([(450, 260), (528, 290), (540, 350), (500, 380), (400, 380), (360, 350), (372, 290)]), '#b98a62', ol=6, shade=9, rim=5)
    a.form('M372,348Q450,374 528,348Q524,424 450,428Q376,424 372,348z', '#5a1c22', ol=6, shade=0, rim=0)
    for x, top, h in ((396, 354, 36), (504, 354, 36)):
        a.form(f'M{x - 13},{top}H{x + 13}L{x},{top + h}z', 'bone', ol=4, shade=2, rim=2)
    a.form('M420,412Q450,394 480,412Q466,424 450,424Q434,424 420,412z', 'rose', ol=4, shade=0, rim=2)
    a.form(smooth([(450, 258), (496, 270), (490, 302), (450, 322), (410, 302), (404, 270)]), 'coal', ol=5, shade=4, rim=4)
    a.line('M426,274Q440,266 456,268', '#ffffff', 7, 0.6)


@picture('stocks/bear_eyes', 220, 80, pivot=(0.5, 0.5), paint=0)
def bear_eyes(a):
    for s in (1, -1):
        x = 110 + s * 74
        a.glow(x, 40, 36, '#ffc44a', 0.8)
        a.flat(ellipse(x, 40, 17, 16), '#ffb83a')
        a.flat(ellipse(x, 40, 11, 10), '#fff0b0')
        a.flat(ellipse(x - s * 2, 40, 5, 9), '#3a1310')


@picture('stocks/lectern', 420, 400, pivot=(0.5, 0))
def lectern(a):
    """Behind it the mayor stands, from the belt up."""
    a.soft(ellipse(210, 384, 200, 16), 'ink', 0.5, 8)
    a.form('M70,96H350L372,388H48z', 'wood', ol=6.4, shade=16, rim=6, detail=a.planks(48, 96, 330, 300, 54, vert=True, o=0.35, nails=False))
    a.disc(210, 232, 84, 'brass', ol=6, shade=8, rim=6)
    a.disc(210, 232, 66, '#3d231f', ol=4.6, shade=0, rim=0)
    a.form(rounded(22, 46, 376, 58, 12), 'woodL', ol=6.4, shade=8, rim=5)


# --- objects in front of the stage
@picture('stocks/table_cloth', 680, 330, pivot=(0.5, 0), density=0.7)
def table_cloth(a):
    """Takes the colour of whoever stands behind it."""
    a.form('M10,4H670V322H10z', '#efe6da', ol=6.4, shade=14, rim=0)
    for x in range(20, 670, 82):
        a.soft(f'M{x},10h28v312h-28z', '#3a1730', 0.34, 10)
    a.line('M16,300H664M16,310H664', '#ffffff', 4, 0.8)


@picture('stocks/table', 720, 112, pivot=(0.5, 0), density=0.8)
def table(a):
    """Each bidder has one, with room for his money."""
    a.form('M70,20H650L704,76H16z', 'woodL', ol=6.4, shade=0, rim=5, detail=a.planks(16, 20, 690, 60, 19, o=0.35, nails=False))
    a.form('M16,76H704V104H16z', 'wood', ol=6.4, shade=6, rim=4)
