#include "save/records/RecordCodec.h"

#include "core/app/Faults.h"

namespace records {
void ReportUnsupported(int format, const std::string& record) {
    ReportFault("Unsupported save format (" + std::to_string(format) + ") when loading: " + record);
}
void Report::operator()(const std::exception& error, int) const {
    ReportFault(error, text);
}
}  // namespace records
