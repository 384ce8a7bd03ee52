#pragma once

void RegisterOffers();
/// In the developer's panel.
void AddOfferOptions();
