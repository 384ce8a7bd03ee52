"""Coins, bricks, gems and energy as they lie on the board: small amounts, large ones, heaps."""
from contextlib import contextmanager

from kit.board import on_board
from kit.colours import CORAL, CREAM, GOLD, KRAFT, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import fan, leaf, pin
from kit.pictures.homes import STONE
from kit.pictures.things import COIN_DISH, COIN_EDGE, coin_disc, gem_stone, ribbon
from kit.shapes import (
    CUT, Oval, Pen, below, left_of, right_of, soft, soft_line, straight, straight_line)

SACK = Ramp('#ffe9c6', '#edc48c', '#d9a86c', '#a8745a')
COIN_HEIGHT = 13
SPARK = Ramp(WHITE, '#c9fff0', '#8df0dc', '#48cabd')
LIQUID = '#48cabd'


@picture
def coins_1(art):
    """Three coins."""
    art.ground_shadow(66, 26, 6, strength=.45)
    stack(art, -20, -6, 2)
    stack(art, 30, 4, 1)


@picture
def coins_2(art):
    """A stack with a coin that leans on it."""
    art.ground_shadow(76, 30, 6, strength=.45)
    stack(art, 22, -10, 5)
    stack(art, -36, 2, 1)
    leaning_coin(art, -26, 4, .62, -12)


@picture
def coins_3(art):
    """Three stacks."""
    art.ground_shadow(92, 38, 6, strength=.45)
    stack(art, 2, -32, 8)
    stack(art, -48, -8, 5)
    stack(art, 48, -10, 6)
    stack(art, 4, 10, 2)
    leaning_coin(art, 8, 16, .56, 10)


@picture
def coins_4(art):
    """A sack that can't be closed any more."""
    art.ground_shadow(100, 40, 6)
    stack(art, 74, 2, 2)
    sack(art, -8, 0)
    stack(art, -76, 8, 1)


@picture
def coins_heap(art):
    """Coins that no storage can hold."""
    art.ground_shadow(128, 54, 6)
    heap(art, (
        (0, -50, 10), (-44, -40, 7), (46, -42, 6), (-84, -18, 3), (86, -20, 3), (-24, -14, 6),
        (32, -14, 5), (-58, 6, 2), (66, 8, 2), (4, 18, 2)))
    leaning_coin(art, -34, 18, .6, -14)
    leaning_coin(art, 50, 20, .5, 12)
    pennant(art, 4, -184)


def heap(art, stacks):
    """Stacks of coins (x, y, coins), the ones behind first."""
    for x, y, coins in stacks:
        stack(art, x, y, coins)


def stack(art, x, y, coins):
    """Coins that lie one on the other, a little untidy."""
    for level in range(coins):
        shift = (0, 3, -2, 1, -3)[(level + coins) % 5]
        flat_coin(art, x + shift, y - level * COIN_HEIGHT, last=level == coins - 1)


def flat_coin(art, x, y, last=True):
    """A coin that lies on its face; only the last of a stack shows the other."""
    edge = (Pen(x - 34, y - COIN_HEIGHT).arc(34, 17, (x + 34, y - COIN_HEIGHT)).to(x + 34, y)
            .arc(34, 17, (x - 34, y), clockwise=True).close())
    art.sheet(edge, COIN_EDGE, shade=right_of((x + 12, y - 40), (x + 12, y + 30)), rim=(1.4, 1.4),
              cast=(2, 4, .3))
    light = left_of((x + 20, y - 60), (x - 8, y - 10), (x - 30, y + 20)) if last else None
    art.sheet(Oval(x, y - COIN_HEIGHT, 34, 17), GOLD, light, rim=(1.6, 1.8), cast=None)
    if last:
        art.sheet(Oval(x, y - COIN_HEIGHT, 22, 10.4), COIN_DISH, rim=(1.4, 1.8), cast=None)


def leaning_coin(art, x, y, size, turn):
    """A coin that stands on its edge."""
    with art.at(x, y + 6, turn, size):
        coin_disc(art)


def sack(art, x, y):
    """A kraft sack, tied too late: coins look out."""
    with art.at(x, y):
        art.sheet(soft((-50, -122, CUT), (-20, -136), (24, -136), (52, -122, CUT), (40, -100),
                       (-40, -100)), SACK.turned_away())
        for coin_x, coin_y, turn in ((-24, -92, -16), (26, -90, 14), (2, -100, 0)):
            leaning_coin(art, coin_x, coin_y, .42, turn)
        art.sheet(soft((-46, -112, CUT), (-24, -104), (0, -100), (26, -104), (50, -112, CUT),
                       (40, -88), (64, -52), (70, -14), (44, 10), (0, 16), (-46, 10), (-70, -14),
                       (-64, -52), (-38, -88)), SACK,
                  light=left_of((-20, -130), (-32, -80), (-48, -30), (-40, 30)),
                  shade=right_of((24, -130), (20, -84), (42, -40), (20, 30)))
        art.line(soft_line((-40, -88), (0, -80), (41, -88)), CORAL.shade, 10)
        art.line(soft_line((-40, -90), (0, -82), (41, -90)), CORAL.base, 7)
        art.sheet(soft((2, -82, CUT), (-14, -64), (-22, -48, CUT), (-6, -52, CUT), (4, -66)), CORAL)
        art.sheet(soft((4, -82, CUT), (16, -66), (28, -54, CUT), (12, -50, CUT), (4, -66)),
                  CORAL.turned_away())
        fan(art, 0, -8, -56, 56, 3, 38, GOLD, dip=.86)
        pin(art, 0, -8, 5)


def pennant(art, x, y):
    """A coral flag on top of a heap: more than enough."""
    with art.at(x, y):
        art.line(Pen(0, 6).to(0, -66), KRAFT.shade, 5)
        art.sheet(soft((2, -68, CUT), (24, -60), (50, -62, CUT), (38, -46, CUT), (52, -30, CUT),
                       (26, -30), (2, -38, CUT)), CORAL, shade=right_of((26, -80), (26, -20)))
        pin(art, 0, -69, 5)


@picture
def coins_carton(art):
    """What didn't fit into the purse."""
    with carton(art):
        stack(art, -36, -58, 3)
        stack(art, 34, -58, 4)
        leaning_coin(art, -2, -66, .54, -8)
        leaning_coin(art, -44, -52, .44, -20)
        leaning_coin(art, 46, -52, .46, 16)


@contextmanager
def carton(art):
    """An open box of kraft; what one draws inside stands in it."""
    art.ground_shadow(92, 36, 6)
    art.sheet(straight((-70, -84), (70, -84), (80, -50), (-80, -50)), KRAFT.turned_away())
    yield
    front = straight((-82, -54), (82, -54), (70, 12), (-70, 12))
    with art.sheet(front, KRAFT, shade=right_of((34, -60), (28, 20))):
        art.line(straight_line((-90, -42), (90, -42)), KRAFT.rim, 3, .8, '10 9')
    for side in (-1, 1):
        flap = straight((side * 82, -54), (side * 108, -30), (side * 100, -14), (side * 76, -34))
        art.sheet(flap, KRAFT if side < 0 else KRAFT.turned_away())


BRICK = (.35, .21, 32)              # its length and depth in cells, its height


@picture
def bricks_1(art):
    """One hewn brick with a sprout beside it."""
    art.ground_shadow(76, 30, 6, 2, strength=.45)
    wall(art, ((0, 0, 0),), size=1.4)
    leaf(art, -70, 22, 42, 20, 22)
    leaf(art, -70, 22, 38, 18, -34)


@picture
def bricks_2(art):
    """Three bricks."""
    art.ground_shadow(84, 36, 6, 2)
    wall(art, ((-.5, 0, 0), (.5, 0, 0), (0, 0, 1)))


@picture
def bricks_3(art):
    """A stepped pile."""
    art.ground_shadow(100, 50, 6, 2)
    wall(art, ((-.5, .5, 0), (.5, .5, 0), (-.5, .5, 1), (.5, .5, 1), (0, .5, 2),
               (-.5, -.5, 0), (.5, -.5, 0), (0, -.5, 1)))


@picture
def bricks_4(art):
    """A neat block, tied with a ribbon."""
    art.ground_shadow(104, 52, 6, 2)
    wall(art, [(x, y, level) for level in range(4) for y in (1, 0, -1) for x in (-.5, .5)])
    near, far = -1.52, 1.5
    front = [brick_point(across, near, level) for across, level in
             ((-.16, 0), (.16, 0), (.16, 4), (-.16, 4))]
    top = [brick_point(across, away, 4) for across, away in
           ((-.16, near), (.16, near), (.16, far), (-.16, far))]
    art.sheet(straight(*front), CORAL, rim=(1.4, 0), cast=(2, 2, .25))
    art.sheet(straight(*top), CORAL._replace(base=CORAL.light), rim=(1.4, 0), cast=None)
    with art.at(*brick_point(0, .1, 4), scale=.86):
        ribbon(art)


@picture
def bricks_heap(art):
    """Bricks that no storage can hold."""
    art.ground_shadow(108, 50, 6, 2)
    wall(art, (
        (-1, 1, 0), (0, 1, 0), (1, 1, 0), (-.5, 1, 1), (.5, 1, 1), (-.4, 1, 2), (.6, 1, 2),
        (0, 1, 3), (-1.3, 0, 0), (-.3, 0, 0), (.7, 0, 0), (1.7, 0, 0), (-.8, 0, 1), (.2, 0, 1),
        (1.2, 0, 1), (-.1, 0, 2), (-.9, -1, 0), (.1, -1, 0), (1.1, -1, 0), (.7, -1, 1),
        (-.3, -2, 0)), size=.76)
    pennant(art, -14, -134)


def brick_point(across, away, level, size=1):
    """A point among bricks, counted in bricks from the middle of the pile."""
    length, depth, height = BRICK
    return on_board(across * length * size, away * depth * size, level * height * size)


def wall(art, bricks, size=1):
    """Bricks at (across, away, level) of their middle, the ones behind first."""
    for across, away, level in bricks:
        def face(*corners):
            """A side of the brick, by its corners."""
            return straight(*(brick_point(across + right - .5, away + far - .5, level + up, size)
                              for right, far, up in corners))

        front = face((0, 0, 0), (1, 0, 0), (1, 0, 1), (0, 0, 1))
        art.sheet(front, STONE.turned_away(), rim=(1.6, 1.6), cast=(2, 4, .26))
        art.line(face((.12, 0, .24), (.88, 0, .24), (.88, 0, .78), (.12, 0, .78)), STONE.base, 2,
                 .6)
        art.sheet(face((0, 1, 0), (0, 0, 0), (0, 0, 1), (0, 1, 1)), STONE, rim=(1.6, 1.6),
                  cast=None)
        art.sheet(face((0, 0, 1), (1, 0, 1), (1, 1, 1), (0, 1, 1)),
                  STONE._replace(base='#e6f1e8'), rim=(1.6, 1.8), cast=None)


@picture
def bricks_carton(art):
    """What didn't fit into the store."""
    with carton(art), art.at(0, -54):
        wall(art, ((-.5, 0, 0), (.5, 0, 0), (0, 0, 1)), size=.94)


@picture
def coin_bath(art):
    """A bathtub on gold feet, full of coins and with a duck's share of them on the ground."""
    art.ground_shadow(136, 48, 8, 4)
    for side in (-1, 1):
        art.sheet(soft((side * 56, -26, CUT), (side * 90, -20, CUT), (side * 92, 2), (side * 72, 14), (side * 60, 0)), GOLD,
                  shade=right_of((side * 76, -40), (side * 78, 20)))
    art.sheet(Oval(0, -104, 122, 34), TEAL.turned_away(), cast=None)
    heap(art, ((-62, -108, 3), (58, -110, 3), (-4, -114, 6), (-34, -94, 4), (32, -94, 4), (-82, -92, 2), (82, -92, 2),
               (0, -84, 4)))
    leaning_coin(art, -46, -104, .62, -16)
    leaning_coin(art, 40, -110, .7, 12)
    tub = (Pen(-124, -104).arc(124, 34, (124, -104), clockwise=False).curve((120, -40), (92, -8), (50, 0))
           .bend((0, 8), (-50, 0)).curve((-92, -8), (-120, -40), (-124, -104)).close())
    with art.sheet(tub, TEAL, light=left_of((-76, -110), (-66, -40), (-30, 20)),
                   shade=right_of((60, -110), (56, -40), (10, 20))):
        art.line(Pen(-128, -52).arc(126, 34, (128, -52), clockwise=False), TEAL.rim, 3, .8, '10 9')
    art.line(Pen(-124, -106).arc(124, 34, (124, -106), clockwise=False), CREAM.shade, 17)
    art.line(Pen(-124, -109).arc(124, 34, (124, -109), clockwise=False), CREAM.base, 13)
    stack(art, 114, 18, 1)


@picture
def brick_barrow(art):
    """A wheelbarrow with more bricks than it should carry."""
    art.ground_shadow(128, 44, 8, 2)
    art.line(straight_line((-6, -50), (136, -84)), '#7f5648', 13)
    art.line(straight_line((-6, -53), (136, -87)), KRAFT.light, 7)
    art.sheet(straight((62, -50), (76, -50), (82, 8), (70, 10)), KRAFT.turned_away())
    with art.at(-2, -86):
        wall(art, ((-1, .5, 0), (0, .5, 0), (1, .5, 0), (-1, -.5, 0), (0, -.5, 0), (1, -.5, 0), (-.5, .5, 1), (.5, .5, 1),
                   (-.4, -.5, 1), (.1, .2, 2)), size=.94)
    body = soft((-114, -104, CUT), (104, -118, CUT), (66, -38, CUT), (-58, -30, CUT), roundness=.1)
    with art.sheet(body, CORAL, light=left_of((-60, -120), (-28, -20)), shade=right_of((58, -130), (30, -20))):
        art.line(straight_line((-110, -92), (104, -106)), CREAM.base, 4, dash='11 10')
    art.sheet(Oval(-76, -22, 36), SACK.turned_away(), shade=right_of((-66, -70), (-60, -22), (-80, 30)))
    art.sheet(Oval(-76, -22, 22), TEAL, cast=None, shade=right_of((-70, -70), (-66, -22), (-78, 30)))
    pin(art, -76, -22, 7)
    art.sheet(straight((-82, -28), (-70, -18), (24, -44), (20, -58)), KRAFT, cast=(1.5, 2.5, .3))
    with art.at(136, -86, -14):
        art.sheet(straight((-10, -9), (24, -9), (24, 9), (-10, 9)), GOLD, shade=below((-20, 2), (30, 2)))


@picture
def gems_1(art):
    """Two small gems."""
    art.ground_shadow(64, 24, 6, strength=.45)
    gems(art, (-24, 0, .6, -10), (28, 6, .46, 14))


@picture
def gems_2(art):
    """Five gems that lean on each other."""
    art.ground_shadow(84, 32, 6, strength=.45)
    gems(art, (0, -14, .84, 2), (-50, -4, .6, -20), (52, -2, .58, 20), (-22, 8, .46, -8),
         (24, 12, .4, 10))


@picture
def gems_3(art):
    """A bowl full of gems."""
    art.ground_shadow(88, 34, 6)
    art.sheet(Oval(0, -74, 84, 26), TEAL.turned_away())
    gems(art, (-8, -78, .74, -4), (-50, -66, .56, -24), (46, -68, .58, 20), (-18, -54, .5, -8),
         (20, -50, .5, 14))
    bowl = (Pen(-84, -74).arc(84, 26, (84, -74), clockwise=False)
            .curve((80, -30), (40, -6), (30, 4)).bend((0, 14), (-30, 4))
            .curve((-40, -6), (-80, -30), (-84, -74)).close())
    with art.sheet(bowl, TEAL, light=left_of((-44, -80), (-40, -30), (-10, 20)),
                   shade=right_of((36, -80), (32, -30), (0, 20))):
        art.line(Pen(-90, -64).arc(86, 26, (90, -64), clockwise=False), GOLD.base, 7)
        art.line(Pen(-90, -50).arc(86, 26, (90, -50), clockwise=False), TEAL.rim, 2.8, .8, '9 8')


def gems(art, *places):
    """Gems at (x, y, size, turn), the ones behind first."""
    for x, y, size, turn in places:
        with art.at(x, y + 14 * size, turn, size):
            gem_stone(art)


@picture
def energy_1(art):
    """A small cup, half full."""
    art.ground_shadow(48, 20, 6, strength=.45)
    chalice(art, 0, 0, .9, 18)
    spark(art, 4, -98, .8)


@picture
def energy_2(art):
    """A chalice, full to the brim."""
    art.ground_shadow(60, 24, 6, strength=.45)
    for side in (-1, 1):
        handle = soft_line((side * 50, -113), (side * 84, -111), (side * 76, -79), (side * 40, -65))
        art.line(handle, GOLD.shade, 11)
        art.line(handle, GOLD.base, 6)
    chalice(art, 0, 0, 1, 50)
    spark(art, -2, -140, 1.2)
    spark(art, 38, -136, .5)


@picture
def energy_3(art):
    """A winged chalice that spills over."""
    art.ground_shadow(76, 30, 6)
    fan(art, -26, -84, -100, -30, 4, 98, end_radius=112)
    fan(art, 30, -84, 30, 100, 4, 110, end_radius=96)
    chalice(art, 0, 0, 1.16, 62)
    spark(art, 0, -180, 1.5)
    spark(art, -44, -172, .6)
    spark(art, 44, -166, .7)


def chalice(art, x, y, size, stem):
    """A gold cup on a foot; `stem` is the height of its bowl above the ground."""
    with art.at(x, y, scale=size):
        art.sheet(soft((-38, 0), (-14, -12), (-7, -stem - 6, CUT), (7, -stem - 6, CUT), (14, -12),
                       (38, 0), (0, 13)), GOLD, shade=right_of((3, -90), (4, -16), (18, 20)))
        if stem > 30:
            art.sheet(Oval(0, -stem * .56, 13 * size, 9 * size), GOLD, rim=(1.4, 1.6),
                      shade=right_of((4, -90), (4, 0)))
        art.sheet(Oval(0, -stem - 52, 54, 19), GOLD.turned_away())
        art.flat(Oval(2, -stem - 49, 45, 14), LIQUID)
        art.flat(Oval(-8, -stem - 50, 24, 6), SPARK.light, .8)
        bowl = (Pen(-54, -stem - 52).arc(54, 19, (54, -stem - 52), clockwise=False)
                .curve((54, -stem - 18), (28, -stem + 6), (0, -stem + 6))
                .curve((-28, -stem + 6), (-54, -stem - 18), (-54, -stem - 52)).close())
        with art.sheet(bowl, GOLD, light=left_of((-26, -190), (-24, -stem - 20), (0, 0)),
                       shade=right_of((24, -190), (20, -stem - 20), (-10, 0))):
            art.line(Pen(-58, -stem - 42).arc(56, 19, (58, -stem - 42), clockwise=False),
                     CORAL.base, 7)


def spark(art, x, y, size):
    """A four-pointed drop of light."""
    with art.at(x, y, scale=size):
        art.sheet(soft((0, -28, CUT), (6, -7), (20, 0, CUT), (6, 7), (0, 28, CUT), (-6, 7),
                       (-20, 0, CUT), (-6, -7), roundness=.2), SPARK, rim=(1.4, 1.8),
                  cast=(1.5, 2.5, .25), shade=right_of((0, -40), (0, 40)))
