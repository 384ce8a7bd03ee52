"""The music: a piece for each place, made to be heard for an hour.

A piece has three movements: its tune; another one in a neighbouring key; a minute that is nearly bare, and a rest. A
movement is its beat in seconds and a list of sections: a figure that breaks the chords, a phrase, how loud the strings
are behind it, and who plays the phrase's tune. Chords are written as their notes from below, a bar each."""
from collections import Counter

from kit.instruments import (
    bass,
    bell,
    brush,
    celesta,
    drop,
    harp,
    kalimba,
    marimba,
    ocarina,
    piano,
    pizzicato,
    strings,
    voice,
)
from kit.score import Score
from kit.synth import hz

MUSIC = {}
LEADS = {
    celesta: 0.27,
    ocarina: 0.19,
    harp: 0.29,
    marimba: 0.28,
    kalimba: 0.28,
    piano: 0.31,
    pizzicato: 0.32,
}


def piece(write):
    MUSIC[write.__name__] = write
    return write


def phrase(names, chords, tune=''):
    return [chords[name] for name in names.split()], tune


def perform(score, bar, *movements):
    """Who plays is an instrument, which takes the phrase's tune in the middle of the room, or (instrument, level, side,
    notes, octaves up) for what goes along with it."""
    at, heard, figures = 0, Counter(), []
    for beat, sections in movements:
        score.movement(at, beat)
        at = 0
        for figure, (chords, tune), swell, *players in sections:
            score.figure(at, chords, bar, figure)
            if swell:
                score.chords(strings, at, chords, bar, swell)
            for player in players:
                instrument, level, side, notes, *octaves = (
                    player if isinstance(player, tuple) else (player, LEADS[player], 0, tune)
                )
                score.melody(instrument, at, notes, level, side, instrument is ocarina, *octaves)
            if players and tune:
                bars = [notes.strip() for notes in tune.split('|')]
                heard.update(tuple(bars[i : i + 4]) for i in range(len(bars) - 3))
            figures += [id(figure)] * len(chords)
            at += len(chords) * bar
    score.movement(at, 1)
    assert max(heard.values()) <= 4, 'four bars come too often'
    assert all(len(set(figures[i : i + 17])) > 1 for i in range(len(figures) - 16)), 'a figure goes on for too long'


def bare(score, chords, seconds=60):
    """Bass, water and strings, then a rest, so that the tune is missed."""
    length = seconds / len(chords)
    for i, chord in enumerate(chords):
        notes = chord.split()
        score.note(bass, i * length, notes[0], 0.3)
        for side, note in zip((-0.7, 0.7), notes[1:3]):
            score.note(strings, i * length, note, 0.15, side, length + 1.5)
        for _ in range(3):
            score.note(
                drop,
                (i + score.random.uniform(0.2, 0.95)) * length,
                float(score.random.choice((520, 620, 740, 880))),
                0.12,
                score.random.uniform(-0.8, 0.8),
            )
    return score.finished(rest=15)


@piece
def Morning_Ferry():
    """The camp by day: a boat song in six-eight, F major, which looks across to B flat."""
    keys = dict(F='F2 C3 A3 C4 F4', Am='A2 E3 G3 C4 E4', Bb='Bb2 F3 A3 D4 F4', C='C3 G3 Bb3 C4 E4')
    keys |= dict(Dm='D3 A3 C4 F4 A4', Gm='G2 D3 Bb3 D4 F4', Eb='Eb3 Bb3 Eb4 G4 Bb4', Cm='C3 G3 Eb4 G4 C5')
    opening = 'C5:2 A4 F4:3 | E4:2 G4 C5:3 | D5:2 F5 D5:2 C5 | C5:4 -:2 | A4:2 C5 F5:2 G5 | '
    song = phrase('F Am Bb C Dm Am Bb C', keys, opening + 'E5:3 C5:3 | D5:2 C5 Bb4:2 A4 | G4:4 -:2')
    close = phrase('F Am Bb C Dm Bb C F', keys, opening + 'F5:3 D5:3 | E5:2 D5 C5:2 G4 | A4:5 -')
    reply = phrase(
        'Dm Gm C F Bb Gm C C',
        keys,
        'F4:4 E4 F4 | D4:5 - | E4:3 G4:3 | A4:5 - | D5:4 C5 D5 | Bb4:3 G4:3 | C5:3 Bb4:3 | G4:5 -',
    )
    oars = phrase(
        'Bb C Am Dm Gm C F F',
        keys,
        'D5:3 F5:3 | E5:3 C5:3 | C5:3 E5:3 | D5:3 A4:3 | Bb4:3 D5:3 | C5:3 G4:3 | A4:6 | -:6',
    )
    shore = phrase(
        'Bb Bb Eb Bb Gm Cm F F',
        keys,
        'F4:2 Bb4 D5:3 | C5:2 Bb4 F4:3 | G4:2 Bb4 Eb5:3 | D5:5 - | '
        'D5:2 C5 Bb4:2 G4 | C5:2 Eb5 G5:3 | F5:3 C5:3 | A4:5 -',
    )
    landing = phrase(
        'Eb Bb Cm Gm Eb F Bb Bb',
        keys,
        'G5:3 Eb5:3 | F5:2 D5 Bb4:3 | Eb5:2 D5 C5:3 | D5:5 - | '
        'Eb5:2 D5 C5:2 Bb4 | A4:2 C5 F5:3 | D5:2 C5 Bb4:3 | Bb4:5 -',
    )
    reeds = phrase(
        'Gm Dm Eb Bb Cm Gm F F',
        keys,
        'D5:3 G4:3 | F4:3 A4:3 | G4:3 Bb4:3 | D5:6 | Eb5:3 C5:3 | D5:3 Bb4:3 | C5:6 | A4:5 -',
    )
    begin, alone, across = phrase('F Bb F C', keys), phrase('F Bb F C Dm Bb F C', keys), phrase('Bb Eb Bb F', keys)
    above = celesta, 0.12, 0.5, '-:24 | A5:3 C6:3 | D6:3 A5:3 | G5:3 E5:3 | F5:5 -'
    water = drop, 0.08, 0.8, '-:7 F5:2 A5 -:6 D5:3 G5 -:11 E5:2 A5 -:5 F5'
    rocks = (kalimba, 0.19, -0.6, '1 3 4 2 4 3'), (bass, 0.28, 0, '0'), (harp, 0.16, 0.6, '- 1')
    rows = (harp, 0.17, 0.6, '1 2 3 4 3 2'), (bass, 0.27, 0, '0'), (kalimba, 0.14, -0.7, '- - 4 - - 3')
    hops = (pizzicato, 0.18, -0.6, '1 - 3 2 - 3'), (bass, 0.26, 0, '0 1'), (harp, 0.13, 0.7, '- - 4 - 3 -')
    drifts = (harp, 0.2, 0.5, '1 - 2 - 4 -'), (kalimba, 0.14, -0.7, '- 3 - 4 - 2'), (bass, 0.28, 0, '0')
    score = Score(0.34)
    perform(
        score,
        6,
        (
            0.34,
            [
                (rocks, begin, 0),
                (rocks, song, 0, celesta),
                (rows, close, 0.07, celesta),
                (drifts, reply, 0.1, ocarina),
                (hops, alone, 0.08, water),
                (rocks, song, 0.06, harp),
                (rows, close, 0.09, ocarina, above),
                (drifts, oars, 0.11, celesta),
                (hops, reply, 0.08, harp),
                (rows, oars, 0.11, ocarina),
                (drifts, alone, 0.12),
            ],
        ),
        (
            0.41,
            [
                (drifts, across, 0.1),
                (hops, shore, 0.06, marimba),
                (rows, landing, 0.08, marimba),
                (drifts, reeds, 0.11, ocarina),
                (rocks, shore, 0.07, kalimba),
                (hops, landing, 0.09, harp),
                (drifts, across, 0.12, water),
                (rows, reeds, 0.1, celesta),
                (rocks, shore, 0.08, ocarina),
                (rows, landing, 0.1, marimba),
            ],
        ),
    )
    return bare(score, phrase('Bb F Gm Dm Bb F C F', keys)[0])


@piece
def Paper_Lanterns():
    """The camp at dusk: felt and strings, slow, D minor that comes home to F, and a darker street in G minor."""
    keys = dict(Dm='D3 A3 D4 F4', Bb='Bb2 F3 D4 F4', F='F2 C3 A3 C4', C='C3 G3 C4 E4', Gm='G2 D3 Bb3 F4')
    keys |= dict(Am='A2 E3 C4 E4', Bb9='Bb2 F3 C4 D4', Eb='Eb3 Bb3 D4 G4', Cm='C3 G3 Eb4 G4')
    tune = 'A4:3 F4 | D5:2 C5 A4 | C5:3 A4 | G4:4 | A4:3 F4 | D5:2 F5 D5 | C5:4 | -:4'
    tune = phrase('Dm Bb F C Dm Bb9 F C', keys, tune)
    close = 'A4:3 F4 | D5:2 C5 A4 | C5:3 A4 | G4:4 | Bb4:2 A4 G4 | E4:2 G4 A4 | F4:4 | -:4'
    close = phrase('Dm Bb F C Gm Am Bb9 F', keys, close)
    high = 'D5:2 F5:2 | E5:3 C5 | C5:2 E5:2 | D5:4 | Bb4:2 D5:2 | C5:3 E4 | F4:4 | -:4'
    high = phrase('Bb C Am Dm Gm C F F', keys, high)
    street = 'D5:3 Bb4 | C5:2 A4:2 | Bb4:2 G4:2 | F4:4 | Eb5:2 D5 C5 | D5:2 Bb4:2 | A4:2 C5:2 | D5:4'
    street = phrase('Gm F Eb Bb Cm Gm F Dm', keys, street)
    door = 'G4:2 Bb4:2 | C5:3 A4 | F5:2 D5:2 | Bb4:4 | C5:2 Eb5:2 | C5:2 A4:2 | Bb4:4 | -:4'
    door = phrase('Eb F Dm Gm Cm F Bb Bb', keys, door)
    moths = 'Bb4:4 | D5:4 | Eb5:2 C5:2 | D5:4 | G5:2 Eb5:2 | F5:2 C5:2 | D5:4 | -:4'
    moths = phrase('Eb Bb Cm Gm Eb F Gm Gm', keys, moths)
    lights = bell, 0.1, 0.6, '-:2 A5:4 F5:4 C6:4 G5:4 F5:4 D6:4 A5:4'
    begin, alone = phrase('Dm Bb', keys), phrase('Dm Bb F C Dm Bb9 F C', keys)
    hands = ((piano, 0.17, -0.5, '0 1 2 3'),)
    strums = (harp, 0.18, 0.6, '0 2 1 3'), (piano, 0.1, -0.6, '- - - 2')
    sways = (piano, 0.17, -0.5, '0 - 3 2'), (harp, 0.14, 0.7, '- 1 - -')
    flickers = (harp, 0.17, -0.6, '0 - 1 - 2 - 3 -'), (celesta, 0.06, 0.7, '- - - - - 3 - 2')
    score = Score(0.86)
    perform(
        score,
        4,
        (
            0.86,
            [
                (hands, begin, 0),
                (hands, tune, 0, piano),
                (sways, close, 0.09, piano),
                (strums, high, 0.11, ocarina),
                (hands, alone, 0.12, lights),
                (flickers, tune, 0.08, harp),
                (sways, close, 0.11, piano, (celesta, 0.1, 0.5, '-:12 D5:2 E5:2 -:12 F5:2 A5:2')),
                (strums, high, 0.12, celesta),
            ],
        ),
        (
            0.92,
            [
                (flickers, street, 0.08, ocarina),
                (strums, door, 0.1, ocarina),
                (sways, moths, 0.11, harp),
                (hands, street, 0.09, celesta),
                (flickers, door, 0.11, piano),
                (strums, moths, 0.12, piano, lights),
            ],
        ),
    )
    return bare(score, phrase('Bb9 F Gm Dm Bb9 C Dm F', keys)[0])


@piece
def Out_on_the_Fen():
    """Levels: plucked strings on tiptoe and a wooden tune in C, curious but in no hurry; then the reeds close in D
    minor."""
    keys = dict(C='C3 G3 C4 E4', F='F2 C3 A3 C4', G='G2 D3 B3 D4', Am='A2 E3 A3 C4', Dm='D3 A3 D4 F4')
    keys |= dict(Bb='Bb2 F3 Bb3 D4', Gm='G2 D3 Bb3 D4')
    opening = 'G4:2 C5 D5 E5:2 D5 C5 | A4:3 C5 A4:4 | G4:2 C5 D5 E5:2 G5:2 | D5:6 -:2 | E5:2 D5 C5 A4:2 C5:2 | '
    tune = phrase('C F C G Am F Dm G', keys, opening + 'A4:3 C5 D5:4 | F5:2 E5 D5 C5:2 A4:2 | G4:6 -:2')
    close = phrase('C F C G Am F G C', keys, opening + 'A4:3 C5 F5:4 | D5:2 E5 D5 B4:2 G4:2 | C5:6 -:2')
    high = phrase(
        'F C F C Dm Am F G',
        keys,
        'A4:4 C5:2 F5:2 | E5:6 -:2 | A4:4 C5:2 D5:2 | C5:6 -:2 | D5:4 F5:2 E5:2 | C5:4 A4:4 | '
        'A4:2 C5:2 D5:2 F5:2 | D5:6 -:2',
    )
    thicket = phrase(
        'Dm C Bb Am Dm C Gm Am',
        keys,
        'D5:3 E5 F5:2 D5:2 | E5:2 C5:2 G4:4 | F4:2 Bb4:2 D5:2 C5 Bb4 | A4:6 -:2 | A4:3 D5 F5:2 A5:2 | '
        'G5:2 E5:2 C5:4 | Bb4:2 D5:2 G5:2 F5 D5 | E5:6 -:2',
    )
    clearing = phrase(
        'F C Dm Am Bb C Dm Dm',
        keys,
        'C5:2 F5:2 A5:3 G5 | G5:2 E5:2 C5:4 | F5:3 E5 D5:2 A4:2 | C5:6 -:2 | D5:2 F5:2 Bb4:2 D5:2 | '
        'E5:2 G5:2 E5:2 C5:2 | D5:3 E5 D5:4 | -:8',
    )
    mist = phrase(
        'Bb F C Dm Bb F Gm Am',
        keys,
        'F5:4 D5:4 | C5:6 -:2 | E5:4 G5:4 | F5:6 -:2 | D5:4 F5:4 | A4:4 C5:4 | Bb4:4 D5:4 | C5:6 -:2',
    )
    begin, alone, dusk = phrase('C F C G', keys), phrase('C F C G Am F C G', keys), phrase('Dm Bb Dm Am', keys)
    reeds = '-:4 E5 G5 -:2 | -:8 | -:4 G5 E5 -:2 | -:16 | -:4 A4 C5 -:2 | -:4 G4 E5 -:2 | -:4 D5 B4 G4 -'
    reeds = kalimba, 0.17, 0.6, reeds
    tiptoes = (pizzicato, 0.2, -0.6, '0 - 2 3 1 - 3 2'), (bass, 0.24, 0, '0'), (brush, 0.05, 0.7, '0 - 1 - 0 - - 1')
    wades = (harp, 0.17, 0.6, '0 - 1 2 - 3 2 -'), (bass, 0.24, 0, '0 1'), (pizzicato, 0.12, -0.7, '- - - - 3 - - 2')
    skips = (kalimba, 0.15, -0.6, '- 2 3 - - 3 2 1'), (pizzicato, 0.2, 0.6, '0 - - - 1 - - -'), (bass, 0.2, 0, '0')
    glides = (harp, 0.18, -0.6, '0 1 2 3'), (celesta, 0.06, 0.7, '- - - - - - 3 2'), (bass, 0.24, 0, '0')
    score = Score(0.315)
    perform(
        score,
        8,
        (
            0.315,
            [
                (tiptoes, begin, 0),
                (tiptoes, tune, 0, marimba),
                (wades, close, 0.04, marimba),
                (glides, high, 0.09, ocarina),
                (skips, alone, 0.09, reeds),
                (tiptoes, tune, 0.05, kalimba),
                (wades, close, 0.07, harp, (celesta, 0.07, 0.6, close[1], 1)),
                (glides, high, 0.1, celesta),
            ],
        ),
        (
            0.34,
            [
                (skips, dusk, 0.08),
                (wades, thicket, 0.06, harp),
                (skips, clearing, 0.08, harp),
                (glides, mist, 0.11, ocarina),
                (tiptoes, thicket, 0.07, ocarina),
                (wades, clearing, 0.09, kalimba),
                (glides, dusk, 0.1),
                (skips, mist, 0.1, celesta),
                (tiptoes, thicket, 0.06, marimba),
                (wades, clearing, 0.09, harp),
            ],
        ),
    )
    return bare(score, phrase('F C Dm Am F C G C', keys)[0])


@piece
def Stepping_Stones():
    """Levels: a kalimba hops from stone to stone in F, a marimba follows, and the other bank is in C."""
    keys = dict(F='F2 C3 A3 C4', Dm='D3 A3 D4 F4', Bb='Bb2 F3 Bb3 D4', C='C3 G3 C4 E4', Gm='G2 D3 Bb3 D4')
    keys |= dict(Am='A2 E3 A3 C4', G='G2 D3 B3 D4', Em='E3 B3 E4 G4')
    opening = (
        'A4:3 C5 D5:2 C5:2 | A4:4 F4:2 A4:2 | D5:3 F5 D5:2 Bb4:2 | C5:6 -:2 | ' 'D5:3 G5 F5:2 D5:2 | C5:4 A4:2 C5:2 | '
    )
    tune = phrase('F Dm Bb F Gm Am Bb C', keys, opening + 'Bb4:2 D5 C5 Bb4:2 A4:2 | G4:6 -:2')
    close = phrase('F Dm Bb F Gm Am C F', keys, opening + 'E5:2 D5 C5 G4:2 A4:2 | F4:6 -:2')
    high = phrase(
        'Dm Am Bb F Gm Dm Bb C',
        keys,
        'F5:4 D5:4 | E5:4 C5:4 | D5:4 F5:2 D5:2 | C5:6 -:2 | Bb4:4 D5:4 | A4:4 D5:4 | F5:2 D5:2 C5:2 Bb4:2 | C5:6 -:2',
    )
    bank = phrase(
        'C G Am F C Em F G',
        keys,
        'E5:3 D5 C5:2 G4:2 | B4:2 D5:2 G4:4 | C5:3 B4 A4:2 E4:2 | F4:2 A4:2 C5:4 | E5:3 F5 G5:2 E5:2 | '
        'B4:2 E5:2 G4:4 | A4:2 C5:2 F5:2 E5:2 | D5:6 -:2',
    )
    willow = phrase(
        'Am Em F C Dm G C C',
        keys,
        'C5:4 E5:4 | B4:4 G4:4 | A4:2 C5:2 F5:2 A5:2 | G5:6 -:2 | F5:3 E5 D5:2 A4:2 | B4:2 D5:2 G5:2 F5:2 | '
        'E5:3 D5 C5:4 | -:8',
    )
    shade = phrase(
        'F C F G Dm Am Dm G',
        keys,
        'A5:4 F5:4 | G5:6 -:2 | F5:4 C5:4 | D5:6 -:2 | F5:4 A4:4 | E5:4 C5:4 | D5:4 F5:4 | D5:6 -:2',
    )
    begin, alone, over = phrase('F Bb F C', keys), phrase('F Bb F C F Bb C F', keys), phrase('C F C G', keys)
    water = drop, 0.08, 0.8, '-:6 A5 C6 -:8 | -:5 F5 A5 -:9 | -:6 D6 A5 -:8 | -:5 G5 C6 -:9'
    hops = (kalimba, 0.17, -0.6, '0 2 - 3 1 - 2 3'), (bass, 0.25, 0, '0'), (pizzicato, 0.17, 0.6, '- 1')
    leaps = (pizzicato, 0.19, 0.6, '0 - 3 - 1 2 - 3'), (bass, 0.25, 0, '0'), (kalimba, 0.12, -0.7, '- 2 - - - - 3 -')
    floats = (harp, 0.18, -0.6, '0 1 2 3 2 1 2 3'), (bass, 0.22, 0, '0'), (celesta, 0.05, 0.7, '- - - 3')
    rests = (harp, 0.19, 0.6, '0 - 2 -'), (kalimba, 0.15, -0.6, '- - - 3 - 2 - 1'), (bass, 0.24, 0, '0')
    score = Score(0.29)
    perform(
        score,
        8,
        (
            0.29,
            [
                (hops, begin, 0),
                (hops, tune, 0, marimba),
                (leaps, close, 0.05, marimba),
                (floats, high, 0.09, ocarina),
                (rests, alone, 0.1, water),
                (hops, tune, 0.06, harp),
                (leaps, close, 0.08, ocarina, (celesta, 0.07, 0.6, close[1], 1)),
                (floats, high, 0.1, celesta),
                (hops, alone, 0.1, water),
            ],
        ),
        (
            0.33,
            [
                (rests, over, 0.09),
                (leaps, bank, 0.06, kalimba),
                (floats, willow, 0.08, kalimba),
                (rests, shade, 0.11, ocarina),
                (hops, bank, 0.07, celesta),
                (leaps, willow, 0.09, harp),
                (rests, over, 0.12, water),
                (floats, shade, 0.1, harp),
                (hops, bank, 0.07, ocarina),
                (leaps, willow, 0.09, marimba),
            ],
        ),
    )
    return bare(score, phrase('F C Dm Bb F Am Bb F', keys)[0])


@piece
def Above_the_Clouds():
    """The world map: a slow waltz on a harp in B flat; higher up it is F."""
    keys = dict(Bb='Bb2 F3 Bb3 D4 F4', Eb='Eb3 Bb3 D4 G4 Bb4', F='F2 C3 A3 C4 F4', Gm='G2 D3 Bb3 D4 F4')
    keys |= dict(Dm='D3 A3 C4 F4 A4', Cm='C3 G3 Bb3 Eb4 G4', C='C3 G3 Bb3 E4 G4', Am='A2 E3 A3 C4 E4')
    tune = 'F4:2 Bb4 | C5:2 A4 | D5:2 Bb4 | A4:3 | G4:2 Bb4 | D5:2 F5 | Eb5:2 C5 | C5:3'
    tune = phrase('Bb F Gm Dm Eb Bb Cm F', keys, tune)
    close = 'F4:2 Bb4 | C5:2 A4 | D5:2 F5 | A5:3 | G5:2 Eb5 | C5:2 A4 | Bb4:3 | -:3'
    close = phrase('Bb F Gm Dm Eb F Bb Bb', keys, close)
    high = 'D5:3 | E5:2 G5 | F5:2 D5 | C5:3 | Bb4:2 G4 | A4:2 F4 | G4:2 Eb5 | C5:3'
    high = phrase('Gm C Bb F Eb Dm Cm F', keys, high)
    swift = 'A4 C5 F5 | D5:3 | Bb4 D5 F5 | E5:3 | A5:2 F5 | E5:2 C5 | D5:2 Bb4 | G4:3'
    swift = phrase('F Dm Bb C F Am Gm C', keys, swift)
    nest = 'D5:2 F5 | G5:2 E5 | C5:2 E5 | F5:3 | D5 Bb4 G4 | C5:2 E4 | F4:3 | -:3'
    nest = phrase('Bb C Am Dm Gm C F F', keys, nest)
    far = 'F5:3 | E5:2 C5 | D5:3 | C5:2 A4 | Bb4:3 | A4:2 D5 | E5:3 | G4:3'
    far = phrase('Dm Am Bb F Gm Dm C C', keys, far)
    begin, alone, up = phrase('Bb Eb Bb F', keys), phrase('Bb Eb Bb F Gm Eb Bb F', keys), phrase('F Bb F C', keys)
    birds = celesta, 0.11, 0.6, '-:9 F5 A5 C6 | -:9 D5 F5 Bb5'
    wings = (harp, 0.17, -0.5, '0 1 2 3 4 3'), (bass, 0.24, 0, '0')
    waltz = (bass, 0.25, 0, '0'), (harp, 0.17, 0.6, '- 2 3'), (piano, 0.13, -0.6, '- 1 2')
    kites = (kalimba, 0.14, -0.7, '- 4 3 - 2 3'), (harp, 0.19, 0.5, '0 - 2'), (bass, 0.22, 0, '0')
    falls = (piano, 0.16, -0.5, '0 4 3 2 1 2'), (celesta, 0.05, 0.7, '- - 4'), (bass, 0.22, 0, '0')
    score = Score(0.62)
    perform(
        score,
        3,
        (
            0.62,
            [
                (wings, begin, 0),
                (wings, tune, 0.08, ocarina),
                (waltz, close, 0.09, ocarina),
                (kites, high, 0.11, celesta),
                (falls, alone, 0.13, birds),
                (wings, tune, 0.1, piano),
                (waltz, close, 0.11, ocarina, birds),
                (falls, high, 0.11, harp),
                (kites, alone, 0.13),
                (waltz, tune, 0.1, celesta),
                (wings, close, 0.11, piano),
            ],
        ),
        (
            0.7,
            [
                (kites, up, 0.1),
                (falls, swift, 0.08, harp),
                (waltz, nest, 0.1, harp),
                (wings, far, 0.12, ocarina),
                (kites, swift, 0.09, celesta),
                (falls, nest, 0.11, kalimba),
                (waltz, far, 0.12, piano, birds),
                (wings, swift, 0.1, ocarina),
                (kites, nest, 0.11, celesta),
                (falls, up, 0.13, birds),
                (wings, far, 0.12, harp),
                (waltz, swift, 0.1, piano),
                (falls, nest, 0.11, ocarina),
            ],
        ),
    )
    return bare(score, phrase('Eb Bb Cm Gm Eb Bb F Bb', keys)[0])


def grunt(note):
    """Somebody small who carries something heavy."""
    return voice((hz(note), hz(note) * 0.84), ('u', 'o'), 0.13, 0.5, 5)


@piece
def On_Tiptoe():
    """Levels with zomblins: D minor on tiptoe, low strings that are plucked, and grumbling off the beat."""
    keys = dict(Dm='D3 A3 D4 F4', Gm='G2 D3 Bb3 D4', Bb='Bb2 F3 Bb3 D4', C='C3 G3 C4 E4', F='F2 C3 A3 C4')
    keys |= dict(Am='A2 E3 A3 C4', Eb='Eb3 Bb3 Eb4 G4', Cm='C3 G3 C4 Eb4')
    opening = 'D4 - F4 - A4 - F4 - | G4 F4 E4:2 D4:2 -:2 | G4 - Bb4 - D5 - Bb4 - | A4:2 F4:2 D4:2 -:2 | '
    sneak = 'F4 - Bb4 - D5:2 C5 Bb4 | C5 - G4 - E4:2 -:2 | F4 E4 D4 F4 A4:2 F4:2 | E4:4 -:4'
    sneak = phrase('Dm Dm Gm Dm Bb C Dm Am', keys, opening + sneak)
    hide = 'F4 - Bb4 - D5:2 F5:2 | E5:2 C5:2 G4:2 -:2 | A4 G4 F4 E4 D4:2 -:2 | D4:2 -:6'
    hide = phrase('Dm Dm Gm Dm Bb C Dm Dm', keys, opening + hide)
    peep = phrase(
        'F C Gm Dm Bb F Gm Am',
        keys,
        'A4:3 C5 F4:2 -:2 | G4:3 C5 E4:2 -:2 | Bb4:3 D5 G4:2 -:2 | A4:4 -:4 | D5 - D5 - Bb4 F4 -:2 | '
        'C5 - C5 - A4 F4 -:2 | Bb4 A4 G4 Bb4 D5:2 -:2 | C5:2 E5:2 A4:2 -:2',
    )
    sack = phrase(
        'Gm Dm Eb Bb Cm Gm F Dm',
        keys,
        'G4:2 Bb4 A4 G4:2 D4:2 | F4 - A4 - D5:2 -:2 | G4:2 Bb4 G4 Eb5:2 D5:2 | D5:2 Bb4:2 F4:2 -:2 | '
        'Eb5 D5 C5 G4 C5:2 -:2 | D5 C5 Bb4 G4 Bb4:2 -:2 | A4:2 C5:2 F4:2 A4:2 | D5:4 -:4',
    )
    stumble = phrase(
        'Eb F Gm Cm Eb F Gm Gm',
        keys,
        'Bb4:3 G4 Eb4:2 -:2 | C5:3 A4 F4:2 -:2 | D5:3 Bb4 G4:2 -:2 | Eb5:2 C5:2 G4:2 -:2 | G4 - Bb4 - Eb5:2 G5:2 | '
        'F5:2 C5:2 A4:2 C5:2 | Bb4 A4 G4 A4 G4:2 -:2 | G4:2 -:6',
    )
    yawn = phrase(
        'Cm Gm F Bb Cm Gm Dm Dm',
        keys,
        'C5:4 Eb5:4 | D5:4 Bb4:4 | C5:4 A4:4 | F4:6 -:2 | G4:4 C5:4 | Bb4:4 G4:4 | A4:4 F4:4 | D4:6 -:2',
    )
    begin, alone, low = phrase('Dm Dm Gm Am', keys), phrase('Dm Gm Dm Am Bb C Dm Am', keys), phrase('Gm Cm Gm Dm', keys)
    toes = (pizzicato, 0.26, -0.5, '0 - - 1 - - 0 -'), (pizzicato, 0.13, 0.7, '- - 3 - - 2 - -'), (bass, 0.2, 0, '0')
    mutters = toes[:2] + ((grunt, 0.2, 0.6, '- - - - - 0 - -'), (bass, 0.2, 0, '0'))
    creeps = (pizzicato, 0.24, 0.5, '0 - 1 - 2 - 1 -'), (marimba, 0.12, -0.7, '- - - 3'), (bass, 0.2, 0, '0')
    shuffles = (
        (pizzicato, 0.24, -0.5, '0 - 2 1'),
        (brush, 0.06, 0.7, '- 0 - 1 - 0 - 1'),
        (grunt, 0.16, -0.7, '- - - - - - - 0'),
    )
    score = Score(0.29)
    perform(
        score,
        8,
        (
            0.29,
            [
                (mutters, begin, 0),
                (toes, sneak, 0, marimba),
                (creeps, hide, 0.04, marimba),
                (shuffles, peep, 0.05, kalimba),
                (mutters, alone, 0.07),
                (toes, sneak, 0.05, ocarina),
                (creeps, hide, 0.06, harp),
                (shuffles, peep, 0.07, marimba, (celesta, 0.07, 0.6, peep[1], 1)),
                (creeps, alone, 0.08),
            ],
        ),
        (
            0.33,
            [
                (mutters, low, 0.06),
                (creeps, sack, 0.05, ocarina),
                (toes, stumble, 0.06, ocarina),
                (shuffles, yawn, 0.09, harp),
                (mutters, sack, 0.06, kalimba),
                (creeps, stumble, 0.07, marimba),
                (shuffles, low, 0.09),
                (toes, yawn, 0.09, celesta),
                (mutters, sack, 0.07, harp),
                (creeps, stumble, 0.08, kalimba),
            ],
        ),
    )
    return bare(score, phrase('Dm Gm Bb Am Dm Gm C Dm', keys)[0])


@piece
def Last_Grains():
    """The last minute of a challenge: the hourglass ticks in D minor, quick on its feet but never cross."""
    keys = dict(Dm='D3 A3 D4 F4', Bb='Bb2 F3 Bb3 D4', F='F2 C3 A3 C4', C='C3 G3 C4 E4', Am='A2 E3 A3 C4')
    keys |= dict(Gm='G2 D3 Bb3 D4')
    opening = 'D5 A4 D5 E5 F5:2 E5 D5 | D5 Bb4 D5 F5 D5:4 | C5 A4 C5 D5 F5:2 D5 C5 | E5:2 C5:2 G4:4 | '
    tune = 'D5 A4 D5 E5 F5:2 G5 A5 | F5 D5 F5 D5 Bb4:4 | C5:2 D5 C5 A4:2 G4:2 | A4:6 -:2'
    tune = phrase('Dm Bb F C Dm Bb F Am', keys, opening + tune)
    close = 'D5 Bb4 D5 G5 F5:2 D5:2 | E5:2 C5 E5 A4:4 | D5:2 F5 E5 D5:2 A4:2 | D5:6 -:2'
    close = phrase('Dm Bb F C Gm Am Dm Dm', keys, opening + close)
    bells = '-:6 A5:2 | -:6 F5:2 | -:6 C6:2 | -:6 G5:2 | -:6 D6:2 | -:6 F5:2 | -:6 A5:2 | -:4 A5:2 A5:2'
    bells = celesta, 0.09, 0.6, bells
    sand = (bass, 0.23, 0, '0 - - 0 - - 0 -'), (brush, 0.06, 0.7, '0 - 0 - 0 - 0 -')
    runs = ((pizzicato, 0.2, -0.5, '0 2 3 2 1 2 3 2'), *sand)
    hurries = (pizzicato, 0.2, -0.5, '0 3 2 3 1 3 2 3'), (kalimba, 0.1, 0.7, '- - 3 - - - 2 -'), *sand
    score = Score(0.2)
    perform(
        score,
        8,
        (
            0.2,
            [
                (runs, phrase('Dm Dm', keys), 0),
                (runs, tune, 0.05, marimba),
                (hurries, close, 0.07, marimba, bells),
                (runs, tune, 0.09, kalimba, bells),
                (hurries, close, 0.09, marimba, (kalimba, 0.12, -0.6, close[1], 1)),
                (runs, phrase('Dm', keys), 0.08),
            ],
        ),
    )
    return score.finished()
