#pragma once

void RegisterGoldShop();
