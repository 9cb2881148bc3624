"""The saloon's dice and the cup they are shaken in."""
from kit import add, dark, ellipse, rounded


def cup(a):
    """Upright, leather, seen a little from above."""
    body = 'M30,44Q34,170 52,246Q58,268 120,270Q182,268 188,246Q206,170 210,44Q120,82 30,44z'
    a.form(ellipse(120, 42, 92, 30), 'coal', ol=7, shade=0, rim=0)
    a.soft(ellipse(120, 52, 62, 14), 'woodD', 0.7, 5)
    a.form(body, 'woodD', ol=7, shade=15, rim=5)
    for y, w in ((104, 82), (214, 68)):
        a.form(
            f'M{120 - w},{y}Q120,{y + 30} {120 + w},{y}L{120 + w - 3},{y + 24}Q120,{y + 54} {120 - w + 3},{y + 24}z',
            'brass', ol=5, shade=5, rim=3,
        )
    seam = dark('woodD', 0.55)
    a.line('M120,68V118M120,156V232', seam, 4, 0.8)
    for y in (76, 90, 170, 186, 202):
        a.line(f'M113,{y}L127,{y + 3}', 'sand', 3.4, 0.7)
    # the rim lies before the dark inside
    a.line('M30,44Q120,84 210,44', 'ink', 7)
    a.line('M34,52Q120,91 206,52', 'sand', 3, 0.55)


add('games/cup', cup, 240, 280, pivot=(0.5, 0.08))

PIPS = {1: 'c', 2: 'ae', 3: 'ace', 4: 'abde', 5: 'abcde', 6: 'abdefg'}
PLACES = dict(a=(38, 38), b=(82, 38), c=(60, 60), d=(38, 82), e=(82, 82), f=(38, 60), g=(82, 60))


def die(face):
    def draw(a):
        a.form(rounded(8, 8, 104, 104, 22), 'bone', ol=6, shade=9, rim=5)
        for place in PIPS[face]:
            x, y = PLACES[place]
            a.disc(x, y, 14 if face == 1 else 10, 'red' if face in (1, 4) else 'coal', ol=2.5, shade=2, rim=0)

    return draw


for face in PIPS:
    add(f'games/die_{face}', die(face), 120, 120)
