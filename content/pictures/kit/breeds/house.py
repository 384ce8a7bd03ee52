"""Breeds that look like something in a house, or beside it."""
import math

from kit.breeds.breed import Breed
from kit.breeds.ornaments import CATTAIL, spread
from kit.colours import CORAL, CREAM, GOLD, INK, LEAF, RED_INK, SKY, TEAL, WHITE, Ramp
from kit.parts import leaf, limb
from kit.shapes import CUT, Oval, Pen, above, left_of, right_of, soft, soft_line, straight

SLATE = Ramp('#c8d3d6', '#6f8087', '#4f5f68', '#323e49')
MEMBRANE = Ramp('#e6eef0', '#a9b9bf', '#8799a1', '#5d707a')
CHALK = Ramp(WHITE, WHITE, '#f3f3ee', '#c3cacc')
BARK = Ramp(WHITE, '#fbf6ec', '#eae1d1', '#b3a496')
FELT = Ramp('#ffe3c4', '#f0b486', '#dd9166', '#a5604f')
FEATHERS = Ramp('#fffcd8', '#ffe969', '#ffd22e', '#dc9a2c')
BILL = Ramp('#ffd9a0', '#ffa24a', '#f57f2b', '#c2542c')
PLASTER = Ramp(WHITE, WHITE, '#fbf1ec', '#cfb6bb')
STRIPE = Ramp('#ffc9b8', '#f4624f', '#e0413f', '#a92b3f')


class Skeleton(Breed):
    """Slate, with bones drawn on it in white chalk, and a grin."""
    skin, ink, cheek = SLATE, WHITE, '#8fa0a6'
    wing_card, wing_dip = MEMBRANE, .78
    shell, mark = SLATE, CHALK
    belly, fold, fold_width = SLATE.turned_away(), CHALK.base, 2.4

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Slate between three sticks of chalk."""
        super().wing(art, x, y, start, end, 3, radius, end_radius, far)
        for share in () if far else (0, 1 / 3, 2 / 3, 1):
            angle = math.radians(start + (end - start) * share)
            reach = radius + ((end_radius or radius) - radius) * share ** 1.3
            bone(art, (x, y), (x + math.sin(angle) * reach, y - math.cos(angle) * reach), radius * .045)

    def baby_wing(self, art):
        """Like the large one."""
        self.wing(art, 24, -76, 26, 88, 3, 74, 68)

    def buds(self, art):
        """The ends of two sticks of chalk."""
        stick(art, 12, -40, 34, 15, 24)
        stick(art, -8, -44, 34, 15, -10)

    def crest(self, art):
        """Two sticks of chalk, one of them red."""
        stick(art, 26, -30, 74, 20, 40, CORAL)
        stick(art, 0, -40, 78, 20, 6)

    def coat(self, art):
        """Ribs and the bones of the leg."""
        for y in (-176, -148, -120, -92):
            art.line(Pen(-20, y).bend((20, y + 2), (60, y + 26)), CHALK.base, 7)
        art.line(Pen(30, -62).bend((56, -50), (44, -22)), CHALK.base, 8)

    def muzzle(self, art):
        """A grin with all its teeth."""
        art.line(soft_line((-58, 22), (-38, 27), (-14, 30), (6, 22)), WHITE, 3.4)
        for x, y in ((-48, 24), (-36, 27), (-24, 28.5), (-12, 29), (0, 25)):
            art.line(soft_line((x, y - 5), (x, y + 5)), WHITE, 2.6)

    def shell_marks(self, art):
        """Noughts and crosses."""
        for x, y, size in ((-26, -132, 11), (24, -102, 12), (-14, -72, 9)):
            art.line(soft_line((x - size, y - size), (x + size, y + size)), CHALK.base, 5)
            art.line(soft_line((x + size, y - size), (x - size, y + size)), CHALK.base, 5)
        for x, y, radius in ((18, -152, 10), (-30, -100, 9), (36, -66, 9)):
            art.line(Oval(x, y, radius), CHALK.base, 5)

    def token(self, art):
        """A stick of chalk."""
        stick(art, -16, 4, 44, 13, 66)


class Wood(Breed):
    """Birch bark, with twigs for horns and an acorn cup as its cap."""
    skin, ink, cheek = BARK, '#5a4a42', '#ffb9a0'
    wing_card, wing_dip = GOLD, .82
    shell, mark = BARK, CATTAIL
    hides_brow = True

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Leaves of autumn."""
        for index, (angle, reach) in enumerate(spread(start, end, max(3, pleats - 1), radius, end_radius)):
            ramp = (CORAL, BILL, GOLD)[index % 3]
            birch_leaf(art, x, y, reach * 1.02, radius * .36, angle, ramp.turned_away() if far else ramp)

    def baby_wing(self, art):
        """Three small leaves."""
        self.wing(art, 24, -76, 26, 92, 4, 74, 68)

    def buds(self, art):
        """Two twigs."""
        twig(art, 12, -42, 22, .62)
        twig(art, -8, -46, -10, .56)

    def crest(self, art):
        """Two long twigs."""
        twig(art, 32, -38, 44, 1.12)
        twig(art, -2, -56, 4, 1)
        self.ear(art)

    def hat(self, art):
        """The cup of an acorn, a little too small."""
        with art.at(-2, -58, -6):
            cup = soft((-44, 8, CUT), (-40, -20), (-6, -38), (32, -24), (44, 8, CUT), (0, 18))
            with art.sheet(cup, CATTAIL, light=left_of((-2, -50), (-16, -10), (-14, 30)),
                           shade=right_of((16, -50), (22, -10), (10, 30))):
                for y in (-22, -9, 4):
                    art.line(Pen(-48, y - 2).bend((0, y + 16), (48, y - 2)), CATTAIL.shade, 3, .6, dash='9 7')
            art.line(Pen(0, -36).bend((2, -48), (12, -54)), CATTAIL.shade, 7)

    def coat(self, art):
        """The dashes of birch bark."""
        for x, y, width in ((6, -176, 26), (34, -140, 30), (-2, -148, 14), (10, -112, 24), (50, -96, 26),
                            (20, -78, 18), (46, -56, 30), (8, -44, 22), (30, -24, 20), (-14, -20, 14)):
            art.line(soft_line((x - width / 2, y), (x + width / 2, y + 1.5)), CATTAIL.shade, 5, .75)

    def shell_marks(self, art):
        """The same dashes."""
        for x, y, width in ((-8, -168, 22), (22, -146, 28), (-30, -132, 26), (4, -114, 34), (42, -100, 22),
                            (-34, -92, 30), (14, -78, 30), (-14, -56, 26), (36, -60, 18)):
            art.line(soft_line((x - width / 2, y), (x + width / 2, y + 1.5)), CATTAIL.shade, 5, .75)

    def token(self, art):
        """An acorn."""
        with art.at(0, -4, 24):
            art.sheet(soft((-13, -14, CUT), (-12, 6), (0, 18), (12, 6), (13, -14, CUT)), GOLD,
                      shade=right_of((4, -20), (5, 4), (0, 20)))
            art.sheet(soft((-17, -12), (-12, -26), (0, -31), (12, -26), (17, -12), (0, -8)), CATTAIL)


class Tribal(Breed):
    """Felt, patched with what was left, and one thread is loose."""
    skin, ink, cheek = FELT, '#7c3f3c', '#ff9d86'
    wing_card, wing_dip = TEAL, 1
    shell, mark = FELT, TEAL
    scraps = (TEAL, GOLD, CORAL, SKY, LEAF)

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Four scraps of cloth, sewn together."""
        step = (end - start) / 4
        for index, ramp in enumerate((SKY, GOLD, CORAL, TEAL)):
            reach = [radius + ((end_radius or radius) - radius) * (index + side) / 4 for side in (0, .5, 1)]
            angles = [math.radians(start + step * (index + side)) for side in (0, .5, 1)]
            hem = [(x + math.sin(angle) * length, y - math.cos(angle) * length)
                   for angle, length in zip(angles, (reach[0] * .95, reach[1] * 1.04, reach[2] * .95))]
            art.sheet(soft((x, y, CUT), (*hem[0], CUT), hem[1], (*hem[2], CUT)), ramp.turned_away() if far else ramp)
            if index:
                art.line(soft_line((x, y), hem[0]), CREAM.base, 3.4, dash='7 7')

    def baby_wing(self, art):
        """Small scraps."""
        self.wing(art, 24, -76, 22, 92, 4, 76, 68)

    def buds(self, art):
        """Ears that stand a little."""
        self.floppy(art, 12, -38, 26, .62)

    def crest(self, art):
        """One ear stands, the other has given up."""
        self.floppy(art, -8, -44, 4, 1, GOLD)

    def floppy(self, art, x, y, turn, size, lining=GOLD):
        """A long ear of felt with a lining."""
        with art.at(x, y, turn, size):
            art.sheet(soft((-18, 6, CUT), (-27, -44), (-6, -92), (20, -62), (18, 4, CUT)), FELT,
                      shade=right_of((12, -100), (10, -40), (6, 8)))
            art.sheet(soft((-8, 0, CUT), (-14, -40), (-3, -72), (9, -48), (8, 0, CUT)), lining)

    def hat(self, art):
        """The ear that hangs down, and a patch on the brow."""
        with art.at(34, -34, 128):
            art.sheet(soft((-20, 8, CUT), (-29, -44), (-6, -100), (24, -64), (20, 6, CUT)), FELT,
                      light=left_of((0, -110), (-4, -40), (-4, 10)))
            art.line(soft_line((-8, -6), (-15, -44), (-3, -82), (12, -56), (9, -6)), CREAM.base, 3.4, dash='8 7')
        patch(art, 14, -38, 30, 14, SKY)

    def collar(self, art):
        """A thread that has come loose."""
        art.line(Pen(46, 30).curve((86, 34), (92, 74), (70, 74)).curve((50, 74), (56, 46), (84, 58)), CORAL.base, 5)

    def coat(self, art):
        """Patches with large stitches."""
        patch(art, 28, -128, 44, -12, GOLD)
        patch(art, 56, -74, 34, 20, TEAL)
        patch(art, 24, -50, 40, 8, CORAL)
        patch(art, 12, -176, 28, 10, SKY)

    def eye(self, art, *pupil):
        """A button, sewn on crosswise."""
        x, y, rx, ry = pupil
        radius = (rx + ry) * .56
        art.sheet(Oval(x, y, radius), Ramp('#6fb3b3', '#2b6d78', INK, INK), rim=(1.6, 2))
        art.line(Oval(x, y, radius * .7), '#3f8089', 1.8)
        for turn in (45, 135):
            across, down = math.cos(math.radians(turn)) * radius * .42, math.sin(math.radians(turn)) * radius * .42
            art.line(soft_line((x - across, y - down), (x + across, y + down)), WHITE, 3)

    def shell_marks(self, art):
        """Patches."""
        patch(art, -18, -138, 38, 12, TEAL)
        patch(art, 26, -108, 42, -10, GOLD)
        patch(art, -22, -76, 40, -6, CORAL)
        patch(art, 22, -62, 26, 16, SKY)

    def token(self, art):
        """A button."""
        art.sheet(Oval(0, -6, 16, 14), CORAL)
        for x in (-5, 5):
            art.flat(Oval(x, -6, 2.8), RED_INK)


class MidasDuck(Breed):
    """Yellow, with a broad bill, and never without its swimming ring."""
    skin, ink, cheek = FEATHERS, '#a2601f', '#ffab7a'
    wing_card, wing_dip = FEATHERS, .96
    shell, mark = CREAM, GOLD

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Broad round feathers."""
        for index, (angle, reach) in enumerate(spread(start, end, max(3, pleats // 2 + 1), radius, end_radius)):
            with art.at(x, y, angle):
                card = FEATHERS.turned_away() if far else FEATHERS if index else SKY
                art.sheet(soft((0, 0, CUT), (-reach * .2, -reach * .5), (-reach * .16, -reach * .9), (0, -reach),
                               (reach * .16, -reach * .9), (reach * .2, -reach * .5)), card,
                          shade=right_of((reach * .06, -reach * 1.1), (reach * .03, -reach * .5), (0, 0)))

    def baby_wing(self, art):
        """Three small feathers."""
        self.wing(art, 24, -76, 30, 98, 4, 70, 64)

    def buds(self, art):
        """A tuft."""
        self.tuft(art, 2, -46, .7)

    def crest(self, art):
        """A larger tuft."""
        self.tuft(art, 4, -54, 1.15)

    def tuft(self, art, x, y, size):
        """Three feathers that will not lie down."""
        for turn, length in ((58, 44), (30, 58), (2, 50)):
            with art.at(x, y, turn, size):
                art.sheet(soft((-8, 6, CUT), (-12, -length * .6), (6, -length, CUT), (11, -length * .5), (8, 6, CUT)),
                          FEATHERS, shade=right_of((4, -length), (2, 6)))

    def muzzle(self, art):
        """A bill, as broad as a spoon."""
        art.sheet(soft((-30, 14), (-52, 22), (-84, 22), (-90, 30), (-66, 38), (-38, 36), (-24, 26)), BILL.turned_away())
        art.sheet(soft((-34, -12), (-54, -6), (-78, 6), (-98, 12), (-96, 24), (-72, 24), (-46, 25), (-26, 22), (-24, 2)),
                  BILL, light=above((-110, 12), (-76, 8), (-50, 0), (-20, -8)))
        art.flat(Oval(-62, 5, 4, 2.6, -20), BILL.shade)

    def belt(self, art):
        """A swimming ring with stripes."""
        ring = soft((-98, -72), (-84, -42), (-44, -23), (0, -18), (44, -23), (84, -42), (98, -72), (89, -85),
                    (74, -78), (48, -61), (0, -53), (-48, -61), (-74, -78), (-89, -85))
        with art.sheet(ring, CORAL):
            for x, top, bottom in ((-78, -96, -40), (-24, -70, -10), (30, -70, -10), (80, -96, -36)):
                lean = x * .16
                art.flat(straight((x - 13 + lean, top), (x + 13 + lean, top), (x + 13 - lean, bottom),
                                  (x - 13 - lean, bottom)), CREAM.light)
            art.line(Pen(-92, -72).curve((-60, -46), (60, -46), (92, -72)), WHITE, 5, .5)

    def shoes(self, art, *feet):
        """Webbed feet."""
        for x, y, size in feet:
            with art.at(x, y, scale=size):
                art.sheet(soft((16, -12), (-6, -14), (-26, -6), (-36, 6, CUT), (-22, 3), (-14, 9, CUT), (-2, 4),
                               (8, 9, CUT), (18, 2)), BILL)

    def shell_marks(self, art):
        """Coins, it hopes."""
        for x, y, radius in ((-20, -136, 13), (22, -152, 9), (20, -100, 15), (-34, -88, 11), (-4, -62, 9)):
            art.flat(Oval(x, y, radius), GOLD.base)
            art.flat(Oval(x - 1, y - 1, radius * .62), GOLD.light)

    def token(self, art):
        """A coin."""
        art.sheet(Oval(0, -10, 17), GOLD, shade=right_of((6, -30), (8, 10)))
        art.flat(Oval(-1, -10, 9), GOLD.light)


class Sentinal(Breed):
    """A lighthouse: striped, with its lamp on its head."""
    skin, ink, cheek = PLASTER, '#8f3547', '#ff9d98'
    wing_card, wing_dip = STRIPE, .84
    shell, mark = PLASTER, CORAL
    hides_brow = True

    def coat(self, art):
        """Red stripes all the way up."""
        for y in (-184, -128, -72, -16):
            art.flat(soft((-100, y - 6), (0, y - 14), (100, y - 6), (100, y + 20), (0, y + 12), (-100, y + 20)),
                     STRIPE.base)

    def tail(self, art, *joints):
        """Red, to be seen from afar."""
        limb(art, STRIPE, *joints)

    def buds(self, art):
        """A red cone."""
        art.sheet(soft((-26, -44, CUT), (2, -96, CUT), (32, -40, CUT)), STRIPE, shade=right_of((4, -100), (8, -30)))

    def crest(self, art):
        """Ears; the lamp hides the rest."""
        self.ear(art)

    def hat(self, art):
        """A balcony, a lamp that burns and a red roof."""
        with art.at(0, -52, 4, .88):
            art.glow(Oval(0, -34, 74), (0, '#fff3a6', .9), (1, '#ffe27a', 0))
            art.sheet(straight((-26, 0), (-26, -52), (26, -52), (26, 0)), GOLD,
                      light=left_of((-6, -60), (-6, 4)), shade=right_of((13, -60), (13, 4)))
            for x in (-9, 9):
                art.line(soft_line((x, -52), (x, 0)), STRIPE.shade, 3.4)
            art.sheet(soft((-38, -50, CUT), (-16, -74), (0, -94, CUT), (16, -74), (38, -50, CUT), (0, -44)), STRIPE,
                      light=left_of((-2, -100), (-10, -40)), shade=right_of((4, -100), (14, -40)))
            art.sheet(Oval(0, -96, 7), GOLD, rim=(1.4, 1.8))
            art.sheet(soft((-50, 0), (-44, -12), (0, -16), (44, -12), (50, 0), (44, 12), (0, 16), (-44, 12)), PLASTER)

    def shell_marks(self, art):
        """Stripes."""
        for y in (-170, -118, -66):
            art.flat(soft((-90, y), (0, y - 8), (90, y), (90, y + 26), (0, y + 18), (-90, y + 26)), STRIPE.base)

    def token(self, art):
        """A small lamp."""
        art.sheet(straight((-9, 4), (-9, -20), (9, -20), (9, 4)), GOLD, shade=right_of((3, -24), (3, 6)))
        art.sheet(soft((-14, -18, CUT), (0, -36, CUT), (14, -18, CUT)), STRIPE)






def bone(art, start, end, width):
    """A bone of chalk between two points."""
    art.line(soft_line(start, end), CHALK.base, width * 1.5)
    art.flat(Oval(*end, width * 1.3), CHALK.base)


def stick(art, x, y, length, width, turn, ramp=CHALK):
    """A stick of chalk that stands on (x, y)."""
    half = width / 2
    with art.at(x, y, turn):
        art.sheet(straight((-half, 4), (-half * .86, -length), (half * .86, -length), (half, 4)), ramp,
                  shade=right_of((half * .3, -length - 4), (half * .3, 6)))


def twig(art, x, y, turn, size):
    """A twig with two shoots and a leaf."""
    with art.at(x, y, turn, size):
        limb(art, CATTAIL, (0, 6, 13), (3, -36, 10), (0, -84, 0))
        limb(art, CATTAIL, (2, -30, 8), (16, -48, 6), (24, -66, 0))
        limb(art, CATTAIL, (2, -46, 7), (-12, -60, 5), (-18, -78, 0))
        leaf(art, 24, -62, 26, 14, 36)


def birch_leaf(art, x, y, length, width, turn, ramp):
    """A pointed leaf with a rib."""
    with art.at(x, y, turn):
        art.sheet(soft((0, 0, CUT), (-width * .5, -length * .55), (0, -length, CUT), (width * .5, -length * .55)), ramp,
                  light=left_of((0, -length - 4), (0, 4)))


def patch(art, x, y, size, turn, ramp):
    """A square of cloth, sewn on by somebody who was in a hurry."""
    half = size / 2
    with art.at(x, y, turn):
        art.flat(soft((-half, -half, CUT), (half, -half, CUT), (half, half, CUT), (-half, half, CUT)), ramp.base)
        inner = half * .72
        art.line(straight((-inner, -inner), (inner, -inner), (inner, inner), (-inner, inner)), CREAM.base, 2.6,
                 dash='6 5')
