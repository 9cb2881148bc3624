"""Waves, noises, filters and rooms: what every sound is made of. A wave is a numpy array of samples."""
import numpy as np

RATE = 44100


def count(seconds):
    return max(1, int(round(seconds * RATE)))


def times(seconds):
    return np.arange(count(seconds)) / RATE


def silence(seconds):
    return np.zeros(count(seconds))


def glide(points, seconds):
    """A curve through (time, value) points, for pitches and volumes that move."""
    at, values = zip(*points)
    return np.interp(times(seconds), at, values)


# --- sources


def phase(hertz, seconds):
    """Turns made so far (not radians) by a wheel of this speed, which may be a curve."""
    if np.isscalar(hertz):
        return hertz * times(seconds)
    return np.cumsum(hertz) / RATE


def closed(hertz, seconds):
    """The nearest speed (or curve of speeds) that makes whole turns in this time, for loops."""
    total = np.mean(hertz) * seconds
    return hertz * (max(1, round(total)) / total)


def sine(hertz, seconds, start=0.0):
    return np.sin(2 * np.pi * (phase(hertz, seconds) + start))


def buzz(hertz, seconds, fall=1.0, top=9000):
    """All harmonics, each weaker by 1/n^fall, none above `top`: a reed, a string, a motor."""
    turns = phase(hertz, seconds)
    highest = np.max(hertz)
    out = np.zeros(len(turns))
    for n in range(1, max(2, int(top / highest) + 1)):
        out += np.sin(2 * np.pi * n * turns) / n**fall
    return out


def noise(random, seconds):
    return random.standard_normal(count(seconds))


def wander(random, seconds, speed, loop=False):
    """A slow random curve between 0 and 1 that turns about `speed` times a second; closes on itself for loops."""
    points = max(2, int(round(seconds * speed)))
    values = random.random(points)
    values = np.append(values, values[0] if loop else random.random())
    x = np.linspace(0, points, count(seconds), endpoint=False)
    i = x.astype(int)
    f = x - i
    f = f * f * (3 - 2 * f)
    return values[i] * (1 - f) + values[i + 1] * f


# --- envelopes


def decay(seconds, length, attack=0.002):
    """Rises in `attack` seconds and falls to 1/1000 in `length`."""
    t = times(seconds)
    return np.minimum(t / attack, 1) * np.exp(-6.9 * np.maximum(t - attack, 0) / length)


def fade(wave, start=0.003, end=0.02):
    """Eases in and out, so that nothing clicks."""
    wave = wave.copy()
    n = wave.shape[-1]
    a, b = min(count(start), n // 2), min(count(end), n // 2)
    wave[..., :a] *= 0.5 - 0.5 * np.cos(np.linspace(0, np.pi, a))
    wave[..., n - b :] *= 0.5 + 0.5 * np.cos(np.linspace(0, np.pi, b))
    return wave


def level(wave, rms=0.1):
    """The same wave at a known strength, so that parts can be weighed against each other."""
    return wave * (rms / (np.sqrt(np.mean(wave**2)) + 1e-12))


def peak(wave, to=1.0):
    return wave * (to / (np.max(np.abs(wave)) + 1e-12))


def drive(wave, amount):
    return np.tanh(wave * amount) / np.tanh(amount)


# --- mixing


def mix(*layers):
    """Layers are waves, or (start second, wave[, strength]); the result is as long as it must be."""
    rows = [layer if isinstance(layer, tuple) else (0, layer) for layer in layers]
    out = np.zeros(max(count(row[0]) * (row[0] > 0) + len(row[1]) for row in rows))
    for row in rows:
        add(out, row[0], row[1] * (row[2] if len(row) > 2 else 1))
    return out


def add(out, at, wave, loop=False):
    """Lays a wave into another at a time; in loops what sticks out at the end comes back at the start."""
    i = int(round(at * RATE))
    length = out.shape[-1]
    if not loop:
        n = min(wave.shape[-1], length - i)
        if n > 0:
            out[..., i : i + n] += wave[..., :n]
        return
    while wave.shape[-1]:
        i %= length
        n = min(wave.shape[-1], length - i)
        out[..., i : i + n] += wave[..., :n]
        wave, i = wave[..., n:], i + n


def stereo(wave, side=0.0):
    """Puts a sound on a place between left (-1) and right (1)."""
    angle = (side + 1) * np.pi / 4
    return np.stack([wave * np.cos(angle), wave * np.sin(angle)])


def scatter(random, seconds, rate, make, loop=False, density=None):
    """Small events at random times, `rate` a second; make(random) gives each. `density` (0..1) thins them over time."""
    out = silence(seconds)
    for at in np.sort(random.random(random.poisson(rate * seconds)) * seconds):
        if density is None or random.random() < density[min(int(at * RATE), len(density) - 1)]:
            add(out, at, make(random), loop)
    return out


# --- filters: applied in the frequency domain, so that a loop filtered with loop=True stays seamless


def handy(n):
    """The next length that a Fourier transform likes."""
    return min(odd << max(0, (-(-n // odd) - 1).bit_length()) for odd in (1, 3, 5, 9, 15))


def filtered(wave, response, loop=False):
    """`response` gives the (complex) gain for an array of frequencies."""
    length = wave.shape[-1]
    n = length if loop else handy(int(length * 1.02) + 4096)
    gain = response(np.maximum(np.fft.rfftfreq(n, 1 / RATE), 1e-3))
    return np.fft.irfft(np.fft.rfft(wave, n) * gain, n)[..., :length]


def blockwise(wave, gain, size, ring):
    """A filter that rings for so many samples, by its gain in transforms of `size`: so long parts of the wave, with what
    rings, stay in the processor's cache."""
    n, step = wave.shape[-1], size - ring
    out = np.zeros((*wave.shape[:-1], -(-n // step) * step + ring))
    for at in range(0, n, step):
        out[..., at : at + size] += np.fft.irfft(np.fft.rfft(wave[..., at : at + step], size) * gain, size)
    return out[..., : n + ring]


def _poles(s, order):
    result = np.ones_like(s)
    for k in range(order // 2):
        result = result * (s * s + 2 * np.sin(np.pi * (2 * k + 1) / (2 * order)) * s + 1)
    return result * (s + 1) if order % 2 else result


def low(wave, hertz, order=2, loop=False):
    return filtered(wave, lambda f: 1 / _poles(1j * f / hertz, order), loop)


def high(wave, hertz, order=2, loop=False):
    return filtered(wave, lambda f: 1 / _poles(hertz / (1j * f), order), loop)


def band(wave, lower, upper, order=2, loop=False):
    return filtered(wave, lambda f: 1 / (_poles(1j * f / upper, order) * _poles(lower / (1j * f), order)), loop)


def resonate(wave, tones, loop=False):
    """Bodies and mouths: (hertz, sharpness, strength) each let one band through."""

    def response(f):
        total = 0
        for hertz, sharpness, strength in tones:
            s = 1j * f / hertz
            total = total + strength * (s / sharpness) / (s * s + s / sharpness + 1)
        return total

    return filtered(wave, response, loop)


def moving(wave, gain, loop=False):
    """A filter that changes over time: gain(seconds, frequencies) -> strength of each frequency then."""
    size, hop = 1024, 256
    window = np.sqrt(0.5 - 0.5 * np.cos(2 * np.pi * np.arange(size) / size))
    frequencies = np.maximum(np.fft.rfftfreq(size, 1 / RATE), 1)
    n = len(wave)
    padded = np.concatenate([wave[-size:], wave, wave[:size]]) if loop and n > size else np.pad(wave, size)
    starts = np.arange(0, len(padded) - size, hop)
    frames = padded[starts[:, None] + np.arange(size)] * window
    middles = (starts - size / 2) / RATE
    gains = np.stack([gain(t % (n / RATE) if loop else t, frequencies) for t in middles])
    frames = np.fft.irfft(np.fft.rfft(frames) * gains, size) * window
    out = np.zeros(len(padded))
    for s, frame in zip(starts, frames):
        out[s : s + size] += frame
    return out[size : size + n] / 2


def swept(wave, points, width=0.6, loop=False):
    """A band (width in octaves) whose middle moves through (time, hertz) points."""
    at, hertz = zip(*points)
    logs = np.log2(hertz)

    def gain(t, f):
        return np.exp(-0.5 * ((np.log2(f) - np.interp(t, at, logs)) / width) ** 2)

    return moving(wave, gain, loop)


# --- everyday sounds


def struck(tones, seconds, attack=0.001):
    """Something solid that is hit: (hertz, strength, seconds until silent) for each of its tones."""
    hertz, strength, length = np.array([tone for tone in tones if tone[0] < RATE * 0.45]).T
    # The size of the blocks in which the tones are computed. Within a block, all samples of all tones are the result of
    # a single matrix product, which is fast.
    block = 256
    turn = (2j * np.pi * hertz - 6.9 / length) / RATE
    n = count(seconds)
    starts = np.exp(np.outer(np.arange(-(-n // block)) * block, turn)) * strength
    out = (starts @ np.exp(np.outer(turn, np.arange(block)))).imag.reshape(-1)[:n]
    return out * np.minimum(times(seconds) / attack, 1)


def wood(random, hertz, seconds=0.25, hardness=1.0):
    """A knock on timber: short dull tones and the tick of the blow."""
    tones = [(hertz * r * random.uniform(0.98, 1.02), s, seconds * l)
             for r, s, l in ((1, 1, 1), (1.58, 0.7, 0.7), (2.42, 0.45 * hardness, 0.5), (3.9, 0.3 * hardness, 0.3), (5.6, 0.15 * hardness, 0.2))]
    tick = band(noise(random, 0.03), 900, 5000) * decay(0.03, 0.012, 0.0005)
    return mix(struck(tones, seconds), (0, tick, 0.25 * hardness))


def metal(random, hertz, seconds=0.8, brightness=1.0):
    """A blow on iron: many tones that don't fit together, the high ones dying first."""
    ratios = (1, 1.51, 2.32, 2.76, 3.95, 5.04, 5.4, 7.1, 8.93, 10.8)
    tones = [(hertz * r * random.uniform(0.985, 1.015), brightness ** (i / 3) / (1 + 0.45 * i), seconds / (1 + 0.35 * i)) for i, r in enumerate(ratios)]
    tick = high(noise(random, 0.02), 2500) * decay(0.02, 0.01, 0.0003)
    return mix(struck(tones, seconds, 0.0006), (0, tick, 0.2 * brightness))


def bell(hertz, seconds=2.0, strength=1.0):
    """A cast bell, tuned as founders do: hum, prime, minor third, fifth, octave."""
    tones = [(0.5, 0.45, 1), (1, 0.7, 0.8), (1.003, 0.35, 0.75), (1.19, 0.5, 0.55), (1.5, 0.3, 0.45), (2, 0.8, 0.4), (2.51, 0.25, 0.25), (3.01, 0.3, 0.2), (4.2, 0.18, 0.12), (5.43, 0.1, 0.08)]
    return struck([(hertz * r, s * strength, seconds * l) for r, s, l in tones], seconds, 0.0015)


def bubble(random, hertz, rise=0.6):
    """A bubble of gas in liquid: a tone that climbs as it nears the surface."""
    length = min(0.25, 28 / hertz + 0.01)
    t = times(length)
    pitch = hertz * (1 + rise * t / length)
    return sine(pitch, length) * np.exp(-6 * t / length) * np.minimum(t / 0.002, 1) * random.uniform(0.3, 1)


def thud(seconds, start, end, length=None):
    """A heavy body or a drum: the tone falls as the skin settles."""
    t = times(seconds)
    return sine(end + (start - end) * np.exp(-t * 28), seconds) * decay(seconds, length or seconds, 0.002)


def earth(random, seconds, rate, size=1.0, loop=False, density=None):
    """Crumbling soil and gravel: many small dull knocks."""

    def grain(r):
        length = r.uniform(0.006, 0.03) * size
        hertz = r.uniform(350, 2600) / size
        return noise(r, length) * decay(length, length, 0.0008) * 0.5 * r.random() ** 2 + sine(hertz, length) * decay(length, length, 0.0008) * 0.6 * r.random() ** 2

    return low(scatter(random, seconds, rate, grain, loop, density), 3800 / size, 2, loop)


def room(wave, random, seconds=0.5, wet=0.2, bright=3500, loop=False, delay=0.008):
    """The place around a sound. In loops the echo of the end sounds under the start."""
    if wave.ndim == 2:
        return np.stack([room(channel, random, seconds, wet, bright, loop, delay) for channel in wave])
    echo = noise(random, seconds) * np.exp(-6.9 * times(seconds) / seconds)
    echo = band(echo, 180, bright, 1)
    echo = np.concatenate([np.zeros(count(delay)), echo / np.sqrt(np.sum(echo**2))])
    size = min(handy(len(wave) + len(echo)), 1 << (4 * len(echo)).bit_length())
    tail = blockwise(wave, np.fft.rfft(echo, size), size, len(echo)) * wet
    out = wave.copy() if loop else np.pad(wave, (0, len(echo)))
    add(out, 0, tail, loop)
    return out


def plucked(hertz, seconds, bright=1.0, place=0.13, stiffness=0.0002, damping=0.012):
    """A string pulled aside at `place` (part of its length) and let go."""
    n = np.arange(1, min(60, int(11000 / hertz)) + 1)
    tones = hertz * n * np.sqrt(1 + stiffness * n * n)
    strengths = np.sin(np.pi * n * place) / n ** (1.6 - 0.6 * bright)
    lengths = seconds / (1 + damping * n * n)
    return struck(list(zip(tones, strengths, lengths)), seconds, 0.0015)


def mallet(hertz, seconds=0.5, hardness=1.0):
    """A bar of wood or brass struck with a stick."""
    return struck([(hertz, 1, seconds), (hertz * 3.93, 0.28 * hardness, seconds * 0.35), (hertz * 9.2, 0.1 * hardness, seconds * 0.12)], seconds, 0.0012)


def note(name):
    """The pitch of "a4" or "f#5" in hertz."""
    step = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}[name[0]]
    step += name.count("#") - name[1:].count("b")
    return 440 * 2 ** ((step - 9) / 12 + int(name[-1]) - 4)


def coin(random, pitch=1.0, seconds=0.4):
    """Silver on wood."""
    tones = [(1975, 0.6, 1), (3120, 0.3, 0.7), (4630, 0.25, 0.5), (6240, 0.12, 0.3)]
    return struck([(hertz * pitch * random.uniform(0.99, 1.01), s, l * seconds) for hertz, s, l in tones], seconds)
