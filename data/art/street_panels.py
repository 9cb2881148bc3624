"""What a house shows inside: the sheet on its wall, tickets with their pictures, and the cards of those who play."""
from kit import add, picture, rounded, smooth

from street_walls import frange, gear
from ui import brass_corner, sheet_of_paper, stretch


# --- the sheet that hangs over the street
def sheet(a):
    w, h, t = a.w, a.h, 40
    a.soft(rounded(12, 22, w - 24, h - 26, 18), 'ink', 0.55, 8)
    a.form(rounded(8, 8, w - 16, h - 28, 20), 'wood', ol=5, shade=8, rim=5)
    for i, o in ((13, 0.3), (29, 0.25)):
        a.line(rounded(8 + i, 8 + i, w - 16 - 2 * i, h - 28 - 2 * i, 12), 'ink', 2.4, o)
        a.line(rounded(10 + i, 11 + i, w - 20 - 2 * i, h - 34 - 2 * i, 11), '#ffe9b0', 1.6, o)
    a.form(rounded(8 + t - 6, 8 + t - 6, w - 16 - 2 * t + 12, h - 28 - 2 * t + 12, 8), 'brass', ol=4, shade=3, rim=2)
    sheet_of_paper(a, 8 + t, 8 + t, w - 16 - 2 * t, h - 28 - 2 * t, 5, edge=44)
    for x, sx in ((4, 1), (w - 4, -1)):
        for y, sy in ((4, 1), (h - 16, -1)):
            brass_corner(a, x, y, sx, sy, 76)


stretch('town/sheet', sheet, 280, 280)


# --- the slide screen that rolls down over the sheet: a white cloth between two rods
def slide(a):
    w, h = a.w, a.h
    a.soft(rounded(26, 20, w - 52, h - 34, 4), 'ink', 0.5, 8)
    a.form(f'M22,16H{w - 22}V{h - 24}H22z', '#f7efdc', ol=4, shade=6, rim=3)
    for x in (40, w - 40):
        a.line(f'M{x},36V{h - 42}', 'ink', 2.4, 0.16)
    for y in (6, h - 38):
        a.form(rounded(6, y, w - 12, 26, 13), 'wood', ol=4.4, shade=4, rim=3)
        for x in (6, w - 36):
            a.form(rounded(x, y, 30, 26, 12), 'brass', ol=4, shade=2, rim=2)


stretch('town/slide', slide, 280, 280)


# --- a ticket with a stub for its price, 170 units wide
def outline(a, down=0, stub=True):
    x, y, w, h, tear, r = 6, 6 + down, a.w - 12, a.h - 22, a.w - 340, 13 if stub else 0
    bite = f'a{r},{r} 0 0 0 {2 * r},0'
    back = f'a{r},{r} 0 0 0 {-2 * r},0'
    return f'M{x + 12},{y}H{tear - r}{bite}H{x + w - 12}q0,12 12,12V{y + h - 12}q-12,0 -12,12H{tear + r}{back}H{x + 12}q0,-12 -12,-12V{y + 12}q12,0 12,-12z'


def ticket(a, state, stub=True):
    """Its stub is for the price; what costs nothing has none."""
    down = 5 if state == 'pressed' else 0
    x, y, w, h, tear = 6, 6 + down, a.w - 12, a.h - 22, a.w - 340
    c = dict(normal='paper', hover='#fff5da', pressed='#e2ca96', disabled='#d3c8b2')[state]
    accent = '#a39a90' if state == 'disabled' else 'red'
    d = outline(a, down, stub)
    if not down and state != 'disabled':
        with a.at(2, 9):
            a.soft(d, 'ink', 0.45, 5)
    a.form(d, c, ol=4.4, shade=5, rim=2.4, vert=True)
    if stub:
        with a.inside(d):
            a.flat(f'M{tear},0H{a.w}V{a.h}H{tear}z', accent, 0.16)
    end = tear - 22 if stub else x + w - 26
    a.line(f'M{x + 26},{y + 13}H{end}M{x + 26},{y + h - 13}H{end}M{x + 14},{y + 28}V{y + h - 28}', accent, 3.4, 0.8)
    if not stub:
        return
    for yy in frange(y + 24, y + h - 16, 17):
        a.line(f'M{tear},{yy}v7', 'ink', 4, 0.5)


def chosen(a, stub):
    d = outline(a, stub=stub)
    a.line(d, 'ink', 15)
    a.line(d, 'brass', 10)
    a.line(d, '#fff0b8', 3.4)


for name, stub in (('ticket', True), ('ticket_whole', False)):
    form = dict(border=(64, 102, 376, 102))
    for state in ('normal', 'hover', 'pressed', 'disabled'):
        add(f'town/{name}_{state}', lambda a, s=state, t=stub: ticket(a, s, t), 480, 208, paint=0.4, **form)
    add(f'town/{name}_chosen', lambda a, t=stub: chosen(a, t), 480, 208, paint=0.3, **form)


@picture('town/engraving', 1500, 420, pivot=(0.5, 0), paint=0)
def engraving(a):
    """Printed on the town's paper, as on a banknote."""
    c = '#c9a468'
    line = lambda d, w=5, o=0.9: a.line(d, c, w, o)
    for k in range(-14, 15):  # rays of light in the middle
        line(f'M{750 + k * 17},{300 - abs(k) * 5}L{750 + k * 62},{60 + abs(k) * 11}', 3, 0.35)
    line('M640,330A110,110 0 0 1 860,330', 5)
    for k in range(11):
        half = (1 - (k / 11) ** 2) ** 0.5 * 106
        line(f'M{750 - half:.0f},{330 - k * 10}H{750 + half:.0f}', 2.4, 0.5)
    for x, s in ((210, 1.15), (380, 0.8), (1110, 0.9), (1300, 1.1)):  # derricks
        with a.at(x, 372, 0, s):
            line('M-58,0L-12,-250H12L58,0M-49,-50H49M-40,-100H40M-30,-150H30M-21,-200H21M-49,-50L40,-100M49,-50L-40,-100M-40,-100L30,-150M40,-100L-30,-150M-30,-150L21,-200M30,-150L-21,-200')
            line('M-18,-250V-268H18V-250M0,-268V-300M-10,-306q10,-26 20,0q0,12 -10,12t-10,-12')
    for y, o in ((372, 0.9), (382, 0.6), (391, 0.4), (399, 0.25)):
        line(f'M60,{y}' + 'q35,-8 70,0t70,0' * 10, 4, o)
    for s in (1, -1):  # ornamental scrolls at both ends
        with a.at(750 - s * 690, 300, 0, s, 1):
            line('M0,70Q-34,10 10,-30Q54,-50 52,-8Q44,18 24,2M10,-30Q0,-90 44,-120Q80,-130 76,-98Q66,-80 52,-92', 5)


# --- cards of player and rivals; the portrait lies in the niche on the left
def card(a, frame, paper, metal):
    w, h = a.w, a.h
    a.soft(rounded(10, 18, w - 20, h - 22, 26), 'ink', 0.5, 7)
    a.form(rounded(6, 6, w - 12, h - 22, 28), frame, ol=5, shade=8, rim=6)
    a.line(rounded(17, 17, w - 34, h - 44, 19), 'ink', 2.6, 0.35)
    a.form(rounded(38, 30, 276, h - 76, 14), '#4a2c24', ol=4.4, shade=0, rim=0)
    sheet_of_paper(a, 334, 30, w - 366, h - 76, 12, paper, 26)
    a.line(f'M354,112H{w - 54}', metal, 4, 0.75)
    a.line(f'M354,118H{w - 54}', '#fff7e0', 2.4, 0.8)
    for x in (20, w - 20):
        for y in (20, h - 30):
            a.disc(x, y, 6.4, metal, ol=3, shade=1.4, rim=1)


for name, draw in (('gold', lambda a: card(a, 'brass', 'paper', 'red')), ('wood', lambda a: card(a, 'wood', 'paper', 'ochre')), ('away', lambda a: card(a, '#a0958b', '#d5cbb9', '#8d8279'))):
    add(f'town/card_{name}', draw, 800, 360, border=(420, 178, 376, 178), paint=0.45, points=dict(portrait=(-224, 8), portrait_size=(260, 270)))


# --- the scroll with inventions, which slides up behind a card
def scroll(a):
    w, h = a.w, a.h
    a.soft(f'M34,40H{w - 26}V{h}H34z', 'ink', 0.45, 7)
    a.form(f'M28,30H{w - 28}V{h + 12}H28z', 'paper', ol=4.6, shade=0, rim=0)
    for x in (40, w - 40):
        a.line(f'M{x},40V{h + 4}', 'ochre', 11, 0.22)
    for x in (16, w - 16):
        a.disc(x, 28, 14, 'brass', ol=4, shade=3, rim=2)
    a.form(rounded(20, 8, w - 40, 42, 14), 'red', ol=4.8, shade=6, rim=4, vert=True)
    a.line(f'M40,20H{w - 40}', '#ffe9b0', 3, 0.5)


add('town/scroll', scroll, 200, 160, border=(98, 78, 98, 78), paint=0.4)


def handle(a, is_open):
    """Pulls it out, and pushes it back."""
    a.soft(rounded(10, 16, 140, 82, 20), 'ink', 0.45, 5)
    a.form('M6,94V32Q6,8 34,8H126Q154,8 154,32V94z', 'red', ol=4.8, shade=6, rim=4)
    gear(a, 54, 52, 31, 'brass', 8, 'woodD')
    d = 'M104,64L122,38L140,64z' if not is_open else 'M104,40L122,66L140,40z'
    a.form(d, 'cream', ol=4, shade=2, rim=1)


add('town/scroll_handle', lambda a: handle(a, False), 160, 100, pivot=(0.5, 0), paint=0.5)
add('town/scroll_handle_open', lambda a: handle(a, True), 160, 100, pivot=(0.5, 0), paint=0.5)


# --- the slot for an invention, empty and filled
def tile(a, is_owned):
    d = rounded(7, 7, a.w - 14, a.h - 18, 14)
    if is_owned:
        with a.at(1, 6):
            a.soft(d, 'ink', 0.5, 4)
        a.form(d, 'cream', ol=4.4, shade=6, rim=4)
        a.line(rounded(14, 14, a.w - 28, a.h - 32, 9), 'brass', 3, 0.9)
        return
    a.flat(d, 'ochre', 0.16)
    # Corner mounts, as for a photograph in an album.
    for x, y, turn in ((7, 7, 0), (a.w - 7, 7, 90), (a.w - 7, a.h - 11, 180), (7, a.h - 11, 270)):
        with a.at(x, y, turn):
            a.line('M0,27V12Q0,0 12,0H27', 'woodD', 4, 0.55)


add('town/tile', lambda a: tile(a, False), 100, 100, paint=0.3)
add('town/tile_owned', lambda a: tile(a, True), 100, 100, paint=0.3)


# --- pictures on tickets
def coins(a, x, foot, count, r=26):
    for i in range(count):
        a.disc(x + (i % 2) * 3, foot - i * 12, r, 'brass', ry=r * 0.42, ol=4, shade=3, rim=2)


TICKET = dict(scale=1, paint=0.7)


@picture('ticket/loan', 190, 190, **TICKET)
def loan(a):
    """A sack, and the hand that holds its string."""
    a.form(smooth([(44, 176), (26, 130), (48, 88), (76, 68), (114, 68), (142, 88), (164, 130), (146, 176), (95, 184)]), 'sand', ol=5.4, shade=12, rim=6)
    a.form('M66,34Q80,48 95,34Q110,48 124,32L118,72H72z', 'sand', ol=5, shade=5, rim=3)
    a.box(64, 62, 62, 14, 'red', r=6, ol=4.4, shade=3, rim=2)
    a.disc(95, 128, 32, 'brass', ol=4.8, shade=5, rim=4)
    a.form('M95,106Q111,129 107,138A13,12 0 0 1 83,138Q79,129 95,106z', 'oil', ol=0, shade=0, rim=1.5)
    coins(a, 156, 176, 3, 24)


@picture('ticket/diamond', 190, 190, **TICKET)
def diamond(a):
    a.glow(95, 95, 92, '#a8e0dc', 0.7)
    a.form('M18,76L50,32H140L172,76L95,172z', '#7fc4c0', ol=5.6, shade=10, rim=5)
    for d, c in (('M50,32L66,76H18z', '#b8e4de'), ('M50,32H95L66,76z', '#9ad6d0'), ('M140,32H95L124,76z', '#c9efe8'), ('M66,76H124L95,172z', '#a4dcd6'), ('M124,76H172L95,172z', '#5fa8a8')):
        a.flat(d, c, 0.9)
    a.line('M18,76H172M50,32L66,76L95,172L124,76L140,32M66,76L95,32L124,76', 'ink', 4, 0.75)
    a.line('M58,40H84', '#ffffff', 6, 0.9)


@picture('ticket/report', 190, 190, **TICKET)
def report(a):
    with a.at(95, 95, -5):
        a.box(-66, -76, 132, 156, 'paper', r=5, ol=5.2, shade=9, rim=3)
        for i, (h, c) in enumerate(((34, 'red'), (58, 'ochre'), (46, 'teal'), (84, 'teal'))):
            a.box(-50 + i * 26, 56 - h, 19, h, c, ol=3.8, shade=3, rim=2)
        a.line('M-54,56H54', 'ink', 5)
        a.line('M-48,-2L-20,-28L6,-20L44,-56', 'ink', 8)
        a.line('M-48,-2L-20,-28L6,-20L44,-56', 'red', 4)
    a.box(72, 8, 46, 20, 'brass', r=6, ol=4.6, shade=3, rim=2)


@picture('ticket/land', 190, 190, **TICKET)
def land(a):
    """A hammer over someone's hill."""
    a.form(smooth([(12, 168), (26, 122), (74, 110), (120, 126), (168, 116), (180, 168), (95, 182)]), 'grass', ol=5, shade=9, rim=5)
    a.form('M22,176Q60,138 96,146Q140,136 172,174z', 'earth', ol=4.4, shade=6, rim=3)
    a.beam(42, 132, 42, 54, 9, 'woodD', ol=4)
    a.form('M42,56L88,66L42,84z', 'red', ol=4.6, shade=4, rim=3)
    with a.at(122, 74, 38):
        a.box(-9, 0, 18, 74, 'woodL', r=5, ol=4.8, shade=4, rim=3)
        a.box(-40, -34, 80, 40, 'wood', r=8, ol=5.2, shade=7, rim=4)
        for x in (-36, 22):
            a.box(x, -38, 14, 48, 'brass', r=4, ol=4, shade=3, rim=2)


@picture('ticket/stocks', 190, 190, **TICKET)
def stocks(a):
    for turn, c in ((-13, 'cream'), (7, 'paper')):
        with a.at(95, 96, turn):
            a.box(-76, -54, 152, 108, c, r=5, ol=5, shade=8, rim=3)
            a.line(rounded(-65, -43, 130, 86, 7), 'teal', 5)
    with a.at(95, 96, 7):
        for y, w in ((-22, 60), (-8, 76), (6, 50)):
            a.line(f'M-50,{y}h{w}', 'ink', 4, 0.45)
        a.form('M24,16L18,62L34,50L50,62L44,16z', 'red', ol=4.2, shade=3, rim=2)
        a.disc(34, 12, 21, 'red', ol=4.6, shade=4, rim=3)
        a.form('M34,0Q43,13 40,18A8,7 0 0 1 28,18Q25,13 34,0z', 'cream', ol=0, shade=0, rim=0)


@picture('ticket/tips', 190, 190, **TICKET)
def tips(a):
    """The mayor's hat, with something written in the band."""
    a.form('M48,128L56,38Q95,24 134,38L142,128Q95,146 48,128z', 'coal', ol=5.4, shade=12, rim=6)
    a.form('M49,104Q95,124 141,104L143,130Q95,148 47,130z', 'red', ol=4.6, shade=4, rim=3)
    a.form('M12,132Q95,174 178,132Q182,156 95,166Q8,156 12,132z', 'coal', ol=5.4, shade=6, rim=4)
    with a.at(124, 84, 18):
        a.box(-20, -36, 40, 58, 'paper', r=3, ol=4.4, shade=4, rim=2)
        a.line('M-10,-22H10M-10,-10H10M-10,2H4', 'ink', 3.6, 0.6)


def die(a, x, y, turn, spots, c='cream', s=1):
    with a.at(x, y, turn, s):
        a.box(-38, -38, 76, 76, c, r=15, ol=5, shade=9, rim=5)
        for px, py in spots:
            a.disc(px * 19, py * 19, 7.6, 'ink' if c == 'cream' else 'cream', ol=0, shade=0, rim=0)


@picture('ticket/dice', 190, 190, **TICKET)
def dice(a):
    die(a, 66, 116, -14, ((-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)), s=1.16)
    die(a, 132, 66, 19, ((-1, -1), (0, 0), (1, 1)), 'red')


@picture('ticket/cards', 190, 190, **TICKET)
def cards(a):
    for turn, c in ((-24, 'teal'), (0, 'paper'), (22, 'paper')):
        with a.at(95, 176, turn):
            a.box(-46, -150, 92, 132, c, r=11, ol=5, shade=7, rim=4)
            if c == 'teal':
                a.line(rounded(-35, -139, 70, 110, 6), 'cream', 4)
            elif turn:
                a.form('M0,-112Q34,-78 26,-62Q16,-52 4,-64L10,-44H-10L-4,-64Q-16,-52 -26,-62Q-34,-78 0,-112z', 'ink', ol=0, shade=0, rim=1.5)
            else:
                a.form('M0,-104Q12,-126 28,-112Q38,-94 0,-58Q-38,-94 -28,-112Q-12,-126 0,-104z', 'red', ol=4, shade=4, rim=2)


@picture('ticket/dynamite', 190, 190, **TICKET)
def dynamite(a):
    for x in (52, 96, 140):
        a.box(x - 20, 54, 40, 122, 'red', r=7, ol=5, shade=7, rim=4)
        a.disc(x, 56, 19, 'cream', ry=7, ol=3.6, shade=1, rim=1)
    a.box(26, 104, 140, 22, 'sand', ol=4.6, shade=4, rim=3)
    a.line('M96,54Q96,18 132,24Q152,28 160,16', 'ink', 9)
    a.line('M96,54Q96,18 132,24Q152,28 160,16', 'woodL', 4)
    a.glow(162, 20, 24, 'lava', 0.8)
    a.form('M164,2L170,13L182,16L171,23L166,34L159,23L148,20L159,13z', 'glass', ol=3.4, shade=0, rim=0)
