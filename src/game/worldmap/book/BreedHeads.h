#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// What becomes of the heads that can't be chosen: they are mere shapes at the end, unless they are left out.
struct HeadIconDisplayConf {
    bool HideLockedIcon = false;
    bool ShowLockSprite = false;
    bool ButtonDisabledWhenLocked = true;  // else a tap chooses them all the same
};

/// The player chooses one of the breeds by their heads.
class BreedHeadsDefinition : public ModalDialogDefinition {
public:
    using Test = Callback<bool(const std::string& chain)>;

    BreedHeadsDefinition(Test canChoose, Callback<void(std::string)> onClick)
        : ModalDialogDefinition("ModalDragonBook_HeadImage"),
          IsUnlock(std::move(canChoose)),
          onClickAction(std::move(onClick)) {}
    const Test IsUnlock;
    Test IsMergeable;  // these have a check
    HeadIconDisplayConf Conf;
    std::string WhyLocked;                            // told to whoever taps one that can't be chosen
    const Callback<void(std::string)> onClickAction;  // with the chain
};

class BreedHead : public Component {
public:
    void ShowHead(const DragonHead& head, const BreedHeadsDefinition& choice);
    void OnTap();
    static void Describe(Fields<BreedHead>& fields);

private:
    std::string m_chain;
    Ref<UiSprite> Sprite;
    Ref<Node> Indicate, Lock;
};

class BreedHeads : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Choose(const std::string& chain);
    static void Describe(Fields<BreedHeads>& fields);

private:
    Ref<UiGrid> Heads;
};
