#!/usr/bin/python3
"""Composes the game's sounds: each effect is a line of notes, each piece of music a few lines of a tune. What the
town sounds like by itself is made of voices and noise.

    ./compose.py [NAME...]     writes se/NAME.mp3 and bgm/NAME.mp3; needs Debian's lame and python3-numpy
"""
import io
import subprocess
import sys
import wave
from pathlib import Path

import numpy as np

RATE = 44100  # the mixer's own; others lose their end when they are converted
LOUDEST = 0.3  # the peak of an effect, so that a few fit over the music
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
    string = np.random.default_rng(int(hertz)).uniform(-1, 1, length)
    for _ in range(8):  # plucked with a finger, not with a nail
        string = 0.5 * (string + np.roll(string, 1))
    string -= np.mean(string)
    out = np.empty(0)
    while len(out) < total:
        out = np.concatenate([out, string])
        string = 0.996 * 0.5 * (string + np.roll(string, 1))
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
    soft = np.convolve(noise, np.hanning(56) / 28, "same")
    thump = np.sin(2 * np.pi * hertz * t * np.exp(-t * 2)) * np.exp(-t * 9)
    return (soft * 4 + thump) * np.exp(-t * 5)


def drop(hertz, seconds):
    """Something falls into a full pot."""
    t = np.arange(int(RATE * seconds)) / RATE
    rise = 2 * np.pi * np.cumsum(hertz * (1 + 1.6 * np.minimum(t / 0.09, 1) ** 2)) / RATE
    splash = np.convolve(np.random.default_rng(11).uniform(-1, 1, len(t)), np.hanning(16) / 8, "same")
    return np.sin(rise) * np.exp(-t * 22) + 0.35 * splash * np.exp(-t * 16)


def line(voice, notes, beat, ring=1.0):
    """Notes as "C4 E4:2 -": a length in beats may follow, - is a rest. They ring on into each other, for so many
    seconds."""
    parsed = [(n.split(":")[0], float(n.split(":")[1]) if ":" in n else 1.0) for n in notes.split()]
    out = np.zeros(int(RATE * (sum(b for _, b in parsed) * beat + ring)))
    at = 0.0
    for note, beats in parsed:
        if note != "-":
            sound = voice(pitch(note), beats * beat + (0 if voice is flute else ring))
            if voice is not flute:
                sound = sound * np.minimum(1, np.arange(len(sound))[::-1] / (ring * RATE)) ** 2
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
    soft = np.convolve(noise, np.hanning(34) / 17, "same")
    return soft * np.sin(np.linspace(0, np.pi, len(soft))) ** 2


# Of the town: what its animals, its shore and its trains say now and then.
AROUND = {
    "Cattle_bark": [throat([105, 140, 135, 125, 90], 1.6)],
    "Pig_squeal": [throat([95, 150, 80], 0.22, 0.8), rest(0.12), throat([90, 160, 75], 0.25, 0.8), rest(0.2),
                   throat([420, 760, 640, 380], 0.5, 0.2)],
    "Chicken_crowing": [throat([430, 620], 0.16), rest(0.05), throat([560, 720], 0.16), rest(0.05),
                        throat([600, 940, 900, 780, 480], 0.9)],
    "birds": [part for high in (2600, 3100, 2800, 3400, 2500, 3000)
              for part in (throat([high, high * 1.35, high], 0.09, parts=3), rest(0.07 + high % 400 / 1000))],
    "waves": [surf(4), surf(5)],
    "train": [line(flute, "A4:4 F4:6", 0.09)],
}

# What answers a touch. Many may come within a second: the game plays seven effects at once, and one that lasts longer
# than 0.3 s four times. So a whole harvest leaves room for the sound of the experience.
TOUCHES = {
    "harvest": (pluck, "E5 G5:2", 0.08), "plant": (knock, "G3 E3:2", 0.05),
    "building_down": (knock, "C3:3", 0.12), "field_click": (knock, "C4:2", 0.08),
    "drag_start": (knock, "E4:2", 0.06), "drag_building": (knock, "A3:2", 0.07),
    "build_confirm": (knock, "E3 G3:2", 0.1), "edit_mode": (pluck, "C5 G4:2", 0.08),
    "window_open": (knock, "F3 C4:2", 0.07), "panel_open": (pluck, "G4 D5:2", 0.05),
    "market_open": (bell, "C5 G5:2", 0.12), "item_bag": (knock, "C4 G4", 0.04),
    "collect": (bell, "D6 G6:2", 0.05), "toast": (bell, "E5:3", 0.08), "feed": (knock, "D4 D4 D4:2", 0.05),
    "coin": (bell, "E6 B6:2", 0.05), "exp": (bell, "A5", 0.05), "claw": (pluck, "G3 C4 G4:2", 0.05),
    "pot_in": (drop, "E4 B3 G4 D4:2", 0.07),
} | {f"pot_{i + 1}": (tap, note, 0.05) for i, note in enumerate("C5 D5 E5 G5 A5 C6 D6 E6".split())}

# What has been won, made or lost.
EVENTS = {
    "star_up": (bell, "C5 E5 G5 C6:3", 0.09), "reward": (bell, "G5 C6 E6:3", 0.1),
    "unlock_land": (pluck, "C4 E4 G4 C5:3", 0.1), "level_up": (bell, "C5 E5 G5 C6 G5 C6:4", 0.12),
    "task_done": (bell, "E5 A5:3", 0.11), "draw_result": (bell, "A4 C5 E5 A5:4", 0.14),
    "build_done": (pluck, "G4 C5 E5 G5:3", 0.1), "express": (bell, "A5 F5:3", 0.12),
    "buy": (bell, "B5 E6:3", 0.07), "pay_done": (bell, "C6 E6 G6:4", 0.09),
    "expand": (pluck, "C4 G4 C5 G5:3", 0.09), "explosion": (blast, "C3:4", 0.1),
    "dish_done": (bell, "C5 E5 G5 E5 C6:3", 0.08), "stage_lost": (flute, "E4:2 D4:2 C4:2 A3:5", 0.1),
}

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
    mixed = 0.55 * line(flute, tune, beat) + 0.8 * line(pluck, bass, beat)
    mixed[:len(mixed) - ends] += mixed[ends:]  # what still rings when it begins again
    return mixed[:ends]


def loudness(sound):
    """Of its loudest 0.4 s, in LUFS."""
    moment = int(RATE * 0.4)
    sound = np.pad(sound, (0, moment))
    z = np.exp(-2j * np.pi * np.fft.rfftfreq(len(sound), 1 / RATE) / 48000)
    ear = ((1.53512 - 2.69170 * z + 1.19839 * z ** 2) / (1 - 1.69066 * z + 0.73248 * z ** 2)
           * (1 - z) ** 2 / (1 - 1.99005 * z + 0.99007 * z ** 2))
    power = np.cumsum(np.fft.irfft(np.fft.rfft(sound) * ear, len(sound)) ** 2)
    return 10 * np.log10(np.max(power[moment:] - power[:-moment]) / moment) - 0.691


def levelled(sound, lufs):
    return sound * 10 ** ((lufs - loudness(sound)) / 20)


def held(sound):
    """With its peaks turned down."""
    reach = int(RATE * 0.004)
    around = np.lib.stride_tricks.sliding_window_view(np.pad(np.abs(sound), 2 * reach), 2 * reach + 1)
    turned = LOUDEST / np.maximum(np.max(around, axis=1), LOUDEST)
    return sound * np.convolve(turned, np.full(2 * reach + 1, 1 / (2 * reach + 1)), "valid")


def effect(sound, lufs):
    """Without the end that nobody hears, which would only take the place of another."""
    heard = np.nonzero(np.abs(sound) > np.max(np.abs(sound)) / 100)[0][-1] + 1
    sound = sound[:heard] * np.minimum(1, np.arange(heard)[::-1] / (0.01 * RATE))
    for _ in range(4):
        sound = held(levelled(sound, lufs))
    return sound


def write(sound, path, kbits):
    wav = io.BytesIO()
    with wave.open(wav, "wb") as out:
        out.setparams((1, 2, RATE, len(sound), "NONE", ""))
        out.writeframes((sound * 32767).astype("<i2").tobytes())
    path.parent.mkdir(exist_ok=True)
    subprocess.run(["lame", "--quiet", "--resample", str(RATE / 1000), "-b", str(kbits), "-", str(path)],
                   input=wav.getvalue(), check=True)


here = Path(__file__).parent
wanted = sys.argv[1:]
for kind, lufs, ring in ((TOUCHES, -22, 0.13), (EVENTS, -18, 1)):
    for name, (voice, notes, beat) in kind.items():
        if not wanted or name in wanted:
            write(effect(line(voice, notes, beat, ring), lufs), here / "se" / f"{name}.mp3", 64)
for name, parts in AROUND.items():
    if not wanted or name in wanted:
        write(effect(np.concatenate(parts), -24), here / "se" / f"{name}.mp3", 64)
for name in ("Cattle_bark", "Pig_squeal"):  # the testers' buttons play them as music, too
    (here / "bgm" / f"{name}.mp3").write_bytes((here / "se" / f"{name}.mp3").read_bytes())
for name, parts in MUSIC.items():
    if not wanted or name in wanted:
        write(levelled(music(*parts), -20), here / "bgm" / f"{name}.mp3", 80)
