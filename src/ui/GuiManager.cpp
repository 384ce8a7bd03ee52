#include "ui/GuiManager.h"

#include <string>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

bool GuiManager::IsErrorPopupEnabled() {
    return false;
}

void GuiManager::ErrorMessage(std::string_view message) {
    if (IsErrorPopupEnabled()) LogError(message);
}

void GuiManager::Message(std::string_view message) {
    if (IsErrorPopupEnabled()) LogError(message);
}

void GuiManager::ErrorMessage(const std::exception& error, std::string_view message) {
    std::string text = Demangled(typeid(error).name()) + ": " + error.what();
    LogError(message.empty() ? text : std::string(message) + " " + text);
}
