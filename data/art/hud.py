"""The HUD: button frames, their icons, and white marks that code tints."""
import math

from ground import mole_body, sticks
from kit import PALETTE, add, dark, ellipse, light, n, polygon, rounded, smooth
from ui import faded, tick

S = 160
OL = 5.5


def icon(name, **options):
    def register(draw):
        add('hud/' + name, draw, S, S, **{**dict(paint=0.8), **options})
        return draw

    return register


def frame(a, state, has_price=True):
    """A wooden tile; the lower strip holds the price, or a tick: it is bought, and there is no more of it."""
    down = 5 if state in ('pressed', 'selected') else 0
    c = {'selected': 'red', 'reached': '#a8977f'}.get(state) or faded('woodL', state)
    x, y, w, h = 8, 6 + down, 204, 196
    if not down:
        a.soft(rounded(x + 3, y + 10, w - 6, h, 22), 'ink', 0.55, 5)
    a.form(rounded(x, y + 9 - down, w, h, 22), dark('wood', 0.45), ol=5, shade=0, rim=0)
    a.form(rounded(x, y, w, h, 22), c, ol=5, shade=8, rim=4)
    inner = rounded(x + 12, y + 11, w - 24, 132 if has_price else h - 24, 12)
    paper = {'selected': ((0, '#fff3a8'), (1, '#ffb93a'))}.get(state, ((0, '#fbeecb'), (1, '#e3bf83')))
    if state == 'done':
        paper = ((0, '#f1e6c8'), (1, '#cfc59b'))
    if state in ('disabled', 'reached'):
        paper = ((0, '#d8cbb4'), (1, '#b9aa92'))
    a.raw(
        f'<path d="{inner}" fill="{a.gradient(paper)}"/>'
    )
    with a.inside(inner):
        a.raw(
            f'<path d="{inner}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="14" filter="{a.blur(5)}" transform="translate(3,4)"/>'
        )
        if state == 'hover':
            a.glow(110, 70, 90, '#fff7df', 0.8)
    a.line(inner, 'ink', 4)
    if has_price:
        a.box(x + 14, y + 149, w - 28, 37, 'woodD' if state not in ('disabled', 'reached') else '#857868', r=9, ol=3.6, shade=3, rim=1.5)
    if state == 'selected':
        a.line(rounded(x + 7, y + 7, w - 14, h - 14, 17), '#ffd76a', 7)
    if state == 'done':
        tick(a, x + w / 2, y + 166, 17, 'teal', 11)
    if state == 'reached':
        a.line(f'M{x + 26},{y + 26}L{x + w - 26},{y + 130}', 'ink', 13)
        a.line(f'M{x + 26},{y + 26}L{x + w - 26},{y + 130}', 'red', 7)


for state in ('normal', 'hover', 'pressed', 'selected', 'disabled', 'reached', 'done'):
    add('hud/button_' + state, lambda a, s=state: frame(a, s), 220, 216, paint=0.6)
for state in ('normal', 'hover', 'pressed', 'selected', 'disabled'):
    add('hud/tool_' + state, lambda a, s=state: frame(a, s, False), 220, 216, paint=0.6)


def leaf(a):
    """The date stands on it: the top leaf of a calendar, on two rings."""
    a.soft(rounded(10, 30, a.w - 18, a.h - 38, 10), 'ink', 0.5, 5)
    for y, c in ((18, '#d9bf8c'), (10, 'paper')):
        a.form(rounded(6, y, a.w - 12, a.h - 28, 10), c, ol=4, shade=0, rim=0, vert=True, to='#e3c793')
    with a.inside(rounded(6, 10, a.w - 12, a.h - 28, 10)):
        a.form(f'M0,0H{a.w}V46H0z', 'red', ol=4, shade=3, rim=0, vert=True)
    a.line(rounded(6, 10, a.w - 12, a.h - 28, 10), 'ink', 4)
    for x in (36, a.w - 36):
        a.disc(x, 33, 7, 'woodD', ol=0, shade=0, rim=0)
        a.form(rounded(x - 5, 2, 10, 32, 5), 'steel', ol=3.4, shade=2, rim=1.5)


add('hud/leaf', leaf, 160, 160, paint=0.4, border=(58, 60, 58, 40))


# --- things to buy
@icon('rig')
def rig(a):
    for x1, x2 in ((34, 68), (126, 92)):
        a.beam(x1, 134, x2, 34, 12, 'woodL', ol=OL, shade=3, rim=2)
    for y, w in ((108, 35), (82, 27), (56, 18)):
        a.beam(80 - w, y, 80 + w, y, 8, 'wood', ol=4)
    a.line('M44,106L100,82M116,106L60,82M60,80L94,58M100,80L66,58', 'ink', 9)
    a.line('M44,106L100,82M116,106L60,82M60,80L94,58M100,80L66,58', 'wood', 4)
    a.disc(80, 24, 15, 'iron', ol=OL, shade=3, rim=2)
    a.disc(80, 24, 4, 'brass', ol=2, shade=0, rim=0)
    a.box(16, 130, 128, 17, 'wood', r=3, ol=OL, shade=4, rim=2.5)
    a.form('M80,92Q98,116 94,126A15,13 0 0 1 66,126Q62,116 80,92z', 'oil', ol=4, shade=0, rim=3)


def tank_icon(a, x, w, top, c, roof='teal', ol=OL):
    a.form(
        f'M{x},{top}V138Q{x + w / 2},152 {x + w},138V{top}z',
        c,
        ol=ol,
        shade=8,
        rim=4,
        detail=''.join(
            f'<path d="M{x},{y}Q{x + w / 2},{y + 13} {x + w},{y}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".45" stroke-width="4"/>'
            for y in range(top + 26, 136, 26)
        ),
    )
    a.form(
        f'M{x - 8},{top + 5}Q{x + 6},{top - 26} {x + w / 2},{top - 30}Q{x + w - 6},{top - 26} {x + w + 8},{top + 5}Q{x + w / 2},{top + 18} {x - 8},{top + 5}z',
        roof,
        ol=ol,
        shade=5,
        rim=3,
    )


@icon('silo')
def silo(a):
    tank_icon(a, 34, 92, 56, 'red')
    a.disc(80, 98, 21, 'cream', ol=4, shade=3, rim=0)
    a.form('M80,82Q94,100 91,107A11,10 0 0 1 69,107Q66,100 80,82z', 'oil', ol=0, shade=0, rim=2)


@icon('super_silo')
def super_silo(a):
    tank_icon(a, 20, 48, 50, 'red', ol=5)
    tank_icon(a, 92, 48, 50, 'red', ol=5)
    tank_icon(a, 50, 60, 78, 'woodL', 'brass', ol=5)


@icon('refinery')
def refinery(a):
    a.box(62, 34, 34, 104, 'teal', r=4, ol=OL, shade=6, rim=3)
    a.form('M56,38Q60,14 79,14Q98,14 102,38z', 'brass', ol=OL, shade=3, rim=2)
    a.limb(((92, 52), (122, 50), (126, 78)), 9, 'brass', 4)
    a.form('M12,140V92Q32,74 52,92V140z', 'red', ol=OL, shade=6, rim=3)
    a.form('M106,140V88Q127,70 148,88V140z', 'ochre', ol=OL, shade=6, rim=3)
    a.box(54, 104, 50, 38, 'stoneD', r=6, ol=OL, shade=4, rim=2)
    a.form('M64,140Q58,120 78,110Q82,122 86,118Q100,128 94,140z', 'lava', ol=3.4, shade=0, rim=2)


def wagon_icon(a, c='woodL'):
    a.form('M16,46Q6,74 16,102H128Q138,74 128,46z', c, ol=OL, shade=9, rim=4, detail=a.planks(8, 46, 130, 56, 14, nails=False))
    for x in (34, 102):
        a.box(x, 44, 9, 60, 'iron', ol=3.4, shade=2, rim=1.5)
    a.box(62, 34, 24, 14, 'iron', r=3, ol=4.6, shade=2, rim=1.5)
    a.box(8, 100, 146, 12, 'wood', r=2, ol=5, shade=3, rim=2)
    a.wheel(42, 122, 24, 8)
    a.wheel(110, 122, 24, 8)


icon('wagon')(wagon_icon)


def up_arrow(a, x, y, s=0.86, c='teal'):
    with a.at(x, y, 0, s):
        a.form('M0,-30L30,2H13V28H-13V2H-30z', c, ol=6, shade=4, rim=3)


@icon('wagon_upgrade')
def wagon_upgrade(a):
    with a.at(0, 22, 0, 0.84):
        wagon_icon(a, 'red')
    up_arrow(a, 122, 46)


@icon('dowser')
def dowser(a):
    """A forked twig that dips towards a drop."""
    a.limb(((80, 92), (80, 58), (80, 44)), 13, 'woodL', 5)
    a.limb(((76, 60), (56, 38), (26, 24)), 12, 'woodL', 5)
    a.limb(((84, 60), (104, 38), (134, 24)), 12, 'woodL', 5)
    for x, s in ((30, 1), (130, -1)):
        a.form(
            f'M{x - 18 * s},12Q{x + 6 * s},6 {x + 16 * s},22Q{x + 14 * s},42 {x - 8 * s},42Q{x - 22 * s},32 {x - 18 * s},12z',
            'skin',
            ol=5,
            shade=4,
            rim=2.5,
        )
    a.form('M80,100Q102,126 98,136A19,16 0 0 1 62,136Q58,126 80,100z', 'oil', ol=5, shade=0, rim=4)
    a.line('M44,112Q36,124 42,138M116,112Q124,124 118,138', 'ink', 7)
    a.line('M44,112Q36,124 42,138M116,112Q124,124 118,138', 'teal', 3.4)


for load in ('', '_diamond', '_water'):

    def mole(a, l=load[1:]):
        with a.at(4, 28, 0, 0.9):
            mole_body(a, l)

    icon('mole' + load)(mole)


@icon('dynamite')
def dynamite(a):
    with a.at(70, 92, -36, 1.75):
        sticks(a)
    a.glow(126, 26, 22, 'glass', 0.9)
    a.form(
        polygon(
            [
                (126 + math.cos(i * math.pi / 6) * (20 if i % 2 else 8), 26 + math.sin(i * math.pi / 6) * (20 if i % 2 else 8))
                for i in range(12)
            ]
        ),
        'glass',
        ol=3.4,
        shade=0,
        rim=0,
    )


@icon('scanner')
def scanner(a):
    """Its beam goes round on a screen, and what lies below lights up."""
    a.form('M34,152L52,118H108L126,152z', 'wood', ol=OL, shade=5, rim=3)
    a.disc(80, 72, 66, 'brass', ol=OL, shade=7, rim=4)
    a.disc(80, 72, 51, '#1f5a55', ol=4.6, shade=0, rim=0)
    with a.inside(ellipse(80, 72, 50)):
        a.flat('M80,72L62,10L124,24z', '#9fe8c4', 0.35)
        a.flat('M80,72L98,14L124,24z', '#9fe8c4', 0.4)
        for r in (17, 34):
            a.line(ellipse(80, 72, r), '#9fe8c4', 3.4, 0.8)
        a.line('M80,72L118,32', '#e6ffe9', 5.5)
        for x, y, r in ((58, 92, 10), (98, 100, 6.5)):
            a.glow(x, y, r * 2.6, 'glass', 0.9)
            a.flat(ellipse(x, y, r), '#ffe28a')
    a.disc(80, 72, 5.5, 'brass', ol=3.4, shade=0, rim=0)


# --- building, upgrades, machines
def pipe_icon(a, c='iron'):
    a.limb(((26, 26), (26, 66), (44, 88), (90, 88), (112, 106), (112, 136)), 27, c, 5.5)
    for x, y, w, h in ((6, 16, 40, 15), (92, 126, 40, 15)):
        a.box(x, y, w, h, 'brass', r=4, ol=5, shade=3, rim=2)


icon('pipe')(pipe_icon)


@icon('pipe_upgrade')
def pipe_upgrade(a):
    pipe_icon(a, 'teal')
    up_arrow(a, 114, 46)


def valve_icon(a, c):
    a.box(66, 84, 28, 36, 'iron', ol=5, shade=4, rim=2)
    a.box(10, 106, 140, 34, 'iron', r=6, ol=OL, shade=6, rim=4)
    a.box(4, 98, 18, 50, 'brass', r=4, ol=5, shade=3, rim=2)
    a.box(138, 98, 18, 50, 'brass', r=4, ol=5, shade=3, rim=2)
    a.line(ellipse(80, 50, 44, 30), 'ink', 23)
    a.line(ellipse(80, 50, 44, 30), c, 12)
    for k in range(4):
        t = math.radians(90 * k + 45)
        a.beam(80, 50, 80 + 42 * math.cos(t), 50 + 28 * math.sin(t), 11, c, ol=4)
    a.disc(80, 50, 13, 'brass', ol=4.6, shade=3, rim=2)


icon('elbow_open')(lambda a: valve_icon(a, 'teal'))
icon('elbow_closed')(lambda a: valve_icon(a, 'red'))


@icon('speed')
def speed(a):
    """A pressure gauge far over to the right."""
    a.disc(80, 82, 62, 'brass', ol=OL, shade=6, rim=4)
    a.disc(80, 82, 47, 'paper', ol=4.6, shade=4, rim=0)
    for k in range(7):
        t = math.radians(150 + k * 40)
        a.line(
            f'M{n(80 + 34 * math.cos(t))},{n(82 + 34 * math.sin(t))}L{n(80 + 42 * math.cos(t))},{n(82 + 42 * math.sin(t))}',
            'red' if k > 4 else 'ink',
            5,
        )
    a.form('M70,88L112,58L78,94z', 'red', ol=4, shade=0, rim=1.5)
    a.disc(78, 86, 9, 'ironD', ol=4, shade=1, rim=1.5)


@icon('drill')
def drill(a):
    a.box(50, 10, 60, 42, 'ironD', r=8, ol=OL, shade=5, rim=3)
    a.box(40, 46, 80, 14, 'brass', r=4, ol=5, shade=3, rim=2)
    d = 'M46,60H114L80,150z'
    a.form(d, 'steel', ol=OL, shade=6, rim=4)
    with a.inside(d):
        for y in (70, 88, 106, 124):
            a.line(f'M36,{y + 10}L124,{y - 8}', 'ink', 6)
            a.line(f'M36,{y + 14}L124,{y - 4}', '#fff0cf', 2.4, 0.7)


@icon('power')
def power(a):
    a.disc(80, 80, 66, 'teal', ol=OL, shade=8, rim=4)
    a.line('M56,52A38,38 0 1 0 104,52M80,34V76', 'ink', 21)
    a.line('M56,52A38,38 0 1 0 104,52M80,34V76', 'cream', 11)


# --- money
def coin(a, x, y, r=30):
    a.disc(x, y, r, 'brass', ol=5, shade=5, rim=3)
    a.line(ellipse(x, y, r * 0.7), 'ochre', 3.4)
    a.form(
        f'M{x},{y - r * .5}Q{x + r * .46},{y + r * .05} {x + r * .4},{y + r * .22}A{r * .4},{r * .34} 0 0 1 {x - r * .4},{y + r * .22}Q{x - r * .46},{y + r * .05} {x},{y - r * .5}z',
        'ochre',
        ol=2.4,
        shade=0,
        rim=1,
    )


@icon('money')
def money(a):
    for i, (x, ys) in enumerate(((48, (130, 118, 106, 94)), (112, (130, 118)))):
        for y in ys:
            a.form(f'M{x - 36},{y - 8}V{y + 4}A36,15 0 0 0 {x + 36},{y + 4}V{y - 8}z', 'ochre', ol=4.6, shade=3, rim=1.5)
            a.disc(x, y - 8, 36, 'brass', ry=15, ol=4.6, shade=3, rim=2.5)
    coin(a, 104, 52, 38)


@icon('coin')
def one_coin(a):
    coin(a, 80, 80, 64)


def paper_icon(a, x=26, y=10, w=104, h=138):
    a.form(f'M{x},{y}H{x + w - 24}L{x + w},{y + 24}V{y + h}H{x}z', 'paper', ol=OL, shade=6, rim=3)
    a.form(f'M{x + w - 24},{y}V{y + 24}H{x + w}z', '#dcc38d', ol=4, shade=2, rim=0)


def hand(a, s, c, cuff):
    """Comes in from one side for a handshake."""
    a.form(polygon([(80 + s * x, y) for x, y in ((-72, 62), (-46, 52), (-34, 96), (-62, 106))]), cuff, ol=5, shade=4, rim=2)
    a.form(
        smooth([(80 + s * x, y) for x, y in ((-42, 58), (-16, 52), (14, 60), (36, 76), (30, 90), (8, 92), (-16, 102), (-34, 94))]),
        c,
        ol=5,
        shade=5,
        rim=3,
    )


@icon('deal')
def deal(a):
    paper_icon(a, 30, 6, 100, 84)
    a.line('M44,30H94M44,46H112', 'ochre', 5)
    with a.at(0, 34):
        hand(a, -1, 'skinD', 'teal')
        hand(a, 1, 'skin', 'red')
        for i in range(3):
            a.form(f'M{74 + i * 13},{62 + i * 5}q12,-2 13,8q-1,12 -12,12q-8,-4 -1,-20z', 'skinD', ol=3.6, shade=2, rim=1.5)


@icon('loan')
def loan(a):
    """A money bag that one has to give back."""
    a.form('M56,48Q14,78 18,118Q24,150 80,150Q136,150 142,118Q146,78 104,48z', 'woodL', ol=OL, shade=10, rim=5)
    a.form('M58,44Q44,22 50,12Q66,20 80,12Q94,20 110,12Q116,22 102,44z', 'woodL', ol=OL, shade=4, rim=3)
    a.box(50, 40, 60, 13, 'red', r=6, ol=4.6, shade=3, rim=2)
    coin(a, 80, 102, 28)


@icon('finance')
def finance(a):
    """A ledger with a pencil."""
    a.box(18, 16, 112, 132, 'red', r=8, ol=OL, shade=6, rim=3)
    a.box(32, 10, 102, 128, 'paper', r=4, ol=4.6, shade=4, rim=2)
    for y in (34, 54, 74, 94, 114):
        a.line(f'M46,{y}H{92 if y % 40 == 34 else 100}', 'ochre', 4)
        a.line(f'M106,{y}h16', 'red' if y in (54, 94) else 'teal', 5)
    with a.at(118, 108, 40):
        a.box(-9, -52, 18, 70, 'brass', ol=4.6, shade=4, rim=2)
        a.form('M-9,18H9L0,38z', 'cream', ol=4.6, shade=0, rim=0)
        a.box(-9, -60, 18, 14, 'red', ol=4.6, shade=2, rim=1)


# --- time and menus
@icon('calendar')
def calendar(a):
    a.box(16, 26, 128, 120, 'paper', r=8, ol=OL, shade=6, rim=2)
    a.form('M16,60V34Q16,26 24,26H136Q144,26 144,34V60z', 'red', ol=OL, shade=4, rim=3)
    for x in (46, 114):
        a.box(x - 6, 12, 12, 30, 'iron', r=5, ol=4.6, shade=3, rim=1.5)
    for i in range(9):
        a.box(34 + i % 3 * 34, 72 + i // 3 * 23, 22, 15, 'teal' if i == 4 else '#e3c68f', r=3, ol=3, shade=0, rim=0)


@icon('pause')
def pause(a):
    for x in (36, 90):
        a.box(x, 26, 34, 108, 'cream', r=8, ol=6, shade=6, rim=0)


@icon('play')
def play(a):
    a.form('M44,22L134,80L44,138z', 'cream', ol=6.5, shade=7, rim=0)


@icon('hold')
def hold(a):
    """Time stands still: two posts, as solid as the other tools."""
    for x in (30, 92):
        a.box(x, 22, 38, 116, 'red', r=7, ol=OL, shade=8, rim=4)
        a.box(x - 6, 14, 50, 18, 'brass', r=5, ol=5, shade=3, rim=2)
        a.box(x - 6, 128, 50, 18, 'brass', r=5, ol=5, shade=3, rim=2)


@icon('fast_forward')
def fast_forward(a):
    for x, c in ((12, 'brass'), (70, 'teal')):
        a.form(f'M{x},28Q{x},18 {x + 10},22L{x + 74},74Q{x + 80},80 {x + 74},86L{x + 10},138Q{x},142 {x},132z', c, ol=OL, shade=9, rim=4)


@icon('restart')
def restart(a):
    d = 'M112,42A50,50 0 1 0 130,80'
    a.line(d, 'ink', 31)
    a.line(d, 'teal', 19)
    a.form('M96,4L146,42L92,68z', 'teal', ol=6, shade=3, rim=3)


@icon('exit')
def leave(a):
    a.box(18, 14, 74, 134, 'woodD', ol=OL, shade=4, rim=2)
    a.form('M26,20L72,34V150L26,142z', 'red', ol=5, shade=6, rim=3)
    a.disc(62, 92, 5, 'brass', ol=3, shade=0, rim=0)
    a.form('M88,66H116V46L152,80L116,114V94H88z', 'teal', ol=OL, shade=4, rim=3)


@icon('cancel')
def cancel(a):
    d = 'M34,34L126,126M126,34L34,126'
    a.line(d, 'ink', 42)
    a.line(d, 'red', 28)
    a.line('M34,30L78,74', light('red', 0.7), 5, 0.8)


icon('ok')(lambda a: tick(a, 82, 78, 56, 'teal', 27))


@icon('help')
def question(a):
    d = 'M50,56Q48,22 82,22Q116,24 112,58Q108,78 82,88V106'
    a.line(d, 'ink', 35)
    a.line(d, 'cream', 22)
    a.disc(82, 136, 12, 'cream', ol=6, shade=2, rim=0)


@icon('camera')
def camera(a):
    a.box(12, 44, 136, 92, 'woodL', r=8, ol=OL, shade=7, rim=4)
    a.box(54, 24, 52, 22, 'wood', r=4, ol=OL, shade=3, rim=2)
    a.disc(80, 90, 38, 'brass', ol=OL, shade=4, rim=3)
    a.disc(80, 90, 24, 'navy', ol=4.6, shade=4, rim=0)
    a.flat(ellipse(71, 80, 8, 6), '#fff7df', 0.8)


@icon('graph')
def graph(a):
    a.box(12, 14, 136, 132, 'paper', r=8, ol=OL, shade=5, rim=3)
    for x, h, c in ((30, 38, 'teal'), (62, 62, 'brass'), (94, 84, 'red')):
        a.box(x, 130 - h, 24, h, c, ol=4, shade=3, rim=2)
    a.line('M30,76L66,52L112,30', 'ink', 6)


@icon('pie')
def pie(a):
    a.disc(80, 82, 62, 'teal', ol=OL, shade=7, rim=4)
    a.form('M80,82V20A62,62 0 0 1 138,104z', 'red', ol=4.6, shade=4, rim=3)
    a.form('M80,82L138,104A62,62 0 0 1 72,143z', 'brass', ol=4.6, shade=4, rim=2)


@icon('mouse_wheel')
def mouse_wheel(a):
    a.box(40, 26, 80, 108, 'cream', r=38, ol=7, shade=6, rim=0)
    a.line('M80,28V54M42,78H118', 'ink', 6)
    a.box(70, 44, 20, 40, 'teal', r=10, ol=6, shade=0, rim=0)
    for way in (-1, 1):
        a.line(f'M60,{80 + way * 68}L80,{80 + way * 78}L100,{80 + way * 68}', 'ink', 10)


@icon('star')
def star(a):
    a.form(
        polygon(
            [
                (80 + math.sin(i * math.pi / 5) * (70 if i % 2 == 0 else 31), 84 - math.cos(i * math.pi / 5) * (70 if i % 2 == 0 else 31))
                for i in range(10)
            ]
        ),
        'brass',
        ol=6,
        shade=7,
        rim=5,
    )


def scope_rim(a):
    """The magnifying glass: the compass's brass, with a scale around it."""
    def circle(r, c, width, opacity=1):
        a.raw(f'<circle cx="160" cy="160" r="{r}" fill="none" stroke="{c}" stroke-width="{width}" stroke-opacity="{opacity}"/>')

    brass = PALETTE['brass']
    circle(143, PALETTE['ink'], 30)
    circle(143, dark(brass, 0.3), 21)
    circle(145, brass, 16)
    circle(150, light(brass, 0.55), 3, 0.9)
    for k in range(48):
        with a.at(160, 160, k * 7.5):
            a.line('M0,-139V-' + ('148' if k % 4 == 0 else '143'), 'ink', 3.2 if k % 4 == 0 else 2)
    a.raw(f'<path d="M66,104A110,110 0 0 1 118,58" fill="none" stroke="#fff7e0" stroke-opacity=".45" stroke-width="9" stroke-linecap="round"/>')


add('hud/scope_rim', scope_rim, 320, 320, scale=1, paint=0.5)
