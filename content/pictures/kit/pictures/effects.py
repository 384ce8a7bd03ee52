"""Scraps that fly about for less than a second; cream where the game tints them."""
import math

from kit.colours import LIT_LEAF, PINK, WHITE, Ramp
from kit.paper import picture
from kit.pictures.things import gold_in_light, star_corners
from kit.shapes import CUT, Oval, Pen, Punched, below, puffed, right_of, soft, straight

SCRAP = {'rim': (1.2, 1.6), 'cast': None}           # thin sheets in the air
PALE = Ramp(WHITE, '#fffdf6', '#fff6e2', '#d9d3c0')
CLOUD = Ramp(WHITE, '#f6fcfa', '#e6f3f3', '#bcd8e0')


@picture
def fx_puff(art):
    """A burst of dust: a small cloud."""
    art.sheet(puffed((-22, 10), (-22, -8), (-4, -18), (16, -12), (22, 6), (6, 16), (-10, 16)),
              CLOUD, shade=below((-40, 14), (0, 8), (40, -12)), **SCRAP)


@picture
def fx_smoke(art):
    """A large soft-edged cloud with a quilled curl, cut like the fog."""
    art.sheet(puffed((-20, 18), (-28, 4), (-22, -12), (-8, -22), (10, -22), (24, -10), (28, 8),
                     (18, 20), (0, 24)), CLOUD,
              shade=below((-50, 18), (0, 14), (44, -12)), **SCRAP)
    art.line(Pen(-12, -4).bend((-8, -16), (4, -12)).bend((12, -6), (4, 0)).bend((-2, 2), (-2, -4)),
             CLOUD.shade, 2.6)


@picture
def fx_spark(art):
    """Four sharp points."""
    points = [(math.sin(math.radians(turn)) * radius, -math.cos(math.radians(turn)) * radius)
              for turn, radius in ((0, 32), (45, 11), (90, 26), (135, 11), (180, 32), (225, 11),
                                   (270, 26), (315, 11))]
    art.flat(straight(*points), PALE.base)
    for corner, colour in ((2, PALE.shade), (4, PALE.shade), (0, WHITE), (6, WHITE)):
        art.flat(straight((0, 0), points[corner], points[corner + 1]), colour)


@picture
def fx_leaf(art):
    """A leaf folded along its rib."""
    art.sheet(soft((-4, 28, CUT), (-18, 6), (-12, -16), (6, -30, CUT), (18, -8), (12, 12)),
              LIT_LEAF, shade=right_of((6, -31), (2, -2), (-4, 29)), **SCRAP)


@picture
def fx_petal(art):
    """A petal with a notch."""
    art.sheet(soft((-10, 26, CUT), (-20, 0), (-10, -24), (8, -27), (14, -20, CUT), (23, -16),
                   (16, 8)), PINK, shade=right_of((14, -21), (8, 2), (-10, 27)), **SCRAP)


@picture
def fx_ray(art):
    """One ray of a burst; it turns about its foot."""
    art.flat(straight((-3, 0), (0, 0), (0, -64), (-11, -60)), WHITE, .95)
    art.flat(straight((0, 0), (3, 0), (11, -60), (0, -64)), PALE.base, .85)


@picture
def fx_star(art):
    """A small folded star."""
    corners = star_corners(0, 2, 30, 15)
    for index, here in enumerate(corners):
        there = corners[(index + 1) % 10]
        slope = (here[0] + there[0]) * .6 + (here[1] + there[1]) * .8
        colour = gold_in_light((.55 if index % 2 else -.35) - slope / 46)
        art.flat(straight((0, 2), here, there), colour)


@picture
def fx_scrap(art):
    """A creased scrap; the game tints it."""
    art.sheet(straight((-17, -14), (11, -18), (19, 9), (-11, 17)), PALE,
              shade=right_of((2, -20), (5, 20)), **SCRAP)


@picture
def fx_hoop(art):
    """A thin ring that grows round an event, wide at first."""
    art.flat(Punched(Oval(0, 0, 64), Oval(0, 0, 56)), WHITE)


@picture
def fx_z(art):
    """A strip folded twice, as sleepers breathe it out."""
    art.sheet(straight((-18, -22), (18, -22), (18, -13), (-18, -13)), PALE, **SCRAP)
    art.sheet(straight((18, -13), (5, -13), (-18, 13), (-5, 13)), PALE.turned_away(), **SCRAP)
    art.sheet(straight((-18, 13), (18, 13), (18, 22), (-18, 22)), PALE, **SCRAP)
