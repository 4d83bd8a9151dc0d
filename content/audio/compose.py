#!/usr/bin/python3
"""Composes the game's sounds: each effect is a line of notes, each piece of music a few lines of a tune. What the
town sounds like by itself is made of voices and noise.

    ./compose.py [NAME...]     writes se/NAME.mp3 and bgm/NAME.mp3; needs Debian's lame and python3-numpy
"""
import subprocess
import sys
from pathlib import Path

import numpy as np

RATE = 32000
SCALE = {name: i for i, name in enumerate("C C# D D# E F F# G G# A A# B".split())}


def pitch(note):
    """Hertz of a note such as A4 or C#5."""
    return 440 * 2 ** ((SCALE[note[:-1]] - 9) / 12 + int(note[-1]) - 4)


def bell(hertz, seconds):
    t = np.arange(int(RATE * seconds)) / RATE
    parts = ((1, 1, 4), (2, 0.4, 7), (3, 0.2, 10), (4.2, 0.1, 16))
    return sum(v * np.sin(2 * np.pi * hertz * k * t) * np.exp(-t * d) for k, v, d in parts)


def pluck(hertz, seconds):
    """A string: noise that runs round and is smoothed."""
    length, total = int(RATE / hertz), int(RATE * seconds)
    wave = np.random.default_rng(int(hertz)).uniform(-1, 1, length)
    out = np.empty(0)
    while len(out) < total:
        out = np.concatenate([out, wave])
        wave = 0.996 * 0.5 * (wave + np.roll(wave, 1))
    return out[:total]


def flute(hertz, seconds):
    t = np.arange(int(RATE * seconds)) / RATE
    swing = hertz * (t + 0.0006 * np.sin(2 * np.pi * 5 * t))
    tone = np.sin(2 * np.pi * swing) + 0.25 * np.sin(4 * np.pi * swing)
    return tone * np.minimum(1, t / 0.05) * np.minimum(1, (seconds - t) / 0.08)


def knock(hertz, seconds):
    t = np.arange(int(RATE * seconds)) / RATE
    noise = np.random.default_rng(7).uniform(-1, 1, len(t))
    return (np.sin(2 * np.pi * hertz * t * np.exp(-t * 3)) + 0.3 * noise * np.exp(-t * 60)) * np.exp(-t * 14)


def tap(hertz, seconds):
    """A spoon at a bowl, too short to be in the way of the next one."""
    t = np.arange(int(RATE * min(seconds, 0.24))) / RATE
    return (np.sin(2 * np.pi * hertz * t) + 0.3 * np.sin(2 * np.pi * hertz * 2.76 * t)) * np.exp(-t * 20)


def blast(hertz, seconds):
    """Something heavy bursts."""
    t = np.arange(int(RATE * seconds)) / RATE
    noise = np.random.default_rng(9).uniform(-1, 1, len(t))
    soft = np.convolve(noise, np.hanning(40) / 20, "same")
    return (soft * 2.2 + np.sin(2 * np.pi * hertz * t * np.exp(-t * 2))) * np.exp(-t * 5)


def drop(hertz, seconds):
    """Something falls into a full pot."""
    t = np.arange(int(RATE * seconds)) / RATE
    rise = 2 * np.pi * np.cumsum(hertz * (1 + 1.6 * np.minimum(t / 0.09, 1) ** 2)) / RATE
    splash = np.convolve(np.random.default_rng(11).uniform(-1, 1, len(t)), np.hanning(12) / 6, "same")
    return np.sin(rise) * np.exp(-t * 22) + 0.35 * splash * np.exp(-t * 16)


def line(voice, notes, beat):
    """Notes as "C4 E4:2 -": a length in beats may follow, - is a rest. They ring on into each other."""
    parsed = [(n.split(":")[0], float(n.split(":")[1]) if ":" in n else 1.0) for n in notes.split()]
    out = np.zeros(int(RATE * (sum(b for _, b in parsed) * beat + 1.2)))
    at = 0.0
    for note, beats in parsed:
        if note != "-":
            ring = beats * beat + (0 if voice is flute else 1.0)
            sound = voice(pitch(note), ring)
            start = int(at * RATE)
            out[start:start + len(sound)] += sound[:len(out) - start]
        at += beats * beat
    return out


def throat(pitches, seconds, breath=0.0, parts=14):
    """An animal's voice, whose pitch goes through these hertz."""
    t = np.arange(int(RATE * seconds)) / RATE
    hertz = np.interp(t, np.linspace(0, seconds, len(pitches)), pitches)
    turns = 2 * np.pi * np.cumsum(hertz) / RATE
    tone = sum(np.sin(k * turns) / k for k in range(1, parts))
    tone += breath * np.random.default_rng(3).uniform(-1, 1, len(t))
    return tone * np.minimum(1, t / 0.03) * np.minimum(1, (seconds - t) / 0.1)


def rest(seconds):
    return np.zeros(int(RATE * seconds))


def surf(seconds):
    """A wave that comes in and runs back."""
    noise = np.random.default_rng(5).uniform(-1, 1, int(RATE * seconds))
    soft = np.convolve(noise, np.hanning(24) / 12, "same")
    return soft * np.sin(np.linspace(0, np.pi, len(soft))) ** 2


# Of the town: what its animals and its shore say now and then.
AROUND = {
    "Cattle_bark": [throat([105, 140, 135, 125, 90], 1.6)],
    "Pig_squeal": [throat([95, 150, 80], 0.22, 0.8), rest(0.12), throat([90, 160, 75], 0.25, 0.8), rest(0.2),
                   throat([420, 760, 640, 380], 0.5, 0.2)],
    "Chicken_crowing": [throat([430, 620], 0.16), rest(0.05), throat([560, 720], 0.16), rest(0.05),
                        throat([600, 940, 900, 780, 480], 0.9)],
    "birds": [part for high in (2600, 3100, 2800, 3400, 2500, 3000)
              for part in (throat([high, high * 1.35, high], 0.09, parts=3), rest(0.07 + high % 400 / 1000))],
    "waves": [surf(4), surf(5)],
}

EFFECTS = {
    "star_up": (bell, "C5 E5 G5 C6:3", 0.09), "reward": (bell, "G5 C6 E6:3", 0.1),
    "market_open": (bell, "C5 G5:2", 0.12), "unlock_land": (pluck, "C4 E4 G4 C5:3", 0.1),
    "harvest": (pluck, "E5 G5:2", 0.07), "plant": (knock, "G3 E3:2", 0.09),
    "level_up": (bell, "C5 E5 G5 C6 G5 C6:4", 0.12), "task_done": (bell, "E5 A5:3", 0.11),
    "building_down": (knock, "C3:3", 0.12), "field_click": (knock, "C4:2", 0.08),
    "draw_result": (bell, "A4 C5 E5 A5:4", 0.14), "drag_start": (knock, "E4:2", 0.06),
    "build_done": (pluck, "G4 C5 E5 G5:3", 0.1), "express": (bell, "A5 F5:3", 0.12),
    "build_confirm": (knock, "E3 G3:2", 0.1), "drag_building": (knock, "A3:2", 0.07),
    "edit_mode": (pluck, "C5 G4:2", 0.08), "panel_open": (pluck, "G4 D5:2", 0.05),
    "window_open": (pluck, "C5 E5:2", 0.05), "item_bag": (knock, "C4 G4:2", 0.06),
    "collect": (bell, "D6 G6:2", 0.05), "toast": (bell, "E5:3", 0.08), "feed": (knock, "D4 D4 D4:2", 0.09),
    "buy": (bell, "B5 E6:3", 0.07), "pay_done": (bell, "C6 E6 G6:4", 0.09),
    "train": (flute, "A4:4 F4:6", 0.09), "coin": (bell, "E6 B6:2", 0.05),
    "expand": (pluck, "C4 G4 C5 G5:3", 0.09), "exp": (bell, "G5 A5:2", 0.06),
    "explosion": (blast, "C2:4", 0.1), "claw": (pluck, "G3 C4 G4:2", 0.05),
    "pot_in": (drop, "E4 B3 G4 D4:2", 0.07), "dish_done": (bell, "C5 E5 G5 E5 C6:3", 0.08),
    "stage_lost": (flute, "E4:2 D4:2 C4:2 A3:5", 0.1),
} | {f"pot_{i + 1}": (tap, note, 0.05) for i, note in enumerate("C5 D5 E5 G5 A5 C6 D6 E6".split())}

# A tune over plucked chords; each voice as long as the other.
MUSIC = {
    "bgm_login": (0.42, "E5 G5 A5:2 G5 E5 D5:2 C5 D5 E5:2 G5 E5 D5:2 E5 G5 A5:2 C6 A5 G5:2 E5 D5 C5:2 D5 E5 C5:2 "
                        "A5 C6 D6:2 C6 A5 G5:2 E5 G5 A5:2 G5 E5 D5:2 C5 D5 E5:2 A5 G5 E5:2 D5 E5 G5:2 E5 D5 C5:2",
                  "C3 G3 E3 G3 A2 E3 C3 E3 F2 C3 A2 C3 G2 D3 B2 D3"),
    "bgm_cauldron": (0.3, "A4 C5 E5 C5 D5 E5 A4:2 G4 A4 C5 D5 E5 D5 C5:2 A4 C5 E5 G5 E5 D5 C5:2 D5 C5 A4 G4 A4:4",
                     "A2 E3 A3 E3 G2 D3 G3 D3 F2 C3 F3 C3 E2 B2 E3 B2"),
    "bgm_mine": (0.36, "D5 F5 A5:2 G5 F5 D5:2 C5 D5 F5:2 D5 C5 A4:2 D5 F5 A5:2 C6 A5 G5:2 F5 D5 C5:2 D5:4",
                 "D3 A3 F3 A3 C3 G3 E3 G3 A#2 F3 D3 F3 A2 E3 C3 E3"),
    "bgm_grab": (0.24, "G4 B4 D5 B4 G5:2 D5:2 E5 D5 B4 G4 A4:2 D4:2 G4 B4 D5 B4 G5:2 A5:2 G5 E5 D5 B4 A4:2 G4:2 "
                       "C5 E5 G5 E5 C6:2 G5:2 B4 D5 G5 D5 B5:2 G5:2 A4 C5 E5 C5 D5:2 F#5:2 G5 D5 B4 D5 G4:4",
                 "G2 D3 B3 D3 G2 D3 B3 D3 C3 G3 E3 G3 D3 A3 F#3 A3"),
}


def music(beat, tune, chords):
    length = sum(float(n.split(":")[1]) if ":" in n else 1 for n in tune.split())
    bass = " ".join((chords.split() * 20)[:int(length)])
    ends = int(RATE * length * beat)
    mixed = 0.55 * line(flute, tune, beat)[:ends] + 0.8 * line(pluck, bass, beat)[:ends]
    return np.tile(mixed, 2)


def write(sound, path, rate):
    sound = sound / np.max(np.abs(sound)) * 0.7
    pcm = (sound * 32767).astype("<i2").tobytes()
    path.parent.mkdir(exist_ok=True)
    subprocess.run(["lame", "--quiet", "-r", "-s", str(RATE / 1000), "-m", "m", "--bitwidth", "16", "-b", str(rate),
                    "-", str(path)], input=pcm, check=True)


here = Path(__file__).parent
wanted = sys.argv[1:]
for name, (voice, notes, beat) in EFFECTS.items():
    if not wanted or name in wanted:
        write(np.trim_zeros(line(voice, notes, beat), "b"), here / "se" / f"{name}.mp3", 48)
for name, parts in AROUND.items():
    if not wanted or name in wanted:
        write(np.concatenate(parts), here / "se" / f"{name}.mp3", 48)
for name in ("Cattle_bark", "Pig_squeal"):  # the testers' buttons play them as music, too
    if not wanted or name in wanted:
        write(np.concatenate(AROUND[name]), here / "bgm" / f"{name}.mp3", 48)
for name, parts in MUSIC.items():
    if not wanted or name in wanted:
        write(music(*parts), here / "bgm" / f"{name}.mp3", 64)
