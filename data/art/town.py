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
    """Stands on end. Where its strings are, from the nut (top) to the bridge, code draws them while they swing."""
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
    for x in (60, 70, 80, 90):
        a.line(f'M{x + 2.5},306V372', 'woodD', 3, 0.8)
        a.line(f'M{x},76V372', '#fff3cf', 3.6)
    a.box(48, 372, 54, 9, 'woodD', r=3, ol=3.4, shade=2, rim=1)


def crate(a):
    a.box(6, 6, 148, 128, 'woodL', r=4, ol=5, shade=9, rim=5, detail=a.planks(6, 6, 148, 128, 32))
    a.beam(18, 122, 142, 18, 17, 'wood')
    for x in (14, 146):
        a.beam(x, 10, x, 130, 16, 'wood')
    a.rivets([(x, y) for x in (14, 146) for y in (18, 122)], 3.4)


add('town/crate', crate, 160, 140, pivot=(0.5, 0))


# --- the train, which arrives from the right
@picture('town/locomotive', 880, 430, scale=1, pivot=(0.5, 0))
def locomotive(a):
    a.form('M96,330L16,404H130L150,330z', 'red', ol=5, shade=8, rim=4)
    for x in (44, 70, 96):
        a.line(f'M{x + 56},336L{x},400', 'ink', 5)
    a.box(110, 314, 750, 40, 'ironD', r=6, ol=5, shade=6, rim=4)
    a.form('M170,40H270L244,92V170H196V92z', 'ironD', ol=5.4, shade=8, rim=5)
    a.box(158, 30, 124, 20, 'red', r=8, ol=5, shade=4, rim=3)
    a.box(110, 152, 500, 168, 'teal', r=40, ol=6, shade=18, rim=8)
    a.box(102, 146, 48, 180, 'ironD', r=16, ol=5, shade=8, rim=4)
    for x in (250, 372, 494):
        a.box(x, 148, 18, 176, 'brass', r=4, ol=4, shade=4, rim=2)
    a.form('M330,154V128Q330,92 362,92Q394,92 394,128V154z', 'brass', ol=5, shade=8, rim=4)
    a.form('M464,154V132Q464,112 484,112Q504,112 504,132V154z', 'brass', ol=4.6, shade=6, rim=3)
    a.box(92, 96, 66, 62, 'brass', r=8, ol=5, shade=6, rim=4)
    a.disc(108, 127, 22, 'glass', ol=4.6, shade=4, rim=3)
    a.box(586, 84, 230, 240, 'red', r=6, ol=6, shade=14, rim=7, detail=a.planks(586, 84, 230, 240, 46, vert=True))
    a.window(628, 124, 70, 84, lit=True)
    a.window(718, 124, 62, 84, lit=True)
    a.box(560, 62, 284, 30, 'woodD', r=10, ol=5.4, shade=6, rim=4)
    a.rivets([(x, 334) for x in range(180, 850, 48)], 5)
    a.line('M130,236H586', 'ink', 10)
    a.line('M130,236H586', 'brass', 5)


@picture('town/rail_cart', 460, 290, scale=1, pivot=(0.5, 0))
def rail_cart(a):
    a.beam(4, 214, 60, 214, 14, 'ironD')
    for x in (112, 232, 352):
        a.box(x - 54, 34, 108, 150, 'woodL', r=22, ol=5, shade=12, rim=6, detail=a.planks(x - 54, 34, 108, 150, 27, vert=True, nails=False))
        for y in (62, 140):
            a.box(x - 57, y, 114, 14, 'ironD', r=4, ol=4, shade=3, rim=2)
    a.box(34, 168, 396, 56, 'red', r=6, ol=5.4, shade=9, rim=5, detail=a.planks(34, 168, 396, 56, 28))
    a.box(30, 216, 404, 22, 'ironD', r=5, ol=4.6, shade=4, rim=3)


@picture('town/rail_wheel', 140, 140, scale=1)
def rail_wheel(a):
    a.wheel(70, 70, 64, 8, 'red', back='ironD')
    a.disc(70, 32, 9, 'brass', ol=4, shade=2, rim=1.5)


# --- objects for desks and shelves
@picture('town/compass', 320, 320, scale=1)
def compass(a):
    a.disc(160, 160, 148, 'brass', ol=6, shade=16, rim=8)
    a.disc(160, 160, 120, 'paper', ol=5, shade=10, rim=0)
    for k in range(32):
        with a.at(160, 160, k * 11.25):
            a.line('M0,-112V-' + ('90' if k % 4 == 0 else '102'), 'ink', 6 if k % 4 == 0 else 3)
    for k in range(4):
        with a.at(160, 160, 45 + k * 90):
            a.form('M0,-62L12,-12L0,0L-12,-12z', 'rose', ol=3, shade=3, rim=1)
    for k in range(4):
        with a.at(160, 160, k * 90):
            a.form('M0,-84L16,-16L0,0L-16,-16z', 'teal', ol=3.4, shade=4, rim=2)


@picture('town/compass_needle', 60, 230, scale=1)
def compass_needle(a):
    a.form('M30,8L50,115H10z', 'red', ol=5, shade=5, rim=3)
    a.form('M30,222L50,115H10z', 'cream', ol=5, shade=5, rim=3)
    a.disc(30, 115, 13, 'brass', ol=4.4, shade=3, rim=2)


@picture('town/candle', 150, 260, scale=1, pivot=(0.5, 0))
def candle(a):
    a.form('M10,226Q75,208 140,226Q134,254 75,254Q16,254 10,226z', 'brass', ol=5, shade=8, rim=4)
    a.form('M48,90Q60,80 76,88Q94,80 102,92L104,230Q75,240 46,230z', 'cream', ol=5, shade=10, rim=5)
    a.form('M48,92Q60,106 58,136Q52,152 47,136z', 'paper', ol=3.6, shade=3, rim=2)
    a.line('M75,90V70', 'ink', 6)
    a.form('M75,8Q104,48 92,68Q75,88 58,68Q46,48 75,8z', 'lava', ol=4, shade=6, rim=0)
    a.form('M75,34Q90,54 84,68Q75,78 66,68Q60,54 75,34z', 'glass', ol=0, shade=0, rim=0)


@picture('town/candle_glow', 480, 480, density=0.5)
def candle_glow(a):
    a.glow(240, 240, 230, 'glass', 0.75)


@picture('town/sparkle', 120, 120, scale=1)
def sparkle(a):
    a.glow(60, 60, 56, 'glass', 0.7)
    a.flat('M60,4Q64,56 116,60Q64,64 60,116Q56,64 4,60Q56,56 60,4z', '#fff8e0')


@picture('town/mole_look', 210, 200, scale=1, pivot=(0.5, 0))
def mole_look(a):
    """Head and paws over the edge of a hole."""
    a.form('M30,200Q18,60 105,54Q192,60 180,200z', '#5a4a55', ol=5.4, shade=12, rim=6)
    a.form('M36,84Q40,14 105,14Q170,14 174,84Q105,62 36,84z', 'brass', ol=5.4, shade=8, rim=5)
    a.disc(105, 42, 16, 'cream', ol=4.6, shade=3, rim=2)
    for s in (-1, 1):
        a.disc(105 + s * 32, 100, 13, 'cream', ol=4, shade=0, rim=0)
        a.flat(f'M{105 + s * 32 - 5},101a5,6 0 1 1 10,0a5,6 0 1 1 -10,0z', 'oil')
        a.disc(105 + s * 62, 182, 24, 'rose', ry=17, ol=4.6, shade=4, rim=2)
    a.disc(105, 132, 22, 'rose', ry=17, ol=4.6, shade=4, rim=3)
    a.line('M86,156Q105,172 124,156', 'ink', 5)


@picture('town/bot', 130, 130, scale=1)
def bot(a):
    """A wound-up head of tin: nobody sits there."""
    a.line('M96,66H114', 'ink', 12)
    a.disc(112, 54, 10, 'brass', ol=4, shade=2, rim=2)
    a.disc(112, 78, 10, 'brass', ol=4, shade=2, rim=2)
    a.line('M56,30V16', 'ink', 8)
    a.disc(56, 14, 9, 'red', ol=4, shade=2, rim=2)
    a.form('M20,40Q22,28 36,28H76Q90,28 92,40L94,100Q94,112 82,112H30Q18,112 18,100z', '#9fb0a8', ol=5, shade=9, rim=5)
    for x in (40, 72):
        a.disc(x, 58, 11, 'cream', ol=4, shade=0, rim=0)
        a.disc(x + 1, 59, 4.5, 'oil', ol=0, shade=0, rim=0)
    a.box(34, 82, 44, 16, 'ironD', r=4, ol=4, shade=0, rim=0)
    a.line('M45,84V96M56,84V96M67,84V96', 'cream', 3.4)


@picture('portrait/free_seat', 440, 500, scale=0.9, pivot=(0.5, 0))
def free_seat(a):
    """Among the portraits: a saloon's chair that waits for somebody."""
    for x in (112, 328):
        a.beam(x, 396, x + (x - 220) * 0.12, 500, 22, 'woodD', ol=5)
    for x in (160, 200, 240, 280):
        a.beam(x, 368, 220 + (x - 220) * 1.16, 150, 13, 'woodL', ol=4.4, shade=3, rim=2)
    for s in (-1, 1):
        a.limb(((220 + s * 104, 372), (220 + s * 110, 250), (220 + s * 122, 136)), 26, 'wood', 5)
    a.form('M84,112Q220,58 356,112L350,172Q220,126 90,172z', 'wood', ol=5.4, shade=10, rim=6)
    a.line('M112,140Q220,100 328,140', 'ink', 3, 0.35)
    a.form('M100,352H340L372,402Q220,420 68,402z', 'woodL', ol=5.4, shade=8, rim=5)
    a.form('M122,350Q220,326 318,350L336,384Q220,398 104,384z', 'red', ol=5, shade=9, rim=5)
    a.form('M68,402Q220,420 372,402V428Q220,446 68,428z', 'wood', ol=5, shade=6, rim=3)
