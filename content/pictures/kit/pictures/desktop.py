"""What the player's desktop shows of the game."""
from kit.breeds import PLAIN
from kit.colours import TEAL
from kit.paper import picture
from kit.pictures.young_dragons import baby_head, shell_cap
from kit.shapes import Oval, left_of, right_of, soft


@picture(frame=(-64, -64, 128, 128))
def game_icon(art):
    """A baby dragon looks out of a disc, large enough to be recognised at 16 pixels."""
    art.sheet(Oval(2, 3, 56), TEAL, shade=right_of((34, -70), (34, 10), (-16, 70)))
    neck = soft((-24, 20), (-44, 70), (54, 70), (38, 20))
    with (art.cut_to(Oval(3, 4, 55)),
          art.sheet(neck, PLAIN.skin, shade=right_of((24, 0), (22, 70)), rim=(0, 0), cast=None)):
        art.flat(left_of((10, 0), (12, 70)), PLAIN.belly.base)
    with art.at(4, 8, scale=.88):
        baby_head(art, PLAIN)
    with art.at(5, -29, scale=.82):
        shell_cap(art, PLAIN)
