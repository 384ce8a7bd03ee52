#include "foundation/UberDictionary.h"

#include "ui/GuiManager.h"

void ReportMissingKey(const std::string& key, const std::string& name, const std::string& location) {
    GuiManager::ErrorMessage("*** Key Not Found: " + key + "\n--> In dictionary: " + location + "::" + name +
                             "[" + key + "]");
}

void ReportDuplicateKey(const std::string& key, const std::string& name, const std::string& location) {
    GuiManager::ErrorMessage("*** Trying to add Duplicate Key: " + key + "\n--> In dictionary: " + name +
                             "[" + location + "]");
}
