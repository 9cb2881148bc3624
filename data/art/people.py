"""Who lives here: advisors, buyers, rivals and the saloon's regulars. Each gets a portrait and a figure in parts."""
from faces import JAW, MOUTH, bust, hair_back, head, jaw_gap, person
from kit import add, dark, figure, light

DARK, DEEP, TAN, ROSY, OLIVE = '#8a5636', '#6b4029', '#d29a68', '#efbb95', '#cf9a66'
PEOPLE = dict(
    # those one can play, and play against
    joshua=person(hair='short', hairc='#b8582c', hat='straw', hatc='#e3b65c', freckles=True, nose='button', wide=86, jaw=58, mouth='grin', brow='#a04c26', wear='overall', cloth='blue', shirt='cream', extras=('checks', 'straw')),
    ricardo=person(skin=TAN, hair='quiff', hairc='#33242a', moustache='pencil', nose='hook', wide=82, jaw=62, lids=.34, brows='raised', brow='#33242a', eye='wood', mouth='smirk', wear='suit', cloth='cream', shirt='plum', tie='red', extras=('earrings',)),
    daisy=person(skin=ROSY, hair='braids', hairc='#e6b54a', hat='flower', hatc='cream', band='brass', lashes=True, lips='red', nose='button', wide=88, jaw=56, freckles=True, brows='thin', brow='#b98533', eye='blue', wear='dress', cloth='teal', shirt='cream'),
    blanche=person(skin=ROSY, hair='bun', hairc='#e8e1d4', hat='wide', hatc='plum', band='teal', lashes=True, lids=.3, lips='plum', nose='long', wide=78, jaw=50, chin=116, brows='raised', brow='#a79c90', glasses='pince', wrinkles=True, wear='dress', cloth='plum', shirt='bone', extras=('pearls', 'mole')),
    otto=person(hair=None, hairc='hair', beard='full', moustache='handlebar', hat='bowler', hatc='woodD', glasses='monocle', brows='bushy', brow='hair', wide=92, jaw=66, wear='suit', cloth='navy'),
    mei=person(skin='#ecc091', hair='bob', hairc='#2b2430', glasses='round', nose='button', wide=82, jaw=50, lashes=True, lips='red', brows='stern', brow='#2b2430', eye='woodD', wear='uniform', cloth='teal', tie='cream'),
    hamish=person(skin=ROSY, hairc='#c4602a', beard='long', moustache='walrus', hat='tam', hatc='#4f6b52', band='red', brows='bushy', brow='#c4602a', nose='broad', wide=94, jaw=72, eye='green', wear='vest', cloth='#4f6b52', shirt='cream', tie='red', build=1.12),
    ingrid=person(skin=ROSY, hair='crown', hairc='#ecd28a', nose='long', wide=84, jaw=60, lips='rose', lashes=True, brows='stern', brow='#c9a552', eye='blue', mouth='flat', wear='fur', cloth='navy', shirt='red'),
    amara=person(skin=DEEP, hair=None, hat='wrap', hatc='ochre', band='teal', nose='broad', wide=84, jaw=56, lashes=True, lips='#a83a3a', brows='arch', brow='#2b1b18', eye='woodD', wear='dress', cloth='red', shirt='ochre', extras=('earrings',)),
    silas=person(skin='#dcc7a8', hair='slick', hairc='#3a3033', hat='top', hatc='coal', band='plum', nose='long', wide=72, jaw=46, chin=126, lids=.42, brows='worried', brow='#3a3033', mouth='frown', cheeks=False, wrinkles=True, eye='iron', wear='suit', cloth='coal', shirt='cream', tie='plum', build=.86),
    rosita=person(skin=TAN, hair='long', hairc='#2c1e24', hat='flower', hatc='red', band='brass', lashes=True, lips='red', nose='button', wide=84, jaw=54, brows='arch', brow='#2c1e24', eye='woodD', wear='dress', cloth='red', shirt='coal', extras=('earrings', 'mole')),
    barnabas=person(skin=ROSY, hair='sides', hairc='#8d8378', hat='top', hatc='navy', band='brass', nose='bulb', wide=104, jaw=88, chin=118, lids=.25, brows='stern', brow='#8d8378', moustache='bushy', mouth='smirk', wear='suit', cloth='woodD', shirt='cream', tie='bow', build=1.2, extras=('cigar',)),
    yusuf=person(skin=OLIVE, hair='sides', hairc='#3a2a28', hat='fez', hatc='red', moustache='handlebar', beard='goatee', nose='hook', wide=86, jaw=60, brows='bushy', brow='#3a2a28', eye='woodD', wear='vest', cloth='plum', shirt='cream', tie='brass'),
    pearl=person(skin=DARK, hair='curls', hairc='#2b1d1e', hat='cowboy', hatc='#d9c39a', band='teal', glasses='patch', nose='button', wide=84, jaw=58, mouth='smirk', lashes=True, brows='stern', brow='#2b1d1e', eye='wood', wear='vest', cloth='wood', shirt='red', tie='teal', extras=('scar',)),
    # the saloon's regulars
    dravik=person(skin=TAN, hair='wild', hairc='#cfc6b6', beard='forked', moustache='bushy', hat='cowboy', hatc='#7d5a3c', band='coal', nose='bulb', wide=84, jaw=58, brows='bushy', brow='#cfc6b6', wrinkles=True, eye='blue', wear='overall', cloth='woodD', shirt='#a8584a', extras=('goldtooth',)),
    selmo=person(skin=DARK, hair='afro', hairc='#35262a', nose='broad', wide=84, jaw=58, mouth='laugh', brows='arch', brow='#35262a', eye='woodD', glasses='round', wear='vest', cloth='ochre', shirt='cream', tie='bow'),
    tarquil=person(skin='#e6c19a', hair='slick', hairc='#4a3a44', hat='mask', hatc='coal', moustache='pencil', beard='goatee', nose='long', wide=80, jaw=52, lids=.3, brows='raised', brow='#4a3a44', eye='green', mouth='smirk', wear='suit', cloth='plum', shirt='cream', tie='brass'),
    gundric=person(skin=TAN, hair=None, hairc='#2f2528', beard='full', moustache='walrus', nose='broad', wide=100, jaw=84, brows='stern', brow='#2f2528', eye='wood', wear='apron', cloth='woodD', shirt='#8f8a80', tie=None, build=1.28, extras=('scar', 'earrings')),
    zephan=person(skin='#ecc59b', hair='slick', hairc='#6d4430', hat='visor', hatc='#4f8a5a', moustache='pencil', nose='hook', wide=78, jaw=50, chin=118, lids=.4, brows='raised', brow='#6d4430', eye='green', mouth='smirk', wear='vest', cloth='red', shirt='cream', tie='bow', extras=('straw',)),
    morrel=person(hair='side', hairc='#4b2f27', moustache='handlebar', nose='bulb', wide=94, jaw=74, mouth='smile', brows='arch', brow='#4b2f27', eye='teal', wear='apron', cloth='cream', shirt='#c8b18c', tie='bow', build=1.1),
    miner=person(skin=TAN, hairc='#6b4a34', beard='short', hat='hard', hatc='brass', nose='broad', wide=88, jaw=66, brows='bushy', brow='#6b4a34', eye='wood', wear='overall', cloth='coal', shirt='#9c8a7c', extras=('lamp', 'soot')),
    # those who advise
    mayor=person(skin=ROSY, hair='sides', hairc='#e3dccf', beard='mutton', hat='top', hatc='coal', band='red', nose='bulb', wide=102, jaw=84, chin=116, mouth='laugh', brows='bushy', brow='#e3dccf', eye='blue', wear='suit', cloth='coal', shirt='cream', tie='bow', build=1.18, extras=('chain',)),
    mayor2=person(skin=ROSY, hair='sides', hairc='#e3dccf', beard='mutton', nose='bulb', wide=102, jaw=84, chin=116, mouth='frown', lids=.25, brows='worried', brow='#e3dccf', eye='blue', wear='suit', cloth='coal', shirt='cream', tie='bow', build=1.18, extras=('chain',)),
    mayortrain=person(skin=ROSY, hair='sides', hairc='#e3dccf', beard='mutton', hat='captain', hatc='navy', band='red', nose='bulb', wide=102, jaw=84, chin=116, mouth='grin', brows='bushy', brow='#e3dccf', eye='blue', wear='uniform', cloth='navy', tie='red', build=1.18),
    mayorcar=person(skin=ROSY, hairc='#e3dccf', beard='mutton', hat='pilot', hatc='#8a5a34', band='red', nose='bulb', wide=100, jaw=84, chin=116, mouth='laugh', brows='bushy', brow='#e3dccf', eye='blue', wear='coat', cloth='#b58a54', build=1.18, extras=('scarf',)),
    fred=person(skin=TAN, hair='short', hairc='#7a4a2c', hat='hard', hatc='red', moustache='walrus', nose='broad', wide=92, jaw=72, brows='bushy', brow='#7a4a2c', eye='teal', wear='overall', cloth='navy', shirt='ochre', build=1.1),
    edward=person(skin='#ecc8a2', hair='side', hairc='#5a4448', glasses='loupe', nose='long', wide=74, jaw=46, chin=120, brows='raised', brow='#5a4448', eye='green', mouth='smile', wear='suit', cloth='teal', shirt='cream', tie='bow', build=.88),
    william=person(skin=ROSY, hair='sides', hairc='#a89c90', beard='mutton', glasses='half', nose='hook', wide=84, jaw=56, chin=118, brows='stern', brow='#a89c90', eye='iron', mouth='flat', wrinkles=True, wear='vest', cloth='coal', shirt='cream', tie='bow', build=.94),
    zirozi=person(skin=DEEP, hair='short', hairc='#2a1d1e', hat='cowboy', hatc='#a5673a', band='brass', moustache='handlebar', nose='broad', wide=94, jaw=74, mouth='grin', brows='arch', brow='#2a1d1e', eye='wood', wear='poncho', cloth='red', build=1.1),
    barney=person(skin=TAN, hair='short', hairc='#6b5a4a', hat='flat', hatc='#7d7a66', beard='stubble', nose='bulb', wide=90, jaw=70, lids=.42, brows='worried', brow='#6b5a4a', mouth='frown', eye='wood', wear='overall', cloth='#6f6a58', shirt='#b9a684', extras=('soot', 'pipe')),
    dale=person(skin='#e3ad80', hair='wild', hairc='#e08a3a', glasses='goggles', nose='button', wide=84, jaw=56, mouth='laugh', brows='raised', brow='#a95c26', eye='green', wear='coat', cloth='red', extras=('plaster', 'soot')),
    boyd=person(skin=TAN, hairc='#b5562c', beard='full', moustache='bushy', hat='pith', hatc='bone', band='teal', nose='hook', wide=88, jaw=62, brows='bushy', brow='#b5562c', eye='blue', wear='vest', cloth='#a98d5a', shirt='cream', tie='red'),
    waterperson=person(skin=DARK, hair='bob', hairc='#3a2a2e', hat='souwester', hatc='brass', nose='button', wide=84, jaw=56, lashes=True, lips='#b5564a', brows='arch', brow='#3a2a2e', eye='water', wear='coat', cloth='brass'),
    jill=person(skin=TAN, hair='tail', hairc='#8a4a2a', hat='bowler', hatc='teal', band='brass', nose='button', wide=82, jaw=54, freckles=True, lashes=True, mouth='grin', brows='arch', brow='#8a4a2a', eye='green', wear='vest', cloth='red', shirt='cream', tie='brass'),
    # the two who buy
    buyer_left=person(skin=ROSY, hair='bun', hairc='#7a3f2c', hat='wide', hatc='blue', band='cream', lashes=True, lips='red', nose='bulb', wide=98, jaw=80, lids=.2, brows='stern', brow='#7a3f2c', eye='blue', wear='dress', cloth='blue', shirt='cream', build=1.18, extras=('pearls', 'earrings')),
    buyer_right=person(skin='#e2b48a', hair='slick', hairc='#2f2428', hat='bowler', hatc='red', band='coal', moustache='drooping', nose='hook', wide=76, jaw=48, chin=120, lids=.34, brows='raised', brow='#2f2428', eye='ochre', mouth='smirk', wear='suit', cloth='red', shirt='cream', tie='coal', build=.92, extras=('cigar',)))
PLAYERS = ('joshua', 'ricardo', 'daisy', 'blanche', 'otto', 'mei', 'hamish', 'ingrid', 'amara', 'silas', 'rosita', 'barnabas', 'yusuf', 'pearl')


def portrait(a, p):
    behind = p.hair not in ('braids', None)
    with a.at(220, 222):
        if behind:
            hair_back(a, p)
        with a.at(0, -16):
            bust(a, p)
        head(a, p, back=not behind)


# --- figures: body, arms, legs, head and jaw, each turned by code
HEAD_W, HEAD_H, SIZE = 400, 470, .46


def figure_head(a, p, jaw):
    with a.at(200, 230):
        if jaw:
            with a.inside(JAW):
                head(a, p, still=True)
            a.line(f'M-35,{MOUTH}H41', 'ink', 5)
        else:
            head(a, p, still=True)
            jaw_gap(a, p)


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
            with a.at(0, -74, 0, .62):
                bust(a, p)
            a.flat('M-200,104H200V300H-200z', p.cloth if p.wear not in ('overall', 'apron') else p.cloth)
            if skirt:
                for x in (-60, -30, 0, 30, 60):
                    a.line(f'M{x * .5:.0f},112Q{x * .8:.0f},160 {x * 1.3:.0f},236', dark(p.cloth, .4), 4, .55)
                a.line('M-120,212Q0,232 120,212', p.shirt, 8, .9)
            a.line('M-120,104Q0,114 120,104', 'ink', 15)
            a.line('M-120,104Q0,114 120,104', 'woodD' if p.wear != 'dress' else p.shirt, 9)
            if not skirt:
                a.box(-12, 99, 24, 19, 'brass', r=3, ol=3.4, shade=2, rim=1.5)
            a.raw(f'<path d="{d}" fill="none" stroke="{dark(p.cloth, .6)}" stroke-opacity=".45" stroke-width="18" transform="translate({-6 * a.side},-6)"/>')
            a.raw(f'<path d="{d}" fill="none" stroke="{light(p.cloth, .75)}" stroke-opacity=".7" stroke-width="6" transform="translate({4 * a.side},4)"/>')
        a.line(d, 'ink', 5.4)


def sleeve(p):
    return p.shirt if p.wear in ('vest', 'overall', 'apron') else p.cloth


def arm(a, p):
    a.limb(((34, 26), (30, 58), (36, 94)), 30, sleeve(p), 5)
    a.box(20, 92, 32, 12, p.shirt if p.wear in ('suit', 'uniform', 'dress') else dark(sleeve(p), .2), r=5, ol=4, shade=2, rim=1.5)
    a.form('M20,104Q14,126 28,136Q44,140 52,126Q56,112 50,104z', p.skin, ol=4.8, shade=4, rim=2.5)


def leg(a, p):
    c = dict(suit='coal', uniform='coal', coat='woodD', fur='woodD', poncho='woodD', vest='woodD').get(p.wear, p.cloth)
    c = dark(c, .08)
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


def add_figure(name, p):
    """Faces right; heads look at us."""
    k = dict(scale=SIZE / .46 * .62, group='people', twin=True)
    add(f'people/{name}_head', lambda a: figure_head(a, p, False), HEAD_W, HEAD_H, pivot=(.5, (HEAD_H - 340) / HEAD_H), **{**k, 'scale': SIZE})
    add(f'people/{name}_jaw', lambda a: figure_head(a, p, True), HEAD_W, HEAD_H, pivot=(.5, (HEAD_H - 340) / HEAD_H), **{**k, 'scale': SIZE})
    add(f'people/{name}_body', lambda a: torso(a, p), 260, 270, pivot=(.5, 1 - 168 / 270), **k)
    if name.startswith('buyer'):
        add(f'people/{name}_leaning', lambda a: leaning(a, p), 260, 136, pivot=(.5, .1), **k)
    add(f'people/{name}_arm', lambda a: arm(a, p), 70, 146, pivot=(.48, 1 - 26 / 146), **k)
    add(f'people/{name}_leg', lambda a: leg(a, p), 80, 92, pivot=(.38, .94), **k)
    s, w = .62, 78 * p.build * .62
    hip = 50
    figure('people/' + name, ('armFar', f'people/{name}_arm', w - 4, hip + 84), ('legFar', f'people/{name}_leg', 14, hip + 2), ('leg', f'people/{name}_leg', -20, hip + 2),
           ('body', f'people/{name}_body', 0, hip), ('arm', f'people/{name}_arm', -w + 2, hip + 84),
           ('head', f'people/{name}_head', 0, hip + 95), ('jaw', f'people/{name}_jaw', 0, 0, 'head'))


for name, p in PEOPLE.items():
    add('portrait/' + name, lambda a, p=p: portrait(a, p), 440, 500, scale=.9, pivot=(.5, 0))
    add_figure(name, p)
