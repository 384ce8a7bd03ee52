#pragma once
#include <optional>

#include "engine/core/Ref.h"
#include "engine/drawing/TextLayout.h"

class MatchObjectDefinition;
class UiLabel;

/// A label on paper that names one kind of object after another, rare ones in their colours.
class RarityName {
public:
    void Show(const Ref<UiLabel>& label, const MatchObjectDefinition& kind);

private:
    std::optional<TextStyle> m_plain;  // the style for common ones
};
