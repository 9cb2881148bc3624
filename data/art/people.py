"""Who lives here: advisors, buyers, rivals and the saloon's regulars. Each gets a portrait and a figure in parts."""
from cast import PEOPLE
from clothes import bust
from faces import MOUTH, hair_back, head, jaw_gap, lip
from kit import PALETTES, add, color, dark, figure, light, mix


def portrait(a, p):
    behind = p.hair not in ('braids', None)
    with a.at(220, 222):
        if behind:
            hair_back(a, p)
        with a.at(0, -16):
            bust(a, p)
        head(a, p, back=not behind)


# --- figures: body, arms, legs, head and jaw, which are animated separately
HEAD_W, HEAD_H = 400, 470


def figure_head(a, p):
    with a.at(200, 230):
        head(a, p, still=True)
        jaw_gap(a, p)


def figure_jaw(a, p):
    """The middle of the lower face, fading out sideways into the cheeks."""
    edge = a.gradient(((0, '#ffffff', 0), (0.14, '#ffffff'), (0.86, '#ffffff'), (1, '#ffffff', 0)), 0, 0, 1, 0)
    a.defs.append(
        f'<mask id="jaw" maskUnits="userSpaceOnUse" x="-200" y="-230" width="400" height="470"><rect x="-55" y="{MOUTH - 1}" width="116" height="400" fill="{edge}"/></mask>'
    )
    with a.at(200, 230):
        a.raw('<g mask="url(#jaw)">')
        head(a, p, still=True, jaw=True)
        a.raw('</g>')
        a.line(f'M-33,{MOUTH}H39', 'ink', 4.4)


def figure_lip(a, p):
    with a.at(200, 230):
        lip(a, p)


def torso(a, p):
    """The bust goes on downwards; a dress reaches the boots."""
    skirt = p.wear == 'dress'
    w = 78 * p.build
    if skirt:
        d = f'M{-w * .72:.0f},8Q{-w - 4:.0f},12 {-w:.0f},60L{-w * .62:.0f},112Q{-w * .8:.0f},170 {-w * 1.12:.0f},222Q0,240 {w * 1.12:.0f},222Q{w * .8:.0f},170 {w * .62:.0f},112L{w:.0f},60Q{w + 4:.0f},12 {w * .72:.0f},8Q0,-4 {-w * .72:.0f},8z'
    else:
        d = f'M{-w * .72:.0f},8Q{-w - 6:.0f},14 {-w:.0f},70Q{-w * 1.04:.0f},130 {-w * .86:.0f},158Q0,172 {w * .86:.0f},158Q{w * 1.04:.0f},130 {w:.0f},70Q{w + 6:.0f},14 {w * .72:.0f},8Q0,-4 {-w * .72:.0f},8z'
    with a.at(130, 14):
        a.form(d, p.cloth, ol=0, shade=0, rim=0)
        with a.inside(d):
            with a.at(0, -74, 0, 0.62):
                bust(a, p)
            a.flat('M-200,104H200V300H-200z', p.cloth)
            if skirt:
                for x in (-60, -30, 0, 30, 60):
                    a.line(f'M{x * .5:.0f},112Q{x * .8:.0f},160 {x * 1.3:.0f},236', dark(p.cloth, 0.4), 4, 0.55)
                a.line('M-120,212Q0,232 120,212', p.shirt, 8, 0.9)
            a.line('M-120,104Q0,114 120,104', 'ink', 15)
            a.line('M-120,104Q0,114 120,104', 'woodD' if p.wear != 'dress' else p.shirt, 9)
            if not skirt:
                a.box(-12, 99, 24, 19, 'brass', r=3, ol=3.4, shade=2, rim=1.5)
            a.raw(
                f'<path d="{d}" fill="none" stroke="{dark(p.cloth, .6)}" stroke-opacity=".45" stroke-width="18" transform="translate({-6 * a.side},-6)"/>'
            )
            a.raw(
                f'<path d="{d}" fill="none" stroke="{light(p.cloth, .75)}" stroke-opacity=".7" stroke-width="6" transform="translate({4 * a.side},4)"/>'
            )
        a.line(d, 'ink', 5.4)


def sleeve(p):
    return p.shirt if p.wear in ('vest', 'overall', 'apron') else p.cloth


def arm(a, p):
    a.limb(((34, 26), (30, 58), (36, 94)), 30, sleeve(p), 5)
    a.box(20, 92, 32, 12, p.shirt if p.wear in ('suit', 'uniform', 'dress') else dark(sleeve(p), 0.2), r=5, ol=4, shade=2, rim=1.5)
    a.form('M20,104Q14,126 28,136Q44,140 52,126Q56,112 50,104z', p.skin, ol=4.8, shade=4, rim=2.5)


def leg(a, p):
    c = dict(suit='coal', uniform='coal', coat='woodD', fur='woodD', poncho='woodD', vest='woodD').get(p.wear, p.cloth)
    c = dark(c, 0.08)
    if p.wear == 'dress':
        a.form('M18,2H44V50H18z', 'bone', ol=4.6, shade=4, rim=2)
    else:
        a.form('M10,2H50L46,58H16z', c, ol=5, shade=6, rim=3)
    a.form('M14,50H46V68Q72,70 74,86H12Q8,66 14,50z', 'woodD', ol=5, shade=5, rim=3)
    a.line('M13,84H73', 'ink', 5)


def leaning(a, p):
    """Chest and folded arms, for one who looks out of a window."""
    with a.inside('M0,0H260V112H0z'):
        torso(a, p)
    w = 78 * p.build
    for s in (1, -1):
        a.limb(((130 + s * (w - 8), 48), (130 + s * (w + 8), 88), (130 + s * (w - 26), 110), (130 - s * 4, 106 + s * 6)), 27, sleeve(p), 5)
        a.disc(130 - s * 16, 106 + s * 6, 15, p.skin, ry=13, ol=4.8, shade=3, rim=2)


def add_figure(name, p, size=1, group='people'):
    """Faces right; heads look at us."""
    k = dict(scale=0.62 * size, group=group, twin=True)
    lips = p.moustache or any(e in p.extras for e in ('cigar', 'pipe', 'straw'))
    for part, draw in (('head', figure_head), ('jaw', figure_jaw)) + ((('lip', figure_lip),) if lips else ()):
        add(
            f'people/{name}_{part}',
            lambda a, d=draw: d(a, p),
            HEAD_W,
            HEAD_H,
            pivot=(0.5, (HEAD_H - 340) / HEAD_H),
            **{**k, 'scale': 0.46 * size},
        )
    add(f'people/{name}_body', lambda a: torso(a, p), 260, 270, pivot=(0.5, 1 - 168 / 270), **k)
    if name.startswith('buyer'):
        add(f'people/{name}_leaning', lambda a: leaning(a, p), 260, 136, pivot=(0.5, 0.1), **k)
    add(f'people/{name}_arm', lambda a: arm(a, p), 70, 146, pivot=(0.48, 1 - 26 / 146), **k)
    add(f'people/{name}_leg', lambda a: leg(a, p), 80, 92, pivot=(0.38, 0.94), **k)
    w, hip, side = 78 * p.build * 0.62 * size, 50 * size, f'people/{name}_'
    figure(
        'people/' + name,
        ('armFar', side + 'arm', w - 4 * size, hip + 84 * size),
        ('legFar', side + 'leg', 14 * size, hip + 2),
        ('leg', side + 'leg', -20 * size, hip + 2),
        ('body', side + 'body', 0, hip),
        ('arm', side + 'arm', -w + 2 * size, hip + 84 * size),
        ('head', side + 'head', 0, hip + 95 * size),
        ('jaw', side + 'jaw', 0, 0, 'head'),
        *((('lip', side + 'lip', 0, 0, 'head'),) if lips else ()),
    )


for name, p in PEOPLE.items():
    add('portrait/' + name, lambda a, p=p: portrait(a, p), 440, 500, scale=0.9, pivot=(0.5, 0))
    add_figure(name, p)

# The colours behind portraits. They also identify a person in other places.
PALETTES['people'] = {name: mix(p.cloth if color(p.cloth) != color('coal') else p.band, 'cream', 0.25) for name, p in PEOPLE.items()}
