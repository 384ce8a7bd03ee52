"""Eggs by the box, nests by the pair, and a nest that doesn't tell what is in it."""
from kit.breeds import BREEDS
from kit.breeds.ornaments import woolly
from kit.colours import CORAL, CREAM, GOLD, KRAFT, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import pin
from kit.pictures.nests import nest_1, nest_1_front, nest_egg
from kit.pictures.eggs import shell
from kit.pictures.things import ribbon
from kit.series import series
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight

PLANK = Ramp('#ffeccb', '#f3cd97', '#e0b177', '#ab7656')
PLAIN_SHELL = Ramp(WHITE, '#fffaf0', '#fbeedb', '#dcc3ae')


def egg_box(art, breed, card):
    """A carton of moulded card, its lid thrown back, with two rows of two eggs."""
    art.ground_shadow(124, 48, 8, 2)
    lid = soft((-104, -62, CUT), (-116, -128), (-92, -160), (-60, -156), (-42, -138, CUT), (-30, -166), (0, -178),
               (30, -166), (42, -138, CUT), (60, -156), (92, -160), (116, -128), (104, -62, CUT))
    with art.sheet(lid, card.turned_away()):
        for x in (-42, 42):
            art.line(soft_line((x, -138), (x * 1.1, -100), (x * 1.2, -60)), card.base, 5, .7)
    art.sheet(Oval(0, -62, 104, 30), card.turned_away(), cast=None)
    for x, y, size in ((-27, -34, .56), (27, -34, .56), (-68, -6, .56), (68, -6, .56)):
        with art.at(x, y, x * .08, size):
            shell(art, breed)
    tray = soft((-112, -62, CUT), (-80, -42), (-52, -36), (-24, -42), (0, -58, CUT), (24, -42), (52, -36), (80, -42),
                (112, -62, CUT), (100, -6), (84, 14), (52, 20), (16, 12, CUT), (0, 2), (-16, 12, CUT), (-52, 20),
                (-84, 14), (-100, -6))
    with art.sheet(tray, card, light=left_of((-76, -80), (-80, -20), (-60, 40)),
                   shade=right_of((60, -80), (72, -20), (50, 40))):
        art.line(soft_line((-104, -22), (-52, -10), (0, -20), (52, -10), (104, -22)), CREAM.base, 4, dash='10 9')
    with art.at(0, -14, scale=.9):
        breed.token(art)


def bunk_bed(art, breed, card):
    """Two nests, one over the other, with a ladder for whoever hatches upstairs."""
    art.ground_shadow(116, 44, 8, 2)
    for x in (-78, 86):
        post(art, x, -30, 236)
    for y in (-10, -136):
        with art.at(0, y, scale=.78):
            art.sheet(Oval(0, -30, 110, 36), card.turned_away(), cast=None)
            for x, up in ((0, -40), (-44, -28), (44, -28)):
                with art.at(x, up):
                    nest_egg(art, breed)
            nest_1_front(art)
        board = straight((-104, y - 14), (104, y - 14), (104, y + 12), (-104, y + 12))
        with art.sheet(board, card, light=above((-120, y - 6), (120, y - 6)),
                       shade=right_of((70, y - 30), (70, y + 30))):
            art.line(Pen(-94, y + 2).to(94, y + 2), CREAM.base, 3.4, dash='10 9')
    for x in (-104, 106):
        post(art, x, 6, 240)
    ladder(art, 62)


def post(art, x, y, height):
    """A bedpost with a gold knob."""
    art.sheet(straight((x - 8, y), (x - 8, y - height), (x + 8, y - height), (x + 8, y)), PLANK,
              shade=right_of((x + 1, y - height - 9), (x + 1, y + 9)))
    art.sheet(Oval(x, y - height - 8, 12), GOLD, shade=right_of((x + 4, y - height - 30), (x + 4, y - height + 20)))


def ladder(art, x):
    """Four rungs between two rails."""
    with art.at(x, 14, 5):
        for rung in range(4):
            art.line(Pen(-15, -26 - rung * 32).to(15, -28 - rung * 32), PLANK.shade, 8)
            art.line(Pen(-15, -28 - rung * 32).to(15, -30 - rung * 32), PLANK.light, 5)
        for side in (-17, 17):
            art.sheet(straight((side - 5, 0), (side - 5, -154), (side + 5, -154), (side + 5, 0)), PLANK,
                      shade=right_of((side + 1, -170), (side + 1, 9)))


for kind, colour in (('flower', PINK), ('stone', VIOLET), ('water', SKY), ('star', GOLD)):
    series(egg_box, {f'egg_box_{kind}': (BREEDS[kind], colour)})
    series(bunk_bed, {f'bunk_bed_{kind}': (BREEDS[kind], colour)}, scale=1.12)


@picture
def surprise_nest(art):
    """Three eggs that have pulled their hats down."""
    nest_1(art)
    for x, y, wool, turn in ((2, -42, TEAL, 3), (-48, -26, CORAL, -9), (50, -26, GOLD, 11)):
        with art.at(x, y, turn):
            hidden_egg(art, wool)
    nest_1_front(art)
    with art.at(0, 2, scale=.9):
        ribbon(art)


def hidden_egg(art, wool):
    """An egg under a knitted hat with a bobble."""
    art.sheet(soft((0, -92), (-22, -76), (-32, -46), (-27, -18), (0, -6), (27, -18), (32, -46), (22, -76)), PLAIN_SHELL,
              shade=right_of((10, -100), (18, -50), (6, 0)))
    with art.at(2, -122):
        art.sheet(woolly(14, 8), CREAM, shade=right_of((3, -20), (6, 0), (-4, 20)))
    cap = soft((-36, -46, CUT), (-30, -84), (0, -112), (30, -84), (36, -46, CUT), (0, -36))
    with art.sheet(cap, wool, light=left_of((-6, -120), (-16, -80), (-18, -30)),
                   shade=right_of((8, -120), (18, -80), (18, -30))):
        for y in (-88, -70):
            art.line(soft_line((-34, y), (-12, y + 7), (12, y + 7), (34, y)), CREAM.base, 3.4, dash='5 6')
    band = soft((-40, -50), (0, -40), (40, -50), (41, -36), (30, -30), (0, -24), (-30, -30), (-41, -36))
    art.sheet(band, CREAM, shade=below((-50, -34), (0, -26), (50, -36)))
