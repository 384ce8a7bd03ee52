"""Grown dragons in pieces."""
from kit.colours import GOLD
from kit.parts import fan, limb, pin
from kit.pictures.dragons import adult_body, adult_tail, dressed_head
from kit.pictures.eggs import shell
from kit.pictures.great_dragons import great_body, great_tail
from kit.puppets import lid, pieces

JOINTS = {
    'adult': {'tail': (20, -30), 'wing': (14, -122), 'head': (-20, -180)},
    'great': {'tail': (30, -34), 'wing': (18, -164), 'far_wing': (-16, -164), 'head': (-20, -250)},
}
FRAMES = {'adult': (-125, -322, 266, 364), 'great': (-153, -323, 309, 367)}
GREAT = .8                  # the great one's scale, as in its whole picture
piece = pieces(__name__, JOINTS, FRAMES)


piece('adult', 'tail')(adult_tail)
piece('great', 'tail', scale=GREAT)(great_tail)


@piece('adult', 'body')
def adult_trunk(art, breed):
    """Upright."""
    limb(art, breed.far, (-66, -12, 32), (-62, -50, 28), (-46, -92, 30))
    adult_body(art, breed)
    pin(art, -32, -96, 5)


@piece('adult', 'wing')
def adult_wing(art, breed):
    """Pinned on."""
    breed.wing(art, 14, -122, 16, 88, 6, 162, end_radius=106)
    pin(art, 14, -122, 8)


@piece('adult', 'head')
def adult_top(art, breed):
    """With all that it wears."""
    dressed_head(art, breed, -27, -216)


@piece('adult', 'lid')
def adult_lid(art, breed):
    """Lies on the head."""
    with art.at(-27, -216, scale=1.3):
        lid(art, breed, *(-17, -8, 10.5, 14, 4.7))


@piece('great', 'body', scale=GREAT)
def great_trunk(art, breed):
    """Over its own egg."""
    limb(art, breed.far, (-78, -14, 38), (-74, -60, 34), (-54, -110, 36))
    great_body(art, breed)
    pin(art, -36, -118, 7)
    with art.at(-104, 4, scale=.42):
        shell(art, breed)


@piece('great', 'wing', scale=GREAT)
def great_wing(art, breed):
    """Gold leaf along its hem."""
    fan(art, 18, -164, 8, 106, 8, 212, GOLD, end_radius=152, dip=.84)
    breed.wing(art, 18, -164, 8, 106, 8, 190, 133)


@piece('great', 'far_wing', scale=GREAT)
def great_far_wing(art, breed):
    """On the other side."""
    fan(art, -16, -164, -14, -106, 8, 212, GOLD, end_radius=152, dip=.84)
    breed.wing(art, -16, -164, -14, -106, 8, 190, 133, True)


@piece('great', 'head', scale=GREAT)
def great_top(art, breed):
    """With all that it wears."""
    dressed_head(art, breed, -32, -288, size=1.08)


@piece('great', 'lid', scale=GREAT)
def great_lid(art, breed):
    """Lies on the head."""
    with art.at(-32, -288, scale=1.08 * 1.3):
        lid(art, breed, *(-17, -8, 10.5, 14, 4.7))
