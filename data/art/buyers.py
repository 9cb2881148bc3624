"""The two houses that buy, one at each end of the land. Their owners look out of the window; prices stand on a blank board."""

from kit import PALETTE, add, figure, rounded
from rigs import snow_on
from tanks import drop_sign, slit

W, H, FOOT = 500, 470, 24
GROUND = H - FOOT
WINDOW = (88, 206, 156, 126)  # the window from which the owner leans out: x, y, width, height
BOARD = (268, 214, 176, 92)  # the board with the price: x, y, width, height


def board(a, x, y, w, h, metal):
    a.box(x, y, w, h, 'woodD', r=10, ol=5, shade=6, rim=3)
    a.box(x + 11, y + 11, w - 22, h - 22, 'cream', r=5, ol=4, shade=5, rim=0)
    for cx in (x + 12, x + w - 12):
        for cy in (y + 12, y + h - 12):
            a.disc(cx, cy, 5, metal, ol=2.4, shade=1, rim=1)


def open_window(a, frame):
    x, y, w, h = WINDOW
    a.line(rounded(x, y, w, h, 14), 'ink', 19)
    a.line(rounded(x, y, w, h, 14), frame, 10)


def sill(a, frame, flowers):
    x, y, w, h = WINDOW
    a.box(x - 16, y + h - 8, w + 32, 18, frame, r=4, ol=4.6, shade=4, rim=3)
    if flowers:
        a.box(x - 4, y + h + 8, w + 8, 20, 'woodL', ol=4, shade=4, rim=2)
        for i in range(7):
            cx, cy = x + 8 + i * 22, y + h + 2 + (i % 2) * 5
            a.disc(cx, cy, 9, 'leaf', ol=3, shade=2, rim=1)
            a.disc(cx, cy - 4, 6, ('red', 'cream', 'brass')[i % 3], ol=2.6, shade=1, rim=1)


def socket(a, x, y, kind):
    """On the gable: an oil plaque, or the place of the disc that turns to the product now bought."""
    if kind == 'oil':
        drop_sign(a, x, y, 36)
    elif kind == 'switch':
        a.disc(x, y, 40, 'brass', ol=5, shade=4, rim=3)
        a.disc(x, y, 31, 'woodD', ol=4, shade=0, rim=0)


def left_house(a, kind, snow):
    """A trading house in blue, all columns and brass."""
    hole = slit(*WINDOW, 14)
    a.box(22, GROUND - 14, 456, 18, 'stone', ol=5, shade=5, rim=3)
    wall = f'M44,160H456V{GROUND - 12}H44z'
    a.form(wall + hole, '#5583a8', ol=5, shade=13, rim=5, detail=a.planks(44, 160, 412, GROUND - 172, 19, nails=False))
    for x in (44, 254, 436):
        a.box(x - 12, 172, 26, GROUND - 184, 'cream', ol=4.6, shade=5, rim=3)
        a.box(x - 18, 164, 38, 13, 'cream', ol=4.4, shade=2, rim=2)
        a.box(x - 18, GROUND - 26, 38, 14, 'cream', ol=4.4, shade=2, rim=2)
    # door
    a.form(f'M314,{GROUND - 12}V352Q314,330 356,328Q398,330 398,352V{GROUND - 12}z', 'woodD', ol=5, shade=6, rim=3)
    a.line(f'M356,332V{GROUND - 12}', 'ink', 4)
    for x in (347, 365):
        a.disc(x, 392, 4.4, 'brass', ol=2.4, shade=0, rim=0)
    # gable and dome
    a.form('M20,168L64,118H436L480,168z', 'teal', ol=5, shade=8, rim=4, detail=a.planks(20, 118, 460, 50, 13, nails=False))
    a.form('M136,122L250,44L364,122z', 'cream', ol=5, shade=7, rim=4)
    a.line('M120,124L250,34L380,124', 'ink', 17)
    a.line('M120,124L250,34L380,124', 'brass', 9)
    a.disc(250, 22, 13, 'brass', ol=4.6, shade=3, rim=2)
    socket(a, 250, 90, kind)
    a.box(74, 70, 34, 52, 'stone', ol=4.6, shade=5, rim=3)
    open_window(a, 'cream')
    board(a, *BOARD, 'brass')
    if snow:
        snow_on(a, 70, 118, 70, 12)
        snow_on(a, 366, 118, 66, 12)
        snow_on(a, 74, 70, 34, 9)
        a.form('M168,104L250,44L332,104Q316,88 300,92Q282,64 250,62Q218,64 204,92Q186,86 168,104z', 'snow', ol=4, shade=4, rim=0)


def right_house(a, kind, snow):
    """A factory in red with a saw-tooth roof; money lies in its walls."""
    a.box(22, GROUND - 14, 456, 18, 'stoneD', ol=5, shade=5, rim=3)
    a.box(
        400,
        30,
        44,
        158,
        '#8e4a3a',
        ol=5,
        shade=9,
        rim=4,
        detail=''.join(
            f'<path d="M400,{y}h44" stroke="{PALETTE["ink"]}" stroke-opacity=".4" stroke-width="3"/>' for y in range(50, 186, 13)
        ),
    )
    a.box(394, 22, 56, 15, 'coal', ol=4.6, shade=3, rim=2)
    bricks = ''.join(
        f'<path d="M44,{y}H456" stroke="{PALETTE["ink"]}" stroke-opacity=".26" stroke-width="2.4"/>'
        + ''.join(
            f'<path d="M{x + (13 if (y // 17) % 2 else 0)},{y}v17" stroke="{PALETTE["ink"]}" stroke-opacity=".2" stroke-width="2.2"/>'
            for x in range(48, 460, 26)
        )
        for y in range(170, GROUND, 17)
    )
    wall = f'M44,166H456V{GROUND - 12}H44z'
    a.form(wall + slit(*WINDOW, 14), '#b4553f', ol=5, shade=13, rim=5, detail=bricks)
    for i in range(3):
        x = 36 + i * 143
        a.form(f'M{x},170V86L{x + 143},160V170z', 'ironD', ol=5, shade=6, rim=3)
        a.form(f'M{x + 8},158V104L{x + 60},131V158z', 'glass', ol=4, shade=4, rim=0)
        a.line(f'M{x + 34},118V158', 'ink', 4)
        if snow:
            a.form(
                f'M{x - 2},92L{x + 142},166Q{x + 116},160 {x + 104},138Q{x + 84},134 {x + 66},116Q{x + 44},112 {x + 30},98Q{x + 12},96 {x - 2},92z',
                'snow',
                ol=4,
                shade=0,
                rim=0,
            )
    a.box(28, 164, 444, 15, 'brass', ol=4.6, shade=4, rim=3)
    a.rivets([(44 + i * 24, 171) for i in range(18)], 3, 'brass')
    a.box(
        304,
        330,
        104,
        GROUND - 342,
        'ironD',
        ol=5,
        shade=7,
        rim=3,
        detail=''.join(f'<path d="M304,{y}h104" stroke="#9aa0a0" stroke-opacity=".5" stroke-width="3"/>' for y in range(344, GROUND, 13)),
    )
    a.box(294, 320, 124, 13, 'brass', ol=4.6, shade=3, rim=2)
    socket(a, 309, 122, kind)
    open_window(a, 'brass')
    board(a, *BOARD, 'iron')
    if snow:
        snow_on(a, 394, 22, 56, 10)


def company_sill(a, side):
    sill(a, 'cream' if side == 'left' else 'brass', side == 'left')


def room(a, c):
    x, y, w, h = WINDOW
    a.flat(rounded(x - 4, y - 4, w + 8, h + 8, 12), c)
    a.glow(x + w * 0.7, y + 30, 70, 'glass', 0.6)
    a.box(x + w - 40, y + 8, 26, 34, 'brass', ol=3, shade=2, rim=1)


PLACE = dict(
    pivot=(0.5, FOOT / H),
    points=dict(
        board=(BOARD[0] + BOARD[2] / 2 - W / 2, GROUND - BOARD[1] - BOARD[3] / 2),
        board_size=(BOARD[2] - 22, BOARD[3] - 22),
        window=(WINDOW[0] + WINDOW[2] / 2 - W / 2, GROUND - WINDOW[1] - WINDOW[3] / 2),
        door=(356 - W / 2, 0),
        chimney=(422 - W / 2, GROUND),
    ),
)
HOUSES = dict(left=(left_house, '#3c4a5c', (250, 90)), right=(right_house, '#5a3a34', (309, 122)))
for side, (house, dim, hub) in HOUSES.items():
    for look, kind, snow in (('', 'switch', False), ('_snow', 'switch', True), ('_oil', 'oil', False), ('_base', None, False)):
        add(f'world/company_{side}{look}', lambda a, d=house, k=kind, s=snow: d(a, k, s), W, H, **PLACE)
    add(f'world/company_{side}_room', lambda a, c=dim: room(a, c), W, H, **PLACE)
    add(f'world/company_{side}_sill', lambda a, s=side: company_sill(a, s), W, H, **PLACE)
    wx, wy = WINDOW[0] + WINDOW[2] / 2 - W / 2, GROUND - WINDOW[1] - WINDOW[3]
    figure(
        f'world/company_{side}',
        ('room', f'world/company_{side}_room', 0, 0),
        ('house', f'world/company_{side}', 0, 0),
        ('sill', f'world/company_{side}_sill', 0, 0),
        ('body', f'people/buyer_{side}_leaning', wx, wy),
        ('head', f'people/buyer_{side}_head', wx, wy + 60),
        ('jaw', f'people/buyer_{side}_jaw', 0, 0, 'head'),
        *((('lip', 'people/buyer_right_lip', 0, 0, 'head'),) if side == 'right' else ()),
        ('product', 'world/company_product', hub[0] - W / 2, GROUND - hub[1]),
    )


def product_disc(a):
    """Half oil, half petrol: turned by half a turn when the buyer changes his mind."""
    with a.inside('M0,0H70V35H0z'):
        a.disc(35, 35, 30, 'cream', ol=4.4, shade=3, rim=0)
    with a.inside('M0,35H70V70H0z'):
        a.disc(35, 35, 30, 'ochre', ol=4.4, shade=3, rim=0)
    a.line('M6,35H64', 'ink', 4)
    a.form('M35,9Q46,22 44,27A9,8 0 0 1 26,27Q24,22 35,9z', 'oil', ol=0, shade=0, rim=1.5)
    with a.at(70, 70, 180):
        a.form('M35,9Q46,22 44,27A9,8 0 0 1 26,27Q24,22 35,9z', 'petrol', ol=2.6, shade=1.5, rim=1.5)


add('world/company_product', product_disc, 70, 70)


def inlet(a):
    """Joins the buyer's cellar to the pipes below."""
    a.box(24, 6, 40, 70, 'iron', ol=5, shade=7, rim=4)
    for y in (4, 64):
        a.box(14, y, 60, 15, 'brass', r=4, ol=4.6, shade=3, rim=2)


add('world/company_pipe', inlet, 88, 84, pivot=(0.5, 1))


def locked(a):
    """Boards nailed over a house whose rival got the deal."""
    for y1, y2 in ((40, 96), (100, 42)):
        a.beam(8, y1, 292, y2, 34, 'woodL', ol=5, shade=5, rim=3)
    for x, y in ((30, 44), (270, 92), (30, 96), (270, 46), (150, 70)):
        a.disc(x, y, 5, 'iron', ol=2.4, shade=0, rim=1)


add('world/company_locked', locked, 300, 140)
