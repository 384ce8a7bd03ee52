#pragma once
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class MatchObjectDefinition;
class UiLabel;
class UiSprite;

/// A thing that a popup promises: its picture, name and number. Tapping it shows more.
class PromisedThing : public Component {
public:
    /// With the number after the name: "Daisy Nest x4".
    void SetItem(const std::string& prefabName, int count);
    /// Whether the thing is unknown, and another is shown in its place.
    bool IsInvalid() const { return m_isInvalid; }
    void ShowInfoForBonusItem();
    static void Describe(Fields<PromisedThing>& fields);

protected:
    void ShowThing(const std::string& prefabName);

    Ref<UiSprite> DrawnObjectIcon;
    Ref<UiLabel> ItemName, ItemAmount;
    Ptr<MatchObjectDefinition> m_kind;

private:
    bool m_isInvalid = false;
};
