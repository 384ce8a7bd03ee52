"""What revives the fen: flowers, essence in drops and in orbs, and the healer."""
from kit.colours import CORAL, CREAM, GOLD, KRAFT, LEAF, WHITE, Ramp
from kit.paper import CAST, harvested, picture
from kit.parts import gold_points, leaf, stem
from kit.pictures.flowers import POINTED_PETAL, marigold, petal
from kit.pictures.stones import CARVED, PALE, SAND, closed_eye
from kit.pictures.things import INNER_DROP, MIDDLE_DROP, OUTER_DROP, drop
from kit.shapes import CUT, Oval, Pen, below, left_of, right_of, soft, soft_line, straight_line

GLOW = '#eafff0'
OUTER_ORB = Ramp('#ffe0ea', '#ff9fba', '#f3709a', '#b84488')
MIDDLE_ORB = Ramp('#fff0f2', '#ffc8d4', '#ffabc0', '#e67aa6')
INNER_ORB = Ramp(WHITE, '#fffdf2', '#fff3e2', '#ffcfd2')


@picture
def life_seed(art):
    """A cracked nut, and the light of a first drop in it."""
    art.ground_shadow(50, 21, 8)
    art.glow(Oval(0, -62, 66, 62), (.3, GLOW, .8), (1, '#d4fff0', 0))
    art.sheet(soft((-44, -40), (-30, -72, CUT), (-8, -62), (14, -78, CUT), (44, -40), (0, -16)), KRAFT,
              shade=right_of((6, -80), (10, 0)))
    nested_drop(art, 0, -26, .56)
    shell = soft((-49, -44, CUT), (-27, -30), (-14, -42, CUT), (2, -26), (18, -40, CUT), (32, -29), (49, -46, CUT),
                 (42, -8), (0, 9), (-42, -8))
    with art.sheet(shell, KRAFT, shade=right_of((12, -50), (18, 12))):
        art.line(soft_line((-48, -19), (0, -5), (48, -20)), CREAM.base, 4, dash='9 8')
    leaf(art, 40, 4, 40, 22, 64)


@harvested
@picture
def life_flower_1(art):
    """A sprout that holds its first drop."""
    art.ground_shadow(66, 28, 8)
    shine(art, Oval(0, -84, 104, 98), (.35, GLOW, 1), (.6, GLOW, .6), (1, '#d4fff0', 0))
    leaf(art, 2, 2, 88, 48, 62, curl=-.25)
    leaf(art, -2, 2, 92, 50, -60, curl=.25)
    stem(art, (0, 2), (0, -50), 10)
    nested_drop(art, 0, -26, .62)
    leaf(art, 0, -34, 44, 30, -46)
    leaf(art, 0, -34, 44, 30, 46)


def shine(art, shape, *stops):
    """The light of the life in it."""
    if not art.is_picked:
        art.glow(shape, *stops)


def nested_drop(art, x, y, size, rings=3):
    """Drops in one another, brighter towards the middle, over the point (x, y). A picked one is a bud."""
    if art.is_picked:
        with art.at(x, y, scale=size * .7):
            drop(art, 0, 0, 1, LEAF, shade=right_of((16, -118), (18, -48), (30, 2), (4, 62)))
        return
    with art.at(x, y, scale=size):
        drop(art, 0, 0, 1, OUTER_DROP, shade=right_of((16, -118), (18, -48), (30, 2), (4, 62)))
        drop(art, 1, 4, .74, MIDDLE_DROP, cast=(1.5, 2.5, .2))
        if rings == 3:
            drop(art, 1, 9, .5, INNER_DROP, cast=(1.5, 2.5, .2))


@harvested
@picture
def life_flower_2(art):
    """Two white bells on bent stems, each with a drop that falls."""
    art.ground_shadow(76, 32, 8)
    leaf(art, 2, 2, 108, 40, 44, curl=-.3)
    leaf(art, -2, 2, 100, 40, -64, curl=.25)
    for side, height, size in ((-1, 210, 1), (1, 140, .74)):
        line = Pen(0, 2).curve((side * 6, -height), (side * 50, -height * 1.12),
                               (side * 54, -height * .76))
        art.line(line, LEAF.shade, 9)
        art.line(line, LEAF.light, 3)
        bell(art, side * 54, -height * .76, size)


def bell(art, x, y, size):
    """A snowdrop that hangs from (x, y)."""
    nested_drop(art, x, y + 104 * size, .3 * size, rings=2)
    for turn in (146, 214, 180):
        with art.at(x, y, turn, size):
            art.sheet(petal(POINTED_PETAL, 44, 66), INNER_DROP,
                      shade=left_of((0, -90), (-2, -40), (0, 0)) if turn < 200 else None)
    with art.at(x, y, scale=size):
        art.sheet(soft((-13, 12), (-10, -10), (10, -10), (13, 12), (0, 18)), LEAF,
                  shade=right_of((2, -20), (2, 30)))


@harvested
@picture
def life_flower_3(art):
    """An open star of two rings round a drop."""
    art.ground_shadow(80, 34, 8)
    for turn, length in ((74, 98), (-74, 98), (40, 74), (-42, 74)):
        leaf(art, 0, 0, length, 44, turn, curl=-.25 if turn > 0 else .25)
    stem(art, (0, 2), (0, -130), 12)
    star_lily(art, 0, -142, 1)
    bell(art, 72, -62, .42)


def star_lily(art, x, y, size):
    """White petals under teal ones, and a drop for a heart."""
    shine(art, Oval(x, y, 116 * size), (.4, GLOW, .8), (1, '#d4fff0', 0))
    for ramp, width, length, start in ((INNER_DROP, 54, 92, 0), (OUTER_DROP, 36, 58, 30)):
        for turn in range(start, 360, 60):
            with art.at(x, y, turn, size):
                art.sheet(petal(POINTED_PETAL, width, length), ramp,
                          shade=right_of((0, -120), (1, -40), (0, 0)))
    nested_drop(art, x - 1, y + 26 * size, .4 * size, rings=2)


@harvested
@picture
def life_flower_4(art):
    """A lotus that lifts a great drop between gold points, two star lilies at its foot."""
    art.ground_shadow(104, 44, 8)
    for turn, length in ((86, 108), (-86, 108), (58, 100), (-58, 100)):
        leaf(art, 0, -2, length, 50, turn, curl=-.18 if turn > 0 else .18)
    stem(art, (0, 2), (0, -90), 15)
    shine(art, Oval(0, -180, 140), (.4, GLOW, .85), (1, '#d4fff0', 0))
    for ramp, width, petals in ((GOLD, 40, ((76, 124), (50, 146), (25, 158))),
                                (OUTER_DROP, 62, ((88, 100), (60, 118), (32, 124))),
                                (MIDDLE_DROP, 56, ((72, 88), (42, 100)))):
        lotus_ring(art, ramp, width, petals)
    nested_drop(art, 0, -116, .92)
    lotus_ring(art, INNER_DROP, 50, ((86, 70), (54, 66), (22, 56)))
    for x in (-66, 68):
        star_lily(art, x, -32, .36)


def lotus_ring(art, ramp, width, petals):
    """Pointed petals (angle, length) to both sides, the outer ones first."""
    for angle, length in petals:
        for turn in (-angle, angle):
            with art.at(0, -92, turn):
                art.sheet(petal(POINTED_PETAL, width, length), ramp,
                          shade=right_of((0, -length * 1.2), (width * .03, -length / 2), (0, 0)))


@picture
def life_essence_1(art):
    """A single small drop."""
    art.ground_shadow(26, 11, 3, strength=.4)
    essence_glow(art, -50, 48)
    nested_drop(art, 0, -12, .46, rings=2)


def essence_glow(art, y, radius, strength=.78):
    """The light round essence of any kind."""
    art.glow(Oval(0, y, radius, radius * 1.06), (.4, GLOW, strength), (1, '#d4fff0', 0))


@picture
def life_essence_2(art):
    """Two drops side by side."""
    art.ground_shadow(36, 15, 4, strength=.4)
    essence_glow(art, -66, 66)
    nested_drop(art, 30, -30, .54, rings=2)
    nested_drop(art, -28, -10, .54, rings=2)


def sprout(art, x, y, size):
    """Two leaves on a short stem."""
    art.line(straight_line((x, y), (x, y + 8 * size)), LEAF.shade, 4 * size)
    leaf(art, x, y, 30 * size, 18 * size, -38, cast=None)
    leaf(art, x, y, 30 * size, 18 * size, 42, cast=None)


@picture
def life_essence_3(art):
    """A drop with a sprout in its heart, between two small ones."""
    art.ground_shadow(48, 19, 5, strength=.4)
    essence_glow(art, -84, 92)
    nested_drop(art, -50, -24, .36, rings=2)
    nested_drop(art, 52, -34, .36, rings=2)
    nested_drop(art, 0, -10, .86)
    sprout(art, 1, -40, .86)


@picture
def life_essence_4(art):
    """A great drop that rests in a cup of leaves."""
    art.ground_shadow(60, 24, 5, strength=.4)
    essence_glow(art, -104, 112)
    for x, y in ((-66, -84), (70, -92), (52, -162)):
        nested_drop(art, x, y, .26, rings=2)
    nested_drop(art, 0, -26, 1)
    sprout(art, 1, -62, 1)
    for turn, length in ((-80, 78), (78, 78), (-52, 52), (50, 52)):
        leaf(art, 0, -8, length, 36, turn, curl=-.4 if turn > 0 else .4)


@picture
def life_essence_5(art):
    """The spring: a flower opens in a drop ringed by gold points."""
    art.ground_shadow(74, 30, 6, strength=.45)
    essence_glow(art, -120, 136)
    gold_points(art, 2, -96, (122, 93, 64, 35), 38, 104)
    nested_drop(art, 0, -26, 1.12)
    marigold(art, 2, -82, .4, 7)


@picture
def life_orb_1(art):
    """A small orb of two sheets."""
    art.ground_shadow(26, 11, 3, strength=.4)
    essence_glow(art, -48, 42, strength=.4)
    orb(art, 0, -48, 26, rings=2)


def orb(art, x, y, radius, rings=3):
    """Discs in one another, brighter towards the middle."""
    discs = (OUTER_ORB, 1), (MIDDLE_ORB, .76), (INNER_ORB, .52)
    for ring, (ramp, size) in enumerate(discs[:rings]):
        reach = radius * size
        art.sheet(Oval(x, y + radius * .07 * ring, reach), ramp, cast=None if ring else CAST,
                  shade=right_of((x + reach * .5, y - reach * 2), (x + reach * .62, y),
                                 (x - reach * .5, y + reach * 1.2)))
    art.flat(Oval(x - radius * .62, y - radius * .56, radius * .16, radius * .09, -42), WHITE, .95)


@picture
def life_orb_2(art):
    """An orb with two leaves for wings."""
    art.ground_shadow(40, 16, 4, strength=.4)
    essence_glow(art, -68, 72)
    wings(art, 0, -64, 40, (64,))
    orb(art, 0, -68, 38)


def wings(art, x, y, length, turns):
    """Leaves that spread to both sides of an orb."""
    for turn in turns:
        for side in (-1, 1):
            leaf(art, x + side * length * .5, y, length * 1.3, length * .6, side * turn,
                 curl=-side * .25)


@picture
def life_orb_3(art):
    """An orb with a sprout in its heart, ringed by a stitched band."""
    art.ground_shadow(52, 20, 5, strength=.4)
    essence_glow(art, -84, 100)
    band(art, 0, -80, 78, front=False)
    orb(art, 0, -84, 54)
    sprout(art, 1, -80, .94)
    band(art, 0, -80, 78, front=True)


def band(art, x, y, radius, front):
    """Half of a stitched ring round an orb: the near half, or the far one."""
    half = Pen(-radius, 0).arc(radius, radius * .26, (radius, 0), clockwise=not front)
    with art.at(x, y):
        art.line(half, GOLD.base if front else GOLD.shade, 9)
        art.line(half, CREAM.base, 3, dash='8 8')


@picture
def life_orb_4(art):
    """A great orb on four wings, two small ones beside it."""
    art.ground_shadow(64, 26, 5, strength=.4)
    essence_glow(art, -108, 122)
    wings(art, 0, -100, 66, (104, 62, 24))
    orb(art, 0, -104, 62)
    sprout(art, 1, -100, 1.1)
    orb(art, -82, -30, 17, rings=2)
    orb(art, 84, -34, 17, rings=2)


@picture
def life_orb_5(art):
    """The sun of the fen: a flower in an orb, and gold points round it."""
    art.ground_shadow(78, 30, 6, strength=.45)
    essence_glow(art, -126, 140)
    gold_points(art, 0, -126, (165, 135, 105, 75, 45, 15), 38, 100)
    orb(art, 0, -126, 70)
    marigold(art, 0, -118, .44, 7)


@picture
def healer_statue(art):
    """A stone frog that holds a living drop."""
    art.ground_shadow(108, 46, 8)
    art.sheet(Oval(0, 0, 100, 42), SAND.turned_away())
    with art.sheet(Oval(0, -14, 100, 42), SAND, cast=None,
                   shade=right_of((40, -70), (60, -10), (10, 40))):
        art.line(Oval(0, -14, 86, 34), SAND.shade, 3.4, dash='10 9')
    body = soft((-58, -24), (-66, -76), (-46, -130), (46, -130), (66, -76), (58, -24), (0, -10))
    art.sheet(body, PALE, light=left_of((-20, -150), (-44, -80), (-40, 0)),
              shade=right_of((20, -150), (40, -80), (30, 0)))
    for side in (-1, 1):
        art.sheet(soft((side * 20, -14), (side * 40, -44), (side * 78, -40), (side * 88, -14),
                       (side * 56, 2)), PALE, shade=below((-100, -14), (0, -16), (100, -24)))
    frog_head(art)
    art.glow(Oval(0, -74, 70), (.3, GLOW, .9), (1, '#d4fff0', 0))
    nested_drop(art, 0, -36, .56)
    for side in (-1, 1):
        art.sheet(soft((side * 58, -92), (side * 62, -58), (side * 34, -40), (side * 4, -38),
                       (side * 10, -54), (side * 34, -66), (side * 38, -96)), PALE,
                  shade=below((-80, -50), (0, -46), (80, -70)))


def frog_head(art):
    """A wide smile under closed eyes, and a marigold for a hat."""
    head = soft((-80, -146), (-70, -176), (-60, -204), (-34, -208), (-18, -192), (18, -192),
                (34, -208), (60, -204), (70, -176), (80, -146), (48, -116), (0, -108), (-48, -116))
    with art.sheet(head, PALE, light=left_of((-20, -220), (-50, -170), (-60, -90)),
                   shade=right_of((40, -220), (52, -160), (20, -90))):
        art.line(soft_line((-54, -150), (-30, -134), (0, -130), (30, -134), (54, -150)), CARVED,
                 5)
    for side in (-1, 1):
        closed_eye(art, side * 44, -184, 14, 5.5)
        art.flat(Oval(side * 58, -156, 11, 7), CORAL.light, .7)
    for turn in (-74, 74):
        leaf(art, 0, -190, 44, 28, turn)
    marigold(art, 0, -200, .34, 6)
