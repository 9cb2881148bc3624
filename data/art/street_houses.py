"""The houses of the three main streets."""
from kit import add

SIZES = dict(
    townhall=(600, 860), bank=(500, 660), factory=(500, 800), stable=(480, 640), workshop=(440, 740), saloon=(500, 760),
    saloon2=(500, 760), saloon3=(500, 760), shed=(360, 560), underground=(400, 260), water=(340, 800), balloon=(420, 300),
)


def rough(a, name):
    w, h = SIZES[name]
    a.box(20, 60, w - 40, h - 64, 'wood', ol=6, shade=14, rim=6, detail=a.planks(20, 60, w - 40, h - 64, 30))
    a.box(4, 20, w - 8, 50, 'red', ol=6, shade=8, rim=5)


def rough_door(a, open_):
    a.box(4, 4, 152, 272, 'oil' if open_ else 'woodD', ol=5, shade=6, rim=3)


TOWNS = dict(
    gushmere=('townhall', 'bank', 'factory', 'stable', 'workshop', 'saloon'),
    vantrel=('townhall', 'bank', 'factory', 'stable', 'workshop', 'saloon', 'saloon2', 'shed', 'underground'),
    underground=('townhall', 'bank', 'factory', 'stable', 'workshop', 'saloon', 'saloon3', 'water', 'balloon'),
)
for town, names in TOWNS.items():
    for name in names:
        w, h = SIZES[name]
        add(f'{town}/{name}', lambda a, n=name: rough(a, n), w, h, pivot=(0.5, 0))
        add(f'{town}/{name}_door', lambda a: rough_door(a, False), 160, 280, pivot=(0.5, 0))
        add(f'{town}/{name}_open', lambda a: rough_door(a, True), 160, 280, pivot=(0.5, 0))
        if name not in ('townhall', 'bank') or town == 'gushmere':
            add(f'{town}/{name}_built', lambda a, n=name: rough(a, n), w, h, pivot=(0.5, 0))


def pointer(a):
    a.form('M70,8H130V90H186L100,192L14,90H70z', 'red', ol=7, shade=10, rim=6)


add('street/pointer', pointer, 200, 200, pivot=(0.5, 0))


def plate(a):
    a.box(6, 6, 188, 68, 'woodD', r=14, ol=5, shade=6, rim=4)


add('street/plate', plate, 200, 80, border=(96, 38, 96, 38), paint=0.4)


def wagon(a):
    a.box(6, 60, 588, 330, 'cream', ol=6)


add('street/playwagon', wagon, 600, 400, pivot=(0.5, 0))
for town, c in (('gushmere', '#cfe0cf'), ('vantrel', '#e6a58c'), ('underground', '#5a3f4a')):
    add(f'{town}/backdrop', lambda a, c=c: a.flat('M0,0H5120V2880H0z', c), 5120, 2880, density=0.5, pivot=(0.5, 0), tile=True, paint=0)
    add(f'{town}/ground', lambda a: a.flat('M0,0H5120V700H0z', 'sand'), 5120, 700, density=0.5, pivot=(0.5, 0), tile=True, paint=0)
