"""Dragons at their largest."""
from kit.breeds import each_breed
from kit.colours import GOLD
from kit.parts import fan, lantern, limb, pin
from kit.pictures.dragons import adult_legs, dressed_head
from kit.pictures.eggs import shell
from kit.shapes import Pen, right_of, soft


@each_breed('dragon_{}_great', scale=.8, detail=2)
def great(art, breed):
    """Towers over its egg, both wings spread, with gold leaf along their hems."""
    art.ground_shadow(142, 56, 10, -4, .55)
    for x, start, end, far in ((-16, -14, -106, True), (18, 8, 106, False)):
        fan(art, x, -164, start, end, 8, 212, GOLD, end_radius=152, dip=.84)
        breed.wing(art, x, -164, start, end, 8, 190, 133, far)
    great_tail(art, breed)
    limb(art, breed.far, (-78, -14, 38), (-74, -60, 34), (-54, -110, 36))
    great_body(art, breed)
    pin(art, -36, -118, 7)
    with art.at(-104, 4, scale=.42):
        shell(art, breed)
    dressed_head(art, breed, -32, -288, size=1.08)


def great_body(art, breed):
    """The grown one's trunk on a longer neck, with a broad chest."""
    trunk = soft((-26, -280), (-50, -226), (-84, -160), (-90, -92), (-68, -26), (-20, -4), (48, -4),
                 (88, -34), (94, -96), (66, -154), (36, -206), (22, -280))
    belly = soft((-30, -270), (-52, -224), (-86, -160), (-92, -92), (-68, -28), (-32, -12),
                 (-16, -70), (-22, -140), (-16, -210), (-10, -270))
    with art.sheet(trunk, breed.skin,
                   shade=right_of((10, -290), (8, -220), (40, -150), (50, -80), (12, 0))):
        with art.at(4, 0, scale=1.2):
            breed.coat(art)
    with art.sheet(belly, breed.belly, cast=(2, 2, .2)):
        for y in (-226, -192, -158, -124, -90, -56):
            art.line(Pen(-110, y).bend((-48, y + 12), (-4, y - 5)), breed.fold, 3 * breed.fold_width)
    with art.at(4, 0, scale=1.2):
        adult_legs(art, breed)
        breed.belt(art)


def great_tail(art, breed):
    """With a large lantern."""
    breed.tail(art, (30, -34, 60), (96, -18, 42), (140, -40, 28), (138, -84, 16))
    lantern(art, 135, -114, 1.25)
