import layout_form
import mind_form
import skill_form
from job import Job


def jobs():
    return [Job("battle", [*sorted(skill_form.HOME.rglob("*.*")), *skill_form.declarations()], skill_form.write),
            Job("minds", mind_form.sources(), mind_form.write),
            Job("layouts", layout_form.sources(), layout_form.write)]
