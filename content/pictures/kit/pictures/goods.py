"""What only the gold shop has: cards for a month, and the gifts of a day and of a week."""
from kit.colours import CORAL, CREAM, GOLD, KRAFT, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import pin
from kit.pictures.currencies import icon_silver, icon_steam
from kit.pictures.things import coin_disc, gem_stone, ribbon, star_corners
from kit.shapes import (
    CUT, Oval, Pen, above, card, left_of, right_of, soft, soft_line, straight, straight_line)

NIGHT = Ramp('#9fc6f2', '#4a78b8', '#315b98', '#234478')
GLASS = Ramp(WHITE, '#d7fbf4', '#b4f0e6', '#7fcfc9')
GLOW = Ramp(WHITE, '#c9fff0', '#8df0dc', TEAL.light)


@picture
def moon_card_new(art):
    """A card for a month, with a thin moon."""
    moon_card(art, SKY)
    art.sheet(crescent(-4, -92, 34, 22), GOLD, rim=(1.6, 2))


@picture
def moon_card_half(art):
    """The next one, with half a moon."""
    moon_card(art, VIOLET)
    art.sheet(Pen(-4, -126).arc(34, 34, (-4, -58)).close(), GOLD, rim=(1.6, 2),
              shade=right_of((14, -140), (14, -40)))


@picture
def moon_card_full(art):
    """The best one, with the full moon."""
    moon_card(art, TEAL)
    with art.sheet(Oval(-4, -92, 34), GOLD, light=left_of((24, -150), (-10, -90), (-40, -60))):
        for x, y, size in ((8, -104, 7), (-14, -84, 5), (10, -78, 4)):
            art.flat(Oval(x, y, size), GOLD.shade, .5)


def moon_card(art, paper):
    """A card that stands open, a window with the night in it, and a bow."""
    art.ground_shadow(78, 28, 4)
    art.sheet(straight((40, -160), (84, -146), (84, -6), (40, 0)), paper.turned_away())
    with art.sheet(card(-70, -164, 124, 166, 12), paper):
        art.line(straight_line((-60, -14), (44, -14)), paper.rim, 3.4, .8, '10 8')
    art.sheet(card(-54, -146, 96, 106, 10), NIGHT, rim=(1.6, 2), cast=None)
    for x, y, size in ((-38, -132, 7), (28, -130, 9), (26, -56, 7), (-36, -54, 8)):
        art.flat(straight(*star_corners(x, y, size, size * .45)), CREAM.light, .9)
    with art.at(-6, -22, scale=.6):
        ribbon(art)


def crescent(x, y, radius, hollow):
    """A moon with a part cut off."""
    return (Pen(x + 12, y - radius).arc(radius, radius, (x + 12, y + radius), clockwise=False)
            .curve((x - hollow, y + radius * .5), (x - hollow, y - radius * .5), (x + 12, y - radius))
            .close())


@picture
def day_purse(art):
    """A pouch with a string, filled anew each day."""
    art.ground_shadow(96, 36, 6)
    with art.at(64, 10, 14, .42):
        coin_disc(art)
    art.sheet(soft((-52, -132, CUT), (-22, -118), (0, -134), (24, -118), (54, -130, CUT), (34, -96),
                   (-34, -96)), CORAL.turned_away())
    art.sheet(soft((-34, -100, CUT), (0, -92), (34, -100, CUT), (66, -56), (72, -14), (44, 10),
                   (0, 16), (-46, 10), (-74, -14), (-66, -56)), CORAL,
              light=left_of((-16, -110), (-34, -60), (-44, 30)),
              shade=right_of((20, -110), (44, -50), (24, 30)))
    art.line(soft_line((-36, -98), (0, -90), (36, -98)), GOLD.shade, 11)
    art.line(soft_line((-36, -100), (0, -92), (36, -100)), GOLD.base, 8)
    for side in (-1, 1):
        art.line(soft_line((4, -94), (4 + side * 14, -74), (4 + side * 12, -58)), GOLD.base, 6)
        pin(art, 4 + side * 12, -56, 6)
    with art.at(-2, 10, scale=.42):
        gem_stone(art)


@picture
def week_kettle(art):
    """A kettle that boils once a week."""
    art.ground_shadow(92, 32, 6)
    with art.at(-4, -80, scale=1.9):
        icon_steam(art)


@picture
def magic_jug(art):
    """A glass full of light for the magic pool."""
    art.ground_shadow(72, 28, 6)
    body = soft((-26, -120, CUT), (-28, -96), (-62, -60), (-58, -8), (0, 12), (58, -8), (62, -60),
                (28, -96), (26, -120, CUT))
    with art.sheet(body, GLASS, shade=right_of((30, -130), (30, -60), (40, 20))):
        art.flat(soft((-70, -52), (-20, -62), (20, -44), (70, -56), (70, 30), (-70, 30)), TEAL.light)
        art.flat(soft((-70, -30), (-20, -40), (24, -22), (70, -34), (70, 30), (-70, 30)), TEAL.base)
        art.flat(Oval(-34, -56, 6, 18, 18), WHITE, .8)
    art.sheet(card(-32, -136, 64, 20, 8), PINK, shade=above((-60, -126), (60, -126)))
    art.sheet(card(-20, -158, 40, 26, 6), KRAFT, shade=right_of((6, -170), (6, -120)))
    for x, y, size in ((4, -36, 22), (-26, -14, 10), (30, -10, 12)):
        art.sheet(straight(*star_corners(x, y, size, size * .48)), GOLD, rim=(1.4, 1.8), cast=(1, 2, .3))


@picture
def silver_handful(art):
    """Three pieces of silver."""
    art.ground_shadow(76, 28, 6, strength=.45)
    for x, y, turn in ((-34, -52, -12), (38, -58, 10), (4, -38, 0)):
        with art.at(x, y, turn, .92):
            icon_silver(art)
