"""Silos, wagons, refineries and the two buyers."""
from kit import *


def tank(random, hertz, seconds=0.8):
    """A big empty drum that is set down: hollow, with a hoop that rings."""
    hollow = resonate(noise(random, seconds) * decay(seconds, 0.05, 0.001), [(hertz, 14, 1), (hertz * 1.62, 16, 0.8), (hertz * 2.4, 18, 0.5)])
    return mix((0, level(hollow, 0.08)), (0, metal(random, hertz * 3.1, seconds * 0.7, 0.5), 0.25), (0, thud(0.25, 120, 55), 0.6))


@sound("level/silo_placed", volume=0.85, variants=2)
def silo_placed(random):
    return room(mix((0, wood(random, 210, 0.2), 0.5), (0.13, tank(random, 150), 1), (0.36, wood(random, 260, 0.16), 0.35)), random, 0.4, 0.12)


@sound("level/super_silo_placed", volume=0.85)
def super_silo_placed(random):
    chord = mix(*[(i * 0.04, plucked(note(name), 1.2, 1), 0.3) for i, name in enumerate(("c4", "g4", "c5", "e5"))])
    return room(mix((0, tank(random, 115), 0.8), (0.3, tank(random, 98, 1.3), 1.2), (0.55, chord)), random, 0.7, 0.2)


@sound("level/silo_upgraded", volume=0.7)
def silo_upgraded(random):
    hoops = [(at, metal(random, hertz, 0.35, 0.6), 0.45) for at, hertz in ((0, 500), (0.14, 560), (0.28, 640))]
    return room(mix(*hoops, (0.42, tank(random, 170), 0.9), (0.46, plucked(note("a4"), 0.8), 0.3), (0.53, plucked(note("e5"), 0.8), 0.3)), random, 0.4, 0.12)


def hoof(random, soft):
    """Half a coconut on packed earth."""
    hertz = random.uniform(620, 820) * (1 - 0.25 * soft)
    return mix((0, struck([(hertz, 1, 0.06), (hertz * 1.7, 0.5, 0.035)], 0.07), 0.55 - 0.2 * soft), (0, thud(0.09, 170, 90), 0.5), (0.004, earth(random, 0.05, 160), 0.25))


def team(random, seconds, steps, rattle):
    """Horse, wheels and harness. `steps` are the hoof beats of one stride, as parts of it."""
    out = silence(seconds)
    strides = round(seconds / steps[-1])
    for i in range(strides):
        for at in steps[:-1]:
            add(out, 0.06 + i * seconds / strides + at + random.uniform(-0.006, 0.006), hoof(random, 0.3) * random.uniform(0.7, 1), True)
    wheels = band(noise(random, seconds), 180, 850, 2, True) * (0.55 + 0.45 * wander(random, seconds, rattle * 3, True))
    tack = scatter(random, seconds, rattle * 2.2, lambda r: metal(r, r.uniform(1900, 3100), 0.09, 0.4) * r.random() ** 2, True)
    creak = scatter(random, seconds, 1.2, lambda r: resonate(buzz(glide([(0, 140), (0.14, 190)], 0.14), 0.14, 0.9, 2500), [(700, 6, 1)]) * np.sin(np.pi * times(0.14) / 0.14), True)
    return level(out, 0.1) + level(wheels, 0.03) + level(tack, 0.012) + level(creak, 0.012)


@sound("level/wagon_walk", loop=True, volume=0.1, variants=2)
def wagon_walk(random):
    return team(random, 4.4, (0, 0.27, 0.55, 0.82, 1.1), 4)


@sound("level/wagon_trot", loop=True, volume=0.11, variants=2)
def wagon_trot(random):
    return team(random, 3.9, (0, 0.02, 0.325, 0.345, 0.65), 7)


def whinny(random):
    length = 1.0
    pitch = glide([(0, 700), (0.12, 1150), (0.4, 900), (0.8, 560), (length, 420)], length) * (1 + 0.1 * np.sin(2 * np.pi * 11 * times(length)))
    throat = buzz(pitch, length, 0.8, 7000) + 0.4 * noise(random, length)
    return resonate(throat, [(950, 3, 1), (1900, 4, 0.7), (3100, 5, 0.35)]) * glide([(0, 0), (0.08, 1), (0.6, 0.7), (length, 0)], length)


@sound("level/wagon_placed", volume=0.7, variants=2)
def wagon_placed(random):
    steps = [(0.1 + i * 0.14, hoof(random, 0.2), 0.7) for i in range(5)]
    return mix((0, level(whinny(random), 0.05)), (0.1, wood(random, 190, 0.2), 0.6), *steps)


@sound("level/wagons_upgraded", volume=0.75)
def wagons_upgraded(random):
    """New wheels, and off at a trot."""
    hammer = [(i * 0.13, metal(random, 780 + 70 * i, 0.22, 0.6), 0.5) for i in range(3)]
    trot = [(0.5 + i * 0.1, hoof(random, 0.1), 0.6) for i in range(7)]
    return mix(*hammer, *trot, (0.5, plucked(note("c5"), 0.7), 0.3), (0.57, plucked(note("g5"), 0.7), 0.3))


@sound("level/wagon_fill", volume=0.5, variants=3)
def wagon_fill(random):
    """Oil pours into a tank: the tone climbs as it fills."""
    length = 0.9
    pour = swept(noise(random, length), [(0, 260), (length, 900)], 0.5) * np.sin(np.pi * times(length) / length) ** 0.5
    return level(pour, 0.07) + level(scatter(random, length, 30, lambda r: bubble(r, r.uniform(180, 600))), 0.06)


@sound("level/refinery_turn_on", volume=0.65)
def refinery_turn_on(random):
    fire = low(noise(random, 1.0), 900) * glide([(0, 0), (0.2, 0), (0.32, 1), (1.0, 0)], 1.0)
    return mix((0, metal(random, 480, 0.25, 0.5), 0.5), (0.05, wood(random, 200, 0.2), 0.7), (0, level(fire, 0.1)), (0.4, sine(glide([(0, 180), (0.5, 330)], 0.5), 0.5) * np.sin(np.pi * times(0.5) / 0.5), 0.12))


@sound("level/refinery_turn_off", volume=0.65)
def refinery_turn_off(random):
    sigh = moving(noise(random, 0.9), lambda t, f: 1 / (1 + (f / (3200 * np.exp(-3 * t) + 150)) ** 4)) * decay(0.9, 0.85, 0.02)
    return mix((0, metal(random, 380, 0.25, 0.5), 0.5), (0, level(sigh, 0.08)), (0.1, sine(glide([(0, 300), (0.6, 120)], 0.6), 0.6) * decay(0.6, 0.6, 0.05), 0.2))


def boiler(random, seconds, strokes, heat):
    """A kettle with a piston: the hotter, the brighter."""
    beat = np.maximum(0, sine(closed(strokes / seconds, seconds), seconds)) ** 2
    puff = band(noise(random, seconds), 300, 900 + 2600 * heat, 2, True) * (0.15 + 0.85 * beat)
    hum = buzz(closed(58 + 24 * heat, seconds), seconds, 1.7, 600)
    boil = scatter(random, seconds, 22 + 25 * heat, lambda r: bubble(r, r.uniform(130, 420 + 300 * heat), 0.7), True)
    return level(puff, 0.05) + level(hum, 0.025) + level(boil, 0.05)


@sound("level/refinery_refining", loop=True, volume=0.14)
def refinery_refining(random):
    return boiler(random, 4.0, 8, 0.1)


@sound("level/refinery_boosting", loop=True, volume=0.2)
def refinery_boosting(random):
    return boiler(random, 3.0, 15, 0.7)


@sound("level/refinery_overheat", loop=True, volume=0.28)
def refinery_overheat(random):
    """The lid rattles and the valve whistles, not yet at the top of its voice."""
    seconds = 3.0
    whistle = sine(closed(1180 + 22 * np.sin(2 * np.pi * 6 * times(seconds) / 1), seconds), seconds) * (0.55 + 0.45 * wander(random, seconds, 3, True))
    lid = scatter(random, seconds, 13, lambda r: metal(r, r.uniform(560, 700), 0.12, 0.5) * r.uniform(0.3, 1), True)
    return boiler(random, seconds, 12, 0.9) + level(whistle, 0.014) + level(lid, 0.03)


@sound("level/refinery_overheat_start", volume=0.7)
def refinery_overheat_start(random):
    whistle = sine(glide([(0, 500), (0.5, 1250), (1.0, 1180)], 1.0), 1.0) * glide([(0, 0), (0.4, 1), (0.8, 0.7), (1.0, 0)], 1.0)
    return mix((0, whistle, 0.12), (0, level(high(noise(random, 1.0), 2000) * glide([(0, 0), (0.4, 1), (1, 0)], 1.0), 0.04)), (0, bell(note("a5"), 0.8), 0.2), (0.22, bell(note("a5"), 0.8), 0.25))


@sound("level/refinery_vaporizing", loop=True, volume=0.2)
def refinery_vaporizing(random):
    seconds = 3.0
    steam = band(noise(random, seconds), 1300, 6000, 2, True) * (0.6 + 0.4 * wander(random, seconds, 5, True))
    return level(steam, 0.07) + level(scatter(random, seconds, 35, lambda r: bubble(r, r.uniform(500, 1500)), True), 0.025)


@sound("level/refinery_boost_start", volume=0.55)
def refinery_boost_start(random):
    """Held down: pressure builds."""
    length = 0.8
    rise = buzz(glide([(0, 60), (length, 190)], length), length, 1.4, 2200) * glide([(0, 0), (length - 0.05, 1), (length, 0)], length)
    steam = swept(noise(random, length), [(0, 500), (length, 3200)], 0.7) * glide([(0, 0), (length - 0.05, 1), (length, 0)], length)
    return level(low(rise, 1500), 0.05) + level(steam, 0.07)


@sound("level/refinery_boost_stop", volume=0.5)
def refinery_boost_stop(random):
    length = 0.7
    fall = buzz(glide([(0, 180), (length, 55)], length), length, 1.4, 2000) * decay(length, length, 0.01)
    puff = band(noise(random, length), 700, 5000) * decay(length, 0.6, 0.01)
    return level(low(fall, 1400), 0.05) + level(puff, 0.07)


@sound("level/refinery_break", volume=0.95)
def refinery_break(random):
    """The kettle bursts; its lid lands last."""
    burst = mix((0, drive(thud(1.0, 170, 48, 0.7), 2.5), 0.8), (0, level(moving(noise(random, 1.6), lambda t, f: 1 / (1 + (f / (5000 * np.exp(-3 * t) + 200)) ** 2)) * decay(1.6, 1.5, 0.003), 0.13)))
    scrap = [(random.uniform(0.1, 0.9), metal(random, random.uniform(350, 1500), random.uniform(0.15, 0.5), 0.7), random.uniform(0.08, 0.25)) for _ in range(14)]
    lid = [(1.15 + at, metal(random, 520, 0.3, 0.5), s) for at, s in ((0, 0.5), (0.17, 0.38), (0.29, 0.3), (0.37, 0.22), (0.42, 0.17), (0.455, 0.12), (0.48, 0.08))]
    return room(mix(burst, *scrap, *lid), random, 0.7, 0.15)


@sound("level/refinery_repair", volume=0.65)
def refinery_repair(random):
    return mix(*[(i * 0.085, mix(metal(random, random.uniform(600, 900), 0.16, 0.6), (0, wood(random, 260, 0.08), 0.7)), 0.7) for i in range(6)], (0.54, metal(random, 410, 0.4, 0.6), 0.6))


# The buyers: Left Inc. and Right Inc. behind their counters.


@sound("level/company_sell_gas", loop=True, volume=0.18)
def company_sell_gas(random):
    """The gas meter runs: soft puffs and small coins, three to the round."""
    seconds = 1.2
    out = silence(seconds)
    for i in range(3):
        puff = band(noise(random, 0.2), 900, 3600) * glide([(0, 0), (0.05, 1), (0.2, 0)], 0.2)
        add(out, 0.1 + i * 0.4, level(puff, 0.03), True)
        add(out, 0.2 + i * 0.4, 0.16 * coin(random, random.uniform(0.95, 1.05)), True)
    return out


@sound("level/company_wagons", volume=0.55, variants=2)
def company_wagons(random):
    """A wagon is sent: a whistle through the teeth, and hooves."""
    call = sine(glide([(0, 1300), (0.12, 1900), (0.2, 1500)], 0.2), 0.2) * np.sin(np.pi * times(0.2) / 0.2)
    return mix((0, call, 0.2), (0.16, hoof(random, 0.2), 0.6), (0.28, hoof(random, 0.2), 0.5), (0.4, hoof(random, 0.3), 0.35))


@sound("level/company_change_start", volume=0.55)
def company_change_start(random):
    """The sign over the counter begins to turn."""
    return mix((0, metal(random, 330, 0.3, 0.4), 0.45), (0.04, wood(random, 240, 0.18), 0.8), (0.15, metal(random, 900, 0.1, 0.4), 0.3))


@sound("level/company_change_loop", loop=True, volume=0.14)
def company_change_loop(random):
    seconds = 2.0
    out = silence(seconds)
    for i in range(10):
        add(out, 0.05 + i * 0.2, mix(metal(random, 1050 if i % 2 else 880, 0.07, 0.4), (0, wood(random, 420, 0.05), 0.7)) * random.uniform(0.75, 1), True)
    return level(out, 0.08) + level(band(noise(random, seconds), 250, 900, 2, True), 0.014)


@sound("level/company_change_end", volume=0.65)
def company_change_end(random):
    return mix((0, wood(random, 200, 0.25, 1.3), 1), (0.02, metal(random, 420, 0.35, 0.5), 0.35), (0.12, bell(note("c6"), 0.8), 0.22))


@sound("level/company_deal", volume=0.75)
def company_deal(random):
    """An offer on the counter: the desk bell, and a card is slid over."""
    slide = band(noise(random, 0.2), 900, 4500) * np.sin(np.pi * times(0.2) / 0.2)
    return mix((0, bell(note("f6"), 0.9), 0.35), (0.16, bell(note("f6"), 0.9), 0.3), (0.3, level(slide, 0.04)))
