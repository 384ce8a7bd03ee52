#include "objects/infobar/InfoBarTool.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "ads/ReRir.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "creatures/Monster.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiToggle.h"
#include "loot/BoardOrbs.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/infobar/MagnetController.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"
#include "ui/BouncingArrow.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

namespace Texts = ScriptLocalization::Script;

namespace {
std::vector<InfoBarTool>& Tools() {
    static auto* tools = new std::vector<InfoBarTool>;
    return *tools;
}

/// Call it when the available tools have changed.
void RefreshStrip() {
    if (Component_ObjectInfoBar::Exists()) Component_ObjectInfoBar::Instance()->Refresh();
}

bool CanBeGathered(DrawnObject& object) {
    return object.Definition->CanDisplayMagNet() && !object.IsOrnament();
}
bool HasFamilyToGather(DrawnObject& object) {
    const MatchObjectDefinition& kind = *object.Definition;
    return !GameSettings::S().HideWormhole && CanBeGathered(object) && !kind.IsEgg &&
           !kind.m_locKey_Chain.empty();
}

// ---- The lock ----

bool CanBeLocked(DrawnObject& object) {
    return Game::InHomeCampArea() && object.RequiresCellPlacement() &&
           !object.HasCategory(CategoryID::CannotLock);
}

Task<> Lock(Ref<DrawnObject> object) {
    GameSettings& settings = GameSettings::S();
    if (settings.TutorialOn && !settings.LockModeTutorialSeen) {
        BouncingArrow::Disable(HelpArrowTypeID::LockMode);
        co_await PopupManager::ShowAsyncThird(ModalDialogDefinition::Create("CannotLockTips"));
        settings.LockModeTutorialSeen = true;
        if (!object) co_return;
    }
    object->SetLockMode(true, false);
    RefreshStrip();
    ToastMgr::Toast(Texts::CannotLock());
}

Task<> Unlock(Ref<DrawnObject> object) {
    auto question =
        Make<ModalDialogDefinition_FocusObj>("", Localization::Get("Misc/Lock_Open"), "CannotLockTips1");
    question->FocalObject = object->PrefabName;
    auto all = std::make_shared<Ref<UiToggle>>();
    question->OnInitCallback = {object, [all](Ref<Node> view) {
                                    *all = view->Find("Chain/UnlockAll")->GetComponent<UiToggle>();
                                    SetChosen(*all, false);
                                }};
    std::optional<bool> answer = co_await PopupManager::ShowAsyncThird(question);
    if (!answer.value_or(false) || !object) co_return;
    object->SetLockMode(false, false);
    RefreshStrip();
    if (*all && (*all)->IsChosen())
        co_await DrawnObject::UnlockAllLockMode();
    else
        ToastMgr::Toast(Format(Texts::UnlockStatusTips1(), object->Definition->Name()));
}

void ToggleLockMode(const Ref<DrawnObject>& object) {
    (object->InLockMode() ? Unlock(object) : Lock(object)).Forget();
}

// ---- Dragons ----

void DragonPowerClicked(const Ref<DrawnObject>& object) {
    auto dialog = ModalGeneric1ButtonDefinition::Create(
        Texts::DragonPower() + ": " + std::to_string(object->Definition->DragonPower),
        Texts::Dialog_DragonPowerInfo_Body());
    dialog->ConfirmButtonLabel = Texts::Button_GotIt();
    dialog->ObscureScreen = false;
    dialog->FocalObject = "Fog_Purple";
    PopupManager::Show(dialog);
}

// ---- Families ----

bool HasChain(DrawnObject& object) {
    return object.Definition->HasChain;
}
void ObjectChainInfoButtonClicked(const Ref<DrawnObject>& object) {
    if (Menu_ItemsDiscovered::Exists())
        Menu_ItemsDiscovered::Instance()->ShowFor(object->Definition, DiscoveryMenuTypeID::ChainInfo);
}

// ---- Bubbles ----

bool IsBubbleWithContents(DrawnObject& object) {
    return object.HasCustomLoot() && object.PrefabName.starts_with("Loot_Orb_");
}

void ToggleOrbConfirmWindows(const Ref<DrawnObject>&) {
    GameSettings::S().ShowOrbInfo = !GameSettings::S().ShowOrbInfo;
}

// ---- Display pieces ----

/// Keeps its looks, but no longer does anything.
void SetObject2Inactivation(const Ref<DrawnObject>& object) {
    auto question = ModalGeneric2ButtonDefinition::CreatePlain(Texts::ChangeItemShow());
    question->ConfirmCallback = {object, [object] {
                                     ReRir::ShowRewardVideoWithPopup(
                                         Localization::Get("Ads/Ads_ItemShow"), "setObject2Inactivation",
                                         {object, [object] { object->SetInactivation(); }},
                                         {.modalName = "ModalDialogGeneric2ButtonWithoutColor"});
                                 }};
    PopupManager::Show(question);
}
}  // namespace

void InfoBarTool::Add(InfoBarTool tool) {
    if (!Find(tool.name)) Tools().push_back(std::move(tool));
}
const InfoBarTool* InfoBarTool::Find(std::string_view name) {
    auto tool = std::ranges::find(Tools(), name, &InfoBarTool::name);
    return tool == Tools().end() ? nullptr : &*tool;
}

void RegisterInfoBarTools() {
    InfoBarTool::Add({"Gather", &CanBeGathered, [](const Ref<DrawnObject>& object) {
                          MagnetController::Start(object, false).Forget();
                      }});
    InfoBarTool::Add({"GatherFamily", &HasFamilyToGather, [](const Ref<DrawnObject>& object) {
                          if (GameSettings::S().TutorialOn) GameSettings::S().WormholeSeen = true;
                          MagnetController::Start(object, true).Forget();
                      }});
    InfoBarTool::Add({"Lock", &CanBeLocked, &ToggleLockMode, [](DrawnObject& object) {
                          return Localization::Get(object.InLockMode() ? "Misc/Tool_Unlock"
                                                                       : "Misc/Tool_Lock");
                      }});
    InfoBarTool::Add({"Growth", &HasChain, &ObjectChainInfoButtonClicked});
    InfoBarTool::Add({"Power", [](DrawnObject& object) { return bool(object.AsMonster()); },
                      &DragonPowerClicked,
                      [](DrawnObject& object) { return std::to_string(object.Definition->DragonPower); }});
    InfoBarTool::Add(
        {"OpenAllOrbs",
         [](DrawnObject& object) { return Game::InAnEventArea() && IsBubbleWithContents(object); },
         [](const Ref<DrawnObject>&) { BoardOrbs::DropAllOrbs(Texts::BubbleUI_5()); }});
    InfoBarTool::Add(
        {"OrbInfo", [](DrawnObject& object) { return Game::InAHomeArea() && IsBubbleWithContents(object); },
         &ToggleOrbConfirmWindows,
         [](DrawnObject&) {
             return GameSettings::S().ShowOrbInfo ? Texts::ShowOrbInfoOff() : Texts::ShowOrbInfoOn();
         }});
    InfoBarTool::Add({"Strips", [](DrawnObject&) { return GameSettings::S().EnableExtraBar.Get(); },
                      [](const Ref<DrawnObject>&) {
                          Component_ObjectInfoBar::Instance()->SwitchBetweenShortOrLongBar();
                      }});
    InfoBarTool::Add({"Display",
                      [](DrawnObject& object) {
                          return Game::InHomeCampArea() && object.Definition->CanDisplayInactivation() &&
                                 !object.IsOrnament();
                      },
                      &SetObject2Inactivation});
}

// ---- Their buttons ----

void InfoBarButton::Describe(Fields<InfoBarButton>& fields) {
    fields.Require("tool", &InfoBarButton::m_tool).Add("caption", &InfoBarButton::m_caption);
    fields.Handler<&InfoBarButton::Pressed>();
}
void InfoBarButton::ShowFor(const Ref<DrawnObject>& object) {
    const InfoBarTool* tool = InfoBarTool::Find(m_tool);
    bool isSame = std::exchange(m_object, object) == object;
    Show(GetNode(), object && tool && tool->isOffered(*object));
    if (!GetNode()->IsActiveSelf() || !tool->caption || !m_caption) return;
    std::string caption = tool->caption(*object);
    // A double click that locks a thing doesn't unlock it again.
    if (isSame && caption != m_caption->Text()) UiIntent::Renew(*GetNode());
    SetText(m_caption, caption);
}
void InfoBarButton::Pressed() {
    if (!m_object) return;
    Ref<DrawnObject> object = m_object;
    InfoBarTool::Find(m_tool)->use(object);
    RefreshStrip();
}

// ---- Selling ----

void ObjectInfoBar_SellBtn::Describe(Fields<ObjectInfoBar_SellBtn>& fields) {
    using T = ObjectInfoBar_SellBtn;
    fields.Add<&T::IsNewSellBtn>().Add<&T::SellIcon>().Add<&T::TrashIcon>();
    fields.Add("Price", &T::m_price).Add<&T::Button_Sell_Amount>().Add<&T::Label_SellText>();
    fields.Handler<&T::TrashSellButtonClicked>();
}

void ObjectInfoBar_SellBtn::ShowFor(const Ref<DrawnObject>& object) {
    m_object = object;
    bool inEvent = Game::InAnEventArea();
    isSellBtnOn = object && object->Definition->GetIsSellable(inEvent);
    if (isSellBtnOn) {
        int value = object->SellValue();
        bool isWorthSomething = value >= 1;
        Show(SellIcon, isWorthSomething);
        Show(m_price, isWorthSomething);
        Show(Button_Sell_Amount, isWorthSomething);
        SetText(Label_SellText,
                isWorthSomething ? Localization::Get("Misc/Tool_Sell") : Texts::ActionText_Destroy());
        Show(TrashIcon, !isWorthSomething);
        SetText(Button_Sell_Amount, std::to_string(value));
        if (!isWorthSomething && inEvent && object->Definition->m_preventTrashInEvent) isSellBtnOn = false;
    }
    UpdateBtnState();
}
void ObjectInfoBar_SellBtn::UpdateBtnState() {
    Show(GetNode(), isSellBtnOn && IsNewSellBtn == GameSettings::S().UseNewSellBtn);
}
void ObjectInfoBar_SellBtn::TrashSellButtonClicked() {
    if (m_object) m_object->TrySell(false, false, Component_ObjectInfoBar::IsSaleInDoubt(*GetNode()));
}
