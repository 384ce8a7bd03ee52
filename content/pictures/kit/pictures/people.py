"""Who one meets in the fen: the shopkeeper, and the ferryman who brings quests."""
from kit.breeds.ornaments import crystal, paper_star, woolly
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, fan, lantern, limb, pin
from kit.pictures.icons import spotted_egg
from kit.shapes import (
    CUT, Oval, Pen, above, below, card, left_of, right_of, soft, soft_line, straight,
    straight_line)

PEACH = Ramp('#fff6e4', '#ffdcb4', '#f8c592', '#d08d78')
LIT_ROOM = Ramp('#b8602e', '#fff0a0', '#ffdd6e', '#f7ad42')
PLUMAGE = Ramp('#ffffff', '#f4fbfd', '#dcecf3', '#9dbfd3')
HULL = Ramp('#ffdcae', '#eeb273', '#d98d52', '#a45f48')
SMILE = '#8a4a45'


@picture
def shopkeeper(art):
    """A snail that carries its shop on its back."""
    art.ground_shadow(176, 56, 8, -2)
    shell = soft((40, -252), (-24, -232), (-66, -172), (-62, -94), (-26, -32), (46, -14),
                 (120, -34), (156, -100), (146, -178), (104, -234))
    foot = soft((-128, -4), (-122, -28), (-84, -40), (0, -36), (90, -34), (150, -22), (184, 2, CUT),
                (100, 8), (-60, 10))
    art.sheet(foot, PEACH, shade=below((-140, -2), (0, -10), (190, -14)))
    with art.sheet(shell, VIOLET, light=left_of((30, -270), (-26, -190), (-34, -100), (0, 0)),
                   shade=right_of((70, -270), (122, -180), (120, -90), (70, 0))):
        swirl = soft_line((172, -96), (152, -168), (108, -222), (30, -228), (-20, -178), (2, -128),
                          (56, -122), (84, -156), (64, -188), (34, -176))
        art.line(swirl, VIOLET.shade, 9)
        with art.at(-2, -3):
            art.line(swirl, VIOLET.rim, 4)
    shop_window(art, 52, -84)
    snail_neck(art)


def shop_window(art, x, y):
    """A lit counter under an awning, with goods on it."""
    with art.at(x, y):
        art.sheet(card(-62, -34, 124, 74, 8), KRAFT, shade=right_of((30, -50), (30, 60)))
        art.sheet(card(-52, -26, 104, 56, 4), LIT_ROOM, cast=None)
        crystal(art, -30, 30, 34, 20, 0, PINK)
        bottle(art, 2, 30)
        paper_star(art, 33, 16, 15, 8)
        art.sheet(straight((-72, 28), (72, 28), (68, 42), (-68, 42)), KRAFT,
                  shade=right_of((34, 10), (34, 60)))
        for strip in range(6):
            left, right = -78 + strip * 26, -52 + strip * 26
            awning = soft((left * .86, -62, CUT), (right * .86, -62, CUT), (right, -26, CUT),
                          (right - 4, -16), (left + 4, -16), (left, -26, CUT))
            ramp = CREAM if strip % 2 else CORAL
            art.sheet(awning, ramp.turned_away() if strip > 3 else ramp, rim=(1.4, 2))


def bottle(art, x, y):
    """A small potion."""
    with art.at(x, y):
        art.sheet(soft((-5, -32, CUT), (5, -32, CUT), (5, -22), (14, -10), (10, 0, CUT),
                       (-10, 0, CUT), (-14, -10), (-5, -22)), TEAL,
                  shade=right_of((2, -40), (4, 10)), rim=(1.4, 1.6))
        art.flat(card(-6, -38, 12, 7, 2), CREAM.base)


def snail_neck(art):
    """Neck and head, with feelers, spectacles and a bow tie."""
    for start, pull, end in (((-78, -186), (-74, -220), (-58, -236)),
                             ((-104, -186), (-116, -222), (-138, -232))):
        art.line(Pen(*start).bend(pull, end), PEACH.shade, 11)
        art.line(Pen(*start).bend(pull, end), PEACH.base, 7)
        art.sheet(Oval(*end, 10), CORAL)
    neck = soft((-92, -202), (-136, -182), (-146, -140), (-128, -108), (-124, -60), (-128, -20),
                (-100, 0), (-40, -2), (-40, -40), (-56, -84), (-50, -130), (-56, -180))
    art.sheet(neck, PEACH, light=left_of((-90, -210), (-122, -170), (-120, -100), (-112, 10)),
              shade=right_of((-70, -210), (-70, -130), (-84, -70), (-70, 10)))
    for x, size in ((-122, 1), (-82, 1.1)):
        art.sheet(Oval(x, -150, 18 * size, 19 * size), GOLD, cast=(1.5, 2.5, .25))
        art.flat(Oval(x, -150, 13.5 * size, 14.5 * size), WHITE)
        eye(art, x - 1, -148, 8 * size, 11 * size)
    art.line(Pen(-128, -118).bend((-108, -100), (-82, -116)), SMILE, 5)
    art.flat(Oval(-72, -122, 10, 7), '#ff9f8c', .8)
    with art.at(-94, -82, -4):
        for side, ramp in ((-1, CORAL), (1, CORAL.turned_away())):
            art.sheet(soft((0, 0, CUT), (side * 14, -13), (side * 30, -15), (side * 32, 2),
                           (side * 28, 15), (side * 14, 11)), ramp)
        art.sheet(Oval(0, 0, 8), CORAL, rim=(1.5, 1.8))


@picture
def ferryman(art):
    """A heron that poles his boat from errand to errand."""
    art.flat(soft((-196, 8), (-120, -12), (0, -16), (120, -12), (190, 6), (110, 28), (0, 34),
                  (-110, 30)), SKY.shade, .35)
    art.line(straight_line((96, -292), (142, 16)), KRAFT.shade, 10)
    art.line(straight_line((94, -292), (140, 16)), KRAFT.light, 5)
    parcels(art)
    heron(art)
    art.line(Pen(-158, -60).curve((-176, -130), (-150, -150), (-134, -128)), KRAFT.shade, 8)
    art.line(Pen(-160, -60).curve((-178, -130), (-152, -150), (-136, -128)), KRAFT.light, 4)
    lantern(art, -134, -102, 1.1)
    hull = soft((-190, -86, CUT), (-140, -52), (-60, -36), (40, -34), (120, -46), (178, -82, CUT),
                (150, -20), (100, 12), (0, 20), (-104, 12), (-160, -24))
    plank = (-200, -66), (-110, -18), (0, -6), (100, -16), (200, -70)
    with art.sheet(hull, HULL, light=above(*plank),
                   shade=right_of((70, -100), (96, -20), (60, 40))):
        art.line(soft_line(*plank), HULL.shade, 4)
    rim = soft((-196, -90, CUT), (-140, -58), (-60, -42), (40, -40), (120, -52), (184, -88, CUT),
               (122, -38), (40, -26), (-60, -28), (-142, -44))
    art.sheet(rim, CORAL, shade=right_of((60, -100), (70, 0)))
    pin(art, -150, -46, 6)
    for start, pull, end in (((-196, 12), (-150, 26), (-96, 20)), ((-40, 28), (20, 34), (86, 24)),
                             ((120, 20), (170, 18), (196, 4))):
        art.line(Pen(*start).bend(pull, end), '#d6f4ff', 5, .9)


def parcels(art):
    """Two errands, tied up."""
    for x, y, width, height, ramp in ((86, -104, 62, 60, KRAFT), (66, -74, 50, 42, PINK)):
        art.sheet(straight((x, y), (x + width, y - 4), (x + width, y + height), (x, y + height)),
                  ramp, shade=right_of((x + width * .64, y - 20), (x + width * .64, y + 90)))
        middle = x + width * .4
        art.line(straight_line((middle, y - 1), (middle, y + height)), CREAM.base, 6)


def heron(art):
    """A long neck, a long beak, a woolly hat and a cape."""
    neck = ((0, -130, 44), (-22, -168, 30), (4, -206, 25), (-4, -240, 30))
    limb(art, PLUMAGE, *neck)
    cape = soft((-30, -160), (-52, -120), (-62, -60), (-58, -20, CUT), (64, -20, CUT), (66, -70),
                (46, -122), (22, -160))
    art.sheet(cape, TEAL, light=left_of((-10, -170), (-32, -110), (-40, 0)),
              shade=right_of((8, -170), (26, -100), (30, 0)))
    with art.at(-4, -154):
        fan(art, 0, -14, 112, 248, 5, 46, TEAL, dip=.86)
        pin(art, 0, -8, 7)
    for end in ((54, -230), (48, -214)):
        art.line(Pen(6, -250).bend((34, -252), end), INK, 6)
    beak = soft((-22, -262, CUT), (-70, -252), (-116, -236, CUT), (-70, -234), (-20, -236, CUT))
    art.sheet(beak, GOLD, shade=below((-120, -238), (-70, -244), (-16, -248)))
    skull = soft((-34, -250), (-26, -272), (0, -280), (24, -266), (24, -240), (2, -226),
                 (-24, -232))
    art.sheet(skull, PLUMAGE, shade=right_of((8, -290), (12, -250), (0, -220)))
    eye(art, -12, -254, 7.5, 10)
    art.flat(Oval(4, -240, 8, 5), '#ffb0b8', .9)
    woolly_hat(art, 0, -275)
    limb(art, TEAL, (40, -118, 26), (74, -126, 22), (108, -150, 20))
    art.sheet(Oval(116, -156, 12), PLUMAGE)


def woolly_hat(art, x, y):
    """A coral hat with a cream bobble, round the middle of its brim."""
    with art.at(x, y):
        with art.at(6, -46):
            art.sheet(woolly(13, 8), CREAM, shade=right_of((3, -20), (6, 0), (-4, 20)))
        cap = soft((-34, 2, CUT), (-30, -28), (2, -42), (30, -24), (34, 10, CUT), (0, -4))
        art.sheet(cap, CORAL, light=left_of((-2, -54), (-16, -24), (-20, 16)),
                  shade=right_of((6, -54), (16, -24), (16, 16)))
        band = soft((-41, 4), (-34, -10), (0, -14), (34, -4), (40, 12), (26, 14), (0, 4), (-28, 8))
        art.sheet(band, CREAM, shade=below((-50, 6), (0, -1), (50, 10)))


@picture
def ferry_buoy(art):
    """Keeps the ferryman's place while he is away."""
    art.flat(soft((-84, 6), (-40, -10), (0, -14), (44, -10), (84, 4), (46, 22), (0, 28), (-48, 22)),
             SKY.shade, .35)
    art.line(straight_line((4, -60), (10, -190)), KRAFT.shade, 9)
    art.line(straight_line((2, -60), (8, -190)), KRAFT.light, 4)
    art.sheet(straight((10, -188), (78, -172), (58, -152), (76, -130), (14, -134)), CORAL,
              shade=right_of((46, -200), (42, -120)))
    with art.sheet(soft((-50, 2), (-44, -40), (-22, -68), (0, -74), (24, -68), (46, -40), (50, 2),
                        (0, 16)), CREAM, shade=right_of((16, -90), (22, 20))):
        art.line(soft_line((-56, -26), (0, -14), (56, -26)), CORAL.base, 20)
    for start, pull, end in (((-74, 10), (-40, 24), (-8, 22)), ((20, 22), (52, 20), (76, 6))):
        art.line(Pen(*start).bend(pull, end), '#d6f4ff', 5, .9)


@picture
def ferry_whirl(art):
    """The water turns under the boat while there is an errand. Seen from above: the template lays it flat."""
    art.flat(Oval(0, 0, 200), SKY.shade, .3)
    art.flat(Oval(0, 0, 132), SKY.shade, .3)
    for turn in range(0, 360, 72):
        with art.at(0, 0, turn):
            art.line(Pen(186, 0).curve((176, 96), (96, 142), (22, 118)), '#d6f4ff', 11, .9)
            art.line(Pen(120, 20).curve((100, 74), (54, 92), (10, 74)), '#d6f4ff', 8, .75)


@picture
def errand_sign(art):
    """Somebody has something to ask."""
    leaf_shape = soft((-52, -132), (0, -150), (52, -132), (60, -88), (44, -48), (14, -38), (2, -6, CUT),
                      (-14, -38), (-44, -48), (-60, -88))
    art.sheet(leaf_shape, CREAM, shade=right_of((30, -160), (36, -20)))
    art.sheet(soft((-11, -130, CUT), (11, -130, CUT), (7, -84), (-7, -84)), CORAL)
    art.sheet(Oval(0, -66, 9), CORAL)


@picture
def egg_boat(art):
    """A boat full of eggs, under a striped awning."""
    art.flat(soft((-196, 8), (-120, -12), (0, -16), (120, -12), (190, 6), (110, 28), (0, 34),
                  (-110, 30)), SKY.shade, .35)
    for x in (-112, 112):
        art.line(straight_line((x, -236), (x, -40)), KRAFT.shade, 11)
        art.line(straight_line((x - 2, -236), (x - 2, -40)), KRAFT.light, 5)
    for x, turn, shell in ((-74, -8, VIOLET), (74, 8, SKY), (-26, 4, GOLD), (28, -4, PINK)):
        spotted_egg(art, x, -92, 1.24, turn, shell, CREAM.base)
    art.sheet(card(-116, -112, 232, 26, 6), KRAFT, shade=right_of((50, -130), (50, -70)))
    for x, turn, shell in ((-98, -12, CORAL), (-34, 6, TEAL), (34, -6, CORAL), (98, 12, GOLD)):
        spotted_egg(art, x, -34, 1.16, turn, shell, CREAM.base)
    for strip in range(6):
        left, right = -138 + strip * 46, -92 + strip * 46
        awning = soft((left * .8, -278, CUT), (right * .8, -278, CUT), (right, -222, CUT),
                      (right - 8, -204), (left + 8, -204), (left, -222, CUT))
        ramp = CREAM if strip % 2 else TEAL
        art.sheet(awning, ramp.turned_away() if strip > 3 else ramp, rim=(1.4, 2))
    hull = soft((-190, -78, CUT), (-140, -46), (-60, -34), (40, -34), (120, -42), (178, -74, CUT),
                (150, -20), (100, 12), (0, 20), (-104, 12), (-160, -24))
    plank = (-200, -60), (-110, -16), (0, -4), (100, -14), (200, -64)
    with art.sheet(hull, HULL, light=above(*plank),
                   shade=right_of((70, -100), (96, -20), (60, 40))):
        art.line(soft_line(*plank), HULL.shade, 4)
    rim = soft((-196, -82, CUT), (-140, -52), (-60, -40), (40, -40), (120, -48), (184, -80, CUT),
               (122, -34), (40, -24), (-60, -26), (-142, -38))
    art.sheet(rim, TEAL, shade=right_of((60, -100), (70, 0)))
    pin(art, -150, -40, 6)
    for start, pull, end in (((-196, 12), (-150, 26), (-96, 20)), ((-40, 28), (20, 34), (86, 24)),
                             ((120, 20), (170, 18), (196, 4))):
        art.line(Pen(*start).bend(pull, end), '#d6f4ff', 5, .9)
