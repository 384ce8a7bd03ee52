"""The shell chain: scallop, whelk, conch, nautilus, clam with a pearl."""
import math

from kit.colours import CORAL, CREAM, PINK, TEAL, VIOLET, WHITE, Ramp
from kit.paper import picture
from kit.parts import gold_points
from kit.shapes import CUT, Oval, Pen, left_of, right_of, soft, soft_line, straight

SAND_GOLD = Ramp('#fff8da', '#ffe3a0', '#fbcd72', '#d8904e')
CONCH = Ramp('#fff2e2', '#ffc9a4', '#ff9f7c', '#cf5a58')
MOUTH = Ramp('#ffe9ee', '#ffb9cb', '#f98aac', '#c8518a')
PEARL = Ramp(WHITE, WHITE, '#fff2f4', '#d9c9ee')
CLAM_INSIDE = Ramp('#f2feff', '#d8f8fa', '#b0ecf0', '#64bfd0')


@picture
def shell_1(art):
    """A pink scallop, standing on its hinge."""
    art.ground_shadow(58, 24, 6)
    scallop(art, 0, 0, .76, PINK, -6)


def scallop(art, x, y, size, ramp, turn=0, spread=66, ribs=7):
    """A ribbed fan with a round hem, which opens upwards from its hinge."""
    def hem(angle, reach):
        """A point of the hem."""
        angle = math.radians(angle)
        return math.sin(angle) * reach * 1.06, -18 - math.cos(angle) * reach

    step = 2 * spread / ribs
    cuts = [hem(-spread + rib * step, 108) for rib in range(ribs + 1)]
    outline = [(-14, -6, CUT)]
    for rib, here in enumerate(cuts):
        outline.append((*here, CUT))
        if rib < ribs:
            outline += [hem(-spread + (rib + .28) * step, 121),
                        hem(-spread + (rib + .72) * step, 121)]
    outline.append((14, -6, CUT))
    with art.at(x, y, turn, size):
        art.sheet(soft((-34, -24, CUT), (34, -24, CUT), (26, 2), (0, 6), (-26, 2)), ramp,
                  shade=right_of((6, -30), (6, 20)))
        with art.sheet(soft(*outline), ramp):
            for rib, (left, right) in enumerate(zip(cuts, cuts[1:])):
                middle = hem(-spread + (rib + .5) * step, 130)
                colours = ramp[1:3] if rib < ribs * .55 else ramp[2:]
                for (end_x, end_y), colour in zip((left, right), colours):
                    art.flat(straight((0, 0), (end_x * 1.2, end_y * 1.2), middle), colour)
            for reach in (52, 84):
                art.line(soft_line(*(hem(angle, reach) for angle in range(-80, 81, 20))), ramp.rim,
                         3, .55)


@picture
def shell_2(art):
    """A whelk that lies on its side, ring upon ring."""
    art.ground_shadow(88, 36, 8)
    whelk(art, 0, 0, 1)
    scallop(art, 62, 12, .4, PINK, 10)


def whelk(art, x, y, size):
    """A wound cone with its round mouth to the lower left."""
    rings = ((132, 22, 14), (112, 36, 18), (88, 54, 24), (58, 76, 32), (20, 100, 42))
    with art.at(x - 26, y - 46, 58, size):
        art.sheet(soft((0, -172, CUT), (-12, -128), (12, -128)), SAND_GOLD)
        for along, width, height in rings:
            half = width / 2
            ring = soft((-half, -along), (-half * .7, -along - height * .7),
                        (half * .7, -along - height * .9), (half, -along - height * .2),
                        (half * .7, -along + height * .66), (-half * .7, -along + height * .8))
            with art.sheet(ring, SAND_GOLD, light=left_of((-half * .4, -200), (-half * .4, 100)),
                           shade=right_of((half * .3, -200), (half * .3, 100))):
                art.line(soft_line((-half, -along - height * .3), (0, -along - height * .12),
                                   (half, -along - height * .42)), CORAL.light, height * .2)
        art.sheet(soft((2, -34, CUT), (-30, 2), (-26, 46), (4, 66), (36, 44), (34, 0)), CREAM)
        art.sheet(soft((4, -14, CUT), (-17, 10), (-14, 40), (5, 52), (24, 36), (22, 6)), MOUTH,
                  shade=left_of((4, -30), (-2, 20), (10, 80)), cast=None)


@picture
def shell_3(art):
    """A spiked conch with a wide pink lip."""
    art.ground_shadow(86, 36, 8)
    conch(art, 0, 0, .86)
    whelk(art, -60, 14, .36)


def conch(art, x, y, size):
    """A conch that stands on its tip, crowned with spikes."""
    body = soft((4, 6, CUT), (-36, -40), (-66, -104), (-84, -146, CUT), (-52, -146),
                (-44, -176, CUT), (-16, -158), (6, -186, CUT), (24, -156), (56, -168, CUT),
                (60, -134), (78, -96), (50, -34))
    with art.at(x, y, 8, size):
        art.sheet(soft((0, -252, CUT), (-14, -206), (14, -206)), CONCH)
        for along, half in ((-206, 24), (-184, 38), (-160, 56)):
            tier = soft((-half, along - 8, CUT), (-half * .5, along - 12), (-half * .4, along - 26),
                        (half * .4, along - 26), (half * .5, along - 12), (half, along - 8, CUT),
                        (half * .6, along + 16), (-half * .6, along + 16))
            art.sheet(tier, CONCH, light=left_of((-half * .3, along - 60),
                                                 (-half * .3, along + 60)),
                      shade=right_of((half * .2, along - 60), (half * .3, along + 60)))
        art.sheet(body, CONCH, light=left_of((-30, -200), (-46, -120), (-10, 20)),
                  shade=right_of((40, -200), (40, -100), (10, 20)))
        art.sheet(soft((10, -2, CUT), (-18, -56), (-8, -118), (36, -138), (72, -104), (62, -50)),
                  CREAM)
        art.sheet(soft((14, -14, CUT), (-4, -58), (6, -106), (36, -120), (56, -94), (48, -50)),
                  MOUTH, shade=left_of((24, -130), (16, -70), (20, 0)), cast=None)


@picture
def shell_4(art):
    """A nautilus with violet flames."""
    art.ground_shadow(96, 40, 8)
    nautilus(art, 8, -94, 112)
    with art.at(74, 14):
        conch(art, 0, 0, .34)


def nautilus(art, x, y, size, growth=2.9):
    """Whorls in one another, each the same sheet but smaller, and a mouth to the left."""
    def point(turn, reach=1):
        """A point of the spiral: its rim at reach 1, after `turn` of its last round."""
        angle, reach = math.radians(122 + turn * 360), reach * growth ** (turn - 1)
        return math.cos(angle) * reach, math.sin(angle) * reach

    rim = [point(step / 16) for step in range(17)]
    outline = soft((*rim[0], CUT), *rim[1:-1], (*rim[-1], CUT))
    with art.at(x, y, scale=size):
        art.sheet(soft((*point(1, .98), CUT), (-.86, .62), (-.84, .2), (*point(0), CUT)), CREAM)
        art.sheet(soft((*point(1, .86), CUT), (-.74, .54), (-.7, .24), (*point(0), CUT)), MOUTH,
                  shade=right_of((-.3, -1), (-.5, .5), (-.4, 1)), cast=None)
    for whorl in range(3):
        with art.at(x, y, scale=size / growth ** whorl):
            with art.sheet(outline, CREAM, shade=right_of((.3, -2), (.46, 0), (.1, 2))):
                for flame in range(11 if whorl < 2 else 0):
                    turn = .17 + flame * .076
                    art.flat(soft((*point(turn, 1.1), CUT), (*point(turn + .03, .8), CUT),
                                  (*point(turn + .1, .56), CUT), (*point(turn + .07, .84), CUT),
                                  (*point(turn + .042, 1.1), CUT)),
                             VIOLET.shade if point(turn)[0] > .3 else VIOLET.base)


@picture(scale=.84)
def shell_5(art):
    """An open clam with a glowing pearl, under gold points, between two nautiluses."""
    art.ground_shadow(116, 48, 8)
    gold_points(art, 0, -60, (68, 49, 29, 10), 52, 152)
    art.sheet(Oval(0, -52, 112, 26), CLAM_INSIDE.turned_away())
    scallop(art, 0, -40, 1.06, TEAL, 0, 72, 9)
    scallop(art, 0, -42, .88, CLAM_INSIDE, 0, 70, 9)
    art.glow(Oval(0, -80, 72), (.3, '#fffbe0', .95), (1, '#fff3c0', 0))
    art.sheet(Oval(0, -76, 32), PEARL, shade=right_of((10, -120), (17, -74), (-6, -30)))
    lower_valve(art)
    nautilus(art, -84, -8, 32)
    nautilus(art, 92, -8, 32)


def lower_valve(art):
    """The half of the clam that lies on the ground, its waved hem to the front."""
    hem = [(-112 + step * 14, -52 + 24 * math.sin(math.pi * step / 16) + (5 if step % 2 else -5))
           for step in range(17)]
    bowl = soft((*hem[0], CUT), *hem[1:-1], (*hem[-1], CUT), (94, -14), (44, 12), (-44, 12),
                (-94, -14))
    with art.sheet(bowl, TEAL, light=left_of((-50, -80), (-34, 20)),
                   shade=right_of((50, -80), (34, 20))):
        for x, y in hem[1:-1:2]:
            art.line(Pen(x, y).bend((x * .92, -12), (x * .5, 18)), TEAL.shade, 3)
