#pragma once

/// Registers the components that follow the player's language.
void RegisterText();
