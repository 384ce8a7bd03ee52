"""The stone chain: pebble, boulder, cairn, gate, sleeping head, totem."""
from kit.colours import CORAL, CREAM, GOLD, LIT_LEAF, TEAL, Ramp
from kit.paper import picture
from kit.parts import eye, fan, gold_points, leaf
from kit.pictures.flowers import marigold
from kit.shapes import CUT, Oval, Pen, above, left_of, right_of, soft, soft_line, straight

PALE = Ramp('#ffffff', '#edf5ea', '#d3e2d6', '#8fb0ae')
SAND = Ramp('#fff6df', '#f6dcae', '#e3bd86', '#ab8468')
SLATE = Ramp('#e8f5fa', '#b3cfdc', '#8bafc2', '#587f98')
ROSE = Ramp('#fff0ec', '#f7cfc6', '#e8aaa4', '#b4717c')
CARVED = '#3c6479'          # lines cut into slate and pale stone

# Outlines of stones, in shares of their width and height.
FLAT_STONE = ((-.5, -.3), (-.44, -.72), (-.1, -1), (.3, -.9), (.5, -.46), (.42, -.06), (0, .06),
              (-.4, 0))
ROUND_STONE = ((-.5, -.42), (-.3, -.94), (.16, -1), (.46, -.7), (.5, -.2), (.26, .04), (-.2, .06),
               (-.46, -.06))


def stone(art, x, y, width, height, ramp, profile=FLAT_STONE):
    """A stone that lies on (x, y); what is drawn inside `with` is printed on it."""
    outline = [(across * width, up * height) for across, up in profile]
    with art.at(x, y):
        return art.sheet(
            soft(*outline), ramp,
            light=above((-width, -height * .3), (-width * .2, -height * .68),
                        (width * .1, -height * 1.2)),
            shade=right_of((width * .12, -height * 1.2), (width * .22, -height * .5),
                           (-width * .06, height * .2)))


@picture
def stone_1(art):
    """Three pebbles, one with a cream vein."""
    art.ground_shadow(72, 30, 8)
    stone(art, 10, -18, 66, 62, SAND, ROUND_STONE)
    leaf(art, 34, 0, 50, 26, 72, curl=-.2)
    with stone(art, -20, 0, 92, 64, SLATE):
        art.line(soft_line((-80, -14), (-44, -32), (-14, -16), (40, -40)), CREAM.base, 6)
    stone(art, 34, 12, 56, 38, ROSE, ROUND_STONE)


@picture
def stone_2(art):
    """A boulder in a moss hood, with pebbles before it."""
    art.ground_shadow(94, 40, 8)
    stone(art, 0, 0, 180, 152, PALE, ROUND_STONE)
    moss(art, 0, -118, 164)
    marigold(art, -34, -132, .34, 6)
    marigold(art, -8, -146, .24, 6)
    stone(art, -52, 12, 58, 40, SLATE)
    stone(art, -12, 16, 36, 24, ROSE, ROUND_STONE)


def moss(art, x, y, width):
    """A hood of moss with a dripping hem, for the top of a stone."""
    half = width / 2
    hood = soft((-half, 26, CUT), (-half * .82, -8), (-half * .3, -34), (half * .3, -34),
                (half * .84, -4), (half, 34, CUT), (half * .82, 24), (half * .66, 44),
                (half * .46, 18), (half * .2, 14), (half * .04, 40), (-half * .16, 12),
                (-half * .42, 10), (-half * .56, 30), (-half * .74, 12))
    with art.at(x, y):
        art.sheet(hood, LIT_LEAF, light=left_of((0, -50), (-half * .3, 0), (-half * .4, 60)),
                  shade=right_of((half * .1, -50), (half * .46, 0), (half * .36, 60)))


@picture
def stone_3(art):
    """A cairn of five flat stones with a sprig on top."""
    art.ground_shadow(88, 38, 8)
    leaf(art, 4, -214, 46, 24, 34)
    leaf(art, 4, -214, 40, 22, -44)
    for x, y, width, height, ramp, profile in (
            (0, 0, 164, 66, SLATE, FLAT_STONE), (6, -54, 132, 56, SAND, ROUND_STONE),
            (-6, -100, 110, 50, PALE, FLAT_STONE), (6, -142, 82, 42, ROSE, ROUND_STONE),
            (2, -176, 56, 38, SLATE, FLAT_STONE)):
        stone(art, x, y, width, height, ramp, profile)


@picture
def stone_4(art):
    """A gate of three great stones, hung with pennants."""
    art.ground_shadow(112, 46, 8)
    for x, y in ((62, -2), (-60, 4)):
        with art.at(x, y):
            pillar = soft((-30, 0), (-26, -90), (-24, -176, CUT), (24, -176, CUT), (27, -90),
                          (32, 0), (0, 12))
            art.sheet(pillar, SAND, light=left_of((-10, -190), (-8, -90), (-16, 20)),
                      shade=right_of((8, -190), (10, -90), (4, 20)))
    lintel = soft((-112, -160), (-108, -206), (-40, -216), (60, -212), (110, -204), (114, -164),
                  (40, -154), (-50, -152))
    art.sheet(lintel, SAND, cast=(2, 8, .3), light=above((-130, -186), (0, -190), (130, -180)),
              shade=right_of((52, -230), (66, -180), (56, -140)))
    art.line(soft_line((-38, -148), (0, -122), (38, -148)), CARVED, 3)
    for x, y, turn, ramp in ((-22, -134, 14, CORAL), (0, -124, 0, TEAL), (22, -134, -14, GOLD)):
        with art.at(x, y, turn):
            art.sheet(straight((-11, 0), (11, 0), (0, 28)), ramp, shade=right_of((2, -4), (0, 30)))
    for x, y, width, height, ramp in ((-84, 18, 56, 26, SLATE), (-82, -4, 42, 22, PALE),
                                      (-84, -22, 28, 18, ROSE)):
        stone(art, x, y, width, height, ramp)


@picture
def stone_5(art):
    """A great head, asleep under moss and flowers."""
    art.ground_shadow(104, 44, 8)
    head = soft((-80, 0), (-88, -70), (-78, -150), (-46, -200), (30, -204), (72, -160), (84, -76),
                (80, 0), (0, 14))
    art.sheet(head, SLATE, light=left_of((-30, -230), (-56, -150), (-54, 20)),
              shade=right_of((30, -230), (52, -150), (40, 20)))
    with art.at(-6, -78):
        for side in (-1, 1):
            closed_eye(art, side * 38, -6, 19, 6.5)
        features(art, 1, SLATE)
    moss(art, -2, -172, 172)
    marigold(art, -52, -182, .42, 6)
    marigold(art, -20, -204, .3, 6)


def features(art, size, ramp, bridge=34):
    """Nose, smile and cheeks about (0, 0); the nose begins `bridge` higher."""
    for side in (-1, 1):
        art.flat(Oval(side * 54 * size, 20 * size, 13 * size, 9 * size), ROSE.base, .8)
    with art.at(0, 0, scale=size):
        art.sheet(soft((-7, -bridge, CUT), (7, -bridge, CUT), (17, 12), (0, 20), (-17, 12)), ramp,
                  shade=right_of((1, -40), (3, 30)))
        art.line(soft_line((-20, 34), (0, 43), (22, 32)), CARVED, 6 * size)


def closed_eye(art, x, y, half, width):
    """A sleeping eye: one deep curve."""
    art.line(Pen(x - half, y).bend((x, y + half * 1.1), (x + half, y)), CARVED, width)


@picture
def stone_6(art):
    """The totem: one asleep, one winking, one awake with wings and gold points."""
    art.ground_shadow(108, 46, 8)
    for side in (-1, 1):
        fan(art, side * 30, -176, side * 34, side * 104, 5, 104)
    gold_points(art, 0, -222, (50, 25, 0), 46, 100)
    for y, width, ramp, is_awake in ((0, 158, SLATE, (False, False)),
                                     (-92, 142, SAND, (True, False)),
                                     (-180, 126, PALE, (True, True))):
        totem_block(art, y, width, 94, ramp)
        if y:
            collar(art, y, width * .47)
        with art.at(-5, y - 46):
            for side, is_open in zip((-28, 28), is_awake):
                if is_open:
                    eye(art, side, -6, 10, 14.5)
                else:
                    closed_eye(art, side, -8, 13, 5)
            features(art, .66, ramp)
    stone(art, -80, 16, 46, 30, ROSE, ROUND_STONE)


def totem_block(art, y, width, height, ramp):
    """One stone of a totem, standing on `y`."""
    half = width / 2
    block = soft((-half, -8), (-half * .96, -height * .8), (-half * .7, -height),
                 (half * .7, -height), (half * .96, -height * .8), (half, -8), (half * .5, 8),
                 (-half * .5, 8))
    with art.at(0, y):
        art.sheet(block, ramp, cast=(2, 7, .3),
                  light=left_of((-half * .5, -height * 1.1), (-half * .62, 20)),
                  shade=right_of((half * .5, -height * 1.1), (half * .62, 20)))


def collar(art, y, half):
    """A zigzag band of coral card between two stones."""
    hem = [(half * (1 - tooth / 4.5), y + (14 if tooth % 2 else 3)) for tooth in range(10)]
    art.sheet(straight((-half, y - 6), (half, y - 6), *hem), CORAL,
              shade=right_of((half * .4, y - 20), (half * .4, y + 20)))
