"""Breeds that grew in a garden."""
from kit.breeds.breed import Breed
from kit.colours import Ramp

BUTTERFLY = Ramp('#fff0f8', '#ffc4dd', '#f79ac4', '#c25c96')
GREEN = Ramp('#f0ffc8', '#c3ea7c', '#93cf52', '#4f9440')
SPOTTED = Ramp('#ffd9c8', '#f9765c', '#e04a40', '#a52c3c')
SHARP = Ramp('#e3f7e0', '#a5d0a8', '#76ad8c', '#457a6c')
NATURE = Ramp('#e6f3a8', '#a9bf55', '#7d9a3f', '#4d6b35')
LIFE = Ramp('#f3d9b4', '#c99a6a', '#a5744c', '#714a3a')


class Butterfly(Breed):
    """Painted wings, rolled feelers and tiny slippers."""
    skin, ink = BUTTERFLY, '#8f3a70'


class Green(Breed):
    """A pea pod for a hat, and curly tendrils."""
    skin, ink = GREEN, '#3c6b2c'


class Spotted(Breed):
    """A ladybird: red, with black dots and two short feelers."""
    skin, ink = SPOTTED, '#6d1f33'


class Sharp(Breed):
    """Green prickles, a thistle for a crown, and woollen mittens."""
    skin, ink = SHARP, '#2f5a55'


class Nature(Breed):
    """A coat of moss, ferns, and a snail as its hat."""
    skin, ink = NATURE, '#3b4f26'


class Life(Breed):
    """Seed brown, with two leaves and a watering can."""
    skin, ink = LIFE, '#54302b'
