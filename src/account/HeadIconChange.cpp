#include "account/HeadIconChange.h"

#include <algorithm>
#include <tuple>

#include "assets/PrefabDB.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "engine/script/Console.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiSprite.h"
#include "features/eggstorage/EggStorageDialogs.h"
#include "objects/merge/DiscoveryChain.h"
#include "save/records/PlayerRecord.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/ToastMgr.h"
#include "worldmap/DragonBreedLoader.h"
#include "worldmap/book/DragonBookView.h"

namespace {
constexpr Color k_silhouette{0, 0, 0, 0.5f};

/// What the player has discovered since the breeds were loaded.
void UpdateSeen() {
    for (DragonHead& head : DragonBreedLoader::S().HeadList.Items())
        head.isSeen = head.isSeen || DiscoveryChain::IsDiscoveredBreed(head.id);
}

std::string BestOfChosenBreed() {
    std::string breed = DragonBreedLoader::GetChainIDByImg(Game::S().headIcon);
    std::string best = DiscoveryChain::GetMaxDiscoveredVezByChain(breed);
    return best.empty() ? "Dragon_Grass_1_Root" : best;
}
}  // namespace

// ---- A head ----

void HeadIconScrollItem::Describe(Fields<HeadIconScrollItem>& fields) {
    using T = HeadIconScrollItem;
    fields.Require("Sprite", &T::Sprite).Add("lockIcon", &T::lockIcon).Add("Chosen", &T::m_chosen);
    fields.Add("Indicate", &T::Indicate);
    fields.Handler("onClick", &T::onClick).Handler("SwitchTab", &T::SwitchTab);
}

void HeadIconScrollItem::ShowHead(const DragonHead& head, bool isUnlocked, const HeadIconDisplayConf& look) {
    id = head.id;
    iconName = head.img;
    unlocked = isUnlocked;
    Sprite->SetSprite(PrefabDB::GetSpriteFromSpriteReference("Icon/" + iconName));
    Sprite->SetColor(unlocked ? Color() : k_silhouette);
    Show(lockIcon, look.ShowLockSprite && !unlocked);
    Show(m_chosen, iconName == Game::S().headIcon);
    Show(Indicate, look.ShowMergeSprite && DragonBookView::IsMergeable(id));
    GetComponent<UiButton>()->SetUsable(unlocked || !look.ButtonDisabledWhenLocked);
}

void HeadIconScrollItem::onClick() {
    if (!unlocked) return ToastMgr::Toast(ScriptLocalization::Script::HeadIconLocked());
    InLevel_UIEventHandler::SetHeadIcon(iconName);
    ZoSaveLoad::SavePlayerData();
    GetComponentInParent<HeadIconChange>()->ShowHeads();
}
void HeadIconScrollItem::SwitchTab() {
    GetComponentInParent<HeadIconChange>()->Choose(id);
}

// ---- All of them ----

void HeadIconChange::Describe(Fields<HeadIconChange>& fields) {
    using T = HeadIconChange;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("iconPrefab", &T::iconPrefab)
        .Require("container", &T::container)
        .Add("Figure", &T::m_figure);
    fields.Add("ShowMergeInfo", &T::ShowMergeInfo);
}

void HeadIconChange::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    _conf = {.ShowMergeSprite = ShowMergeInfo};
    if (auto locate = definition.As<EggStorageLocateDialogDefinition>()) {
        _conf = locate->Conf;
        onClickAction = locate->onClickAction;
    }
    UpdateSeen();
    ShowHeads();
}

void HeadIconChange::ShowHeads() {
    auto isUnlocked = [&](const DragonHead& head) {
        return _conf.IsUnlock ? _conf.IsUnlock(head) : head.isSeen;
    };
    std::vector<DragonHead> heads = DragonBreedLoader::S().HeadList.Items();
    std::erase_if(heads, [&](const DragonHead& head) {
        return (head.isHidden || _conf.HideLockedIcon) && !isUnlocked(head);
    });
    std::ranges::sort(
        heads, {}, [&](const DragonHead& head) { return std::tuple(!isUnlocked(head), head.sort, head.id); });
    FillRows<HeadIconScrollItem>(container, iconPrefab, heads,
                                 [&](HeadIconScrollItem& item, const DragonHead& head) {
                                     item.ShowHead(head, isUnlocked(head), _conf);
                                 });
    if (m_figure) m_figure->SetSprite(PrefabDB::GetSpriteFromSpriteReference(BestOfChosenBreed()));
}

void HeadIconChange::Choose(const std::string& breed) {
    ConfirmButtonPressed();
    onClickAction ? onClickAction(breed) : DragonBookView::SwitchToTab(breed);
}

void HeadIconChange::Register() {
    RegisterComponent<HeadIconChange>();
    RegisterComponent<HeadIconScrollItem>();
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { saved.m_headIcon = Game::S().headIcon; },
        [](const SaveData_PlayerData& saved) {
            Game::S().headIcon = saved.m_headIcon.empty() ? Game::k_firstHeadIcon : saved.m_headIcon;
        });
    Console::AddValue("face", [] { return Game::S().headIcon; });
}
