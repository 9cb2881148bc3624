"""Banknotes of the town's own bank, and the table on which they are counted."""
from kit import ellipse, picture, polygon


@picture('money/bill', 460, 168, scale=1, pivot=(0.5, 0))
def bill(a):
    """Lies flat, seen from the front and a little from above; its lower edge shows the bundle."""
    a.form('M10,132L450,132L450,156Q230,166 10,156z', 'cream', ol=5, shade=5, rim=0)
    for y in (140, 147):
        a.line(f'M16,{y}Q230,{y + 7} 444,{y}', 'leafD', 2, 0.5)
    a.form('M40,8L420,8L450,134L10,134z', 'gas', ol=5.4, shade=8, rim=4)
    a.line('M56,24L404,24L428,118L32,118z', 'leafD', 4, 0.75)
    a.disc(230, 70, 62, 'cream', ry=36, ol=4, shade=4, rim=2)
    a.form('M230,42Q256,68 250,82A20,15 0 0 1 210,82Q204,68 230,42z', 'oil', ol=3, shade=3, rim=2)
    for x in (102, 358):
        a.line(ellipse(x, 70, 26, 17), 'leafD', 4, 0.8)
        a.line(f'M{x - 12},70H{x + 12}', 'leafD', 4, 0.8)


@picture('money/table', 800, 330, border=(398, 160, 398, 160), paint=0)
def table(a):
    """Seen like the banknotes: from the front and a little from above. Its middle is stretched sideways."""
    w, h = a.w, a.h
    a.soft(f'M30,{h - 40}H{w - 30}V{h - 8}H30z', 'ink', 0.5, 8)
    a.form(polygon([(74, 10), (w - 74, 10), (w - 8, 232), (8, 232)]), 'wood', ol=6, shade=10, rim=6, vert=True)
    a.form(polygon([(104, 34), (w - 104, 34), (w - 60, 204), (60, 204)]), 'leafD', ol=5, shade=0, rim=0, vert=True, to='leaf')
    a.soft(f'M96,30H{w - 96}V58H90z', 'ink', 0.4, 6)
    a.line(polygon([(116, 48), (w - 116, 48), (w - 78, 190), (78, 190)]), 'brass', 4, 0.85)
    a.form(f'M8,232H{w - 8}V{h - 20}H8z', 'woodD', ol=6, shade=9, rim=6, vert=True)
    a.line(f'M16,{h - 36}H{w - 16}', 'woodL', 4, 0.5)
    for x in (8, w - 62):
        a.form(f'M{x},232h54v{h - 252}h-54z', 'brass', ol=5, shade=6, rim=4)
        a.rivets([(x + 16, 250), (x + 38, 250), (x + 16, h - 38), (x + 38, h - 38)], 4, 'brass')
