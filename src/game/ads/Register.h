#pragma once

void RegisterAds();
/// In the developer's panel.
void AddAdOptions();
