"""Speaks the hall announcer's lines in six languages.

    python3 commentary.py [phrase prefix ...]      e.g. Bang_ Block_

A speech program reads the line; then its voice is taken apart into mouth and vocal folds.
The mouth stays, the folds are new: they follow an announcer's melody, strain when he
shouts, and hold the last vowel. The result leaves the loudspeakers under the hall's roof."""
import csv
import os
import subprocess
import sys
import tempfile
import zlib
from concurrent.futures import ProcessPoolExecutor

import numpy as np
from scipy import signal

from studio import OUT, RATE, band, bell_eq, finish, hall, load, loudest, save, squeeze, warm

# One announcer for each language: program, its voice, speed, and the middle of his voice in Hz
SPEAKERS = {
    "EN": ("flite", "rms", 0.86, 150), "KR": ("espeak", "ko+m3", 178, 158), "FR": ("espeak", "fr-fr+m3", 172, 155),
    "JP": ("espeak", "ja+m3", 180, 160), "CN": ("espeak", "cmn+m3", 176, 158), "DE": ("espeak", "de+m3", 166, 148),
}

# How a line is said: (melody over its length, range of the melody, how long the last vowel is held, strain)
STYLES = {
    "welcome": ([(0, 1.02), (0.3, 1.12), (0.6, 1.0), (0.85, 1.3), (1, 1.08)], 1.5, 1.35, 0.35),
    "play": ([(0, 1.08), (0.5, 1.22), (0.85, 1.42), (1, 1.34)], 1.4, 1.2, 0.5),
    "shout": ([(0, 1.3), (0.25, 1.72), (0.6, 1.66), (1, 1.1)], 1.25, 1.75, 0.9),
}

# What he says, a phrase a row, and in further rows the other words that he has for what happens all the time. A phrase
# with one text alone belongs to no language. Japanese is written in kana, the way the speech program reads it.
LINES = {}
with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), "calls.tsv"), encoding="utf8") as table:
    for row in csv.DictReader(table, delimiter="\t", quoting=csv.QUOTE_NONE):
        LINES.setdefault(row["prefix"], []).append(row)

FS, HOP, SIZE = 24000, 120, 2048


def read(code, text):
    """The plain reading, at the vocoder's rate, without silence round it."""
    program, voice, speed, _ = SPEAKERS[code]
    with tempfile.TemporaryDirectory() as d:
        wav = os.path.join(d, "x.wav")
        if program == "flite":
            subprocess.run(["flite", "-voice", voice, "--setf", f"duration_stretch={speed}", "-t", text, "-o", wav], check=True)
        else:
            subprocess.run(["espeak-ng", "-v", voice, "-s", str(speed), "-p", "55", "-g", "2", "-w", wav, text], check=True, capture_output=True)
        x = load(wav)
    x = signal.resample_poly(x if x.ndim == 1 else x.mean(1), 1, 2)
    loud = np.flatnonzero(np.abs(x) > 0.02 * np.abs(x).max())
    x = x[max(0, loud[0] - 480): loud[-1] + 960]
    return np.concatenate([np.zeros(480), x / np.abs(x).max(), np.zeros(960)])


def melody(x):
    """Pitch every 5 ms by autocorrelation; 0 where the folds rest."""
    low = signal.sosfilt(signal.butter(3, [60, 1000], "band", fs=FS, output="sos"), x)
    n, out, power = 960, [], []
    low = np.pad(low, n // 2)
    for i in range(0, len(x), HOP):
        w = low[i: i + n] * np.hanning(n)
        a = np.fft.irfft(np.abs(np.fft.rfft(w, 2 * n)) ** 2)[:n]
        win = np.fft.irfft(np.abs(np.fft.rfft(np.hanning(n), 2 * n)) ** 2)[:n]
        a = a / (win / win[0] + 1e-3)
        lo, hi = FS // 330, FS // 65
        peaks = [k for k in range(lo, hi) if a[k] >= a[k - 1] and a[k] > a[k + 1]]
        power.append(a[0])
        if a[0] <= 0 or max((a[k] for k in peaks), default=0) <= 0:
            out.append(0)
            continue
        best = max(a[k] for k in peaks)
        k = next(k for k in peaks if a[k] > 0.9 * best)          # the shortest good period, not its double
        out.append(FS / k if a[k] > 0.5 * a[0] else 0)
    f0 = np.array(out)
    f0[np.array(power) < 2e-4 * max(power)] = 0
    return signal.medfilt(f0, 5)


def mouth(x, f0):
    """The smooth spectrum of each 5 ms: what the mouth lets through, without the pitch."""
    pad = np.pad(x, SIZE)
    f = np.fft.rfftfreq(SIZE, 1 / FS)
    q = np.arange(SIZE) / FS
    q = np.minimum(q, SIZE / FS - q)
    out = np.zeros((len(f0), len(f)))
    for i, p in enumerate(f0):
        p = p or 220.0
        n = int(1.5 * FS / p)
        w = np.hanning(2 * n + 1)
        w /= np.sqrt((w ** 2).sum())
        c = SIZE + i * HOP
        power = np.abs(np.fft.rfft(pad[c - n: c + n + 1] * w, SIZE)) ** 2 + 1e-10
        k = max(1, int(p / 2 * SIZE / FS))
        both = np.concatenate([power[k:0:-1], power, power[-2:-k - 2:-1]])
        total = np.cumsum(np.concatenate([[0], both]))
        power = (total[2 * k + 1:] - total[: -2 * k - 1]) / (2 * k + 1)
        c = np.fft.irfft(np.log(power + 1e-10))
        c *= np.sinc(q * p) * (1.18 - 0.18 * np.cos(2 * np.pi * q * p))
        out[i] = np.fft.rfft(c).real
    return out


def minimum_phase(log_power):
    c = np.fft.irfft(log_power / 2)
    c[1: SIZE // 2] *= 2
    c[SIZE // 2 + 1:] = 0
    return np.exp(np.fft.rfft(c))


def say(code, text, style, rng):
    """Reads a line and lets an announcer say it."""
    shape, wide, hold, strain = STYLES[style]
    x = read(code, text)
    f0, centre = melody(x), SPEAKERS[code][3]
    envelope = mouth(x, f0)
    voiced = f0 > 0
    frames = np.arange(len(f0))
    smooth = np.interp(frames, frames[voiced], f0[voiced])
    smooth = np.exp(np.convolve(np.pad(np.log(smooth), 4, "edge"), np.hanning(11)[1:-1] / np.hanning(11).sum(), "valid"))
    middle = np.exp(np.log(smooth[voiced]).mean())

    # the speech program ends its vowels at 4 kHz and jumps from one to the next; a throat does neither
    f = np.fft.rfftfreq(SIZE, 1 / FS)
    top = envelope[:, (f > 2300) & (f < 3700)].max(1, keepdims=True)
    floor = top - np.log(10) / 10 * (7 + 15 * np.log2(np.maximum(f, 3000) / 3000))
    floor[:, f < 3300] = -99
    envelope = np.where(voiced[:, None], np.logaddexp(envelope, floor), envelope)
    soft = np.hanning(9)[1:-1] / np.hanning(9).sum()
    glide = signal.fftconvolve(np.pad(envelope, ((3, 3), (0, 0)), "edge"), soft[:, None], "valid")
    inside = np.convolve(voiced, np.ones(5), "same") > 4.5
    envelope = np.where(inside[:, None], glide, envelope)

    # weight: what is louder than its surroundings is said longer and higher, the rest slips by
    heard = np.where(voiced, envelope[:, 25:260].mean(1), np.nan)          # 300 to 3000 Hz
    heard = np.interp(frames, frames[voiced], heard[voiced])
    near, wide_ = (np.exp(-0.5 * (np.arange(-60, 61) / w) ** 2) for w in (4, 28))
    even = lambda y, w: np.convolve(np.pad(y, 60, "edge"), w / w.sum(), "valid")
    stress = np.tanh((even(heard, near) - even(heard, wide_)) / 1.6)

    # time: the text runs, the last vowel is held, pauses are a breath
    loud = np.exp(envelope[:, 4:120].mean(1) / 2) * voiced
    tail = frames > 0.6 * frames[voiced][-1]
    held = frames[tail][np.argmax(loud[tail])]
    speed = 1 + 0.22 * stress * voiced
    near = np.exp(-0.5 * ((frames - held) / 9.0) ** 2)
    speed += (hold - 1) * 2.6 * near * voiced
    power = np.array([np.abs(x[i * HOP: i * HOP + 480]).max() for i in frames])
    silent = np.convolve(power < 0.01, np.ones(13), "same") > 12.5       # longer than any stop consonant
    speed[silent] = 0.22
    when = np.concatenate([[0], np.cumsum(speed)]) * HOP                # output sample of each frame
    n = int(when[-1])
    source = np.interp(np.arange(n), when, np.arange(len(when)))        # frame that sounds at each output sample

    t = np.arange(n) / FS
    pitch = centre * (np.interp(source, frames, smooth) / middle) ** wide * np.interp(np.linspace(0, 1, n), *zip(*shape))
    late = np.clip((np.arange(n) - when[held]) / (0.12 * FS), 0, 1)
    pitch *= np.exp(0.11 * np.interp(source, frames, stress))
    pitch *= 1 + 0.014 * late * np.sin(2 * np.pi * 5.4 * t)             # a held vowel trembles
    drift = signal.lfilter([0.01], [1, -0.99], rng.standard_normal(n))
    pitch = np.clip(pitch * (1 + 0.05 * drift), 70, 420)

    lift = strain * (7.5 * np.exp(-0.5 * (np.log2(np.maximum(f, 30) / 2700) / 0.75) ** 2) - 5 * np.exp(-0.5 * (np.log2(np.maximum(f, 30) / 180) / 0.8) ** 2))
    stretch = 1 + 0.045 * strain                                        # an open jaw moves the formants up
    husky = np.clip((f - 1800) / 7000, 0.02, 0.75) + 0.05 * strain
    keep, air = np.sqrt(np.clip(1 - husky, 0, 1)), np.sqrt(np.clip(husky, 0, 1))

    out = np.zeros(n + SIZE)
    at, odd = 0.0, 1
    while at < n - 1:
        i = int(at)
        k = min(len(f0) - 1, int(source[i]))
        on = voiced[k]
        period = FS / pitch[i] if on else 96.0
        e = np.interp(f / stretch, f, envelope[k]) + lift * (np.log(10) / 10 if on else 0)
        h = minimum_phase(e)
        length = int(period)
        noise = np.fft.rfft(rng.standard_normal(length), SIZE)
        if on:
            odd = -odd
            rough = 1 + odd * 0.09 * strain * late[i] + 0.03 * rng.standard_normal()
            delay = np.exp(-2j * np.pi * f / FS * (at - i))
            blow = h * (keep * np.sqrt(period) * rough * delay + air * noise)
        else:
            blow = h * noise
        out[i: i + SIZE] += np.fft.irfft(blow)
        at += period * (1 + 0.006 * rng.standard_normal() if on else 1)
    out = signal.resample_poly(out[: n + 1200], 2, 1)
    return out / np.abs(out).max()


def loudspeaker(x):
    """Horn loudspeakers under the roof: no bass, no air, a bit too loud."""
    x = squeeze(x / np.abs(x).max(), -18, 3, 0.004, 0.1, wrap=False)
    x = bell_eq(bell_eq(band(band(x, 190, None, 2), None, 7800, 2), 2100, 3.5, 0.8), 420, -2, 1)
    return warm(x / np.abs(x).max(), 1.5)


def in_the_hall(x, crowd, rng, under=-20):
    """Near cluster, far clusters a moment later, the hall, and the people below. All of it
    steps back while he speaks and comes up when he breathes, so that every word is caught."""
    n = len(x) + int(0.25 * RATE)
    both = np.zeros((n, 2))
    for late, left, right in ((0, 1, 1), (0.083, 0.26, 0.10), (0.137, 0.08, 0.20)):
        i = int(late * RATE)
        both[i: i + len(x)] += (x if not late else band(x, None, 3400, 1))[:, None] * [left, right]
    out = hall(both, 0.3, 1.9, tail=0.85, seed=3)
    dry = np.pad(x, (0, len(out) - len(x)))[:, None].repeat(2, 1)
    back = out - dry
    if crowd is not None:
        i = rng.integers(0, max(1, len(crowd) - len(out)))
        bed = crowd[i: i + len(out)]
        bed = np.pad(bed, ((0, len(out) - len(bed)), (0, 0)))
        fade = np.clip(np.arange(len(out)) / (0.12 * RATE), 0, 1) * np.clip((len(out) - np.arange(len(out))) / (0.9 * RATE), 0, 1)
        back += bed * fade[:, None] * 10 ** ((loudest(dry) + under + 8 - loudest(bed)) / 20)
    return dry + squeeze(back, -34, 2.4, 0.004, 0.22, key=dry / np.abs(dry).max(), wrap=False)


def clear(x, level):
    """Words are caught between 300 and 4000 Hz: who has little there speaks up."""
    ready = lambda level: finish(x, level, fade=0.2, keep_below=-40)
    line = ready(level)
    words = band(line[:-int(0.6 * RATE)], 300, 4000)
    missing = -26 - 10 * np.log10((words ** 2).mean())
    return ready(level + min(missing, 2.5)) if missing > 0.5 else line


def make(job):
    prefix, code, take = job
    texts = LINES[prefix][take]
    style = texts["style"]
    name = prefix + (code if texts["KR"] else "") + (f".{take + 1}" if take else "")
    rng = np.random.default_rng(zlib.crc32((prefix + code + str(take or "")).encode()))
    x = loudspeaker(say(code, texts[code], style, rng))
    bed = os.path.join(OUT, "crowd", "crowd_cheer.ogg" if style == "shout" else "crowd_ambience.ogg")
    # one channel: 728 lines in stereo would be a third of the whole game
    out = in_the_hall(x, load(bed) if os.path.exists(bed) else None, np.random.default_rng(0) if style == "shout" else rng)
    save("commentary/" + name, clear(out.mean(1), -15.5 if style == "shout" else -17))


if __name__ == "__main__":
    with ProcessPoolExecutor() as pool:
        jobs = [(prefix, code, take) for prefix in sys.argv[1:] or LINES for take, texts in enumerate(LINES[prefix]) for code in SPEAKERS if texts[code]]
        list(pool.map(make, jobs))
