#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "foundation/Singleton.h"

class Animator;
class UiLabel;

/// A title card that closes by itself. With a text in points below it, it stays for a tap once they are
/// there.
class Component_VictoryPopup : public Singleton<Component_VictoryPopup> {
public:
    void Show(const std::string& title, const std::string& description = "",
              Callback<void()> whenHidden = {});
    void Hide();
    bool IsShowing() const;
    std::string Title() const;

    void Awake() override;
    void Update() override;
    static void Describe(Fields<Component_VictoryPopup>& fields);

private:
    // Called by its animation.
    void OnHeaderAnimOver();
    void OnBulletsAnimOver();

    Ref<Node> m_card, bulletPanel;
    Ref<Animator> m_animator;
    Ref<UiLabel> title, description;
    Callback<void()> _onPopupHidden;
};
