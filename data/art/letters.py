"""The mayor's desk, and the advice that lies on it in envelopes."""
from kit import dark, picture, polygon, rounded

from ui import brass_corner, sheet_of_paper, stretch


def body(a, c):
    a.soft(rounded(14, 52, 432, 246, 12), 'ink', 0.5, 8)
    a.form(rounded(8, 40, 444, 246, 10), c, ol=5, shade=9, rim=4)


@picture('tips/envelope_sealed', 460, 310, paint=0.5)
def sealed(a):
    body(a, 'sand')
    a.line('M14,282L182,152M446,282L278,152', dark('sand', 0.4), 4.4, 0.7)
    a.form('M10,44Q230,36 450,44L250,196Q230,208 210,196z', 'sand', ol=5, shade=8, rim=4)
    a.form('M230,136Q262,126 276,148Q300,164 286,190Q288,218 258,222Q236,240 212,224Q180,222 178,194Q162,168 186,150Q202,126 230,136z', 'red', ol=5, shade=8, rim=5)
    a.disc(231, 180, 32, 'red', ol=4, shade=5, rim=0)
    a.form('M231,158Q246,180 243,189A12,11 0 0 1 219,189Q216,180 231,158z', dark('red', 0.35), ol=0, shade=0, rim=2)


@picture('tips/envelope_open', 460, 310, paint=0.5)
def opened(a):
    """A number is written on the letter that looks out."""
    a.form('M12,96Q8,92 14,88L212,10Q230,2 248,10L446,88Q452,92 448,96z', 'sand', ol=5, shade=8, rim=4)
    body(a, dark('cream', 0.2))
    with a.at(230, 110, -1.5):
        a.form(rounded(-186, -96, 372, 220, 5), 'paper', ol=4.6, shade=6, rim=3)
        for y, w in ((52, 300), (72, 250)):
            a.line(f'M{-w / 2},{y}h{w}', 'ink', 3.4, 0.25)
    a.form('M8,118L206,214Q230,226 254,214L452,118V276Q452,286 442,286H18Q8,286 8,276z', 'cream', ol=5, shade=9, rim=4)
    a.line('M16,282L192,208M444,282L268,208', dark('cream', 0.4), 4.2, 0.6)


def blotter(a):
    """Leather, to write on."""
    w, h = a.w, a.h
    a.soft(rounded(14, 26, w - 28, h - 32, 20), 'ink', 0.6, 10)
    a.form(rounded(8, 8, w - 16, h - 28, 18), 'woodD', ol=6, shade=10, rim=6)
    a.form(rounded(30, 30, w - 60, h - 72, 10), '#4d6a58', ol=5, shade=10, rim=0)
    a.line(rounded(44, 44, w - 88, h - 100, 6), 'brass', 4, 0.8)
    for x, sx in ((5, 1), (w - 5, -1)):
        for y, sy in ((5, 1), (h - 17, -1)):
            brass_corner(a, x, y, sx, sy, 84)


stretch('tips/blotter', blotter, 300, 300)


def letter(a):
    w, h = a.w, a.h
    a.soft(polygon(((22, 30), (w - 10, 26), (w - 16, h - 6), (16, h - 4))), 'ink', 0.5, 10)
    a.form(rounded(8, 8, w - 16, h - 26, 6), 'paper', ol=5, shade=0, rim=0)
    sheet_of_paper(a, 11, 11, w - 22, h - 32, 4, edge=40)
    a.line(rounded(40, 40, w - 80, h - 90, 4), 'red', 4, 0.5)
    a.line(rounded(50, 50, w - 100, h - 110, 2), 'red', 2, 0.4)


stretch('tips/letter', letter, 240, 240)


@picture('tips/inkwell', 240, 300, pivot=(0.5, 0), paint=0.7)
def inkwell(a):
    a.soft('M30,270H220V292H30z', 'ink', 0.5, 8)
    a.form('M150,190Q190,90 226,10Q236,60 214,110L168,200z', 'cream', ol=4.6, shade=6, rim=4)
    a.line('M152,214Q188,120 222,24', 'ink', 4.4, 0.8)
    a.form('M40,284Q26,220 70,200V176H158V200Q202,220 188,284z', 'teal', ol=5.6, shade=12, rim=6)
    a.disc(114, 178, 48, 'brass', ry=14, ol=5, shade=4, rim=3)
    a.disc(114, 176, 30, 'oil', ry=8, ol=3.6, shade=0, rim=0)
    a.flat('M58,224Q50,246 56,270L70,270Q62,244 72,220z', '#ffffff', 0.5)
