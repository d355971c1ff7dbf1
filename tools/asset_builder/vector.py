"""Draws SVG within this process: a program started for each picture takes longer than most pictures."""
import ctypes
import math
import os

import cairo
import gi
import numpy as np
from PIL import Image

gi.require_version("Rsvg", "2.0")
from gi.repository import Gio, GLib, Rsvg  # noqa: E402

os.environ["RAYON_NUM_THREADS"] = "1"                    # the builder keeps all cores busy itself
M_TRIM_THRESHOLD, M_MMAP_THRESHOLD = -1, -3              # filters need large pages all the time: keep the memory of the last ones
for limit in (M_TRIM_THRESHOLD, M_MMAP_THRESHOLD):
    ctypes.CDLL(None).mallopt(limit, 1 << 30)


def draw(text, scale=1, size=None):
    """The picture of an SVG text, enlarged by the scale or stretched to a size in pixels."""
    try:
        source = Gio.MemoryInputStream.new_from_bytes(GLib.Bytes.new(text))
        drawing = Rsvg.Handle.new_from_stream_sync(source, None, Rsvg.HandleFlags.FLAG_UNLIMITED, None)
        drawing.set_dpi(96)
        _, width, height = drawing.get_intrinsic_size_in_pixels()
        scale = (size[0] / width, size[1] / height) if size else (scale, scale)
        size = size or (math.ceil(width * scale[0]), math.ceil(height * scale[1]))
        surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, *size)
        pen = cairo.Context(surface)
        pen.scale(*scale)
        room = Rsvg.Rectangle()
        room.width, room.height = width, height
        drawing.render_document(pen, room)
    except GLib.Error as error:
        raise ValueError(f"the drawing is broken: {error.message}") from None
    surface.flush()
    return Image.fromarray(separated(np.ndarray((size[1], size[0], 4), np.uint8, surface.get_data())))


def separated(pixels):
    """Red, green, blue and alpha, out of blue, green and red that are multiplied by the alpha."""
    alpha = pixels[..., 3]
    result = pixels[..., (2, 1, 0, 3)]
    rows, columns = np.nonzero((alpha > 0) & (alpha < 255))
    part = result[rows, columns].astype(np.uint16)
    weight = part[:, 3:]
    result[rows, columns, :3] = (part[:, :3] * np.uint16(255) + weight // 2) // weight
    return result
