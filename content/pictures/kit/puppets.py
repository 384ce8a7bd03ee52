"""Dragons in pieces that move: each piece is drawn round the joint on which it turns."""
from kit.breeds import each_breed
from kit.shapes import Oval, soft_line


def pieces(module, joints, frames):
    """Makes `piece(age, part)`, which makes a function (art, breed) the module's picture of a piece.

    `joints` has the places of the joints in the whole picture, which templates need, and `frames` what holds the
    whole dragon: the game measures it by its body.
    """
    def piece(age, part, **options):
        x, y = joints[age].get(part, joints[age]['head'] if part == 'lid' else (0, 0))
        if part == 'body':
            options['frame'] = frames[age]

        def add(draw):
            def draw_piece(art, breed):
                with art.at(-x, -y):
                    draw(art, breed)
            draw_piece.__module__ = module
            each_breed(f'puppet_{{}}_{age}_{part}', **options)(draw_piece)
            return draw
        return add
    return piece


def lid(art, breed, x, y, rx, ry, width):
    """A closed eye, to lie over the open one."""
    art.flat(Oval(x, y, rx * 1.14, ry * 1.1), breed.skin.base)
    art.line(soft_line((x - rx * 1.2, y + ry * .1), (x - rx * .1, y + ry * .6), (x + rx * 1.2, y)),
             breed.ink, width)
