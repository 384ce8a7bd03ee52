#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Sprite;
class UiLabel;
class UiSprite;

/// Over a held object: how many would merge, and whether in fives.
class Component_MatchIndicator : public Component {
public:
    void SetCount(int count);
    void SetMatch5(bool isMatch5);
    /// Objects with their own mark at the top have it higher.
    void SetTopLevelMode(bool isTop);
    static void Describe(Fields<Component_MatchIndicator>& fields);

private:
    Ref<UiLabel> MatchCount;
    Ref<Node> Board;
    float CommonY = 0, TopY = 0;
    Ref<UiSprite> Sprite;
    Ptr<::Sprite> MergeSprite, MergeSprite_5;
};
