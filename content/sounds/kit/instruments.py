"""What the world of Hallowfen is made of: wood, tines, bells, strings, paper, water, breath. Each gives a sound at
full loudness; who plays it sets the level."""
import numpy as np

from kit.synth import RATE, band, curve, fading, glide, hz, mix, noise, ring, soften, times


def low_share(note, middle=600):
    """High notes of real instruments are short and soft."""
    return (middle / hz(note)) ** 0.5


def nail(seconds=0.02, low=1800, high=5500):
    """What touches a string or tine before it sounds."""
    return soften(noise(seconds, low, high, 3) * curve(seconds, (0, 1), (seconds, 0)), 0.001)


def kalimba(note, seconds=1.8):
    length = 1.5 * low_share(note)
    tine = ring(note, seconds, [(1, 1, length), (2.0, 0.14, length * 0.5), (5.4, 0.12, 0.2), (9.1, 0.05, 0.08)])
    return mix((0, 0.8, tine), (0, 0.3, nail()))


def marimba(note, seconds=1.2):
    length = 0.9 * low_share(note)
    return 0.85 * ring(note, seconds, [(1, 1, length), (3.93, 0.18, length * 0.3), (9.5, 0.08, 0.08)], 0.003)


def celesta(note, seconds=2.2):
    length = 1.9 * low_share(note, 900)
    return 0.7 * ring(
        note, seconds, [(1, 1, length), (2, 0.22, length * 0.6), (3, 0.14, length * 0.4), (5.2, 0.08, 0.3)], 0.004
    )


def bell(note, seconds=3.0):
    """A small bronze bell, tuned to a major third so that it never sounds sad."""
    return 0.45 * ring(
        note,
        seconds,
        [
            (0.5, 0.35, 2.8),
            (1, 1, 2.2),
            (1.26, 0.25, 1.3),
            (1.5, 0.2, 1.1),
            (2, 0.45, 1.2),
            (2.51, 0.14, 0.7),
            (4.1, 0.06, 0.3),
        ],
        0.004,
    )


def harp(note, seconds=2.6):
    """Plucked a third along the string, softer than a guitar."""
    length = 2.4 * low_share(note, 300)
    partials = [
        (n * (1 + 0.00008 * n * n), abs(np.sin(np.pi * n * 0.32)) / n**1.4, length / n**0.7) for n in range(1, 15)
    ]
    return mix((0, 0.75, ring(note, seconds, partials, 0.003)), (0, 0.22, nail()))


def piano(note, seconds=3.5):
    """An upright with felt between its hammers and strings."""
    length = 3.2 * low_share(note, 350)
    partials = [
        (n * (1 + 0.0002 * n * n) * 2 ** (cents / 1200), 0.5 / n**1.6, length / n**0.65)
        for n in range(1, 13)
        for cents in (-1.2, 1.2)
    ]
    hammer = noise(0.06, 100, 700, 5) * curve(0.06, (0, 1), (0.06, 0))
    return mix((0, 0.8, ring(note, seconds, partials, 0.008)), (0, 0.05, soften(hammer, 0.006)))


def pizzicato(note, seconds=0.9):
    length = 0.55 * low_share(note, 300)
    partials = [(n, abs(np.sin(np.pi * n * 0.2)) / n**1.2, length / n**0.5) for n in range(1, 14)]
    return mix((0, 0.75, ring(note, seconds, partials, 0.003)), (0, 0.22, nail()))


def bass(note, seconds=2.0):
    return 0.85 * ring(note, seconds, [(1, 0.8, 1.9), (2, 0.5, 1.2), (3, 0.3, 0.8), (4, 0.08, 0.4)], 0.008)


def ocarina(note, seconds=1.0):
    """A breath of air in a clay whistle, with a vibrato that comes late."""
    t, frequency = times(seconds), hz(note)
    vibrato = 0.004 * np.sin(2 * np.pi * 4.8 * t) * np.clip((t - 0.25) / 0.5, 0, 1)
    phase = 2 * np.pi * np.cumsum(frequency * (1 + vibrato)) / RATE
    tone = np.sin(phase) + 0.12 * np.sin(2 * phase) + 0.1 * np.sin(3 * phase) + 0.05 * np.sin(5 * phase)
    breath = noise(seconds, frequency * 0.9, frequency * 4, 11)
    swell = curve(seconds, (0, 0), (0.07, 0.85), (0.3, 1), (max(seconds - 0.18, 0.31), 0.8), (max(seconds, 0.4), 0))
    return 0.6 * soften((tone + 0.06 * breath) * swell, 0.02, 0.12)


def strings(note, seconds=4.0):
    """A few soft players far behind."""
    t, frequency = times(seconds), hz(note)
    sound = np.zeros(len(t))
    for player, cents in enumerate((-6, -2, 3, 7)):
        own = frequency * 2 ** ((cents + 3 * np.sin(2 * np.pi * (0.17 + 0.05 * player) * t + player)) / 1200)
        phase = 2 * np.pi * np.cumsum(own) / RATE + 1.7 * player
        sound += sum(np.sin(n * phase) / n**1.15 for n in range(1, 17) if n * frequency < 6000)
    sound += 0.02 * noise(seconds, 1800, 5500, 13)
    swell = np.minimum(1, t / min(1.2, seconds / 3)) * np.minimum(1, (seconds - t) / min(1.4, seconds / 3))
    return 0.17 * soften(sound * np.sin(np.pi / 2 * np.clip(swell, 0, 1)) ** 2, 0.05, 0.05)


def knock(pitch=420, seconds=0.35, hardness=1.0):
    """Wood on wood."""
    body = ring(
        pitch,
        seconds,
        [(1, 1, 0.16), (1.62, 0.6, 0.11), (2.71, 0.35 * hardness, 0.07), (4.3, 0.15 * hardness, 0.04)],
        0.0015,
    )
    tap = noise(0.02, 800, 4000, 2) * curve(0.02, (0, 1), (0.02, 0))
    return mix((0, 0.6, body), (0, 0.18 * hardness, soften(tap, 0.001)))


def rustle(seconds=0.4, grains=18, low=1200, high=6500, seed=1):
    """Paper that is moved: many small creases."""
    random = np.random.default_rng(seed)
    parts = [(0, 0.12, noise(seconds, low, high, seed) * np.sin(np.pi * (0.15 + 0.85 * times(seconds) / seconds)))]
    for at in np.sort(random.uniform(0, seconds * 0.85, grains)):
        length = random.uniform(0.008, 0.03)
        crease = noise(length, low * random.uniform(0.8, 1.6), high, int(at * 1e6) + seed)
        parts.append(
            (
                at,
                random.uniform(0.1, 0.45) * np.sin(np.pi * (0.15 + 0.85 * at / seconds)) ** 0.5,
                soften(crease * fading(length * 1.5, times(length)), 0.001, 0.004),
            )
        )
    return mix(*parts)


def flap(seconds=0.32, seed=1):
    """A page that turns and lies down."""
    air = sum(
        noise(seconds, 500 * 2**k, 900 * 2**k, seed + k)
        * np.exp(-(((times(seconds) / seconds - 0.12 - 0.17 * k) / 0.16) ** 2))
        * 0.5 ** (k * 0.5)
        for k in range(4)
    )
    down = noise(0.07, 120, 900, seed + 9) * curve(0.07, (0, 0), (0.005, 1), (0.07, 0))
    return mix((0, 0.55, soften(air)), (seconds * 0.82, 0.5, soften(down)), (0.02, 0.35, rustle(seconds, 8, seed=seed)))


def puff(seconds=0.4, low=200, high=1800, seed=4):
    """A small cloud of air."""
    return soften(noise(seconds, low, high, seed) * curve(seconds, (0, 0), (0.03, 1), (seconds, 0)) ** 1.6)


def brush(_, seconds=0.11):
    """Two sheets of paper that pass one another, on any note."""
    return soften(noise(seconds, 1500, 6500, 4) * curve(seconds, (0, 0.5), (0.02, 1), (seconds, 0)) ** 1.5)


def drop(pitch=620, seconds=0.22):
    """Water: a bubble sings higher as it closes."""
    t = times(seconds)
    return soften(0.8 * glide(pitch, hz(pitch) * 1.9, seconds, 1.4) * fading(seconds * 0.9, t), 0.004)


def thud(pitch=90, seconds=0.4):
    """Something soft and heavy comes down. Small speakers only play its skin and its wood, which carry it."""
    t, skin = times(seconds), 250 + pitch
    return mix(
        (0, 0.35, soften(glide(pitch * 1.7, pitch, seconds, 0.4) * fading(seconds, t), 0.003)),
        (0, 0.55, ring(skin, seconds, [(1, 1, seconds * 0.6), (1.59, 0.6, seconds * 0.4), (2.3, 0.3, 0.09)], 0.002)),
        (0, 0.45, soften(noise(0.12, 300, 900, 6) * curve(0.12, (0, 1), (0.12, 0)), 0.002)),
    )


def voice(pitches, vowels, syllable=0.16, roughness=0.5, seed=2):
    """A zomblin that talks into a paper bag: one pitch and one vowel a syllable."""
    shapes = {'a': (700, 1150), 'o': (450, 800), 'u': (330, 700), 'e': (480, 1700), 'i': (300, 2000)}
    parts = []
    for i, (pitch, vowel) in enumerate(zip(pitches, vowels)):
        t = times(syllable)
        frequency = (
            pitch * (1 + 0.08 * np.sin(np.pi * t / syllable)) * (1 + 0.02 * roughness * np.sin(2 * np.pi * 27 * t))
        )
        phase = 2 * np.pi * np.cumsum(frequency) / RATE
        throat = sum(np.sin(n * phase) / n for n in range(1, 26)) + roughness * 0.5 * noise(
            syllable, 100, 2500, seed + i
        )
        mouth = sum(
            band(throat, centre * 0.8, centre * 1.25, 0.7) * level for centre, level in zip(shapes[vowel], (1, 0.45))
        )
        swell = np.sin(np.pi * t / syllable) ** 0.7
        parts.append((i * syllable * 0.92, 0.5, soften(mouth * swell, 0.01, 0.02)))
    return band(mix(*parts), 120, 2600)


def sparkle(notes, step=0.06, instrument=celesta, fall=0.0):
    """Notes in quick succession, each a little softer on request."""
    return mix(*((i * step, 0.8 * (1 - fall) ** i, instrument(note)) for i, note in enumerate(notes)))
