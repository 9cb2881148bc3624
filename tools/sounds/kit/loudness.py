"""How loud a sound is to people (ITU-R BS.1770), and the last step of every sound: levelling without clipping."""
import numpy as np

from .waves import blockwise, count

CEILING = 10 ** (-2 / 20)  # leaves headroom for the overshoot of lossy compression


def _weighting(size):
    """The ear's: a shelf for the head, no deep bass."""
    z = np.exp(-2j * np.pi * np.fft.rfftfreq(size))
    shelf = (1.5308412300503478 - 2.6509799951547297 * z + 1.1690790799215869 * z**2) / (1 - 1.6636551132560204 * z + 0.7125954280732254 * z**2)
    return shelf * (1 - 2 * z + z**2) / (1 - 1.9891696736297957 * z + 0.9891990357870394 * z**2)


BLOCK, RING = 1 << 15, 4096  # the number of samples after which the filter's response has died away
WEIGHTING = _weighting(BLOCK)


def _weighted(channels, loop):
    before = min(RING, channels.shape[1]) if loop else 0
    channels = np.concatenate([channels[:, channels.shape[1] - before :], channels], axis=1)
    return blockwise(channels, WEIGHTING, BLOCK, RING)[:, before : channels.shape[1]]


def _blocks(wave, loop):
    """Power in windows of 0.4 s, one every 0.1 s. Short sounds are measured with the silence around them."""
    channels = np.atleast_2d(wave)
    power = np.sum(_weighted(channels, loop) ** 2, axis=0)
    size, step = count(0.4), count(0.1)
    if loop:
        power = np.tile(power, int(np.ceil(size / len(power))) + 1)
    elif len(power) < size:
        power = np.pad(power, (0, size - len(power)))
    total = np.concatenate([[0], np.cumsum(power)])
    starts = np.arange(0, len(power) - size + 1, step)
    return (total[starts + size] - total[starts]) / size


def _lufs(power):
    return -0.691 + 10 * np.log10(power + 1e-12)


def loudest(wave, loop=False):
    """The loudest moment, in LUFS: what counts for effects."""
    return float(_lufs(np.max(_blocks(wave, loop))))


def overall(wave, loop=False):
    """The whole, pauses left out, in LUFS: what counts for music and ambience."""
    blocks = _blocks(wave, loop)
    blocks = blocks[_lufs(blocks) > -70]
    if not len(blocks):
        return -120.0
    blocks = blocks[_lufs(blocks) > _lufs(np.mean(blocks)) - 10]
    return float(_lufs(np.mean(blocks)))


def _lowest(values, size):
    """The lowest of each `size` neighbours, by prefix and suffix within blocks."""
    n = len(values) - size + 1
    rows = np.pad(values, (0, -len(values) % size), constant_values=1).reshape(-1, size)
    before = np.minimum.accumulate(rows, axis=1).reshape(-1)
    after = np.minimum.accumulate(rows[:, ::-1], axis=1)[:, ::-1].reshape(-1)
    return np.minimum(after[:n], before[size - 1 : size - 1 + n])


def _smooth(values, size):
    total = np.concatenate([[0], np.cumsum(values)])
    return (total[size:] - total[:-size]) / size


def limit(wave, loop=False, ceiling=CEILING):
    """Turns the volume down for a moment where a peak would clip."""
    loudest = np.max(np.abs(np.atleast_2d(wave)), axis=0)
    if np.max(loudest) <= ceiling:
        return wave
    reach = min(count(0.003), len(loudest) // 8)
    if reach < 2:
        return np.clip(wave, -ceiling, ceiling)
    gain = np.minimum(1, ceiling / np.maximum(loudest, ceiling))
    gain = _lowest(np.pad(gain, 2 * reach, mode="wrap" if loop else "edge"), 2 * reach + 1)
    return wave * _smooth(_smooth(gain, reach + 1), reach + 1)


def levelled(wave, target, measure, loop=False):
    """Several rounds where the limiter takes some loudness away again."""
    for _ in range(4):
        wave = wave * 10 ** ((target - measure(wave, loop)) / 20)
        limited = limit(wave, loop)
        if limited is wave:
            break
        wave = limited
    return wave
