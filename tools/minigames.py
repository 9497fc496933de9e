"""What the checks of the minigames share: the stages, and what the game's own files say."""
import json
import re
import sys
import tomllib
from pathlib import Path
from xml.parsers import expat

ROOT = Path(__file__).resolve().parents[1]
CONTEST, DUNK_SHOT, DRIBBLE_RUN, CARD_FLIP, NUMBER_HOP = 1, 2, 3, 5, 6


def stages(game):
    """Its stages as the server sends them, from the first level on."""
    return [row for row in json.loads((ROOT / "server/data/minigames.json").read_text()) if row["type"] == game]


def pieces_of(stage):
    """Which pieces of course a stage of the two runs has. 99 stands for none."""
    return [number for number in stage[1:7] if number != 99]


def promised_gold(run):
    """What the stages of the dunk or the dribble run take each piece to hold."""
    return tomllib.loads((ROOT / "tools/economy/input/modes.toml").read_text())["minigames"][run + "_gold"]


def figure(path, pattern):
    """A number that stands in one of the game's files."""
    return float(re.search(pattern, (ROOT / path).read_text())[1])


class Element:
    """An element of a scene's file. The usual XML readers forget the lines."""

    def __init__(self, tag, words, line):
        self.tag, self.words, self.line, self.children = tag, words, line, []

    def numbers(self, word):
        return tuple(map(float, self.words[word].split()))

    def place(self, word="position"):
        """The middle of what it stands in, unless the file says otherwise."""
        return self.numbers(word) if word in self.words else (0.0, 0.0, 0.0)

    def all(self, tag):
        """Those below it, in the order of the file."""
        return [found for child in self.children for found in [child] * (child.tag == tag) + child.all(tag)]


def read(path):
    """The file's outermost element."""
    parser, above = expat.ParserCreate(), [Element("", {}, 0)]

    def begin(tag, words):
        above[-1].children.append(Element(tag, words, parser.CurrentLineNumber))
        above.append(above[-1].children[-1])

    parser.StartElementHandler, parser.EndElementHandler = begin, lambda tag: above.pop()
    try:
        parser.Parse((ROOT / path).read_bytes(), True)
    except expat.ExpatError as error:
        sys.exit(f"{path}:{error.lineno}: {expat.ErrorString(error.code)}")
    return above[0].children[0]


def tell(count, faults):
    """Prints them below each other. The result is the program's exit code."""
    print(*faults, f"{count} stages, {len(faults)} faults", sep="\n")
    return bool(faults)
