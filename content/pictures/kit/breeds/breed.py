"""What all dragons share, and what each kind of them changes.

Parts of the head are drawn round the middle of a grown dragon's skull.
"""
from kit.colours import CORAL, CREAM, GOLD, RED_INK, TEAL, Ramp
from kit.parts import eye, fan, leaf, limb
from kit.shapes import Oval

FAR_HORN = Ramp(GOLD.light, GOLD.shade, GOLD.shade, '#c9652f')


class Breed:
    """A plain coral dragon with gold horns, and all that the others may change."""
    skin, ink, cheek = CORAL, RED_INK, '#ffb391'
    wing_card, wing_dip = TEAL, .9
    shell, mark = CREAM, TEAL
    belly, fold, fold_width = CREAM, '#ecca9c', 1
    hides_brow = False          # under a hat

    @property
    def far(self):
        """The card of limbs on the far side."""
        return Ramp(self.skin.light, self.skin.base, self.skin.shade, self.ink)

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """A wing that opens from one angle to another; the far one lies in the shade."""
        rim, light, base, shade = self.wing_card
        ramp = Ramp(light, base, shade, shade) if far else self.wing_card
        fan(art, x, y, start, end, pleats, radius, ramp, end_radius, self.wing_dip)

    def baby_wing(self, art):
        """A first, small wing."""
        fan(art, 24, -76, 26, 88, 3, 74, self.wing_card, end_radius=68, dip=min(self.wing_dip, .86))

    def baby_buds(self, art):
        """What a baby already has behind its head."""

    def buds(self, art):
        """What a child has on its head, behind the skull."""
        limb(art, FAR_HORN, (18, -44, 17), (30, -62, 13), (30, -78, 0))
        limb(art, GOLD, (-4, -50, 18), (8, -70, 14), (6, -88, 0))

    def crest(self, art):
        """What a grown one has on its head, behind the skull."""
        limb(art, FAR_HORN, (26, -30, 22), (52, -58, 17), (54, -88, 0))
        limb(art, GOLD, (4, -40, 24), (26, -70, 19), (24, -102, 0))
        self.ear(art)

    def ear(self, art):
        """A small pleated ear."""
        fan(art, 26, -2, 62, 128, 2, 50, self.skin, dip=.86)

    def collar(self, art):
        """What a grown one wears round its neck."""

    def hat(self, art):
        """What a grown one wears on its head."""

    def shell_marks(self, art):
        """The pattern of the egg."""
        for x, y, radius in ((-22, -142, 11), (18, -164, 7), (10, -116, 14), (-44, -98, 9),
                             (-14, -80, 8)):
            art.flat(Oval(x, y, radius, radius * .92), self.mark.light)
        for x, y, radius in ((46, -132, 8), (44, -84, 11)):
            art.flat(Oval(x, y, radius, radius * .92), self.mark.base)

    def cap_marks(self, art):
        """The pattern on the piece of shell that a baby wears."""
        with art.at(0, 105, scale=.72):
            self.shell_marks(art)

    def token(self, art):
        """What lies beside the egg in its nest."""
        leaf(art, 0, 0, 44, 24, 62)
        leaf(art, -4, 2, 34, 20, 112)

    def coat(self, art):
        """The pattern of its skin, printed on a grown one's trunk and hind leg."""

    def tail(self, art, *joints):
        """The tail that carries the lantern."""
        limb(art, self.skin, *joints)

    def belt(self, art):
        """What it wears round a grown one's belly, in front of the legs."""

    def shoes(self, art, *feet):
        """What the near feet wear: each foot is the middle of its sole and its size."""

    def eye(self, art, *pupil):
        """The one eye that is to be seen."""
        eye(art, *pupil)

    def muzzle(self, art):
        """What lies over its nose and mouth."""
