"""Dragons in pieces that move: each piece is drawn round the joint on which it turns.

JOINTS has the places of the joints in the whole picture, which templates need.
"""
from kit.breeds import each_breed
from kit.colours import GOLD
from kit.paper import picture
from kit.parts import fan, limb, pin
from kit.pictures.dragons import adult_body, adult_tail, dressed_head
from kit.pictures.eggs import shell
from kit.pictures.great_dragons import great_body, great_tail
from kit.pictures.young_dragons import baby_body, baby_head, baby_tail, child_body, child_tail, shell_cap
from kit.shapes import Oval, soft_line

JOINTS = {
    'baby': {'tail': (16, -20), 'wing': (24, -76), 'head': (0, -104)},
    'child': {'tail': (52, -62), 'wing': (14, -88), 'head': (-28, -108)},
    'adult': {'tail': (20, -30), 'wing': (14, -122), 'head': (-20, -180)},
    'great': {'tail': (30, -34), 'wing': (18, -164), 'far_wing': (-16, -164), 'head': (-20, -250)},
}
# A body's frame holds the whole dragon: the game measures it by its body.
FRAMES = {'baby': (-87, -215, 205, 250), 'child': (-118, -231, 255, 270),
          'adult': (-125, -322, 266, 364), 'great': (-153, -323, 309, 367)}
GREAT = .8                  # the great one's scale, as in its whole picture


def piece(age, part, **options):
    """Makes a function (art, breed) the picture of a piece, its joint at (0, 0)."""
    x, y = JOINTS[age].get(part, JOINTS[age]['head'] if part == 'lid' else (0, 0))
    if part == 'body':
        options['frame'] = FRAMES[age]

    def add(draw):
        def draw_piece(art, breed):
            with art.at(-x, -y):
                draw(art, breed)
        each_breed(f'puppet_{{}}_{age}_{part}', **options)(draw_piece)
        return draw
    return add


def lid(art, breed, x, y, rx, ry, width):
    """A closed eye, to lie over the open one."""
    art.flat(Oval(x, y, rx * 1.14, ry * 1.1), breed.skin.base)
    art.line(soft_line((x - rx * 1.2, y + ry * .1), (x - rx * .1, y + ry * .6), (x + rx * 1.2, y)),
             breed.ink, width)


@picture
def puppet_shadow(art):
    """It stays on the ground when the dragon rises."""
    art.ground_shadow(90, 36, 8, -2)


piece('baby', 'tail')(baby_tail)


piece('baby', 'body')(baby_body)


@piece('baby', 'wing')
def baby_wing(art, breed):
    """Pinned on."""
    breed.baby_wing(art)
    pin(art, 24, -76, 6)


@piece('baby', 'head')
def baby_top(art, breed):
    """In its half of the shell."""
    with art.at(-6, -128, scale=1.1):
        baby_head(art, breed)
    with art.at(-5, -174):
        shell_cap(art, breed)


@piece('baby', 'lid')
def baby_lid(art, breed):
    """Lies on the head."""
    with art.at(-6, -128, scale=1.1):
        lid(art, breed, *(-20, -6, 11.5, 15.5, 4))


piece('child', 'tail')(child_tail)


@piece('child', 'body')
def child_trunk(art, breed):
    """With all four legs."""
    limb(art, breed.far, (-36, -58, 28), (-66, -42, 23), (-84, -22, 24))
    limb(art, breed.far, (44, -44, 34), (26, -22, 26), (14, -8, 26))
    child_body(art, breed)


@piece('child', 'wing')
def child_wing(art, breed):
    """Pinned on."""
    breed.wing(art, 14, -88, 10, 84, 4, 112, end_radius=80)
    pin(art, 14, -88, 7)


@piece('child', 'head')
def child_head(art, breed):
    """With the buds of horns."""
    with art.at(-38, -140, scale=1.08):
        with art.at(6, 2, scale=.94):
            breed.buds(art)
        baby_head(art, breed)


@piece('child', 'lid')
def child_lid(art, breed):
    """Lies on the head."""
    with art.at(-38, -140, scale=1.08):
        lid(art, breed, *(-20, -6, 11.5, 15.5, 4))


piece('adult', 'tail')(adult_tail)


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


piece('great', 'tail', scale=GREAT)(great_tail)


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
