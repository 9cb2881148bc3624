"""Dice, the cup they are shaken in, and cards."""
from kit import add, dark, ellipse, light, rounded


def cup(a):
    """Upright, leather, seen a little from above."""
    body = 'M30,44Q34,170 52,246Q58,268 120,270Q182,268 188,246Q206,170 210,44Q120,82 30,44z'
    a.form(ellipse(120, 42, 92, 30), 'coal', ol=7, shade=0, rim=0)
    a.soft(ellipse(120, 52, 62, 14), 'woodD', 0.7, 5)
    a.form(body, 'woodD', ol=7, shade=15, rim=5)
    for y, w in ((104, 82), (214, 68)):
        a.form(
            f'M{120 - w},{y}Q120,{y + 30} {120 + w},{y}L{120 + w - 3},{y + 24}Q120,{y + 54} {120 - w + 3},{y + 24}z',
            'brass', ol=5, shade=5, rim=3,
        )
    seam = dark('woodD', 0.55)
    a.line('M120,68V118M120,156V232', seam, 4, 0.8)
    for y in (76, 90, 170, 186, 202):
        a.line(f'M113,{y}L127,{y + 3}', 'sand', 3.4, 0.7)
    # the rim is drawn in front of the dark opening
    a.line('M30,44Q120,84 210,44', 'ink', 7)
    a.line('M34,52Q120,91 206,52', 'sand', 3, 0.55)


add('games/cup', cup, 240, 280, pivot=(0.5, 0.08))

PIPS = {1: 'c', 2: 'ae', 3: 'ace', 4: 'abde', 5: 'abcde', 6: 'abdefg'}
PLACES = dict(a=(38, 38), b=(82, 38), c=(60, 60), d=(38, 82), e=(82, 82), f=(38, 60), g=(82, 60))


def die(face):
    def draw(a):
        a.form(rounded(8, 8, 104, 104, 24), 'bone', ol=6, shade=9, rim=5)
        a.form(rounded(19, 18, 80, 80, 22), '#f7eed8', ol=0, shade=0, rim=3, to='#e3d3b2')  # the flat middle of the face
        for place in PIPS[face]:  # drilled: dark where the light can't reach, lit at the far edge
            x, y = PLACES[place]
            r, c = (14, 'red') if face == 1 else (9.4, 'red' if face == 4 else 'coal')
            a.flat(ellipse(x + 1.6, y + 2, r + 1.4), '#fffaf0', 0.95)
            a.disc(x, y, r, dark(c, 0.5), ol=2.2, shade=0, rim=0)
            a.flat(ellipse(x + r * 0.16, y + r * 0.2, r * 0.7), c)
            a.flat(ellipse(x + r * 0.34, y + r * 0.4, r * 0.3), light(c, 0.5), 0.9)

    return draw


for face in PIPS:
    add(f'games/die_{face}', die(face), 120, 120)


# --- cards: the game adds rank and suit to a blank card, and court cards show characters of the game
SUITS = dict(
    heart='M60,108C14,74 6,48 12,32C20,10 48,8 60,32C72,8 100,10 108,32C114,48 106,74 60,108z',
    diamond='M60,8Q78,40 104,60Q78,80 60,112Q42,80 16,60Q42,40 60,8z',
    club='M60,10A25,25 0 0 1 82,48A25,25 0 1 1 70,84Q72,100 84,110H36Q48,100 50,84A25,25 0 1 1 38,48A25,25 0 0 1 60,10z',
    spade='M60,8C72,34 108,50 108,76A25,24 0 0 1 70,88Q72,102 84,111H36Q48,102 50,88A25,24 0 0 1 12,76C12,50 48,34 60,8z',
)
for suit, path in SUITS.items():
    red = suit in ('heart', 'diamond')
    add(f'games/{suit}', lambda a, d=path, c='red' if red else 'coal': a.form(d, c, ol=4, shade=6, rim=4), 120, 120, paint=0.4)


def card_sheet(a, c):
    a.soft(rounded(10, 18, a.w - 20, a.h - 24, 36), 'ink', 0.5, 7)
    a.form(rounded(6, 6, a.w - 12, a.h - 20, 36), c, ol=5.4, shade=7, rim=4)


def card(a):
    card_sheet(a, 'paper')


def card_back(a):
    w, h = a.w, a.h - 8
    card_sheet(a, 'cream')
    a.form(rounded(28, 28, w - 56, h - 56, 20), 'teal', ol=5, shade=9, rim=0)
    with a.inside(rounded(28, 28, w - 56, h - 56, 20)):
        for k in range(-16, 24):
            a.line(f'M{k * 36},0l{h},{h}M{k * 36 + 40},0l{-h},{h}', 'cream', 2.6, 0.3)
    a.line(rounded(42, 42, w - 84, h - 84, 13), 'brass', 5)
    a.disc(w / 2, h / 2, 118, 'cream', ry=150, ol=5.4, shade=8, rim=5)
    a.line(ellipse(w / 2, h / 2, 100, 132), 'red', 5)
    with a.at(w / 2, h / 2 + 88, 0, 0.78):  # an oil fountain
        a.form('M-8,-208Q-70,-262 -88,-200Q-60,-232 -16,-184Q-30,-240 0,-258Q30,-240 16,-184Q60,-232 88,-200Q70,-262 8,-208z', 'oil', ol=4.6, shade=0, rim=3)
        for d in ('M-62,0L-13,-196H13L62,0', 'M-50,-48H50M-38,-96H38M-25,-144H25', 'M-50,-48L38,-96L-25,-144M50,-48L-38,-96L25,-144'):
            a.line(d, 'ink', 13)
            a.line(d, 'woodL', 6.5)
    for x in (66, w - 66):
        for y in (66, h - 66):
            a.disc(x, y, 13, 'red', ol=4, shade=3, rim=2)


def court(a):
    """Frames whoever is painted on the card."""
    w, h = a.w, a.h
    hole = f'M22,22V{h - 22}H{w - 22}V22z'
    a.form(f'M5,5H{w - 5}V{h - 5}H5z' + hole, 'brass', ol=4.4, shade=4, rim=3)
    a.line(f'M13,13H{w - 13}V{h - 13}H13z', 'red', 4)
    for x in (13, w - 13):
        for y in (13, h - 13):
            a.disc(x, y, 11, 'red', ol=3.6, shade=2, rim=2)


add('games/card', card, 440, 620, paint=0.35)
add('games/card_back', card_back, 440, 620, paint=0.4)
add('games/court', court, 286, 400, paint=0.4)
