"""The eight breeds that a player meets first."""
import math

from kit.breeds.breed import Breed
from kit.breeds.ornaments import CATTAIL, DAISY, bow, cattail, crystal, daisy, paper_star, scarf, star, woolly
from kit.colours import CORAL, CREAM, GOLD, KRAFT, LEAF, PINK, SKY, TEAL, VIOLET, Ramp
from kit.parts import fan, leaf
from kit.pictures.flowers import petal_ring
from kit.shapes import CUT, Oval, Pen, above, below, left_of, right_of, soft, straight

BLUSH_SHELL = Ramp('#ffffff', '#fff3ee', '#ffe0da', '#e3b3c0')
SAND_SHELL = Ramp('#ffffff', '#fbf0d8', '#f1dfbe', '#c4a58a')
FOAM_SHELL = Ramp('#ffffff', '#e9fbff', '#c9eefa', '#86bfdc')
NIGHT = Ramp('#cdd3ff', '#7484e6', '#4c5cc6', '#333b92')
REED = Ramp('#e0fbc4', '#8fdca4', '#4fb592', '#247f7c')
BREEZE = Ramp('#ffffff', '#d3f1ff', '#9fdcf8', '#5a9fd2')
WAX = Ramp('#fffbe0', '#ffeeb0', '#ffe08a', '#eeb251')
LILAC = Ramp('#f8e6ff', '#dcb4ff', '#c698f6', '#9268d8')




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

    def baby_buds(self, art):
        """The first petals, too, because its shell looks much like the Ember baby's."""
        self.buds(art)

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
