#pragma once

void RegisterCommerce();
/// In the developer's panel.
void AddPurchaseOptions();
