"""python3 -m kit.camp: composes sheets/camp.png, a full camp with the game's HUD, fit for its box."""
from kit.board import on_board
from kit.colours import INK, SHADOW, WHITE
from kit.fen import fen
from kit.paper import Picture
from kit.shapes import Pen
from kit.stage import FOLDER, Stage

WIDTH, HEIGHT = 1920, 1080
ZOOM = .49                      # of the board
CORNER = (600, 1040)            # its nearest corner
HUD = .75                       # the interface is drawn for a screen 1440 units high

# The farthest row first: g alive, d dead, f dead and under fog.
GROUND = ('  dddddgfff ',
          ' ddddgggffff',
          'ddddggggfff ',
          'dddggggggff ',
          ' ddggggggggf',
          ' dggggggggg ',
          'gggggggggggg',
          'gggggggggggg',
          ' ggggggggggg',
          '  ggggggg   ')
CELLS = {(across, away): sign
         for away, row in enumerate(reversed(GROUND))
         for across, sign in enumerate(row) if sign != ' '}

THINGS = {
    'home': [(6.5, 5.5)],
}
PURSE = (('icon_coin', '12,480', .8), ('icon_stone', '3,150', .55), ('icon_gem', '264', .4),
         ('icon_energy', '7', .7))
PLACES = (('icon_map', ''), ('icon_shop', '2'), ('icon_book', ''), ('icon_calendar', '1'),
          ('icon_settings', ''))
FAINT_INK = '#8c7a55'
SIZES = {'home': 1}
USUAL_SIZE = .92
IMMUNE = ('zomblin', 'nexus')   # keep their colours on dead land


def main():
    """Water, board, things, HUD, logo."""
    stage = Stage(WIDTH, HEIGHT)
    water(stage)
    board(stage)
    hud(stage)
    stage.save(FOLDER / 'sheets/camp.png')


def water(stage):
    """The fen, grown to this screen, and the board's shadow on it."""
    scale = WIDTH / 1280
    stage.layers.append(f'<g transform="scale({scale})">{fen(1280, 720).markup()}</g>')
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
            stage.put('cell_side', *on_screen(*cell), ZOOM, is_dead(cell))
    for cell in back_to_front(CELLS):
        green = 'cell_grass_a' if sum(cell) % 2 else 'cell_grass_b'
        stage.put('cell_dead' if is_dead(cell) else green, *on_screen(*cell), ZOOM)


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
    stage.put('logo', WIDTH - 300, HEIGHT - 74, .44)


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


def on_colour(stage, x, y, words, size):
    """White words with a hard shadow."""
    stage.text(x + 1.5, y + 2.5, words, size, SHADOW, 'middle')
    stage.text(x, y, words, size, WHITE, 'middle')


def back_to_front(cells):
    """The cells in the order in which they cover each other."""
    return sorted(cells, key=lambda cell: on_screen(*cell)[1])


def is_dead(cell):
    """Whether a cell lies on dead land."""
    return CELLS[cell] in 'df'


def on_screen(across, away):
    """Where a point of the board lies on the screen."""
    x, y = on_board(across, away)
    return CORNER[0] + ZOOM * x, CORNER[1] + ZOOM * y


if __name__ == '__main__':
    main()
