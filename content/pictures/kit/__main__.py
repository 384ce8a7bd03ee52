"""python3 -m kit [NAME ...]: draws all pictures, or only those named; '*_moth*' names many."""
import sys
from concurrent.futures import ProcessPoolExecutor
from fnmatch import fnmatch

from kit.paper import PICTURES
from kit.pictures import load_all
from kit.stage import FOLDER


def main():
    """Draws what the command line asks for."""
    load_all()
    patterns = sys.argv[1:] or ['*']
    names = [name for name in PICTURES if any(fnmatch(name, pattern) for pattern in patterns)]
    unknown = [pattern for pattern in patterns if not any(fnmatch(name, pattern) for name in names)]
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
