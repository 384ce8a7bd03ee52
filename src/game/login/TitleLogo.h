#pragma once
#include "engine/core/Component.h"
#include "engine/drawing/Sprite.h"

/// Gives the game's name on its node the look that players of the present language know.
class TitleLogo : public Component {
public:
    void Awake() override;
    static void Describe(Fields<TitleLogo>& fields);

private:
    Ptr<Sprite> m_japanese, m_chinese, m_others;
};
