"""Flowers that dried on dead land: the bud, the marigold, the cups."""
from kit.colours import Ramp
from kit.paper import picture
from kit.shapes import CUT, Oval, Pen, left_of, right_of, soft

DRY_LEAF = Ramp('#efe0b4', '#bba76c', '#9b8753', '#6c6246')
DRY_PETAL = Ramp('#ffe9c8', '#c99a70', '#a87452', '#754c44')
DRY_GOLD = Ramp('#fff0c8', '#e6c78a', '#cfa562', '#99704a')
DRY_CORAL = Ramp('#ffe2cf', '#dda38c', '#c27c6c', '#8a5054')


@picture
def withered_flower_1(art):
    """A bud that dried before it opened."""
    art.ground_shadow(66, 26, 8)
    dry_leaf(art, 0, 0, 84, 82)
    dry_leaf(art, 0, 0, 78, -78)
    x, y = dry_stem(art, 46, 104)
    with art.at(x, y, 164):
        closed = soft((0, 0), (-24, -16), (-27, -44), (-8, -74), (4, -88, CUT), (10, -70),
                      (25, -42), (23, -14))
        art.sheet(closed, DRY_GOLD, light=right_of((8, -100), (10, 10)),
                  shade=left_of((-4, -100), (-8, 10)))
        dry_cup(art)


def dry_stem(art, reach, height):
    """A stem that hangs over to one side; answers where it ends."""
    end = reach, -height * .72
    line = Pen(0, 2).curve((-reach * .16, -height * .9), (reach * .7, -height * 1.4), end)
    art.line(line, DRY_LEAF.shade, 9)
    art.line(line, DRY_LEAF.light, 3)
    return end


def dry_leaf(art, x, y, length, turn):
    """A curled, torn leaf that lies on the ground."""
    side = 1 if turn > 0 else -1
    blade = soft((0, 0, CUT), (side * -15, -length * .3), (side * -17, -length * .52),
                 (side * -6, -length * .6, CUT), (side * -14, -length * .74),
                 (side * 16, -length, CUT), (side * 17, -length * .7), (side * 12, -length * .3))
    with art.at(x, y, turn):
        art.sheet(blade, DRY_LEAF, shade=right_of((side * 20, -length * 1.2), (0, -length * .5),
                                                  (0, 10)))


def dry_cup(art):
    """The cup that holds a hanging flower."""
    cup = soft((0, 8), (-20, -4), (-22, -24, CUT), (-8, -16), (2, -28, CUT), (10, -16),
               (22, -26, CUT), (20, -4))
    art.sheet(cup, DRY_LEAF, shade=left_of((0, -40), (0, 20)))


@picture
def withered_flower_2(art):
    """A marigold with its head down, three petals gone."""
    art.ground_shadow(72, 28, 8)
    dry_leaf(art, 0, 0, 80, 84)
    dry_leaf(art, 0, 0, 86, -74)
    x, y = dry_stem(art, -54, 168)
    for turn in (96, 132, 264, 226, 180):
        dry_petal(art, x, y + 18, turn, 1, DRY_GOLD)
    with art.at(x, y + 14):
        art.sheet(Oval(0, 0, 23, 21), DRY_PETAL, shade=right_of((4, -30), (10, 0), (0, 30)))
    dry_petal(art, 30, -4, 70, .8, DRY_GOLD)
    dry_petal(art, 56, 8, 110, .7, DRY_GOLD)


def dry_petal(art, x, y, turn, size, ramp, away=right_of):
    """A shrunk petal with a torn end; `away` is its side in the shade."""
    blade = soft((0, 0, CUT), (-12, -22), (-17, -50), (-9, -62, CUT), (-2, -52, CUT), (8, -64, CUT),
                 (17, -46), (10, -20))
    with art.at(x, y, turn, size):
        art.sheet(blade, ramp, shade=away((2, -80), (0, 0)))


@picture
def withered_flower_3(art):
    """Three cups that hang their heads."""
    art.ground_shadow(82, 32, 8)
    dry_leaf(art, 0, 0, 92, 80)
    dry_leaf(art, 0, 0, 92, -80)
    for reach, height, size in ((88, 106, .76), (-78, 138, .86), (32, 208, 1)):
        x, y = dry_stem(art, reach, height)
        with art.at(x, y, 184 if reach > 0 else 176, size):
            for turn, petal_x in ((-16, -8), (16, 8), (0, 0)):
                dry_petal(art, petal_x, -4, turn, 1.1, DRY_CORAL, left_of)
            dry_cup(art)
    dry_petal(art, -30, 6, -100, .8, DRY_CORAL)
    dry_petal(art, 24, 10, 74, .7, DRY_CORAL)
