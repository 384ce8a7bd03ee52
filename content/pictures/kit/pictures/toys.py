"""Toys for events. One chain rolls (top, duck, horse, engine, carousel), the other flies."""
import math

from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, fan, gold_points, lantern, limb, pin
from kit.shapes import (
    CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight, straight_line)

PALE_GOLD = Ramp('#fffbe0', '#ffeda0', '#ffdf70', '#f4ae48')
PALE_VIOLET = Ramp('#f4e8ff', '#cdb2fb', '#ac8af0', '#7a5bd0')
PALE_HORSE = Ramp(WHITE, '#fffaeb', '#fff0d0', '#dcc3a4')
SMOKE = Ramp(WHITE, '#f4fbfa', '#e3f1f1', '#b9d8df')


@picture
def toy_1(art):
    """A humming top that leans as it spins."""
    art.ground_shadow(60, 24, 8)
    top(art, 0, 0, 1, 10)


def top(art, x, y, size, turn=0):
    """A spinning top on its tip, in four bands."""
    body = soft((0, 2, CUT), (-30, -30), (-66, -62), (-62, -94), (-22, -112), (22, -112), (62, -94),
                (66, -62), (30, -30))
    with art.at(x, y, turn, size):
        art.sheet(soft((-7, -104), (-8, -140), (-15, -152), (0, -164), (15, -152), (8, -140),
                       (7, -104)), KRAFT, shade=right_of((2, -170), (2, -90)))
        with art.sheet(body, VIOLET):
            for ramp, upper, lower in ((PINK, -120, -92), (GOLD, -92, -70), (TEAL, -70, -46)):
                band = soft((-90, upper, CUT), (0, upper + 16), (90, upper, CUT), (90, lower, CUT),
                            (0, lower + 16), (-90, lower, CUT))
                art.sheet(band, ramp, cast=None, rim=(0, 2),
                          light=left_of((-8, -130), (-34, -70), (0, 10)),
                          shade=right_of((16, -130), (34, -70), (0, 10)))


@picture
def toy_2(art):
    """A duck on wheels, with a string to pull it."""
    art.ground_shadow(88, 36, 8)
    art.line(Pen(-76, -26).curve((-96, -20), (-88, 10), (-112, 8)), CORAL.shade, 4)
    art.flat(Oval(-114, 8, 7), CORAL.base)
    for x in (-44, 50):
        wheel(art, x, -20, 20, TEAL)
    block(art, KRAFT, 30, (-80, -36), (82, -36), (78, -20), (-76, -20))
    duck(art)
    for x in (-52, 42):
        wheel(art, x, -12, 22, CORAL)
    top(art, 92, 12, .34, 14)


def block(art, ramp, fold, *corners):
    """A straight piece of card, in the shade right of `fold`."""
    art.sheet(straight(*corners), ramp, shade=right_of((fold, -400), (fold, 100)))


def wheel(art, x, y, radius, ramp):
    """A wheel on a brass pin."""
    art.sheet(Oval(x, y, radius), ramp, shade=right_of((x + radius * .3, y - radius * 2),
                                                       (x + radius * .6, y),
                                                       (x - radius * .3, y + radius * 2)))
    art.sheet(Oval(x, y, radius * .58), CREAM, cast=None, rim=(1, 1.4))
    pin(art, x, y, radius * .26)


def duck(art):
    """A gold duck that looks left."""
    body = soft((-62, -66), (-30, -90), (20, -84), (62, -98), (92, -130, CUT), (86, -76), (50, -38),
                (-30, -36))
    head = soft((-72, -132), (-66, -166), (-34, -180), (-4, -162), (-4, -126), (-30, -104),
                (-60, -108))
    beak = soft((-56, -146), (-78, -146), (-100, -132, CUT), (-84, -120), (-58, -118))
    wing = soft((-14, -80), (20, -88), (60, -92, CUT), (50, -74, CUT), (54, -66, CUT),
                (34, -58, CUT), (30, -50), (0, -54))
    art.sheet(body, GOLD, light=above((-80, -60), (-20, -76), (30, -72), (60, -110)),
              shade=below((-70, -44), (0, -48), (50, -62), (100, -110)))
    with art.at(0, 26):
        art.sheet(head, GOLD, light=above((-80, -134), (-50, -152), (-20, -190)),
                  shade=right_of((-20, -190), (-18, -140), (-40, -90)))
        art.sheet(beak, CORAL, shade=below((-110, -130), (-80, -132), (-50, -134)))
        eye(art, -44, -146, 8, 11)
    art.sheet(wing, PALE_GOLD, shade=below((-20, -60), (20, -64), (70, -80)))


@picture
def toy_3(art):
    """A rocking horse with a fringed mane."""
    art.ground_shadow(100, 36, 8)
    for y, ramp in ((-8, CORAL.turned_away()), (0, CORAL)):
        rocker = soft((-112, y - 34, CUT), (-60, y - 2), (0, y + 8), (60, y - 2),
                      (112, y - 34, CUT), (62, y - 20), (0, y - 10), (-62, y - 20))
        if ramp is CORAL:
            horse(art, 0, -14, 1, PALE_HORSE, SKY)
        art.sheet(rocker, ramp, shade=right_of((40, -60), (24, 20)) if ramp is CORAL else None)
    with art.at(-84, 12, scale=.3):
        duck(art)


def horse(art, x, y, size, ramp, saddle):
    """A horse that looks left, its hooves at (x, y)."""
    body = soft((-60, -66), (-40, -96), (30, -92), (64, -88), (66, -50), (30, -36), (-36, -38))
    head = soft((-14, -70), (-54, -62), (-66, -104), (-84, -98), (-106, -102), (-110, -122),
                (-84, -146), (-64, -166), (-50, -190, CUT), (-40, -166), (-18, -140), (2, -96))
    with art.at(x, y, scale=size):
        limb(art, ramp.turned_away(), (-34, -56, 24), (-40, -30, 18), (-52, -4, 18))
        limb(art, ramp.turned_away(), (44, -56, 28), (52, -30, 18), (58, -4, 18))
        limb(art, GOLD, (60, -78, 16), (88, -74, 22), (94, -36, 0))
        art.sheet(body, ramp, shade=below((-70, -40), (0, -54), (44, -56), (60, -100)))
        for turn, mane_x, mane_y, length in ((84, -10, -96, 34), (66, -18, -116, 38),
                                             (46, -30, -136, 38), (24, -44, -152, 34)):
            with art.at(mane_x, mane_y, turn):
                gold_points(art, 0, 0, (0,), 24, length)
        art.sheet(head, ramp, light=above((-120, -112), (-80, -130), (-40, -200)),
                  shade=right_of((-40, -200), (-34, -120), (-50, -40)))
        eye(art, -66, -134, 6.5, 9)
        art.line(soft_line((-100, -100), (-84, -114), (-82, -140)), CORAL.base, 5 * size)
        limb(art, ramp, (-44, -56, 26), (-62, -28, 19), (-74, 0, 19))
        limb(art, ramp, (40, -58, 32), (66, -30, 20), (74, 0, 19))
        art.sheet(soft((-24, -98), (4, -92), (30, -98), (34, -62), (4, -52), (-28, -62)), saddle,
                  shade=right_of((12, -110), (12, -40)))


@picture
def toy_4(art):
    """A teal engine with a puff of smoke."""
    art.ground_shadow(106, 40, 8)
    for x, y, radius in ((-50, -206, 16), (-26, -232, 22)):
        art.sheet(Oval(x, y, radius, radius * .9), SMOKE,
                  shade=below((x - 40, y + 8), (x, y + 6), (x + 40, y - 10)), cast=(1.5, 2.5, .2))
    for x in (-56, 4, 62):
        wheel(art, x, -22, 22, CORAL.turned_away())
    block(art, CORAL, 62, (20, -170), (88, -170), (88, -40), (20, -40))
    art.sheet(Oval(52, -124, 20, 22), PALE_GOLD, cast=None,
              shade=right_of((56, -160), (62, -124), (50, -90)))
    block(art, GOLD, 62, (8, -186), (100, -186), (94, -166), (14, -166))
    block(art, GOLD, -54, (-78, -118), (-72, -174), (-84, -188), (-34, -188), (-46, -174),
          (-42, -118))
    boiler = soft((-92, -48), (-98, -82), (-88, -120), (-60, -124), (26, -124, CUT), (26, -44, CUT),
                  (-60, -44))
    with art.sheet(boiler, TEAL, light=above((-110, -98), (-60, -100), (40, -100)),
                   shade=below((-110, -62), (-60, -64), (40, -64))):
        for x in (-39, -1):
            art.line(straight_line((x, -130), (x, -40)), GOLD.base, 10)
    block(art, KRAFT, 40, (-104, -50), (96, -50), (96, -32), (-110, -32))
    block(art, CORAL, -100, (-104, -36), (-84, -36), (-84, -4), (-124, -4))
    for x in (-56, 4, 62):
        wheel(art, x, -14, 23, CORAL)
    horse(art, 104, 18, .32, PALE_HORSE, SKY)


@picture
def toy_5(art):
    """A carousel under a striped roof with gold points."""
    art.ground_shadow(116, 50, 8)
    art.sheet(Oval(0, -8, 112, 38), KRAFT)
    with art.sheet(Oval(0, -20, 112, 38), TEAL, cast=None,
                   shade=right_of((30, -80), (60, -20), (20, 30))):
        art.line(Oval(0, -22, 98, 31), CREAM.base, 4, dash='10 9')
    block(art, GOLD, 1, (-9, -190), (9, -190), (9, -20), (-9, -20))
    horse(art, -48, -22, .56, PALE_HORSE, PINK)
    horse(art, 54, -10, .56, PALE_HORSE, SKY)
    gold_points(art, 0, -244, (64, 32, 0), 32, 74)
    striped(art, ((-262, 10), (-236, 44), (-200, 92), (-172, 118)), (CORAL, CREAM), 9, .22)
    valance(art, -172, 120)


def valance(art, y, radius):
    """A gold hem of nine scallops round the front of a roof."""
    def ring(angle, drop):
        """A point of the hem, seen a little from above."""
        angle = math.radians(angle)
        return math.cos(angle) * radius, y + math.sin(angle) * radius * .22 + drop

    hem = []
    for start in range(0, 180, 20):
        hem += [(*ring(start, 8), CUT), ring(start + 5, 20), ring(start + 15, 20)]
    top_edge = [ring(angle, -2) for angle in range(180, -1, -20)]
    art.sheet(soft(*hem, (*ring(180, 8), CUT), *top_edge), GOLD,
              shade=right_of((radius * .4, y - 40), (radius * .4, y + 60)))


def striped(art, profile, ramps, gores, flatness=0):
    """Strips of card sewn to a round body; `profile` has rings (y, radius) from the top down."""
    def seam(number):
        """The line between two strips."""
        angle = math.pi * (number / gores - .5)
        across, down = math.sin(angle), math.cos(angle) * flatness
        return [(radius * across, y + radius * down) for y, radius in profile]

    (*left, left_end), (*right, right_end) = seam(0), seam(gores)
    hem = [seam(number)[-1] for number in range(1, gores)]
    outline = soft(*left, (*left_end, CUT), *hem, (*right_end, CUT), *reversed(right))
    with art.sheet(outline, ramps[0], cast=(2, 7, .3)):
        for gore in range(gores):
            ramp = ramps[gore % len(ramps)]
            colour = ramp.base
            if gore < gores * .3:
                colour = ramp.light
            elif gore > gores * .64:
                colour = ramp.shade
            here, there = seam(gore), seam(gore + 1)
            art.flat(soft((*here[0], CUT), *here[1:-1], (*here[-1], CUT), (*there[-1], CUT),
                          *there[-2:0:-1], (*there[0], CUT)), colour)


@picture
def sky_toy_1(art):
    """A paper dart with a coral stripe."""
    art.ground_shadow(60, 22, 8, strength=.4)
    dart(art, 0, -64, 1)


def dart(art, x, y, size, turn=0):
    """A folded dart that flies to the left."""
    nose = (-94, 4)
    with art.at(x, y, turn, size):
        art.sheet(straight(nose, (76, -70), (34, -12)), SKY)
        art.sheet(straight(nose, (38, -10), (12, 50)), SKY.turned_away())
        with art.sheet(straight(nose, (38, -14), (100, 26)), SKY._replace(base=SKY.light)):
            art.line(straight_line((44, -20), (74, 30)), CORAL.base, 11 * size, cap='butt')


@picture
def sky_toy_2(art):
    """A pinwheel, stuck in the ground beside a dart."""
    art.ground_shadow(54, 22, 6)
    pinwheel(art, 0, 0, 1)
    dart(art, 56, -2, .42, -8)


def pinwheel(art, x, y, size):
    """Six folded vanes on a stick."""
    with art.at(x, y, 3, size):
        block(art, KRAFT, 1, (-6, 0), (-5, -150), (5, -150), (6, 0))
    for turn, ramp in zip(range(0, 360, 60), (CORAL, GOLD, TEAL) * 2):
        with art.at(x + 7 * size, y - 146 * size, turn, size):
            art.sheet(soft((0, 0, CUT), (-4, -78, CUT), (34, -72), (50, -34, CUT)), ramp,
                      shade=straight((0, 0), (-4, -78), (18, -44)))
    pin(art, x + 7 * size, y - 146 * size, 9 * size)


@picture
def sky_toy_3(art):
    """A smiling kite, tied to a pinwheel."""
    art.ground_shadow(64, 24, 0, strength=.4)
    art.line(Pen(-20, -160).curve((-60, -110), (-30, -60), (-68, -20)), CREAM.base, 3)
    pinwheel(art, -70, 10, .4)
    kite(art, 4, -178, 1, -14)


def kite(art, x, y, size, turn=0):
    """Four planes of card on crossed sticks, and a tail of bows."""
    ends = (0, -104), (80, -22), (0, 112), (-80, -22)
    planes = VIOLET.base, VIOLET.shade, PINK.base, VIOLET.light
    with art.at(x, y, turn, size):
        art.line(Pen(0, 106).curve((40, 130), (-20, 150), (20, 190)), GOLD.shade, 4 * size)
        for bow_x, bow_y, bow_turn, ramp in ((16, 134, 40, GOLD), (6, 158, -30, CORAL),
                                             (20, 188, 20, GOLD)):
            with art.at(bow_x, bow_y, bow_turn):
                art.sheet(straight((0, 0), (-18, -10), (-18, 10)), ramp, rim=(1, 1.4))
                art.sheet(straight((0, 0), (18, -10), (18, 10)), ramp.turned_away(), rim=(1, 1.4))
        with art.sheet(straight(*ends), VIOLET):
            for index, colour in enumerate(planes):
                art.flat(straight((0, -22), ends[index], ends[(index + 1) % 4]), colour)
        for side in (-1, 1):
            eye(art, side * 22, -18, 8.5, 12)
        art.line(soft_line((-14, 8), (0, 16), (14, 8)), INK, 5 * size)


@picture
def sky_toy_4(art):
    """A balloon with a woven basket, and a small kite for a flag."""
    art.ground_shadow(70, 28, 8, strength=.45)
    balloon(art, 0, 0, 1)
    with art.at(74, -34):
        kite(art, 0, 0, .3, 24)


def balloon(art, x, y, size):
    """A striped balloon over its basket."""
    with art.at(x, y, scale=size):
        for start, end in (((-40, -124), (-24, -54)), ((40, -124), (24, -54)),
                           ((0, -110), (0, -54))):
            art.line(straight_line(start, end), KRAFT.shade, 3.4 * size)
        with art.sheet(soft((-32, -60, CUT), (-24, -14), (0, -6), (24, -14), (32, -60, CUT)), KRAFT,
                       light=left_of((-12, -80), (-10, 0)), shade=right_of((12, -80), (10, 0))):
            for row in (-42, -26):
                art.line(soft_line((-40, row - 4), (0, row + 4), (40, row - 4)), KRAFT.shade,
                         3 * size, dash='8 7')
        art.sheet(soft((-36, -64), (0, -58), (36, -64), (36, -52), (0, -46), (-36, -52)), CORAL,
                  shade=right_of((12, -80), (12, 0)))
        striped(art, ((-306, 12), (-290, 58), (-244, 100), (-190, 92), (-146, 56), (-118, 36)),
                (CORAL, CREAM, GOLD), 9, .12)


@picture
def sky_toy_5(art):
    """An airship cut like a dragon: gold crest, fan wings, a boat below, a balloon in tow."""
    art.ground_shadow(104, 36, 8, strength=.45)
    for x, y, turn, length in ((-58, -240, -24, 50), (-28, -250, -10, 60), (6, -250, 6, 62),
                               (40, -242, 20, 56), (70, -226, 34, 46)):
        with art.at(x, y, turn):
            gold_points(art, 0, 0, (0,), 44, length)
    fan(art, 96, -194, 14, 74, 3, 74)
    fan(art, 96, -186, 92, 150, 3, 66)
    for start, end in (((-48, -140), (-40, -74)), ((48, -140), (40, -74)), ((0, -130), (0, -74))):
        art.line(straight_line(start, end), KRAFT.shade, 3.4)
    with art.at(0, -192, 90):
        striped(art, ((-118, 6), (-96, 26), (-40, 58), (30, 68), (84, 54), (112, 26), (118, 4)),
                (VIOLET, PALE_VIOLET), 7)
    eye(art, -76, -204, 11, 15)
    art.flat(Oval(-60, -176, 10, 7), PINK.light, .95)
    art.line(soft_line((-108, -178), (-92, -168), (-76, -174)), VIOLET.shade, 5)
    fan(art, 10, -190, 70, 150, 4, 84)
    pin(art, 10, -190, 8)
    with art.sheet(soft((-74, -92, CUT), (-50, -40), (0, -30), (46, -38), (66, -82, CUT), (0, -72)),
                   KRAFT, shade=right_of((24, -100), (18, -20))):
        art.line(soft_line((-70, -70), (0, -56), (70, -66)), CREAM.base, 4, dash='9 8')
    lantern(art, -76, -68, .8)
    balloon(art, 92, 14, .3)
