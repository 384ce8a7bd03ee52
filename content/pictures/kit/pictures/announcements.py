"""What the server shows of live events, a wide picture each and one for its button, and of offers."""
from kit.colours import GRASS_A, KRAFT, WHITE, Ramp
from kit.paper import picture
from kit.pictures.backdrops import layer, morning_cloud, stamp
from kit.pictures.chests import TIERS, closed_chest
from kit.pictures.events import (
    LARGE, MIDDLE, MOON, NIGHT, NOTHING, SMALL, event_charger, full_moon, moon, wrapped)
from kit.pictures.life import orb
from kit.pictures.mushrooms import mushroom_2, mushroom_4, mushroom_5
from kit.pictures.things import star_corners
from kit.pictures.toys import (
    sky_toy_1, sky_toy_3, sky_toy_4, toy_1, toy_5)
from kit.shapes import CUT, Oval, card, soft, straight

WIDE = {'frame': (0, 0, 960, 440)}
BUTTON = {'frame': (-100, -100, 200, 200)}


def stand(art, draw, x, y, size=1, turn=0):
    """A thing of the board in the picture."""
    with art.at(x, y, turn, size):
        draw(art)


def morning(art, plain, rings, middle, clouds):
    """A meadow under a bright sky: rings of paper around the light, and clouds, each (x, y, size)."""
    art.flat(card(0, 0, 960, 440, 0), plain)
    for radius, colour in rings:
        layer(art, Oval(*middle, radius, radius * .8), colour, WHITE, cast=(3, 5, .08))
    cloud = stamp(art, morning_cloud)
    for x, y, size in clouds:
        cloud(x, y, size)
    ground(art, GRASS_A)


def ground(art, ramp):
    """A meadow on two layers of kraft."""
    shore = soft((-20, 330, CUT), (160, 300), (420, 318), (700, 292), (980, 322, CUT), (980, 460, CUT),
                 (-20, 460, CUT))
    for down, card_ramp in ((16, KRAFT.turned_away()), (8, KRAFT), (0, ramp)):
        with art.at(0, down):
            art.sheet(shore, card_ramp, cast=(0, -4, .16))


@picture(**WIDE)
def teaser_toys(art):
    """Toys in the morning wind."""
    morning(art, '#a9e3ef', ((430, '#c2eef0'), (290, '#dcf7ee')), (520, 260), ((290, 90, .6), (880, 80, .9)))
    for draw, x, y, size in ((sky_toy_4, 120, 350, .92), (toy_5, 530, 384, 1.04), (sky_toy_3, 760, 350, 1),
                             (toy_1, 300, 398, .94), (toy_1, 890, 404, .8), (sky_toy_1, 320, 190, .7)):
        stand(art, draw, x, y, size)


@picture(**WIDE)
def teaser_moon(art):
    """A moon that came down among the mushrooms."""
    art.flat(card(0, 0, 960, 440, 0), '#2d3a86')
    for radius, colour in ((420, '#37489c'), (290, '#4860b8'), (190, '#5f7bd0')):
        layer(art, Oval(480, 200, radius, radius * .8), colour, NIGHT.light, cast=(3, 5, .1))
    for x, y, size in ((80, 70, 16), (210, 150, 10), (300, 50, 12), (700, 60, 14), (800, 160, 10),
                       (900, 60, 18), (620, 130, 8)):
        art.sheet(straight(*star_corners(x, y, size, size * .48)), MOON, rim=(1.2, 1.6), cast=None)
    moon(art, 480, 168, 2.3, full=True)
    ground(art, Ramp('#a6d6c8', '#6fb3ad', '#5a9ea2', '#3d7a8c'))
    for draw, x, y, size in ((mushroom_5, 200, 378, 1), (mushroom_4, 780, 376, 1), (mushroom_2, 890, 402, .9),
                             (mushroom_2, 80, 404, .9)):
        stand(art, draw, x, y, size)
    with art.at(486, 388, scale=.95):
        closed_chest(art, NOTHING._replace(bands=MOON))


@picture(**WIDE)
def teaser_kettle(art):
    """A kettle on the boil, and all the post that waits for it."""
    morning(art, '#ffdca6', ((430, '#ffe7bd'), (290, '#fff1d4')), (480, 230),
            ((250, 96, 1), (150, 170, .6), (560, 60, .5), (820, 120, .7)))
    stand(art, event_charger, 470, 388, 1.35)
    for parcel, x, y, size in ((LARGE, 160, 380, 1.05), (MIDDLE, 290, 398, 1), (SMALL, 60, 404, 1),
                               (LARGE, 800, 384, 1.1), (SMALL, 680, 400, 1.1), (MIDDLE, 908, 404, 1),
                               (SMALL, 168, 230, .9)):
        with art.at(x, y, scale=size):
            wrapped(art, *parcel)


@picture(**BUTTON)
def button_toys(art):
    """A carousel."""
    stand(art, toy_5, 0, 74, .48)


@picture(**BUTTON)
def button_moon(art):
    """A chest under a full moon."""
    with art.at(-4, 42, scale=.62):
        closed_chest(art, NOTHING._replace(bands=MOON, crest=full_moon))


@picture(**BUTTON)
def button_kettle(art):
    """A kettle on its stove."""
    stand(art, event_charger, -2, 76, .62)


@picture(**BUTTON)
def offer_weekend(art):
    """A life orb that rises behind a chest."""
    with art.at(-4, 60, scale=.62):
        closed_chest(art, TIERS[2]._replace(crest=rising_orb))


def rising_orb(art):
    """Seen whole but for its foot."""
    orb(art, 6, -150, 66)
