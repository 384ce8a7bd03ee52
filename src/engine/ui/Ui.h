#pragma once
#include <string_view>

#include "engine/core/Component.h"

class UiButton;
class UiLabel;
class UiProgressBar;
class UiSprite;
class UiToggle;
class UiWidget;

// Common operations for screens. They take references filled by the template, and do nothing for none.

void Show(const Ref<Node>& node, bool on);
void Show(const Ref<Component>& component, bool on);  // switches its node
void SetText(const Ref<UiLabel>& label, std::string_view text);
void SetColor(const Ref<UiWidget>& widget, Color color);
void SetAlpha(const Ref<UiWidget>& widget, float alpha);
void SetSprite(const Ref<UiSprite>& widget, std::string_view sprite);
void SetUsable(const Ref<UiButton>& button, bool usable);
void SetValue(const Ref<UiProgressBar>& bar, float value);
void SetChosen(const Ref<UiToggle>& toggle, bool on, bool tell = false);

/// Registers the toolkit's components, and hooks it into the frame.
void RegisterUi();
