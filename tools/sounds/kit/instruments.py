"""The band. Each player gets (hertz, seconds, strength 0..1, random) and gives back a note."""
import numpy as np

from .waves import *

PLAYERS = {}


def player(gain):
    """`gain` makes all players equally loud when they play equally hard."""

    def add(make):
        PLAYERS[make.__name__] = lambda *note: gain * make(*note)
        return make

    return add


def _released(wave, seconds, release):
    """The finger comes down on the string when the note is over."""
    n = count(seconds)
    if n >= len(wave):
        return wave
    tail = count(release)
    wave = wave[: n + tail].copy()
    wave[n:] *= np.exp(-5 * np.arange(len(wave) - n) / tail)
    return fade(wave, 0, 0.01)


_strings = {}


def _kept(name, hertz, strength, random, make):
    """Strings ring alike each time, so a few takes of each pitch are kept."""
    key = (name, round(hertz, 2), round(strength * 4), int(random.integers(2)))
    if key not in _strings:
        _strings[key] = make(max(0.15, round(strength * 4) / 4))
    return _strings[key] * strength


# --- plucked and struck strings


@player(0.78)
def banjo(hertz, seconds, strength, random):
    def make(hard):
        string = plucked(hertz, 1.1 * (300 / hertz) ** 0.25, 0.75 + 0.35 * hard, 0.11, 0.00012, 0.01)
        skin = resonate(string, [(310, 2.2, 1), (780, 2, 0.9), (2100, 2, 0.7)])
        nail = band(noise(random, 0.012), 1500, 6000) * decay(0.012, 0.01, 0.0003)
        return level(string, 0.05) + level(skin, 0.07) + np.pad(nail * 0.03 * hard, (0, len(string) - len(nail)))

    return _released(_kept("banjo", hertz, strength, random, make), seconds * 1.6, 0.05)


@player(0.85)
def guitar(hertz, seconds, strength, random):
    def make(hard):
        string = plucked(hertz, 2.4 * (200 / hertz) ** 0.35, 0.3 + 0.4 * hard, 0.19, 0.00005, 0.02)
        box = resonate(string, [(105, 4, 0.8), (205, 4, 0.7), (390, 3, 0.4)])
        return level(string + 0.7 * box, 0.085)

    return _released(_kept("guitar", hertz, strength, random, make), seconds * 1.1, 0.08)


@player(0.52)
def bass(hertz, seconds, strength, random):
    def make(hard):
        string = plucked(hertz, 1.9, 0.1 + 0.3 * hard, 0.23, 0.00008, 0.05)
        thump = low(noise(random, 0.05), 300) * decay(0.05, 0.04, 0.002)
        return level(low(string, 1400, 1), 0.13) + np.pad(level(thump, 0.05) * hard, (0, len(string) - len(thump)))

    return _released(_kept("bass", hertz, strength, random, make), seconds * 0.92, 0.07)


@player(0.94)
def piano(hertz, seconds, strength, random):
    """An old upright in a saloon: of each key's three strings none agrees with the next."""

    def make(hard):
        length = 3.2 * (260 / hertz) ** 0.45
        n = np.arange(1, min(34, int(9000 / hertz)) + 1)
        stiff = n * np.sqrt(1 + 0.0004 * n * n)
        colour = np.abs(np.sin(np.pi * n * 0.12)) / n ** (1.55 - 0.45 * hard)
        tones = []
        for cents in (-8, 1, 9):
            tones += zip(hertz * 2 ** (cents / 1200) * stiff, colour, length / (1 + 0.035 * n * n))
        hammer = low(noise(random, 0.03), 1300) * decay(0.03, 0.025, 0.001)
        string = struck(tones, min(length, 2.6), 0.0015)
        return level(string, 0.07) + np.pad(level(hammer, 0.035) * hard, (0, len(string) - len(hammer)))

    return _released(_kept("piano", hertz, strength, random, make), seconds * 1.02, 0.09)


@player(1.91)
def chimes(hertz, seconds, strength, random):
    """Small bars of brass."""
    return _kept("chimes", hertz, strength, random, lambda hard: 0.22 * mallet(hertz, 1.4, 0.5 + hard))


# --- winds and bowed strings: one period of the wave is computed once, then read at the current pitch


_tables = {}
_airs = {}


def _air(random, length, lower, upper):
    """Breath and bow hair: a piece of noise that was filtered once."""
    key = (lower, upper)
    if key not in _airs:
        _airs[key] = band(noise(random, 12), lower, upper)
    n = count(length)
    start = random.integers(max(1, len(_airs[key]) - n))
    return np.resize(_airs[key][start : start + n], n)


def _table(hertz, colour):
    """One turn, soft and hard; colour(harmonic numbers, their hertz, hard) gives the strengths."""
    key = (colour.__code__, round(hertz, 2))
    if key not in _tables:
        _tables[key] = _drawn(hertz, colour)
    return _tables[key]


def _drawn(hertz, colour):
    n = np.arange(1, max(2, min(40, int(10000 / hertz))) + 1)
    turn = np.arange(2049) / 2048
    waves = np.sin(2 * np.pi * np.outer(n, turn))
    return [colour(n, n * hertz, hard) @ waves for hard in (0.0, 1.0)]


def _read(tables, turns, hard):
    at = (turns % 1) * 2048
    i = at.astype(int)
    f = at - i
    soft, sharp = (table[i] * (1 - f) + table[i + 1] * f for table in tables)
    return soft * (1 - hard) + sharp * hard


def _vibrato(random, seconds, speed, cents, delay):
    t = times(seconds)
    grown = np.clip((t - delay) / 0.35, 0, 1)
    return 2 ** (cents / 1200 * grown * np.sin(2 * np.pi * (speed * random.uniform(0.94, 1.06) * t + random.random())))


def _breath(seconds, attack, release, fall=0.15):
    t = times(seconds)
    rise = np.clip(t / attack, 0, 1)
    rise = rise * rise * (3 - 2 * rise)
    end = np.clip((seconds - t) / release, 0, 1)
    return rise * end * end * (3 - 2 * end) * (1 - fall * np.clip(t / max(seconds, 0.5), 0, 1))


def _humps(f, *humps):
    return 0.25 + sum(s * np.exp(-0.5 * (np.log2(f / hertz) / w) ** 2) for hertz, w, s in humps)


@player(1.88)
def fiddle(hertz, seconds, strength, random):
    length = seconds + 0.07
    body = lambda n, f, hard: _humps(f, (290, 0.2, 1), (470, 0.25, 0.9), (1050, 0.45, 0.6), (2500, 0.4, 0.55)) / n ** (1.35 - 0.3 * hard)
    tables = _table(hertz, body)
    scoop = 2 ** (-0.25 / 12 * np.exp(-times(length) * 45))
    turns = np.cumsum(hertz * scoop * _vibrato(random, length, 5.6, 17, 0.18)) / RATE
    bow = _breath(length, 0.045 + 0.03 * (1 - strength), 0.08)
    hiss = _air(random, length, 1800, 6000) * 0.006 * (0.4 + decay(length, 0.12, 0.01))
    return (0.115 * _read(tables, turns, 0.25 + 0.6 * strength * bow) + hiss) * bow * strength


@player(1.36)
def clarinet(hertz, seconds, strength, random):
    length = seconds + 0.05

    def colour(n, f, hard):
        odd = n % 2 == 1
        return np.where(odd, 1.0, 0.08 + 0.5 * np.clip((f - 1500) / 2500, 0, 1)) / n ** (1.75 - 0.55 * hard) / (1 + (f / 4200) ** 4)

    turns = np.cumsum(hertz * _vibrato(random, length, 4.9, 7, 0.3)) / RATE
    blow = _breath(length, 0.035, 0.06, 0.1)
    air = _air(random, length, 1000, 5000) * 0.0025
    return (0.16 * _read(_table(hertz, colour), turns, strength * blow * 0.9) + air) * blow * strength


@player(3.05)
def accordion(hertz, seconds, strength, random):
    """Two reeds a little apart, and one an octave below."""
    length = seconds + 0.05
    reed = lambda n, f, hard: _humps(f, (700, 0.8, 0.6), (1900, 0.6, 0.5)) / n ** (1.15 - 0.2 * hard) / (1 + (f / 5200) ** 3)
    bellows = _breath(length, 0.04, 0.07, 0.08) * (0.94 + 0.06 * wander(random, length, 5))
    tables, deep = _table(hertz, reed), _table(hertz / 2, reed)
    hard = 0.2 + 0.6 * strength * bellows
    t = times(length)
    apart = 2 ** (5 / 1200)
    voices = _read(tables, hertz * apart * t + random.random(), hard) + _read(tables, hertz / apart * t + random.random(), hard) + 0.35 * _read(deep, hertz / 2 * t, hard)
    return 0.055 * voices * bellows * strength


@player(3.05)
def harmonica(hertz, seconds, strength, random):
    length = seconds + 0.06
    reed = lambda n, f, hard: _humps(f, (1300, 0.6, 0.7), (3000, 0.5, 0.6)) / n ** (1.1 - 0.2 * hard) / (1 + (f / 5600) ** 3)
    bend = 2 ** (-0.5 / 12 * np.exp(-times(length) * 22))
    turns = np.cumsum(hertz * bend * _vibrato(random, length, 5.0, 9, 0.25)) / RATE
    grown = np.clip((times(length) - 0.25) / 0.4, 0, 1)
    hand = 1 - 0.22 * grown * (0.5 + 0.5 * np.sin(2 * np.pi * 5.0 * times(length)))
    blow = _breath(length, 0.05, 0.08)
    air = _air(random, length, 1500, 6000) * 0.004
    return (0.085 * _read(_table(hertz, reed), turns, 0.2 + 0.6 * strength * blow) + air) * blow * hand * strength


@player(1.68)
def whistle(hertz, seconds, strength, random):
    """Somebody who walks by, hands in pockets."""
    length = seconds + 0.05
    scoop = 2 ** (-0.6 / 12 * np.exp(-times(length) * 30))
    pitch = hertz * scoop * _vibrato(random, length, 5.8, 22, 0.15)
    blow = _breath(length, 0.04, 0.07)
    turns = np.cumsum(pitch) / RATE
    tone = np.sin(2 * np.pi * turns) + 0.04 * np.sin(4 * np.pi * turns)
    air = _air(random, length, hertz * 0.9, hertz * 1.1) * 0.02
    return (0.13 * tone + air) * blow * strength


@player(1.35)
def tuba(hertz, seconds, strength, random):
    length = seconds * 0.85 + 0.05
    horn = lambda n, f, hard: 1 / n ** (1.5 - 0.5 * hard) / (1 + (f / (500 + 700 * hard)) ** 3)
    blow = _breath(length, 0.03, 0.07, 0.3)
    return 0.2 * _read(_table(hertz, horn), hertz * times(length), strength * blow) * blow * strength


# --- drums have names instead of pitches

DRUMS = {
    "kick": lambda r: thud(0.28, 120, 52) * 0.45,
    "tap": lambda r: mix((0, band(noise(r, 0.09), 700, 6500) * decay(0.09, 0.08, 0.001), 0.15), (0, thud(0.08, 240, 170), 0.15)),
    "brush": lambda r: level(band(noise(r, 0.17), 900, 7000) * decay(0.17, 0.17, 0.012), 0.07),
    "sweep": lambda r: level(band(noise(r, 0.42), 1200, 6000) * np.sin(np.pi * times(0.42) / 0.42) ** 2, 0.025),
    "block": lambda r: wood(r, 880, 0.1, 0.8) * 0.22,
    "lowblock": lambda r: wood(r, 640, 0.11, 0.8) * 0.24,
    "tom": lambda r: thud(0.35, 150, 92) * 0.4,
}


def drum(name, strength, random):
    key = (name, int(random.integers(6)))
    if key not in _strings:
        _strings[key] = DRUMS[name](random)
    return _strings[key] * strength
