"""python3 -m kit [NAME...]: renders the sounds and the music, or those named (a
function's name stands for all that it makes), and tells how long and loud they are."""
import os
import subprocess
import sys

import numpy as np

from kit.music import MUSIC
from kit.sounds import SOUNDS, named
from kit.synth import RATE, loudness


def write(folder, name, sound):
    channels = np.atleast_2d(sound)
    os.makedirs(folder, exist_ok=True)
    samples = (np.clip(channels.T, -1, 1) * 32767).astype('<i2')
    quality = 0 if folder == 'music' else 2
    options = f'-Q -q {quality} -r -B 16 -C {len(channels)} -R {RATE} -s 1 -o {folder}/{name}.ogg -'
    subprocess.run(['oggenc', *options.split()], input=samples.tobytes(), check=True)
    seconds, peak = channels.shape[1] / RATE, np.abs(channels).max()
    print(f'{name:18} {seconds:7.2f} s  peak {peak:.2f}  {loudness(sound):.1f} dB')


for name, recipe in named(sys.argv[1:], SOUNDS | MUSIC).items():
    write('music' if name in MUSIC else 'short', name, recipe())
