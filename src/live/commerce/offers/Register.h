#pragma once

void RegisterOffers();
/// For the developer panel.
void AddOfferOptions();
