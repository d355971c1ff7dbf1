import avatars
import emblems
import flags
import glyphs
import icon_art
import product_art
from job import Job


def jobs():
    own = sorted(glyphs.OWN.glob("*.svg"))
    return [Job("icon frames", [], icon_art.make_frames), Job("icon drops", own, icon_art.make_drops), Job("emblems", own, emblems.make),
            Job("flags", flags.files(), flags.make), Job("avatars", own + avatars.sources(), avatars.make)] + [
        Job("icons " + path.split("/")[-1], own + icon_art.portrait_sources(icons), icon_art.make, (path, icons))
        for path, icons in icon_art.atlases()] + [
        Job("products " + path.split("/")[-1], own, product_art.make, (path, products)) for path, products in product_art.atlases()]
