"""The pillow poppies. All are asleep: in a bud, in a pillow, under a cap, in a hammock, in a bed."""
from kit.colours import CORAL, CREAM, GOLD, INK, LEAF, LIT_LEAF, PINK, SKY, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import gold_points, leaf, limb
from kit.pictures.flowers import ROUND_PETAL, petal
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight

LINEN = Ramp('#ffffff', '#ffffff', '#fff6e4', '#d3dfe6')
TICKING = '#7cc4e4'
CHEEK = '#ff9fba'


@picture
def poppy_1(art):
    """A bud that has nodded off on its stem."""
    art.ground_shadow(74, 31, 8)
    jagged_leaf(art, 24, 2, 88, 66)
    jagged_leaf(art, 20, 2, 108, -74)
    crook(art, 34, 150, -16, 14, x=34)
    nodding_bud(art, -22, -124, 1.08, 12)


def jagged_leaf(art, x, y, length, turn):
    """A leaf cut in steps, as poppies have them."""
    steps = ((.16, .3), (.3, .5), (.36, .3), (.54, .46), (.6, .24), (.78, .3), (.84, .12))
    width = length * .5
    left = [(-share * width, -along * length, CUT) for along, share in steps]
    right = [(share * width, -along * length, CUT) for along, share in steps]
    with art.at(x, y, turn):
        art.sheet(soft((0, 0, CUT), *left, (0, -length, CUT), *reversed(right)),
                  LIT_LEAF if turn < 0 else LEAF, shade=right_of((0, -length * 1.1), (0, 10)))


def crook(art, bow, height, reach, width, x=0):
    """A stem that bends over at its top, and ends to one side, at `reach`."""
    line = Pen(x, 2).curve((x + bow, -height * .6), (x + bow * .8, -height * 1.36), (reach, -height))
    art.line(line, LEAF.shade, width)
    with art.at(-width * .18, -width * .1):
        art.line(line, LEAF.light, width * .34)


def nodding_bud(art, x, y, size, turn=0):
    """A closed bud that hangs from (x, y), asleep; its petals look out below."""
    with art.at(x, y, turn, size):
        art.sheet(soft((-30, 40), (-36, 72), (-20, 84), (-9, 78, CUT), (4, 90), (16, 80, CUT), (30, 80), (36, 64),
                       (30, 40)), CORAL, shade=right_of((8, 20), (14, 100)))
        hood = soft((0, -32), (-34, -18), (-46, 16), (-38, 56, CUT), (-18, 50), (0, 68, CUT), (18, 50),
                    (38, 56, CUT), (46, 16), (34, -18))
        art.sheet(hood, LIT_LEAF, light=left_of((0, -40), (-24, 10), (-22, 90)),
                  shade=right_of((10, -40), (24, 14), (14, 90)))
        face(art, 0, 14, .9)


def face(art, x, y, size):
    """Two closed eyes, a small mouth and warm cheeks."""
    with art.at(x, y, scale=size):
        for side in (-1, 1):
            art.flat(Oval(side * 25, 13, 7, 5), CHEEK, .8)
            art.line(Pen(side * 15 - 9, -1).bend((side * 15, 11), (side * 15 + 9, -1)), INK, 4.4 * size)
        art.line(Pen(-5, 14).bend((0, 19), (5, 14)), INK, 3.4 * size)


def pillow(art, x, y, size, turn=0, asleep=True, width=1):
    """A stuffed pillow in ticking, with a knot at each corner."""
    half, tall = 62 * width, 38
    case = soft((-half, -tall, CUT), (-half * .5, -tall * 1.12), (half * .5, -tall * 1.12), (half, -tall, CUT),
                (half * 1.02, -tall * .4), (half * 1.02, tall * .4), (half, tall, CUT), (half * .5, tall * 1.16),
                (-half * .5, tall * 1.16), (-half, tall, CUT), (-half * 1.02, tall * .4), (-half * 1.02, -tall * .4))
    with art.at(x, y, turn, size):
        for side_x in (-1, 1):
            for side_y in (-1, 1):
                with art.at(side_x * half, side_y * tall, side_x * side_y * 45 + 90 - 90 * side_y):
                    art.sheet(soft((0, 6), (-11, -12), (0, -9), (11, -12)), GOLD, rim=(1.2, 1.4))
        with art.sheet(case, LINEN, shade=soft((-80, 34), (0, 28), (34, 10), (42, -60, CUT), (90, -60, CUT),
                                               (90, 80, CUT), (-80, 80, CUT))):
            for stripe in (-.78, .78) if asleep else (-.78, -.26, .26, .78):
                art.line(soft_line((stripe * half, -60), (stripe * half * 1.08, 0), (stripe * half, 60)),
                         TICKING, 4 * size)
                art.line(soft_line((stripe * half * .84, -60), (stripe * half * .9, 0), (stripe * half * .84, 60)),
                         TICKING, 2 * size)
        if asleep:
            face(art, 0, 0, .94)


def petals(art, x, y, size, ramp=CORAL, turn=0):
    """Four wide petals, two behind two."""
    for angle, card in ((45, ramp.turned_away()), (-135, ramp), (135, ramp.turned_away()), (-45, ramp)):
        with art.at(x, y, angle + turn, size):
            art.sheet(petal(ROUND_PETAL, 122, 100), card,
                      light=left_of((-30, -120), (-26, -60), (-8, 0)) if card is ramp else None)


@picture
def poppy_2(art):
    """A pillow between four petals, and a bud beside it."""
    art.ground_shadow(74, 31, 8)
    jagged_leaf(art, 4, 2, 92, 74)
    jagged_leaf(art, 0, 2, 96, -66)
    crook(art, 20, 62, 74, 8)
    nodding_bud(art, 76, -42, .46, -8)
    limb(art, LEAF, (0, 0, 13), (-8, -60, 12), (-6, -120, 11))
    petals(art, -6, -146, .92)
    pillow(art, -6, -144, 1.02, -6)


@picture
def poppy_3(art):
    """A poppy in a nightcap, over a small pillow."""
    art.ground_shadow(86, 36, 8)
    jagged_leaf(art, 4, 2, 104, 70)
    jagged_leaf(art, 0, 2, 104, -72)
    limb(art, LEAF, (0, 0, 15), (8, -60, 13), (0, -140, 12))
    petals(art, -4, -146, .86, turn=20)
    pillow(art, -4, -148, .98, 6)
    nightcap(art, -2, -188, 1)
    limb(art, LEAF, (0, 0, 10), (-44, -30, 9), (-60, -50, 8))
    petals(art, -64, -48, .36)
    pillow(art, -64, -48, .4, -8)


def nightcap(art, x, y, size, turn=6):
    """A long striped cap that hangs down to the right, with a tassel."""
    cap = soft((-58, 8, CUT), (-46, -34), (-8, -74), (44, -78), (82, -44), (94, 10, CUT), (70, -10),
               (58, -14), (54, 2, CUT), (0, 14))
    with art.at(x, y, turn, size):
        with art.sheet(cap, SKY, light=left_of((30, -110), (-20, -50), (-36, 30)),
                       shade=right_of((40, -100), (54, -40), (30, 30))):
            for start, pull, end in (((-60, -44), (-10, -30), (10, -100)), ((-20, 20), (24, -30), (44, -100)),
                                     ((40, 10), (56, -30), (100, -60)), ((60, 0), (80, -14), (110, -16))):
                art.line(Pen(*start).bend(pull, end), CREAM.base, 9 * size)
        art.sheet(Oval(96, 16, 13), CREAM, shade=right_of((100, -10), (98, 40)))
        art.sheet(soft((-64, 0), (0, 8), (58, -6), (62, 10), (0, 26), (-64, 18)), CREAM,
                  shade=right_of((20, -20), (20, 40)))


@picture
def poppy_4(art):
    """Two poppies have grown apart, to hold a hammock for a third."""
    art.ground_shadow(112, 44, 8)
    for side in (-1, 1):
        jagged_leaf(art, side * 70, 4, 62, side * 74)
        jagged_leaf(art, side * 62, 4, 60, -side * 62)
        limb(art, LEAF, (side * 66, 2, 17), (side * 92, -70, 14), (side * 94, -170, 12))
    petals(art, 0, -104, .66, turn=10)
    pillow(art, 0, -106, .84, -5)
    nightcap(art, -2, -138, .8, 0)
    cloth = soft((-104, -164, CUT), (-66, -104), (0, -76), (66, -104), (104, -164, CUT), (84, -78), (40, -36),
                 (0, -28), (-40, -36), (-84, -78))
    with art.sheet(cloth, GOLD, cast=(2, 6, .3), light=left_of((-50, -180), (-62, -80), (-30, 0)),
                   shade=right_of((50, -180), (50, -80), (20, 0))):
        for drop in (30, 62):
            art.line(Pen(-110, -178 + drop).bend((0, -20 + drop * .6), (110, -178 + drop)), CREAM.base, 8)
    for x, y, turn in ((-94, -186, -12), (94, -190, 14)):
        petals(art, x, y, .5, turn=turn)
        art.sheet(Oval(x, y, 14, 13), GOLD, shade=below((x - 20, y + 4), (x, y + 7), (x + 20, y - 6)))


@picture(scale=.94)
def poppy_5(art):
    """A bed of poppies: two stems hold a bloom as its roof."""
    art.ground_shadow(118, 50, 8)
    gold_points(art, 0, -240, (66, 40, 14), 44, 82)
    board = soft((-80, -50, CUT), (-82, -130), (-44, -156), (0, -164), (44, -156), (82, -130), (80, -50, CUT))
    art.sheet(board, VIOLET, light=left_of((-30, -180), (-40, -50)), shade=right_of((30, -180), (40, -50)))
    pillow(art, 0, -108, 1.12, 0)
    nightcap(art, -2, -150, 1, 2)
    quilt = soft((-86, -66, CUT), (-40, -76), (40, -76), (86, -66, CUT), (92, -20), (86, 8, CUT), (0, 26),
                 (-86, 8, CUT), (-92, -20))
    with art.sheet(quilt, CREAM, cast=(2, 6, .3)):
        quilted(art)
    for side in (-1, 1):
        limb(art, LEAF, (side * 98, 2, 19), (side * 100, -100, 15), (side * 94, -226, 13))
        jagged_leaf(art, side * 100, 4, 50, side * 72)
    roof(art, -286, 118)


def roof(art, y, half):
    """A great bloom that hangs over everything like a parasol."""
    behind = soft((0, 10, CUT), (-half * .5, 16), (-half * .9, 48), (-half, 90), (-half * .6, 84), (0, 62), (half * .6, 84),
                  (half, 90), (half * .9, 48), (half * .5, 16))
    side = soft((0, 4, CUT), (-half * .5, 16), (-half * .92, 56), (-half * .96, 96), (-half * .62, 106),
                (-half * .3, 84), (-half * .1, 40))
    front = soft((0, 0, CUT), (-half * .3, 26), (-half * .42, 78), (-half * .26, 108), (half * .2, 110), (half * .42, 82),
                 (half * .3, 28))
    with art.at(0, y):
        art.sheet(behind, CORAL.turned_away(), cast=(2, 8, .3))
        art.sheet(side, CORAL, light=above((-half * 1.2, 60), (-half * .7, 40), (0, 0)))
        art.sheet(Pen(0, 4).curve((half * .5, 6), (half * .92, 30), (half * .96, 96)).bend((half * .8, 116), (half * .6, 106))
                  .bend((half * .2, 90), (0, 4)).close(), CORAL.turned_away())
        art.sheet(front, CORAL, light=left_of((0, -10), (-half * .2, 50), (-half * .1, 120)),
                  shade=right_of((0, -10), (half * .24, 60), (half * .14, 120)))
        art.sheet(soft((-26, 6), (-12, -12), (0, -26), (12, -12), (26, 6), (0, 14)), LIT_LEAF,
                  shade=right_of((4, -30), (8, 20)))


def quilted(art):
    """Patches of a quilt, each a little darker to the right."""
    cards = CORAL, CREAM, SKY, GOLD, PINK
    for row in range(3):
        for column in range(5):
            card = cards[(column * 2 + row * 3) % 5]
            left, top = -92 + column * 37, -86 + row * 36
            sag = (1 - abs(column - 2) / 2) * 8, (1 - abs(column - 1) / 2) * 8
            colour = card.shade if column > 3 else card.light if column < 1 else card.base
            art.flat(straight((left, top + sag[0]), (left + 37, top + sag[1]), (left + 37, top + 36 + sag[1]),
                              (left, top + 36 + sag[0])), colour)
    for y in (-50, -14):
        art.line(soft_line((-94, y - 4), (0, y + 8), (94, y - 4)), WHITE, 3, dash='8 8')
