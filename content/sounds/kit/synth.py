"""Sound as arrays of numbers: 44,100 a second, 1 is the loudest. Everything else is made of these parts."""
import numpy as np

RATE = 44100
STEPS = {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}


def hz(note):
    """The frequency of a note such as "A4" or "Bb3"; a number is one already."""
    if not isinstance(note, str):
        return note
    step = STEPS[note[0]] + note.count('#') - note[1:].count('b') + 12 * int(note[-1])
    return 440 * 2 ** ((step - 57) / 12)


def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def fading(seconds, t):
    """Falls by 60 dB in so many seconds."""
    return np.exp(-6.9 * t / seconds)


def soften(sound, attack=0.003, release=0.02):
    """Begins and ends at silence, so that nothing clicks."""
    for ramp, place in ((attack, slice(None)), (release, slice(None, None, -1))):
        n = min(int(ramp * RATE), len(sound))
        sound[place][:n] *= 0.5 - 0.5 * np.cos(np.pi * np.arange(n) / n)
    return sound


def ring(note, seconds, partials, attack=0.003):
    """A struck or plucked thing: (ratio to the note, level, seconds until it is silent) for each partial."""
    t, frequency = times(seconds), hz(note)
    sound = sum(
        level * np.sin(2 * np.pi * frequency * ratio * t) * fading(length, t)
        for ratio, level, length in partials
        if frequency * ratio < RATE / 2.5
    )
    return soften(sound, attack)


def glide(start, end, seconds, bend=1.0):
    """A plain tone that moves from one note to another; a bend above 1 moves late."""
    t = times(seconds)
    frequency = hz(start) * (hz(end) / hz(start)) ** ((t / seconds) ** bend)
    return np.sin(2 * np.pi * np.cumsum(frequency) / RATE)


def band(sound, low, high, slope=1.0):
    """What lies between two frequencies; the slope is the width of its edges in octaves."""
    spectrum = np.fft.rfft(sound)
    octave = np.log2(np.maximum(np.fft.rfftfreq(len(sound), 1 / RATE), 1))
    edge = lambda distance: 0.5 + 0.5 * np.sin(np.pi * np.clip(distance / slope, -0.5, 0.5))
    spectrum *= edge(octave - np.log2(low)) * edge(np.log2(high) - octave)
    return np.fft.irfft(spectrum, len(sound))


def noise(seconds, low, high, seed=1):
    """Air, paper, sand: evenly loud between two frequencies."""
    sound = band(np.random.default_rng(seed).standard_normal(int(seconds * RATE)), low, high)
    return sound / (3 * sound.std())


def curve(seconds, *points):
    """A line through (second, value) points."""
    return np.interp(times(seconds), *zip(*points))


def mix(*parts):
    """(second, level, sound) laid over each other."""
    result = np.zeros(max(int(at * RATE) + len(sound) for at, _, sound in parts))
    for at, level, sound in parts:
        start = int(at * RATE)
        result[start : start + len(sound)] += level * sound
    return result


def convolve(sound, answer):
    """In blocks, as music is long."""
    size = 1 << min(len(sound) + len(answer), 4 * len(answer)).bit_length()
    step, spectrum = size - len(answer), np.fft.rfft(answer, size)
    result = np.zeros(len(sound) + len(answer) - 1)
    for at in range(0, len(sound), step):
        part = np.fft.irfft(np.fft.rfft(sound[at : at + step], size) * spectrum, size)[: len(result) - at]
        result[at : at + len(part)] += part
    return result


def room(sound, seconds, share, seed=7):
    """Lets a sound stand in a room whose answer dies away in so many seconds."""
    low, high, t = 150, 3500, times(seconds)
    answer = noise(seconds, low, high, seed) * fading(seconds, t) * np.minimum(t / 0.012, 1)
    answer *= np.sqrt((high - low) / (RATE / 2) / np.sum(answer**2))  # as loud as what comes in
    wet = convolve(sound, answer) * share
    wet[: len(sound)] += sound
    return soften(wet, 0, 0.1)


def looped(sound, overlap=0.25):
    """Lets the end run into the beginning."""
    n = int(overlap * RATE)
    ramp = np.linspace(0, 1, n) ** 0.5
    body = sound[:-n].copy()
    body[:n] = body[:n] * ramp + sound[-n:] * ramp[::-1]
    return body


def ears():
    """How a head answers to a click, after BS.1770: it lifts what is high, and hardly hears the lowest."""
    size = 1 << 13
    z = np.exp(-2j * np.pi * np.fft.rfftfreq(size, 1 / RATE) / RATE)

    def filtered(frequency, width, gain=None):
        k = np.tan(np.pi * frequency / RATE)
        scale = 1 + k / width + k * k
        below = 1 + 2 * (k * k - 1) / scale * z + (1 - k / width + k * k) / scale * z * z
        if gain is None:
            return (1 - z) ** 2 / below
        edge = gain**0.5 * k / width
        above = gain + edge + k * k + 2 * (k * k - gain) * z + (gain - edge + k * k) * z * z
        return above / scale / below

    return np.fft.irfft(filtered(1681.97, 0.7072, 10**0.2) * filtered(38.1355, 0.5003), size)


EARS = ears()


def powers(sound, window):
    """The weighed power of both speakers in each stretch of so many seconds, a quarter of it apart."""
    n = int(window * RATE)
    heard = sum(convolve(side, EARS)[: len(side)] ** 2 for side in np.atleast_2d(sound))
    sums = np.cumsum(np.pad(heard, (1, n))) * (2 if sound.ndim == 1 else 1)
    return (sums[n :: n // 4] - sums[: -n : n // 4]) / n


def loudness(sound):
    """Of its loudest tenth of a second, in dB."""
    return 10 * np.log10(powers(sound, 0.1).max() + 1e-12) - 0.691


def long_loudness(sound):
    """Of a whole piece, its rests left out, in LUFS."""
    parts = powers(sound, 0.4)
    parts = parts[parts > 10 ** ((-70 + 0.691) / 10)]
    return 10 * np.log10(parts[parts > parts.mean() / 10].mean()) - 0.691


def finish(sound, level, loops=False, peak=0.8):
    """At a given loudness, without what small speakers can't play and the silence at its end."""
    after = 0 if loops else RATE // 4  # else the end answers to the beginning
    sound = band(np.pad(sound, (0, after)), 60, RATE / 2, 0.5)[: len(sound)]
    sound = sound * min(10 ** ((level - loudness(sound)) / 20), peak / np.abs(sound).max())
    if loops:
        return sound
    heard = np.flatnonzero(np.abs(sound) > 0.0015)
    return soften(sound[: min(heard[-1] + RATE // 50, len(sound))], 0.0005, 0.03)
