"""Loot orbs of six tiers: the better the gift, the richer its bubble."""
from kit.colours import CORAL, CREAM, GOLD, PINK, SKY, VIOLET
from kit.paper import picture
from kit.parts import fan, leaf
from kit.pictures.flowers import crown_petals
from kit.pictures.things import bubble, parcel, ribbon, star
from kit.shapes import CUT, Oval, right_of, soft, straight

BLUE = ('#cfeaff', '#6fb0ea')
LILAC = ('#eaddff', '#a586ea')
SUNNY = ('#fff3c4', '#ffc65a')


@picture
def loot_orb_1(art):
    """A small bubble with an envelope."""
    art.ground_shadow(46, 20, 6, strength=.4)
    with art.at(0, -94, scale=.76), bubble(art):
        envelope(art)


@picture
def loot_orb_2(art):
    """A parcel on two leaves."""
    art.ground_shadow(60, 26, 6, strength=.4)
    with art.at(0, -112, scale=.9), bubble(art, '#d2f9c8'):
        parcel(art)
    leaf(art, -4, -22, 64, 32, -64, curl=.3)
    leaf(art, 4, -22, 64, 32, 62, curl=-.3)


@picture
def loot_orb_3(art):
    """A blue parcel, tied with a ribbon."""
    art.ground_shadow(62, 26, 6, strength=.4)
    with art.at(0, -116, scale=.96), bubble(art, SKY.rim, BLUE):
        parcel(art, SKY, GOLD)
    with art.at(0, -34, scale=1.1):
        ribbon(art)


@picture
def loot_orb_4(art):
    """A pink parcel with a dragon's wings."""
    with art.at(0, 0, scale=.9):
        art.ground_shadow(66, 28, 6, strength=.4)
        fan(art, -52, -112, -112, -22, 4, 78, end_radius=96)
        fan(art, 52, -112, 22, 112, 4, 96, end_radius=78)
        with art.at(0, -120, scale=.96), bubble(art, PINK.rim):
            parcel(art, PINK, CREAM)


@picture
def loot_orb_5(art):
    """A violet parcel in a wreath of petals."""
    with art.at(0, 0, scale=.84):
        art.ground_shadow(72, 30, 6, strength=.4)
        wreath(art, -132, PINK, 66, 126)
        with art.at(0, -132, scale=.96), bubble(art, VIOLET.rim, LILAC):
            parcel(art, VIOLET, GOLD)


@picture
def loot_orb_6(art):
    """A gold parcel in a wreath of gold points, with wings and a star."""
    with art.at(0, 0, scale=.76):
        art.ground_shadow(80, 32, 6, strength=.4)
        fan(art, -40, -150, -106, -30, 4, 128, end_radius=150)
        fan(art, 40, -150, 30, 106, 4, 150, end_radius=128)
        wreath(art, -144, CORAL, 62, 116, turn=20)
        wreath(art, -144, GOLD, 58, 134)
        with art.at(0, -144, scale=.96), bubble(art, GOLD.rim, SUNNY):
            parcel(art, CORAL, GOLD)
        with art.at(0, -250, scale=.5):
            star(art)


def wreath(art, y, ramp, width, length, turn=0):
    """Pointed petals behind a bubble with its middle at `y`, the lowest ones first."""
    with art.at(0, y + 104):
        crown_petals(art, ramp, width, [(angle + turn, length) for angle in (160, 120, 80, 40, 0)])


def envelope(art):
    """A cream letter with a coral seal."""
    with art.at(-2, 2, -7):
        art.sheet(straight((-50, -32), (50, -32), (50, 36), (-50, 36)), CREAM,
                  shade=right_of((0, 6), (50, 36)))
        art.sheet(soft((-50, -32, CUT), (50, -32, CUT), (6, 10), (-6, 10)), CREAM)
        art.sheet(Oval(0, 4, 13), CORAL, shade=right_of((4, -20), (4, 20)))
