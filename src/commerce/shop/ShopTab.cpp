#include "commerce/shop/ShopTab.h"

#include <algorithm>
#include <vector>

namespace {
std::vector<ShopTab>& Tabs() {
    static auto* tabs = new std::vector<ShopTab>;
    return *tabs;
}
}  // namespace

const char* ShopTab::StoreType(ShopButtonID id) {
    switch (id) {
        case ShopButtonID::BuildingShop: return "build_shop";
        case ShopButtonID::EggShop: return "egg_shop";
        default: return "shop";
    }
}
void ShopTab::Add(const ShopTab& tab) {
    if (!Find(tab.id)) Tabs().push_back(tab);
}
const ShopTab* ShopTab::Find(ShopButtonID id) {
    auto tab = std::ranges::find(Tabs(), id, &ShopTab::id);
    return tab == Tabs().end() ? nullptr : &*tab;
}
