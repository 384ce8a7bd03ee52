#pragma once

void RegisterEventShop();
