"""Dragons that are still small."""
from kit.breeds import PLAIN, each_breed
from kit.paper import picture
from kit.parts import lantern, limb, pin
from kit.pictures.dragons import face, jaw
from kit.pictures.eggs import shell
from kit.shapes import CUT, Pen, above, below, right_of, soft


@picture(detail=2)
def dragon_baby(art):
    """Big head, big eye, and half of its shell still on."""
    baby(art, PLAIN)


@each_breed('dragon_{}_baby', detail=2)
def baby(art, breed):
    """Sits, with half of its shell still on."""
    art.ground_shadow(82, 34, 8, -2)
    baby_tail(art, breed)
    baby_body(art, breed)
    breed.baby_wing(art)
    pin(art, 24, -76, 6)
    with art.at(-6, -128, scale=1.1):
        breed.baby_buds(art)
        baby_head(art, breed)
    with art.at(-5, -174):
        shell_cap(art, breed)


def baby_body(art, breed):
    """Trunk, belly, two short feet and an arm."""
    trunk = soft((-20, -110), (-46, -80), (-50, -36), (-30, -6), (24, -4), (50, -30), (42, -74),
                 (16, -110))
    belly = soft((-24, -104), (-46, -78), (-50, -38), (-34, -12), (-8, -14), (-2, -50), (-8, -100))
    with art.sheet(trunk, breed.skin, shade=right_of((4, -120), (22, -70), (30, -30), (0, 0))):
        with art.at(0, 0, scale=.56):
            breed.coat(art)
    with art.sheet(belly, breed.belly, cast=(2, 2, .2)):
        for y in (-62, -42):
            art.line(Pen(-60, y).bend((-30, y + 7), (4, y - 3)), breed.fold, 2.6 * breed.fold_width)
    with art.at(-36, -10):
        art.sheet(soft((-20, -8), (0, -17), (20, -6), (18, 8), (-18, 9)), breed.skin)
    with art.at(8, -8):
        art.sheet(soft((-24, -8), (0, -19), (24, -10), (24, 8), (-22, 9)), breed.skin,
                  shade=right_of((18, -22), (12, 2), (0, 16)))
    breed.shoes(art, (-38, -10, .8), (6, -8, .95))
    limb(art, breed.skin, (-24, -50, 15), (-10, -58, 16), (2, -74, 17))
    with art.at(0, 4, scale=.62):
        breed.belt(art)


def baby_head(art, breed):
    """Round forehead, short snout, no brow."""
    skull = soft((47, 6), (43, -30), (14, -53), (-24, -50), (-46, -28), (-56, -16), (-66, -8),
                 (-69, 7), (-56, 15), (-38, 12), (-20, 18), (-4, 27), (12, 38), (34, 32))
    jaw(art, breed, (-60, 4), (-61, 24), (-42, 40), (-4, 44), (30, 36), (34, 0), (-20, -6))
    art.sheet(skull, breed.skin,
              light=above((-90, 6), (-60, -2), (-46, -12), (-30, -32), (0, -40), (20, -70)),
              shade=right_of((30, -50), (31, -4), (20, 20), (-6, 32, CUT), (0, 54)))
    face(art, breed, 4, smile=((-7, 25), (5, 19), (10, 7)), cheek=(6, 6), nose=(-58, -1),
         pupil=(-20, -6, 11.5, 15.5))


def shell_cap(art, breed):
    """The upper half of the egg, worn as a hat."""
    shell = soft((-46, 12, CUT), (-40, -16), (-8, -36), (28, -26), (46, 8, CUT), (28, -2, CUT),
                 (16, 14, CUT), (0, 2, CUT), (-15, 17, CUT), (-28, 5, CUT))
    with art.sheet(shell, breed.shell, shade=right_of((10, -40), (20, -10), (12, 20))):
        breed.cap_marks(art)


def baby_tail(art, breed):
    """With the first, small lantern."""
    breed.tail(art, (16, -20, 36), (56, -10, 26), (84, -16, 16), (88, -34, 9))
    lantern(art, 88, -52, .8)


@each_breed('dragon_{}_child', detail=2)
def child(art, breed):
    """Off on an adventure, one paw up and the lantern high."""
    art.ground_shadow(100, 38, 8, -2)
    child_tail(art, breed)
    limb(art, breed.far, (-36, -58, 28), (-66, -42, 23), (-84, -22, 24))
    limb(art, breed.far, (44, -44, 34), (26, -22, 26), (14, -8, 26))
    child_body(art, breed)
    breed.wing(art, 14, -88, 10, 84, 4, 112, end_radius=80)
    pin(art, 14, -88, 7)
    with art.at(-38, -140, scale=1.08):
        with art.at(6, 2, scale=.94):
            breed.buds(art)
        baby_head(art, breed)


def child_body(art, breed):
    """A trunk on all fours, and the two near legs."""
    trunk = soft((-34, -112), (-58, -80), (-52, -42), (-16, -28), (34, -26), (74, -36), (82, -68),
                 (56, -94), (12, -98))
    belly = soft((-44, -112), (-62, -80), (-54, -40), (-16, -24), (24, -24), (2, -42), (-24, -62),
                 (-30, -100))
    thigh = soft((24, -58), (44, -78), (74, -70), (82, -42), (72, -22), (76, -6), (64, 4),
                 (36, 3), (34, -12), (40, -24))
    front_leg = soft((-36, -84), (-48, -50), (-44, -18), (-56, -8), (-50, 4), (-22, 4), (-14, -12),
                     (-12, -46), (-10, -76))
    shade = below((-60, -30), (-10, -44), (40, -50), (70, -76), (100, -90))
    with art.sheet(trunk, breed.skin, shade=shade):
        with art.at(12, -8, scale=.6):
            breed.coat(art)
    art.sheet(belly, breed.belly, cast=(2, 2, .2))
    with art.sheet(thigh, breed.skin, shade=right_of((70, -90), (64, -50), (52, -26), (54, 8))):
        with art.at(28, -2, scale=.6):
            breed.coat(art)
    art.sheet(front_leg, breed.skin, shade=right_of((-10, -90), (-22, -50), (-28, 8)))
    breed.shoes(art, (-36, 0, .9), (56, 0, .95))


def child_tail(art, breed):
    """The lantern high."""
    breed.tail(art, (52, -62, 42), (92, -62, 28), (112, -92, 17), (104, -124, 10))
    lantern(art, 102, -144, .94)
