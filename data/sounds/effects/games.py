"""Auctions, the stock exchange, and the saloon's dice and cards."""
from kit import *


def gavel(random, strength=1.0):
    return mix((0, wood(random, 320, 0.2, 1.5), 1), (0, wood(random, 150, 0.28, 0.8), 0.8), (0, thud(0.15, 150, 80), 0.4)) * strength


@sound("auction/bid", volume=0.65, variants=3)
def bid(random):
    """A pawn steps onto the land, a coin pays for it."""
    return mix((0, wood(random, 400 * random.uniform(0.96, 1.04), 0.12, 1.1), 0.9), (0.07, coin(random), 0.35), (0.12, mallet(note("g5"), 0.4), 0.15))


@sound("auction/over_bid", volume=0.7, variants=3)
def over_bid(random):
    """Somebody offers more: the old pawn is knocked aside."""
    return mix((0, wood(random, 560, 0.07), 0.6), (0.06, wood(random, 330, 0.14, 1.3), 1), (0.13, coin(random, 1.05), 0.35), (0.17, mallet(note("c6"), 0.35), 0.15), (0.24, mallet(note("e6"), 0.4), 0.17))


@sound("auction/closed", volume=0.65)
def closed_(random):
    """Going, going, gone."""
    return room(mix((0, gavel(random), 0.6), (0.34, gavel(random), 0.7), (0.75, gavel(random), 1.1)), random, 0.8, 0.22, 2800)


@sound("auction/loop", loop=True, volume=0.35)
def auctionLoop(random):
    """The hand of the exchange runs round its dial: a clock with a heartbeat."""
    seconds = 4.0
    out = silence(seconds)
    for i in range(16):
        add(out, 0.03 + i * 0.25, 0.45 * mix(wood(random, 1250 if i % 2 else 980, 0.05), (0, metal(random, 2100, 0.05, 0.3), 0.25)), True)
    for i in range(4):
        add(out, 0.03 + i, 0.8 * thud(0.2, 105, 62), True)
        add(out, 0.25 + i, 0.55 * thud(0.2, 95, 58), True)
    return out


@sound("auction/placed", volume=0.55, variants=2)
def placed(random):
    """An offer is pinned to a plot."""
    return mix((0, band(noise(random, 0.09), 1200, 4500) * decay(0.09, 0.08, 0.01), 0.05), (0.05, wood(random, 440, 0.1, 1.2), 0.8))


@sound("auction/removed", volume=0.5)
def removed(random):
    return mix((0, wood(random, 500, 0.06), 0.5), (0.03, band(noise(random, 0.18), 900, 3500) * decay(0.18, 0.16, 0.02), 0.09))


@sound("auction/raised", volume=0.5, variants=2)
def raised(random):
    return mix((0, wood(random, 480, 0.06), 0.6), (0.03, mallet(note("e5"), 0.2), 0.25), (0.09, mallet(note("g5"), 0.3), 0.25))


@sound("auction/lowered", volume=0.5, variants=2)
def lowered(random):
    return mix((0, wood(random, 420, 0.06), 0.6), (0.03, mallet(note("g5"), 0.2), 0.25), (0.09, mallet(note("e5"), 0.3), 0.25))


@sound("auction/finished", volume=0.45)
def finished(random):
    """The exchange closes: its big bell, rung fast."""
    return room(mix(*[(i * 0.13, bell(note("e5"), 1.3), 0.35 * (1 - 0.04 * i)) for i in range(9)], (1.25, gavel(random), 0.8)), random, 1.0, 0.2, 3500)


@sound("auction/ring", volume=0.45)
def ring(random):
    """The auction's clock: its little hammer runs between two small bells."""
    return room(mix(*[(i * 0.055, bell(note("b5" if i % 2 else "a5"), 0.5, 0.6), 0.3 * (1 - 0.05 * i)) for i in range(16)]), random, 0.4, 0.12, 4500)


def bone(random, strength=1.0):
    """One die against leather or wood."""
    hertz = random.uniform(1500, 2500)
    return mix((0, struck([(hertz, 1, 0.035), (hertz * 1.6, 0.5, 0.02)], 0.04), 0.5), (0, wood(random, random.uniform(380, 560), 0.05, 0.8), 0.4)) * strength


@sound("games/dice_shake", volume=0.5, variants=4)
def dice_shake(random):
    out = silence(0.5)
    for at in np.append(0, random.uniform(0, 0.42, 16)):
        add(out, at, bone(random, random.uniform(0.25, 0.9)))
    return resonate(out, [(430, 3, 1), (1500, 2, 0.8)])


@sound("games/dice_roll", volume=0.65, variants=3)
def dice_roll(random):
    """The cup is turned over and five dice run out."""
    out = mix((0, wood(random, 170, 0.2), 0.9), (0, thud(0.15, 140, 70), 0.5), silence(1.3))
    for _ in range(5):
        at, gap = 0.1 + random.uniform(0, 0.08), random.uniform(0.09, 0.15)
        strength = 0.9
        while at < 1.05 and strength > 0.08:
            add(out, at, bone(random, strength))
            at, gap, strength = at + gap, gap * 0.82, strength * 0.78
    return out


@sound("games/dice_select", volume=0.5, variants=2)
def dice_select(random):
    return mix((0, bone(random)), (0.05, bone(random, 0.5)))


@sound("games/dice_scoop", volume=0.5)
def dice_scoop(random):
    return mix((0, level(band(noise(random, 0.3), 500, 2400) * np.sin(np.pi * times(0.3) / 0.3), 0.05)), *[(random.uniform(0.05, 0.35), bone(random, random.uniform(0.3, 0.8)), 1) for _ in range(7)])


@sound("games/win", volume=0.75)
def win(random):
    coins = [(0.1 + i * 0.04 + random.uniform(0, 0.02), coin(random, random.uniform(0.9, 1.2)), 0.2) for i in range(14)]
    return room(mix(*coins, *[(i * 0.08, plucked(note(name), 1.0, 1), 0.4) for i, name in enumerate(("c4", "e4", "g4", "c5", "e5"))]), random, 0.6, 0.15)


@sound("games/lose", volume=0.6)
def lose(random):
    """A clarinet shrugs."""

    def reed(start, end, length):
        pitch = glide([(0, start), (length, end)], length)
        turns = phase(pitch, length)
        return sum(np.sin(2 * np.pi * n * turns) / n**1.3 for n in (1, 3, 5, 7, 9)) * np.sin(np.pi * times(length) / length) ** 0.35

    return room(mix((0, reed(311, 305, 0.2), 0.3), (0.22, reed(277, 270, 0.2), 0.3), (0.44, reed(262, 196, 0.6), 0.3)), random, 0.5, 0.15)


@sound("games/card_flip", volume=0.5, variants=5)
def card_flip(random):
    length = random.uniform(0.11, 0.15)
    rub = band(noise(random, length), 1500, 6500) * glide([(0, 0), (length * 0.7, 1), (length, 0)], length)
    return mix((0, level(rub, 0.05)), (length * 0.8, low(high(noise(random, 0.04), 700), 4000) * decay(0.04, 0.03, 0.0005), 0.3), (length * 0.8, wood(random, 260, 0.07), 0.35))


@sound("games/cards_shuffle", volume=0.5)
def cards_shuffle(random):
    """Riffle and bridge."""
    riffle = [(0.5 * (i / 34) ** 0.9, high(noise(random, 0.012), 1500) * decay(0.012, 0.01, 0.0004), random.uniform(0.08, 0.16)) for i in range(34)]
    bridge = [(0.62 + i * 0.012, band(noise(random, 0.012), 1200, 5000) * decay(0.012, 0.01, 0.0004), 0.1) for i in range(26)]
    return mix(*riffle, *bridge, (0.98, wood(random, 300, 0.08), 0.5))


@sound("games/suspense", volume=0.5)
def suspense(random):
    """A drum roll that grows, and stops just before everybody knows."""
    length = 1.9
    out = silence(length + 0.2)
    at, hand = 0.0, 0
    while at < length:
        strength = 0.12 + 0.88 * (at / length) ** 1.6
        skin = thud(0.09, 210 if hand else 190, 120)
        wires = level(band(noise(random, 0.07), 1800, 6500) * decay(0.07, 0.05, 0.0008), 0.09)
        add(out, at, (0.5 * mix(skin, (0, wires, 1))) * strength * random.uniform(0.8, 1))
        at, hand = at + 0.047 * random.uniform(0.94, 1.06), 1 - hand
    return room(out, random, 0.4, 0.12)
