"""Reads tunes (data/sounds/music/*.tune) and lets the band play them. The notation is explained in data/sounds/README.md."""
import re
import zlib
from dataclasses import dataclass, field
from pathlib import Path

import numpy as np

from .accompany import PATTERNS, chordTones
from .instruments import PLAYERS, drum
from .waves import add, count, room, stereo

# The instruments' positions in the stereo field, from left (-1) to right (1).
SEATS = {"banjo": -0.5, "guitar": 0.5, "piano": 0.3, "fiddle": -0.2, "accordion": 0.25, "clarinet": 0.15, "harmonica": -0.1,
         "whistle": -0.25, "chimes": 0.55, "bass": 0.0, "tuba": -0.05, "drums": -0.15}
SHARPS = {"C": 0, "G": 1, "D": 2, "A": 3, "E": 4, "F": -1, "Bb": -2, "Eb": -3, "Ab": -4,
          "Am": 0, "Em": 1, "Bm": 2, "F#m": 3, "Dm": -1, "Gm": -2, "Cm": -3}
TONICS = {sharps: sharps * 7 % 12 for sharps in range(-4, 5)}  # the tonic of the major scale with this many sharps
STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


@dataclass
class Note:
    at: float  # start of the note in beats from the start of the part
    beats: float
    pitch: int  # number of the key; 60 is middle C


@dataclass
class Part:
    name: str
    chords: list = field(default_factory=list)  # tuples of (start beat, length in beats, chord symbol)
    lines: dict = field(default_factory=dict)
    beats: float = 0


class Tune:
    def __init__(self, name):
        self.name, self.loop, self.volume = name, True, 0.4
        self.tempo, self.beats, self.swing, self.key, self.wet = 100.0, 4, 0.5, "C", 0.16
        self.ending = False
        self.parts, self.plays = {}, []

    # --- parsing

    def notes(self, text, where):
        """Letters as in ABC: C, C c c' climb by octaves; ^ _ = alter; a number counts eighths; z rests; - ties; (3 three for two."""
        sharps = SHARPS[self.key]
        signed = {letter: 1 for letter in "FCGDAEB"[:max(0, sharps)]} | {letter: -1 for letter in "BEADGCF"[:max(0, -sharps)]}
        result, at, held = [], 0.0, None
        for number, bar in enumerate(text.strip().strip("|").split("|"), 1):
            altered, begun, left = {}, at, 0
            for token in re.finditer(r"\(3|\[([^\]]*)\](\d*/?\d*)|([\^_=]?)([A-Ga-gz])([,']*)(\d*/?\d*)(-?)|(\S)", bar):
                if token[0] == "(3":
                    left = 3
                    continue
                if token[8]:
                    raise ValueError(f"{where}, bar {number}: what is {token[8]!r}?")
                together = re.findall(r"([\^_=]?)([A-G])([,']*)", token[1], re.I) if token[1] else [token.group(3, 4, 5)]
                length = token[2] if token[1] else token[6]
                top, _, bottom = length.partition("/")
                beats = 0.5 * float(top or 1) / (float(bottom or 2) if "/" in length else 1)
                if left:
                    beats, left = beats * 2 / 3, left - 1
                for sign, letter, octave in together:
                    if letter == "z":
                        held = None
                        continue
                    step = letter.upper()
                    if sign:
                        altered[step] = {"^": 1, "_": -1, "=": 0}[sign]
                    pitch = 60 + STEPS[step] + altered.get(step, signed.get(step, 0)) + 12 * (letter.islower() + octave.count("'") - octave.count(","))
                    if held and held.pitch == pitch:
                        held.beats += beats
                    else:
                        result.append(Note(at, beats, pitch))
                held = result[-1] if token[7] else None
                at += beats
            if abs(at - begun - self.beats) > 0.01:
                raise ValueError(f"{where}, bar {number} has {at - begun:g} beats instead of {self.beats}")
        return result, at

    def read(self, file):
        part = None
        for number, line in enumerate(Path(file).read_text().splitlines(), 1):
            words = line.split()
            if not words or line.startswith("#"):
                continue
            where = f"{Path(file).name} line {number}"
            word, rest = words[0], " ".join(words[1:])
            if word in ("tempo", "swing", "volume", "wet"):
                setattr(self, word, float(rest))
            elif word == "metre":
                self.beats = int(rest.split("/")[0])
            elif word == "key":
                self.key = rest
            elif word == "once":
                self.loop = False
                self.ending = rest == "slowing"
            elif word == "part":
                part = self.parts[rest] = Part(rest)
            elif word == "play":
                self.plays.append((where, words[1], words[2:]))
            elif part and word == "chords":
                bars = rest.strip().strip("|").split("|")
                for i, bar in enumerate(bars):
                    symbols = bar.split()
                    for j, symbol in enumerate(symbols):
                        chordTones(symbol)
                        part.chords.append((i * self.beats + j * self.beats / len(symbols), self.beats / len(symbols), symbol))
                part.beats = len(bars) * self.beats
            elif part:
                part.lines[word], length = self.notes(rest, f"{where} ({word})")
                if length != part.beats:
                    raise ValueError(f"{where}: {word} has {length / self.beats:g} bars, its chords {part.beats / self.beats:g}")
            else:
                raise ValueError(f"{where}: what is {word!r}?")
        if not self.plays:
            raise ValueError(f"{file}: nobody plays")
        return self

    # --- playing

    def voices(self):
        """Everything that is played: (player, first beat, part, notes, strength, is it written out?), and the length in beats."""
        start, result = 0.0, []
        random = np.random.default_rng(zlib.crc32(self.name.encode()))
        for where, name, words in self.plays:
            part, up, loud = self.parts[name], 0, 1.0
            for word in words:
                if word.startswith("up="):
                    up = int(word[3:])
                elif word.startswith("loud="):
                    loud = float(word[5:])
                else:
                    who, _, what = word.partition(":")
                    what, _, strength = what.partition("*")
                    strength = float(strength or 1) * loud
                    if who not in PLAYERS and who != "drums":
                        raise ValueError(f"{where}: nobody plays the {who}")
                    line, _, manner = what.partition(".")
                    if line in part.lines:
                        notes = [Note(n.at, n.beats, n.pitch + up) for n in self.varied(part, line, manner, where)]
                        result.append((who, start, part, notes, 0.8 * strength, True))
                    elif line in PATTERNS:
                        notes = PATTERNS[line](part, self.beats, random)
                        if who != "drums":
                            notes = [(at, beats, pitch + up, s) for at, beats, pitch, s in notes]
                        result.append((who, start, part, notes, strength, False))
                    else:
                        raise ValueError(f"{where}: {name} has no line or pattern {line!r}")
            start += part.beats
        return result, start

    def varied(self, part, line, manner, where):
        """high, low: an octave away. under: a second voice, on the next note of the chord at least a third below."""
        notes = part.lines[line]
        if manner in ("high", "low"):
            return [Note(n.at, n.beats, n.pitch + (12 if manner == "high" else -12)) for n in notes]
        if manner == "under":
            result = []
            for n in notes:
                symbol = [s for at, _, s in part.chords if at <= n.at + 0.01][-1]
                tones = chordTones(symbol)[1]
                result.append(Note(n.at, n.beats, next(p for p in range(n.pitch - 3, 0, -1) if p % 12 in tones)))
            return result
        if manner:
            raise ValueError(f"{where}: there is no manner {manner!r}")
        return notes

    def clock(self, total):
        """Seconds at any beat: swing within the beat, and a slower end where the tune has one."""
        lengths = np.full(int(total) + 1, 60 / self.tempo)
        if self.ending:
            lengths[-1 - 2 * self.beats :] *= np.linspace(1.05, 1.6, 2 * self.beats + 1)
        starts = np.concatenate([[0], np.cumsum(lengths)])

        def seconds(beat):
            whole = min(int(beat + 1e-6), len(lengths) - 1)
            part = beat - whole
            part = part * 2 * self.swing if part < 0.5 else self.swing + (part - 0.5) * 2 * (1 - self.swing)
            return starts[whole] + part * lengths[whole]

        return seconds

    def perform(self, only=None):
        """The band without its room; `only` one player, for those who balance them."""
        voices, total = self.voices()
        seconds = self.clock(total)
        band = np.zeros((2, count(seconds(total) + (0 if self.loop else 2.8))))
        random = np.random.default_rng(zlib.crc32(self.name.encode()) + 1)
        for who, start, part, notes, strength, written in voices:
            if only and who != only:
                continue
            lag = random.uniform(-0.004, 0.006)
            for note in notes:
                at, beats, pitch, weight = (note.at, note.beats, note.pitch, 1) if written else note
                begin, end = seconds(start + at), seconds(start + at + beats)
                phrase = 0.86 + 0.14 * np.sin(np.pi * ((at / self.beats) % 4) / 4)
                accent = 1 if at % self.beats == 0 else 0.94 if at % 1 == 0 else 0.86
                loud = min(1.2, strength * weight * random.uniform(0.92, 1.04) * (phrase * accent if written else 1))
                moment = max(0, begin + lag + random.normal(0, 0.004))
                place = SEATS[who] * 0.8
                if who == "drums":
                    add(band, moment, stereo(drum(pitch, loud, random), place), self.loop)
                    continue
                if written and who in ("fiddle", "clarinet", "accordion") and beats >= 1 and random.random() < 0.14:
                    # A grace note, which briefly plays the next step of the scale.
                    step = next(p for p in (pitch + 1, pitch + 2) if (p - TONICS[SHARPS[self.key]]) % 12 in (0, 2, 4, 5, 7, 9, 11))
                    add(band, moment, stereo(PLAYERS[who](hertz(step), 0.05, loud * 0.75, random), place), self.loop)
                    moment += 0.055
                add(band, moment, stereo(PLAYERS[who](hertz(pitch), max(0.06, end - begin - 0.015), loud, random), place), self.loop)
        return band

    def render(self, random):
        return room(self.perform(), random, 1.1, self.wet, 4200, self.loop, 0.014)

    # --- checking

    def clashes(self):
        """Long notes that hurt: strange to their chord without stepping on, or a semitone apart from another line."""
        found = []
        for part in self.parts.values():
            for line, notes in part.lines.items():
                for note, after in zip(notes, notes[1:] + [None]):
                    tones = [chordTones(s)[1] for at, beats, s in part.chords if at <= note.at + 0.01 < at + beats][0]
                    stepsOn = after and 0 < abs(after.pitch - note.pitch) <= 2
                    if note.beats >= 1 and note.at % 1 == 0 and note.pitch % 12 not in tones and not stepsOn:
                        found.append(f"part {part.name}, {line}, bar {int(note.at // self.beats) + 1}: a strange note that stays")
        voices, _ = self.voices()
        written = [voice for voice in voices if voice[5]]
        for i, (who, start, part, notes, _, _) in enumerate(written):
            for other, otherStart, _, others, _, _ in written[i + 1 :]:
                if otherStart != start:
                    continue
                for a in notes:
                    for b in others:
                        both = min(a.at + a.beats, b.at + b.beats) - max(a.at, b.at)
                        if both >= 0.75 and abs(a.pitch - b.pitch) % 12 in (1, 11):
                            found.append(f"part {part.name}, bar {int(max(a.at, b.at) // self.beats) + 1}: {who} and {other} rub")
        return sorted(set(found))


def read(file):
    return Tune(Path(file).stem).read(file)
