"""Lands that dragons work on: a frame of planks, and what grows or lies in it."""
from kit.colours import CREAM, GOLD, PINK, Ramp
from kit.fen import lily, lily_pad, reeds
from kit.paper import picture
from kit.pictures.bushes import foliage
from kit.pictures.sites import SOIL, ladder, plot, post, spot
from kit.pictures.stones import PALE, ROSE, ROUND_STONE, SAND, SLATE, stone
from kit.shapes import Oval, right_of, straight

CLOVER = Ramp('#c4efa2', '#8ed47c', '#58b46c', '#2f8a64')
GRAVEL = Ramp('#e6e0d2', '#cfc7b8', '#b3ab9f', '#8c8580')
POOL = Ramp('#b5ecea', '#5cc4c8', '#2f9fac', '#1b7885')


@picture
def farm_clover(art):
    """Clover in three rows, with round blossoms."""
    plot(art, SOIL)
    sign(art, .08, .92, PINK)
    for row, away in enumerate((.76, .47, .18)):
        for column, across in enumerate((.2, .5, .8)):
            x, y = spot(across, away)
            foliage(art, x, y + 6, 104, 62, CLOVER, lobes=7)
            if (row + column) % 2 == 0:
                for side, up in ((-20, 22), (18, 30)):
                    art.sheet(Oval(x + side, y - up, 15, 14), PINK,
                              shade=right_of((x + side + 4, y - 99), (x + side + 2, y + 9)))


@picture
def farm_quarry(art):
    """A pit with boulders, and a ladder that leads out."""
    plot(art, GRAVEL)
    sign(art, .08, .92, GOLD)
    for across, away, width, height, ramp in (
            (.42, .78, 150, 138, SLATE), (.74, .72, 132, 104, PALE), (.22, .5, 104, 78, SAND)):
        x, y = spot(across, away)
        stone(art, x, y + 10, width, height, ramp, ROUND_STONE)
    ladder(art, *spot(.62, .5))
    for across, away, width, height, ramp in (
            (.84, .36, 108, 78, SLATE), (.42, .22, 116, 70, PALE), (.66, .14, 62, 44, ROSE),
            (.2, .16, 54, 36, SAND)):
        x, y = spot(across, away)
        stone(art, x, y + 8, width, height, ramp)


@picture
def farm_pond(art):
    """A small pool with lily pads and reeds."""
    plot(art, POOL)
    sign(art, .08, .92, CREAM)
    reeds(art, *spot(.72, .84), .86, (150, -14), (190, 18), (120, 46))
    for across, away, radius, notch in ((.3, .62, 46, 20), (.62, .44, 56, 200), (.24, .24, 38, 120),
                                        (.82, .2, 42, -30)):
        lily_pad(art, *spot(across, away), radius, notch)
    x, y = spot(.62, .44)
    lily(art, x - 4, y - 2, 62)
    reeds(art, *spot(.9, .36), .5, (150, 10))


def sign(art, across, away, ramp):
    """A board on a post, for who looks for work."""
    x, y = spot(across, away)
    post(art, x, y, 120)
    art.sheet(straight((x - 44, y - 112), (x + 42, y - 122), (x + 46, y - 72), (x - 42, y - 62)), ramp,
              shade=right_of((x + 12, y - 140), (x + 8, y - 40)))
    art.flat(Oval(x + 2, y - 87, 10, 9), ramp.shade)
    for side, up in ((-13, 98), (0, 106), (14, 101)):
        art.flat(Oval(x + side, y - up, 5, 5), ramp.shade)
