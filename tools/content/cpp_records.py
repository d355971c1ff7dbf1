"""What the game's C++ sources declare: classes with their FIELD lines, and ENUM lines. Forms are checked against it."""
import re
from dataclasses import dataclass, field

NOISE = re.compile(r'''//[^\n]*|/\*.*?\*/|R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\\n])*"|'(?:\\.|[^'\\\n])\'''', re.DOTALL)
DECLARATION = re.compile(r"""
    \bnamespace\s+(?P<space>[\w:]+)\s*\{
  | (?<!enum\ )\b(?:class|struct)\s+(?P<name>\w+(?:::\w+)*)(?:\s+final)?\s*(?::(?!:)(?P<bases>[^{};()]*))?\{
  | \b(?P<macro>FIELD|ENUM)\(
  | \busing\s+(?P<alias>\w+)\s*=\s*(?P<meaning>[^;]+);
  | \bstatic\s+constexpr\s+[\w:]+\s+kind\s*=\s*[\w:]+::(?P<kind>\w+)\s*;
  | (?P<brace>[{}])
""", re.VERBOSE)


@dataclass(eq=False)
class Declared:
    path: tuple[str, ...]               # ("battle", "SkillConfig")
    file: str

    @property
    def name(self):
        return self.path[-1]


@dataclass(eq=False)
class Enumeration(Declared):
    members: dict[str, int]


@dataclass(eq=False)
class Alias(Declared):
    meaning: str


@dataclass(eq=False)
class Class(Declared):
    bases: list[str]
    fields: list["Field"] = field(default_factory=list)
    kind: str | None = None             # Y of `static constexpr X kind = X::Y;` or of a base such as `BuffOf<X::Y, ..>`


@dataclass(eq=False)
class Field:
    name: str
    type: str
    marks: list[str]
    owner: Class

    def marked_with(self, template):
        """The X of a mark `template<X>{}`."""
        for mark in self.marks:
            if found := re.fullmatch(rf"(?:\w+::)*{template}<(.*)>\{{\}}", mark):
                return found[1]
        return None

    @property
    def marked_members(self):
        """The members of enumerations among its marks."""
        return [mark.rpartition("::")[2] for mark in self.marks if re.fullmatch(r"\w+(::\w+)+", mark)]


def split_list(text, start=0):
    """The parts between the outermost commas, up to the bracket that closes the list."""
    parts, depth, begin = [], 0, start
    for at, letter in enumerate(text[start:], start):
        depth += (letter in "(<{") - (letter in ")>}")
        if depth < 0:
            return [*parts, text[begin:at].strip()]
        if letter == "," and depth == 0:
            parts.append(text[begin:at].strip())
            begin = at + 1
    return [*parts, text[begin:].strip()]


def number_members(declarations):
    members, following = {}, 0
    for declaration in filter(None, declarations):
        name, _, given = (part.strip() for part in declaration.partition("="))
        members[name] = following if not given else members[given] if given in members else int(given)
        following = members[name] + 1
    return members


class Catalogue:
    """All that some sources declare, found by name as the compiler would: the nearest of several holds."""

    def __init__(self, files):
        self.by_name = {}
        for file in files:
            self._read(str(file), NOISE.sub(" ", file.read_text()))

    def find(self, name, near=None):
        """The class or enumeration that `name` means inside `near`; the text for which an alias stands; or None."""
        wanted = tuple(name.split("::"))
        found = [d for d in self.by_name.get(wanted[-1], []) if d.path[-len(wanted):] == wanted]
        if near:
            found = self._inherited(wanted, near) or sorted(found, key=lambda d: distance(d, len(wanted), near))
        if found and isinstance(found[0], Alias):
            alias = found[0]
            is_other = alias.meaning.rpartition("::")[2] != alias.name or "::" in alias.meaning
            return (is_other and self.find(alias.meaning, Declared(alias.path[:-1], alias.file))) or alias.meaning
        return found[0] if found else None

    def nested(self, owner, name):
        """What `owner` itself declares under that name."""
        is_there = any(d.path == (*owner.path, name) for d in self.by_name.get(name, []))
        return self.find(name, owner) if is_there else None

    def ancestry(self, described):
        """The class, then its known bases."""
        line = [described]
        for name in described.bases:
            base = self.find(name, Declared(described.path[:-1], described.file))
            if isinstance(base, Class) and base is not described:
                line += self.ancestry(base)
        return line

    def fields(self, record):
        """By name, in the order of the record: the base's first."""
        return {f.name: f for described in reversed(self.ancestry(record)) for f in described.fields}

    def family(self, base):
        """The classes derived from `base`."""
        classes = [d for named in self.by_name.values() for d in named if isinstance(d, Class)]
        return [described for described in classes if base in self.ancestry(described)[1:]]

    def kinds(self, base):
        """The classes derived from `base`, by the member that each names as its `kind`."""
        classes = [d for named in self.by_name.values() for d in named if isinstance(d, Class) and d.kind]
        return {described.kind: described for described in classes if base in self.ancestry(described)}

    def _inherited(self, wanted, near):
        if not isinstance(near, Class):
            return []
        places = [(*described.path, *wanted) for described in self.ancestry(near)]
        return [d for place in places for d in self.by_name.get(wanted[-1], []) if d.path == place]

    def _add(self, declared):
        self.by_name.setdefault(declared.name, []).append(declared)
        return declared

    def _read(self, file, text):
        scopes = [Declared((), file)]   # one for each open brace
        for found in DECLARATION.finditer(text):
            scope = scopes[-1]
            if found["space"]:
                scopes.append(Declared((*scope.path, *found["space"].split("::")), file))
            elif found["name"]:
                path, written = (*scope.path, *found["name"].split("::")), found["bases"] or ""
                if with_extras := re.search(r"SkillWith<(\w+),\s*(\w+)>", written):
                    written = with_extras[1]
                    self._add(Alias((*path, "Extras"), file, with_extras[2]))
                bases = [re.sub(r"<.*", "", base, flags=re.DOTALL).split() for base in split_list(written)]
                described = self._add(Class(path, file, [words[-1] for words in bases if words]))
                if kind := re.search(r"\b\w+Of<\w+::(\w+)", written):
                    described.kind = kind[1]
                scopes.append(described)
            elif found["brace"] == "{":
                scopes.append(Declared(scope.path, file))
            elif found["brace"]:
                scopes[1:] = scopes[1:-1]
            elif found["alias"]:
                self._add(Alias((*scope.path, found["alias"]), file, found["meaning"].strip()))
            elif found["macro"] == "ENUM":
                name, *members = split_list(text, found.end())
                self._add(Enumeration((*scope.path, name), file, number_members(members)))
            elif isinstance(scope, Class) and found["kind"]:
                scope.kind = found["kind"]
            elif isinstance(scope, Class):
                type_, name, *marks = split_list(text, found.end())
                scope.fields.append(Field(name, type_, marks, scope))


def distance(declared, written, near):
    """Orders the meanings of a name: those of enclosing scopes, the innermost first; then those of name spaces in use."""
    scope = declared.path[:-written]
    encloses = near.path[:len(scope)] == scope
    return not encloses, -len(scope) if encloses else len(scope), declared.file != near.file
