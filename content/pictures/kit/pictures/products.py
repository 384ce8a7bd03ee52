"""What the store gives away: cards for a month, and a purse for the day."""
import math

from kit.colours import CORAL, CREAM, GOLD, KRAFT, SKY, TEAL, VIOLET
from kit.paper import picture
from kit.parts import pin
from kit.shapes import CUT, Oval, card, left_of, right_of, soft, soft_line


@picture
def moon_card_new(art):
    """A thin moon."""
    moon_card(art, SKY, moon(.55))


@picture
def moon_card_half(art):
    """Half of it."""
    moon_card(art, TEAL, moon(0))


@picture
def moon_card_full(art):
    """All of it, with its own light."""
    moon_card(art, VIOLET, Oval(0, -9, 36))


def moon(hollow):
    """Its right edge, and how far the shadow bends into it."""
    angles = [math.radians(angle) for angle in range(-90, 91, 30)]
    edge = [(36 * math.cos(angle), -9 + 36 * math.sin(angle)) for angle in angles]
    back = [(x * hollow, y) for x, y in reversed(edge[1:-1])]
    corners = (*edge[0], CUT), (*edge[-1], CUT)
    return soft(corners[0], *edge[1:-1], corners[1], *(back if hollow else ()))


def moon_card(art, ramp, moon):
    """A ticket with the night on it, and a ribbon for the days."""
    with art.at(0, 0, -5):
        art.sheet(card(-52, -72, 104, 140, 14), CREAM, shade=right_of((40, -90), (40, 90)))
        with art.sheet(card(-42, -62, 84, 106, 10), ramp, cast=(1, 2, .2),
                       light=left_of((-20, -80), (-34, 60))):
            for x, y in ((-27, -46), (29, 30), (-30, 24)):
                art.flat(Oval(x, y, 3.5), CREAM.base)
        art.sheet(moon, GOLD, light=left_of((14, -60), (14, 40)))
        art.line(soft_line((-38, 56), (0, 57), (38, 56)), KRAFT.base, 5, dash='7 6')


@picture
def purse(art):
    """A small bag with a clasp, well filled."""
    art.sheet(soft((-38, -18), (-60, 26), (-40, 56), (0, 60), (40, 56), (60, 26), (38, -18)), CORAL,
              light=left_of((-20, -40), (-34, 70)), shade=right_of((24, -40), (36, 20), (26, 80)))
    art.sheet(soft((-44, -16), (-36, -36), (0, -42), (36, -36), (44, -16), (0, -10)), GOLD,
              shade=right_of((16, -50), (16, 0)))
    for x in (-9, 9):
        pin(art, x, -46, 9)
    art.line(soft_line((-44, 20), (0, 30), (44, 20)), CREAM.base, 5, dash='9 8')
