"""Living stones: one peeps out, one walks, one carries, one guards."""
from kit.colours import CORAL, CREAM, SKY, Ramp
from kit.paper import picture
from kit.parts import eye, gold_points, lantern, leaf, limb, pin
from kit.pictures.flowers import marigold
from kit.pictures.mushrooms import cap, stalk
from kit.pictures.stones import PALE, ROUND_STONE, SLATE, features, moss, stone
from kit.shapes import CUT, below, right_of, soft, soft_line

LILAC = Ramp('#f6efff', '#d3c6ee', '#b1a1d8', '#7667a6')
CLAY = Ramp('#ffe9d6', '#f0b794', '#dc9572', '#a4605c')


@picture
def living_stone_1(art):
    """A pebble that peeps out from under a leaf."""
    art.ground_shadow(66, 28, 8)
    pebble_child(art, 0, 0, 1, SLATE)


def pebble_child(art, x, y, size, ramp):
    """A pebble with two feet, a face and a leaf for a hat."""
    with art.at(x, y, scale=size):
        for side in (-1, 1):
            stone(art, side * 26, 8, 40, 24, ramp, ROUND_STONE)
        stone(art, 0, 0, 120, 92, ramp)
        face(art, -6, -40, .84, ramp)
        leaf(art, 30, -78, 76, 42, -72, curl=-.3)
        leaf(art, 26, -80, 48, 28, 40, curl=.2)


def face(art, x, y, size, ramp):
    """Two big eyes over nose, smile and cheeks."""
    with art.at(x, y):
        for side in (-1, 1):
            eye(art, side * 32 * size, -8 * size, 12 * size, 17 * size)
        features(art, size * .84, ramp, bridge=8)


@picture
def living_stone_2(art):
    """A stout walker with a toadstool on its mossy head."""
    art.ground_shadow(84, 36, 8)
    with art.at(34, -138, 10):
        stalk(art, 0, 0, 22, 30)
        with art.at(0, -26):
            cap(art, 66, 36, CORAL, ((-10, -20, 7), (14, -12, 6), (-18, -2, 4)))
    for side in (-1, 1):
        stone(art, side * 36, 8, 58, 40, LILAC, ROUND_STONE)
    stone(art, 0, -16, 156, 130, LILAC, ROUND_STONE)
    moss(art, 0, -128, 124)
    face(art, -8, -66, 1, LILAC)
    limb(art, LILAC, (-70, -66, 26), (-92, -84, 24), (-96, -108, 30))
    limb(art, LILAC, (72, -62, 26), (90, -42, 24), (84, -24, 30))


@picture
def living_stone_3(art):
    """A carrier with a scarf and heavy fists; a pebble child rides on its head."""
    art.ground_shadow(100, 42, 8)
    for side in (-1, 1):
        stone(art, side * 36, 6, 60, 46, CLAY, ROUND_STONE)
    stone(art, 0, -20, 150, 124, CLAY)
    pebble_child(art, 4, -206, .5, SLATE)
    stone(art, 0, -116, 128, 98, CLAY, ROUND_STONE)
    face(art, -8, -158, .86, CLAY)
    scarf(art, -118)
    for side in (-1, 1):
        limb(art, CLAY, (side * 62, -100, 34), (side * 92, -70, 30), (side * 92, -34, 32))
        stone(art, side * 92, 0, 56, 50, CLAY)
        pin(art, side * 64, -100, 7)


def scarf(art, y):
    """A knitted scarf, one end hanging down."""
    with art.at(0, y):
        end = soft((18, 4, CUT), (50, 2, CUT), (56, 56, CUT), (46, 50, CUT), (38, 58, CUT),
                   (30, 50, CUT), (22, 58, CUT))
        art.sheet(end, SKY, shade=right_of((38, -10), (42, 70)))
        loop = soft((-66, -14), (0, 0), (66, -14), (70, 8), (0, 24), (-70, 8))
        with art.sheet(loop, SKY, shade=below((-80, 6), (0, 18), (40, 0), (80, -30))):
            for x in (-42, -8, 26):
                art.line(soft_line((x, -20), (x - 4, 30)), CREAM.base, 6)


@picture
def living_stone_4(art):
    """The guardian."""
    art.ground_shadow(114, 48, 8)
    gold_points(art, 0, -200, (75, 50, 25, 0), 46, 104)
    for side in (-1, 1):
        stone(art, side * 44, 6, 76, 54, PALE, ROUND_STONE)
    stone(art, 0, -24, 190, 170, PALE)
    stone(art, 0, -150, 138, 104, PALE, ROUND_STONE)
    face(art, -8, -186, .94, PALE)
    moss(art, 0, -244, 112)
    marigold(art, -30, -256, .34, 6)
    for side in (-1, 1):
        limb(art, PALE, (side * 88, -140, 44), (side * 116, -100, 38), (side * 112, -50, 38))
        moss(art, side * 88, -156, 70)
    lantern(art, 112, -20, 1)
    pebble_child(art, -70, 14, .5, SLATE)
