"""Doors of the main streets, shut and open. Their feet stand on the threshold."""
from kit import add, dark, ellipse, rounded
from street_walls import TOWNS, frange, stroke


def opening(a, d, x, y, w, h):
    """The room behind: warm light from the left, a darker floor."""
    a.form(d, '#7d4a2c', ol=5, shade=0, rim=0, to='#3c1f1c')
    with a.inside(d):
        a.glow(x + w * 0.45, y + h * 0.36, w * 0.9, 'glass', 0.85, h * 0.55)
        a.soft(f'M{x},{y + h}V{y + h * .86}H{x + w}V{y + h}z', '#3a1730', 0.5, 6)


def leaf(a, x, w, top, foot, c, lean=14):
    """One leaf, swung towards us."""
    w *= 1.9
    a.form(
        f'M{x},{top}L{x + w},{top + lean}V{foot + lean * .4}L{x},{foot}z', c, ol=5, shade=6, rim=3,
        detail=''.join(stroke(f'M{x + w * k / 3},{top}V{foot + 20}', w=3) for k in (1, 2)),
    )  # fmt: skip


def arch(x, y, w, h):
    return f'M{x},{y + h}V{y + w * .28}Q{x + w / 2},{y - w * .16} {x + w},{y + w * .28}V{y + h}z'


def grand(a, t, is_open):
    """Two leaves with glass, for those who received a medal."""
    d = arch(14, 10, 152, 268)
    a.line(d, 'ink', 25)
    a.line(d, t.trim, 15)
    if is_open:
        opening(a, d, 14, 10, 152, 268)
        leaf(a, 20, -18, 52, 274, t.lid)
        leaf(a, 160, 18, 52, 274, t.lid)
        return
    a.form(d, t.lid, ol=5, shade=8, rim=4)
    for x in (28, 98):
        a.box(x, 66, 54, 92, 'glass', r=4, ol=4, shade=5, rim=0)
        a.line(f'M{x + 14},150l24,-76', '#fff6d8', 7, 0.6)
        a.box(x, 176, 54, 82, dark(t.lid, 0.16), r=4, ol=4, shade=4, rim=2)
    a.line('M90,14V278', 'ink', 5)
    for x in (79, 101):
        a.disc(x, 170, 7, t.metal, ol=3, shade=2, rim=1)


def vault(a, t, is_open):
    d = ellipse(95, 175, 84)
    a.form('M4,279V150Q14,62 95,62Q176,62 186,150V279z', dark(t.stone, 0.12), ol=5, shade=8, rim=4)
    a.line(d, 'ink', 17)
    a.line(d, t.metal, 9)
    if is_open:
        opening(a, d, 11, 91, 168, 168)
        with a.inside(d):
            for x, y in ((70, 226), (96, 226), (122, 226), (83, 206), (109, 206), (96, 186)):
                a.box(x - 14, y, 27, 18, 'brass', r=3, ol=3.4, shade=3, rim=2)
        a.form('M12,98Q-2,175 12,252Q30,175 12,98z', 'steel', ol=5, shade=5, rim=3)
        return
    a.form(d, 'steel', ol=5, shade=12, rim=6)
    a.disc(95, 175, 58, 'iron', ol=4, shade=7, rim=4)
    a.rivets([(95 + 71 * x, 175 + 71 * y) for x, y in ((1, 0), (-1, 0), (0, 1), (0, -1), (0.7, 0.7), (-0.7, 0.7), (0.7, -0.7), (-0.7, -0.7))], 5)
    for turn in (20, 80, 140):
        with a.at(95, 175, turn):
            a.beam(-44, 0, 44, 0, 11, t.metal, ol=4)
            for x in (-46, 46):
                a.disc(x, 0, 9, t.metal, ol=3.6, shade=2, rim=2)
    a.disc(95, 175, 17, t.metal, ol=4, shade=4, rim=3)


def roller(a, t, is_open):
    d = rounded(14, 16, 182, 263, 5)
    a.line(d, 'ink', 25)
    a.line(d, t.metal, 15)
    if is_open:
        opening(a, d, 14, 16, 182, 263)
        with a.inside(d):
            for x, y, r in ((62, 238, 30), (112, 246, 22), (150, 230, 36)):
                a.wheel(x, y, r, 8, 'iron', back='oil')
    shown = 60 if is_open else 262
    a.box(14, 16, 182, shown, t.lid, ol=4.6, shade=8, rim=4, detail=''.join(stroke(f'M14,{y}h182', w=4, o=0.5) + stroke(f'M14,{y + 4}h182', '#ffe9b0', 2, 0.4) for y in frange(38, 280, 22)))
    a.box(88, 16 + shown - 20, 34, 13, t.metal, r=5, ol=3.6, shade=2, rim=2)


def barn(a, t, is_open):
    d = rounded(14, 14, 202, 265, 4)
    a.line(d, 'ink', 25)
    a.line(d, t.trim, 15)
    opening(a, d, 14, 14, 202, 265)
    if is_open:
        with a.inside(d):
            a.form('M20,279Q30,214 76,212Q130,204 140,279z', 'sand', ol=4.4, shade=7, rim=4)
            for x in range(34, 130, 13):
                a.line(f'M{x},262l9,-22', 'ochre', 3.4, 0.7)
        leaf(a, 16, -14, 18, 272, t.stable)
        leaf(a, 214, 14, 18, 272, t.stable)
        return
    for x in (14, 115):
        a.box(x, 130, 101, 148, t.stable, ol=5, shade=7, rim=4, detail=a.planks(x, 130, 101, 148, 25, vert=True, nails=False))
        a.line(f'M{x + 12},142L{x + 89},266M{x + 89},142L{x + 12},266', 'ink', 17)
        a.line(f'M{x + 12},142L{x + 89},266M{x + 89},142L{x + 12},266', t.trim, 9)
        a.line(rounded(x + 9, 139, 83, 130, 2), t.trim, 7)


def plank(a, t, is_open):
    d = arch(14, 10, 132, 268)
    a.line(d, 'ink', 25)
    a.line(d, t.trim, 15)
    if is_open:
        opening(a, d, 14, 10, 132, 268)
        leaf(a, 18, -16, 44, 274, 'woodL')
        return
    a.form(d, 'wood', ol=5, shade=8, rim=4, detail=a.planks(14, 10, 132, 268, 27, vert=True, nails=False))
    for y in (88, 218):
        a.box(16, y, 104, 14, 'ironD', r=4, ol=3.8, shade=3, rim=2)
        a.rivets([(x, y + 7) for x in (32, 60, 88)], 3.4)
    a.disc(124, 156, 9, t.metal, ol=3.6, shade=2, rim=2)
    a.form('M58,116V62Q80,40 102,62V116z', 'glass', ol=4, shade=4, rim=0)


def batwing(a, t, is_open):
    d = rounded(14, 12, 158, 267, 10)
    a.line(d, 'ink', 25)
    a.line(d, t.trim, 15)
    opening(a, d, 14, 12, 158, 267)
    with a.inside(d):  # bottles on the shelf at the back
        a.box(30, 96, 126, 8, 'woodD', ol=3, shade=0, rim=0)
        for i, c in enumerate(('teal', 'red', 'glass', 'leaf', 'plum', 'ochre')):
            x = 36 + i * 20
            a.form(f'M{x},96V76L{x + 4},68V58H{x + 9}V68L{x + 13},76V96z', c, ol=3, shade=2, rim=1.5)
    if is_open:
        leaf(a, 20, -18, 128, 226, 'woodL', 10)
        leaf(a, 166, 18, 128, 226, 'woodL', 10)
        return
    for s, x in ((1, 20), (-1, 166)):
        wing = f'M{x},126Q{x + s * 36},112 {x + s * 70},142V226Q{x + s * 36},244 {x},232z'
        a.form(wing, 'woodL', ol=5, shade=5, rim=3, detail=''.join(stroke(f'M0,{y}H190', w=3.6, o=0.45) for y in frange(142, 240, 15)))


def burrow(a, t, is_open):
    d = ellipse(60, 72, 50)
    a.line(d, 'ink', 20)
    a.line(d, 'woodL', 11)
    if is_open:
        opening(a, d, 10, 22, 100, 100)
        a.form('M10,30Q-2,72 10,116Q22,72 10,30z', 'leaf', ol=4.6, shade=3, rim=2)
        return
    a.form(d, 'leaf', ol=4.6, shade=7, rim=4, detail=a.planks(10, 20, 100, 104, 20, vert=True, nails=False))
    a.disc(60, 72, 8, t.metal, ol=3.6, shade=2, rim=2)
    a.form(ellipse(60, 44, 13, 9), 'glass', ol=3.6, shade=2, rim=0)


SIZES = dict(grand=(180, 280), vault=(190, 280), roller=(210, 280), barn=(230, 280), plank=(160, 280), batwing=(186, 280), burrow=(120, 126))
KINDS = dict(
    townhall=grand, bank=vault, factory=roller, stable=barn, workshop=plank, saloon=batwing, saloon2=batwing, saloon3=batwing,
    shed=plank, underground=burrow, water=plank, balloon=burrow,
)  # fmt: skip


def add_doors(town, house):
    kind = KINDS[house]
    w, h = SIZES[kind.__name__]
    for state in ('door', 'open'):
        add(f'{town}/{house}_{state}', lambda a, s=state: kind(a, TOWNS[town], s == 'open'), w, h, pivot=(0.5, 0))
