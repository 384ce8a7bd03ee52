"""Small signs that screens show everywhere, apart from the large pictures of their kind: those load only where one of
them stands."""
from kit.breeds import BREEDS, PLAIN, each_breed
from kit.paper import picture
from kit.pictures.dragons import dressed_head
from kit.pictures.eggs import egg_in_nest
from kit.pictures.young_dragons import baby


@each_breed('dragon_{}_head')
def head(art, breed):
    """The grown one's head."""
    dressed_head(art, breed, 0, 0, size=.6, collar=False)


@picture
def egg(art):
    """A spotted egg in a nest of paper shreds."""
    egg_in_nest(art, PLAIN)


@picture
def baby_dragon(art):
    """A young flower dragon."""
    baby(art, BREEDS['flower'])
