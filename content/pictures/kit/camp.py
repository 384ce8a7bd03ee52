"""python3 -m kit.camp: composes sheets/camp.png, a full camp for the game's box."""
from kit.board import on_board
from kit.colours import INK
from kit.fen import fen
from kit.paper import Picture
from kit.shapes import Pen, card
from kit.stage import FOLDER, Stage
from kit.ui_sample import FAINT_INK, on_colour

WIDTH, HEIGHT = 1920, 1080
ZOOM = .495                     # of the board
CORNER = (560, 1046)            # its nearest corner
SHORE = 64                      # how far down the fen begins
HUD = .75                       # the interface is drawn for a screen 1440 units high

# The farthest row first: grass, sand, dead land; white or purple fog over dead land.
GROUND = ('  dddgggppp ',
          ' ddddgggfppp',
          'ddddggggffpp',
          'dddggggggff ',
          'dddgggggggf ',
          ' dgggggggss ',
          'gggggggggss ',
          'gggggggggss ',
          ' ggggggggss ',
          '  gggggggs  ')
FOGS = {'f': ('fog',), 'p': ('fog_purple_1', 'fog_purple_2', 'fog_purple_3')}
CELLS = {(across, away): sign
         for away, row in enumerate(reversed(GROUND))
         for across, sign in enumerate(row) if sign != ' '}

THINGS = {
    'home': [(7, 7)], 'home_4': [(6, 9)], 'tree_3': [(2, 9), (4, 9), (3, 8), (0, 7)],
    'tree_4': [(3, 9)], 'tree_7': [(7, 9)], 'tree_6': [(1, 8)],
    'stone_2': [(2, 8), (0, 2), (1, 2)], 'zomblin_cave': [(4, 8)], 'bush_4': [(7, 8)],
    'bush_2': [(1, 7), (0, 3), (1, 3)], 'mushroom_4': [(2, 7)], 'flower_4': [(3, 7)],
    'life_essence_1': [(4, 7)], 'bush_5': [(5, 7)], 'flower_3': [(0, 6), (7, 2), (8, 2)],
    'zomblin_2': [(1, 6)], 'zomblin_1': [(2, 6)], 'life_essence_3': [(3, 6)], 'bricks_2': [(4, 6)],
    'egg_star': [(5, 6)], 'dragon_flower_great': [(8, 6)], 'mushroom_2': [(0, 5), (3, 2), (4, 2)],
    'flower_2': [(1, 5), (6, 1), (7, 1)],
    'flower_1': [(2, 5), (8, 5), (1, 4), (5, 0), (6, 0), (7, 0)], 'dragon_star_adult': [(4, 5)],
    'coins_2': [(6, 5)], 'chest_5_open': [(7, 5)], 'bush_3': [(9, 5)], 'mushroom_6': [(2, 4)],
    'life_essence_2': [(3, 4)], 'mushroom_1': [(4, 4), (3, 3), (4, 3), (4, 1)],
    'living_stone_2': [(5, 4)], 'egg_stone': [(6, 4)], 'dragon_adult': [(7, 4)],
    'dragon_stone_adult': [(8, 4)], 'sky_toy_4': [(9, 4)], 'shell_5': [(10, 4)],
    'dragon_water_child': [(2, 3)], 'egg': [(5, 3)], 'coin': [(6, 3)], 'gems_1': [(7, 3)],
    'toy_1': [(8, 3)], 'dragon_water_adult': [(9, 3)], 'shell_4': [(10, 3)], 'stone_3': [(2, 2)],
    'mushroom_3': [(5, 2)], 'flower_5': [(6, 2)], 'shell_2': [(9, 2)], 'shell_3': [(10, 2)],
    'stone_1': [(1, 1), (2, 1)], 'bush_1': [(3, 1), (9, 0)], 'dragon_baby': [(5, 1)],
    'loot_orb_3': [(8, 1)], 'toy_2': [(9, 1)], 'shell_1': [(10, 1)], 'tree_1': [(2, 0), (3, 0)],
    'tree_2': [(4, 0)], 'key_moon': [(8, 0)]}
MARKER = (10.15, 7.85)          # what the purple fog asks for
GROUNDS = {
    'g': ('cell_grass_a', 'cell_grass_b', 'cell_grass_c', 'cell_grass_d'),
    's': ('cell_sand_a', 'cell_sand_b'), 'd': ('cell_dead',), 'f': ('cell_dead',),
    'p': ('cell_dead',)}
PURSE = (('icon_coin', '12,480', .8), ('icon_stone', '3,150', .55), ('icon_gem', '264', .4),
         ('icon_energy', '7', .7))
PLACES = (('icon_map', ''), ('icon_shop', '2'), ('icon_book', ''), ('icon_calendar', '1'),
          ('icon_settings', ''))
SIZES = {'home': 1, 'home_4': 1}
USUAL_SIZE = .92
IMMUNE = ('zomblin', 'nexus')   # keep their colours on dead land


def main():
    """Water, board, things, HUD, logo."""
    stage = Stage(WIDTH, HEIGHT)
    water(stage)
    board(stage)
    stage.put('area_marker_key', *on_screen(*MARKER), ZOOM)
    hud(stage)
    stage.save(FOLDER / 'sheets/camp.png')


def water(stage):
    """The fen, grown to this screen and moved below the HUD, and the board's shadow on it."""
    far = Picture('camp-water')
    far.flat(card(0, 0, WIDTH, HEIGHT, 0), '#21909a')
    stage.add(far)
    stage.layers.append(f'<g transform="translate(0 {SHORE}) scale({WIDTH / 1280})">'
                        f'{fen(1280, 720).markup()}</g>')
    shadow = Pen(0, 0)
    for across, away in CELLS:
        (shadow.lift(*on_screen(across - .02, away - .02)).to(*on_screen(across + 1.02, away - .02))
         .to(*on_screen(across + 1.02, away + 1.02)).to(*on_screen(across - .02, away + 1.02))
         .close())
    art = Picture('camp-shadow')
    with art.at(12, 44):
        art.flat(shadow, '#0b3c4a', .5)
    stage.add(art)


def board(stage):
    """Sides, cells, and all that stands on them, from back to front."""
    for cell in back_to_front(CELLS):
        across, away = cell
        if (across, away - 1) not in CELLS or (across - 1, away) not in CELLS:
            side = 'cell_side_sand' if CELLS[cell] == 's' else 'cell_side'
            stage.put(side, *on_screen(*cell), ZOOM, is_dead(cell))
    for cell in back_to_front(CELLS):
        stage.put(one_of(GROUNDS[CELLS[cell]], cell), *on_screen(*cell), ZOOM)

    standing = [(cell, name) for name, cells in THINGS.items() for cell in cells]
    standing += [(cell, one_of(FOGS[sign], cell)) for cell, sign in CELLS.items() if sign in FOGS]
    for cell, name in sorted(standing, key=lambda thing: on_screen(*thing[0])[1]):
        stand(stage, name, cell)


def one_of(names, cell):
    """The one of several like pictures that a cell gets."""
    return names[(cell[0] + cell[1] * 3) % len(names)]


def stand(stage, name, cell):
    """Puts a picture on the middle of its cells; fog covers a cell from its corner on."""
    across, away = cell
    if name.startswith('fog'):
        stage.put(name, *on_screen(across, away), ZOOM)
        return
    middle = 0 if name.startswith('home') else .5
    pale = is_dead(cell) and not name.startswith(IMMUNE)
    x, y = on_screen(across + middle, away + middle)
    stage.put(name, x, y + 4, ZOOM * SIZES.get(name, USUAL_SIZE), pale)


def hud(stage):
    """What one owns above, ways to other places on the right, what is held in the corner."""
    for index, (icon, amount, share) in enumerate(PURSE):
        currency(stage, 60 + index * 262, 22, icon, amount, share)
    for index, (icon, news) in enumerate(PLACES):
        way(stage, WIDTH - 116, 22 + index * 112, icon, news)
    stage.stretch('info_bar', 0, HEIGHT - 150, 470, 150, HUD)
    stage.fit('flower_5', 18, HEIGHT - 122, 110, 110)
    stage.text(142, HEIGHT - 78, 'Dusk Crown', 32, INK)
    stage.text(142, HEIGHT - 40, 'Level 5 · the last of its kind', 20, FAINT_INK)
    stage.put('logo', WIDTH - 336, HEIGHT - 60, .46)


def currency(stage, x, y, icon, amount, share):
    """A bar with its icon, its amount and the button that gets more."""
    width, height = 226, 69
    stage.stretch('currency_bar', x, y, width, height, HUD)
    stage.stretch('currency_fill', x, y, max(width * share, 100), height, HUD)
    stage.fit(icon, x - 30, y - 6, 76, 76)
    stage.put('plus_button', x + width - 48, y - 3, HUD)
    on_colour(stage, x + 112, y + 43, amount, 29)


def way(stage, x, y, icon, news):
    """A round button, with the number of things that are new."""
    stage.put('round_button', x, y, HUD)
    stage.fit(icon, x + 19, y + 17, 56, 56)
    if news:
        stage.put('badge_red', x + 58, y - 8, HUD)
        on_colour(stage, x + 81, y + 23, news, 22)


def back_to_front(cells):
    """The cells in the order in which they cover each other."""
    return sorted(cells, key=lambda cell: on_screen(*cell)[1])


def is_dead(cell):
    """Whether a cell lies on dead land."""
    return CELLS[cell] in 'dfp'


def on_screen(across, away):
    """Where a point of the board lies on the screen."""
    x, y = on_board(across, away)
    return CORNER[0] + ZOOM * x, CORNER[1] + ZOOM * y


if __name__ == '__main__':
    main()
