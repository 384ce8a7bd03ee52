"""Idols that three make a monument of: a cat for the weather, an aunt against zomblins."""
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, SKY, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, fan, limb, pin
from kit.pictures.monuments import drum
from kit.pictures.stones import SAND, SLATE, moss
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight, straight_line

COPPER = Ramp('#d4fff0', '#7adcc0', '#4bb9a4', '#2b8084')
STRAW = Ramp('#fff8cf', '#ffe796', '#f5cc62', '#c99242')
SACK = Ramp('#fff3dc', '#f1d5a6', '#e0ba82', '#ac8058')
TIN = Ramp('#f1f7f2', '#d3e2e2', '#b0c8cc', '#7897a3')


@picture
def weather_cat(art):
    """A copper cat walks on its arrow, into the wind."""
    art.ground_shadow(92, 38, 8)
    top = drum(art, drum(art, 0, 78, 26, SLATE), 58, 26, SAND)
    moss(art, -44, -14, 52)
    limb(art, COPPER, (0, top + 8, 15), (0, -100, 11), (0, -170, 10))
    for side, ramp in ((1, COPPER.turned_away()), (-1, COPPER)):
        art.line(straight_line((0, -96), (side * 52, -84)), ramp.base, 6)
        art.sheet(Oval(side * 54, -83, 10), GOLD if side < 0 else GOLD.turned_away())
    art.line(straight_line((-96, -156), (86, -156)), COPPER.shade, 11)
    art.line(straight_line((-96, -158), (86, -158)), COPPER.light, 4)
    art.sheet(straight((-122, -156), (-80, -182), (-88, -156), (-80, -130)), GOLD,
              shade=below((-130, -156), (-70, -156)))
    fan(art, 70, -156, 62, 118, 3, 54, CORAL)
    copper_cat(art, -4, -160)
    pin(art, 0, -156, 7)


def copper_cat(art, x, y):
    """A cat that strides to the left with its tail up."""
    dark = COPPER.turned_away()
    with art.at(x, y):
        limb(art, COPPER, (52, -54, 17), (84, -74, 15), (82, -118, 13), (58, -132, 11))
        limb(art, dark, (-22, -40, 20), (-14, -18, 15), (-4, -5, 14))
        limb(art, dark, (40, -40, 22), (36, -18, 16), (28, -5, 14))
        body = soft((-54, -62), (-30, -84), (10, -78), (48, -82), (66, -56), (52, -30), (0, -28), (-44, -34))
        art.sheet(body, COPPER, light=above((-70, -54), (0, -64), (80, -70)), shade=below((-70, -40), (0, -42), (80, -50)))
        limb(art, COPPER, (-36, -44, 22), (-48, -20, 16), (-56, -5, 15))
        limb(art, COPPER, (48, -46, 26), (58, -22, 16), (58, -5, 15))
        art.sheet(soft((-78, -70), (-52, -58), (-28, -66), (-26, -52), (-50, -42), (-78, -54)), CORAL,
                  shade=right_of((-44, -80), (-44, -30)))
        art.sheet(soft((-40, -62), (-20, -40), (-14, -20, CUT), (-26, -26, CUT), (-38, -18, CUT), (-44, -44)), CORAL)
        head = soft((-92, -92), (-90, -118), (-92, -148, CUT), (-70, -130), (-48, -130), (-26, -150, CUT), (-26, -118),
                    (-24, -92), (-42, -68), (-74, -68))
        art.sheet(head, COPPER, light=left_of((-50, -160), (-70, -110), (-60, -60)),
                  shade=right_of((-40, -160), (-34, -110), (-44, -60)))
        for side in (-1, 1):
            eye(art, -62 + side * 15, -103, 6.4, 8.6)
            art.line(straight_line((-62 + side * 26, -84), (-62 + side * 44, -82 - 4)), WHITE, 2.4)
        art.flat(soft((-68, -90), (-56, -90), (-62, -83, CUT)), CORAL.base)
        art.line(Pen(-70, -80).bend((-66, -75), (-62, -82)).bend((-58, -75), (-54, -80)), INK, 2.6)


@picture
def scareblot(art):
    """A strict aunt of straw, with a mop and a bucket. No zomblin stays to ask."""
    art.ground_shadow(92, 38, 8)
    art.line(straight_line((0, 2), (0, -120)), KRAFT.shade, 13)
    art.line(straight_line((-3, 2), (-3, -120)), KRAFT.light, 5)
    mop(art, 96, -8, 8)
    straws(art, 0, -52, 180, 7, 40, 96)
    dress = soft((-34, -170), (-50, -110), (-70, -56, CUT), (-36, -44), (0, -40), (36, -44), (70, -56, CUT), (50, -110),
                 (34, -170))
    with art.sheet(dress, SKY, light=left_of((-8, -190), (-30, -30)), shade=right_of((18, -190), (38, -30))):
        for x, y in ((-46, -64), (-36, -96), (52, -70), (40, -100), (-30, -126), (34, -130)):
            art.flat(Oval(x, y, 5), CREAM.base)
    art.sheet(soft((-20, -150), (-30, -60), (0, -52), (30, -60), (20, -150)), CREAM, shade=right_of((10, -170), (14, -40)))
    art.sheet(soft((-12, -94, CUT), (12, -94, CUT), (11, -74), (0, -70), (-11, -74)), CORAL, cast=None)
    for side, ramp in ((1, SKY.turned_away()), (-1, SKY)):
        straws(art, side * 84, -146, side * 96, 5, 28, 60)
        limb(art, ramp, (side * 24, -154, 28), (side * 56, -156, 26), (side * 86, -146, 28))
    head = soft((-40, -196), (-44, -228), (-24, -256), (24, -256), (44, -228), (40, -196), (18, -172), (-18, -172))
    art.sheet(head, SACK, light=left_of((-8, -270), (-22, -160)), shade=right_of((16, -270), (24, -210), (10, -160)))
    for side in (-1, 1):
        art.sheet(Oval(side * 16, -214, 9), TEAL, rim=(1, 1.4), cast=(1, 2, .25))
        art.line(straight_line((side * 16 - 3, -217), (side * 16 + 3, -211)), INK, 2.4)
        art.line(straight_line((side * 16 + 3, -217), (side * 16 - 3, -211)), INK, 2.4)
        art.line(straight_line((side * 7, -226), (side * 26, -234)), '#6b3f34', 5)
    art.line(straight_line((-10, -190), (10, -190)), '#6b3f34', 4.6)
    for side in (-1, 1):
        art.flat(Oval(side * 28, -198, 6, 4.6), CORAL.light, .8)
    straws(art, 0, -250, 0, 5, 20, 70)
    scarf = soft((-48, -204, CUT), (-50, -240), (-30, -270), (0, -278), (30, -270), (50, -240), (48, -204, CUT),
                 (36, -234), (0, -246), (-36, -234))
    with art.sheet(scarf, CORAL, light=left_of((-4, -290), (-28, -200)), shade=right_of((18, -290), (34, -200))):
        for x, y in ((-34, -246), (-10, -262), (16, -258), (38, -240), (-44, -222)):
            art.flat(Oval(x, y, 4.6), CREAM.base)
    for side in (-1, 1):
        with art.at(0, -168, side * 62):
            art.sheet(soft((0, 0, CUT), (-9, 22), (0, 30), (9, 22)), CORAL if side > 0 else CORAL.turned_away())
    pail(art, -66, 10)


def straws(art, x, y, turn, count, length, spread):
    """Straw that sticks out of a sleeve or a hem."""
    for index in range(count):
        with art.at(x, y, turn + spread * (index / (count - 1) - .5)):
            reach = length * (1 if index % 2 else .8)
            art.sheet(straight((-4.5, 4), (-3, -reach), (3.5, -reach - 3), (4.5, 4)), STRAW, rim=(1, 1.2), cast=(1, 2, .2))


def mop(art, x, y, lean):
    """A mop that stands on its stick."""
    with art.at(x, y, lean):
        art.line(straight_line((0, 0), (0, -236)), KRAFT.shade, 9)
        art.line(straight_line((-2, 0), (-2, -236)), KRAFT.light, 4)
        for turn in (-78, 78, -46, 46, -16, 16):
            with art.at(0, -232, turn):
                art.sheet(soft((-5, 4), (-10, -30), (-3, -50), (8, -44), (6, 4)), CREAM, shade=right_of((1, -60), (1, 10)))
        art.sheet(soft((-13, -222), (0, -234), (13, -222), (10, -208), (-10, -208)), TEAL)


def pail(art, x, y):
    """A bucket of soap."""
    with art.at(x, y):
        for foam_x, foam_y, radius in ((-18, -48, 13), (16, -48, 14), (0, -56, 17)):
            art.sheet(Oval(foam_x, foam_y, radius), CREAM, rim=(1, 1.4), cast=(1, 2, .2))
        art.sheet(soft((-36, -46, CUT), (-26, -4), (0, 4), (26, -4), (36, -46, CUT), (0, -36)), TIN,
                  light=left_of((-14, -60), (-10, 10)), shade=right_of((12, -60), (10, 10)))
