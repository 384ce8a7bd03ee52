"""What stands on far land: snails that sleep in the way, charts, and things that play or give."""
import math

from kit.breeds import PLAIN
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, LEAF, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.fen import folded_boat, reeds
from kit.paper import picture
from kit.parts import eye, fan, gold_points, lantern, leaf, limb, pin
from kit.pictures.stones import PALE, ROUND_STONE, SAND, SLATE, stone
from kit.pictures.toys import block, striped
from kit.pictures.young_dragons import baby_head
from kit.shapes import (
    CUT, Oval, Pen, above, below, card, left_of, right_of, soft, soft_line, straight, straight_line)

SLUG = Ramp('#fff6dc', '#ffe6b0', '#f6cc8e', '#c9936c')
FAR_SLUG = Ramp(SLUG.light, SLUG.shade, SLUG.shade, '#a06c56')
PAPER = Ramp('#ffffff', '#fff8e4', '#ffeecb', '#dcbf95')
SEA = Ramp('#e2fbf4', '#b6ece0', '#93dbd2', '#62b4b2')
WOOD = Ramp('#ffdcae', '#eeb273', '#d98d52', '#a45f48')
DUSK = Ramp('#6b5a86', '#4a3f6b', '#3b3560', '#2a2a4c')
GLASS = Ramp('#ffffff', '#eafcff', '#cdf1f7', '#8fcbdc')


# ---- The way to the islets ----

@picture
def signpost(art):
    """A post with a board for each islet, and a paper boat for a weather vane."""
    art.ground_shadow(84, 34, 8)
    reeds(art, 44, 6, .4)
    block(art, KRAFT, 2, (-10, -262), (10, -262), (12, 4), (-12, 4))
    board(art, -212, -1, -4, GOLD, drop_of_honey)
    board(art, -150, 1, 4, SKY, whistle)
    board(art, -90, -1, 3, CORAL, sleeping_tree)
    with art.at(0, -268, -6, .72):
        folded_boat(art, .72)
    stone(art, -30, 12, 60, 36, SLATE)
    stone(art, 12, 16, 48, 30, SAND, ROUND_STONE)


def board(art, y, side, turn, ramp, sign):
    """An arrow of card that points left (-1) or right (1)."""
    with art.at(0, y, turn):
        art.sheet(straight((-50 * side, -26), (66 * side, -26), (104 * side, 0), (66 * side, 26),
                           (-50 * side, 26), (-36 * side, 0)), ramp,
                  light=above((-120, -8), (0, -10), (120, -8)), shade=below((-120, 15), (0, 15), (120, 15)))
        with art.at(42 * side, -1, scale=1.25):
            sign(art)
        pin(art, 0, 0, 7)


def drop_of_honey(art):
    """For the flats."""
    art.flat(soft((0, -17, CUT), (11, 2), (0, 14), (-11, 2)), WHITE)


def whistle(art):
    """For the rock."""
    art.flat(card(-16, -9, 22, 9, 2), WHITE)
    art.flat(Oval(8, 1, 11), WHITE)
    art.flat(Oval(8, 1, 4.4), SKY.shade)


def sleeping_tree(art):
    """For the orchard."""
    art.flat(Oval(0, -4, 13, 11), WHITE)
    art.flat(straight((-3, 2), (3, 2), (4, 16), (-4, 16)), WHITE)


# ---- Snails ----

def snail_body(art):
    """Asleep, its chin on the ground."""
    foot = soft((-112, 4), (-118, -16), (-92, -36), (-50, -38), (30, -44), (84, -30), (132, 2, CUT), (60, 12),
                (-60, 14))
    limb(art, FAR_SLUG, (-70, -32, 15), (-92, -62, 11), (-118, -60, 8))
    art.sheet(foot, SLUG, light=above((-140, -22), (-60, -32), (40, -60)),
              shade=below((-140, 0), (-40, 2), (140, -16)))
    limb(art, SLUG, (-84, -28, 15), (-108, -52, 11), (-134, -44, 8))
    for x, y in ((-120, -60), (-136, -44)):
        art.flat(Oval(x, y, 7), SLUG.shade)
    art.line(Pen(-104, -16).bend((-94, -8), (-84, -16)), INK, 4.4)
    art.line(Pen(-116, 2).bend((-104, 8), (-90, 2)), INK, 3.4)
    art.flat(Oval(-78, -4, 8, 5.4), '#ffae96')


def spiral(art, x, y, radius, colour, width, turns=2.1, start=-30):
    """The seam of a rolled strip of paper, from the outside in."""
    points = []
    steps = 22
    for step in range(steps + 1):
        share = step / steps
        angle = math.radians(start + share * turns * 360)
        reach = radius * (1 - share) ** .86
        points.append((x + math.cos(angle) * reach, y + math.sin(angle) * reach))
    art.line(soft_line(*points), colour, width)


@picture
def snail_1(art):
    """A rolled shell under a nightcap."""
    art.ground_shadow(128, 46, 10)
    snail_body(art)
    with art.sheet(Oval(22, -96, 84, 82), CORAL, light=left_of((-10, -200), (-46, -110), (-30, 0)),
                   shade=right_of((60, -200), (76, -96), (36, 0))):
        spiral(art, 20, -92, 82, CORAL.rim, 9)
        spiral(art, 23, -88, 82, CORAL.shade, 4)
    nightcap(art)
    leaf(art, 86, -44, 46, 24, 66)


def nightcap(art):
    """With a tassel that hangs down behind."""
    art.sheet(soft((-36, -156, CUT), (-16, -206), (40, -232), (98, -206), (112, -150, CUT), (82, -176),
                   (50, -164, CUT)), TEAL, light=left_of((0, -260), (-14, -140)),
              shade=right_of((46, -260), (72, -190), (50, -120)))
    art.sheet(soft((-42, -154), (4, -176), (52, -172), (56, -154), (6, -156), (-36, -134)), CREAM)
    art.sheet(Oval(112, -142, 13), GOLD, shade=right_of((114, -170), (118, -110)))


@picture
def snail_2(art):
    """A tall shell with a lamp on its tip, which nobody has lit for long."""
    art.ground_shadow(128, 46, 10)
    snail_body(art)
    with art.at(20, -34, 8):
        for y, half, height, ramp in ((0, 78, 70, VIOLET), (-52, 62, 60, PINK), (-98, 46, 52, VIOLET),
                                      (-138, 30, 44, PINK)):
            whorl(art, y, half, height, ramp)
        art.line(Pen(0, -176).curve((0, -206), (34, -214), (40, -190)), KRAFT.shade, 6)
        with art.at(40, -168, -8):
            dark_lamp(art)
    leaf(art, 74, -56, 44, 24, 62)


def whorl(art, y, half, height, ramp):
    """One turn of a tall shell, standing on `y`."""
    art.sheet(soft((-half, y - height * .3), (-half * .8, y - height * .86), (0, y - height),
                   (half * .78, y - height * .8), (half, y - height * .28), (half * .5, y + 4), (-half * .5, y + 8)),
              ramp, light=left_of((-half * .3, y - 200), (-half * .5, y + 60)),
              shade=right_of((half * .3, y - 200), (half * .5, y - 20), (half * .2, y + 60)))


def dark_lamp(art):
    """A paper lantern without light."""
    art.sheet(soft((-9, -20, CUT), (-20, -8), (-20, 10), (-9, 22, CUT), (9, 22, CUT), (20, 10), (20, -8),
                   (9, -20, CUT)), PAPER, light=left_of((-4, -30), (-8, 0), (-4, 30)),
              shade=right_of((9, -30), (13, 0), (9, 30)))
    for end in (-20, 22):
        art.sheet(straight((-11, end - 4), (11, end - 4), (9, end + 4), (-9, end + 4)), TEAL, cast=None)


@picture
def snail_3(art):
    """A shell like a teapot, cold since last year."""
    art.ground_shadow(134, 48, 10)
    snail_body(art)
    limb(art, TEAL.turned_away(), (82, -120, 20), (128, -140, 18), (134, -92, 18), (88, -62, 18))
    limb(art, TEAL, (-36, -84, 34), (-72, -108, 24), (-84, -156, 17))
    with art.sheet(soft((-62, -84), (-44, -146), (20, -168), (84, -146), (102, -84), (78, -36), (20, -26),
                        (-38, -36)), TEAL, light=left_of((-10, -200), (-30, -100), (-20, 0)),
                   shade=right_of((56, -200), (76, -96), (40, 0))):
        spiral(art, 20, -92, 52, CREAM.base, 8, 1.9)
        art.line(soft_line((-80, -140), (20, -152), (120, -140)), GOLD.base, 7)
    art.sheet(soft((-38, -152), (-18, -178), (20, -188), (58, -178), (78, -152), (20, -146)), GOLD,
              light=left_of((0, -200), (-12, -140)), shade=right_of((40, -200), (48, -140)))
    art.sheet(Oval(20, -194, 13), CORAL, shade=right_of((22, -220), (26, -170)))
    leaf(art, 30, -150, 46, 24, 50)


# ---- Charts ----

@picture
def chart_1(art):
    """A scroll that has rolled itself half open."""
    art.ground_shadow(78, 30, 8)
    with art.at(0, -6, -7):
        with art.sheet(straight((-58, -164), (58, -164), (62, -14), (-62, -14)), PAPER,
                       shade=right_of((34, -190), (30, 0))):
            art.flat(soft((-70, -190, CUT), (-10, -150), (-40, -110), (-4, -70), (-34, -30), (-70, 0, CUT)),
                     SEA.base)
            art.line(soft_line((-46, -140), (-36, -134), (-26, -140)), WHITE, 4)
            art.line(soft_line((-50, -76), (-40, -70), (-30, -76)), WHITE, 4)
            art.line(soft_line((-18, -34), (14, -56), (-2, -92), (30, -116)), CORAL.base, 6, dash='9 9')
            art.line(Pen(22, -136).to(44, -114).lift(44, -136).to(22, -114), CORAL.shade, 8)
        roll(art, -168, 74)
        roll(art, -12, 80)
    with art.at(66, -6, -7):
        art.sheet(straight((-9, -8), (9, -8), (16, 42), (4, 34), (-8, 46)), CORAL, shade=right_of((2, -20), (6, 60)))
        art.sheet(Oval(0, -6, 14), CORAL, rim=(1.4, 1.8), shade=right_of((4, -30), (6, 20)))


def roll(art, y, half):
    """The rolled end of a scroll."""
    art.sheet(card(-half, y - 13, half * 2, 26, 12), PAPER, light=above((-99, y - 5), (99, y - 5)),
              shade=below((-99, y + 5), (99, y + 5)), cast=(2, 6, .3))
    for side in (-1, 1):
        art.sheet(Oval(side * half, y, 9, 13), WOOD, rim=(1.4, 1.6), cast=None)
        art.flat(Oval(side * half, y, 3.4, 5), WOOD.shade)


@picture
def chart_2(art):
    """A folded map that stands by itself, with a flag in the place."""
    art.ground_shadow(104, 36, 8)
    panels = ((-104, 0), (-58, 16), (-10, -4), (40, 14), (92, -6))
    for index, ((left, low), (right, lower)) in enumerate(zip(panels, panels[1:])):
        lit = index % 2 == 0
        shape = straight((left, low - 132), (right, lower - 132), (right, lower), (left, low))
        with art.sheet(shape, PAPER if lit else PAPER.turned_away(), rim=(1.6, 2.2), cast=(2, 5, .25)):
            sea = SEA.light if lit else SEA.shade
            art.flat(soft((-130, -40, CUT), (-70, -58), (-26, -30), (30, -44), (70, -70), (130, -60, CUT),
                          (130, 60, CUT), (-130, 60, CUT)), sea)
            for x, y, size in ((-64, -22, .8), (62, -26, 1)):
                with art.at(x, y, scale=size):
                    art.flat(soft((-26, 0), (-12, -15), (10, -12), (28, 2), (8, 14), (-16, 12)), PAPER.light)
                    art.flat(soft((-18, 0), (-9, -10), (8, -8), (20, 2), (6, 9), (-12, 8)),
                             LEAF.light if lit else LEAF.base)
            art.line(soft_line((-84, -90), (-50, -70), (-14, -76), (18, -58), (54, -88)), CORAL.base, 6,
                     dash='9 9')
    art.line(straight_line((56, -88), (60, -176)), KRAFT.shade, 6)
    art.sheet(straight((60, -178), (104, -160), (58, -140)), CORAL, shade=below((40, -158), (120, -160)))
    pin(art, 60, -178, 6)


# ---- What gives something ----

@picture
def tombola(art):
    """A drum of lots between two trestles, with a crank."""
    art.ground_shadow(116, 46, 8)
    trestle(art, 84)
    block(art, WOOD, 40, (-92, -26), (108, -26), (108, -10), (-92, -10))
    drum = Pen(-58, -208).to(58, -208).arc(24, 80, (58, -48)).to(-58, -48).close()
    with art.sheet(drum, CREAM, shade=below((-120, -84), (120, -84))):
        for row, colour in enumerate((CORAL.light, CORAL.base, CORAL.shade)):
            art.flat(card(-90, -192 + row * 54, 180, 27, 0), colour)
    art.sheet(Oval(-58, -128, 24, 80), GOLD, shade=below((-90, -96), (-30, -96)))
    art.sheet(Oval(-59, -128, 16, 64), WOOD, cast=None, rim=(1.4, 2))
    art.sheet(Oval(18, -128, 42), GOLD)
    with art.at(18, 0), art.sheet(Oval(0, -128, 33), GLASS, cast=None):
        for x, y, turn, ramp in ((-18, -106, 20, PINK), (12, -104, -24, TEAL), (-4, -120, 48, GOLD),
                                 (22, -120, 10, VIOLET), (-24, -124, -36, SKY)):
            lot(art, x, y, turn, ramp)
        art.line(Pen(-20, -138).bend((-14, -152), (2, -154)), WHITE, 5)
    art.line(straight_line((88, -128), (116, -128), (116, -96)), KRAFT.shade, 9)
    art.sheet(Oval(118, -90, 12), CORAL, shade=right_of((120, -110), (122, -70)))
    pin(art, 86, -128, 8)
    trestle(art, -66)
    pin(art, -66, -128, 8)
    for x, y, turn, ramp in ((-44, 12, -12, TEAL), (-12, 20, 18, PINK), (52, 14, -30, GOLD)):
        lot(art, x, y, turn, ramp)


def trestle(art, x):
    """Two legs that hold the axle."""
    legs = straight_line((x - 20, 0), (x, -128), (x + 20, 0))
    art.line(legs, KRAFT.shade, 13)
    with art.at(-2, -2):
        art.line(legs, KRAFT.light, 7)


def lot(art, x, y, turn, ramp):
    """A slip of paper, folded once."""
    with art.at(x, y, turn):
        art.sheet(straight((-13, -8), (13, -8), (13, 8), (-13, 8)), ramp, rim=(1.2, 1.5), cast=(1, 2, .25),
                  shade=below((-20, 0), (20, 0)))


@picture(scale=1.06)
def puppet_booth(art):
    """A striped booth where paper plays, two cells by two."""
    art.ground_shadow(196, 92, 14, 14, .55)
    side = straight((106, -336), (168, -362), (168, -20), (106, 40))
    art.sheet(side, CORAL.turned_away())
    art.flat(straight((126, -344), (147, -353), (147, 0), (126, 20)), CREAM.shade)
    # The stage, and who plays.
    art.sheet(straight((-118, -336), (106, -336), (106, 40), (-118, 40)), DUSK, rim=(0, 0))
    art.glow(Oval(-6, -216, 110, 90), (0, '#ffe9a8', .5), (1, '#ffe9a8', 0))
    art.sheet(Oval(44, -274, 22), GOLD, light=left_of((40, -300), (30, -250)))
    art.line(straight_line((-34, -190), (-30, -110)), KRAFT.light, 7)
    with art.at(-36, -204, scale=.92):
        baby_head(art, PLAIN)
    for x, ramp in ((-118, TEAL), (106, TEAL)):
        curtain(art, x, 1 if x < 0 else -1, ramp)
    # The front below it, in stripes.
    with art.sheet(straight((-124, -136), (110, -136), (110, 44), (-124, 44)), CREAM, cast=(2, -4, .3)):
        for x in range(-124, 110, 52):
            art.flat(straight((x, -140), (x + 26, -140), (x + 26, 50), (x, 50)), CORAL.base)
        art.flat(right_of((60, -160), (60, 60)), CORAL.shade, .28)
    block(art, GOLD, 66, (-134, -150), (120, -150), (120, -128), (-134, -128))
    for x in (-96, -8, 82):
        lantern(art, x, -112, .8)
    booth_roof(art)
    for x, ramp in ((-152, PINK), (-84, SKY)):
        stool(art, x, 76, ramp)


def curtain(art, x, side, ramp):
    """A half of the curtain, tied back to its post."""
    art.sheet(soft((x, -336, CUT), (x + 84 * side, -336, CUT), (x + 58 * side, -260), (x + 22 * side, -210),
                   (x + 30 * side, -136, CUT), (x, -136, CUT)), ramp,
              light=left_of((x + 26 * side - 8, -340), (x + 6 * side - 4, -210), (x + 10 * side - 4, -130)))
    art.sheet(card(x - 2 if side > 0 else x - 26, -216, 28, 12, 5), GOLD, rim=(1, 1.4))


def booth_roof(art):
    """A scalloped hem under a pleated gable, with gold points."""
    gold_points(art, -7, -388, (58, 30, 0), 34, 78)
    fan(art, -7, -344, -78, 78, 7, 104, VIOLET)
    hem = []
    for step in range(6):
        x = -136 + step * 43
        hem += [(x, -330, CUT), (x + 10, -308), (x + 33, -308)]
    with art.sheet(soft((-136, -360, CUT), (122, -360, CUT), (122, -330, CUT), *reversed(hem)), CORAL,
                   shade=right_of((70, -380), (74, -290))):
        for step in range(0, 6, 2):
            art.flat(card(-136 + step * 43, -370, 43, 90, 0), CREAM.base)
    pin(art, -7, -344, 10)


def stool(art, x, y, ramp):
    """For who watches."""
    for leg in (-16, 14):
        art.line(straight_line((x + leg, y - 22), (x + leg * 1.2, y)), KRAFT.shade, 7)
    art.sheet(Oval(x, y - 28, 30, 13), ramp, shade=below((x - 50, y - 26), (x, y - 22), (x + 50, y - 30)))


# ---- Music boxes ----

@picture
def music_box_1(art):
    """A round box with a pond in it, where a frog hops from stone to stone."""
    art.ground_shadow(98, 42, 8)
    art.sheet(Oval(26, -158, 78, 62, -24), VIOLET, shade=right_of((50, -230), (70, -160), (40, -90)))
    art.sheet(Oval(22, -154, 62, 48, -24), SKY, cast=None, light=left_of((20, -220), (-10, -150), (-30, -100)))
    drum = (Pen(-88, -74).to(-82, -10).arc(84, 30, (82, -10), clockwise=False).to(88, -74).close())
    with art.sheet(drum, VIOLET, light=left_of((-46, -90), (-44, 40)), shade=right_of((36, -90), (34, 40))):
        for x, y in ((-60, -40), (-30, -18), (0, -32), (30, -12), (58, -36), (-44, -2), (16, 6)):
            art.flat(Oval(x, y, 5), GOLD.light)
    art.sheet(Oval(0, -76, 90, 32), GOLD, cast=None)
    art.sheet(Oval(0, -76, 78, 25), TEAL, cast=None, rim=(0, 3))
    for x, y, rx in ((-46, -74, 19), (2, -64, 22), (48, -78, 18)):
        art.sheet(Oval(x, y, rx, rx * .45), PALE, rim=(1, 1.6))
    frog(art, 2, -68)
    art.line(straight_line((86, -44), (110, -48), (110, -74)), KRAFT.shade, 7)
    art.sheet(Oval(110, -80, 10), CORAL)


def frog(art, x, y):
    """A small green frog on one leg."""
    with art.at(x, y):
        limb(art, LEAF, (4, -16, 13), (12, -6, 9), (0, 0, 12))
        limb(art, LEAF, (-12, -30, 13), (-36, -30, 9), (-44, -44, 8))
        art.sheet(soft((-20, -44), (0, -60), (22, -44), (18, -14), (-2, -8), (-18, -18)), LEAF._replace(
            base=LEAF.light), shade=right_of((8, -70), (10, 0)))
        for side in (-12, 12):
            art.sheet(Oval(side, -60, 10), LEAF._replace(base=LEAF.light), rim=(1, 1.4))
            eye(art, side, -61, 4.4, 6)
        art.line(soft_line((-10, -42), (0, -36), (12, -42)), INK, 3.4)


@picture
def music_box_2(art):
    """An hourglass that turns on a box while its last grains fall."""
    art.ground_shadow(84, 38, 8)
    block(art, CORAL, 26, (-74, -52), (74, -52), (80, 8), (-80, 8))
    art.line(straight_line((-68, -6), (68, -6)), CREAM.base, 3.4, dash='9 8')
    art.sheet(card(-38, -40, 76, 24, 11), GOLD, shade=below((-60, -26), (60, -26)))
    for x, y in ((-26, -32), (-12, -24), (2, -34), (14, -25), (26, -32)):
        art.flat(Oval(x, y, 2.8), GOLD.shade)
    art.sheet(Oval(0, -58, 62, 19), WOOD)
    glass = soft((-44, -190, CUT), (44, -190, CUT), (40, -150), (8, -124), (40, -98), (44, -64, CUT),
                 (-44, -64, CUT), (-40, -98), (-8, -124), (-40, -150))
    with art.sheet(glass, GLASS, shade=right_of((16, -220), (20, -40))):
        art.flat(soft((-44, -158, CUT), (0, -150), (44, -158, CUT), (10, -128), (0, -118), (-10, -128)), GOLD.base)
        art.flat(soft((-50, -60, CUT), (-30, -76), (0, -94), (30, -76), (50, -60, CUT)), GOLD.base)
        art.line(straight_line((0, -124), (0, -84)), GOLD.base, 4)
        art.line(soft_line((-32, -180), (-30, -156), (-18, -142)), WHITE, 5)
    for x in (-52, 52):
        block(art, WOOD, x + 1, (x - 5, -196), (x + 5, -196), (x + 5, -58), (x - 5, -58))
    art.sheet(card(-66, -208, 132, 18, 8), WOOD, shade=right_of((30, -220), (30, -170)))
    gold_points(art, 0, -206, (34, 0), 22, 38)
    art.line(straight_line((78, -22), (102, -26), (102, -52)), KRAFT.shade, 7)
    art.sheet(Oval(102, -58, 10), TEAL)
