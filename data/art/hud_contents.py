"""The HUD's icons for what the ground holds, for reports and people; and white marks that code tints."""

from ground import drop, gem_cut
from hud import OL, drill, icon, up_arrow
from kit import PALETTE, add, ellipse, light, picture, rounded
from ui import tick


# --- contents of the ground
def big_drop(a, c, rim=5):
    a.form('M80,8Q132,82 128,104A48,42 0 0 1 32,104Q28,82 80,8z', c, ol=6, shade=10, rim=rim)
    a.flat(ellipse(58, 104, 9, 17), '#fff7df', 0.75)


icon('oil')(lambda a: big_drop(a, '#3a2620'))
icon('water')(lambda a: big_drop(a, 'water'))


@icon('petrol')
def petrol(a):
    a.box(24, 40, 104, 108, 'ochre', r=10, ol=OL, shade=9, rim=5)
    a.line('M44,64L108,128M108,64L44,128', 'ink', 4, 0.5)
    a.line('M50,34H98', 'ink', 21)
    a.line('M50,34H98', 'ochre', 10)
    a.form('M104,40L126,16L142,28L128,50z', 'red', ol=5, shade=3, rim=2)
    with a.at(76, 96, 0, 0.34):
        a.disc(0, 0, 90, 'cream', ol=12, shade=0, rim=0)
    a.form('M76,74Q92,96 90,104A14,12 0 0 1 62,104Q60,96 76,74z', 'ochre', ol=3.4, shade=2, rim=1.5)


@icon('gas')
def gas(a):
    for x, y, r in ((58, 96, 44), (112, 70, 34), (74, 34, 24)):
        a.disc(x, y, r, 'gas', ol=OL, shade=7, rim=0)
        a.flat(ellipse(x - r * 0.35, y - r * 0.4, r * 0.26, r * 0.17), '#f7ffe6', 0.95)


@icon('heat')
def heat(a):
    a.form(
        'M82,6Q92,44 118,68Q146,106 122,136Q104,154 78,152Q30,148 28,104Q30,84 44,66Q50,82 58,84Q54,44 82,6z', 'lava', ol=6, shade=9, rim=4
    )
    a.form('M84,70Q92,94 104,108Q108,138 82,142Q56,140 56,116Q58,104 68,96Q72,104 76,102Q76,86 84,70z', 'glass', ol=3.6, shade=0, rim=0)


def boulders(a, c, c2):
    a.form('M12,136L22,74L64,50L94,82L92,136z', c, ol=OL, shade=8, rim=5)
    a.form('M62,136L74,74L116,38L146,80L150,136z', c2, ol=OL, shade=9, rim=5)
    a.line('M116,40L106,82L148,82M106,82L86,134M64,52L54,92L14,104M54,92L62,134', 'ink', 3.4, 0.55)


icon('rock')(lambda a: boulders(a, 'stone', light('stone', 0.12)))


@icon('hard_rock')
def hard_rock(a):
    boulders(a, '#5d5566', '#6d6478')
    for x, y in ((40, 88), (118, 66), (98, 112)):
        a.form(f'M{x},{y - 9}l7,9l-7,9l-7,-9z', '#b9c9d8', ol=2.6, shade=0, rim=0)


@icon('lava')
def lava(a):
    a.form('M8,140Q20,104 40,60L62,40H100L122,62Q142,104 152,140z', 'stoneD', ol=OL, shade=8, rim=4)
    a.form('M58,42H102Q96,68 104,92Q96,108 88,92Q84,74 78,96Q72,124 62,104Q66,70 58,42z', 'lava', ol=4.6, shade=3, rim=3)
    for x, y, r in ((64, 20, 8), (90, 10, 10), (106, 28, 7)):
        a.disc(x, y, r, 'lava', ol=4, shade=2, rim=2)


@icon('thermal')
def thermal(a):
    """Heat from below makes a closed loop of pipes grow its gas."""
    a.line(ellipse(80, 72, 54), 'ink', 30)
    a.line(ellipse(80, 72, 54), 'red', 19)
    a.disc(80, 72, 25, 'gas', ol=5, shade=5, rim=0)
    for x in (44, 80, 116):
        a.line(f'M{x},154q-9,-8 0,-15q9,-7 0,-14', 'ink', 12)
        a.line(f'M{x},154q-9,-8 0,-15q9,-7 0,-14', 'lava', 6)


@icon('water_drill')
def water_drill(a):
    with a.at(-14, 4, 0, 0.9):
        drill(a)
    with a.at(88, 66, 0, 1.2):
        drop(a)


@icon('heat_conversion')
def heat_conversion(a):
    with a.at(0, 0, 0, 0.52):
        big_drop(a, '#3a2620')
    with a.at(76, 66, 0, 0.54):
        gas(a)
    with a.at(2, 84, 0, 0.46):
        heat(a)
    a.form('M88,26H112V12L142,38L112,62V48H88z', 'teal', ol=5, shade=3, rim=2)


@icon('heat_growth')
def heat_growth(a):
    with a.at(0, 50, 0, 0.68):
        heat(a)
    with a.at(70, 56, 0, 0.56):
        gas(a)
    up_arrow(a, 112, 36, 0.95)


def in_gem(c):
    def draw(a):
        with a.at(80, 74, 0, 1.12):
            gem_cut(a, c)

    return draw


icon('diamond', paint=0.4)(in_gem('#8fd6dc'))
icon('gem', paint=0.4)(in_gem('#d2403f'))


@icon('diamond_missing', paint=0.4)
def no_diamond(a):
    a.raw(
        f'<path d="M42,22H118L152,58L80,142L8,58z" fill="#6f4325" fill-opacity=".25" stroke="{PALETTE["ink"]}" stroke-width="6" stroke-dasharray="13 11" stroke-linejoin="round"/>'
    )


@icon('diamond_used', paint=0.4)
def used_diamond(a):
    with a.at(80, 74, 0, 1.12):
        gem_cut(a, '#b3a897')
    tick(a, 100, 104, 34, 'teal', 16)


# --- deep mode, reports, people
@icon('research')
def research(a):
    """A drill core in a flask."""
    a.form('M62,12H98V56L138,126Q146,150 120,150H40Q14,150 22,126L62,56z', '#e9eee0', ol=6, shade=6, rim=4)
    with a.inside('M62,12H98V56L138,126Q146,150 120,150H40Q14,150 22,126L62,56z'):
        a.flat('M0,100Q40,88 80,100T160,100V160H0z', 'teal', 0.95)
        for x, y, r in ((60, 120, 8), (96, 128, 10), (84, 108, 5)):
            a.flat(ellipse(x, y, r), '#cfe6dc', 0.8)
    a.box(54, 6, 52, 14, 'brass', r=4, ol=5, shade=3, rim=2)


@icon('depth')
def depth(a):
    a.box(
        20,
        12,
        120,
        136,
        'earth',
        r=8,
        ol=OL,
        shade=7,
        rim=0,
        detail='<path d="M0,62h160M0,104h160" stroke="#2f1b13" stroke-opacity=".4" stroke-width="5"/>',
    )
    a.box(20, 12, 120, 18, 'grass', r=4, ol=4.6, shade=2, rim=2)
    a.form('M66,30H94V96H118L80,138L42,96H66z', 'brass', ol=5.5, shade=5, rim=3)


@icon('spillage')
def spillage(a):
    with a.at(30, -4, 0, 0.62):
        big_drop(a, '#3a2620')
    a.form(
        'M14,128Q4,108 36,108Q52,92 82,102Q118,90 130,110Q158,116 146,134Q128,150 84,146Q26,152 14,128z', '#3a2620', ol=5.5, shade=5, rim=5
    )


@icon('clock')
def clock(a):
    a.disc(80, 82, 64, 'brass', ol=OL, shade=6, rim=4)
    a.disc(80, 82, 49, 'paper', ol=4.6, shade=4, rim=0)
    a.line('M80,82V48M80,82L104,96', 'ink', 10)
    a.disc(80, 82, 8, 'red', ol=3.4, shade=0, rim=0)


@icon('person')
def person(a):
    a.form('M18,150Q20,98 80,96Q140,98 142,150z', 'navy', ol=OL, shade=7, rim=4)
    a.disc(80, 64, 34, 'skin', ol=OL, shade=6, rim=4)
    a.form('M28,50Q80,30 132,50Q126,64 80,56Q34,64 28,50z', 'woodD', ol=5, shade=3, rim=2)
    a.form('M50,46Q48,8 80,12Q112,8 110,46Q80,36 50,46z', 'woodD', ol=5, shade=5, rim=3)


@icon('land')
def land(a):
    """A stake with a sign in one's own plot."""
    a.form('M6,146V118Q44,102 80,112Q120,100 154,116V146z', 'grass', ol=OL, shade=5, rim=4)
    a.box(70, 50, 18, 76, 'woodL', ol=5, shade=4, rim=2)
    a.form('M18,18H124L148,44L124,70H18z', 'cream', ol=OL, shade=6, rim=4)
    with a.at(70, 44, 0, 0.2):
        a.form('M0,-90Q70,10 62,40A60,54 0 0 1 -62,40Q-70,10 0,-90z', 'oil', ol=0, shade=0, rim=0)


@icon('trash')
def trash(a):
    a.form(
        'M32,46H128L118,148H42z',
        'steel',
        ol=OL,
        shade=7,
        rim=4,
        detail=''.join(f'<path d="M{x},50V150" stroke="#2f1b13" stroke-opacity=".5" stroke-width="5"/>' for x in (58, 80, 102)),
    )
    a.box(22, 28, 116, 20, 'steel', r=5, ol=OL, shade=3, rim=3)
    a.box(62, 14, 36, 16, 'steel', r=4, ol=OL, shade=2, rim=2)


@icon('plus')
def plus(a):
    a.line('M80,30V130M30,80H130', 'ink', 44)
    a.line('M80,30V130M30,80H130', 'cream', 30)


def cross_out(a):
    """Over a month that is gone."""
    a.line('M22,26Q70,70 138,136M136,22Q90,72 24,138', 'red', 15)
    a.line('M26,26Q70,66 134,130', light('red', 0.5), 3, 0.6)


icon('month_gone')(cross_out)


# --- marks: white on a transparent ground, tinted by code
class Outline:
    """Draws a mark's shapes in ink and a little wider, to lie behind it."""

    def __init__(self, a):
        self.a = a

    def flat(self, d, c):
        self.a.line(d, 'ink', 11)

    def line(self, d, c, w):
        self.a.line(d, 'ink', w + 11)


def mark(name, draw):
    add('mark/' + name, lambda a: (draw(Outline(a)), draw(a)), 120, 120, paint=0)


W = '#ffffff'
mark('upgrade', lambda a: a.flat('M60,8L108,58H80V110H40V58H12z', W))
mark(
    'drill',
    lambda a: (
        a.flat(rounded(36, 8, 48, 30, 6), W),
        a.flat('M26,44H94L88,58L32,52z', W),
        a.flat('M33,62L86,68L78,84L40,78z', W),
        a.flat('M43,88L75,93L60,116z', W),
    ),
)
mark('speed', lambda a: (a.line('M22,92A48,48 0 1 1 98,92', W, 11), a.flat('M50,74L88,34L68,86Q56,92 50,74z', W)))
mark(
    'convert',
    lambda a: (
        a.line('M24,50A38,38 0 0 1 92,40M96,70A38,38 0 0 1 28,80', W, 11),
        a.flat('M102,18L100,56L68,36z', W),
        a.flat('M18,102L20,64L52,84z', W),
    ),
)
mark('merge', lambda a: (a.flat('M6,42H34V24L58,60L34,96V78H6z', W), a.flat('M114,42H86V24L62,60L86,96V78H114z', W)))
mark('power', lambda a: a.line('M40,34A38,38 0 1 0 80,34M60,14V58', W, 13))
mark('boost', lambda a: a.flat('M70,4L24,68H54L44,116L98,48H66L84,4z', W))
mark(
    'repair',
    lambda a: (
        a.line('M32,92L72,50', W, 17),
        a.flat('M62,26Q80,4 104,14L86,32L90,42L100,44L114,30Q120,56 98,66Q72,70 62,52Q58,36 62,26z', W),
    ),
)
mark('plus', lambda a: a.line('M60,20V100M20,60H100', W, 20))
mark('tick', lambda a: a.line('M18,64L48,94L102,28', W, 20))
mark('search', lambda a: (a.line(ellipse(50, 48, 32), W, 14), a.line('M74,74L102,102', W, 20)))
mark('copy', lambda a: (a.line('M34,84H18V16H78V32', W, 12), a.flat(rounded(40, 38, 64, 72, 8), W)))
mark('pencil', lambda a: (a.flat('M84,10L110,36L98,48L72,22z', W), a.flat('M64,30L90,56L44,102L18,76z', W), a.flat('M12,86L34,108L6,114z', W)))
mark('minus', lambda a: a.line('M20,60H100', W, 20))
mark('left', lambda a: a.flat('M84,12L24,60L84,108z', W))
mark('right', lambda a: a.flat('M36,12L96,60L36,108z', W))
mark('up', lambda a: a.flat('M12,84L60,24L108,84z', W))
mark('down', lambda a: a.flat('M12,36L60,96L108,36z', W))


# --- a gauge for the drill's remaining water: a glass with marks, whose filling is tinted by code
GLASS = 'M22,20H82V194Q82,216 52,216Q22,216 22,194z'


@picture('hud/gauge', 104, 232, paint=0.5)
def gauge(a):
    a.soft('M16,30H94V200Q94,226 56,226Q16,226 16,200z', 'ink', 0.5, 7)
    a.form(GLASS, '#cfd8c6', ol=5, shade=7, rim=0, to='#93a398')


@picture('hud/gauge_fill', 60, 196, paint=0)
def gauge_fill(a):
    a.flat('M0,0H60V174Q60,196 30,196Q0,196 0,174z', '#e6e6e6')
    a.flat('M42,0H60V174Q60,192 40,195Q44,184 42,168z', '#bdbdbd')
    a.flat('M8,0H18V160Q18,176 26,186Q8,182 8,164z', '#ffffff')


@picture('hud/gauge_front', 104, 232, paint=0.5)
def gauge_front(a):
    a.line(GLASS, 'ink', 6)
    a.flat('M30,32H40V178Q40,190 46,200Q30,192 30,178z', '#ffffff', 0.5)
    for i in range(1, 8):
        x, y = 82 - (26 if i % 4 == 0 else 15), 214 - 188 * i / 8
        a.line(f'M{x},{y:.0f}H80', 'cream', 6)
        a.line(f'M{x},{y:.0f}H80', 'ink', 3)
    a.box(10, 8, 84, 22, 'brass', r=7, ol=4.6, shade=4, rim=3)
    a.box(16, 202, 72, 22, 'brass', r=9, ol=4.6, shade=4, rim=3)
