"""Mixes what a player has heard in a match, and judges it as a listener of a broadcast would.

    PLAY_SOUNDS=/tmp/heard.tsv build/test_play --gtest_filter=LobbyTest.AMatchCanBeListenedTo
    python3 listen.py /tmp/heard.tsv      makes ../build/sound/heard.ogg

The file says for each frame which clips sounded, and how loud."""
import collections
import os
import sys

import numpy as np

from studio import OUT, RATE, WORK, band, load, loudest, loudness, save

STEMS = ("commentary", "crowd", "music", "effects")
ECHO = 0.6    # the hall goes on after his last word
Sound = collections.namedtuple("Sound", "clip start end length gain")


def read(path):
    """Every sound once: when it began and ended, and its gain in between."""
    frames = collections.defaultdict(list)
    with open(path) as lines:
        for line in lines:
            time, number, volume, clip = line.rstrip("\n").split("\t")
            frames[number, clip].append((float(time), float(volume)))
    return [(clip, *zip(*points)) for (_, clip), points in frames.items()]


def mix(heard):
    """The four stems, and the list of all sounds."""
    clips, sounds = {}, []
    length = int((max(times[-1] for _, times, _ in heard) + 5) * RATE)
    stems = {name: np.zeros((length, 2), "f4") for name in STEMS}
    for clip, times, volumes in heard:
        if clip not in clips:
            x = load(os.path.join(OUT, "..", clip))
            clips[clip] = (x[:, None].repeat(2, 1) if x.ndim == 1 else x).astype("f4")
        x, start = clips[clip], int(times[0] * RATE)
        count = int((times[-1] - times[0]) * RATE) + RATE // 50
        whole = count > len(x) - RATE // 15
        count = max(count, len(x)) if whole else count                # a loop goes round
        count = min(count, length - start)
        gain = np.interp(np.arange(count) / RATE + times[0], times, volumes)
        if not whole:
            gain[-RATE // 50:] *= np.linspace(1, 0, RATE // 50)
        stems[clip.split("/")[1]][start: start + count] += np.resize(x, (count, 2)) * gain[:, None].astype("f4")
        sounds.append(Sound(os.path.basename(clip)[:-4], times[0], times[0] + count / RATE, len(x) / RATE, volumes))
    return stems, sorted(sounds, key=lambda s: s.start)


def top(x):
    return 20 * np.log10(np.abs(x).max() + 1e-9)


def over(stems, sound):
    """How far his voice stands above all the rest while he speaks, where consonants lie, in dB."""
    a, b = int(sound.start * RATE), int((sound.end - ECHO) * RATE)
    speech = band(stems["commentary"][a:b], 300, 4000)
    rest = band(sum(stems[name][a:b] for name in STEMS[1:]), 300, 4000)
    return 10 * np.log10((speech ** 2).mean() / ((rest ** 2).mean() + 1e-12))


def tell_of(speech, stems):
    clear = [over(stems, s) for s in speech]
    pairs = list(zip(speech, speech[1:]))
    cut = [s for s in speech if s.end - s.start < s.length - 0.1]
    print(f"\n{len(speech)} lines of {len({s.clip for s in speech})} kinds; over the rest by {np.median(clear):.1f} dB, at least {min(clear):.1f}")
    print("  overlapping  ", ", ".join(f"{b.clip} in {a.clip} ({a.end - ECHO - b.start:.1f} s)" for a, b in pairs if a.end - ECHO - b.start > 0.1) or "none")
    print("  cut off      ", ", ".join(s.clip for s in cut) or "none")
    again = collections.defaultdict(list)
    for s in speech:
        again[s.clip].append(s.start)
    soon = [(min(np.diff(t)), clip) for clip, t in again.items() if len(t) > 1]
    print("  soonest again", ", ".join(f"{clip} {gap:.0f} s" for gap, clip in sorted(soon)[:12]) or "none")
    pauses = [b.start - a.end + ECHO for a, b in pairs]
    print(f"  pauses        median {np.median(pauses):.1f} s, longest {max(pauses):.1f} s")


if __name__ == "__main__":
    stems, sounds = mix(read(sys.argv[1]))
    whole = sum(stems.values())
    print(f"{len(whole) / RATE:.0f} s, {loudness(whole):.1f} LUFS, loudest {loudest(whole):.1f}, peak {top(whole):.1f} dB, "
          f"{(np.abs(whole) > 1).any(1).sum()} samples clipped")
    for name, x in stems.items():
        print(f"  {name:11s}{loudness(x):6.1f} LUFS  loudest {loudest(x):6.1f}  peak {top(x):6.1f}")

    speech = [s for s in sounds if os.path.exists(f"{OUT}/commentary/{s.clip}.ogg")]
    if len(speech) > 1:
        tell_of(speech, stems)

    # How much the hall lives: its loudness from second to second, from its quiet to its loud tenth
    crowd = stems["crowd"][: len(whole) // RATE * RATE].reshape(-1, RATE * 2)
    level = 10 * np.log10((crowd ** 2).mean(1) + 1e-9)
    level = level[level > -60]
    if len(level):
        print(f"\nhall: from {np.percentile(level, 10):.1f} to {np.percentile(level, 90):.1f} dB")
    save("heard", whole.clip(-1, 1), out=WORK)
    if "--lines" in sys.argv:
        for s in sounds:
            print(f"{s.start:7.2f} {s.end - s.start:5.2f} {s.clip}")
