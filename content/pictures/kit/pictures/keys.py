"""Three keys for the board, the plates that they open, and their shapes alone."""
import math
from typing import NamedTuple

from kit.board import on_board
from kit.colours import CORAL, GOLD, SHADOW, TEAL, VIOLET, Ramp
from kit.parts import pin
from kit.pictures.ground import PAVING_A
from kit.series import series
from kit.shapes import CUT, Oval, Punched, left_of, right_of, soft, straight

SLOT = Ramp('#0d3b47', '#2c6470', '#1f5663', '#0d3b47')         # what one sees through a cut
GHOST = Ramp('#3d7480', '#7fa9ae', '#6b9aa1', '#3d7480')


class Key(NamedTuple):
    """A key's head and its colour, and the teeth: (distance from the tip, length)."""
    head: object
    ramp: Ramp
    teeth: tuple


class Joined:
    """Several outlines, all drawn clockwise, as one."""

    def __init__(self, *outlines):
        self.outlines = outlines

    def placed(self, place):
        """The same outlines at their place."""
        return Joined(*(outline.placed(place) for outline in self.outlines))

    def data(self):
        """SVG path data."""
        return ''.join(outline.data() for outline in self.outlines)


def blossom():
    """Five round petals, with a hole for a ribbon."""
    edge = []
    for index in range(15):
        radius, angle = (40, 60, 60)[index % 3], math.radians(index * 24 - 36)
        edge.append((math.sin(angle) * radius, -142 - math.cos(angle) * radius))
    return Punched(soft(*edge, roundness=.4), Oval(0, -142, 17))


KEYS = {
    'flower': Key(blossom(), CORAL, ((3, 34), (31, 34))),
    'moon': Key(soft((34, -204, CUT), (6, -178), (4, -146), (28, -130), (64, -148, CUT), (48, -104),
                     (0, -84), (-46, -112), (-56, -164), (-18, -204)),
                VIOLET, ((3, 36), (23, 24), (43, 36))),
    'leaf': Key(Punched(soft((0, -222, CUT), (46, -176), (48, -122), (0, -86), (-48, -122),
                             (-46, -176)),
                        soft((0, -180, CUT), (17, -142), (0, -120), (-17, -142))),
                TEAL, ((3, 38), (37, 26))),
}


def shaft(key):
    """The shaft and its teeth."""
    teeth = [straight((4, -low - 18), (4 + length, -low - 18), (4 + length, -low), (4, -low))
             for low, length in key.teeth]
    return Joined(soft((-13, -112, CUT), (13, -112, CUT), (13, -6), (0, 5), (-13, -6)), *teeth)


def key_on_board(art, key):
    """The key itself, hovering a little."""
    art.ground_shadow(46, 18, 5, strength=.45)
    with art.at(-28, -34, 16):
        art.sheet(shaft(key), GOLD, shade=right_of((3, -130), (3, 20)))
        art.sheet(key.head, key.ramp, light=left_of((20, -230), (-16, -150), (-70, -100)),
                  shade=right_of((58, -220), (26, -140), (0, -70)))
        collar = soft((-24, -96), (0, -101), (24, -96), (24, -78), (0, -73), (-24, -78))
        art.sheet(collar, GOLD, shade=right_of((5, -130), (5, -60)))


def silhouette(art, key):
    """The key's shape, punched out of whatever lies below."""
    with art.at(-30, -34, 18):
        art.sheet(Joined(shaft(key), key.head), GHOST, cast=None)


def keyhole(art, key):
    """A stone plate as large as a cell, with a slot in the shape of the key."""
    corners = [on_board(across, away) for across, away in
               ((.07, .07), (.93, .07), (.93, .93), (.07, .93))]
    middle_x, middle_y = on_board(.5, .5)
    with art.at(-middle_x, -middle_y):
        with art.at(0, 9):
            art.flat(straight(*corners), SHADOW, .3)
        art.flat(straight(*((x, y + 6) for x, y in corners)), PAVING_A.shade)
        art.sheet(straight(*corners), PAVING_A, cast=None)
        for across, away in ((.15, .15), (.85, .15), (.85, .85), (.15, .85)):
            pin(art, *on_board(across, away), 6)
    art.sheet(Oval(0, 0, 98, 50), key.ramp, cast=(2, 3, .25),
              shade=right_of((64, -60), (44, 16), (-30, 60)))
    art.sheet(Oval(0, 0, 84, 41), PAVING_A._replace(rim=key.ramp.shade), cast=None)
    with art.at(-54, 12, 66, .62, squash=.74):
        art.sheet(Joined(shaft(key), key.head), SLOT, cast=None)


for drawn, name in ((key_on_board, 'key_{}'), (keyhole, 'keyhole_{}'),
                    (silhouette, 'key_{}_silhouette')):
    series(drawn, {name.format(kind): (key,) for kind, key in KEYS.items()})
