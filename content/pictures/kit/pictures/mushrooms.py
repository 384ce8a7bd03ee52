"""The mushroom chain: button, toadstool, trumpets, bells, parasol, lamp."""
import math

from kit.colours import CORAL, CREAM, GOLD, KRAFT, PINK, SKY, VIOLET, Ramp
from kit.paper import picture
from kit.parts import fringe, gold_points, lantern, leaf
from kit.shapes import CUT, Oval, Pen, left_of, right_of, soft, soft_line, straight_line

BROWN_CAP = Ramp('#ffe6c0', '#e2a66c', '#c8814e', '#935645')
STALK = Ramp('#ffffff', '#fffaeb', '#fff0d0', '#d9cdb4')
TRUMPET_INSIDE = Ramp('#fff4b8', '#f2933a', '#e07f33', '#b85a2c')
PALE_VIOLET = Ramp('#f4e8ff', '#cdb2fb', '#ac8af0', '#7a5bd0')
LIT_GILLS = Ramp('#fffbe0', '#fff3b0', '#ffe27a', '#f9b94a')
PALE_SKY = Ramp('#f4feff', '#c4f0fc', '#8fd9f4', '#489fd0')
PALE_PINK = Ramp('#fff3f1', '#ffd3de', '#ffabc2', '#e0638f')


@picture
def mushroom_1(art):
    """A brown button with a stitched hem, still half closed."""
    art.ground_shadow(66, 28, 8)
    leaf(art, 26, 4, 58, 26, 62, curl=-.25)
    leaf(art, -24, 4, 50, 24, -58, curl=.25)
    button(art, 0, 0, 1)


def button(art, x, y, size):
    """A round cap pulled low over a thick stalk."""
    with art.at(x, y, scale=size):
        stalk(art, 0, 0, 64, 70)
        with art.at(0, -52):
            cap(art, 140, 92, BROWN_CAP, hem=5 * size)


def stalk(art, x, y, width, height, lean=0):
    """A cream stalk, thicker at its foot; its top is `lean` to the right."""
    half = width / 2
    outline = soft((-half, -4), (-half * .68, -height * .5), (lean - half * .66, -height, CUT),
                   (lean + half * .66, -height, CUT), (half * .68, -height * .5), (half, -4),
                   (0, half * .34))
    with art.at(x, y):
        art.sheet(outline, STALK, shade=right_of((lean + 2, -height), (half * .16, -height * .4),
                                                 (half * .2, 40)))


def collar(art, x, y, size):
    """A short skirt round a stalk."""
    skirt = soft((-20, -20, CUT), (-34, 4, CUT), (-22, 6), (-11, 14, CUT), (0, 12), (12, 14, CUT),
                 (22, 6), (34, 4, CUT), (20, -20, CUT))
    with art.at(x, y, scale=size):
        art.sheet(skirt, STALK, shade=right_of((4, -30), (14, 30)))


def cap(art, width, height, ramp, patches=(), hem=0):
    """A domed cap that hangs round (0, 0), with cream patches (x, y, radius) or a stitched hem."""
    half = width / 2
    outline = soft((-half, 2), (-half * .86, -height * .54), (-half * .42, -height * .92),
                   (0, -height), (half * .42, -height * .92), (half * .86, -height * .54),
                   (half, 2), (half * .56, height * .2), (0, height * .26),
                   (-half * .56, height * .2))
    with art.sheet(
        outline, ramp, cast=(2, 8, .3),
        light=left_of((half * .04, -height * 1.1), (-half * .46, -height * .6), (-half * .58, 60)),
        shade=right_of((half * .2, -height * 1.1), (half * .52, -height * .5), (half * .4, 60))):
        for x, y, radius in patches:
            art.sheet(Oval(x, y, radius, radius * .8), CREAM, rim=(1, 1.4), cast=(1, 2, .2))
        if hem:
            stitches = soft_line((-half, -height * .16), (0, height * .1), (half, -height * .16))
            art.line(stitches, CREAM.base, hem, dash=f'{hem * 2} {hem * 1.8}')


@picture
def mushroom_2(art):
    """A coral toadstool with cream patches and a collar, and a button beside it."""
    art.ground_shadow(84, 36, 8)
    stalk(art, 10, 0, 58, 130, -4)
    collar(art, 8, -78, 1)
    with art.at(6, -118):
        cap(art, 188, 100, CORAL, ((-14, -74, 19), (-62, -34, 15), (-4, -20, 21), (46, -52, 17),
                                   (70, -8, 12), (-44, 10, 10), (36, 14, 9)))
    button(art, -62, 2, .5)


@picture(scale=.9)
def mushroom_3(art):
    """Three gold trumpets, pleated like fans, over a toadstool."""
    art.ground_shadow(88, 36, 8)
    trumpet(art, 22, -2, 1.06, 14)
    trumpet(art, -26, 0, .84, -16)
    trumpet(art, 4, 8, .58, -2)
    with art.at(66, 6, scale=.34):
        stalk(art, 0, 0, 60, 90)
        with art.at(0, -70):
            cap(art, 176, 104, CORAL, ((-18, -62, 20), (-44, -12, 17), (30, -24, 20)))


def trumpet(art, x, y, size, turn):
    """A pleated funnel with a waved lip."""
    funnel = soft((-15, 0), (-13, -50), (-26, -110), (-64, -172, CUT), (64, -172, CUT), (26, -110),
                  (13, -50), (15, 0), (0, 7))
    with art.at(x, y, turn, size):
        with art.sheet(funnel, GOLD, light=left_of((-34, -190), (-9, -100), (-6, 20)),
                       shade=right_of((22, -190), (3, -100), (3, 20))):
            for side in (-2, -1, 0, 1, 2):
                art.line(Pen(side * 3.4, -40).bend((side * 5, -110), (side * 22, -176)),
                         GOLD.shade, 2.6)
        art.sheet(soft(*waved_ring(0, -172, 70, 25)), GOLD._replace(base=GOLD.light))
        art.sheet(soft(*waved_ring(2, -171, 50, 15)), TRUMPET_INSIDE, cast=None,
                  light=left_of((4, -200), (-8, -100)))


def waved_ring(x, y, rx, ry, waves=7):
    """Points round a flat ring that goes up and down."""
    points = []
    for step in range(waves * 2):
        angle, reach = math.pi * (step + .5) / waves, 1 + .07 * (-1) ** step
        points.append((x + math.cos(angle) * rx * reach, y + math.sin(angle) * ry * reach ** 2))
    return points


@picture
def mushroom_4(art):
    """Violet bells with fringed hems, on long stalks."""
    art.ground_shadow(92, 38, 8)
    bell(art, 16, 0, 190, 1, VIOLET, 6)
    bell(art, -42, 2, 124, .84, PALE_VIOLET, -16)
    bell(art, 62, 4, 84, .68, PALE_VIOLET, 10)
    trumpet(art, -6, 10, .36, -4)


def bell(art, x, y, height, size, ramp, lean=0):
    """A tall cap, two tiers of fringe under a dome, on a leaning stalk."""
    stalk(art, x, y, 36 * size, height, lean)
    x, y = x + lean, y - height
    fringe(art, x, (y - 10 * size, 48 * size), (y + 44 * size, 60 * size), 9,
           Ramp(ramp.rim, ramp.base, ramp.base, ramp.shade), depth=18 * size, tip=11 * size)
    fringe(art, x, (y - 44 * size, 36 * size), (y + 4 * size, 52 * size), 7, ramp, dome=46 * size,
           depth=16 * size, tip=10 * size)


@picture
def mushroom_5(art):
    """A sky blue parasol of two storeys, with lanterns on its hem and a bell at its foot."""
    art.ground_shadow(100, 42, 8)
    stalk(art, 0, 0, 64, 200)
    collar(art, 0, -118, 1.1)
    for x in (-88, 88):
        art.line(straight_line((x, -166), (x, -120)), KRAFT.shade, 3)
        lantern(art, x, -106, .94)
    with art.at(0, -176):
        cap(art, 232, 72, SKY, ((-84, -14, 14), (-48, 4, 10), (4, 2, 13), (54, -8, 15),
                                (88, -8, 9)))
    with art.at(0, -228):
        cap(art, 124, 60, PALE_SKY, ((-18, -36, 11), (18, -14, 13), (-36, -4, 8)))
    bell(art, -54, 4, 40, .48, VIOLET)


@picture
def mushroom_6(art):
    """A great pink lamp under gold points, with a parasol on each side."""
    art.ground_shadow(110, 46, 8)
    art.glow(Oval(0, -110, 130, 90), (.2, '#fff3a6', .9), (1, '#ffe27a', 0))
    stalk(art, 0, 0, 92, 130)
    gold_points(art, 0, -176, (76, 51, 25, 0), 58, 112)
    fringe(art, 0, (-140, 82), (-98, 92), 11, LIT_GILLS, depth=18, tip=10)
    with art.at(0, -138):
        cap(art, 226, 110, PINK, ((-66, -46, 17), (-30, -8, 20), (34, -16, 18), (78, -28, 15),
                                  (-84, 2, 11), (72, 8, 10)))
    with art.at(0, -210):
        cap(art, 112, 56, PALE_PINK, ((-14, -32, 11), (20, -14, 12), (-30, -2, 8)))
    for x in (-70, 72):
        with art.at(x, 4):
            stalk(art, 0, 0, 20, 40)
            with art.at(0, -38):
                cap(art, 66, 34, SKY, ((-14, -14, 6), (8, -4, 6)))
