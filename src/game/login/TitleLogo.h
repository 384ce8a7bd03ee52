#pragma once
#include "engine/core/Component.h"
#include "engine/drawing/Sprite.h"

/// Gives the game's name on its node the look for the current language.
class TitleLogo : public Component {
public:
    void Awake() override;
    static void Describe(Fields<TitleLogo>& fields);

private:
    Ptr<Sprite> m_japanese, m_chinese, m_others;
};
