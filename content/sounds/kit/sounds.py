"""The short sounds. All notes but those of fanfares belong to F G A C D, which fits every piece of the game's music.
`sounds.csv` says which of them is heard when."""
import re
import sys

import numpy as np

from kit.instruments import (
    bell,
    celesta,
    drop,
    flap,
    harp,
    kalimba,
    knock,
    marimba,
    ocarina,
    pizzicato,
    puff,
    rustle,
    sparkle,
    thud,
    voice,
)
from kit.synth import RATE, band, curve, fading, finish, glide, hz, looped, mix, noise, ring, room, soften, times

SOUNDS = {}
LOUDNESS = -12  # of a merge


def sound(*variants, level=0, turns=0):
    """Names a recipe and says how loud it is, in dB; 0 is a merge. One with variants makes a sound for each: NAME_1
    and so on; one that comes in turns makes each of these several times, NAME_1_1 and so on. A level may be a function
    of the variant. What is called NAME_loop goes on without an end."""

    def add(recipe):
        def make(*details):
            own = level(details[0]) if callable(level) else level
            return finish(recipe(*details), LOUDNESS + own, recipe.__name__.endswith('_loop'))

        for i, variant in enumerate(variants):
            for turn in range(turns):
                SOUNDS[f'{recipe.__name__}_{i + 1}_{turn + 1}'] = lambda details=(variant, turn): make(*details)
            if not turns:
                SOUNDS[f'{recipe.__name__}_{i + 1}'] = lambda variant=variant: make(variant)
        if not variants:
            SOUNDS[recipe.__name__] = make
        return recipe

    return add


def named(names, recipes):
    """Those that are meant, or all: a name is that of a sound, or of a function, which may make several."""
    function = lambda sound: re.sub(r'(_\d+)+$', '', sound)
    unknown = set(names) - set(recipes) - set(map(function, recipes))
    if unknown:
        sys.exit('there is no ' + ', '.join(sorted(unknown)))
    return {sound: make for sound, make in recipes.items() if not names or {sound, function(sound)} & set(names)}


def row(step):
    """The notes that all sounds are made of, upwards from F4."""
    return 'FGACD'[step % 5] + str(4 + step // 5 + (step % 5 > 2))


# Paper and wood under the finger


@sound(760, 725, 800, level=-8)
def tick(pitch):
    return mix((0, 0.5, knock(pitch, 0.12, 0.5)), (0, 0.2, rustle(0.06, 3, 1500, 5000, pitch)))


@sound(level=-8)
def press():
    return mix((0, 0.5, knock(520, 0.14, 0.4)), (0.005, 0.2, puff(0.08, 300, 1500)))


@sound(level=-10)
def release():
    return 0.55 * knock(700, 0.1, 0.4)


@sound(level=-12)
def pencil():
    return 0.5 * mix((0, 0.6, rustle(0.05, 4, 1800, 5500, 8)), (0, 0.3, knock(1100, 0.06, 0.3)))


@sound(level=-4)
def switch_on():
    return mix((0, 0.45, marimba('C5', 0.3)), (0.07, 0.6, marimba('F5', 0.5)))


@sound(level=-4)
def switch_off():
    return mix((0, 0.55, marimba('F5', 0.3)), (0.07, 0.45, marimba('C5', 0.5)))


@sound(3, 14, 27, level=-5)
def page(seed):
    return 0.9 * flap(0.28 + 0.02 * (seed % 3), seed)


@sound(level=-2)
def open_book():
    return room(mix((0, 0.7, flap(0.36, 5)), (0.2, 0.3, bell('F4', 1.2)), (0.26, 0.22, bell('C5', 1.2))), 0.6, 0.15)


@sound(level=-7)
def refuse():
    """A head that is shaken."""
    return mix((0, 0.6, knock(349, 0.2, 0.4)), (0.12, 0.65, knock(262, 0.25, 0.4)))


@sound(level=-3)
def crumple():
    return mix((0, 0.8, rustle(0.5, 40, 700, 5200, 21)), (0, 0.4, knock(520, 0.1, 0.4)), (0.4, 0.4, thud(140, 0.2)))


@sound(level=-3)
def letter():
    return mix((0, 0.45, kalimba('A4', 0.8)), (0.1, 0.5, kalimba('D5', 1.0)), (0, 0.4, flap(0.3, 33)))


# Merging and moving things


TOP = 7  # the highest level there is


@sound(*range(TOP), level=lambda step: max(step - 3, 0) * 0.5, turns=3)
def merge(step, turn):
    """Three become one, a step higher with each level. The great ones have more below them, not only above."""
    low, middle, high = row(step), row(step + 2), row(step + 3)
    if step == TOP - 1:
        high = row(step + 4)  # at home in the F below
    notes = ((low, middle, high), (low, high, middle), (low, middle, high))[turn]
    parts = [
        (0, 0.75, sparkle(notes, 0.055 + 0.005 * turn, marimba)),
        (0.11, 0.25, celesta(high, 1.0)),
        (0, 0.14, puff(0.2, 300, 2500)),
        (0.01, 0.14, rustle(0.16, 9, seed=5 + turn)),
    ]
    if turn == 2:
        parts.append((0.17, 0.16, celesta(middle, 0.8)))
    if step >= 4:
        parts += [(0.03 + 0.05 * i, 0.4, harp(note, 1.6)) for i, note in enumerate((row(step - 5), row(step - 3)))]
    if step >= 5:
        parts.append((0.11, 0.3, bell(row(step - 2), 1.8)))
    if step == TOP - 1:
        parts += [(0, 0.6, harp('F3', 2.2)), (0.05, 0.5, harp('C4', 2.2)), (0.22, 0.25, celesta('F6', 1.4))]
    return mix(*parts)


@sound(*range(TOP), level=-3)
def bonus(step):
    """And one more: what five give answers the merge from above."""
    low, high = row(step + 5), row(step + 7 if step < TOP - 1 else step + 6)
    parts = (0, 0.6, celesta(low, 0.5)), (0, 0.35, harp(row(step), 0.5)), (0.09, 0.6, celesta(high, 0.41))
    return soften(mix(*parts), 0, 0.15)


@sound(('F4', 'A4', 'C5', 'F5'), ('G4', 'C5', 'D5', 'G5'), ('A4', 'D5', 'F5', 'A5'), level=2)
def special_merge(notes):
    return room(
        mix(
            (0, 0.6, sparkle(notes, 0.07, marimba)),
            (0.04, 0.5, sparkle(notes, 0.07)),
            (0, 0.25, puff(0.3, 250, 2600)),
            (0.3, 0.3, bell(notes[-1], 1.6)),
        ),
        0.8,
        0.2,
    )


@sound(150, 175, 162, level=-8)
def put_down(pitch):
    return mix(
        (0, 0.5, thud(pitch, 0.18)), (0, 0.5, knock(pitch * 2.4, 0.12, 0.4)), (0.01, 0.15, rustle(0.1, 5, seed=pitch))
    )


@sound(1, 2, 6, level=-9)
def swoop(seed):
    t = times(0.34)
    air = sum(
        noise(0.34, 350 * 1.7**k, 650 * 1.7**k, seed + k) * fading(1, ((t / 0.34 - 0.2 - 0.16 * k) / 0.35) ** 2)
        for k in range(4)
    )
    return 0.5 * soften(air, 0.03, 0.08)


@sound(level=-4)
def appear():
    return mix(
        (0, 0.4, soften(0.7 * glide('F4', 'C5', 0.12))),
        (0.08, 0.55, marimba('F5', 0.6)),
        (0, 0.2, puff(0.18, 300, 2000)),
    )


@sound(level=2)
def grand_appear():
    return room(
        mix(
            (0, 0.6, sparkle(('F4', 'C5', 'F5', 'A5', 'C6'), 0.065, harp)),
            (0.22, 0.4, bell('F5', 1.8)),
            (0, 0.3, flap(0.3, 12)),
        ),
        0.9,
        0.25,
    )


@sound(level=-3)
def pop():
    return mix(
        (0, 0.6, soften(glide(300, 760, 0.07) * curve(0.07, (0, 1), (0.07, 0.1)), 0.002)),
        (0.03, 0.35, puff(0.12, 600, 3000)),
        (0.05, 0.25, rustle(0.14, 6, seed=9)),
    )


# Land, life and water


@sound('F5', 'G5', 'A5', 'C6', level=-8)
def life(note):
    return mix((0, 0.55, kalimba(note, 0.7)), (0, 0.2, drop(900, 0.1)))


@sound(*range(8), level=-4)
def heal(step):
    return mix((0, 0.6, kalimba(row(step), 1.1)), (0.02, 0.25, drop(560, 0.18)), (0, 0.1, rustle(0.2, 8, seed=17)))


@sound(*range(8), level=-5)
def revive(step):
    """A drop falls into a bowl, and a leaf opens."""
    return soften(
        mix(
            (0, 0.6, kalimba(row(step), 0.7)),
            (0.05, 0.25, kalimba(row(step + 2), 0.6)),
            (0, 0.15, drop(700, 0.12)),
            (0.04, 0.12, rustle(0.2, 7, 900, 5000, 31 + step)),
        ),
        0,
        0.2,
    )


@sound(level=-5)
def wither():
    return mix(
        (0, 0.5, rustle(0.45, 22, 500, 3000, 41)),
        (0, 0.5, soften(0.6 * glide('D4', 'A3', 0.4) * fading(0.5, times(0.4)))),
        (0.2, 0.4, thud(110, 0.3)),
    )


@sound(*range(8), level=-9)
def fog(step):
    return mix((0, 0.4, kalimba(row(step), 0.6)), (0, 0.6, puff(0.4, 300, 1800, 12 + step)))


@sound()
def fog_gone():
    """A breath that was held, and is let go."""
    return room(
        mix(
            (0, 0.7, puff(0.9, 250, 2400, 13)),
            (0, 0.35, bell('F5', 1.8)),
            (0.15, 0.5, sparkle(('C5', 'F5', 'G5', 'C6'), 0.09)),
        ),
        0.9,
        0.25,
    )


@sound(level=-3)
def rain():
    return mix(
        *(
            (at, level, drop(pitch, 0.16))
            for at, level, pitch in (
                (0, 0.5, 640),
                (0.09, 0.35, 900),
                (0.15, 0.5, 560),
                (0.27, 0.4, 760),
                (0.33, 0.3, 1000),
                (0.46, 0.4, 680),
            )
        )
    )


@sound('D5', 'C5', 'F5', level=-4)
def harvest(note):
    return mix(
        (0, 0.55, pizzicato('A4', 0.5)), (0.06, 0.5, pizzicato(note, 0.6)), (0, 0.2, rustle(0.2, 10, 1000, 5000, 51))
    )


# Treasure


def brass(note):
    """A disc that falls on a wooden table."""
    disc = ring(note, 0.4, [(1, 0.5, 0.35), (2.41, 0.12, 0.15), (0.5, 0.25, 0.1)])
    return mix((0, 0.75, disc), (0.055, 0.4, disc[:8000]), (0, 0.3, knock(900, 0.1, 0.4)))


@sound('C6', 'D6', 'F6', 'G6', 'A6', 'C7', level=-5)
def coin(note):
    return brass(note)


@sound(300, 340, 385, level=-5)
def stone(pitch):
    return mix(
        (0, 0.7, knock(pitch, 0.2, 1.0)), (0.05, 0.4, knock(pitch * 1.2, 0.16, 0.8)), (0, 0.25, thud(pitch / 2.5, 0.15))
    )


@sound(level=-2)
def gem():
    return room(sparkle(('F5', 'C6', 'F6'), 0.05, fall=0.2), 0.7, 0.25)


def tear(seconds, seed):
    """A ticket is torn off: its threads give way faster and faster."""
    threads = np.random.default_rng(seed).uniform(0.5, 1, int(seconds * 160))
    places = seconds * np.linspace(0, 1, len(threads)) ** 0.7
    return mix(
        (0, 0.3, noise(seconds, 1500, 6000, seed) * curve(seconds, (0, 0.6), (seconds * 0.8, 1), (seconds, 0))),
        *(
            (at, 0.6 * level, soften(noise(0.012, 1100 + 9000 * at, 6500, seed + i), 0.001, 0.006))
            for i, (at, level) in enumerate(zip(places, threads))
        ),
    )


@sound(level=-1)
def egg_box():
    """Four eggs settle in their carton."""
    return mix(
        (0, 0.5, knock(300, 0.16, 0.6)),
        (0, 0.2, puff(0.2, 250, 1400)),
        (0.07, 0.6, sparkle(('F4', 'A4', 'C5', 'F5'), 0.075, marimba)),
    )


@sound(level=1)
def bunk_bed():
    """Wood on wood, and two nests that find their places."""
    return room(
        mix(
            (0, 0.5, knock(230, 0.2, 0.7)),
            (0.16, 0.45, knock(310, 0.2, 0.7)),
            (0.3, 0.55, sparkle(('F4', 'C5', 'A5'), 0.09, harp)),
            (0.55, 0.35, bell('F5', 1.4)),
        ),
        0.7,
        0.2,
    )


@sound(level=0)
def riches():
    """A tub is emptied."""
    return mix(
        (0, 0.4, knock(240, 0.2, 0.6)),
        (0.06, 0.55, sparkle(('C6', 'A5', 'F5', 'C6', 'D6', 'F6'), 0.05, celesta)),
        (0.1, 0.35, rustle(0.4, 26)),
        (0.36, 0.5, brass('F6')),
    )


@sound(level=-2)
def purse():
    return mix(
        (0, 0.3, tear(0.12, 55)), (0.08, 0.5, brass('C6')), (0.15, 0.5, brass('F6')), (0.15, 0.35, bell('C6', 0.8))
    )


@sound(level=1)
def ticket():
    """What was paid for with real money rings longer than what coins buy."""
    return soften(
        mix(
            (0, 0.35, tear(0.14, 57)),
            (0.08, 0.6, sparkle(('F3', 'C4', 'F4', 'A4'), 0.05, harp)),
            (0.3, 0.4, celesta('C6', 0.9)),
        )[: int(1.2 * RATE)],
        0,
        0.35,
    )


@sound(level=-6)
def signpost():
    """Three boards turn on their post, and swing back."""
    return mix(*((at, level, knock(pitch, 0.16, 0.6)) for at, level, pitch in
                 ((0, 0.5, 390), (0.08, 0.45, 455), (0.17, 0.4, 530), (0.33, 0.2, 450))))


@sound(level=-1)
def tombola():
    """A drum full of slips turns once, slower and slower, and gives one away."""
    turns = [0.0, 0.09, 0.18, 0.28, 0.39, 0.52, 0.68]
    return mix(
        (0, 0.4, rustle(0.85, 34, 900, 5200, seed=71)),
        *((at, 0.3 - 0.02 * i, knock(520 + 12 * i, 0.08, 0.8)) for i, at in enumerate(turns)),
        (0.86, 0.55, sparkle(('F5', 'C6'), 0.08, kalimba)),
        (0.94, 0.3, bell('F5', 1.1)),
    )


@sound(
    (('F5', 0), ('A5', 0.22), ('C6', 0.5), ('D6', 0.72), ('C6', 1.0), ('A5', 1.22), ('F5', 1.5)),
    (('D6', 0), ('C6', 0.3), ('A5', 0.6), ('G5', 0.94), ('F5', 1.34), ('D5', 1.84)),
    level=-5,
)
def music_box(notes):
    """Wound up, it plays a few notes of its tune; the second one runs down."""
    return mix(
        *((0.09 * i, 0.16, knock(900 + 60 * i, 0.05, 0.9)) for i in range(3)),
        *((0.3 + at, 0.5, celesta(note, 1.1)) for note, at in notes),
    )


@sound(level=-1)
def chest():
    return mix(
        (0, 0.45, knock(260, 0.2, 0.7)),
        (0.05, 0.35, soften(band(glide(160, 230, 0.22), 100, 900) * 0.5, 0.04, 0.05)),
        (0.22, 0.55, sparkle(('A4', 'C5', 'F5'), 0.06, marimba)),
    )


@sound(level=2)
def big_chest():
    return room(
        mix(
            (0, 0.5, knock(210, 0.25, 0.8)),
            (0.08, 0.4, puff(0.3, 200, 1500)),
            (0.25, 0.55, sparkle(('F4', 'A4', 'C5', 'F5', 'A5'), 0.07, harp)),
            (0.5, 0.4, bell('C5', 1.8)),
            (0.6, 0.3, bell('F5', 1.8)),
        ),
        0.9,
        0.25,
    )


@sound(level=-2)
def unlock():
    return mix((0, 0.5, knock(640, 0.1, 0.7)), (0.08, 0.55, knock(480, 0.14, 0.7)), (0.16, 0.4, bell('F5', 1.2)))


@sound()
def gift():
    return room(mix((0, 0.55, sparkle(('C5', 'D5', 'F5', 'A5'), 0.07)), (0, 0.25, rustle(0.25, 12, seed=61))), 0.7, 0.2)


@sound(0, 1, level=-4)
def crack(step):
    """The thin paper lantern round a second chance begins to tear."""
    return mix(
        (0, 0.5, rustle(0.12 + 0.05 * step, 7 + 5 * step, 1800, 6500, 71 + step)),
        (0, 0.35, celesta('D6', 0.4)),
        (0.03 + 0.02 * step, 0.25, celesta('G6', 0.4)),
    )


@sound()
def burst():
    return room(
        mix(
            (0, 0.6, rustle(0.3, 30, 1200, 6500, 77)),
            (0, 0.4, puff(0.25, 400, 3500)),
            (0, 0.5, sparkle(('G6', 'D6', 'C6', 'A5', 'F5'), 0.045, fall=0.1)),
        ),
        0.8,
        0.25,
    )


# Builders and dragons


@sound(level=-5)
def hammer():
    return mix((0, 0.6, knock(330, 0.18, 0.9)), (0.14, 0.65, knock(345, 0.18, 0.9)), (0.28, 0.75, knock(330, 0.2, 0.9)))


@sound()
def built():
    return room(
        mix(
            (0, 0.6, knock(330, 0.18, 0.9)),
            (0.13, 0.65, knock(400, 0.18, 0.9)),
            (0.27, 0.55, sparkle(('F4', 'C5', 'F5'), 0.08, marimba)),
            (0.42, 0.35, bell('F5', 1.4)),
        ),
        0.7,
        0.2,
    )


def chirp(start, end, seconds, bend=1.0):
    """A dragon the size of a cat."""
    t = times(seconds)
    tone = glide(start, end, seconds, bend)
    return soften(
        (0.7 * tone + 0.18 * tone**3 + 0.05 * noise(seconds, 500, 2500, 81))
        * curve(seconds, (0, 0.4), (seconds * 0.3, 1), (seconds, 0.2))
        * (1 + 0.15 * np.sin(t * 190)),
        0.02,
        0.05,
    )


@sound(level=-5)
def dragon_comes():
    return mix((0, 0.4, flap(0.25, 82)), (0.12, 0.4, chirp('F4', 'C5', 0.16)), (0.3, 0.45, chirp('A4', 'F5', 0.2)))


@sound(level=1)
def hatch():
    """A shell breaks, somebody breathes in, and says his first word."""
    return room(
        mix(
            (0, 0.5, knock(900, 0.08, 0.9)),
            (0.01, 0.4, rustle(0.16, 12, 1500, 6500, 84)),
            (0.12, 0.45, soften(noise(0.16, 500, 2400, 85) * curve(0.16, (0, 0), (0.13, 1), (0.16, 0)), 0.01)),
            (0.29, 0.55, chirp('C5', 'F5', 0.24)),
            *((0.5 + 0.045 * i, 0.6, harp(note, 2.0)) for i, note in enumerate(('F3', 'C4', 'A4'))),
        ),
        0.9,
        0.2,
    )


@sound(level=-6)
def dragon_goes():
    return mix((0, 0.45, chirp('F5', 'A4', 0.2)), (0.16, 0.4, flap(0.28, 83)))


@sound(level=-4)
def wake_up():
    return mix(
        (0, 0.45, chirp('C4', 'A4', 0.4, 1.6)),
        (0.42, 0.4, chirp('A4', 'C5', 0.12)),
        (0.5, 0.4, sparkle(('F5', 'A5'), 0.09, kalimba)),
    )


@sound(level=-5)
def fall_asleep():
    return mix((0, 0.45, chirp('A4', 'C4', 0.55, 0.7)), (0.35, 0.35, sparkle(('A5', 'F5', 'C5'), 0.14, kalimba)))


def otter(*calls):
    """The guide squeaks, and hums a little below it: (second, first note, last note, seconds)."""
    return mix(
        *((at, 0.5, chirp(start, end, seconds, 0.8)) for at, start, end, seconds in calls),
        *((at, 0.22, chirp(start[0] + str(int(start[1]) - 1), end[0] + str(int(end[1]) - 1), seconds, 0.8))
          for at, start, end, seconds in calls),
    )


@sound(level=-4)
def otter_happy():
    return otter((0, 'A4', 'C5', 0.1), (0.12, 'C5', 'F5', 0.14))


@sound(level=-4)
def otter_excited():
    return otter((0, 'C5', 'F5', 0.09), (0.11, 'C5', 'F5', 0.09), (0.22, 'D5', 'A5', 0.16))


@sound(level=-5)
def otter_worried():
    return otter((0, 'A4', 'F4', 0.2), (0.24, 'G4', 'D4', 0.3))


@sound(level=-4)
def otter_impressed():
    return otter((0, 'F4', 'C5', 0.28), (0.28, 'C5', 'A4', 0.3))


@sound(level=-4)
def otter_surprised():
    return otter((0, 'F4', 'F5', 0.13), (0.2, 'F5', 'D5', 0.12))


@sound(1, 2, level=-9)
def breathe_in(seed):
    return 0.6 * soften(noise(0.35, 300, 1700, 90 + seed) * curve(0.35, (0, 0), (0.27, 1), (0.33, 0)))


@sound(1, 2, level=-6)
def fire(seed):
    return mix(
        (0, 0.7, puff(0.42, 180, 2200, 94 + seed)), (0, 0.3, soften(glide(260, 120, 0.3) * fading(0.4, times(0.3))))
    )


@sound(1, 2, level=-6)
def fire_hits(seed):
    return mix(
        (0, 0.55, puff(0.25, 250, 2600, 97 + seed)),
        (0, 0.5, thud(120, 0.22)),
        (0.03, 0.25, rustle(0.25, 10, seed=98 + seed)),
    )


@sound(level=-11)
def burning_loop():
    return looped(mix((0, 0.3, noise(2.25, 150, 900, 101)), (0, 0.5, rustle(2.25, 30, 900, 4000, 102))))


# Zomblins: clumsy, never frightening


@sound(0, 1, 2, level=-6)
def laugh(who):
    pitch = (150, 185, 125)[who]
    return 0.9 * voice(
        [pitch * f for f in (1.1, 1.25, 1.15, 1.0, 0.9)][: 4 + who % 2], ('e', 'e', 'o', 'e', 'o'), 0.13, 0.5, 111 + who
    )


@sound(0, 1, level=-6)
def grumble(who):
    pitch = (120, 145)[who]
    return mix(
        (0, 0.35, rustle(0.3, 12, 500, 3000, 115 + who)),
        (0.1, 0.85, voice((pitch, pitch * 1.3), ('u', 'a'), 0.24, 0.6, 117 + who)),
    )


@sound(0, 1, level=-4)
def zomblin_falls(who):
    pitch = (190, 160)[who]
    return mix(
        (0, 0.8, voice((pitch * 1.3, pitch, pitch * 0.7), ('o', 'o', 'u'), 0.17, 0.4, 121 + who)),
        (0.4, 0.5, puff(0.3, 200, 1800)),
        (0.42, 0.4, rustle(0.3, 16, 600, 4000, 123 + who)),
    )


@sound(level=-8)
def gather_dark():
    t = times(0.8)
    hum = 0.4 * glide('D3', 'A3', 0.8, 1.5) + glide('D4', 'G4', 0.8, 1.5) + 0.3 * glide('A4', 'D5', 0.8, 1.5)
    return 0.45 * soften(
        hum * (1 + 0.4 * np.sin(2 * np.pi * 9 * t)) * curve(0.8, (0, 0.25), (0.7, 1), (0.8, 0)), 0.01, 0.05
    )


@sound(level=-7)
def throw_dark():
    return mix(
        (0, 0.5, soften(glide('A4', 'D3', 0.32, 0.6) * fading(0.5, times(0.32)))), (0, 0.45, puff(0.3, 200, 1500, 131))
    )


@sound(level=-9)
def dark_hits():
    return mix(
        (0, 0.7, thud(85, 0.35)),
        (0, 0.45, rustle(0.25, 16, 500, 3000, 133)),
        (0.02, 0.3, soften(glide('D4', 'G3', 0.25) * fading(0.4, times(0.25)))),
    )


@sound(level=-13)
def dark_hum_loop():
    t = times(3.25)
    hum = sum(np.sin(2 * np.pi * f * t + k) for k, f in enumerate((146.8, 220.0, 293.0, 294.6, 440.0, 441.0)))
    return looped(0.13 * hum * (0.55 + 0.45 * np.cos(2 * np.pi * t)))


@sound(level=-5)
def tower_hit():
    return mix((0, 0.75, thud(130, 0.3)), (0, 0.4, knock(260, 0.2, 0.6)), (0.02, 0.25, rustle(0.15, 8, seed=141)))


@sound()
def tower_falls():
    return room(
        mix(
            (0, 0.7, thud(100, 0.4)),
            (0.16, 0.6, knock(280, 0.2, 0.9)),
            (0.25, 0.55, knock(230, 0.2, 0.9)),
            (0.36, 0.6, thud(80, 0.5)),
            (0.1, 0.6, rustle(0.7, 44, 600, 4500, 143)),
            (0.6, 0.45, sparkle(('C5', 'F5', 'A5'), 0.08, kalimba)),
        ),
        0.8,
        0.2,
    )


@sound(level=-4)
def drum():
    """The year beast walks on drums."""
    return mix(
        (0, 0.9, thud(95, 0.4)),
        (0.18, 0.6, thud(120, 0.3)),
        (0.3, 0.8, thud(95, 0.5)),
        (0.3, 0.5, voice((105, 130), ('o', 'a'), 0.26, 0.5, 147)),
    )


@sound(level=-3)
def great_drums():
    """The great one walks on two pairs of them, with a bell round its neck."""
    return mix(
        *((0.2 * i, 0.7 + 0.1 * i, thud(pitch, 0.45)) for i, pitch in enumerate((110, 80, 110, 70))),
        (0.6, 0.3, bell('D4', 1.1)),
        (0.62, 0.6, voice((80, 96, 84), ('o', 'a', 'o'), 0.3, 0.7, 149)),
    )


@sound(level=-5)
def great_laugh():
    return mix(
        (0, 0.8, voice((98, 112, 104, 92), ('o', 'o', 'a', 'o'), 0.19, 0.6, 151)),
        *((0.02 + 0.175 * i, 0.35, thud(90, 0.2)) for i in range(4)),
    )


@sound(151, 157, 163, level=-3)
def firework(seed):
    random = np.random.default_rng(seed)
    scraps = [
        (0.32 + at, 0.25, celesta(note, 0.5))
        for at, note in zip(np.sort(random.uniform(0, 0.6, 7)), random.choice(['C6', 'D6', 'F6', 'G6', 'A5'], 7))
    ]
    return room(
        mix(
            (0, 0.25, soften(0.6 * glide(500, 1300, 0.28) * curve(0.28, (0, 0.2), (0.28, 1)), 0.02)),
            (0.28, 0.6, thud(140, 0.25)),
            (0.28, 0.5, rustle(0.5, 26, 1500, 6500, seed)),
            *scraps,
        ),
        0.9,
        0.25,
    )


# Counting, time and games


@sound('F5', 'A5', 'C6', level=-8)
def points(note):
    return 0.6 * marimba(note, 0.3)


@sound(4, 7, 10, level=-4)
def more_points(count):
    notes = ('C5', 'D5', 'F5', 'G5', 'A5', 'C6', 'D6', 'F6', 'G6', 'A6')
    return room(sparkle(notes[:count], 0.055, marimba), 0.5, 0.15)


@sound(level=-6)
def clock():
    return mix((0, 0.6, knock(980, 0.08, 0.5)), (0.25, 0.5, knock(820, 0.08, 0.5)))


@sound(level=-1)
def time_up():
    return mix((0, 0.55, bell('C5', 1.2)), (0.22, 0.55, bell('A4', 1.2)), (0.44, 0.6, bell('F4', 2.0)))


@sound(level=-9)
def wheel_tick():
    return 0.6 * knock(880, 0.07, 0.8)


@sound(level=-3)
def wheel_stops():
    return mix((0, 0.6, knock(600, 0.15, 0.8)), (0.08, 0.5, marimba('F5', 0.8)), (0.08, 0.4, marimba('C5', 0.8)))


@sound(level=-5)
def dig():
    return mix(
        (0, 0.5, soften(noise(0.18, 500, 3000, 171) * curve(0.18, (0, 0.4), (0.06, 1), (0.18, 0)))),
        (0.15, 0.6, thud(130, 0.2)),
    )


@sound(level=-5)
def straw():
    """An armful, dropped: dry stalks, the ground, and a few that come later."""
    return mix(
        (0, 0.35, kalimba('C5', 0.5)),
        (0, 0.8, rustle(0.42, 44, 900, 5200, 61)),
        *((at, 0.2, knock(pitch, 0.07, 0.3)) for at, pitch in ((0.04, 620), (0.11, 780), (0.17, 540), (0.36, 700))),
        (0.14, 0.4, thud(150, 0.18)),
        (0.34, 0.35, rustle(0.2, 8, 1200, 5600, 62)),
    )


@sound(level=-3)
def creepy():
    return room(
        mix(
            (0, 0.5, harp('D3', 1.6)),
            (0.18, 0.45, harp('A3', 1.6)),
            (0.36, 0.45, harp('F4', 1.8)),
            (0.54, 0.35, celesta('D5', 1.6)),
        ),
        1.0,
        0.3,
    )


@sound(level=-6)
def shake():
    return mix(
        (0, 0.8, thud(60, 0.7)),
        (0.1, 0.7, thud(70, 0.6)),
        (0.22, 0.6, thud(55, 0.8)),
        (0, 0.35, rustle(0.7, 30, 300, 1800, 181)),
    )


@sound(level=-2)
def defeat():
    return room(
        mix(
            (0, 0.5, marimba('A4', 0.8)),
            (0.2, 0.5, marimba('G4', 0.8)),
            (0.4, 0.5, marimba('F4', 0.8)),
            (0.65, 0.6, marimba('D4', 1.4)),
            (0.65, 0.45, harp('D3', 2.0)),
        ),
        1.0,
        0.25,
    )


# Joy, from a nod to a feast. Each is a melody with its chord below.


def feast(melody, chords, step=0.13, lead=celesta):
    """Each chord is damped when the next one comes, and only the last one rings through the room."""
    ringing = [(i * step, 0.5, lead(note)) for i, note in enumerate(melody) if note]
    passing = []
    for (at, chord), (end, _) in zip(chords, chords[1:] + ((None, None),)):
        parts = [(at * step + i * 0.025, 0.4, harp(note)) for i, note in enumerate(chord)]
        parts.append((at * step, 0.25, bell(chord[-1], 2.0)))
        if end is None:
            ringing += parts
        else:
            n = int((end * step + 0.05) * RATE)
            passing.append((0, 1, soften(mix(*parts)[:n], 0, 0.05)))
    return mix((0, 1, room(mix(*ringing), 1.1, 0.25)), *passing)


@sound(('C5', 'F5'), ('D5', 'A5'), ('G4', 'C5'), ('A4', 'D5'), ('F5', 'C6'), level=-2)
def nod(notes):
    return feast(notes, ((1, ('F3', 'C4', notes[1])),), 0.11)


@sound(*range(7), level=-4)
def nearer(step):
    """A goal comes nearer."""
    return mix((0, 0.5, marimba(row(step + 3), 0.5)), (0.08, 0.45, celesta(row(step + 5), 0.8)))


@sound(level=-7)
def found():
    """A wink."""
    return soften(mix((0, 0.5, celesta('C6', 0.5)), (0.09, 0.5, celesta('F6', 0.41))), 0, 0.15)


@sound(level=-2)
def boat_bell():
    """The trader's boat has loaded something."""
    strokes = [
        (at, level, mix((0, 1, bell('F5', 1.8)), (0, 0.2, knock(700, 0.08, 0.8))))
        for at, level in ((0, 0.5), (0.24, 0.6))
    ]
    return room(mix(*strokes), 0.8, 0.2)


@sound(level=2)
def first_dragon():
    """The camp's own tune, while time stands still."""
    step, tune = 0.145, 'C5:2 A4 F4:3 E4:2 G4 C5:3 D5:2 F5 D5:2 C5 C5:6'
    parts, at = [], 0
    for word in tune.split():
        note, _, length = word.partition(':')
        parts += [(at * step, 0.5, celesta(note, 1.6)), (at * step, 0.3, harp(note, 1.6))]
        at += int(length or 1)
    for bar, chord in enumerate(('F3 C4 F4', 'A3 C4 E4', 'Bb3 D4 F4', 'F2 F3 C4 A4')):
        for i, note in enumerate(chord.split()):
            plucked = harp(note, 2.2 if bar == 3 else 0.95 - 0.1 * i)
            parts.append(((bar * 6 + i * 0.7) * step, 0.4, soften(plucked, 0, 0.06)))
    return soften(room(mix(*parts), 1.0, 0.25)[: int(4.3 * RATE)], 0, 0.8)


@sound('F5', 'A5', 'C6', level=-1)
def star(note):
    return room(
        mix(
            (0, 0.45, knock(500, 0.12, 0.5)),
            (0, 0.3, flap(0.15, 191)),
            (0.02, 0.6, bell(note, 2.0)),
            (0.06, 0.35, celesta(note, 1.2)),
        ),
        0.9,
        0.2,
    )


@sound(level=-5)
def kettle():
    """A lid that rattles, then a whistle that finds its note."""
    whistle = mix(
        (0, 0.5, soften(glide('C6', 'F6', 0.5, 0.6) * curve(0.5, (0, 0), (0.3, 0.7), (0.5, 0.8)), 0.05)),
        (0.47, 0.42, ocarina('F6', 0.9)),
    )
    return room(
        mix(
            (0, 0.35, knock(900, 0.09, 0.6)),
            (0.11, 0.3, knock(820, 0.09, 0.6)),
            (0.2, 0.35, knock(940, 0.09, 0.6)),
            (0.1, 0.5, puff(1.1, 900, 5200, 33)),
            (0.3, 0.5, whistle),
        ),
        0.7,
        0.15,
    )


@sound(
    ('C5', 'F5', 'G5', 'A5', 'C6'),
    ('F5', 'D5', 'F5', 'G5', 'C6'),
    ('A4', 'C5', 'D5', 'F5', 'A5'),
    ('C6', 'A5', 'G5', 'A5', 'F5'),
    level=2,
)
def cheer(melody):
    return feast(melody, ((0, ('F3', 'C4', 'A4')), (2, ('Bb3', 'D4', 'F4')), (4, ('F3', 'C4', 'F4', 'A4'))), 0.15)


@sound(
    ('C5', 'C5', 'F5', None, 'A5', 'G5', 'F5', 'G5', 'C6', None, 'A5', 'F5'),
    ('F5', 'A5', 'C6', None, 'D6', 'C6', 'A5', None, 'G5', 'A5', 'F5', None),
    level=2,
)
def triumph(melody):
    return feast(
        melody,
        (
            (0, ('F3', 'C4', 'A4')),
            (4, ('Bb3', 'D4', 'F4')),
            (8, ('C3', 'G3', 'C4', 'E4')),
            (11, ('F2', 'C3', 'F3', 'A3', 'F4')),
        ),
        0.15,
    )


@sound(level=-9)
def puppet_play_loop():
    """A barrel organ of card behind the house's films."""
    step, tune = 0.24, 'F5 - A5 C6 - A5 G5 - F5 - D5 F5 - C5 - - D5 - F5 G5 - A5 C6 - A5 G5 F5 G5 - F5 - -'.split()
    notes = [(i * step, 0.3, kalimba(note, 0.9)) for i, note in enumerate(tune) if note != '-']
    steps = [(i * 4 * step, 0.28, pizzicato(note)) for i, note in enumerate('F3 C4 D3 C4 F3 C4 G3 C4'.split())]
    taps = [((i * 4 + 2) * step, 0.14, knock(620, 0.12, 0.5)) for i in range(8)]
    length = int((len(tune) * step + 0.25) * RATE)
    return looped(np.pad(mix(*notes, *steps, *taps), (0, length))[:length])


@sound(level=-3)
def pipes():
    """Reed pipes that somebody calls with."""
    call = (0, 'C5', 0.24), (0.17, 'F5', 0.24), (0.34, 'A5', 0.34), (0.6, 'C6', 0.8)
    notes = [(at, 0.5, ocarina(note, length)) for at, note, length in call]
    return room(mix((0, 0.25, puff(0.5, 900, 4200, 21)), *notes), 0.7, 0.1)


@sound(level=-2)
def fog_horn():
    """Two deep notes over the water, and the camp answers."""
    call = (0, 'F3', 0.5), (0.42, 'C4', 1.1)
    notes = [(at, 0.5 / part, ocarina(hz(note) * part, length)) for at, note, length in call for part in range(1, 6)]
    answer = (1.0, 0.2, ocarina('F5', 0.3)), (1.18, 0.24, ocarina('A5', 0.6))
    return room(mix((0, 0.5, knock(460, 0.2, 0.6)), *notes, *answer), 0.9, 0.14)


@sound(level=-4)
def rooster():
    """A clock winds itself up, and crows as softly as it can."""
    crow = (0.34, 'F5', 0.16), (0.48, 'A5', 0.16), (0.62, 'C6', 0.5), (1.02, 'A5', 0.5)
    notes = [(at, 0.5, ocarina(note, length)) for at, note, length in crow]
    ticks = [(i * 0.08, 0.3, knock(1100 if i % 2 else 900, 0.07, 0.6)) for i in range(4)]
    return room(mix(*ticks, *notes), 0.6, 0.08)
