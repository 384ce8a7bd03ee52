"""Monuments that dragons build to themselves: a statue of every age, two cells by two."""
from kit.breeds.breed import Breed
from kit.colours import CORAL, GOLD, TEAL, Ramp
from kit.paper import picture
from kit.parts import limb
from kit.pictures.dragons import adult
from kit.pictures.eggs import shell
from kit.pictures.flowers import marigold
from kit.pictures.great_dragons import great
from kit.pictures.stones import CARVED, PALE, ROSE, SAND, SLATE, moss, stone
from kit.pictures.young_dragons import baby, child
from kit.shapes import CUT, Oval, left_of, right_of, soft, soft_line, straight

FAR_STONE = Ramp(PALE.light, PALE.shade, PALE.shade, CARVED)


class Carved(Breed):
    """Pale stone. Only the lantern is real."""
    skin, ink, cheek = SLATE, CARVED, ROSE.base
    wing_card, wing_dip = PALE, .84
    shell, mark = PALE, SLATE

    def buds(self, art):
        """Stumps of horns."""
        limb(art, FAR_STONE, (18, -44, 17), (30, -62, 13), (30, -78, 0))
        limb(art, PALE, (-4, -50, 18), (8, -70, 14), (6, -88, 0))

    def crest(self, art):
        """Horns of a lighter stone."""
        limb(art, FAR_STONE, (26, -30, 22), (52, -58, 17), (54, -88, 0))
        limb(art, PALE, (4, -40, 24), (26, -70, 19), (24, -102, 0))
        self.ear(art)

    def collar(self, art):
        """Somebody has hung a wreath on it."""
        for x, y, size in ((-30, 42, .3), (-2, 56, .36), (28, 46, .3)):
            marigold(art, x, y, size, 6)


STATUE = Carved()


def drum(art, y, half, height, ramp):
    """A round step that stands on `y`; answers the height of its top."""
    flat, top = half * .34, y - height
    side = soft((-half, top, CUT), (-half * .98, y - 4), (-half * .6, y + flat * .8), (0, y + flat),
                (half * .6, y + flat * .8), (half * .98, y - 4), (half, top, CUT))
    art.sheet(side, ramp, cast=(2, 7, .3), light=left_of((-half * .5, top - 9), (-half * .56, y + 60)),
              shade=right_of((half * .4, top - 9), (half * .44, y + 60)))
    art.sheet(Oval(0, top, half, flat), ramp._replace(base=ramp.light), cast=None)
    return top


def garland(art, y, half, ramps):
    """Pennants round the front of a step whose top is at `y`."""
    drop = half * .34
    art.line(soft_line((-half * .96, y + 8), (0, y + drop + 14), (half * .96, y + 8)), CARVED, 3)
    for place, ramp in zip((-.66, -.33, 0, .33, .66), ramps):
        with art.at(place * half, y + 10 + drop * (1 - place * place), -place * 22):
            art.sheet(straight((-12, 0), (12, 0), (0, 30)), ramp, shade=right_of((2, -4), (0, 32)))


def pebbles(art, x, y):
    """What the masons left."""
    stone(art, x, y, 54, 34, ROSE)
    stone(art, x + 34, y + 10, 32, 22, SAND)


@picture
def monument_1(art):
    """A stone egg on a mossy step."""
    art.ground_shadow(176, 74, 10, 8)
    top = drum(art, 0, 150, 44, SLATE)
    moss(art, -70, top + 34, 120)
    with art.at(6, top + 24, scale=1.25):
        art.ground_shadow(60, 22, 4, -24)
        shell(art, STATUE)
    marigold(art, -98, top + 16, .4, 6)
    pebbles(art, 96, 48)


@picture
def monument_2(art):
    """A hatchling that is just out."""
    art.ground_shadow(180, 76, 10, 8)
    top = drum(art, drum(art, 0, 156, 40, SLATE), 124, 40, SAND)
    with art.at(-6, top + 14, scale=1.3):
        baby(art, STATUE)
    moss(art, -96, -10, 104)
    pebbles(art, 92, 50)


@picture
def monument_3(art):
    """A young one sets off, over a string of pennants."""
    art.ground_shadow(186, 80, 10, 8)
    step = drum(art, drum(art, 0, 162, 40, SLATE), 134, 66, SAND)
    garland(art, step, 134, (CORAL, GOLD, TEAL, GOLD, CORAL))
    with art.at(-8, step + 16, scale=1.24):
        child(art, STATUE)
    marigold(art, -128, -26, .42, 6)
    pebbles(art, 96, 54)


@picture
def monument_4(art):
    """A grown one with a wreath, on three steps."""
    art.ground_shadow(192, 82, 10, 8)
    step = drum(art, drum(art, drum(art, 0, 168, 40, SLATE), 146, 38, ROSE), 122, 60, SAND)
    garland(art, step, 122, (TEAL, CORAL, GOLD, CORAL, TEAL))
    with art.at(-4, step + 14, scale=1.16):
        adult(art, STATUE)
    moss(art, -106, -12, 96)
    marigold(art, 124, -22, .42, 6)


@picture(scale=.94)
def monument_5(art):
    """The great one, with gold leaf on its wings and the first egg at its feet."""
    art.ground_shadow(204, 88, 10, 8)
    step = drum(art, drum(art, drum(art, 0, 180, 40, SLATE), 160, 40, PALE), 138, 70, SAND)
    garland(art, step, 138, (GOLD, CORAL, TEAL, CORAL, GOLD))
    with art.at(4, step + 16, scale=1.06):
        great(art, STATUE)
    pebbles(art, 104, 58)
