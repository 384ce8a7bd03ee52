"""What lies on the islets, and the door that leads there and elsewhere."""
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import fan, gold_points, leaf, limb, pin
from kit.pictures.trees import BARK, BARK_MARK
from kit.shapes import (
    CUT, Oval, Pen, above, below, card, left_of, right_of, soft, soft_line, straight, straight_line)

REED = Ramp('#fffbe0', '#ffeaa6', '#f7d57c', '#cf9a4c')
HOLLOW = '#8a5b3c'              # what one sees in a pipe
RINGS = Ramp('#fff6de', '#ffe8c2', '#f8d6a2', '#d9a876')
NIGHTCAP = Ramp(VIOLET.rim, '#b79bf5', '#9273e0', '#5f47ae')
LAWN = Ramp('#d2f7bd', '#a2e08f', '#6dc887', '#36967a')


@picture
def whistle_1(art):
    """A fat reed whistle with a coral bow."""
    art.ground_shadow(78, 28, 8)
    leaf(art, 26, -2, 66, 26, 66, curl=-.3)
    whistle(art, 0, -46, 1)


def whistle(art, x, y, size):
    """A whistle that leans to the right, its mouthpiece up."""
    with art.at(x, y, 38, size):
        tube = soft((-22, 70), (-24, -52, CUT), (-12, -92, CUT), (22, -92, CUT), (24, -52), (23, 70),
                    (0, 80), roundness=.2)
        with art.sheet(tube, REED, light=left_of((-8, -120), (-8, 120)), shade=right_of((9, -120), (9, 120))):
            art.flat(straight((-13, -50), (13, -50), (10, -32), (-10, -32)), HOLLOW)
            art.flat(straight((-13, -50), (13, -50), (11, -44), (-11, -44)), INK, .35)
            for hole in (28, 50):
                art.flat(Oval(0, hole, 6.5, 8), HOLLOW)
        art.sheet(card(-27, -18, 55, 24, 7), CORAL, shade=right_of((9, -60), (9, 60)), cast=(1.5, 3, .3))
        for side in (-1, 1):
            art.sheet(soft((0, -6, CUT), (side * 30, -32), (side * 46, -10), (side * 30, 8)), CORAL,
                      shade=below((-60, -2), (60, -2)), cast=(1.5, 3, .3))
        art.sheet(Oval(0, -6, 10), CORAL, rim=(1.4, 1.8), cast=(1, 2, .3))


@picture
def whistle_2(art):
    """Pipes of five lengths in a teal band."""
    art.ground_shadow(92, 32, 8)
    pipes(art, 4, 0, 1)
    whistle(art, -62, 4, .4)


def pipes(art, x, y, size):
    """Pan pipes that lean a little, the longest one first."""
    with art.at(x, y, 6, size):
        for index in range(5):
            left, top, bottom = -80 + index * 32, -206 + index * 20, -4 - index * 13
            right, middle = left + 34, left + 17
            tube = soft((left, top, CUT), (right, top, CUT), (right, bottom - 8), (middle, bottom),
                        (left, bottom - 8), roundness=.4)
            art.sheet(tube, REED, light=left_of((left + 9, -300), (left + 9, 60)),
                      shade=right_of((left + 23, -300), (left + 23, 60)), cast=(2, 3, .26))
            art.sheet(Oval(middle, top, 17, 8), REED, cast=None, rim=(1, 1.6))
            art.flat(Oval(middle, top + 1, 12, 5.4), HOLLOW)
        for low, ramp in ((-104, TEAL), (-66, CORAL)):
            band = straight((-86, low - 22), (86, low + 6), (86, low + 26), (-86, low))
            with art.sheet(band, ramp, shade=right_of((34, -260), (34, 60)), cast=(1.5, 3, .3)):
                art.line(straight_line((-90, low - 12), (90, low + 16)), CREAM.base, 4, dash='9 8')


@picture
def whistle_3(art):
    """A horn that opens like a flower, on a box of its own."""
    art.ground_shadow(106, 40, 8)
    box = soft((-46, -62, CUT), (84, -62, CUT), (92, 8, CUT), (-54, 8, CUT))
    art.sheet(box, KRAFT, shade=right_of((48, -80), (52, 30)))
    art.line(straight_line((-42, -8), (80, -8)), CREAM.base, 4, dash='9 8')
    limb(art, SKY, (92, -150, 14), (98, -104, 18), (74, -66, 22), (36, -66, 26), (14, -92, 30), (2, -116, 34))
    art.sheet(card(78, -172, 28, 28, 8), GOLD, shade=right_of((95, -190), (95, -120)), cast=(1.5, 3, .3))
    with art.at(6, -108, -34):
        gold_points(art, 0, -84, (66, 44, 22, 0), 30, 78)
        bell = soft((-17, 4, CUT), (-22, -46), (-82, -100, CUT), (82, -100, CUT), (22, -46), (17, 4, CUT))
        art.sheet(bell, CORAL, light=left_of((-30, -140), (-9, -50), (-8, 20)),
                  shade=right_of((30, -140), (9, -50), (7, 20)))
        with art.sheet(Oval(0, -100, 84, 36), GOLD, rim=(1.4, 2.4), cast=None):
            for pleat in range(-75, 90, 30):
                with art.at(0, -84, pleat):
                    art.flat(straight((0, 0), (0, -120), (30, -110)), GOLD.light)
            art.flat(Oval(0, -88, 24, 11), CORAL.shade)
        art.sheet(card(-24, -10, 48, 17, 6), GOLD, shade=right_of((8, -60), (8, 60)), cast=(1.5, 3, .3))
    pipes(art, 92, 18, .34)


@picture
def stump(art):
    """A stump in a nightcap that snores."""
    art.ground_shadow(96, 40, 8)
    body = soft((-92, 8, CUT), (-66, -14), (-62, -92, CUT), (62, -92, CUT), (62, -20), (94, 4, CUT),
                (50, 2), (26, 16, CUT), (2, 6), (-30, 16, CUT), (-52, 4))
    with art.sheet(body, BARK, light=left_of((-36, -110), (-38, -30), (-60, 20)),
                   shade=right_of((26, -110), (24, -30), (44, 20))):
        for x, y in ((-54, -30), (46, -62), (40, -26)):
            art.line(soft_line((x, y), (x + 8, y + 3), (x + 15, y)), BARK_MARK, 4)
    art.sheet(Oval(0, -92, 63, 25), RINGS, cast=None, shade=right_of((26, -140), (40, -92), (20, -50)))
    for radius in (44, 25, 9):
        art.line(Oval(0, -92, radius, radius * .4), BARK.base, 3.6)
    # Asleep: lids, a small round mouth, cheeks.
    for x in (-26, 16):
        art.line(soft_line((x - 11, -50), (x, -43), (x + 11, -50)), INK, 5)
    art.flat(Oval(-5, -24, 7, 8.5), INK)
    for x in (-42, 34):
        art.flat(Oval(x, -32, 9, 6), PINK.light, .85)
    nightcap(art)
    leaf(art, -54, -96, 34, 20, -44, curl=.3)


def nightcap(art):
    """A cap that hangs over the stump's edge, with a woollen ball."""
    cap = soft((-34, -98, CUT), (-26, -146), (10, -172), (54, -158), (84, -112), (88, -86, CUT), (62, -112),
               (44, -102, CUT))
    with art.sheet(cap, NIGHTCAP, light=above((-50, -130), (0, -156), (60, -190)),
                   shade=below((-60, -96), (10, -122), (50, -132), (110, -70))):
        for x, y in ((-8, -136), (22, -150), (20, -122), (50, -134)):
            art.flat(Oval(x, y, 5.5), GOLD.light)
    art.sheet(card(-42, -110, 94, 24, 11), CREAM, shade=right_of((24, -120), (24, -70)))
    art.sheet(Oval(88, -78, 15), CREAM, shade=right_of((92, -100), (96, -78), (84, -50)))


@picture
def letter(art):
    """An envelope with a coral seal; the letter looks out."""
    art.ground_shadow(78, 26, 8)
    with art.at(0, -58, -8):
        art.sheet(straight((-70, -10), (0, -70), (70, -10)), KRAFT.turned_away())
        with art.sheet(straight((-56, -82), (54, -82), (54, 20), (-56, 20)), CREAM._replace(base=WHITE)):
            for y, end in ((-64, 30), (-48, 38), (-32, 14)):
                art.line(straight_line((-40, y), (end, y)), TEAL.base, 5)
        art.sheet(straight((-70, -10), (0, 30), (70, -10), (70, 54), (-70, 54)), KRAFT,
                  light=left_of((-70, -20), (-4, 30), (-70, 60)), shade=right_of((70, -20), (4, 30), (70, 60)))
        art.sheet(straight((-70, 54), (-6, 14), (6, 14), (70, 54)), KRAFT._replace(base=KRAFT.light))
        art.sheet(Oval(0, 18, 19), CORAL, shade=below((-30, 24), (0, 28), (30, 16)), cast=(1.5, 3, .3))
        art.flat(soft((0, 28, CUT), (-11, 15), (-6, 8), (0, 13, CUT), (6, 8), (11, 15)), CORAL.rim)


@picture
def folded_door(art):
    """An open card out of which a door folds up, ajar."""
    art.ground_shadow(118, 48, 8, 4)
    art.sheet(straight((-112, -6), (-8, -50), (16, 4), (-84, 40)), LAWN, shade=below((-120, 34), (-40, 16), (30, -12)))
    art.sheet(straight((-8, -50), (104, -26), (118, 22), (16, 4)), LAWN.turned_away())
    frame = Pen(-66, -8).to(-66, -172).arc(66, 62, (66, -172)).to(66, 2).to(44, 4).to(44, -168).arc(
        44, 42, (-44, -168), clockwise=False).to(-44, -6).close()
    light = Pen(-46, -6).to(-46, -168).arc(46, 44, (46, -168)).to(46, 4).close()
    art.glow(Oval(0, -110, 122, 146), (0, '#fff3a6', .75), (.6, '#ffe27a', .3), (1, '#ffe27a', 0))
    with art.sheet(light, Ramp('#fffbe0', '#fff6c6', '#fff0a0', '#ffd257'), cast=None):
        art.flat(soft((-50, -34), (-10, -62), (50, -40), (50, 10, CUT), (-50, 10, CUT)), SKY.light)
        art.flat(soft((-50, -14), (0, -34), (50, -12), (50, 10, CUT), (-50, 10, CUT)), LAWN.light)
        for x, y, size in ((-14, -150, 7), (8, -122, 5), (-20, -104, 4)):
            star(art, x, y, size)
    art.sheet(frame, CORAL, light=left_of((-20, -260), (-40, -150), (-40, 20)),
              shade=right_of((24, -260), (50, -170), (50, 20)))
    leaf_door = Pen(46, 3).to(46, -168).curve((46, -186), (40, -204), (24, -208)).to(2, -184).curve(
        (-4, -176), (-6, -164), (-6, -148)).to(-6, 20).close()
    with art.sheet(leaf_door, TEAL, shade=right_of((26, -260), (26, 40))):
        art.line(soft_line((10, -150), (12, -168), (22, -180), (36, -178)), TEAL.light, 4)
        art.line(straight_line((10, -150), (10, 0)), TEAL.light, 4)
        art.line(straight_line((6, -88), (36, -92)), TEAL.light, 4)
    pin(art, 4, -76, 8)
    art.sheet(soft((-4, -246, CUT), (10, -262), (8, -236), roundness=.2), GOLD)
    gold_points(art, 0, -226, (34, 0), 22, 44)


def star(art, x, y, size):
    """A four-pointed spark."""
    art.flat(soft((x, y - size * 1.6, CUT), (x + size * .4, y - size * .4), (x + size * 1.6, y, CUT),
                  (x + size * .4, y + size * .4), (x, y + size * 1.6, CUT), (x - size * .4, y + size * .4),
                  (x - size * 1.6, y, CUT), (x - size * .4, y - size * .4)), WHITE)
