"""What lies on the islands of the world map and between them: levels, paths, towers, clouds.

A level's disc tells its kind by its edge and its state by its face; what stands on it tells both
again, without colour.
"""
import math

from kit.colours import (
    CORAL, CREAM, GOLD, GREY, INK, KRAFT, LEAF, PLUM, SHADOW, VIOLET, WHITE, Ramp)
from kit.fen import paper_boat
from kit.paper import picture
from kit.parts import fan, pin
from kit.pictures.awards import folded_star
from kit.pictures.chests import TIERS, closed_chest
from kit.pictures.ground import FAR_FOG, MIDDLE_FOG, NEAR_FOG
from kit.pictures.icons import icon_camp, icon_gift, lock
from kit.pictures.zomblins import LIME, zomblin_1
from kit.shapes import (
    CUT, Oval, Pen, below, card, left_of, puffed, right_of, soft, soft_line, straight_line)

FADED = Ramp('#eaf1ec', '#c3d0ca', '#aabbb4', '#7c9194')        # a closed level's face
DISC = 66, 33


@picture(detail=2)
def map_level_open(art):
    """Ready to be played."""
    disc(art, CORAL, CORAL)
    pennant(art, CREAM, CORAL)


@picture(detail=2)
def map_level_won(art):
    """A star on gold."""
    disc(art, CORAL, GOLD)
    standing_star(art, 0, 0, 1)


@picture(detail=2)
def map_challenge_open(art):
    """A race against the sand."""
    disc(art, VIOLET, VIOLET)
    hourglass(art)


@picture(detail=2)
def map_challenge_won(art):
    """The sand has been beaten."""
    disc(art, VIOLET, GOLD)
    hourglass(art)
    standing_star(art, 34, 14, .62)


@picture
def map_challenge_locked(art):
    """A challenge that is closed so far."""
    disc(art, VIOLET, FADED)
    hourglass(art)
    standing_lock(art, 36, 14, .62)


@picture(detail=2)
def map_zomblin_open(art):
    """A zomblin holds this place."""
    disc(art, PLUM, PLUM)
    held_by_zomblins(art)


@picture(detail=2)
def map_zomblin_won(art):
    """The zomblins left their flag."""
    disc(art, PLUM, GOLD)
    pennant(art, PLUM, GREY)
    standing_star(art, 32, 14, .62)


@picture
def map_zomblin_locked(art):
    """Zomblins behind a lock."""
    disc(art, PLUM, FADED)
    held_by_zomblins(art)
    standing_lock(art, 36, 14, .62)


@picture
def map_camp_open(art):
    """The way home."""
    disc(art, LEAF, LEAF)
    camp(art)


@picture
def map_camp_won(art):
    """Home, all of it healed."""
    disc(art, LEAF, GOLD)
    for side in (-1, 1):
        fan(art, side * 10, -38, side * 26, side * 78, 3, 84, end_radius=74, dip=.88)
    camp(art)


def disc(art, edge, face):
    """A thick disc that lies on the map."""
    rx, ry = DISC
    drum = Pen(-rx, 0).to(-rx, 15).arc(rx, ry, (rx, 15), clockwise=False).to(rx, 0).close()
    art.sheet(drum, edge, shade=right_of((18, -40), (18, 80)), cast=(5, 8, .34))
    art.sheet(Oval(0, 0, rx, ry), face, cast=None, light=left_of((40, -50), (-20, 0), (-60, 40)))
    art.line(Oval(1, 1, rx - 12, ry - 7), face.rim, 3, .85, dash='9 7')


def pennant(art, ramp, stripe):
    """A flag on a stick."""
    art.flat(Oval(6, 3, 16, 6), SHADOW, .35)
    art.sheet(card(-9, -96, 8, 98, 4), KRAFT, rim=(1.6, 1.6), shade=right_of((-4, -99), (-4, 9)))
    cloth = soft((-3, -92, CUT), (22, -96), (52, -86, CUT), (38, -70, CUT), (52, -48, CUT),
                 (22, -54),
                 (-3, -46, CUT))
    with art.sheet(cloth, ramp, shade=right_of((26, -110), (18, -70), (26, -30))):
        art.line(soft_line((-6, -69), (22, -75), (60, -69)), stripe.base, 11)
    pin(art, -5, -97, 6)


def standing_star(art, x, y, size):
    """A star that stands on one of its folds."""
    art.flat(Oval(x + 5, y + 3, 30 * size, 10 * size), SHADOW, .32)
    with art.at(x, y - 43 * size, scale=size):
        folded_star(art, GOLD)


def standing_lock(art, x, y, size):
    """A lock as high as a star."""
    art.flat(Oval(x + 6, y + 3, 32 * size, 11 * size), SHADOW, .32)
    with art.at(x, y - 42 * size, scale=.64 * size):
        lock(art)


def hourglass(art):
    """Gold sand between two violet plates."""
    art.flat(Oval(6, 3, 36, 11), SHADOW, .35)
    glass = soft((-25, -84, CUT), (25, -84, CUT), (20, -60), (5, -46), (20, -30), (25, -8, CUT),
                 (-25, -8, CUT), (-20, -30), (-5, -46), (-20, -60))
    with art.sheet(glass, Ramp(WHITE, '#dff7f7', '#c5ecef', '#93cdd9')):
        art.flat(soft((-22, -68, CUT), (22, -68, CUT), (4, -48), (-4, -48)), GOLD.base)
        art.line(straight_line((1, -48), (1, -12)), GOLD.base, 4)
        art.flat(soft((-30, -4, CUT), (0, -28), (30, -4, CUT)), GOLD.shade)
    for y in (-96, -10):
        art.sheet(card(-33, y, 66, 14, 6), CORAL, shade=right_of((12, y - 20), (12, y + 40)))


def held_by_zomblins(art):
    """One of them, with its brush."""
    with art.at(-4, 2, scale=.56):
        zomblin_1(art)


def camp(art):
    """The hut of the camp's icon."""
    with art.at(0, -40, scale=1.1):
        icon_camp(art)


@picture
def map_stitch(art):
    """One stitch of a path, laid along it by the game."""
    stitch(art, (-17, 0), (17, 0))


def path(art, line, stitches):
    """Stitches along a line of points close to each other."""
    lengths = [0]
    for here, there in zip(line, line[1:]):
        lengths.append(lengths[-1] + math.dist(here, there))

    def point(share):
        """A point of the line, by its share of the length."""
        goal = share * lengths[-1]
        index = max(step for step in range(len(line) - 1) if lengths[step] <= goal)
        part = (goal - lengths[index]) / (lengths[index + 1] - lengths[index])
        (x, y), (next_x, next_y) = line[index], line[index + 1]
        return x + (next_x - x) * part, y + (next_y - y) * part

    for index in range(stitches):
        stitch(art, point((index + .18) / stitches), point((index + .82) / stitches))


def stitch(art, start, end):
    """A cream thread that comes out of one hole and goes into the next."""
    for x, y in (start, end):
        art.flat(Oval(x, y + 1, 8, 6), SHADOW, .4)
    line = straight_line(start, end)
    with art.at(2, 5):
        art.line(line, SHADOW, 10, .28)
    art.line(line, KRAFT.light, 11)
    with art.at(-.6, -1.8):
        art.line(line, CREAM.base, 7.5)


@picture
def map_cloud_1(art):
    """A long cloud that hides an island's end."""
    map_cloud(art, 210, 78, 11)


@picture
def map_cloud_2(art):
    """A round cloud."""
    map_cloud(art, 140, 76, 9)


@picture
def map_cloud_3(art):
    """A small one that drifts."""
    map_cloud(art, 88, 42, 7)


def map_cloud(art, rx, ry, puffs):
    """Three tissue sheets, the smallest on top."""
    art.sheet(puff_ring(0, 0, rx, ry, puffs), FAR_FOG, cast=(8, 22, .24))
    art.sheet(puff_ring(-rx * .03, -ry * .16, rx * .84, ry * .78, puffs - 1, .5), MIDDLE_FOG)
    x, y = -rx * .1, -ry * .34
    art.sheet(puff_ring(x, y, rx * .6, ry * .54, puffs - 3), NEAR_FOG,
              shade=below((-rx, y + ry * .4), (x, y + ry * .26), (rx, y - ry * .2)))
    curl = [(x + math.cos(step * .5) * (1.5 + step * 1.1) * 1.4,
             y + math.sin(step * .5) * (1.5 + step * 1.1))
            for step in range(16)]
    art.line(soft_line(*curl), '#b6d6de', 4)


def puff_ring(x, y, rx, ry, puffs, start=0):
    """A cloud round (x, y)."""
    angles = [math.tau * (puff + start) / puffs for puff in range(puffs)]
    return puffed(*((x + math.sin(angle) * rx * .84, y - math.cos(angle) * ry * .8)
                    for angle in angles))


@picture
def tower_camp(art):
    """Bars the way home."""
    tower(art)
    with art.at(0, -100, scale=.72):
        icon_camp(art)


@picture
def tower_star(art):
    """Bars the way to the stars."""
    tower(art)
    with art.at(0, -100, scale=.76):
        folded_star(art, GOLD)


@picture
def tower_boat(art):
    """Bars the way to the quest giver."""
    tower(art)
    paper_boat(art, 0, -88, .52)


@picture
def tower_gift(art):
    """Bars the way to a level's rewards."""
    tower(art)
    with art.at(0, -100, scale=.68):
        icon_gift(art)


@picture
def tower_chest(art):
    """Bars the way to a chest."""
    tower(art)
    with art.at(0, -78, scale=.34):
        closed_chest(art, TIERS[1])


def tower(art):
    """A crooked scrap tower that drips with dead paint, with a board for what it bars."""
    paint_spill(art)
    art.ground_shadow(104, 44, 10)
    for side in (-1, 1):                # two horns, like a zomblin's ears
        horn = soft((side * 34, -214, CUT), (side * 66, -244), (side * 96, -306, CUT),
                    (side * 92, -248), (side * 60, -196, CUT))
        art.sheet(horn, PLUM if side < 0 else PLUM.turned_away(),
                  shade=below((-120, -250), (120, -190)))
    body = soft((-58, -206, CUT), (-46, -120), (-74, 6, CUT), (-30, 18), (30, 18), (78, 4, CUT),
                (52, -110), (62, -212, CUT))
    art.sheet(body, PLUM, light=left_of((-34, -230), (-22, -110), (-40, 40)),
              shade=right_of((26, -230), (20, -110), (36, 40)))
    crown = soft((-74, -236, CUT), (-50, -222, CUT), (-34, -250, CUT), (-12, -228, CUT),
                 (8, -262, CUT), (24, -230, CUT), (46, -252, CUT), (54, -226, CUT), (78, -240, CUT),
                 (70, -186, CUT), (0, -174), (-66, -182, CUT))
    art.sheet(crown, PLUM, shade=right_of((30, -270), (24, -160)))
    drips = soft((-67, -190, CUT), (0, -182), (70, -194, CUT), (68, -170), (58, -152), (48, -172),
                 (32, -168), (24, -176), (8, -172), (-2, -164), (-12, -140), (-24, -166),
                 (-40, -172),
                 (-52, -158), (-64, -174))
    art.sheet(drips, GREY, cast=(2, 4, .3), shade=right_of((28, -220), (28, -100)))
    for x, y, radius in ((-24, -206, 15), (24, -208, 11)):
        art.sheet(Oval(x, y, radius), LIME, rim=(0, 0), cast=(1.5, 2.5, .3))
        art.flat(Oval(x - radius * .3, y + radius * .15, radius * .4, radius * .48), INK)
    with art.at(0, -92, -3):
        art.sheet(card(-56, -48, 112, 90, 8), KRAFT.turned_away(), cast=(3, 7, .36))
        art.sheet(card(-49, -41, 98, 76, 5), CREAM, cast=None)
        for x, y in ((-48, -40), (48, -40)):
            pin(art, x, y, 6)


def paint_spill(art):
    """Dead paint on the ground."""
    art.flat(soft((-126, 4), (-84, -22), (0, -30), (88, -22), (132, 2), (96, 20), (60, 22),
                  (40, 38),
                  (10, 26), (-50, 34), (-84, 20)), GREY.light, .9)
