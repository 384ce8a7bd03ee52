#include "engine/ui/UiIntent.h"

#include <algorithm>

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiTouchBox.h"

namespace {
constexpr float k_doubleClickInches = 0.25f;
}  // namespace

UiIntent& UiIntent::Get() {
    return Static<UiIntent>();
}

// Functions for everybody

void UiIntent::SetSecondsToSee(double seconds) {
    Get().m_secondsToSee = seconds;
}
void UiIntent::Renew(const Node& node) {
    for (const auto& box : node.GetComponentsInChildren<UiTouchBox>()) Get().Renew(*box, true);
}
void UiIntent::RenewAll() {
    for (UiTouchBox* box : UiEvents::Get().m_boxes) Get().Renew(*box, true);
}
void UiIntent::RenewMoved(const Node& node) {
    for (const auto& box : node.GetComponentsInChildren<UiTouchBox>()) {
        bool isNew = Time::SeenClock() < box->m_hearsFrom;  // its old place isn't known yet
        Get().Renew(*box, isNew);
    }
}
void UiIntent::RenewUnasked(const Node& node, double seconds) {
    for (const auto& box : node.GetComponentsInChildren<UiTouchBox>()) {
        Get().Renew(*box, false);
        box->m_hearsFrom = std::max(box->m_hearsFrom, Time::SeenClock() + seconds);
    }
}
void UiIntent::NoteClickOnDevice(Vector2 pixels) {
    Get().NoteClick(nullptr, pixels);
}
bool UiIntent::IsHeard(const Node& node, double seconds) {
    Ref<UiTouchBox> box = node.GetComponentInChildren<UiTouchBox>();
    return !UiEvents::IgnoresAll() && (!box || Get().Hears(*box, UiEvents::Get().m_finger, seconds));
}
bool UiIntent::IsMeant(Vector2 pixels) {
    return Get().IsMeant(pixels, UiEvents::Get().Topmost(pixels));
}

bool UiIntent::IsPlayerOnBoard() {
    return Get().m_isOnBoard;
}

// Clicks and their effects

void UiIntent::Renew(UiTouchBox& box, bool isAskedFor) {
    double now = Time::SeenClock();
    // If the clicked box itself now means something else, that is unexpected, too.
    bool wasClicked = m_click.box == &box;
    if (wasClicked) m_click.box = nullptr;
    isAskedFor &= now < m_click.until && !wasClicked;
    bool isSurprising = now < box.m_hearsFrom && !box.m_wasAskedFor;
    if (isAskedFor && isSurprising) return;  // wait until it no longer surprises
    box.m_wasAskedFor = isAskedFor;
    box.m_hearsFrom = std::max(box.m_hearsFrom, now + m_secondsToSee + box.m_delay);
}

void UiIntent::NoteClick(const Ref<UiTouchBox>& box, Vector2 pixels) {
    m_click = {box, pixels, Time::SeenClock() + m_secondsToSee};
    m_isOnBoard = false;
}
/// What appears now is a result of that press, and wasn't asked for.
void UiIntent::NotePressOnBoard() {
    m_click.until = 0;
    m_isOnBoard = true;
}
/// Players who move a list or press the back key expect the result, and didn't click anywhere.
void UiIntent::ExpectAll() {
    constexpr float k_nowhere = -1e6f;
    NoteClick(nullptr, {k_nowhere, k_nowhere});
}

/// Whether it is where the last click was, and what was clicked there is gone or has changed its meaning.
bool UiIntent::IsSecondClick(Vector2 pixels) const {
    bool isThereStill = m_click.box && UiEvents::Get().Topmost(m_click.place) == m_click.box;
    return !isThereStill && (pixels - m_click.place).Length() <= k_doubleClickInches * Screen::Dpi();
}

bool UiIntent::Hears(const UiTouchBox& box, Vector2 pixels, double seconds) const {
    return Time::SeenClock() >= box.m_hearsFrom + seconds || (box.m_wasAskedFor && !IsSecondClick(pixels));
}

bool UiIntent::IsMeant(Vector2 pixels, const Ref<UiTouchBox>& met) const {
    if (met && !Hears(*met, pixels)) return false;
    return Time::SeenClock() >= m_click.until || !IsSecondClick(pixels);
}
