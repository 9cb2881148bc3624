"""What the houses of the main streets are made of. Each town builds in its own way: painted boards on the prairie, iron
plates below the volcano, hewn stone and copper in the cavern."""
import math
from types import SimpleNamespace

from kit import PALETTE, color, dark, ellipse, n, polygon

INK = PALETTE['ink']


def stroke(d, c=INK, w=2.4, o=0.35):
    return f'<path d="{d}" fill="none" stroke="{color(c)}" stroke-width="{n(w)}" stroke-opacity="{o}" stroke-linecap="round"/>'


# --- detail for form(): x, y, w, h is the covered area
def boards(a, x, y, w, h, step=24):
    return a.planks(x, y, w, h, step, nails=False)


def upright(a, x, y, w, h, step=30):
    return a.planks(x, y, w, h, step, vert=True, nails=False)


def bricks(a, x, y, w, h, row=18, long=38):
    out, r = '', a.random
    for i in range(int(h / row) + 1):
        yy, shift = y + i * row, (i % 2) * long / 2
        joints = ''.join(f'M{n(px)},{n(yy)}v{row}' for px in frange(x + shift, x + w, long))
        out += stroke(f'M{n(x)},{n(yy)}h{n(w)}' + joints, o=0.27)
        for _ in range(int(w / 150) + 1):
            px = x + shift + long * r.randrange(max(1, int(w / long)))
            lit = r.random() < 0.5
            out += f'<path d="M{n(px + 2)},{n(yy + 2)}h{long - 4}v{row - 4}h{4 - long}z" fill="{"#ffe9b0" if lit else "#3a1730"}" fill-opacity="{.16 if lit else .12}"/>'
    return out


def plates(a, x, y, w, h, step=84):
    """Riveted sheets that have rusted a little."""
    out, r = '', a.random
    for i, yy in enumerate(frange(y, y + h, step)):
        out += stroke(f'M{n(x)},{n(yy)}h{n(w)}', w=3, o=0.5) + stroke(f'M{n(x)},{n(yy + 3)}h{n(w)}', '#ffe9b0', 1.8, 0.3)
        for px in frange(x + (i % 2) * step * 0.7, x + w, step * 1.4):
            out += stroke(f'M{n(px)},{n(yy)}v{step}', w=3, o=0.45)
        for px in frange(x + 11, x + w, 21):
            out += f'<circle cx="{n(px)}" cy="{n(yy + 10)}" r="2.7" fill="{INK}" fill-opacity=".5"/><circle cx="{n(px - .8)}" cy="{n(yy + 9)}" r="1.2" fill="#ffe9b0" fill-opacity=".7"/>'
        for _ in range(int(w / 90)):
            px = x + r.random() * w
            out += stroke(f'M{n(px)},{n(yy + 12)}v{n(12 + r.random() * step * .6)}', '#8e3a22', 4 + r.random() * 7, 0.2)
    return out


def ripples(a, x, y, w, h, step=15):
    """Corrugated iron."""
    d1 = ''.join(f'M{n(px)},{n(y)}v{n(h)}' for px in frange(x + step / 2, x + w, step))
    d2 = ''.join(f'M{n(px + 5)},{n(y)}v{n(h)}' for px in frange(x + step / 2, x + w, step))
    return stroke(d1, w=3.4, o=0.32) + stroke(d2, '#ffe9b0', 2.4, 0.28)


def blocks(a, x, y, w, h, row=46):
    """Hewn stones of all lengths."""
    out, r, yy = '', a.random, y
    while yy < y + h:
        high = row * r.uniform(0.8, 1.15)
        out += stroke(f'M{n(x)},{n(yy)}q{n(w / 2)},{n(r.uniform(-4, 4))} {n(w)},0', w=3.4, o=0.38)
        px = x - r.random() * row
        while px < x + w:
            long = row * r.uniform(1, 2.1)
            if r.random() < 0.4:
                out += f'<path d="M{n(px + 4)},{n(yy + 4)}h{n(long - 8)}v{n(high - 8)}h{n(8 - long)}z" fill="{"#ffe9b0" if r.random() < .55 else "#3a1730"}" fill-opacity=".13"/>'
            px += long
            out += stroke(f'M{n(px)},{n(yy)}l{n(r.uniform(-4, 4))},{n(high)}', w=3.4, o=0.38)
            out += stroke(f'M{n(px + 5)},{n(yy + 5)}h{n(row * .5)}', '#ffe9b0', 2.6, 0.3)
        yy += high
    return out


def shingles(a, x, y, w, h, row=19, wide=26):
    out = ''
    for i, yy in enumerate(frange(y, y + h, row)):
        xx = x - (i % 2) * wide / 2
        out += stroke(f'M{n(xx)},{n(yy)}' + f'q{wide / 2},{row * .75} {wide},0' * (int(w / wide) + 2), w=2.6, o=0.42)
    return out


def frange(start, end, step):
    while start < end:
        yield start
        start += step


# --- the three towns
TOWNS = dict(
    gushmere=SimpleNamespace(
        name='gushmere', wall=boards, base=bricks, roof=shingles, rough=upright, metal='brass', trim='cream', stone='stone', lid='teal',
        sheet='#8d5a3a', townhall='#e8d3a4', bank='#b9a48c', factory='#b4553f', stable='#b5482f', workshop='#5d8f88', saloon='#d9a04a',
        glow=0,
    ),
    vantrel=SimpleNamespace(
        name='vantrel', wall=plates, base=blocks, roof=ripples, rough=ripples, metal='brass', trim='#8c5a3c', stone='#6f5860', lid='#8e4630',
        sheet='#6a4a44', townhall='#a8664a', bank='#75616c', factory='#85505a', stable='#a5713f', workshop='#587078', saloon='#9c4a3c',
        shed='#7d6a58', saloon2='#b06a34', underground='#735c60', glow=0.25,
    ),
    underground=SimpleNamespace(
        name='underground', wall=blocks, base=blocks, roof=shingles, rough=upright, metal='#c9763f', trim='#d3b48c', stone='#7d6a72', lid='#4f8a7c',
        sheet='#5a4a50', townhall='#a58a80', bank='#8a7a8a', factory='#93605a', stable='#9a7250', workshop='#5f7c88', saloon='#a8763f',
        saloon3='#a9683a', water='#7a6a62', balloon='#8a6a4a', glow=0.5,
    ),
)  # fmt: skip


# --- parts of a house
def wall(a, t, x, y, w, h, c, material=None, **k):
    k = {**dict(ol=5.4, shade=16, rim=6), **k}
    a.box(x, y, w, h, c, detail=(material or t.wall)(a, x, y, w, h), **k)


def trim(a, x, y, w, h, c, **k):
    a.box(x, y, w, h, c, **{**dict(r=3, ol=4.8, shade=4, rim=3), **k})


def pane(a, x, y, w, h, frame='cream', round_=False, glow=0.3, bars=False):
    """A lit window."""
    top = f'M{x},{y + w / 2}A{w / 2},{w / 2} 0 0 1 {x + w},{y + w / 2}' if round_ else f'M{x},{y}H{x + w}'
    d = f'{top}V{y + h}H{x}z'
    if glow:
        a.glow(x + w / 2, y + h / 2, w * 1.5, 'glass', glow, h * 1.15)
    a.line(d, 'ink', 15)
    a.line(d, frame, 9)
    a.form(d, 'glass', ol=3, shade=6, rim=0, to='ochre')
    with a.inside(d):
        a.flat(polygon(((x + w * 0.1, y + h), (x + w * 0.6, y), (x + w * 0.84, y), (x + w * 0.34, y + h))), '#fff6d8', 0.45)
        if bars:
            a.line(''.join(f'M{n(x + w * k / 4)},{y}V{y + h}' for k in (1, 2, 3)), 'ink', 8)
            a.line(''.join(f'M{n(x + w * k / 4)},{y}V{y + h}' for k in (1, 2, 3)), 'iron', 3.6)
        else:
            cross = f'M{n(x + w / 2)},{y}V{y + h}M{x},{n(y + h * .45)}H{x + w}'
            a.line(cross, 'ink', 7)
            a.line(cross, frame, 3.6)
    a.box(x - 10, y + h, w + 20, 11, frame, r=2, ol=4, shade=3, rim=2)


def shutters(a, x, y, w, h, c):
    for sx in (x - 34, x + w + 10):
        a.box(sx, y, 24, h, c, ol=4, shade=4, rim=2, detail=''.join(stroke(f'M{sx},{n(yy)}h24', w=3) for yy in frange(y + 10, y + h, 11)))


def lamp(a, x, y, s=1, lit=0.7):
    """On a bracket; its light falls on the wall."""
    with a.at(x, y, 0, s):
        a.glow(0, 22, 96, 'glass', lit)
        a.line('M0,-14V6', 'ink', 7)
        a.form('M-17,6H17L11,38H-11z', 'glass', ol=4, shade=3, rim=0)
        a.form('M-22,8L0,-12L22,8z', 'ironD', ol=4, shade=3, rim=2)
        a.box(-14, 36, 28, 8, 'ironD', ol=3.6, shade=2, rim=1)
        a.flat(ellipse(0, 23, 5, 9), '#fffbe6')


def flower_box(a, x, y, w):
    a.box(x, y, w, 20, 'wood', ol=4, shade=4, rim=2)
    for i in range(int(w / 17)):
        cx, cy = x + 9 + i * 17, y - 3 + (i % 2) * 4
        a.disc(cx, cy, 10, 'leaf', ol=3, shade=2, rim=1)
        a.disc(cx, cy - 5, 6, ('red', 'cream', 'brass')[i % 3], ol=2.4, shade=1, rim=1)


def chimney(a, x, top, foot, w, c='#8e4a3a', cap='coal', material=bricks):
    a.form(
        f'M{x - w * .5},{foot}L{x - w * .4},{top}H{x + w * .4}L{x + w * .5},{foot}z', c, ol=5, shade=9, rim=5,
        detail=material(a, x - w / 2, top, w, foot - top),
    )  # fmt: skip
    a.box(x - w * 0.5, top - 4, w, 20, cap, r=3, ol=4.8, shade=4, rim=3)


def column(a, x, top, foot, c, w=34):
    a.box(
        x - w / 2, top, w, foot - top, c, ol=5, shade=6, rim=4,
        detail=stroke(f'M{n(x - w * .16)},{top}V{foot}M{n(x + w * .16)},{top}V{foot}', w=3, o=0.25),
    )  # fmt: skip
    for y, h in ((top - 4, 18), (foot - 20, 20)):
        trim(a, x - w / 2 - 8, y, w + 16, h, c)


def gear(a, x, y, r, c='brass', teeth=10, hole='woodD'):
    pts = []
    for i in range(teeth * 4):
        k = r if i % 4 in (1, 2) else r * 0.8
        t = math.pi * 2 * (i - 0.5) / (teeth * 4)
        pts.append((x + math.cos(t) * k, y + math.sin(t) * k))
    a.form(polygon(pts), c, ol=5, shade=7, rim=4)
    a.disc(x, y, r * 0.56, dark(c, 0.18), ol=4, shade=4, rim=2)
    a.disc(x, y, r * 0.2, hole, ol=4, shade=0, rim=0)
    for k in range(5):
        t = math.pi * 2 * k / 5
        a.disc(x + math.cos(t) * r * 0.39, y + math.sin(t) * r * 0.39, r * 0.075, hole, ol=2.4, shade=0, rim=0)


def pipe(a, points, w=20, c='iron'):
    a.limb(points, w, c, 4.4)


