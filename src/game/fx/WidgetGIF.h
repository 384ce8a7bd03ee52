#pragma once
#include <fmt/format.h>

#include "engine/core/Component.h"
#include "engine/core/Time.h"
#include "engine/ui/UiSprite.h"

/// Plays an interface sprite's numbered pictures in a loop.
class WidgetGIF : public Component {
public:
    void Start() override { m_frame = startIndex; }
    void Update() override {
        m_secondsLeft -= Time::Delta();
        if (m_secondsLeft > 0 || framePerSecond <= 0) return;
        m_secondsLeft += 1.f / float(framePerSecond);
        if (auto picture = GetComponent<UiSprite>())
            picture->SetSprite(FindSprite(fmt::format(fmt::runtime(spriteName), m_frame)));
        m_frame = m_frame < endIndex ? m_frame + 1 : startIndex;
    }
    static void Describe(Fields<WidgetGIF>& fields) {
        fields.Add<&WidgetGIF::framePerSecond>()
            .Add<&WidgetGIF::startIndex>()
            .Add<&WidgetGIF::endIndex>()
            .Add<&WidgetGIF::spriteName>();
    }

private:
    int framePerSecond = 15, startIndex = 1, endIndex = 5;
    std::string spriteName;  // "{0}" is replaced with the frame number
    int m_frame = 1;
    float m_secondsLeft = 0;
};
