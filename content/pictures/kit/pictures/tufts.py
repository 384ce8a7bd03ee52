"""What grows along the open edges of the board; each stands on its origin, half a cell wide."""
from kit.colours import CORAL, CREAM, GOLD, LEAF, LIT_LEAF, PINK, Ramp
from kit.paper import picture
from kit.parts import leaf, stem
from kit.pictures.flowers import heart, petal_ring
from kit.shapes import CUT, Oval, below, right_of, soft

STEM = Ramp(CREAM.rim, CREAM.light, CREAM.base, '#d3c8a4')
PALE_STONE = Ramp('#ffffff', '#e9f3ee', '#cfe0d8', '#8fb3ae')
WARM_STONE = Ramp('#fff3dc', '#f3dab4', '#dfbf94', '#a98a72')
SPRING = Ramp('#e2fac2', '#a2e08f', '#6dc887', '#36967a')


@picture
def tuft_grass_1(art):
    """A fan of blades, tall in the middle."""
    art.ground_shadow(46, 12, 5, strength=.35)
    blades(art, (-58, 40), (56, 38), (-34, 58), (32, 54), (-8, 74), (14, 66))


@picture
def tuft_grass_2(art):
    """Low blades that lean with the wind."""
    art.ground_shadow(50, 12, 5, strength=.35)
    blades(art, (-40, 34), (66, 44), (-14, 48), (46, 56), (18, 58), start=-20)


@picture
def tuft_pebbles_1(art):
    """Three round pebbles and a blade."""
    art.ground_shadow(54, 15, 6, strength=.4)
    blades(art, (24, 42), (-6, 50), start=18)
    pebble(art, -20, -4, 27, 19, PALE_STONE)
    pebble(art, 25, 0, 21, 14, WARM_STONE)
    pebble(art, 0, 7, 12, 8, PALE_STONE)


@picture
def tuft_pebbles_2(art):
    """Two flat pebbles, one on the other."""
    art.ground_shadow(46, 14, 6, strength=.4)
    blades(art, (-46, 36), (-20, 44), start=-22)
    pebble(art, 4, -2, 35, 16, WARM_STONE)
    pebble(art, 0, -24, 22, 12, PALE_STONE)


@picture
def tuft_mushrooms_1(art):
    """A family of coral caps."""
    art.ground_shadow(44, 13, 5, strength=.4)
    blades(art, (-50, 36), (54, 34))
    toadstool(art, -14, 0, 1, CORAL, -5)
    toadstool(art, 20, 3, .68, CORAL, 10)


@picture
def tuft_flowers_1(art):
    """Two daisies between leaves."""
    art.ground_shadow(46, 13, 5, strength=.35)
    leaf(art, -4, 2, 46, 20, -62, curl=.2)
    leaf(art, 4, 2, 46, 20, 60, curl=-.2)
    flower(art, -14, -52, CREAM, 1)
    flower(art, 20, -34, CREAM, .76)


@picture
def tuft_flowers_2(art):
    """Three pink flowers on thin stems."""
    art.ground_shadow(46, 13, 5, strength=.35)
    leaf(art, -6, 2, 40, 18, -50, curl=.2)
    leaf(art, 6, 2, 48, 20, 66, curl=-.2)
    flower(art, 4, -62, PINK, .84)
    flower(art, -24, -34, PINK, .7)
    flower(art, 28, -36, GOLD, .62)


def blades(art, *blades, start=0):
    """Blades of grass (angle, length), the ones behind first."""
    for turn, length in blades:
        ramp = SPRING if length > 52 else LIT_LEAF if turn < 0 else LEAF
        with art.at(start + turn * .22, 2, turn):
            art.sheet(soft((-6, 0, CUT), (-6, -length * .5), (turn * .12, -length, CUT),
                           (7, -length * .45), (6, 0, CUT)), ramp, rim=(1.4, 1.6),
                      shade=right_of((turn * .12, -length - 1), (1, -length * .5), (1, 2)),
                      cast=(2, 3, .22))


def pebble(art, x, y, half_width, half_height, ramp):
    """A heavy, slightly flattened pebble."""
    with art.at(x, y):
        art.sheet(soft((-half_width, half_height * .3), (-half_width * .62, -half_height * .8),
                       (half_width * .3, -half_height), (half_width, half_height * .1),
                       (half_width * .6, half_height * .8), (-half_width * .6, half_height * .85)),
                  ramp, shade=below((-half_width * 1.2, half_height * .5), (0, half_height * .34),
                                    (half_width * .5, -half_height * .1),
                                    (half_width * .8, -half_height * 1.4)), cast=(2, 3, .28))


def toadstool(art, x, y, size, ramp, lean):
    """A small mushroom with punched dots."""
    with art.at(x, y, lean, size):
        art.sheet(soft((-9, 2), (-7, -34), (7, -34), (10, 2)), STEM, rim=(1.4, 1.8),
                  shade=right_of((2, -40), (2, 8)))
        with art.sheet(soft((-31, -32), (-20, -60), (2, -72), (22, -60), (31, -32), (0, -24)), ramp,
                       shade=right_of((6, -80), (16, -50), (10, -20)), rim=(1.6, 2)):
            for dot_x, dot_y, radius in ((-12, -50, 5), (5, -59, 3.6), (-2, -37, 3.4),
                                         (18, -42, 4)):
                art.flat(Oval(dot_x, dot_y, radius, radius * .84), CREAM.rim)


def flower(art, x, y, ramp, size):
    """A small open flower on its stem."""
    stem(art, (x * .2, 2), (x, y), 5, x * .006)
    petal_ring(art, x, y, 6, 17 * size, 22 * size, ramp)
    heart(art, x, y, 8 * size, CORAL if ramp is GOLD else GOLD)
