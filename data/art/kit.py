"""The one hand that draws everything.

A picture is a function that takes an `Art` and draws on it; `@picture` gives it its name and size. Whatever is solid
goes through `form()`: base gradient, painted shade away from the light, rim towards it, ink outline. Thin things go
through `line()`. Colours come from the palette alone.
"""
import math
import random
from contextlib import contextmanager

PALETTE = dict(
    ink='#2f1b13',
    woodL='#d79a58',
    wood='#a96c38',
    woodD='#6f4325',
    cream='#f4e1b6',
    paper='#f6e6c2',
    red='#b5482f',
    teal='#3f7470',
    brass='#e0a940',
    iron='#6d6a6c',
    ironD='#403d42',
    steel='#9aa0a0',
    oil='#1d1512',
    grass='#85903f',
    leaf='#5f7a3a',
    leafD='#42562f',
    skin='#e6ae80',
    skinD='#b9764c',
    skinDD='#83502f',
    horse='#94532c',
    hair='#b9b2a5',
    navy='#34495e',
    sky='#f7d9a1',
    glass='#f9cf6a',
    earth='#734935',
    stone='#9c8a7c',
    stoneD='#6b5b58',
    plum='#6a3550',
    snow='#e9eef0',
    sand='#e3b878',
    water='#4d8fa3',
    petrol='#c9b23c',
    gas='#9cc27a',
    lava='#e8622a',
    coal='#3a3033',
    rose='#d98a7c',
    green='#5d8a4a',
    ochre='#c98a2f',
    blue='#3e6e96',
    bone='#ece0c4',
    pink='#e2a08c',
)


def rgb(c):
    c = PALETTE.get(c, c).lstrip('#')
    return [int(c[i : i + 2], 16) for i in (0, 2, 4)]


def mix(a, b, t):
    return '#' + ''.join('%02x' % round(x * (1 - t) + y * t) for x, y in zip(rgb(a), rgb(b)))


def light(c, t=0.28):
    """Light is warm."""
    return mix(c, '#ffe9b0', t)


def bright(c, t=1.24):
    """As lit by a lamp: the hue stays as strong as it is."""
    most = max(rgb(c))
    return '#' + ''.join('%02x' % round(x * min(t, 255 / most)) for x in rgb(c))


def dark(c, t=0.38):
    """Shade is plum, never black."""
    return mix(c, '#3a1730', t)


def pale(c, t=0.4):
    """Further away: towards the haze at the horizon."""
    return mix(c, 'sky', t)


def color(c):
    return PALETTE.get(c, c)


def n(x):
    return f'{x:.2f}'.rstrip('0').rstrip('.')


def smooth(points, closed=True, tension=0.5):
    """A soft path through points (Catmull-Rom), for everything that grew or flows."""
    count = len(points)
    take = (lambda i: points[i % count]) if closed else (lambda i: points[max(0, min(count - 1, i))])
    d = f'M{n(points[0][0])},{n(points[0][1])}'
    for i in range(count if closed else count - 1):
        p0, p1, p2, p3 = take(i - 1), take(i), take(i + 1), take(i + 2)
        k = tension / 3
        d += (
            f'C{n(p1[0] + (p2[0] - p0[0]) * k)},{n(p1[1] + (p2[1] - p0[1]) * k)}'
            f' {n(p2[0] - (p3[0] - p1[0]) * k)},{n(p2[1] - (p3[1] - p1[1]) * k)} {n(p2[0])},{n(p2[1])}'
        )
    return d + ('z' if closed else '')


def polygon(points):
    return 'M' + 'L'.join(f'{n(x)},{n(y)}' for x, y in points) + 'z'


def rounded(x, y, w, h, r):
    r = min(r, w / 2, h / 2)
    return (
        f'M{n(x + r)},{n(y)}H{n(x + w - r)}A{r},{r} 0 0 1 {n(x + w)},{n(y + r)}V{n(y + h - r)}'
        f'A{r},{r} 0 0 1 {n(x + w - r)},{n(y + h)}H{n(x + r)}A{r},{r} 0 0 1 {n(x)},{n(y + h - r)}V{n(y + r)}'
        f'A{r},{r} 0 0 1 {n(x + r)},{n(y)}z'
    )


def ellipse(x, y, rx, ry=None):
    ry = ry or rx
    return f'M{n(x - rx)},{n(y)}a{n(rx)},{n(ry)} 0 1 1 {n(2 * rx)},0a{n(rx)},{n(ry)} 0 1 1 {n(-2 * rx)},0z'


def strands(lines, c, w=3.4, o=0.5):
    """Detail for form(): hair, weave, folds; every other line is lit."""
    return ''.join(
        f'<path d="{d}" fill="none" stroke="{dark(c, .6) if i % 2 else light(c, .6)}" stroke-width="{w}" stroke-opacity="{o}" stroke-linecap="round"/>'
        for i, d in enumerate(lines)
    )


GRAIN_ONLY = 0.05  # an amount of `paint` that doesn't change lines


class Art:
    def __init__(self, w, h, side=1, seed=1, left=0):
        # The left edge of this part in the whole scene. Wide scenes are drawn in several parts, and brush strokes must
        # continue from one to the next.
        self.left = left
        self.w, self.h = w, h
        self.side = side  # 1: lit from the top left; -1: from the top right, for pictures that are mirrored by code
        self.weight = 1  # a factor for all outlines, for pictures that are drawn small and shown large
        self.random = random.Random(seed)
        self.count, self.defs, self.body, self.blurs = 0, [], [], {}

    # --- internal functions
    def id(self):
        self.count += 1
        return f'i{self.count}'

    def raw(self, text):
        self.body.append(text)

    def blur(self, size):
        if size not in self.blurs:
            self.blurs[size] = self.id()
            self.defs.append(
                f'<filter id="{self.blurs[size]}" x="-50%" y="-50%" width="200%" height="200%">'
                f'<feGaussianBlur stdDeviation="{size}"/></filter>'
            )
        return f'url(#{self.blurs[size]})'

    @contextmanager
    def at(self, x=0, y=0, turn=0, scale=1, sy=None, opacity=1):
        self.raw(f'<g transform="translate({n(x)},{n(y)}) rotate({n(turn)}) scale({scale},{sy or scale})"' f' opacity="{opacity}">')
        yield self
        self.raw('</g>')

    @contextmanager
    def inside(self, d):
        """Everything drawn meanwhile shows only within path d."""
        k = self.id()
        self.defs.append(f'<clipPath id="{k}"><path d="{d}"/></clipPath>')
        self.raw(f'<g clip-path="url(#{k})">')
        yield self
        self.raw('</g>')

    def gradient(self, stops, x1=0, y1=0, x2=0, y2=1):
        """stops: (offset, colour[, opacity]); returns a fill."""
        g = self.id()
        s = ''.join(f'<stop offset="{p[0]}" stop-color="{color(p[1])}" stop-opacity="{p[2] if len(p) > 2 else 1}"/>' for p in stops)
        self.defs.append(f'<linearGradient id="{g}" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}">{s}</linearGradient>')
        return f'url(#{g})'

    def glow(self, x, y, r, c='glass', o=0.6, ry=None):
        g = self.id()
        self.defs.append(
            f'<radialGradient id="{g}"><stop offset="0" stop-color="{color(c)}" stop-opacity="{o}"/>'
            f'<stop offset=".5" stop-color="{color(c)}" stop-opacity="{o * .45}"/>'
            f'<stop offset="1" stop-color="{color(c)}" stop-opacity="0"/></radialGradient>'
        )
        self.raw(f'<ellipse cx="{n(x)}" cy="{n(y)}" rx="{n(r)}" ry="{n(ry or r)}" fill="url(#{g})"/>')

    # --- basic shapes
    def form(self, d, c, ol=4, shade=7, rim=3, vert=False, detail='', to=None):
        """A solid thing: closed path d in colour c. `to` ends the gradient in another colour."""
        g, k, s, ol = self.id(), self.id(), self.side, ol * self.weight
        x1, x2 = (0, 0) if vert else ((0, 1) if s > 0 else (1, 0))
        self.defs.append(
            f'<linearGradient id="{g}" x1="{x1}" y1="0" x2="{x2}" y2="1"><stop offset="0" stop-color="{light(c)}"/>'
            f'<stop offset=".5" stop-color="{color(c)}"/><stop offset="1" stop-color="{color(to) if to else dark(c, .27)}"/>'
            f'</linearGradient><clipPath id="{k}"><path d="{d}"/></clipPath>'
        )
        out = f'<path d="{d}" fill="url(#{g})"/><g clip-path="url(#{k})">{detail}'
        if shade:
            if shade >= 9:  # large shapes also get a soft gradient below the sharp shadow
                out += (
                    f'<path d="{d}" fill="none" stroke="{dark(c, .7)}" stroke-opacity=".34" stroke-width="{n(shade * 4.4)}" '
                    f'transform="translate({n(-shade * .9 * s)},{n(-shade * .9)})" filter="{self.blur(round(shade * .9))}"/>'
                )
            out += (
                f'<path d="{d}" fill="none" stroke="{dark(c, .6)}" stroke-opacity=".45" stroke-width="{n(shade * 2)}" '
                f'transform="translate({n(-shade * .55 * s)},{n(-shade * .55)})"/>'
            )
        if rim:
            off = rim * 0.5 + ol * 0.35
            out += (
                f'<path d="{d}" fill="none" stroke="{light(c, .75)}" stroke-opacity=".75" stroke-width="{n(rim * 2)}" '
                f'transform="translate({n(off * s)},{n(off)})"/>'
            )
        out += '</g>'
        if ol:
            out += f'<path d="{d}" fill="none" stroke="{PALETTE["ink"]}" stroke-width="{n(ol)}" stroke-linejoin="round"/>'
        self.raw(out)

    def box(self, x, y, w, h, c, r=0, **k):
        self.form(rounded(x, y, w, h, r) if r else f'M{n(x)},{n(y)}h{n(w)}v{n(h)}h{n(-w)}z', c, **k)

    def disc(self, x, y, r, c, ry=None, **k):
        self.form(ellipse(x, y, r, ry), c, **k)

    def beam(self, x1, y1, x2, y2, w, c='wood', **k):
        length = math.hypot(x2 - x1, y2 - y1) or 1
        nx, ny = -(y2 - y1) / length * w / 2, (x2 - x1) / length * w / 2
        k = {**dict(ol=3, shade=3, rim=1.5), **k}
        self.form(polygon(((x1 + nx, y1 + ny), (x2 + nx, y2 + ny), (x2 - nx, y2 - ny), (x1 - nx, y1 - ny))), c, **k)

    def limb(self, points, w, c, ol=4, end=None):
        """A tube through points (arms, hoses, tails): ink below, colour above, a lit edge."""
        d = smooth(points, closed=False)
        cap = 'stroke-linecap="round" stroke-linejoin="round" fill="none"'
        self.raw(
            f'<path d="{d}" {cap} stroke="{PALETTE["ink"]}" stroke-width="{w + ol * 2}"/>'
            f'<path d="{d}" {cap} stroke="{dark(c, .25)}" stroke-width="{w}"/>'
            f'<path d="{d}" {cap} stroke="{color(c)}" stroke-width="{n(w * .72)}" transform="translate({n(-w * .1 * self.side)},{n(-w * .1)})"/>'
            f'<path d="{d}" {cap} stroke="{light(c, .5)}" stroke-opacity=".6" stroke-width="{n(w * .16)}" transform="translate({n(-w * .26 * self.side)},{n(-w * .26)})"/>'
        )

    def line(self, d, c='ink', w=3, o=1):
        self.raw(
            f'<path d="{d}" fill="none" stroke="{color(c)}" stroke-width="{n(w * self.weight)}" stroke-opacity="{o}" '
            'stroke-linecap="round" stroke-linejoin="round"/>'
        )

    def flat(self, d, c, o=1):
        """Only for glints, cast shadows and things seen through haze."""
        self.raw(f'<path d="{d}" fill="{color(c)}" fill-opacity="{o}"/>')

    def soft(self, d, c, o=0.4, size=6):
        self.raw(f'<path d="{d}" fill="{color(c)}" fill-opacity="{o}" filter="{self.blur(size)}"/>')

    # --- materials
    def planks(self, x, y, w, h, step, vert=False, o=0.38, nails=True):
        """Detail for form(): boards with a dark gap, a lit edge, some grain and nails."""
        out, r, along = '', self.random, h if vert else w
        i = step
        while i < (w if vert else h) - 1:
            a, b = (
                (f'M{n(x + i)},{n(y)}v{n(h)}', f'M{n(x + i + 2)},{n(y)}v{n(h)}')
                if vert
                else (f'M{n(x)},{n(y + i)}h{n(w)}', f'M{n(x)},{n(y + i + 2)}h{n(w)}')
            )
            out += f'<path d="{a}" stroke="{PALETTE["ink"]}" stroke-opacity="{o}" stroke-width="2.2"/><path d="{b}" stroke="#ffe9b0" stroke-opacity="{o * .5}" stroke-width="1.2"/>'
            i += step
        for _ in range(int(w * h / max(step, 8) / 34)):
            px, py, l = x + r.random() * w, y + r.random() * h, (8 + r.random() * 24) * min(1, along / 60)
            out += f'<path d="M{n(px)},{n(py)}{"v" if vert else "h"}{n(l)}" stroke="{PALETTE["ink"]}" stroke-opacity=".13" stroke-width="1.6"/>'
        if nails and step > 12:
            i = step / 2
            while i < (w if vert else h):
                for e in (6, along - 6):
                    cx, cy = (x + i, y + e) if vert else (x + e, y + i)
                    out += f'<circle cx="{n(cx)}" cy="{n(cy)}" r="1.6" fill="{PALETTE["ink"]}" fill-opacity=".55"/>'
                i += step
        return out

    def rivets(self, points, r=3, c='iron'):
        for x, y in points:
            self.raw(
                f'<circle cx="{n(x)}" cy="{n(y)}" r="{r}" fill="{dark(c, .35)}"/>'
                f'<circle cx="{n(x - r * .25 * self.side)}" cy="{n(y - r * .25)}" r="{n(r * .55)}" fill="{light(c, .6)}"/>'
            )

    def wheel(self, x, y, r, spokes=10, rim='wood', hub='brass', back='woodD'):
        self.disc(x, y, r, rim, shade=r * 0.11, rim=r * 0.05, ol=max(2.5, r * 0.09))
        self.disc(x, y, r * 0.78, dark(back, 0.55), shade=0, rim=0, ol=max(1.5, r * 0.05))
        for k in range(spokes):
            a = 2 * math.pi * k / spokes + 0.2
            self.beam(
                x,
                y,
                x + math.cos(a) * r * 0.82,
                y + math.sin(a) * r * 0.82,
                r * 0.12,
                light(rim, 0.2),
                ol=max(1.2, r * 0.045),
                shade=0,
                rim=0,
            )
        self.disc(x, y, r * 0.24, hub, ol=max(2, r * 0.06), shade=r * 0.05, rim=r * 0.03)

    def window(self, x, y, w, h, frame='cream', sill=True, lit=True):
        self.box(x, y, w, h, frame, ol=3, shade=3, rim=1.5)
        m = max(3, w * 0.09)
        glass = 'glass' if lit else 'navy'
        self.box(x + m, y + m, w - 2 * m, h - 2 * m, glass, ol=2, shade=4, rim=0)
        with self.inside(f'M{x + m},{y + m}h{w - 2 * m}v{h - 2 * m}h{-(w - 2 * m)}z'):
            self.flat(polygon(((x + w * 0.2, y + h), (x + w * 0.62, y), (x + w * 0.82, y), (x + w * 0.4, y + h))), '#fff3cf', 0.4)
        self.line(f'M{n(x + w / 2)},{n(y + m)}V{n(y + h - m)}M{n(x + m)},{n(y + h / 2)}H{n(x + w - m)}', 'ink', 5)
        self.line(f'M{n(x + w / 2)},{n(y + m)}V{n(y + h - m)}M{n(x + m)},{n(y + h / 2)}H{n(x + w - m)}', frame, 2.6)
        if sill:
            self.box(x - 4, y + h - 2, w + 8, 7, frame, ol=2.5, shade=2, rim=1)

    def svg(self, width, height, margin=0):
        """`margin` shows that much more on every side: brush strokes pull in what lies beyond the edge."""
        return (
            f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="{self.left - margin} {-margin} {self.w + 2 * margin} {self.h + 2 * margin}" preserveAspectRatio="none">'
            f'<defs>{"".join(self.defs)}</defs><g>{"".join(self.body)}</g></svg>'
        )


# Pictures that are always visible together in a level share their atlas pages.
GROUPS = dict(pipe='world', elbow='world', fx='world', mark='hud')


class Picture:
    def __init__(
        self,
        name,
        draw,
        w,
        h,
        scale=1,
        density=1,
        pivot=(0.5, 0.5),
        border=None,
        twin=False,
        tile=False,
        paint=1.0,
        grain='h',
        points=None,
        group=None,
        left=0,
        alone=False,
        seed=None,
    ):
        self.name, self.draw, self.w, self.h = name, draw, w, h
        self.scale = scale  # picture pixels per drawn unit
        self.density = density  # texels per picture pixel: below 1 for soft, large pictures
        self.pivot, self.border, self.twin, self.tile = pivot, border, twin, tile
        self.left, self.seed = left, seed or name
        self.alone = alone  # gets a separate atlas page, so that the graphics card can repeat the picture
        self.paint, self.grain, self.points = paint, grain, points or {}
        if alone:
            group = name
        self.group = group or GROUPS.get(name.split('/')[0], name.split('/')[0])

    @property
    def margin(self):
        """Texels to cut off again, where a picture is full to its edge."""
        return 12 if self.tile and self.paint else 0

    @property
    def size(self):
        return round(self.w * self.scale), round(self.h * self.scale)

    @property
    def brush(self):
        """What tools/art/brush.py paints over the drawing, or None."""
        if not self.paint:
            return None
        margin = self.margin / (self.scale * self.density)
        return dict(
            area=(self.left - margin, -margin, self.w + 2 * margin, self.h + 2 * margin),
            wobble=self.paint if self.paint > GRAIN_ONLY else 0,
            along=self.grain,
            fine=self.w * self.h <= 1e6,
        )

    def svg(self, side=1):
        art = Art(self.w, self.h, side, self.seed, self.left)
        self.draw(art)
        k = self.scale * self.density
        return art.svg(round(self.w * k) + 2 * self.margin, round(self.h * k) + 2 * self.margin, self.margin / k)


PICTURES, FIGURES, PALETTES = {}, {}, {}


def add(name, draw, w, h, **options):
    assert name not in PICTURES, f'{name} is drawn twice'
    PICTURES[name] = Picture(name, draw, w, h, **options)


def picture(name, w, h, **options):
    """Names a drawing function. `w` and `h` are its drawing units; see Picture for the options."""

    def register(draw):
        add(name, draw, w, h, **options)
        return draw

    return register


def figure(name, *parts):
    """How cut-out parts fit together: (id, sprite, x, y[, parent]), y up, in picture pixels from the figure's foot
    (or from the parent's pivot), back to front. The part turns about its own pivot."""
    FIGURES[name] = [
        dict(id=p[0], sprite=p[1], at=[p[2], p[3]], **({'parent': p[4]} if len(p) > 4 and p[4] else {}), **(p[5] if len(p) > 5 else {}))
        for p in parts
    ]


def put_together(name, **options):
    """One picture of a whole figure, for places that show a single sprite; its pivot is the figure's foot."""
    parts, places, box = [], {}, [0, 0, 0, 0]
    for part in FIGURES[name]:
        px, py = places.get(part.get('parent'), (0, 0))
        x, y = places[part['id']] = px + part['at'][0], py + part['at'][1]
        if part.get('hidden') or part.get('upgrade'):
            continue
        p = PICTURES[part['sprite']]
        w, h = p.w * p.scale, p.h * p.scale
        left, top = x - p.pivot[0] * w, -y - (1 - p.pivot[1]) * h
        parts.append((p, left, top))
        box = [min(box[0], left), min(box[1], top), max(box[2], left + w), max(box[3], top + h)]
    width, height = box[2] - box[0], box[3] - box[1]

    def draw(a):
        size = a.w, a.h
        for p, left, top in parts:
            a.w, a.h = p.w, p.h
            with a.at(left - box[0], top - box[1], 0, p.scale):
                p.draw(a)
        a.w, a.h = size

    add(
        'whole/' + name.split('/')[-1],
        draw,
        round(width),
        round(height),
        pivot=(-box[0] / width, box[3] / height),
        group='world',
        **options,
    )
