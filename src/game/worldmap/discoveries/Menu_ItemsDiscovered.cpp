#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

#include <fmt/format.h>

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/MergeCelebration.h"
#include "popups/Component_NGUI_UITransition.h"
#include "save/records/ProgressRecords.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/HUDButtonSpotManager.h"
#include "worldmap/discoveries/HUD_Button_Discovery.h"
#include "worldmap/discoveries/ScrollItem_ItemDiscovered.h"

using enum DiscoveryItemStateID;
using Kind = Ptr<MatchObjectDefinition>;

// ---- Discoveries ----

void Menu_ItemsDiscovered::TryItemDiscovered(Ref<DrawnObject> object) {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || level->m_state != LevelStateID::Playing || !TryItemDiscovered(object->Definition)) return;
    FloatingText::CreateInfoText(
        Format(ScriptLocalization::Script::Info_ObjectDiscovered(), object->Definition->Name()),
        InfoTextColorID::Green, object);
    AudioManager::Play("SFX_JustDiscoveredItem");
    HUDButtonSpotManager::UpdateButtonVisibility();
    // The camp has its own film for its first one.
    if (object->AsMonster() && !Game::InAHomeArea() && Monster::GetTotalDragonsDiscovered() == 1)
        CelebrateFirstDragonInLevel(object).Forget();
}

bool Menu_ItemsDiscovered::TryItemDiscovered(Kind kind) {
    if (!kind->HasChain || kind->m_discoveryState > Undiscovered) return false;
    kind->m_discoveryState = JustDiscoveredAndUnlockable;
    GameEventItemDiscovered::Fire(kind->PrefabName);
    AddToNewDiscoveryList(kind);
    return true;
}

void Menu_ItemsDiscovered::AddToNewDiscoveryList(Kind kind) {
    if (!kind->HasChain)
        return LogError("An object without a chain was discovered: " + kind->PrefabName +
                        ". Is \"Key - Chain\" set in the table of objects?");
    S().NewDiscoveryList.Add(kind);
}

void Menu_ItemsDiscovered::MarkDiscovered(Kind kind) {
    kind->m_discoveryState = Discovered;
    if (!S().NewDiscoveryList.Remove(kind))
        return ReportFault("The New Discovery List doesn't have just-unlocked item it. NO WAY!");
    HUDButtonSpotManager::UpdateButtonVisibility();
}

void Menu_ItemsDiscovered::Register() {
    RegisterComponent<Menu_ItemsDiscovered>();
    RegisterComponent<ScrollItem_ItemDiscovered>();
    RegisterComponent<HUD_Button_Discovery>();
    HUDButtonSpotManager::Add({HUDButtonSharedSpotIDs::Discovery, &HUD_Button_Discovery::WantsToShow,
                               &HUD_Button_Discovery::DiscoveryButtonObj});
    // The state of each kind is saved with the kinds; the list is derived from it.
    SavedParts<SaveData_ObjectDefState>::Add([](SaveData_ObjectDefState&) {},
                                             [](const SaveData_ObjectDefState& saved) {
                                                 S().NewDiscoveryList.Clear();
                                                 auto& kinds = MatchObjectDefinition::S().Definitions;
                                                 for (const std::string& name : saved.m_justDiscoveredItems)
                                                     if (auto* kind = kinds.TryGetValue(name))
                                                         AddToNewDiscoveryList(*kind);
                                             });
}

// ---- The menu ----

void Menu_ItemsDiscovered::Describe(Fields<Menu_ItemsDiscovered>& fields) {
    using T = Menu_ItemsDiscovered;
    fields.Require<&T::m_transitioner>().Require<&T::m_grid>();
    fields.Require<&T::m_scrollView>();
    fields.Add<&T::m_header>().Add<&T::m_labelChain>();
    fields.Handler<&T::CloseAndClear>();
}

void Menu_ItemsDiscovered::ShowFor(Kind kind, DiscoveryMenuTypeID type) {
    if (m_transitioner->IsShowing()) return;
    bool isNew = type == DiscoveryMenuTypeID::Discovery;
    SetText(m_header, Localization::Get(isNew ? "Dialogs/NewDiscovery_Title" : "Dialogs/Discovery_Title"));
    SetText(m_labelChain, kind->ChainName());
    m_transitioner->Show();
    AddAllItems(*kind);
}

void Menu_ItemsDiscovered::AddAllItems(const MatchObjectDefinition& kind) {
    List<Kind> members;
    int size = kind.ChainObj ? kind.ChainObj->ChainSize : 0;
    for (int i = 0; i < size; ++i) {
        Kind member = kind.ChainObj->Chain[size_t(i)];
        if (!member) {
            ReportFault(fmt::format(
                "Encountered a null instance in a DiscoveryChain where we expected to find an item. Chain: "
                "{} thinks it has {} items, but a null item was found at chain.Chain[i] where i={}",
                kind.EnglishChainName, size, i));
            break;
        }
        members.Add(member);
    }
    GridChildren = FillRows<ScrollItem_ItemDiscovered>(m_grid, "NGUI_ItemDiscovered_Scroll_Item", members,
                                                       [&](ScrollItem_ItemDiscovered& card, Kind member) {
                                                           card.SetInfo(member, member == members.Last());
                                                       });
    m_needsLayoutRefresh = true;
    m_itemToFocusOnDuringRefresh = kind.ChainPosition - 1;
}

void Menu_ItemsDiscovered::Update() {
    // Surplus cards are only removed at the end of the frame.
    if (std::exchange(m_needsLayoutRefresh, false) || m_itemToFocusOnDuringRefresh < 0) return;
    int card = std::exchange(m_itemToFocusOnDuringRefresh, -1);
    if (card >= GridChildren.Count()) return;
    m_scrollView->ContentChanged();
    m_scrollView->MoveBy(m_scrollView->WayToMiddle(*GridChildren[card]->GetNode()));
    m_scrollView->SetAmount(m_scrollView->Amount());  // not beyond the row's ends
}

void Menu_ItemsDiscovered::CloseAndClear() {
    m_transitioner->Hide();
}
