"""The kinds of dragons: the card each is cut from, and the parts that only it has.

Parts of the head are drawn round the middle of a grown dragon's skull.
"""
import math

from kit.colours import CORAL, CREAM, GOLD, KRAFT, LEAF, PINK, RED_INK, SKY, TEAL, VIOLET, Ramp
from kit.paper import picture
from kit.parts import fan, leaf, limb
from kit.pictures.flowers import heart, petal_ring
from kit.pictures.things import star_corners
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, straight

FAR_HORN = Ramp(GOLD.light, GOLD.shade, GOLD.shade, '#c9652f')
DAISY = Ramp('#ffffff', '#fffdf6', '#fff4de', '#e3c9c0')
BLUSH_SHELL = Ramp('#ffffff', '#fff3ee', '#ffe0da', '#e3b3c0')
SAND_SHELL = Ramp('#ffffff', '#fbf0d8', '#f1dfbe', '#c4a58a')
FOAM_SHELL = Ramp('#ffffff', '#e9fbff', '#c9eefa', '#86bfdc')
NIGHT = Ramp('#cdd3ff', '#7484e6', '#4c5cc6', '#333b92')
REED = Ramp('#e0fbc4', '#8fdca4', '#4fb592', '#247f7c')
CATTAIL = Ramp('#e9b489', '#b5764f', '#8f5540', '#643a3a')
BREEZE = Ramp('#ffffff', '#d3f1ff', '#9fdcf8', '#5a9fd2')
WAX = Ramp('#fffbe0', '#ffeeb0', '#ffe08a', '#eeb251')
LILAC = Ramp('#f8e6ff', '#dcb4ff', '#c698f6', '#9268d8')


class Breed:
    """A plain coral dragon with gold horns, and all that the others may change."""
    skin, ink, cheek = CORAL, RED_INK, '#ffb391'
    wing_card, wing_dip = TEAL, .9
    shell, mark = CREAM, TEAL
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


class Plain(Breed):
    """The coral dragon of the first pictures."""

    def collar(self, art):
        """A sky blue scarf."""
        scarf(art, SKY)

    def cap_marks(self, art):
        """Three spots."""
        art.flat(Oval(-16, -14, 6.5, 5.5), TEAL.light)
        art.flat(Oval(8, -20, 5, 4.4), TEAL.light)
        art.flat(Oval(27, -8, 4, 5.4), TEAL.base)


class Flower(Breed):
    """Its head is the heart of a daisy."""
    shell, mark = BLUSH_SHELL, PINK

    def buds(self, art):
        """The first petals."""
        petal_ring(art, 6, -8, 9, 30, 72, DAISY)

    def crest(self, art):
        """Two rings of petals."""
        petal_ring(art, 6, -2, 11, 44, 106, DAISY, squash=1)

    def collar(self, art):
        """A scarf the colour of pollen."""
        scarf(art, GOLD)

    def shell_marks(self, art):
        """Blossoms of five dots."""
        for x, y, size in ((-22, -132, 1), (24, -158, .7), (18, -92, 1.15), (-34, -76, .75),
                           (52, -112, .7)):
            with art.at(x, y, x, size):
                for turn in range(0, 360, 72):
                    angle = math.radians(turn)
                    art.flat(Oval(math.sin(angle) * 10, -math.cos(angle) * 10, 7), PINK.light)
                art.flat(Oval(0, 0, 5.5), GOLD.base)

    def token(self, art):
        """A daisy."""
        super().token(art)
        daisy(art, 0, -8, .26)


class Stone(Breed):
    """Sandstone, with amethysts growing from it."""
    skin, ink, cheek = KRAFT, '#7a4740', '#f6a98a'
    wing_card, wing_dip = VIOLET, .78
    shell, mark = SAND_SHELL, VIOLET

    def wing(self, art, x, y, start, end, pleats, *size, **options):
        """Fewer and broader pleats."""
        super().wing(art, x, y, start, end, max(3, pleats * 2 // 3), *size, **options)

    def buds(self, art):
        """Two small stones."""
        crystal(art, 14, -40, 40, 24, 18)
        crystal(art, -6, -44, 44, 26, -8)

    def crest(self, art):
        """Three tall ones."""
        crystal(art, 34, -30, 62, 32, 40)
        crystal(art, -14, -44, 48, 26, -14)
        crystal(art, 10, -40, 72, 34, 12)

    def hat(self, art):
        """Woolly ear muffs."""
        art.line(Pen(32, -6).curve((44, -40), (28, -66), (0, -65)), CORAL.shade, 11)
        art.line(Pen(31, -8).curve((42, -40), (27, -68), (-1, -67)), CORAL.light, 5)
        with art.at(34, 2):
            art.sheet(woolly(27, 9), CORAL, light=left_of((6, -40), (-10, -8), (-24, 14)),
                      shade=right_of((24, -40), (12, 8), (-16, 30)))

    def shell_marks(self, art):
        """Chips of amethyst."""
        for x, y, size, turn in ((-20, -136, 1, 0), (26, -152, .7, 40), (20, -92, 1.2, 20),
                                 (-38, -84, .8, 70), (52, -112, .7, 10)):
            with art.at(x, y, turn, size):
                art.flat(straight((-12, 2), (-2, -14), (12, -4), (8, 11), (-6, 13)), VIOLET.light)
                art.flat(straight((12, -4), (8, 11), (-6, 13), (1, 0)), VIOLET.base)

    def token(self, art):
        """Two crystals."""
        crystal(art, 6, 2, 34, 18, 42)
        crystal(art, -6, 4, 38, 20, 4)


class Water(Breed):
    """Blue, with coral gills, and never without its rain hat."""
    skin, ink, cheek = SKY, '#1c558c', '#ffb3c0'
    wing_card, wing_dip = CORAL, 1
    shell, mark = FOAM_SHELL, SKY
    hides_brow = True

    def buds(self, art):
        """A low fin, and gills."""
        fan(art, 2, -30, -8, 64, 3, 44, CORAL, dip=1)
        self.ear(art)

    def crest(self, art):
        """Gills; the hat hides the rest."""
        self.ear(art)

    def ear(self, art):
        """Three gills."""
        for turn in (146, 116, 86):
            with art.at(26, 2, turn):
                art.sheet(soft((-7, 0, CUT), (-12, -34), (0, -62), (12, -34), (7, 0, CUT)), CORAL,
                          shade=right_of((1, -70), (2, -30), (0, 0)))

    def hat(self, art):
        """A gold rain hat, longer behind."""
        dome = soft((-42, -40, CUT), (-36, -78), (-2, -102), (38, -86), (58, -30, CUT), (10, -40))
        brim = soft((-74, -38, CUT), (-44, -60), (0, -64), (42, -50), (66, -22), (76, 4, CUT),
                    (54, -6), (28, -26), (-4, -38), (-40, -40))
        art.sheet(dome, GOLD, light=left_of((4, -110), (-16, -80), (-22, -30)),
                  shade=right_of((16, -110), (30, -80), (30, -30)))
        art.sheet(brim, GOLD, shade=below((-90, -36), (-36, -46), (6, -46), (38, -32), (74, 14)))

    def shell_marks(self, art):
        """Waves."""
        for y, colour in ((-164, SKY.light), (-136, SKY.base), (-106, SKY.light), (-76, SKY.base)):
            wave = [(x, y + (6 if x % 28 else -6)) for x in range(-84, 85, 14)]
            art.flat(soft(*wave, *((x, wave_y + 9) for x, wave_y in reversed(wave))), colour)

    def token(self, art):
        """Three pearls."""
        for x, y, radius in ((10, -2, 9), (-8, 0, 12), (4, 6, 7)):
            art.sheet(Oval(x, y, radius), FOAM_SHELL, rim=(1.4, 1.8))


class Star(Breed):
    """The colour of dusk, in a nightcap."""
    skin, ink, cheek = LILAC, '#5d3fa6', '#ff9fcf'
    wing_card, wing_dip = NIGHT, .74
    shell, mark = NIGHT, GOLD
    hides_brow = True

    def wing(self, art, x, y, start, end, pleats, radius, end_radius=None, far=False):
        """Gold stars on the wing."""
        super().wing(art, x, y, start, end, pleats, radius, end_radius, far)
        for share, reach, size in () if far else ((.2, .66, 1), (.48, .5, .7), (.74, .62, .9)):
            angle = math.radians(start + (end - start) * share)
            reach *= radius + ((end_radius or radius) - radius) * share
            art.flat(star(x + math.sin(angle) * reach, y - math.cos(angle) * reach,
                          radius * .07 * size), GOLD.light)

    def buds(self, art):
        """Two feelers with a star at the end."""
        self.feeler(art, (14, -40), (34, -60), (44, -84), 15)
        self.feeler(art, (-8, -44), (-2, -72), (6, -98), 17)

    def feeler(self, art, start, pull, end, size):
        """A feeler with a star at the end."""
        art.line(Pen(*start).bend(pull, end), LILAC.shade, 6)
        paper_star(art, *end, size)

    def crest(self, art):
        """Ears; the cap hides the rest."""
        self.ear(art)

    def hat(self, art):
        """A nightcap that hangs down behind, with a star at its tip."""
        cap = soft((-44, -44, CUT), (-30, -88), (10, -116), (62, -104), (98, -62), (104, -8, CUT),
                   (78, -44), (56, -52), (54, -16, CUT), (8, -40))
        band = soft((-52, -40), (-46, -58), (2, -64), (48, -38), (66, -10), (52, 2), (34, -18),
                    (0, -38), (-36, -36))
        art.sheet(cap, NIGHT, light=above((-60, -50), (-8, -88), (40, -96), (120, -60)),
                  shade=right_of((30, -120), (52, -76), (34, -20)))
        art.sheet(band, CREAM, shade=below((-60, -34), (-20, -46), (20, -40), (60, 4)))
        paper_star(art, 104, 4, 22)

    def shell_marks(self, art):
        """Stars."""
        for x, y, size in ((-22, -138, 15), (20, -162, 9), (16, -100, 19), (-40, -88, 10),
                           (-10, -62, 9), (50, -126, 9)):
            art.flat(star(x, y, size), GOLD.light)

    def token(self, art):
        """A fallen star."""
        paper_star(art, 0, -2, 22, 14)


class Reed(Breed):
    """Green as the fen, with cattails for horns. It plays the flute."""
    skin, ink, cheek = REED, '#12605f', '#ffc79a'
    wing_card, wing_dip = WAX, .8
    shell, mark = CREAM, LEAF

    def buds(self, art):
        """Two blades of grass."""
        leaf(art, 12, -42, 52, 20, 24)
        leaf(art, -4, -46, 46, 18, -12)

    def crest(self, art):
        """Two cattails and a blade."""
        leaf(art, 22, -34, 84, 22, 44)
        cattail(art, (24, -36), (44, -70), (46, -112))
        cattail(art, (4, -42), (8, -82), (2, -128))
        self.ear(art)

    def collar(self, art):
        """A flute on a string."""
        art.line(Pen(-36, 34).bend((0, 66), (50, 26)), KRAFT.shade, 6)
        with art.at(10, 62, 64):
            art.sheet(soft((-9, -42, CUT), (9, -42, CUT), (9, 42, CUT), (-9, 42, CUT)), WAX,
                      shade=right_of((2, -50), (2, 0), (2, 50)))
            for y in (-18, 0, 18):
                art.flat(Oval(-2, y, 3.6), CATTAIL.base)

    def shell_marks(self, art):
        """Blades of grass."""
        for x, y, size, turn in ((-24, -116, 46, -14), (6, -126, 58, 6), (34, -104, 44, 22),
                                 (-6, -60, 36, -22), (24, -58, 34, 12)):
            with art.at(x, y, turn):
                art.flat(soft((0, 0, CUT), (-7, -size * .5), (0, -size, CUT), (7, -size * .5)),
                         LEAF.light if turn < 0 else LEAF.base)

    def token(self, art):
        """A cattail."""
        cattail(art, (0, 4), (8, -20), (8, -52))


class Honey(Breed):
    """The colour of honey, in the scarf of a bee."""
    skin, ink, cheek = GOLD, '#a3552b', '#ff9d7c'
    wing_card, wing_dip = BREEZE, .96
    shell, mark = WAX, GOLD

    def buds(self, art):
        """Two short feelers."""
        self.feeler(art, (12, -42), (26, -62), (38, -78))
        self.feeler(art, (-6, -46), (-2, -70), (-8, -92))

    def feeler(self, art, start, pull, end):
        """A feeler with a drop of honey at the end."""
        art.line(Pen(*start).bend(pull, end), CATTAIL.base, 6)
        art.sheet(Oval(*end, 11), CORAL, rim=(1.4, 1.8))

    def crest(self, art):
        """Long feelers and an ear."""
        self.feeler(art, (24, -34), (50, -66), (70, -92))
        self.feeler(art, (2, -42), (10, -84), (0, -116))
        self.ear(art)

    def collar(self, art):
        """A scarf with dark stripes."""
        scarf(art, CATTAIL)

    def shell_marks(self, art):
        """Cells of a comb."""
        for x, y, colour in ((-24, -120, GOLD.light), (10, -120, GOLD.base), (-7, -92, GOLD.light),
                             (27, -92, GOLD.light), (10, -64, GOLD.base), (-24, -64, GOLD.light),
                             (10, -150, GOLD.light)):
            corners = [(x + math.sin(math.radians(turn)) * 15, y - math.cos(math.radians(turn)) * 15)
                       for turn in range(0, 360, 60)]
            art.flat(straight(*corners), colour)

    def token(self, art):
        """A drop of honey."""
        art.sheet(soft((0, -40, CUT), (-15, -12), (0, 6), (15, -12)), GOLD,
                  shade=right_of((4, -44), (4, -10), (2, 10)))


class Kite(Breed):
    """As light as the wind, with a paper kite on its head and ribbons behind."""
    skin, ink, cheek = BREEZE, '#2f6ea6', '#ffb0c4'
    wing_card, wing_dip = PINK, .7
    shell, mark = BREEZE, PINK

    def buds(self, art):
        """A bow."""
        bow(art, 4, -54, 1)

    def crest(self, art):
        """Ribbons that fly behind; the kite hides the rest."""
        for turn, ramp in ((0, GOLD), (16, CORAL)):
            with art.at(30, -40, turn):
                art.sheet(soft((-4, -8, CUT), (40, -26), (72, -6), (104, -22, CUT), (96, -2, CUT),
                               (70, 12), (38, -8), (-2, 8, CUT)), ramp)
        self.ear(art)

    def hat(self, art):
        """A small kite."""
        with art.at(4, -62, 16):
            art.sheet(straight((0, -58), (38, -8), (0, 30), (-38, -8)), CORAL,
                      light=left_of((0, -70), (0, 0), (0, 40)))
            art.line(Pen(0, -56).bend((0, -10), (0, 28)), CREAM.base, 4)
            art.line(Pen(-36, -8).bend((0, -8), (36, -8)), CREAM.base, 4)

    def collar(self, art):
        """A bow at the neck."""
        bow(art, 8, 52, 1.2)

    def shell_marks(self, art):
        """Small kites."""
        for x, y, size, turn in ((-22, -134, 1, 10), (24, -152, .7, -20), (16, -96, 1.25, 24),
                                 (-38, -84, .8, -12), (50, -110, .75, 8)):
            with art.at(x, y, turn, size):
                art.flat(straight((0, -19), (13, -3), (0, 13), (-13, -3)), PINK.light)
                art.flat(straight((0, -19), (13, -3), (0, 13)), PINK.base)

    def token(self, art):
        """A bow of ribbon."""
        bow(art, 0, -8, .9)


def each_breed(name, **options):
    """Makes a function (art, breed) a picture of every breed; {} in the name stands for it."""
    def add(draw):
        for kind, breed in BREEDS.items():
            def draw_one(art, breed=breed):
                draw(art, breed)
            draw_one.__name__, draw_one.__module__ = name.format(kind), draw.__module__
            picture(draw_one, **options)
        return draw
    return add


PLAIN = Plain()
BREEDS = {'ember': PLAIN, 'flower': Flower(), 'stone': Stone(), 'water': Water(), 'star': Star(),
          'reed': Reed(), 'honey': Honey(), 'kite': Kite()}


def scarf(art, ramp):
    """A knitted scarf with cream stripes, one end hanging down."""
    end = soft((25, 40, CUT), (39, 66), (39, 96, CUT), (31, 90, CUT), (24, 98, CUT),
               (17, 90, CUT), (9, 98, CUT), (7, 70), (1, 44, CUT))
    loop = soft((-39, 30), (-35, 50), (-3, 62), (37, 58), (57, 44), (53, 20), (7, 30))
    with art.at(-14, 2):
        with art.sheet(end, ramp, shade=right_of((23, 34), (29, 64), (28, 114))):
            art.line(Pen(-3, 80).bend((27, 86), (57, 78)), CREAM.base, 5)
    with art.sheet(loop, ramp, shade=below((-23, 50), (7, 48), (37, 40), (47, 16, CUT), (77, 26))):
        for start, pull, end in (((-17, 26), (-21, 40), (-19, 60)), ((9, 26), (9, 40), (11, 66)),
                                 ((35, 24), (37, 36), (37, 62))):
            art.line(Pen(*start).bend(pull, end), CREAM.base, 5)


def crystal(art, x, y, length, width, turn, ramp=VIOLET):
    """A six-sided stone that grows from (x, y), with three planes to be seen."""
    half = width / 2
    top = -length * 1.1
    stone = straight((-half * .7, 0), (-half, -length * .7), (-half * .1, -length),
                     (half, -length * .66), (half * .7, 0))
    with art.at(x, y, turn):
        art.sheet(stone, ramp, light=left_of((-half * .1, top), (-half * .3, 0)),
                  shade=right_of((half * .1, top), (half * .3, -length * .6), (half * .2, 2)))


def star(x, y, size):
    """A star with five points."""
    return straight(*star_corners(x, y, size, size / 2))


def paper_star(art, x, y, size, turn=0):
    """A star of gold card."""
    with art.at(x, y, turn, size):
        art.sheet(star(0, 0, 1), GOLD, shade=right_of((.2, -1.4), (0, 1.4)))


def daisy(art, x, y, size):
    """Cream petals round a gold heart."""
    petal_ring(art, x, y, 8, 52 * size, 78 * size, DAISY)
    heart(art, x, y, 28 * size)


def woolly(radius, curls):
    """A ball of wool: a ring of round bumps."""
    points = []
    for curl in range(curls):
        for step, reach, *mark in ((0, .92, CUT), (.3, 1.03), (.7, 1.03)):
            angle, reach = 2 * math.pi * (curl + step) / curls, reach * radius
            points.append((math.sin(angle) * reach, -math.cos(angle) * reach, *mark))
    return soft(*points)


def cattail(art, start, pull, end):
    """A stalk with a brown head."""
    art.line(Pen(*start).bend(pull, end), LEAF.shade, 6)
    x, y = end
    art.sheet(Oval(x, y + 8, 10, 25), CATTAIL, shade=right_of((x + 2, y - 30), (x + 2, y), (x + 2, y + 40)))


def bow(art, x, y, size):
    """A ribbon tied into a bow."""
    with art.at(x, y, scale=size):
        for side in (-1, 1):
            art.sheet(soft((0, 0, CUT), (side * 20, -24), (side * 36, -12), (side * 30, 14)), PINK)
        art.sheet(Oval(0, -2, 9), GOLD, rim=(1.4, 1.8))
