#pragma once

/// Names the components that follow the player's language.
void RegisterText();
