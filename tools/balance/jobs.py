from job import Job
from tables import HERE, write


def jobs():
    return [Job("tables", sorted(HERE.glob("*.toml")), write)]
