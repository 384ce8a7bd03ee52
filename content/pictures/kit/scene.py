"""python3 -m kit.scene: composes sheets/scene.png, a board in the fen with a popup over it.

python3 -m kit.scene NAME ...: tries up to three new pictures on that board, each on grass and on
dead land.
"""
import sys

from kit.board import on_board
from kit.colours import CORAL, GRASS_A, SHADOW, WHITE
from kit.fen import fen
from kit.paper import Picture
from kit.shapes import Oval, Pen, straight, straight_line
from kit.stage import FOLDER, Stage

WIDTH, HEIGHT = 1280, 720
ZOOM = .458                     # of the board
CORNER = (350, 660)             # its nearest corner

HOLES = {(7, 0), (0, 6)}
CELLS = [(across, away) for across in range(8) for away in range(7) if (across, away) not in HOLES]
DEAD = {(0, 2), (0, 3), (0, 4), (0, 5), (1, 3), (1, 4), (1, 5), (1, 6), (2, 6)}
THINGS = {                      # the cells on which each picture stands
    'home': [(3.5, 4.5)], 'tree_3': [(5, 5), (3, 6), (0, 5), (1, 6)], 'chest': [(6, 2)],
    'flower_1': [(0, 0), (1, 0), (2, 0), (0, 3)], 'flower_2': [(3, 0), (0, 4)],
    'flower_3': [(4, 0), (1, 5)], 'flower_4': [(5, 0)], 'flower_5': [(6, 0)],
    'egg': [(3, 2)], 'dragon_baby': [(2, 1)], 'dragon_adult': [(4, 2)], 'zomblin_1': [(1, 3)],
    'life_essence': [(2, 3)], 'loot_orb': [(6, 4)], 'coin': [(6, 3), (0, 1)], 'gem': [(7, 2)],
    'key': [(5, 2)], 'fog': [(7, 6), (7, 5), (7, 4), (6, 6), (6, 5), (5, 6), (7, 3)]}
FREE = (((1, 1), (0, 2)), ((3, 1), (2, 6)), ((5, 3), (1, 4)))       # for new pictures: grass, dead
SIZES = {'home': 1, 'fog': 1, 'dragon_adult': 1, 'dragon_baby': .98, 'coin': .8, 'gem': .84,
         'life_essence': .86, 'key': .7, 'flower_4': .94, 'flower_5': 1.08}
USUAL_SIZE = .92
IMMUNE = {'zomblin_1'}          # keeps its colours on dead land
HOVERING = {'key': 34}          # pixels above the ground


def main():
    """Fen, board, things, popup."""
    new = dict(zip(sys.argv[1:], FREE))
    stage = Stage(WIDTH, HEIGHT)
    stage.add(fen(WIDTH, HEIGHT))
    board(stage, {**THINGS, **new})
    popup(stage)
    stage.save(FOLDER / 'sheets/scene.png')


def board(stage, things=THINGS):
    """Its shadow on the water, its sides, its cells, and all that stands on them."""
    stage.add(board_shadow())
    back_to_front = sorted(CELLS, key=depth)
    for across, away in back_to_front:
        if (across, away - 1) not in CELLS or (across - 1, away) not in CELLS:
            stage.put('cell_side', *on_screen(across, away), ZOOM, (across, away) in DEAD)
    for across, away in back_to_front:
        green = 'cell_grass_a' if (across + away) % 2 else 'cell_grass_b'
        name = 'cell_dead' if (across, away) in DEAD else green
        stage.put(name, *on_screen(across, away), ZOOM)

    standing = [(cell, name) for name, cells in things.items() for cell in cells]
    for cell, name in sorted(standing, key=lambda thing: depth(thing[0])):
        stand(stage, name, cell)


def stand(stage, name, cell):
    """Puts a picture on the middle of its cell; fog covers the cell from its corner on."""
    across, away = cell
    middle = 0 if name == 'fog' else .5
    x, y = on_screen(across + middle, away + middle)
    is_dead = cell in DEAD and name not in IMMUNE
    size = ZOOM * SIZES.get(name, USUAL_SIZE)
    stage.put(name, x, y - HOVERING.get(name, 0), size, is_dead)


def depth(cell):
    """What is lower on the screen stands in front."""
    return on_screen(*cell)[1]


def on_screen(across, away):
    """Where a point of the board lies on the screen."""
    x, y = on_board(across, away)
    return CORNER[0] + ZOOM * x, CORNER[1] + ZOOM * y


def board_shadow():
    """All cells in one path, so that the shadow is even."""
    art = Picture('board-shadow')
    shadow = Pen(0, 0)
    for across, away in CELLS:
        left, right, near, far = across - .02, across + 1.02, away - .02, away + 1.02
        (shadow.lift(*on_screen(left, near)).to(*on_screen(right, near))
         .to(*on_screen(right, far)).to(*on_screen(left, far)).close())
    with art.at(10, 36):
        art.flat(shadow, '#0b3c4a', .5)
    return art


def popup(stage):
    """A panel that shows a merge, with a button to go on."""
    x, y, width, height = 812, 548, 456, 160
    stage.stretch('panel', x, y, width, height, .5)
    art = Picture('popup')
    arrow = straight((-14, -6), (-3, -6), (-3, -15), (13, 0), (-3, 15), (-3, 6), (-14, 6))
    with art.at(x + 213, y + 84):
        art.sheet(arrow, CORAL, rim=(1.2, 1.6), cast=(1.5, 2.5, .25))
    for middle, radius in ((58, 25), (112, 25), (166, 25), (270, 38)):
        art.flat(Oval(x + middle, y + 107, radius, radius / 2), GRASS_A.base)
    stage.put('button_green', x + 322, y + 60, .36)
    with art.at(x + 380, y + 79):
        art.line(straight_line((-13, 2), (-4, 11), (13, -8)), SHADOW, 6.5, .35)
        art.line(straight_line((-13, 0), (-4, 9), (13, -10)), WHITE, 6.5)
    stage.add(art)
    for middle in (58, 112, 166):
        stage.put('flower_2', x + middle, y + 106, .28)
    stage.put('flower_3', x + 270, y + 109, .33)
    for star_x, star_y, size in ((-38, 10, .24), (38, 10, .24), (0, 4, .32)):
        stage.put('star', x + width / 2 + star_x, y + star_y, size)


if __name__ == '__main__':
    main()
