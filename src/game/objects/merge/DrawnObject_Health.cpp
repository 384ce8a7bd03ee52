// Hit points: how an object is hurt, shows it, and breaks.
#include <cmath>

#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/Flasher.h"
#include "level/GameActionHandler.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_Normal_HP_Setting.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/ZoRaziHud.h"

bool DrawnObject::DoDamage(float damage) {
    Flasher::FlashWhite(this);
    return UpdateHP(-damage);
}

bool DrawnObject::UpdateHP(float change) {
    // A merge that has begun can't be stopped: a shot still in the air comes too late.
    if (std::abs(change) < 0.001f || Killed || _matchState == MatchStateID::Matching) return false;
    HP += change;
    ShowHealthMeter();
    m_meterTimeout.emplace(k_secondsToTimeoutHPMeter);
    if (HP <= 0.01f) {
        if (_matchState == MatchStateID::ReservedByEnemy)
            ZoRaziHud::SetExpression(ZoRaziHud::Expression::Worried, 0.2f);
        HP = 0;
        UpdateHealthMeter();  // it stays visible until the end of its animation
        DieFromNoHP();
        return true;
    }
    UpdateHealthMeter();
    return false;
}

/// The bar is longer for kinds with more hit points. It disappears a while after the last change.
void DrawnObject::ShowHealthMeter() {
    if (m_meter || !AttachProgressBar("NGUI_InWorld_ProgressMeter_HP_Normal", true)) return;
    m_meter->CallOnUpdate({this, [this](Ref<UiProgressBar>, Ref<UiLabel>) {
                               m_meterTimeout->Update(Time::Delta());
                               if (m_meterTimeout->Done()) DetachProgressBar();
                           }});
    constexpr int lowestBar = 10;
    auto own = GetComponent<Component_Normal_HP_Setting>();
    int min = own ? own->MinWidth : 200, max = own ? own->MaxWidth : 350;
    float share = float(Definition->StartingHP) / float(MatchObjectDefinition::S().s_maxStartingHPFound);
    if (Ref<UiProgressBar> bar = m_meter->ProgressBarSlider)
        bar->SetLength(float(min + ToInt(share * float(std::max(max - min, 0)))),
                       own && own->Height >= lowestBar ? float(own->Height) : 0);
    if (Ref<UiLabel> label = m_meter->OptionalLabel; label && own && own->FontSize > 0) {
        TextStyle style = label->Style();
        style.size = float(own->FontSize);
        label->SetStyle(style);
    }
}

void DrawnObject::UpdateHealthMeter() {
    if (!m_meter) return;
    float all = float(std::max(Definition->StartingHP, 1));
    SetValue(m_meter->ProgressBarSlider, HP / all);
    int whole = HP > 0.001f && HP < 1 ? 1 : ToInt(HP);
    SetText(m_meter->OptionalLabel, Localization::Get("Script/LifeLabel") + " " + std::to_string(whole) +
                                        "/" + std::to_string(Definition->StartingHP));
    Ref<UiProgressBar> bar = m_meter->ProgressBarSlider;
    if (!bar || !m_meter->OptionalLabel) return;
    // At least as long as its words in any language, plus the round ends.
    Vector2 size = bar->GetComponent<UiWidget>()->Size();
    float words = m_meter->OptionalLabel->TextRect().width + size.y * 0.6f;
    if (size.x < words) bar->SetLength(words);
}

Ref<Component_ProgressMeter> DrawnObject::AttachProgressBar(const std::string& barPrefabName,
                                                            bool searchForLabel, float verticalOffset,
                                                            bool overWorld) {
    if (m_meter) {
        ReportFault("Trying to attach a new progress meter in DrawnObject " + ToString() +
                    " but there already is one!");
        return m_meter;
    }
    m_meter = AddComponent<Component_ProgressMeter>();
    m_meter->Init(m_root, barPrefabName, m_originalHeightOffsetToTop + verticalOffset, searchForLabel,
                  overWorld);
    return m_meter;
}
void DrawnObject::DetachProgressBar() {
    if (m_meter) m_meter->DetachProgressBar();
    m_meter = nullptr;
}

// ---- Its end ----

void DrawnObject::DieFromNoHP() {
    Killed = true;
    GameActionHandler::RegisterAction(GameActionTypeID::DestroyFromNoHP, this, 1);
    DropDefeatLoot();
    if (!Definition->DieVFXPrefabName.empty())
        Globals::CreateFromPrefabAt(Definition->DieVFXPrefabName, DrawnObjectPosition());
    if (!Definition->DestroyedSound.empty()) AudioManager::PlayAt(Definition->DestroyedSound, GetNode());
    if (!TrySetToSetToDying(DeathReasonID::NoHPLeft)) DestroyDrawnObject(DeathReasonID::NoHPLeft);
}

void DrawnObject::DropDefeatLoot() {
    if (Ptr<LootTable> pieces = Definition->BreaksInto())
        for (int left = Definition->BreakIntoCountRange.Random(); left > 0; --left)
            CreateAtPointAndSwoopToFreeCell(pieces->DropPrefab(), Position2D(), CreateReason::Default);
    if (Ptr<LootTable> loot = Globals::TryGetLoot(Definition->OnDefeated_Loot1Name))
        loot->TryDropWithinRadiusMultiple(this, -1, true);
    if (Ptr<LootTable> loot = Globals::TryGetLoot(Definition->OnDefeated_Loot2Name))
        for (int left = Definition->OnDefeated_Loot2CountRange.Random(); left > 0; --left)
            loot->TryDropWithinRadiusMultiple(this, -1, true);
}

// ---- Fights ----

bool DrawnObject::InRangeToAttack(Ref<DrawnObject> target) const {
    Vector2 way = target->Position2D() - Position2D();
    float range = Definition->AttackInitiationRange;
    return std::abs(way.x) < range && std::abs(way.y) < range;
}

bool DrawnObject::Intersects(Ref<DrawnObject> other) const {
    Bounds a = DrawnBounds(), b = other->DrawnBounds();
    return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.y <= b.max.y && b.min.y <= a.max.y;
}

bool DrawnObject::TryClaimForEnemyAction() {
    // A dragged object still occupies its cells at first.
    if (MasterObjectMover::Instance().IsDragging(this) || !AvailableForGeneralUse()) return false;
    SetMatchState(MatchStateID::ReservedByEnemy);
    return true;
}
