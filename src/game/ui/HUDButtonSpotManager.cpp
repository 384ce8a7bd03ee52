#include "ui/HUDButtonSpotManager.h"

#include <algorithm>
#include <vector>

#include "engine/ui/Ui.h"

namespace {
std::vector<HUDSpotButton>& Buttons() {
    static auto* buttons = new std::vector<HUDSpotButton>;
    return *buttons;
}
}  // namespace

void HUDButtonSpotManager::Add(const HUDSpotButton& button) {
    Buttons().push_back(button);
}

HUDButtonSharedSpotIDs HUDButtonSpotManager::GetButtonThatShouldBeShowing() {
    auto winner = HUDButtonSharedSpotIDs::NONE;
    for (const HUDSpotButton& button : Buttons())
        if (button.wantsToShow()) winner = std::max(winner, button.id);
    return winner;
}

void HUDButtonSpotManager::UpdateButtonVisibility() {
    HUDButtonSharedSpotIDs winner = GetButtonThatShouldBeShowing();
    for (const HUDSpotButton& button : Buttons()) Show(button.view(), button.id == winner);
}
