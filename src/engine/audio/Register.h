#pragma once

/// Registers the component that plays sounds.
void RegisterAudio();
