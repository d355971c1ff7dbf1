"""What a jobs.py hands to the asset builder."""
from dataclasses import dataclass, field
from pathlib import Path
from typing import Callable

ROOT = Path(__file__).resolve().parents[2]


class SourceError(Exception):
    """A mistake in what somebody wrote. Its text says where, so the builder shows it without a trace."""


@dataclass
class Job:
    """One independent piece of work; it runs again only when a source or a setting has changed."""
    name: str
    sources: list[Path]                 # every file that the result depends on; the scripts are found by themselves
    run: Callable[..., None]            # run(folder, *settings) writes resources below the empty folder, laid out by resource path
    settings: tuple = field(default=())
