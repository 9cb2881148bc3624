"""The air over each province: a minute that closes on itself. Nothing in it stands out, so that nobody counts its rounds."""
from kit import *

MINUTE = 60.0


def wind(random, tone, gusts=0.5, speed=0.12, strength=0.03, seconds=MINUTE):
    """Moving air, wide between the ears: mostly below `tone`, brighter in the gusts. `gusts` is how much it comes and goes."""
    swell = wander(random, seconds, speed, True)
    shared = noise(random, seconds)
    calm = lambda wave, hertz: filtered(wave, lambda f: (f / (f + 90)) ** 2 / (1 + (f / hertz) ** 2), True)
    sides = []
    for _ in range(2):
        own = 0.7 * shared + 0.7 * noise(random, seconds)
        lean = 0.75 * swell + 0.25 * wander(random, seconds, speed * 2.3, True)
        soft = level(calm(own, tone), 1)
        sharp = level(calm(own, tone * 2.6), 1)
        sides.append((soft * (1 - lean) + sharp * lean) * (1 - gusts + gusts * lean))
    return np.stack(sides) * strength


def rustle(random, lower, upper, strength, speed=0.2, seconds=MINUTE):
    """Leaves, grass or sand: many small touches, only while the wind blows."""
    flutter = wander(random, seconds, 13, True) ** 2 * wander(random, seconds, speed, True) ** 2
    return np.stack([level(band(noise(random, seconds), lower, upper, 2, True) * flutter * (0.6 + 0.4 * wander(random, seconds, 17, True)), 1) for _ in range(2)]) * strength


def far(random, wave, distance=0.5):
    """Sounds that come from over there are dull and have an echo."""
    return room(low(wave, 9000 * (1 - distance) + 1500, 1), random, 0.9, 0.25 + 0.5 * distance, 3000)


def sprinkle(random, air, rate, make, strength, distance=0.5, pause=0):
    """Puts things around the listener, `rate` a minute, never two of a kind in the same moment."""
    seconds = air.shape[1] / RATE
    number = max(1, round(rate * seconds / 60))
    gap = seconds / number
    for i in range(number):
        wave = far(random, peak(make(random)), distance) * strength * random.uniform(0.45, 1)
        add(air, i * gap + random.uniform(0.05, 0.85) * max(0.1, gap - pause), stereo(wave, random.uniform(-0.85, 0.85)), True)


# --- animals


def chirp(start, top, end, length):
    return sine(glide([(0, start), (length * 0.45, top), (length, end)], length), length) * np.sin(np.pi * times(length) / length) ** 1.2


def thrush(random):
    """A few flute notes, then a small trill."""
    base = random.uniform(1900, 2500)
    phrase = [(i * random.uniform(0.19, 0.24), chirp(base * a, base * b, base * a, 0.16), 1) for i, (a, b) in enumerate(random.choice([1, 1.12, 1.25, 1.5], (random.integers(3, 5), 2)))]
    trill = [(1.0 + i * 0.045, chirp(base * 1.7, base * 1.9, base * 1.6, 0.04), 0.35) for i in range(random.integers(4, 9))]
    return mix(*phrase, *trill)


def lark(random):
    pitch = random.uniform(2600, 3300)
    out, at = silence(0.1), 0.0
    parts = []
    for _ in range(random.integers(7, 13)):
        length = random.uniform(0.05, 0.13)
        a, b, c = pitch * random.choice([0.8, 0.9, 1, 1.12, 1.25], 3)
        parts.append((at, chirp(a, b, c, length), random.uniform(0.5, 1)))
        at += length + random.uniform(0.01, 0.05)
    return mix(out, *parts)


def sparrow(random):
    pitch = random.uniform(3000, 3900)
    return mix(*[(i * 0.17, chirp(pitch, pitch * 1.2, pitch * 0.85, 0.07), 1 - 0.12 * i) for i in range(random.integers(2, 5))])


def dove(random):
    pitch = random.uniform(420, 480)
    coo = lambda length, a, b: (sine(glide([(0, pitch * a), (length * 0.4, pitch * b), (length, pitch * a * 0.97)], length), length)) * np.sin(np.pi * times(length) / length) ** 0.8
    return mix((0, coo(0.28, 0.95, 1.0), 0.6), (0.33, coo(0.5, 1.0, 1.2), 1), (1.1, coo(0.42, 0.97, 1.0), 0.8), (1.75, coo(0.42, 0.97, 1.0), 0.7))


def caw(random):
    length = 0.28
    throat = buzz(glide([(0, 480), (0.08, 560), (length, 430)], length) * (1 + 0.08 * wander(random, length, 90)), length, 0.6, 7000)
    one = resonate(throat, [(1250, 3, 1), (2300, 4, 0.5)]) * np.sin(np.pi * times(length) / length) ** 0.6
    return mix(*[(i * 0.52, one, 1 - 0.15 * i) for i in range(random.integers(2, 4))])


def gull(random):
    parts, at = [], 0.0
    for i in range(random.integers(2, 6)):
        length = 0.5 if i == 0 else 0.26
        cry = buzz(glide([(0, 780), (length * 0.3, 1180), (length, 820)], length), length, 1.1, 8000) * np.sin(np.pi * times(length) / length) ** 0.7
        parts.append((at, resonate(cry, [(1250, 2, 1), (2700, 3, 0.5)]), 1 - 0.1 * i))
        at += length + 0.1
    return mix(*parts)


def hawk(random):
    length = 1.3
    return resonate(buzz(glide([(0, 1900), (0.12, 2500), (length, 1650)], length) * (1 + 0.012 * wander(random, length, 50)), length, 1.3, 9000), [(2300, 2, 1)]) * glide([(0, 0), (0.08, 1), (0.7, 0.6), (length, 0)], length)


def woodpecker(random):
    number = random.integers(9, 15)
    return mix(*[(i * 0.052, wood(random, 620, 0.06, 0.7), np.sin(np.pi * (i + 1) / (number + 1))) for i in range(number)])


def cowbell(random):
    return mix(*[(at, metal(random, 640, 0.35, 0.4), s) for at, s in ((0, 1), (0.34 + random.uniform(0, 0.2), 0.6), (0.95, 0.4))])


def parakeet(random):
    pitch = random.uniform(1700, 2200)
    return mix(*[(i * 0.11, resonate(buzz(glide([(0, pitch), (0.04, pitch * 1.4), (0.08, pitch)], 0.08), 0.08, 0.9, 10000), [(3100, 2, 1)]) * np.sin(np.pi * times(0.08) / 0.08), random.uniform(0.5, 1)) for i in range(random.integers(3, 7))])


def coyote(random):
    length = 2.2
    pitch = glide([(0, 420), (0.5, 790), (1.4, 760), (length, 560)], length) * (1 + 0.01 * np.sin(2 * np.pi * 5 * times(length)))
    return buzz(pitch, length, 2.1, 5000) * glide([(0, 0), (0.4, 1), (1.5, 0.8), (length, 0)], length)


def treeFrog(random):
    """Two notes, as if it asked."""
    f = random.uniform(0.95, 1.05)
    return mix((0, chirp(1130 * f, 1160 * f, 1150 * f, 0.1), 0.7), (0.16, chirp(1850 * f, 2150 * f, 2250 * f, 0.2), 1))


def crickets(random, seconds, pitch, rate, strength):
    """Many, each on its own beat, far enough to melt into one shimmer."""
    out = np.zeros((2, count(seconds)))
    for _ in range(5):
        own = closed(pitch * random.uniform(0.96, 1.04), seconds)
        pulse = np.maximum(0, sine(closed(rate * 9, seconds), seconds, random.random())) ** 2
        song = np.maximum(0, sine(closed(rate * random.uniform(0.9, 1.1), seconds), seconds, random.random())) ** 1.5
        swell = 0.2 + 0.8 * wander(random, seconds, 0.12, True)
        out += stereo(sine(own, seconds) * pulse * song * swell, random.uniform(-0.9, 0.9))
    return out * strength


def brook(random, seconds=MINUTE, strength=0.05):
    """Water over stones: bubbles, and the air they carry down."""
    out = np.zeros((2, count(seconds)))
    for side in (-0.6, 0.1, 0.7):
        run = scatter(random, seconds, 55, lambda r: bubble(r, 420 * 2 ** r.uniform(0, 2.1), 0.5), True)
        out += stereo(run, side)
    return level(out, strength) + level(np.stack([band(noise(random, seconds), 350, 1300, 1, True) for _ in range(2)]), strength * 0.25)


def surf(random, number, strength, bright, seconds=MINUTE):
    """Waves: each swells, breaks and draws back over the shingle."""
    out = np.zeros((2, count(seconds)))
    for i in range(number):
        length = random.uniform(7.5, 10)
        side = random.uniform(-0.4, 0.4)
        for channel, turn in ((0, -side), (1, side)):
            t = times(length)
            body = noise(random, length)
            roll = low(body, 420, 1) * glide([(0, 0), (2.4, 1), (3.2, 0.9), (length, 0)], length)
            foam = band(body, 500, bright, 2) * glide([(0, 0), (2.1, 0.1), (2.9, 1), (4.5, 0.45), (length, 0)], length)
            wave = (level(roll, 0.1) + level(foam, 0.07)) * np.minimum(1, (length - t) / 2) * (1 + 0.4 * turn)
            add(out[channel], i * seconds / number + random.uniform(-0.7, 0.7), wave * strength * random.uniform(0.75, 1), True)
    return out


# --- the provinces


def ambience(province, volume=0.2):
    return sound("ambience/" + province, "ambience", loop=True, volume=volume)


@ambience("fertile")
def fertile(random):
    """Orchards: a breeze in the leaves, songbirds, bees, a cow somewhere."""
    air = wind(random, 380, 0.6, 0.13, 0.022) + rustle(random, 1600, 4800, 0.006)
    bees = buzz(closed(205, MINUTE), MINUTE, 1.2, 1800) * wander(random, MINUTE, 0.15, True) ** 3
    air += stereo(level(low(bees, 1200, 1, True), 0.003), 0.5)
    sprinkle(random, air, 11, thrush, 0.16, 0.5)
    sprinkle(random, air, 12, sparrow, 0.1, 0.4)
    sprinkle(random, air, 3, dove, 0.11, 0.6, 2)
    sprinkle(random, air, 3, cowbell, 0.06, 0.8)
    return air


@ambience("desert")
def desert(random):
    """Hot, dry and wide: sand that runs, crickets in the thorns, a hawk twice a minute."""
    air = wind(random, 300, 0.75, 0.09, 0.028) + rustle(random, 2400, 6000, 0.003)
    air += crickets(random, MINUTE, 3900, 0.9, 0.006)
    sprinkle(random, air, 2, hawk, 0.09, 0.75, 2)
    sprinkle(random, air, 1, coyote, 0.05, 0.95, 3)
    return air


@ambience("valley")
def valley(random):
    """A brook between slopes, and birds that hear themselves."""
    air = wind(random, 330, 0.5, 0.1, 0.014) + brook(random, strength=0.03)
    sprinkle(random, air, 8, thrush, 0.15, 0.75)
    sprinkle(random, air, 4, woodpecker, 0.13, 0.75, 1)
    sprinkle(random, air, 3, dove, 0.1, 0.7, 2)
    return air


@ambience("plains")
def plains(random):
    """Grass to the horizon."""
    air = wind(random, 340, 0.65, 0.11, 0.024) + rustle(random, 1300, 4200, 0.007, 0.25)
    air += crickets(random, MINUTE, 4400, 1.4, 0.004)
    sprinkle(random, air, 9, lark, 0.1, 0.55, 1)
    sprinkle(random, air, 4, cowbell, 0.06, 0.85)
    sprinkle(random, air, 2, caw, 0.07, 0.8, 1)
    return air


@ambience("snow")
def snow(random):
    """The wind sings round a corner; all else is muffled."""
    air = wind(random, 260, 0.6, 0.1, 0.03)
    for hertz, side in ((390, -0.5), (520, 0.4), (640, 0.1)):
        tone = resonate(noise(random, MINUTE), [(hertz, 18, 1)], True) * wander(random, MINUTE, 0.14, True) ** 2
        air += stereo(level(tone, 0.007), side)
    sprinkle(random, air, 2, caw, 0.08, 0.9, 1)
    ice = lambda r: sine(glide([(0, 1500), (0.05, 600), (0.4, 260)], 0.4), 0.4) * decay(0.4, 0.35, 0.003)
    sprinkle(random, air, 3, ice, 0.05, 0.9)
    sprinkle(random, air, 2, lambda r: mix(*[(i * 0.19, metal(r, 2500, 0.12, 0.4), r.uniform(0.4, 1)) for i in range(8)]), 0.02, 0.8, 2)
    return air


@ambience("volcano")
def volcano(random):
    """The mountain digests."""
    air = np.stack([level(low(noise(random, MINUTE), 140, 2, True), 0.1) * (0.4 + 0.6 * wander(random, MINUTE, 0.2, True)) for _ in range(2)])
    air = 0.4 * air + wind(random, 280, 0.6, 0.1, 0.012)
    for side in (-0.6, 0.5):
        air += stereo(level(scatter(random, MINUTE, 7, lambda r: bubble(r, r.uniform(90, 260), 0.9), True), 0.025), side)
    vent = lambda r: band(noise(r, 2.6), 900, 5000) * glide([(0, 0), (0.5, 1), (2.6, 0)], 2.6)
    sprinkle(random, air, 7, vent, 0.06, 0.6, 2)
    stones = lambda r: earth(r, 1.2, 60, 1.6, density=np.linspace(1, 0, count(1.2)))
    sprinkle(random, air, 4, stones, 0.09, 0.7, 1)
    return air


@ambience("cliffs")
def cliffs(random):
    """High above the sea."""
    air = wind(random, 420, 0.7, 0.16, 0.026) + surf(random, 9, 0.17, 1300)
    sprinkle(random, air, 7, gull, 0.1, 0.65, 2)
    return air


@ambience("island")
def island(random):
    """A lagoon by day: small waves, palms, parakeets."""
    air = surf(random, 10, 0.3, 2600) + rustle(random, 1800, 5000, 0.005, 0.25) + wind(random, 300, 0.4, 0.1, 0.008)
    sprinkle(random, air, 9, parakeet, 0.06, 0.6)
    sprinkle(random, air, 3, gull, 0.06, 0.8, 2)
    return air


@ambience("island_dlc")
def islandDlc(random):
    """Another island, towards evening: frogs, crickets, water under the jetty."""
    air = surf(random, 9, 0.2, 1500) + wind(random, 300, 0.5, 0.1, 0.01)
    air += crickets(random, MINUTE, 4100, 1.1, 0.008)
    sprinkle(random, air, 16, treeFrog, 0.075, 0.6)
    lap = lambda r: scatter(r, 0.7, 22, lambda q: bubble(q, q.uniform(260, 700)), density=np.linspace(1, 0.1, count(0.7)))
    sprinkle(random, air, 14, lap, 0.07, 0.3)
    return air


@ambience("deepmode", 0.3)
def deepmode(random):
    """Far below there is no music, so the dark hums to itself: a slow chord, drops, and now and then a string."""
    seconds = 96.0
    air = np.stack([level(low(noise(random, seconds), 190, 2, True), 0.012) for _ in range(2)])
    for name, strength, side in (("d2", 0.012, 0), ("a2", 0.015, -0.4), ("d3", 0.022, 0.4), ("a3", 0.013, 0.1), ("f3", 0.014, -0.7), ("c4", 0.008, 0.7), ("e4", 0.007, -0.2)):
        hertz = note(name)
        swell = wander(random, seconds, 0.07, True)
        tone = sine(closed(hertz, seconds), seconds) + sine(closed(hertz * 1.003, seconds), seconds) + 0.3 * sine(closed(hertz * 2, seconds), seconds)
        air += stereo(tone * swell * strength, side)
    echoing = lambda wave, r: room(low(wave, 3500, 1), r, 2.8, 0.7, 2200)
    for at in np.sort(random.uniform(0, seconds, 34)):
        add(air, at, stereo(echoing(bubble(random, random.uniform(700, 1700), 0.4), random) * 0.05, random.uniform(-0.9, 0.9)), True)
    phrases = (("d4", "a3"), ("f4", "e4", "c4"), ("a3", "c4"), ("d4", "f4", "a4"), ("g4", "f4", "d4"), ("e4", "a3"))
    for i, phrase in enumerate(phrases):
        for j, name in enumerate(phrase):
            string = echoing(plucked(note(name), 2.2, 0.4, 0.3), random)
            add(air, 6 + i * 16 + j * 1.5 + random.uniform(-0.1, 0.1), stereo(string * 0.035, 0.3 * (-1) ** i), True)
    groan = lambda r: resonate(buzz(glide([(0, 55), (1.2, 74), (2, 62)], 2.0) * (1 + 0.05 * wander(r, 2.0, 20)), 2.0, 0.8, 1800), [(330, 6, 1), (610, 8, 0.5)]) * np.sin(np.pi * times(2.0) / 2.0) ** 2
    sprinkle(random, air, 2.5, groan, 0.04, 0.9, 2)
    return air
