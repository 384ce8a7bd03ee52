#pragma once

union SDL_Event;

/// Reads the window system's events: passes on window notices at once, and keeps input for the next frame.
/// Frames do this themselves; a paused game, which runs none, calls it to learn when to continue.
void ReadWindowEvents();
/// Reads a single event.
void ReadWindowEvent(const SDL_Event& event);
