"""How Korean is pronounced, in the phonetic letters of the speech model.

A written syllable has a first consonant, a vowel and perhaps an end; where two syllables meet, end and first change each other."""
import re

FIRST = "k kk n t tt ɾ m p pp s ss - ʨ ʨʨ ʨʰ kʰ tʰ pʰ h".split()
VOWEL = "a ɛ ja jɛ ʌ e jʌ je o wa wɛ we jo u wʌ we wi ju ɯ ɯi i".split()
END = "- k k k n n n t l k m l l l l l m p p t t ŋ t t k t p t".split()

# Before a vowel an end moves to the next syllable: by its number, what stays and what moves
MOVES = {1: (0, 0), 2: (0, 1), 3: (1, 9), 4: (0, 2), 5: (4, 12), 6: (0, 2), 7: (0, 3), 8: (0, 5), 9: (8, 0), 10: (8, 6), 11: (8, 7),
         13: (8, 16), 15: (0, 5), 16: (0, 6), 17: (0, 7), 18: (17, 9), 19: (0, 9), 20: (0, 10), 22: (0, 12), 23: (0, 14), 24: (0, 15),
         25: (0, 16), 26: (0, 17), 27: (0, 11)}
SILENT, H = 11, 18
SOFT = {"k": "ɡ", "t": "d", "p": "b", "ʨ": "ʥ"}
NASAL = {"k": "ŋ", "t": "n", "p": "m"}


def word(text):
    syllables = [[(ord(c) - 0xAC00) // 588, (ord(c) - 0xAC00) // 28 % 21, (ord(c) - 0xAC00) % 28] for c in text]
    for a, b in zip(syllables, syllables[1:]):
        if b[0] == SILENT and a[2] in MOVES:
            a[2], b[0] = MOVES[a[2]]
            if VOWEL[b[1]] == "i":
                b[0] = {3: 12, 16: 14}.get(b[0], b[0])
        elif a[2] in (6, 15, 27) and b[0] in (0, 3, 12):            # an h at the end makes the next consonant breathe
            a[2], b[0] = {6: 4, 15: 8, 27: 0}[a[2]], {0: 15, 3: 16, 12: 14}[b[0]]
        elif b[0] == H and a[2] in (1, 7, 17, 19, 22):
            a[2], b[0] = 0, {1: 15, 7: 16, 17: 17, 19: 16, 22: 14}[a[2]]
    out, end = "", "-"
    for first, vowel, last in syllables:
        first = FIRST[first]
        if first in "nm" and end in NASAL:
            out = out[:-1] + NASAL[end]
        elif first + end in ("ɾl", "ɾn", "nl"):
            out, first = out[:-1] + "l", "l"
        elif first == "ɾ" and end in "mŋ":
            first = "n"
        elif out and end not in NASAL:
            first = SOFT.get(first, first)
        end = END[last]
        if first[:1] == first[1:]:      # a double letter is a hard consonant: the model has only the plain one
            first = first[0]
        out += first.strip("-") + VOWEL[vowel] + end.strip("-")
    return re.sub("s(?=[ij])", "ɕ", out)


def pronounce(text):
    return re.sub("[가-힣]+", lambda found: word(found[0]), text)
