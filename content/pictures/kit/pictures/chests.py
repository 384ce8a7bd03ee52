"""Chests of five tiers, closed and open."""
from typing import Callable, NamedTuple

from kit.breeds import PLAIN
from kit.colours import CORAL, CREAM, GOLD, LEAF, Ramp
from kit.parts import fan, leaf, pin
from kit.pictures.eggs import shell
from kit.pictures.flowers import marigold
from kit.pictures.icons import lock
from kit.pictures.things import (
    LID, WALL, chest_bands, chest_lid, chest_piece, chest_point, chest_walls, clasp, patch, star)
from kit.pictures.treasure import flat_coin, gems, leaning_coin
from kit.series import series
from kit.shapes import CUT, Oval, right_of, soft, soft_line

WOOD = Ramp('#ffe6bf', '#f0bd80', '#dc9a5c', '#a66a4b')
WOOD_TOP = Ramp('#fff0d6', '#f8d09a', '#f8d09a', WOOD.light)
SEA = Ramp('#c4f0f5', '#5fc0d8', '#3a9cc0', '#236b94')
SEA_TOP = Ramp('#e4fafc', '#8fdbe8', '#8fdbe8', SEA.light)
CHERRY = Ramp('#ffc9bd', '#f47e6c', '#e05a55', '#a3384f')
CHERRY_TOP = Ramp('#ffe0d4', '#ffa28c', '#ffa28c', CHERRY.light)
ROYAL = Ramp('#dfd0ff', '#9d7eea', '#7c5bd2', '#503a9c')
ROYAL_TOP = Ramp('#f0e6ff', '#bfa5f6', '#bfa5f6', ROYAL.light)
GILDED = Ramp('#fff9d0', '#ffdf72', '#ffc53c', '#ea8f36')
GILDED_TOP = Ramp('#fffde6', '#ffefa4', '#ffefa4', GILDED.light)
DARK = '#6b3d3a'


class Lid(NamedTuple):
    """A lid's folds (away, up), from its front edge round to the hinge: closed, and thrown back."""
    closed: tuple
    open: tuple


FLAT = Lid(((0, WALL), (0, WALL + 12), (.05, WALL + 18), (.97, WALL + 18), (1, WALL)),
           ((1.06, WALL + 92), (1.2, WALL + 88), (1.16, WALL)))
ROUND = Lid(LID, ((1.06, WALL + 92), (1.34, WALL + 84), (1.52, WALL + 58), (1.5, WALL + 22),
                  (1.3, WALL)))


class Chest(NamedTuple):
    """The cards that a chest is made of, and what marks its tier."""
    card: Ramp
    top: Ramp               # the lid's upper face, in full light
    bands: Ramp
    crest: Callable         # stands behind the closed lid
    mark: Callable          # drawn on its walls
    loot: Callable          # looks out of the open chest
    lid: Lid = ROUND


def closed_chest(art, chest):
    """The chest as it is found."""
    art.ground_shadow(112, 52, 8, 6)
    chest.crest(art)
    chest_walls(art, chest.card)
    chest_lid(art, chest.card, chest.top, chest.lid.closed)
    chest_bands(art, chest.bands, chest.card.rim, chest.lid.closed)
    clasp(art, chest.bands)
    chest.mark(art)


def open_chest(art, chest):
    """The lid thrown back, light and loot inside."""
    art.ground_shadow(112, 52, 8, 6)
    hinge = (1, WALL)
    end = chest_piece(*((-.02, *fold) for fold in (hinge, *chest.lid.open)))
    edge = chest.lid.open[0]
    inside = chest_piece((-.02, *hinge), (1.02, *hinge), (1.02, *edge), (-.02, *edge))
    art.sheet(end, chest.card)
    art.sheet(inside, chest.card.turned_away())
    art.flat(chest_piece((0, 0, WALL), (1, 0, WALL), (1, 1, WALL), (0, 1, WALL)), DARK)
    middle = chest_point(.5, .5, WALL)
    art.glow(Oval(*middle, 120, 84), (0, '#fff6c4', .9), (1, '#ffe27a', 0))
    with art.at(middle[0], middle[1] + 24):
        chest.loot(art)
    chest_walls(art, chest.card)
    chest_bands(art, chest.bands, chest.card.rim, lid=LID[:1])
    chest.mark(art)


def nothing(_):
    """No crest."""


def bouquet(art):
    """Marigolds behind the lid."""
    for x, y, turn in ((-34, -98, -44), (70, -120, 40)):
        leaf(art, x, y, 56, 28, turn)
    marigold(art, -16, -118, .5)
    marigold(art, 54, -138, .5)
    marigold(art, 18, -142, .68)


def wings(art):
    """A dragon's wings."""
    fan(art, -44, -84, -66, 2, 4, 84, end_radius=104)
    fan(art, 60, -104, 4, 70, 4, 104, end_radius=84)


def rays(art):
    """Coral rays between a dragon's wings."""
    fan(art, 8, -84, -48, 58, 5, 146, CORAL, dip=.74)
    wings(art)


def sprout(art):
    """Two leaves at the foot."""
    x, y = chest_point(0, .2)
    leaf(art, x, y, 44, 22, 24)
    leaf(art, x, y, 42, 20, -36)


def flower(art):
    """A marigold, stuck on the side."""
    marigold(art, *chest_point(0, .52, 34), .36, petals=6)


def jewel(art):
    """A gem at the lock."""
    x, y = chest_point(.5, 0, WALL - 46)
    gems(art, (x, y + 6, .34, 0))


def medal(art):
    """A star at the lock."""
    with art.at(*chest_point(.5, 0, WALL - 16), scale=.4):
        star(art)


def few_coins(art):
    """A handful of coins."""
    leaning_coin(art, 4, 0, .56, -8)
    for x, y in ((-22, 14), (30, 8)):
        flat_coin(art, x, y)


def coins(art):
    """Coins to the rim."""
    leaning_coin(art, -20, 4, .56, -14)
    leaning_coin(art, 34, -4, .5, 12)
    for x, y in ((-34, 16), (10, 14), (46, 2)):
        flat_coin(art, x, y)


def coins_and_gem(art):
    """A gem among coins."""
    gems(art, (4, 6, .66, 6))
    coins(art)


def jewels(art):
    """Gems to the rim."""
    gems(art, (-4, 0, .78, -2), (-48, 8, .56, -20), (48, -4, .56, 18), (-18, 20, .5, -6),
         (22, 16, .5, 10))


def riches(art):
    """A star over coins and gems."""
    with art.at(2, -76, -6, .74):
        star(art)
    gems(art, (-46, 6, .56, -18), (50, -4, .56, 18))
    coins(art)


TIERS = (
    Chest(WOOD, WOOD_TOP, LEAF, nothing, sprout, few_coins, FLAT),
    Chest(SEA, SEA_TOP, CREAM, nothing, patch, coins),
    Chest(CHERRY, CHERRY_TOP, GOLD, bouquet, flower, coins_and_gem),
    Chest(ROYAL, ROYAL_TOP, GOLD, wings, jewel, jewels),
    Chest(GILDED, GILDED_TOP, CORAL, rays, medal, riches),
)
for tier, chest in enumerate(TIERS, 1):
    series(closed_chest, {f'chest_{tier}': (chest,)})
    series(open_chest, {f'chest_{tier}_open': (chest,)})


def laurel(art):
    """Leaves to both sides of the lid."""
    for side in (-1, 1):
        for turn, length in ((18, 62), (44, 58), (72, 50)):
            leaf(art, 6 + 46 * side, -96, length, 26, turn * side)


def egg_in_laurel(art):
    """An egg behind the lid, for the big ones."""
    laurel(art)
    with art.at(12, -62, 6, .62):
        shell(art, PLAIN)


def lock_tag(art):
    """A padlock on a label: not open yet."""
    x, y = chest_point(.5, 0, WALL + 2)
    art.line(soft_line((x - 30, y - 2), (x, y + 8), (x + 30, y - 14)), CORAL.base, 7)
    outline = soft((-26, -2, CUT), (-14, -16, CUT), (14, -16, CUT), (26, -2, CUT), (26, 56, CUT),
                   (-26, 56, CUT))
    with art.at(x, y + 8, -5):
        art.sheet(outline, CREAM, shade=right_of((12, -30), (12, 70)))
        pin(art, 0, -5, 5)
        with art.at(0, 31, scale=.36):
            lock(art)


for tier, chest in enumerate(TIERS[1:4], 1):
    series(closed_chest, {
        f'victory_{tier}': (chest._replace(crest=laurel, mark=lock_tag),),
        f'victory_{tier}_big': (chest._replace(crest=egg_in_laurel, mark=lock_tag),)})
