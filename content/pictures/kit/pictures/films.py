"""The puppet theatre in which the house's films play: its skies, water, boards and curtain."""
from kit.colours import CORAL, CREAM, GOLD, KRAFT, WHITE, Ramp
from kit.paper import picture
from kit.parts import lantern
from kit.pictures.backdrops import SCREEN, layer, morning_cloud, stamp, willow
from kit.pictures.trees import HIGH_TIER, LOW_TIER
from kit.shapes import CUT, Oval, card, left_of, right_of, soft

LEFT, RIGHT, MIDDLE = -230, 1510, 640


def hills(art, colour, rim, *tops):
    """A sheet of hills from their tops down to the boards."""
    layer(art, soft((LEFT, 730, CUT), *tops, (RIGHT, 730, CUT)), colour, rim, cast=(0, -5, .14))


def rings(art, ground, *discs):
    """A sky of paper rings round its light."""
    art.flat(card(LEFT, 0, RIGHT - LEFT, 720, 0), ground)
    for radius, colour, rim in discs:
        layer(art, Oval(MIDDLE, 330, radius, radius * .8), colour, rim, cast=(3, 5, .08))


@picture(**SCREEN, detail=.5)
def film_morning(art):
    """A bright morning over round hills."""
    rings(art, '#8fd9e6', (800, '#abe5ea', '#d8f7f5'), (580, '#c6efea', '#eafcf6'),
          (370, '#e3f7e4', WHITE))
    art.sheet(Oval(MIDDLE, 190, 74), GOLD, cast=None,
              light=left_of((700, 90), (620, 190), (560, 280)))
    cloud = stamp(art, morning_cloud)
    for x, y, size in ((300, 130, 1), (980, 110, 1.1), (1300, 220, .8), (20, 230, .8)):
        cloud(x, y, size)
    hills(art, '#8fd0c0', '#d4f5e2', (LEFT, 420, CUT), (40, 370), (340, 440), (660, 390), (980, 440),
          (1260, 370), (RIGHT, 420, CUT))
    tree = stamp(art, willow, LOW_TIER, HIGH_TIER)
    for x, y, size in ((90, 470, 1.3), (200, 490, 1), (1120, 486, 1.1), (1230, 470, 1.5)):
        tree(x, y, size)
    hills(art, '#74c98a', '#c4f0b0', (LEFT, 500, CUT), (160, 470), (560, 520), (900, 490), (1280, 470),
          (RIGHT, 510, CUT))


@picture(**SCREEN, detail=.5)
def film_night(art):
    """A starry night, with a moon that is nearly full."""
    rings(art, '#1c4a72', (800, '#225a83', '#3f7ea2'), (580, '#2a6d93', '#5297b3'),
          (370, '#3a83a3', '#79b8c8'))
    art.glow(Oval(MIDDLE, 190, 190), (.3, '#fff3c8', .7), (1, '#fff3c8', 0))
    art.sheet(Oval(MIDDLE, 190, 78), CREAM, cast=None, shade=right_of((690, 90), (664, 190), (700, 290)))
    for x, y, size in ((170, 90, 5), (300, 210, 4), (420, 80, 6), (60, 260, 4), (860, 70, 5), (960, 200, 4),
                       (1080, 100, 6), (1240, 220, 5), (1380, 90, 4), (-120, 120, 5), (520, 260, 3)):
        art.flat(Oval(x, y, size * 2.4), '#ffe9a8', .25)
        art.flat(Oval(x, y, size), '#ffe9a8')
    hills(art, '#1f5f78', '#4f97a6', (LEFT, 430, CUT), (20, 380), (330, 450), (640, 410), (980, 450),
          (1270, 380), (RIGHT, 420, CUT))
    hills(art, '#17506a', '#3d8296', (LEFT, 500, CUT), (160, 480), (560, 520), (900, 500), (1280, 480),
          (RIGHT, 510, CUT))


@picture(frame=(0, 0, 3440, 330), scale=2, detail=.5)
def film_waves(art):
    """Water cut from card, for boats to pass behind."""
    for down, colour, rim, phase in ((0, '#2a9aa5', '#8fe0dc', 0), (34, '#1b7f8f', '#5cc0c2', 43)):
        crests = [(x, down + (12 if (x - phase) % 172 else 32)) for x in range(phase - 172, 1900, 86)]
        layer(art, soft((-200, 200, CUT), *crests, (1930, 200, CUT)), colour, rim, cast=(0, -4, .18))


@picture(frame=(0, 0, 3440, 290), scale=2, detail=.5)
def film_boards(art):
    """The edge of the stage, with its footlights."""
    art.sheet(card(-20, 26, 1780, 140, 0), KRAFT, cast=(0, -5, .25))
    art.flat(card(-20, 26, 1780, 16, 0), KRAFT.light)
    for x in range(30, 1740, 120):
        art.line(soft((x, 44), (x, 150)), KRAFT.shade, 2, .6)
    for x in range(80, 1720, 195):
        lantern(art, x, 62, 1.5)


@picture(frame=(0, 0, 1740, 1480), scale=2, detail=.5)
def film_curtain(art):
    """A half of the curtain, in pleats, with a golden hem."""
    art.flat(card(0, 0, 870, 740, 0), CORAL.shade)
    for x in range(0, 870, 87):
        pleat = soft((x, -10, CUT), (x + 87, -10, CUT), (x + 85, 700, CUT), (x + 44, 722), (x + 2, 700, CUT))
        with art.sheet(pleat, CORAL, light=left_of((x + 24, -20), (x + 16, 360), (x + 24, 740)),
                       shade=right_of((x + 58, -20), (x + 64, 360), (x + 56, 740)), cast=(4, 3, .25)):
            art.flat(card(x, 640, 87, 22, 0), GOLD.base)
            art.flat(card(x, 668, 87, 6, 0), GOLD.light)


@picture
def film_stick(art):
    """What a puppet is held by."""
    art.sheet(card(-5, 0, 10, 300, 4), KRAFT, shade=right_of((1, -10), (1, 310)))


@picture
def film_lantern(art):
    """It rises over the water."""
    lantern(art, 0, 0, 2.6)


@picture
def film_ring(art):
    """Round the closing button: the time that is left."""
    art.sheet(Oval(0, 0, 78), Ramp(GOLD.rim, GOLD.light, GOLD.base, GOLD.shade))
