"""What the wallet holds: one icon for each currency, told apart by shape before colour."""
import math

from kit.board import on_board
from kit.colours import CORAL, CREAM, GOLD, KRAFT, PINK, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import fan, leaf, pin
from kit.pictures.homes import STONE
from kit.pictures.icons import bubble, spotted_egg
from kit.pictures.things import COIN_DISH, COIN_EDGE, COIN_FAN
from kit.shapes import (
    CUT, Oval, Pen, Punched, above, card, left_of, right_of, soft, soft_line, straight,
    straight_line)

SILVER = Ramp('#ffffff', '#e6f1f8', '#c9dbe8', '#8eabc4')
SILVER_EDGE = Ramp('#c9dbe8', '#8eabc4', '#7f9db8', '#587997')
SILVER_DISH = Ramp('#6d8ca8', '#9db8cd', '#9db8cd', '#9db8cd')
COPPER = Ramp('#ffe0c6', '#f5aa78', '#e08852', '#b35a3a')
COPPER_EDGE = Ramp('#f0a070', '#b35a3a', '#a85238', '#7f3a30')
COPPER_DISH = Ramp('#8f432f', '#bf6640', '#bf6640', '#bf6640')
STEAM = Ramp(WHITE, '#f2fbfb', '#dceff2', '#a9d0dc')


@picture
def icon_coin(art):
    """The coin of the board, face on."""
    token(art, Oval(0, 0, 47), Oval(0, 0, 35), (COIN_EDGE, GOLD, COIN_DISH))
    fan(art, -3, 15, -64, 64, 3, 36, COIN_FAN, dip=.86)
    pin(art, -3, 15, 5.5)


@picture
def icon_silver(art):
    """A scalloped silver piece with a moon."""
    token(art, scalloped(48, 8), Oval(0, 0, 33), (SILVER_EDGE, SILVER, SILVER_DISH))
    moon = soft((8, -26, CUT), (-16, -18), (-20, 8), (2, 23), (22, 10, CUT), (4, 8), (-3, -8))
    with art.at(-3, -2):
        art.sheet(moon, SILVER, rim=(1.4, 2), cast=(2, 3, .3))


@picture
def icon_copper(art):
    """A square copper piece with a sprout."""
    token(art, card(-43, -43, 86, 86, 20), card(-30, -30, 60, 60, 11),
          (COPPER_EDGE, COPPER, COPPER_DISH))
    art.line(straight_line((-3, 22), (-3, 6)), COPPER.light, 5)
    for turn in (-42, 42):
        with art.at(-3, 10, turn):
            art.sheet(soft((0, 0, CUT), (-12, -14), (-9, -28), (0, -38, CUT), (9, -28), (12, -14)),
                      COPPER, light=left_of((0, -50), (0, 10)), rim=(1.4, 2), cast=(2, 3, .3))


def token(art, outline, dish, ramps):
    """A thick piece of money; `ramps` are those of its edge, its face and its sunken middle."""
    edge, face, middle = ramps
    with art.at(3.5, 3):
        art.sheet(outline, edge)
    with art.at(-3, -2):
        art.sheet(outline, face, light=left_of((50, -70), (-14, -14), (-60, 40)), cast=None)
        art.sheet(dish, middle, rim=(2.2, 3), cast=None)


def scalloped(radius, scallops):
    """A disc with a wavy edge."""
    points = []
    for step in range(scallops * 2):
        angle = math.pi * step / scallops
        reach = radius * (.86 if step % 2 else 1)
        points.append((math.sin(angle) * reach, -math.cos(angle) * reach))
    return soft(*points, roundness=.42)


@picture
def icon_stone(art):
    """Three hewn bricks."""
    brick(art, 14, 6)
    brick(art, -36, 18)
    brick(art, -10, -18)


def brick(art, x, y):
    """A brick on the board's axes: its left end in the light, its front away from it."""
    across, away, up = .21, .2, 26

    def face(*points):
        """A side of the brick, by its corners."""
        return straight(*(on_board(right * across, far * away, high * up)
                          for right, far, high in points))

    with art.at(x, y + 18):
        art.sheet(face((0, 0, 0), (1, 0, 0), (1, 0, 1), (0, 0, 1)), STONE.turned_away())
        art.sheet(face((0, 1, 0), (0, 0, 0), (0, 0, 1), (0, 1, 1)), STONE, rim=(1.4, 1.4))
        art.sheet(face((0, 0, 1), (1, 0, 1), (1, 1, 1), (0, 1, 1)),
                  STONE._replace(base=STONE.light), rim=(1.4, 1.4), cast=None)


@picture
def icon_gem(art):
    """The pink stone, cut simpler than on the board."""
    top_left, top_right, left, right, tip = (-27, -40), (27, -40), (-50, -10), (50, -10), (0, 48)
    planes = (
        (PINK.light, top_left, left, (-20, -10)),
        (PINK.rim, top_left, top_right, (20, -10), (-20, -10)),
        (PINK.base, top_right, right, (20, -10)),
        (PINK.light, left, (-20, -10), tip),
        (PINK.base, (-20, -10), (20, -10), tip),
        (PINK.shade, right, (20, -10), tip),
    )
    with art.sheet(straight(top_left, top_right, right, tip, left), PINK):
        for colour, *corners in planes:
            art.flat(straight(*corners), colour)


@picture
def icon_energy(art):
    """A gold chalice, full to the brim, with a spark over it."""
    art.sheet(Oval(0, -16, 38, 13), GOLD.turned_away())
    art.flat(Oval(1, -14, 31, 9), TEAL.light)
    art.sheet(soft((-34, 44), (-14, 34), (-6, 18, CUT), (6, 18, CUT), (14, 34), (34, 44), (0, 52)),
              GOLD, shade=right_of((4, 0), (5, 30), (16, 60)))
    bowl = (Pen(-38, -16).arc(38, 13, (38, -16), clockwise=False)
            .curve((38, 8), (20, 24), (0, 24)).curve((-20, 24), (-38, 8), (-38, -16)).close())
    art.sheet(bowl, GOLD, light=left_of((-20, -20), (-16, 8), (0, 40)),
              shade=right_of((16, -20), (12, 10), (-6, 40)))
    spark = soft((0, -56, CUT), (5, -41), (16, -36, CUT), (5, -31), (0, -14, CUT), (-5, -31),
                 (-16, -36, CUT), (-5, -41), roundness=.2)
    art.sheet(spark, Ramp(WHITE, '#c9fff0', '#8df0dc', TEAL.light), rim=(1.4, 1.8),
              cast=(1.5, 2.5, .3), shade=right_of((0, -60), (0, 0)))


@picture(detail=2)
def icon_steam(art):
    """A kettle on the boil."""
    handle = Punched(Oval(10, -4, 33, 35), Oval(10, -3, 23, 26))
    art.sheet(handle, KRAFT, shade=right_of((24, -60), (24, 60)))
    art.sheet(soft((-14, 34, CUT), (-34, 18), (-46, -6, CUT), (-32, -12, CUT), (-20, 4),
                   (-6, 8, CUT)), CORAL, light=above((-60, 10), (0, 0)))
    art.sheet(soft((-24, 42), (-26, 18), (-6, 0), (26, 0), (46, 18), (44, 42), (10, 48)), CORAL,
              light=left_of((-2, -10), (-10, 20), (-10, 60)),
              shade=right_of((24, -10), (32, 20), (24, 60)))
    art.sheet(soft((-12, 4), (10, -10), (32, 4), (10, 9)), CREAM,
              shade=right_of((14, -20), (14, 20)))
    pin(art, 10, -9, 6)
    for x, y, radius in ((-44, -24, 9), (-34, -42, 15)):
        art.sheet(Oval(x, y, radius * 1.2, radius), STEAM, rim=(1.6, 2),
                  shade=right_of((x + 4, y - 20), (x + 4, y), (x - 10, y + 20)))


@picture
def icon_orbs(art):
    """Three bubbles about to become one."""
    bubble(art, 32, 24, 14)
    bubble(art, 24, -22, 23)
    bubble(art, -16, 8, 33)


@picture
def icon_egg_points(art):
    """A label for an egg's place in the store."""
    with art.at(0, 0, 12):
        tag = Punched(
            soft((-36, -26, CUT), (-18, -50, CUT), (18, -50, CUT), (36, -26, CUT), (36, 48, CUT),
                 (-36, 48, CUT)),
            Oval(0, -36, 6))
        art.sheet(tag, KRAFT, shade=right_of((18, -60), (18, 60)))
        art.line(soft_line((1, -36), (6, -54), (22, -62), (30, -52)), CORAL.base, 5)
    spotted_egg(art, -3, 40, .86, 4)
    leaf(art, 8, 42, 26, 15, 62, cast=(1, 2, .3))
