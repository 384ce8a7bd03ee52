"""Flat marks on the ground under an object, for every footprint up to three cells by three."""
from kit.board import on_board
from kit.colours import CORAL, GOLD, KRAFT, LEAF, SKY, VIOLET, Ramp
from kit.series import series
from kit.shapes import Oval, Pen

COLOURS = {
    'yellow': GOLD._replace(base='#ffdb4d'), 'purple': VIOLET, 'blue': SKY,
    'brown': Ramp(KRAFT.rim, KRAFT.light, '#b5764f', KRAFT.shade),
    'red': CORAL._replace(base='#f2503f'), 'green': Ramp('#f4ffe9', '#e9ffd2', '#12b886', LEAF.shade),
    'grey': Ramp('#f2f6f6', '#dfe8ea', '#7d929b', '#5d727c')}
INSET, BEND = .09, .2               # in cells: from the cells' edge to the frame, its corners

# Clockwise round a box: which corner, and the way to the next one.
CORNERS = (((-1, -1), (0, 1)), ((-1, 1), (1, 0)), ((1, 1), (0, -1)), ((1, -1), (-1, 0)))


def highlight(art, ramp, across, away):
    """A frame round the footprint's cells, whose middle is the origin."""
    frame(art, ramp, footprint(across / 2 - INSET, away / 2 - INSET))


def highlight_circle(art, ramp):
    """A ring for things that stand beside the cells."""
    frame(art, ramp, Oval(0, 0, 96, 48))


def frame(art, ramp, line):
    """A pale field in a flat frame with a lit middle."""
    art.flat(line, ramp.light, .38)
    art.line(line, ramp.base, 14, .95)
    art.line(line, ramp.rim, 3, .95)


def footprint(half_across, half_away):
    """A box on the board with round corners."""
    line = None
    for index, ((right, far), after) in enumerate(CORNERS):
        corner = right * half_across, far * half_away
        before = CORNERS[index - 1][1]
        start = on_board(*(place - step * BEND for place, step in zip(corner, before)))
        end = on_board(*(place + step * BEND for place, step in zip(corner, after)))
        line = line.to(*start) if line else Pen(*start)
        line.bend(on_board(*corner), end)
    return line.close()


for colour, ramp in COLOURS.items():
    sides = (1,) if colour == 'red' else (1, 2, 3)  # red marks cells, the others what stands on them
    series(highlight, {f'highlight_{colour}_{across}x{away}': (ramp, across, away)
                       for across in sides for away in sides}, detail=.5)
    series(highlight_circle, {f'highlight_{colour}_circle': (ramp,)}, detail=.5)
