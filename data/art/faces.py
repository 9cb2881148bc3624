"""Heads and busts: one way to draw a person, from a few words about them. (0, 0) is the middle of the face."""
import math
from types import SimpleNamespace

from hats import hat
from kit import dark, ellipse, light, mix, polygon, smooth, strands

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
        # the eyebrows show most of the expression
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
    else:  # a broad nose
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


def jaw_gap(a, p):
    """What one sees when the jaw drops: as wide as the mouth, hidden while it is shut."""
    d = f'M-33,{MOUTH - 3}H39Q34,{p.chin - 14} 3,{p.chin - 12}Q-28,{p.chin - 14} -33,{MOUTH - 3}z'
    a.flat(d, '#6d2523')
    a.line(d, 'ink', 4)
    with a.inside(d):
        a.flat(f'M-26,{MOUTH - 4}H32V{MOUTH + 3}H-26z', 'cream')


# --- individual features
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
