#pragma once

/// Lets the packaged atlases supply the sprites that are needed before any bundle is managed.
void RegisterAssets();
/// Adds options to the developer's panel.
void AddAssetOptions();
