"""Panels, buttons and all other widgets. Frames stretch in their middle four pixels only, so that the painted edge
runs on like the grain of a board."""
from kit import PALETTE, add, bright, color, dark, ellipse, light, mix, n, picture, polygon, rounded

STATES = ('normal', 'hover', 'pressed', 'disabled')


def stretch(name, draw, w, h, **options):
    """A nine-slice whose middle is four pixels."""
    add(name, draw, w, h, border=(w / 2 - 2, h / 2 - 2, w / 2 - 2, h / 2 - 2), **{**dict(paint=0.45), **options})


def faded(c, state):
    return (
        mix(mix(c, 'cream', 0.45), '#a39a90', 0.45)
        if state == 'disabled'
        else bright(c)
        if state == 'hover'
        else dark(c, 0.14)
        if state == 'pressed'
        else color(c)
    )


def brass_corner(a, x, y, sx, sy, size):
    """An L of brass with a screw, as on a sea chest."""
    s, t = size, size * 0.42
    pts = (
        (0, 0),
        (s, 0),
        (s + t * 0.3, t * 0.5),
        (s, t),
        (t * 1.25, t * 1.05),
        (t * 1.05, t * 1.25),
        (t, s),
        (t * 0.5, s + t * 0.3),
        (0, s),
    )
    a.form(polygon([(x + px * sx, y + py * sy) for px, py in pts]), 'brass', ol=3, shade=3, rim=1.5)
    cx, cy = x + t * 0.58 * sx, y + t * 0.58 * sy
    a.disc(cx, cy, t * 0.2, 'ochre', ol=1.5, shade=0, rim=1)
    a.line(f'M{n(cx - t * .12)},{n(cy - t * .12)}L{n(cx + t * .12)},{n(cy + t * .12)}', 'ink', 1.5)


def boards(a, x, y, w, h, t, c, r=12):
    """Four boards round an opening."""
    a.soft(rounded(x + 2, y + 6, w - 4, h - 2, r), 'ink', 0.5, 4)
    a.form(rounded(x, y, w, h, r), c, ol=4, shade=5, rim=3)
    for i, o in ((t * 0.36, 0.3), (t * 0.62, 0.22)):
        a.line(rounded(x + i, y + i, w - 2 * i, h - 2 * i, max(2, r - i)), 'ink', 1.6, o)
        a.line(rounded(x + i + 2, y + i + 2, w - 2 * i - 4, h - 2 * i - 4, max(2, r - i)), '#ffe9b0', 1.2, o * 0.8)


def sheet_of_paper(a, x, y, w, h, r=4, c='paper', edge=18):
    """Cream paper that darkens towards its edge."""
    d = rounded(x, y, w, h, r)
    a.raw(f'<path d="{d}" fill="{color(c)}"/>')
    with a.inside(d):
        a.raw(f'<path d="{d}" fill="none" stroke="{mix(c, "ochre", .55)}" stroke-opacity=".5" stroke-width="{edge}" filter="{a.blur(7)}"/>')
        a.raw(
            f'<path d="{d}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="9" filter="{a.blur(4)}" transform="translate(0,2)"/>'
        )
    a.line(d, 'ink', 3.4)


def panel(a, wood='wood', paper='paper', corners=True, t=28):
    boards(a, 8, 6, a.w - 16, a.h - 20, t, wood, 14)
    sheet_of_paper(a, 8 + t, 6 + t, a.w - 16 - 2 * t, a.h - 20 - 2 * t, c=paper)
    if corners:
        for x, sx in ((5, 1), (a.w - 5, -1)):
            for y, sy in ((3, 1), (a.h - 11, -1)):
                brass_corner(a, x, y, sx, sy, 46)


stretch('ui/panel', panel, 200, 200)
stretch('ui/panel_plain', lambda a: panel(a, corners=False, t=18), 120, 120)
stretch('ui/panel_dark', lambda a: panel(a, 'woodD', '#8a5a34', False, 14), 120, 120)
stretch('ui/popup', lambda a: panel(a, 'red', t=26), 200, 200)


def loose_paper(a):
    a.soft(rounded(8, 12, a.w - 16, a.h - 20, 6), 'ink', 0.45, 5)
    sheet_of_paper(a, 8, 6, a.w - 16, a.h - 20, 7, edge=26)


stretch('ui/paper', loose_paper, 100, 100)


def inset(a, c='#e6cf9f', r=10):
    d = rounded(3, 3, a.w - 6, a.h - 6, r)
    a.raw(f'<path d="{d}" fill="{color(c)}"/>')
    with a.inside(d):
        a.raw(
            f'<path d="{d}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".55" stroke-width="10" filter="{a.blur(4)}" transform="translate(3,4)"/>'
        )
    a.line(d, 'ink', 3)
    a.line(f'M{r + 4},{a.h - 1.5}H{a.w - r - 4}', '#ffe9b0', 1.5, 0.6)


stretch('ui/inset', inset, 60, 60)
def inset_frame(a):
    """The edge of something that lies a little deeper than its surroundings."""
    d = rounded(3, 3, a.w - 6, a.h - 6, 4)
    with a.inside(d):
        a.raw(f'<path d="{d}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".7" stroke-width="14" filter="{a.blur(5)}" transform="translate(4,6)"/>')
    a.line(d, 'ink', 3)


stretch('ui/inset_frame', inset_frame, 60, 60)
for name, colour in dict(clay='#e8c49c', plum='#ddc6bb', sage='#d3cfa6', straw='#efd98f').items():
    stretch(f'ui/inset_{name}', lambda a, c=colour: inset(a, c), 60, 60)
stretch('ui/inset_dark', lambda a: inset(a, '#5a3a26'), 60, 60)


def digit(a):
    """One drum of a mechanical counter, behind its window."""
    d = rounded(2, 2, a.w - 4, a.h - 4, 6)
    fill = a.gradient(((0, '#2c1a10'), (0.45, '#7a5233'), (1, '#2c1a10')))
    a.raw(f'<path d="{d}" fill="{fill}"/>')
    a.line(d, 'ink', 3.4)
    a.line(rounded(4, 4, a.w - 8, a.h - 8, 5), 'brass', 1.6, 0.75)


stretch('ui/digit', digit, 52, 88)


# --- buttons
def plank(a, c, state, metal='brass', studs=True):
    down = 6 if state == 'pressed' else 0
    c = faded(c, state)
    x, y, w, h, r = 6, 5 + down, a.w - 12, a.h - 20, 16
    if not down:
        a.soft(rounded(x + 3, y + 8, w - 6, h + 2, r), 'ink', 0.55, 4)
    a.form(rounded(x, y + 7 - down * 0.7, w, h, r), dark(c, 0.5), ol=4, shade=0, rim=0)
    a.form(rounded(x, y, w, h, r), c, ol=4, shade=6, rim=3.2, vert=True)
    a.line(rounded(x + 8, y + 8, w - 16, h - 16, r - 6), 'ink', 1.6, 0.28)
    a.line(rounded(x + 9.5, y + 10, w - 19, h - 19, r - 7), '#ffe9b0', 1.4, 0.38)
    with a.inside(rounded(x + 2, y + 2, w - 4, h - 4, r - 2)):
        for i, o in ((0.36, 0.16), (0.5, 0.1), (0.69, 0.16)):
            a.line(f'M{x + 12},{n(y + h * i)}H{x + w - 12}', 'ink', 1.5, o)
        if state != 'disabled':
            a.soft(f'M{x},{y}h{w}v{n(h * .36)}h{-w}z', '#fff0c4', 0.26, 4)
        if down:
            a.soft(f'M{x},{y}h{w}v{n(h * .18)}h{-w}z', 'ink', 0.5, 5)
    if studs:
        for sx in (x + 17, x + w - 17):
            for sy in (y + 17, y + h - 17):
                a.disc(sx, sy, 4.4, metal if state != 'disabled' else '#a39a90', ol=2, shade=1.4, rim=1)


for state in STATES:
    for kind, c in (('wood', 'wood'), ('teal', 'teal'), ('red', 'red')):
        stretch(f'ui/button_{kind}_{state}', lambda a, c=c, s=state: plank(a, c, s), 120, 100)


def paper_button(a, state):
    d = rounded(5, 5 + (3 if state == 'pressed' else 0), a.w - 10, a.h - 16, 12)
    if state not in ('pressed', 'disabled'):
        a.soft(rounded(7, 12, a.w - 14, a.h - 18, 12), 'ink', 0.45, 4)
    c = dict(normal='paper', hover='#fff4d6', pressed='#dcc38d', disabled='#cfc4ae')[state]
    a.form(d, c, ol=3.4, shade=4, rim=2, vert=True)
    a.line(rounded(12, 12, a.w - 24, a.h - 30, 7), 'red' if state != 'disabled' else '#a39a90', 2, 0.75)


for state in STATES:
    stretch(f'ui/button_paper_{state}', lambda a, s=state: paper_button(a, s), 80, 80)


def round_button(a, c, state):
    """A brass-ringed knob, for closing, adding, turning pages."""
    down = 4 if state == 'pressed' else 0
    m, r = a.w / 2, a.w / 2 - 10
    a.soft(ellipse(m, m + 6, r), 'ink', 0.5, 4)
    a.disc(m, m - 2 + down, r, 'brass' if state != 'disabled' else '#a39a90', ol=4, shade=4, rim=3)
    a.disc(m, m - 2 + down, r - 10, faded(c, state), ol=3, shade=5, rim=2.5)
    a.soft(ellipse(m - r * 0.18, m - r * 0.42 + down, r * 0.45, r * 0.22), '#fff0c4', 0.4 if state != 'disabled' else 0.12, 4)


for state in STATES:
    for kind, c in (('red', 'red'), ('teal', 'teal'), ('wood', 'wood')):
        add(f'ui/round_{kind}_{state}', lambda a, c=c, s=state: round_button(a, c, s), 120, 120, paint=0.5)


# --- choices
def tick(a, x, y, s, c='teal', w=9):
    d = f'M{n(x - s)},{n(y)}L{n(x - s * .25)},{n(y + s * .75)}L{n(x + s)},{n(y - s * .8)}'
    a.line(d, 'ink', w + 6)
    a.line(d, c, w)
    a.line(f'M{n(x - s * .2)},{n(y + s * .55)}L{n(x + s * .85)},{n(y - s * .75)}', light(c, 0.7), 2, 0.7)


def check(a, on, state, round_=False):
    c = dict(normal='paper', hover='#fff4d6', pressed='#dcc38d', disabled='#cfc4ae')[state]
    wood = faded('wood', state if state == 'disabled' else 'normal')
    if round_:
        a.disc(40, 40, 33, wood, ol=4, shade=3, rim=2)
        a.disc(40, 40, 23, c, ol=3, shade=0, rim=0)
        if on:
            a.disc(40, 40, 14, 'red' if state != 'disabled' else '#a39a90', ol=3, shade=3, rim=2)
        return
    a.box(7, 7, 66, 66, wood, r=12, ol=4, shade=3, rim=2)
    a.box(17, 17, 46, 46, c, r=5, ol=3, shade=0, rim=0)
    with a.inside(rounded(17, 17, 46, 46, 5)):
        a.raw(
            f'<path d="{rounded(17, 17, 46, 46, 5)}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".5" stroke-width="8" filter="{a.blur(3)}"/>'
        )
    if on:
        tick(a, 43, 38, 23, 'teal' if state != 'disabled' else '#8f8a80')


for state in STATES:
    for on in (False, True):
        word = 'on' if on else 'off'
        add(f'ui/check_{word}_{state}', lambda a, o=on, s=state: check(a, o, s), 80, 80, paint=0.5)
        add(f'ui/radio_{word}_{state}', lambda a, o=on, s=state: check(a, o, s, True), 80, 80, paint=0.5)


def switch(a, on, state):
    inset_c = ('teal' if on else '#8a5a34') if state != 'disabled' else '#b5aa98'
    d = rounded(6, 12, 128, 56, 28)
    a.form(d, inset_c, ol=4, shade=0, rim=0)
    with a.inside(d):
        a.raw(
            f'<path d="{d}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".6" stroke-width="12" filter="{a.blur(4)}" transform="translate(2,4)"/>'
        )
    x = 100 if on else 40
    a.disc(x, 40, 30, faded('brass', state), ol=4, shade=4, rim=3)
    a.disc(x, 40, 12, faded('ochre', state), ol=2, shade=2, rim=1)


for state in STATES:
    for on in (False, True):
        add(f'ui/switch_{"on" if on else "off"}_{state}', lambda a, o=on, s=state: switch(a, o, s), 140, 80, paint=0.5)


def knob(a, state):
    c = faded('brass', state)
    a.soft(ellipse(40, 46, 28), 'ink', 0.5, 4)
    a.disc(40, 40 + (2 if state == 'pressed' else 0), 30, c, ol=4, shade=5, rim=3)
    a.disc(40, 40 + (2 if state == 'pressed' else 0), 14, faded('red', state), ol=3, shade=3, rim=2)


for state in STATES:
    add(f'ui/slider_knob_{state}', lambda a, s=state: knob(a, s), 80, 84, paint=0.5)
stretch('ui/slider_track', lambda a: inset(a, '#5a3a26', 12), 44, 28)


def bar(a):
    """What fills a slider: one lit cylinder."""
    a.form(rounded(2, 2, a.w - 4, a.h - 4, 9), 'brass', ol=2.5, shade=4, rim=0, vert=True)
    a.line(f'M10,7H{a.w - 10}', '#fff3cf', 4, 0.55)


stretch('ui/slider_fill', bar, 44, 28)

stretch('ui/scroll_track', lambda a: inset(a, '#7a5233', 14), 40, 60)


def thumb(a, state):
    a.form(rounded(4, 4, a.w - 8, a.h - 8, 13), faded('woodL', state), ol=3.5, shade=4, rim=2.5)
    for dy in (-9, 0, 9):
        a.line(f'M13,{a.h / 2 + dy}H{a.w - 13}', 'ink', 2.4, 0.55)


for state in STATES:
    stretch(f'ui/scroll_thumb_{state}', lambda a, s=state: thumb(a, s), 40, 80)


def field(a, state):
    c = dict(normal='#fbf0d6', hover='#fff7e3', focus='#fffaf0', disabled='#d3c8b2')[state]
    inset(a, c, 10)
    if state == 'focus':
        a.line(rounded(3, 3, a.w - 6, a.h - 6, 10), 'ink', 5)
        a.line(rounded(3, 3, a.w - 6, a.h - 6, 10), 'teal', 3.4)


for state in ('normal', 'hover', 'focus', 'disabled'):
    stretch(f'ui/field_{state}', lambda a, s=state: field(a, s), 60, 60)


add('ui/arrow_down', lambda a: a.form('M8,15h32l-16,20z', 'red', ol=3.4, shade=2, rim=1.5), 48, 48, paint=0.4)


def row(a, c, o):
    a.flat(rounded(2, 2, a.w - 4, a.h - 4, 8), c, o)
    a.line(rounded(2, 2, a.w - 4, a.h - 4, 8), 'ochre', 2, 0.8)


stretch('ui/row_hover', lambda a: row(a, 'brass', 0.35), 40, 40)
stretch('ui/row_selected', lambda a: row(a, 'brass', 0.75), 40, 40)


def tab(a, state):
    chosen = state == 'selected'
    top = 4 if chosen else 14
    d = f'M6,{a.h + 10}V{top + 18}Q6,{top} 24,{top}H{a.w - 24}Q{a.w - 6},{top} {a.w - 6},{top + 18}V{a.h + 10}z'
    c = 'paper' if chosen else faded('woodL', state)
    a.form(d, c, ol=4, shade=0 if chosen else 5, rim=3)
    if not chosen:
        a.soft(f'M0,{a.h - 14}H{a.w}V{a.h + 8}H0z', 'ink', 0.35, 6)


for state in ('normal', 'hover', 'selected', 'disabled'):
    add(f'ui/tab_{state}', lambda a, s=state: tab(a, s), 100, 84, paint=0.45, border=(48, 40, 48, 40))


def chosen(a):
    """Round the control that the keyboard has chosen; bright on paper, wood and sky."""
    d = rounded(11, 11, a.w - 22, a.h - 22, 15)
    a.raw(f'<path d="{d}" fill="none" stroke="#fff0b0" stroke-width="14" stroke-opacity=".8" filter="{a.blur(4)}"/>')
    a.line(d, 'ink', 13)
    a.line(d, '#ffc52e', 7.5)


stretch('ui/chosen', chosen, 72, 72, paint=0)


def tooltip(a):
    a.soft(rounded(8, 12, a.w - 16, a.h - 18, 12), 'ink', 0.5, 5)
    a.form(rounded(6, 5, a.w - 12, a.h - 18, 12), '#4a2c1c', ol=3.5, shade=4, rim=2)
    a.line(rounded(12, 11, a.w - 24, a.h - 30, 8), 'brass', 2, 0.9)


stretch('ui/tooltip', tooltip, 80, 80)


def aged(a, d):
    """Paper within path d, browned by its edge, and lit at the top left."""
    a.form(d, 'paper', ol=0, shade=0, rim=0, vert=True, to='#ecd5a6')
    with a.inside(d):
        a.raw(f'<path d="{d}" fill="none" stroke="#b9782f" stroke-opacity=".34" stroke-width="26" filter="{a.blur(9)}"/>')
        a.raw(
            f'<path d="{d}" fill="none" stroke="#fffaf0" stroke-opacity=".75" stroke-width="7" filter="{a.blur(2)}" transform="translate(4,5)"/>'
        )


def speech(a):
    """The window people talk in; the client draws its tail in the same cream."""
    a.soft(rounded(12, 16, a.w - 24, a.h - 26, 34), 'ink', 0.5, 6)
    d = rounded(8, 6, a.w - 16, a.h - 24, 34)
    aged(a, d)
    a.line(d, 'ink', 5)
    a.line(rounded(19, 17, a.w - 38, a.h - 46, 25), 'brass', 3, 0.8)


stretch('ui/speech', speech, 140, 140)


def character_speech(a, x):
    """What somebody says below their card; the tail rises to it at `x`."""
    d = f'M44,44H{x - 30}L{x},6L{x + 30},44H616Q650,46 650,82V210Q648,244 612,246H46Q12,246 10,212V80Q12,46 44,44z'
    a.soft(d, 'ink', 0.45, 6)
    a.form(d, 'paper', ol=5, shade=5, rim=0, vert=True)
    a.line(rounded(22, 57, a.w - 44, 176, 25), 'brass', 3, 0.8)


for i, x in enumerate((170, 170, 490, 490)):
    add(f'menu/speech_{i}', lambda a, x=x: character_speech(a, x), 660, 268, paint=0.45)


def rod(a):
    """A scroll is wound round it: a turned stick with a brass knob at each end."""
    y, r = a.h / 2 - 4, 15
    a.soft(rounded(20, y + 8, a.w - 40, 2 * r - 4, 10), 'ink', 0.45, 5)
    for x, s in ((26, 1), (a.w - 26, -1)):
        a.disc(x - 6 * s, y, 13, 'brass', ol=4, shade=3, rim=2)
        a.form(rounded(x - 8, y - 19, 16, 38, 5), 'red', ol=4, shade=3, rim=2, vert=True)
    a.form(rounded(36, y - r, a.w - 72, 2 * r, 4), 'wood', ol=4, shade=5, rim=3, vert=True)
    a.line(f'M44,{n(y - 4)}H{n(a.w - 44)}M44,{n(y + 6)}H{n(a.w - 44)}', 'ink', 1.6, 0.25)


stretch('ui/scroll_rod', rod, 160, 64)


def scroll_paper(a):
    """Hangs between two rods; its sides are a little worn."""
    a.soft(f'M10,0H{a.w - 6}V{a.h}H10z', 'ink', 0.35, 5)
    a.form(f'M6,-10H{a.w - 6}V{a.h + 10}H6z', 'paper', ol=4, shade=0, rim=0)
    for x in (12, a.w - 12):
        a.line(f'M{x},0V{a.h}', 'ochre', 6, 0.25)


stretch('ui/scroll_paper', scroll_paper, 80, 40)


def picture_frame(a, c):
    """Gilded, round a portrait; what it frames shows through."""
    x, y, w, h = 6, 5, a.w - 12, a.h - 14
    hole = f'M{x + 24},{y + 34}V{y + h - 34}Q{x + 24},{y + h - 24} {x + 34},{y + h - 24}H{x + w - 34}Q{x + w - 24},{y + h - 24} {x + w - 24},{y + h - 34}V{y + 34}Q{x + w - 24},{y + 24} {x + w - 34},{y + 24}H{x + 34}Q{x + 24},{y + 24} {x + 24},{y + 34}z'
    a.form(rounded(x, y, w, h, 16) + hole, c, ol=4.6, shade=5, rim=3)
    a.line(rounded(x + 11, y + 11, w - 22, h - 22, 11), 'ink', 2, 0.4)
    for cx in (x + 13, x + w - 13):
        for cy in (y + 13, y + h - 13):
            a.disc(cx, cy, 9, 'red', ol=3.4, shade=2, rim=1.5)


stretch('ui/portrait_frame', lambda a: picture_frame(a, 'brass'), 120, 120)
stretch('ui/portrait_frame_plain', lambda a: picture_frame(a, 'woodL'), 120, 120)


def counter_frame(a):
    """Brass round a money counter, as on a till."""
    a.soft(rounded(8, 12, a.w - 14, a.h - 18, 14), 'ink', 0.5, 4)
    a.form(rounded(5, 4, a.w - 10, a.h - 14, 14), 'brass', ol=4, shade=5, rim=3, vert=True)
    a.form(rounded(15, 14, a.w - 30, a.h - 34, 7), '#3a2418', ol=3.4, shade=0, rim=0)


stretch('ui/counter', counter_frame, 72, 72)


def photo_frame(a):
    """The white edge of a photograph, round the picture that shows through."""
    d = f'M12,10H{a.w - 12}V{a.h - 14}H12z'
    a.soft(f'M8,14H{a.w - 6}V{a.h - 4}H8zM24,24V{a.h - 26}H{a.w - 24}V24z', 'ink', 0.55, 3)
    a.line(d, 'ink', 21)
    a.line(d, '#fff4da', 15)


stretch('ui/photo_frame', photo_frame, 80, 80, paint=0.3)


def table(a, c):
    """Repeats both ways, behind whole screens: long boards, a little different each."""
    r, s = a.random, a.w
    for i in range(4):
        y, h = s / 4 * i, s / 4
        shade = mix(c, 'woodD' if i % 2 else 'woodL', 0.08 + 0.06 * i)
        a.raw(f'<rect x="0" y="{y}" width="{s}" height="{h}" fill="{shade}"/>')
        for _ in range(34):
            x, yy, w, o = r.random() * s, y + 8 + r.random() * (h - 16), 60 + r.random() * 200, 0.05 + r.random() * 0.12
            for dx in (-s, 0, s):
                a.line(f'M{n(x + dx)},{n(yy)}q{n(w / 2)},{n(r.uniform(-1, 1))} {n(w)},0', 'ink' if o > 0.09 else '#ffe9b0', 2.4, o)
        a.flat(f'M0,{y}h{s}v3h-{s}z', 'ink', 0.6)
        a.flat(f'M0,{y + 3}h{s}v3h-{s}z', '#ffe9b0', 0.22)
        joint = s * (0.2 + 0.37 * i) % s
        a.line(f'M{n(joint)},{y + 2}v{h - 2}', 'ink', 3, 0.55)
        for dx in (-12, 12):
            for dy in (16, h - 14):
                a.flat(ellipse(joint + dx, y + dy, 3.2), 'ink', 0.6)


for name, c in (('table', '#8a5a36'), ('table_dark', '#4c3140')):
    add('ui/' + name, lambda a, c=c: table(a, c), 512, 512, paint=0, tile=True, alone=True)


def ribbon(a):
    """Behind headings."""
    for x, s in ((8, 1), (a.w - 8, -1)):
        a.form(
            polygon(((x, 26), (x + 60 * s, 26), (x + 60 * s, a.h - 8), (x, a.h - 8), (x + 20 * s, a.h / 2 + 9))),
            dark('red', 0.3),
            ol=4,
            shade=4,
            rim=2,
        )
    a.form(f'M38,8H{a.w - 38}V{a.h - 24}H38z', 'red', ol=4, shade=5, rim=3, vert=True)
    a.line(f'M38,17H{a.w - 38}M38,{a.h - 33}H{a.w - 38}', 'brass', 2.6, 0.9)


stretch('ui/ribbon', ribbon, 200, 100)


def plate(a, c='woodD'):
    """A small name or price plate."""
    a.form(rounded(4, 4, a.w - 8, a.h - 10, 14), c, ol=3.5, shade=4, rim=2.4, vert=True)


stretch('ui/plate', plate, 64, 56)
stretch('ui/plate_paper', lambda a: plate(a, 'paper'), 64, 56)
stretch('ui/plate_red', lambda a: plate(a, 'red'), 64, 56)


def beak(a, turn, closed=False):
    """The corner of a paper plate that points at something. Its root covers the plate's outline, unless it stands alone."""
    with a.at(48, 48, turn):
        root, edge, tip = -18, -4 if closed else -7, 40
        a.flat(f'M-30,{root if not closed else edge}H30L27,{edge}L0,{tip}L-27,{edge}z', '#f0dcb2')
        a.flat(f'M7,{edge}H27L0,{tip}z', '#b98a4e', 0.35)
        a.line(f'M-27,{edge}L0,{tip}L27,{edge}' + ('z' if closed else ''), 'ink', 4)


for i, way in enumerate(('down', 'left', 'up', 'right')):
    add(f'ui/beak_{way}', lambda a, t=90 * i: beak(a, t), 96, 96, paint=0.3)
add('ui/beak_apart', lambda a: beak(a, 180, True), 96, 96, paint=0.3)


def tooth(a, up):
    """The corner of a teal board that points at what it offers."""
    with a.at(0, a.h if up else 0, 0, 1, -1 if up else 1):
        a.flat('M12,5H68L64,14L40,44L16,14z', 'teal' if up else dark('teal', 0.42))
        a.line('M16,14L40,44L64,14', 'ink', 4.4)


add('ui/tooth_down', lambda a: tooth(a, False), 80, 52, paint=0.3)
add('ui/tooth_up', lambda a: tooth(a, True), 80, 52, paint=0.3)


def divider(a):
    a.line(f'M6,12H{a.w - 6}', 'ochre', 3, 0.8)
    a.line(f'M6,15H{a.w - 6}', '#fff7e0', 2, 0.8)
    a.form(polygon(((a.w / 2 - 12, 13), (a.w / 2, 3), (a.w / 2 + 12, 13), (a.w / 2, 23))), 'red', ol=2.5, shade=2, rim=1)


add('ui/divider', divider, 400, 26, paint=0.4)


def spinner(a):
    """Turned by code: a valve wheel."""
    a.line(ellipse(70, 70, 50), 'ink', 22)
    a.line(ellipse(70, 70, 50), 'red', 13)
    a.line(f'M36,42A44,44 0 0 1 64,25', '#fff0c4', 4, 0.7)
    import math

    for k in range(5):
        t = math.radians(72 * k - 90)
        a.beam(70, 70, 70 + math.cos(t) * 46, 70 + math.sin(t) * 46, 11, 'red', ol=3.5)
        a.disc(70 + math.cos(t) * 54, 70 + math.sin(t) * 54, 9, 'brass' if k == 0 else 'red', ol=3.5, shade=2, rim=1.5)
    a.disc(70, 70, 16, 'brass', ol=4, shade=3, rim=2)


add('ui/spinner', spinner, 140, 140, paint=0.4)


def ring(a, c, width):
    a.raw(f'<circle cx="{a.w / 2}" cy="{a.w / 2}" r="{a.w / 2 - width / 2 - 3}" fill="none" stroke="{color(c)}" stroke-width="{width}"/>')


# These pictures are white, because the game's code gives them their colours.
add('ui/ring', lambda a: ring(a, '#ffffff', 16), 160, 160, paint=0)
add('ui/disc', lambda a: a.flat(ellipse(80, 80, 77), '#ffffff'), 160, 160, paint=0)
add('ui/white', lambda a: a.flat('M0,0h16v16h-16z', '#ffffff'), 16, 16, paint=0, tile=True)
stretch('ui/round_box', lambda a: a.flat(rounded(1, 1, a.w - 2, a.h - 2, 14), '#ffffff'), 36, 36, paint=0)


def soft_spot(a):
    a.glow(64, 64, 64, '#ffffff', 1)


add('ui/glow', soft_spot, 128, 128, paint=0)


def cursor(a, down=False):
    """A hand in a work glove, pointing up left."""
    t = 8 if down else 0
    a.form(
        f'M{30},{18 + t}Q24,{4 + t} 36,{4 + t}Q46,{4 + t} 50,{18 + t}L64,{52}Q72,44 80,52Q88,46 94,56Q104,52 108,64L114,92Q116,112 98,120L74,126Q58,126 48,112L26,84Q18,72 28,68Q36,66 46,76L50,78z',
        'woodL',
        ol=5,
        shade=7,
        rim=3,
    )
    a.line(f'M66,54L72,72M82,54L86,70M95,58L98,72', 'ink', 3.5, 0.8)
    a.form('M70,124L108,114L114,134L78,144z', 'red', ol=5, shade=4, rim=2)


add('ui/pointer', cursor, 124, 150, scale=1.5, pivot=(0.28, 0.97))
add('ui/pointer_tap', lambda a: cursor(a, True), 124, 150, scale=1.5, pivot=(0.28, 0.95))


def crosshair(a):
    """The mouse's own picture: a surveyor's sight, light in dark so that it shows on any ground."""
    m = a.w / 2
    ticks = f'M{m},8V22M{m},{a.h - 8}V{a.h - 22}M8,{m}H22M{a.w - 8},{m}H{a.w - 22}'
    for c, more in (('ink', 5), ('cream', 0)):
        a.line(ellipse(m, m, 23), c, 5 + more)
        a.line(ticks, c, 6 + more)
    a.disc(m, m, 5, 'red', ol=3, shade=0, rim=0)


for name, scale in (('crosshair', 0.5), ('bigger', 1)):
    add('pointer/' + name, crosshair, 96, 96, scale=scale, paint=0, tile=True, alone=True)


@picture('pointer/arrow', 60, 88, paint=0)
def arrow_pointer(a):
    """What most systems have: shown where players choose."""
    a.form('M8,6V70L23,56L34,82L46,77L35,52H54z', 'cream', ol=5, shade=0, rim=0)
