#pragma once

/// Names the components that are heard and seen: sounds, music, effects.
void RegisterFx();
/// In the developer's panel.
void AddMusicOptions();
