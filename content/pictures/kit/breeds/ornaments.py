"""What dragons wear and carry."""
import math

from kit.colours import CREAM, GOLD, LEAF, PINK, VIOLET, Ramp
from kit.pictures.flowers import heart, petal_ring
from kit.pictures.things import star_corners
from kit.shapes import CUT, Oval, Pen, below, left_of, right_of, soft, soft_line, straight

DAISY = Ramp('#ffffff', '#fffdf6', '#fff4de', '#e3c9c0')
CATTAIL = Ramp('#e9b489', '#b5764f', '#8f5540', '#643a3a')


def scarf(art, ramp):
    """A knitted scarf with cream stripes, one end hanging down."""
    end = soft((25, 40, CUT), (39, 66), (39, 96, CUT), (31, 90, CUT), (24, 98, CUT),
               (17, 90, CUT), (9, 98, CUT), (7, 70), (1, 44, CUT))
    loop = soft((-39, 30), (-35, 50), (-3, 62), (37, 58), (57, 44), (53, 20), (7, 30))
    with art.at(-14, 2):
        with art.sheet(end, ramp, shade=right_of((23, 34), (29, 64), (28, 114))):
            art.line(Pen(-3, 80).bend((27, 86), (57, 78)), CREAM.base, 5)
    with art.sheet(loop, ramp, shade=below((-23, 50), (7, 48), (37, 40), (47, 16, CUT), (77, 26))):
        for start, pull, end in (((-17, 26), (-21, 40), (-19, 60)), ((9, 26), (9, 40), (11, 66)),
                                 ((35, 24), (37, 36), (37, 62))):
            art.line(Pen(*start).bend(pull, end), CREAM.base, 5)


def crystal(art, x, y, length, width, turn, ramp=VIOLET):
    """A six-sided stone that grows from (x, y), with three planes to be seen."""
    half = width / 2
    top = -length * 1.1
    stone = straight((-half * .7, 0), (-half, -length * .7), (-half * .1, -length),
                     (half, -length * .66), (half * .7, 0))
    with art.at(x, y, turn):
        art.sheet(stone, ramp, light=left_of((-half * .1, top), (-half * .3, 0)),
                  shade=right_of((half * .1, top), (half * .3, -length * .6), (half * .2, 2)))


def star(x, y, size):
    """A star with five points."""
    return straight(*star_corners(x, y, size, size / 2))


def paper_star(art, x, y, size, turn=0):
    """A star of gold card."""
    with art.at(x, y, turn, size):
        art.sheet(star(0, 0, 1), GOLD, shade=right_of((.2, -1.4), (0, 1.4)))


def daisy(art, x, y, size):
    """Cream petals round a gold heart."""
    petal_ring(art, x, y, 8, 52 * size, 78 * size, DAISY)
    heart(art, x, y, 28 * size)


def woolly(radius, curls):
    """A ball of wool: a ring of round bumps."""
    points = []
    for curl in range(curls):
        for step, reach, *mark in ((0, .92, CUT), (.3, 1.03), (.7, 1.03)):
            angle, reach = 2 * math.pi * (curl + step) / curls, reach * radius
            points.append((math.sin(angle) * reach, -math.cos(angle) * reach, *mark))
    return soft(*points)


def cattail(art, start, pull, end):
    """A stalk with a brown head."""
    art.line(Pen(*start).bend(pull, end), LEAF.shade, 6)
    x, y = end
    art.sheet(Oval(x, y + 8, 10, 25), CATTAIL, shade=right_of((x + 2, y - 30), (x + 2, y), (x + 2, y + 40)))


def bow(art, x, y, size):
    """A ribbon tied into a bow."""
    with art.at(x, y, scale=size):
        for side in (-1, 1):
            art.sheet(soft((0, 0, CUT), (side * 20, -24), (side * 36, -12), (side * 30, 14)), PINK)
        art.sheet(Oval(0, -2, 9), GOLD, rim=(1.4, 1.8))


def spread(start, end, count, radius, end_radius=None):
    """The turn and reach of each feather of a wing that opens from one angle to another, the lowest first."""
    for index in reversed(range(count)):
        share = index / (count - 1)
        yield start + (end - start) * (.07 + .87 * share), radius + ((end_radius or radius) - radius) * share


def spiral(x, y, radius, rounds, turn=0, clockwise=True):
    """A rolled line that ends in its middle, from `turn` on: 0 is up."""
    steps = round(rounds * 8)
    points = []
    for step in range(steps + 1):
        angle = math.radians(turn + (45 if clockwise else -45) * step)
        reach = radius * (1 - step / steps * .86)
        points.append((x + math.sin(angle) * reach, y - math.cos(angle) * reach))
    return soft_line(*points)
