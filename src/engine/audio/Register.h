#pragma once

/// Names the component that plays sounds.
void RegisterAudio();
