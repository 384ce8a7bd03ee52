"""Breeds that grew in a garden."""
import math

from kit.breeds.breed import Breed
from kit.breeds.ornaments import spiral, spread, woolly
from kit.colours import CORAL, CREAM, GOLD, GREEN, INK, KRAFT, LEAF, PINK, SKY, TEAL, VIOLET, WHITE, Ramp
from kit.parts import leaf, limb
from kit.shapes import CUT, Oval, Pen, above, left_of, right_of, soft, soft_line, straight

ROSE = Ramp('#fff4fa', '#ffd3e6', '#fbaed0', '#cf73a6')
POD = Ramp('#eaffb4', '#93d555', '#5db345', '#2f7f40')
LADYBIRD = Ramp('#ffc6b8', '#f2523f', '#d9332f', '#9c1f33')
BLACK = Ramp('#8d97a6', '#4b5366', '#333a4e', '#1e2335')
THISTLE = Ramp('#d9f3de', '#8fcaa4', '#5da588', '#35736b')
MOSS = Ramp('#e9f59f', '#adc24f', '#82a03a', '#4f6f33')
SEED = Ramp('#f6dcb6', '#c7935f', '#a06a42', '#6c4435')


class Butterfly(Breed):
    """Painted wings, rolled feelers and tiny slippers."""
    skin, ink, cheek = ROSE, '#93407a', '#ff8fb8'
    shell, mark = CREAM, PINK

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Two large petals, painted alike."""
        lower = (end_radius or radius) * .92
        for turn, reach, ramp, dots in ((start + (end - start) * .86, lower, GOLD, ((.68, .13),)),
                                        (start + (end - start) * .3, radius * 1.04, VIOLET, ((.72, .17), (.42, .09)))):
            with art.at(x, y, turn):
                shape = soft((0, 0, CUT), (-reach * .34, -reach * .46), (-reach * .36, -reach * .88),
                             (0, -reach), (reach * .36, -reach * .88), (reach * .3, -reach * .42))
                with art.sheet(shape, ramp.turned_away() if far else ramp,
                               shade=right_of((reach * .16, -reach * 1.1), (reach * .1, -reach * .5), (0, 0))):
                    for share, size in () if far else dots:
                        art.flat(Oval(0, -reach * share, reach * size * 1.25), CREAM.light)
                        art.flat(Oval(0, -reach * share, reach * size * .7), PINK.base if ramp is VIOLET else TEAL.base)

    def baby_wing(self, art):
        """Small painted petals."""
        self.wing(art, 24, -76, 24, 96, 3, 72, 66)

    def buds(self, art):
        """Feelers that begin to roll up."""
        self.feeler(art, (14, -40), (26, -66), (46, -84), 13)
        self.feeler(art, (-6, -46), (-2, -76), (14, -102), 14)

    def feeler(self, art, start, pull, end, size):
        """A feeler, rolled up at its end."""
        art.line(Pen(*start).bend(pull, end), VIOLET.shade, 5)
        art.line(spiral(end[0], end[1] + size, size, 1.4), VIOLET.shade, 5)

    def crest(self, art):
        """Long feelers."""
        self.feeler(art, (24, -36), (44, -76), (76, -102), 19)
        self.feeler(art, (0, -44), (4, -92), (28, -132), 20)

    def shoes(self, art, *feet):
        """Slippers with a bobble."""
        for x, y, size in feet:
            with art.at(x, y, scale=size):
                art.sheet(soft((18, -11), (-4, -15), (-26, -4), (-29, 4), (-22, 8, CUT), (18, 8, CUT)), VIOLET)
                art.sheet(woolly(7, 5), GOLD, rim=(1.2, 1.4), cast=None)

    def shell_marks(self, art):
        """Painted wings."""
        for x, y, size, turn in ((-18, -130, 1, -16), (20, -92, 1.15, 14), (-22, -72, .7, 20), (26, -146, .6, 0)):
            with art.at(x, y, turn, size):
                for side in (-1, 1):
                    art.flat(soft((0, 0, CUT), (side * 14, -20), (side * 22, -10), (side * 12, 2)), PINK.base)
                    art.flat(soft((0, 0, CUT), (side * 14, 3), (side * 14, 15), (side * 4, 13)), VIOLET.light)

    def token(self, art):
        """A slipper that nobody misses."""
        self.shoes(art, (4, -2, .9))


class Green(Breed):
    """A pea pod for a hat, and tendrils that hold on to things."""
    skin, ink, cheek = POD, '#3f7034', '#ffb08f'
    shell, mark = POD, LEAF
    hides_brow = True

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Round leaves."""
        for index, (angle, reach) in enumerate(spread(start, end, max(3, pleats // 2), radius, end_radius)):
            with art.at(x, y, angle):
                art.sheet(soft((0, 0, CUT), (-reach * .3, -reach * .48), (-reach * .2, -reach * .86), (0, -reach),
                               (reach * .2, -reach * .86), (reach * .3, -reach * .48)),
                          LEAF.turned_away() if far else GREEN if index % 2 else LEAF,
                          light=left_of((0, -reach * 1.1), (0, 4)))

    def baby_wing(self, art):
        """Three small leaves."""
        self.wing(art, 24, -76, 24, 94, 6, 70, 64)

    def buds(self, art):
        """A first tendril."""
        art.line(Pen(2, -46).bend((0, -74), (14, -85)), LEAF.base, 6)
        art.line(spiral(14, -68, 17, 1.4), LEAF.base, 6)

    def crest(self, art):
        """Tendrils behind the ear."""
        art.line(Pen(40, -24).bend((74, -40), (88, -22)), LEAF.base, 7)
        art.line(spiral(82, -2, 20, 1.5, 20), LEAF.base, 6)
        self.ear(art)

    def hat(self, art):
        """An open pod with its peas."""
        with art.at(-4, -54, 12):
            art.line(Pen(64, -6).bend((84, -20), (82, -40)), LEAF.shade, 8)
            art.sheet(soft((-84, -16, CUT), (-46, -42), (0, -50), (46, -36), (72, -6, CUT), (40, 4), (-40, 0)),
                      LEAF.turned_away())
            for x, y, radius in ((-42, -24, 17), (-4, -30, 21), (34, -20, 17)):
                art.sheet(Oval(x, y, radius), POD, shade=right_of((x + 5, y - 30), (x + 8, y), (x, y + 26)))
            art.sheet(soft((-84, -16, CUT), (-50, -14), (0, -16), (46, -10), (72, -6, CUT), (44, 18), (0, 24),
                           (-50, 14)), GREEN, light=above((-90, -12), (0, -4), (80, -2)))

    def collar(self, art):
        """A tendril that ends in a bow."""
        art.line(Pen(-40, 34).bend((0, 64), (48, 30)), LEAF.shade, 7)
        art.line(spiral(-6, 70, 18, 1.4), LEAF.shade, 6)

    def shell_marks(self, art):
        """Peas in a row."""
        for x, y, radius in ((-16, -150, 12), (-22, -120, 16), (-20, -84, 18), (-10, -50, 13)):
            art.flat(Oval(x + 14, y, radius), GREEN.light)
            art.flat(Oval(x + 10, y - 4, radius * .4), POD.rim)

    def token(self, art):
        """Two peas."""
        for x, y, radius in ((10, -4, 11), (-9, -2, 13)):
            art.sheet(Oval(x, y, radius), POD, rim=(1.4, 1.8), shade=right_of((x + 4, y - 20), (x + 4, y + 20)))


class Spotted(Breed):
    """A ladybird: red, with black dots and two short feelers."""
    skin, ink, cheek = LADYBIRD, '#5c1222', '#ff9f86'
    shell, mark = LADYBIRD, BLACK
    hides_brow = True

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """A round red case over a clear wing."""
        reach = (end_radius or radius)
        with art.at(x, y, end - 8):
            art.sheet(soft((0, 0, CUT), (-reach * .2, -reach * .6), (0, -reach * 1.08), (reach * .24, -reach * .6)),
                      PANE.turned_away() if far else PANE)
        with art.at(x, y, start + (end - start) * .3):
            case = soft((0, 6, CUT), (-radius * .36, -radius * .3), (-radius * .34, -radius * .76),
                        (0, -radius * .98), (radius * .36, -radius * .74), (radius * .34, -radius * .28))
            with art.sheet(case, LADYBIRD.turned_away() if far else LADYBIRD,
                           light=left_of((-radius * .1, -radius), (-radius * .14, 0)),
                           shade=right_of((radius * .2, -radius), (radius * .12, 0))):
                for across, up, size in ((-.12, .72, .1), (.16, .56, .12), (-.14, .42, .11), (.08, .24, .09)):
                    art.flat(Oval(across * radius, -up * radius, size * radius), BLACK.base)

    def baby_wing(self, art):
        """A small case."""
        self.wing(art, 22, -74, 24, 96, 3, 76, 66)

    def buds(self, art):
        """Two short feelers."""
        self.feeler(art, (14, -42), (26, -66))
        self.feeler(art, (-6, -48), (-6, -78))

    def feeler(self, art, start, end):
        """A short feeler with a knob."""
        art.line(soft_line(start, end), BLACK.base, 7)
        art.sheet(Oval(*end, 9), BLACK, rim=(1.4, 1.8))

    def crest(self, art):
        """Feelers above the cap."""
        self.feeler(art, (20, -50), (44, -100))
        self.feeler(art, (-8, -56), (-10, -112))

    def hat(self, art):
        """A black cap with two white spots."""
        cap = soft((-50, -38, CUT), (-38, -68), (-4, -80), (36, -68), (58, -32), (56, 6, CUT), (36, -12), (6, -32),
                   (-24, -40))
        with art.sheet(cap, BLACK, light=above((-60, -50), (-8, -62), (30, -52), (70, -20))):
            art.flat(Oval(-18, -54, 12, 9, -24), WHITE)
            art.flat(Oval(38, -34, 9, 12, -30), WHITE)

    def coat(self, art):
        """Dots."""
        for x, y, radius in ((18, -166, 11), (30, -120, 14), (58, -88, 11), (26, -60, 14), (52, -34, 10), (2, -28, 9)):
            art.flat(Oval(x, y, radius), BLACK.base)

    def shell_marks(self, art):
        """Seven dots."""
        for x, y, radius in ((0, -164, 10), (-28, -130, 14), (24, -128, 13), (0, -98, 15), (-34, -78, 12),
                             (34, -78, 13), (0, -54, 11)):
            art.flat(Oval(x, y, radius), BLACK.base)

    def token(self, art):
        """A rose petal."""
        art.sheet(soft((-18, 2), (-10, -18), (10, -20), (20, -2), (4, 8)), PINK, shade=right_of((6, -26), (4, 10)))


class Sharp(Breed):
    """Prickles from head to tail, a thistle for a crown, and woollen mittens."""
    skin, ink, cheek = THISTLE, '#25564f', '#ffab9a'
    wing_card, wing_dip = LEAF, .62
    shell, mark = THISTLE, VIOLET
    hides_brow = True

    def buds(self, art):
        """A bud of a thistle."""
        self.thistle(art, 4, -50, .5)

    def crest(self, art):
        """Prickles down the neck; the thistle hides the rest."""
        for turn in (56, 78, 100, 122):
            with art.at(16, -6, turn):
                art.sheet(straight((-12, -42), (0, -86), (12, -42)), LEAF, shade=right_of((0, -90), (0, -30)))

    def hat(self, art):
        """The thistle."""
        self.thistle(art, 2, -56, 1)

    def thistle(self, art, x, y, size):
        """A violet tuft in a green cup."""
        with art.at(x, y, 10, size):
            for ramp, reach, turns in ((VIOLET, 76, range(-60, 61, 15)), (PINK, 56, range(-44, 45, 22))):
                hem = [(0, 0)]
                for turn in turns:
                    for side, share in ((-7, .62), (0, 1)):
                        angle = math.radians(turn + side)
                        hem.append((math.sin(angle) * reach * share, -8 - math.cos(angle) * reach * share))
                art.sheet(straight(*hem), ramp)
            art.sheet(soft((-34, 4), (-30, -20), (0, -26), (30, -20), (34, 4), (0, 16)), LEAF,
                      shade=right_of((10, -30), (8, 20)))
            for across, down in ((-18, -8), (0, -12), (18, -8), (-9, 3), (9, 3)):
                art.line(soft_line((across - 5, down + 4), (across, down - 3), (across + 5, down + 4)), LEAF.rim, 2.6)

    def coat(self, art):
        """Short prickles."""
        for x, y in ((20, -172), (34, -140), (8, -128), (48, -108), (22, -96), (60, -76), (34, -62), (12, -48), (52, -36)):
            art.flat(straight((x - 6, y + 5), (x + 9, y - 10), (x + 6, y + 7)), LEAF.base)

    def shoes(self, art, *feet):
        """Mittens, knitted by somebody patient."""
        for x, y, size in feet:
            with art.at(x, y, scale=size):
                art.sheet(soft((16, -18), (-4, -18), (-25, -8), (-27, 4), (-10, 8), (18, 6)), CORAL,
                          shade=right_of((6, -24), (4, 10)))
                art.sheet(soft((10, -26), (20, -27), (24, 6), (13, 8)), CREAM, rim=(1.2, 1.6))

    def shell_marks(self, art):
        """Prickles in rows."""
        for row, y in enumerate((-160, -132, -104, -76, -50)):
            for x in range(-48 + row % 2 * 16, 60, 32):
                art.flat(straight((x - 8, y + 6), (x, y - 12), (x + 8, y + 6)), LEAF.base)

    def token(self, art):
        """A small thistle."""
        self.thistle(art, 2, 2, .42)


class Nature(Breed):
    """A coat of moss, ferns, and a snail as its hat."""
    skin, ink, cheek = MOSS, '#40552a', '#f5ad80'
    shell, mark = MOSS, LEAF
    hides_brow = True

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Fronds of fern."""
        for angle, reach in spread(start, end, max(3, pleats // 2 + 1), radius, end_radius):
            fern(art, x, y, reach, angle, LEAF.turned_away() if far else LEAF)

    def baby_wing(self, art):
        """Three small fronds."""
        self.wing(art, 24, -76, 22, 98, 4, 74, 68)

    def buds(self, art):
        """A frond that is still rolled up."""
        art.line(Pen(4, -44).bend((2, -72), (16, -88)), LEAF.base, 7)
        art.line(spiral(16, -70, 18, 1.4), LEAF.base, 7)

    def crest(self, art):
        """Ferns behind the snail."""
        fern(art, 26, -30, 76, 62, LEAF)
        fern(art, 26, -26, 66, 92, LEAF)

    def hat(self, art):
        """The snail. It came one day, and stayed."""
        with art.at(4, -62, 6):
            art.sheet(soft((-58, 2), (-50, -10), (-20, -12), (30, -8), (50, 2), (30, 12), (-44, 12)), CREAM)
            for x, y in ((-50, -34), (-38, -36)):
                art.line(soft_line((-46, -4), (x, y)), CREAM.base, 5)
                art.flat(Oval(x, y, 4.6), INK)
            art.sheet(Oval(8, -30, 34, 32), CORAL, light=left_of((0, -70), (-12, -30), (-4, 6)),
                      shade=right_of((22, -70), (30, -30), (14, 6)))
            art.line(spiral(8, -28, 23, 1.9, 60), CREAM.light, 5)

    def coat(self, art):
        """Tufts of moss."""
        for x, y, size in ((24, -160, .9), (40, -116, 1.1), (14, -110, .7), (62, -76, .9), (24, -64, 1.2), (48, -36, .9)):
            with art.at(x, y, x, size):
                art.flat(woolly(15, 7), MOSS.light)
                art.flat(Oval(3, -2, 3.4), GOLD.light)

    def shell_marks(self, art):
        """Moss, and what grows in it."""
        for x, y, size in ((-24, -136, 1.1), (20, -150, .8), (16, -98, 1.4), (-28, -82, 1), (8, -54, .8)):
            with art.at(x, y, x, size):
                art.flat(woolly(16, 7), LEAF.light)
                art.flat(Oval(0, 0, 4), GOLD.light)

    def token(self, art):
        """A frond that is still asleep."""
        art.line(Pen(0, 6).bend((-4, -18), (6, -30)), LEAF.base, 5)
        art.line(spiral(6, -16, 14, 1.4), LEAF.base, 5)


class Life(Breed):
    """Seed brown, with two leaves on its head and a watering can."""
    skin, ink, cheek = SEED, '#53302a', '#f79a78'
    shell, mark = SEED, GREEN
    wing_card, wing_dip = GREEN, .9

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Two first leaves, as a bean has them."""
        for index, (angle, reach) in enumerate(spread(start, end, 2, radius, end_radius)):
            with art.at(x, y, angle):
                art.sheet(soft((0, 0, CUT), (-reach * .36, -reach * .52), (-reach * .24, -reach * .94),
                               (0, -reach * .88, CUT), (reach * .24, -reach * .94), (reach * .36, -reach * .52)),
                          GREEN.turned_away() if far else GREEN if index else LEAF,
                          light=left_of((0, -reach * 1.1), (0, 4)))

    def baby_wing(self, art):
        """Small ones."""
        self.wing(art, 24, -76, 26, 96, 2, 74, 68)

    def buds(self, art):
        """One leaf."""
        self.sprout(art, 2, -46, .62)

    def crest(self, art):
        """Two leaves on a long stalk."""
        self.sprout(art, 6, -56, 1.08)
        self.ear(art)

    def sprout(self, art, x, y, size):
        """A stalk with two leaves that point apart."""
        with art.at(x, y, 4, size):
            limb(art, GREEN, (0, 8, 13), (2, -18, 11), (0, -38, 9))
            leaf(art, 0, -36, 66, 36, 62)
            leaf(art, 0, -36, 62, 34, -58)

    def collar(self, art):
        """A watering can on a string."""
        art.line(Pen(-38, 34).bend((0, 70), (50, 26)), KRAFT.shade, 6)
        with art.at(14, 94, -8, 1.1):
            art.line(Pen(-14, -14).curve((-10, -38), (22, -38), (22, -12)), SKY.shade, 6)
            art.sheet(straight((-18, 8), (-44, -14), (-38, -22), (-14, -8)), SKY)
            art.sheet(straight((-52, -12), (-36, -30), (-32, -24), (-46, -8)), SKY.turned_away())
            art.sheet(straight((-20, -16), (22, -16), (26, 20), (-22, 20)), SKY, shade=right_of((8, -22), (10, 26)))

    def coat(self, art):
        """The grain of a seed."""
        for x, y in ((14, -170), (34, -128), (60, -84), (30, -64), (48, -34), (10, -40)):
            art.flat(Oval(x, y, 5, 10, 24), SEED.light)

    def shell_marks(self, art):
        """A crack with something green in it."""
        art.line(straight((-30, -104), (-14, -116), (-2, -98), (14, -114), (28, -100), (14, -114), (-2, -98), (-14, -116)),
                 SEED.shade, 6)
        leaf(art, 0, -104, 40, 20, 36)
        leaf(art, 0, -104, 36, 18, -32)
        for x, y in ((-24, -66), (18, -62), (-2, -150), (38, -80)):
            art.flat(Oval(x, y, 5, 10, 20), SEED.light)

    def token(self, art):
        """A sprout."""
        self.sprout(art, 0, 2, .42)


PANE = Ramp(WHITE, '#f2fbff', '#d7eef6', '#9cc4d6')


def fern(art, x, y, length, turn, ramp):
    """A frond: leaflets on both sides, smaller towards the tip."""
    with art.at(x, y, turn):
        outline = [(0, 0)]
        steps = 5
        for side in (-1, 1):
            edge = []
            for step in range(steps):
                share = (step + 1) / (steps + .6)
                width = length * .27 * (1 - share * .72)
                edge += [(side * width * .4, -length * (share - .1)), (side * width, -length * (share + .02))]
            outline += edge if side < 0 else [(0, -length), *reversed(edge)]
        art.sheet(straight(*outline), ramp, light=left_of((0, -length * 1.1), (0, 4)))
