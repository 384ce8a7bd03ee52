"""The kinds of dragons: the card each is cut from, and the parts that only it has."""
from kit.breeds import first, garden, house, sky
from kit.paper import picture

PLAIN = first.Plain()
BREEDS = {
    'ember': PLAIN, 'flower': first.Flower(), 'stone': first.Stone(), 'water': first.Water(), 'star': first.Star(),
    'reed': first.Reed(), 'honey': first.Honey(), 'kite': first.Kite(),
    'butterfly': garden.Butterfly(), 'pegasus': sky.Pegasus(), 'green': garden.Green(), 'moon': sky.Moon(),
    'skeleton': house.Skeleton(), 'spotted': garden.Spotted(), 'wood': house.Wood(), 'sharp': garden.Sharp(),
    'nature': garden.Nature(), 'tribal': house.Tribal(), 'midasduck': house.MidasDuck(), 'sun': sky.Sun(),
    'cosmos': sky.Cosmos(), 'ice': sky.Ice(), 'sentinal': house.Sentinal(), 'life': garden.Life()}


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
