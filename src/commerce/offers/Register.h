#pragma once

void RegisterOffers();
