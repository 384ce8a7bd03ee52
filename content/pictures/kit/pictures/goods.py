"""What only the gold shop has."""
import math

from kit.colours import CORAL, GOLD, KRAFT, PINK, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import leaf
from kit.pictures.currencies import COPPER, SILVER, icon_copper, icon_silver, icon_steam
from kit.pictures.flowers import petal_ring
from kit.pictures.icons import cogwheel
from kit.pictures.things import star_corners
from kit.shapes import CUT, Oval, Pen, above, card, left_of, right_of, soft, straight

GLASS = Ramp(WHITE, '#d7fbf4', '#b4f0e6', '#7fcfc9')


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
    handful(art, icon_silver)


@picture
def copper_handful(art):
    """Three pieces of copper."""
    handful(art, icon_copper)


def handful(art, piece):
    """Three of a kind."""
    art.ground_shadow(76, 28, 6, strength=.45)
    for x, y, turn in ((-34, -52, -12), (38, -58, 10), (4, -38, 0)):
        with art.at(x, y, turn, .92):
            piece(art)


@picture
def gear_gold(art):
    """Turns behind a pack that is mostly steam."""
    gear(art, GOLD)


@picture
def gear_silver(art):
    """Turns behind a pack for the egg storage."""
    gear(art, SILVER)


@picture
def gear_copper(art):
    """Turns behind a pack for the bubble machine."""
    gear(art, COPPER)


def gear(art, metal):
    """A wheel that looks the same on all sides; a thing covers its middle."""
    art.sheet(cogwheel(150, 14, .86), metal, cast=(4, 8, .3))
    art.sheet(Oval(0, 0, 108), metal._replace(base=metal.light), cast=None)
    for step in range(7):
        turn = math.tau * (step + .5) / 7
        art.flat(Oval(math.sin(turn) * 86, -math.cos(turn) * 86, 13), metal.shade)


@picture
def garden_basket(art):
    """A basket with flowers and berries to plant."""
    art.ground_shadow(84, 32, 6)
    handle = Pen(-62, -62).curve((-60, -176), (60, -176), (62, -62))
    art.line(handle, KRAFT.shade, 13)
    art.line(handle, KRAFT.light, 6)
    for x, turn in ((-52, -38), (52, 40), (-22, -12), (26, 16)):
        leaf(art, x * .7, -60, 62, 30, turn)
    for x, y, ramp in ((-34, -86, TEAL), (30, -90, TEAL), (0, -104, PINK)):
        petal_ring(art, x, y, 7, 17, 22, ramp)
        art.sheet(Oval(x, y, 8), GOLD, cast=None)
    for x, y in ((-14, -72), (12, -70), (48, -70), (-52, -68)):
        art.sheet(Oval(x, y, 13), CORAL, shade=right_of((x + 4, y - 20), (x + 5, y + 20)))
    basket = (Pen(-74, -62).arc(74, 20, (74, -62), clockwise=False).to(56, -2).arc(56, 15, (-56, -2), clockwise=True)
              .close())
    with art.sheet(basket, KRAFT, light=left_of((-40, -70), (-32, 20)), shade=right_of((32, -70), (26, 20))):
        for y in (-46, -30, -14):
            art.line(Pen(-76, y).arc(74, 20, (76, y), clockwise=False), KRAFT.shade, 4, .7, '12 9')
    art.line(Pen(-76, -60).arc(75, 20, (76, -60), clockwise=False), KRAFT.light, 9)
