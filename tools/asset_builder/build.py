#!/usr/bin/python3
"""Makes the game's resources from the sources under art/.

    build.py FOLDER [NAME ..]     all jobs, or only those whose name starts with NAME

Every folder of art/ or tools/ that has resources names them in its jobs.py. Results are kept in a cache outside the
project by the hash of their sources, so only what has changed is made, and a fresh clone finds the rest there.
"""
import ast
import concurrent.futures
import functools
import hashlib
import importlib.util
import inspect
import os
import shutil
import sys
import tempfile
import traceback
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from job import ROOT, SourceError  # noqa: E402

sys.path += [str(folder) for folder in sorted([*ROOT.glob("art/*/"), *ROOT.glob("tools/*/")])]

BY_PROGRAMS = "Service/"                                 # what the game's own code makes (CMakeLists.txt)
CACHE = Path(os.environ.get("XDG_CACHE_HOME", Path.home() / ".cache")) / "lantern-road" / "resources"


def all_jobs():
    jobs = []
    for path in sorted([*ROOT.glob("art/*/jobs.py"), *ROOT.glob("tools/*/jobs.py")]):
        area = importlib.util.spec_from_file_location(f"jobs_{path.parent.name}", path)
        module = importlib.util.module_from_spec(area)
        sys.modules[area.name] = module
        area.loader.exec_module(module)
        jobs += module.jobs()
    names = [job.name for job in jobs]
    for name in {n for n in names if names.count(n) > 1}:
        raise SystemExit(f"two jobs are called {name}")
    return jobs


@functools.cache
def imports(file):
    """The project's own scripts that a script imports."""
    found = []
    for node in ast.walk(ast.parse(file.read_bytes())):
        names = [node.module] if isinstance(node, ast.ImportFrom) else [alias.name for alias in node.names] if isinstance(node, ast.Import) else []
        modules = [Path(getattr(sys.modules.get(name), "__file__", None) or "/") for name in names]
        found += [module for module in modules if module.is_relative_to(ROOT)]
    return found


@functools.cache
def fingerprint(file):
    name = str(file.relative_to(ROOT) if file.is_relative_to(ROOT) else file.name)
    return name.encode() + hashlib.sha256(file.read_bytes()).digest()


def key(job):
    """Changes with whatever the job's result depends on."""
    sources = {Path(inspect.getsourcefile(job.run)), *map(Path, job.sources)}
    for source in sources:
        if not source.is_file():
            raise SystemExit(f"{job.name}: its source {source} is missing")
    waiting = [source for source in sources if source.suffix == ".py"]
    while waiting:
        new = [module for module in imports(waiting.pop()) if module not in sources]
        sources.update(new)
        waiting += new
    digest = hashlib.sha256(repr((job.name, job.settings)).encode())
    for source in sorted(sources):
        digest.update(fingerprint(source))
    return digest.hexdigest()


def make(job, kept):
    """Runs one job into the cache; the result appears there whole or not at all."""
    CACHE.mkdir(parents=True, exist_ok=True)
    folder = Path(tempfile.mkdtemp(dir=CACHE, prefix="making-"))
    try:
        job.run(folder, *job.settings)
        try:
            folder.rename(kept)
        except OSError:                 # another build has just finished the same one
            if not kept.is_dir():
                raise
    except SourceError as error:
        return error
    except Exception as error:
        return f"{job.name}: {error}\n{traceback.format_exc()}"
    finally:
        shutil.rmtree(folder, ignore_errors=True)
    return None


def place(kept, target, wanted):
    for file in kept.rglob("*"):
        if not file.is_file():
            continue
        name = file.relative_to(kept)
        if str(name) in wanted:
            raise SystemExit(f"{name} is made by two jobs")
        to = target / name
        wanted.add(str(name))
        if to.exists() and to.stat().st_mtime_ns == file.stat().st_mtime_ns and to.stat().st_size == file.stat().st_size:
            continue
        to.parent.mkdir(parents=True, exist_ok=True)
        to.unlink(missing_ok=True)
        shutil.copy2(file, to)


def main():
    if len(sys.argv) < 2 or sys.argv[1].startswith("-"):
        raise SystemExit(__doc__)
    target, only = Path(sys.argv[1]), sys.argv[2:]
    try:
        jobs = [j for j in all_jobs() if not only or any(j.name.startswith(n) for n in only)]
    except SourceError as error:
        raise SystemExit(str(error)) from error
    if not jobs:
        raise SystemExit(f"no job is called {' or '.join(only)}")
    kept = {job.name: CACHE / key(job) for job in jobs}
    missing = [job for job in jobs if not kept[job.name].is_dir()]
    failed = []
    with concurrent.futures.ProcessPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as pool:
        for error in pool.map(make, missing, [kept[job.name] for job in missing]):
            if error:
                failed.append(error)
    if failed:
        mistakes = dict.fromkeys(line for error in failed if isinstance(error, SourceError) for line in str(error).splitlines())
        raise SystemExit("\n".join(mistakes or failed))     # what somebody wrote may fell other jobs too
    if missing:
        print(f"made {len(missing)} of {len(jobs)} groups of resources")
    target.mkdir(parents=True, exist_ok=True)
    placed = set()
    for job in jobs:
        place(kept[job.name], target, placed)
    if only:
        return
    for file in target.rglob("*"):
        name = str(file.relative_to(target))
        if file.is_file() and name not in placed and not name.startswith(BY_PROGRAMS):
            file.unlink()


if __name__ == "__main__":
    main()
