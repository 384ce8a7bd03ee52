"""python3 -m kit.groups [GROUP ...]: contact sheets of whole groups, on grass and on dead land.

Each folder of pictures gets a file sheets/group_NAME.png: alive above, dead below.
"""
import sys
from concurrent.futures import ThreadPoolExecutor

from kit.colours import GRASS_A, GRASS_B, INK, WHITE, dead
from kit.sheet import ground
from kit.stage import FOLDER, Stage

COLUMNS, BOX, LABEL = 10, 180, 24


def main():
    """Makes the sheets of the named groups, or of all."""
    groups = sys.argv[1:] or sorted({path.parent.name for path in FOLDER.glob('*/*.svg')})
    with ThreadPoolExecutor() as workers:
        list(workers.map(save_group, groups))


def save_group(group):
    """Writes one group's sheet."""
    names = sorted(path.stem for path in (FOLDER / group).glob('*.svg'))
    if not names:
        sys.exit(f'no such group: {group}')
    group_sheet(names).save(FOLDER / f'sheets/group_{group}.png')


def group_sheet(names):
    """Every picture in a box with its name, first alive, then as on dead land."""
    columns = min(COLUMNS, len(names))
    rows = -(-len(names) // columns)
    stage = Stage(columns * BOX, 2 * rows * BOX)
    for is_dead in (False, True):
        top = rows * BOX * is_dead
        for place in range(rows * columns):
            column, row = place % columns, place // columns
            colour = (GRASS_A if (column + row) % 2 else GRASS_B).base
            x, y = column * BOX, top + row * BOX
            stage.add(ground(x, y, BOX, BOX, dead(colour) if is_dead else colour))
            if place < len(names):
                stage.fit(names[place], x + 8, y + 8, BOX - 16, BOX - 16 - LABEL, is_dead)
                stage.text(x + BOX / 2, y + BOX - 9, names[place], 13, WHITE if is_dead else INK,
                           'middle')
    return stage


if __name__ == '__main__':
    main()
