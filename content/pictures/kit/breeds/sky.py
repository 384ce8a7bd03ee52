"""Breeds of the sky and its weather."""
import math

from kit.breeds.breed import Breed
from kit.breeds.ornaments import paper_star, spread, star, woolly
from kit.colours import CORAL, CREAM, GOLD, KRAFT, SKY, VIOLET, WHITE, Ramp
from kit.parts import limb
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, soft_line, straight

CLOUD = Ramp(WHITE, WHITE, '#f4f8ff', '#bccbe6')
SILVER = Ramp(WHITE, '#e3e6f2', '#c3c8de', '#868db2')
DUST = Ramp(WHITE, '#fbf3e9', '#ecdfd6', '#b3a3ae')
NOON = Ramp('#ffe9a8', '#ffb14e', '#f98a2b', '#c4552c')
STRAW = Ramp('#fffbd6', '#fbe9a0', '#f0d172', '#c79347')
SPACE = Ramp('#a7a3d6', '#544f86', '#38335f', '#211c3f')
ICE = Ramp(WHITE, '#e3f8fd', '#bfe8f4', '#76b4d1')


class Pegasus(Breed):
    """White, with feathers, and a cloud for a mane."""
    skin, ink, cheek = CLOUD, '#6677a6', '#ffb3cc'
    shell, mark = SKY, CLOUD

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Long feathers, blue at their tips."""
        for angle, reach in spread(start, end, pleats, radius, end_radius):
            with art.at(x, y, angle):
                feather = soft((0, 0, CUT), (-reach * .13, -reach * .5), (-reach * .12, -reach * .88), (0, -reach * 1.02),
                               (reach * .12, -reach * .88), (reach * .13, -reach * .5))
                with art.sheet(feather, CLOUD.turned_away() if far else CLOUD,
                               shade=right_of((reach * .05, -reach * 1.1), (reach * .03, -reach * .5), (0, 0))):
                    art.flat(Oval(0, -reach, reach * .15, reach * .22), SKY.light)

    def baby_wing(self, art):
        """Four small feathers."""
        self.wing(art, 24, -76, 24, 96, 4, 74, 66)

    def buds(self, art):
        """A small cloud."""
        self.puff(art, 34, -34, 20)
        self.puff(art, 4, -54, 24)

    def puff(self, art, x, y, radius):
        """A piece of cloud."""
        with art.at(x, y, x):
            art.sheet(woolly(radius, 7), CLOUD, light=left_of((0, -40), (-6, 0), (0, 40)),
                      shade=below((-40, 12), (0, radius * .5), (40, 4)))

    def crest(self, art):
        """The back of its mane."""
        for x, y, radius in ((40, 56, 22), (56, 22, 26), (58, -14, 27)):
            self.puff(art, x, y, radius)
        self.ear(art)

    def hat(self, art):
        """The front of its mane."""
        for x, y, radius in ((44, -44, 26), (20, -66, 28), (-12, -68, 22)):
            self.puff(art, x, y, radius)

    def shell_marks(self, art):
        """Clouds that pass."""
        for x, y, size in ((-20, -134, 1), (22, -100, 1.2), (-22, -68, .9), (22, -152, .6)):
            with art.at(x, y, scale=size):
                art.flat(soft((-26, 8), (-22, -4), (-10, -6), (0, -16), (14, -8), (26, 0), (24, 9)), WHITE)

    def token(self, art):
        """A very small cloud."""
        self.puff(art, 8, -4, 11)
        self.puff(art, -6, -6, 14)


class Moon(Breed):
    """Silver, with the moon for horns and long dusty wings."""
    skin, ink, cheek = SILVER, '#535a86', '#ffb0c8'
    shell, mark = DUST, SILVER

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Two soft wings that hang down like a cloak."""
        reach = (end_radius or radius) * 1.1
        for turn, length, broad, size in ((end + 30, reach * .9, .32, .1), (start + (end - start) * .62, radius, .44, .16)):
            with art.at(x, y, turn):
                shape = soft((0, 0, CUT), (-length * broad, -length * .5), (-length * broad * .8, -length * .94),
                             (0, -length * .9, CUT), (length * broad * .8, -length * .94), (length * broad, -length * .5))
                with art.sheet(shape, DUST.turned_away() if far else DUST):
                    if not far:
                        art.line(Pen(-length * .5, -length * .86).bend((0, -length * .72), (length * .5, -length * .86)),
                                 VIOLET.light, length * .05)
                        art.flat(Oval(0, -length * .5, length * size), VIOLET.base)
                        art.flat(Oval(0, -length * .5, length * size * .5), GOLD.light)

    def baby_wing(self, art):
        """Small dusty wings."""
        self.wing(art, 22, -74, 26, 92, 3, 62, 58)

    def buds(self, art):
        """A small moon."""
        self.moon(art, 2, -56, .56)

    def crest(self, art):
        """The moon, on its back."""
        self.moon(art, 2, -74, 1)
        self.feather(art, 34, -34, 74)
        self.ear(art)

    def moon(self, art, x, y, size):
        """A crescent with its points up."""
        with art.at(x, y, 8, size):
            art.sheet(soft((-48, -46, CUT), (-44, 2), (0, 26), (44, 2), (48, -46, CUT), (26, -14), (0, -5), (-26, -14)), GOLD,
                      light=left_of((-4, -50), (-14, 40)), shade=right_of((20, -50), (10, 40)))

    def feather(self, art, x, y, turn):
        """A feeler like a feather."""
        with art.at(x, y, turn):
            art.line(Pen(0, 0).bend((-6, -30), (0, -62)), DUST.shade, 5)
            for step in range(5):
                down = -16 - step * 10
                art.line(soft_line((-10 + step, down - 8), (-3, down), (8 - step, down - 8)), DUST.shade, 4)

    def shell_marks(self, art):
        """Every shape of the moon."""
        for x, y, radius, bite in ((-22, -136, 15, 8), (18, -152, 10, 30), (18, -98, 18, 15), (-30, -82, 12, 30),
                                   (2, -58, 11, 5)):
            art.flat(Oval(x, y, radius), SILVER.shade)
            if bite < radius * 2:
                art.flat(Oval(x + bite, y - 3, radius * .92), DUST.base)

    def token(self, art):
        """A small moon."""
        self.moon(art, 2, -2, .42)


class Sun(Breed):
    """Orange, with a collar of rays and a wide straw hat."""
    skin, ink, cheek = NOON, '#93401f', '#ff8d6a'
    wing_card, wing_dip = GOLD, .7
    shell, mark = GOLD, NOON
    hides_brow = True

    def buds(self, art):
        """The first rays."""
        self.rays(art, 6, -10, 62, range(-30, 91, 30))

    def rays(self, art, x, y, length, turns):
        """Pointed rays round a middle."""
        for turn in turns:
            with art.at(x, y, turn):
                art.sheet(straight((-13, -length * .5), (0, -length), (13, -length * .5)), GOLD,
                          shade=right_of((0, -length * 1.1), (0, 0)))

    def crest(self, art):
        """The collar."""
        self.rays(art, 10, 4, 112, range(0, 360, 24))

    def hat(self, art):
        """A hat with a brim like a plate."""
        with art.at(0, -38, 12):
            art.sheet(soft((-104, 2), (-60, -20), (0, -26), (64, -18), (104, 4), (60, 20), (0, 24), (-62, 18)), STRAW,
                      shade=below((-110, 8), (0, 4), (110, 8)))
            with art.sheet(soft((-42, -4, CUT), (-40, -40), (-18, -58), (20, -58), (42, -38), (42, -4, CUT), (0, 8)), STRAW,
                           light=left_of((-10, -70), (-16, 10)), shade=right_of((18, -70), (22, 10))):
                art.line(Pen(-50, -12).bend((0, 2), (50, -12)), CORAL.base, 13)
            for x in (-78, -46, 52, 82):
                art.line(soft_line((x, 2), (x * .9, 10)), STRAW.shade, 3)

    def shell_marks(self, art):
        """Small suns."""
        for x, y, size in ((-20, -136, 1), (20, -156, .6), (18, -98, 1.2), (-30, -84, .7), (4, -60, .7)):
            with art.at(x, y, x, size):
                art.flat(straight(*((math.sin(math.radians(turn)) * reach, -math.cos(math.radians(turn)) * reach)
                                    for turn, reach in zip(range(0, 360, 20), (20, 12) * 9))), NOON.base)
                art.flat(Oval(0, 0, 9), CREAM.light)

    def token(self, art):
        """A slice of lunch."""
        art.sheet(soft((-20, -14, CUT), (20, -14, CUT), (14, 4), (0, 10), (-14, 4)), CORAL)
        art.line(Pen(-16, -2).bend((0, 18), (16, -2)), '#5bd08f', 5)


class Cosmos(Breed):
    """Black, with freckles of gold and a long tail that sparkles."""
    skin, ink, cheek = SPACE, '#e8e2ff', '#a678d8'
    wing_card, wing_dip = SPACE, .8
    shell, mark = SPACE, GOLD
    belly, fold = VIOLET, '#b99cf2'

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Night, with a hem of gold."""
        if not far:
            with art.at(x, y):
                super().wing(art, 0, 0, start, end, pleats, radius * 1.06, (end_radius or radius) * 1.07, far)
        for share, reach, size in () if far else ((.12, .74, .8), (.3, .5, .5), (.46, .78, 1), (.66, .54, .7), (.84, .76, .7)):
            angle = math.radians(start + (end - start) * share)
            reach *= radius + ((end_radius or radius) - radius) * share
            art.flat(star(x + math.sin(angle) * reach, y - math.cos(angle) * reach, radius * .075 * size), GOLD.light)
        if far:
            super().wing(art, x, y, start, end, pleats, radius, end_radius, far)

    def tail(self, art, *joints):
        """With a trail of light behind it."""
        (x, y, width), (end_x, end_y, _) = joints[1], joints[-1]
        for ramp, reach, lean in ((GOLD, 1.5, 18), (CORAL, 1.3, 0), (VIOLET, 1.1, -14)):
            art.sheet(soft((x, y + width * .4, CUT), (end_x + width * reach, y + lean * .4),
                           (end_x + width * reach * 1.5, end_y - width * 1.2 + lean * 1.4, CUT),
                           (end_x + width * reach * .7, y - width * .4 + lean * .3)), ramp)
        limb(art, self.skin, *joints)

    def buds(self, art):
        """A star that is about to fall."""
        paper_star(art, 6, -58, 17)

    def crest(self, art):
        """Three streaks of light."""
        for turn, length, ramp in ((76, 112, VIOLET), (58, 126, CORAL), (40, 112, GOLD)):
            with art.at(0, -10, turn):
                art.sheet(soft((-16, -20, CUT), (-13, -length * .6), (0, -length, CUT), (13, -length * .6), (16, -20, CUT)),
                          ramp, shade=right_of((2, -length), (3, 0)))
        self.ear(art)

    def hat(self, art):
        """The star at their head."""
        paper_star(art, -2, -62, 30, -8)

    def coat(self, art):
        """Freckles of gold."""
        for x, y, size in ((18, -176, 5), (36, -148, 4), (14, -128, 6), (48, -112, 5), (26, -94, 4), (62, -80, 6),
                           (38, -62, 5), (16, -56, 4), (56, -40, 4), (24, -30, 6), (-4, -24, 4)):
            art.flat(star(x, y, size * 1.5), GOLD.light)

    def shell_marks(self, art):
        """The sky, seen from far away."""
        for x, y, size in ((-24, -140, 8), (4, -164, 5), (26, -134, 6), (-4, -112, 11), (38, -98, 6), (-40, -96, 5),
                           (-22, -70, 8), (16, -70, 6), (2, -44, 5)):
            art.flat(star(x, y, size), GOLD.light)
        art.line(Pen(-60, -84).bend((0, -120), (64, -150)), '#8f84cf', 9, .5)

    def token(self, art):
        """A star with its trail."""
        art.sheet(soft((0, 0, CUT), (18, -10), (36, -26, CUT), (24, 2)), CORAL)
        paper_star(art, -2, -4, 17)


class Ice(Breed):
    """Pale blue, with icicles for horns, and red earmuffs."""
    skin, ink, cheek = ICE, '#3d7fa3', '#ffaec0'
    shell, mark = ICE, SKY

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Crystals of frost."""
        for angle, reach in spread(start, end, max(3, pleats // 2 + 1), radius, end_radius):
            with art.at(x, y, angle):
                art.sheet(straight((0, 0), (-reach * .1, -reach * .34), (-reach * .22, -reach * .44), (-reach * .12, -reach * .56),
                                   (-reach * .2, -reach * .78), (0, -reach), (reach * .2, -reach * .78), (reach * .12, -reach * .56),
                                   (reach * .22, -reach * .44), (reach * .1, -reach * .34)),
                          SKY.turned_away() if far else SKY, light=left_of((0, -reach * 1.1), (0, 4)))

    def baby_wing(self, art):
        """Three small crystals."""
        self.wing(art, 24, -76, 24, 96, 4, 74, 66)

    def buds(self, art):
        """Two drops, frozen."""
        icicle(art, 14, -42, 34, 16, 24)
        icicle(art, -6, -46, 38, 16, -8)

    def crest(self, art):
        """Five icicles that grew upwards."""
        for x, y, length, turn in ((44, -14, 56, 74), (36, -30, 74, 50), (20, -42, 88, 28), (0, -48, 74, 8), (-18, -46, 52, -12)):
            icicle(art, x, y, length, 26, turn)

    def hat(self, art):
        """Red earmuffs."""
        art.line(Pen(30, -6).curve((42, -44), (26, -70), (-2, -68)), CORAL.shade, 12)
        art.line(Pen(29, -8).curve((40, -44), (25, -72), (-3, -70)), CORAL.light, 5)
        with art.at(34, 2):
            art.sheet(woolly(31, 9), CORAL, light=left_of((6, -46), (-12, -8), (-28, 18)),
                      shade=right_of((28, -46), (14, 8), (-18, 36)))

    def collar(self, art):
        """Snow on its shoulders."""
        art.sheet(soft((-48, 36), (-30, 28), (16, 30), (58, 14), (74, 34), (60, 50), (40, 46), (24, 62), (4, 52), (-14, 64),
                       (-32, 52)), CLOUD, shade=below((-60, 50), (0, 48), (90, 34)))

    def shell_marks(self, art):
        """Flakes of snow."""
        for x, y, size in ((-18, -136, 17), (22, -154, 10), (18, -98, 20), (-32, -84, 12), (2, -60, 11)):
            for turn in (0, 60, 120):
                across, down = math.sin(math.radians(turn)) * size, math.cos(math.radians(turn)) * size
                art.line(soft_line((x - across, y - down), (x + across, y + down)), SKY.base, size * .24)

    def token(self, art):
        """A snowball."""
        art.sheet(Oval(0, -8, 15), CLOUD, shade=right_of((6, -26), (8, 8)))


def icicle(art, x, y, length, width, turn):
    """An icicle that stands on (x, y)."""
    half = width / 2
    with art.at(x, y, turn):
        art.sheet(soft((-half, 8, CUT), (-half * .8, -length * .4), (0, -length, CUT), (half * .8, -length * .4), (half, 8, CUT)),
                  ICE, light=left_of((-half * .2, -length), (-half * .3, 10)), shade=right_of((half * .1, -length), (half * .3, 10)))
