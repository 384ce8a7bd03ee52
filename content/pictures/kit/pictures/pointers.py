"""Arrows that float over an object; each points at its origin."""
from kit.colours import CORAL, GOLD, GREEN, WHITE
from kit.paper import picture
from kit.parts import pin
from kit.shapes import Oval, Punched, right_of, straight


@picture
def arrow_green(art):
    """Look here."""
    arrow(art, 0, GREEN)


@picture
def arrow_tap(art):
    """Tap once: one ring."""
    ring(art, 46, 20)
    arrow(art, -8, GOLD)


@picture
def arrow_double_tap(art):
    """Tap twice: two rings, two heads."""
    ring(art, 70, 31)
    ring(art, 42, 18)
    arrow(art, -52, CORAL)
    art.sheet(straight((0, -8), (-58, -66), (58, -66)), GOLD, shade=right_of((0, -80), (0, 0)))


def arrow(art, tip, ramp):
    """A thick arrow that points down, folded along its middle."""
    with art.at(0, tip):
        art.sheet(straight((0, 0), (-58, -58), (-26, -58), (-26, -122), (26, -122), (26, -58),
                           (58, -58)), ramp, shade=right_of((0, -130), (0, 9)))
        pin(art, 0, -102, 7)


def ring(art, rx, ry):
    """A ring on the ground, as from a finger."""
    art.flat(Punched(Oval(0, 0, rx, ry), Oval(0, 0, rx - 9, ry - 5)), WHITE, .9)
