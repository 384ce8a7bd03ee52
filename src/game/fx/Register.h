#pragma once

/// Registers the components for sounds, music and effects.
void RegisterFx();
/// For the developer panel.
void AddMusicOptions();
