"""The year goes by: refusals, calendar, beginning and end of a lease, the report."""
from kit import *


@sound("level/invalid_placement", volume=0.6)
def invalid_placement(random):
    """Not here: two dull knocks, the second lower."""
    return mix((0, wood(random, 230, 0.12, 0.5), 0.9), (0, plucked(note("c3"), 0.25, 0.4), 0.4), (0.12, wood(random, 180, 0.16, 0.5), 1), (0.12, plucked(note("f#2"), 0.3, 0.4), 0.5))


@sound("level/cannot_pay", volume=0.5)
def cannot_pay(random):
    """An empty purse is shaken: one button in it."""
    shake = [(at, wood(random, 500, 0.05, 0.6), s) for at, s in ((0, 0.6), (0.1, 0.7), (0.2, 0.6))]
    cloth = band(noise(random, 0.32), 300, 1500) * np.abs(np.sin(2 * np.pi * 5 * times(0.32)))
    return mix((0, level(cloth, 0.04)), *shake, (0.32, plucked(note("d#3"), 0.35, 0.5), 0.5))


@sound("level/month", volume=0.35, variants=2)
def month(random):
    """A calendar leaf is torn off."""
    tear = scatter(random, 0.22, 260, lambda r: high(noise(r, 0.004), 1500) * decay(0.004, 0.004, 0.0003) * r.random()) * glide([(0, 0.4), (0.18, 1), (0.22, 0)], 0.22)
    flutter = band(noise(random, 0.35), 900, 3800) * np.abs(np.sin(2 * np.pi * 11 * times(0.35))) * decay(0.35, 0.35, 0.02)
    return mix((0, level(low(tear, 5000), 0.08)), (0.2, level(flutter, 0.035)))


@sound("level/last_month", volume=0.7)
def last_month(random):
    """The church clock, three strokes: make haste."""
    stroke = mix(bell(note("g4"), 2.4), (0, metal(random, 620, 0.2, 0.4), 0.12))
    return room(mix((0, stroke, 0.5), (0.62, stroke, 0.5), (1.24, stroke, 0.6)), random, 1.6, 0.25, 2600)


@sound("level/start", volume=0.65)
def start(random):
    """The gate is opened and the flag comes down."""
    creak = resonate(buzz(glide([(0, 90), (0.4, 150)], 0.4) * (1 + 0.03 * wander(random, 0.4, 30)), 0.4, 0.9, 3000), [(640, 5, 1), (1300, 7, 0.5)]) * np.sin(np.pi * times(0.4) / 0.4)
    return mix((0, level(creak, 0.03)), (0.36, wood(random, 170, 0.25), 0.8), (0.5, plucked(note("d4"), 0.9), 0.4), (0.6, plucked(note("g4"), 0.9), 0.4), (0.7, plucked(note("b4"), 0.9), 0.4), (0.8, plucked(note("d5"), 1.1), 0.5))


@sound("level/end", volume=0.8)
def end(random):
    """Work is over: a steam whistle falls, and the machines run down."""
    length = 1.5
    bend = glide([(0, 0.9), (0.12, 1), (0.95, 1), (length, 0.82)], length)
    shape = glide([(0, 0), (0.1, 1), (1.0, 0.9), (length, 0)], length)
    whistle = sum(sine(hertz * bend * (1 + 0.003 * wander(random, length, 9)), length) for hertz in (392, 494, 587))
    steam = band(noise(random, length), 800, 5000)
    return room(mix((0, level(whistle * shape, 0.09)), (0, level(steam * shape, 0.025)), (1.3, wood(random, 140, 0.35), 0.5)), random, 1.2, 0.25, 2600)


@sound("level/fast_forward", loop=True, volume=0.2)
def fast_forward(random):
    """Time runs: a clockwork let loose."""
    seconds = 1.0
    out = silence(seconds)
    for i in range(12):
        add(out, 0.02 + i / 12, wood(random, 1250 if i % 2 else 950, 0.04, 0.8) * random.uniform(0.8, 1), True)
    return level(out, 0.08) + level(sine(closed(311, seconds), seconds) * (0.5 + 0.5 * sine(6, seconds)), 0.006)


@sound("report/open", "interface", volume=0.6)
def report_open(random):
    """The ledger falls open."""
    leaf = band(noise(random, 0.4), 700, 3600) * np.sin(np.pi * times(0.4) / 0.4)
    return mix((0, thud(0.25, 130, 65), 0.6), (0, wood(random, 190, 0.2), 0.5), (0.08, level(leaf, 0.06)), (0.42, low(noise(random, 0.1), 800) * decay(0.1, 0.09, 0.002), 0.15))


@sound("report/profit", "interface", volume=0.75)
def report_profit(random):
    strings = [(i * 0.075, plucked(note(name), 1.2, 1), 0.45) for i, name in enumerate(("g3", "d4", "g4", "b4", "d5", "g5"))]
    return room(mix(*strings, (0.45, bell(note("d6"), 1.2), 0.2)), random, 0.7, 0.18)


@sound("report/loss", "interface", volume=0.65)
def report_loss(random):
    strings = [(i * 0.17, plucked(note(name), 1.1, 0.6), 0.5) for i, name in enumerate(("d4", "c4", "a#3", "g3"))]
    return room(mix(*strings, (0.53, thud(0.3, 110, 60), 0.3)), random, 0.7, 0.18)


@sound("report/stamp", "interface", volume=0.7, variants=2)
def report_stamp(random):
    return mix((0, thud(0.22, 190, 75), 1), (0, wood(random, 240, 0.16, 1.2), 0.9), (0.01, low(noise(random, 0.07), 1800) * decay(0.07, 0.05, 0.0008), 0.25), (0.14, wood(random, 420, 0.06), 0.2))


@sound("report/enter", "interface", volume=0.5, variants=3)
def report_enter(random):
    """A player's row drops into the sheet."""
    return mix((0, thud(0.2, 140, 70), 0.8), (0, wood(random, random.uniform(200, 240), 0.16), 0.6), (0.02, earth(random, 0.25, 180, density=np.linspace(1, 0, count(0.25))), 0.3))


@sound("report/laurel", "interface", volume=0.75)
def report_laurel(random):
    """The winner's wreath."""
    shine = [(0.1 + i * 0.05, mallet(note(name), 0.9, 1), 0.12) for i, name in enumerate(("c6", "e6", "g6", "c7", "e7"))]
    chord = [(i * 0.045, plucked(note(name), 1.5, 1), 0.4) for i, name in enumerate(("c4", "g4", "c5", "e5", "g5"))]
    return room(mix(*chord, *shine), random, 1.1, 0.25, 5000)


@sound("report/banner", "interface", volume=0.65)
def report_banner(random):
    """A caption slides through: cloth in the wind and a snare of sticks."""
    length = 1.5
    cloth = swept(noise(random, length), [(0, 500), (0.5, 1500), (length, 600)], 0.7) * np.sin(np.pi * times(length) / length) ** 0.5 * (0.7 + 0.3 * np.sin(2 * np.pi * 9 * times(length)))
    roll = [(0.1 + i * 0.055, band(noise(random, 0.06), 600, 4500) * decay(0.06, 0.05, 0.0008), 0.05 + 0.012 * i) for i in range(14)]
    return mix((0, level(cloth, 0.05)), *roll, (0.88, thud(0.4, 120, 60), 0.6), (0.88, bell(note("c5"), 1.2), 0.2))
