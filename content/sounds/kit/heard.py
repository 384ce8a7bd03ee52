"""python3 -m kit.heard FILE: how far a merge stands above the music in a recording of the game."""
import sys

import numpy as np

from kit.synth import RATE, long_loudness, loudness

MUSIC, MERGE = 15, 5  # the last seconds of the recording


def measure(path):
    sound = np.fromfile(path, '<i2').reshape(-1, 2).T / 32768
    middle = -MERGE * RATE
    music = long_loudness(sound[:, middle - MUSIC * RATE : middle])
    merge = loudness(sound[:, middle:])
    print(f'music {music:.1f}, merge {merge:.1f}: {merge - music:.1f} dB above it; peak {np.abs(sound).max():.2f}')


if __name__ == '__main__':
    measure(sys.argv[1])
