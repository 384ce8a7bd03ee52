"""What offers stand in on the board: glass cases and a tied parcel."""
from kit.colours import GOLD, SHADOW, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.pictures.things import parcel
from kit.shapes import CUT, Oval, Pen, right_of, soft, straight_line

GLASS = '#c9f3f2', '#63c4d2'
WOOD = Ramp('#ffdcae', '#eeb273', '#d98d52', '#a45f48')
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
