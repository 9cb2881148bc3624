"""Old things that lie in the ground, each on a 160 square with its middle at the centre."""
import math

from kit import add, dark, ellipse, light, n, polygon, smooth

OL = 5.5


def find(name):
    def register(draw):
        add('artefact/' + name, draw, 160, 160, paint=0.8, group='world')
        return draw

    return register


@find('ammonite')
def ammonite(a):
    a.disc(78, 82, 62, 'sand', ol=OL, shade=10, rim=5)
    pts = [(78 + math.cos(t * 0.42) * (58 - t * 1.62), 82 + math.sin(t * 0.42) * (58 - t * 1.62)) for t in range(34)]
    a.line(smooth(pts, closed=False), 'ink', 6)
    for t in range(0, 30, 1):
        x, y, r = math.cos(t * 0.42), math.sin(t * 0.42), 58 - t * 1.62
        a.line(f'M{n(78 + x * r)},{n(82 + y * r)}L{n(78 + x * r * .72)},{n(82 + y * r * .72)}', dark('sand', 0.5), 3.4, 0.7)


@find('skull')
def skull(a):
    """Something with long teeth."""
    a.form(
        'M14,74Q10,24 66,18Q112,16 126,48Q152,56 154,80Q150,94 132,94L116,92Q96,104 74,102L60,124L34,120L36,98Q18,96 14,74z',
        'bone',
        ol=OL,
        shade=10,
        rim=5,
    )
    a.disc(74, 58, 17, 'coal', ry=14, ol=4.6, shade=0, rim=0)
    a.disc(128, 66, 6, 'coal', ol=3, shade=0, rim=0)
    for x in (90, 106, 122, 138):
        a.form(f'M{x - 8},90L{x + 8},90L{x},{120 if x < 130 else 108}z', 'bone', ol=4, shade=2, rim=1.5)
    a.form('M40,118L64,122L134,120Q146,124 136,136Q84,152 46,140Q34,132 40,118z', 'bone', ol=OL, shade=6, rim=3)
    for x in (82, 98, 114):
        a.form(f'M{x - 7},122L{x + 7},122L{x},108z', 'bone', ol=3.6, shade=1, rim=1)


@find('amphora')
def amphora(a):
    for s in (-1, 1):
        a.line(f'M{80 + s * 18},36Q{80 + s * 54},38 {80 + s * 38},78', 'ink', 18)
        a.line(f'M{80 + s * 18},36Q{80 + s * 54},38 {80 + s * 38},78', '#b9683f', 9)
    d = 'M62,12H98L94,40Q130,62 122,96Q112,132 88,148H72Q48,132 38,96Q30,62 66,40z'
    a.form(d, '#b9683f', ol=OL, shade=11, rim=5)
    with a.inside(d):
        a.line('M20,72H140M20,106H140', 'ink', 6)
        a.line('M30,96' + 'l10,-16l10,16' * 6, 'cream', 5)


@find('mask')
def mask(a):
    d = 'M28,24Q80,2 132,24Q142,84 116,124Q98,150 80,152Q62,150 44,124Q18,84 28,24z'
    a.form(d, 'brass', ol=OL, shade=12, rim=6)
    for x in (54, 106):
        a.form(f'M{x - 20},68Q{x},52 {x + 20},68Q{x},82 {x - 20},68z', 'coal', ol=4.6, shade=0, rim=0)
    a.form('M74,64H86L94,102H66z', 'ochre', ol=4, shade=4, rim=2)
    a.form('M56,120Q80,108 104,120Q80,136 56,120z', 'coal', ol=4.6, shade=0, rim=0)
    a.line('M38,40H122M80,22V46', 'red', 8)
    for x in (50, 110):
        a.disc(x, 98, 7, 'teal', ol=3.6, shade=2, rim=1)


@find('lantern')
def lantern(a):
    a.line('M50,40Q50,6 80,6Q110,6 110,40', 'ink', 13)
    a.line('M50,40Q50,6 80,6Q110,6 110,40', 'iron', 6)
    a.box(46, 48, 68, 76, 'glass', r=6, ol=OL, shade=8, rim=0)
    a.glow(80, 88, 34, '#fffbe0', 0.9)
    for x in (46, 80, 114):
        a.line(f'M{x},50V124', 'ink', 9)
        a.line(f'M{x},50V124', 'iron', 4)
    a.form('M36,50L56,26H104L124,50z', 'red', ol=OL, shade=4, rim=3)
    a.box(34, 122, 92, 22, 'iron', r=6, ol=OL, shade=5, rim=3)


@find('pocket_watch')
def watch(a):
    a.line('M80,30Q30,-6 18,40Q10,80 26,112', 'ink', 11)
    a.line('M80,30Q30,-6 18,40Q10,80 26,112', 'brass', 5)
    a.box(70, 16, 20, 22, 'brass', r=4, ol=4.6, shade=3, rim=2)
    a.disc(88, 94, 58, 'brass', ol=OL, shade=8, rim=5)
    a.disc(88, 94, 43, 'paper', ol=4.6, shade=4, rim=0)
    for k in range(12):
        t = math.radians(30 * k)
        a.line(f'M{n(88 + 33 * math.cos(t))},{n(94 + 33 * math.sin(t))}L{n(88 + 39 * math.cos(t))},{n(94 + 39 * math.sin(t))}', 'ink', 4)
    a.line('M88,94V68M88,94L108,104', 'ink', 6)
    a.line('M112,66L98,84L108,92L96,118', 'ink', 3, 0.8)  # a crack


@find('idol')
def idol(a):
    a.form(
        'M44,150V120L56,96Q36,88 40,62Q38,30 60,22L80,8L100,22Q122,30 120,62Q124,88 104,96L116,120V150z', '#6f9a7c', ol=OL, shade=11, rim=5
    )
    for x in (64, 96):
        a.disc(x, 52, 10, 'brass', ol=4.4, shade=2, rim=1.5)
        a.flat(ellipse(x, 52, 4), 'oil')
    a.box(58, 72, 44, 12, 'coal', r=5, ol=4, shade=0, rim=0)
    for x in (66, 80, 94):
        a.line(f'M{x},72V84', 'bone', 4)
    a.form('M54,112Q80,96 106,112Q104,132 80,132Q56,132 54,112z', '#6f9a7c', ol=4.6, shade=4, rim=3)
    a.line('M44,144H116', 'ink', 5)


@find('crown')
def crown(a):
    a.form('M20,130L10,50L46,82L80,24L114,82L150,50L140,130z', 'brass', ol=OL, shade=10, rim=5)
    a.box(18, 118, 124, 24, 'brass', r=5, ol=OL, shade=5, rim=3)
    for x, y, c in ((10, 48, 'red'), (80, 22, 'teal'), (150, 48, 'red')):
        a.disc(x + (4 if x < 50 else -4 if x > 90 else 0), y, 10, c, ol=4.4, shade=3, rim=2)
    for x, c in ((48, 'teal'), (80, 'red'), (112, 'teal')):
        a.form(f'M{x},120l11,10l-11,10l-11,-10z', c, ol=3.6, shade=1, rim=1.5)


@find('horseshoe')
def horseshoe(a):
    d = 'M46,136Q10,40 80,26Q150,40 114,136'
    a.line(d, 'ink', 43)
    a.line(d, 'steel', 32)
    a.line('M40,110Q22,52 76,34', light('steel', 0.7), 5, 0.8)
    for x, y in ((36, 110), (34, 78), (52, 48), (108, 48), (126, 78), (124, 110)):
        a.disc(x, y, 4.6, 'coal', ol=2, shade=0, rim=0)


@find('revolver')
def revolver(a):
    a.form('M14,44H110L146,40V62H112L104,78H64L56,96Q48,140 40,148H10Q12,112 30,84L14,62z', 'steel', ol=OL, shade=7, rim=4)
    a.form('M30,84L54,92Q48,138 40,148H10Q12,112 30,84z', 'wood', ol=OL, shade=5, rim=3)
    a.box(56, 36, 36, 34, 'steel', r=6, ol=4.6, shade=4, rim=3)
    a.line('M58,48H90M58,58H90', 'ink', 3.4)
    a.line('M66,80Q70,104 92,94Q100,86 98,78', 'ink', 7)
    a.form('M14,44L4,26L20,30L28,44z', 'steel', ol=4.6, shade=2, rim=1.5)


@find('tablet')
def tablet(a):
    a.form('M24,150V50Q28,12 80,12Q132,12 136,50V118L112,150z', 'stone', ol=OL, shade=11, rim=6)
    for y, d in (
        (44, 'M52,{y}h20m8,0h26'),
        (66, 'M42,{y}l10,-8l10,8m10,0h18m10,-6v12'),
        (88, 'M44,{y}h14m10,-6a6,6 0 1 1 0,12m22,-6h22'),
        (110, 'M42,{y}v-10m10,10v-10m10,10v-10m12,6h26'),
        (130, 'M42,{y}h22m10,0h12'),
    ):
        a.line(d.format(y=y), dark('stone', 0.65), 6, 0.9)


@find('boot')
def boot(a):
    a.form('M46,12H100L96,84Q112,98 140,106Q154,116 150,134H40Q44,70 46,12z', 'woodD', ol=OL, shade=10, rim=5)
    a.box(36, 130, 118, 16, 'coal', r=4, ol=OL, shade=3, rim=2)
    a.box(42, 10, 62, 16, 'wood', r=4, ol=4.6, shade=3, rim=2)
    a.line('M86,66l16,-6M86,80l18,-6M94,92l18,-8', 'brass', 5)
    a.form('M124,104l18,4l-4,14l-16,-4z', 'rose', ol=4, shade=1, rim=1)


def burst(a):
    """Behind something just found."""
    a.glow(128, 128, 126, '#fff3b8', 0.9)
    for k in range(12):
        t = math.radians(30 * k)
        a.flat(
            polygon(
                (
                    (128, 128),
                    (128 + 126 * math.cos(t - 0.08), 128 + 126 * math.sin(t - 0.08)),
                    (128 + 126 * math.cos(t + 0.08), 128 + 126 * math.sin(t + 0.08)),
                )
            ),
            '#fff7d8',
            0.6,
        )


add('fx/burst', burst, 256, 256, paint=0, density=0.6)
