"""Behind the start screen and the menu: oil country in the evening, in two halves that overlap a little."""
from kit import add
from provinces import plains

HALF, TALL, OVERLAP = 2560, 2400, 40


def country(a, left):
    with a.at(-left, 0, 0, 1.62):
        with a.at(-900, -20):
            plains(a)


add('menu/country_left', lambda a: country(a, 0), HALF + OVERLAP, TALL, density=0.75)
add('menu/country_right', lambda a: country(a, HALF), HALF, TALL, density=0.75)
