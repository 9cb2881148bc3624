"""The dowser on his rounds, and the animals about: cat, bird."""
from faces import person
from kit import add, dark, ellipse, figure
from people import add_figure

DOWSER = person(
    skin='#d9a273',
    hair='sides',
    hairc='#e6dfd0',
    beard='long',
    moustache='drooping',
    hat='straw',
    hatc='#c9a15a',
    band='teal',
    nose='hook',
    wide=76,
    jaw=48,
    brows='bushy',
    brow='#e6dfd0',
    eye='blue',
    lids=0.2,
    wear='poncho',
    cloth='teal',
    build=0.9,
)
SMALL = 0.72  # the dowser's scale, to match wagons and rigs
add_figure('dowser', DOWSER, SMALL)


def rod(a):
    """Both arms hold the forked twig out in front."""
    for y in (26, 44):
        a.limb(((20, y), (58, y + 16), (96, y + 6)), 24, DOWSER.cloth, 5)
    a.limb(((104, 52), (132, 50), (150, 46)), 8, 'woodL', 4)
    a.limb(((104, 34), (132, 42), (150, 46)), 8, 'woodL', 4)
    a.limb(((148, 46), (176, 44), (196, 40)), 8, 'woodL', 4)
    for y in (33, 51):
        a.disc(104, y, 13, DOWSER.skin, ol=4.6, shade=3, rim=2)


add('people/dowser_rod', rod, 208, 84, scale=0.62 * SMALL, pivot=(0.08, 0.55), twin=True, group='people')
figure(
    'people/dowser_searching',
    *(
        (part, f'people/dowser_{sprite}', x * SMALL, y * SMALL, *parent)
        for part, sprite, x, y, *parent in (
            ('legFar', 'leg', 14, 52),
            ('leg', 'leg', -20, 52),
            ('body', 'body', 0, 50),
            ('rod', 'rod', 4, 120),
            ('head', 'head', 0, 145),
            ('jaw', 'jaw', 0, 0, 'head'),
            ('lip', 'lip', 0, 0, 'head'),
        )
    ),
)

FUR, LIGHT = '#d98a3d', '#f6dcae'


def cat_body(a):
    a.form('M22,70Q20,34 60,32Q110,24 146,34Q170,44 168,76Q166,98 140,100H46Q24,98 22,70z', FUR, ol=5, shade=10, rim=5)
    for x in (58, 82, 106, 130):
        a.line(f'M{x},34q7,16 0,32', dark(FUR, 0.45), 8, 0.7)
    a.form('M50,98Q90,82 136,98Q92,110 50,98z', LIGHT, ol=0, shade=2, rim=0)


def cat_head(a):
    for s in (-1, 1):
        a.form(f'M{70 + s * 48},52L{70 + s * 50},4L{70 + s * 14},26z', FUR, ol=5, shade=4, rim=3)
        a.form(f'M{70 + s * 42},36L{70 + s * 43},16L{70 + s * 26},26z', 'rose', ol=0, shade=0, rim=0)
    a.form('M14,66Q14,22 70,22Q126,22 126,66Q124,110 70,112Q16,110 14,66z', FUR, ol=5.4, shade=10, rim=5)
    a.line('M56,26v16M70,24v20M84,26v16', dark(FUR, 0.45), 7, 0.8)
    a.form('M40,90Q42,66 70,72Q98,66 100,90Q92,108 70,108Q48,108 40,90z', LIGHT, ol=0, shade=3, rim=0)
    for s in (-1, 1):
        a.disc(70 + s * 28, 60, 14, '#e9e07a', ry=13, ol=4.6, shade=3, rim=0)
        a.flat(ellipse(70 + s * 28, 60, 4, 11), 'oil')
        a.flat(ellipse(66 + s * 28, 55, 3), '#fffdf4')
        a.line(f'M{70 + s * 26},86l{s * 50},-6M{70 + s * 26},92l{s * 48},6', 'ink', 2.6, 0.7)
    a.form('M62,76H78L70,86z', 'rose', ol=3.4, shade=0, rim=1)
    a.line('M70,86v6q-8,10 -17,2M70,92q8,10 17,2', 'ink', 4)


def cat_tail(a):
    a.limb(((18, 96), (16, 64), (34, 44), (30, 20)), 17, FUR, 4.6)
    a.limb(((32, 28), (30, 18)), 16, dark(FUR, 0.3), 0)


def cat_leg(a):
    a.form('M12,2H38L36,44H14z', FUR, ol=4.6, shade=4, rim=3)
    a.form('M12,40H38Q50,42 50,54H10z', LIGHT, ol=4.6, shade=3, rim=2)


K = dict(scale=0.5, twin=True, group='people')
add('people/cat_body', cat_body, 190, 112, pivot=(0.5, 0.3), **K)
add('people/cat_head', cat_head, 140, 118, pivot=(0.5, 0.2), **K)
add('people/cat_tail', cat_tail, 54, 108, pivot=(0.35, 0.1), **K)
add('people/cat_leg', cat_leg, 56, 58, pivot=(0.45, 0.95), **K)
figure(
    'people/cat',
    ('tail', 'people/cat_tail', -38, 34),
    ('legFrontFar', 'people/cat_leg', 34, 27),
    ('legBackFar', 'people/cat_leg', -20, 27),
    ('body', 'people/cat_body', 0, 32),
    ('legFront', 'people/cat_leg', 24, 27),
    ('legBack', 'people/cat_leg', -30, 27),
    ('head', 'people/cat_head', 42, 46),
)


def cat_portrait(a):
    a.weight = 0.5
    with a.at(30, 90, 0, 2.7):
        a.form('M24,156Q22,100 70,96Q118,100 118,156z', FUR, ol=3, shade=7, rim=3)
        a.form('M50,156Q48,112 70,108Q92,112 92,156z', LIGHT, ol=0, shade=3, rim=0)
        cat_head(a)
        a.line('M30,104Q70,124 110,104', 'ink', 8)
        a.line('M30,104Q70,124 110,104', 'red', 5)
        a.disc(70, 118, 7, 'brass', ol=2.6, shade=2, rim=1)


add('portrait/tootsie', cat_portrait, 440, 500, scale=0.9, pivot=(0.5, 0))


def bird_body(a):
    a.form('M8,52L34,44Q40,20 72,20Q102,18 110,40Q112,62 84,74Q50,82 34,58L10,62z', '#5b6d86', ol=4.6, shade=8, rim=4)
    a.form('M56,70Q58,48 92,50Q104,58 84,73Q68,78 56,70z', 'cream', ol=0, shade=2, rim=0)
    a.form('M108,34L132,42L108,50z', 'brass', ol=4, shade=2, rim=1.5)
    a.disc(94, 36, 7, '#fff8e6', ol=3.4, shade=0, rim=0)
    a.flat(ellipse(96, 37, 3), 'oil')


def bird_wing(a):
    a.form('M10,20Q40,-4 92,22Q76,34 62,34Q60,44 44,42Q36,52 22,44Q6,38 10,20z', '#465870', ol=4.6, shade=5, rim=3)


def bird_legs(a):
    a.line('M10,2V20M24,2V20M4,22H16M18,22H30', 'ink', 7)
    a.line('M10,2V20M24,2V20M4,22H16M18,22H30', 'brass', 3)


K = dict(scale=0.5, twin=True, group='people')
add('people/bird_body', bird_body, 140, 90, pivot=(0.5, 0.45), **K)
add('people/bird_wing', bird_wing, 100, 56, pivot=(0.15, 0.6), **K)
add('people/bird_legs', bird_legs, 34, 28, pivot=(0.5, 0.95), **K)
figure('people/bird', ('legs', 'people/bird_legs', 0, 16), ('body', 'people/bird_body', 0, 32), ('wing', 'people/bird_wing', -14, 36))


def vulture_body(a):
    a.line('M62,140v20M84,140v20', 'ink', 9)
    a.line('M62,140v20M84,140v20', 'brass', 4)
    a.form('M10,146L28,116Q22,52 68,34Q112,26 124,74Q128,124 92,146Q64,156 38,140L14,168z', '#5a4038', ol=5, shade=10, rim=5)
    a.form('M26,118Q30,58 70,56Q98,66 92,112Q72,142 36,134L18,158z', '#463038', ol=4.4, shade=7, rim=4)
    for x, y in ((40, 132), (56, 134), (72, 124)):
        a.line(f'M{x},{y}q-2,-22 10,-40', 'ink', 3, 0.6)


def vulture_head(a):
    a.limb(((24, 104), (30, 74), (52, 54)), 21, 'rose', 5)
    a.line('M34,82q10,4 18,0M28,94q10,4 18,0', 'ink', 2.6, 0.5)
    a.form('M30,50Q30,20 62,20Q88,22 90,46Q86,68 58,68Q34,68 30,50z', 'rose', ol=5, shade=6, rim=4)
    a.form('M82,34Q112,30 116,52Q118,66 108,74Q106,58 84,58z', 'brass', ol=4.4, shade=4, rim=2.5)
    a.disc(70, 40, 10, '#fff4d0', ol=4, shade=0, rim=0)
    a.flat(ellipse(73, 42, 4), 'oil')
    a.line('M56,28L82,34', 'ink', 6)
    a.line('M44,24q-6,-10 -2,-16M54,20q-2,-10 4,-14', 'ink', 3.4)
    a.form('M2,112Q0,92 16,92Q24,84 34,92Q50,88 54,102Q56,116 44,116Q30,124 20,116Q8,122 2,112z', 'cream', ol=4.6, shade=5, rim=3)


add('people/vulture_body', vulture_body, 136, 172, pivot=(0.54, 0.06), **K)
add('people/vulture_head', vulture_head, 124, 128, pivot=(0.22, 0.15), **K)
figure('people/vulture', ('body', 'people/vulture_body', 0, 0), ('head', 'people/vulture_head', 13, 54))
