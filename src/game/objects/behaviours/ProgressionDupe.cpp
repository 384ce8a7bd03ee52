#include "objects/behaviours/ProgressionDupe.h"

#include <fmt/format.h>

#include "board/grid/Board.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/SceneScript.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/ui/Ui.h"
#include "foundation/ITimerService.h"
#include "fx/Flasher.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/Modal_ProgressionDupeOffer.h"
#include "objects/behaviours/ProgressMeterParts.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"

using Dupes = ZoProgressionDupeController;

namespace {
using Case = Ref<DrawnObject>;
using Kind = Ptr<MatchObjectDefinition>;

std::string CaseFor(const MatchObjectDefinition& kind, bool isPurchased) {
    return fmt::format("{}_{}{}x{}", "ProgressionDupe_Case", isPurchased ? "Purchased_" : "",
                       kind.WidthInTiles, kind.HeightInTiles);
}
Shared<TimerData> TimerOf(const Case& glassCase) {
    return ZoServices::GetTimerService().GetTimer(Dupes::GetDupeId(*glassCase));
}
void Report(const char* step, const Case& glassCase) {
    Shared<TimerData> timer = TimerOf(glassCase);
    ZoAnalyticsHelper::SendProgressionDupeEvent(step, MatchObjectDefinition::Find(Dupes::GetLoot(*glassCase)),
                                                0, timer ? timer->RemainingTime : -1, -1);
}

bool ShouldDupe(const DrawnObject& newObject) {
    bool isInEvent = Game::InAnEventArea();
    return newObject.Definition->HasDupeChance(isInEvent) &&
           Globals::Chance(newObject.Definition->GetDupeChance(isInEvent));
}

// ---- A case that is offered ----

void DestroyDupeCase(const Case& glassCase) {
    if (!glassCase || glassCase->IsDying()) return;
    Report("expire", glassCase);
    Globals::CreateFromPrefabAt("ParticleRoot_EarthImpact",
                                {glassCase->Position2D(), glassCase->GetProperZDepth() - 0.5f});
    glassCase->DestroyDrawnObject(DeathReasonID::LifeTimedOut);
}

void AddListener(const Case& glassCase) {
    ITimerService& timers = ZoServices::GetTimerService();
    std::string id = Dupes::GetDupeId(*glassCase);
    if (timers.HasListener(id)) return;
    timers.AddListener(id, {glassCase, [=](std::string, double, double, EnumTimerStatus status) {
                                if (status == EnumTimerStatus::EXPIRED) DestroyDupeCase(glassCase);
                            }});
}

void AttachProgressMeterTimer(const Case& glassCase) {
    Ref<Component_ProgressMeter> meter = glassCase->AttachProgressBar("NGUI_InWorld_TimedownMeter_Dupe");
    auto view = meter ? meter->ProgressBar->GetComponentInChildren<ProgressMeter_TimeDown>(true) : nullptr;
    if (!view) return;
    meter->CallOnUpdate({meter, [=](Ref<UiProgressBar>, Ref<UiLabel>) {
                             Shared<TimerData> timer = TimerOf(glassCase);
                             view->m_duration = timer ? float(timer->Duration) : 0;
                             view->m_secondsLeft = timer ? float(timer->RemainingTime) : 0;
                         }});
}

bool OnProgressionDupeCaseCreation(Case glassCase, CallDetails) {
    if (glassCase->IsOnlyARecord) return false;
    AudioManager::PlayAt("SFX_DupeAppears", glassCase->GetNode());
    Shared<TimerData> timer = TimerOf(glassCase);
    std::string id = Dupes::GetDupeId(*glassCase);
    if (timer && timer->Status == EnumTimerStatus::EXPIRED) {
        if (!ShopSaveManager::Has(ShopSaveManager::S().PurchasedProgressionDupes, id)) {
            DestroyDupeCase(glassCase);
            ZoServices::GetTimerService().StopTimer(id);
        }
        return true;
    }
    if (timer && timer->Status != EnumTimerStatus::STARTED) return true;
    if (!timer) {
        int seconds = Game::InAHomeArea() ? FablecrestAppConfig::PROGRESSION_HOME_DUPE_DURATION()
                                          : FablecrestAppConfig::PROGRESSION_EVENT_DUPE_DURATION();
        ZoServices::GetTimerService().AddTimer(Make<TimerData>(id, DateTime::UtcNow(), seconds), true);
    }
    AddListener(glassCase);
    glassCase->GetComponent<ProgressionDupe>()->ShowInside(Dupes::GetLoot(*glassCase));
    AttachProgressMeterTimer(glassCase);
    if (!timer) Report("visible", glassCase);
    return true;
}

bool OpenDialog(Case glassCase, CallDetails) {
    const std::string inside = Dupes::GetLoot(*glassCase);
    LogInfo(fmt::format(">>>>>>>>>>>>>>>>>>>>>>>>>>>>>>> CustomCall_ProgressionDupeDialogOpen : {} -- {}",
                        glassCase->PrefabName, !inside.empty()));
    Shared<TimerData> timer = TimerOf(glassCase);
    if (inside.empty() || !timer || timer->Status == EnumTimerStatus::EXPIRED) return false;
    Modal_ProgressionDupeOffer::Show(glassCase);
    Report("click", glassCase);
    return true;
}

// ---- One that was bought ----

bool OnProgressionDupeCasePurchasedCreation(Case glassCase, CallDetails) {
    if (glassCase->IsOnlyARecord || !glassCase->HasCustomLoot()) return false;
    glassCase->GetComponent<ProgressionDupe>()->ShowInside(Dupes::GetLoot(*glassCase));
    glassCase->ShowConfirmationPopup();
    AudioManager::PlayAt("SFX_DupeGlassCracks_1", glassCase->GetNode());
    AudioManager::PlayAt("SFX_DupeGlassCracks_2", glassCase->GetNode());
    return true;
}
}  // namespace

std::string Dupes::GetDupeId(const DrawnObject& glassCase) {
    return glassCase.PrefabName + std::to_string(glassCase.Guid());
}

std::string Dupes::GetLoot(const DrawnObject& glassCase) {
    if (glassCase.HasCustomLoot() && glassCase.m_customLootBundle->HasPrefabLoot())
        return glassCase.m_customLootBundle->PrefabLoot.First();
    ReportFault("Tried to obtain prefab from loot bundle but it was empty.");
    return {};
}

void Dupes::CreateCase(Ref<DrawnObject> newObject) {
    bool isInBubble = newObject->HasCategory(CategoryID::LootOrbs);  // it found no room
    if (isInBubble || (Game::InAnEventArea() && GameSettings::S().Event_Dupe_Disabled)) return;
    if (!ConsoleCommands::S().TEST_ALWAYS_PROGRESSION_DUPE && !ShouldDupe(*newObject)) return;
    Kind glassCase = MatchObjectDefinition::Find(CaseFor(*newObject->Definition, false));
    if (!glassCase || Board::Instance()->BoardTooFullFor(newObject->Definition)) return;
    DrawnObject::CreateAndSwoopAndSetCustomLootBundle(glassCase->PrefabName, newObject->DrawnCenter(),
                                                      newObject->PrefabName, {});
}

void Dupes::Purchased(Ref<DrawnObject> glassCase) {
    std::string inside = GetLoot(*glassCase), id = GetDupeId(*glassCase);
    ShopSaveManager::AddOnce(ShopSaveManager::S().PurchasedProgressionDupes, id);
    glassCase->Deselect();
    Kind cracked = MatchObjectDefinition::Find(CaseFor(*MatchObjectDefinition::Find(inside), true));
    Case opened = glassCase->DestroyAndReplaceWith(cracked, false);
    opened->UpdateZ(true);
    opened->CustomLootBundle()->AddLoot(inside);
    ZoServices::GetTimerService().StopTimer(id);
}

void Dupes::Register() {
    RegisterComponent<ProgressionDupe>();
    SceneScript::At(SceneMoment::CampLoaded, [] {
        if (ZoServices::IsReady())
            ZoServices::GetTimerService().OnHomeLoadComplete(Level::S().ProgressionDupeIdList);
    });
    CustomCalls::Register("Created_ProgressionDupe_Case", &OnProgressionDupeCaseCreation);
    CustomCalls::Register("Created_ProgressionDupe_Case_Purchased", &OnProgressionDupeCasePurchasedCreation);
    CustomCalls::Register("ProgressionDupe_Case_Destroyed", [](Case glassCase, CallDetails) {
        ZoServices::GetTimerService().StopTimer(GetDupeId(*glassCase));
        return true;
    });
    CustomCalls::Register("CustomCall_ProgressionDupeDialogOpen", &OpenDialog);
    CustomCalls::Register("CustomCall_ProgressionDupePurchasedTap", [](Case glassCase, CallDetails) {
        glassCase->GetComponent<ProgressionDupe>()->AwardDupe().Forget();
        return true;
    });
}

// ---- Its looks ----

void ProgressionDupe::Describe(Fields<ProgressionDupe>& fields) {
    using T = ProgressionDupe;
    fields.Require<&T::glass>().Add<&T::cracks>().Require<&T::inside>();
    fields.Add<&T::explosionParent>();
}

/// Puts it on the case's floor, as large as fits under the glass.
void ProgressionDupe::ShowInside(const std::string& prefabName) {
    constexpr float k_share = 0.85f;
    Ptr<Sprite> picture = PrefabDB::GetSpriteFromSpriteReference(prefabName);
    if (!picture) return;
    inside->SetSprite(picture);
    Bounds drawn = inside->LocalBounds(), room = glass->LocalBounds();
    Vector3 size = drawn.Size(), most = room.Size() * k_share;
    if (size.x <= 0 || size.y <= 0) return;
    float scale = std::min({most.x / size.x, most.y / size.y, 1.f});
    Vector3 place = inside->GetNode()->LocalPosition();
    inside->GetNode()->SetLocalScale({scale, scale, 1});
    inside->GetNode()->SetLocalPosition({-drawn.Center().x * scale, place.y, place.z});
}

Task<> ProgressionDupe::AwardDupe() {
    if (std::exchange(m_isOpening, true)) co_return;
    CancelToken gone{Ref<Object>(this)};
    co_await Delay(0.8, gone);
    AudioManager::PlayAt("SFX_DupeGlassShatters", GetNode());
    Show(explosionParent, true);
    co_await Delay(0.2, gone);
    glass->SetEnabled(false);
    if (cracks) cracks->SetEnabled(false);
    co_await Delay(0.75, gone);
    auto glassCase = GetComponent<DrawnObject>();
    Kind kind = MatchObjectDefinition::Find(Dupes::GetLoot(*glassCase));
    if (Case thing = kind ? glassCase->DestroyAndReplaceWith(kind, false) : nullptr)
        Flasher::FlashWhite(thing);
}
