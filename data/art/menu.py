"""Behind the start screen and the menu: oil country in the evening."""
from kit import add
from provinces import plains


def country(a):
    with a.at(0, 0, 0, 1.62):
        with a.at(-900, -160):
            plains(a)


add('menu/country', country, 5120, 2160, density=0.5)
