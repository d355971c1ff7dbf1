"""The dungeons of a map share one sky in Hell and another in Insane. Each sees a part of its own, so that its sun stands elsewhere."""
import json

import battlefield

ASIDE = (.17, -.25, .05, .15, -.1, .1, -.3, .15, -.18, 0)  # by the dungeon's number, in widths of the picture


def make_templates(folder, module):
    battlefield.make_templates(folder, module)
    for difficulty in ("HELL", "INSANE"):
        for number, aside in enumerate(ASIDE, 1):
            for file in folder.rglob(f"Node{number}_{difficulty}.template.json"):
                template = json.loads(file.read_text())
                template["children"][0]["components"]["Backdrop"]["aside"] = aside
                file.write_text(json.dumps(template))
