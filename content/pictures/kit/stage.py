"""A stage to try finished pictures on: places them, stretches them, renders the whole."""
import re
from pathlib import Path
from typing import NamedTuple

from kit.colours import deaden
from kit.paper import document
from kit.render import png

FOLDER = Path(__file__).parent.parent


class Finished(NamedTuple):
    """A picture read from its file."""
    markup: str
    frame: tuple        # x, y, width, height
    borders: tuple      # left, top, right, bottom: what keeps its size when the picture grows


class Stage:
    """Pictures on a screen, from back to front."""

    def __init__(self, width, height):
        self.width, self.height = width, height
        self.symbols = {}
        self.layers = []

    def add(self, art):
        """Something drawn for this stage alone."""
        self.layers.append(art.markup())

    def put(self, name, x, y, size=1, dead=False):
        """A picture with its origin at (x, y), perhaps in the colours of dead land."""
        left, top, width, height = load(name).frame
        self.layers.append(
            f'<use href="#{self._symbol(name, dead)}"'
            f' x="{x + left * size:.2f}" y="{y + top * size:.2f}"'
            f' width="{width * size:.3f}" height="{height * size:.3f}"/>')

    def fit(self, name, x, y, width, height, dead=False):
        """A picture in the middle of a box, as large as it can be."""
        left, top, own_width, own_height = load(name).frame
        size = min(width / own_width, height / own_height)
        self.put(name, x + (width - own_width * size) / 2 - left * size,
                 y + (height - own_height * size) / 2 - top * size, size, dead)

    def stretch(self, name, x, y, width, height, size=1):
        """A picture grown nine ways: its borders keep their size, the rest fills the box."""
        symbol = self._symbol(name)
        _, frame, (left, top, right, bottom) = load(name)
        rows = pieces(frame[3], top, bottom, y, height, size)
        columns = pieces(frame[2], left, right, x, width, size)
        for from_y, from_height, to_y, to_height in rows:
            for from_x, from_width, to_x, to_width in columns:
                self.layers.append(
                    f'<svg x="{to_x}" y="{to_y}" width="{to_width}" height="{to_height}"'
                    f' viewBox="{from_x} {from_y} {from_width} {from_height}"'
                    f' preserveAspectRatio="none">'
                    f'<use href="#{symbol}" width="{frame[2]}" height="{frame[3]}"/></svg>')

    def text(self, x, y, words, size, colour, anchor='start', weight='bold'):
        """A label in the game's font; pictures themselves never hold text."""
        self.layers.append(
            f'<text x="{x}" y="{y}" font-family="Noto Sans" font-size="{size}"'
            f' font-weight="{weight}" fill="{colour}" text-anchor="{anchor}">{words}</text>')

    def save(self, path):
        """Renders the stage to a PNG file."""
        markup = '\n'.join(['<defs>', *self.symbols.values(), '</defs>', *self.layers])
        path.parent.mkdir(exist_ok=True)
        path.write_bytes(png(document(markup, (0, 0, self.width, self.height))))

    def _symbol(self, name, dead=False):
        """The id of the original that all copies of a picture refer to."""
        symbol = f'dead-{name}' if dead else f'living-{name}'
        if symbol not in self.symbols:
            markup, frame, _ = load(name)
            if dead:
                markup = deaden(markup)
                for mark in '"#':                   # ids, and what refers to them
                    markup = markup.replace(f'{mark}{name}-', f'{mark}{symbol}-')
            view = ' '.join(map(str, frame))
            self.symbols[symbol] = f'<symbol id="{symbol}" viewBox="{view}">{markup}</symbol>'
        return symbol


def load(name):
    """Reads a finished picture."""
    head, rest = next(FOLDER.glob(f'*/{name}.svg')).read_text().split('>', 1)
    markup = rest.rsplit('</svg>', 1)[0]
    return Finished(markup, numbers('viewBox', head), numbers('data-stretch', head))


def numbers(attribute, tag):
    """The numbers in an attribute of a tag; none if it lacks the attribute."""
    match = re.search(f'{attribute}="(.*?)"', tag)
    return tuple(map(float, match[1].split())) if match else ()


def pieces(length, first, last, start, spread, size):
    """How one side of a picture is cut and laid out: (from, length, to, length) for each piece.

    The cuts come to lie on whole pixels, so that no hairline shows between the pieces.
    """
    cuts = (0, first, length - last, length)
    ends = (start, start + first * size, start + spread - last * size, start + spread)
    places = [round(end) for end in ends]
    return [(cuts[index], cuts[index + 1] - cuts[index],
             places[index], places[index + 1] - places[index])
            for index in range(3) if places[index + 1] > places[index]]
