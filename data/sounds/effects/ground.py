"""What digs, searches and blows up under the grass, and what is found there."""
from kit import *


@sound("level/dig", volume=0.25, variants=6)
def dig(random):
    """Fog triangles crumble away."""
    seconds = random.uniform(0.3, 0.45)
    crumbs = earth(random, seconds, 230, random.uniform(0.9, 1.3), density=np.linspace(1, 0.1, count(seconds)))
    push = low(noise(random, seconds), 520, 3) * decay(seconds, seconds * 0.7, 0.015)
    return level(crumbs, 0.1) + level(push, 0.05)


@sound("level/dowser_placed", volume=0.6)
def dowser_placed(random):
    """Steps onto the grass, and the rod hums."""
    hum = sine(glide([(0, 392), (0.25, 392), (0.7, 440)], 0.9) * (1 + 0.012 * np.sin(2 * np.pi * 7 * times(0.9))), 0.9)
    overtone = sine(glide([(0, 1176), (0.25, 1176), (0.7, 1320)], 0.9), 0.9)
    rod = (hum + 0.3 * overtone) * np.sin(np.pi * times(0.9) / 0.9) ** 2
    step = mix((0, thud(0.15, 130, 70), 0.9), (0, earth(random, 0.16, 150), 0.5))
    return mix(step, (0.2, step, 0.7), (0.22, rod, 0.3))


@sound("level/dowser_done", volume=0.65)
def dowser_done(random):
    """Here it is! The rod twangs and a whistle answers."""
    twang = plucked(220, 0.7, 1, 0.1) * (1 + 0.6 * np.sin(2 * np.pi * 16 * times(0.7)) * decay(0.7, 0.7))
    up = sine(glide([(0, 1100), (0.12, 1480), (0.2, 1480)], 0.2), 0.2) * np.sin(np.pi * times(0.2) / 0.2) ** 0.6
    down = sine(glide([(0, 1250), (0.1, 1980), (0.3, 1900)], 0.3), 0.3) * np.sin(np.pi * times(0.3) / 0.3) ** 0.6
    return room(mix((0, twang, 0.8), (0.18, up, 0.35), (0.42, down, 0.4)), random, 0.5, 0.15)


@sound("level/mole_placed", volume=0.6, variants=2)
def mole_placed(random):
    """A squeak, and off through the soil."""

    def squeak(length, start, top):
        return sine(glide([(0, start), (length * 0.4, top), (length, start * 0.8)], length), length) * np.sin(np.pi * times(length) / length)

    f = random.uniform(0.95, 1.05)
    dirt = earth(random, 0.75, 160, 1.1, density=0.35 + 0.65 * (np.sin(2 * np.pi * 9 * times(0.75)) > 0))
    return mix((0, squeak(0.09, 900 * f, 1700 * f), 0.3), (0.11, squeak(0.12, 1000 * f, 1500 * f), 0.3), (0.2, level(dirt, 0.09)))


@sound("level/mole_dig", loop=True, volume=0.16)
def mole_dig(random):
    seconds = 2.0
    paws = 0.2 + 0.8 * np.maximum(0, np.sin(2 * np.pi * 6.5 * times(seconds))) * (0.6 + 0.4 * wander(random, seconds, 3, True))
    crumbs = earth(random, seconds, 210, 1.1, True, paws)
    push = low(noise(random, seconds), 420, 3, True) * paws
    return level(crumbs, 0.1) + level(push, 0.045)


@sound("level/scanner_grow", loop=True, volume=0.4)
def scanner_grow(random):
    """A circle that widens: glass harmonica, beating slowly. The caller may raise its pitch as it grows."""
    seconds = 1.6
    out = silence(seconds)
    for hertz, strength, beat in ((330, 0.5, 2.5), (495, 0.45, 3.75), (660, 0.3, 5), (990, 0.12, 6.25)):
        out += strength * sine(closed(hertz, seconds), seconds) * (0.72 + 0.28 * sine(closed(beat, seconds), seconds))
    breath = band(noise(random, seconds), 900, 2600, 2, True)
    return level(out, 0.1) + level(breath, 0.008)


@sound("level/scanner_placed", volume=0.65)
def scanner_placed(random):
    """A pulse goes into the ground and comes back."""

    def ping(hertz, length):
        return (sine(hertz, length) + 0.35 * sine(hertz * 2.01, length)) * decay(length, length, 0.004)

    return room(mix((0, ping(740, 0.6), 0.6), (0, thud(0.3, 160, 60), 0.7), (0.24, ping(988, 0.5), 0.28), (0.46, ping(988, 0.5), 0.13)), random, 0.9, 0.3, 2600)


@sound("level/dynamite_fuse", loop=True, volume=0.45)
def dynamite_fuse(random):
    """Hisses, spits and ticks: twice a second, so that it counts."""
    seconds = 2.0
    hiss = band(noise(random, seconds), 2200, 7000, 2, True) * (0.6 + 0.4 * wander(random, seconds, 14, True))
    spit = scatter(random, seconds, 45, lambda r: high(noise(r, 0.006), 2500) * decay(0.006, 0.006, 0.0003) * r.random() ** 2, True)
    out = level(hiss, 0.035) + level(spit, 0.03)
    for beat in range(4):
        add(out, 0.05 + beat * 0.5, 0.32 * wood(random, 1050 if beat % 2 == 0 else 880, 0.09), True)
    return out


def blast(random, seconds, depth):
    """The crack, the pressure, the roll of the echo and the falling earth."""
    crack = drive(band(noise(random, 0.12), 300, 6000) * decay(0.12, 0.09, 0.0005), 3)
    boom = drive(thud(seconds, 150, depth, 0.9), 2.5)
    roar = moving(noise(random, seconds), lambda t, f: 1 / (1 + (f / (2600 * np.exp(-3.5 * t) + 90)) ** 2)) * decay(seconds, seconds * 0.9, 0.004)
    return mix((0, crack, 0.7), (0, boom, 0.9), (0, level(roar, 0.14)))


@sound("level/dynamite_hit_rock", volume=1, variants=2)
def dynamite_hit_rock(random):
    stones = mix(*[(random.uniform(0.15, 1.1), wood(random, random.uniform(250, 900), 0.09, 1.6), random.uniform(0.05, 0.28)) for _ in range(26)])
    rubble = earth(random, 1.3, 150, 1.5, density=np.linspace(1, 0, count(1.3)))
    return room(mix(blast(random, 1.7, 38), (0.12, stones), (0.12, level(rubble, 0.07))), random, 1.2, 0.25, 1800)


@sound("level/dynamite_miss_rock", volume=1, variants=2)
def dynamite_miss_rock(random):
    """Only soil: a dull thump, and it rains earth."""
    rain = earth(random, 1.2, 170, 1.1, density=np.linspace(1, 0, count(1.2)))
    muffled = low(blast(random, 1.3, 42), 1500)
    return mix((0, muffled), (0.2, level(rain, 0.08)))


def sparkle(names, gap=0.055, length=0.9):
    return mix(*[(i * gap, mallet(note(name), length, 1.2) + 0.25 * struck([(note(name) * 5.4, 1, 0.2)], length), 0.5) for i, name in enumerate(names)])


@sound("level/diamond_picked", volume=0.75)
def diamond_picked(random):
    return room(sparkle(["e6", "g#6", "b6", "e7", "g#7"]), random, 1.1, 0.3, 7000)


@sound("level/gem_picked", volume=0.7)
def gem_picked(random):
    return room(sparkle(["d6", "f#6", "a6", "d7"], 0.06, 0.8), random, 1.0, 0.3, 6000)


@sound("level/artefact_picked", volume=0.75)
def artefact_picked(random):
    """Old and heavy: a gong under clay bells."""
    gong = bell(note("a3"), 2.2)
    return room(mix((0, earth(random, 0.25, 150), 0.5), (0.05, gong, 0.4), (0.1, sparkle(["a5", "c6", "e6", "a6"], 0.11), 0.8)), random, 1.3, 0.3, 4000)
