"""The houses of the three main streets. One function draws a house for every town that has it; the town lends its walls."""
from kit import add, dark, ellipse, light, polygon, rounded, smooth
from street_doors import add_doors
from street_walls import (
    TOWNS, blocks, boards, bricks, chimney, column, flower_box, frange, gear, lamp, pane, pipe, ripples, stroke, trim, upright, wall,
)  # fmt: skip


def steps(a, t, x, w, foot, count=2):
    for i in range(count):
        a.box(x - i * 12, foot - 15 * (count - i), w + i * 24, 17, t.stone, ol=4.8, shade=4, rim=3)


def roof(a, t, d, x, y, w, h, c=None, **k):
    a.form(d, c or t.lid, **{**dict(ol=5.4, shade=12, rim=5), **k}, detail=t.roof(a, x, y, w, h))


# --- town hall, 600 x 860
def hall_top(a, t):
    if t.name == 'gushmere':  # draws a clock under a dome
        a.beam(300, 4, 300, 60, 9, 'woodD')
        a.form('M236,122Q240,52 300,46Q360,52 364,122z', t.lid, ol=5.4, shade=12, rim=6, detail=''.join(stroke(f'M300,46Q{x},70 {x},122', w=3) for x in (262, 286, 314, 338)))
    elif t.name == 'vantrel':  # draws a bell that warns of ash
        for x in (244, 356):
            a.beam(x, 140, x, 52, 13, 'ironD', ol=4.4)
        a.form('M268,118Q276,112 276,90Q278,64 300,62Q322,64 324,90Q324,112 332,118z', 'brass', ol=5, shade=8, rim=5)
        a.disc(300, 122, 9, 'ironD', ol=3.6, shade=2, rim=1)
        a.form('M222,58L300,14L378,58z', t.lid, ol=5.4, shade=8, rim=5, detail=ripples(a, 222, 10, 160, 50))
    else:  # a lantern that lights the cavern
        a.glow(300, 84, 82, 'glass', 0.8)
        a.form('M246,126L256,46H344L354,126z', 'glass', ol=5.4, shade=8, rim=0)
        a.line('M286,46L282,126M314,46L318,126', 'ink', 6)
        a.flat(ellipse(300, 90, 17, 28), '#fffbe6', 0.9)
        a.form('M238,50Q300,-14 362,50z', t.lid, ol=5.4, shade=7, rim=5)
    trim(a, 222, 118, 156, 20, t.trim)


def townhall(a, t):
    hall_top(a, t)
    if t.name != 'gushmere':  # in Gushmere, the flag flies from the dome instead
        a.beam(356, 200, 434, 126, 9, 'woodD')
    wall(a, t, 238, 134, 124, 150, t.townhall)
    a.disc(300, 202, 50, t.metal, ol=5.4, shade=8, rim=5)
    a.disc(300, 202, 38, 'paper', ol=4, shade=6, rim=0)
    for k in range(12):
        with a.at(300, 202, k * 30):
            a.line('M0,-32V-26', 'ink', 4 if k % 3 == 0 else 2.4)
    a.line('M300,202L286,184M300,202L318,180', 'ink', 5)
    wall(a, t, 62, 386, 476, 440, t.townhall)
    # a gable with room for the year
    roof(a, t, 'M24,392L300,252L576,392z', 20, 250, 560, 140)
    a.form('M92,388L300,282L508,388z', light(t.townhall, 0.2), ol=4.6, shade=8, rim=0)
    a.form(rounded(206, 330, 188, 58, 24), 'paper', ol=5, shade=5, rim=0)
    a.line(rounded(206, 330, 188, 58, 24), t.metal, 5)
    trim(a, 26, 386, 548, 26, t.trim)
    for x in (112, 422):
        pane(a, x, 452, 66, 88, t.trim, True, t.glow)
        pane(a, x, 640, 66, 104, t.trim, False, t.glow)
        flower_box(a, x - 12, 756, 90) if t.name == 'gushmere' else lamp(a, x + 33, 762, 0.7, t.glow)
    for x in (80, 208, 392, 520):
        column(a, x, 420, 818, t.trim)
    steps(a, t, 52, 496, 856)


# --- bank, 500 x 660
def ingots(a, y=146):
    for x, yy in ((190, y), (250, y), (310, y), (226, y - 20), (276, y - 20)):
        a.box(x - 24, yy, 46, 20, 'brass', r=3, ol=3.8, shade=3, rim=2)


def coin(a, x, y):
    a.disc(x, y, 56, 'brass', ol=5.6, shade=10, rim=6)
    a.disc(x, y, 40, 'brass', ol=4, shade=0, rim=3)
    a.form(f'M{x},{y - 30}q24,30 20,44a21,20 0 0 1 -40,0q-4,-14 20,-44z', 'oil', ol=0, shade=0, rim=2)


def bank_top(a, t):
    if t.name == 'gushmere':  # draws a temple
        coin(a, 250, 62)
        a.form('M18,180L250,84L482,180z', t.trim, ol=5.4, shade=10, rim=5)
        a.form('M92,170L250,106L408,170z', dark(t.bank, 0.1), ol=4.4, shade=6, rim=0)
        ingots(a)
    elif t.name == 'vantrel':  # draws a fort
        battlement = 'M30,180V74H84V104H124V74H178V104H218V52H282V104H322V74H376V104H416V74H470V180z'
        a.form(battlement, t.bank, ol=5.4, shade=12, rim=6, detail=blocks(a, 30, 50, 440, 130, 36))
        coin(a, 250, 112)
        for x in (104, 396):
            a.form(f'M{x - 9},162V132Q{x},120 {x + 9},132V162z', 'glass', ol=4.4, shade=2, rim=0)
    else:  # a dome of beaten copper
        a.form('M52,180Q62,42 250,36Q438,42 448,180z', t.metal, ol=5.4, shade=16, rim=7, detail=''.join(stroke(f'M250,36Q{250 + k * 60},70 {250 + k * 66},180', w=4, o=0.4) for k in (-2, -1, 0, 1, 2)))
        a.rivets([(70 + i * 30, 168) for i in range(13)], 4.4, 'brass')
        coin(a, 250, 84)


def bank(a, t):
    wall(a, t, 46, 196, 408, 430, t.bank, blocks)
    bank_top(a, t)
    trim(a, 20, 176, 460, 28, t.trim)
    for x in (92, 346):
        pane(a, x, 240, 62, 78, t.trim, True, t.glow, bars=True)
    for x in (66, 434):
        column(a, x, 208, 622, t.trim, 42)
    for x in (112, 346):
        pane(a, x, 446, 44, 84, t.trim, False, t.glow, bars=True)
    steps(a, t, 34, 432, 656)


# --- factory, 500 x 800
def furnaces(a, t):
    """They melt what the mountain has left solid."""
    for x, h in ((104, 150), (246, 182)):
        a.form(f'M{x - 70},322Q{x - 60},{330 - h * .6} {x - 34},{322 - h}H{x + 34}Q{x + 60},{330 - h * .6} {x + 70},322z', t.sheet, ol=5.4, shade=13, rim=6, detail=bricks(a, x - 70, 322 - h, 140, h))
        a.glow(x, 322 - h, 74, 'lava', 0.9, 40)
        a.form(ellipse(x, 322 - h, 34, 10), 'lava', ol=4.4, shade=0, rim=3)
        a.form(f'M{x - 22},310V286Q{x},262 {x + 22},286V310z', 'lava', ol=4.6, shade=0, rim=0)
        a.form(f'M{x - 11},310V294Q{x},280 {x + 11},294V310z', 'glass', ol=0, shade=0, rim=0)


def boiler(a, t):
    a.box(40, 196, 300, 124, t.metal, r=56, ol=5.6, shade=16, rim=7)
    for x in (100, 184, 268):
        a.box(x, 192, 17, 132, 'brass', r=4, ol=4.4, shade=4, rim=3)
    a.disc(142, 256, 30, 'cream', ol=4.8, shade=5, rim=3)
    a.line('M142,256L158,238', 'red', 6)
    pipe(a, ((226, 196), (226, 150), (262, 130), (300, 150), (300, 210)), 22, t.metal)


def saw_roof(a, t):
    for i in range(3):
        x = 30 + i * 147
        a.form(f'M{x},322V222L{x + 147},306V322z', t.lid, ol=5.4, shade=7, rim=4)
        a.form(f'M{x + 10},308V244L{x + 72},280V308z', 'glass', ol=4.4, shade=4, rim=0)
        a.line(f'M{x + 40},258V308', 'ink', 4.4)


def factory(a, t):
    chimney(a, 408, 26, 330, 74, t.sheet if t.name != 'gushmere' else '#8e4a3a', 'coal', t.base)
    a.box(374, 120, 68, 18, t.metal, r=3, ol=4.6, shade=4, rim=3)
    wall(a, t, 44, 310, 412, 458, t.factory, bricks if t.name == 'gushmere' else t.wall)
    dict(gushmere=saw_roof, vantrel=furnaces, underground=boiler)[t.name](a, t)
    trim(a, 26, 312, 448, 22, t.metal)
    a.rivets([(x, 323) for x in range(46, 470, 30)], 4, 'brass')
    gear(a, 122, 418, 62, t.metal, 10)
    gear(a, 214, 388, 38, 'steel', 8)
    pane(a, 306, 366, 104, 76, 'ironD', False, t.glow)
    pane(a, 372, 600, 50, 84, 'ironD', False, t.glow)
    pipe(a, ((468, 768), (470, 560), (470, 470), (440, 470)), 22, t.metal)
    for y in (520, 660):
        a.box(454, y, 34, 17, 'ironD', r=3, ol=4, shade=3, rim=2)
    a.box(30, 762, 440, 34, t.stone, ol=5, shade=5, rim=4)


# --- stable, 480 x 640
STABLES = dict(
    gushmere=('M34,606V276L92,150L240,62L388,150L446,276V606z', 'M14,292L80,142L240,42L400,142L466,292'),
    vantrel=('M34,606V236L240,64L446,236V606z', 'M10,250L240,48L470,250'),
    underground=('M34,606V270Q40,62 240,58Q440,62 446,270V606z', 'M24,300Q22,42 240,42Q458,42 456,300'),
)


def stable(a, t):
    front, ridge = STABLES[t.name]
    a.form(front, t.stable, ol=5.6, shade=17, rim=6, detail=t.rough(a, 30, 60, 420, 550))
    a.line(ridge, 'ink', 40)
    a.line(ridge, t.lid if t.name != 'gushmere' else 'stoneD', 30)
    with a.at(-2, -8):
        a.line(ridge, light(t.lid if t.name != 'gushmere' else 'stoneD', 0.5), 5, 0.7)
    # loft with hay, and the hook that lifts the bales
    a.form('M164,282V180Q240,132 316,180V282z', '#4a2a22', ol=5, shade=0, rim=0)
    with a.inside('M164,282V180Q240,132 316,180V282z'):
        a.glow(240, 210, 90, 'glass', 0.5)
        a.form(smooth([(150, 290), (170, 234), (210, 214), (250, 226), (296, 216), (330, 290)]), 'sand', ol=4.6, shade=8, rim=5)
        for x in range(178, 310, 14):
            a.line(f'M{x},270l{7 if x % 4 else -8},-24', 'ochre', 4, 0.75)
    a.line('M164,282V180Q240,132 316,180V282z', 'ink', 17)
    a.line('M164,282V180Q240,132 316,180V282z', t.trim, 9)
    a.beam(240, 92, 240, 136, 13, 'woodD')
    a.line('M240,136V168q0,12 10,10', 'ink', 6)
    # horseshoe over the door
    shoe = 'M58,478Q38,426 80,412Q122,426 102,478'
    a.line(shoe, 'ink', 25)
    a.line(shoe, t.metal, 15)
    for x, y in ((53, 446), (80, 414), (107, 446)):
        a.disc(x, y, 3, 'ink', ol=0, shade=0, rim=0)
    with a.at(400, 446):  # a wagon wheel on the wall
        a.wheel(0, 0, 36, 8, 'woodL', t.metal, t.stable)
    a.box(20, 600, 440, 36, t.stone, ol=5, shade=5, rim=4)
    lamp(a, 96, 322, 0.75, 0.3 + t.glow)
    lamp(a, 384, 322, 0.75, 0.3 + t.glow)


# --- workshop, 440 x 740
def workshop(a, t):
    pipe(a, ((352, 310), (354, 130), (372, 92), (366, 46)), 25, 'ironD')
    a.form('M334,50L366,20L400,50z', 'ironD', ol=4.6, shade=4, rim=3)
    wall(a, t, 40, 296, 360, 412, t.workshop)
    if t.name == 'underground':  # draws an observatory
        wall(a, t, 62, 220, 232, 110, dark(t.workshop, 0.08))
        a.form('M46,228Q56,70 178,66Q300,70 310,228z', t.metal, ol=5.4, shade=15, rim=7, detail=''.join(stroke(f'M178,66Q{178 + k * 44},110 {178 + k * 50},228', w=4, o=0.4) for k in (-2, -1, 1, 2)))
        a.form('M156,224V74Q178,62 202,74V224z', 'woodD', ol=4.6, shade=0, rim=0)
    else:
        wall(a, t, 62, 160, 232, 170, dark(t.workshop, 0.08), t.rough)
        roof(a, t, 'M36,176L88,70L288,92L326,184z', 30, 60, 300, 130, 'red' if t.name == 'gushmere' else None)
    roof(a, t, 'M14,336L52,284H392L428,336z', 14, 284, 416, 56, 'red' if t.name == 'gushmere' else None)
    # a telescope for the search for moles
    a.beam(176, 74, 176, 48, 12, 'woodD')
    a.beam(122, 58, 240, 10, 26, t.metal, ol=5, shade=5, rim=3)
    a.beam(224, 17, 262, 2, 34, 'ironD', ol=5, shade=4, rim=3)
    if t.name != 'underground':
        pane(a, 112, 200, 56, 74, t.trim, False, t.glow)
        pane(a, 206, 200, 48, 74, t.trim, False, t.glow)
    # a large drill on the wall
    with a.at(348, 560):
        a.box(-13, -112, 26, 36, t.metal, ol=4.6, shade=4, rim=3)
        a.form('M-34,-78H34L0,92z', 'steel', ol=5.2, shade=8, rim=5, detail=''.join(stroke(f'M-40,{y}L40,{y - 20}', w=7, o=0.6) for y in range(-52, 110, 26)))
    for x, c in ((70, 'red'), (92, 'iron'), (114, 'woodL')):
        a.line(f'M{x},610V700', 'ink', 11)
        a.line(f'M{x},610V700', 'woodL', 5.4)
        a.box(x - 13, 586, 26, 26, c, r=4, ol=4, shade=3, rim=2)
    a.box(26, 700, 388, 36, t.stone, ol=5, shade=5, rim=4)
    lamp(a, 60, 400, 0.8, 0.3 + t.glow)


# --- saloon, 500 x 760
def balustrade(a, x, w, y, c, h=58):
    for px in frange(x + 16, x + w - 8, 25):
        a.box(px, y, 9, h, c, ol=3.6, shade=2, rim=1.5)
    trim(a, x, y - 10, w, 15, c)
    trim(a, x, y + h - 6, w, 15, c)


def bottle(a, x, y, s=1, c='green'):
    with a.at(x, y, 0, s):
        a.form('M-20,60V0Q-20,-16 -9,-26V-58H9V-26Q20,-16 20,0V60z', c, ol=5, shade=7, rim=4)
        a.box(-20, 6, 40, 30, 'paper', ol=3.6, shade=2, rim=0)
        a.box(-11, -70, 22, 15, 'brass', ol=3.6, shade=2, rim=1)


def barrel(a, x, foot, s=1, c='wood'):
    with a.at(x, foot, 0, s):
        a.form('M-34,0Q-46,-44 -34,-88H34Q46,-44 34,0z', c, ol=5, shade=9, rim=5, detail=a.planks(-46, -90, 92, 92, 18, vert=True, nails=False))
        for y in (-74, -22):
            a.box(-43, y, 86, 11, 'ironD', r=3, ol=3.8, shade=3, rim=2)


def saloon(a, t):
    crown = 'M52,216V118Q110,120 126,78Q250,-22 374,78Q390,120 448,118V216z'
    a.form(crown, t.saloon, ol=5.6, shade=14, rim=6, detail=t.wall(a, 40, 20, 420, 200))
    a.line('M40,118Q108,118 122,70Q250,-34 378,70Q392,118 460,118', 'ink', 25)
    a.line('M40,118Q108,118 122,70Q250,-34 378,70Q392,118 460,118', t.trim, 15)
    a.disc(250, 112, 66, 'woodD', ol=5, shade=7, rim=4)
    a.line(ellipse(250, 112, 57), t.metal, 5)
    bottle(a, 232, 116, 0.72)
    a.form('M262,98H294L288,146H268z', 'glass', ol=4.4, shade=4, rim=2)
    wall(a, t, 52, 206, 396, 520, t.saloon)
    trim(a, 34, 204, 432, 20, t.trim)
    for x in (98, 222, 346):
        pane(a, x, 250, 56, 96, t.trim, x == 222, t.glow + 0.1)
    roof(a, t, 'M14,424L44,374H456L486,424z', 14, 370, 476, 56, 'red' if t.name == 'gushmere' else None)
    balustrade(a, 30, 440, 322, t.trim)
    for x in (38, 462):
        a.box(x - 12, 420, 24, 306, t.trim, ol=5, shade=5, rim=3)
    pane(a, 84, 500, 52, 104, t.trim, False, t.glow + 0.1)
    pane(a, 366, 500, 52, 104, t.trim, False, t.glow + 0.1)
    barrel(a, 96, 722, 0.8)
    a.box(16, 720, 468, 36, 'woodL', ol=5, shade=5, rim=4, detail=boards(a, 16, 720, 468, 36, 18))


def saloon2(a, t):
    """They moved the bar and forgot the roof: parasols keep the ash out of the glasses."""
    for x, y, s, c in ((146, 150, 1.1, 'red'), (352, 132, 1.25, 'teal')):
        a.beam(x, y, x, 330, 11, 'woodD')
        with a.at(x, y, 0, s):
            a.form('M-104,22Q-84,-58 0,-74Q84,-58 104,22Q84,8 66,22Q44,6 22,22Q0,6 -22,22Q-44,6 -66,22Q-84,8 -104,22z', c, ol=5, shade=9, rim=5)
            for x1, x2 in ((-66, -22), (22, 66)):
                a.form(f'M{x1},22Q{x1 * .7},-46 0,-74Q{x2 * .7},-46 {x2},22Q{(x1 + x2) / 2},6 {x1},22z', 'cream', ol=4, shade=5, rim=3)
    for i, x in enumerate((70, 130, 190, 250, 310, 370, 430)):  # a string of lanterns
        y = 250 + (0, 17, 26, 30, 26, 17, 0)[i]
        a.glow(x, y, 44, 'glass', 0.5)
    a.line('M40,236Q250,304 460,236', 'ink', 5)
    for i, x in enumerate((70, 130, 190, 250, 310, 370, 430)):
        y = 250 + (0, 14, 22, 26, 22, 14, 0)[i]
        a.disc(x, y + 9, 13, ('red', 'glass', 'teal')[i % 3], ol=4, shade=3, rim=2)
    for x in (44, 456):
        a.beam(x, 226, x, 350, 15, 'woodD', ol=4.6)
    wall(a, t, 44, 370, 412, 356, t.saloon2)
    balustrade(a, 24, 452, 316, t.trim, 50)
    roof(a, t, 'M10,426L40,378H460L490,426z', 10, 374, 484, 56)
    with a.at(96, 482):  # a mug that steams
        a.line('M30,-14Q56,-18 52,8Q48,28 28,24', 'ink', 17)
        a.line('M30,-14Q56,-18 52,8Q48,28 28,24', 'woodL', 9)
        a.box(-32, -36, 64, 84, 'woodL', r=5, ol=5, shade=8, rim=4, detail=upright(a, -32, -36, 64, 84, 16))
        a.form(smooth([(-38, -30), (-34, -50), (-14, -58), (8, -52), (28, -56), (40, -34), (20, -26), (0, -30), (-18, -24)]), 'paper', ol=4.4, shade=4, rim=0)
    pane(a, 366, 496, 52, 96, t.trim, False, 0.4)
    barrel(a, 92, 724, 0.94, '#8c5a3c')
    barrel(a, 420, 724, 0.7, '#8c5a3c')
    a.box(16, 720, 468, 36, t.stone, ol=5, shade=5, rim=4)


def saloon3(a, t):
    """The front of a barrel in which an army could drown."""
    a.glow(250, 90, 86, 'glass', 0.7)
    a.line('M250,14V40', 'ink', 9)
    a.form('M212,58H288L276,134H224z', 'glass', ol=5.2, shade=6, rim=0)
    a.flat(ellipse(250, 96, 14, 24), '#fffbe6')
    a.form('M200,62L250,22L300,62z', t.lid, ol=5, shade=5, rim=4)
    a.box(218, 130, 64, 17, t.lid, ol=4.6, shade=3, rim=2)
    d = ellipse(250, 440, 226, 292)
    a.form(d, t.metal, ol=5.8, shade=14, rim=7)
    d = ellipse(250, 440, 204, 270)
    a.form(d, t.saloon3, ol=5, shade=20, rim=6, detail=upright(a, 40, 160, 420, 560, 46))
    for y, half in ((300, 172), (424, 202)):
        a.box(250 - half, y, half * 2, 26, 'woodL', ol=5, shade=5, rim=4)
        a.rivets([(250 - half + 20 + i * (half * 2 - 40) / 7, y + 13) for i in range(8)], 4.6)
    pane(a, 216, 206, 68, 74, t.metal, True, 0.5)
    for x in (104, 344):
        pane(a, x, 336, 52, 58, t.metal, False, 0.5)
    # sticks of dynamite
    for x, y in ((96, 560), (118, 552), (140, 560)):
        a.box(x - 11, y, 22, 74, 'red', r=4, ol=4.4, shade=4, rim=3)
        a.line(f'M{x},{y}q2,-18 12,-24', 'ink', 5)
    a.box(80, 590, 76, 12, 'cream', ol=3.8, shade=2, rim=1)
    with a.at(400, 606):  # the barrel's tap
        a.box(-10, -40, 20, 40, t.metal, ol=4.4, shade=4, rim=3)
        a.beam(-34, -42, 34, -42, 13, t.metal, ol=4.4)
        pipe(a, ((0, -6), (0, 16), (-20, 20), (-22, 40)), 17, t.metal)
    a.form('M26,756V640L90,700H410L474,640V756z', 'woodD', ol=5.4, shade=9, rim=5, detail=boards(a, 26, 640, 450, 116, 28))


# --- shed, 360 x 560
def shed(a, t):
    pipe(a, ((288, 200), (288, 110), (262, 84), (262, 40)), 25, 'ironD')
    a.form('M232,46L262,18L294,46z', 'ironD', ol=4.6, shade=4, rim=3)
    body = 'M30,530L42,182L180,106L322,170L330,530z'
    a.form(body, t.shed, ol=5.6, shade=15, rim=6, detail=ripples(a, 20, 100, 320, 430, 17))
    a.line('M12,196L180,96L350,182', 'ink', 34)
    a.line('M12,196L180,96L350,182', t.lid, 24)
    a.line('M16,186L180,88L340,168', light(t.lid, 0.6), 4, 0.7)
    # Patches of different materials.
    for x, y, w, h, c in ((52, 332, 70, 84, '#a5713f'), (252, 424, 62, 74, '#587078')):
        a.box(x, y, w, h, c, ol=4.4, shade=4, rim=2, detail=ripples(a, x, y, w, h, 13))
        a.rivets([(px, py) for px in (x + 8, x + w - 8) for py in (y + 8, y + h - 8)], 3)
    with a.at(0, -12):
        a.disc(180, 180, 44, 'woodD', ol=5, shade=6, rim=3)
        a.form('M180,142Q210,176 204,198Q192,216 180,214Q160,214 155,196Q152,180 166,172Q176,164 180,142z', 'lava', ol=4.4, shade=5, rim=3)
        a.form('M180,178Q194,194 188,206Q180,212 172,206Q166,194 180,178z', 'glass', ol=0, shade=0, rim=0)
    pane(a, 268, 280, 34, 62, 'ironD', False, 0.4)
    a.box(16, 524, 328, 32, t.stone, ol=5, shade=5, rim=4)


# --- artefact shop, 400 x 260: most of it is underground
def underground(a, t):
    hill = smooth([(4, 256), (18, 150), (70, 92), (150, 70), (236, 68), (318, 86), (378, 140), (396, 256)], tension=0.9)
    a.form(hill, t.underground, ol=5.6, shade=15, rim=6, detail=blocks(a, 0, 60, 400, 200, 40))
    a.form('M8,150Q60,60 200,56Q342,56 392,150Q372,128 350,146Q326,116 300,134Q272,108 240,126Q200,104 166,126Q132,108 108,134Q80,118 60,146Q34,130 8,150z', '#7d7a46', ol=5, shade=7, rim=5)
    with a.at(200, 46, 0, 1):  # a tusk and a skull
        for s in (-1, 1):
            a.limb(((s * 42, 14), (s * 84, 6), (s * 104, -28)), 15, 'bone', 4.4)
        a.form('M-46,-2Q-48,-40 0,-42Q48,-40 46,-2Q40,14 24,14L20,30H-20L-24,14Q-40,14 -46,-2z', 'bone', ol=5, shade=7, rim=4)
        for s in (-1, 1):
            a.disc(s * 19, -8, 11, '#4a2a2c', ry=12, ol=3.4, shade=0, rim=0)
        a.line('M-10,18V28M0,18V28M10,18V28', 'ink', 3.6)
    for x, c in ((60, 'red'), (336, 'teal')):  # vases beside the door
        a.form(f'M{x - 14},250Q{x - 40},214 {x - 14},184L{x - 18},168H{x + 18}L{x + 14},184Q{x + 40},214 {x + 14},250z', c, ol=4.8, shade=7, rim=4)
        a.line(f'M{x - 27},212H{x + 27}', 'brass', 6)
    lamp(a, 286, 142, 0.8, 0.6)


# --- waterworks, 340 x 800
def water(a, t):
    for x1, x2 in ((62, 92), (278, 248)):
        a.beam(x1, 470, x2, 296, 20, 'woodD', ol=5)
    for y1, y2 in ((452, 378), (378, 304)):
        a.beam(76, y1, 262, y2, 12, 'woodL', ol=4.4)
        a.beam(264, y1, 78, y2, 12, 'wood', ol=4.4)
    a.form('M52,300L44,112H296L288,300z', 'wood', ol=5.6, shade=17, rim=7, detail=upright(a, 40, 110, 260, 190, 28))
    for y in (136, 206, 272):
        a.box(40, y, 260, 15, 'ironD', r=4, ol=4.4, shade=4, rim=3)
    roof(a, t, 'M22,120L170,20L318,120z', 20, 16, 300, 104)
    a.disc(170, 14, 12, t.metal, ol=4.4, shade=3, rim=2)
    a.disc(170, 212, 47, 'cream', ol=5, shade=6, rim=3)
    a.form('M170,176Q200,212 194,228A24,22 0 0 1 146,228Q140,212 170,176z', 'water', ol=4.4, shade=6, rim=4)
    wall(a, t, 36, 486, 268, 282, t.water)
    roof(a, t, 'M10,500L46,436H294L330,500z', 10, 432, 320, 68)
    pipe(a, ((292, 300), (312, 330), (312, 640), (312, 700), (284, 706)), 20, t.metal)
    for y in (380, 600):
        a.box(297, y, 32, 16, 'ironD', r=3, ol=4, shade=3, rim=2)
    pane(a, 226, 610, 44, 64, t.trim, False, 0.5)
    a.form('M240,764L234,724H286L280,764z', 'woodL', ol=4.6, shade=5, rim=3)
    a.form(ellipse(260, 725, 25, 6), 'water', ol=3.4, shade=0, rim=2)
    a.box(20, 760, 300, 36, t.stone, ol=5, shade=5, rim=4)


# --- where the balloon lands, 420 x 300
def balloon(a, t):
    for x in (56, 150, 270, 364):
        a.beam(x, 292, x, 150, 20, 'woodD', ol=5)
    a.beam(60, 280, 146, 166, 11, 'wood', ol=4.4)
    a.beam(360, 280, 274, 166, 11, 'wood', ol=4.4)
    a.box(20, 120, 380, 34, 'woodL', ol=5.4, shade=7, rim=5, detail=boards(a, 20, 120, 380, 34, 17))
    for x in (34, 386):
        a.box(x - 9, 56, 18, 70, 'wood', ol=4.6, shade=4, rim=2)
        a.disc(x, 52, 12, t.metal, ol=4.4, shade=3, rim=2)
    for x in (66, 354):  # sandbags
        a.form(smooth([(x - 24, 122), (x - 26, 96), (x - 10, 84), (x, 74), (x + 10, 84), (x + 26, 96), (x + 24, 122)]), 'sand', ol=4.6, shade=6, rim=4)
        a.line(f'M{x - 10},86H{x + 10}', 'red', 6)
    with a.at(210, 226):  # the winch
        a.disc(0, 0, 48, 'woodL', ol=5, shade=8, rim=5)
        a.disc(0, 0, 30, 'sand', ol=4.4, shade=5, rim=3)
        for r in (12, 20):
            a.line(ellipse(0, 0, r), 'ink', 3, 0.6)
        a.beam(0, 0, 56, -26, 12, 'ironD', ol=4.4)
        a.disc(58, -28, 12, 'red', ol=4.4, shade=3, rim=2)
    lamp(a, 110, 164, 0.8, 0.6)
    lamp(a, 312, 164, 0.8, 0.6)


SIZES = dict(
    townhall=(600, 860), bank=(500, 660), factory=(500, 800), stable=(480, 640), workshop=(440, 740), saloon=(500, 760),
    saloon2=(500, 760), saloon3=(500, 760), shed=(360, 560), underground=(400, 260), water=(340, 800), balloon=(420, 300),
)  # fmt: skip
SHARED = ('townhall', 'bank', 'factory', 'stable', 'workshop', 'saloon')
OWN = dict(gushmere=(), vantrel=('saloon2', 'shed', 'underground'), underground=('saloon3', 'water', 'balloon'))


def half_built(a, t, draw):
    """What stands so far, in its scaffolding: the lower storey is done, above it one sees the sky through the beams."""
    w, h = a.w, a.h
    top = h * (0.5 if h > 400 else 0.4)
    edge = [(0, h)] + [(w * i / 10, top + (0, 36, 36, -6, -6, 40, 40, 12, 12, 50, 50)[i]) for i in range(11)] + [(w, h)]
    for x in frange(w * 0.14, w * 0.9, w * 0.18):
        a.beam(x, h * 0.24, x, top + 60, 15, 'woodL', ol=4.4)
    for y in (h * 0.24, h * 0.38):
        a.beam(w * 0.1, y, w * 0.9, y, 16, 'wood', ol=4.4)
    a.beam(w * 0.14, h * 0.38, w * 0.32, h * 0.24, 11, 'woodL', ol=4)
    a.beam(w * 0.86, h * 0.38, w * 0.68, h * 0.24, 11, 'woodL', ol=4)
    with a.inside(polygon(edge)):
        draw(a, t)
    a.line(polygon(edge[1:-1])[:-1], 'ink', 5)
    scaffold(a, w, h)


def scaffold(a, w, h):
    for x in (16, w * 0.5, w - 16):
        a.beam(x, h - 4, x, h * 0.14, 13, 'sand', ol=4.4)
    floors = [h * k for k in ((0.3, 0.52, 0.74) if h > 400 else (0.42,))]
    for y in floors:
        a.box(2, y, w - 4, 18, 'woodL', ol=4.6, shade=4, rim=3, detail=boards(a, 2, y, w - 4, 18, 9))
        for x in (16, w * 0.5, w - 16):
            a.line(f'M{x - 11},{y - 5}l22,14M{x + 11},{y - 5}l-22,14', 'ink', 7)
            a.line(f'M{x - 11},{y - 5}l22,14M{x + 11},{y - 5}l-22,14', 'cream', 3.4)
    a.beam(24, floors[-1], w * 0.48, floors[0] + 20, 9, 'sand', ol=4)
    # a ladder, a bucket, someone's lunch
    x, y1, y2 = w * 0.7, h - 6, floors[0] - 50
    for dx in (-20, 20):
        a.beam(x + dx - 14, y1, x + dx + 10, y2, 10, 'wood', ol=4)
    for y in frange(y2 + 20, y1 - 10, 36):
        k = (y1 - y) / (y1 - y2)
        a.beam(x - 34 + 24 * k, y, x + 6 + 24 * k, y, 8, 'woodL', ol=3.6)
    bx, by = w * 0.28, floors[0]
    a.line(f'M{bx},{by}m-16,-34q16,-34 32,0', 'ink', 4.4)
    a.form(f'M{bx - 20},{by - 36}H{bx + 20}L{bx + 14},{by}H{bx - 14}z', 'teal', ol=4.6, shade=5, rim=3)


for town, own in OWN.items():
    for name in SHARED + own:
        w, h = SIZES[name]
        draw, t = globals()[name], TOWNS[town]
        fine = 1 if town == 'gushmere' else 0.86  # the others' houses are shown smaller
        add(f'{town}/{name}', lambda a, d=draw, t=t: d(a, t), w, h, density=fine, pivot=(0.5, 0))
        add_doors(town, name)
        if town == 'gushmere' or name in own:  # in other towns, shared buildings are finished from the beginning
            add(f'{town}/{name}_built', lambda a, d=draw, t=t: half_built(a, t, d), w, h, density=0.6, pivot=(0.5, 0))
