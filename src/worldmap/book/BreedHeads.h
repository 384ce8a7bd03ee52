#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// The player chooses one of the breeds by their heads.
class BreedHeadsDefinition : public ModalDialogDefinition {
public:
    using Test = Callback<bool(const std::string& chain)>;

    /// Breeds that can't be chosen are mere shapes, at the end.
    BreedHeadsDefinition(Test canChoose, Callback<void(std::string)> onClick)
        : ModalDialogDefinition("ModalDragonBook_HeadImage"),
          IsUnlock(std::move(canChoose)),
          onClickAction(std::move(onClick)) {}
    const Test IsUnlock;
    Test IsMergeable;                                 // these have a check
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
    Ref<Node> Indicate;
};

class BreedHeads : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Choose(const std::string& chain);
    static void Describe(Fields<BreedHeads>& fields);

private:
    Ref<UiGrid> Heads;
};
