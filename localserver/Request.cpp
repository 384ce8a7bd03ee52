#include "localserver/Request.h"

#include <strings.h>

#include <algorithm>

#include "engine/text/Codecs.h"

namespace localserver {
namespace {
constexpr size_t k_mostFiles = 16;
constexpr size_t k_longestBoundary = 70;  // as in the standard; searching for a long one can take seconds

/// Removes and returns everything before the separator; all that is left if it doesn't occur.
std::string_view TakeUntil(std::string_view& text, std::string_view separator) {
    size_t end = std::min(text.find(separator), text.size());
    std::string_view taken = text.substr(0, end);
    text.remove_prefix(std::min(end + separator.size(), text.size()));
    return taken;
}

/// Returns a value from "form-data; name=\"f\"; filename=\"one\"".
std::string_view Attribute(std::string_view header, const std::string& name) {
    TakeUntil(header, name + "=");
    if (!header.starts_with('"')) return TakeUntil(header, ";");
    header.remove_prefix(1);
    return TakeUntil(header, "\"");
}
}  // namespace

std::string FormValue(std::string_view form, std::string_view name) {
    while (!form.empty()) {
        std::string_view value = TakeUntil(form, "&");
        if (TakeUntil(value, "=") == name) return UnescapeUrl(value);
    }
    return "";
}

std::vector<FormFile> FormFiles(std::string_view contentType, std::string_view form) {
    std::vector<FormFile> files;
    if (!contentType.starts_with("multipart/form-data")) return files;
    const std::string boundary = "--" + std::string(Attribute(contentType, "boundary"));
    if (boundary.size() > 2 + k_longestBoundary) throw Refusal{400, "E_BODY"};
    TakeUntil(form, boundary);
    while (form.starts_with("\r\n") && files.size() < k_mostFiles) {
        std::string_view content = TakeUntil(form, "\r\n" + boundary), head = TakeUntil(content, "\r\n\r\n");
        files.push_back({std::string(Attribute(head, "filename")), content});
    }
    if (!form.starts_with("--")) throw Refusal{400, "E_BODY"};
    return files;
}

const std::string* Request::Find(std::string_view name) const {
    for (auto& [key, value] : headers)
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0)
            return &value;
    return nullptr;
}
std::string Request::Header(std::string_view name) const {
    const std::string* value = Find(name);
    return value ? *value : "";
}

}  // namespace localserver
