"""What all authoring forms share: their lines, and how `name=value` becomes the field of a C++ record.

    [heading] words name=value      begins a block; `#` begins a comment
    words name=value                a line of the block
      words name=value              an indented line belongs to the one above it
      name=value                    an indented line without words continues it

A value is a number, true or false, a member's name, or a text (in double quotes if it has blanks). `1.5,2` is a list,
or a record's fields in order; `1,2;3,4` is a list of records. `outer.inner=1` and `list.0.inner=1` reach inside.
"""
import difflib
import json
import math
import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "asset_builder"))
from cpp_records import Class, Enumeration  # noqa: E402
from job import ROOT, SourceError  # noqa: E402

TOKEN = re.compile(r'#.*|(?:"(?:\\.|[^"\\])*"|[^\s"])+|"')
PAIR = re.compile(r"([A-Za-z_][\w.]*)=(.*)")
WHOLE = re.compile(r"(std::)?u?int(\d+_t)?|unsigned|long")
WRAPPED = re.compile(r"(?:\w+::)*(vector|optional|Ref|OrderedMap)<(.*)>", re.DOTALL)


@dataclass
class Value:
    text: str
    place: str                          # file:line

    def fail(self, reason):
        raise SourceError(f"{self.place}: {reason}")

    def part(self, text):
        return Value(text, self.place)


@dataclass(eq=False)
class Line:
    place: str
    heading: str | None = None          # of a block
    words: list[str] = field(default_factory=list)
    values: dict[str, Value] = field(default_factory=dict)
    lines: list["Line"] = field(default_factory=list)

    def fail(self, reason):
        raise SourceError(f"{self.place}: {reason}")

    def take(self, what):
        """The next word, which must be there."""
        if not self.words:
            self.fail(f"{what} is missing")
        return self.words.pop(0)

    def take_one_of(self, known, what):
        word = self.take(what)
        if word not in known:
            self.fail(unknown(word, known, what))
        return word

    def take_if(self, known, otherwise=None):
        """The next word, if it is one of `known`."""
        return self.words.pop(0) if self.words and self.words[0] in known else otherwise

    def set(self, name, text):
        if name in self.values:
            self.fail(f"{name} is given twice")
        self.values[name] = Value(text, self.place)

    def suggest(self, name, text):
        self.values.setdefault(name, Value(text, self.place))

    def end(self, with_lines=False):
        """Nothing may be left over."""
        if self.words:
            self.fail(f'"{self.words[0]}" means nothing here')
        if self.lines and not with_lines:
            self.lines[0].fail("nothing can be indented below the line above")

    def absorb(self, other):
        for name, value in other.values.items():
            if name in self.values:
                value.fail(f"{name} is given twice")
            self.values[name] = value


def unknown(name, known, what):
    close = difflib.get_close_matches(name, known, 1)
    hint = f'; did you mean "{close[0]}"?' if close else f"; there are {', '.join(known)}" if 0 < len(known) <= 25 else ""
    return f'"{name}" is unknown as {what}{hint}'


def read_line(text, place):
    line = Line(place)
    if heading := re.match(r"\[([^\]]*)\]", text):
        line.heading, text = heading[1].strip(), text[heading.end():]
    for token in TOKEN.findall(text):
        if token == '"':
            line.fail("a text does not end")
        elif pair := PAIR.fullmatch(token):
            line.set(pair[1], pair[2])
        elif not token.startswith("#"):
            line.words.append(token)
    return line


def texts_of(file, values=()):
    """(text, place) of each line. "insert NAME a b" stands for NAME.part beside the file, with a for $1 and b for $2."""
    name = file.relative_to(ROOT) if file.is_relative_to(ROOT) else file
    for number, text in enumerate(file.read_text().splitlines(), 1):
        for order, value in enumerate(values, 1):
            text = text.replace(f"${order}", value)
        if not text.startswith("insert "):
            yield text, f"{name}:{number}"
            continue
        part, *own = text.split()[1:]
        if not file.with_name(f"{part}.part").is_file():
            raise SourceError(f"{name}:{number}: there is no {part}.part")
        yield from texts_of(file.with_name(f"{part}.part"), own)


def read_blocks(file):
    """The headings of a file, each with its lines."""
    blocks, above = [], []              # above: the lines that the next may belong to, with their indents
    for text, place in texts_of(file):
        line = read_line(text.strip(), place)
        indent = len(text) - len(text.lstrip())
        if line.heading is not None:
            blocks.append(line)
            above = [(-1, line)]
        elif not line.words and not line.values:
            continue
        elif not above:
            line.fail("a [heading] must come first")
        else:
            above = [(its, other) for its, other in above if its < indent]
            attach(line, above[-1][1], indent)
            above += [(indent, line)] if line.words else []
    return blocks


def attach(line, parent, indent):
    if line.words:
        parent.lines.append(line)
    elif indent:
        parent.absorb(line)
    else:
        line.fail("a line that only continues another must be indented")


def each_of(things, make):
    """`make` for each; the mistakes of all are told together."""
    made, mistakes = [], []
    for thing in things:
        try:
            made.append(make(thing))
        except SourceError as mistake:
            mistakes.append(str(mistake))
    if mistakes:
        raise SourceError("\n".join(mistakes))
    return made


def hinted(record, value, ending=""):
    """A record that stands where one of its bases is expected. Some have a longer name in texts."""
    return {"__type__": "Assets.Scripts.Vorn.Combat.Skills." + record.name + ending, "__value__": value}


def compact(value):
    return json.dumps(value, separators=(",", ":"))


class Filler:
    """Turns the values of lines into the JSON of the records of a catalogue."""

    def __init__(self, catalogue):
        self.catalogue = catalogue

    def record(self, line, record):
        """A record with all the line's values."""
        made = {}
        self.share_out(line, [(self.catalogue.fields(record), made)])
        return made

    def share_out(self, line, targets):
        """Gives each value to the first target that has its field. A target is (fields by name, the JSON to fill)."""
        for name, value in line.values.items():
            first, *inner = name.split(".")
            fields, made = next((target for target in targets if first in target[0]), ({}, None))
            if not fields:
                value.fail(unknown(first, [known for fields, _ in targets for known in fields], "a field of this line"))
            made[first] = self._field(fields[first], value, inner, made.get(first))

    def _field(self, described, value, inner=(), held=None):
        if names := described.marked_with("NameOf"):
            self._member(self.catalogue.find(names, described.owner), value)
            return value.text
        return self._value(described.type, described.owner, value, inner, held)

    def _value(self, type_, near, value, inner=(), held=None):
        if wrapped := WRAPPED.fullmatch(type_):
            how = {"vector": self._list, "OrderedMap": self._map}.get(wrapped[1], self._value)
            return how(wrapped[2].strip(), near, value, inner, held)
        declared = None if is_plain(type_) else self.catalogue.find(type_, near)
        if isinstance(declared, str):
            return self._value(declared, near, value, inner, held)
        if isinstance(declared, Class):
            return self._record(declared, value, inner, held or {})
        if inner:
            value.fail(f'there is no "{inner[0]}" inside a {type_}')
        return self._member(declared, value) if isinstance(declared, Enumeration) else plain(type_, value)

    def _list(self, element, near, value, inner, held):
        held = held or []
        if not inner:
            is_simple = is_plain(element) or isinstance(self.catalogue.find(element, near), Enumeration)
            parts = value.text.split("," if is_simple else ";") if value.text else []
            return [self._value(element, near, value.part(part)) for part in parts]
        if not inner[0].isdigit() or int(inner[0]) > len(held):
            value.fail(f'"{inner[0]}" is no place in this list; the next is {len(held)}')
        at = int(inner[0])
        held[at:at + 1] = [self._value(element, near, value, inner[1:], held[at] if at < len(held) else None)]
        return held

    def _map(self, element, near, value, inner, held):
        if not inner:
            value.fail("a map is filled by name.key=value")
        held = held or {}
        return {**held, inner[0]: self._value(element, near, value, inner[1:], held.get(inner[0]))}

    def _record(self, record, value, inner, held):
        fields = self.catalogue.fields(record)
        if inner:
            derived = {} if inner[0] in fields else {kind.name: kind for kind in self.catalogue.family(record)}
            if kind := derived.get(inner[0]):
                return hinted(kind, self._record(kind, value, inner[1:], held.get("__value__", {})))
            if inner[0] not in fields:
                value.fail(unknown(inner[0], fields, f"a field of {record.name}"))
            return {**held, inner[0]: self._field(fields[inner[0]], value, inner[1:], held.get(inner[0]))}
        parts = value.text.split(",")
        if not min(2, len(fields)) <= len(parts) <= len(fields):
            value.fail(f'"{value.text}" is no {record.name} ({",".join(fields)})')
        return held | {f.name: self._field(f, value.part(part)) for f, part in zip(fields.values(), parts)}

    @staticmethod
    def _member(enumeration, value):
        if value.text not in enumeration.members:
            value.fail(unknown(value.text, enumeration.members, f"a member of {enumeration.name}"))
        return enumeration.members[value.text]


def is_plain(type_):
    return type_ in ("bool", "float", "double", "std::string") or bool(WHOLE.fullmatch(type_))


def plain(type_, value):
    text = value.text
    if not is_plain(type_):
        value.fail(f"a {type_} cannot be written in a form")
    try:
        if type_ == "std::string":
            return json.loads(text) if text.startswith('"') else text
        if type_ == "bool":
            return {"true": True, "false": False}[text]
        number = int(text) if WHOLE.fullmatch(type_) else float(text)
        if math.isfinite(number) and "_" not in text and (type_ != "int" or abs(number) < 2 ** 31):
            return number
    except (ValueError, KeyError):
        pass
    wanted = {"bool": "true or false", "std::string": "a text", "float": "a number", "double": "a number"}
    return value.fail(f'"{text}" is not {wanted.get(type_, "a whole number")}')
