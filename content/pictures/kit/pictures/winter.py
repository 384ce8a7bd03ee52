"""The winter world: who lives there, what falls and floats, and what grows along its edges."""
from kit.colours import CORAL, CREAM, GOLD, INK, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import eye, leaf, limb, pin
from kit.pictures.islands import ICE, SNOW
from kit.pictures.trees import BARK
from kit.shapes import CUT, Oval, below, left_of, right_of, soft, soft_line, straight

FROSTED = Ramp(WHITE, '#c9ece6', '#9fd6d2', '#5fa7b0')


@picture
def snowman(art):
    """He wears what the dragons have grown out of."""
    art.ground_shadow(86, 32, 8)
    ball(art, 0, -46, 72, 56)
    limb(art, BARK, (46, -112, 10), (82, -134, 8), (98, -168, 0))
    limb(art, BARK, (80, -132, 7), (100, -136, 5), (114, -146, 0))
    ball(art, 0, -116, 54, 44)
    limb(art, BARK, (-44, -112, 10), (-78, -104, 8), (-100, -120, 0))
    for y in (-112, -92):
        pin(art, -10, y, 6)
    ball(art, 0, -182, 45, 40)
    with art.sheet(soft((-47, -160, CUT), (0, -146), (47, -160, CUT), (50, -142), (0, -124), (-50, -142)), CORAL,
                   shade=right_of((16, -170), (20, -110))):
        art.line(soft_line((-54, -150), (0, -134), (54, -150)), CREAM.base, 3.4, dash='9 8')
    art.sheet(straight((20, -136), (42, -142), (52, -88), (42, -94), (36, -84), (30, -92), (24, -84)), CORAL,
              shade=right_of((36, -150), (42, -80)))
    eye(art, -20, -188, 6, 8.5)
    eye(art, 10, -188, 6, 8.5)
    art.sheet(straight((-8, -182), (-46, -168), (-6, -168)), GOLD, shade=below((-60, -172), (0, -174)), rim=(1.2, 1.6))
    art.line(soft_line((-2, -158), (10, -157), (20, -164)), INK, 3.4)
    with art.sheet(soft((-42, -204, CUT), (-34, -236), (-4, -254), (30, -238), (42, -204, CUT), (0, -194)), TEAL,
                   light=left_of((-6, -260), (-20, -190)), shade=right_of((14, -260), (20, -190))):
        art.line(soft_line((-46, -212), (0, -201), (46, -212)), CREAM.base, 6, dash='10 7')
    ball(art, 0, -256, 14, 13)


def ball(art, x, y, width, height):
    """Snow that somebody rolled."""
    art.sheet(Oval(x, y, width, height), SNOW,
              shade=right_of((x + width * .3, y - height - 9), (x + width * .62, y), (x - width * .1, y + height + 9)))


@picture
def paper_hat(art):
    """What has a head wears one in December."""
    art.sheet(soft((-33, 2, CUT), (-26, -32), (4, -56), (33, -44), (50, -12, CUT), (33, -20), (31, 2, CUT), (0, 9)), CORAL,
              shade=right_of((8, -66), (16, 10)))
    art.sheet(soft((-38, -8), (0, 0), (38, -8), (40, 7), (0, 15), (-40, 7)), CREAM, shade=below((-40, 6), (0, 12), (40, 6)))
    ball(art, 49, -8, 10, 9)


@picture
def flake(art):
    """A snowflake, folded and cut."""
    for turn in range(0, 360, 60):
        with art.at(0, 0, turn):
            art.flat(straight((0, 0), (-5, -8), (-3.6, -17), (-11, -23), (-8, -27), (-2.6, -23), (0, -32),
                              (2.6, -23), (8, -27), (11, -23), (3.6, -17), (5, -8)), WHITE if turn < 180 else '#e3f2fa')


@picture
def tuft_snow_1(art):
    """A drift, and a twig with berries that sticks out of it."""
    art.ground_shadow(48, 13, 5, strength=.3)
    leaf(art, -6, -14, 36, 17, -48)
    leaf(art, 4, -14, 38, 17, 40)
    for x, y in ((-6, -34), (7, -40), (4, -27)):
        art.sheet(Oval(x, y, 6.5), CORAL, rim=(1.2, 1.4), cast=(1, 2, .25))
    drift(art, 0, 0, 46, 24)


@picture
def tuft_snow_2(art):
    """Frosted grass behind a low drift."""
    art.ground_shadow(46, 12, 5, strength=.3)
    for x, turn, length in ((-14, -34, 34), (12, 32, 36), (-4, -8, 48), (6, 14, 42)):
        with art.at(x, -4, turn):
            art.sheet(soft((-5, 0, CUT), (-5, -length * .5), (0, -length, CUT), (6, -length * .45), (5, 0, CUT)),
                      FROSTED, rim=(1.2, 1.4), shade=right_of((0, -length), (1, 2)), cast=(1, 2, .2))
    drift(art, 6, 2, 38, 15)


def drift(art, x, y, width, height):
    """Snow that the wind has left."""
    art.sheet(soft((x - width, y, CUT), (x - width * .6, y - height * .8), (x - width * .1, y - height),
                   (x + width * .4, y - height * .62), (x + width, y, CUT), (x, y + height * .3)), SNOW,
              shade=right_of((x - width * .1, y - height * 1.4), (x + width * .2, y - height * .4), (x - width * .3, y + 14)),
              cast=(2, 3, .2))


@picture
def ice_floe_1(art):
    """A large floe with a drift on it."""
    floe(art, (-104, 2), (-70, -30), (4, -40), (84, -28), (108, 4), (50, 34), (-40, 36))
    drift(art, -12, 0, 44, 18)


@picture
def ice_floe_2(art):
    """Two floes that were one."""
    floe(art, (-92, -6), (-48, -30), (-6, -22), (-16, 2), (-30, 24), (-72, 18))
    floe(art, (12, -16), (56, -22), (84, 2), (52, 26), (-2, 20))


def floe(art, *edge):
    """Ice, thick enough for a heron."""
    art.line(soft(*((x * 1.1, y * 1.16 + 9) for x, y in edge)), '#a5e6dc', 3, .4)
    art.sheet(straight(*((x, y + 11) for x, y in edge)), ICE.turned_away(), cast=(3, 6, .3))
    art.sheet(straight(*edge), ICE, light=left_of((-20, -60), (-50, 60)), cast=None)

