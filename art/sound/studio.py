"""The sound studio that all of the game's sound scripts share: filters, struck
bodies, the hall's echo, loudness, limiter, and writing Ogg files.

Sound is a float array at 48 kHz, (n,) for mono or (n, 2) for stereo."""
import os
import subprocess
import sys
import tempfile

import numpy as np
from scipy import ndimage, signal

RATE = 48000
OUT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/sounds")
WORK = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../build/sound")  # what only listeners want


# --- Raw material -------------------------------------------------------------

def clock(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def band(x, low=None, high=None, order=2):
    """Keeps what lies between two frequencies; either end may be open."""
    if low and high:
        sos = signal.butter(order, [low, min(high, RATE * 0.49)], "band", fs=RATE, output="sos")
    else:
        sos = signal.butter(order, low or high, "high" if low else "low", fs=RATE, output="sos")
    return signal.sosfilt(sos, x, axis=0)


def bell_eq(x, freq, gain_db, q=1.0):
    """One parametric equaliser band."""
    a, w = 10 ** (gain_db / 40), 2 * np.pi * freq / RATE
    al = np.sin(w) / (2 * q)
    b = np.array([1 + al * a, -2 * np.cos(w), 1 - al * a])
    c = np.array([1 + al / a, -2 * np.cos(w), 1 - al / a])
    return signal.lfilter(b / c[0], c / c[0], x, axis=0)


def modes(freqs, decays, gains, seconds, rng=None):
    """A struck body: every mode rings at its own pitch and dies by 60 dB in its own time."""
    t = clock(seconds)
    out = np.zeros(len(t))
    for f, d, g in zip(freqs, decays, gains):
        if f < RATE * 0.45:
            phase = 0 if rng is None else rng.uniform(-0.6, 0.6)
            out += g * np.sin(2 * np.pi * f * t + phase) * np.exp(-6.91 * t / d)
    return out


def push(x, contact):
    """Replaces the ideal blow by a soft one that lasts `contact` seconds."""
    n = max(3, int(contact * RATE))
    blow = np.sin(np.pi * np.arange(1, n) / n) ** 2
    return signal.fftconvolve(x, blow / blow.sum())[: len(x)]


def moving_noise(centre, width, loud, rng):
    """Noise whose band (centre in Hz, width in octaves) and loudness follow curves."""
    n, hop, size = len(centre), 256, 1024
    x = rng.standard_normal(n + 2 * size)
    f, _, z = signal.stft(x, RATE, nperseg=size, noverlap=size - hop)
    at = np.clip(np.arange(z.shape[1]) * hop - size, 0, n - 1)
    octaves = np.log2(np.maximum(f, 20)[:, None] / np.asarray(centre)[at][None, :])
    z *= np.exp(-0.5 * (octaves / (np.broadcast_to(width, n)[at][None, :] / 2)) ** 2)
    z /= np.sqrt((np.abs(z) ** 2).sum(0, keepdims=True)) + 1e-9
    _, y = signal.istft(z, RATE, nperseg=size, noverlap=size - hop)
    y = y[size: size + n]
    return y / (np.std(y) + 1e-9) * loud


def curve(points, seconds):
    """A line through (second, value) points."""
    return np.interp(clock(seconds), *zip(*points))


def add(out, x, at=0.0, gain=1.0, pan=0.0):
    """Lays a sound into a mix; what hangs over the end is cut."""
    i = int(at * RATE)
    x = x[: max(0, len(out) - i)]
    if out.ndim == 2 and x.ndim == 1:
        angle = (pan + 1) * np.pi / 4
        x = np.stack([x * np.cos(angle), x * np.sin(angle)], 1) * 1.414
    out[i: i + len(x)] += gain * x
    return out


# --- The hall -------------------------------------------------------------------

_halls = {}


def hall_echo(seconds=2.1, seed=1):
    """The arena's answer to a clap: reflections from boards and stands, then a tail
    that loses its treble first (seats and people swallow it)."""
    key = (seconds, seed)
    if key not in _halls:
        rng = np.random.default_rng(seed)
        n = int(seconds * 1.1 * RATE)
        t = np.arange(n) / RATE
        echo = np.zeros((n, 2))
        for low, high, share, loud in [(60, 250, 1.1, 0.7), (250, 1000, 1.0, 1.0), (1000, 3000, 0.8, 0.8),
                                       (3000, 7000, 0.5, 0.5), (7000, 15000, 0.28, 0.25)]:
            tail = band(rng.standard_normal((n, 2)), low, high)
            echo += loud * tail * np.exp(-6.91 * t / (seconds * share))[:, None]
        echo *= np.clip((t - 0.022) / 0.07, 0, 1)[:, None]
        echo /= np.sqrt((echo ** 2).sum())
        for _ in range(14):                                   # first reflections
            d = rng.uniform(0.009, 0.085)
            bounce = band(np.eye(1, 400)[0], None, rng.uniform(2500, 8000), 1)
            add(echo, bounce, d, 0.35 * 0.012 / (d + 0.012) * rng.choice([-1, 1]), rng.uniform(-0.9, 0.9))
        _halls[key] = echo
    return _halls[key]


def hall(x, wet=0.2, seconds=2.1, tail=1.2, seed=1):
    """Puts a dry sound on the court. The mix grows by `tail` seconds."""
    dry = np.stack([x, x], 1) if x.ndim == 1 else x
    dry = np.concatenate([dry, np.zeros((int(tail * RATE), 2))])
    echo = hall_echo(seconds, seed)
    return dry + wet * np.stack([signal.fftconvolve(dry[:, c], echo[:, c])[: len(dry)] for c in (0, 1)], 1)


def hall_round(x, wet, seconds=2.1, seed=1):
    """The same for a loop: the tail of its end sounds under its beginning."""
    echo = hall_echo(seconds, seed)
    e = np.zeros_like(x)
    e[: min(len(echo), len(x))] = echo[: len(x)]
    return x + wet * np.fft.irfft(np.fft.rfft(x, axis=0) * np.fft.rfft(e, axis=0), len(x), axis=0)


# --- Loudness and dynamics ----------------------------------------------------------

def _weighted(x):
    """The ear's weighting of ITU-R BS.1770 (coefficients for 48 kHz)."""
    x = signal.lfilter([1.53512485958697, -2.69169618940638, 1.19839281085285],
                       [1, -1.69065929318241, 0.73248077421585], x, axis=0)
    return signal.lfilter([1, -2, 1], [1, -1.99004745483398, 0.99007225036621], x, axis=0)


def _blocks(x):
    x = x[:, None].repeat(2, 1) if x.ndim == 1 else x          # mono is heard from both sides
    x = np.concatenate([x, np.zeros((int(0.4 * RATE), 2))])
    power = np.cumsum(np.concatenate([[0], (_weighted(x) ** 2).sum(1)]))
    size, hop = int(0.4 * RATE), int(0.1 * RATE)
    starts = np.arange(0, len(power) - size, hop)
    return (power[starts + size] - power[starts]) / size


def loudness(x):
    """Integrated loudness in LUFS, pauses left out."""
    b = _blocks(x)
    b = b[b > 10 ** ((-70 + 0.691) / 10)]
    if not len(b):
        return -99.0
    b = b[b > b.mean() / 10]
    return -0.691 + 10 * np.log10(b.mean())


def loudest(x):
    """Loudness of the loudest 0.4 seconds: how loud a short sound seems."""
    return -0.691 + 10 * np.log10(_blocks(x).max() + 1e-12)


def peak(x):
    """Highest point between the samples too, in dB."""
    return 20 * np.log10(np.abs(signal.resample_poly(x, 4, 1, axis=0)).max() + 1e-9)


def limit(x, ceiling=-2.0, hold=0.004):
    """Lowers the gain just before a peak and lets it back softly."""
    top = 10 ** (ceiling / 20)
    up = np.abs(signal.resample_poly(x, 4, 1, axis=0))
    level = up.reshape(len(x), -1).max(1)
    n = int(hold * RATE) | 1
    gain = np.minimum(1, top / np.maximum(level, 1e-9))
    gain = ndimage.minimum_filter1d(gain, 2 * n + 1, mode="wrap")
    gain = ndimage.uniform_filter1d(gain, n, mode="wrap")
    gain = ndimage.uniform_filter1d(gain, n, mode="wrap")
    return x * (gain if x.ndim == 1 else gain[:, None])


def squeeze(x, threshold=-20.0, ratio=2.5, attack=0.01, release=0.15, key=None, wrap=True):
    """Bus compressor; with `key` another sound makes it duck. Loops are measured round
    their end, so that the gain meets itself there."""
    k = x if key is None else key
    k = np.abs(k).max(1) if k.ndim == 2 else np.abs(k)
    hop = 48
    k = np.maximum.reduceat(k, np.arange(0, len(k), hop))
    level, out = 0.0, np.zeros(len(k))
    up, down = np.exp(-hop / RATE / attack), np.exp(-hop / RATE / release)
    for lap in range(2 if wrap else 1):
        for i, v in enumerate(k):
            c = up if v > level else down
            level = c * level + (1 - c) * v
            out[i] = level
    db = 20 * np.log10(out + 1e-6)
    gain = 10 ** (-np.maximum(0, db - threshold) * (1 - 1 / ratio) / 20)
    gain = np.interp(np.arange(len(x)), np.arange(len(gain)) * hop + hop / 2, gain)
    return x * (gain[:, None] if x.ndim == 2 else gain)


def warm(x, drive=1.5):
    """Soft saturation, level kept for quiet passages."""
    return np.tanh(x * drive) / drive


# --- Delivery --------------------------------------------------------------------

def finish(x, level=-18.0, fade=0.03, keep_below=-55.0, cut=True):
    """A one-shot ready to ship: no offset, no silence in front, tail faded out where it
    sinks into the hall, loudest 0.4 s at `level`, peaks below -2 dB."""
    x = band(x, 28)
    size = np.abs(x) if x.ndim == 1 else np.abs(x).max(1)
    if cut:
        smooth = ndimage.uniform_filter1d(size, 960)
        loud = np.flatnonzero(smooth > smooth.max() * 10 ** (keep_below / 20))
        first = np.flatnonzero(size > size.max() * 0.003)[0]
        x = x[max(0, first - 12): loud[-1] + 480]
    quiet = np.zeros((96,) + x.shape[1:])                      # 2 ms, so that the encoder meets no cliff
    x = np.concatenate([quiet, x])
    n, m = 120, min(len(x) // 3, int(fade * RATE) + len(x) // 6)
    ramp = np.ones(len(x))
    ramp[:n] = np.linspace(0, 1, n)
    ramp[-m:] = np.cos(np.linspace(0, np.pi / 2, m)) ** 2
    x = x * (ramp if x.ndim == 1 else ramp[:, None])
    gain = 10 ** ((level - loudest(x)) / 20)
    over = peak(x * gain) + 2
    if over > 5:                       # a tick must not be squashed to reach its level
        gain *= 10 ** (-(over - 5) / 20)
    return limit(x * gain, -2.0)


def save(name, x, quality=4, tags=None, out=None):
    """Writes an Ogg file and says how it measures."""
    path = os.path.join(out or OUT, name + ".ogg")
    os.makedirs(os.path.dirname(path), exist_ok=True)
    channels = 1 if x.ndim == 1 else 2
    command = ["oggenc", "-Q", "-s", "1", "-r", "-R", str(RATE), "-B", "16", "-C", str(channels), "-q", str(quality), "-o", path]
    for k, v in (tags or {}).items():
        command += ["-c", f"{k}={v}"]
    rng = np.random.default_rng(0)
    grain = (rng.random(x.shape) - rng.random(x.shape)) / 32768        # dither
    raw = (np.clip(x + grain, -1, 1) * 32767).astype("<i2").tobytes()
    subprocess.run(command + ["-"], input=raw, check=True)
    print(f"{name:34s} {len(x) / RATE:6.2f} s  {'mono  ' if channels == 1 else 'stereo'} "
          f"{loudness(x):6.1f} LUFS  loudest {loudest(x):6.1f}  peak {peak(x):5.1f} dB  "
          f"{os.path.getsize(path) / 1024:7.1f} kB")
    sys.stdout.flush()
    return path


def load(path):
    """Reads any sound file at the studio's rate."""
    raw = subprocess.run(["sox", path, "-t", "f32", "-r", str(RATE), "-"], capture_output=True, check=True).stdout
    channels = int(subprocess.run(["soxi", "-c", path], capture_output=True, text=True, check=True).stdout)
    x = np.frombuffer(raw, "<f4").astype(float)
    return x if channels == 1 else x.reshape(-1, channels)


# --- The band: notes to sound -------------------------------------------------------

FONT = "/usr/share/sounds/sf2/FluidR3_GM.sf2"


def _varlen(n):
    out = [n & 127]
    while n := n >> 7:
        out.append(128 | n & 127)
    return bytes(reversed(out))


def write_midi(path, parts, bpm):
    """parts: {name: (program or 'drums', [(beat, pitch, beats, velocity)], bends)}.
    `bends` is a list of (beat, -1..1) over two semitones and may be missing."""
    def chunk(kind, data):
        return kind + len(data).to_bytes(4, "big") + data

    tempo = int(60e6 / bpm).to_bytes(3, "big")
    chunks = [chunk(b"MTrk", b"\0\xff\x51\x03" + tempo + b"\0\xff\x2f\0")]
    free = [c for c in range(16) if c != 9]
    for name, (program, notes, *bends) in parts.items():
        drums = isinstance(program, str)
        ch = 9 if drums else free.pop(0)
        kit = int(program.split()[1]) if drums and " " in program else 0
        events = [(0, 0, bytes([0xC0 | ch, kit if drums else program]))]
        for beat, pitch, length, speed in notes:
            speed = int(np.clip(speed, 1, 127))
            events.append((int(beat * 480), 2, bytes([0x90 | ch, pitch, speed])))
            events.append((int((beat + length) * 480) - 1, 1, bytes([0x80 | ch, pitch, 0])))
        for beat, bend in (bends[0] if bends else []):
            v = int(np.clip(8192 + bend * 8191, 0, 16383))
            events.append((int(beat * 480), 1, bytes([0xE0 | ch, v & 127, v >> 7])))
        data, last = b"\0\xff\x03" + _varlen(len(name)) + name.encode(), 0
        for tick, _, message in sorted(events):
            data += _varlen(tick - last) + message
            last = tick
        chunks.append(chunk(b"MTrk", data + b"\0\xff\x2f\0"))
    with open(path, "wb") as f:
        f.write(b"MThd\0\0\0\6\0\1" + len(chunks).to_bytes(2, "big") + (480).to_bytes(2, "big") + b"".join(chunks))


def play_midi(path, seconds):
    """Renders a MIDI file dry (the hall is ours) to exactly `seconds`."""
    with tempfile.TemporaryDirectory() as d:
        wav = os.path.join(d, "x.wav")
        subprocess.run(["fluidsynth", "-ni", "-q", "-r", str(RATE), "-g", "0.6", "-R", "0", "-C", "0",
                        "-o", "synth.polyphony=512", "-O", "float", "-T", "wav", "-F", wav, FONT, path],
                       check=True, capture_output=True)
        x = load(wav)
    out = np.zeros((int(seconds * RATE), 2))
    out[: len(x)] = x[: len(out)]
    return out


def play(parts, bpm, seconds):
    """Renders each part alone, so that the mix can treat it: {name: stereo sound}."""
    from concurrent.futures import ThreadPoolExecutor

    def one(item):
        with tempfile.TemporaryDirectory() as d:
            path = os.path.join(d, "x.mid")
            write_midi(path, dict([item]), bpm)
            return item[0], play_midi(path, seconds)

    with ThreadPoolExecutor(8) as pool:
        return dict(pool.map(one, parts.items()))
