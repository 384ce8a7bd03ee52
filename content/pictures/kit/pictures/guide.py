"""The guide's face, one picture a mood, all in the same frame: an otter with a paper hat."""
from contextlib import contextmanager

from kit.colours import CORAL, CREAM, INK, SKY, TEAL, Ramp
from kit.breeds.ornaments import paper_star
from kit.paper import picture
from kit.parts import eye, limb, pin
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight

FRAME = (-136, -194, 272, 316)
FUR = Ramp('#ffe2bd', '#d79a6c', '#bd7c53', '#86533f')
INNER_EAR = '#f4a48c'
MOUTH_INK = '#5b2f35'
MOUTH = Ramp(MOUTH_INK, MOUTH_INK, '#7a3440', MOUTH_INK)
EYES = ((-45, -10), (37, -10))


@picture(frame=FRAME)
def normal(art):
    """Listening."""
    with head(art):
        open_eyes(art)
        brows(art, (-14, -4), (0, -8), (13, -4))
        smile(art)


@picture(frame=FRAME)
def eyelids(art):
    """Laid over the normal face for a blink."""
    for x, y in EYES:
        lid = Oval(x, y, 16, 20)
        art.flat(lid, FUR.base)
        art.line(soft_line((x - 14, y + 6), (x, y + 12), (x + 14, y + 6)), MOUTH_INK, 5)


@picture(frame=FRAME)
def happy(art):
    """Eyes shut with joy."""
    with head(art, tilt=-5):
        for x, y in EYES:
            art.line(Pen(x - 16, y + 6).bend((x, y - 22), (x + 16, y + 6)), INK, 7)
        brows(art, (-14, -8), (0, -14), (13, -8))
        laugh(art, 1)


@picture(frame=FRAME)
def excited(art):
    """Both paws in the air."""
    with head(art, hat=-8):
        open_eyes(art, 1.12)
        brows(art, (-14, -12), (0, -18), (13, -12))
        laugh(art, 1.25)
    for side, ramp in ((-1, FUR), (1, FUR.turned_away())):
        limb(art, ramp, (side * 62, 104, 22), (side * 92, 100, 26), (side * 106, 78, 29))
        paw(art, side * 109, 58, side * 20)


@picture(frame=FRAME)
def worried(art):
    """Biting its paws."""
    with head(art, tilt=4):
        open_eyes(art, .92)
        brows(art, (-16, 3), (0, -5), (13, -12))
        wave = Pen(-28, 50).bend((-20, 38), (-12, 48)).bend((-4, 58), (4, 48))
        wave.bend((12, 38), (20, 50))
        art.line(wave, MOUTH_INK, 5)
        drop(art, 84, -54)
    paw(art, -34, 80, 24)
    paw(art, 26, 80, -24)


@picture(frame=FRAME)
def surprised(art):
    """The hat jumps."""
    with head(art, hat=-24):
        for x, y in EYES:
            art.sheet(Oval(x, y - 4, 24, 27), CREAM, cast=(1.5, 2.5, .2))
        open_eyes(art, .8)
        brows(art, (-14, -14), (0, -21), (13, -14))
        art.sheet(Oval(-4, 52, 11, 14), MOUTH, cast=None)


@picture(frame=FRAME)
def impressed(art):
    """Stars in its eyes."""
    with head(art, tilt=-3):
        for x, y in EYES:
            art.flat(Oval(x, y, 23, 25), INK)
            paper_star(art, x, y, 20)
        brows(art, (-14, -8), (0, -14), (13, -8))
        laugh(art, .8)


@picture(frame=FRAME)
def sad(art):
    """A tear, and a drooping hat."""
    with head(art, tilt=6, hat=6):
        open_eyes(art, .95)
        for (x, y), lid in zip(EYES, (((-70, -14), (-20, -28)), ((10, -28), (60, -14)))):
            with art.cut_to(Oval(x, y, 17, 21)):
                art.flat(above(*lid), FUR.base)
        brows(art, (-17, 6), (0, -3), (13, -12))
        art.line(Pen(-24, 56).bend((-4, 36), (16, 56)), MOUTH_INK, 5)
        drop(art, -58, 20, .8)


@contextmanager
def head(art, tilt=0, hat=0):
    """Shoulders, skull and muzzle; then what is drawn inside; then the hat, perhaps raised."""
    shoulders(art)
    with art.at(0, 0, tilt):
        for x, ramp in ((-94, FUR), (92, FUR.turned_away())):
            art.sheet(Oval(x, -36, 18), ramp)
            art.flat(Oval(x * .98, -34, 9), INNER_EAR)
        skull = soft((0, -86), (-64, -74), (-100, -24), (-104, 24), (-68, 64), (0, 76), (68, 64),
                     (104, 24), (100, -24), (64, -74))
        art.sheet(skull, FUR, light=left_of((-20, -110), (-62, -50), (-76, 10), (-60, 90)),
                  shade=right_of((50, -110), (76, -40), (70, 20), (36, 90)))
        muzzle = soft((-4, 10), (-34, 4), (-66, 22), (-60, 54), (-30, 70), (-4, 73), (22, 70),
                      (52, 54), (58, 22), (26, 4))
        art.sheet(muzzle, CREAM, shade=below((-80, 52), (-4, 64), (30, 56), (70, 20)),
                  cast=(1.5, 2.5, .2))
        for side in (-1, 1):
            for y, end in ((30, 22), (40, 44)):
                with art.at(-4, 0):
                    whisker = Pen(side * 44, y).bend((side * 84, end), (side * 122, end + 8))
                    art.line(whisker, CREAM.base, 3)
                    art.flat(Oval(side * 44, y, 3), FUR.light)
        nose = soft((-24, 10), (-4, 4), (16, 10), (8, 24), (-4, 29), (-16, 24))
        art.sheet(nose, Ramp('#9fd0d0', INK, INK, INK), rim=(1.4, 2.2), cast=None)
        for x in (-80, 74):
            art.flat(Oval(x, 14, 13, 8), INNER_EAR, .8)
        yield
        paper_hat(art, 6, -88 + hat, 5)


def shoulders(art):
    """A narrow chest with a neckerchief."""
    chest = soft((-44, 60), (-74, 92), (-80, 114, CUT), (80, 114, CUT), (74, 92), (44, 60))
    art.sheet(chest, FUR, shade=right_of((20, 40), (34, 130)))
    scarf = soft((-58, 66), (0, 88), (58, 66), (56, 88), (20, 100), (0, 114, CUT), (-20, 100),
                 (-56, 88))
    art.sheet(scarf, CORAL, shade=right_of((8, 50), (14, 130)))
    pin(art, 0, 98, 6)


def paper_hat(art, x, y, turn):
    """A folded sheet with a teal stripe."""
    with art.at(x, y, turn):
        art.sheet(straight((-4, -74), (62, 6), (-66, 6)), CREAM,
                  shade=right_of((-4, -80), (4, 10)))
        brim = straight((-88, -24), (-62, 24), (62, 24), (86, -28), (0, -2))
        with art.sheet(brim, CREAM, shade=right_of((0, -40), (4, 40))):
            art.line(Pen(-80, 13).to(80, 13), TEAL.base, 7)


def open_eyes(art, size=1):
    """Two big eyes."""
    for x, y in EYES:
        eye(art, x, y, 15 * size, 19 * size)


def brows(art, outer, middle, inner):
    """Two brows, mirrored, measured from 28 above the middle of each eye."""
    for (x, y), side in zip(EYES, (1, -1)):
        points = [(x + dx * side, y - 28 + dy) for dx, dy in (outer, middle, inner)]
        art.line(soft_line(*points), FUR.shade, 7)


def smile(art):
    """Two small bows under the nose."""
    art.line(Pen(-32, 42).bend((-20, 60), (-4, 42)).bend((12, 60), (24, 42)), MOUTH_INK, 5)


def laugh(art, size):
    """An open mouth with a tongue."""
    with art.at(-4, 38, scale=size):
        with art.sheet(soft((-26, 0, CUT), (0, 5), (26, 0, CUT), (16, 22), (0, 28), (-16, 22)),
                       MOUTH, cast=None):
            art.flat(Oval(0, 27, 14, 10), CORAL.light)


def paw(art, x, y, turn):
    """A round paw with three fingers."""
    with art.at(x, y, turn):
        art.sheet(soft((-15, 30), (-19, 4), (-19, -12), (-11, -19), (-5, -11, CUT), (0, -23),
                       (6, -11, CUT), (13, -19), (20, -10), (19, 6), (15, 30)), FUR,
                  shade=right_of((8, -40), (10, 60)))


def drop(art, x, y, size=1):
    """A drop of sweat, or a tear."""
    with art.at(x, y, scale=size):
        art.sheet(soft((0, -22, CUT), (-12, 2), (0, 16), (12, 2)), SKY,
                  shade=right_of((3, -30), (3, 20)))
