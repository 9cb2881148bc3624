"""Small things of the main street that move or sound."""
from kit import add, picture


@picture('town/vane_post', 80, 190, scale=1, pivot=(0.5, 0))
def vane_post(a):
    a.beam(40, 188, 40, 14, 10, 'ironD')
    a.beam(12, 92, 68, 92, 7, 'ironD')
    for x in (12, 68):
        a.disc(x, 92, 8, 'brass', ol=3.4, shade=2, rim=1.5)
    a.disc(40, 92, 11, 'brass', ol=4, shade=3, rim=2)
    a.form('M20,188Q24,164 40,160Q56,164 60,188z', 'red', ol=4, shade=4, rim=2)


@picture('town/vane_mole', 230, 130, scale=1, pivot=(0.5, 0.14))
def vane_mole(a):
    """A copper mole that digs against the wind."""
    a.beam(12, 112, 204, 112, 8, 'ironD')
    a.form('M200,98L226,112L200,126z', 'brass', ol=4, shade=3, rim=2)
    a.form('M6,98L34,104V120L6,126L14,112z', 'brass', ol=4, shade=3, rim=2)
    a.form('M44,104Q30,84 42,58Q60,22 106,24Q142,26 160,54L192,70Q196,78 188,82L158,92Q150,106 128,106H62z', 'teal', ol=5, shade=10, rim=5)
    a.form('M120,92Q134,80 154,90L170,106L150,104L144,112L134,104L122,110z', 'rose', ol=4, shade=3, rim=2)
    a.disc(192, 75, 8, 'rose', ol=3.6, shade=2, rim=1.5)
    a.disc(148, 60, 5, 'oil', ol=0, shade=0, rim=0)
    a.form('M98,30Q100,4 124,6Q146,8 146,34Q122,22 98,30z', 'brass', ol=4.4, shade=4, rim=3)
    a.disc(142, 26, 7, 'cream', ol=3, shade=1, rim=1)


@picture('town/banjo', 150, 430, scale=1, pivot=(0.5, 0.5))
def banjo(a):
    """Stands on end; code draws the strings from the nut (top) to the bridge."""
    for y in (34, 62):
        a.beam(42, y, 108, y, 7, 'brass')
        for x in (40, 110):
            a.disc(x, y, 8, 'cream', ol=3.4, shade=2, rim=1)
    a.form('M56,78L52,18Q75,2 98,18L94,78z', 'woodD', ol=5, shade=6, rim=3)
    a.disc(75, 350, 70, 'woodL', ol=5.4, shade=10, rim=5)
    a.disc(75, 350, 58, 'cream', ol=4, shade=8, rim=3)
    a.form('M58,76H92L94,306H56z', 'woodD', ol=5, shade=5, rim=3)
    for i, y in enumerate((106, 134, 160, 184, 206, 226, 244, 261, 277)):
        a.line(f'M60,{y}H90', 'brass', 3)
        if i in (2, 4, 6):
            a.disc(75, y - 12, 4, 'cream', ol=0, shade=0, rim=0)
    a.box(48, 372, 54, 9, 'woodD', r=3, ol=3.4, shade=2, rim=1)


def crate(a):
    a.box(6, 6, 148, 128, 'woodL', r=4, ol=5, shade=9, rim=5, detail=a.planks(6, 6, 148, 128, 32))
    a.beam(18, 122, 142, 18, 17, 'wood')
    for x in (14, 146):
        a.beam(x, 10, x, 130, 16, 'wood')
    a.rivets([(x, y) for x in (14, 146) for y in (18, 122)], 3.4)


add('town/crate', crate, 160, 140, pivot=(0.5, 0))
