"""The main street: doors, steps, shops, animals, and what comes and goes by road, rail and air."""
from kit import *


def hinge(random, length, start, end, loudness=0.04):
    throat = buzz(glide([(0, start), (length * 0.6, end), (length, (start + end) / 2)], length) * (1 + 0.04 * wander(random, length, 35)), length, 0.9, 4000)
    return level(resonate(throat, [(720, 6, 1), (1450, 8, 0.6), (2300, 9, 0.3)]) * np.sin(np.pi * times(length) / length), loudness)


@sound("town/door_open", volume=0.4)
def door_open(random):
    return room(mix((0, metal(random, 820, 0.1, 0.5), 0.4), (0.06, hinge(random, 0.45, 85, 145)), (0.42, bell(note("e6"), 0.8), 0.12), (0.52, bell(note("e6"), 0.7), 0.08)), random, 0.4, 0.12)


@sound("town/door_close", volume=0.3)
def door_close(random):
    return room(mix((0, hinge(random, 0.22, 130, 95, 0.03)), (0.2, wood(random, 130, 0.3, 0.9), 1), (0.2, thud(0.25, 120, 60), 0.6), (0.24, metal(random, 760, 0.12, 0.5), 0.3)), random, 0.4, 0.12)


@sound("town/footstep", volume=0.3, variants=6)
def footstep(random):
    """Boots on a boardwalk: heel, then sole."""
    return mix((0, wood(random, random.uniform(150, 190), 0.12, 0.7), 0.9), (0.05, wood(random, random.uniform(210, 260), 0.08, 0.4), 0.35), (0.045, band(noise(random, 0.06), 500, 2500) * decay(0.06, 0.05, 0.005), 0.04))


@sound("town/buy", volume=0.65)
def buy(random):
    """Something new for the business. The caller may vary its pitch."""
    return mix((0, coin(random, 0.9), 0.4), (0.07, coin(random, 1.1), 0.4), (0.1, wood(random, 330, 0.14), 0.7), (0.16, plucked(note("c5"), 0.7), 0.35), (0.22, plucked(note("g5"), 0.7), 0.35))


@sound("town/coins_fly", volume=0.55)
def coins_fly(random):
    """Four coins leave the purse, one after the other."""
    toss = lambda: swept(noise(random, 0.18), [(0, 900), (0.18, 2600)], 0.5) * np.sin(np.pi * times(0.18) / 0.18) ** 2
    return mix(*[(i * 0.2, coin(random, 0.94 + 0.08 * i), 0.45) for i in range(4)], *[(i * 0.2 + 0.02, level(toss(), 0.03)) for i in range(4)])


@sound("town/bell", volume=0.6)
def townBell(random):
    """The town hall calls."""
    return room(mix((0, bell(note("a4"), 2.4), 0.5), (0.55, bell(note("a4"), 2.2), 0.4), (0, metal(random, 700, 0.15, 0.4), 0.1)), random, 1.4, 0.25, 2800)


@sound("town/tenant_introduced", volume=0.6)
def tenant_introduced(random):
    """A card is nailed to the board."""
    return mix((0, band(noise(random, 0.15), 1000, 4000) * np.sin(np.pi * times(0.15) / 0.15), 0.06), (0.12, mix(metal(random, 950, 0.1, 0.5), (0, wood(random, 210, 0.18), 1.3)), 0.6), (0.24, mix(metal(random, 1010, 0.1, 0.5), (0, wood(random, 225, 0.2), 1.3)), 0.7))


@sound("town/firework", volume=0.4, variants=4)
def firework(random):
    """A rocket over the roofs: a soft thump, and sparks that crackle as they fall."""
    sparks = scatter(random, 1.1, 70, lambda r: high(noise(r, 0.008), 2500) * decay(0.008, 0.006, 0.0004) * r.random(), density=np.linspace(1, 0, count(1.1)) ** 1.5)
    return room(mix((0, thud(0.35, 130, 45), 0.8), (0, low(noise(random, 0.3), 900) * decay(0.3, 0.18, 0.002), 0.3), (0.15, level(sparks, 0.03))), random, 1.3, 0.35, 2600)


@sound("town/building_site", loop=True, volume=0.2)
def building_site(random):
    """Hammer and saw, with pauses to wipe the brow."""
    seconds = 12.0
    out = silence(seconds)
    for start, blows in ((0.4, 5), (4.6, 4), (9.0, 6)):
        for i in range(blows):
            add(out, start + i * 0.29 + random.uniform(-0.02, 0.02), mix(metal(random, 1250, 0.09, 0.4), (0, wood(random, 280, 0.13), 1.8)) * random.uniform(0.3, 0.45), True)
    for start, strokes in ((2.2, 5), (6.6, 6)):
        for i in range(strokes):
            rasp = band(noise(random, 0.28), 900, 3600) * (0.4 + 0.6 * np.abs(sine(58, 0.28))) * np.sin(np.pi * times(0.28) / 0.28)
            add(out, start + i * 0.33, level(rasp, 0.03 if i % 2 else 0.022), True)
    return room(out, random, 0.5, 0.15, 2500, True)


@sound("town/bird_hit", volume=0.5)
def bird_hit(random):
    """A squawk and feathers."""
    squawk = buzz(glide([(0, 900), (0.06, 1500), (0.2, 700)], 0.22), 0.22, 0.7, 8000) * np.sin(np.pi * times(0.22) / 0.22) ** 0.6
    feathers = scatter(random, 0.7, 35, lambda r: band(noise(r, 0.05), 1200, 4500) * np.sin(np.pi * times(0.05) / 0.05) * r.random(), density=np.linspace(1, 0, count(0.7)))
    return mix((0, level(resonate(squawk, [(1500, 3, 1), (2900, 4, 0.7)]), 0.08)), (0.12, level(feathers, 0.03)))


@sound("town/bird", volume=0.3, variants=4)
def bird(random):
    return mix(*[(i * 0.13, sine(glide([(0, a), (0.05, b), (0.1, a * 0.95)], 0.1), 0.1) * np.sin(np.pi * times(0.1) / 0.1), 0.5) for i, (a, b) in enumerate(random.uniform(2300, 4200, (random.integers(2, 5), 2)))])


@sound("town/cat", volume=0.45, variants=3)
def cat(random):
    length = random.uniform(0.55, 0.8)
    f = random.uniform(0.92, 1.1)
    pitch = glide([(0, 420 * f), (length * 0.3, 640 * f), (length, 430 * f)], length) * (1 + 0.008 * np.sin(2 * np.pi * 7 * times(length)))
    mouth = lambda t, fr: sum(s * np.exp(-0.5 * (np.log2(fr / c) / 0.28) ** 2) for c, s in ((450 + 750 * np.sin(np.pi * np.clip(t / length, 0, 1)), 1), (2100 - 300 * t, 0.6), (3500, 0.25)))
    return moving(buzz(pitch, length, 0.8, 8000), mouth) * np.sin(np.pi * times(length) / length) ** 0.6


@sound("town/banjo_string", volume=0.5, variants=5)
def banjo_string(random):
    name = random.choice(["g3", "b3", "d4", "g4", "b4", "d5"])
    return room(plucked(note(name), 1.3, 1, 0.1), random, 0.3, 0.15)


@sound("town/compass", volume=0.4, variants=3)
def compass(random):
    """The needle spins: ticks that slow down."""
    gaps = 0.035 * random.uniform(1.13, 1.18) ** np.arange(15)
    return mix(*[(at, metal(random, 1900, 0.05, 0.4), 0.5 * s) for at, s in zip(np.cumsum(gaps), np.linspace(1, 0.35, 15))])


@sound("town/shutter_up", volume=0.55, variants=2)
def shutter_up(random):
    """The roller shutter of the curiosity shop."""
    slats = [(0.03 + i * 0.042, metal(random, random.uniform(420, 520) + 12 * i, 0.09, 0.4), 0.3) for i in range(19)]
    return mix(*slats, (0.86, metal(random, 320, 0.3, 0.5), 0.6), (0.86, wood(random, 160, 0.2), 0.6))


@sound("town/shutter_down", volume=0.55)
def shutter_down(random):
    slats = [(0.03 + 0.8 * (i / 19) ** 0.7, metal(random, random.uniform(560, 640) - 12 * i, 0.09, 0.4), 0.3) for i in range(19)]
    return mix(*slats, (0.84, metal(random, 260, 0.4, 0.5), 0.8), (0.84, thud(0.3, 130, 60), 0.7))


@sound("town/artefact_selected", volume=0.45, variants=2)
def artefact_selected(random):
    """A clay thing is lifted off its shelf."""
    return mix((0, struck([(610, 1, 0.18), (1370, 0.5, 0.12), (2250, 0.25, 0.07)], 0.2), 0.6), (0.06, band(noise(random, 0.12), 800, 3000) * decay(0.12, 0.1, 0.02), 0.04))


@sound("town/artefact_deselected", volume=0.4)
def artefact_deselected(random):
    return mix((0, struck([(480, 1, 0.15), (1090, 0.5, 0.1), (1800, 0.25, 0.06)], 0.18), 0.6), (0, wood(random, 200, 0.12), 0.6))


@sound("town/tumbleweed", volume=0.35, variants=4)
def tumbleweed(random):
    """One bounce of dry twigs."""
    return scatter(random, 0.35, 150, lambda r: band(noise(r, 0.01), 1300, 5000) * decay(0.01, 0.009, 0.0005) * r.random(), density=np.linspace(1, 0, count(0.35)))


# Road, rail and air traffic


@sound("travel/car_drive", loop=True, volume=0.4)
def car_drive(random):
    """Two cylinders, no silencer to speak of."""
    seconds = 2.4
    out = silence(seconds)
    for i in range(36):
        late = 0.008 if i % 2 else 0
        pop = mix(thud(0.09, 160 if i % 2 else 135, 60), (0, band(noise(random, 0.05), 250, 1800) * decay(0.05, 0.04, 0.001), 0.3))
        add(out, 0.02 + i / 15 + late, pop * random.uniform(0.75, 1), True)
    rattle = scatter(random, seconds, 26, lambda r: metal(r, r.uniform(900, 1900), 0.05, 0.4) * r.random() ** 2, True)
    return level(out, 0.1) + level(rattle, 0.018)


@sound("travel/car_brake", volume=0.55)
def car_brake(random):
    length = 0.8
    squeal = buzz(glide([(0, 820), (0.5, 690), (length, 600)], length) * (1 + 0.01 * wander(random, length, 40)), length, 1.6, 7000) * glide([(0, 0), (0.08, 1), (0.6, 0.7), (length, 0)], length)
    horn = lambda: resonate(buzz(np.full(count(0.16), 233.0), 0.16, 0.7, 5000), [(700, 2, 1), (1500, 3, 0.6)]) * np.sin(np.pi * times(0.16) / 0.16) ** 0.4
    return mix((0, level(low(squeal, 2200), 0.035)), (0.75, wood(random, 150, 0.2), 0.5), (0.95, level(horn(), 0.07)), (1.17, level(horn(), 0.07)))


def puff(random, strength=1.0):
    body = moving(noise(random, 0.34), lambda t, f: np.exp(-0.5 * (np.log2(f / (900 * np.exp(-4 * t) + 220)) / 1.1) ** 2)) * glide([(0, 0), (0.025, 1), (0.34, 0)], 0.34)
    return level(body, 0.1) * strength


@sound("travel/train_drive", loop=True, volume=0.4)
def train_drive(random):
    """Four puffs to the turn, the first the strongest, and the joints of the rails."""
    seconds = 3.2
    out = silence(seconds)
    for i in range(16):
        add(out, 0.03 + i * 0.2, puff(random, 1 if i % 4 == 0 else 0.65), True)
    for i in range(4):
        for at, strength in ((0.35, 0.35), (0.47, 0.28)):
            add(out, i * 0.8 + at, strength * mix(metal(random, 260, 0.16, 0.4), (0, thud(0.14, 130, 70), 0.8)), True)
    return level(out, 0.1) + level(band(noise(random, seconds), 200, 900, 2, True), 0.02)


def whistle(random, length, tones):
    bend = glide([(0, 0.93), (0.1, 1), (length - 0.3, 1), (length, 0.88)], length)
    shape = glide([(0, 0), (0.07, 1), (length - 0.25, 0.85), (length, 0)], length)
    voices = sum(sine(hertz * bend * (1 + 0.003 * wander(random, length, 8)), length) + 0.25 * sine(2 * hertz * bend, length) for hertz in tones)
    return level(voices * shape, 0.09) + level(band(noise(random, length), 700, 4500) * shape, 0.022)


@sound("travel/train_brake", volume=0.55)
def train_brake(random):
    """Iron on iron, the couplings bump together, and steam escapes."""
    length = 0.7
    squeal = buzz(glide([(0, 1080), (0.4, 930), (length, 740)], length) * (1 + 0.008 * wander(random, length, 35)), length, 1.4, 7000) * glide([(0, 0), (0.06, 1), (0.5, 0.7), (length, 0)], length)
    bumps = [(length + i * 0.12, mix(metal(random, 240, 0.2, 0.4), (0, thud(0.2, 125, 60), 0.8)), 0.5 - 0.12 * i) for i in range(3)]
    steam = band(noise(random, 1.0), 900, 5500) * glide([(0, 0), (0.05, 1), (1.0, 0)], 1.0)
    return mix((0, level(low(squeal, 2400), 0.03)), *bumps, (length + 0.35, level(steam, 0.035)))


CHIME = (311, 370, 466, 554)  # frequencies of the train's steam whistle, in hertz


@sound("travel/train_leave", volume=0.65)
def train_leave(random):
    """All aboard: whistle, then the first heavy puffs."""
    starts = np.cumsum([1.0, 0.75, 0.62, 0.52, 0.44, 0.38])
    return room(mix((0, whistle(random, 0.85, CHIME)), *[(at, puff(random, 1.1), 1) for at in starts]), random, 1.2, 0.2, 2500)


@sound("travel/train_horn", volume=0.6)
def train_horn(random):
    """Two long, one short, one long."""
    return room(mix((0, whistle(random, 0.8, CHIME)), (1.0, whistle(random, 0.8, CHIME)), (2.0, whistle(random, 0.32, CHIME)), (2.5, whistle(random, 1.2, CHIME))), random, 1.8, 0.3, 2500)


@sound("travel/hand_car", loop=True, volume=0.35)
def hand_car(random):
    """Two men at a lever: squeak down, squeak up."""
    seconds = 2.4
    out = silence(seconds)
    for i in range(2):
        add(out, 0.1 + i * 1.2, hinge(random, 0.4, 210, 300, 0.03), True)
        add(out, 0.7 + i * 1.2, hinge(random, 0.4, 280, 190, 0.03), True)
        add(out, 0.52 + i * 1.2, 0.4 * wood(random, 190, 0.15), True)
        add(out, 1.12 + i * 1.2, 0.4 * wood(random, 160, 0.15), True)
    return out + level(band(noise(random, seconds), 200, 1100, 2, True), 0.02)


@sound("travel/balloon_burner", volume=0.55, variants=2)
def balloon_burner(random):
    length = random.uniform(1.3, 1.7)
    return low(band(noise(random, length), 90, 2400), 900, 1) * glide([(0, 0), (0.06, 1), (length - 0.3, 0.85), (length, 0)], length) * (0.85 + 0.15 * wander(random, length, 18))
