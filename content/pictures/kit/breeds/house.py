"""Breeds that look like something in a house."""
from kit.breeds.breed import Breed
from kit.colours import Ramp

SKELETON = Ramp('#c8d3d6', '#6f8087', '#4f5f68', '#323e49')
WOOD = Ramp('#ffffff', '#f7f1e6', '#e6dccb', '#a89a8c')
TRIBAL = Ramp('#ffe3c4', '#e9a878', '#cc7f59', '#94524a')
MIDASDUCK = Ramp('#fffbd0', '#ffe766', '#fbd030', '#d1942a')
SENTINAL = Ramp('#ffffff', '#fff6f0', '#f6e3dc', '#c4a3a3')


class Skeleton(Breed):
    """Slate, with white chalk bones and a grin."""
    skin, ink = SKELETON, '#20282f'


class Wood(Breed):
    """Birch bark, horns of twigs and an acorn cup as a cap."""
    skin, ink = WOOD, '#54463f'


class Tribal(Breed):
    """Felt patches, button eyes and a loose thread."""
    skin, ink = TRIBAL, '#6a3536'


class MidasDuck(Breed):
    """Yellow, with a broad bill and a striped swimming ring."""
    skin, ink = MIDASDUCK, '#94621f'


class Sentinal(Breed):
    """A lighthouse: red and white stripes, and a lamp as its hat."""
    skin, ink = SENTINAL, '#8a3440'
