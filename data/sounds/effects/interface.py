"""Buttons, panels and paper: wood, brass and parchment, short and soft, since they are heard a thousand times."""
from kit import *


def paper(random, seconds, points, rustle=55):
    """A sheet that moves: a sweep of soft hiss with crackles in it."""
    body = swept(noise(random, seconds), points, 0.9)
    crackle = scatter(random, seconds, rustle, lambda r: high(noise(r, 0.008), 1800) * decay(0.008, 0.006, 0.0005) * r.random() ** 2)
    crackle = low(drive(peak(crackle), 10), 4500)  # sharp ticks would sound like a bad contact
    shape = np.sin(np.pi * np.clip(times(seconds) / seconds, 0, 1)) ** 0.7
    return (level(body, 0.1) + level(crackle, 0.07)) * shape


@sound("interface/button_use", "interface", volume=0.55, variants=3)
def button_use(random):
    press = wood(random, 520 * random.uniform(0.96, 1.04), 0.09, 0.7)
    release = wood(random, 760 * random.uniform(0.96, 1.04), 0.06, 0.9)
    return mix(press, (0.055, release, 0.5))


@sound("interface/toggle", "interface", volume=0.5, variants=2)
def toggle(random):
    return mix(metal(random, 1250, 0.07, 0.5), (0.035, wood(random, 640, 0.08), 0.9))


@sound("interface/slider", "interface", volume=0.35, variants=3)
def slider(random):
    """One notch of a slider."""
    return mix(wood(random, 1100 * random.uniform(0.97, 1.03), 0.035), (0.012, metal(random, 2300, 0.05, 0.4), 0.25))


@sound("interface/popup_open", "interface", volume=0.55)
def popup_open(random):
    sheet = paper(random, 0.24, [(0, 900), (0.24, 3000)])
    return mix((0, sheet, 1.2), (0.13, wood(random, 300, 0.16), 0.35), (0.15, mallet(note("g5"), 0.35, 0.5), 0.12))


@sound("interface/popup_close", "interface", volume=0.45)
def popup_close(random):
    sheet = paper(random, 0.18, [(0, 2800), (0.18, 900)])
    return mix((0, sheet, 1.2), (0.13, wood(random, 230, 0.14, 0.6), 0.4))


@sound("interface/menu_open", "interface", volume=0.55)
def menu_open(random):
    """A wooden board swings in front of the level."""
    creak = swept(buzz(glide([(0, 62), (0.3, 95)], 0.3), 0.3, 0.6), [(0, 600), (0.3, 1300)], 0.4) * np.sin(np.pi * times(0.3) / 0.3)
    return mix((0, level(creak, 0.05)), (0.02, paper(random, 0.26, [(0, 500), (0.26, 1500)])), (0.25, wood(random, 170, 0.3), 0.6), (0.29, wood(random, 290, 0.2), 0.25))


@sound("interface/tab", "interface", volume=0.45, variants=2)
def tab(random):
    return mix((0, paper(random, 0.13, [(0, 2200), (0.13, 3600)], 90)), (0.09, wood(random, 560, 0.07, 0.5), 0.25))


@sound("interface/page", "interface", volume=0.5, variants=3)
def page(random):
    """A page of a book or calendar turns."""
    turn = paper(random, 0.36, [(0, 1400), (0.17, 3800), (0.36, 1800)], 120)
    return mix(turn, (0.29, low(noise(random, 0.08), 700) * decay(0.08, 0.07), 0.25))


@sound("interface/scroll_open", "interface", volume=0.5)
def scroll_open(random):
    roll = paper(random, 0.55, [(0, 1000), (0.55, 3200)], 140) * (0.7 + 0.3 * np.sin(2 * np.pi * np.cumsum(np.linspace(14, 30, count(0.55))) / RATE))
    return mix(roll, (0.5, wood(random, 380, 0.14), 0.3))


@sound("interface/scroll_close", "interface", volume=0.5)
def scroll_close(random):
    roll = paper(random, 0.42, [(0, 3000), (0.42, 900)], 140) * (0.7 + 0.3 * np.sin(2 * np.pi * np.cumsum(np.linspace(30, 14, count(0.42))) / RATE))
    return mix(roll, (0.39, wood(random, 260, 0.16), 0.45))


@sound("interface/zoom", "interface", volume=0.4)
def zoom(random):
    """A map or picture comes nearer."""
    air = swept(noise(random, 0.4), [(0, 400), (0.4, 1900)], 0.7) * np.sin(np.pi * times(0.4) / 0.4) ** 2
    return mix(level(air, 0.1), (0.3, mallet(note("a5"), 0.25, 0.4), 0.08))


@sound("interface/message", "interface", volume=0.5)
def message(random):
    """Somebody has something to say: a brass desk bell, touched once."""
    return room(mix(bell(note("e6"), 0.9), (0, metal(random, 3100, 0.05, 0.4), 0.2)), random, 0.4, 0.12)


@sound("interface/achievement", "interface", volume=0.7)
def achievement(random):
    tones = [(0, "g4"), (0.09, "b4"), (0.18, "d5"), (0.27, "g5"), (0.45, "e5"), (0.54, "g5"), (0.63, "b5")]
    strings = [(at, plucked(note(name), 0.9, 0.9), 0.5) for at, name in tones]
    return room(mix(*strings, (0.63, bell(note("g6"), 1.3), 0.25)), random, 0.8, 0.2)


@sound("interface/slide_in", "interface", volume=0.6)
def slide_in(random):
    """The maker's name slides in on a wooden rail."""
    rail = level(band(noise(random, 0.9), 250, 1300), 0.06) * (0.6 + 0.4 * wander(random, 0.9, 30)) * glide([(0, 0), (0.25, 1), (0.8, 0.5), (0.9, 0)], 0.9)
    return mix(rail, (0.84, wood(random, 150, 0.4), 0.5), (0.84, wood(random, 330, 0.2), 0.2))


@sound("interface/dot", "interface", volume=0.6)
def dot(random):
    """The dot of the maker's name drops into its place: a drop of oil and a string."""
    drop = sine(glide([(0, 260), (0.05, 700), (0.09, 980)], 0.11), 0.11) * decay(0.11, 0.1)
    return room(mix((0, drop, 0.6), (0.1, plucked(note("g4"), 1.3, 1), 0.8), (0.1, plucked(note("d5"), 1.3, 1), 0.5)), random, 0.6, 0.2)


@sound("interface/lesson_step", "interface", volume=0.5)
def lesson_step(random):
    """Well done: two strings, one up."""
    return room(mix((0, plucked(note("d5"), 0.5, 0.9), 0.5), (0.08, plucked(note("a5"), 0.7, 0.9), 0.5)), random, 0.5, 0.15)


@sound("interface/lesson_won", "interface", volume=0.75)
def lesson_won(random):
    """The first sale of a lifetime: a run up, a bell, and coins."""
    tones = [(0, "g4"), (0.08, "c5"), (0.16, "e5"), (0.24, "g5"), (0.4, "e5"), (0.48, "g5"), (0.56, "c6")]
    strings = [(at, plucked(note(name), 1, 0.9), 0.5) for at, name in tones]
    coins = [(0.6 + 0.07 * i, metal(random, 2400 + 300 * (i % 3), 0.2, 0.7), 0.2) for i in range(7)]
    return room(mix(*strings, *coins, (0.56, bell(note("c7"), 1.6), 0.3)), random, 0.9, 0.2)
