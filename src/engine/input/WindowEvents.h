#pragma once

/// Reads what the window system has to say: tells window notices at once and keeps input for the next frame.
/// The frame does so itself; a paused game, which runs none, calls it to learn that it may go on.
void ReadWindowEvents();
