#include "login/HeadIconChange.h"

#include <algorithm>
#include <tuple>

#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "engine/script/Console.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ToastMgr.h"
#include "save/records/PlayerRecord.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/Silhouette.h"
#include "worldmap/DragonBreedLoader.h"

namespace {
/// Adds what the player has discovered since the breeds were loaded.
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
    fields.Require<&T::Sprite>().Add<&T::lockIcon>().Add("Chosen", &T::m_chosen);
    fields.Handler<&T::onClick>();
}

void HeadIconScrollItem::ShowHead(const DragonHead& head) {
    iconName = head.img;
    unlocked = head.isSeen;
    Sprite->SetSprite(PrefabDB::GetSpriteFromSpriteReference("Icon/" + iconName));
    ShowKnown(Sprite, unlocked);
    Show(lockIcon, !unlocked);
    Show(m_chosen, iconName == Game::S().headIcon);
}

void HeadIconScrollItem::onClick() {
    if (!unlocked) return ToastMgr::Toast(ScriptLocalization::Script::HeadIconLocked());
    InLevel_UIEventHandler::SetHeadIcon(iconName);
    ZoSaveLoad::SavePlayerData();
    GetComponentInParent<HeadIconChange>()->ShowHeads();
}

void Component_HeaderSpawn::ShowFigure() {
    DrawnObject::CreateIcon_ForNGUI(BestOfChosenBreed(),
                                    {.container = GetComponent<Component_NGUI_DrawnObjectIcon>()});
}

// ---- All of them ----

void HeadIconChange::Describe(Fields<HeadIconChange>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&HeadIconChange::container>().Add("Figure", &HeadIconChange::m_figure);
}

void HeadIconChange::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    UpdateSeen();
    ShowHeads();
}

void HeadIconChange::ShowHeads() {
    std::vector<DragonHead> heads = DragonBreedLoader::S().HeadList.Items();
    std::erase_if(heads, [](const DragonHead& head) { return head.isHidden && !head.isSeen; });
    std::ranges::sort(heads, {},
                      [](const DragonHead& head) { return std::tuple(!head.isSeen, head.sort, head.id); });
    FillRows<HeadIconScrollItem>(
        container, "HeadIcon_Item", heads,
        [](HeadIconScrollItem& item, const DragonHead& head) { item.ShowHead(head); });
    if (m_figure) m_figure->ShowFigure();
}

void HeadIconChange::Register() {
    RegisterComponent<HeadIconChange>();
    RegisterComponent<HeadIconScrollItem>();
    RegisterComponent<Component_HeaderSpawn>();
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { saved.m_headIcon = Game::S().headIcon; },
        [](const SaveData_PlayerData& saved) {
            Game::S().headIcon = saved.m_headIcon.empty() ? Game::k_firstHeadIcon : saved.m_headIcon;
        });
    Console::AddValue("face", [] { return Game::S().headIcon; });
}
