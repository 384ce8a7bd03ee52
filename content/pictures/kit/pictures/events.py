"""What lies about in the levels of events."""
from kit.colours import CORAL, CREAM, GOLD, KRAFT, LEAF, PINK, SKY, VIOLET, Ramp
from kit.paper import picture
from kit.parts import fan, pin
from kit.pictures.chests import Chest, closed_chest
from kit.pictures.currencies import icon_steam
from kit.pictures.islands import snowy_tree
from kit.pictures.things import bubble, chest_point, parcel, star_corners
from kit.pictures.tools import icon_ticket
from kit.series import series
from kit.shapes import CUT, Oval, card, left_of, right_of, soft, soft_line, straight

NIGHT = Ramp('#c7d2ff', '#7f93e8', '#5a6fd0', '#38469c')
NIGHT_TOP = Ramp('#e2e8ff', '#a7b6f6', '#a7b6f6', NIGHT.light)
DUSK = Ramp('#e4d3ff', '#a98cf0', '#7c5fd6', '#4d389c')
DUSK_TOP = Ramp('#f2eaff', '#c9b4fa', '#c9b4fa', DUSK.light)
MOON = Ramp('#fffdf0', '#fff6c8', '#ffeb9c', '#f0bf5c')
IRON = Ramp('#d6eef2', '#8fb9c4', '#6a97a6', '#416b7c')


@picture
def event_ticket_1(art):
    """One ticket, stuck in the grass."""
    art.ground_shadow(58, 22, 6)
    with art.at(0, -56, -4, 1.2):
        icon_ticket(art)


@picture
def event_ticket_5(art):
    """Five tickets, held like cards."""
    art.ground_shadow(76, 28, 6)
    for turn in (-46, -26, -6, 14, 34):
        with art.at(0, 10, turn):
            with art.at(0, -86, 12 - 90, .92):
                icon_ticket(art)
    pin(art, 0, -26, 9)


@picture
def event_ticket_25(art):
    """A whole roll of tickets in a ribbon."""
    art.ground_shadow(96, 36, 6)
    with art.at(66, -26, 14, .9):
        icon_ticket(art)
    art.sheet(card(-66, -128, 108, 122, 40), GOLD.turned_away())
    with art.sheet(Oval(-12, -70, 68, 66), GOLD, shade=right_of((20, -150), (34, -70), (16, 10))):
        for radius in (52, 38):
            art.line(Oval(-12, -70, radius, radius * .97), GOLD.shade, 3.4, dash='11 7')
    art.sheet(Oval(-12, -70, 23), CREAM, cast=None, shade=right_of((-4, -100), (-4, -40)))
    art.flat(Oval(-12, -70, 11), KRAFT.shade)
    for x, turn in ((-44, -34), (18, 30)):
        with art.at(-12, -136, turn):
            art.sheet(soft((0, 0, CUT), (-16, -14), (-12, -38), (12, -38), (16, -14)), CORAL,
                      shade=right_of((3, -50), (3, 10)))
    art.sheet(Oval(-12, -134, 10), CORAL, rim=(1.5, 1.8))


def wrapped(art, paper, bow, size, draw_more):
    """A parcel that was lost on its way."""
    art.ground_shadow(56 * size, 23 * size, 8)
    with art.at(2, -38 * size, scale=size):
        parcel(art, paper, bow)
    draw_more(art)


def no_more(_):
    """Only the parcel."""


def stamp(art):
    """A stamp of the post."""
    with art.at(-30, -30, -8):
        art.sheet(card(-14, -16, 28, 32, 3), CREAM, cast=(1, 2, .25))
        art.flat(Oval(0, 0, 8), CORAL.base)


def stamps(art):
    """Two stamps and a star."""
    stamp(art)
    with art.at(62, -6):
        art.sheet(straight(*star_corners(0, -16, 22, 11)), GOLD, rim=(1.4, 1.8))


SMALL, MIDDLE, LARGE = (KRAFT, CORAL, 1, no_more), (SKY, GOLD, 1.24, stamp), (VIOLET, GOLD, 1.5, stamps)
series(wrapped, {'event_parcel_1': SMALL, 'event_parcel_2': MIDDLE, 'event_parcel_3': LARGE})


@picture
def event_charger(art):
    """A kettle on an iron stove that waits for its fire."""
    art.ground_shadow(106, 42, 8)
    for x in (-52, 52):
        art.sheet(soft((x - 9, -30, CUT), (x + 9, -30, CUT), (x + 13, 2), (x - 13, 2)), IRON.turned_away())
    with art.sheet(card(-72, -92, 144, 78, 18), IRON, light=left_of((-50, -100), (-50, 0)),
                   shade=right_of((40, -100), (40, 0))):
        art.line(soft_line((-80, -80), (0, -74), (80, -80)), IRON.rim, 3.4, dash='.1 11')
    art.sheet(soft((-32, -24, CUT), (-30, -52), (0, -66), (30, -52), (32, -24, CUT)), KRAFT.turned_away(),
              cast=None)
    for x, height, ramp in ((-12, 26, CORAL), (12, 22, CORAL), (0, 36, GOLD)):
        art.sheet(soft((x - 11, -26), (x - 4, -26 - height * .6), (x, -26 - height, CUT),
                       (x + 9, -26 - height * .4), (x + 10, -26)), ramp, rim=(1.2, 1.6), cast=None)
    art.sheet(card(-82, -104, 164, 20, 8), IRON, shade=right_of((46, -110), (46, -80)))
    with art.at(-6, -164, scale=1.5):
        icon_steam(art)


def suitcase(art, ramp, sticker):
    """A suitcase for what may come home."""
    art.ground_shadow(92, 36, 6)
    art.line(soft_line((-22, -112), (-20, -134), (0, -142), (20, -134), (22, -112)), KRAFT.shade, 11)
    art.line(soft_line((-21, -113), (-19, -133), (-1, -141), (18, -133)), KRAFT.light, 4)
    with art.sheet(card(-84, -114, 168, 116, 22), ramp, light=left_of((-60, -130), (-60, 20)),
                   shade=right_of((44, -130), (44, 20))):
        art.line(soft_line((-90, -62), (0, -56), (90, -62)), ramp.shade, 4)
    for x in (-46, 46):
        art.sheet(card(x - 9, -116, 18, 120, 3), KRAFT, shade=right_of((x + 3, -130), (x + 3, 20)))
        art.sheet(card(x - 13, -70, 26, 22, 5), GOLD, rim=(1.4, 1.8), cast=(1, 2, .3))
    with art.at(2, -30, -10):
        art.sheet(Oval(0, 0, 20), CREAM, cast=(1, 2, .25))
        sticker(art)


def kite_sticker(art):
    """A kite."""
    art.flat(straight((0, -14), (10, -3), (0, 14), (-10, -3)), VIOLET.base)


def moon_sticker(art):
    """A moon."""
    art.flat(soft((4, -13, CUT), (-9, -8), (-12, 2), (-4, 12), (10, 8, CUT), (0, 2)), GOLD.base)


def flame_sticker(art):
    """A flame."""
    art.flat(soft((0, -15, CUT), (10, 2), (0, 13), (-10, 2)), CORAL.base)


series(suitcase, {
    'event_suitcase_toys': (CORAL, kite_sticker), 'event_suitcase_moon': (NIGHT, moon_sticker),
    'event_suitcase_kettle': (LEAF, flame_sticker)})


@picture
def snow_globe(art):
    """A winter that fits on a table."""
    art.ground_shadow(84, 32, 6)
    with art.at(0, -112), bubble(art):
        art.flat(soft((-78, 30, CUT), (-30, 14), (24, 28), (78, 16, CUT), (58, 64), (0, 86), (-58, 64)), '#f6fcff')
        art.flat(soft((6, 22), (50, 24), (78, 16, CUT), (58, 64), (0, 86), (30, 54)), '#bcd8e6')
        for x, y, size in ((-30, 30, .9), (26, 38, 1.1)):
            snowy_tree(art, x, y, size)
        for x, y in ((-52, -30), (-10, -58), (40, -44), (62, -6), (-60, 8), (4, -20)):
            art.flat(Oval(x, y, 4.6), '#ffffff')
    with art.sheet(soft((-62, -38, CUT), (0, -26), (62, -38, CUT), (74, -4), (0, 12), (-74, -4)), CORAL,
                   shade=right_of((24, -50), (30, 20))):
        art.line(soft_line((-80, -16), (0, -2), (80, -16)), CREAM.base, 4, dash='9 8')


def moon(art, x, y, size, full=False):
    """A paper moon with a sleepy eye."""
    crescent = soft((14, -50, CUT), (-28, -40), (-48, 0), (-28, 38), (12, 46), (40, 22, CUT), (8, 16),
                    (-8, -14))
    with art.at(x, y, 0, size):
        art.glow(Oval(0, 0, 92), (.3, '#fff6c8', .7), (1, '#fff0a0', 0))
        if full:
            art.sheet(Oval(0, 0, 50), MOON, shade=right_of((16, -60), (30, 0), (16, 60)))
            for spot_x, spot_y, radius in ((-22, -18, 9), (14, 24, 7), (-10, 26, 5)):
                art.flat(Oval(spot_x, spot_y, radius), MOON.shade, .45)
        else:
            art.sheet(crescent, MOON, shade=right_of((-30, 20), (10, 30), (30, 60)))


def moon_behind(art):
    """A moon that rises behind the lid."""
    moon(art, 8, -138, .8)


def full_moon(art):
    """A full moon between fans."""
    fan(art, -40, -90, -70, -6, 4, 80, end_radius=98)
    fan(art, 56, -104, 8, 68, 4, 98, end_radius=80)
    moon(art, 8, -146, .96, full=True)


def star_mark(art):
    """A star at the lock."""
    x, y = chest_point(.5, 0, 16)
    art.sheet(straight(*star_corners(x, y, 15, 7)), MOON, rim=(1.2, 1.6), cast=(1, 2, .3))


NOTHING = Chest(NIGHT, NIGHT_TOP, CREAM, no_more, star_mark, no_more)
series(closed_chest, {
    'event_vault_1': (NOTHING,),
    'event_vault_2': (NOTHING._replace(bands=MOON, crest=moon_behind),),
    'event_vault_3': (NOTHING._replace(card=DUSK, top=DUSK_TOP, bands=MOON, crest=moon_behind),),
    'event_vault_4': (NOTHING._replace(card=DUSK, top=DUSK_TOP, bands=PINK, crest=full_moon),)})
