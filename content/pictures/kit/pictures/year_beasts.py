"""Year beasts: wind-up toys that run through an event until a dragon catches them."""
from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, fan, gold_points, limb, pin
from kit.pictures.toys import wheel
from kit.shapes import Oval, Punched, above, below, right_of, soft, soft_line, straight_line

PALE = Ramp(WHITE, '#fffaeb', '#fff0d0', '#dcc3a4')
CHEEK = '#f9a08c'


@picture
def year_beast_1(art):
    """A small one on wheels: all head, with a gold mane and a key in its back."""
    art.ground_shadow(92, 34, 8)
    beast(art, CORAL, TEAL)


@picture
def year_beast_2(art):
    """The great one: violet, with a crown of horns and a pleated collar."""
    art.ground_shadow(124, 44, 8)
    with art.at(0, 0, scale=1.3):
        fan(art, 30, -92, -14, 128, 6, 128, TEAL)
        beast(art, VIOLET, CORAL)
        for x, y, turn in ((-64, -196, -26), (-4, -196, 26)):
            with art.at(x, y, turn):
                gold_points(art, 0, 0, (0,), 26, 44)


def beast(art, ramp, belt):
    """It looks left and rolls on four wheels."""
    for x in (-30, 58):
        wheel(art, x, -20, 18, belt.turned_away())
    key(art, 84, -116)
    limb(art, GOLD, (66, -66, 18), (96, -76, 22), (112, -50, 18), (126, -66, 0))
    body = soft((-40, -84), (0, -116), (54, -112), (84, -76), (76, -34), (20, -24), (-36, -30))
    with art.sheet(body, ramp, light=above((-50, -90), (20, -98), (100, -96)),
                   shade=below((-50, -46), (20, -44), (60, -56), (100, -90))):
        art.line(soft_line((36, -130), (50, -76), (36, -10)), belt.base, 20)
        art.line(soft_line((36, -130), (50, -76), (36, -10)), CREAM.base, 4, dash='9 8')
    for x in (-40, 46):
        wheel(art, x, -14, 22, GOLD)
    gold_points(art, -34, -116, (-128, 128, -96, 96, -64, 64, -32, 32, 0), 44, 92)
    head = soft((-34, -186), (-84, -172), (-102, -124), (-90, -78), (-34, -62), (22, -78),
                (34, -124), (16, -172))
    art.sheet(head, ramp, light=above((-110, -150), (-40, -168), (50, -160)),
              shade=right_of((2, -200), (14, -120), (-10, -50)))
    muzzle = soft((-96, -112), (-72, -124), (-46, -116), (-18, -124), (2, -108), (-6, -80),
                  (-44, -70), (-86, -80))
    art.sheet(muzzle, PALE, shade=below((-110, -88), (-46, -80), (20, -92)))
    art.sheet(soft((-60, -124), (-46, -132), (-32, -124), (-46, -110)), belt, rim=(1.4, 1.4))
    art.line(soft_line((-74, -98), (-60, -90), (-46, -99), (-32, -90), (-18, -98)), INK, 5)
    for x in (-76, -16):
        eye(art, x, -144, 10, 14)
        art.line(straight_line((x - 14, -166), (x + 14, -166)), GOLD.base, 8)
    for x in (-90, 8):
        art.flat(Oval(x, -120, 8, 6), CHEEK, .9)


def key(art, x, y):
    """A brass key that turns."""
    art.line(straight_line((x - 26, y + 26), (x, y)), GOLD.shade, 12)
    with art.at(x, y, 45):
        for side in (-1, 1):
            ring = Punched(Oval(side * 22, -10, 22, 18), Oval(side * 22, -10, 9, 7))
            art.sheet(ring, KRAFT if side < 0 else GOLD)
    pin(art, x, y, 7)
