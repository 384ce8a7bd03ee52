"""What one sees while the game starts: the fen at dusk, and the game's name, cut from card."""
from kit.colours import CORAL, CREAM, KRAFT, SHADOW, Ramp
from kit.fen import lily, lily_pad, reeds
from kit.paper import PICTURES, picture
from kit.parts import fan, lantern, leaf
from kit.pictures.backdrops import LEFT, RIGHT, SCREEN, layer, stamp, willow
from kit.pictures.young_dragons import dragon_baby
from kit.pictures.flowers import marigold
from kit.pictures.icons import icon_camp
from kit.shapes import CUT, Oval, Punched, below, card, soft, straight, straight_line

DUSK_GRASS = Ramp('#a5d9b4', '#5fae9a', '#418f8a', '#2c6c78')
DUSK_LEAF = Ramp('#6f9fc0', '#3f7199', '#2f5f88', '#23486f')


@picture(**SCREEN)
def backdrop_loading(art):
    """The fen at dusk: lanterns round a hut, and a small dragon still out on the water.

    The sky above the sun is free for the logo, the water below the boat for a bar.
    """
    art.flat(card(LEFT, 0, RIGHT - LEFT, 720, 0), '#35427f')
    for rx, ry, colour, rim in ((900, 500, '#4c4a92', '#6f69b4'), (740, 400, '#7353a4', '#9474c4'),
                                (600, 310, '#a75fa6', '#c982c4'), (470, 226, '#dd7395', '#f39bb2'),
                                (350, 156, '#f9957c', '#ffbd9f'), (232, 106, '#ffc07a', '#ffe0a4')):
        layer(art, Oval(640, 438, rx, ry), colour, rim)
    for x, y, size in ((150, 90, 4), (292, 196, 3), (430, 60, 3), (880, 54, 4), (1060, 150, 3),
                       (1196, 76, 4), (76, 240, 3), (1230, 238, 3), (-90, 150, 3), (-170, 60, 4),
                       (1330, 130, 4), (1440, 60, 3)):
        art.flat(soft((x, y - size * 2.4, CUT), (x + size * 2, y, CUT), (x, y + size * 2.4, CUT),
                      (x - size * 2, y, CUT), roundness=.1), '#ffe9b8', .9)
    art.sheet(Oval(640, 424, 66), Ramp('#fffbe0', '#fff0a6', '#ffe27a', '#ffc234'), cast=None)
    layer(art, soft((LEFT, 470, CUT), (LEFT, 350, CUT), (-110, 382), (120, 330), (260, 384),
                    (380, 372), (520, 440), (560, 470, CUT)), '#6a559c', '#9a82c4')
    layer(art, soft((740, 470, CUT), (800, 424), (930, 374), (1060, 392), (1180, 336),
                    (1360, 386), (RIGHT, 350, CUT), (RIGHT, 470, CUT)), '#6a559c', '#9a82c4')
    layer(art, soft((LEFT, 490, CUT), (LEFT, 400, CUT), (-80, 424), (90, 404), (230, 436),
                    (360, 452), (420, 490, CUT)), '#3d5590', '#6a86bd')
    layer(art, soft((830, 490, CUT), (890, 452), (1020, 430), (1150, 424), (1320, 396),
                    (RIGHT, 430, CUT), (RIGHT, 490, CUT)), '#3d5590', '#6a86bd')
    tree, lamp = stamp(art, willow, DUSK_LEAF, DUSK_LEAF), stamp(art, lantern, 0, 0)
    for x, y, size in ((-172, 436, 1.2), (-84, 442, .9), (60, 434, 1.5), (148, 444, 1.1),
                       (228, 452, .8), (1346, 440, .9), (1424, 436, 1.3)):
        tree(x, y, size)
    dusk_water(art)
    home_island(art, 1000, 524, tree, lamp)
    for x, y, size in ((204, 196, .9), (330, 292, .62), (1080, 226, .8), (-96, 262, .7), (1392, 240, .9)):
        lamp(x, y, size)
    lily_pad(art, 690, 566, 24, 30)
    lily_pad(art, 238, 640, 46, 210)
    lily(art, 234, 640, 46)
    lily_pad(art, 1080, 668, 52, 330)
    lily_pad(art, 318, 676, 30, 20)
    dragon_boat(art, 420, 592)
    reed = stamp(art, reeds, 0, 0, 1.7, (150, -10), (196, 20), (124, 52))
    reed(56, 724, 1)
    reed(1244, 736, .9)
    reed(-170, 740, .9)
    reed(1440, 728, 1.1)


def home_island(art, x, y, tree, lamp):
    """A hut with lit windows between two willows."""
    art.flat(Oval(x, y + 8, 236, 32), '#9cc3cf', .3)
    for down, ramp in ((14, KRAFT.turned_away()), (0, DUSK_GRASS)):
        shore = soft((x - 206, y + down), (x - 130, y - 26 + down), (x, y - 32 + down),
                     (x + 150, y - 24 + down), (x + 210, y + down), (x + 110, y + 18 + down),
                     (x - 90, y + 20 + down))
        art.sheet(shore, ramp, cast=(4, 7, .3))
    tree(x - 122, y - 12, 1.5)
    tree(x + 132, y - 10, 1.2)
    for side in (-1, 1):
        fan(art, x + side * 16, y - 84, side * 24, side * 84, 4, 104, end_radius=82)
    with art.at(x, y - 84, scale=1.8):
        icon_camp(art)
    for lantern_x, lantern_y, size in ((-60, -34, .8), (62, -34, .8), (0, -188, .8)):
        lamp(x + lantern_x, y + lantern_y, size)


def dragon_boat(art, x, y):
    """A star baby in a boat of folded paper, its tail lantern for a light."""
    art.flat(Oval(x + 8, y + 22, 132, 22), SHADOW, .34)
    with art.at(x, y):
        art.sheet(straight((-128, -48), (0, -66), (130, -54), (0, -6)), CREAM.turned_away())
        with art.at(2, -14, scale=.86):
            PICTURES['dragon_star_baby'].draw(art)
        art.sheet(straight((-128, -48), (0, -14), (130, -54), (70, 28), (-66, 28)), CREAM,
                  shade=straight((0, -60), (140, -60), (140, 40), (24, 40), (0, -14)))
        art.line(straight_line((-100, -2), (0, 8), (100, -6)), CORAL.base, 7)


def dusk_water(art):
    """Three sheets of water, with the sun's way across them."""
    for colour, rim, shore in (
            ('#2f6f95', '#79b5c9', ((LEFT, 470, CUT), (300, 464), (640, 470), (980, 464),
                                    (RIGHT, 470, CUT))),
            ('#235d80', '#4f93ae', ((LEFT, 560, CUT), (200, 540), (520, 572), (840, 548),
                                    (RIGHT, 580, CUT))),
            ('#194b6a', '#397b98', ((LEFT, 640, CUT), (260, 660), (560, 636), (900, 664),
                                    (RIGHT, 630, CUT)))):
        layer(art, soft(*shore, (RIGHT, 740, CUT), (LEFT, 740, CUT)), colour, rim, cast=(0, -5, .16))
    for y, half, colour in ((482, 96, '#ffd98a'), (496, 64, '#ffc07a'), (512, 82, '#ffab7c'),
                            (530, 46, '#f9957c')):
        art.flat(soft((640 - half, y, CUT), (640, y - 4), (640 + half, y, CUT), (640, y + 4)),
                 colour, .85)


# Letters stand on the line y = 0; small ones are 136 high, tall ones about 205.
BIG_H = straight((0, -196), (54, -202), (52, -126), (104, -130), (100, -206), (156, -200), (152, 2),
                 (100, 4), (102, -80), (54, -76), (58, 0), (4, 4))
SMALL_A = Punched(
    soft((88, -134, CUT), (138, -138, CUT), (134, 2, CUT), (88, 4, CUT), (86, -8, CUT), (52, 6),
         (12, -16), (-2, -64), (12, -114), (52, -138), (86, -122, CUT)),
    soft((64, -92), (84, -68), (66, -40), (46, -66)))
SMALL_L = soft((2, -204, CUT), (54, -210, CUT), (52, -60), (58, -44), (74, -46, CUT), (76, -2, CUT),
               (44, 6), (8, -10), (2, -56))
SMALL_W = straight((-4, -134), (48, -140), (64, -66), (82, -128), (122, -132), (138, -66),
                   (156, -138), (206, -132), (168, 2), (114, 4), (100, -54), (84, 4), (32, 2))
SMALL_F = soft((112, -212, CUT), (118, -164, CUT), (96, -168), (84, -152), (84, -134, CUT),
               (114, -136, CUT), (112, -92, CUT), (84, -90, CUT), (86, 2, CUT), (32, 4, CUT),
               (32, -88, CUT), (6, -86, CUT), (6, -130, CUT), (32, -132, CUT), (38, -182),
               (72, -214))
SMALL_E = Punched(
    soft((134, -50, CUT), (54, -50, CUT), (70, -34), (96, -34), (116, -46, CUT), (136, -14, CUT),
         (100, 6), (50, 6), (8, -20), (-2, -66), (14, -114), (62, -140), (112, -122), (134, -84)),
    soft((52, -80, CUT), (68, -102), (84, -80, CUT)))
SMALL_N = soft((0, -134, CUT), (48, -138, CUT), (50, -122, CUT), (88, -142), (128, -118),
               (136, -70), (134, 2, CUT), (82, 4, CUT), (84, -66), (70, -92), (52, -66),
               (54, 2, CUT), (2, 4, CUT))

LETTERS = (                         # shape, place on the line, turn; the o is a flower
    (BIG_H, -592, -2), (SMALL_A, -420, 2), (SMALL_L, -266, -1), (SMALL_L, -178, 2),
    (SMALL_W, 68, 1), (SMALL_F, 280, -2), (SMALL_E, 406, 2), (SMALL_N, 556, -1))
FLOWER = (-14, -68)
BOARD = '#0f4f5c'


@picture
def logo(art):
    """Cream letters on a thick board, a marigold for the o, and a baby dragon on the w."""
    for down, colour, strength in ((24, SHADOW, .3), (15, '#0a2f3a', 1), (-3, '#2b8c93', 1),
                                   (0, BOARD, 1)):
        board(art, down, colour, strength)
    for shape, x, turn in LETTERS:
        with art.at(x, 0, turn):
            art.sheet(shape, CREAM, shade=below((-40, -38), (300, -68)), rim=(3, 4),
                      cast=(3, 7, .4))
    for turn in (118, -122):
        leaf(art, *FLOWER, 104, 52, turn, curl=-.2 if turn > 0 else .2)
    marigold(art, *FLOWER)
    with art.at(160, -128, scale=.98):
        dragon_baby(art)


def board(art, down, colour, strength):
    """One layer of the board: all letters, much bolder, run together; three discs fill the gaps."""
    for x, y, radius in ((-514, -150, 30), (-362, -66, 20), (400, -110, 50)):
        art.flat(Oval(x, y + down, radius), colour, strength)
    for shape, x, turn in (*LETTERS, (Oval(*FLOWER, 62), 0, 0)):
        with art.at(x, down, turn):
            art.line(shape, colour, 54, strength)


# Signs stand in a box of 100 by 100 on the line y = 0; each is a list of strokes.
KATAKANA = (
    (((36, -78), (28, -40), (6, -6)), ((62, -80), (76, -42), (96, -6))),
    (((16, -78), (84, -78), (84, -8), (16, -8), (16, -82)),),
    (((50, -98), (50, -78)), ((14, -50), (14, -76), (88, -76), (74, -34), (38, 0))),
    (((12, -80), (88, -80), (74, -34), (32, 0)),),
    (((22, -56), (78, -56)), ((50, -56), (50, -6)), ((12, -6), (88, -6))),
    (((12, -84), (38, -64)), ((12, -6), (52, -24), (92, -74))))
HANZI = (                           # the hallowed fen
    (((20, -96), (80, -96), (80, -58), (14, -58)), ((24, -77), (80, -77)), ((20, -46), (28, -28)),
     ((84, -48), (72, -30)), ((50, -52), (46, -26), (10, 2)), ((49, -32), (64, -10), (94, 2))),
    (((8, -92), (22, -80)), ((2, -62), (16, -51)), ((4, 0), (24, -36)),
     ((36, -94), (92, -94), (86, -54), (72, -52)), ((62, -94), (56, -68), (34, -50)),
     ((42, -36), (90, -36), (90, 0), (42, 0), (42, -38))))


def tag(art, signs, size, width, gap):
    """A ticket that stands on the board, left of the dragon, with the name as others read it."""
    length = len(signs) * size + (len(signs) - 1) * gap
    left = -215 - length / 2
    art.sheet(card(left - 34, -334, length + 68, 96, 20), CORAL, cast=(3, 7, .4))
    for place, sign in enumerate(signs):
        with art.at(left + place * (size + gap), -286 + size / 2, scale=size / 100):
            for stroke in sign:
                art.line(straight_line(*stroke), CREAM.rim, width)


@picture
def logo_ja(art):
    """The name, and how it is read in Japan."""
    tag(art, KATAKANA, 56, 13, 8)
    logo(art)


@picture
def logo_zh(art):
    """The name, and what it is called in China."""
    tag(art, HANZI, 68, 10, 22)
    logo(art)
