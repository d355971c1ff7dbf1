"""The tables that people write by hand in tools/balance. What slipped in a row is told with its line."""
import re
import tomllib
from dataclasses import dataclass
from pathlib import Path

from forms import each_of, unknown
from job import ROOT, SourceError

BALANCE = ROOT / "tools" / "balance"
DUNGEONS = BALANCE / "dungeons.toml"
# What a row must say, and what it may. Words that begin with a capital are columns of HeroConfig.
WORDS = {
    "monster": ("group name map kind ai speed skills", "sub flies passives mind cast"),
    "pet": ("group name lowest skills", "flies figure ai mind cast"),
    "hero": ("group sub name skill", "start duels health attack defence ward second_jump moves arcane_passive ai mind cast"),
    "hero.skill": ("id name power cooldown unlock tactic", "ground damage power_text seconds_per_tactic_rune"),
    "passive": ("id name icon unlock", "levels each values"),
    "ancient": ("id name cooldown charges", "power extra magic"),
}


def shown(file):
    return file.relative_to(ROOT) if file.is_relative_to(ROOT) else file


def place_of(file, text):
    """Where it stands first."""
    return f"{shown(file)}:{file.read_text().partition(text)[0].count(chr(10)) + 1}"


def read_toml(file):
    try:
        return tomllib.loads(file.read_text())
    except tomllib.TOMLDecodeError as error:
        raise SourceError(f"{shown(file)}: {error}") from error


@dataclass
class Row:
    """One [[table]] of a file."""
    file: Path
    table: str
    text: str                           # of the file, from this row on
    line: int
    values: dict

    def place(self, word=""):
        """Where it says this, else where it begins."""
        found = re.search(rf"^{re.escape(word)}\b", self.text, re.MULTILINE) if word else None
        return f"{shown(self.file)}:{self.line + (self.text.count(chr(10), 0, found.start()) if found else 0)}"

    def fail(self, word, reason):
        raise SourceError(f"{self.place(word)}: {reason}")

    def check(self, choices):
        """`choices`: by word, what its value can be."""
        must, may = (words.split() for words in WORDS[self.table])

        def check_word(word):
            if word not in must + may and not word[0].isupper():
                self.fail(word, unknown(word, must + may, f"a word of [[{self.table}]]"))
            if word in choices and self.values[word] not in choices[word]:
                self.fail(word, unknown(str(self.values[word]), [str(choice) for choice in choices[word]], f"the {word} of a {self.table}"))
        each_of(self.values, check_word)

    def check_whole(self):
        for word in WORDS[self.table][0].split():
            if word not in self.values:
                self.fail("", f"{self.values.get('name', f'this {self.table}')} has no {word}")


def of_monsters():
    campaign = read_toml(DUNGEONS)
    return {"kind": campaign["kind"], "map": [0, *(place["id"] for place in campaign["map"])]}


def read_rows(file, table):
    """All [[table]] of a file, whose words are known."""
    text, written = file.read_text(), read_toml(file)
    starts = [found.start() for found in re.finditer(rf"^\[\[{re.escape(table)}\]\]", text, re.MULTILINE)]
    rows = [Row(file, table, text[start:], text.count("\n", 0, start) + 1, values) for start, values in zip(starts, rows_of(written, table))]
    choices = {"monster": of_monsters, "pet": lambda: {"lowest": written["rarity"]}}.get(table, dict)()
    each_of(rows, lambda row: row.check(choices))
    return rows


def read_whole_rows(file, table):
    """The same where each must say all that the game's tables need. A test's monsters may say less."""
    rows = read_rows(file, table)
    each_of(rows, Row.check_whole)
    return rows


def place_of_row(file, name):
    """Where NAME = {…} stands, or [….NAME]."""
    text = file.read_text()
    found = re.search(rf'^(\[.*\.)?"?{name}\b', text, re.MULTILINE)
    return f"{shown(file)}:{text.count(chr(10), 0, found.start()) + 1}" if found else shown(file)


def check_lines(file, rows, must, may=""):
    """For rows that are mostly one line each: NAME = {…}."""
    must, known = must.split(), [*must.split(), *may.split()]

    def check(name):
        place = place_of_row(file, name)
        for word in rows[name]:
            if word not in known:
                raise SourceError(f"{place}: {unknown(word, known, f'a word of {name}')}")
        for word in must:
            if word not in rows[name]:
                raise SourceError(f"{place}: {name} has no {word}")
    each_of(rows, check)


def rows_of(written, table):
    """`a.b` are the rows `b` of all rows `a`."""
    rows = [written]
    for name in table.split("."):
        rows = [below for row in rows for below in row.get(name, [])]
    return rows
