#pragma once

void RegisterCommerce();
/// For the developer panel.
void AddPurchaseOptions();
