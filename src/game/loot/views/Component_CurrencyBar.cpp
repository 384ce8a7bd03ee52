#include "loot/views/Component_CurrencyBar.h"

#include <algorithm>

#include "assets/TemplateNames.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Time.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Ui.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "popups/GuiManager.h"
#include "sound/AudioManager.h"

void CountingBar::Describe(Fields<CountingBar>& fields) {
    fields.Require<&CountingBar::m_valueLabel>()
        .Require<&CountingBar::m_iconSprite>()
        .Add<&CountingBar::m_progressBar>();
}

void CountingBar::Start() {
    m_hasStarted = true;
    OnEnable();
}
/// Changes that happened while it was hidden have been counted elsewhere.
void CountingBar::OnEnable() {
    if (!m_hasStarted) return;
    m_previousMax = MaxValue();
    m_valueLabel->SetText(GlobalHelpers::FormatWithCommas(int64_t(CurrencyAmount())));
    Update_Fill(true);
}

void CountingBar::Update() {
    bool isMoving = GuiManager::UpdateCurrencyIncrementally(m_valueLabel, uint64_t(CurrencyAmount()));
    if (isMoving) ReactToMove();
    Update_Fill(isMoving);
    m_previousMax = MaxValue();
}

/// A long count would be deafening if every step had its sound and sparks.
void CountingBar::ReactToMove() {
    constexpr float k_secondsBetweenHits = 0.1f;
    m_secondsToNextHit -= Time::Delta();
    if (m_secondsToNextHit > 0) return;
    m_secondsToNextHit = k_secondsBetweenHits;
    ShowHit();
    std::string name = "Punch " + CurrencyText();
    if (!Tweens::IsRunning(m_iconSprite->GetNode(), name))
        Tweens::Start(m_iconSprite->GetNode(),
                      {.name = name, .kind = TweenKind::PunchScale, .seconds = 1, .x = 0.25f, .y = 0.25f});
}

int CountingBar::TryGetIntValueOfLabel() const {
    auto value = GuiManager::NumberOn(*m_valueLabel);
    if (!value)
        ReportFault("Error trying to convert " + GetNode()->Name() +
                    " number label to an int: " + m_valueLabel->Text());
    return int(value.value_or(0));
}

void CountingBar::Update_Fill(bool forceUpdate) {
    int value = TryGetIntValueOfLabel(), max = MaxValue();
    if (!forceUpdate && value == CurrencyAmount() && max == m_previousMax) return;
    if (value < 0) {
        ReportFault("Error in " + GetNode()->Name() + ": amount (" + std::to_string(value) +
                    ") is negative.");
        value = 0;
    }
    SetValue(m_progressBar, max > 0 ? float(std::min(value, max)) / float(max) : 0);
}

void Component_CurrencyBar::Describe(Fields<Component_CurrencyBar>& fields) {
    fields.Inherit<CountingBar>();
    fields.Add<&Component_CurrencyBar::m_currencyType>();
}
int Component_CurrencyBar::MaxValue() const {
    return Currencies::S().CurrencyCaps.Get(m_currencyType);
}
int Component_CurrencyBar::CurrencyAmount() const {
    return Currencies::GetCurrencyAmount(m_currencyType);
}
void Component_CurrencyBar::ShowHit() {
    if (const char* particles = TemplateNames::CurrencyHitUIParticles(m_currencyType))
        Globals::CreateUIParticles(particles, m_iconSprite->GetNode());
    if (Ptr<SoundClip> sound = AudioManager::CurrencyHitUI_SFX(m_currencyType))
        AudioManager::PlayAt(sound, m_iconSprite->GetNode());
}
