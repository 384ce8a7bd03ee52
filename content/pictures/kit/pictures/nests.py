"""Nests that hold eggs. The eggs lie between a nest and its front, which is drawn once more."""
from kit.breeds import each_breed
from kit.colours import CORAL, CREAM, KRAFT, PINK, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import leaf, pin
from kit.pictures.eggs import NEST_INSIDE, nest, shell
from kit.pictures.flowers import POINTED_PETAL, petal
from kit.shapes import Oval, Pen, right_of, soft

WICKER = Ramp('#fff0cf', '#f3cf97', '#e0b277', '#a97352')
PALE_PETAL = Ramp(WHITE, '#fff0f4', '#ffd9e4', '#ee9fc0')
LOTUS_HEART = Ramp('#fff9d8', '#ffe78c', '#ffd355', '#e9963b')


@each_breed('nest_egg_{}')
def nest_egg(art, breed):
    """An egg without a nest of its own, standing on the middle of the picture's lower edge."""
    with art.at(0, 10, scale=.5):
        shell(art, breed)


@picture
def nest_1(art):
    """Paper shreds on the bare ground."""
    art.ground_shadow(118, 48, 8, -2)
    with art.at(0, -4, scale=1.24):
        art.sheet(Oval(0, -30, 84, 34), NEST_INSIDE, cast=None)
    art.sheet(soft((-84, -26), (-70, -44), (-44, -42), (-22, -52), (6, -45), (34, -52), (58, -41),
                   (82, -42), (88, -22), (0, -4)), CREAM, cast=None)
    nest_1_front(art)


@picture
def nest_1_front(art):
    """The torn rim."""
    with art.at(0, -4, scale=1.24):
        nest(art)


@each_breed('full_nest_{}')
def full_nest(art, breed):
    """With its three eggs, for menus."""
    nest_1(art)
    for x, y in ((0, -40), (-44, -28), (44, -28)):
        with art.at(x, y):
            nest_egg(art, breed)
    nest_1_front(art)


@picture
def nest_2(art):
    """A wicker basket with a warm lining."""
    art.ground_shadow(116, 46, 8, 0)
    for turn in (-62, -36, 40, 66):
        leaf(art, turn * 1.2, -72, 62, 34, turn)
    art.sheet(Oval(0, -76, 104, 34), WICKER)
    art.sheet(Oval(0, -74, 93, 27), CORAL.turned_away(), rim=(0, 0), cast=None)
    art.sheet(soft((-92, -66), (-64, -80), (-30, -74), (0, -82), (34, -74), (64, -80), (92, -66),
                   (40, -40), (-40, -40)), CORAL, cast=None)
    nest_2_front(art)


@picture
def nest_2_front(art):
    """The woven side, with a ribbon pinned on it."""
    side = (Pen(-104, -76).arc(104, 34, (104, -76), clockwise=False).bend((100, -20), (74, 0))
            .curve((40, 20), (-40, 20), (-74, 0)).bend((-100, -20), (-104, -76)).close())
    with art.sheet(side, WICKER, shade=right_of((40, -90), (46, -20), (30, 30))):
        for row, y in enumerate((-60, -42, -6, 12)):
            weave(art, y, row % 2)
        art.line(hoop(-24), TEAL.shade, 20)
        art.line(hoop(-26), TEAL.base, 17)
        art.line(hoop(-26), CREAM.base, 2.6, dash='9 8')
    art.line(hoop(-76), WICKER.shade, 13, cap='butt')
    art.line(hoop(-77.5), WICKER.rim, 9, dash='11 5', cap='butt')
    pin(art, 0, 8, 9)


def hoop(y):
    """The front half of a ring round the basket."""
    return Pen(-104, y).arc(104, 34, (104, y), clockwise=False)


def weave(art, y, shifted):
    """One row of wicker, over and under."""
    art.line(hoop(y), WICKER.shade, 15, .45)
    for x in range(-93 if shifted else -104, 104, 22):
        drop = 34 * (1 - (x / 104) ** 2) ** .5
        art.flat(Oval(x, y + drop, 9, 6.5, -x * .2), WICKER.light if x < 40 else KRAFT.base)


@picture(scale=.8)
def nest_3(art):
    """A lotus that closes at night."""
    art.ground_shadow(126, 50, 8, 0)
    for turn in (-96, 96, -78, 78):
        leaf(art, 0, -8, 124, 56, turn)
    for width, length, turns in ((74, 158, (-58, 58, -20, 20)), (76, 142, (-40, 40, 0))):
        for turn in turns:
            lotus_petal(art, turn * .7, -40, width, length * .84, turn, PALE_PETAL)
    art.sheet(Oval(0, -54, 84, 28), LOTUS_HEART.turned_away(), cast=None)
    art.sheet(Oval(0, -48, 74, 20), LOTUS_HEART, cast=None)
    nest_3_front(art)


@picture(scale=.8)
def nest_3_front(art):
    """The outer petals, with gold tips."""
    for turn in (-76, 76, -52, 52, -26, 26, 0):
        lotus_petal(art, turn * .5, 12, 74, 82 if abs(turn) < 60 else 100, turn, PINK)


def lotus_petal(art, x, y, width, length, turn, ramp):
    """A pointed petal, folded along its middle."""
    with art.at(x, y, turn):
        art.sheet(petal(POINTED_PETAL, width, length), ramp,
                  shade=right_of((0, -length * 1.3), (width * .08, -length / 2), (0, 4)))
