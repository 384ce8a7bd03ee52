// Mistakes that no compiler reports, as they involve several source files.
#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "engine/core/Text.h"
#include "engine/files/Files.h"

namespace {
using Texts = std::map<std::string, std::string>;  // by path

Texts Sources(std::initializer_list<const char*> folders) {
    Texts sources;
    for (const char* folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (std::string ending = entry.path().extension(); ending == ".h" || ending == ".cpp")
                sources[entry.path()] = Files::Read(entry.path());
    return sources;
}

/// Only what could define a type: no comments, strings or preprocessor lines.
std::string Plain(const std::string& source) {
    std::string text = "\n" + source, plain;
    for (size_t i = 1; i < text.size(); ++i) {
        auto skipTo = [&](std::string_view end) { i = std::min(text.find(end, i + 1), text.size()); };
        if (text[i] == '#' && text[text.find_last_not_of(' ', i - 1)] == '\n') {
            do skipTo("\n");
            while (i < text.size() && text[i - 1] == '\\');
        } else if (text.compare(i, 2, "//") == 0) {
            skipTo("\n");
        } else if (text.compare(i, 3, "R\"(") == 0) {
            skipTo(")\"");
            ++i;
        } else if (text[i] == '"' || (text[i] == '\'' && !isalnum(text[i - 1]))) {
            for (char quote = text[i++]; i < text.size() && text[i] != quote; ++i) i += text[i] == '\\';
        } else {
            plain += text[i];
            continue;
        }
        plain += ' ';
    }
    return plain + ';';
}

/// A definition's first words, up to its brace: "struct Cell : Base".
struct Head {
    std::string kind, name, bases;
};
Head HeadOf(std::string_view text) {
    text = Trimmed(text);
    auto skipPair = [&](char open, char close) {
        int depth = 0;
        size_t i = text.find(open);
        do depth += (text[i] == open) - (text[i] == close);
        while (++i < text.size() && depth > 0);
        text = Trimmed(text.substr(i));
    };
    while (text.starts_with("template")) skipPair('<', '>');
    while (text.starts_with("ENUM(") || text.starts_with("VALUE_JSON(")) skipPair('(', ')');
    size_t space = text.find_first_of(" \n");
    Head head{std::string(text.substr(0, space)), {}, {}};
    if (space == text.npos) return head;
    text = Trimmed(text.substr(space));
    if (text.starts_with("class ")) text = Trimmed(text.substr(6));  // of an enum
    size_t colon = text.find(" : ");
    head.name = Trimmed(text.substr(0, std::min(colon, text.find(" final"))));
    if (colon != text.npos) head.bases = text.substr(colon + 3);
    return head;
}

/// All types that other source files can refer to, preceded by their scopes.
template <class F>
void ForEachType(const std::string& source, F call) {
    std::string plain = Plain(source), words;
    std::vector<std::string> scopes;  // "" marks a scope that is hidden from others
    for (char c : plain) {
        if (c != ';' && c != '{' && c != '}') {
            words += c;
            continue;
        }
        std::string scope = scopes.empty() ? "::" : scopes.back();
        for (size_t at = 0; !scope.empty() && (at = words.find("ENUM(", at)) != words.npos; at += 5) {
            Head head{"enum", words.substr(at + 5, words.find_first_of(",)", at) - at - 5), {}};
            call(scope + head.name, head);
        }
        if (c == '{') {
            Head head = HeadOf(words);
            bool isType = head.kind == "struct" || head.kind == "class" || head.kind == "enum";
            bool isNamed = (isType || head.kind == "namespace") && !head.name.empty() && !scope.empty();
            scopes.push_back(isNamed ? scope + head.name + "::" : "");
            if (isNamed && isType) call(scope + head.name, head);
        } else if (c == '}' && !scopes.empty()) {
            scopes.pop_back();
        }
        words.clear();
    }
}
}  // namespace

TEST(Sources, NoTypeIsDefinedTwice) {
    std::map<std::string, std::string> owners;
    for (const auto& [file, text] : Sources({"src", "localserver", "tools/packer"}))
        ForEachType(text, [&](const std::string& name, const Head&) {
            auto [owner, isNew] = owners.emplace(name, file);
            EXPECT_TRUE(isNew) << name << " is defined in " << owner->second << " and in " << file
                               << ". Move code that only one file uses into an anonymous namespace";
        });
    EXPECT_GT(owners.size(), 500u);
}

/// An include that doesn't name the floor only compiles from the same floor or a higher one.
TEST(Sources, NoIncludeNamesItsFloor) {
    for (const auto& [file, text] : Sources({"src"}))
        for (std::string_view line : Split(text, '\n'))
            for (const char* floor : {"base/", "game/", "live/", "src/", "../"})
                EXPECT_FALSE(line.starts_with("#include \"" + std::string(floor)))
                    << file << ": " << line << "\nLeave out " << floor
                    << ". If the file isn't found then, see the README of your own floor";
}

TEST(Sources, AFieldListIncludesThatOfItsBase) {
    std::map<std::string, std::string> bases, lists;  // by class
    for (const auto& [file, text] : Sources({"src"})) {
        ForEachType(text, [&](const std::string&, const Head& head) {
            std::string_view base = std::string_view(head.bases).substr(0, head.bases.find_first_of(",<"));
            bases[head.name] = Trimmed(base.substr(base.starts_with("public ") ? 7 : 0));
        });
        constexpr std::string_view start = "Fields<";
        for (size_t at = 0; (at = text.find(start, at)) != text.npos;) {
            at += start.size();
            std::string type = text.substr(at, text.find('>', at) - at);
            lists[type] += text.substr(at, text.find("\n}", at) - at);
        }
    }
    int heirs = 0;
    for (const auto& [type, list] : lists) {
        std::string base = bases[type];
        for (int depth = 0; depth < 9 && !base.empty() && !lists.contains(base); ++depth) base = bases[base];
        if (base.empty() || base == "Component") continue;
        ++heirs;
        EXPECT_NE(list.find("Inherit<"), list.npos) << type << " lacks the fields of " << base;
    }
    EXPECT_GT(heirs, 10);
}
