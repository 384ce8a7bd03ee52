"""Signs that float over a foggy area and say what opens it."""
from kit.colours import CORAL, CREAM, INK, SHADOW, SKY, VIOLET, Ramp
from kit.paper import picture
from kit.parts import fan, pin
from kit.pictures.icons import lock
from kit.pictures.interface import GREEN_CARD, thick_card
from kit.pictures.things import key
from kit.pictures.tools import icon_power
from kit.shapes import CUT, Oval, Punched, above, card, puffed, right_of, soft, soft_line, straight

TAG = Ramp('#ffe9c6', '#f7c88f', '#eeb273', '#c47f4f')
PUFF = Ramp('#ffffff', '#f4fbff', '#d9ecf8', '#a9cbe6')


@picture
def area_marker_goal(art):
    """Dragon power is wanted; how much is written on the card below."""
    note(art, VIOLET)
    power_rosette(art)


@picture
def area_marker_icon(art):
    """The rosette alone, for a small button."""
    with art.at(0, 196):
        power_rosette(art)


@picture
def area_marker_ready(art):
    """A green card for a word, over the one with the count: tap it."""
    thick_card(art, card(-230, -92, 460, 92, 24), GREEN_CARD, 12, light=above((-230, -54), (230, -54)))


@picture
def area_marker_key(art):
    """A key is wanted. It lies on its cloud and leaves the land behind free."""
    with art.at(0, 216):
        rosette(art, SKY)
        with art.at(4, -194, 8, .66):
            key(art)


@picture
def area_marker_lock(art):
    """Locked away in the clouds."""
    rosette(art, SKY)
    with art.at(0, -204, scale=.78):
        lock(art)
    puff(art, -58, -138, .9)
    puff(art, 52, -130, 1.1)


@picture
def keyhole_marker(art):
    """Points at a place where something fits in. It hangs 0.4 units above that: its tip reaches down."""
    with art.at(0, 88):
        drop = soft((0, 0, CUT), (-45, -50), (-58, -90), (-41, -131), (0, -148), (41, -131), (58, -90), (45, -50))
        art.sheet(drop, SKY, shade=right_of((18, -160), (18, 20)))
        art.sheet(Oval(0, -88, 42), CREAM, rim=(1.6, 2))
        art.flat(Oval(0, -99, 14), INK)
        art.flat(straight((-6, -96), (6, -96), (13, -64), (-13, -64)), INK)


def rosette(art, ramp):
    """A pleated disc with a cream middle."""
    fan(art, 0, -196, -144, 216, 15, 98, ramp, dip=.93)
    art.sheet(Oval(0, -196, 70), CREAM, rim=(2.4, 3))


def power_rosette(art):
    """It asks for dragon power."""
    rosette(art, VIOLET)
    with art.at(0, -196, scale=1.02):
        icon_power(art)


def note(art, ramp):
    """A card with room for a label, hung from the rosette on two strings."""
    for side in (-1, 1):
        art.line(soft_line((side * 52, -130), (side * 62, -76)), SHADOW, 3.4, .8)
    art.sheet(card(-190, -84, 380, 96, 22), ramp)
    art.sheet(card(-181, -76, 362, 78, 15), CREAM, rim=(1.6, 2), cast=None)
    for side in (-1, 1):
        pin(art, side * 62, -79, 6.5)


def tag(art, x, y):
    """A price tag with a coral string."""
    with art.at(x, y, -24):
        outline = soft((-20, -46, CUT), (20, -46, CUT), (36, -26, CUT), (36, 44, CUT),
                       (-36, 44, CUT), (-36, -26, CUT))
        with art.sheet(Punched(outline, Oval(0, -27, 8)), TAG, shade=right_of((12, -60), (12, 60))):
            art.line(soft_line((-20, 4), (20, 4)), TAG.rim, 5)
            art.line(soft_line((-20, 22), (8, 22)), TAG.rim, 5)
        art.line(soft_line((0, -27), (14, -52), (40, -52)), CORAL.base, 5)


def puff(art, x, y, size):
    """A small cloud."""
    with art.at(x, y, scale=size):
        art.sheet(puffed((-34, 12), (-32, -8), (-10, -18), (16, -16), (34, -2), (32, 14), (12, 18),
                         (-12, 18)), PUFF, shade=soft((-50, 8, CUT), (0, 8), (50, -12, CUT),
                                                 (50, 40, CUT), (-50, 40, CUT)))
