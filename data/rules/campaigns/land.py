"""Maps from a few strokes. A province is a loop of named strokes; provinces that share a border share its stroke, so that
they fit. Strokes are roughened the same way every time, estates settle along the rivers, and a net of corners carries
what lies in the ground. Everything counts on the map's 1190 x 1080 units, downwards."""
import math
import random
from functools import cached_property

WIDE, HIGH = 1190, 1080


def rough(name, points, wild=0.16, step=7):
    """A stroke through the points with the bays and capes of a coast."""
    dice = random.Random(name)

    def split(a, b):
        length = math.dist(a, b)
        if length < step:
            return [a]
        push = max(-0.45, min(0.45, dice.gauss(0, wild))) * length
        middle = (
            (a[0] + b[0]) / 2 - (b[1] - a[1]) / length * push,
            (a[1] + b[1]) / 2 + (b[0] - a[0]) / length * push,
        )
        return split(a, middle) + split(middle, b)

    return [p for a, b in zip(points, points[1:]) for p in split(a, b)] + [points[-1]]


def inside(p, loop):
    hit = False
    for (x1, y1), (x2, y2) in zip(loop, loop[1:] + loop[:1]):
        if (y1 > p[1]) != (y2 > p[1]) and p[0] < (x2 - x1) * (p[1] - y1) / (y2 - y1) + x1:
            hit = not hit
    return hit


def away(p, line):
    """How far a point lies from a line of points that are close to each other."""
    return min(math.dist(p, q) for q in line)


def settle(count, spots, weight, dice):
    """So many points, evenly spread over the spots, closer together where these weigh more."""
    points = dice.sample(spots, count)
    for _ in range(20):
        sums = [[0.0, 0.0, 0.0] for _ in points]
        for spot in spots:
            near = min(range(count), key=lambda k: (points[k][0] - spot[0]) ** 2 + (points[k][1] - spot[1]) ** 2)
            w = weight(spot)
            sums[near][0] += w * spot[0]
            sums[near][1] += w * spot[1]
            sums[near][2] += w
        points = [(x / w, y / w) if w else p for p, (x, y, w) in zip(points, sums)]
    return points


def triangles(points):
    """The Delaunay net of the points, by trying every triple: there are few of them."""
    net = []
    for i in range(len(points)):
        for j in range(i + 1, len(points)):
            for k in range(j + 1, len(points)):
                (ax, ay), (bx, by), (cx, cy) = points[i], points[j], points[k]
                d = 2 * (ax * (by - cy) + bx * (cy - ay) + cx * (ay - by))
                if abs(d) < 600:  # skips triangles whose corners are almost on a line
                    continue
                a2, b2, c2 = ax * ax + ay * ay, bx * bx + by * by, cx * cx + cy * cy
                x = (a2 * (by - cy) + b2 * (cy - ay) + c2 * (ay - by)) / d
                y = (a2 * (cx - bx) + b2 * (ax - cx) + c2 * (bx - ax)) / d
                r = math.dist((x, y), points[i]) - 1e-6
                if all(math.dist((x, y), p) > r for n, p in enumerate(points) if n not in (i, j, k)):
                    net += [i, j, k]
    return net


class Map:
    """strokes: name -> points (and how wild); provinces: name -> names of strokes, "-" before one walked backwards;
    rivers: province -> courses."""

    def __init__(self, name, strokes, provinces, rivers=None, estates=40, avoid=None):
        self.name = name
        self.strokes = {key: rough(name + key, *value) for key, value in strokes.items()}
        self.outlines = {province: self.loop(loop) for province, loop in provinces.items()}
        self.rivers = {
            province: [rough(f'{name}{province}{n}', course, 0.13) for n, course in enumerate(courses)]
            for province, courses in (rivers or {}).items()
        }
        self.counts, self.avoid = estates, avoid or []

    @cached_property
    def ground(self):
        """province -> estates, corners and net: takes seconds, so only for who asks."""
        found = {}
        for province, outline in self.outlines.items():
            count = self.counts[province] if isinstance(self.counts, dict) else self.counts
            dice = random.Random(self.name + province)
            estates = self.place(province, outline, count, dice, self.avoid)
            corners = self.mesh(outline, dice)
            found[province] = estates, corners, triangles(corners)
        return found

    estates = property(lambda self: {province: ground[0] for province, ground in self.ground.items()})
    corners = property(lambda self: {province: ground[1] for province, ground in self.ground.items()})
    net = property(lambda self: {province: ground[2] for province, ground in self.ground.items()})

    def loop(self, names):
        points = []
        for name in names:
            stroke = self.strokes[name.lstrip('-')]
            points += (stroke[::-1] if name[0] == '-' else stroke)[:-1]
        return points

    def place(self, province, outline, count, dice, avoid):
        rivers = [p for course in self.rivers.get(province, []) for p in course]
        spots = []
        xs, ys = [p[0] for p in outline], [p[1] for p in outline]
        for x in range(int(min(xs)), int(max(xs)), 11):
            for y in range(int(min(ys)), int(max(ys)), 11):
                p = (x + dice.uniform(-5, 5), y + dice.uniform(-5, 5))
                if not inside(p, outline) or away(p, outline) < 19 or any(math.dist(p, q) < 45 for q in avoid):
                    continue
                if not rivers or away(p, rivers) > 12:
                    spots.append(p)

        def weight(p):
            return 1 if not rivers else 0.5 + 1.3 * math.exp(-away(p, rivers) / 45)

        weights = {p: weight(p) for p in spots}
        found = settle(count, spots, weights.get, dice)
        return sorted(((round(x), round(y)) for x, y in found), key=lambda p: (p[1] // 90, p[0]))

    @staticmethod
    def mesh(outline, dice):
        """Ten corners off the coast, so that all land lies between them, and some inland."""
        middle = (sum(p[0] for p in outline) / len(outline), sum(p[1] for p in outline) / len(outline))
        corners = []
        for n in range(10):
            x, y = outline[n * len(outline) // 10]
            far = math.dist((x, y), middle)
            push = 1 + 34 / far
            corners.append((middle[0] + (x - middle[0]) * push, middle[1] + (y - middle[1]) * push))
        spots = []
        for _ in range(4000):
            p = (dice.uniform(0, WIDE), dice.uniform(0, HIGH))
            if inside(p, outline) and away(p, outline) > 30:
                spots.append(p)
        corners += settle(min(7, len(spots)), spots, lambda _: 1, dice)
        return [(round(min(max(x, 0), WIDE)), round(min(max(y, 0), HIGH))) for x, y in corners]


def gushmere(estates=40):
    west, east, centre = (96, 372), (1082, 392), (612, 352)
    fork, south, shore = (640, 640), (742, 968), (132, 668)
    return Map(
        'gushmere',
        dict(
            north=([west, (50, 270), (140, 190), (90, 90), (230, 46), (300, 110), (330, 200), (372, 222), (430, 120), (530, 80),
                    (700, 92), (760, 30), (920, 52), (1020, 140), (930, 232), (1010, 300), east], 0.19),
            frost=([west, (260, 330), (420, 372), centre], 0.1),
            ridge=([centre, (780, 330), (930, 372), east], 0.1),
            east=([east, (1150, 480), (1090, 570), (950, 590), (890, 646), (1000, 690), (1130, 710), (1140, 830),
                   (1030, 900), (930, 846), (880, 930), (900, 1030), (800, 1040), south], 0.17),
            steppe=([centre, (600, 450), (660, 540), fork], 0.1),
            dry=([fork, (664, 760), (706, 860), south], 0.1),
            west=([west, (36, 440), (60, 520), (170, 520), (240, 556), (160, 600), shore], 0.15),
            gush=([shore, (260, 628), (380, 676), (520, 630), fork], 0.12),
            delta=([south, (690, 1040), (640, 1020), (600, 920), (540, 890), (490, 960), (400, 1056), (300, 1010), (262, 900),
                    (180, 960), (70, 920), (40, 800), (130, 750), shore], 0.18),
        ),
        dict(
            fertile=['gush', 'dry', 'delta'],
            desert=['ridge', 'east', '-dry', '-steppe'],
            plains=['frost', 'steppe', '-gush', '-west'],
            snow=['north', '-ridge', '-frost'],
        ),
        dict(
            fertile=[[(600, 650), (500, 740), (420, 800), (320, 850), (262, 900)]],
            desert=[[(960, 400), (860, 480), (800, 600), (830, 760), (880, 920)]],
            plains=[[(420, 380), (380, 470), (320, 530), (240, 556)], [(600, 470), (480, 500), (380, 470)]],
            snow=[[(880, 350), (820, 240), (640, 200), (480, 260), (352, 226)]],
        ),
        estates=estates,
    )


def vantrel():
    gap, neck, port = (420, 470), (752, 520), (560, 700)
    return Map(
        'vantrel',
        dict(
            dunes=([port, (450, 780), (470, 880), (330, 950), (190, 900), (90, 800), (110, 640), (60, 520), (170, 420),
                    (300, 452), gap], 0.19),
            pass_=([gap, (470, 560), (520, 620), port], 0.1),
            ice=([gap, (330, 360), (380, 240), (330, 130), (520, 60), (700, 112), (880, 70), (1010, 190), (940, 310),
                  (860, 400), neck], 0.2),
            foot=([neck, (680, 560), (610, 640), port], 0.1),
            fire=([neck, (880, 490), (1010, 520), (1110, 640), (1060, 780), (1100, 900), (960, 1000), (800, 960),
                   (680, 1000), (600, 880), (640, 790), port], 0.19),
        ),
        dict(
            desert=['dunes', 'pass_'],
            snow=['ice', 'foot', '-pass_'],
            volcano=['fire', '-foot'],
        ),
        dict(
            desert=[[(440, 520), (350, 600), (280, 700), (220, 880)]],
            snow=[[(640, 610), (620, 460), (720, 320), (640, 200), (520, 80)], [(720, 320), (900, 250)]],
            volcano=[[(720, 600), (740, 760), (800, 860), (820, 950)], [(960, 560), (1010, 700), (960, 860)]],
        ),
        avoid=[(866, 730)],  # keeps estates away from the crater
    )


def underground():
    top, bottom = (560, 180), (640, 900)
    return Map(
        'underground',
        dict(
            west=([bottom, (520, 1000), (440, 920), (420, 790), (370, 900), (220, 960), (90, 860), (130, 720), (50, 610),
                   (100, 510), (230, 500), (300, 456), (210, 420), (120, 390), (110, 250), (250, 150), (380, 200), (450, 70), top], 0.16),
            rift=([top, (600, 320), (540, 480), (620, 640), (590, 780), bottom], 0.14),
            cliffs=([top, (640, 60), (800, 40), (900, 130), (1060, 80), (1150, 230), (1090, 360), (950, 400), (1010, 480),
                     (1140, 520), (1150, 700), (1060, 800), (1090, 930), (960, 1020), (840, 930), (740, 990), bottom],
                    0.17),
        ),
        dict(valley=['west', 'rift'], cliffs=['cliffs', '-rift']),
        dict(
            valley=[[(540, 230), (400, 330), (420, 520), (360, 660), (420, 790)]],
            cliffs=[[(900, 130), (800, 300), (820, 500), (900, 640), (840, 930)], [(1040, 640), (900, 640)]],
        ),
        estates=32,
    )


def online():
    hub, north, east, south, west = (600, 530), (586, 250), (970, 540), (622, 850), (236, 512)
    return Map(
        'gushmere_mpmap',
        dict(
            nw=([west, (60, 400), (150, 300), (110, 190), (220, 90), (350, 130), (440, 70), (500, 170), north], 0.18),
            ne=([north, (690, 60), (800, 130), (930, 60), (1070, 130), (1040, 270), (1130, 360), (1090, 470), east], 0.18),
            se=([east, (1140, 680), (1060, 770), (1110, 890), (980, 1000), (860, 930), (740, 1020), (680, 930), south], 0.18),
            sw=([south, (500, 1030), (400, 940), (280, 1010), (130, 960), (160, 830), (60, 720), (130, 600), west], 0.18),
            up=([hub, (622, 400), (590, 320), north], 0.1),
            right=([hub, (760, 560), (880, 520), east], 0.1),
            down=([hub, (580, 680), (630, 770), south], 0.1),
            left=([hub, (440, 500), (320, 536), west], 0.1),
        ),
        dict(
            fertile=['sw', '-left', 'down'],
            plains=['nw', '-up', 'left'],
            desert=['se', '-down', 'right'],
            snow=['ne', '-right', 'up'],
        ),
        dict(
            fertile=[[(500, 620), (400, 720), (300, 800), (240, 960)]],
            plains=[[(500, 440), (400, 330), (300, 220), (240, 120)]],
            desert=[[(700, 620), (820, 720), (900, 820), (980, 940)]],
            snow=[[(700, 440), (800, 330), (900, 240), (960, 120)]],
        ),
        estates=dict(fertile=16, plains=16, desert=16, snow=12),
        avoid=HOMES,
    )


HOMES = [(548, 478), (652, 478), (548, 582), (652, 582)]
MAPS = dict(gushmere=gushmere, vantrel=vantrel, underground=underground, gushmere_mpmap=online)
COLOURS = dict(fertile='#8fae4e', desert='#dca95c', plains='#c7b25c', snow='#e4e8ea', volcano='#8c6a66', valley='#7f9a54',
               cliffs='#b3a283')


def draw(land):
    """The map as a picture, to look at."""

    def path(points, closed=False):
        return 'M' + 'L'.join(f'{x:.1f},{y:.1f}' for x, y in points) + ('z' if closed else '')

    out = [f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDE} {HIGH}" width="{WIDE}" height="{HIGH}">',
           f'<rect width="{WIDE}" height="{HIGH}" fill="#6fa3a8"/>']
    for province, outline in land.outlines.items():
        out.append(f'<path d="{path(outline, True)}" fill="{COLOURS[province]}" stroke="#4b3a33" stroke-width="2"/>')
        for course in land.rivers.get(province, []):
            out.append(f'<path d="{path(course)}" fill="none" stroke="#6fa3a8" stroke-width="5"/>')
        net, corners = land.net[province], land.corners[province]
        for n in range(0, len(net), 3):
            out.append(f'<path d="{path([corners[k] for k in net[n:n + 3]], True)}" fill="none" stroke="#0003"/>')
        out += [f'<circle cx="{x}" cy="{y}" r="9" fill="#a33" stroke="#fff"/>' for x, y in land.estates[province]]
    return '\n'.join(out + ['</svg>'])
