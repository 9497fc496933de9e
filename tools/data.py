"""What economy and tables share: how they read their input, and how their checks tell what is wrong."""
import sys

# ---------------------------------------------------------------- reading


def lines(path):
    """Without comments and empty lines."""
    plain = (line.split("#")[0].rstrip() for line in path.read_text().splitlines())
    return [line for line in plain if line]


def number(word):
    for kind in (int, float):
        try:
            return kind(word)
        except ValueError:
            pass
    return word


def rows_of(lines):
    """Rows under a line of column names; the last column may hold several words."""
    names = lines[0].split()
    return [dict(zip(names, map(number, line.split(None, len(names) - 1)))) for line in lines[1:]]


def table(path):
    return rows_of(lines(path))


def sections(path):
    """The lines under each [heading]."""
    found = {}
    for line in lines(path):
        if line.startswith("["):
            part = found.setdefault(line[1:line.index("]")], [])
        else:
            part.append(line)
    return found


# ---------------------------------------------------------------- checking

faults, asked = [], 0


def expect(holds, text):
    global asked
    asked += 1
    if not holds:
        faults.append(text)


def tell():
    """Prints the faults, one a line, and ends the program with 1 if there are any."""
    print("\n".join(faults) or f"{asked} checks, all hold")
    sys.exit(bool(faults))
