#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace localserver {

/// Ends a request with an error status and a short code known to the game.
struct Refusal {
    int status;
    std::string code;
};

/// Returns a value of a form that was sent as "name=value&...", or of an address; empty if there is none.
std::string FormValue(std::string_view form, std::string_view name);

/// A file in a form.
struct FormFile {
    std::string name;
    std::string_view content;
};
/// Reads a form of several parts, as "Content-Type" describes it. Refuses a broken one.
std::vector<FormFile> FormFiles(std::string_view contentType, std::string_view form);

/// What a client asks for, without the body.
struct Request {
    bool isPost = false;
    std::string path, query;  // "/storage/saves", "name=me%2Fdata.bin"
    std::vector<std::pair<std::string, std::string>> headers;

    std::string Value(std::string_view name) const { return FormValue(query, name); }
    bool HasHeader(std::string_view name) const { return Find(name) != nullptr; }
    std::string Header(std::string_view name) const;  // empty if there is none

private:
    const std::string* Find(std::string_view name) const;
};

struct Response {
    int status = 200;
    std::string type = "application/octet-stream", body;
    std::vector<std::pair<std::string, std::string>> headers;
};

}  // namespace localserver
