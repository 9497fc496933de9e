"""Composes the music: the lobby track, the match track and the jingle that opens a match.

    python3 music.py [lobby] [match] [jingle]

The notes are written down here, saved as MIDI and played by fluidsynth, one instrument
at a time. Kick, snare, sub bass and the saw brass are built from scratch and laid beneath,
which gives the old General MIDI sounds the weight of today's records. One tune runs
through all three pieces: long-long-short, long-long-short, like a dribble."""
import os
import re
import sys
from concurrent.futures import ProcessPoolExecutor

import numpy as np
from scipy import signal

import crowd
from effects import blast, swish
from studio import (RATE, WORK, add, band, bell_eq, clock, finish, hall, hall_echo, limit, loudness, modes, play, push, save,
                    squeeze, warm, write_midi)

STEP = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


# --- Writing notes down ------------------------------------------------------------------

def pitch(name):
    note, sign, octave = re.fullmatch(r"([A-G])([b#]?)(-?\d)", name).groups()
    return 12 * (int(octave) + 1) + STEP[note] + {"b": -1, "#": 1, "": 0}[sign]


def line(text, force=100, short=0.92):
    """'G4/3 Bb4+D5/3 ./2': pitches and their lengths in sixteenths; a dot rests, ! accents."""
    notes, at = [], 0.0
    for word in text.replace("|", " ").split():
        what, length = word.split("/")
        length = int(length) / 4
        if what != ".":
            loud = force + (14 if "!" in what else 0)
            notes += [(at, pitch(p), length * short, loud) for p in what.strip("!").split("+")]
        at += length
    return notes


def grid(text, drum, force=100):
    """'X..x..o.': one sign a sixteenth; X accent, x beat, o ghost."""
    loud = {"X": 1.16, "x": 0.92, "o": 0.5}
    return [(k / 4, drum, 0.2, force * loud[c]) for k, c in enumerate(text.replace(" ", "").replace("|", "")) if c in loud]


def moved(notes, up=0, louder=0, later=0):
    return [(b + later, p + up, n, v + louder) for b, p, n, v in notes]


class Song:
    """Parts on a timeline of bars. Players are human: a little late, never twice as loud."""

    def __init__(self, bpm, bars, swing=0.0, seed=1):
        self.bpm, self.bars, self.swing = bpm, bars, swing
        self.seconds = bars * 240 / bpm
        self.parts, self.rng = {}, np.random.default_rng(seed)

    def part(self, name, program):
        self.parts[name] = (program, [])

    def put(self, name, bar, notes, times=1, every=1, loose=0.012):
        for k in range(times):
            for b, p, n, v in notes:
                sixteenth = round(b * 4)
                b = 4 * (bar + k * every) + b + (self.swing if sixteenth % 2 else 0)
                b = max(0, b + self.rng.normal(0, loose) * (0.3 if sixteenth % 4 == 0 else 1))
                self.parts[name][1].append((b, p, n, float(np.clip(v + self.rng.normal(0, 4), 1, 127))))

    def beats(self, name, drum=None):
        """Where a part plays, in seconds, with its force from 0 to 1."""
        return [(b * 60 / self.bpm, v / 127, p, n * 60 / self.bpm) for b, p, n, v in self.parts[name][1] if drum is None or p in drum]

    def breath(self, notes):
        """Bends of somebody who blows or bows: each note is reached from just below, and a
        long one begins to tremble."""
        bends = []
        for b, _, n, v in sorted(notes):
            fall = self.rng.uniform(0.1, 0.3) * (v / 127) ** 2
            bends += [(b + k * 0.02, -fall * (1 - k / 6)) for k in range(7)]
            long = n - 0.55
            bends += [(b + 0.55 + k * 0.03, 0.075 * min(1, k / 14) * np.sin(2 * np.pi * 5.5 * k * 0.03 * 60 / self.bpm)) for k in range(int(long / 0.03))]
        return bends

    def score(self):
        return {k: (p, n, self.breath(n)) if k in ("trumpet", "sax", "seconds", "horns", "cello") else (p, n) for k, (p, n) in self.parts.items()}

    def render(self, tail=3.0):
        stems = play(self.score(), self.bpm, self.seconds + tail)
        return {k: self.fold(x) for k, x in stems.items()}

    def fold(self, x):
        """What rings on after the last bar sounds under the first one."""
        n = int(self.seconds * RATE)
        out = x[:n].copy()
        out[: len(x) - n] += x[n:]
        return out

    def blank(self):
        return np.zeros((int((self.seconds + 3) * RATE), 2))


# --- Instruments built from scratch ------------------------------------------------------------

def kick(deep=47.0):
    t = clock(0.42)
    drop = np.cumsum(deep + 150 * np.exp(-t / 0.018) + 45 * np.exp(-t / 0.07)) / RATE
    click = push(modes([1900, 3400], [0.012, 0.008], [1, 0.7], 0.42), 0.0004)
    return warm(1.4 * np.sin(2 * np.pi * drop) * np.exp(-t / 0.13) * np.clip(t / 0.001, 0, 1) + 0.25 * click, 1.4)


def snare(rng):
    t = clock(0.32)
    skin = push(modes([186, 283, 331, 462], [0.16, 0.13, 0.1, 0.08], [1, 0.6, 0.5, 0.3], 0.32), 0.0012)
    wires = band(rng.standard_normal(len(t)), 1300, 11000) * (0.7 * np.exp(-t / 0.055) + 0.5 * np.exp(-t / 0.012))
    return warm(1.2 * skin + 0.55 * wires, 1.5)


def handclap(rng):
    t = clock(0.3)
    hands = sum(np.where(t > d, np.exp(-(t - d) / w), 0) for d, w in ((0, 0.004), (0.011, 0.004), (0.021, 0.005), (0.03, 0.07)))
    return bell_eq(band(rng.standard_normal(len(t)), 700, 8500), 1250, 8, 1.4) * hands


def saw(f, seconds, open_at, players=3, detune=0.006, rng=None, low=0):
    """Detuned saws behind a filter: open_at is a curve of (second, Hz) points. Built
    harmonic by harmonic, so that nothing folds back."""
    t = clock(seconds)
    cut = np.interp(t, *zip(*open_at))
    out = np.zeros((len(t), 2))
    for k in range(players):
        off = 1 + detune * (2 * k / max(1, players - 1) - 1)
        phase = 2 * np.pi * f * off * t + (rng.uniform(0, 6.28) if rng is not None else 0)
        x = np.zeros(len(t))
        for h in range(1, int(min(42, 13000 / f)) + 1):
            x += np.sin(h * phase) / h / (1 + (h * f / cut) ** 4) ** 0.5
        pan = 0.8 * (2 * k / max(1, players - 1) - 1)
        out += x[:, None] * [np.cos((pan + 1) * np.pi / 4), np.sin((pan + 1) * np.pi / 4)]
    return out / players


def hz(note):
    return 440 * 2 ** ((note - 69) / 12)


def sub_bass(song, name, bite=900):
    """Doubles a bass part with a round synth at the same pitch."""
    out = song.blank()
    for at, force, note, length in song.beats(name):
        n = max(0.09, length) + 0.05
        t = clock(n)
        x = saw(hz(note), n, [(0, bite * 1.8 * force), (0.12, bite * 0.5), (n, bite * 0.25)], 1)[:, 0]
        x = (x + 0.9 * np.sin(2 * np.pi * hz(note) * t)) * np.clip(t / 0.004, 0, 1) * np.clip((n - t) / 0.04, 0, 1)
        add(out, x, at, force)
    return song.fold(out)


def saw_brass(song, name, bright=4200):
    """The synthetic shadow of a brass part: its filter opens like a player's lips."""
    out, cache, rng = song.blank(), {}, np.random.default_rng(5)
    for at, force, note, length in song.beats(name):
        n = round(max(0.12, length) + 0.08, 2)
        key = (note, n, round(force, 1))
        if key not in cache:
            x = saw(hz(note), n, [(0, 500), (0.045, bright * force), (min(0.25, n * 0.9), bright * 0.55 * force), (n, 700)], 4, 0.005, rng)
            t = clock(n)
            cache[key] = x * (np.clip(t / 0.012, 0, 1) * np.clip((n - t) / 0.07, 0, 1))[:, None]
        add(out, cache[key], at, force)
    return song.fold(out)


def hits(song, name, drums, sound):
    """Lays our own drum under every stroke that the MIDI drummer plays."""
    out = song.blank()
    for at, force, *_ in song.beats(name, drums):
        add(out, sound, at, force ** 1.6)
    return song.fold(out)


# --- The desk -------------------------------------------------------------------------------------

def even(x):
    """Brings a part to a standard loudness while it plays, whatever its pauses."""
    return x * 10 ** ((-23 - loudness(x)) / 20) if np.abs(x).max() > 0 else x


def room(x, wet, seconds=1.3, low=250):
    """A studio room for loops."""
    echo = hall_echo(seconds, 9)
    e = np.zeros_like(x)
    e[: len(echo)] = echo[: len(x)]
    back = np.fft.irfft(np.fft.rfft(band(x, low), axis=0) * np.fft.rfft(e, axis=0), len(x), axis=0)
    return x + wet * back


def width(x, amount):
    mid, side = x.mean(1, keepdims=True), (x[:, :1] - x[:, 1:]) / 2
    return np.concatenate([mid + side * amount, mid - side * amount], 1)


def master(x, target=-18.0):
    """Bus compressor, a little warmth, limiter."""
    x = band(x - x.mean(0), 30)
    x = bell_eq(bell_eq(x, 95, 1.5, 0.8), 320, -1.5, 0.9)
    x = bell_eq(x, 9500, 2.5, 0.6)
    x = x * 10 ** ((-16 - loudness(x)) / 20)
    x = squeeze(x, -15, 2.2, 0.025, 0.18)
    x = warm(x, 1.15)
    x = x * 10 ** ((target - loudness(x)) / 20)
    return limit(x, -2.0)


# --- The tune -----------------------------------------------------------------------------------------

HOOK = line("""G4/3 Bb4/3 C5/2 !D5/6 C5/2 | Bb4/3 G4/3 F4/2 !G4/6 ./2
               G4/3 Bb4/3 C5/2 !F5/6 D5/2 | C5/3 Bb4/3 A4/2 !C5/7 ./1
               D5/3 F5/3 G5/2 !G5/4 F5/2 D5/2 | C5/3 D5/3 Bb4/2 !G4/6 ./2
               Bb4/2 C5/2 !D5/4 C5/2 Bb4/2 F4/4 | !G4/10 ./6""", 104)

CHORDS = {"Gm": "G Bb D F", "Eb": "Eb G Bb F", "Bb": "Bb D F C", "F": "F A C G", "D": "D F# A C", "Cm": "C Eb G Bb",
          "Em": "E G B D", "C": "C E G B", "Am": "A C E G", "B": "B D# F# A", "Bm": "B D F# A", "Fj": "F A C E"}


def voicing(chord, around):
    """The chord's notes, each in the octave nearest to a pitch: hands move little."""
    out = []
    for n in CHORDS[chord].split():
        p = pitch(n + "4")
        out.append(p + 12 * round((around - p) / 12))
    return sorted(set(out))


def root(chord, around=36):
    p = pitch(CHORDS[chord].split()[0] + "1")
    return p + 12 * round((around - p) / 12)


def comp(chords, rhythm, around, force=80, length=0.3):
    """One chord a bar, struck in a rhythm."""
    return [(4 * bar + b, p, length, v) for bar, c in enumerate(chords) for b, _, _, v in grid(rhythm, 0, force) for p in voicing(c, around)]


def bass(chords, figure, force=104):
    """figure: (sixteenth, length, steps above the root)."""
    return [(4 * bar + s / 4, root(c) + up, n / 4 * 0.9, force + (8 if s == 0 else 0)) for bar, c in enumerate(chords) for s, n, up in figure]


def below(tune, chords):
    """A second voice: the nearest note of the bar's chord at least a third lower."""
    out = []
    for b, p, n, v in tune:
        notes = {pitch(c + "4") % 12 for c in CHORDS[chords[int(b // 4)]].split()[:3]}
        out.append((b, next(q for q in range(p - 3, p - 13, -1) if q % 12 in notes), n, v - 12))
    return out


# --- Lobby: a club on its way up ---------------------------------------------------------------------------

def lobby():
    s = Song(112, 48, swing=0.045, seed=3)
    for name, program in {"drums": "drums 0", "bass": 33, "clav": 7, "guitar": 28, "keys": 4, "stabs": 61, "trumpet": 56,
                          "sax": 66, "seconds": 56, "strings": 48, "organ": 16, "vibes": 11}.items():
        s.part(name, program)
    verse = ["Gm", "Eb", "Bb", "F"]
    hook = verse + ["Gm", "Eb", "Bb", "Gm"]
    bridge = ["Eb", "F", "Gm", "Gm", "Eb", "F", "D", "D"]

    # drums: two bars of groove, the second answers the first
    groove = (grid("X..x..x...x.....|X..x......x..x..", 36, 112) + grid("....X..o.o..X..o|....X..o.o..X.oo", 38, 104)
              + grid("x.x.x.x.x.x.x.x.|x.x.x.x.x.x.x...", 42, 74) + grid("................|..............x.", 46, 78) + grid(".o...o.o.o...o..|.o.o...o.o...o..", 42, 70))
    half = grid("X.........x.....|X......x..x.....", 36, 112) + grid("........X.......|........X.....o.", 38, 108) + grid("x...x...x...x...|x...x...x...x.x.", 51, 70)
    fill = grid("............xxXX", 38, 100) + grid("........xx......", 48, 104) + grid("..........xx....", 45, 108)
    s.put("drums", 0, groove, 2, 2)
    for bar in (4, 12, 20, 36):
        s.put("drums", bar, groove, 4, 2)
    s.put("drums", 28, half, 3, 2)
    s.put("drums", 34, [(b / 4, 38, 0.2, 46 + 2.3 * b) for b in range(0, 32)] + grid("X...X...X...X...|X.X.X.X.XXXX....", 36, 100))
    s.put("drums", 44, groove, 1)
    s.put("drums", 46, grid("X..x..x...x.....", 36, 112) + grid("....X.......X.X.", 38, 108) + grid("x.x.x.x.x.x.x.x.", 42, 74))
    for bar in (3, 11, 19, 27, 43):
        s.put("drums", bar, fill)
    for bar in (4, 20, 28, 36, 47):
        s.put("drums", bar, grid("X...............", 49, 96))
    s.put("drums", 47, grid("X...............", 36, 122) + grid("............o.xx", 38, 84))

    # bass
    walk = [(0, 3, 0), (3, 2, 0), (6, 2, 12), (10, 2, 0), (12, 2, 10), (14, 2, 12)]
    answer = [(0, 3, 0), (3, 1, 0), (6, 2, 7), (8, 2, 0), (11, 1, 12), (13, 1, 10), (14, 2, 7)]
    s.put("bass", 0, bass(verse, walk))
    for bar in (4, 20, 36):
        s.put("bass", bar, bass(hook, walk))
    s.put("bass", 12, bass(verse * 2, answer))
    s.put("bass", 28, bass(bridge[:6], [(0, 7, 0), (8, 6, 0), (14, 2, 7)]) + bass(["Gm"], []))
    s.put("bass", 34, bass(["D", "D"], [(k, 1, 0) for k in range(0, 16, 2)]))
    riff = line("G1/3 G1/3 Bb1/2 C2/4 D2/2 F2/2 | G2/3 F2/3 D2/2 C2/4 Bb1/2 F1/2", 110)
    s.put("bass", 44, riff)
    s.put("bass", 46, line("G1/3 G1/3 Bb1/2 C2/4 D2/2 F2/2 | !G1/4 ./12", 112))

    # the hands on the strings and keys
    s.put("guitar", 0, comp(verse, "..x...x...x..x.x", 64, 70, 0.1))
    for bar in (12, 36):
        s.put("guitar", bar, comp(verse * 2, "..x...x...x..x.x", 64, 72, 0.1))
    s.put("clav", 12, comp(verse * 2, "x..x..x.o..x..x.", 58, 78, 0.14))
    s.put("clav", 2, comp(verse[2:], "x..x..x.o..x..x.", 58, 72, 0.14))
    s.put("keys", 4, comp(hook, "x..x......x.....", 62, 72, 0.9))
    s.put("keys", 20, comp(hook, "x..x......x.....", 62, 76, 0.9))
    s.put("keys", 28, comp(bridge[:6], "x.......x.......", 62, 70, 1.9))
    s.put("organ", 36, comp(hook, "x...............", 62, 66, 3.8))
    s.put("strings", 28, comp(bridge, "x...............", 67, 78, 3.95))
    s.put("strings", 36, moved(HOOK, 12, -24))

    # brass: one sentence asks, the stabs agree
    stab = lambda text, bars: s.put("stabs", bars, line(text, 106, 0.6))
    for bar in (0, 2):
        stab("./6 G4+Bb4+D5/2 ./8 | ./12 !F4+A4+C5/2 !G4+Bb4+D5/2", bar)
    for bar in (12, 16):
        stab("!G4+Bb4+D5/1 ./2 G4+Bb4+D5/1 ./12 | ./10 G4+Bb4+Eb5/2 ./2 !G4+Bb4+Eb5/2 | !F4+Bb4+D5/1 ./2 F4+Bb4+D5/1 ./12 | ./8 F4+A4+C5/2 ./1 F4+A4+C5/2 ./1 !A4+C5+F5/2", bar)
    for bar in (20, 36):
        stab("./14 G4+Bb4+D5/2 | ./14 !G4+Bb4+Eb5/2 | ./14 F4+Bb4+D5/2 | ./14 !A4+C5+F5/2 | ./14 G4+Bb4+D5/2 | ./14 G4+Bb4+Eb5/2 | ./16 | ./4 !G4+Bb4+D5/2 ./1 !G4+Bb4+D5/2 ./3 F4+A4+C5/2 !G4+Bb4+D5/2", bar)
    stab("./12 !D4+F#4+C5/2 ./2 | !D4+F#4+C5/2 ./2 D4+F#4+C5/2 ./2 !F#4+C5+D5/2 ./2 !A4+D5+F#5/3 ./1", 34)
    for bar in (44, 46):
        s.put("stabs", bar, line("G4+G3/3 G4+G3/3 Bb4+Bb3/2 !C5+C4/4 D5+D4/2 F5+F4/2", 110, 0.7))
    s.put("stabs", 45, line("!G5+G4/3 F5+F4/3 D5+D4/2 C5+C4/4 Bb4+Bb3/2 F4+F3/2", 110, 0.7))
    s.put("stabs", 47, line("!G4+Bb4+D5+G5/3 ./13", 124))

    # the tune, richer each time
    s.put("trumpet", 4, HOOK)
    s.put("sax", 4, moved(HOOK, -12, -10))
    s.put("vibes", 12, line("./16 | ./2 D5/2 F5/2 G5/4 ./6 | ./16 | ./2 C5/2 D5/2 F5/4 ./6", 84), 2, 4)
    for bar in (20, 36):
        s.put("trumpet", bar, moved(HOOK, 0, 6))
        s.put("sax", bar, moved(HOOK, -12, -4))
    s.put("seconds", 36, below(HOOK, hook))
    s.put("trumpet", 28, line("Bb4/12 C5/4 | A4/12 F4/4 | Bb4/8 D5/8 | D5/14 ./2 | G5/12 F5/4 | F5/8 C5/8 | D5/16 | !F#5/12 ./4", 92))
    s.put("sax", 28, line("G4/16 | F4/16 | G4/8 F4/8 | G4/14 ./2 | Bb4/16 | A4/16 | A4/16 | !C5/12 ./4", 84))

    x = s.render()
    rng = np.random.default_rng(8)
    low = hits(s, "drums", {36}, kick(48))
    duck = lambda y, much=2.5: squeeze(y, -22, much, 0.004, 0.13, key=low / np.abs(low).max() * 0.5)
    gang = gang_shout()
    shouts = s.blank()
    for bar in (36, 38, 40, 42):
        for b in (3,):
            add(shouts, gang, (4 * (bar + 1) + b) * 60 / s.bpm - 0.02)
    mix = {
        "kick": 1.05 * even(low), "snare": 0.60 * even(hits(s, "drums", {38}, snare(rng))),
        "clap": 0.30 * even(hits(s, "drums", {38}, handclap(rng))), "drums": 0.85 * even(room(x["drums"], 0.25, 0.7)),
        "bass": 0.85 * duck(even(warm(x["bass"] * 4, 1.3))), "sub": 0.62 * duck(even(band(sub_bass(s, "bass"), None, 1400))),
        "guitar": 0.30 * width(even(band(x["guitar"], 300)), 1.2), "clav": 0.42 * even(band(x["clav"], 220)),
        "keys": 0.40 * duck(width(even(band(x["keys"], 160)), 1.4), 1.8), "organ": 0.28 * duck(even(band(x["organ"], 200)), 1.8),
        "strings": 0.42 * duck(room(width(even(band(x["strings"], 200)), 1.3), 0.5, 1.8), 1.6),
        "stabs": 0.62 * room(even(x["stabs"]), 0.35), "sawstabs": 0.36 * room(even(band(saw_brass(s, "stabs"), 180)), 0.3),
        "trumpet": 0.80 * room(even(x["trumpet"]), 0.35, 1.6), "lead": 0.34 * room(even(band(saw_brass(s, "trumpet", 3600), 250)), 0.4, 1.6),
        "sax": 0.42 * room(even(x["sax"]), 0.3), "seconds": 0.42 * room(even(x["seconds"]), 0.35), "vibes": 0.35 * room(even(x["vibes"]), 0.5, 1.8),
        "shouts": 0.40 * room(even(s.fold(shouts)), 0.5, 1.6),
    }
    return s, mix


def gang_shout():
    """Two dozen fans in the studio: HEY!"""
    rng = np.random.default_rng(77)
    out = np.zeros((int(0.75 * RATE / 2), 2))
    for _ in range(26):
        size, rest = crowd.person(rng)
        x = crowd.word(rng, "hey", size, rest)
        pan, late = rng.uniform(-0.9, 0.9), int(abs(rng.normal(0, 0.012)) * RATE / 2)
        out[late:] += x[: len(out) - late, None] * [np.cos((pan + 1) * np.pi / 4), np.sin((pan + 1) * np.pi / 4)]
    return signal.resample_poly(out, 2, 1, axis=0)


# --- Match: the clock runs ----------------------------------------------------------------------------------------

def match():
    """Leaves the voice's range free: low pulse, high ticking, and brass only where play pauses in the music."""
    s = Song(100, 42, seed=4)
    for name, program in {"drums": "drums 0", "taiko": 116, "bass": 38, "pizz": 45, "spicc": 48, "cello": 42, "horns": 60,
                          "low": 57, "choir": 52, "tick": 115, "piano": 0, "swell": 48, "timp": 47}.items():
        s.part(name, program)
    a = ["Em", "Em", "C", "C", "Em", "Em", "Am", "B"]
    b = ["Em", "C", "Am", "B"]
    pulse = [(k, 1, 0) for k in range(0, 16, 2)]
    gallop = [(0, 1, 0), (2, 1, 0), (3, 1, 0), (4, 1, 0), (6, 1, 0), (7, 1, 0), (8, 1, 0), (10, 1, 0), (11, 1, 0), (12, 1, 12), (14, 1, 10)]
    heart = grid("X..x............|X..x........o...", 36, 104)
    drive = grid("X..x..x...X.....|X..x..x...X..x..", 36, 112) + grid("........X.......|........X......o", 38, 104)
    ticks = grid("X.o.x.o.x.o.x.oo", 42, 84) + grid("..x...x...x...x.", 70, 70)

    s.put("drums", 0, heart, 4, 2)
    s.put("drums", 8, heart + grid("........x.......|........x.......", 37, 86), 4, 2)
    s.put("drums", 16, drive, 4, 2)
    s.put("drums", 24, heart, 1, 2)
    s.put("drums", 28, drive, 6, 2)
    s.put("drums", 4, ticks, 20)
    s.put("drums", 28, ticks, 12)
    s.put("drums", 40, heart)
    for bar in (16, 28, 36):
        s.put("drums", bar, grid("X...............", 49, 92))
    roll = [(k / 8, 0, 0.12, 46 + 2.1 * k) for k in range(32)]
    beat = grid("X..x..X.....x.x.|X..x..X...xxX...", 0, 100)
    as_taiko = lambda notes, p=48: [(t, p - (5 if t % 1 else 0), n, v) for t, _, n, v in notes]
    s.put("taiko", 12, as_taiko(beat, 50), 2, 2)
    s.put("taiko", 16, as_taiko(beat, 50), 4, 2)
    s.put("taiko", 28, as_taiko(beat, 50), 6, 2)
    for bar in (15, 27, 35):
        s.put("timp", bar, [(t, 40, n, v) for t, _, n, v in roll])
    for bar in (16, 28, 36, 40):
        s.put("timp", bar, [(0, 40, 2, 120)])

    s.put("bass", 4, bass(a[4:] + a, pulse, 92))
    s.put("bass", 16, bass(a, gallop, 100))
    s.put("bass", 26, bass(["Am", "B"], [(0, 14, 0)], 90))
    s.put("bass", 28, bass(b * 3, gallop, 104))
    s.put("bass", 40, bass(["Em"], [(0, 14, 0)], 96))

    # the restless figure: a fourth that keeps bumping into the half tone beside it
    figure = line("E5/1 B4/1 E5/1 F5/1 E5/1 B4/1 G5/1 E5/1 E5/1 B4/1 E5/1 F#5/1 G5/1 F#5/1 E5/1 B4/1", 78, 0.5)
    fit = {"Em": 0, "C": 0, "Am": 5, "B": -5}
    for k, c in enumerate(a + a):
        s.put("pizz", 0 + k, moved(figure, fit[c] - 12, 6 if k > 7 else 0))
    for k, c in enumerate(a):
        s.put("spicc", 16 + k, moved(figure, fit[c] - 12, 18))
    for k, c in enumerate(b * 3):
        s.put("spicc", 28 + k, moved(figure, fit[c] - 12, 22))
        s.put("pizz", 28 + k, moved(figure, fit[c], 0))
    s.put("pizz", 40, moved(figure, -12, -6), 2)
    s.put("tick", 24, grid("x...x...x...x...", 88, 70), 4)

    # long breaths
    for bar, chords in ((8, a), (16, a), (28, b * 3)):
        s.put("cello", bar, [(4 * k, p - 24, 3.9, 84) for k, c in enumerate(chords) for p in (root(c, 42), root(c, 42) + 7)])
    s.put("choir", 28, [(4 * k, p, 3.95, 78) for k, c in enumerate(b * 3) for p in voicing(c, 66)[:3]])
    s.put("choir", 24, [(0, p, 15.5, 64) for p in (64, 67, 71)])
    s.put("low", 16, line("E2+E3/10 ./6 | ./16 | G2+C3/10 ./6 | ./16 | E2+E3/10 ./6 | ./16 | A2+E3/6 ./4 A2+E3/6 | B2+F#3/12 ./4", 108))
    s.put("low", 28, line("E2+E3/10 ./6 | ./16 | A2+E3/6 ./4 A2+E3/6 | B2+F#3/12 ./4", 110), 3, 4)
    # the club's tune, slow and in the distance, when it matters
    far = line("E4/6 G4/6 A4/4 | !B4/12 A4/4 | G4/6 E4/6 D4/4 | !D#4/14 ./2", 96)
    s.put("horns", 24, line("E4/6 G4/6 A4/4 | !B4/14 ./2 | E4/6 G4/6 A4/4 | !C5/8 B4/8", 84))
    s.put("horns", 28, far)
    s.put("horns", 32, line("E4/6 G4/6 A4/4 | !D5/12 B4/4 | A4/6 G4/6 A4/4 | !B4/14 ./2", 102))
    s.put("horns", 36, line("B4/6 D5/6 E5/4 | !E5/10 D5/6 | C5/6 B4/6 A4/4 | !B4/14 ./2", 108))
    s.put("piano", 24, line("E6/2 ./6 B5/2 ./6 | E6/2 ./6 F6/2 ./6", 62, 2), 2, 2)
    s.put("piano", 40, line("E6/2 ./6 B5/2 ./6 | E6/2 ./14", 58, 2))

    x = s.render()
    rng = np.random.default_rng(9)
    thump = hits(s, "drums", {36}, kick(43))
    duck = lambda y, much=2.2: squeeze(y, -22, much, 0.004, 0.16, key=thump / np.abs(thump).max() * 0.5)
    air = s.blank()                                             # breath in before each part, boom on its one
    bar = 240 / s.bpm
    for at in (16, 28, 36):
        rise = swish(rng, bar * 1.5, [(0, 300), (bar * 1.5, 5200)], [(0, 0), (bar * 1.4, 1), (bar * 1.5, 0)], 1.6)
        add(air, rise, at * bar - bar * 1.5, 0.16)
        add(air, blast(rng, 2.2, 44, 0.2), at * bar, 0.9)
    mix = {
        "kick": 1.0 * even(thump), "snare": 0.48 * room(even(hits(s, "drums", {38}, snare(rng))), 0.5, 1.8),
        "drums": 0.7 * room(even(bell_eq(x["drums"], 9000, 4, 0.5)), 0.3, 1.2), "taiko": 0.85 * room(even(x["taiko"]), 0.45, 2.0), "timp": 0.6 * room(even(x["timp"]), 0.4, 2.0),
        "bass": 0.55 * duck(even(x["bass"])), "sub": 0.8 * duck(even(sub_bass(s, "bass", 520))),
        "pizz": 0.5 * room(width(even(bell_eq(x["pizz"], 4500, 8, 0.5)), 1.3), 0.45, 1.8), "spicc": 0.62 * room(width(even(bell_eq(band(x["spicc"], 180), 5200, 9, 0.5)), 1.4), 0.35, 1.6),
        "bows": 0.16 * room(width(even(band(saw_brass(s, "spicc", 6500), 900)), 1.3), 0.35, 1.6),
        "cello": 0.5 * duck(room(even(x["cello"]), 0.4, 1.8), 1.6), "choir": 0.4 * duck(room(width(even(band(x["choir"], 200)), 1.5), 0.6, 2.4), 1.6),
        "low": 0.62 * room(even(x["low"]), 0.4, 2.0), "sawlow": 0.34 * room(even(saw_brass(s, "low", 1900)), 0.35, 2.0),
        "horns": 0.72 * room(even(x["horns"]), 0.6, 2.2), "piano": 0.3 * room(even(x["piano"]), 0.8, 2.4), "tick": 0.32 * room(even(x["tick"]), 0.5, 1.6),
        "air": 0.5 * room(even(s.fold(air)), 0.4, 2.2),
    }
    return s, mix


# --- Jingle: lights out, names called, ball up ----------------------------------------------------------------------

def jingle():
    """Strikes as the curtain opens on the match; then the announcer speaks, and from 2.5 s the game fades it."""
    s = Song(150, 4, seed=6)                                     # 6.4 s
    for name, program in {"drums": "drums 0", "stabs": 61, "trumpet": 56, "seconds": 56, "horns": 60, "low": 57, "timp": 47, "strings": 48, "bells": 14}.items():
        s.part(name, program)
    call = line("!D5/3 F5/3 G5/2 !A5/4 !Bb5/4 | !D6/26", 116)
    s.put("trumpet", 0, call)
    s.put("seconds", 0, line("!Bb4/3 C5/3 D5/2 !F5/4 !G5/4 | !G5/26", 106))
    s.put("horns", 0, moved(call, -12, -6))
    s.put("stabs", 0, line("!Bb3+D4+F4/3 F3+C4+F4/3 ./2 !F4+A4+C5/4 !G4+Bb4+D5/4 | !G3+D4+G4+B4+D5/26", 118))
    s.put("low", 0, line("!Bb2/3 Bb2/3 Bb2/2 !F2/4 !G2/4 | !G1+G2/26", 118))
    s.put("strings", 0, line("Bb4+D5+F5/8 C5+F5+A5/4 D5+G5+Bb5/4 | !B4+D5+G5/26", 100))
    s.put("timp", 0, line("!G2/3 G2/3 G2/2 D3/1 D3/1 D3/1 D3/1 D3/1 D3/1 D3/1 D3/1 | !G2/12", 112))
    s.put("drums", 0, grid("X..x..x.X...X...|X...............", 36, 120) + grid("....X...xxxxXXXX", 38, 106)
          + grid("X...............|X...............", 49, 116) + grid("................|X...............", 57, 110))
    s.put("bells", 1, [(0, 79, 4, 100), (0.25, 86, 4, 90)])
    x = s.render(1.0)
    rng = np.random.default_rng(10)
    n = len(x["drums"])
    air = np.zeros((n, 2))
    add(air, swish(rng, 1.2, [(0, 400), (1.2, 6500)], [(0, 0), (1.1, 1), (1.2, 0)], 1.6), 1.6 - 1.2, 0.3)
    for at, gain in ((0, 0.7), (1.6, 1.3)):
        add(air, blast(rng, 2.4, 46, 0.4), at, gain)
    mix = {
        "kick": 0.9 * even(hits(s, "drums", {36}, kick(46))), "snare": 0.55 * even(hits(s, "drums", {38}, snare(rng))), "drums": 0.8 * even(x["drums"]),
        "stabs": 0.7 * even(x["stabs"]), "saw": 0.45 * even(saw_brass(s, "stabs", 4600)), "trumpet": 0.9 * even(x["trumpet"]), "lead": 0.35 * even(saw_brass(s, "trumpet")),
        "seconds": 0.6 * even(x["seconds"]), "horns": 0.6 * even(x["horns"]), "low": 0.6 * even(x["low"]), "timp": 0.6 * even(x["timp"]),
        "strings": 0.4 * even(x["strings"]), "bells": 0.3 * even(x["bells"]), "air": 0.6 * even(air),
    }
    return s, mix


def make(name):
    s, mix = {"lobby": lobby, "match": match, "jingle": jingle}[name]()
    os.makedirs(WORK, exist_ok=True)
    write_midi(os.path.join(WORK, name + ".mid"), s.score(), s.bpm)
    if name == "lobby":                                        # the tune must stand out where the ear is sharpest
        part = slice(int(20 * 240 / s.bpm * RATE), int(28 * 240 / s.bpm * RATE))
        lead = {"trumpet", "lead", "sax"}
        front, back = (band(sum(v[part] for k, v in mix.items() if (k in lead) == on), 500, 4000).std() for on in (True, False))
        print(f"the tune stands {20 * np.log10(front / back):.1f} dB above the band")
    report = "  ".join(f"{k} {loudness(x):.0f}" for k, x in mix.items())
    x = sum(mix.values())
    if name == "jingle":
        x = finish(master(hall(x, 0.3, 2.2, 0)), -15, fade=1.4, cut=False)
    else:
        x = master(x)
    save("music/" + name, x, tags=None if name == "jingle" else {"TITLE": name, "LOOPSTART": 0, "LOOPLENGTH": len(x)})
    print("   ", report)


if __name__ == "__main__":
    with ProcessPoolExecutor() as pool:
        list(pool.map(make, sys.argv[1:] or ["lobby", "match", "jingle"]))
