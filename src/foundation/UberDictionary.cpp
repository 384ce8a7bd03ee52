#include "foundation/UberDictionary.h"

#include "devtools/DEBUG.h"
#include "ui/GuiManager.h"

bool ChecksKeys() {
    return DEBUG::S().CheckForMissingOrDupedKeys;
}

void ReportMissingKey(const std::string& key, const std::string& name, const std::string& location) {
    GuiManager::ErrorMessage("*** Key Not Found: " + key + "\n--> In dictionary: " + location + "::" + name +
                             "[" + key + "]");
}

void ReportDuplicateKey(const std::string& key, const std::string& name, const std::string& location) {
    GuiManager::ErrorMessage("*** Trying to add Duplicate Key: " + key + "\n--> In dictionary: " + name +
                             "[" + location + "]");
}
