"""python3 -m kit [NAME ...]: draws all pictures, or only those named."""
import sys
from concurrent.futures import ProcessPoolExecutor

from kit.paper import PICTURES
from kit.pictures import load_all
from kit.stage import FOLDER


def main():
    """Draws what the command line asks for."""
    load_all()
    names = sys.argv[1:] or list(PICTURES)
    unknown = [name for name in names if name not in PICTURES]
    if unknown:
        sys.exit(f'no such picture: {", ".join(unknown)}')
    if len(names) == 1:
        draw(names[0])
    else:
        with ProcessPoolExecutor(initializer=load_all) as workers:
            list(workers.map(draw, names))


def draw(name):
    """Writes one picture to its file."""
    recipe = PICTURES[name]
    (FOLDER / recipe.group).mkdir(exist_ok=True)
    (FOLDER / recipe.group / f'{name}.svg').write_text(recipe.svg())


if __name__ == '__main__':
    main()
