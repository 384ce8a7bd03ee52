"""What the wind brings: a loose puff, a blowball, one that carries somebody; and the hills where it rests."""
import math

from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, LEAF, LIT_LEAF, SKY, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, leaf, stem
from kit.pictures.stones import SLATE
from kit.shapes import CUT, Oval, Pen, above, below, left_of, puffed, right_of, soft, soft_line, straight, straight_line

DOWN = Ramp('#ffffff', '#ffffff', '#f4fbff', '#b9dbec')
FAR_DOWN = Ramp('#eaf7ff', '#d6eefb', '#bfe2f4', '#8fc2de')
CLOUD = Ramp('#ffffff', '#ffffff', '#f2fbff', '#bddcec')
GREEN_HILL = Ramp('#e2fac2', '#8fdb8c', '#5cc186', '#2c9a7b')
HUSK = Ramp('#ffe9c9', '#d9a876', '#bd8459', '#7f5648')
STALK = '#7fb4cf'


def puff(art, x, y, length, turn, ramp=DOWN, hairs=9, spread=64):
    """A parasol of down over its stalk, which begins at (x, y)."""
    def rim(reach):
        """Points of a fan whose hairs end at `reach`."""
        points = []
        for step in range(hairs * 2 - 1):
            angle = math.radians(spread * (step / (hairs - 1) - 1))
            far = length * .5 * reach * (.62 if step % 2 else 1)
            points.append((math.sin(angle) * far, -length * .5 - math.cos(angle) * far, CUT))
        return points

    with art.at(x, y, turn):
        art.line(straight_line((0, 0), (0, -length * .55)), STALK, length * .045)
        art.sheet(straight((0, -length * .46), *rim(1)), ramp, rim=(1.2, 1.5), cast=(1.5, 2.5, .2),
                  shade=right_of((length * .03, -length * 1.2), (0, -length * .4)))


@picture
def blowball_1(art):
    """One seed that travels by parasol."""
    art.ground_shadow(46, 18, 6, strength=.4)
    puff(art, -8, -66, 166, 9, FAR_DOWN, hairs=11, spread=80)
    puff(art, -8, -66, 152, 9, hairs=8, spread=62)
    traveller(art, -10, -40, 1, 9)


def traveller(art, x, y, size, turn=0):
    """A seed with its eyes open."""
    with art.at(x, y, turn, size):
        art.sheet(soft((0, -38), (-17, -22), (-25, 4), (-14, 28), (0, 36, CUT), (14, 28), (25, 4), (17, -22)), HUSK,
                  light=left_of((-4, -50), (-13, 0), (-4, 40)), shade=right_of((6, -50), (12, 0), (0, 40)))
        for side in (-1, 1):
            eye(art, side * 9.5 - 2, 0, 5.4, 7.6)
        art.line(Pen(-7, 13).bend((-2, 18), (3, 13)), '#6b3f34', 3 * size)


def blowball(art, x, y, radius, heart=.2):
    """A ball of parasols, the far ones first."""
    art.glow(Oval(x, y, radius * 1.06), (.5, WHITE, .5), (1, WHITE, 0))
    for first, count, ramp, length, spread in ((0, 12, FAR_DOWN, 1, 38), (15, 12, DOWN, .86, 38), (0, 8, FAR_DOWN, .6, 46),
                                               (22, 8, DOWN, .46, 50)):
        for index in range(count):
            puff(art, x, y, radius * length, first + index * 360 / count, ramp, hairs=4, spread=spread)
    art.sheet(Oval(x, y, radius * heart), HUSK, light=above((x - 40, y), (x, y - 6), (x + 40, y - 30)),
              shade=right_of((x + 4, y - 40), (x + 8, y), (x, y + 40)))


@picture
def blowball_2(art):
    """A whole ball on its stem, and one that has let go."""
    art.ground_shadow(64, 26, 8)
    leaf(art, 4, 2, 78, 32, 70, curl=-.2)
    leaf(art, 0, 2, 84, 32, -66, curl=.2)
    stem(art, (0, 2), (-6, -130), 11)
    blowball(art, -6, -156, 92)
    puff(art, 70, -36, 74, 16, hairs=7)
    traveller(art, 69, -26, .42, 16)


@picture
def blowball_3(art):
    """A ball as large as a balloon. Somebody small travels in its basket."""
    art.ground_shadow(70, 26, 8, strength=.45)
    for start, end in (((-44, -136), (-30, -66)), ((44, -136), (30, -66)), ((0, -130), (0, -66))):
        art.line(straight_line(start, end), KRAFT.shade, 3.4)
    blowball(art, 0, -214, 112, .17)
    art.sheet(soft((-22, -56), (-25, -82), (0, -108), (25, -82), (22, -56)), CREAM,
              light=left_of((-2, -120), (-12, -50)), shade=right_of((6, -120), (14, -50)))
    for x, y, radius in ((-9, -84, 5), (8, -94, 4), (10, -74, 5)):
        art.flat(Oval(x, y, radius), VIOLET.light)
    with art.sheet(soft((-38, -68, CUT), (-31, -14), (0, -4), (31, -14), (38, -68, CUT), (0, -56)), KRAFT,
                   light=left_of((-14, -90), (-12, 0)), shade=right_of((14, -90), (12, 0))):
        for row in (-46, -28):
            art.line(soft_line((-46, row - 4), (0, row + 5), (46, row - 4)), KRAFT.shade, 3, dash='8 7')
    for x, turn in ((-84, -18), (82, 20)):
        puff(art, x, -40, 62, turn, hairs=7)
        traveller(art, x, -32, .36, turn)


def hill(art, x, y, half, height, ramp, lean=0):
    """A round hill whose foot is a little nearer in its middle."""
    outline = soft((-half, 0), (-half * .8, -height * .46), (lean - half * .36, -height * .94), (lean, -height),
                   (lean + half * .36, -height * .92), (half * .82, -height * .44), (half, 0), (half * .5, half * .22),
                   (0, half * .28), (-half * .5, half * .22))
    with art.at(x, y):
        return art.sheet(outline, ramp, cast=(2, 7, .3),
                         light=left_of((lean - half * .1, -height * 1.2), (-half * .36, -height * .5), (-half * .5, 90)),
                         shade=right_of((lean + half * .12, -height * 1.2), (half * .34, -height * .5), (half * .2, 90)))


def cloud(art, x, y, size, blows=False):
    """A cloud that rests, or blows to the left."""
    body = puffed((-118, 8), (-104, -34), (-58, -64), (4, -74), (62, -50), (104, -24), (112, 14), (58, 34), (-6, 38),
                  (-70, 32))
    top = puffed((-76, -14), (-52, -58), (6, -74), (52, -46), (66, -10), (10, 4))
    with art.at(x, y, scale=size):
        art.sheet(body, CLOUD, cast=(2, 8, .28), shade=below((-140, 24), (-40, 12), (50, 0), (140, -40)))
        art.sheet(top, CLOUD, cast=None, rim=(1.6, 2))
        for side in (-1, 1):
            art.flat(Oval(side * 36 - 10, 2, 10, 7), '#ffb8cb', .9)
            if blows:
                eye(art, side * 22 - 10, -20, 8, 11)
            else:
                art.line(Pen(side * 22 - 21, -18).bend((side * 22 - 10, -4), (side * 22 + 1, -18)), INK, 5 * size)
        if blows:
            art.flat(Oval(-14, 6, 9, 10), INK)
            for start, pull, end in (((-126, -14), (-158, -30), (-178, -8)), ((-130, 8), (-170, 4), (-194, 24))):
                art.line(Pen(*start).bend(pull, end), WHITE, 7 * size)
        else:
            art.line(Pen(-16, 2).bend((-10, 8), (-4, 2)), INK, 4 * size)


def path(art, *points):
    """A stitched path."""
    art.line(soft_line(*points), CREAM.base, 7, dash='13 12')


@picture
def cloud_hill_1(art):
    """A green hill with a cloud asleep on it."""
    art.ground_shadow(196, 82, 10, 8)
    hill(art, 78, -14, 108, 96, LIT_LEAF._replace(base=LEAF.base))
    with hill(art, -14, 0, 164, 158, GREEN_HILL):
        path(art, (30, 60), (-30, 10), (30, -40), (-20, -90), (0, -170))
    cloud(art, -4, -178, .98)
    for x, y, size in ((-122, 16, .5), (116, 22, .44), (60, 36, .34)):
        small_blowball(art, x, y, size)


def small_blowball(art, x, y, size):
    """A blowball on the hill, as seen from far away."""
    with art.at(x, y, scale=size):
        stem(art, (0, 2), (0, -90), 12, .1)
        leaf(art, 2, 2, 60, 30, 62)
        leaf(art, -2, 2, 60, 30, -62)
        for ring, ramp, length, count in ((0, FAR_DOWN, 66, 8), (22, DOWN, 48, 5)):
            for index in range(count):
                puff(art, 0, -108, length, ring + index * 360 / count, ramp, hairs=3, spread=34)
        art.sheet(Oval(0, -108, 13), HUSK, cast=None)


@picture
def cloud_hill_2(art):
    """A peak with a cloud that has woken up, and its puffs on their way."""
    art.ground_shadow(200, 84, 10, 8)
    hill(art, 92, -12, 108, 150, SLATE, 6)
    hill(art, -104, -4, 92, 110, LIT_LEAF, -4)
    peak = soft((-150, 0), (-112, -110), (-62, -220), (-22, -306, CUT), (6, -312), (30, -282, CUT), (76, -190), (130, -80),
                (150, 0), (70, 34), (-70, 34))
    with art.sheet(peak, SLATE, cast=(2, 7, .3), light=left_of((-14, -340), (-50, -180), (-76, 60)),
                   shade=right_of((10, -340), (30, -180), (50, 60))):
        snow = soft((-110, -206, CUT), (-60, -232), (-44, -206, CUT), (-20, -230), (0, -198, CUT), (26, -228),
                    (48, -204, CUT), (110, -240, CUT), (90, -360), (-90, -360))
        art.sheet(snow, DOWN, cast=None, shade=right_of((6, -340), (24, -180)))
    with hill(art, 14, 16, 150, 84, GREEN_HILL, 8):
        path(art, (60, 50), (-10, 16), (40, -20), (10, -80))
    cloud(art, 34, -134, .98, blows=True)
    for x, y, size in ((-128, 22, .5), (122, 26, .5), (-72, 36, .36)):
        small_blowball(art, x, y, size)
    puff(art, -158, -96, 66, -24, hairs=7)
    puff(art, -132, -190, 54, -12, hairs=7)


@picture
def cloud_hill_3(art):
    """A castle on a cloud on a mountain: the wind's own address."""
    art.ground_shadow(206, 86, 10, 8)
    hill(art, 108, -10, 100, 146, SLATE, 8)
    hill(art, -110, -8, 96, 128, SLATE, -8)
    with hill(art, 0, 0, 150, 200, SLATE):
        path(art, (-20, 60), (30, 0), (-40, -60), (20, -120), (0, -200))
    hill(art, -60, 18, 118, 66, GREEN_HILL, -8)
    hill(art, 86, 20, 104, 56, LIT_LEAF, 8)
    for x, height, half in ((-56, 132, 22), (58, 120, 22), (0, 170, 30)):
        tower(art, x, -196, height, half)
    cloud(art, 6, -184, 1.16)
    for x, y, size in ((-142, 24, .5), (138, 28, .46), (12, 44, .4)):
        small_blowball(art, x, y, size)


def tower(art, x, y, height, half):
    """A white tower with a pointed roof and a flag."""
    with art.at(x, y):
        art.sheet(straight((-half, 0), (-half, -height), (half, -height), (half, 0)), CREAM,
                  light=left_of((-half * .3, -400), (-half * .3, 40)), shade=right_of((half * .3, -400), (half * .3, 40)))
        art.sheet(soft((-7, -height + 44, CUT), (-7, -height + 28), (0, -height + 20), (7, -height + 28),
                       (7, -height + 44, CUT)), GOLD, rim=(1, 1.2), cast=None)
        art.line(straight_line((0, -height - half * 2), (0, -height - half * 2 - 32)), KRAFT.shade, 3.4)
        art.sheet(straight((1, -height - half * 2 - 32), (28, -height - half * 2 - 22), (1, -height - half * 2 - 12)), CORAL)
        art.sheet(soft((-half - 10, -height + 5, CUT), (0, -height - half * 2.2, CUT), (half + 10, -height + 5, CUT),
                       (0, -height + 12)), SKY, shade=right_of((0, -height - half * 3), (half * .34, -height + 20)))
