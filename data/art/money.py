"""Banknotes of the town's own bank."""
from kit import ellipse, picture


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
