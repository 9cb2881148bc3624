"""Inventions that no other icon stands for."""
from hud import OL
from kit import add, ellipse, polygon, rounded


def invention(name):
    def register(draw):
        add('invention/' + name, draw, 160, 160, paint=0.8)
        return draw

    return register


@invention('oats')
def oats(a):
    """An open sack, with three ears that look out."""
    for x, lean in ((54, -16), (80, 0), (106, 16)):
        tip = x + lean
        a.line(f'M{80 + (x - 80) * 0.5},84Q{x},56 {tip},34', 'ink', 8)
        a.line(f'M{80 + (x - 80) * 0.5},84Q{x},56 {tip},34', 'ochre', 4)
        for step in range(4):
            y, at = 26 + step * 13, tip - lean * step * 0.16
            for side in (-1, 1):
                with a.at(at + side * 7, y, side * 28 + lean):
                    a.form(ellipse(0, 0, 5.5, 9.5), 'brass', ol=3, shade=1.5, rim=1)
    a.form('M34,80Q80,94 126,80Q146,128 132,150H28Q14,128 34,80z', 'sand', ol=OL, shade=10, rim=5)
    a.form('M30,74Q80,96 130,74L128,90Q80,110 32,90z', 'cream', ol=4.6, shade=4, rim=2)
    a.form('M62,116a18,18 0 1 1 36,0l-3,18h-9l2,-18a8,8 0 1 0 -16,0l2,18h-9z', 'woodD', ol=0, shade=0, rim=0)


@invention('water_tower')
def water_tower(a):
    for x1, x2 in ((34, 48), (126, 112)):
        a.beam(x1, 150, x2, 88, 10, 'woodL', ol=OL, shade=3, rim=2)
    a.line('M42,138L110,100M118,138L50,100', 'ink', 9)
    a.line('M42,138L110,100M118,138L50,100', 'wood', 4)
    a.form('M36,46H124L120,96H40z', 'wood', ol=OL, shade=9, rim=5)
    a.line('M58,50L60,92M80,50V92M102,50L100,92', 'ink', 3, 0.5)
    a.line('M38,60H122M40,82H120', 'ink', 8)
    a.line('M38,60H122M40,82H120', 'iron', 4)
    a.form('M26,50L80,10L134,50z', 'teal', ol=OL, shade=7, rim=4)
    a.form('M80,106Q96,128 95,136A15,14 0 0 1 65,136Q64,128 80,106z', 'water', ol=4.4, shade=3, rim=2)


@invention('old_maps')
def old_maps(a):
    """Rolled up for too long: a trail, hills, and a cross where it ends."""
    a.form('M22,30L60,18L102,32L138,20V132L102,144L60,130L22,142z', 'sand', ol=OL, shade=8, rim=4)
    a.flat('M60,18L102,32V144L60,130z', 'woodD', 0.2)
    a.line('M60,20V128M102,34V142', 'ink', 3, 0.45)
    a.line('M32,62l9,-13l9,13M44,66l7,-10l7,10', 'ink', 4, 0.75)
    for x, y in ((40, 118), (52, 106), (66, 101), (80, 98), (92, 89), (101, 80)):
        a.flat(ellipse(x, y, 4), 'ink', 0.85)
    a.line('M100,44L122,68M122,44L100,68', 'ink', 14)
    a.line('M100,44L122,68M122,44L100,68', 'red', 8.5)
    a.form('M14,22Q22,12 30,22V146Q22,156 14,146z', 'paper', ol=4.6, shade=4, rim=2)
    a.form('M130,14Q138,4 146,14V136Q138,146 130,136z', 'paper', ol=4.6, shade=4, rim=2)


@invention('second_hand')
def second_hand(a):
    """A wheel with a price tag: it has rolled for somebody else."""
    a.wheel(64, 88, 54, 8, 'woodL')
    a.form(polygon([(84, 30), (106, 8), (150, 16), (152, 72), (130, 88), (98, 80)]), 'cream', ol=OL, shade=5, rim=3)
    a.disc(114, 28, 6, 'ink', ol=0, shade=0, rim=0)
    a.line('M112,28Q92,42 78,70', 'ink', 4)
    a.line('M106,64L140,42', 'red', 8)
    a.line('M108,46H140M106,60H136', 'ink', 4, 0.7)


@invention('boots')
def boots(a):
    """Fireproof, in a mole's size."""
    for x, y in ((12, 26), (66, 44)):
        with a.at(x, y):
            a.form('M14,8H48L50,58Q80,60 82,84V92H10z', 'red', ol=OL, shade=7, rim=4)
            a.form('M8,90H84V102H8z', 'coal', ol=4.4, shade=2, rim=1)
            a.form(rounded(10, 4, 42, 15, 6), 'brass', ol=4.4, shade=3, rim=2)
    a.form('M44,154Q30,146 38,134Q42,142 46,130Q58,142 52,154z', 'lava', ol=3.6, shade=2, rim=1)
    a.form('M128,40Q114,32 122,20Q126,28 130,12Q144,28 138,40z', 'lava', ol=3.6, shade=2, rim=1)


@invention('rig_kit')
def rig_kit(a):
    """A crate with a derrick inside, some assembly required."""
    a.beam(62, 84, 78, 12, 8, 'iron', ol=4.4, shade=2, rim=1)
    a.beam(98, 84, 82, 12, 8, 'iron', ol=4.4, shade=2, rim=1)
    a.line('M68,58H92M72,36H88', 'ink', 7)
    a.line('M68,58H92M72,36H88', 'iron', 3)
    a.form('M18,74H142V148H18z', 'woodL', ol=OL, shade=10, rim=5)
    a.line('M20,98H140M20,123H140', 'ink', 3, 0.5)
    a.form('M12,66H148V82H12z', 'wood', ol=4.6, shade=3, rim=2)
    for x, y in ((28, 90), (132, 90), (28, 138), (132, 138)):
        a.disc(x, y, 4, 'ink', ol=0, shade=0, rim=0)
    a.line('M80,138V104M68,116L80,102L92,116', 'red', 8)


@invention('pipe_yard')
def pipe_yard(a):
    """Pipes by the stack."""
    for x, y in ((34, 122), (80, 122), (126, 122), (57, 83), (103, 83), (80, 44)):
        a.disc(x, y, 23, 'iron', ol=OL, shade=5, rim=3)
        a.disc(x, y, 12, 'ink', ol=0, shade=0, rim=0)
    a.form('M6,144H154V154H6z', 'wood', ol=4.4, shade=2, rim=1)
