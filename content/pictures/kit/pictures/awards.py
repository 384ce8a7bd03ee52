"""What one wins: the stars of a level and four trophies, each taller in rank than the last."""
from kit.colours import GOLD, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.pictures.currencies import COPPER
from kit.pictures.interface import slot
from kit.pictures.things import star_corners
from kit.shapes import Pen, card, left_of, right_of, soft, straight

STAR = {'frame': (-58, -58, 118, 118)}      # the same for all, so that one covers the other
BLOCK = Ramp('#8ad8d2', '#2b8c93', '#17737f', '#0f5666')


@picture(**STAR)
def icon_star_full(art):
    """Won."""
    folded_star(art, GOLD)


@picture(**STAR)
def icon_star_purple(art):
    """Won in a challenge."""
    folded_star(art, VIOLET)


@picture(**STAR)
def icon_star_empty(art):
    """Still to be won: the hole that a star leaves."""
    with slot(art, star_shape(50), '#b7cdc3', '#7d9f9f'):
        art.line(star_shape(37), WHITE, 3, .55, dash='7 6')


def folded_star(art, ramp):
    """A star of card with a fold to every tip and every nick."""
    corners = star_corners(0, 3, 52, 29)
    with art.sheet(star_shape(52), ramp):
        for index in range(0, 10, 2):
            tip, before, after = corners[index], corners[index - 1], corners[index + 1]
            lit, away = ((ramp.rim, ramp.base), (ramp.light, ramp.shade), (ramp.base, ramp.shade),
                         (ramp.light, ramp.shade), (ramp.light, ramp.base))[index // 2]
            art.flat(straight((0, 3), before, tip), lit)
            art.flat(straight((0, 3), tip, after), away)


def star_shape(radius):
    """Five tips round the middle."""
    return straight(*star_corners(0, 3, radius, radius * .56))


@picture
def icon_trophy_1(art):
    """A copper beaker."""
    plinth(art, 24)
    goblet(art, COPPER, 25, -22)


def goblet(art, ramp, half, top):
    """A bowl on a stem; its mouth is `half` wide on each side."""
    art.sheet(soft((-7, 8), (-4, 22), (-16, 35), (16, 35), (4, 22), (7, 8)), ramp,
              shade=right_of((2, 0), (2, 40)))
    bowl = (Pen(-half, top).to(half, top).curve((half, 4), (half * .5, 16), (0, 16))
            .curve((-half * .5, 16), (-half, 4), (-half, top)).close())
    art.sheet(bowl, ramp, light=left_of((-half * .5, top - 10), (-half * .4, 0), (0, 30)),
              shade=right_of((half * .4, top - 10), (half * .36, 0), (-6, 30)))
    art.sheet(card(-half - 4, top - 5, half * 2 + 8, 12, 6), ramp, cast=(1, 3, .25),
              shade=right_of((half * .4, top - 20), (half * .4, top + 20)))


def plinth(art, half):
    """The block that a cup stands on."""
    block = straight((-half + 5, 32), (half - 5, 32), (half, 52), (-half, 52))
    art.sheet(block, BLOCK, shade=right_of((half * .3, 20), (half * .3, 60)))
