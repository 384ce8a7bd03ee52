#include "worldmap/book/DragonBookView.h"

#include <utility>

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/platform/MotionSensors.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "fx/motion/GyroReflectionOffsetController.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "shop/ShopMenu.h"
#include "text/ScriptLocalization.h"
#include "ui/Silhouette.h"
#include "worldmap/book/BreedHeads.h"
#include "worldmap/book/DragonBookController.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr float k_scaleOfYounglings = 0.8f;
constexpr float k_sizeOfYoung = 0.75f;  // for eggs and hatchlings, relative to dragons
constexpr float k_photoOfYoung = 1.5f;  // otherwise they would look lost in their photos
constexpr float k_power = 16;           // eggs use this space for their names

/// Tabs and photos use the same card.
std::string OnCardOf(RarityID rarity, const std::string& common, const std::string& others) {
    bool isGold = rarity == RarityID::Premium || rarity == RarityID::Event;
    return isGold ? others + "gold" : rarity == RarityID::Rare ? others + "silver" : common;
}

/// Its head, or if it has none, its egg.
Ptr<Sprite> FaceOf(const DragonBreed& breed) {
    if (const DragonHead* head = DragonBreedLoader::S().HeadMap.Find(breed.id))
        return PrefabDB::GetSpriteFromSpriteReference("Icon/" + head->img);
    return PrefabDB::GetSpriteFromSpriteReference(DragonBook::GetEggPrefab(breed.id));
}

/// Dragons of a higher level are also larger in the album.
float ScaleOf(const MatchObjectDefinition& kind) {
    switch (kind.VisibleLevel) {
        case 2:
        case 8: return k_scaleOfYounglings;
        case 3:
        case 9: return 1;
        case 4:
        case 10: return 1.2f;
        default: return 0.6f;
    }
}
}  // namespace

// ---- A tab ----

void DragonBookTabView::Describe(Fields<DragonBookTabView>& fields) {
    using T = DragonBookTabView;
    fields.Require<&T::toggle>().Add<&T::background>().Add<&T::icon>();
    fields.Add<&T::dpAmount>().Add<&T::itemCount>();
    fields.Add<&T::newBadge>().Add<&T::eventBadge>().Add<&T::mergeIndicator>();
    fields.Handler<&T::OnTap>();
}

void DragonBookTabView::ShowBreed(const DragonBookTab& tab, bool isActive) {
    id = tab.breed.id;
    SetChosen(toggle, isActive);
    toggle->SetEnabled(tab.isDiscovered);
    SetSprite(background, OnCardOf(tab.breed.rarity, "stationery/book_tab_bronze", "stationery/book_tab_"));
    if (icon) icon->SetSprite(FaceOf(tab.breed));
    ShowKnown(icon, tab.isDiscovered);
    SetText(dpAmount, tab.isDiscovered ? std::to_string(tab.DragonPower()) : "");
    SetText(itemCount, tab.isDiscovered && !isActive ? "x" + std::to_string(tab.items.Count()) : "");
    Show(newBadge, tab.isDiscovered && !tab.isSeen);
    Show(eventBadge, tab.breed.rarity == RarityID::Event);
    Show(mergeIndicator, tab.CanMerge());
}

void DragonBookTabView::OnTap(bool isOn) {
    if (!isOn) return;
    Ref<DragonBookView> book = GetComponentInParent<DragonBookView>();
    book->Controller().OnSwitchTab(id);
    book->MoveTabToScrollCenter(id, true);
}

// ---- A dragon or an egg ----

void DragonBookItemView::Describe(Fields<DragonBookItemView>& fields) {
    using T = DragonBookItemView;
    fields.Add<&T::frame>().Add<&T::icon>();
    fields.Add<&T::nameLabel>().Add<&T::levelLabel>();
    fields.Add<&T::dragonPowerLabel>().Add<&T::mergeButtonLabel>();
    fields.Add<&T::mergeButton>().Add<&T::renameContainer>();
    fields.Add<&T::dragonPowerContainer>().Add<&T::FarmingBtn>();
    fields.Add<&T::frameShine>();
    fields.Handler<&T::OnInfo>().Handler<&T::OnMerge>().Handler<&T::OnRename>();
}

void DragonBookItemView::Awake() {
    if (icon) m_iconSize = icon->Size();
    if (nameLabel) m_nameSize = nameLabel->Size();
}

void DragonBookItemView::ShowItem(const DragonBookItem& item, RarityID breedRarity) {
    const MatchObjectDefinition& kind = *item.kind;
    if (id != item.guid) UiIntent::RenewMoved(*GetNode());
    id = item.guid;
    SetSprite(frame, OnCardOf(breedRarity, "stationery/photo", "stationery/photo_"));
    if (icon) {
        icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind.PrefabName));
        float scale = ScaleOf(kind);
        icon->GetNode()->SetLocalScale({scale, scale, 1});
        icon->SetSize(m_iconSize * (scale < k_scaleOfYounglings ? k_photoOfYoung : 1));
    }
    std::string name = item.IsDragon() ? item.Dragon().Name : kind.Name();
    if (nameLabel) nameLabel->SetSize({m_nameSize.x, m_nameSize.y + (item.IsDragon() ? 0 : k_power)});
    SetText(nameLabel, name.empty() ? Texts::TapToSetName() : name);
    SetText(levelLabel, Format(Texts::ObjectLevelLabel_WithNumber(), kind.ItemLevel));
    SetText(dragonPowerLabel, std::to_string(kind.DragonPower));
    SetText(mergeButtonLabel, Format(Texts::Merge35(), item.GroupSize()));
    Show(levelLabel, item.IsDragon());
    Show(renameContainer, item.IsDragon());
    Show(dragonPowerContainer, item.IsDragon());
    Show(mergeButton, item.CanMerge());
    Show(FarmingBtn, item.IsFarming());
    Show(frameShine, false);
    m_rarity = breedRarity;
}

Ref<Node> DragonBookItemView::GetRarityFrameObject() const {
    bool isPrecious =
        m_rarity == RarityID::Premium || m_rarity == RarityID::Event || m_rarity == RarityID::Rare;
    return isPrecious ? frameShine : nullptr;
}

void DragonBookItemView::OnInfo() {
    GetComponentInParent<DragonBookView>()->Controller().OnInfo(id);
}
void DragonBookItemView::OnMerge() {
    GetComponentInParent<DragonBookView>()->Controller().OnMerge(id);
}
void DragonBookItemView::OnRename() {
    GetComponentInParent<DragonBookView>()->Controller().OnRename(id);
}

// ---- The book ----

void DragonBookView::Describe(Fields<DragonBookView>& fields) {
    using T = DragonBookView;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::tabsGrid>().Require<&T::itemsGrid>();
    fields.Add<&T::breedName>().Add<&T::breedText>();
    fields.Add<&T::breedPicture>().Add<&T::discoveriesLabel>();
    fields.Add<&T::dragonPowerLabel>().Add<&T::Merge3Switch>();
    fields.Add<&T::Merge3Toggle>();
    fields.Handler<&T::OnClose>().Handler<&T::OnSwitchMerge3Btn>();
    fields.Handler<&T::ShowTabIndexPanel>();
}

void DragonBookView::Awake() {
    Currencies::S().ShopPips.Add({this, &DragonBookView::UpdateGoods});
    // The breed's entry for the shop comes first.
    itemsGrid->SetComparer([](Ref<Node> a, Ref<Node> b) {
        return a->GetComponent<ShopTicket>() && !b->GetComponent<ShopTicket>();
    });
}

void DragonBookView::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    Show(Merge3Switch, GameSettings::S().PreferDragonMerge5);
    SetChosen(Merge3Toggle, S().ShowMerge3Btn);
    if (!m_controller) m_controller = Make<DragonBookController>(this);
    m_controller->Show();
    if (!S().NextTabName.empty()) SwitchToNextTab(std::exchange(S().NextTabName, {}));
}

void DragonBookView::OnEnable() {
    ++Game::S().NumAndroidBackButtonHandlersShowing;
    GetComponent<GyroReflectionOffsetController>()->EnableGyroscope();
}
void DragonBookView::OnDisable() {
    if (Game::S().NumAndroidBackButtonHandlersShowing > 0) --Game::S().NumAndroidBackButtonHandlersShowing;
    GetComponent<GyroReflectionOffsetController>()->DisableGyroscope();
    Component_NGUI_ModalDialog_ThreeButton::OnDisable();
}
void DragonBookView::Update() {
    if (std::exchange(m_isStale, false)) m_controller->ShowBook(false);
}

void DragonBookView::OnClose() {
    ZoSaveLoad::SavePlayerData();  // together with the switch
    CloseButtonPressed();
}

void DragonBookView::OnSwitchMerge3Btn(bool isOn) {
    S().ShowMerge3Btn = isOn;
    m_controller->Show();
}

void DragonBookView::ShowTabIndexPanel() {
    auto choice = Make<BreedHeadsDefinition>(
        BreedHeadsDefinition::Test{this, &DragonBookView::IsDiscovered},
        +[](std::string breedId) { S().NextTabName = breedId; });
    choice->IsMergeable = {this, &DragonBookView::IsMergeable};
    choice->WhyLocked = ScriptLocalization::Dialogs::DragonBook_EmptyPage1() + "\n" +
                        ScriptLocalization::Dialogs::DragonBook_EmptyPage2();
    PopupManager::Show(choice);
}
bool DragonBookView::IsDiscovered(const std::string& breedId) {
    Ptr<DragonBookTab> tab = m_controller->Book().GetBreed(breedId);
    return tab && tab->isDiscovered;
}
bool DragonBookView::IsMergeable(const std::string& breedId) {
    Ptr<DragonBookTab> tab = m_controller->Book().GetBreed(breedId);
    return tab && tab->CanMerge();
}

void DragonBookView::SwitchToNextTab(const std::string& breedId) {
    m_controller->OnSwitchTab(breedId);
    MoveTabToScrollCenter(breedId, false);
}

void DragonBookView::MoveTabToScrollCenter(const std::string& breedId, bool glides) {
    constexpr float k_strength = 8;
    Ref<UiScrollView> strip = tabsGrid->GetComponentInParent<UiScrollView>();
    const Vector3 before = strip->Content()->LocalPosition();
    for (const Ref<DragonBookTabView>& tab : tabsGrid->GetComponentsInChildren<DragonBookTabView>())
        if (tab->BreedId() == breedId) strip->MoveBy(strip->WayToMiddle(*tab->GetNode()));
    strip->SetAmount(strip->Amount());  // not beyond its ends
    if (!glides) return;
    const Vector3 target = strip->Content()->LocalPosition();
    strip->Content()->SetLocalPosition(before);
    UiSpring::Begin(strip->Content(), target, k_strength);
}

void DragonBookView::ShowTabs(const DragonBook& book, std::string_view activeBreed) {
    FillRows<DragonBookTabView>(tabsGrid, "DragonBook_Tab", book.GetBreeds(),
                                [&](DragonBookTabView& view, const DragonBookTab& tab) {
                                    view.ShowBreed(tab, tab.breed.id == activeBreed);
                                });
}

void DragonBookView::ShowGoods(Ptr<const DragonBookTab> tab) {
    using Shop = Component_NGUI_ShopMenu;
    Shop::Items goods;
    if (const Shop::Items* all =
            tab ? Shop::MenuItemDefinitionsPerTag().Find("book_" + tab->breed.id) : nullptr)
        for (const auto& good : *all)
            if (good->CanShowInShop()) goods.push_back(good);
    ShopItemList = FillRows<ShopTicket>(itemsGrid, "DragonBook_Good", goods,
                                        [](ShopTicket& ticket, const auto& good) { ticket.SetInfo(good); });
}
void DragonBookView::UpdateGoods() {
    for (const Ref<ShopTicket>& ticket : ShopItemList)
        if (ticket) ticket->UpdateInfo();
}

void DragonBookView::ShowPage(Ptr<const DragonBookTab> tab, bool isOther) {
    if (isOther) UiIntent::Renew(*itemsGrid->GetNode());
    const List<DragonBookItem> none;
    auto photos = FillRows<DragonBookItemView>(itemsGrid, "DragonBook_Item", tab ? tab->items : none,
                                               [&](DragonBookItemView& view, const DragonBookItem& item) {
                                                   view.ShowItem(item, tab->breed.rarity);
                                               });
    if (!photos.IsEmpty()) UpdateGyroTextures(*photos.First());
    ShowGoods(tab);
    if (isOther) itemsGrid->GetComponentInParent<UiScrollView>()->ResetPosition();
    ::Show(breedPicture, bool(tab));
    SetText(breedName, tab ? tab->breedName() : Texts::DragonBook_Discoveries());
    SetText(breedText, ScriptLocalization::Dialogs::DragonBook_EmptyPage2());
    if (!tab) return;
    std::string highest = DiscoveryChain::GetMaxDiscoveredVezByChain(tab->breed.id);
    if (highest.empty()) highest = DragonBook::GetEggPrefab(tab->breed.id);
    if (breedPicture) breedPicture->SetSprite(PrefabDB::GetSpriteFromSpriteReference(highest));
    auto kind = MatchObjectDefinition::Find(highest);
    if (!kind) return;
    SetText(breedText, kind->DescriptionShort_Base());
    float size = ScaleOf(*kind) < k_scaleOfYounglings ? k_sizeOfYoung : 1;
    if (breedPicture) breedPicture->GetNode()->SetLocalScale({size, size, 1});
}

/// Makes the first photo shine when the device is tilted.
void DragonBookView::UpdateGyroTextures(const DragonBookItemView& photo) {
    Ref<Node> frame = photo.GetRarityFrameObject();
    if (!frame || !MotionSensors::Get().hasGyroscope) return;
    ::Show(frame, true);
    GetComponent<GyroReflectionOffsetController>()->InitTextures(frame->Children());
}

void DragonBookView::SetStats(int dragonPower, int discoveredKinds) {
    SetText(dragonPowerLabel, std::to_string(dragonPower));
    SetText(discoveriesLabel, std::to_string(discoveredKinds));
}
