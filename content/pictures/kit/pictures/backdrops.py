"""Whole screens: what one sees before the game and behind its first dialogs."""
from kit.colours import CORAL, CREAM, GOLD, GRASS_A, KRAFT, PINK, SHADOW, WHITE, Ramp
from kit.fen import lily, lily_pad, reeds
from kit.paper import PICTURES, picture
from kit.parts import fan, fringe, lantern
from kit.pictures.dragons import dragon_adult
from kit.pictures.icons import icon_camp
from kit.pictures.islands import map_flower
from kit.pictures.trees import HIGH_TIER, LOW_TIER
from kit.pictures.worldmap import puff_ring
from kit.shapes import CUT, Oval, below, card, left_of, soft, straight, straight_line

SCREEN = {'frame': (0, 0, 2560, 1440), 'scale': 2}          # drawn at half the size
DUSK_GRASS = Ramp('#a5d9b4', '#5fae9a', '#418f8a', '#2c6c78')
DUSK_LEAF = Ramp('#6f9fc0', '#3f7199', '#2f5f88', '#23486f')


@picture(**SCREEN)
def backdrop_loading(art):
    """The fen at dusk: lanterns round a hut, and a small dragon still out on the water.

    The sky above the sun is free for the logo, the water below the boat for a bar.
    """
    art.flat(card(0, 0, 1280, 720, 0), '#35427f')
    for rx, ry, colour, rim in ((900, 500, '#4c4a92', '#6f69b4'), (740, 400, '#7353a4', '#9474c4'),
                                (600, 310, '#a75fa6', '#c982c4'), (470, 226, '#dd7395', '#f39bb2'),
                                (350, 156, '#f9957c', '#ffbd9f'), (232, 106, '#ffc07a', '#ffe0a4')):
        layer(art, Oval(640, 438, rx, ry), colour, rim)
    for x, y, size in ((150, 90, 4), (292, 196, 3), (430, 60, 3), (880, 54, 4), (1060, 150, 3),
                       (1196, 76, 4), (76, 240, 3), (1230, 238, 3)):
        art.flat(soft((x, y - size * 2.4, CUT), (x + size * 2, y, CUT), (x, y + size * 2.4, CUT),
                      (x - size * 2, y, CUT), roundness=.1), '#ffe9b8', .9)
    art.sheet(Oval(640, 424, 66), Ramp('#fffbe0', '#fff0a6', '#ffe27a', '#ffc234'), cast=None)
    layer(art, soft((-20, 470, CUT), (-20, 360, CUT), (120, 330), (260, 384), (380, 372),
                    (520, 440),
                    (560, 470, CUT)), '#6a559c', '#9a82c4')
    layer(art, soft((740, 470, CUT), (800, 424), (930, 374), (1060, 392), (1180, 336),
                    (1300, 352, CUT), (1300, 470, CUT)), '#6a559c', '#9a82c4')
    layer(art, soft((-20, 490, CUT), (-20, 420, CUT), (90, 404), (230, 436), (360, 452),
                    (420, 490, CUT)), '#3d5590', '#6a86bd')
    layer(art, soft((830, 490, CUT), (890, 452), (1020, 430), (1150, 424), (1300, 396, CUT),
                    (1300, 490, CUT)), '#3d5590', '#6a86bd')
    tree, lamp = stamp(art, willow, DUSK_LEAF, DUSK_LEAF), stamp(art, lantern, 0, 0)
    for x, y, size in ((60, 434, 1.5), (148, 444, 1.1), (228, 452, .8)):
        tree(x, y, size)
    dusk_water(art)
    home_island(art, 1000, 524, tree, lamp)
    for x, y, size in ((204, 196, .9), (330, 292, .62), (1080, 226, .8)):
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


def stamp(art, draw, *how):
    """Cuts a part once; the function returned puts it at (x, y) in some size, as often as needed.

    Big pictures stay small files this way. Rims grow with the part.
    """
    name = f'{art.name}-{draw.__name__}'
    art.layer.append(f'<defs><g id="{name}">')
    draw(art, *how)
    art.layer.append('</g></defs>')

    def put(x, y, size):
        """One more of it."""
        art.layer.append(f'<use href="#{name}" transform="translate({x} {y}) scale({size})"/>')

    return put


def willow(art, low, high):
    """A willow of two tiers, seen from afar."""
    art.flat(card(-6, -40, 12, 46, 2), low.shade)
    fringe(art, 0, (-56, 38), (-18, 44), 9, low, dome=18, depth=15, tip=9)
    fringe(art, 0, (-88, 22), (-58, 35), 7, high, dome=24, depth=12, tip=8)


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


def layer(art, shape, colour, rim, cast=(3, 5, .2)):
    """A sheet of one colour."""
    art.sheet(shape, Ramp(rim, colour, colour, colour), cast=cast)


def dusk_water(art):
    """Three sheets of water, with the sun's way across them."""
    for colour, rim, shore in (
            ('#2f6f95', '#79b5c9', ((-20, 470, CUT), (300, 464), (640, 470), (980, 464),
                                    (1300, 470, CUT))),
            ('#235d80', '#4f93ae', ((-20, 560, CUT), (200, 540), (520, 572), (840, 548),
                                    (1300, 580, CUT))),
            ('#194b6a', '#397b98', ((-20, 640, CUT), (260, 660), (560, 636), (900, 664),
                                    (1300, 630, CUT)))):
        layer(art, soft(*shore, (1300, 740, CUT), (-20, 740, CUT)), colour, rim, cast=(0, -5, .16))
    for y, half, colour in ((482, 96, '#ffd98a'), (496, 64, '#ffc07a'), (512, 82, '#ffab7c'),
                            (530, 46, '#f9957c')):
        art.flat(soft((640 - half, y, CUT), (640, y - 4), (640 + half, y, CUT), (640, y + 4)),
                 colour, .85)


@picture(**SCREEN)
def backdrop_login(art):
    """A bright morning: a dragon on the shore looks at the dialog, which fills the left half."""
    art.flat(card(0, 0, 1280, 720, 0), '#8fd9e6')
    for radius, colour, rim in ((860, '#abe5ea', '#d8f7f5'), (660, '#c6efea', '#eafcf6'),
                                (470, '#e3f7e4', WHITE), (290, '#fff6d6', WHITE)):
        layer(art, Oval(250, 330, radius, radius * .8), colour, rim, cast=(3, 5, .08))
    art.sheet(Oval(250, 210, 74), GOLD, cast=None, light=left_of((310, 100), (230, 200),
                                                                 (170, 300)))
    cloud = stamp(art, morning_cloud)
    for x, y, size in ((560, 120, .9), (930, 84, 1.2), (1210, 210, .8), (60, 90, .8)):
        cloud(x, y, size)
    layer(art, soft((-20, 470, CUT), (-20, 372, CUT), (150, 340), (330, 392), (470, 366),
                    (700, 420),
                    (900, 370), (1120, 404), (1300, 350, CUT), (1300, 470, CUT)), '#8fd0c0',
          '#d4f5e2')
    layer(art, soft((-20, 490, CUT), (-20, 430, CUT), (200, 400), (420, 440), (760, 424),
                    (1040, 440),
                    (1300, 400, CUT), (1300, 490, CUT)), '#5fb9a6', '#a9e9cb')
    tree, flower = stamp(art, willow, LOW_TIER, HIGH_TIER), stamp(art, map_flower, 0, 0, 1, PINK)
    for x, y, size in ((60, 452, .8), (120, 458, 1), (700, 454, .7)):
        tree(x, y, size)
    morning_water(art)
    meadow = soft((690, 800, CUT), (730, 650), (800, 570), (960, 510), (1140, 492),
                  (1340, 500, CUT),
                  (1340, 800, CUT))
    for down, ramp in ((26, KRAFT.turned_away()), (13, KRAFT), (0, GRASS_A)):
        with art.at(0, down):
            art.sheet(meadow, ramp, cast=(3, 5, .26))
    for x, y, size in ((1232, 536, 2.3), (1128, 520, 1.7), (1290, 600, 2.6)):
        tree(x, y, size)
    with art.at(1010, 672, scale=1.42):
        dragon_adult(art)
    flower(820, 676, .8)
    flower(1216, 690, 1.05)
    lily_pad(art, 560, 640, 46, 210)
    lily(art, 556, 640, 46)
    lily_pad(art, 400, 560, 28, 20)
    reeds(art, 46, 730, 1.6, (170, 16), (126, 44))


def morning_cloud(art):
    """Two sheets of white tissue."""
    art.sheet(puff_ring(0, 0, 130, 50, 10), Ramp(WHITE, WHITE, '#eefaf8', '#cfeaee'),
              cast=(4, 7, .1),
              shade=below((-200, 24), (0, 10), (200, 0)))
    art.sheet(puff_ring(-14, -12, 84, 30, 8), Ramp(WHITE, WHITE, '#fbfffd', WHITE), cast=(3, 4, .1))


def morning_water(art):
    """Two sheets of bright water."""
    for colour, rim, shore in (
            ('#3fb0b8', '#9fe3df', ((-20, 468, CUT), (300, 462), (800, 470), (1300, 464, CUT))),
            ('#2a9aa5', '#6cc9c8', ((-20, 580, CUT), (420, 600), (820, 566), (1300, 600, CUT)))):
        layer(art, soft(*shore, (1300, 740, CUT), (-20, 740, CUT)), colour, rim, cast=(0, -5, .14))
