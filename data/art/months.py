"""A small picture for each month, so that the calendar needs no reading."""
import math

from kit import add, ellipse, polygon

OL = 5.5


def month(number):
    def register(draw):
        add(f'month/{number}', draw, 160, 160, paint=0.8, group='hud')
        return draw

    return register


@month(1)
def snowman(a):
    a.disc(80, 112, 42, 'snow', ol=OL, shade=9, rim=4)
    a.disc(80, 54, 29, 'snow', ol=OL, shade=7, rim=3)
    a.form('M56,30H104V40H56zM64,4H96V32H64z', 'coal', ol=5, shade=3, rim=2)
    a.form('M80,54L116,62L80,66z', 'ochre', ol=4, shade=0, rim=1)
    for x, y in ((68, 48), (90, 48), (80, 98), (80, 120)):
        a.flat(ellipse(x, y, 4.4), 'ink')
    a.form('M50,74Q80,88 110,74L112,86Q80,100 48,86z', 'red', ol=4.6, shade=3, rim=2)


@month(2)
def heart(a):
    a.form('M80,140Q10,92 16,52Q24,18 54,22Q74,26 80,48Q86,26 106,22Q136,18 144,52Q150,92 80,140z', 'red', ol=6, shade=11, rim=5)
    a.line('M36,60Q38,40 54,38', '#ffe9d0', 6, 0.8)


@month(3)
def sprout(a):
    a.form('M14,142Q24,112 80,110Q136,112 146,142z', 'earth', ol=OL, shade=6, rim=4)
    a.line('M80,114Q78,84 82,58', 'ink', 16)
    a.line('M80,114Q78,84 82,58', 'green', 8)
    a.form('M82,62Q50,66 30,30Q74,16 82,62z', 'green', ol=OL, shade=6, rim=4)
    a.form('M82,62Q112,70 136,28Q90,14 82,62z', 'leaf', ol=OL, shade=6, rim=4)


@month(4)
def umbrella(a):
    a.line('M80,50V126Q80,146 98,146Q114,144 112,128', 'ink', 16)
    a.line('M80,50V126Q80,146 98,146Q114,144 112,128', 'woodL', 8)
    a.form('M10,82Q18,18 80,18Q142,18 150,82Q132,66 114,82Q98,66 80,82Q62,66 46,82Q28,66 10,82z', 'teal', ol=OL, shade=8, rim=5)
    a.line('M80,20Q50,40 46,80M80,20Q110,40 114,80', 'ink', 4, 0.6)
    a.line('M80,18V8', 'ink', 8)


@month(5)
def flower(a):
    a.line('M80,84V150', 'ink', 15)
    a.line('M80,84V150', 'green', 7)
    a.form('M80,140Q112,142 122,112Q88,108 80,140z', 'green', ol=5, shade=4, rim=3)
    for i in range(8):
        t = math.radians(45 * i)
        a.disc(80 + 36 * math.cos(t), 62 + 36 * math.sin(t), 18, 'cream' if i % 2 else 'rose', ol=5, shade=4, rim=3)
    a.disc(80, 62, 22, 'brass', ol=5, shade=5, rim=3)


@month(6)
def sun(a):
    for i in range(12):
        t = math.radians(30 * i)
        p, q = t - 0.13, t + 0.13
        a.form(
            polygon(
                (
                    (80 + 48 * math.cos(p), 80 + 48 * math.sin(p)),
                    (80 + 74 * math.cos(t), 80 + 74 * math.sin(t)),
                    (80 + 48 * math.cos(q), 80 + 48 * math.sin(q)),
                )
            ),
            'ochre',
            ol=4.4,
            shade=0,
            rim=1,
        )
    a.disc(80, 80, 42, 'brass', ol=6, shade=8, rim=5)


@month(7)
def melon(a):
    a.form('M12,58H148Q142,132 80,136Q18,132 12,58z', 'green', ol=6, shade=7, rim=0)
    a.form('M24,58H136Q130,118 80,122Q30,118 24,58z', 'red', ol=0, shade=6, rim=4)
    for x, y in ((48, 76), (80, 82), (112, 76), (64, 100), (96, 100)):
        a.form(f'M{x},{y - 8}q7,12 0,15q-7,-3 0,-15z', 'ink', ol=0, shade=0, rim=0)


@month(8)
def sheaf(a):
    for x, t in ((40, -20), (60, -10), (80, 0), (100, 10), (120, 20)):
        with a.at(80, 112, t):
            a.line('M0,40V-50', 'ink', 9)
            a.line('M0,40V-50', 'brass', 4)
            for i in range(4):
                for s in (-1, 1):
                    a.form(f'M0,{-44 - i * 13}q{s * 17},-4 {s * 13},-17q{-s * 13},2 {-s * 13},17z', 'brass', ol=3.6, shade=2, rim=1.5)
    a.box(56, 104, 48, 17, 'red', r=5, ol=5, shade=3, rim=2)


@month(9)
def apple(a):
    a.line('M80,44Q78,24 92,12', 'ink', 13)
    a.line('M80,44Q78,24 92,12', 'woodD', 6)
    a.form('M80,46Q50,26 28,50Q8,86 38,130Q60,152 80,138Q100,152 122,130Q152,86 132,50Q110,26 80,46z', 'red', ol=6, shade=11, rim=5)
    a.form('M86,34Q104,6 134,16Q124,44 86,34z', 'green', ol=5, shade=4, rim=3)


@month(10)
def pumpkin(a):
    a.form('M70,38Q66,14 88,8L98,18Q88,24 92,40z', 'green', ol=5, shade=3, rim=2)
    for x, r in ((40, 34), (120, 34), (58, 34), (102, 34), (80, 32)):
        a.disc(x, 90, r, '#dc7d2e', ry=52, ol=5, shade=7, rim=4)


@month(11)
def leaf(a):
    a.form(
        'M82,140L74,108L42,122L46,100L12,92L32,74L18,48L46,54L52,32L70,50L86,8L98,48L118,34L118,58L148,50L130,76L150,94L116,102L120,124L90,108z',
        '#c8642c',
        ol=OL,
        shade=9,
        rim=5,
    )
    a.line('M82,152L84,40M84,96L46,78M84,96L122,76M84,70L64,56M84,70L106,56', 'ink', 4.4, 0.7)


@month(12)
def gift(a):
    a.box(20, 62, 120, 82, 'teal', r=4, ol=6, shade=9, rim=4)
    a.box(12, 46, 136, 26, 'teal', r=4, ol=6, shade=4, rim=4)
    a.box(68, 46, 24, 98, 'red', ol=5, shade=3, rim=3)
    a.form('M80,46Q30,40 38,14Q66,4 80,46zM80,46Q130,40 122,14Q94,4 80,46z', 'red', ol=5.5, shade=5, rim=3)
