"""What offers stand in on the board: glass cases and a tied parcel."""
from math import cos, pi, sin

from kit.colours import CORAL, CREAM, GOLD, INK, KRAFT, LEAF, PINK, SHADOW, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.pictures.chests import TIERS as CHESTS
from kit.pictures.chests import closed_chest
from kit.pictures.things import parcel, ribbon
from kit.pictures.toys import striped
from kit.series import series
from kit.shapes import (
    CUT, Oval, Pen, card, left_of, right_of, soft, soft_line, straight, straight_line)

GLASS = '#c9f3f2', '#63c4d2'
WOOD = Ramp('#ffdcae', '#eeb273', '#d98d52', '#a45f48')
WHITE_CARD = Ramp('#ffffff', '#ffffff', '#eefaff', '#bcdcea')
FLOOR = 30                      # from the ground to what stands in the case


@picture
def case_floor(art):
    """The round foot of a glass case, and the far side of its glass."""
    art.ground_shadow(96, 40, 6, 4)
    art.sheet(Oval(0, -12, 92, 40), WOOD, shade=right_of((20, -60), (30, 40)))
    art.sheet(Oval(0, -FLOOR, 88, 37), TEAL, rim=(1.6, 2), cast=(0, 3, .3))
    art.flat(Oval(0, -FLOOR + 2, 74, 29), TEAL.light, .6)
    art.flat(dome(), GLASS[0], .3)


@picture
def case_glass(art):
    """The near side of the glass, with a knob."""
    art.flat(dome(), GLASS[0], .2)
    art.flat(soft((38, -196, CUT), (80, -110), (84, -30, CUT), (60, -16), (66, -110)), GLASS[1], .4)
    art.line(dome(), WHITE, 4.5, .9)
    art.flat(soft((-70, -60, CUT), (-66, -140), (-28, -196, CUT), (-48, -130)), WHITE, .85)
    art.flat(Oval(-64, -42, 5, 8), WHITE, .85)
    art.sheet(Oval(0, -222, 15), GOLD, rim=(1.6, 2))


@picture
def case_cracks(art):
    """What one tap more will break."""
    for points in (((-50, -96), (-22, -118), (-8, -104), (10, -134), (40, -146)),
                   ((-22, -118), (-30, -146), (-14, -172)), ((10, -134), (26, -108), (22, -80), (44, -60)),
                   ((-8, -104), (-16, -76), (-38, -52))):
        art.line(straight_line(*((x + 2, y + 3) for x, y in points)), SHADOW, 3, .35)
        art.line(straight_line(*points), WHITE, 4.5)


def dome():
    """The outline of the glass, down to the floor."""
    return (Pen(-82, -FLOOR).curve((-92, -150), (-62, -210), (0, -210)).curve((62, -210), (92, -150), (82, -FLOOR))
            .curve((70, 2), (-70, 2), (-82, -FLOOR)).close())


@picture
def gift_parcel(art):
    """A parcel that somebody left."""
    art.ground_shadow(74, 30, 8)
    with art.at(2, -50, scale=1.36):
        parcel(art, VIOLET, GOLD)


@picture
def golden_hatbox(art):
    """A round box with a bow, and a feather that didn't fit."""
    art.ground_shadow(108, 42, 8, 2)
    feather = soft((30, -96, CUT), (44, -170), (92, -236), (122, -246, CUT), (118, -200), (84, -144), (44, -92, CUT))
    with art.sheet(feather, VIOLET, shade=right_of((36, -90), (66, -150), (122, -246))):
        art.line(soft_line((34, -92), (66, -156), (118, -240)), VIOLET.rim, 3.4)
    striped(art, ((-84, 92), (-8, 92)), (GOLD, CREAM), 9, .34)
    art.sheet(hoop(-78, 102, 30), CORAL, light=left_of((-46, -140), (-46, 0)), shade=right_of((50, -140), (50, 0)))
    art.sheet(Oval(0, -104, 102, 36), GOLD._replace(base=GOLD.light), cast=None)
    art.line(Oval(0, -104, 84, 28), GOLD.shade, 3, .7, dash='10 9')
    with art.at(-4, -116, scale=1.5):
        ribbon(art)


def hoop(y, radius, height):
    """The front of a lid's rim, whose lower edge is at `y`."""
    flat = radius * .35
    return (Pen(-radius, y - height + 4).to(-radius, y).arc(radius, flat, (radius, y), clockwise=False)
            .to(radius, y - height + 4).arc(radius, flat, (-radius, y - height + 4), clockwise=True).close())


@picture
def humming_safe(art):
    """A small safe with a big wheel, in a good mood."""
    art.ground_shadow(116, 46, 8, 2)
    for x in (-66, 62):
        art.sheet(Oval(x, -8, 20, 14), GOLD, shade=right_of((x + 4, -30), (x + 4, 20)))
    side = straight((76, -170), (104, -186), (104, -34), (76, -14))
    art.sheet(side, SKY.turned_away())
    art.sheet(straight((-92, -170), (-62, -188), (104, -188), (76, -170)), SKY._replace(base=SKY.light))
    art.sheet(card(-92, -172, 170, 160, 14), SKY, light=left_of((-62, -180), (-62, 0)))
    with art.sheet(card(-76, -156, 138, 128, 12), TEAL, cast=None, rim=(2.4, 3),
                   shade=right_of((34, -170), (34, 0))):
        art.line(card(-66, -146, 118, 108, 8), CREAM.base, 3.4, dash='10 9')
    for turn in (0, 60, 120):
        with art.at(-7, -84, turn):
            art.sheet(card(-5, -48, 10, 96, 5), GOLD, cast=(1.5, 2.5, .3))
            for end in (-48, 48):
                art.sheet(Oval(0, end, 9), GOLD, cast=None)
    art.sheet(Oval(-7, -92 + 8, 24), GOLD, shade=right_of((0, -120), (2, -50)))
    art.line(soft_line((-17, -88), (-12, -92), (-8, -88)), INK, 3.6)
    art.line(soft_line((-4, -88), (1, -92), (5, -88)), INK, 3.6)
    art.line(soft_line((-11, -78), (-6, -74), (-1, -78)), INK, 3.6)
    for x, y, size in ((-62, -222, 1), (6, -250, 1.3), (72, -222, .9)):
        note(art, x, y, size)


def note(art, x, y, size):
    """A note that it hums."""
    with art.at(x, y, 8, size):
        art.line(Pen(8, 12).to(8, -20).bend((22, -14), (22, 0)), CORAL.shade, 6)
        art.sheet(Oval(0, 13, 11, 8.5, -18), CORAL)


def travelling_chest(art, chest, cloth):
    """A chest that came down under an umbrella."""
    top = -236
    for x in (-62, 0, 66):
        art.line(straight_line((4, top + 6), (x, -96)) if x == 0 else
                 soft_line((x * 1.45, top + 46), (x * 1.2, -140), (x, -88)), KRAFT.shade, 3.4)
    with art.at(0, 0, scale=.84):
        closed_chest(art, chest)
    art.sheet(Oval(4, top - 66, 9, 14), GOLD)
    with art.at(4, 0):
        striped(art, ((top - 62, 6), (top - 50, 48), (top - 20, 92), (top + 22, 112)), cloth, 7, .2)
        hem = []
        for gore in range(7):
            x, there = 112 * sin(pi * (gore / 7 - .5)), 112 * sin(pi * ((gore + 1) / 7 - .5))
            drop, low = 22.4 * cos(pi * (gore / 7 - .5)), 22.4 * cos(pi * ((gore + 1) / 7 - .5))
            hem += [(x, top + 21 + drop, CUT), ((x + there) / 2, top + 12 + (drop + low) / 2)]
        art.line(soft_line(*hem, (112, top + 21, CUT)), CREAM.base, 5)


TRAVELLERS = (
    (CHESTS[0], (PINK, CREAM)), (CHESTS[1], (LEAF, CREAM)), (CHESTS[0], (GOLD, CORAL)),
    (CHESTS[3], (SKY, CREAM)), (CHESTS[2], (CREAM, CORAL)), (CHESTS[1], (KRAFT, LEAF)),
    (CHESTS[2], (TEAL, GOLD)), (CHESTS[3], (GOLD, VIOLET)), (CHESTS[1], (SKY, WHITE_CARD)))
for number, values in enumerate(TRAVELLERS, 1):
    series(travelling_chest, {f'travelling_{number}': values})
