"""Eggs in their nests."""
from kit.breeds import each_breed
from kit.colours import KRAFT, Ramp
from kit.paper import picture
from kit.shapes import CUT, Oval, Pen, right_of, soft

NEST_INSIDE = Ramp(KRAFT.light, KRAFT.base, '#7d5647', '#5c4746')


@each_breed('egg_{}', detail=2)
def egg_in_nest(art, breed):
    """An egg in a nest of paper shreds, and a sign of its breed beside it."""
    art.ground_shadow(94, 40, 8, -2)
    art.sheet(Oval(0, -30, 84, 34), NEST_INSIDE, cast=None)
    shell(art, breed)
    nest(art)
    with art.at(52, 0):
        breed.token(art)


def shell(art, breed):
    """A whole egg."""
    outline = soft((0, -196), (-42, -160), (-64, -100), (-54, -46), (0, -22), (54, -46),
                   (64, -100), (42, -160))
    light = soft((-10, -190, CUT), (-34, -150), (-46, -100), (-36, -50, CUT), (-90, -40, CUT),
                 (-90, -200, CUT))
    shade = right_of((14, -200), (34, -150), (36, -90), (14, -20))
    with art.sheet(outline, breed.shell, light, shade):
        breed.shell_marks(art)


def nest(art):
    """A torn kraft rim with shreds woven through it, and two loose ends."""
    rim = soft((-90, -34, CUT), (-70, -46, CUT), (-66, -30, CUT), (-46, -42, CUT), (-38, -24, CUT),
               (-16, -38, CUT), (-6, -20, CUT), (16, -38, CUT), (26, -22, CUT), (46, -42, CUT),
               (56, -26, CUT), (74, -46, CUT), (90, -32, CUT), (74, -4), (30, 10), (-30, 10),
               (-74, -4))
    shreds = (
        ((-78, -22), (-40, 8), (4, -4), KRAFT.light),
        ((-60, -4), (-20, -26), (26, -10), KRAFT.shade),
        ((-30, 4), (20, -20), (74, -24), KRAFT.light),
        ((10, 6), (50, 0), (80, -16), NEST_INSIDE.base),
        ((-84, -30), (-60, -10), (-40, 4), KRAFT.shade),
    )
    with art.sheet(rim, KRAFT, shade=right_of((14, -60), (30, -10), (10, 20))):
        for start, pull, end, colour in shreds:
            art.line(Pen(*start).bend(pull, end), colour, 3.6)
    for start, pull, end in (((-84, -26), (-96, -30), (-98, -40)),
                             ((84, -24), (98, -26), (100, -36))):
        art.line(Pen(*start).bend(pull, end), KRAFT.shade, 5)
        art.line(Pen(*start).bend(pull, end), KRAFT.light, 3)
