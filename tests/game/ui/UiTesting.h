#pragma once
#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Places.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiButton.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"

/// The game's interface without the game, on a screen of 1280 x 720 pixels.
struct GameScreen : testing::Test {
    void SetUp() override {
        Screen::Resize(1280, 720);
        Places::SetPackage("build/package");
        screen = FindTemplate("SceneInterface")->Create();
        RunFrame();
    }
    static void Run(int frames = 10) {
        for (int i = 0; i < frames; ++i) RunFrame();
    }
    /// The open popup's view; none if all are closed.
    static Ref<Node> View() {
        auto transition = PopupManager::GetCurrentTransition();
        return transition && transition->IsShowing() ? transition->GetNode() : nullptr;
    }
    static void Press(const char* button) {
        View()->Find(button)->GetComponent<UiButton>()->Click();
        Run();
    }
    Ref<Node> screen;
};
