#include "foundation/UberDictionary.h"

#include "core/app/DEBUG.h"
#include "core/app/Faults.h"

bool ChecksKeys() {
    return DEBUG::S().CheckForMissingOrDupedKeys;
}

void ReportMissingKey(const std::string& key, const std::string& name, const std::string& location) {
    ReportFault("*** Key Not Found: " + key + "\n--> In dictionary: " + location + "::" + name + "[" + key +
                "]");
}

void ReportDuplicateKey(const std::string& key, const std::string& name, const std::string& location) {
    ReportFault("*** Trying to add Duplicate Key: " + key + "\n--> In dictionary: " + name + "[" + location +
                "]");
}
