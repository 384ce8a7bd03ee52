#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/core/List.h"

class DrawnObject;
class UiLabel;

/// Something that the player can do with the object on the info bar. A bar shows it if it has a button of
/// that name. Each part of the game registers its own.
struct InfoBarTool {
    std::string name;
    bool (*isOffered)(DrawnObject& object);
    void (*use)(const Ref<DrawnObject>& object);
    std::string (*caption)(DrawnObject& object) = nullptr;  // replaces its name

    static void Add(InfoBarTool tool);
    static const InfoBarTool* Find(std::string_view name);
};

/// The tools that objects have themselves: magnets, the lock, dragon power, bubbles.
void RegisterInfoBarTools();

/// A tool's button on a bar.
class InfoBarButton : public Component {
public:
    /// Hides it for none.
    void ShowFor(const Ref<DrawnObject>& object);
    static void Describe(Fields<InfoBarButton>& fields);

private:
    void Pressed();

    std::string m_tool;
    Ref<UiLabel> m_caption;
    Ref<DrawnObject> m_object;
};

/// Sells the object, or throws it away. It has two versions, of which the player chose one.
class ObjectInfoBar_SellBtn : public Component {
public:
    void ShowFor(const Ref<DrawnObject>& object);
    static void Describe(Fields<ObjectInfoBar_SellBtn>& fields);

private:
    void UpdateBtnState();
    void TrashSellButtonClicked();

    bool IsNewSellBtn = false;
    Ref<Node> SellIcon, TrashIcon;
    Ref<Node> m_price;  // the background of the amount
    Ref<UiLabel> Button_Sell_Amount, Label_SellText;
    Ref<DrawnObject> m_object;
    bool isSellBtnOn = false;
};
