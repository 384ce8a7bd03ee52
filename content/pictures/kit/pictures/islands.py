"""The regions of the world map, whose middle is free for levels; islets; and land that the camp can grow by."""
import math

from kit.colours import (
    CORAL, CREAM, GOLD, GRASS_A, INK, KRAFT, LIT_LEAF, PINK, SHADOW, SKY, VIOLET, WHITE, Ramp)
from kit.fen import lily_pad, paper_boat, reeds
from kit.paper import picture
from kit.parts import fan, fringe, lantern, leaf, limb, pin
from kit.pictures.bushes import foliage
from kit.pictures.flowers import cup, petal_ring
from kit.pictures.ground import HONEY
from kit.pictures.homes import STONE
from kit.pictures.things import star_corners
from kit.pictures.travels import stump, whistle
from kit.pictures.trees import BARK, HIGH_TIER, LOW_TIER
from kit.shapes import (
    CUT, Oval, Pen, above, below, right_of, soft, soft_line, straight, straight_line)

ROCK = Ramp('#e9f6f4', '#a9c8cf', '#8fb4bf', '#5e8a9c')
WOOD = Ramp('#c3f0b4', '#86d493', '#6cc487', '#46a47d')
HEATH = Ramp('#ffe9f6', '#eec3ee', '#dda9e4', '#b884cf')
HIGHLAND = Ramp('#f2fff6', '#cdeee0', '#b2dccf', '#82b9b5')
SAND = Ramp('#fffbe4', '#ffecb8', '#ffdf9b', '#eabf7c')
SNOW = Ramp(WHITE, '#f6fcff', '#e8f4fa', '#bcd8e6')
ICE = Ramp('#f4feff', '#d2f0f9', '#b3e0f0', '#84bdd8')
NIGHT = Ramp('#c7d2ff', '#8196e6', '#667bd4', '#4c59b0')
SURF = '#8fdcd6'
WHITE_WING = Ramp(WHITE, '#f4fbfa', '#e3f3f4', '#b9d8df')


@picture
def island_meadow(art):
    """Flowers, hills, and a mill that a pinwheel drives."""
    island(art, GRASS_A, (1, .93, 1.04, .95, 1, .9, 1.03, .96, 1, .92, 1.05, .95))
    hill(art, 112, -112, 100, 56)
    hill(art, -60, -106, 130, 76)
    mill(art, 34, -96)
    for x, y, size, ramp in ((-196, -96, .56, PINK), (-276, -52, .64, GOLD), (272, -56, .66, PINK),
                             (318, -8, .46, GOLD), (-206, 116, .5, GOLD)):
        map_flower(art, x, y, size, ramp)
    for x, y, size, turn in ((226, 92, .5, -14), (254, 86, .62, 10)):
        leaf(art, x, y, 34, 18, -58, cast=None)
        leaf(art, x, y, 34, 18, 58, cast=None)
        cup(art, x, y - 12, size, turn)


def hill(art, x, y, width, height):
    """A low round hill."""
    slope = soft((x - width, y), (x - width * .62, y - height * .62), (x, y - height),
                 (x + width * .62, y - height * .62), (x + width, y), (x, y + height * .22))
    art.sheet(slope, GRASS_A, cast=(2, 4, .2),
              shade=right_of((x, y - height * 2), (x + width * .5, y - height * .3), (x, y + 60)))


def mill(art, x, y):
    """A cream tower with a coral hood and four sails."""
    art.flat(Oval(x + 12, y, 38, 12), SHADOW, .28)
    with art.at(x, y):
        art.sheet(soft((-18, -76, CUT), (18, -76, CUT), (27, 0, CUT), (0, 7), (-27, 0, CUT)), CREAM,
                  shade=right_of((5, -90), (9, 20)))
        art.sheet(Pen(-8, 3).to(-8, -14).arc(8, 9, (8, -14)).to(8, 3).close(), KRAFT, cast=None)
        art.sheet(soft((-25, -72, CUT), (-14, -96), (0, -106), (14, -96), (25, -72, CUT), (0, -66)),
                  CORAL, shade=right_of((4, -120), (10, -50)))
        for turn in (28, 118, 208, 298):
            with art.at(0, -82, turn):
                art.sheet(straight((0, 0), (-3, -62), (17, -56), (14, -14)), GOLD,
                          shade=right_of((7, -80), (7, 0)))
        pin(art, 0, -82, 6)


def map_flower(art, x, y, size, ramp):
    """A flower as large as a bush."""
    for turn in (-66, 66):
        leaf(art, x, y, 90 * size, 50 * size, turn)
    petal_ring(art, x, y - 50 * size, 5, 70 * size, 66 * size, ramp)
    art.sheet(Oval(x, y - 50 * size, 24 * size, 22 * size), CORAL if ramp is GOLD else GOLD,
              rim=(1.4, 1.8))


@picture
def island_wood(art):
    """Old willows round a clearing."""
    island(art, WOOD, (1.02, .95, .98, .9, 1.04, .96, 1, .93, 1.04, .9, 1, .96))
    for x, y, size in ((-110, -122, .8), (20, -132, .9), (148, -118, .8), (-44, -112, 1.08),
                       (84, -106, 1.06), (-196, -92, 1), (222, -84, 1.04), (-276, -44, 1.1),
                       (304, -28, .9), (-322, 20, .7), (232, 112, .76)):
        map_tree(art, x, y, size)


def map_tree(art, x, y, size):
    """A willow of two tiers."""
    art.flat(Oval(x + 8, y, 42 * size, 13 * size), SHADOW, .3)
    with art.at(x, y, scale=size):
        art.sheet(straight((-7, -40), (7, -40), (10, 3), (-10, 3)), BARK,
                  shade=right_of((1, -50), (1, 10)))
        fringe(art, 0, (-56, 34), (-26, 42), 7, LOW_TIER, dome=18, depth=13, tip=8)
        fringe(art, 0, (-84, 20), (-58, 32), 5, HIGH_TIER, dome=20, depth=11, tip=7)


@picture
def island_heath(art):
    """Mushrooms on the heath."""
    island(art, HEATH, (.96, 1.02, .92, 1, .95, 1.03, .97, .9, 1.02, .96, 1.03, .94))
    for x, y, size in ((-112, -104, 1.2), (14, -108, 1.4), (-270, -42, 1.1), (262, -52, 1.2),
                       (-226, 104, .7)):
        map_mushroom(art, x, y, size, CORAL)
    for x, y, size in ((-64, -122, .8), (184, -96, .9), (-196, -84, .8), (314, -14, .7),
                       (250, 92, .62)):
        map_mushroom(art, x, y, size, VIOLET)


def map_mushroom(art, x, y, size, ramp):
    """A mushroom with cream patches."""
    art.flat(Oval(x + 6, y, 30 * size, 9 * size), SHADOW, .28)
    with art.at(x, y, scale=size):
        art.sheet(soft((-9, -38, CUT), (9, -38, CUT), (13, 0), (0, 5), (-13, 0)), CREAM,
                  shade=right_of((2, -50), (2, 10)))
        cap = soft((-38, -34), (-28, -62), (0, -78), (28, -62), (38, -34), (0, -24))
        with art.sheet(cap, ramp, shade=right_of((8, -90), (18, -50), (4, -10))):
            for spot_x, spot_y, radius in ((-14, -54, 7), (8, -64, 5.5), (14, -40, 7),
                                           (-26, -36, 5)):
                art.flat(Oval(spot_x, spot_y, radius, radius * .8), CREAM.base)


@picture
def island_highland(art):
    """Folded peaks over bare stone."""
    island(art, HIGHLAND, (1, .9, 1.02, .98, .92, 1.03, .94, 1, .9, 1.03, .93, 1.02))
    for x, y, width, height in ((120, -104, 92, 130), (-120, -100, 96, 140), (6, -92, 124, 196),
                                (226, -72, 70, 84), (-236, -66, 74, 92), (300, -34, 44, 46)):
        peak(art, x, y, width, height)
    for x, y, radius in ((-306, 4, 24), (-272, 18, 15), (-196, 112, 20), (248, 90, 24),
                         (216, 104, 14)):
        with art.at(x, y, scale=radius):
            art.sheet(soft((-1, 0), (-.5, -1), (.5, -.9), (1, 0), (0, .3)), STONE,
                      shade=right_of((.1, -2), (.4, 0), (0, 2)))


def peak(art, x, y, width, height):
    """A sheet folded to a mountain, with snow on its tip."""
    def at(across, up):
        """A point of the mountain, in shares of its half width and its height."""
        return x + width * across, y - height * up

    tip, foot, notch = at(.08, 1), at(.2, -.14), at(.1, .68)
    with art.sheet(straight(at(-1, 0), tip, at(1, 0), foot), ROCK, shade=right_of(tip, foot)):
        art.flat(straight(tip, at(-1, 1), at(-1, .66), at(-.24, .66), at(-.08, .56), notch), WHITE)
        art.flat(straight(tip, notch, at(.25, .56), at(.4, .66), at(1, .66)), STONE.base)


@picture
def island_shore(art):
    """Sand, shells, a parasol and palms."""
    island(art, SAND, (1.03, .96, .9, 1, 1.02, .92, 1.03, .97, .9, .98, 1.04, .97))
    palm(art, -150, -96, 1, -10)
    palm(art, -206, -78, .8, -22)
    palm(art, 316, -18, .9, 18)
    parasol(art, 70, -96)
    for x, y, size, turn, ramp in ((-292, -26, 1, -14, PINK), (196, -30, .8, 20, PINK),
                                   (-60, -110, .8, 8, SKY), (-214, 106, .9, 10, SKY),
                                   (236, 98, 1.05, -10, PINK)):
        map_shell(art, x, y, size, turn, ramp)


def palm(art, x, y, size, lean):
    """A bent trunk under pleated leaves."""
    art.flat(Oval(x + 10, y, 34 * size, 10 * size), SHADOW, .25)
    with art.at(x, y, scale=size):
        limb(art, BARK, (0, 0, 16), (lean * .4, -44, 12), (lean * 1.6, -92, 10))
        top = lean * 1.6, -94
        for start, end in ((-128, -74), (74, 128), (-70, -16), (16, 70)):
            fan(art, *top, start, end, 2, 62, LIT_LEAF, dip=.8)
        fan(art, *top, -24, 24, 2, 50, LIT_LEAF, dip=.8)


def parasol(art, x, y):
    """Coral and cream, stuck in the sand."""
    art.flat(Oval(x + 20, y + 2, 50, 14), SHADOW, .25)
    with art.at(x, y, 10):
        art.line(straight_line((0, 0), (0, -80)), KRAFT.shade, 6)
        edge = [(-62 + index * 20.7, -66 + abs(index - 3) ** 2 * 1.6) for index in range(7)]
        for index, (left, right) in enumerate(zip(edge, edge[1:])):
            ramp = CREAM if index % 2 else CORAL
            strip = Pen(0, -112).to(*left).arc(12, 9, right, clockwise=False).close()
            art.sheet(strip, ramp if index < 4 else ramp.turned_away(), rim=(1.4, 1.8),
                      cast=(2, 5, .25))


def map_shell(art, x, y, size, turn, ramp):
    """A pleated shell, half in the sand."""
    art.flat(Oval(x + 4, y + 2, 32 * size, 9 * size), SHADOW, .22)
    fan(art, x, y + 2, turn - 74, turn + 74, 4, 38 * size, ramp, dip=.9)


@picture
def island_star(art):
    """Where the night stays, lit by lanterns."""
    island(art, NIGHT, (.95, 1.02, .96, .92, 1.03, .95, 1, 1.03, .93, 1, .95, 1.02))
    poles = ((-292, -30, 104), (-150, -104, 122), (20, -128, 116), (186, -98, 122), (308, -14, 100))
    for x, y, height in poles:
        art.flat(Oval(x + 6, y, 18, 6), SHADOW, .35)
        art.line(straight_line((x, y), (x, y - height)), KRAFT.shade, 7)
        art.line(straight_line((x - 1.5, y), (x - 1.5, y - height)), KRAFT.light, 3)
    for (x, y, height), (next_x, next_y, next_height) in zip(poles, poles[1:]):
        start, end = (x, y - height), (next_x, next_y - next_height)
        low = (start[0] + end[0]) / 2, (start[1] + end[1]) / 2 + 44
        art.line(Pen(*start).bend((low[0], low[1] + 20), end), CREAM.base, 3)
        lantern(art, low[0], low[1], 1.05)
    for x, y, size in ((-226, 98, 26), (232, 96, 30), (-60, -88, 22), (110, -84, 24),
                       (256, 70, 14)):
        art.sheet(straight(*star_corners(x, y - size * .6, size, size * .5)), GOLD,
                  shade=right_of((x, y - 99), (x, y - size * .6, CUT), (x - 20, y + 60)))


@picture
def island_snow(art):
    """A winter that stayed: snowy peaks, willows in white, a lantern."""
    island(art, SNOW, (1, .94, 1.02, .96, 1, .92, 1.03, .95, 1.02, .93, 1, .97))
    for x, y, width, height in ((-150, -96, 92, 130), (150, -100, 84, 110), (250, -66, 60, 70)):
        peak(art, x, y, width, height)
    for x, y, size in ((-40, -124, 1), (30, -130, 1.1), (-262, -48, 1.1), (318, -20, .9), (-232, 104, .7),
                       (250, 96, .8)):
        snowy_tree(art, x, y, size)
    lantern(art, 90, -128, 1.1)


def snowy_tree(art, x, y, size):
    """A willow with snow on both tiers."""
    map_tree(art, x, y, size)
    for up, width in ((84, 20), (56, 33)):
        art.sheet(soft((x - width * size, y - up * size + 6), (x, y - (up + 22) * size),
                       (x + width * size, y - up * size + 6), (x, y - (up - 2) * size)), SNOW, cast=None)


@picture
def island_ferry(art):
    """A pond that froze round a boat."""
    island(art, SNOW, (.97, 1.02, .95, 1, .94, 1.02, .98, .93, 1.03, .95, 1, .96))
    pond = soft((-214, -84), (-150, -126), (0, -146), (150, -128), (206, -88), (120, -64), (-110, -62))
    with art.at(0, -5):
        art.flat(pond, SNOW.shade)
    art.flat(pond, ICE.base)
    art.flat(soft((-190, -92), (-120, -124), (-30, -134), (-70, -96), (-150, -78)), ICE.light)
    for crack in (((-62, -70), (-40, -92), (-70, -112)), ((96, -72), (110, -96), (148, -106)), ((110, -96), (92, -116))):
        art.line(straight_line(*crack), WHITE, 4)
    paper_boat(art, 22, -114, 1.15)
    for x, y, size in ((-256, -62, 1.15), (-206, -104, .9), (262, -64, 1.1), (214, -106, .8), (-254, 84, .8),
                       (292, 34, .7)):
        snowy_tree(art, x, y, size)
    art.line(straight_line((-120, -58), (-120, -128)), KRAFT.shade, 7)
    lantern(art, -120, -132, 1.1)


@picture
def island_pine(art):
    """One old willow is hung with lanterns, all winter long."""
    island(art, SNOW, (1.02, .95, 1, .93, 1.02, .96, 1, 1.02, .94, 1, .96, 1.03))
    for x, y, width, height in ((-214, -76, 76, 92), (222, -80, 70, 84)):
        peak(art, x, y, width, height)
    for x, y, size in ((-120, -116, 1), (128, -118, .94), (-300, -30, .9), (306, -26, 1), (-244, 94, .7), (236, 104, .8)):
        snowy_tree(art, x, y, size)
    snowy_tree(art, 0, -100, 2.3)
    for x, y in ((-96, -186), (-48, -172), (6, -168), (58, -174), (100, -190), (-56, -250), (-2, -240), (54, -252)):
        lantern(art, x, y, .8)
    art.sheet(straight(*star_corners(0, -326, 30, 14)), GOLD, shade=right_of((0, -370), (0, -326, CUT), (-20, -280)))


@picture
def islet_honey(art):
    """A beehive on the sand, whose honey runs down to the shore."""
    island(art, SAND, (1, .93, 1.02, .95, 1.02, .92, 1, .96, 1.03, .9, 1.02, .95))
    pond = soft((-236, -34), (-150, -74), (60, -84), (222, -50), (250, 12), (150, 52), (112, 116), (64, 126), (40, 70),
                (-40, 78), (-80, 132), (-128, 120), (-146, 54), (-230, 28))
    with art.at(0, 5):
        art.flat(pond, SAND.shade)
    art.sheet(pond, HONEY, cast=None, light=above((-260, 0), (-100, -40), (260, -60)))
    for x, y, size in ((-262, -54, 1.3), (278, -36, 1.2), (-226, 96, .9), (236, 92, 1)):
        map_mushroom(art, x, y, size, CORAL if x < 0 else VIOLET)
    art.flat(Oval(14, 8, 150, 44), SHADOW, .28)
    for y, width, height in ((0, 118, 66), (-46, 124, 66), (-92, 112, 62), (-136, 86, 56), (-174, 50, 44)):
        ring = soft((-width, y - height * .3), (-width * .9, y - height), (0, y - height * 1.14), (width * .9, y - height),
                    (width, y - height * .3), (width * .8, y + 8), (0, y + 20), (-width * .8, y + 8))
        art.sheet(ring, GOLD, shade=right_of((width * .3, -400), (width * .45, y), (width * .2, 60)), cast=(2, 5, .26))
    art.flat(Pen(-34, 8).to(-34, -20).arc(34, 34, (34, -20)).to(34, 8).close(), '#8a4a2c')
    for x, y, turn in ((-168, -176, -14), (150, -218, 12), (196, -128, -8)):
        bee(art, x, y, turn)


def bee(art, x, y, turn):
    """A round bee."""
    with art.at(x, y, turn):
        for side in (-1, 1):
            art.sheet(Oval(side * 13 + 4, -24, 13, 19, side * 26), WHITE_WING, cast=None)
        with art.sheet(Oval(0, 0, 30, 22), GOLD, cast=(2, 4, .26)):
            for stripe in (-4, 13):
                art.line(straight_line((stripe, -30), (stripe, 30)), INK, 8)
        art.flat(Oval(-18, -4, 4, 5), INK)


@picture
def islet_rock(art):
    """A bare rock on which the wind plays a whistle."""
    island(art, HIGHLAND, (.97, 1.02, .92, 1, .95, 1.02, .97, .93, 1.02, .96, 1, .94))
    for x, y, width, height in ((150, -60, 130, 190), (-190, -56, 110, 150), (248, -24, 72, 90)):
        peak(art, x, y, width, height)
    art.flat(Oval(-4, 44, 130, 34), SHADOW, .28)
    whistle(art, -10, -40, 1.5)
    for x, y, size, ramp in ((-252, 64, .7, GOLD), (206, 92, .8, PINK), (-120, 118, .6, PINK)):
        map_flower(art, x, y, size, ramp)
    for x, y, size in ((88, -176, 1), (128, -238, .8), (-104, -214, .7)):
        with art.at(x, y, scale=size):
            art.line(straight_line((12, 0), (12, -56)), INK, 7)
            art.line(soft_line((12, -56), (30, -44), (36, -24)), INK, 7)
            art.flat(Oval(0, 0, 14, 10, -16), INK)


@picture
def islet_orchard(art):
    """Stumps that sleep in the grass, among berries."""
    island(art, GRASS_A, (1.02, .95, 1, .92, 1.03, .96, 1, .94, 1.02, .92, 1, .97))
    for x, y, size in ((-214, -40, .9), (206, -44, .86), (0, 30, 1.3)):
        with art.at(x, y, scale=size):
            stump(art)
    for x, y in ((-124, -82), (110, -90), (-262, 46), (262, 40), (-136, 118), (164, 110)):
        art.flat(Oval(x + 6, y + 2, 40, 12), SHADOW, .28)
        art.sheet(soft((x - 36, y), (x - 30, y - 38), (x, y - 54), (x + 30, y - 38), (x + 36, y), (x, y + 8)), LIT_LEAF,
                  shade=right_of((x + 8, y - 90), (x + 14, y + 30)))
        for across, up in ((-14, 18), (10, 32), (16, 10)):
            art.sheet(Oval(x + across, y - up, 8), CORAL, rim=(1.2, 1.6), cast=None)


@picture
def island_cape(art):
    """Land 4: reeds round a creek, and a jetty with a boat."""
    island(art, SAND, (.98, 1.03, .94, .9, 1.03, .96, .92, 1.02, 1, .93, 1.03, .95))
    art.flat(soft((-150, -132), (-60, -146), (70, -146), (150, -124), (90, -84), (-30, -70), (-120, -92)), SAND.shade)
    pond(art, soft((-146, -128), (-60, -141), (70, -141), (143, -121), (88, -86), (-30, -74), (-114, -95)))
    for end in range(4):
        art.sheet(straight((-208 + end * 34, -94 - end * 4), (-180 + end * 34, -98 - end * 4), (-172 + end * 34, -72 - end * 4),
                           (-200 + end * 34, -68 - end * 4)), KRAFT, rim=(1.4, 1.8), cast=(2, 5, .25))
    paper_boat(art, 26, -106, .9)
    for x, y, size in ((-262, -56, .62), (176, -104, .56), (238, -74, .64), (300, -20, .5), (-238, 104, .42)):
        reeds(art, x, y, size, (130, -20), (164, 12))
    for x, y, size, turn, ramp in ((-306, -8, .8, -12, PINK), (236, 96, 1, 12, SKY), (272, 74, .7, -8, PINK)):
        map_shell(art, x, y, size, turn, ramp)


def pond(art, shore):
    """Still water with a bright edge."""
    art.flat(shore, SKY.shade)
    with art.at(0, 5):
        art.flat(shore, SKY.base)


@picture
def island_roses(art):
    """Land 5: a garden that has grown over its gate."""
    island(art, GRASS_A, (.95, 1.02, .96, 1, .92, 1.03, .97, 1, .94, 1.02, .93, 1))
    for x, ramp in ((-62, CREAM), (62, CREAM)):
        art.flat(Oval(x + 8, -90, 20, 7), SHADOW, .28)
        art.sheet(straight((x - 9, -186), (x + 9, -186), (x + 11, -88), (x - 11, -88)), ramp,
                  shade=right_of((x + 2, -200), (x + 2, -80)))
    arch = Pen(-76, -180).arc(76, 78, (76, -180)).to(54, -180).arc(54, 54, (-54, -180), clockwise=False).close()
    art.sheet(arch, CREAM, shade=right_of((10, -270), (30, -170)))
    for x, y, width, height in ((-76, -88, 62, 54), (-52, -194, 56, 50), (0, -230, 70, 46), (52, -196, 58, 52), (78, -88, 66, 58),
                                (-176, -92, 96, 74), (-262, -48, 88, 66), (176, -96, 96, 78), (272, -50, 92, 68), (-236, 108, 60, 44),
                                (246, 106, 66, 46)):
        art.flat(Oval(x + 6, y + 2, width * .5, 8), SHADOW, .22 if y > -150 else 0)
        foliage(art, x, y - height * .42, width, height)
        for across, up in ((-.24, .3), (.22, .62), (.02, .86), (.3, .16)):
            rose(art, x + across * width, y - up * height, .11 * width + 2.5)


def rose(art, x, y, radius):
    """Two sheets wound round each other."""
    art.sheet(Oval(x, y, radius, radius * .92), CORAL, rim=(1, 1.4), cast=(1, 2, .2))
    art.flat(Oval(x - radius * .12, y - radius * .1, radius * .56, radius * .5), CORAL.shade)
    art.flat(Oval(x - radius * .2, y - radius * .2, radius * .34, radius * .3), CORAL.light)


@picture
def island_ponds(art):
    """Land 6: three ponds, and somebody's ducks of folded paper."""
    island(art, WOOD, (1, .94, 1.03, .95, .98, .92, 1.02, .95, 1.03, .94, 1, .96))
    for x, y, width, height in ((-150, -84, 116, 34), (78, -108, 138, 38), (246, -34, 84, 26)):
        pond(art, Oval(x, y, width, height))
    for x, y, size in ((-176, -86, .9), (56, -106, 1.25), (132, -98, .8), (250, -34, .8)):
        duck(art, x, y, size)
    lily_pad(art, -96, -76, 20, 40)
    lily_pad(art, 2, -118, 18, 200)
    for x, y, size in ((-276, -60, .62), (-34, -118, .54), (224, -92, .6), (322, -14, .42), (-250, 92, .42)):
        reeds(art, x, y, size, (130, -20), (164, 12))
    for x, y, size, ramp in ((-206, 112, .5, GOLD), (240, 104, .56, PINK), (278, 78, .42, GOLD)):
        map_flower(art, x, y, size, ramp)


def duck(art, x, y, size):
    """It swims to the left."""
    with art.at(x, y, scale=size):
        art.flat(Oval(0, 3, 38, 8), SKY.rim, .55)
        with art.sheet(soft((-34, -14), (-16, -20), (12, -24), (40, -36, CUT), (34, -6), (14, 4), (-20, 4)), GOLD,
                       shade=below((-40, -6), (10, -4), (50, -20))):
            art.line(soft_line((-4, -16), (14, -8), (30, -18)), GOLD.shade, 3)
        art.sheet(Oval(-24, -34, 16, 15), GOLD, cast=(1, 2, .2))
        art.sheet(soft((-38, -36, CUT), (-56, -30), (-50, -24), (-36, -26, CUT)), CORAL, cast=None)
        art.flat(Oval(-28, -38, 3, 4), INK)


@picture
def island_ridge(art):
    """Land 7: bare peaks round a green hollow, where it always rains a little."""
    island(art, HIGHLAND, (.96, 1.03, .94, 1, .95, 1.02, .9, 1.03, .96, 1, .93, 1.02))
    for x, y, width, height in ((-206, -84, 92, 150), (206, -88, 96, 164), (-286, -40, 60, 84), (296, -42, 62, 92)):
        peak(art, x, y, width, height)
    hill(art, 0, -92, 132, 54)
    for turn, length in ((-52, 74), (52, 74)):
        leaf(art, 0, -140, length, 44, turn)
    art.line(straight_line((0, -106), (0, -146)), LIT_LEAF.shade, 8)
    for x, y in ((-58, -206), (-22, -194), (18, -208), (54, -192)):
        art.flat(soft((x, y - 13, CUT), (x + 6, y + 2), (x, y + 8), (x - 6, y + 2)), SKY.base)
    art.sheet(soft((-98, -236), (-84, -268), (-50, -272), (-24, -302), (22, -300), (44, -276), (82, -272), (100, -240), (60, -224),
                   (-60, -224)), CREAM, shade=below((-110, -240), (0, -236), (110, -256)))
    for x, y, size, ramp in ((-92, -84, .44, PINK), (98, -84, .44, GOLD), (-226, 106, .42, PINK), (232, 102, .5, GOLD)):
        map_flower(art, x, y, size, ramp)


def island(art, ramp, shore):
    """A soft sheet on two layers of kraft, in shallow water; `shore` says how far it reaches."""
    surf, lowest, middle, top = (
        shore_line(shore, rx, ry, y) for rx, ry, y in
        ((420, 214, 34), (386, 188, 34), (378, 182, 18), (370, 176, 0)))
    art.flat(surf, SURF, .28)
    art.sheet(lowest, KRAFT.turned_away(), cast=(6, 14, .3))
    art.sheet(middle, KRAFT, cast=(2, 4, .2))
    art.sheet(top, ramp, rim=(3, 4), cast=(3, 7, .3),
              light=above((-500, 40), (-240, -20), (-60, -80), (40, -300)),
              shade=below((-300, 210), (0, 130), (220, 70), (420, -60)))


def shore_line(shore, rx, ry, y):
    """An uneven ring."""
    points = []
    for index, reach in enumerate(shore):
        angle = math.tau * index / len(shore)
        points.append((math.sin(angle) * rx * reach, y - math.cos(angle) * ry * reach))
    return soft(*points)
