"""Small dragons in pieces."""
from kit.parts import limb, pin
from kit.pictures.young_dragons import baby_body, baby_head, baby_tail, child_body, child_tail, shell_cap
from kit.puppets import lid, pieces

JOINTS = {
    'baby': {'tail': (16, -20), 'wing': (24, -76), 'head': (0, -104)},
    'child': {'tail': (52, -62), 'wing': (14, -88), 'head': (-28, -108)},
}
FRAMES = {'baby': (-87, -215, 205, 250), 'child': (-118, -231, 255, 270)}
piece = pieces(__name__, JOINTS, FRAMES)

piece('baby', 'tail')(baby_tail)
piece('baby', 'body')(baby_body)
piece('child', 'tail')(child_tail)


@piece('baby', 'wing')
def baby_wing(art, breed):
    """Pinned on."""
    breed.baby_wing(art)
    pin(art, 24, -76, 6)


@piece('baby', 'head')
def baby_top(art, breed):
    """In its half of the shell."""
    with art.at(-6, -128, scale=1.1):
        breed.baby_buds(art)
        baby_head(art, breed)
    with art.at(-5, -174):
        shell_cap(art, breed)


@piece('baby', 'lid')
def baby_lid(art, breed):
    """Lies on the head."""
    with art.at(-6, -128, scale=1.1):
        lid(art, breed, *(-20, -6, 11.5, 15.5, 4))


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
