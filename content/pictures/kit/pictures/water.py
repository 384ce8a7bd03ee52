"""The fen round the board: sheets of water, shores, and what grows on them."""
from kit.colours import CORAL, KRAFT, Ramp
from kit.fen import lily, lily_pad, paper_boat, reeds, ripple
from kit.paper import picture
from kit.parts import eye
from kit.shapes import CUT, Oval, below, card, soft, soft_line

WIDE = 1600                         # of a sheet of water; the next one joins at its side
SHEET = {'frame': (0, -50, WIDE, 120), 'stretch': (0, 110, 0, 0)}
MOSS = Ramp('#d0f2ae', '#a4da83', '#84c777', '#5aa573')
EARTH = Ramp(KRAFT.rim, KRAFT.light, KRAFT.base, KRAFT.shade)
WING = Ramp('#ffffff', '#eefbfa', '#d9f4f3', '#b5dcdf')
WET_EARTH = Ramp('#c99a6c', KRAFT.shade, '#8a6150', '#6b4c48')


@picture(frame=(0, 0, 64, 64), stretch=(8, 8, 8, 8))
def water(art):
    """Open water, behind everything."""
    art.flat(card(0, 0, 64, 64, 0), '#21909a')


@picture(**SHEET)
def water_far(art):
    """The farthest sheet of water."""
    wave(art, '#1b828d', '#49b3b5', (260, -34), (560, 20), (900, 38), (1240, 6))


@picture(**SHEET)
def water_middle(art):
    """The middle sheet."""
    wave(art, '#17737f', '#37a0a6', (200, 34), (520, 30), (820, -26), (1200, -36))


@picture(**SHEET)
def water_near(art):
    """The nearest, darkest sheet."""
    wave(art, '#136471', '#2b8c93', (300, -24), (700, 34), (980, 38), (1300, -20))


def wave(art, colour, rim, *shore):
    """A sheet of water below a shore line that begins again where it ends."""
    (first_x, first_y), (last_x, last_y) = shore[0], shore[-1]
    before, after = (last_x - WIDE, last_y), (first_x + WIDE, first_y)
    sheet = soft((*before, CUT), (0, 0), *shore, (WIDE, 0), (*after, CUT),
                 (after[0], 300, CUT), (before[0], 300, CUT))
    art.sheet(sheet, Ramp(rim, colour, colour, colour), cast=(0, -5, .16))


@picture
def ripples(art):
    """Two rings on the water."""
    ripple(art, 0, 0, 80, .5)
    ripple(art, 0, 0, 48, .6)


@picture
def boat(art):
    """A paper boat that nobody steers."""
    paper_boat(art, 0, 0, 1)


@picture
def lily_pad_1(art):
    """A small leaf."""
    lily_pad(art, 0, 0, 52, 40)


@picture
def lily_pad_2(art):
    """Two leaves that touch."""
    lily_pad(art, 34, -22, 44, 320)
    lily_pad(art, -26, 8, 62, 30)


@picture
def lily_pad_pink(art):
    """A leaf with a pink lily."""
    lily_pad(art, 0, 0, 84, 200)
    lily(art, -8, 0, 84)


@picture
def reeds_1(art):
    """A tall clump with three maces."""
    ripple(art, 0, 4, 62, .4)
    reeds(art, 0, 0, 1.6, (150, -14), (190, 18), (120, 46))


@picture
def reeds_2(art):
    """A lower clump with two."""
    ripple(art, 0, 4, 54, .4)
    reeds(art, 0, 0, 1.2, (150, 10), (120, -30))


def bank(art, *edge):
    """Moss on two layers of earth, with a line of foam round them."""
    middle_y = sum(y for _, y in edge) / len(edge)
    for down, growth, ramp in ((34, 1.1, None), (26, 1.02, WET_EARTH), (13, 1.04, EARTH),
                               (0, 1, MOSS)):
        layer = soft(*((x * growth, middle_y + (y - middle_y) * growth + down) for x, y in edge))
        if ramp:
            art.sheet(layer, ramp, cast=(3, 6, .3))
        else:
            art.line(layer, '#a5e6dc', 3, .5)


@picture
def dragonfly(art):
    """It looks after the lilies, and looks left."""
    for turn, length in ((44, 62), (74, 54)):
        with art.at(-4, -4, turn):
            art.sheet(soft((0, 0, CUT), (-11, -length * .6), (-3, -length, CUT), (9, -length * .7)), WING, rim=(1.2, 1.6))
    art.sheet(soft((-16, -4), (6, -9), (66, -2, CUT), (66, 4, CUT), (6, 8), (-16, 5)), CORAL, shade=below((-20, 2), (70, 2)), rim=(1.2, 1.6))
    for x in (18, 34, 50):
        art.line(soft_line((x, -6), (x - 2, 0), (x - 2, 6)), CORAL.shade, 2.4)
    for turn, length in ((10, 58), (-24, 50)):
        with art.at(-2, -4, turn):
            art.sheet(soft((0, 0, CUT), (-12, -length * .6), (-2, -length, CUT), (10, -length * .7)), WING, rim=(1.2, 1.6))
    art.sheet(Oval(-22, 0, 13, 12), CORAL, rim=(1.2, 1.6))
    eye(art, -27, -3, 4.6, 6)
