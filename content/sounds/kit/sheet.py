"""python3 -m kit.sheet [NAME...]: draws wave forms and their spectra into sheets/sounds.png, to find clicks, humming
and what is too loud. Needs rsvg-convert."""
import os
import subprocess
import sys

import numpy as np

from kit.sounds import SOUNDS, named
from kit.synth import RATE

COLUMNS, WIDTH, HEIGHT = 5, 380, 120


def wave(sound, seconds):
    """The highest and lowest value of each step, as the outline of a shape."""
    steps = int(len(sound) / RATE / seconds * WIDTH)
    parts = [part for part in np.array_split(sound, max(steps, 2)) if len(part)]
    points = [(x, part.max()) for x, part in enumerate(parts)]
    points += [(x, part.min()) for x, part in reversed(list(enumerate(parts)))]
    return ' '.join(f'{x},{40 - 38 * y:.1f}' for x, y in points)


def spectrum(sound):
    """From 50 Hz to 12,800 Hz, an octave every eighth, 60 dB high."""
    power = np.abs(np.fft.rfft(sound)) ** 2
    frequencies = np.fft.rfftfreq(len(sound), 1 / RATE)
    edges = 50 * 2 ** np.linspace(0, 8, 97)
    levels = [power[(frequencies >= a) & (frequencies < b)].sum() for a, b in zip(edges, edges[1:])]
    decibels = 10 * np.log10(np.array(levels) / max(levels) + 1e-6)
    return ' '.join(f'{x * WIDTH / 96:.1f},{112 - 30 * (1 + level / 60):.1f}' for x, level in enumerate(decibels))


def draw(recipes, target='sheets/sounds.png', seconds=4.5):
    cells = []
    for i, (name, recipe) in enumerate(recipes.items()):
        sound = recipe()
        x, y = i % COLUMNS * (WIDTH + 12), i // COLUMNS * (HEIGHT + 8)
        cells.append(
            f'<g transform="translate({x},{y})"><rect width="{WIDTH}" height="{HEIGHT}" fill="#fff0d0"/>'
            f'<polygon points="{wave(sound, seconds)}" fill="#229a80"/>'
            f'<polyline points="{spectrum(sound)}" fill="none" stroke="#f86a50"/>'
            f'<text x="{WIDTH - 4}" y="14" text-anchor="end" font-size="13">{name} {len(sound) / RATE:.2f} s</text></g>'
        )
    height = (len(recipes) + COLUMNS - 1) // COLUMNS * (HEIGHT + 8)
    size = f'width="{COLUMNS * (WIDTH + 12)}" height="{height}"'
    picture = f'<svg xmlns="http://www.w3.org/2000/svg" {size}>{"".join(cells)}</svg>'
    os.makedirs(os.path.dirname(target), exist_ok=True)
    subprocess.run(['rsvg-convert', '-o', target], input=picture.encode(), check=True)


if __name__ == '__main__':
    draw(named(sys.argv[1:], SOUNDS))
