"""Heads and busts: one way to draw a person, from a few words about them. (0, 0) is the middle of the face."""
import math
from types import SimpleNamespace

from kit import PALETTE, color, dark, ellipse, light, mix, polygon, smooth

DEFAULTS = dict(
    skin='skin',
    wide=90,
    jaw=62,
    chin=112,
    nose='bulb',
    eye='teal',
    lids=0.1,
    brow='woodD',
    brows='arch',
    lashes=False,
    lips=None,
    mouth='smile',
    cheeks=True,
    freckles=False,
    wrinkles=False,
    hair=None,
    hairc='woodD',
    beard=None,
    moustache=None,
    hat=None,
    hatc='woodD',
    band='red',
    glasses=None,
    wear='suit',
    cloth='navy',
    shirt='cream',
    tie='red',
    extras=(),
    build=1.0,
)


def person(**words):
    return SimpleNamespace(**{**DEFAULTS, **words})


def face_path(p):
    w, j, c = p.wide, p.jaw, p.chin
    return (
        f'M{-w},-34Q{-w - 2},-112 0,-112Q{w + 2},-112 {w},-34C{w + 2},26 {j + 16},62 {j},{c - 22}Q{j * .62:.0f},{c + 4} 0,{c + 4}'
        f'Q{-j * .62:.0f},{c + 4} {-j},{c - 22}C{-j - 16},62 {-w - 2},26 {-w},-34z'
    )


def strands(lines, c, w=3.4, o=0.5):
    return ''.join(
        f'<path d="{d}" fill="none" stroke="{dark(c, .6) if i % 2 else light(c, .6)}" stroke-width="{w}" stroke-opacity="{o}" stroke-linecap="round"/>'
        for i, d in enumerate(lines)
    )


# --- hair, behind the face and in front of it
def hair_back(a, p):
    c, w = p.hairc, p.wide
    k = dict(ol=5.5, shade=11, rim=5)
    if p.hair == 'long':
        a.form(
            f'M{-w - 18},-40Q{-w - 20},-132 0,-134Q{w + 20},-132 {w + 18},-40Q{w + 34},60 {w + 20},150Q{w - 10},172 {w - 34},150H{34 - w}Q{10 - w},172 {-w - 20},150Q{-w - 34},60 {-w - 18},-40z',
            c,
            detail=strands([f'M{s * (w + 2 + i * 9)},-20q{s * 12},70 {s * 2},160' for s in (-1, 1) for i in range(3)], c),
            **k,
        )
    elif p.hair == 'afro':
        pts = [
            (math.cos(t * math.pi / 9) * (w + 48 + (7 if t % 2 else -3)), -54 + math.sin(t * math.pi / 9) * (112 + (7 if t % 2 else -3)))
            for t in range(18)
        ]
        a.form(smooth(pts, tension=1.2), c, **k)
    elif p.hair == 'bun':
        a.disc(0, -150, 44, c, **k)
        a.form(f'M{-w - 10},10Q{-w - 22},-134 0,-138Q{w + 22},-134 {w + 10},10z', c, **k)
    elif p.hair == 'braids':
        for s in (-1, 1):
            for i in range(5):
                x, y = s * (w + 10 + (6 if i % 2 else 0)), 24 + i * 31
                a.form(
                    f'M{x - 20},{y}Q{x - 22},{y + 30} {x},{y + 34}Q{x + 22},{y + 30} {x + 20},{y}Q{x},{y - 12} {x - 20},{y}z',
                    c,
                    ol=5,
                    shade=5,
                    rim=3,
                )
            x = s * (w + 12)
            a.form(f'M{x - 14},178H{x + 14}L{x + 18},214Q{x},224 {x - 18},214z', c, ol=5, shade=4, rim=2)
            a.box(x - 16, 172, 32, 12, p.band, r=5, ol=4, shade=2, rim=1.5)
        a.form(f'M{-w - 12},30Q{-w - 22},-130 0,-132Q{w + 22},-130 {w + 12},30z', c, **k)
    elif p.hair == 'bob':
        a.form(
            f'M{-w - 22},70Q{-w - 34},-138 0,-140Q{w + 34},-138 {w + 22},70Q{w + 8},84 {w - 14},72H{14 - w}Q{-w - 8},84 {-w - 22},70z',
            c,
            **k,
        )
    elif p.hair == 'curls':
        for s in (-1, 1):
            for x, y, r in ((w + 4, -64, 32), (w + 16, -18, 34), (w + 14, 32, 32), (w + 2, 76, 28)):
                a.disc(s * x, y, r, c, ol=5, shade=7, rim=4)
                a.line(f'M{s * x - r * .4:.0f},{y}a{r * .4:.0f},{r * .4:.0f} 0 1 1 {r * .5:.0f},{r * .3:.0f}', dark(c, 0.6), 3.4, 0.6)
    elif p.hair == 'wild':
        pts = []
        for t in range(28):
            u = math.pi + math.pi * t / 27
            r = 52 if t % 2 else 12
            pts.append((math.cos(u) * (w + r * 0.9), -30 + math.sin(u) * (104 + r)))
        a.form(polygon(pts + [(w + 8, 40), (-w - 8, 40)]), c, **k)
    elif p.hair == 'sides':
        for s in (-1, 1):
            a.form(
                smooth([(s * (w - 10), -78), (s * (w + 22), -70), (s * (w + 34), -34), (s * (w + 26), 10), (s * (w - 6), 26)], tension=1.1),
                c,
                ol=5,
                shade=6,
                rim=3,
            )
    elif p.hair == 'tail':
        a.form(f'M40,-120Q150,-160 156,-60Q160,20 120,70Q126,0 104,-40Q80,-84 40,-90z', c, **k)


def hair_front(a, p):
    c, w = p.hairc, p.wide
    k = dict(ol=5.5, shade=9, rim=5)
    if p.hat and p.hat not in ('visor', 'flower', 'crownbraid', 'lamp'):  # below a hat only the temples show
        if p.hair in ('short', 'slick', 'side', 'quiff', 'long', 'bob', 'braids', 'bun', 'tail'):
            for s in (-1, 1):
                a.form(
                    f'M{s * (w + 5)},-70Q{s * (w + 9)},-20 {s * (w - 3)},-2Q{s * (w - 16)},-30 {s * (w - 22)},-66z',
                    c,
                    ol=4.6,
                    shade=4,
                    rim=2.5,
                )
        return
    if p.hair == 'short':
        a.form(
            f'M{-w - 7},-6Q{-w - 26},-142 0,-142Q{w + 26},-142 {w + 7},-6Q{w - 6},-40 {w - 20},-62Q40,-50 14,-70Q-20,-46 -56,-60Q{-w + 8},-46 {-w - 7},-6z',
            c,
            detail=strands([f'M{x},-136Q{x * 1.3:.0f},-100 {x * 1.15:.0f},-58' for x in range(-72, 80, 16)], c),
            **k,
        )
    elif p.hair in ('slick', 'side'):
        part = -34 if p.hair == 'side' else 0
        a.form(
            f'M{-w - 7},-4Q{-w - 22},-140 {part},-138Q{w + 28},-142 {w + 7},-4Q{w - 4},-52 {w - 22},-76Q40,-92 {part},-80Q{-w + 20},-74 {-w - 7},-4z',
            c,
            detail=strands([f'M{part},-138Q{x},-128 {x * 1.25:.0f},-50' for x in range(-84, 92, 14)], c),
            **k,
        )
    elif p.hair == 'quiff':
        a.form(
            f'M{-w - 7},-4Q{-w - 16},-96 -62,-112Q-90,-168 -10,-176Q92,-180 {w + 14},-96Q{w + 14},-40 {w + 6},-4Q{w - 4},-50 {w - 20},-72Q20,-62 -50,-84Q{-w + 10},-60 {-w - 7},-4z',
            c,
            detail=strands(
                [f'M{-64 + i * 8},{-106 - i * 3}Q{-20 + i * 10},{-160 + i * 9} {50 + i * 7},{-116 + i * 9}' for i in range(7)], c
            ),
            **k,
        )
    elif p.hair in ('long', 'bob', 'tail'):
        a.form(
            f'M{-w - 14},26Q{-w - 30},-138 0,-140Q{w + 30},-138 {w + 14},26Q{w + 2},-40 {w - 22},-66Q30,-94 -18,-98Q-40,-60 {-w + 4},-44Q{-w - 4},-20 {-w - 14},26z',
            c,
            detail=strands([f'M-18,-134Q{x},-120 {x * 1.2:.0f},-30' for x in range(-90, 98, 15)], c),
            **k,
        )
    elif p.hair in ('bun', 'braids', 'crown'):
        a.form(
            f'M{-w - 10},0Q{-w - 24},-136 0,-138Q{w + 24},-136 {w + 10},0Q{w - 4},-60 0,-86Q{-w + 4},-60 {-w - 10},0z',
            c,
            detail=strands([f'M0,-136Q{x},-110 {x * 1.1:.0f},-40' for x in range(-84, 92, 14)], c),
            **k,
        )
        if p.hair == 'crown':  # a braid round the head
            for i in range(9):
                t = math.pi * (1.08 + 0.84 * i / 8)
                a.disc(math.cos(t) * (w + 6), -38 + math.sin(t) * 92, 20, light(c, 0.1), ry=16, ol=5, shade=5, rim=3)
    elif p.hair == 'curls':
        for x, y, r in ((-66, -104, 32), (-26, -124, 34), (20, -126, 34), (62, -106, 32), (-46, -86, 20), (0, -96, 22), (44, -88, 20)):
            a.disc(x, y, r, c, ol=5, shade=7, rim=4)
            a.line(f'M{x - r * .4:.0f},{y}a{r * .4:.0f},{r * .4:.0f} 0 1 1 {r * .5:.0f},{r * .3:.0f}', dark(c, 0.6), 3.4, 0.6)
    elif p.hair == 'afro':
        a.form(
            f'M{-w - 4},-20Q{-w - 16},-128 0,-130Q{w + 16},-128 {w + 4},-20Q{w - 12},-70 0,-80Q{-w + 12},-70 {-w - 4},-20z',
            c,
            ol=0,
            shade=0,
            rim=0,
        )


# --- the face
def eyes(a, p):
    for s in (-1, 1):
        x, y = s * 37 + 3, -20
        if p.glasses == 'patch' and s > 0:
            continue
        big = 1.12 if p.lashes else 1
        a.disc(x, y, 18.5 * big, '#fff8e6', ry=16 * big, ol=4.6, shade=4, rim=0)
        a.disc(x + 3, y + 2, 9.6 * big, p.eye, ol=0, shade=0, rim=2)
        a.disc(x + 3, y + 2, 5.2 * big, 'oil', ol=0, shade=0, rim=0)
        a.flat(ellipse(x, y - 3, 3.4), '#fffdf4')
        if p.lids > 0.05:
            with a.inside(ellipse(x, y, 20 * big, 17.5 * big)):
                h = 34 * p.lids
                a.flat(f'M{x - 24},{y - 22}h48v{h + 4}q-24,7 -48,0z', dark(p.skin, 0.12))
                a.line(f'M{x - 24},{y - 18 + h}q24,7 48,0', 'ink', 4)
            a.line(ellipse(x, y, 18.5 * big, 16 * big), 'ink', 4.6)
        if p.lashes:
            for i in range(3):
                a.line(f'M{x + s * (8 + i * 6)},{y - 14 + i * 4}l{s * (5 + i * 3)},{-9 + i * 2}', 'ink', 4.2)
        # brows say most of it
        c = p.brow
        shape = dict(
            arch=(8, -12, 0),
            stern=(-9, -2, 8),
            worried=(12, -8, -9),
            bushy=(2, -14, 2),
            raised=(8, -16, -4 if s < 0 else -20),
            thin=(8, -14, 0),
        )[p.brows]
        fat = dict(bushy=17, thin=5, stern=12).get(p.brows, 10)
        lo, peak, inner = shape
        x1, x2, yb = x + s * 27, x - s * 23, y - 31 - (12 if p.brows == 'raised' and s > 0 else 0)
        a.form(
            f'M{x1},{yb + lo}Q{x + s * 6},{yb + peak - fat * .4:.0f} {x2},{yb + inner - fat * .3:.0f}Q{x2 - s * 2},{yb + inner + fat * .7:.0f} {x2},{yb + inner + fat * .6:.0f}Q{x + s * 6},{yb + peak + fat:.0f} {x1},{yb + lo}z',
            c,
            ol=4,
            shade=2,
            rim=1.6,
        )


def nose(a, p):
    c = mix(p.skin, 'red', 0.17)
    k = dict(ol=0, shade=6, rim=3)
    if p.nose == 'bulb':
        a.form('M-8,-22Q-16,14 -26,26Q-30,48 4,49Q36,48 32,26Q24,14 16,-22z', c, **k)
        a.line('M-24,20Q-32,46 4,49Q38,46 31,20', 'ink', 4.4)
    elif p.nose == 'button':
        a.disc(5, 28, 17, c, ry=14, **k)
        a.line('M-10,32Q-6,44 6,43Q18,43 21,31', 'ink', 4.2)
    elif p.nose == 'long':
        a.form('M-5,-26Q-4,20 -16,46Q-10,62 10,60Q28,56 20,36Q14,6 13,-26z', c, **k)
        a.line('M12,-22Q16,12 24,38Q26,60 4,61Q-16,60 -15,44', 'ink', 4.4)
    elif p.nose == 'hook':
        a.form('M-6,-26Q-4,4 -20,34Q-8,44 4,60Q22,52 28,34Q20,0 14,-26z', c, **k)
        a.line('M13,-24Q22,2 30,32Q24,50 4,60Q-8,50 -20,36', 'ink', 4.4)
    else:  # broad
        a.form('M-10,-14Q-14,14 -34,28Q-36,48 4,48Q42,48 40,28Q20,14 16,-14z', c, **k)
        a.line('M-32,26Q-38,44 -20,45Q-8,42 4,48Q16,42 28,45Q44,44 38,26', 'ink', 4.4)


MOUTH = 72


def mouth(a, p, still):
    kind, y = p.mouth, MOUTH
    if still and kind in ('grin', 'teeth', 'laugh'):
        kind = 'smile'
    if p.lips:
        up = dict(smile=8, grin=10, smirk=6).get(kind, -1)
        a.form(
            f'M-30,{y - up}Q-10,{y - 9} 3,{y - 4}Q16,{y - 9} 36,{y - up}Q20,{y + 16} 3,{y + 16}Q-14,{y + 16} -30,{y - up}z',
            p.lips,
            ol=4,
            shade=3,
            rim=2,
        )
        a.line(f'M-34,{y - up - 1}Q3,{y + 5 + up * .6:.0f} 40,{y - up - 1}', 'ink', 3.8)
    elif kind in ('grin', 'laugh'):
        deep = 30 if kind == 'laugh' else 20
        a.form(
            f'M-38,{y - 8}Q3,{y + 8} 44,{y - 8}Q38,{y + deep} 3,{y + deep + 4}Q-32,{y + deep} -38,{y - 8}z',
            '#7a2a28',
            ol=4.6,
            shade=0,
            rim=0,
        )
        a.form(f'M-33,{y - 4}Q3,{y + 10} 39,{y - 4}L34,{y + 6}Q3,{y + 16} -28,{y + 6}z', 'cream', ol=0, shade=0, rim=0)
        if 'goldtooth' in p.extras:
            a.box(8, y + 2, 11, 10, 'brass', ol=1.6, shade=0, rim=1)
    elif kind == 'teeth':
        a.form(f'M-32,{y - 6}H38V{y + 14}H-32z', 'cream', ol=4.6, shade=2, rim=0)
        a.line(f'M-32,{y + 4}H38M-15,{y - 6}V{y + 14}M3,{y - 6}V{y + 14}M20,{y - 6}V{y + 14}', 'ink', 2.4, 0.7)
    else:
        bend = dict(smile=(-6, 12), frown=(8, -8), smirk=(6, 8), flat=(0, 0))[kind]
        a.line(f'M-32,{y + bend[0]}Q3,{y + bend[1]} 38,{y + (bend[0] if kind != "smirk" else -12)}', 'ink', 5.4)
        a.line(f'M-10,{y + 19}Q3,{y + 24} 18,{y + 19}', 'ink', 3, 0.4)


def beard(a, p):
    c, w, j, ch = p.hairc, p.wide, p.jaw, p.chin
    k = dict(ol=5.5, shade=12, rim=5)
    hole = f'M-34,{MOUTH - 6}Q3,{MOUTH + 30} 40,{MOUTH - 6}Q3,{MOUTH - 18} -34,{MOUTH - 6}z' if p.mouth != 'hidden' else ''
    if p.beard in ('full', 'long', 'forked', 'short'):
        low = dict(full=ch + 66, long=ch + 128, forked=ch + 96, short=ch + 24)[p.beard]
        foot = (
            f'Q40,{low} 0,{low}Q-40,{low}'
            if p.beard != 'forked'
            else f'Q44,{low + 16} 34,{low + 14}Q14,{low - 10} 0,{low - 40}Q-14,{low - 10} -34,{low + 14}Q-44,{low + 16}'
        )
        d = f'M{-w + 1},-8Q{-w + 14},34 -58,44Q-24,26 3,44Q32,26 62,44Q{w - 14},34 {w - 1},-8Q{w + 16},50 {w - 6},{ch - 18}Q{j + 6},{low - 34} 34,{low - 12}{foot} -34,{low - 12}Q{-j - 6},{low - 34} {-w + 6},{ch - 18}Q{-w - 16},50 {-w + 1},-8z'
        a.form(
            d,
            c,
            detail=strands(
                [f'M{x},{40 if abs(x) < 60 else 10}Q{x * 1.25:.0f},{ch} {x * .55:.0f},{low}' for x in range(-88, 96, 15)], c, 3.6, 0.42
            ),
            **k,
        )
        if hole:
            a.form(
                f'M-34,{MOUTH - 6}Q3,{MOUTH + 6} 40,{MOUTH - 6}Q32,{MOUTH + 17} 3,{MOUTH + 17}Q-26,{MOUTH + 17} -34,{MOUTH - 6}z',
                '#8e3a32',
                ol=4.4,
                shade=0,
                rim=0,
            )
            a.form(
                f'M-27,{MOUTH - 2}Q3,{MOUTH + 8} 33,{MOUTH - 2}L28,{MOUTH + 5}Q3,{MOUTH + 12} -22,{MOUTH + 5}z',
                'cream',
                ol=0,
                shade=0,
                rim=0,
            )
    elif p.beard == 'goatee':
        a.form(f'M-24,{ch - 18}Q3,{ch - 28} 30,{ch - 18}Q26,{ch + 24} 3,{ch + 46}Q-20,{ch + 24} -24,{ch - 18}z', c, ol=5, shade=6, rim=3.5)
    elif p.beard == 'mutton':
        for s in (-1, 1):
            a.form(
                smooth(
                    [
                        (s * (w + 2), -28),
                        (s * (w + 16), 20),
                        (s * (w + 6), 66),
                        (s * (j + 4), ch - 16),
                        (s * 40, 72),
                        (s * 52, 44),
                        (s * (w - 18), 12),
                    ],
                    tension=1,
                ),
                c,
                ol=5.2,
                shade=8,
                rim=4,
                detail=strands([f'M{s * (w - 6 - i * 7)},{i * 9}q{s * 5},34 {s * -8},66' for i in range(5)], c, 3.2, 0.45),
            )
    elif p.beard == 'stubble':
        with a.inside(face_path(p)):
            a.soft(f'M{-w - 10},26Q-60,44 -40,50Q3,34 46,50Q60,44 {w + 10},26V150H{-w - 10}z', 'navy', 0.3, 8)
            r = a.random
            for _ in range(60):
                x, y = r.uniform(-70, 74), r.uniform(46, ch)
                a.line(f'M{x:.0f},{y:.0f}l2,5', 'ink', 2.4, 0.34)


def moustache(a, p):
    c, m = light(p.hairc, 0.1), p.moustache
    k = dict(ol=5, shade=5, rim=3)
    if m == 'handlebar':
        a.form(
            'M3,50Q-22,38 -46,54Q-66,66 -84,44Q-92,34 -82,28Q-104,32 -98,52Q-86,84 -46,78Q-16,76 3,62Q22,76 52,78Q92,84 104,52Q110,32 88,28Q98,34 90,44Q72,66 52,54Q28,38 3,50z',
            c,
            **k,
        )
    elif m == 'walrus':
        a.form(
            'M3,44Q-30,34 -54,60Q-66,78 -62,96Q-40,88 -22,92Q-8,84 3,86Q14,84 28,92Q46,88 68,96Q72,78 60,60Q36,34 3,44z',
            c,
            detail=strands([f'M{3 + x * .3:.0f},48Q{3 + x * .8:.0f},60 {3 + x},92' for x in range(-54, 60, 12)], c, 3, 0.5),
            **k,
        )
    elif m == 'pencil':
        for s in (-1, 1):
            a.form(f'M{3 + s * 5},58Q{3 + s * 26},50 {3 + s * 46},64Q{3 + s * 24},60 {3 + s * 5},64z', c, ol=3.6, shade=0, rim=1)
    elif m == 'bushy':
        a.form('M3,48Q-22,38 -42,56Q-56,66 -66,64Q-52,82 -28,78Q-10,76 3,66Q16,76 34,78Q58,82 72,64Q62,66 48,56Q28,38 3,48z', c, **k)
    elif m == 'drooping':
        a.form(
            'M3,50Q-24,42 -42,60Q-58,92 -54,140Q-40,142 -38,128Q-40,88 -22,72Q-6,66 3,64Q12,66 28,72Q46,88 44,128Q46,142 60,140Q64,92 48,60Q30,42 3,50z',
            c,
            **k,
        )


def glasses(a, p):
    g = p.glasses
    if g in ('round', 'half', 'goggles', 'pince'):
        r, metal = dict(round=(29, 'brass'), half=(25, 'brass'), goggles=(32, 'woodD'), pince=(24, 'brass'))[g]
        y = -18 if g != 'half' else 0
        if g == 'goggles':
            a.line(f'M{-p.wide - 2},-28H{p.wide + 2}', 'ink', 20)
            a.line(f'M{-p.wide - 2},-28H{p.wide + 2}', 'woodD', 12)
        for x in (-34, 40):
            d = ellipse(x, y, r) if g != 'half' else f'M{x - r},{y - 8}H{x + r}A{r},{r} 0 0 1 {x - r},{y - 8}z'
            a.flat(d, '#dff0ea', 0.26)
            a.line(d, 'ink', 9 if g != 'goggles' else 15)
            a.line(d, metal if g != 'goggles' else 'brass', 4.4 if g != 'goggles' else 8)
            a.line(f'M{x - r * .5:.0f},{y - r * .2 + 4:.0f}L{x - r * .1:.0f},{y - r * .62 + 4:.0f}', '#ffffff', 4, 0.7)
        a.line(f'M{-34 + r},{y}Q3,{y - 9} {40 - r},{y}', 'ink', 8)
        a.line(f'M{-34 + r},{y}Q3,{y - 9} {40 - r},{y}', 'brass', 3.6)
        if g in ('round', 'half'):
            a.line(f'M{-34 - r},{y - 2}L{-p.wide - 2},{y - 10}M{40 + r},{y - 2}L{p.wide + 2},{y - 10}', 'ink', 5)
    elif g == 'monocle':
        a.flat(ellipse(40, -18, 28), '#fff3c4', 0.25)
        a.line(ellipse(40, -18, 28), 'ink', 9)
        a.line(ellipse(40, -18, 28), 'brass', 4.6)
        a.line('M62,0Q100,60 84,170', 'ink', 5)
        a.line('M62,0Q100,60 84,170', 'brass', 2.4)
    elif g == 'patch':
        a.line(f'M{-p.wide + 4},-78L{p.wide + 1},2', 'ink', 8)
        a.form('M14,-40Q42,-52 68,-36Q70,2 42,8Q14,4 14,-40z', 'coal', ol=5, shade=5, rim=3)
    elif g == 'loupe':
        a.box(22, -44, 40, 50, 'ironD', r=8, ol=5, shade=5, rim=3)
        a.box(16, -34, 52, 30, 'brass', r=8, ol=5, shade=4, rim=3)
        a.disc(42, -19, 12, 'glass', ol=4, shade=3, rim=0)
        a.line('M66,-30L94,-50', 'ink', 7)


# --- hats
def hat(a, p):
    c, b, w, h = p.hatc, p.band, p.wide, p.hat
    k = dict(ol=5.6, shade=12, rim=5)
    e = dict(ol=5.6, shade=7, rim=4)
    if h == 'bowler':
        a.form(f'M{-w + 4},-70Q{-w - 4},-186 0,-186Q{w + 4},-186 {w - 4},-70Q0,-92 {-w + 4},-70z', c, **k)
        a.form(
            f'M{-w + 3},-76Q{-w},-96 {-w + 4},-106Q0,-128 {w - 4},-106Q{w},-96 {w - 3},-76Q0,-98 {-w + 3},-76z', b, ol=4.4, shade=4, rim=2
        )
        a.form(
            f'M{-w - 42},-70Q{-w - 34},-94 {-w + 4},-86Q0,-112 {w - 4},-86Q{w + 34},-94 {w + 42},-70Q{w + 34},-48 {w - 4},-62Q0,-86 {-w + 4},-62Q{-w - 34},-48 {-w - 42},-70z',
            c,
            **e,
        )
    elif h == 'top':
        a.form(f'M{-w + 12},-70L{-w - 2},-204Q0,-218 {w + 2},-204L{w - 12},-70Q0,-90 {-w + 12},-70z', c, **k)
        a.form(f'M{-w + 12},-74L{-w + 8},-106Q0,-126 {w - 8},-106L{w - 12},-74Q0,-94 {-w + 12},-74z', b, ol=4.4, shade=4, rim=2)
        a.form(
            f'M{-w - 34},-72Q{-w - 26},-90 {-w + 12},-84Q0,-106 {w - 12},-84Q{w + 26},-90 {w + 34},-72Q{w + 24},-52 {w - 10},-64Q0,-84 {-w + 10},-64Q{-w - 24},-52 {-w - 34},-72z',
            c,
            **e,
        )
    elif h == 'cowboy':
        a.form(
            f'M{-w + 12},-72Q{-w - 4},-150 -50,-186Q-26,-196 0,-176Q26,-196 50,-186Q{w + 4},-150 {w - 12},-72Q0,-90 {-w + 12},-72z', c, **k
        )
        a.form(f'M{-w + 10},-76L{-w + 5},-102Q0,-122 {w - 5},-102L{w - 10},-76Q0,-96 {-w + 10},-76z', b, ol=4.4, shade=4, rim=2)
        a.form(
            f'M{-w - 74},-108Q{-w - 40},-72 {-w + 16},-84Q0,-104 {w - 16},-84Q{w + 40},-72 {w + 74},-108Q{w + 66},-50 {w + 4},-52Q0,-76 {-w - 4},-52Q{-w - 66},-50 {-w - 74},-108z',
            c,
            **e,
        )
    elif h == 'straw':
        weave = ''.join(
            f'<path d="M-200,{y}Q0,{y - 26} 200,{y}" fill="none" stroke="{PALETTE["ink"]}" stroke-opacity=".28" stroke-width="2.6"/>'
            for y in range(-180, -30, 13)
        ) + ''.join(
            f'<path d="M{x},-200L{x * 1.5:.0f},-30" stroke="{PALETTE["ink"]}" stroke-opacity=".2" stroke-width="2.4"/>'
            for x in range(-130, 140, 17)
        )
        a.form(f'M{-w + 10},-70Q{-w + 2},-164 0,-166Q{w - 2},-164 {w - 10},-70Q0,-92 {-w + 10},-70z', c, detail=weave, **k)
        a.form(f'M{-w + 9},-76L{-w + 8},-102Q0,-124 {w - 8},-102L{w - 9},-76Q0,-98 {-w + 9},-76z', b, ol=4.4, shade=4, rim=2)
        a.form(
            f'M{-w - 62},-62Q{-w - 30},-96 0,-98Q{w + 30},-96 {w + 62},-62Q{w + 40},-46 {w - 4},-60Q0,-80 {-w + 4},-60Q{-w - 40},-46 {-w - 62},-62z',
            c,
            detail=weave,
            **e,
        )
    elif h == 'flat':
        a.form(
            f'M{-w - 14},-66Q{-w - 34},-118 -40,-142Q40,-158 {w + 22},-112Q{w + 34},-82 {w + 8},-64Q0,-98 {-w - 14},-66z',
            c,
            detail=strands([f'M{x},-160V-50' for x in range(-110, 120, 26)], c, 3, 0.35),
            **k,
        )
        a.form(f'M-74,-74Q6,-104 88,-74Q96,-52 82,-48Q6,-76 -66,-48Q-82,-54 -74,-74z', dark(c, 0.15), **e)
    elif h == 'captain':
        a.form(f'M{-w - 4},-88Q{-w - 46},-136 -70,-154Q0,-176 70,-154Q{w + 46},-136 {w + 4},-88Q0,-112 {-w - 4},-88z', c, **k)
        a.form(f'M{-w},-60V-92Q0,-120 {w},-92V-60Q0,-88 {-w},-60z', b, ol=4.6, shade=4, rim=2.5)
        a.form('M-70,-70Q0,-98 70,-70Q86,-52 66,-44Q0,-70 -66,-44Q-86,-52 -70,-70z', 'coal', **e)
        a.disc(0, -110, 15, 'brass', ol=4.4, shade=3, rim=2)
    elif h == 'hard':
        a.form(f'M{-w - 10},-66Q{-w - 12},-172 0,-174Q{w + 12},-172 {w + 10},-66Q0,-92 {-w - 10},-66z', c, **k)
        a.form(f'M-16,-92Q-18,-176 0,-178Q18,-176 16,-92Q0,-98 -16,-92z', light(c, 0.15), ol=4.6, shade=4, rim=3)
        a.form(
            f'M{-w - 30},-62Q{-w},-92 0,-94Q{w},-92 {w + 30},-62Q{w + 20},-48 {w},-58Q0,-80 {-w},-58Q{-w - 20},-48 {-w - 30},-62z', c, **e
        )
        if 'lamp' in p.extras:
            a.disc(0, -122, 25, 'iron', ol=5, shade=4, rim=2.5)
            a.disc(0, -122, 16, 'glass', ol=4, shade=2, rim=0)
            a.glow(0, -122, 54, '#fff3b8', 0.5)
    elif h == 'pith':
        a.form(
            f'M{-w - 2},-70Q{-w - 8},-170 0,-176Q{w + 8},-170 {w + 2},-70Q0,-94 {-w - 2},-70z',
            c,
            detail=strands([f'M0,-180Q{x},-140 {x * 1.2:.0f},-60' for x in (-80, -44, 44, 80)], c, 3.4, 0.5),
            **k,
        )
        a.form(f'M{-w},-72L{-w},-94Q0,-118 {w},-94L{w},-72Q0,-96 {-w},-72z', b, ol=4.4, shade=4, rim=2)
        a.form(
            f'M{-w - 40},-44Q{-w - 20},-88 0,-94Q{w + 20},-88 {w + 40},-44Q{w + 8},-46 {w - 6},-58Q0,-78 {-w + 6},-58Q{-w - 8},-46 {-w - 40},-44z',
            c,
            **e,
        )
        a.disc(0, -180, 9, b, ol=4.4, shade=2, rim=1.5)
    elif h == 'fez':
        a.form(f'M-74,-80L-56,-184Q0,-196 56,-184L74,-80Q0,-104 -74,-80z', c, **k)
        a.line('M0,-188Q60,-190 78,-150', 'ink', 8)
        a.line('M0,-188Q60,-190 78,-150', 'brass', 4)
        a.form('M70,-152H86L92,-112Q78,-106 64,-112z', 'brass', ol=4.4, shade=3, rim=2)
    elif h == 'bonnet':
        a.form(
            f'M{-w - 26},30Q{-w - 48},-150 0,-162Q{w + 48},-150 {w + 26},30Q{w + 4},26 {w},-10Q{w},-86 0,-98Q{-w},-86 {-w},-10Q{-w - 4},26 {-w - 26},30z',
            c,
            detail=strands([f'M{x * .6:.0f},-94L{x * 1.2:.0f},-160' for x in range(-110, 120, 20)], c, 3.4, 0.45),
            **k,
        )
        a.line(f'M{-w - 8},24Q{-w + 10},110 -20,{p.chin + 14}M{w + 8},24Q{w - 10},110 20,{p.chin + 14}', 'ink', 13)
        a.line(f'M{-w - 8},24Q{-w + 10},110 -20,{p.chin + 14}M{w + 8},24Q{w - 10},110 20,{p.chin + 14}', b, 7)
    elif h == 'wrap':
        a.form(f'M{-w - 8},-44Q{-w - 30},-150 -20,-176Q70,-188 {w + 22},-110Q{w + 18},-70 {w + 6},-44Q0,-96 {-w - 8},-44z', c, **k)
        for i in range(4):
            a.line(f'M{-w - 2 + i * 6},{-58 - i * 24}Q0,{-112 - i * 22} {w + 4 - i * 4},{-66 - i * 22}', b, 8, 0.9)
        a.form('M30,-150Q52,-206 84,-198Q84,-160 60,-138z', c, **e)
        a.form('M26,-150Q14,-204 -12,-204Q-14,-170 6,-142z', c, **e)
        a.disc(24, -142, 15, b, ol=4.6, shade=3, rim=2)
    elif h == 'wide':  # a lady's hat with a feather and flowers
        a.form(f'M-78,-84Q-76,-156 0,-160Q76,-156 78,-84Q0,-106 -78,-84z', c, **k)
        a.form(f'M{-w - 66},-78Q{-w - 20},-112 0,-112Q{w + 20},-112 {w + 66},-78Q{w + 40},-56 0,-84Q{-w - 40},-56 {-w - 66},-78z', c, **e)
        a.form(
            'M48,-112Q70,-200 148,-196Q156,-150 100,-118Q76,-100 48,-112z',
            b,
            detail=strands([f'M56,-110L{84 + i * 12},{-186 + i * 10}' for i in range(6)], b, 3, 0.6),
            ol=5,
            shade=6,
            rim=4,
        )
        for x, y in ((40, -106), (62, -96), (22, -100)):
            a.disc(x, y, 14, 'rose' if x != 40 else 'cream', ol=4.4, shade=3, rim=2)
            a.disc(x, y, 5, 'brass', ol=2, shade=0, rim=0)
    elif h == 'souwester':
        a.form(
            f'M{-w - 2},-60Q{-w - 14},-164 0,-172Q{w + 14},-164 {w + 2},-60Q0,-90 {-w - 2},-60z',
            c,
            detail=strands(['M0,-172V-70', 'M-20,-168Q-60,-130 -66,-66', 'M20,-168Q60,-130 66,-66'], c, 4, 0.5),
            **k,
        )
        a.form(
            f'M{-w - 52},20Q{-w - 40},-74 0,-98Q{w + 40},-74 {w + 52},20Q{w + 20},10 {w + 2},-40Q0,-84 {-w - 2},-40Q{-w - 20},10 {-w - 52},20z',
            c,
            **e,
        )
    elif h == 'tam':
        a.form(
            f'M{-w + 4},-68Q{-w - 60},-122 -60,-156Q30,-186 {w + 38},-134Q{w + 40},-88 {w - 4},-68Q0,-92 {-w + 4},-68z',
            c,
            detail=strands(
                [f'M{x},-190L{x + 14},-50' for x in range(-130, 140, 30)] + [f'M-150,{y}Q0,{y - 20} 150,{y}' for y in (-150, -124, -98)],
                b,
                5,
                0.7,
            ),
            **k,
        )
        a.form(f'M{-w + 2},-58V-84Q0,-108 {w - 2},-84V-58Q0,-82 {-w + 2},-58z', b, ol=4.6, shade=4, rim=2)
        a.disc(6, -172, 19, 'cream', ol=5, shade=4, rim=2)
    elif h == 'fur':
        pts = [
            (
                math.cos(t * math.pi / 11 + math.pi) * (w + 26 + (8 if t % 2 else -4)),
                -80 + math.sin(t * math.pi / 11 + math.pi) * (88 + (8 if t % 2 else -4)),
            )
            for t in range(12)
        ]
        a.form(smooth(pts + [(w + 16, -52), (0, -84), (-w - 16, -52)], tension=1), c, **k)
        for x in range(-90, 100, 24):
            a.line(f'M{x},{-128 + abs(x) * .3:.0f}l4,17M{x + 10},{-100 + abs(x) * .25:.0f}l3,14', dark(c, 0.5), 4, 0.5)
    elif h == 'visor':
        a.form(f'M{-w - 4},-60Q0,-104 {w + 4},-60V-78Q0,-122 {-w - 4},-78z', 'coal', ol=5, shade=3, rim=2)
        a.form(
            f'M{-w - 2},-64Q0,-108 {w + 2},-64Q{w + 20},-34 {w + 12},-28Q0,-76 {-w - 12},-28Q{-w - 20},-34 {-w - 2},-64z',
            c,
            ol=5.4,
            shade=5,
            rim=5,
        )
    elif h == 'pilot':
        a.form(
            f'M{-w - 8},34Q{-w - 24},-136 0,-146Q{w + 24},-136 {w + 8},34Q{w - 8},44 {w - 12},10Q{w},-70 0,-84Q{-w},-70 {-w + 12},10Q{-w + 8},44 {-w - 8},34z',
            c,
            **k,
        )
        a.line(f'M{-w - 4},-82Q0,-122 {w + 4},-82', 'ink', 20)
        a.line(f'M{-w - 4},-82Q0,-122 {w + 4},-82', 'woodD', 12)
        for x in (-36, 42):
            a.disc(x, -102, 30, 'brass', ry=24, ol=5, shade=4, rim=2.5)
            a.disc(x, -102, 19, '#a9cfc8', ry=14, ol=4, shade=3, rim=0)
    elif h == 'flower':
        for i in range(7):
            t = i * math.tau / 7
            a.disc(74 + math.cos(t) * 19, -92 + math.sin(t) * 19, 13, c, ol=4.4, shade=3, rim=2)
        a.disc(74, -92, 12, b, ol=4, shade=2, rim=1.5)
    elif h == 'mask':
        a.form(
            f'M{-w + 2},-40Q-40,-56 3,-40Q46,-56 {w - 2},-40Q{w - 2},8 46,8Q20,8 3,-8Q-14,8 -40,8Q{-w + 2},8 {-w + 2},-40z',
            c,
            ol=5,
            shade=5,
            rim=3,
        )


def jaw_gap(a, p):
    """What one sees when the jaw drops: as wide as the mouth, hidden while it is shut."""
    d = f'M-33,{MOUTH - 3}H39Q34,{p.chin - 14} 3,{p.chin - 12}Q-28,{p.chin - 14} -33,{MOUTH - 3}z'
    a.flat(d, '#6d2523')
    a.line(d, 'ink', 4)
    with a.inside(d):
        a.flat(f'M-26,{MOUTH - 4}H32V{MOUTH + 3}H-26z', 'cream')


# --- small things that make them themselves
def extras(a, p, only):
    x = [e for e in p.extras if e in only]
    if 'cigar' in x:
        a.beam(20, MOUTH + 6, 92, MOUTH + 20, 15, 'woodD', ol=4.4)
        a.beam(84, MOUTH + 18, 98, MOUTH + 21, 15, 'lava', ol=4.4)
        a.box(42, MOUTH + 1, 9, 17, 'brass', ol=3, shade=1, rim=1)
    if 'pipe' in x:
        a.line(f'M22,{MOUTH + 6}Q60,{MOUTH + 14} 78,{MOUTH + 34}', 'ink', 14)
        a.line(f'M22,{MOUTH + 6}Q60,{MOUTH + 14} 78,{MOUTH + 34}', 'woodD', 7)
        a.form(f'M66,{MOUTH + 4}H104L100,{MOUTH + 46}Q84,{MOUTH + 56} 70,{MOUTH + 46}z', 'wood', ol=5, shade=5, rim=3)
    if 'straw' in x:
        a.line(f'M24,{MOUTH + 4}Q70,{MOUTH + 2} 112,{MOUTH - 30}', 'ink', 8)
        a.line(f'M24,{MOUTH + 4}Q70,{MOUTH + 2} 112,{MOUTH - 30}', 'brass', 4)
        for i in range(4):
            a.form(f'M{96 + i * 8},{MOUTH - 20 - i * 9}q14,-12 16,-4q-4,10 -16,4z', 'brass', ol=3, shade=1, rim=1)
    if 'earrings' in x:
        for s in (-1, 1):
            a.line(ellipse(s * (p.wide + 14), 38, 14), 'ink', 10)
            a.line(ellipse(s * (p.wide + 14), 38, 14), 'brass', 5)
    if 'scar' in x:
        a.line('M52,10L72,56M54,26l12,-5M60,40l12,-5', dark(p.skin, 0.5), 5, 0.9)
    if 'plaster' in x:
        with a.at(-56, 24, -28):
            a.box(-24, -9, 48, 18, 'cream', r=8, ol=4, shade=3, rim=0)
            a.line('M-6,-4v8M6,-4v8', 'ink', 2.6, 0.5)
    if 'soot' in x:
        for sx, sy, r in ((-54, 30, 24), (58, -4, 20), (30, 92, 22), (-30, -74, 22)):
            a.glow(sx, sy, r, 'coal', 0.7)
    if 'mole' in x:
        a.disc(52, 52, 4, 'oil', ol=0, shade=0, rim=0)


def ears(a, p):
    for s in (-1, 1):
        a.disc(s * (p.wide + 8), 0, 19, p.skin, ry=26, ol=5.2, shade=5, rim=3)
        a.line(f'M{s * (p.wide + 12)},-10Q{s * (p.wide + 2)},2 {s * (p.wide + 10)},12', dark(p.skin, 0.5), 3.6, 0.6)


def lip(a, p):
    """What stays above a moving jaw."""
    with a.inside('M-200,62H200V400H-200z'):
        if p.moustache:
            moustache(a, p)
        extras(a, p, ('cigar', 'pipe', 'straw'))


def head(a, p, still=False, back=True, jaw=False):
    if back:
        hair_back(a, p)
    if p.hair not in ('long', 'bob', 'afro', 'curls') and p.hat not in ('bonnet', 'pilot'):
        ears(a, p)
    a.form(face_path(p), p.skin, ol=6, shade=15, rim=6)
    if p.cheeks:
        for x in (-54, 60):
            a.glow(x, 32, 30, 'red', 0.42)
    if p.freckles:
        for x, y in ((-62, 18), (-48, 26), (-58, 34), (-40, 16), (50, 18), (64, 24), (54, 34), (72, 14)):
            a.flat(ellipse(x, y, 3.2), dark(p.skin, 0.4), 0.65)
    if p.wrinkles:
        a.line(
            'M-66,4Q-52,12 -40,8M72,4Q58,12 46,8M-30,-78Q4,-86 38,-78M-24,-66Q4,-72 32,-66M-50,50Q-58,64 -52,78M56,50Q64,64 58,78',
            dark(p.skin, 0.5),
            3.2,
            0.55,
        )
    if p.hat == 'mask':
        hat(a, p)
    eyes(a, p)
    if p.beard in ('mutton', 'stubble', 'goatee'):
        beard(a, p)
        mouth(a, p, still)
    elif p.beard:
        beard(a, p)
    else:
        mouth(a, p, still)
    if p.moustache and not jaw:
        moustache(a, p)
    nose(a, p)
    hair_front(a, p)
    glasses(a, p)
    if p.hat != 'mask':
        hat(a, p)
    if not jaw:
        extras(a, p, p.extras)


# --- clothes, as a bust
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
