#pragma once

/// Lets the packaged atlases answer for the sprites that are used before any bundle is managed.
void RegisterAssets();
/// In the developer's panel.
void AddAssetOptions();
