#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// How heads that can't be chosen are shown: as outlines at the end, or not at all.
struct HeadIconDisplayConf {
    bool HideLockedIcon = false;
    bool ShowLockSprite = false;
    bool ButtonDisabledWhenLocked = true;  // otherwise they can be tapped anyway
};

/// Lets the player choose a breed by its head.
class BreedHeadsDefinition : public ModalDialogDefinition {
public:
    using Test = Callback<bool(const std::string& chain)>;

    BreedHeadsDefinition(Test canChoose, Callback<void(std::string)> onClick)
        : ModalDialogDefinition("ModalDragonBook_HeadImage"),
          IsUnlock(std::move(canChoose)),
          onClickAction(std::move(onClick)) {}
    const Test IsUnlock;
    Test IsMergeable;  // breeds with a check mark
    HeadIconDisplayConf Conf;
    std::string WhyLocked;                            // shown when a head that can't be chosen is tapped
    const Callback<void(std::string)> onClickAction;  // called with the chain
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
