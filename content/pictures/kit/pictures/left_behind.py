"""What lies in a chest that opened too late: straw, a sock, and the other one."""
from kit.colours import CORAL, CREAM, GOLD, TEAL
from kit.paper import picture
from kit.pictures.idols import STRAW
from kit.shapes import CUT, Oval, below, right_of, soft, soft_line, straight


@picture
def straw(art):
    """An armful of straw, tied in its middle."""
    art.ground_shadow(78, 32, 8)
    for turn, length in ((-84, 74), (82, 78), (-68, 60)):
        stalk(art, turn * .3, 4, turn, length)
    for foot, height in ((180, 66), (0, 106)):
        for index, turn in enumerate((-40, 40, -30, 30, -20, 20, -10, 10, 0)):
            stalk(art, turn * .36, -66, foot + turn * (1 if foot == 0 else -1.3), height - abs(turn) * (.4 if foot == 0 else .2) + index % 2 * 9)
    art.sheet(soft((-27, -80), (0, -74), (27, -80), (27, -60), (0, -53), (-27, -60)), CORAL,
              shade=right_of((8, -90), (8, -40)))
    for side in (-1, 1):
        with art.at(6, -64, side * 58 + 180):
            art.sheet(soft((0, 0, CUT), (-11, -24), (0, -32), (11, -24)), CORAL if side > 0 else CORAL.turned_away())


def stalk(art, x, y, turn, length):
    """One straw."""
    with art.at(x, y, turn):
        art.sheet(straight((-6, 6), (-5, -length), (6, -length - 5), (6, 6)), STRAW, rim=(1.2, 1.4), cast=(1.5, 2.5, .22),
                  shade=right_of((1.5, -length - 20), (1.5, 20)))


def sock(art, side, fold):
    """A striped sock that stands up; its toe points left for 1, right for -1. Right of the fold it lies in the shade."""
    def turned(*points):
        """The points as this foot has them."""
        return [(x * side, *rest) for x, *rest in points]

    shape = turned((-10, -176, CUT), (46, -172, CUT), (44, -110), (50, -48), (30, -4), (-30, 2), (-74, -2), (-88, -28),
                   (-64, -52), (-24, -60), (-10, -100))
    with art.sheet(soft(*shape), TEAL, shade=right_of(*fold)):
        for y in (-136, -100, -64):
            art.line(soft_line(*turned((-40, y - 4), (20, y + 6), (70, y))), CREAM.base, 15)
        art.flat(soft(*turned((-100, -70), (-56, -60), (-52, -20), (-60, 20), (-110, 20))), CORAL.base)
        art.flat(soft(*turned((60, -66), (30, -50), (26, -20), (44, 12), (80, 0))), CORAL.shade)
    cuff = turned((-16, -180), (18, -172), (52, -176), (50, -154), (18, -148), (-16, -156))
    art.sheet(soft(*cuff), CREAM, shade=right_of((28 * side, -190), (28 * side, -130)))


@picture
def odd_sock(art):
    """A sock with a hole, all alone."""
    art.ground_shadow(80, 32, 0)
    sock(art, 1, ((26, -190), (28, -60), (10, 20)))
    art.sheet(soft((-4, -118), (4, -134), (22, -136), (32, -120), (26, -104), (8, -102)), TEAL._replace(base='#0d5c66'),
              cast=None)


@picture
def other_sock(art):
    """The same, the other way round, on its peg, and with something in it."""
    art.ground_shadow(84, 34, 4)
    for x, y, turn in ((-40, -186, -14), (-14, -196, 8)):
        with art.at(x, y, turn):
            art.sheet(Oval(0, 0, 19, 19), GOLD, shade=right_of((4, -30), (8, 30)))
            art.line(Oval(0, 0, 11, 11), GOLD.shade, 2.6)
    sock(art, -1, ((-6, -190), (-10, -80), (30, -50), (66, 20)))
    for x, y, radius in ((-62, 2, 18), (-38, 12, 16)):
        art.sheet(Oval(x, y, radius, radius * .62), GOLD, shade=below((x - 30, y + 3), (x, y + 5), (x + 30, y - 6)))
