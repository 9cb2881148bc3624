"""People from the neck down, as a bust; (0, 0) is the middle of the face."""
import math

from kit import color, dark, smooth


def bust(a, p):
    b = 150 * p.build
    c, shirt = p.cloth, p.shirt
    body = f'M{-b - 34},290Q{-b - 32},{186} {-b * .6:.0f},156L-46,136H46L{b * .6:.0f},156Q{b + 32},186 {b + 34},290z'
    neck = f'M-42,70V150Q0,186 42,150V70z'
    a.form(neck, dark(p.skin, 0.12), ol=5.5, shade=8, rim=0)
    wear = p.wear
    k = dict(ol=6, shade=14, rim=5)
    if wear in ('suit', 'tails'):
        a.form(body, c, **k)
        a.form('M-52,136L3,290L58,136Q3,160 -52,136z', shirt, ol=4.6, shade=5, rim=0)
        a.form('M-86,148L-48,126L-2,284L-40,290z', c, ol=4.8, shade=6, rim=4)
        a.form('M92,148L54,126L8,284L46,290z', c, ol=4.8, shade=6, rim=4)
        if p.tie == 'bow':
            a.form('M3,160L-30,142V182zM3,160L36,142V182z', 'red', ol=4.6, shade=4, rim=2)
            a.disc(3, 161, 9, 'red', ol=4, shade=2, rim=1)
        elif p.tie:
            a.form('M-12,150H18L14,172L26,270L3,290L-20,270L-8,172z', p.tie, ol=4.6, shade=5, rim=3)
    elif wear == 'vest':
        a.form(body, shirt, **k)
        a.form(f'M-96,150L-50,130L3,240L56,130L102,150L92,290H-86z', c, ol=5, shade=9, rim=4)
        for y in (252, 276):
            a.disc(3, y, 6, 'brass', ol=3, shade=1, rim=1)
        if p.tie == 'bow':
            a.form('M3,156L-32,138V180zM3,156L38,138V180z', 'red', ol=4.6, shade=4, rim=2)
            a.disc(3, 158, 9, 'red', ol=4, shade=2, rim=1)
        elif p.tie:
            a.form('M-54,130Q3,176 60,130L52,160Q30,176 3,182L-6,214L-20,178Q-40,172 -48,158z', p.tie, ol=4.8, shade=5, rim=3)
    elif wear == 'overall':
        a.form(
            body,
            shirt,
            detail=''.join(
                f'<path d="M{x},120V300" stroke="{color("red")}" stroke-opacity=".4" stroke-width="7"/>' for x in range(-180, 190, 26)
            )
            if 'checks' in p.extras
            else '',
            **k,
        )
        a.form('M-62,216H68V290H-62z', c, ol=5, shade=6, rim=4)
        for s in (-1, 1):
            a.form(f'M{3 + s * 84},150L{3 + s * 62},144L{3 + s * 42},226H{3 + s * 64}z', c, ol=5, shade=4, rim=3)
            a.disc(3 + s * 52, 226, 8, 'brass', ol=3.6, shade=2, rim=1)
        a.box(-24, 244, 54, 46, dark(c, 0.1), ol=4, shade=3, rim=2)
    elif wear == 'dress':
        a.form(body, c, **k)
        a.form('M-58,134Q3,206 64,134Q92,150 84,166Q3,246 -78,166Q-86,150 -58,134z', shirt, ol=4.8, shade=6, rim=3)
        a.disc(3, 204, 14, 'teal' if p.cloth != 'teal' else 'red', ol=4.4, shade=3, rim=2)
        if 'pearls' in p.extras:
            for i in range(11):
                t = math.pi * (0.12 + 0.76 * i / 10)
                a.disc(3 + math.cos(t) * 52, 130 + math.sin(t) * 40, 8, 'cream', ol=3.4, shade=2, rim=1.5)
    elif wear == 'uniform':
        a.form(body, c, **k)
        a.form('M-54,128Q3,160 60,128L56,160Q3,188 -50,160z', p.tie or 'red', ol=4.8, shade=4, rim=2)
        a.line('M3,174V290', 'ink', 5)
        for y in (196, 226, 256):
            for x in (-26, 32):
                a.disc(x, y, 8, 'brass', ol=3.6, shade=2, rim=1.5)
        for s in (-1, 1):
            a.form(f'M{s * (b - 6)},172Q{s * (b + 26)},178 {s * (b + 30)},206L{s * (b - 26)},196z', 'brass', ol=4.6, shade=3, rim=2)
    elif wear == 'fur':
        a.form(body, c, **k)
        pts = [
            (-92, 150),
            (-70, 128),
            (-40, 132),
            (3, 158),
            (46, 132),
            (76, 128),
            (98, 150),
            (84, 200),
            (52, 250),
            (40, 292),
            (-34, 292),
            (-46, 250),
            (-78, 200),
        ]
        a.form(smooth(pts, tension=1.2), 'bone', ol=5, shade=9, rim=4)
        a.form('M-36,150L3,270L42,150Q3,176 -36,150z', shirt, ol=4.4, shade=4, rim=0)
    elif wear == 'coat':
        a.form(body, c, **k)
        a.line('M3,170V290M-60,150L-20,200M66,150L26,200', 'ink', 5)
        a.form('M-60,130Q3,182 66,130L86,160Q40,206 3,204Q-34,206 -80,160z', c, ol=5, shade=7, rim=4)
        for y in (226, 260):
            a.box(-12, y, 30, 10, 'brass', r=3, ol=3.6, shade=2, rim=1)
    elif wear == 'apron':
        a.form(body, shirt, **k)
        a.form('M-52,196H58L70,290H-64z', c, ol=5, shade=6, rim=3)
        a.line('M-52,198L-44,140M58,198L50,140', 'ink', 11)
        a.line('M-52,198L-44,140M58,198L50,140', c, 6)
        if p.tie == 'bow':
            a.form('M3,156L-30,138V178zM3,156L36,138V178z', 'red', ol=4.6, shade=4, rim=2)
    elif wear == 'poncho':
        a.form(
            f'M{-b - 44},290Q{-b - 10},190 -50,134Q3,168 56,134Q{b + 10},190 {b + 44},290z',
            c,
            detail=''.join(
                f'<path d="M-240,{y + 60}Q3,{y} 240,{y + 60}" fill="none" stroke="{color(k2)}" stroke-width="{w2}"/>'
                for y, k2, w2 in ((182, 'cream', 9), (200, 'brass', 12), (220, 'teal', 9), (250, 'cream', 8))
            ),
            **k,
        )
    if 'chain' in p.extras:
        a.line(f'M-104,160Q3,330 110,160', 'ink', 20)
        a.line(f'M-104,160Q3,330 110,160', 'brass', 11)
        a.line(f'M-104,160Q3,330 110,160', 'ink', 3, 0.5)
        a.disc(3, 250, 26, 'brass', ol=5, shade=5, rim=3)
        a.disc(3, 250, 12, 'red', ol=3.6, shade=3, rim=2)
    if 'scarf' in p.extras:
        a.form('M-62,116Q3,160 68,116L74,150Q3,196 -68,150z', p.band, ol=5.4, shade=6, rim=4)
        a.form('M30,164L62,150L84,250L44,262z', p.band, ol=5.4, shade=6, rim=4)
