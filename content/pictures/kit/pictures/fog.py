"""Fog that hides a part of the board until its goal is met: each kind in three shapes."""
from typing import NamedTuple

from kit.board import on_board
from kit.colours import GOLD, Ramp
from kit.pictures.ground import cloud, quilled_curl
from kit.pictures.things import star_corners
from kit.series import series
from kit.shapes import CUT, below, left_of, soft, soft_line, straight


class Tissue(NamedTuple):
    """Three sheets of tissue, from the lowest to the highest, and what is cut from the last."""
    far: Ramp
    middle: Ramp
    near: Ramp
    print: str


PURPLE = Tissue(Ramp('#c6b9ea', '#ab9cd9', '#9d8dcf', '#8b7abf'),
                Ramp('#d9cff6', '#c8bceb', '#bdb0e4', '#aa9bd6'),
                Ramp('#ece6fd', '#dbd2f5', '#d2c8f0', '#c6baea'), '#b1a2dd')
GOLDEN = Tissue(Ramp('#ffe0a0', '#f2b660', '#e8a450', '#cf8440'),
                Ramp('#fff0bf', '#ffd98a', '#f9cd78', '#eeb35f'),
                Ramp('#fff8dc', '#ffebb8', '#ffe0a0', '#fbd48c'), '#eeb562')
NIGHT = Tissue(Ramp('#8fb9e6', '#5f8ec9', '#4c7ab8', '#3a639f'),
               Ramp('#b4d9f5', '#87b6e4', '#6f9fd6', '#5685c0'),
               Ramp('#e4f6ff', '#bfe0f7', '#a3cbee', '#7eaadb'), '#4c7ab8')

BORDER = [(0, 0), (0, .36), (0, .7), (0, 1), (.27, 1.03), (.52, 1.02), (.78, 1.03), (1, 1),
          (1, .66), (1, .34), (1, 0), (.74, -.02), (.48, -.02), (.24, -.02)]

# The highest sheets of each shape.
WIDE_TOP = ((.16, .2), (.14, .62), (.3, .84), (.56, .86), (.8, .8), (.86, .4), (.66, .16),
            (.4, .12))
LEFT_TOP = ((.1, .3), (.12, .66), (.26, .9), (.5, .84), (.66, .62), (.6, .3), (.4, .14), (.2, .12))
SMALL_RIGHT = ((.66, .5), (.66, .74), (.8, .88), (.9, .7), (.86, .48))
SHAPES = ((WIDE_TOP,), (SMALL_RIGHT, LEFT_TOP), ())


def fog_tile(art, tissue, shape, emblem):
    """Stacked tissue clouds, a little larger than their cell; one in three bears the emblem."""
    cloud(art, BORDER, 0, tissue.far, cast=(3, 7, .3))
    cloud(art, BORDER, 16, tissue.middle, cast=(2, 5, .1))
    for top in SHAPES[shape - 1]:
        x, y = centre(top)
        cloud(art, top, 30, tissue.near, cast=(2, 6, .2),
              light=left_of((x + 34, y - 98), (x - 46, y - 38), (x - 96, y + 2), (x - 116, y + 52)),
              shade=below((x - 116, y + 50), (x - 46, y + 36), (x + 24, y + 16), (x + 74, y - 18),
                          (x + 104, y - 58)))
    if shape == 1:
        emblem(art, tissue.print, 86, -112)


def centre(top):
    """The middle of a sheet, on the picture."""
    points = [on_board(*point, 30) for point in top]
    return tuple(sum(part) / len(points) for part in zip(*points))


def curl(art, colour, x, y):
    """A quilled strip."""
    art.line(soft_line(*quilled_curl(x, y)), colour, 3.2)


def sun(art, colour, x, y):
    """A half disc with rays: land that can be bought."""
    with art.at(x, y + 8, squash=.78):
        art.flat(soft((-17, 0, CUT), (-15, -12), (0, -18), (15, -12), (17, 0, CUT)), colour)
        for turn in (-76, -38, 0, 38, 76):
            with art.at(0, 0, turn):
                art.flat(straight((-4.4, -23), (4.4, -23), (0, -39)), colour)


def moon(art, colour, x, y):
    """A moon and two stars."""
    with art.at(x, y, -16, squash=.8):
        art.flat(soft((10, -24, CUT), (-16, -22), (-26, 2), (-12, 24), (14, 22, CUT), (-4, 8),
                      (-6, -10)), colour)
    for across, up, size in ((16, 6, 12), (32, -18, 8)):
        art.flat(straight(*star_corners(x + across, y + up, size, size * .46)), GOLD.light)


for kind, tissue, emblem in (('purple', PURPLE, curl), ('gold', GOLDEN, sun),
                             ('cloud', NIGHT, moon)):
    series(fog_tile, {f'fog_{kind}_{shape}': (tissue, shape, emblem) for shape in (1, 2, 3)})
