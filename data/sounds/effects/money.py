"""Coins, notes and what a purse says."""
from kit import *


def bill(random, seconds=0.16):
    """A banknote, counted off the thumb."""
    snap = high(noise(random, 0.02), 1500) * decay(0.02, 0.015, 0.0005)
    rub = band(noise(random, seconds), 1400, 6000) * glide([(0, 0), (0.02, 1), (seconds, 0)], seconds)
    return mix((0, level(rub, 0.06)), (seconds * 0.55, level(snap, 0.12)))


@sound("money/coin", volume=0.4, variants=5)
def oneCoin(random):
    return mix((0, coin(random, random.uniform(0.92, 1.1)), 0.7), (0.06, coin(random, random.uniform(1.2, 1.35), 0.5), 0.5))


@sound("money/bill", volume=0.25, variants=5)
def oneBill(random):
    return bill(random, random.uniform(0.13, 0.18))


@sound("money/stack", volume=0.5, variants=4)
def stack(random):
    """A bundle of notes lands on its pile."""
    slap = low(noise(random, 0.12), 1600) * decay(0.12, 0.09, 0.001)
    return mix((0, level(slap, 0.12)), (0, thud(0.14, 150, 80), 0.35), (0.02, bill(random), 0.4))


@sound("money/throw", volume=0.4, variants=3)
def throw(random):
    """A bundle flies."""
    length = random.uniform(0.26, 0.34)
    return swept(noise(random, length), [(0, 700), (length * 0.5, 1900), (length, 900)], 0.5) * np.sin(np.pi * times(length) / length) ** 2


@sound("money/in", volume=0.5, variants=3)
def moneyIn(random):
    """Earned: three coins, upwards."""
    return mix(*[(i * 0.06, coin(random, pitch), 0.6) for i, pitch in enumerate((0.89, 1.0, 1.19))])


@sound("money/out", volume=0.45, variants=3)
def moneyOut(random):
    """Spent: the purse snaps, two coins go, downwards."""
    return mix((0, wood(random, 620, 0.06), 0.5), (0.04, coin(random, 1.0, 0.25), 0.45), (0.11, coin(random, 0.79, 0.25), 0.45))


@sound("money/register", volume=0.65)
def register(random):
    """The till: keys, drawer, bell."""
    drawer = band(noise(random, 0.25), 250, 1600) * glide([(0, 0), (0.05, 1), (0.25, 0.3)], 0.25)
    return mix((0, metal(random, 700, 0.1, 0.5), 0.5), (0.07, wood(random, 300, 0.12), 0.7), (0.12, bell(note("b6"), 1.0), 0.4), (0.12, level(drawer, 0.05)), (0.36, wood(random, 200, 0.18), 0.7), (0.37, coin(random), 0.25), (0.42, coin(random, 1.12), 0.2))


@sound("money/loan", volume=0.7)
def loan(random):
    """A pen signs, a stamp falls, notes are counted out."""
    pen = band(noise(random, 0.4), 2200, 6500) * np.abs(np.sin(2 * np.pi * 6 * times(0.4))) * glide([(0, 0), (0.05, 1), (0.35, 1), (0.4, 0)], 0.4)
    return mix((0, level(pen, 0.03)), (0.46, thud(0.2, 170, 80), 0.8), (0.46, wood(random, 260, 0.15), 0.6), *[(0.68 + i * 0.075, bill(random), 0.7) for i in range(5)])


@sound("money/pay_back", volume=0.6)
def payBack(random):
    """Notes over the counter, and the debt book is shut."""
    return mix(*[(i * 0.075, bill(random), 0.7) for i in range(4)], (0.38, low(noise(random, 0.2), 900) * decay(0.2, 0.14, 0.002), 0.25), (0.38, wood(random, 170, 0.2), 0.8), (0.45, mallet(note("g5"), 0.5), 0.12), (0.53, mallet(note("c6"), 0.5), 0.12))


@sound("money/bankrupt", volume=0.7)
def bankrupt(random):
    """An empty purse: one last coin rolls away and falls."""
    wobble = [(0.1 + at, coin(random, 0.95, 0.12), 0.35 * s) for at, s in zip(np.cumsum(0.16 * 0.87 ** np.arange(18)), np.linspace(1, 0.25, 18))]
    return room(mix((0, coin(random, 0.9), 0.6), *wobble, (1.35, plucked(note("e3"), 1.3, 0.6), 0.5), (1.55, plucked(note("d#3"), 1.5, 0.6), 0.5)), random, 0.7, 0.2)
