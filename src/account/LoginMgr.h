#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Task.h"

class UiButton;
class UiLabel;

/// The login panel. There are no accounts yet: the button leads to the one player's game.
class LoginMgr : public Component {
public:
    static constexpr const char* k_onlyPlayer = "local";

    void Awake() override;
    void ClickPlayGame();
    static void Describe(Fields<LoginMgr>& fields);

private:
    Task<> PlayGame();

    Ref<UiButton> startBtn;
    Ref<UiLabel> version;
    bool isLoading = false;
};
