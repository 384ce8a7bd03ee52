"""Clocks that crow: one on offer, one that was bought, and three that sing together."""
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, PINK, SKY, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, fan, gold_points, pin
from kit.shapes import CUT, Oval, below, right_of, soft, straight, straight_line

FACE = Ramp(WHITE, '#fffaeb', '#fff0d0', '#e3d3ae')


@picture
def rooster_clock(art):
    """A round clock with a rooster's head and a pleated tail."""
    art.ground_shadow(82, 32, 8)
    rooster(art, 0, 0, 1, CORAL, TEAL)


@picture
def rooster_clock_offer(art):
    """The same, with a ribbon and a tag: it may be had."""
    art.ground_shadow(82, 32, 8)
    rooster(art, 0, 0, 1, CORAL, TEAL)
    art.line(straight_line((40, -92), (70, -60)), GOLD.shade, 4)
    with art.at(78, -44, 18):
        tag = straight((-22, -8), (0, -26), (22, -8), (22, 36), (-22, 36))
        art.sheet(tag, GOLD, shade=right_of((6, -40), (6, 50)))
        art.flat(Oval(0, -9, 4.5), INK)
        art.flat(soft((0, 30, CUT), (-14, 13), (-8, 4), (0, 10, CUT), (8, 4), (14, 13)), CORAL.base)


@picture
def rooster_choir(art):
    """Three of them on a step, and gold round the tallest."""
    art.ground_shadow(112, 44, 8)
    gold_points(art, 6, -116, (70, 46, 23, 0), 34, 124)
    rooster(art, 6, -34, .92, CORAL, TEAL)
    step = soft((-104, -26, CUT), (104, -26, CUT), (96, 14, CUT), (-96, 14, CUT))
    art.sheet(step, KRAFT, shade=right_of((44, -60), (40, 30)))
    art.line(straight_line((-90, -10), (90, -10)), CREAM.base, 4, dash='9 8')
    rooster(art, -60, 18, .52, SKY, GOLD)
    rooster(art, 66, 18, .52, PINK, TEAL)


def rooster(art, x, y, size, ramp, tail):
    """A clock that looks left, its feet at (x, y)."""
    with art.at(x, y, scale=size):
        fan(art, 38, -66, 18, 108, 4, 92, tail, end_radius=74)
        for foot in (-34, 30):
            art.sheet(soft((foot - 8, -24, CUT), (foot + 8, -24, CUT), (foot + 16, 4, CUT), (foot - 20, 4, CUT)),
                      GOLD, shade=right_of((foot + 2, -40), (foot + 2, 20)))
        comb = soft((-44, -158, CUT), (-54, -184), (-38, -194), (-28, -180, CUT), (-22, -206), (0, -206),
                    (2, -182, CUT), (14, -194), (28, -182), (16, -150, CUT))
        art.sheet(comb, CORAL.turned_away() if ramp is CORAL else CORAL)
        head = soft((-58, -112), (-54, -152), (-24, -176), (14, -162), (28, -112), (-10, -90))
        art.sheet(head, FACE, shade=right_of((2, -190), (8, -140), (-6, -80)))
        art.sheet(soft((-44, -134, CUT), (-60, -142), (-84, -126, CUT), (-62, -118), (-46, -118, CUT)), GOLD,
                  shade=below((-90, -128), (-40, -127)))
        eye(art, -30, -142, 7, 10)
        art.sheet(Oval(0, -64, 62), ramp, shade=right_of((20, -150), (36, -64), (4, 20)))
        art.sheet(Oval(-2, -65, 46), FACE, cast=None)
        for turn in range(0, 360, 90):
            with art.at(-2, -65, turn):
                art.line(straight_line((0, -38), (0, -32)), ramp.shade, 5)
        art.line(straight_line((-2, -65), (-2, -90)), INK, 6)
        art.line(straight_line((-2, -65), (-22, -54)), INK, 6)
        pin(art, -2, -65, 6)
        wattle = soft((-56, -116, CUT), (-46, -118, CUT), (-44, -98), (-54, -92), (-62, -102))
        art.sheet(wattle, CORAL, cast=(1, 2, .3))
