#include "save/records/RecordCodec.h"

#include "ui/GuiManager.h"

namespace records {
void ReportUnsupported(int format, const std::string& record) {
    GuiManager::ErrorMessage("Unsupported save format (" + std::to_string(format) +
                             ") when loading: " + record);
}
void Report::operator()(const std::exception& error, int) const {
    GuiManager::ErrorMessage(error, text);
}
}  // namespace records
