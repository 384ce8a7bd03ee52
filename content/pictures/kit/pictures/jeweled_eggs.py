"""Jewelled eggs in golden cups, and the bank that keeps them."""
from kit.colours import CORAL, CREAM, GOLD, INK, PINK, TEAL, VIOLET
from kit.paper import picture
from kit.parts import fan, pin
from kit.pictures.things import star
from kit.pictures.treasure import gems
from kit.shapes import CUT, Oval, above, card, right_of, soft, soft_line, straight

OUTLINE = soft((0, -226), (-46, -186), (-70, -122), (-58, -66), (0, -36), (58, -66), (70, -122),
               (46, -186))
LIT = soft((-10, -220, CUT), (-38, -178), (-50, -122), (-40, -66, CUT), (-96, -56, CUT),
           (-96, -230, CUT))
SHADED = right_of((14, -230), (38, -176), (40, -116), (14, -36))


@picture
def jeweled_egg(art):
    """Closed: a garland of gems round its middle."""
    art.ground_shadow(78, 32, 8)
    with art.sheet(OUTLINE, PINK, LIT, SHADED):
        band(art, -122, 30)
        for x, y in ((-22, -192), (14, -182), (-40, -76), (2, -64), (38, -78)):
            art.flat(Oval(x, y, 7), PINK.rim)
    gems(art, (-44, -108, .3, -10), (0, -97, .38, 0), (44, -108, .3, 10))
    cup(art)


@picture
def jeweled_egg_choice(art):
    """Three shells in one, and a gem for each."""
    art.ground_shadow(78, 32, 8)
    with art.sheet(OUTLINE, TEAL, LIT):
        art.flat(straight((-26, -240), (100, -240), (100, -20), (-14, -20)), CORAL.base)
        art.flat(straight((26, -240), (100, -240), (100, -20), (18, -20)), VIOLET.base)
        for line in (((-26, -240), (-30, -130), (-12, -20)), ((26, -240), (32, -130), (16, -20))):
            art.line(soft_line(*line), GOLD.base, 9)
    for x, y, ramp in ((-46, -122, CORAL), (2, -130, GOLD), (48, -122, TEAL)):
        gem(art, x, y, ramp)
    cup(art)


@picture
def jeweled_egg_mystery(art):
    """Night blue, under a crown, and nobody knows what is in it."""
    art.ground_shadow(78, 32, 8)
    fan(art, 0, -110, -84, 84, 8, 128, GOLD, dip=.84)
    with art.sheet(OUTLINE, VIOLET, LIT, SHADED):
        band(art, -76, 22)
        for x, y, radius in ((-40, -150, 5), (36, -160, 6), (-16, -198, 5), (48, -112, 4)):
            art.flat(Oval(x, y, radius), GOLD.rim)
    with art.at(0, -130, -6, .5):
        star(art)
    cup(art)


@picture
def egg_bank(art):
    """A money box like an egg, with a lock: all that was in the bank."""
    art.ground_shadow(98, 40, 8)
    for side in (-1, 1):
        fan(art, side * 40, -150, side * 78 - 26, side * 78 + 26, 4, 92)
    with art.at(0, 6, scale=1.2):
        with art.sheet(OUTLINE, PINK, LIT, SHADED):
            band(art, -116, 32)
            for x, y in ((-38, -154), (38, -154), (-34, -74), (34, -74)):
                art.flat(Oval(x, y, 8), PINK.rim)
        art.line(soft_line((-18, -188), (18, -188)), INK, 9)
        with art.at(0, -108):
            art.sheet(card(-22, -22, 44, 46, 10), GOLD, shade=right_of((6, -40), (6, 40)))
            art.flat(Oval(0, -4, 6), INK)
            art.flat(straight((-3, -3), (3, -3), (4.5, 13), (-4.5, 13)), INK)
        cup(art)


def band(art, y, height):
    """A ribbon of gold round the shell."""
    top, bottom = y - height / 2, y + height / 2
    ribbon = soft((-90, top - 8, CUT), (-44, top + 4), (0, top + 8), (44, top + 4), (90, top - 8, CUT),
                  (90, bottom - 8, CUT), (44, bottom + 4), (0, bottom + 8), (-44, bottom + 4),
                  (-90, bottom - 8, CUT))
    art.sheet(ribbon, GOLD, shade=right_of((30, y - 50), (30, y + 50)), cast=None)


def gem(art, x, y, ramp):
    """A cut stone."""
    with art.at(x, y):
        art.sheet(straight((-11, -13), (-18, -3), (0, 17), (18, -3), (11, -13)), ramp,
                  light=above((-20, -3), (20, -3)))


def cup(art):
    """The golden cup that it stands in."""
    bowl = soft((-58, -64, CUT), (-30, -50), (0, -46), (30, -50), (58, -64, CUT), (44, -30), (14, -14, CUT),
                (-14, -14, CUT), (-44, -30))
    foot(art, 40)
    with art.sheet(bowl, GOLD, shade=right_of((16, -70), (22, -40), (6, 0))):
        art.line(soft_line((-56, -54), (-30, -39), (0, -35), (30, -39), (56, -54)), CREAM.base, 4)
    pin(art, 0, -24, 5)


def foot(art, width):
    """A round foot."""
    art.sheet(soft((-width * .5, -18, CUT), (width * .5, -18, CUT), (width, 0), (width * .6, 10), (0, 14),
                   (-width * .6, 10), (-width, 0)), GOLD, shade=right_of((width * .3, -30), (width * .3, 30)))
