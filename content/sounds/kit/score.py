"""Plays notes that are written down."""
import functools

import numpy as np

from kit.synth import RATE, convolve, long_loudness, room, soften


@functools.lru_cache(None)
def tone(instrument, note, seconds=None):
    return instrument(note) if seconds is None else instrument(note, seconds)


class Score:
    """What is played when. Lengths are in beats; players are a little early, late, loud or soft, as people are."""

    def __init__(self, beat):
        self.beat = beat  # seconds
        self.start = 0.3  # of the movement
        self.notes = []
        self.random = np.random.default_rng(1)

    def note(self, instrument, at, note, level, side=0.0, seconds=None):
        """The side goes from -1, left, to 1."""
        start = self.start + at * self.beat + self.random.normal(0, 0.006)
        self.notes.append((start, instrument, note, level * self.random.uniform(0.88, 1.06), side, seconds))

    def movement(self, at, beat):
        """What follows counts from here, in beats of another length."""
        self.start += at * self.beat
        self.beat = beat

    def melody(self, instrument, at, notes, level, side=0.0, held=False, shift=0):
        """ "C5:2 A4 - | F4:3": a note with its length in beats, 1 if there is none; "-" rests, "|" is for the eye.
        Held notes sound as long as they are written."""
        for word in notes.replace('|', '').split():
            note, _, length = word.partition(':')
            length = float(length or 1)
            if note != '-':
                seconds = round(length * self.beat * 1.08, 3) if held else None
                self.note(instrument, at, note[:-1] + str(int(note[-1]) + shift), level, side, seconds)
            at += length

    def figure(self, at, chords, bar, players):
        """How each chord of a bar is broken, by (instrument, level, side, figure): "0 2 3 2" names its notes from
        below, "-" rests. A figure fills the bar, however many notes it has."""
        for instrument, level, side, figure in players:
            steps = figure.split()
            for i, chord in enumerate(chords):
                notes = chord.split()
                for k, step in enumerate(steps):
                    if step != '-':
                        accent = 1.1 if k == 0 else 0.9
                        self.note(instrument, at + (i + k / len(steps)) * bar, notes[int(step)], level * accent, side)

    def chords(self, instrument, at, chords, bar, level):
        """A soft chord for each bar, of its second and third note, one on each side. They swell, so they begin
        early."""
        for i, chord in enumerate(chords):
            for side, note in zip((-0.7, 0.7), chord.split()[1:3]):
                self.note(instrument, at + i * bar - 0.4 / self.beat, note, level, side, bar * self.beat + 0.8)

    def sides(self, notes):
        """Left and right."""
        sounds = [
            (int(start * RATE), tone(instrument, note, seconds) * level, np.pi / 4 * (1 + 0.8 * side))
            for start, instrument, note, level, side, seconds in notes
        ]
        both = np.zeros((2, max(start + len(sound) for start, sound, _ in sounds) + RATE))
        for start, sound, angle in sounds:
            both[:, start : start + len(sound)] += np.outer((np.cos(angle), np.sin(angle)), sound)
        return both

    def finished(self, rest=0.0, level=-22, wet=0.35):
        """In a wide room and with the same colour as all other pieces, ending in silence."""
        both = np.array([room(side, 2.2, wet, 7 + i) for i, side in enumerate(self.sides(self.notes))])
        both = balanced(both)
        both *= 10 ** ((level - long_loudness(both)) / 20)
        heard = np.flatnonzero(np.abs(both).max(0) > 0.0006)[-1]
        both = np.array([soften(side[: heard + RATE], 0.01, 1.5) for side in both])
        return np.pad(both, ((0, 0), (0, int(rest * RATE))))


def balanced(both, clear=-22, deep=-9.5, wide=-8, size=1 << 14):
    """Sets how loud 2 to 5 kHz may be beside the whole, what lies below 150 Hz, and the sides beside the middle, in
    dB."""
    parts = both[0] + both[1], both[0] - both[1]
    blocks = [part[: len(part) // size * size].reshape(-1, size) for part in parts]
    power = [sum(np.abs(np.fft.rfft(block * np.hanning(size))) ** 2 for block in own) for own in blocks]
    frequencies = np.fft.rfftfreq(size, 1 / RATE)
    octaves = np.log2(np.maximum(frequencies, 1))
    ramp = lambda start, end: np.clip((octaves - np.log2(start)) / np.log2(end / start), 0, 1)
    high, low = ramp(1000, 2200), 1 - ramp(130, 190)
    heard_at_all = ramp(16000, 5000) * ramp(30, 50)  # neither hiss nor rumble
    clearer = deeper = 0.0
    for _ in range(6):
        gain = heard_at_all * 10 ** ((clearer * high + deeper * low) / 20)
        heard = (power[0] + power[1]) * gain**2
        share = lambda start, end: 10 * np.log10(
            heard[(frequencies >= start) & (frequencies < end)].sum() / heard.sum()
        )
        clearer += clear - share(2000, 5000)
        deeper = min(deeper + deep - share(0, 150), 0)
    sides = 10 ** (wide / 20) * np.sqrt((power[0] * gain**2).sum() / (power[1] * gain**2).sum())
    print(f'2 to 5 kHz {clearer:+.1f} dB, below 150 Hz {deeper:+.1f} dB, sides {20 * np.log10(sides):+.1f} dB')
    answer = np.roll(np.fft.irfft(gain), size // 2) * np.hanning(size)
    middle, side = (convolve(part, answer)[size // 2 :][: len(part)] for part in parts)
    return np.array((middle + sides * side, middle - sides * side)) / 2
