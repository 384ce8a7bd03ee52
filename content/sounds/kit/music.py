"""The music: a quiet piece for each place, with room to breathe, so that it can be heard for an hour.

Chords are written as their notes from below, a bar each. A piece is a list of sections: the chords, how loud the
strings are behind them, and the tunes above, each as (instrument, level, side, notes, octaves up)."""
from kit.instruments import bass, bell, celesta, drop, harp, kalimba, marimba, ocarina, piano, pizzicato, puff, strings
from kit.score import Score

MUSIC = {}


def piece(write):
    MUSIC[write.__name__] = write
    return write


def perform(score, bar, accompany, sections):
    at = 0
    for chords, swell, *tunes in sections:
        accompany(at, chords)
        if swell:
            score.chords(strings, at, chords, bar, swell)
        for instrument, level, side, notes, *octaves in tunes:
            score.melody(instrument, at, notes, level, side, instrument is ocarina, *octaves)
        at += len(chords) * bar
    return score.finished()


@piece
def Morning_Ferry():
    """The camp by day: a boat song in six-eight, F major. A kalimba rocks, a celesta hums, an ocarina answers."""
    F, Am, Bb, C = 'F2 C3 A3 C4 F4', 'A2 E3 G3 C4 E4', 'Bb2 F3 A3 D4 F4', 'C3 G3 Bb3 C4 E4'
    Dm, Gm = 'D3 A3 C4 F4 A4', 'G2 D3 Bb3 D4 F4'
    verse, answer = [F, Am, Bb, C, Dm, Am, Bb, C], [F, Am, Bb, C, Dm, Bb, C, F]
    bridge, alone = [Dm, Gm, C, F, Bb, Gm, C, C], [F, Bb, F, C, Dm, Bb, F, C]
    opening = 'C5:2 A4 F4:3 | E4:2 G4 C5:3 | D5:2 F5 D5:2 C5 | C5:4 -:2 | A4:2 C5 F5:2 G5 | '
    song = opening + 'E5:3 C5:3 | D5:2 C5 Bb4:2 A4 | G4:4 -:2'
    close = opening + 'F5:3 D5:3 | E5:2 D5 C5:2 G4 | A4:5 -'
    reply = 'F4:4 E4 F4 | D4:5 - | E4:3 G4:3 | A4:5 - | D5:4 C5 D5 | Bb4:3 G4:3 | C5:3 Bb4:3 | G4:5 -'
    echo = '-:18 | G4:4 -:2 | -:18 | E4:4 -:2'
    above = '-:24 | A5:3 C6:3 | D6:3 A5:3 | G5:3 E5:3 | F5:5 -'
    water = '-:7 F5:2 A5 -:6 D5:3 G5 -:11 E5:2 A5 -:5 F5'
    s = Score(0.34)

    def boat(at, chords):
        s.pattern(kalimba, at, chords, '1 3 4 2 4 3', 0.19, -0.3)
        for i, chord in enumerate(chords):
            s.note(bass, at + 6 * i, chord.split()[0], 0.28)
            s.note(harp, at + 6 * i + 3, chord.split()[1], 0.16, 0.25)

    return perform(
        s,
        6,
        boat,
        [
            ([F, Bb, F, C], 0),
            (verse, 0, (celesta, 0.26, 0.2, song)),
            (answer, 0.07, (celesta, 0.26, 0.2, close)),
            (bridge, 0.1, (ocarina, 0.2, -0.15, reply)),
            (alone, 0.11, (drop, 0.06, 0.6, water)),
            (answer, 0.09, (ocarina, 0.17, -0.2, close), (celesta, 0.12, 0.35, above)),
            (bridge, 0.11, (harp, 0.26, 0.2, reply)),
            (verse, 0.06, (celesta, 0.24, 0.2, song), (ocarina, 0.12, -0.3, echo)),
            (answer, 0.1, (celesta, 0.24, 0.2, close)),
            (alone, 0.12),
            (verse, 0.08, (harp, 0.27, 0.15, song)),
            (bridge, 0.11, (ocarina, 0.18, -0.2, reply), (celesta, 0.08, 0.4, reply, 1)),
            (answer, 0.08, (celesta, 0.24, 0.2, close)),
            ([F, Bb, F], 0.08),
        ],
    )


@piece
def Paper_Lanterns():
    """The camp at dusk: felt and strings, slow, D minor that comes home to F."""
    Dm, Bb, F, C = 'D3 A3 D4 F4', 'Bb2 F3 D4 F4', 'F2 C3 A3 C4', 'C3 G3 C4 E4'
    Gm, Am, Bb9 = 'G2 D3 Bb3 F4', 'A2 E3 C4 E4', 'Bb2 F3 C4 D4'
    verse, home = [Dm, Bb, F, C, Dm, Bb9, F, C], [Dm, Bb, F, C, Gm, Am, Bb9, F]
    middle = [Bb, C, Am, Dm, Gm, C, F, F]
    tune = 'A4:3 F4 | D5:2 C5 A4 | C5:3 A4 | G4:4 | A4:3 F4 | D5:2 F5 D5 | C5:4 | -:4'
    close = 'A4:3 F4 | D5:2 C5 A4 | C5:3 A4 | G4:4 | Bb4:2 A4 G4 | E4:2 G4 A4 | F4:4 | -:4'
    high = 'D5:2 F5:2 | E5:3 C5 | C5:2 E5:2 | D5:4 | Bb4:2 D5:2 | C5:3 E4 | F4:4 | -:4'
    lights = '-:2 A5:4 F5:4 C6:4 G5:4 F5:4 D6:4 A5:4'
    s = Score(0.86)

    def hands(at, chords):
        s.pattern(piano, at, chords, '0 1 2 3', 0.17, -0.1, 0.08)

    return perform(
        s,
        4,
        hands,
        [
            ([Dm, Bb], 0),
            (verse, 0, (piano, 0.31, 0.15, tune)),
            (home, 0.09, (piano, 0.31, 0.15, close)),
            (middle, 0.11, (ocarina, 0.17, -0.25, high)),
            (verse, 0.12, (bell, 0.09, 0.5, lights)),
            (verse, 0.08, (harp, 0.3, 0.2, tune)),
            (home, 0.11, (piano, 0.29, 0.15, close), (celesta, 0.1, 0.4, '-:12 D5:2 E5:2 -:12 F5:2 A5:2')),
            (middle, 0.12, (piano, 0.3, 0.15, high)),
            (home, 0.1, (ocarina, 0.16, -0.2, close)),
            ([Bb9, F], 0.08),
        ],
    )


@piece
def Out_on_the_Fen():
    """Levels: plucked strings on tiptoe and a wooden tune in C, curious but in no hurry."""
    C, F, G, Am, Dm = 'C3 G3 C4 E4', 'F2 C3 A3 C4', 'G2 D3 B3 D4', 'A2 E3 A3 C4', 'D3 A3 D4 F4'
    verse, home = [C, F, C, G, Am, F, Dm, G], [C, F, C, G, Am, F, G, C]
    middle, alone = [F, C, F, C, Dm, Am, F, G], [C, F, C, G, Am, F, C, G]
    tune = (
        'G4:2 C5 D5 E5:2 D5 C5 | A4:3 C5 A4:4 | G4:2 C5 D5 E5:2 G5:2 | D5:6 -:2 | '
        'E5:2 D5 C5 A4:2 C5:2 | A4:3 C5 D5:4 | F5:2 E5 D5 C5:2 A4:2 | G4:6 -:2'
    )
    close = (
        'G4:2 C5 D5 E5:2 D5 C5 | A4:3 C5 A4:4 | G4:2 C5 D5 E5:2 G5:2 | D5:6 -:2 | '
        'E5:2 D5 C5 A4:2 C5:2 | A4:3 C5 F5:4 | D5:2 E5 D5 B4:2 G4:2 | C5:6 -:2'
    )
    high = (
        'A4:4 C5:2 F5:2 | E5:6 -:2 | A4:4 C5:2 D5:2 | C5:6 -:2 | D5:4 F5:2 E5:2 | C5:4 A4:4 | '
        'A4:2 C5:2 D5:2 F5:2 | D5:6 -:2'
    )
    reeds = '-:4 E5 G5 -:2 | -:8 | -:4 G5 E5 -:2 | -:16 | -:4 A4 C5 -:2 | -:4 G4 E5 -:2 | -:4 D5 B4 G4 -'
    s = Score(0.315)

    def steps(at, chords):
        s.pattern(pizzicato, at, chords, '0 - 2 3 1 - 3 2', 0.2, -0.2)
        for i, chord in enumerate(chords):
            s.note(bass, at + 8 * i, chord.split()[0], 0.24)
            for beat, length in ((0, 0.11), (2, 0.07), (4, 0.11), (7, 0.07)):
                s.note(puff, at + 8 * i + beat, length, 0.035, 0.4)  # two sheets of paper, brushed

    return perform(
        s,
        8,
        steps,
        [
            ([C, F, C, G], 0),
            (verse, 0, (marimba, 0.27, 0.15, tune)),
            (home, 0.04, (marimba, 0.27, 0.15, close)),
            (middle, 0.09, (ocarina, 0.17, -0.1, high)),
            (alone, 0.09, (kalimba, 0.15, 0.4, reeds)),
            (verse, 0.05, (kalimba, 0.27, 0.2, tune)),
            (middle, 0.09, (harp, 0.26, 0.1, high)),
            (home, 0.07, (marimba, 0.26, 0.15, close), (celesta, 0.07, 0.4, close, 1)),
            (alone, 0.1),
            (verse, 0.06, (harp, 0.27, 0.1, tune)),
            (home, 0.07, (marimba, 0.25, 0.15, close)),
            ([F, C], 0.06),
        ],
    )


@piece
def Stepping_Stones():
    """Levels: a kalimba hops from stone to stone in F, a marimba follows, and the water is never far."""
    F, Dm, Bb, C = 'F2 C3 A3 C4', 'D3 A3 D4 F4', 'Bb2 F3 Bb3 D4', 'C3 G3 C4 E4'
    Gm, Am = 'G2 D3 Bb3 D4', 'A2 E3 A3 C4'
    verse, home = [F, Dm, Bb, F, Gm, Am, Bb, C], [F, Dm, Bb, F, Gm, Am, C, F]
    middle, alone = [Dm, Am, Bb, F, Gm, Dm, Bb, C], [F, Bb, F, C, F, Bb, C, F]
    opening = (
        'A4:3 C5 D5:2 C5:2 | A4:4 F4:2 A4:2 | D5:3 F5 D5:2 Bb4:2 | C5:6 -:2 | '
        'D5:3 G5 F5:2 D5:2 | C5:4 A4:2 C5:2 | '
    )
    tune = opening + 'Bb4:2 D5 C5 Bb4:2 A4:2 | G4:6 -:2'
    close = opening + 'E5:2 D5 C5 G4:2 A4:2 | F4:6 -:2'
    high = 'F5:4 D5:4 | E5:4 C5:4 | D5:4 F5:2 D5:2 | C5:6 -:2 | Bb4:4 D5:4 | A4:4 D5:4 | F5:2 D5:2 C5:2 Bb4:2 | C5:6 -:2'
    water = '-:6 A5 C6 -:8 | -:5 F5 A5 -:9 | -:6 D6 A5 -:8 | -:5 G5 C6 -:9'
    s = Score(0.29)

    def stones(at, chords):
        s.pattern(kalimba, at, chords, '0 2 - 3 1 - 2 3', 0.17, -0.25)
        for i, chord in enumerate(chords):
            s.note(bass, at + 8 * i, chord.split()[0], 0.25)
            s.note(pizzicato, at + 8 * i + 4, chord.split()[1], 0.17, 0.2)

    return perform(
        s,
        8,
        stones,
        [
            ([F, Bb, F, C], 0),
            (verse, 0, (marimba, 0.26, 0.15, tune)),
            (home, 0.05, (marimba, 0.26, 0.15, close)),
            (middle, 0.09, (ocarina, 0.17, -0.1, high)),
            (alone, 0.1, (drop, 0.06, 0.6, water)),
            (verse, 0.06, (harp, 0.27, 0.15, tune)),
            (home, 0.08, (marimba, 0.25, 0.15, close), (celesta, 0.07, 0.4, close, 1)),
            (middle, 0.1, (celesta, 0.22, 0.25, high)),
            (alone, 0.1, (drop, 0.06, 0.6, water)),
            (verse, 0.07, (ocarina, 0.17, -0.1, tune)),
            (home, 0.07, (marimba, 0.25, 0.15, close)),
            ([F, Bb, F], 0.06),
        ],
    )


@piece
def Last_Grains():
    """The last minute of a challenge: the hourglass ticks in D minor, quick on its feet but never cross."""
    Dm, Bb, F, C, Am, Gm = 'D3 A3 D4 F4', 'Bb2 F3 Bb3 D4', 'F2 C3 A3 C4', 'C3 G3 C4 E4', 'A2 E3 A3 C4', 'G2 D3 Bb3 D4'
    verse, home = [Dm, Bb, F, C, Dm, Bb, F, Am], [Dm, Bb, F, C, Gm, Am, Dm, Dm]
    opening = 'D5 A4 D5 E5 F5:2 E5 D5 | D5 Bb4 D5 F5 D5:4 | C5 A4 C5 D5 F5:2 D5 C5 | E5:2 C5:2 G4:4 | '
    tune = opening + 'D5 A4 D5 E5 F5:2 G5 A5 | F5 D5 F5 D5 Bb4:4 | C5:2 D5 C5 A4:2 G4:2 | A4:6 -:2'
    close = opening + 'D5 Bb4 D5 G5 F5:2 D5:2 | E5:2 C5 E5 A4:4 | D5:2 F5 E5 D5:2 A4:2 | D5:6 -:2'
    bells = '-:6 A5:2 | -:6 F5:2 | -:6 C6:2 | -:6 G5:2 | -:6 D6:2 | -:6 F5:2 | -:6 A5:2 | -:4 A5:2 A5:2'
    s = Score(0.2)

    def glass(at, chords):
        s.pattern(pizzicato, at, chords, '0 2 3 2 1 2 3 2', 0.2, -0.2)
        for i, chord in enumerate(chords):
            for beat in (0, 3, 6):
                s.note(bass, at + 8 * i + beat, chord.split()[0], 0.22 if beat else 0.27)
            for beat in range(0, 8, 2):
                s.note(puff, at + 8 * i + beat, 0.05, 0.05, 0.4)

    return perform(
        s,
        8,
        glass,
        [
            ([Dm, Dm], 0),
            (verse, 0.05, (marimba, 0.27, 0.15, tune)),
            (home, 0.07, (marimba, 0.27, 0.15, close), (celesta, 0.09, 0.4, bells)),
            (verse, 0.09, (kalimba, 0.27, 0.1, tune), (celesta, 0.09, 0.4, bells)),
            (home, 0.09, (marimba, 0.26, 0.15, close), (kalimba, 0.12, -0.3, close, 1)),
            ([Dm], 0.08),
        ],
    )


@piece
def Above_the_Clouds():
    """The world map: a slow waltz on a harp in B flat."""
    Bb, Eb, F, Gm = 'Bb2 F3 Bb3 D4 F4', 'Eb3 Bb3 D4 G4 Bb4', 'F2 C3 A3 C4 F4', 'G2 D3 Bb3 D4 F4'
    Dm, Cm, C = 'D3 A3 C4 F4 A4', 'C3 G3 Bb3 Eb4 G4', 'C3 G3 Bb3 E4 G4'
    verse, home = [Bb, F, Gm, Dm, Eb, Bb, Cm, F], [Bb, F, Gm, Dm, Eb, F, Bb, Bb]
    middle, alone = [Gm, C, Bb, F, Eb, Dm, Cm, F], [Bb, Eb, Bb, F, Gm, Eb, Bb, F]
    tune = 'F4:2 Bb4 | C5:2 A4 | D5:2 Bb4 | A4:3 | G4:2 Bb4 | D5:2 F5 | Eb5:2 C5 | C5:3'
    close = 'F4:2 Bb4 | C5:2 A4 | D5:2 F5 | A5:3 | G5:2 Eb5 | C5:2 A4 | Bb4:3 | -:3'
    high = 'D5:3 | E5:2 G5 | F5:2 D5 | C5:3 | Bb4:2 G4 | A4:2 F4 | G4:2 Eb5 | C5:3'
    birds = '-:9 F5 A5 C6 | -:9 D5 F5 Bb5'
    s = Score(0.62)

    def wings(at, chords):
        for i, chord in enumerate(chords):
            notes = chord.split()
            s.note(bass, at + 3 * i, notes[0], 0.24)
            for step, note in enumerate(notes + notes[3:4]):
                s.note(harp, at + 3 * i + step / 2, note, 0.14 if step else 0.2, -0.25 + 0.1 * step)

    return perform(
        s,
        3,
        wings,
        [
            ([Bb, Eb, Bb, F], 0),
            (verse, 0.08, (ocarina, 0.2, 0.15, tune)),
            (home, 0.09, (ocarina, 0.2, 0.15, close)),
            (middle, 0.11, (celesta, 0.24, 0.3, high)),
            (alone, 0.13),
            (verse, 0.1, (celesta, 0.21, 0.25, tune, 1)),
            (home, 0.11, (ocarina, 0.19, 0.1, close), (celesta, 0.12, 0.45, birds)),
            (middle, 0.11, (piano, 0.27, 0.2, high)),
            (alone, 0.13, (celesta, 0.1, 0.45, birds)),
            (verse, 0.11, (ocarina, 0.18, 0.15, tune)),
            (home, 0.11, (piano, 0.27, 0.15, close)),
            (middle, 0.12, (ocarina, 0.17, -0.1, high)),
            (verse, 0.1, (harp, 0.27, 0.2, tune)),
            (home, 0.11, (ocarina, 0.19, 0.1, close)),
            ([Eb, Bb], 0.09),
        ],
    )
