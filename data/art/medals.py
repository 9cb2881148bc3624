"""Medals of the Drillfest: a coin on a ribbon. Each metal has a form of its own, so that it is told without its colour."""
import math

from kit import add, dark, ellipse, light, picture, polygon

WIDE, HIGH = 260, 320
X, Y = WIDE / 2, 208


def ring(points, outer, inner):
    return polygon(
        (X + math.cos(math.pi * k / points - math.pi / 2) * (inner if k % 2 else outer),
         Y + math.sin(math.pi * k / points - math.pi / 2) * (inner if k % 2 else outer))
        for k in range(2 * points)
    )


def waves(count, r, deep):
    points = []
    for k in range(count * 8):
        u = 2 * math.pi * k / (count * 8)
        reach = r + deep * math.cos(count * u)
        points.append((X + math.sin(u) * reach, Y - math.cos(u) * reach))
    return polygon(points)


def ribbon(a, cloth, stripe):
    """Two ends that cross behind the coin's ring."""
    for side in (1, -1):
        top, low = X + side * 66, X - side * 16
        edge = [(top - 34, 14), (top + 34, 14), (low + 30, 136), (low - 30, 136)]
        a.form(polygon(edge), cloth if side < 0 else dark(cloth, 0.2), ol=5, shade=8, rim=4)
        with a.inside(polygon(edge)):
            for off, wide in ((-19, 5), (0, 17), (19, 5)):
                a.line(f'M{top + off},10L{low + off * 0.9},140', stripe, wide, 0.95)
            a.line(f'M{top - 34},20H{top + 34}', 'ink', 7, 0.18)


def coin(a, edge, c):
    a.line(ellipse(X, 112, 15), 'ink', 17)
    a.line(ellipse(X, 112, 15), light(c, 0.4), 8)
    a.form(edge, c, ol=6, shade=10, rim=6)
    a.disc(X, Y, 72, dark(c, 0.09), ol=0, shade=9, rim=0)
    a.line(ellipse(X, Y, 72), dark(c, 0.5), 4, 0.8)
    a.line(f'M{X - 58},{Y + 45}A73,73 0 0 0 {X + 45},{Y + 58}', light(c, 0.65), 3.4, 0.8)


def derrick(a, c, size=1.0, gushes=False):
    """Struck into the metal."""
    with a.at(X, Y + 48, 0, size):
        if gushes:
            a.form('M-9,-84Q-11,-112 -34,-110Q-46,-108 -46,-94Q-60,-118 -32,-124Q-12,-128 0,-112Q12,-128 32,-124Q60,-118 46,-94'
                   'Q46,-108 34,-110Q11,-112 9,-84z', light(c, 0.5), ol=4, shade=4, rim=2)
        for x1, x2 in ((-34, -9), (34, 9)):
            a.beam(x1, 0, x2, -86, 9, light(c, 0.3), ol=3.4, shade=2, rim=2)
        for y, x in ((-22, 28), (-46, 21), (-68, 14)):
            a.beam(-x, y, x, y, 7, light(c, 0.3), ol=3, shade=1, rim=1)
        a.line('M-30,-6L20,-44M30,-6L-20,-44M-20,-48L13,-68M20,-48L-13,-68', dark(c, 0.5), 4, 0.9)
        a.box(-15, -94, 30, 11, light(c, 0.4), r=3, ol=3.4, shade=2, rim=2)
        a.box(-44, -5, 88, 11, light(c, 0.3), r=4, ol=3.4, shade=3, rim=2)


def laurels(a, c):
    for side in (-1, 1):
        a.line(f'M{X + side * 10},{Y + 64}A66,66 0 0 {0 if side > 0 else 1} {X + side * 52},{Y - 38}', dark(c, 0.55), 4, 0.9)
        for k in range(7):
            u = math.radians(24 + k * 16)
            x, y = X + side * math.sin(u) * 63, Y + math.cos(u) * 63
            for way in (-1, 1):
                with a.at(x, y, side * (90 - math.degrees(u) + way * 36), 0.52):
                    a.form('M0,4Q-15,-18 0,-44Q15,-18 0,4z', light(c, 0.45), ol=5, shade=4, rim=3)


METALS = dict(bronze='#c07a45', silver='#aeb9bd', gold='#edb63a')


@picture('medal/bronze', WIDE, HIGH, paint=0.5)
def bronze(a):
    ribbon(a, 'teal', 'cream')
    coin(a, ellipse(X, Y, 92), METALS['bronze'])
    a.form(f'M{X},{Y - 56}Q{X + 44},{Y + 2} {X + 38},{Y + 22}A39,39 0 0 1 {X - 38},{Y + 22}Q{X - 44},{Y + 2} {X},{Y - 56}z',
           light(METALS['bronze'], 0.35), ol=4.6, shade=9, rim=5)
    a.line(f'M{X - 22},{Y + 18}Q{X - 20},{Y + 34} {X - 4},{Y + 40}', light(METALS['bronze'], 0.85), 6, 0.85)


@picture('medal/silver', WIDE, HIGH, paint=0.5)
def silver(a):
    ribbon(a, 'navy', 'cream')
    coin(a, waves(16, 93, 6), METALS['silver'])
    derrick(a, METALS['silver'], 1.08)


@picture('medal/gold', WIDE, HIGH, paint=0.5)
def gold(a):
    a.glow(X, Y, 130, 'glass', 0.5)
    ribbon(a, 'red', '#f3cf6a')
    a.form(ring(20, 110, 84), dark(METALS['gold'], 0.06), ol=5, shade=8, rim=4)
    coin(a, ellipse(X, Y, 88), METALS['gold'])
    laurels(a, METALS['gold'])
    derrick(a, METALS['gold'], 0.72, gushes=True)


@picture('medal/none', WIDE, HIGH, paint=0.5)
def none(a):
    """Where one is still to come: the empty hook and the mark of a coin."""
    a.flat(ellipse(X, Y, 88), 'woodD', 0.16)
    for k in range(20):
        u, v = math.radians(18 * k), math.radians(18 * k + 10)
        a.line(f'M{X + math.cos(u) * 88},{Y + math.sin(u) * 88}A88,88 0 0 1 {X + math.cos(v) * 88},{Y + math.sin(v) * 88}', 'woodD', 6, 0.55)


@picture('medal/fest', 168, 208, paint=0.5)
def fest(a):
    """The rosette that players of the fest wear."""
    for side in (-1, 1):
        with a.at(84 + side * 22, 106, side * -13):
            a.form('M-19,0H19V90L0,74L-19,90z', 'teal' if side < 0 else dark('teal', 0.18), ol=5, shade=6, rim=3)
    pleats = []
    for k in range(48):
        u = 2 * math.pi * k / 48
        r = 74 if k % 4 in (1, 2) else 64
        pleats.append((84 + math.sin(u) * r, 80 - math.cos(u) * r))
    a.form(polygon(pleats), 'red', ol=5, shade=9, rim=5)
    for k in range(12):
        u = math.pi * k / 6
        a.line(f'M{84 + math.sin(u) * 42:.1f},{80 - math.cos(u) * 42:.1f}L{84 + math.sin(u) * 62:.1f},{80 - math.cos(u) * 62:.1f}', dark('red', 0.5), 4, 0.6)
    a.disc(84, 80, 42, 'cream', ol=5, shade=6, rim=4)
    a.form('M84,46Q106,80 103,92A19.6,19.6 0 0 1 65,92Q62,80 84,46z', 'oil', ol=4, shade=3, rim=3)
    a.line('M73,92Q74,100 82,103', '#f3e2ab', 4, 0.8)


def bunting(a):
    """Pennants on a line, as over any fair."""
    colours = ['red', 'cream', 'teal', 'brass']
    count, wide, sag = 17, a.w, 44
    hang = lambda x: 16 + sag * (1 - (2 * x / wide - 1) ** 2)
    for k in range(count):
        x1, x2 = (k + 0.1) * wide / count, (k + 0.9) * wide / count
        middle = (x1 + x2) / 2
        a.form(polygon([(x1, hang(x1)), (x2, hang(x2)), (middle, hang(middle) + 74)]), colours[k % 4], ol=4, shade=6, rim=3)
    a.line('M0,16' + ''.join(f'L{wide * k / 40:.1f},{hang(wide * k / 40):.1f}' for k in range(1, 41)), 'ink', 7)
    a.line('M0,16' + ''.join(f'L{wide * k / 40:.1f},{hang(wide * k / 40):.1f}' for k in range(1, 41)), '#c9a06a', 3)


add('medal/bunting', bunting, 1800, 150, density=0.7)
