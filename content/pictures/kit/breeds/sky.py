"""Breeds of the sky and its weather."""
from kit.breeds.breed import Breed
from kit.colours import Ramp

PEGASUS = Ramp('#ffffff', '#fdfdff', '#eef1fb', '#b4bfdd')
MOON = Ramp('#ffffff', '#dfe2ee', '#bcc2d8', '#7f86a8')
SUN = Ramp('#ffeab0', '#ffb655', '#f98f2e', '#c75a2c')
COSMOS = Ramp('#b9b6dd', '#5a5684', '#3b3763', '#231f45')
ICE = Ramp('#ffffff', '#dcf6fb', '#b4e3f0', '#6fb0cc')


class Pegasus(Breed):
    """White, with feathers, and a cloud for a mane."""
    skin, ink = PEGASUS, '#5c6a99'


class Moon(Breed):
    """Silver, with crescent horns and long dusty wings."""
    skin, ink = MOON, '#4b5075'


class Sun(Breed):
    """Orange, with a collar of rays and a wide straw hat."""
    skin, ink = SUN, '#8d3a22'


class Cosmos(Breed):
    """Black, with gold freckles and a long sparkling tail."""
    skin, ink = COSMOS, '#17142f'


class Ice(Breed):
    """Pale blue, with icicles for horns and red earmuffs."""
    skin, ink = ICE, '#3b7795'
