"""Pictures that one function draws from different values."""
from kit.paper import picture


def series(draw, pictures, **options):
    """Adds a picture for each name: series(draw, {'fog_1': (3, SKY)}) calls draw(art, 3, SKY)."""
    for name, values in pictures.items():
        picture(one_of(draw, name, values), **options)


def one_of(draw, name, values):
    """A function that draws one picture of the series; it bears the picture's name."""
    def draw_one(art):
        draw(art, *values)
    draw_one.__name__, draw_one.__module__ = name, draw.__module__
    return draw_one
