"""What the band does behind a tune when only chords are written: rows of (beat, beats, pitch, strength)."""
import re

QUALITIES = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10), "maj7": (0, 4, 7, 11), "6": (0, 4, 7, 9),
             "m6": (0, 3, 7, 9), "dim": (0, 3, 6, 9), "aug": (0, 4, 8), "sus4": (0, 5, 7), "9": (0, 4, 7, 10, 2), "7b9": (0, 4, 7, 10, 1), "m7b5": (0, 3, 6, 10)}
PATTERNS = {}


def chordTones(symbol):
    """(root, tones, bass) of "Am7" or "G/B", as steps above c."""
    match = re.fullmatch(r"([A-G][b#]?)([^/]*)(?:/([A-G][b#]?))?", symbol)
    if not match or match[2] not in QUALITIES:
        raise ValueError(f"there is no chord {symbol!r}")
    step = lambda name: ({"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}[name[0]] + name.count("#") - name[1:].count("b")) % 12
    root = step(match[1])
    return root, [(root + interval) % 12 for interval in QUALITIES[match[2]]], step(match[3]) if match[3] else root


def near(tone, pitch):
    """The octave of a tone that lies nearest to a pitch."""
    return pitch + (tone - pitch + 6) % 12 - 6


def voicings(part, middle, size=3):
    """Each chord where the hand already is: the inversion that moves least."""
    before = [middle - 4, middle, middle + 4][:size]
    for at, beats, symbol in part.chords:
        tones = chordTones(symbol)[1]
        tones = tones if len(tones) <= size else [tones[1], tones[3 % len(tones)], tones[0], tones[2]][:size] if size < 4 else tones[:4]
        options = []
        for lowest in range(middle - 9, middle + 4):
            if lowest % 12 in tones:
                pitches = [lowest]
                while len(pitches) < len(tones):
                    pitches.append(next(p for p in range(pitches[-1] + 1, pitches[-1] + 13) if p % 12 in tones))
                options.append(pitches)
        best = min(options, key=lambda pitches: sum(abs(a - b) for a, b in zip(pitches, before)) + 0.3 * abs(sum(pitches) / len(pitches) - middle))
        before = best
        yield at, beats, symbol, best


def pattern(make):
    PATTERNS[make.__name__] = make
    return make


# --- basses


def _basses(part):
    for i, (at, beats, symbol) in enumerate(part.chords):
        root, tones, lowest = chordTones(symbol)
        following = chordTones(part.chords[(i + 1) % len(part.chords)][2])[2]
        yield at, beats, near(lowest, 40), near(tones[2], 38), near(following, 40), near(tones[1], 43)


@pattern
def two(part, metre, random):
    """Root and fifth."""
    notes = []
    for at, beats, root, fifth, following, _ in _basses(part):
        notes.append((at, 0.95, root, 0.75))
        if beats >= 4:
            notes.append((at + 2, 0.95, fifth, 0.65))
            if root != following and random.random() < 0.35:
                notes.append((at + 3, 0.9, following - 1 if following > root else following + 2, 0.55))
    return notes


@pattern
def walk(part, metre, random):
    notes = []
    for at, beats, root, fifth, following, third in _basses(part):
        steps = [root, third, fifth if fifth > root else fifth + 12, following + (1 if random.random() < 0.5 else -1)]
        for i in range(int(beats)):
            pitch = steps[-1] if i == beats - 1 and beats > 1 else steps[i % 3]
            notes.append((at + i, 0.95, pitch, 0.72 if i % 2 == 0 else 0.62))
    return notes


@pattern
def one(part, metre, random):
    """Only the first beat, left to ring: waltzes and quiet corners."""
    notes = []
    for i, (at, beats, root, fifth, _, _) in enumerate(_basses(part)):
        notes.append((at, min(beats, 3) * 0.95, fifth if i % 2 and part.chords[i][2] == part.chords[i - 1][2] else root, 0.72))
    return notes


@pattern
def habanera(part, metre, random):
    notes = []
    for at, beats, root, fifth, _, _ in _basses(part):
        notes.append((at, 1.3, root, 0.78))
        if beats >= 4:
            notes += [(at + 1.5, 0.45, fifth, 0.55), (at + 2, 0.9, root + 12 if root < 36 else fifth, 0.65), (at + 3, 0.9, fifth, 0.6)]
        elif beats >= 2:
            notes.append((at + 1.5, 0.45, fifth, 0.55))
    return notes


@pattern
def drive(part, metre, random):
    """Eighths that push."""
    notes = []
    for at, beats, root, fifth, following, _ in _basses(part):
        for i in range(int(beats * 2)):
            pitch = root if i % 4 != 3 else fifth
            notes.append((at + i / 2, 0.42, pitch, 0.74 if i % 4 == 0 else 0.5))
    return notes


# --- chords


def _off(part, middle, beats, strength, length=0.35):
    notes = []
    for at, long, _, pitches in voicings(part, middle):
        for beat in range(int(long)):
            if (at + beat) % beats[0] in beats[1]:
                for i, pitch in enumerate(pitches):
                    notes.append((at + beat + 0.006 * i, length, pitch, strength))
    return notes


@pattern
def vamp(part, metre, random):
    """Short chords on the second and fourth beat (in threes: the second and third)."""
    return _off(part, 60, (3, (1, 2)) if metre == 3 else (2, (1,)), 0.3)


@pattern
def stride(part, metre, random):
    """A piano's left hand: low octave, chord, low octave, chord."""
    notes = _off(part, 58, (3, (1, 2)) if metre == 3 else (2, (1,)), 0.32)
    for at, beats, root, fifth, _, _ in _basses(part):
        for beat, pitch in ((0, root), (2, fifth)) if beats >= 4 else ((0, root),):
            notes += [(at + beat, 0.7, pitch, 0.42), (at + beat, 0.7, pitch + 12, 0.36)]
    return notes


@pattern
def strum(part, metre, random):
    """Guitar: a low string, then down, now and then up."""
    notes = []
    for (at, beats, _, pitches), (_, _, root, fifth, _, _) in zip(voicings(part, 57, 4), _basses(part)):
        for beat in range(int(beats)):
            place = (at + beat) % metre
            if place == 0 or (metre == 4 and place == 2):
                notes.append((at + beat, 1.4, (root if place == 0 else fifth) + 12, 0.5))
                continue
            for i, pitch in enumerate(pitches):
                notes.append((at + beat + 0.022 * i, 0.7, pitch, 0.27 + 0.02 * i))
            if random.random() < 0.45:
                for i, pitch in enumerate(reversed(pitches[1:])):
                    notes.append((at + beat + 0.5 + 0.018 * i, 0.4, pitch, 0.17))
    return notes


def _picked(part, metre, random, orders, middle, strength, length, rate=2):
    notes = []
    for at, beats, _, pitches in voicings(part, middle, 4):
        strings = sorted(pitches) if len(pitches) > 3 else sorted(pitches) + [pitches[0] + 12]
        order = orders[int(random.integers(len(orders)))]
        for i in range(int(beats * rate)):
            string = order[i % len(order)]
            if string is not None:
                notes.append((at + i / rate, length, strings[string], strength * (1.15 if i % (2 * rate) == 0 else 0.9)))
    return notes


@pattern
def roll(part, metre, random):
    """Banjo: three fingers over four strings, so that the accents wander."""
    return _picked(part, metre, random, ((0, 2, 3, 1, 2, 3, 0, 3), (0, 1, 3, 0, 1, 3, 0, 1), (3, 2, 0, 3, 2, 0, 3, 1)), 62, 0.36, 0.6)


@pattern
def pick(part, metre, random):
    """Single strings with air between them."""
    return _picked(part, metre, random, ((0, None, 2, 3, 1, None, 3, 2), (0, None, 3, None, 1, 2, None, 3), (0, 1, 2, None, 3, None, 2, None)), 60, 0.38, 1.1)


@pattern
def harp(part, metre, random):
    """Up and down, slowly."""
    return _picked(part, metre, random, ((0, 1, 2, 3, 2, 1),) if metre == 3 else ((0, 1, 2, 3, 2, 1, 2, 1),), 64, 0.32, 1.2)


@pattern
def pad(part, metre, random):
    """Held softly; common notes are tied over."""
    notes, open_ = [], {}
    for at, beats, _, pitches in voicings(part, 60):
        for pitch in list(open_):
            if pitch not in pitches:
                begin = open_.pop(pitch)
                notes.append((begin, at - begin, pitch, 0.2))
        for pitch in pitches:
            if pitch in open_ and at - open_[pitch] >= 2 * metre:
                notes.append((open_[pitch], at - open_[pitch], pitch, 0.2))
                open_[pitch] = at
            open_.setdefault(pitch, at)
    return notes + [(begin, part.beats - begin, pitch, 0.2) for pitch, begin in open_.items()]


@pattern
def ring(part, metre, random):
    """Each chord struck once and left to sound: for endings."""
    return [(at + 0.03 * i, beats, pitch, 0.42) for at, beats, _, pitches in voicings(part, 60, 4) for i, pitch in enumerate(pitches)]


@pattern
def stabs(part, metre, random):
    """Short chords against the beat."""
    notes = []
    for at, beats, _, pitches in voicings(part, 62):
        for beat in (0.5, 1.5, 3) if beats >= 4 else (0.5, 1.5):
            notes += [(at + beat, 0.28, pitch, 0.3) for pitch in pitches]
    return notes


# --- drums: (beat, beats, name, strength)


def _beats(part, metre, random, rows, chance=0.0, extra=None):
    notes = []
    for bar in range(int(part.beats // metre)):
        for beat, name, strength in rows:
            notes.append((bar * metre + beat, 0.2, name, strength * random.uniform(0.85, 1.05)))
        if extra and random.random() < chance:
            notes += [(bar * metre + beat, 0.2, name, strength) for beat, name, strength in extra]
    return notes


@pattern
def soft(part, metre, random):
    """Brushes on a snare: round and round, with a tap on two and four."""
    if metre == 3:
        return _beats(part, metre, random, ((0, "kick", 0.4), (0, "sweep", 0.8), (1, "brush", 0.5), (2, "brush", 0.42)))
    return _beats(part, metre, random, ((0, "kick", 0.45), (0, "sweep", 0.9), (1, "brush", 0.75), (2, "sweep", 0.8), (2, "kick", 0.3), (3, "brush", 0.8)), 0.3, ((3.5, "brush", 0.35),))


@pattern
def shuffle(part, metre, random):
    """A train of brushes."""
    rows = [(i / 2, "brush", 0.62 if i % 4 == 2 else 0.26) for i in range(metre * 2)]
    return _beats(part, metre, random, rows + [(0, "kick", 0.55), (metre / 2, "kick", 0.45)], 0.25, ((metre - 0.25, "brush", 0.3),))


@pattern
def march(part, metre, random):
    return _beats(part, metre, random, ((0, "kick", 0.75), (1, "tap", 0.55), (2, "kick", 0.65), (3, "tap", 0.6), (3.5, "tap", 0.3)), 0.3, ((1.5, "tap", 0.25), (1.75, "tap", 0.25)))


@pattern
def clock(part, metre, random):
    """Time runs out."""
    return _beats(part, metre, random, [(i / 2, "block" if i % 2 == 0 else "lowblock", 0.6 if i % 4 == 0 else 0.35) for i in range(metre * 2)])


@pattern
def hit(part, metre, random):
    """With each chord, once."""
    return [(at, 0.2, name, 0.7) for at, _, _ in part.chords for name in ("kick", "brush")]


@pattern
def heart(part, metre, random):
    return _beats(part, metre, random, ((0, "tom", 0.6), (0.5, "tom", 0.4), (2, "tom", 0.55), (2.5, "tom", 0.35)))
