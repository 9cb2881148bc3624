"""The list of all sounds: recipes (functions under data/sounds/effects) and tunes (notes under data/sounds/music)."""
import hashlib
import importlib.util
import subprocess
import zlib
from dataclasses import dataclass
from pathlib import Path
from typing import Callable

import numpy as np

from . import loudness, waves

GROUPS = ("effects", "interface", "voices", "ambience", "music")


@dataclass
class Sound:
    name: str
    make: Callable
    group: str
    loop: bool
    volume: float
    variants: int
    stamp: str = ""

    def files(self):
        if self.variants == 1:
            return [self.name + ".ogg"]
        return [f"{self.name}_{i + 1}.ogg" for i in range(self.variants)]

    def render(self, variant):
        """The finished wave: one row for mono, two for stereo."""
        random = np.random.default_rng(zlib.crc32(f"{self.name}/{variant}".encode()))
        wave = self.make(random)
        if self.loop:
            wave = wave - np.mean(wave, axis=-1, keepdims=True)
        else:
            wave = trimmed(waves.high(wave, 30, 1))  # removes frequencies that no speaker can reproduce
            wave = waves.fade(wave, 0.0005, 0.03 if wave.ndim == 1 else 0.8)
        measure = loudness.overall if self.group in ("music", "ambience") else loudness.loudest
        return loudness.levelled(wave, -18, measure, self.loop)


_found = []


def sound(name, group="effects", loop=False, volume=1.0, variants=1):
    """Marks a function as the recipe of a sound. It gets a random generator and returns a wave of any strength."""
    if group not in GROUPS:
        raise ValueError(f"{name}: there is no group {group}")

    def add(make):
        _found.append(Sound(name, make, group, loop, volume, variants))
        return make

    return add


def trimmed(wave):
    """Without the silence at its end."""
    loud = np.max(np.abs(np.atleast_2d(wave)), axis=0)
    heard = np.nonzero(loud > np.max(loud) * 0.0015)[0]
    return wave[..., : heard[-1] + 1] if len(heard) else wave


def encode(wave, file):
    """Writes Ogg Vorbis through sox, under another name first: a stopped build leaves no half file."""
    channels = np.atleast_2d(wave)
    file.parent.mkdir(parents=True, exist_ok=True)
    part = file.with_suffix(".part.ogg")
    command = ["sox", "-D", "-t", "f32", "-r", str(waves.RATE), "-c", str(len(channels)), "-", "-C", "5", str(part)]
    subprocess.run(command, input=channels.T.astype("<f4").tobytes(), check=True)
    part.replace(file)


def _stamp(*files):
    digest = hashlib.sha256()
    for file in files:
        digest.update(Path(file).read_bytes())
    return digest.hexdigest()[:16]


def load(folder):
    """Reads all recipes and tunes. A sound's stamp changes when its own file or the kit does."""
    from . import tune

    kit = sorted(Path(__file__).parent.glob("*.py"))
    instruments = [file for file in kit if file.stem in ("instruments", "tune")]
    _found.clear()
    for file in sorted(Path(folder, "effects").glob("*.py")):
        before = len(_found)
        spec = importlib.util.spec_from_file_location("recipes_" + file.stem, file)
        spec.loader.exec_module(importlib.util.module_from_spec(spec))
        for found in _found[before:]:
            found.stamp = _stamp(file, *(f for f in kit if f not in instruments))
    for file in sorted(Path(folder, "music").glob("*.tune")):
        piece = tune.read(file)
        _found.append(Sound("music/" + file.stem, piece.render, "music", piece.loop, piece.volume, 1, _stamp(file, *kit)))
    names = [found.name for found in _found]
    twice = {name for name in names if names.count(name) > 1}
    if twice:
        raise ValueError("two sounds have the same name: " + ", ".join(sorted(twice)))
    return list(_found)
