#!/usr/bin/env python3
"""Mistakes in a form are told with their line. What a sound form makes is tested in C++, by those who read it."""
import tempfile
import unittest
from pathlib import Path

from skill_form import ROOT, SkillForm, SourceError, declarations

HEAD = "[1_1_1] NotedSkill Skill1\n"
MISTAKES = [
    ("0 Sfx", 1, "a [heading] must come first"),
    ("[1_1] NotedSkill", 1, "no skill id"),
    ("[1_1_1] NotedSkil", 1, 'did you mean "NotedSkill"?'),
    ("[1_1_1] SkillConfig", 1, "unknown as a skill class"),
    ("[1_1_1] NotedSkill Skill1 Skill2", 1, '"Skill2" means nothing here'),
    (HEAD + HEAD, 2, "stands twice"),
    (HEAD + "[passive] NotedSkill", 2, "stands alone"),
    (HEAD + "duration=1", 2, "must be indented"),
    (HEAD + "  duraton=1", 2, 'did you mean "duration"?'),
    (HEAD + "extras reach=1\nextras reach=2", 3, "given twice"),
    (HEAD + "extras loop.anim=a", 2, "a field of SkillAnimationConfig"),
    (HEAD + "extras looks.1.visualId=1", 2, "the next is 0"),
    (HEAD + "1.5 Sfx", 2, "is no frame"),
    (HEAD + "0 Sound", 2, "a type of event"),
    (HEAD + '0 Sfx sfxPath="a', 2, "does not end"),
    (HEAD + "0 Sfx moveDistance=1", 2, "unknown as a field of this line"),
    (HEAD + "0 Sfx\n  Stun", 3, "nothing can be indented"),
    (HEAD + "0 Move moveEndFrame=1.5", 2, "not a whole number"),
    (HEAD + "0 Move moveDistance=nan", 2, "not a number"),
    (HEAD + "0 Move\n  moveBackward=yes", 3, "not true or false"),
    (HEAD + "0 Vfx offset=1", 2, "is no Vector2"),
    (HEAD + "0 Vfx coordinateOrigin=worldPosition", 2, 'did you mean "WorldPosition"?'),
    (HEAD + "0 Teleport side=2", 2, "a member of TeleportSide"),
    (HEAD + "0 Buff Attack radius=2", 2, '"radius" is unknown'),
    (HEAD + "0 Damage box 1,1", 2, "meleeDimension is missing"),
    (HEAD + "0 Damage box 1,1 2,2 waveCount=2", 2, '"waveCount" is unknown'),
    (HEAD + "0 Damage box 1,1 2,2\n  Stun knockbackLevel=1", 3, '"knockbackLevel" is unknown'),
    (HEAD + "0 Damage box 1,1 2,2\n  trajectory Cannon jumpHeight=1", 3, '"jumpHeight" is unknown'),
    (HEAD + "Knockbak", 2, 'did you mean "Knockback"?'),
    (HEAD + "0 Sound\n[1_1_2] NotedSkill\n0 Noise", 4, '"Noise"'),
]


class Mistakes(unittest.TestCase):
    def test_are_told_with_their_place(self):
        form = SkillForm([*declarations(), ROOT / "tests/unit/skills/factory/noted_skill.h"])
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "wrong.txt"
            for text, line, reason in MISTAKES:
                with self.subTest(text):
                    file.write_text(text)
                    with self.assertRaises(SourceError) as raised:
                        form.templates(file)
                    last = str(raised.exception).splitlines()[-1]
                    self.assertTrue(last.startswith(f"{file}:{line}: "), last)
                    self.assertIn(reason, last)


if __name__ == "__main__":
    unittest.main()
