"""The fruit bushes: a berry, a berry bush, a lemon ball, a vine arch, a fountain of peaches."""
import math

from kit.colours import CORAL, CREAM, GOLD, KRAFT, LEAF, LIT_LEAF, VIOLET, Ramp
from kit.paper import harvested, picture
from kit.parts import gold_points, leaf, stem
from kit.shapes import CUT, Oval, Pen, above, left_of, right_of, soft, soft_line

DEEP_LEAF = Ramp(LEAF.light, '#23957c', '#17816f', '#0e5f63')
LEMON = Ramp('#fffbd0', '#ffee8a', '#ffd94a', '#f0a834')
PEACH = Ramp('#fff0d8', '#ffc9a0', '#ff9f86', '#e4607c')
BLOSSOM = Ramp('#ffffff', '#ffffff', '#fff4ee', '#f3c9d2')


@picture
def bush_1(art):
    """One berry on a bent stem between two leaves."""
    art.ground_shadow(68, 28, 8)
    leaf(art, 2, 2, 92, 50, 64, curl=-.25)
    leaf(art, -2, 2, 84, 46, -70, curl=.25)
    art.line(Pen(0, 2).curve((-12, -90), (-6, -150), (32, -134)), LEAF.shade, 9)
    art.line(Pen(-2, 2).curve((-14, -90), (-8, -152), (30, -136)), LEAF.light, 3)
    leaf(art, -10, -84, 62, 36, -48, curl=.2)
    strawberry(art, 34, -132, 1.12, 6)


def strawberry(art, x, y, size, turn=0):
    """A heart-shaped berry that hangs from (x, y)."""
    if art.is_picked:
        return
    berry = soft((0, 4), (-30, 8), (-36, 34), (-18, 66), (0, 82, CUT), (18, 66), (36, 34), (30, 8))
    hat = soft((0, -8, CUT), (-12, 0), (-32, 2, CUT), (-18, 12), (-14, 26, CUT), (0, 14),
               (14, 26, CUT), (18, 12), (32, 2, CUT), (12, 0))
    with art.at(x, y, turn, size):
        with art.sheet(berry, CORAL, light=left_of((-8, -10), (-18, 30), (-8, 90)),
                       shade=right_of((10, -10), (14, 30), (0, 90))):
            for seed_x, seed_y in ((-20, 32), (2, 34), (22, 30), (-9, 50), (12, 52), (1, 67)):
                art.flat(Oval(seed_x, seed_y, 2.6, 3.8), CREAM.base)
        art.sheet(hat, LIT_LEAF, shade=right_of((2, -10), (2, 30)))


@harvested
@picture
def bush_2(art):
    """A round bush full of berries, with blossoms."""
    art.ground_shadow(92, 38, 8)
    foliage(art, 0, -64, 184, 136, DEEP_LEAF, 13)
    foliage(art, -6, -76, 138, 96, LEAF, 11)
    for x, y, size, turn in ((-62, -96, .56, 14), (-14, -118, .62, -4), (40, -100, .6, -12),
                             (-34, -62, .6, 8), (20, -56, .58, -6), (64, -58, .5, -14)):
        strawberry(art, x, y, size, turn)
    for x, y in ((-72, -40), (14, -74), (54, -116)):
        blossom(art, x, y, 11)


def foliage(art, x, y, width, height, ramp=LEAF, lobes=11):
    """A cloud of leaves: round lobes between scissor cuts."""
    outline = []
    for lobe in range(lobes):
        for step, reach in ((0, .9), (.28, 1.04), (.72, 1.04)):
            angle = 2 * math.pi * (lobe + step) / lobes - math.pi / 2
            point = (x + math.cos(angle) * width / 2 * reach,
                     y + math.sin(angle) * height / 2 * reach)
            outline.append(point if step else (*point, CUT))
    art.sheet(soft(*outline), ramp, light=above((x - width, y + height * .2),
                                                (x - width * .3, y - height * .1),
                                                (x + width * .16, y - height)),
              shade=right_of((x + width * .2, y - height), (x + width * .26, y),
                             (x - width * .1, y + height)))


def blossom(art, x, y, radius):
    """Five round white petals and a gold heart."""
    for turn in range(0, 360, 72):
        angle = math.radians(turn)
        art.sheet(Oval(x + math.sin(angle) * radius * .8, y - math.cos(angle) * radius * .7,
                       radius * .66), BLOSSOM, rim=(1, 1), cast=(1, 2, .25))
    art.flat(Oval(x, y, radius * .5), GOLD.base)


@harvested
@picture
def bush_3(art):
    """A clipped lemon ball in a kraft tub."""
    art.ground_shadow(84, 36, 8)
    stem(art, (0, -60), (0, -120), 16, 0)
    tub = soft((-48, -66, CUT), (-40, -8), (0, 10), (40, -8), (48, -66, CUT))
    with art.sheet(tub, KRAFT, light=left_of((-18, -80), (-14, 20)),
                   shade=right_of((18, -80), (14, 20))):
        art.line(soft_line((-60, -34), (0, -20), (60, -34)), CREAM.base, 4, dash='9 8')
    rim = soft((-54, -72), (0, -62), (54, -72), (54, -54), (0, -42), (-54, -54))
    art.sheet(rim, KRAFT._replace(base=KRAFT.light), shade=right_of((18, -90), (18, 0)))
    foliage(art, 0, -168, 172, 152, DEEP_LEAF, 13)
    foliage(art, -6, -180, 128, 108, LEAF, 11)
    for x, y, size, turn in ((-50, -206, .9, 20), (12, -222, .92, -14), (54, -180, .84, 16),
                             (-20, -168, 1, -18), (-62, -142, .8, 8), (24, -132, .94, 24)):
        lemon(art, x, y, size, turn)
    strawberry(art, -58, -20, .4, 10)
    strawberry(art, -38, -12, .36, -20)


def lemon(art, x, y, size, turn=0):
    """A lemon with a leaf."""
    if art.is_picked:
        return
    fruit = soft((0, -24, CUT), (-20, -12), (-21, 12), (0, 30, CUT), (21, 12), (20, -12))
    with art.at(x, y, turn, size):
        art.sheet(fruit, LEMON, shade=right_of((6, -40), (9, 0), (0, 40)))
    leaf(art, x, y - 20 * size, 26 * size, 15 * size, 60 + turn, cast=(1.5, 2.5, .25))


@harvested
@picture
def bush_4(art):
    """A vine grown into an arch, heavy with grapes, over two fallen lemons."""
    art.ground_shadow(108, 44, 8)
    clumps = [(-86, -22, 52), (86, -22, 52), (-90, -74, 58), (90, -74, 58), (-78, -130, 66),
              (78, -130, 66), (-42, -176, 74), (44, -176, 74), (0, -194, 78)]
    for x, y, width in clumps:
        foliage(art, x, y, width * 1.16, width, DEEP_LEAF, 9)
    for x, y, width in clumps:
        foliage(art, x - 3, y - 6, width * .84, width * .66, LEAF, 7)
    for x, y, size in ((-82, -128, .8), (80, -124, .8), (0, -184, 1.16)):
        grapes(art, x, y, size)
    lemon(art, -50, -12, .76, 30)
    lemon(art, -24, -4, .7, -24)


def grapes(art, x, y, size):
    """A bunch that hangs from (x, y)."""
    if art.is_picked:
        return
    for row_y, row in ((58, (0,)), (42, (-11, 11)), (24, (-22, 0, 22)), (4, (-32, -11, 11, 32))):
        for grape_x in row:
            with art.at(x + grape_x * size, y + (row_y + 10) * size, scale=size):
                art.sheet(Oval(0, 0, 14), VIOLET, rim=(1.4, 1.8), cast=(1, 2, .25),
                          shade=right_of((4, -20), (6, 0), (0, 20)))
    leaf(art, x, y + 4 * size, 34 * size, 26 * size, -70)
    leaf(art, x, y + 4 * size, 34 * size, 26 * size, 70)


@harvested
@picture
def bush_5(art):
    """A fountain of peaches under gold points, with grapes round its foot."""
    art.ground_shadow(112, 46, 8)
    gold_points(art, 0, -206, (81, 54, 27, 0), 50, 96)
    for y, width, height in ((-52, 224, 108), (-138, 178, 96), (-214, 124, 84)):
        foliage(art, 0, y, width, height, DEEP_LEAF, 13)
        foliage(art, -4, y - 12, width * .8, height * .66, LEAF, 11)
    for x, y, size in ((-28, -230, 1), (28, -228, .96), (0, -206, 1.1), (-62, -150, 1.04),
                       (60, -146, 1.04), (-18, -138, 1.16), (26, -124, 1), (-40, -66, 1.14),
                       (40, -64, 1.14), (0, -42, 1.2)):
        peach(art, x, y, size)
    grapes(art, -84, -66, .74)
    grapes(art, 84, -64, .74)


def peach(art, x, y, size):
    """A peach with its groove."""
    if art.is_picked:
        return
    with art.at(x, y, scale=size):
        with art.sheet(Oval(0, 0, 24, 22), PEACH, light=left_of((0, -30), (-10, 30)),
                       shade=right_of((8, -30), (12, 0), (0, 30))):
            art.line(Pen(2, -26).bend((-10, -6), (0, 14)), PEACH.shade, 3)
    leaf(art, x, y - 18 * size, 28 * size, 16 * size, 58)
