#include "shop/ShopTab.h"
#include "data/FCConsts.h"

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
        case ShopButtonID::BuildingShop: return FCConsts::STORE_TYPE__BUILD;
        case ShopButtonID::EggShop: return FCConsts::STORE_TYPE__EGG;
        default: return FCConsts::STORE_TYPE__SHOP;
    }
}
void ShopTab::Add(const ShopTab& tab) {
    if (!Find(tab.id)) Tabs().push_back(tab);
}
const ShopTab* ShopTab::Find(ShopButtonID id) {
    auto tab = std::ranges::find(Tabs(), id, &ShopTab::id);
    return tab == Tabs().end() ? nullptr : &*tab;
}
