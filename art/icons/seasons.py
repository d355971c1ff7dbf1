"""The signs of the arena's seasons, for its emblems and for the banner over the ring."""
from glyphs import outlines
from paper import path

# Eleven seasons' names in a circle (ARENA_SEASON_1_NAME …): a colour and what grows, falls or shines then.
SEASONS = [("#e8603c", "small-fire"), ("#5fae4a", "tree-roots"), ("#3f9fd8", "heron"), ("#e6b23f", "heraldic-sun"), ("#8f4fc0", "lightning-tree"), ("#d8688a", "lotus"),
           ("#7c88a8", "mountains"), ("#4fb8b0", "salmon"), ("#c08048", "hawk-emblem"), ("#6fa8e8", "snowflake-2"), ("#7a6af0", "moon")]


def glyph(name, x, y, size, colour, more=""):
    return f'<g transform="translate({x - size / 2} {y - size / 2}) scale({size / 512:.4f})" fill="{colour}" {more}>' + "".join(path(d) for d in outlines(name)) + "</g>"
