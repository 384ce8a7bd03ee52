#include "Packer.h"

#include "JsonPlaces.h"

#include <algorithm>
#include <chrono>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/text/Csv.h"
#include "engine/text/Utf8.h"

namespace fs = std::filesystem;

std::vector<Packer::Path> Packer::Files(std::string_view folder,
                                        std::initializer_list<std::string_view> endings) const {
    std::vector<Path> files;
    if (fs::path top = (m_content / folder).lexically_normal(); fs::exists(top))
        for (const auto& entry : fs::recursive_directory_iterator(top))
            if (std::ranges::find(endings, entry.path().extension().string()) != endings.end())
                files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

void Packer::Write(const Path& inPackage, std::string_view bytes) {
    if (::Files::TryRead(m_package / inPackage) == bytes) return Keep(inPackage);
    Replace(inPackage, bytes);
}

void Packer::Replace(const Path& inPackage, std::string_view bytes, bool isWhole) {
    std::string path = m_package / inPackage;
    Keep(inPackage);
    ::Files::MakeFolder(::Files::FolderOf(path));
    // If interrupted, it must not leave half a picture that looks up to date.
    ::Files::Write(path + ".new", bytes);
    auto longAgo = std::chrono::file_clock::from_sys(std::chrono::sys_seconds());
    // Sources may have been saved again since they were read.
    fs::last_write_time(path + ".new", isWhole ? m_start : longAgo);
    fs::rename(path + ".new", path);
}

void Packer::Keep(const Path& inPackage) {
    m_kept.push_back(inPackage);
}

bool Packer::IsFresh(const Path& inPackage, const std::vector<Path>& sources) const {
    Path target = m_package / inPackage;
    if (!fs::exists(target)) return false;
    auto isOlder = [time = fs::last_write_time(target)](const Path& path) {
        return fs::last_write_time(path) < time;
    };
    // The folder's own time reveals removed files, and older ones that replaced others.
    return isOlder("/proc/self/exe") && isOlder(sources[0].parent_path()) &&
           std::ranges::all_of(sources, isOlder);
}

void Packer::DeleteOthers(std::string_view kind) const {
    std::vector<Path> kept = m_kept;
    std::ranges::sort(kept);
    std::vector<Path> others;
    for (const auto& entry : fs::recursive_directory_iterator(m_package))
        if (!entry.is_directory() && entry.path().string().ends_with(kind) &&
            !std::ranges::binary_search(kept, entry.path().lexically_relative(m_package)))
            others.push_back(entry.path());
    for (const Path& other : others) fs::remove(other);
}

const std::multimap<std::string, Packer::Place>& Packer::Mentions() {
    if (!m_mentions.empty()) return m_mentions;
    std::vector<Path> files;
    for (std::string_view folder : {"../src", "../localserver", "templates", "effects", "scenes", "settings"})
        for (const Path& file : Files(folder, {".h", ".cpp", ".json"})) files.push_back(file);
    for (const Path& file : files) {
        std::string text = ::Files::Read(file);
        int line = 0;
        for (std::string_view rest : Split(text, '\n')) {
            ++line;
            for (size_t open, close, at = 0; (open = rest.find('"', at)) != rest.npos; at = close + 1) {
                close = std::min(rest.find('"', open + 1), rest.size());
                m_mentions.emplace(rest.substr(open + 1, close - open - 1), Place{file, line, int(open) + 1});
                if (close == rest.size()) break;
            }
        }
    }
    return m_mentions;
}

void Packer::Problem(const Path& file, int line, int column, std::string_view what) {
    m_problems.insert({{file, line, column}, std::string(what)});
}

Json Packer::ReadJson(const Path& file) {
    std::string text = ::Files::Read(file);
    try {
        Json json = Json::Parse(text, true);
        JsonPlaces places(text);
        for (const std::string& path : places.Twice())
            ProblemAt(file, text, places.Of(path), path + " is there twice");
        return json;
    } catch (const FormatError& error) {
        std::string what = error.what();  // "line 3, column 7: ..."
        int line = 1, column = 1, length = 0;
        std::sscanf(what.c_str(), "line %d, column %d: %n", &line, &column, &length);
        Problem(file, line, column, what.substr(size_t(length)));
        return {};
    }
}

std::vector<CsvRow> Packer::ReadCsv(const Path& file, size_t names) {
    std::vector<CsvRow> rows = ParseCsv(::Files::Read(file));
    auto refuse = [&](int line, size_t cell, std::string_view what) {
        Problem(file, line, int(cell) + 1, what);
        throw FormatError("the rest was not checked");
    };
    for (const auto& [line, cells] : rows)
        for (size_t i = 0; i < cells.size(); ++i)
            for (std::string_view rest = cells[i]; !rest.empty();)
                if (TakeCharacter(rest) == 0xfffd) refuse(line, i, "save the table in UTF-8");
    if (!rows.empty() && rows[0].cells.size() == 1 &&
        rows[0].cells[0].find_first_of(";\t") != std::string::npos)
        refuse(rows[0].line, 0, "save the table with commas between its cells");
    for (const auto& [line, cells] : rows) {
        bool areCaptions = line == rows[0].line;
        for (size_t i = 0; i < cells.size() && (areCaptions || i < names); ++i) {
            if (areCaptions && (cells[i].empty() || std::ranges::count(cells, cells[i]) > 1))
                Problem(file, line, int(i) + 1, "a caption must occur exactly once: \"" + cells[i] + "\"");
            if (std::string name = AsLine(cells[i]); name != cells[i])
                Problem(file, line, int(i) + 1,
                        "\"" + cells[i] + "\" has an invisible blank: type \"" + name + "\"");
        }
    }
    return rows;
}

void Packer::ProblemAt(const Path& file, std::string_view text, const std::vector<std::string>& words,
                       std::string_view what) {
    size_t place = 0;
    for (const std::string& word : words)
        if (size_t found = text.find(word, place); found != text.npos) place = found;
    ProblemAt(file, text, place, what);
}
void Packer::ProblemAt(const Path& file, std::string_view text, size_t place, std::string_view what) {
    std::string_view before = text.substr(0, place);
    Problem(file, 1 + int(std::ranges::count(before, '\n')), int(place - (before.rfind('\n') + 1)) + 1, what);
}
