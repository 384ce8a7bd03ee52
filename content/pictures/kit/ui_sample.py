"""python3 -m kit.ui_sample: composes sheets/ui_sample.png, a settings screen of the interface's parts."""
from kit.colours import INK, SHADOW, WHITE
from kit.fen import fen
from kit.paper import Picture
from kit.scene import HEIGHT, WIDTH, board
from kit.shapes import card, straight_line
from kit.stage import FOLDER, Stage

ZOOM = .5                       # the parts are drawn for a screen 1440 units high
FAINT_INK = '#8c7a55'
PAGE_LINE = '#efe0bf'
LEFT, RIGHT = 92, 742           # where the rows of the page begin and end
BUTTONS = (('button_red', 'Sign out'), ('button_grey', 'Link'), ('button_orange', 'Restore'),
           ('button_blue', 'Support'), ('button_green', 'Done'))


def main():
    """The game in the dark, settings in front of it, a dragon beside them."""
    stage = Stage(WIDTH, HEIGHT)
    stage.add(fen(WIDTH, HEIGHT))
    board(stage)
    veil = Picture('veil')
    veil.flat(card(0, 0, WIDTH, HEIGHT, 0), '#0b3a47', .62)
    stage.add(veil)
    settings(stage)
    company(stage)
    stage.save(FOLDER / 'sheets/ui_sample.png')


def settings(stage):
    """A panel with its title, a page behind tabs, and a row of buttons."""
    stage.stretch('panel', 30, 62, 800, 640, ZOOM)
    for x, name, words in ((78, 'tab_on', 'Game'), (196, 'tab_off', 'Player'),
                           (314, 'tab_off', 'About')):
        stage.stretch(name, x, 116, 122, 64, ZOOM)
        stage.text(x + 61, 147, words, 18, INK, 'middle')
    stage.text(786, 147, 'Player 4817 2290', 15, FAINT_INK, 'end')
    stage.stretch('panel_small', 58, 156, 736, 446, ZOOM)
    page(stage)
    stage.stretch('header_ribbon', 250, 28, 360, 76, ZOOM)
    on_colour(stage, 430, 69, 'Settings', 30)
    stage.put('close_box', 782, 42, ZOOM)
    for index, (name, words) in enumerate(BUTTONS):
        button(stage, name, 56 + index * 149, 614, 144, words)


def page(stage):
    """One row for each setting, stitched lines between them, and a scroll bar."""
    rows = (('Music', slider, .8), ('Sounds', slider, .45), ('Reminders', switch, True),
            ('Calm effects', switch, False), ('Language', choice, 'English'),
            ('Your name', field, 'Juniper'), ('Camp backup', progress, .64))
    lines = Picture('lines')
    lines.line(straight_line((773, 190), (773, 580)), '#e2cfa4', 3, dash='1 7')
    for index in range(1, len(rows)):
        y = 168 + index * 60
        lines.line(straight_line((LEFT, y), (RIGHT, y)), PAGE_LINE, 2, dash='1 7')
    stage.add(lines)
    stage.stretch('scroll_bar', 764, 190, 18, 210, ZOOM)
    for index, (words, control, value) in enumerate(rows):
        middle = 198 + index * 60
        stage.text(LEFT, middle + 7, words, 20, INK)
        control(stage, middle, value)


def slider(stage, middle, share):
    """A setting between none and all."""
    width = 390
    stage.stretch('slider_track', RIGHT - 2 - width, middle - 11, width, 22, ZOOM)
    stage.stretch('slider_fill', RIGHT - 2 - width, middle - 11, width * share, 22, ZOOM)
    stage.put('slider_knob', RIGHT - 22 - width * (1 - share), middle - 20, ZOOM)


def switch(stage, middle, is_on):
    """A setting that is on or off."""
    stage.put('toggle_on' if is_on else 'toggle_off', 665, middle - 21, ZOOM)


def choice(stage, middle, words):
    """One of several, with arrows to go through them."""
    stage.put('arrow_left', 560, middle, ZOOM)
    stage.text(642, middle + 7, words, 20, INK, 'middle')
    stage.put('arrow_right', 722, middle, ZOOM)


def field(stage, middle, words):
    """A text to type, found to be good."""
    stage.stretch('input_field', 500, middle - 23, 242, 46, ZOOM)
    stage.text(520, middle + 6, words, 19, INK, weight='normal')
    stage.put('check', 716, middle + 1, .32)


def progress(stage, middle, share):
    """Something under way."""
    stage.put('spinner', 470, middle, .3)
    stage.stretch('progress_track', 500, middle - 17, 242, 34, ZOOM)
    stage.stretch('progress_fill', 500, middle - 17, 242 * share, 34, ZOOM)
    on_colour(stage, 708, middle + 5, f'{share:.0%}', 16)


def button(stage, name, x, y, width, words):
    """A button with its label; a grey one is locked."""
    stage.stretch(name, x, y, width, 60, ZOOM)
    middle = x + width / 2
    if name == 'button_grey':
        stage.fit('lock', middle - 42, y + 12, 26, 30)
        middle += 14
    on_colour(stage, middle, y + 34, words, 20)


def on_colour(stage, x, y, words, size):
    """White words with a hard shadow, to lie on colour."""
    stage.text(x + 1, y + 2, words, size, SHADOW, 'middle')
    stage.text(x, y, words, size, WHITE, 'middle')


def company(stage):
    """The game's name, a dragon and what it says, a short message, three round buttons."""
    stage.put('logo', 1054, 142, .29)
    stage.put('dragon_adult', 976, 654)
    stage.stretch('toast', 850, 640, 400, 58, ZOOM)
    stage.put('check', 928, 670, .32)
    stage.text(1072, 675, 'Your new name is saved', 19, INK, 'middle')
    stage.stretch('speech_bubble', 1010, 186, 236, 118, ZOOM)
    stage.text(1128, 226, 'Take your time.', 17, INK, 'middle')
    stage.text(1128, 250, 'The fen is patient.', 17, INK, 'middle')
    for y, name in ((360, 'chest'), (442, 'star'), (524, 'key')):
        stage.put('round_button', 1180, y, ZOOM)
        stage.fit(name, 1192, y + 11, 38, 38)
    stage.put('badge_red', 1222, 352, ZOOM)
    on_colour(stage, 1237, 373, '3', 16)


if __name__ == '__main__':
    main()
