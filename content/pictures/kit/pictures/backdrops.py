"""Whole screens: what one sees behind the first dialogs."""
from kit.colours import GOLD, GRASS_A, KRAFT, PINK, WHITE, Ramp
from kit.fen import lily, lily_pad, reeds
from kit.paper import picture
from kit.parts import fringe
from kit.pictures.dragons import dragon_adult
from kit.pictures.islands import map_flower
from kit.pictures.trees import HIGH_TIER, LOW_TIER
from kit.pictures.worldmap import puff_ring
from kit.shapes import CUT, Oval, below, card, left_of, soft

# Drawn at half the size. What matters lies between 0 and 1280; wide windows show the rest.
SCREEN = {'frame': (-440, 0, 3440, 1440), 'scale': 2}
LEFT, RIGHT = -230, 1510


@picture(**SCREEN)
def backdrop_login(art):
    """A bright morning: a dragon on the shore looks at the dialog, which fills the left half."""
    art.flat(card(LEFT, 0, RIGHT - LEFT, 720, 0), '#8fd9e6')
    for radius, colour, rim in ((860, '#abe5ea', '#d8f7f5'), (660, '#c6efea', '#eafcf6'),
                                (470, '#e3f7e4', WHITE), (290, '#fff6d6', WHITE)):
        layer(art, Oval(250, 330, radius, radius * .8), colour, rim, cast=(3, 5, .08))
    art.sheet(Oval(250, 210, 74), GOLD, cast=None, light=left_of((310, 100), (230, 200),
                                                                 (170, 300)))
    cloud = stamp(art, morning_cloud)
    for x, y, size in ((560, 120, .9), (930, 84, 1.2), (1210, 210, .8), (60, 90, .8), (-140, 230, .7),
                       (1430, 90, .9)):
        cloud(x, y, size)
    layer(art, soft((LEFT, 470, CUT), (LEFT, 360, CUT), (-90, 386), (150, 340), (330, 392),
                    (470, 366), (700, 420), (900, 370), (1120, 404), (1300, 350),
                    (RIGHT, 380, CUT), (RIGHT, 470, CUT)), '#8fd0c0', '#d4f5e2')
    layer(art, soft((LEFT, 490, CUT), (LEFT, 410, CUT), (-60, 436), (200, 400), (420, 440),
                    (760, 424), (1040, 440), (1300, 400), (RIGHT, 420, CUT), (RIGHT, 490, CUT)),
          '#5fb9a6', '#a9e9cb')
    tree, flower = stamp(art, willow, LOW_TIER, HIGH_TIER), stamp(art, map_flower, 0, 0, 1, PINK)
    for x, y, size in ((-150, 456, 1.1), (-86, 460, .8), (60, 452, .8), (120, 458, 1), (700, 454, .7)):
        tree(x, y, size)
    morning_water(art)
    meadow = soft((690, 800, CUT), (730, 650), (800, 570), (960, 510), (1140, 492),
                  (1340, 500), (RIGHT, 470, CUT), (RIGHT, 800, CUT))
    for down, ramp in ((26, KRAFT.turned_away()), (13, KRAFT), (0, GRASS_A)):
        with art.at(0, down):
            art.sheet(meadow, ramp, cast=(3, 5, .26))
    for x, y, size in ((1232, 536, 2.3), (1128, 520, 1.7), (1440, 520, 2.1), (1370, 560, 2.6),
                       (1290, 600, 2.6)):
        tree(x, y, size)
    with art.at(1010, 672, scale=1.42):
        dragon_adult(art)
    flower(820, 676, .8)
    flower(1216, 690, 1.05)
    flower(1396, 672, .85)
    lily_pad(art, 560, 640, 46, 210)
    lily(art, 556, 640, 46)
    lily_pad(art, 400, 560, 28, 20)
    reed = stamp(art, reeds, 0, 0, 1.6, (170, 16), (126, 44))
    reed(46, 730, 1)
    reed(-176, 742, .9)


def morning_cloud(art):
    """Two sheets of white tissue."""
    art.sheet(puff_ring(0, 0, 130, 50, 10), Ramp(WHITE, WHITE, '#eefaf8', '#cfeaee'),
              cast=(4, 7, .1),
              shade=below((-200, 24), (0, 10), (200, 0)))
    art.sheet(puff_ring(-14, -12, 84, 30, 8), Ramp(WHITE, WHITE, '#fbfffd', WHITE), cast=(3, 4, .1))


def morning_water(art):
    """Two sheets of bright water."""
    for colour, rim, shore in (
            ('#3fb0b8', '#9fe3df', ((LEFT, 468, CUT), (300, 462), (800, 470), (RIGHT, 464, CUT))),
            ('#2a9aa5', '#6cc9c8', ((LEFT, 580, CUT), (420, 600), (820, 566), (RIGHT, 600, CUT)))):
        layer(art, soft(*shore, (RIGHT, 740, CUT), (LEFT, 740, CUT)), colour, rim, cast=(0, -5, .14))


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


def layer(art, shape, colour, rim, cast=(3, 5, .2)):
    """A sheet of one colour."""
    art.sheet(shape, Ramp(rim, colour, colour, colour), cast=cast)
