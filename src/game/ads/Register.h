#pragma once

void RegisterAds();
/// For the developer panel.
void AddAdOptions();
