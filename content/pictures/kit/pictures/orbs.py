"""Loot orbs of six tiers: the better the gift, the richer its bubble.

Each is also there hollow, as "bubble_1" and so on: the game puts a picture of its loot between that and the shine.
"""
from functools import partial

from kit.fen import paper_boat
from kit.colours import CORAL, CREAM, GOLD, PINK, SHADOW, SKY, VIOLET
from kit.paper import picture
from kit.parts import fan, leaf
from kit.pictures.flowers import crown_petals
from kit.pictures.icons import icon_orb_machine
from kit.pictures.things import bubble, parcel, ribbon, shine, star
from kit.shapes import CUT, Oval, right_of, soft, straight, straight_line

BLUE = ('#cfeaff', '#6fb0ea')
LILAC = ('#eaddff', '#a586ea')
SUNNY = ('#fff3c4', '#ffc65a')


def envelope(art):
    """A cream letter with a coral seal."""
    with art.at(-2, 2, -7):
        art.sheet(straight((-50, -32), (50, -32), (50, 36), (-50, 36)), CREAM,
                  shade=right_of((0, 6), (50, 36)))
        art.sheet(soft((-50, -32, CUT), (50, -32, CUT), (6, 10), (-6, 10)), CREAM)
        art.sheet(Oval(0, 4, 13), CORAL, shade=right_of((4, -20), (4, 20)))


def nothing(_art):
    """What a hollow bubble holds."""


@picture
def loot_orb_1(art, gift=envelope):
    """A small bubble with an envelope."""
    art.ground_shadow(46, 20, 6, strength=.4)
    with art.at(0, -94, scale=.76), bubble(art):
        gift(art)


@picture
def loot_orb_2(art, gift=parcel):
    """A parcel on two leaves."""
    art.ground_shadow(60, 26, 6, strength=.4)
    with art.at(0, -112, scale=.9), bubble(art, '#d2f9c8'):
        gift(art)
    leaf(art, -4, -22, 64, 32, -64, curl=.3)
    leaf(art, 4, -22, 64, 32, 62, curl=-.3)


@picture
def loot_orb_3(art, gift=partial(parcel, paper=SKY, bow=GOLD)):
    """A blue parcel, tied with a ribbon."""
    art.ground_shadow(62, 26, 6, strength=.4)
    with art.at(0, -116, scale=.96), bubble(art, SKY.rim, BLUE):
        gift(art)
    with art.at(0, -34, scale=1.1):
        ribbon(art)


@picture
def loot_orb_4(art, gift=partial(parcel, paper=PINK, bow=CREAM)):
    """A pink parcel with a dragon's wings."""
    with art.at(0, 0, scale=.9):
        art.ground_shadow(66, 28, 6, strength=.4)
        fan(art, -52, -112, -112, -22, 4, 78, end_radius=96)
        fan(art, 52, -112, 22, 112, 4, 96, end_radius=78)
        with art.at(0, -120, scale=.96), bubble(art, PINK.rim):
            gift(art)


@picture
def loot_orb_5(art, gift=partial(parcel, paper=VIOLET, bow=GOLD)):
    """A violet parcel in a wreath of petals."""
    with art.at(0, 0, scale=.84):
        art.ground_shadow(72, 30, 6, strength=.4)
        wreath(art, -132, PINK, 66, 126)
        with art.at(0, -132, scale=.96), bubble(art, VIOLET.rim, LILAC):
            gift(art)


@picture
def loot_orb_6(art, gift=partial(parcel, paper=CORAL, bow=GOLD)):
    """A gold parcel in a wreath of gold points, with wings and a star."""
    with art.at(0, 0, scale=.76):
        art.ground_shadow(80, 32, 6, strength=.4)
        fan(art, -40, -150, -106, -30, 4, 128, end_radius=150)
        fan(art, 40, -150, 30, 106, 4, 150, end_radius=128)
        wreath(art, -144, CORAL, 62, 116, turn=20)
        wreath(art, -144, GOLD, 58, 134)
        with art.at(0, -144, scale=.96), bubble(art, GOLD.rim, SUNNY):
            gift(art)
        with art.at(0, -250, scale=.5):
            star(art)


def wreath(art, y, ramp, width, length, turn=0):
    """Pointed petals behind a bubble with its middle at `y`, the lowest ones first."""
    with art.at(0, y + 104):
        crown_petals(art, ramp, width, [(angle + turn, length) for angle in (160, 120, 80, 40, 0)])


def hollow(tier, draw, y, size):
    """Registers the picture of an orb without its gift. All their bubbles are equally large, in one place."""
    def bubble_without_gift(art):
        scale = HOLLOW_SIZE / size
        with art.at(0, HOLLOW_Y - y * scale, scale=scale):
            draw(art, nothing)
    bubble_without_gift.__name__ = f'bubble_{tier}'
    picture(bubble_without_gift)


# Each with the place and size of its bubble.
HOLLOW_Y, HOLLOW_SIZE = -94, .74
hollow(1, loot_orb_1, -94, .76)
hollow(2, loot_orb_2, -112, .9)
hollow(3, loot_orb_3, -116, .96)
hollow(4, loot_orb_4, -108, .864)
hollow(5, loot_orb_5, -111, .806)
hollow(6, loot_orb_6, -109, .73)


@picture
def bubble_shine(art):
    """The near side of every hollow bubble."""
    with art.at(0, HOLLOW_Y, scale=HOLLOW_SIZE):
        shine(art)


@picture
def orb_ship(art):
    """A paper boat that keeps the bubbles out of sight. Those that show tell it from other boats."""
    for x, y, size in ((-42, -38, .32), (46, -42, .3), (30, -84, .16)):
        with art.at(x, y, scale=size), bubble(art, PINK.rim):
            nothing(art)
    paper_boat(art, 0, 0, 1)


@picture
def orb_machine_ship(art):
    """A paper boat that carries the bubble machine."""
    art.flat(Oval(8, 20, 100, 19), SHADOW, .3)
    with art.at(-4, -62, scale=1.4):
        icon_orb_machine(art)
    with art.at(0, 0, -4, 1.3):
        art.sheet(straight((-76, -26), (-40, 16), (38, 16), (74, -30), (0, -6)), CREAM,
                  shade=right_of((0, -40), (0, -6, CUT), (10, 20)))
        art.line(straight_line((-58, -2), (54, -4)), CORAL.base, 4)
