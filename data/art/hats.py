"""What people wear on their heads; (0, 0) is the middle of the face."""
import math

from kit import PALETTE, dark, light, smooth, strands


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
