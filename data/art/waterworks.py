"""What the waterworks bring along to look for water."""
from kit import picture

DROP = 'M50,8Q92,66 86,92A37,37 0 0 1 14,92Q8,66 50,8z'


@picture('water/drop', 100, 136, scale=1.1, paint=0.4)
def drop(a):
    """An empty drop of glass. The map fills it with drop_fill to show how much water the land has."""
    a.soft('M50,16Q98,70 90,98A40,40 0 0 1 10,98Q2,70 50,16z', 'ink', 0.5, 5)
    a.form(DROP, '#f3ead2', ol=8, shade=7, rim=0)


@picture('water/drop_fill', 100, 136, scale=1.1, paint=0)
def drop_fill(a):
    """White: code gives it its colour."""
    a.flat('M50,20Q84,68 79,92A29.5,29.5 0 0 1 21,92Q16,68 50,20z', '#ffffff')


@picture('water/drill', 170, 240, pivot=(0.5, 0.06), scale=1, paint=0.6)
def drill(a):
    """Three legs, a wheel, and a rod that goes a long way down."""
    a.soft('M20,222h130v12h-130z', 'ink', 0.5, 6)
    a.beam(85, 30, 112, 222, 11, 'woodD', ol=5)
    a.line('M85,60V226', 'ink', 15)
    a.line('M85,60V226', 'steel', 8)
    for y in range(130, 220, 18):  # the thread of the screw
        a.line(f'M74,{y + 6}L96,{y - 4}', 'ink', 7)
        a.line(f'M75,{y + 5}L95,{y - 3}', 'steel', 3)
    a.beam(78, 26, 28, 226, 14, 'woodL', ol=5)
    a.beam(92, 26, 142, 226, 14, 'woodL', ol=5)
    a.line('M46,150H124', 'ink', 14)
    a.line('M46,150H124', 'wood', 8)
    a.disc(85, 78, 32, 'red', ol=5.4, shade=6, rim=4)
    a.disc(85, 78, 18, 'woodD', ol=4.6, shade=4, rim=0)
    a.disc(85, 78, 8, 'brass', ol=4, shade=2, rim=2)
    a.box(64, 14, 42, 20, 'brass', r=6, ol=5, shade=4, rim=3)


@picture('water/tag', 380, 96, scale=2, density=0.6, paint=0.4)
def tag(a):
    """One test drill's price, with a hole to hang it up."""
    a.soft('M36,14H366V88H36L12,52z', 'ink', 0.45, 5)
    a.form('M34,8H366Q372,8 372,14V76Q372,82 366,82H34L8,45z', 'paper', ol=5, shade=7, rim=3)
    a.line('M40,18H360V72H40', 'teal', 3, 0.5)
    a.disc(34, 45, 9, 'woodD', ol=4.4, shade=0, rim=0)
