"""The picture being made: sheets of card, stacked from back to front."""
from contextlib import contextmanager
from typing import Callable, NamedTuple

from kit.colours import SHADOW
from kit.render import visible_frame
from kit.shapes import Oval, Place, number

RIM = (2, 2.6)              # how far a sheet's base lies from under its bright rim
CAST = (3, 4.5, .26)        # its cast shadow: right, down, strength

PICTURES = {}


def picture(draw=None, **options):
    """Makes a function the picture of its name: @picture, or @picture(frame=...) with options."""
    if draw is None:
        return lambda function: picture(function, **options)
    PICTURES[draw.__name__] = Recipe(draw, **options)
    return draw


def harvested(draw):
    """Adds a picture of the thing after the harvest, NAME_picked: drawn with `art.is_picked`."""
    def bare(art):
        art.is_picked = True
        draw(art)
    bare.__name__ = draw.__name__ + '_picked'
    bare.__module__ = draw.__module__
    picture(bare)
    return draw


class Recipe(NamedTuple):
    """How one picture is drawn."""
    draw: Callable
    frame: tuple = None     # x, y, width, height; measured when left out
    scale: float = 1        # enlarges the whole picture, rims too
    stretch: tuple = None   # left, top, right, bottom: borders that keep their size when it grows
    detail: float = 1       # how large the game keeps it: 0.5 for large plain ones, 2 for what is enlarged

    @property
    def group(self):
        """The folder of the picture's file, named like the module that draws it."""
        return self.draw.__module__.rsplit('.', 1)[-1]

    def svg(self):
        """The finished picture as SVG text."""
        art = Picture(self.draw.__name__)
        self.draw(art)
        markup = art.markup()
        if self.scale != 1:
            markup = f'<g transform="scale({self.scale})">\n{markup}\n</g>'
        frame = self.frame or visible_frame(markup)
        notes = f' data-stretch="{" ".join(map(str, self.stretch))}"' if self.stretch else ''
        if self.detail != 1:
            notes += f' data-detail="{self.detail}"'
        return document(f'<!-- made by {self.draw.__module__} -->\n{markup}', frame, notes)


def document(markup, frame, attributes=''):
    """A whole SVG file."""
    x, y, width, height = map(number, frame)
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {width} {height}"'
            f' width="{width}" height="{height}"{attributes}>\n{markup}\n</svg>\n')


class Picture:
    """What the drawing functions draw on."""

    def __init__(self, name):
        self.name = name
        self.layer = []             # what is drawn goes here: to the picture, or onto a sheet
        self.places = []            # where parts stand, the innermost last
        self.ids = 0
        self.is_picked = False      # without its fruit

    def markup(self):
        """All that was drawn, as SVG text."""
        return '\n'.join(map(str, self.layer))

    def sheet(self, shape, ramp, light=None, shade=None, rim=RIM, cast=CAST):
        """A sheet of card: cast shadow, bright rim, base, at most one lit and one shaded plane.

        What is drawn inside `with art.sheet(...):` is printed on it and ends at its edge.
        """
        sheet = Sheet(self._new_id(), self._path(shape), ramp, rim, cast)
        self.layer.append(sheet)
        if light:
            sheet.prints.append(f'<path {self._path(light)} fill="{ramp.light}"/>')
        if shade:
            sheet.prints.append(f'<path {self._path(shade)} fill="{ramp.shade}"/>')
        return self._drawing_on(sheet.prints)

    def flat(self, shape, colour, opacity=1):
        """A plain shape without rim or shadow: a spot, a pane."""
        self.layer.append(f'<path {self._path(shape)} fill="{colour}"{fade(opacity)}/>')

    def line(self, shape, colour, width, opacity=1, dash=None, cap='round'):
        """A drawn line: a stitch, a crease, a stem."""
        dashes = f' stroke-dasharray="{dash}"' if dash else ''
        self.layer.append(
            f'<path {self._path(shape)} fill="none" stroke="{colour}"'
            f' stroke-width="{number(width)}" stroke-linecap="{cap}" stroke-linejoin="round"'
            f'{dashes}{fade(opacity)}/>')

    def glow(self, shape, *stops):
        """Light or shadow that fades outwards; a stop is (distance, colour, opacity)."""
        name = self._new_id()
        steps = ''.join(
            f'<stop offset="{distance}" stop-color="{colour}" stop-opacity="{opacity}"/>'
            for distance, colour, opacity in stops)
        self.layer.append(f'<radialGradient id="{name}">{steps}</radialGradient>'
                          f'<path {self._path(shape)} fill="url(#{name})"/>')

    def ground_shadow(self, rx, ry, x, y=0, strength=.5):
        """The soft shadow where a thing stands, pushed a little to the right."""
        self.glow(Oval(x, y, rx, ry), (.35, SHADOW, strength),
                  (.7, SHADOW, round(strength * .42, 2)), (1, SHADOW, 0))

    @contextmanager
    def at(self, x, y, turn=0, scale=1, squash=1):
        """Draws a part elsewhere: `with art.at(x, y, turn, scale):`. Rims keep their width."""
        self.places.append(Place(x, y, turn, scale, squash))
        yield
        self.places.pop()

    @contextmanager
    def cut_to(self, shape):
        """Ends all that is drawn inside `with art.cut_to(shape):` at the shape's edge."""
        name = self._new_id()
        self.layer.append(f'<clipPath id="{name}"><path {self._path(shape)}/></clipPath>'
                          f'<g clip-path="url(#{name})">')
        yield
        self.layer.append('</g>')

    @contextmanager
    def _drawing_on(self, layer):
        """Sends what is drawn to another layer."""
        below, self.layer = self.layer, layer
        yield
        self.layer = below

    def _path(self, shape):
        """The path attribute of a shape, moved to where it stands."""
        for place in reversed(self.places):
            shape = shape.placed(place)
        return f'd="{shape.data()}"'

    def _new_id(self):
        """A name for a sheet or a glow that no other picture uses."""
        self.ids += 1
        return f'{self.name}-{self.ids}'


class Sheet:
    """A cut sheet and what is printed on it."""

    def __init__(self, name, path, ramp, rim, cast):
        self.name, self.path, self.ramp, self.rim, self.cast = name, path, ramp, rim, cast
        self.prints = []

    def __str__(self):
        """SVG text: the outline is written once, everything else refers to it."""
        name, outline = self.name, f'<use href="#{self.name}o"'
        base = f'{outline} x="{self.rim[0]}" y="{self.rim[1]}"'
        shadow, prints = '', ''
        if self.cast:
            right, down, strength = self.cast
            shadow = f'{outline} x="{right}" y="{down}" fill="{SHADOW}"{fade(strength)}/>'
        if self.prints:
            prints = (f'<clipPath id="{name}p">{base}/></clipPath>'
                      f'<g clip-path="url(#{name}p)">{"".join(map(str, self.prints))}</g>')
        return (f'<clipPath id="{name}"><path id="{name}o" {self.path}/></clipPath>{shadow}'
                f'{outline} fill="{self.ramp.rim}"/>'
                f'<g clip-path="url(#{name})">{base} fill="{self.ramp.base}"/>{prints}</g>')


def fade(opacity):
    """The opacity attribute, where one is needed."""
    return f' opacity="{opacity}"' if opacity != 1 else ''
