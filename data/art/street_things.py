"""What stands, hangs and waits in the streets beside the houses."""

from kit import add, dark, ellipse, light, picture, polygon, rounded, smooth
from plants import cactus
from street_houses import barrel, bottle
from street_walls import frange, lamp, stroke

FOOT = dict(pivot=(0.5, 0))


@picture('street/pointer', 190, 226, **FOOT)
def pointer(a):
    """Bobs over whoever has something to say."""
    d = 'M64,10Q95,2 126,10L130,104H176Q186,108 180,118L104,214Q95,222 86,214L10,118Q4,108 14,104H60z'
    a.line(d, 'ink', 17)
    a.form(d, 'brass', ol=5, shade=10, rim=6)
    a.form('M78,26Q95,20 112,26L116,118H154L95,194L36,118H74z', 'red', ol=4.6, shade=8, rim=5)
    a.line('M84,40L82,122', 'cream', 6, 0.6)


@picture('street/plate', 220, 92, border=(108, 44, 108, 44), paint=0.4)
def plate(a):
    """A house's name: painted board in a brass edge."""
    a.form(rounded(6, 8, 208, 78, 20), 'brass', ol=5, shade=6, rim=4)
    a.form(rounded(15, 17, 190, 60, 13), '#5d3524', ol=4, shade=5, rim=0)
    for x in (26, 194):
        a.disc(x, 47, 4.4, 'brass', ol=2.4, shade=1, rim=1)


# --- the wagon that takes players to their land
@picture('street/playwagon', 440, 400, pivot=(0.5, 0))
def playwagon(a):
    a.beam(330, 316, 438, 300, 13, 'woodD', ol=4.6)
    for x, r in ((96, 66), (306, 54)):  # the wheels on the far side
        a.wheel(x + 24, 376 - r, r, 10, 'woodD', 'ironD')
    hood = 'M24,214Q-10,66 70,44Q200,10 318,44Q378,74 350,214z'
    a.form('M40,210Q20,90 84,66Q200,40 306,66Q350,92 334,210z', '#4a2a22', ol=5, shade=0, rim=0)
    a.form(hood, 'cream', ol=5.6, shade=18, rim=7)
    with a.inside(hood):
        for x, c in ((52, 'red'), (152, 'red'), (252, 'red')):
            a.flat(f'M{x},220Q{x - 26},90 {x + 14},30H{x + 58}Q{x + 30},100 {x + 46},220z', c, 0.82)
        a.soft('M-10,220H370V150Q190,196 -10,150z', '#3a1730', 0.32, 14)
        for x in (44, 146, 246, 330):
            a.line(f'M{x},218Q{x - 24},90 {x + 14},34', 'ink', 4, 0.55)
    a.line(hood, 'ink', 5)
    a.form('M8,206H380L362,300H30z', 'teal', ol=5.6, shade=12, rim=6, detail=a.planks(8, 206, 372, 94, 24, nails=False))
    a.box(2, 198, 384, 19, 'brass', r=4, ol=4.8, shade=4, rim=3)
    a.form('M336,214H420V236H398V300H356z', 'wood', ol=5, shade=6, rim=4)
    a.disc(186, 258, 31, 'cream', ol=4.6, shade=5, rim=3)
    a.form('M186,234Q204,256 200,266A15,14 0 0 1 172,266Q168,256 186,234z', 'oil', ol=0, shade=0, rim=2)
    for x, r in ((82, 66), (296, 54)):
        a.wheel(x, 390 - r, r, 10, 'red', 'brass', 'woodD')
    a.beam(20, 232, 60, 96, 9, 'woodL', ol=4)
    a.form('M46,104L80,96L74,58Q56,50 46,66z', 'steel', ol=4.6, shade=4, rim=3)
    lamp(a, 404, 176, 0.75, 0.55)


# --- the balloon to the underground town
def balloon(a, s=1, haze=0):
    with a.at(0, 0, 0, s):
        for x in (140, 172, 228, 260):
            a.line(f'M{x},420L{200 + (x - 200) * .62},546', 'ink', 5)
        d = 'M200,10C330,10 388,110 380,212C372,310 288,372 258,430H142C112,372 28,310 20,212C12,110 70,10 200,10z'
        a.form(d, 'teal', ol=6, shade=26, rim=9)
        with a.inside(d):
            for x1, x2, c in ((-110, -54, 'cream'), (0, 58, 'cream'), (116, 178, 'cream')):
                a.form(f'M200,8C{200 + x1 * 1.8},90 {200 + x1 * 1.75},300 {200 + x1 * .42},432H{200 + x2 * .42}C{200 + x2 * 1.75},300 {200 + x2 * 1.8},90 200,8z', c, ol=4, shade=12, rim=0)
            a.soft('M400,60Q400,420 190,440H420z', '#3a1730', 0.34, 22)
            a.soft('M70,90Q110,30 190,30Q110,70 84,170z', '#fff6d8', 0.6, 9)
        a.line(d, 'ink', 6)
        a.form('M20,196Q200,262 380,196L378,250Q200,316 24,250z', 'red', ol=5, shade=8, rim=5)
        for x, y in ((80, 244), (140, 260), (200, 265), (260, 260), (320, 244)):
            a.disc(x, y, 12, 'brass', ol=4, shade=3, rim=2)
        a.box(138, 420, 124, 22, 'brass', r=7, ol=5, shade=4, rim=3)
        a.glow(200, 462, 60, 'lava', 0.8)
        a.form('M200,438Q218,462 212,478Q200,490 188,478Q182,462 200,438z', 'glass', ol=3.6, shade=3, rim=0)
        a.form('M142,538H258L246,624H154z', 'woodL', ol=5.4, shade=9, rim=5, detail=''.join(stroke(f'M140,{y}q10,8 20,0t20,0t20,0t20,0t20,0t20,0', w=4, o=0.45) for y in frange(554, 620, 15)))
        a.box(134, 530, 132, 17, 'wood', r=6, ol=5, shade=4, rim=3)
        for x in (146, 254):
            a.form(smooth([(x - 15, 612), (x - 13, 588), (x, 576), (x + 13, 588), (x + 15, 612), (x, 620)]), 'sand', ol=4.2, shade=5, rim=3)


add('underground/balloon_large', balloon, 400, 634, **FOOT)
add('underground/balloon_far', lambda a: balloon(a, 0.32), 130, 204, **FOOT)


# --- the mayor's statue
def statue(a, stage):
    bronze = '#a9743c'
    a.box(20, 330, 160, 66, 'stone', ol=5, shade=8, rim=5)
    a.box(36, 262, 128, 72, 'stone', ol=5, shade=8, rim=5)
    a.box(28, 250, 144, 18, 'stone', ol=5, shade=4, rim=3)
    a.form(rounded(62, 278, 76, 42, 6), 'brass', ol=4.4, shade=4, rim=3)
    cut = (262, 196, 92, -20)[stage]
    with a.inside(polygon(((0, cut), (60, cut + (10 if stage < 3 else 0)), (110, cut - 8), (150, cut + 6), (200, cut), (200, 258), (0, 258)))):
        for x in (78, 108):
            a.form(f'M{x - 14},252V186H{x + 18}V252z', bronze, ol=5, shade=5, rim=3)
            a.form(f'M{x - 18},252Q{x - 16},236 {x + 6},236Q{x + 28},238 {x + 28},252z', bronze, ol=5, shade=4, rim=3)
        a.limb(((136, 124), (164, 96), (184, 66)), 19, bronze, 5)
        a.form('M58,198Q42,112 78,94H118Q156,112 142,198Q100,214 58,198z', bronze, ol=5.4, shade=11, rim=6)
        a.line('M100,100V202', 'ink', 4)
        for y in (130, 154, 178):
            a.disc(107, y, 4, 'brass', ol=2.6, shade=0, rim=1)
        a.limb(((64, 120), (42, 150), (62, 176)), 19, bronze, 5)
        a.box(46, 170, 42, 15, 'brass', r=6, ol=4.4, shade=3, rim=2)
        a.disc(100, 66, 33, bronze, ol=5.2, shade=8, rim=5)
        a.form('M74,76Q100,66 126,76Q122,94 100,86Q78,94 74,76z', light(bronze, 0.25), ol=4, shade=3, rim=2)
        a.form('M58,44Q100,32 142,44L138,54Q100,44 62,54z', bronze, ol=5, shade=3, rim=3)
        a.form('M74,42L78,4Q100,-4 122,4L126,42Q100,34 74,42z', bronze, ol=5, shade=7, rim=4)
    if stage == 3:  # a pigeon on the finished statue
        a.form('M84,2Q78,-14 92,-16Q98,-26 108,-18L114,-16L107,-11Q108,2 96,4L74,6z', 'steel', ol=4, shade=4, rim=2)
    elif stage:
        for x in (26, 176):
            a.beam(x, 330, x, 120 if stage == 1 else 30, 10, 'sand', ol=4)
        a.box(8, cut + 26, 34, 13, 'woodL', ol=4, shade=3, rim=2)
        a.box(156, cut + 26, 40, 13, 'woodL', ol=4, shade=3, rim=2)
        a.beam(26, cut + 20, 64, cut - 6, 7, 'steel', ol=3.6)
    else:  # the first stage: a plinth, with a hat in the statue's place
        a.form('M70,250L74,214Q100,206 126,214L130,250z', 'coal', ol=5, shade=7, rim=4)
        a.box(54, 240, 92, 12, 'coal', r=6, ol=4.6, shade=3, rim=2)


for i in range(4):
    add(f'street/statue_{i}', lambda a, i=i: (a.raw('<g transform="translate(0,30)">'), statue(a, i), a.raw('</g>')), 204, 430, **FOOT)


# --- lamps
def post(a, kind):
    if kind == 'gushmere':
        a.beam(60, 336, 60, 92, 13, 'ironD', ol=4.6)
        a.box(40, 326, 40, 16, 'ironD', r=4, ol=4.6, shade=3, rim=2)
        a.line('M60,120Q34,120 34,142M60,120Q86,120 86,142', 'ink', 6)
    elif kind == 'vantrel':
        a.beam(60, 338, 54, 78, 17, 'woodD', ol=4.6)
        a.beam(54, 130, 84, 92, 10, 'wood', ol=4)
    else:
        a.form('M44,340Q52,200 50,96H70Q68,200 78,340z', '#c9763f', ol=4.8, shade=6, rim=4)
        for y in (150, 250):
            a.box(44, y, 34, 13, 'brass', r=4, ol=4, shade=3, rim=2)
    with a.at(60, 52):
        a.glow(0, 0, 60, 'glass', 0.6)
        a.form('M-24,-24H24L17,36H-17z', 'glass', ol=4.8, shade=5, rim=0)
        a.line('M0,-24V36', 'ink', 4)
        a.form('M-31,-20L0,-46L31,-20z', 'ironD', ol=4.6, shade=4, rim=3)
        a.box(-20, 34, 40, 11, 'ironD', ol=4, shade=2, rim=2)


for town in ('gushmere', 'vantrel', 'underground'):
    add(f'{town}/lamp', lambda a, t=town: post(a, t), 120, 344, **FOOT)


@picture('street/light', 256, 256, density=0.5, paint=0)
def light_spot(a):
    """What any lamp throws round itself."""
    a.glow(128, 128, 124, 'glass', 0.85)


@picture('street/shadow', 400, 60, density=0.5, paint=0)
def shadow(a):
    """Under what stands in the road."""
    a.soft(ellipse(200, 30, 170, 13), '#3a1730', 0.5, 7)


# --- small objects
@picture('street/barrels', 190, 170, **FOOT)
def barrels(a):
    barrel(a, 120, 122, 0.85, 'woodL')
    barrel(a, 52, 166, 1, 'wood')
    barrel(a, 138, 166, 1, 'red')


@picture('street/crates', 250, 230, **FOOT)
def crates(a):
    for x, y, w, h, c in ((6, 112, 128, 114, 'woodL'), (136, 130, 108, 96, 'wood'), (44, 20, 104, 92, 'wood')):
        a.box(x, y, w, h, c, r=3, ol=5, shade=9, rim=5, detail=a.planks(x, y, w, h, 26))
        a.beam(x + 16, y + h - 12, x + w - 16, y + 12, 13, dark(c, 0.12), ol=4)
        for px in (x + 9, x + w - 9):
            a.beam(px, y + 4, px, y + h - 4, 13, dark(c, 0.08), ol=4)
    bottle(a, 190, 92, 0.6, 'green')


@picture('street/trough', 240, 110, **FOOT)
def trough(a):
    a.form('M20,30H220L206,100H34z', 'wood', ol=5, shade=8, rim=5, detail=a.planks(20, 30, 200, 70, 22))
    a.box(12, 20, 216, 19, 'woodL', r=4, ol=4.8, shade=4, rim=3)
    a.form(ellipse(120, 28, 92, 6), 'water', ol=3.6, shade=0, rim=3)
    a.line('M70,27q20,-3 40,0', '#ffffff', 3, 0.7)


@picture('street/sign', 200, 270, **FOOT)
def sign(a):
    """Points to where the land is. Or was."""
    a.beam(100, 266, 100, 22, 17, 'woodD', ol=4.8)
    a.form('M34,40H158L186,64L158,88H34z', 'woodL', ol=5, shade=6, rim=4, detail=a.planks(34, 40, 150, 48, 16, nails=False))
    a.form('M166,104H46L18,128L46,152H166z', 'teal', ol=5, shade=6, rim=4, detail=a.planks(18, 104, 150, 48, 16, nails=False))
    a.form('M92,52Q104,66 100,73A10,9 0 0 1 84,73Q80,66 92,52z', 'oil', ol=0, shade=0, rim=1.5)
    a.line('M70,128l14,-12v24zM96,128h34', 'cream', 6)


@picture('street/plot', 330, 150, **FOOT)
def plot(a):
    """Where a house may stand one day: stakes, cord and a blank board."""
    a.form('M20,140Q60,118 160,122Q270,114 312,140z', 'earth', ol=4.6, shade=5, rim=4)
    for x in (34, 120, 214, 300):
        a.beam(x, 142, x, 92, 10, 'woodL', ol=4)
    a.line('M34,102q44,14 86,0q48,14 94,0q42,14 86,0', 'ink', 6)
    a.line('M34,102q44,14 86,0q48,14 94,0q42,14 86,0', 'cream', 3)
    a.beam(166, 130, 166, 50, 12, 'wood', ol=4.4)
    a.box(112, 18, 108, 56, 'cream', r=4, ol=4.8, shade=5, rim=3)
    a.form('M166,28Q182,46 177,55A12,11 0 0 1 155,55Q150,46 166,28z', 'oil', ol=0, shade=0, rim=1.5)
    a.beam(266, 140, 288, 60, 8, 'wood', ol=3.8)
    a.form('M276,64L300,70L306,34Q294,20 282,34z', 'steel', ol=4.4, shade=4, rim=3)


@picture('vantrel/cart', 220, 190, **FOOT)
def cart(a):
    for x, r, c in ((60, 24, 'stoneD'), (104, 32, '#8e4630'), (152, 26, 'stoneD')):
        a.disc(x, 54, r, c, ol=4.6, shade=6, rim=4)
    a.disc(128, 42, 13, '#6fb7ae', ol=4, shade=3, rim=3)
    a.form('M10,58H210L186,148H34z', 'iron', ol=5.4, shade=11, rim=6)
    a.box(4, 50, 212, 17, 'ironD', r=4, ol=4.8, shade=4, rim=3)
    a.rivets([(28 + i * 27, 80) for i in range(7)], 4)
    for x in (62, 158):
        a.wheel(x, 156, 30, 6, 'ironD', 'brass', 'coal')


@picture('vantrel/cactus', 130, 210, **FOOT)
def pot(a):
    cactus(a, 65, 160, 0.98)
    a.form('M28,144H102L92,206H38z', 'red', ol=5, shade=7, rim=4)
    a.box(22, 138, 86, 17, 'red', r=4, ol=4.6, shade=3, rim=3)


def mushroom(a, x, y, s, c):
    with a.at(x, y, 0, s):
        a.form('M-13,0Q-8,-40 -12,-66H12Q8,-40 14,0z', 'bone', ol=4.4, shade=5, rim=3)
        a.form('M-52,-56Q-48,-106 0,-110Q48,-106 52,-56Q0,-40 -52,-56z', c, ol=4.8, shade=8, rim=5)
        for px, py, r in ((-22, -78, 7), (4, -92, 8), (26, -74, 6)):
            a.disc(px, py, r, 'cream', ol=2.6, shade=1, rim=1)


@picture('underground/mushrooms', 210, 180, **FOOT)
def mushrooms(a):
    """They shine by themselves, which saves oil."""
    a.glow(104, 76, 96, '#8fd0b8', 0.6)
    for x, y, s, c in ((58, 176, 0.9, '#5fa39a'), (158, 176, 0.72, '#b98ac0'), (106, 178, 1.35, '#5fa39a')):
        mushroom(a, x, y, s, c)


# --- washing
@picture('street/track', 704, 92, scale=1)
def track(a):
    """A piece of railway, to be laid side by side: eight sleepers."""
    for x in range(8):
        a.box(24 + x * 88, 8, 40, 76, '#7d5a3c', ol=3.6, shade=3, rim=2)
    for y, w in ((18, 9), (62, 11)):
        a.box(-20, y, 744, w, 'steel', ol=4, shade=2, rim=3)


@picture('street/line', 460, 330, **FOOT)
def line(a):
    for x in (20, 440):
        a.beam(x, 326, x, 40, 13, 'woodD', ol=4.6)
        a.beam(x - 18, 60, x + 18, 60, 9, 'wood', ol=4)
    a.line('M20,60Q230,92 440,60', 'ink', 6)
    a.line('M20,60Q230,92 440,60', 'cream', 3)


def cloth(a, kind):
    a.line('M30,12V26M90,12V26', 'woodL', 9)
    if kind == 'shirt':
        a.form('M34,20H86L116,56L96,76L86,62V146H34V62L24,76L4,56z', 'cream', ol=4.8, shade=8, rim=4)
        a.line('M60,24V140', 'ink', 3, 0.5)
    elif kind == 'trousers':
        a.form('M30,20H90L98,158H68L60,70L52,158H22z', 'blue', ol=4.8, shade=7, rim=4)
        a.box(64, 100, 26, 28, 'red', ol=3.6, shade=2, rim=1)
    else:
        a.form('M24,20H96V128Q60,142 24,128z', 'red', ol=4.8, shade=8, rim=4)
        for x in (42, 66):
            a.line(f'M{x},22V132', 'cream', 9)


for kind in ('shirt', 'trousers', 'blanket'):
    add(f'street/{kind}', lambda a, k=kind: cloth(a, k), 120, 166, pivot=(0.5, 0.94))


# --- flags
def flag(a, c, sign_):
    d = 'M8,10Q50,-4 92,14T168,10L150,48L168,88Q130,104 92,88T8,88z'
    a.form(d, c, ol=5, shade=8, rim=5)
    sign_(a)


def drop(a):
    a.disc(76, 50, 26, 'cream', ol=4.2, shade=3, rim=2)
    a.form('M76,30Q91,49 87,58A12,11 0 0 1 65,58Q61,49 76,30z', 'oil', ol=0, shade=0, rim=1.5)


def flame(a):
    a.form('M76,22Q108,50 100,70Q90,84 76,82Q54,82 50,64Q46,50 62,42Q72,36 76,22z', 'lava', ol=4.4, shade=4, rim=3)


def moon(a):
    a.form('M88,24A28,28 0 1 0 96,70A32,32 0 0 1 88,24z', 'cream', ol=4.2, shade=4, rim=2)


for town, c, sign_ in (('gushmere', 'red', drop), ('vantrel', '#4f4a5c', flame), ('underground', 'teal', moon)):
    add(f'{town}/flag', lambda a, c=c, s=sign_: flag(a, c, s), 178, 104, pivot=(0.04, 0.5))


# --- the mayor's car
@picture('street/car', 520, 290, **FOOT)
def car(a):
    a.form('M150,196V72Q150,50 174,50H352Q372,50 376,70L392,196z', '#4a2a22', ol=5, shade=0, rim=0)
    a.glow(250, 130, 110, 'glass', 0.4)
    for x in (156, 262, 372):
        a.beam(x, 200, x - (4 if x > 300 else 0), 52, 11, 'ironD', ol=4.4)
    a.form('M128,62Q140,30 176,30H356Q392,32 404,62z', 'cream', ol=5.4, shade=8, rim=5)
    a.line('M140,56H396', 'red', 6)
    a.form('M30,240Q24,168 66,160L150,150V240z', 'red', ol=5.4, shade=12, rim=6)
    a.form('M146,154H392Q424,150 476,166Q496,176 490,240H146z', 'red', ol=5.4, shade=13, rim=6)
    a.line('M262,158V236M380,158V236', 'ink', 4.4)
    a.line('M158,176H370', 'brass', 6)
    a.form('M170,154Q168,112 196,108H244V154z', 'woodD', ol=4.8, shade=7, rim=4)
    a.form('M284,154Q282,112 310,108H354V154z', 'woodD', ol=4.8, shade=7, rim=4)
    a.beam(120, 152, 152, 108, 8, 'ironD', ol=3.8)
    a.disc(154, 106, 21, 'woodL', ry=8, ol=4.6, shade=2, rim=2)
    a.box(16, 168, 22, 66, 'brass', r=5, ol=4.8, shade=5, rim=4)
    a.disc(36, 146, 20, 'brass', ol=4.8, shade=5, rim=3)
    a.disc(28, 146, 12, 'glass', ol=3.6, shade=0, rim=0)
    for x in (104, 410):
        a.form(f'M{x - 78},226Q{x - 66},152 {x},152Q{x + 66},152 {x + 78},226L{x + 62},226Q{x + 50},170 {x},170Q{x - 50},170 {x - 62},226z', 'coal', ol=4.8, shade=4, rim=3)


@picture('street/car_wheel', 124, 124)
def car_wheel(a):
    a.wheel(62, 62, 56, 12, 'ironD', 'brass', 'woodD')
    a.disc(62, 25, 5, 'brass', ol=2.4, shade=1, rim=1)
