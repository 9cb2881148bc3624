"""Drilling, valves, and what comes up through them."""
from kit import *


def motor(seconds, turns, rattle):
    """A steam drill: an uneven wheel that drives a chain."""
    wheel = buzz(closed(turns * 3, seconds), seconds, 1.4, 1400)
    chain = np.maximum(0, sine(closed(turns, seconds), seconds)) ** 3
    return drive(wheel * (1 - rattle + rattle * chain), 1.6), chain


@sound("level/pipe_drill", loop=True, volume=0.17, variants=3)
def pipe_drill(random):
    """Through soil: soft growl and crumbs."""
    seconds = 2.4
    engine, beat = motor(seconds, random.uniform(10.5, 12.5), 0.6)
    crumbs = earth(random, seconds, 190, 1.1, True, 0.35 + 0.65 * beat)
    grind = band(noise(random, seconds), 180, 900, 2, True) * (0.5 + 0.5 * beat) * (0.75 + 0.25 * wander(random, seconds, 4, True))
    return level(low(engine, 700, 2, True), 0.05) + level(crumbs, 0.05) + level(grind, 0.08)


@sound("level/pipe_drill_rock", loop=True, volume=0.22, variants=2)
def pipe_drill_rock(random):
    """Through stone: the bit hammers and shrieks a little."""
    seconds = 2.4
    engine, beat = motor(seconds, random.uniform(13, 15), 0.8)
    out = level(low(engine, 900, 2, True), 0.05)
    grind = band(noise(random, seconds), 600, 3200, 2, True) * (0.25 + 0.75 * beat)
    scrape = resonate(noise(random, seconds) * beat, [(1150, 9, 1), (1720, 12, 0.7), (2480, 14, 0.4)], True)
    blows = silence(seconds)
    for i in range(24):
        add(blows, i * 0.1 + random.uniform(-0.004, 0.004), wood(random, random.uniform(380, 460), 0.08, 1.6) * random.uniform(0.6, 1), True)
    return out + level(grind, 0.05) + level(scrape, 0.03) + level(blows, 0.06)


@sound("level/pipe_drill_water", loop=True, volume=0.18, variants=2)
def pipe_drill_water(random):
    """Flushed with water: a wet, quick gurgle."""
    seconds = 2.4
    engine, beat = motor(seconds, random.uniform(14, 16), 0.5)
    drops = scatter(random, seconds, 75, lambda r: bubble(r, r.uniform(380, 1300)), True)
    rush = band(noise(random, seconds), 500, 2400, 2, True) * (0.6 + 0.4 * beat)
    return level(low(engine, 650, 2, True), 0.035) + level(drops, 0.07) + level(rush, 0.04)


@sound("level/pipe_hit_rock", volume=0.7, variants=3)
def pipe_hit_rock(random):
    """The bit strikes something hard and rings."""
    clank = metal(random, random.uniform(390, 450), 0.55, 0.8)
    return mix((0, clank, 0.5), (0, wood(random, 260, 0.14, 1.8), 0.9), (0.02, earth(random, 0.3, 120, density=np.linspace(1, 0, count(0.3))), 0.5))


@sound("level/pipe_hit_lava", volume=0.75)
def pipe_hit_lava(random):
    """Steam shoots up, and something thick blubbers."""
    steam = moving(noise(random, 1.3), lambda t, f: 1 / (1 + (900 / f) ** 4) / (1 + (f / (7000 * np.exp(-2 * t) + 900)) ** 4)) * decay(1.3, 1.2, 0.02)
    blubs = scatter(random, 1.2, 17, lambda r: bubble(r, r.uniform(75, 190), 0.8), density=glide([(0, 1), (0.7, 1), (0.95, 0)], 1.2))
    return mix((0, level(steam, 0.1)), (0.05, level(blubs, 0.12)), (0, thud(0.4, 110, 45), 0.5))


@sound("level/pipe_cant_afford_drill_rock", volume=0.6)
def pipe_cant_afford_drill_rock(random):
    """The drill stalls: the motor sinks and coughs."""
    length = 0.75
    sinking = buzz(glide([(0, 75), (0.5, 30), (length, 18)], length), length, 1.2, 1300) * glide([(0, 1), (0.5, 0.7), (length, 0)], length)
    return mix((0, level(drive(sinking, 1.5), 0.09)), (0.52, metal(random, 240, 0.35, 0.4), 0.3), (0.62, wood(random, 170, 0.2), 0.5))


@sound("level/pipe_upgrade", volume=0.6)
def pipe_upgrade(random):
    """A wrench turns three times."""
    turn = lambda f: mix(metal(random, f, 0.2, 0.6), (0, wood(random, f / 2, 0.1), 0.5))
    ratchet = mix(*[(i * 0.028, metal(random, 1500, 0.04, 0.4), 0.25) for i in range(5)])
    return mix((0, turn(520), 0.6), (0.06, ratchet), (0.24, turn(560), 0.6), (0.3, ratchet), (0.48, turn(640), 0.9))


@sound("level/pipe_upgrade_progress", loop=True, volume=0.16)
def pipe_upgrade_progress(random):
    """A wider pipe slides over the old one, ratchet by ratchet."""
    seconds = 2.0
    slide = band(noise(random, seconds), 350, 1500, 2, True) * (0.6 + 0.4 * wander(random, seconds, 5, True))
    clicks = silence(seconds)
    for i in range(16):
        add(clicks, i * 0.125, metal(random, 1180 if i % 4 else 880, 0.07, 0.4) * random.uniform(0.7, 1), True)
    return level(slide, 0.05) + level(clicks, 0.035)


def valve(random, opening):
    squeals = [(0, 480, 660), (0.17, 540, 760)] if opening else [(0, 720, 520), (0.17, 640, 430)]
    out = silence(0.6)
    for at, start, end in squeals:
        squeal = buzz(glide([(0, start), (0.13, end)], 0.13), 0.13, 1.3, 4000) * np.sin(np.pi * times(0.13) / 0.13)
        add(out, at, 0.12 * low(squeal, 1800))
        add(out, at, 0.15 * metal(random, 700, 0.12, 0.4))
    return out


@sound("level/elbow_open", volume=0.6)
def elbow_open(random):
    rush = swept(noise(random, 0.5), [(0, 500), (0.5, 1500)], 0.8) * glide([(0, 0), (0.12, 1), (0.5, 0)], 0.5)
    return mix(valve(random, True), (0.28, level(rush, 0.05)), (0.3, bubble(random, 420), 0.25), (0.36, bubble(random, 560), 0.25))


@sound("level/elbow_close", volume=0.6)
def elbow_close(random):
    rush = swept(noise(random, 0.3), [(0, 1500), (0.3, 300)], 0.8) * glide([(0, 1), (0.3, 0)], 0.3)
    return mix(valve(random, False), (0, level(rush, 0.03)), (0.31, metal(random, 300, 0.4, 0.5), 0.55), (0.31, wood(random, 150, 0.2), 0.6))


@sound("level/valve_open", volume=0.55)
def valve_open(random):
    """Water on."""
    drops = scatter(random, 0.8, 40, lambda r: bubble(r, r.uniform(500, 1500)), density=np.linspace(1, 0.2, count(0.8)))
    return mix(valve(random, True), (0.25, level(drops, 0.06)), (0.25, level(band(noise(random, 0.8), 700, 3200) * decay(0.8, 0.8, 0.08), 0.04)))


@sound("level/valve_close", volume=0.55)
def valve_close(random):
    """Water off: the last drops."""
    drips = mix(*[(at, bubble(random, hertz), 0.5) for at, hertz in ((0.42, 900), (0.6, 1150), (0.85, 1020))])
    return mix(valve(random, False), (0.3, metal(random, 380, 0.3, 0.4), 0.35), drips)


@sound("level/elbow_finish_oil", volume=1.0, variants=2)
def elbow_finish_oil(random):
    """Oil! The ground shudders, the well bursts, it rains black gold, and somebody cheers with a string chord."""
    length = 3.2
    rumble = low(noise(random, length), 130, 3) * glide([(0, 0), (0.35, 1), (1.4, 0.7), (length, 0)], length)
    jet = moving(noise(random, length), lambda t, f: np.exp(-0.5 * (np.log2(f / (260 + 900 * np.clip(t - 0.3, 0, 0.5) * 2 - 170 * np.clip(t - 1, 0, 2))) / 1.3) ** 2))
    jet = jet * glide([(0, 0), (0.3, 0.05), (0.42, 1), (1.3, 0.75), (length, 0)], length)
    gulps = scatter(random, length, 42, lambda r: bubble(r, r.uniform(90, 420), 0.9), density=glide([(0, 0.6), (1.6, 1), (length, 0)], length))
    rain = scatter(random, 2.3, 80, lambda r: low(noise(r, 0.02) * decay(0.02, 0.02, 0.001), r.uniform(700, 2500)) * r.random(), density=glide([(0, 0), (0.5, 1), (2.3, 0)], 2.3))
    chord = mix(*[(i * 0.03, plucked(note(name), 1.6, 1), 0.5) for i, name in enumerate(("g3", "d4", "g4", "b4", "d5", "g5"))])
    burst = drive(thud(0.8, 140, 42), 2)
    return mix((0, level(rumble, 0.1)), (0, level(jet, 0.11)), (0, level(gulps, 0.07)), (0.36, burst, 0.5), (0.9, level(rain, 0.04)), (0.5, level(chord, 0.045)))


@sound("level/elbow_finish_gas", volume=0.85)
def elbow_finish_gas(random):
    """Gas: a long breath through iron that whistles as it thins."""
    length = 1.9
    shape = glide([(0, 0), (0.08, 1), (0.7, 0.6), (length, 0)], length)
    hiss = band(noise(random, length), 1100, 6500) * shape
    pipe = resonate(noise(random, length) * shape, [(620, 24, 1), (1240, 30, 0.5), (1870, 34, 0.3)])
    return mix((0, level(hiss, 0.09)), (0, level(pipe, 0.05)), (0, metal(random, 330, 0.4, 0.5), 0.3))


@sound("level/elbow_finish_water", volume=0.8)
def elbow_finish_water(random):
    length = 1.5
    splash = moving(noise(random, length), lambda t, f: np.exp(-0.5 * (np.log2(f / (1700 * np.exp(-1.1 * t) + 350)) / 1.1) ** 2)) * decay(length, 1.2, 0.01)
    drops = scatter(random, length, 65, lambda r: bubble(r, r.uniform(450, 1900)), density=glide([(0, 1), (1.4, 0)], length))
    return mix((0, level(splash, 0.09)), (0.03, level(drops, 0.08)), (0, thud(0.25, 180, 70), 0.3))


@sound("level/elbow_finish_lava", volume=0.85)
def elbow_finish_lava(random):
    length = 1.9
    boil = scatter(random, length, 22, lambda r: bubble(r, r.uniform(55, 160), 1), density=np.linspace(1, 0.2, count(length)))
    glow = low(noise(random, length), 170, 3) * glide([(0, 0), (0.15, 1), (length, 0)], length)
    sizzle = high(noise(random, length), 3000) * (0.3 + 0.7 * wander(random, length, 22)) * decay(length, 1.5, 0.05)
    return mix((0, level(boil, 0.1)), (0, level(glow, 0.09)), (0, level(sizzle, 0.03)))


@sound("level/thermal_started", volume=0.6)
def thermal_started(random):
    """Heat finds a gas well: it swells."""
    length = 1.5
    swell = sum(sine(glide([(0, hertz), (length, hertz * 1.5)], length), length) * s for hertz, s in ((110, 1), (165, 0.6), (220, 0.4), (331, 0.25)))
    bubbles = scatter(random, length, 26, lambda r: bubble(r, r.uniform(160, 520), 0.9), density=glide([(0, 0.2), (1.0, 1), (1.3, 0)], length))
    return mix((0, thud(0.4, 100, 55), 0.25), (0, level(swell * np.sin(np.pi * times(length) / length) ** 1.3, 0.08)), (0, level(bubbles, 0.07)))


@sound("level/thermal_stopped", volume=0.5)
def thermal_stopped(random):
    length = 1.0
    sink = sum(sine(glide([(0, hertz * 1.5), (length, hertz)], length), length) * s for hertz, s in ((110, 1), (165, 0.6), (220, 0.4)))
    sigh = band(noise(random, length), 500, 2600) * decay(length, 0.9, 0.05)
    return mix((0, level(sink * decay(length, 1.0, 0.1), 0.09)), (0, level(sigh, 0.035)))


@sound("level/oil_converted", volume=0.6)
def oil_converted(random):
    """Oil turns to gas: thick bubbles become light ones."""
    out = silence(1.3)
    for i in range(22):
        at = i / 22
        add(out, at * 1.05, bubble(random, 110 * 12**at * random.uniform(0.9, 1.1), 0.6))
    puff = high(noise(random, 0.5), 1800) * np.sin(np.pi * times(0.5) / 0.5) ** 2
    return mix((0, level(out, 0.1)), (0.8, level(puff, 0.04)))


@sound("level/checkpoint_reached", volume=0.75)
def checkpoint_reached(random):
    """A new depth: a miners' bell, twice, far down the shaft."""
    stroke = mix(bell(note("d5"), 1.4), (0, metal(random, 900, 0.1, 0.5), 0.15))
    return room(mix((0, stroke, 0.5), (0.28, stroke, 0.6), (0.28, plucked(note("d4"), 1.1), 0.35), (0.36, plucked(note("a4"), 1.1), 0.35)), random, 1.6, 0.3, 2800)


@sound("level/finish_reached", volume=0.8)
def finish_reached(random):
    """The deepest goal."""
    rise = [(i * 0.11, plucked(note(name), 1.4, 1), 0.45) for i, name in enumerate(("d4", "a4", "d5", "f#5", "a5", "d6"))]
    bells = [(0.55 + i * 0.22, bell(note(name), 1.8), 0.3) for i, name in enumerate(("d5", "f#5", "a5"))]
    return room(mix(*rise, *bells), random, 1.8, 0.3, 3500)
