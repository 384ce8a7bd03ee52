"""Plays notes that are written down."""
import functools

import numpy as np

from kit.synth import RATE, band, loudness, room, soften


@functools.lru_cache(None)
def tone(instrument, note, seconds=None):
    return instrument(note) if seconds is None else instrument(note, seconds)


class Score:
    """What is played when. Lengths are in beats; players are a little early, late, loud or soft, as people are."""

    def __init__(self, beat):
        self.beat = beat  # seconds
        self.notes = []
        self.random = np.random.default_rng(1)

    def note(self, instrument, at, note, level, side=0.0, seconds=None):
        """The side goes from -1, left, to 1."""
        start = at * self.beat + 0.3 + self.random.normal(0, 0.006)
        self.notes.append((start, instrument, note, level * self.random.uniform(0.88, 1.06), side, seconds))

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

    def pattern(self, instrument, at, chords, figure, level, side=0.0, spread=0.15):
        """Breaks each chord of a bar in the order of the figure: "0 2 3 2" names its notes from below, "-" rests."""
        for chord in chords:
            notes = chord.split()
            for i, step in enumerate(figure.split()):
                if step != '-':
                    accent = 1.1 if i == 0 else 0.9
                    self.note(instrument, at + i, notes[int(step)], level * accent, side + spread * (int(step) - 1.5))
            at += len(figure.split())

    def chords(self, instrument, at, chords, bar, level, side=0.0):
        """A soft chord for each bar, of its second and third note. They swell, so they begin early."""
        for i, chord in enumerate(chords):
            for note in chord.split()[1:3]:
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

    def finished(self, level=-24, wet=0.35):
        """In a wide room, softer above, ending in silence."""
        both = np.array(
            [room(band(side, 35, 9000, 2), 2.2, wet, 7 + i) for i, side in enumerate(self.sides(self.notes))]
        )
        both *= 10 ** ((level - np.median([loudness(part) for part in np.array_split(both.mean(0), 60)])) / 20)
        heard = np.flatnonzero(np.abs(both).max(0) > 0.0006)[-1]
        return np.array([soften(side[: heard + RATE], 0.01, 1.5) for side in both])
