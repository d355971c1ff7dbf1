#!/usr/bin/env python3
"""Builds and plays a sample of the game and prints how dangerous, long and rewarding it is (docs/balance.md).

    tools/balance/measure.py                   all of it: a journey of each hero through all difficulties, and the rest
    tools/balance/measure.py journeys NORMAL   only journeys, and only so far: half a minute
    tools/balance/measure.py yardstick         only heroes, skills and talents
    tools/balance/measure.py --show            the tables of the last journeys again

--seeds 31,32 gives each hero so many journeys; three processes run at once unless --jobs says otherwise.
"""
import argparse
import re
import subprocess
from collections import Counter, defaultdict
from concurrent.futures import ThreadPoolExecutor
from dataclasses import dataclass
from itertools import groupby, zip_longest
from pathlib import Path
from statistics import mean, median

from tables import BALANCE, DANGER, DIFFICULTIES, NODES, TIMES, danger_of_floors, dungeon_table

ROOT = Path(__file__).resolve().parents[2]
POTION = 1 / 3                                                         # of his health, that it gives back
MOST_TRIES = 8                                                         # then a journey ends
TOWER = "TOWER"
LEAST_DANGER, MOST_DANGER = 0.4, 5.4
MOMENT = 9                                                             # seconds in which nobody has learnt what a stage holds
NAMES = [difficulty["name"] for difficulty in DIFFICULTIES]
SOAKS = {"yardstick": 5, "foes": 1, "ladders": 5, "duels": 2, "raid": 5}         # minutes of each
RUN = re.compile(r"(?:(\d)_(\d+)_(\w+)|floor (\d+)) +level +(\d+)  try (\d+)  (won|rose|fell|late) +(\d+) s  (\d+) potions  least health +(\d+) %  wounds +(\d+) %  stages((?: \d+ s \d+ %)*)")
LEDGER = re.compile(r"^(\d_\d+_\w+):\n.*?sold ancients(.*?)\n    wears(.*?)$", re.DOTALL | re.MULTILINE)
STAGE = re.compile(r"(\d+) s (\d+) %")
WEAPON = re.compile(r"(\d_\d+_\w+) .*?  (?:won|rose) .*?  ([A-Z]+ \d), \+\d+  worst")


@dataclass
class Run:
    hero: str
    map: int
    node: int
    difficulty: str
    level: int
    attempt: int
    end: str
    seconds: int
    potions: int
    health: int
    wounds: int
    stages: list[int]                                                  # what he lost in each
    last_stage: int                                                    # the seconds that he spent in the one where it ended

    @property
    def won(self):
        """Also if he fell and rose again, as he does who has been beaten there."""
        return self.end in ("won", "rose")

    def is_boss(self):
        return self.node == 10

    def was_overrun(self):
        """Felled before he could drink, or as soon as he had come."""
        return not self.won and (self.potions == 0 or self.last_stage <= MOMENT)

    def place(self):
        return self.difficulty, self.map, self.node


def play(folder, kind, *options):
    """Its output, which is kept in the folder too."""
    log = folder / f"{kind}{''.join(options)}.log"
    command = [ROOT / "build/soak", kind, *options, "--out", log.with_suffix("")]
    result = subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True, check=False)
    log.write_text(result.stdout)
    return result.stdout


# ---- Journeys

def runs_of(log):
    hero = re.search(r"--hero(\d)", log.name)[1]
    for line in log.read_text().splitlines():
        if match := RUN.match(line):
            place, node, difficulty, floor, level, attempt, end, *figures, stages = match.groups()
            seconds, wounds = zip(*(map(int, stage) for stage in STAGE.findall(stages)))
            yield Run(hero, int(place or 0), int(node or floor), difficulty or TOWER, int(level), int(attempt), end, *map(int, figures), list(wounds), seconds[-1])


def danger_of(runs):
    """Least health, potions and lost first tries."""
    if not runs:
        return ""
    lost = sum(not run.won for run in runs)
    return f"{mean(run.health for run in runs):3.0f} % / {mean(run.potions for run in runs):.1f} / {lost} of {len(runs)}"


def pace_of(won, limits):
    """Seconds, and how many of these victories earn the star for time."""
    if not won:
        return ""
    in_time = sum(run.seconds <= limits[run.place()] for run in won)
    return f"{mean(run.seconds for run in won):4.0f} s, {100 * in_time // len(won):3} %"


def print_danger(runs):
    first_tries = [run for run in runs if run.attempt == 1]
    print("\nFirst tries: least health / potions / lost\n" + " " * 10 + f"{'plain dungeons':26}{'bosses':26}seconds, and in time for the star")
    limits = {(row["difficulty"], row["mapId"], row["nodeOrder"]): row["averageTime"] for row in dungeon_table()["dungeons"].values()}
    for difficulty in NAMES:
        for place in range(1, 6):
            here = [run for run in first_tries if (run.difficulty, run.map) == (difficulty, place)]
            plain, bosses = ([run for run in here if run.is_boss() == boss] for boss in (False, True))
            if here:
                print(f"{difficulty:7} {place} {danger_of(plain):26}{danger_of(bosses):26}{pace_of([run for run in here if run.won], limits)}")


def has_boss(floor):
    return floor % 5 == 0


def print_tower(floors):
    """By thirds, for the halls and the bosses."""
    third = len(danger_of_floors()) // 3
    print("\nThe tower: least health / potions / first tries lost\n" + " " * 13 + f"{'halls':36}bosses")
    for first in range(1, 3 * third, third):
        here = [run for run in floors if run.attempt == 1 and first <= run.node < first + third]
        halls, bosses = ([run for run in here if has_boss(run.node) == boss] for boss in (False, True))
        if here:
            print(f"floors {first:2}-{first + third - 1:2}", *(f"{danger_of(own):26}{mean(run.seconds for run in own):4.0f} s    " for own in (halls, bosses) if own))
    print("Most tries for a floor:", max((run.attempt for run in floors), default=0))


def write_times(runs):
    """The seconds that these victories took, for the star (balance.toml)."""
    times = defaultdict(lambda: defaultdict(list))
    for run in runs:
        if run.end == "won" and run.attempt:
            times[f"{run.map}_{run.node}"][run.difficulty].append(run.seconds)
    lines = ["# The usual seconds of a victory on Normal, Hard, Hell and Insane: `measure.py journeys --show --times` writes them.\n"]
    for key, known in TIMES.items():
        usual = [round(median(times[key][name] or [seconds])) for name, seconds in zip(NAMES, known)]
        lines.append(f"{key} = {usual}\n")
    (ROOT / "tools/balance/times.toml").write_text("".join(lines))


def wished_wounds(difficulty, place, node):
    first, last = DIFFICULTIES[NAMES.index(difficulty)]["wounds"][place - 1]
    return first + (last - first) * (node - 1) / (NODES - 1)


def borne(run):
    """Of his health, at the lowest and by potions. What he heals by himself is no danger to him."""
    return 1 - run.health / 100 + run.potions * POTION


def whole_wounds(runs):
    """Of one dungeon, as if nobody had fallen on the way. Where one hero suffers, it counts for more than another's ease."""
    usual = median([run.seconds for run in runs if run.won] or [run.seconds for run in runs])
    return mean((borne(run) * (1 if run.won else max(1, usual / run.seconds))) ** 3 for run in runs) ** (1 / 3)


def change_towards(wounds, tries):
    trust = 0.65
    return (wounds / max(whole_wounds(tries), 0.05)) ** trust


def change_by_wounds(difficulty, place, node, tries):
    """Where hardly anybody falls."""
    return change_towards(wished_wounds(difficulty, place, node), tries)


def change_by_tower(floor, tries):
    first, last = BALANCE["tower"]["boss_wounds" if has_boss(floor) else "wounds"]
    wish = first + (last - first) * (floor - 1) / (len(danger_of_floors()) - 1)
    return change_towards(wish, tries)


def odds(share):
    return share / (1 - share)


def change_by_falls(wish, tries, usual):
    """With few tries it is the whole map's `usual` share of lost ones that counts."""
    steepness = 4.5                                                    # of the odds of a fall, with danger
    doubt = 8                                                          # usual tries, added to those that were played
    lost = (sum(not run.won for run in tries) + usual * doubt) / (len(tries) + doubt)
    return (odds(wish) / odds(lost)) ** (1 / steepness)


def new_danger_of_floors(floors):
    """Those of the tower, from its foot."""
    tries = defaultdict(list)
    for run in floors:
        if run.attempt == 1:
            tries[run.node].append(run)
    changes = (min(max(change_by_tower(floor, tries[floor]), 0.5), 2) if tries[floor] else 1 for floor in range(1, len(danger_of_floors()) + 1))
    return [round(min(max(value * change, LEAST_DANGER), MOST_DANGER), 2) for value, change in zip(danger_of_floors(), changes)]


def road_of(run):
    """Where a dungeon has few tries, its map's count too, or those of all bosses."""
    return run.difficulty, "bosses" if run.is_boss() else run.map


def write_danger(runs, floors):
    """Stronger monsters where these heroes lost less than they should, and weaker ones where it was more."""
    thickest = 2.7                                                     # times their kind's health: more makes a fight long, and five potions too few
    dungeons, losses = defaultdict(list), defaultdict(list)
    for run in runs:
        if run.attempt == 1:                                           # whoever tries again is better prepared
            dungeons[run.place()].append(run)
            losses[road_of(run)].append(not run.won)
    danger = {key: list(values) for key, values in DANGER.items()}
    for (difficulty, place, node), tries in dungeons.items():
        values, column = danger[f"{place}_{node}"], NAMES.index(difficulty)
        wish = DIFFICULTIES[column].get("lost_to_bosses" if node == NODES else "lost")
        change = change_by_falls(wish, tries, mean(losses[road_of(tries[0])])) if wish else change_by_wounds(difficulty, place, node, tries)
        values[column] = round(min(max(values[column] * min(max(change, 0.5), 2), LEAST_DANGER), MOST_DANGER, thickest * DIFFICULTIES[column]["fiercest"]), 2)
    danger["tower"] = new_danger_of_floors(floors)
    lines = ["# How much more health each dungeon's monsters take than their kinds say, on Normal, Hard, Hell and Insane, and those\n",
             "# of the tower's floors, so that it comes to the `wounds` or `lost` of balance.toml: `measure.py journeys --show\n",
             "# --danger` writes this.\n"]
    lines += [f"{key} = {values}\n" for key, values in danger.items()]
    (ROOT / "tools/balance/danger.toml").write_text("".join(lines))


def print_hardest(runs):
    """Where more than one hero fell at the first try."""
    falls = Counter(run.place() for run in runs if run.attempt == 1 and not run.won)
    hardest = [f"{place}_{node}_{difficulty} {count}" for (difficulty, place, node), count in falls.most_common(12) if count > 1]
    print("\nLost first tries:", ", ".join(hardest) or "nowhere more than one")


def print_bursts(runs):
    """Where too much strikes at once: part those waves, or danger.toml can only make walls of them."""
    bursts = Counter((*run.place(), len(run.stages)) for run in runs if run.attempt and run.was_overrun())
    worst = [f"{place}_{node}_{difficulty} stage {stage}: {count}" for (difficulty, place, node, stage), count in bursts.most_common(12) if count > 1]
    print("Felled at once:", ", ".join(worst) or "nowhere twice")


def print_tries(runs):
    """Whether who has fallen finds a way."""
    print("\nLost by the number of the try, and won after rising again")
    for difficulty in NAMES:
        tries = defaultdict(list)
        for run in runs:
            if run.attempt and run.difficulty == difficulty:
                tries[run.attempt].append(run)
        shares = (f"{attempt}: {sum(not run.won for run in own)}, {sum(run.end == 'rose' for run in own)} of {len(own)}" for attempt, own in sorted(tries.items()))
        if tries:
            print(f"{difficulty:7}", "  ".join(shares))


def print_walls(runs):
    """Where somebody needed many tries, and which stage takes how much of a hero's health."""
    many = 5
    last_tries = [run for run in runs if run.attempt and (run.won or run.attempt == MOST_TRIES)]
    print("\nDungeons by the tries that they took")
    for difficulty in NAMES:
        if tries := sorted(Counter(run.attempt for run in last_tries if run.difficulty == difficulty).items()):
            print(f"{difficulty:7}", ", ".join(f"{count} in {attempts}" for attempts, count in tries))
    for run in sorted((run for run in last_tries if run.attempt >= many), key=lambda run: -run.attempt):
        stages = zip_longest(*(other.stages for other in runs if other.place() == run.place()))
        taken = " ".join(f"{mean(wounds for wounds in stage if wounds is not None):.0f}" for stage in stages)
        print(f"{run.map}_{run.node}_{run.difficulty:7} hero {run.hero}: {run.attempt} tries; its stages take {taken} %")


def print_pace(runs):
    print("\nEach journey: runs, defeats, minutes, level at the end, least health on first tries")
    journeys = defaultdict(list)
    for run in runs:
        journeys[run.hero, run.difficulty].append(run)
    for (hero, difficulty), own in sorted(journeys.items(), key=lambda entry: (NAMES.index(entry[0][1]), entry[0][0])):
        lost = sum(not run.won for run in own)
        print(f"{difficulty:7} hero {hero}  {len(own):4} {lost:4} {sum(run.seconds for run in own) / 60:5.0f} {own[-1].level:4} {mean([run.health for run in own if run.attempt == 1] or [0]):4.0f} %")


def print_finds(logs):
    """A map should leave each hero something that is worth its soul."""
    pages = [(log, *page) for log in logs for page in LEDGER.findall(log.read_text())]
    empty = [f"{place} ({log.stem})" for log, place, ancients, worn in pages if not ancients and "new" not in worn]
    print(f"\nOf {len(pages)} maps these brought no gear worth wearing:", ", ".join(empty) or "none")


def print_weapons(logs):
    """Half of a hero's strength is his weapon: nobody should carry one for long."""
    for log in logs:
        wins = {match[1]: match[2] for match in map(WEAPON.match, log.read_text().splitlines()) if match}
        spans = [(weapon, len(list(own))) for weapon, own in groupby(wins.values())]
        print(f"{log.stem} carries", ", ".join(f"{weapon}: {count}" for weapon, count in spans))


def print_journeys(folder, times, danger):
    logs = sorted(folder.glob("campaign*.log"))
    played = [run for log in logs for run in runs_of(log)]
    runs, floors = ([run for run in played if (run.difficulty == TOWER) == tower] for tower in (False, True))
    print_danger(runs)
    print_tower(floors)
    print_hardest(runs)
    print_bursts(runs)
    print_tries(runs)
    print_walls(runs)
    print_pace(runs)
    print_finds(logs)
    print_weapons(logs)
    if times:
        write_times(runs)
    if danger:
        write_danger(runs, floors)
    for log in logs:
        last_line = (log.read_text().splitlines() or ["nothing"])[-1]
        if "held" not in last_line:
            print(f"{log}: {last_line}")


# ---- All

def jobs(parts, seeds):
    if "journeys" in parts:
        far = [] if "NORMAL" in parts else ["--all"]
        yield from (("campaign", "--hero", str(hero), "--seed", seed, *far) for seed in seeds for hero in range(1, 5))
    yield from ((name, "--minutes", str(minutes)) for name, minutes in SOAKS.items() if name in parts)


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("parts", nargs="*", default=["journeys", *SOAKS])
    parser.add_argument("--seeds", default="31")
    parser.add_argument("--jobs", type=int, default=3)
    parser.add_argument("--out", type=Path, default=ROOT / "build/measured")
    parser.add_argument("--show", action="store_true")
    parser.add_argument("--times", action="store_true", help="keep the seconds of the journeys' victories, by which the star for time is given")
    parser.add_argument("--danger", action="store_true", help="even out the dungeons' danger by the wounds of the journeys' heroes")
    options = parser.parse_args()
    options.out.mkdir(parents=True, exist_ok=True)
    if not options.show:
        subprocess.run([ROOT / "tools/build", "play", "soak"], check=True)  # with the tables as they are now
        if "journeys" in options.parts:
            for old in options.out.glob("campaign*.log"):
                old.unlink()
        with ThreadPoolExecutor(options.jobs) as pool:
            played = list(pool.map(lambda job: (job[0], play(options.out, *job)), jobs(options.parts, options.seeds.split(","))))
        for kind, output in played:
            if kind != "campaign":
                print(output)
    if "journeys" in options.parts:
        print_journeys(options.out, options.times, options.danger)


if __name__ == "__main__":
    main()
