"""Buildings that are not homes: sites where one is being built, storages, the trash can."""
from kit.board import on_board
from kit.colours import CORAL, CREAM, GOLD, SKY, TEAL, WHITE, Ramp
from kit.paper import picture
from kit.parts import leaf
from kit.pictures.monuments import drum, garland
from kit.pictures.stones import PALE, SLATE
from kit.pictures.things import ribbon
from kit.pictures.treasure import leaning_coin, stack, wall
from kit.shapes import CUT, Oval, Pen, left_of, right_of, soft, soft_line, straight, straight_line

PLANK = Ramp('#ffeccb', '#f3cd97', '#e0b177', '#ab7656')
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
