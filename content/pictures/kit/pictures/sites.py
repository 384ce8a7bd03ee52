"""Buildings that are not homes: sites where one is being built, storages, the trash can."""
from kit.board import on_board
from kit.colours import CORAL, CREAM, GOLD, PINK, RED_INK, SKY, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import leaf
from kit.pictures.monuments import drum, garland
from kit.pictures.stones import PALE, SLATE
from kit.pictures.things import ribbon
from kit.pictures.treasure import leaning_coin, stack, wall
from kit.shapes import CUT, Oval, Pen, below, left_of, right_of, soft, soft_line, straight, straight_line

PLANK = Ramp('#ffeccb', '#f3cd97', '#e0b177', '#ab7656')
CLAY = Ramp('#ffd9b8', '#f0a074', '#dc7d58', '#a8504a')
PUFF = Ramp('#ffffff', '#f6fbfb', '#e2f0f0', '#b4d3d6')
SOIL = Ramp('#e9c79c', '#cf9f74', '#bd8a62', '#94664f')
ZINC = Ramp('#f0fafa', '#c4dcdf', '#a2c2c9', '#6b93a2')
GLASS = Ramp('#ffffff', '#dff6f6', '#b5e3e4', '#7fc0ca')

INSIDE = Ramp('#0c4450', '#0c4450', '#11606c', '#0c4450')      # of a bowl
BOWLS = 150                 # from the middle of the daily chest's plinth
PLOT = 1.7                  # cells that a plot covers each way


@picture
def site_1(art):
    """A plot: pegs, a string, a plan."""
    plot(art)
    corners = [(.1, .9), (.9, .9), (.9, .1), (.1, .1)]
    for corner in corners[:2]:
        post(art, *spot(*corner), 46)
    string = [spot(*corner, 38) for corner in corners]
    art.line(straight_line(*string, string[0]), CORAL.base, 4)
    plan(art, *spot(.5, .52))
    for corner in corners[2:]:
        post(art, *spot(*corner), 46)


@picture
def site_2(art):
    """A wall that grows behind a ladder."""
    plot(art)
    scaffold(art, .82, 176)
    with art.at(*spot(.5, .6)):
        wall(art, ((-1, 0, 0), (0, 0, 0), (1, 0, 0), (-.5, 0, 1), (.5, 0, 1), (-.2, 0, 2)),
             size=1.36)
    ladder(art, *spot(.74, .3))
    with art.at(*spot(.24, .22)):
        wall(art, ((0, .5, 0), (0, -.5, 0), (0, 0, 1)))


def spot(across, away, up=0):
    """A point of a plot; the picture stands on its middle."""
    return on_board((across - .5) * PLOT, (away - .5) * PLOT, up)


def plot(art, ground=SOIL):
    """A piece of dug earth, or of something else, in a frame of planks."""
    corners = [spot(*corner) for corner in ((0, 0), (1, 0), (1, 1), (0, 1))]
    art.sheet(straight(*corners), PLANK, cast=(3, 6, .3))
    inner = [spot(*corner) for corner in ((.04, .04), (.96, .04), (.96, .96), (.04, .96))]
    with art.sheet(straight(*inner), ground._replace(rim=ground.shade), rim=(3, 4), cast=None):
        for across, away, length in ((.14, .74, .3), (.6, .8, .26), (.1, .3, .2), (.62, .18, .28)):
            art.line(straight_line(spot(across, away), spot(across + length, away)), ground.shade, 4,
                     .7)


def post(art, x, y, height):
    """A wooden post."""
    art.sheet(straight((x - 7, y), (x - 7, y - height), (x + 7, y - height - 3), (x + 7, y - 3)),
              PLANK, shade=right_of((x + 1, y - height - 9), (x + 1, y + 9)))


def scaffold(art, away, height):
    """Posts with planks between them, behind the wall."""
    for across in (.08, .5, .92):
        post(art, *spot(across, away), height)
    for up in (height * .5, height * .86):
        art.sheet(straight(spot(.04, away, up), spot(.96, away, up), spot(.96, away, up + 16),
                           spot(.04, away, up + 16)), PLANK._replace(base=PLANK.light))


def ladder(art, x, y):
    """A ladder that leans on the wall."""
    with art.at(x, y, -9):
        for rung in range(1, 6):
            art.line(straight_line((-20, -rung * 29), (20, -rung * 29 - 4)), PLANK.light, 8)
        for side in (-22, 22):
            art.sheet(straight((side - 5, 0), (side - 5, -178), (side + 5, -180), (side + 5, -2)),
                      PLANK, shade=right_of((side + 1, -190), (side + 1, 9)))


def plan(art, x, y):
    """A blue plan, rolled up at one end."""
    def on_sheet(across, down):
        """A point of the plan."""
        return x + across * .96 + down * .4, y - across * .21 + down * .5

    sheet = [on_sheet(*point) for point in ((-88, -64), (88, -64), (88, 64), (-88, 64))]
    art.sheet(straight(*sheet), SKY, cast=(3, 6, .3))
    house = [on_sheet(*point) for point in ((-40, 36), (-40, -12), (0, -44), (40, -12), (40, 36))]
    art.line(straight_line(*house, house[0]), WHITE, 4.4)
    art.line(straight_line(on_sheet(-6, 36), on_sheet(-6, 6), on_sheet(16, 6), on_sheet(16, 36)),
             WHITE, 4.4)
    (low_x, low_y), (high_x, high_y) = on_sheet(90, 68), on_sheet(90, -68)
    art.sheet(soft((high_x - 12, high_y, CUT), (high_x + 10, high_y - 6, CUT),
                   (low_x + 12, low_y - 4, CUT), (low_x - 10, low_y + 4, CUT), roundness=.1),
              SKY._replace(base=SKY.light), shade=right_of((high_x + 2, high_y - 20),
                                                          (low_x + 4, low_y + 20)))


@picture
def storage_coins(art):
    """A preserving jar for coins."""
    art.ground_shadow(140, 62, 8)
    jar = soft((-92, -230, CUT), (92, -230, CUT), (96, -206), (132, -168), (136, -40), (112, 18),
               (0, 40), (-112, 18), (-136, -40), (-132, -168), (-96, -206))
    with art.sheet(jar, GLASS, shade=right_of((84, -240), (108, -160), (74, 60))):
        for x, y, coins in ((-74, -8, 8), (0, -26, 11), (76, -10, 8), (-40, 12, 6), (42, 12, 7)):
            stack(art, x, y, coins)
        leaning_coin(art, -66, 34, .72, -12)
        leaning_coin(art, 34, 40, .8, 10)
        art.flat(soft((-118, -150, CUT), (-96, -186), (-62, -196, CUT), (-88, -150), (-96, -90),
                      (-98, -40, CUT), (-118, -80)), WHITE, .75)
    art.sheet(soft((-112, -212, CUT), (-108, -246), (-84, -270), (0, -282), (84, -270), (108, -246),
                   (112, -212, CUT), (74, -198), (38, -206), (0, -192), (-38, -206), (-74, -198)),
              CORAL, light=left_of((-20, -290), (-56, -180)),
              shade=right_of((50, -290), (62, -180)))
    art.line(soft_line((-100, -236), (0, -222), (100, -236)), CREAM.base, 9)
    with art.at(4, -222, scale=1.05):
        ribbon(art)


@picture
def storage_stone(art):
    """A stand for bricks, under a striped awning."""
    with art.at(0, 0, scale=.86):
        plot(art)
        for across in (.1, .9):
            post(art, *spot(across, .88), 190)
        with art.at(*spot(.5, .5)):
            wall(art, [(across, away, level) for level in (0, 1) for away in (.5, -.5)
                       for across in (-1, 0, 1)] + [(-.5, .5, 2), (.5, .5, 2), (0, -.5, 2)],
                 size=1.24)
        awning(art, 7)


def awning(art, stripes):
    """Strips of cloth that hang from the posts, with a round hem."""
    for stripe in range(stripes):
        left, right = stripe / stripes, (stripe + 1) / stripes
        ramp = CREAM if stripe % 2 else TEAL
        back = [spot(across, .94, 214) for across in (left, right)]
        front = [spot(across, .5, 176) for across in (left, right)]
        hem = [(x, y + 18) for x, y in front]
        low = (hem[0][0] + hem[1][0]) / 2, (hem[0][1] + hem[1][1]) / 2 + 20
        art.sheet(Pen(*front[0]).to(*front[1]).to(*hem[1]).bend(low, hem[0]).close(),
                  ramp.turned_away(), rim=(0, 0))
        art.sheet(straight(back[0], back[1], front[1], front[0]),
                  ramp._replace(base=ramp.light if stripe < 3 else ramp.base), rim=(1.2, 2))


@picture
def storage_piggy(art):
    """A piggy bank that has never been hungry."""
    art.ground_shadow(176, 72, 8)
    for x in (-84, 84):
        art.sheet(soft((x - 30, -50, CUT), (x - 26, 8), (x, 16), (x + 26, 8), (x + 30, -50, CUT)), PINK.turned_away())
    art.line(soft_line((146, -132), (176, -150), (166, -178), (148, -164), (164, -140), (194, -152)), PINK.shade, 13)
    art.line(soft_line((146, -134), (176, -152), (166, -180), (148, -166), (164, -142), (194, -154)), PINK.light, 7)
    with art.at(24, -286, 8, 1.05):
        leaning_coin(art, 0, 64, .95, 6)
    body = soft((0, -262), (-92, -246), (-152, -186), (-164, -112), (-130, -40), (-60, -8), (40, -6), (120, -36), (160, -106),
                (146, -186), (90, -246))
    with art.sheet(body, PINK, light=left_of((-20, -280), (-84, -200), (-116, -110), (-90, 20)),
                   shade=right_of((70, -280), (112, -180), (104, -90), (30, 10))):
        art.flat(Oval(88, -84, 16, 14), PINK.base, .6)
        art.line(soft_line((-150, -64), (-40, -40), (60, -42), (156, -70)), CREAM.base, 5, .9, dash='13 11')
    art.flat(Oval(26, -246, 42, 8, 3), PINK.shade)
    art.flat(Oval(26, -244, 34, 4.5, 3), INSIDE.base)
    for x, turn in ((-118, -22), (-10, 16)):
        with art.at(x, -226, turn):
            art.sheet(soft((-32, 22, CUT), (-36, -18), (-12, -62, CUT), (24, -26), (34, 18, CUT), (0, 28)), PINK,
                      shade=right_of((-8, -70), (2, -20), (-4, 40)))
    for x in (-66, 62):
        with art.at(x, 0):
            art.sheet(soft((-34, -46, CUT), (-32, 8), (0, 20), (32, 8), (34, -46, CUT)), PINK,
                      shade=right_of((8, -60), (10, 30)))
    for x in (-122, -24):
        art.line(soft_line((x - 15, -150), (x, -160), (x + 15, -150)), RED_INK, 7)
    art.flat(Oval(-4, -116, 17, 11), PINK.light)
    art.sheet(Oval(-82, -118, 44, 34), PINK._replace(base=PINK.light), shade=below((-140, -106), (-82, -96), (-30, -108)))
    for x in (-96, -68):
        art.flat(Oval(x, -120, 7, 11), RED_INK)
    with art.at(66, -120, 8):
        art.sheet(straight((-30, -28), (26, -32), (32, 24), (-24, 28)), TEAL, cast=(1.5, 2.5, .3))
        art.line(Pen(-14, -12).to(16, 10).lift(14, -14).to(-12, 12), CREAM.base, 4.4)


@picture
def storage_kiln(art):
    """A kiln that dozes between two fires, with its bricks around it."""
    art.ground_shadow(184, 74, 8)
    for x, y, radius in ((34, -374, 13), (58, -400, 19), (36, -428, 24)):
        art.sheet(Oval(x, y, radius * 1.2, radius), PUFF, rim=(1.6, 2),
                  shade=right_of((x + 4, y - 30), (x + 4, y), (x - 10, y + 30)))
    with art.at(118, -18):
        wall(art, ((-.5, .5, 0), (.5, .5, 0), (0, .5, 1)), size=1.2)
    body = soft((-34, -344, CUT), (-46, -280), (-96, -210), (-128, -120), (-126, -30), (-90, 4), (0, 20), (90, 4), (126, -30),
                (128, -120), (96, -210), (46, -280), (34, -344, CUT))
    with art.sheet(body, CLAY, light=left_of((-14, -360), (-30, -270), (-84, -130), (-72, 40)),
                   shade=right_of((14, -360), (34, -260), (84, -120), (56, 40))):
        for row, y in enumerate(range(-320, 20, 34)):
            art.line(soft_line((-140, y - 12), (0, y + 12), (140, y - 12)), CLAY.shade, 3, .55)
            for x in range(-112 + row % 2 * 28, 130, 56):
                drop = 12 - 24 * (x / 140) ** 2
                art.line(straight_line((x, y + drop), (x * 1.02, y + drop + 34)), CLAY.shade, 3, .45)
    art.sheet(soft((-44, -338, CUT), (-46, -358, CUT), (0, -366), (46, -358, CUT), (44, -338, CUT), (0, -328)), TEAL,
              shade=right_of((14, -380), (14, -320)))
    art.sheet(soft((-54, 12, CUT), (-58, -48), (-34, -88), (0, -98), (34, -88), (58, -48), (54, 12, CUT), (0, 20)), SLATE)
    with art.sheet(soft((-40, 12, CUT), (-44, -44), (-24, -72), (0, -80), (24, -72), (44, -44), (40, 12, CUT), (0, 18)), INSIDE,
                   cast=None):
        art.glow(Oval(0, 4, 74, 66), (0, '#fff3a6', 1), (.5, '#ffb03a', .9), (1, '#f86a50', 0))
    for x in (-46, 46):
        art.line(soft_line((x - 19, -164), (x, -152), (x + 19, -164)), '#5a2a2a', 7)
    art.line(soft_line((-13, -128), (0, -121), (13, -128)), '#5a2a2a', 5.6)
    for x in (-70, 72):
        art.flat(Oval(x, -136, 14, 9), '#ffb391', .8)
    with art.at(-122, 14):
        wall(art, ((-.1, .5, 0), (0, -.5, 0)), size=1.1)


@picture
def trash_can(art):
    """A bin of zinc, lid on."""
    art.ground_shadow(72, 30, 6)
    bin_body(art)
    bin_lid(art, 0, -134)


def bin_body(art):
    """A tapered bin with pressed folds and a leaf on it."""
    body = (Pen(-66, -130).arc(66, 20, (66, -130), clockwise=False).to(54, -4)
            .arc(54, 18, (-54, -4)).close())
    with art.sheet(body, ZINC, light=left_of((-34, -140), (-30, 20)),
                   shade=right_of((28, -140), (24, 20))):
        for x in (-46, -16, 16, 46):
            art.line(straight_line((x, -104), (x * .86, -2)), ZINC.shade, 3, .7)
        art.line(Pen(-70, -118).arc(68, 20, (70, -118), clockwise=False), TEAL.base, 8)
    leaf(art, -2, -34, 44, 24, -34, cast=None)
    leaf(art, 2, -34, 44, 24, 34, cast=None)


def bin_lid(art, x, y):
    """A round lid with a knob."""
    with art.at(x, y):
        art.sheet(soft((-74, 0, CUT), (-58, -24), (0, -36), (58, -24), (74, 0, CUT), (50, 14),
                       (0, 21), (-50, 14)), ZINC, light=left_of((-20, -44), (-44, 24)),
                  shade=right_of((26, -44), (40, 24)))
        art.sheet(soft((-13, -30, CUT), (-13, -46), (0, -53), (13, -46), (13, -30, CUT)), CORAL,
                  shade=right_of((3, -60), (3, -20)))


@picture
def daily_plinth(art):
    """Where a chest waits every day, between two bowls for fire."""
    art.ground_shadow(190, 74, 0)
    top = drum(art, 26, 178, 40, PALE)
    top = drum(art, top + 6, 118, 52, SLATE)
    garland(art, top, 118, (CORAL, GOLD, TEAL, GOLD, CORAL))
    for side in (-1, 1):
        x = side * BOWLS
        art.sheet(straight((x - 9, -90), (x + 9, -90), (x + 14, 10), (x - 14, 10)), SLATE,
                  shade=right_of((x + 3, -100), (x + 4, 20)))
        art.sheet(soft((x - 36, -118, CUT), (x - 26, -92), (x, -82), (x + 26, -92), (x + 36, -118, CUT)),
                  TEAL, shade=right_of((x + 10, -130), (x + 8, -70)))
        art.sheet(Oval(x, -118, 36, 11), INSIDE, cast=None)


@picture
def flame_small(art):
    """Embers that wait."""
    flame(art, .5)


@picture
def flame_large(art):
    """The chest is there."""
    art.glow(Oval(0, -56, 92), (0, '#fff3a6', .7), (1, '#ffe27a', 0))
    flame(art, 1)


def flame(art, size):
    """Three tongues of card."""
    with art.at(0, 0, scale=size):
        art.sheet(soft((-34, 0), (-36, -34), (-22, -78, CUT), (-6, -58), (6, -122, CUT), (22, -66),
                       (34, -74, CUT), (36, -28), (30, 0), (0, 10)), CORAL,
                  shade=right_of((14, -130), (12, 20)))
        art.sheet(soft((-20, 2), (-20, -24), (-2, -70, CUT), (20, -22), (18, 2), (0, 8)), GOLD, cast=None,
                  light=left_of((-2, -80), (-2, 20)))
