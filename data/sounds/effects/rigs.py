"""Derricks: how they stand, pump, overflow and complain."""
from kit import *


def planks(random, blows, start=190):
    """Timber that falls into place, each blow a little higher and firmer."""
    return mix(*[(at, mix((0, wood(random, start * (1 + 0.13 * i), 0.22, 1.1), 0.8), (0, thud(0.2, 120, 60), 0.5)), strength) for i, (at, strength) in enumerate(blows)])


@sound("level/rig_placed", volume=0.85, variants=2)
def rig_placed(random):
    nails = mix(*[(0.42 + i * 0.11, metal(random, 1300 + 60 * i, 0.1, 0.5), 0.3) for i in range(3)])
    return room(mix(planks(random, [(0, 1), (0.12, 0.7), (0.22, 0.8), (0.34, 0.6)]), nails, (0.78, wood(random, 140, 0.3), 0.9), (0, earth(random, 0.3, 90), 0.3)), random, 0.35, 0.1)


def walkingBeam(random, seconds, strokes, wet):
    """A nodding beam: creak up, creak down, a clunk at each end, and a gulp from below."""
    out = silence(seconds)
    beat = seconds / strokes
    for i in range(strokes):
        at = i * beat + 0.15
        for part, start, end in ((0, 118, 150), (0.5, 142, 108)):
            length = beat * 0.36
            creak = buzz(glide([(0, start), (length, end)], length) * (1 + 0.02 * wander(random, length, 25)), length, 0.9, 2600)
            creak = resonate(creak, [(520, 5, 1), (1150, 7, 0.5)]) * np.sin(np.pi * times(length) / length) ** 2
            add(out, at + part * beat + 0.04, 0.11 * creak, True)
        add(out, at, 0.5 * wood(random, 165, 0.16, 0.7), True)
        add(out, at + beat * 0.5, 0.35 * wood(random, 215, 0.14, 0.8), True)
        for _ in range(wet):
            add(out, at + beat * random.uniform(0.52, 0.86), 0.5 * bubble(random, random.uniform(170, 380), 0.8), True)
    return out


@sound("level/rig_oil_pump", loop=True, volume=0.13, variants=3)
def rig_oil_pump(random):
    seconds = random.choice([3.6, 3.8, 4.0])
    rush = band(noise(random, seconds), 150, 600, 2, True) * (0.4 + 0.6 * wander(random, seconds, 2, True))
    return level(walkingBeam(random, seconds, 3, 4), 0.1) + level(rush, 0.012)


@sound("level/rig_gas_pump", loop=True, volume=0.12, variants=2)
def rig_gas_pump(random):
    """Puffs through a valve."""
    seconds = 3.2
    out = silence(seconds)
    for i in range(8):
        puff = band(noise(random, 0.3), 900, 4200) * glide([(0, 0), (0.03, 1), (0.3, 0)], 0.3)
        add(out, i * 0.4, level(puff, 0.1) * random.uniform(0.7, 1), True)
        add(out, i * 0.4, 0.12 * metal(random, 950, 0.06, 0.3), True)
    return out + level(band(noise(random, seconds), 1400, 5000, 2, True), 0.012)


@sound("level/rig_oil_boost", loop=True, volume=0.14)
def rig_oil_boost(random):
    """Gas pushes the oil: the pipe sings and bubbles."""
    seconds = 3.0
    sing = resonate(noise(random, seconds), [(196, 40, 1), (294, 45, 0.8), (588, 50, 0.3)], True) * (0.6 + 0.4 * wander(random, seconds, 2, True))
    bubbles = scatter(random, seconds, 26, lambda r: bubble(r, r.uniform(200, 620), 0.8), True)
    return level(sing, 0.05) + level(bubbles, 0.07)


@sound("level/rig_spillage", volume=0.65, variants=4)
def rig_spillage(random):
    """Oil slops over the rim."""
    length = random.uniform(0.9, 1.2)
    slop = moving(noise(random, length), lambda t, f: np.exp(-0.5 * (np.log2(f / (700 * np.exp(-1.6 * t) + 160)) / 0.9) ** 2)) * decay(length, length, 0.03)
    gulps = scatter(random, length, 20, lambda r: bubble(r, r.uniform(110, 420), 0.7), density=np.linspace(1, 0.2, count(length)))
    splat = [(random.uniform(0.15, length - 0.2), low(noise(random, 0.09) * decay(0.09, 0.08, 0.002), 900), random.uniform(0.2, 0.5)) for _ in range(5)]
    return mix((0, level(slop, 0.08)), (0, level(gulps, 0.08)), *splat)


@sound("level/rig_timer", loop=True, volume=0.26)
def rig_timer(random):
    """Hurry: a tin clock and a dripping rim."""
    seconds = 2.0
    out = silence(seconds)
    for i in range(8):
        add(out, i * 0.25, 0.6 * mix(wood(random, 1450 if i % 2 else 1150, 0.05), (0, metal(random, 2100, 0.06, 0.3), 0.3)), True)
    for at in (0.37, 0.9, 1.42, 1.8):
        add(out, at, 0.35 * bubble(random, random.uniform(500, 800)), True)
    return out


@sound("level/rig_alarm", loop=True, volume=0.42)
def rig_alarm(random):
    """It spills! A hand bell, rung in a hurry but not in the ear."""
    seconds = 2.4
    out = silence(seconds)
    for i in range(8):
        stroke = mix(bell(note("a5") if i % 2 else note("f#5"), 0.7), (0, metal(random, 2000, 0.04, 0.3), 0.15))
        add(out, i * 0.17 + (0.02 if i % 2 else 0), stroke * (1 - 0.06 * i), True)
    return low(out, 4200, 2, True)


@sound("level/rig_upgraded", volume=0.7)
def rig_upgraded(random):
    """Gears fall into each other and run."""
    ratchet = mix(*[(0.05 * i * (1 - 0.02 * i), metal(random, 900 + 45 * i, 0.09, 0.5), 0.35) for i in range(9)])
    return room(mix(ratchet, (0.42, metal(random, 420, 0.7, 0.8), 0.6), (0.42, wood(random, 190, 0.25), 0.8), (0.5, plucked(note("g4"), 0.8), 0.35), (0.57, plucked(note("d5"), 0.8), 0.35)), random, 0.4, 0.12)
