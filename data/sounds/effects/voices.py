"""What people say, without words: a few syllables in each one's own voice, so that no language is missing."""
from kit import *

# The three formants of each vowel in hertz, for an adult man.
VOWELS = {"a": (730, 1090, 2440), "o": (500, 850, 2400), "u": (330, 870, 2240), "e": (530, 1840, 2480), "i": (300, 2250, 3000), "m": (260, 950, 2200)}


def mumble(random, pitch, size=1.0, pace=6.0, breath=0.05, rough=0.0, lively=1.0, vowels="aoeum", syllables=(3, 5)):
    """`size` is the length of the throat: a bear above 1, a child below. `pace` is syllables a second, `lively` how much it sings."""
    number = random.integers(syllables[0], syllables[1] + 1)
    lengths = random.uniform(0.75, 1.3, number) / pace
    lengths[-1] *= 1.5
    seconds = lengths.sum() + 0.05
    starts = np.concatenate([[0], np.cumsum(lengths)])

    melody = [(0, pitch)]
    loud = [(0, 0)]
    mouth = []
    last = ""
    for i, (at, length) in enumerate(zip(starts, lengths)):
        stress = 1 if i in (0, number - 2) else 0.75
        fall = 1 - 0.12 * i / number
        height = pitch * fall * (1 + lively * random.uniform(-0.12, 0.22) * stress)
        melody += [(at + length * 0.25, height), (at + length * 0.85, height * (1 - 0.06 * lively))]
        loud += [(at + length * 0.04, 0.12), (at + length * 0.3, stress), (at + length * 0.7, stress * 0.8), (at + length * 0.97, 0.1)]
        vowel = random.choice([v for v in vowels if v != last])
        last = vowel
        mouth += [(at, VOWELS["m"]), (at + length * 0.35, VOWELS[vowel]), (at + length * 0.8, VOWELS[vowel])]
    end = random.choice([0.82, 0.9, 1.15])  # factor for the final pitch of a statement, a remark or a question
    melody += [(seconds, melody[-1][1] * end)]
    loud += [(seconds, 0)]

    t = times(seconds)
    wobble = 1 + 0.012 * np.sin(2 * np.pi * 5.3 * t) + 0.012 * (wander(random, seconds, 28) - 0.5) + rough * 0.12 * (wander(random, seconds, 75) - 0.5)
    cords = buzz(glide(melody, seconds) * wobble, seconds, 1.1, 7500)
    cords = cords * (1 - 0.5 * rough * wander(random, seconds, 60))
    source = level(cords, 0.1) + breath * high(noise(random, seconds), 700)
    at, shapes = zip(*mouth)
    shapes = np.array(shapes) / size

    def gain(when, f):
        tones = [np.interp(when, at, shapes[:, i]) for i in range(3)]
        widths = (0.22, 0.17, 0.17)
        body = sum(s * np.exp(-0.5 * (np.log2(f / tone) / w) ** 2) for tone, s, w in zip(tones, (1, 0.75, 0.45), widths))
        return body + 0.12 * np.exp(-0.5 * (np.log2(f * size / 3700) / 0.25) ** 2) + 0.06 / (1 + (f / 900) ** 2)

    speech = moving(source, gain) * glide(loud, seconds)
    for start in starts[1:-1]:  # consonants between the syllables
        if random.random() < 0.45:
            tick = band(noise(random, 0.03), 1800, 5000) * decay(0.03, 0.025, 0.002)
            add(speech, max(0, start - 0.012), level(tick, 0.02 * np.max(np.abs(speech))))
    return speech


PEOPLE = {
    # the townspeople
    "mayor": dict(pitch=98, size=1.1, pace=4.6, rough=0.15, lively=1.5, vowels="aou"),
    "mayor2": dict(pitch=92, size=1.12, pace=4.3, rough=0.25, lively=1.4, vowels="aou"),
    "william": dict(pitch=138, size=0.98, pace=7.2, lively=0.6, vowels="eiam"),
    "jill": dict(pitch=228, size=0.84, pace=6.8, breath=0.08, lively=1.6, vowels="aei"),
    "tilda": dict(pitch=236, size=0.86, pace=8.2, breath=0.06, lively=1.8, vowels="aei"),
    "dravik": dict(pitch=84, size=1.16, pace=4.2, rough=0.6, lively=0.6, vowels="oum"),
    "selmo": dict(pitch=168, size=0.94, pace=7.6, lively=1.7, vowels="aeio"),
    "tarquil": dict(pitch=122, size=1.0, pace=5.2, breath=0.12, lively=1.0, vowels="eou"),
    "gundric": dict(pitch=76, size=1.2, pace=3.9, rough=0.4, lively=0.8, vowels="ou"),
    "zephan": dict(pitch=150, size=0.97, pace=6.2, breath=0.06, lively=2.0, vowels="aei"),
    "morrel": dict(pitch=110, size=1.06, pace=4.9, rough=0.8, breath=0.14, lively=0.9, vowels="aeo"),
    "miner": dict(pitch=95, size=1.08, pace=5.3, rough=0.7, lively=1.1, vowels="aou"),
    # characters who explain levels
    "fred": dict(pitch=126, size=1.02, pace=5.8, lively=1.2, vowels="aoe"),
    "edward": dict(pitch=112, size=1.05, pace=5.0, lively=0.7, vowels="eoa"),
    "barney": dict(pitch=104, size=1.12, pace=4.7, rough=0.3, lively=1.4, vowels="aou"),
    "zirozi": dict(pitch=186, size=0.9, pace=7.0, breath=0.1, lively=2.2, vowels="iea"),
    "dale": dict(pitch=132, size=1.0, pace=5.5, lively=1.0, vowels="aeu"),
    "boyd": dict(pitch=88, size=1.14, pace=4.4, rough=0.5, lively=0.7, vowels="oua"),
    "waterperson": dict(pitch=200, size=0.88, pace=5.6, breath=0.2, lively=1.3, vowels="uoi"),
    # voices for all characters without one of their own
    "man": dict(pitch=118, size=1.03, pace=5.6, lively=1.1),
    "woman": dict(pitch=208, size=0.86, pace=6.2, breath=0.07, lively=1.3, vowels="aeio"),
    "elder": dict(pitch=142, size=1.0, pace=4.5, rough=0.9, breath=0.18, lively=1.1, vowels="aeo"),
    "youngster": dict(pitch=262, size=0.78, pace=7.6, lively=1.8, vowels="aeio"),
}


def speaker(name, manner):
    @sound("voices/" + name, "voices", volume=0.5, variants=4)
    def speak(random):
        return mumble(random, **manner)


for person, manner in PEOPLE.items():
    speaker(person, manner)
