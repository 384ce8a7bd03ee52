// Templates and scenes. A file of content/templates/ or content/effects/ contains any number of templates by
// name; one of content/scenes/ is a scene. Both are checked by building them.
#include <algorithm>
#include <cstring>

#include "Packer.h"
#include "engine/core/Json.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/templates/Template.h"
#include "engine/templates/TreeBuilder.h"

namespace fs = std::filesystem;

namespace {
struct Place {
    fs::path file;
    std::string text;
};

/// "template X, Top/Kid.Component.field: why", split into the parts that locate it.
struct Problem {
    std::vector<std::string> path;  // its names
    std::string culprit;            // the misspelled word, if that is the problem: "filed"
    std::string text;               // without the template: "filed: no such field"

    explicit Problem(const std::string& problem) {
        size_t comma = problem.find(", "), colon = problem.find(": ");
        text = problem.substr(colon + 2);
        std::string names = comma < colon ? problem.substr(comma + 2, colon - comma - 2) : "";
        for (size_t start = 0, end; start < names.size(); start = end + 1) {
            end = std::min(names.find_first_of("/.[]", start), names.size());
            if (end > start) path.push_back(names.substr(start, end - start));
        }
        for (const char* start : {"no such property: ", "there is no template ", "there is no node at "})
            if (text.starts_with(start)) culprit = text.substr(std::strlen(start));
        if (size_t value = text.find("no such value: \""); value != text.npos)
            culprit = text.substr(value + 16, text.find('"', value + 16) - value - 16);
        if (size_t end = text.find(": no such field"); end != text.npos) {
            size_t start = text.find_last_of(".]", end) + 1;
            culprit = text.substr(start, end - start);
        }
        if (text == "no such component" && !path.empty()) text = (culprit = path.back()) + ": " + text;
        if (size_t handler = text.find(" has a handler "); handler != text.npos)  // "nothing at .. has a"
            culprit = text.substr(11, handler - 11) + ":" + text.substr(handler + 15);
    }
};

/// The place of a quoted text in the content, if there is only one: preferably in this file.
const Packer::Place* OnlyPlaceOf(Packer& packer, const std::string& text, const std::string& file) {
    std::vector<const Packer::Place*> here, elsewhere;
    auto [place, end] = packer.Mentions().equal_range(text);
    for (; place != end; ++place)
        if (place->second.file.ends_with(".json"))
            (place->second.file == file ? here : elsewhere).push_back(&place->second);
    const auto& places = here.empty() ? elsewhere : here;
    return places.size() == 1 ? places[0] : nullptr;
}

void Check(Packer& packer, const Place& at, const std::string& what, const std::vector<Json>& nodes) {
    static std::map<std::string, Json, std::less<>> read;
    TreeBuilder builder(what, [](std::string_view name) {
        auto known = read.find(name);
        if (known == read.end())
            known = read.emplace(name, Resources::LoadJson(name, Resources::k_template)).first;
        return known->second;
    });
    std::vector<Json> flat;
    for (const Json& node : nodes) flat.push_back(builder.Flatten(node));
    std::vector<std::string> problems;
    std::vector<Ref<Node>> tops = builder.Build(flat, nullptr);
    for (Ref<Node> top : tops) {
        for (const std::string& missing : TreeBuilder::MissingReferences(*top))
            problems.push_back(what + ", " + missing);
        top->ForEachInTree(true, [&](Node& node) {
            for (const Component* component : node.Components())
                for (const FieldInfo& field : component->GetType().fields().All())
                    packer.AddNames(at.file, *field.type, field.In(component));
        });
    }
    for (Ref<Node> node : tops) DestroyNow(node);  // not earlier, as they may refer to each other
    problems.insert(problems.begin(), builder.Problems().begin(), builder.Problems().end());
    std::string name = what.substr(what.find(' ') + 1);
    auto says = [](const char* what) {
        return [=](const std::string& problem) { return problem.find(what) != problem.npos; };
    };
    if (std::ranges::any_of(problems, says(": there is no template "))) {  // then its nodes are missing, too
        std::erase_if(problems, says(": there is no node at "));
        std::erase_if(problems, says(": the reference is not set"));
    }
    for (const std::string& each : problems) {
        Problem problem(each);
        if (const Packer::Place* place = OnlyPlaceOf(packer, problem.culprit, at.file)) {
            packer.Problem(place->file, place->line, place->column, problem.text);
            continue;
        }
        std::vector<std::string> words{"\"" + name + "\""};
        for (const std::string& word : problem.path) words.push_back("\"" + word + "\"");
        packer.ProblemAt(at.file, at.text, words, each);
    }
}
}  // namespace

void PackTemplates(Packer& packer) {
    struct Item {
        Place place;
        std::string what;
        std::vector<Json> nodes;
    };
    std::vector<Item> items;
    std::map<std::string, fs::path> owners;
    std::vector<fs::path> files = packer.Files("templates", {".json"});
    for (const fs::path& file : packer.Files("effects", {".json"})) files.push_back(file);
    for (const fs::path& file : files) {
        Place place{file, Files::Read(file)};
        for (auto& [name, node] : packer.ReadJson(file).Members()) {
            if (auto [owner, isNew] = owners.emplace(name, file); !isNew)
                packer.ProblemAt(file, place.text, {"\"" + name + "\""},
                                 "the template is also in " + owner->second.string());
            Json named = node;
            if (!named.Has("name")) named.Set("name", name);
            packer.Write(name + std::string(Resources::k_template), named.Text());
            if (!node["part"].AsBool()) items.push_back({place, "template " + name, {named}});
        }
    }
    for (const fs::path& file : packer.Files("scenes", {".json"})) {
        Place place{file, Files::Read(file)};
        Json nodes = packer.ReadJson(file);
        packer.Write(file.stem().string() + std::string(Resources::k_scene), nodes.Text());
        items.push_back({place, "scene " + file.stem().string(), nodes.Items()});
    }
    // The templates are complete now, so references between them can be checked.
    packer.DeleteOthers(Resources::k_template);
    for (const Item& item : items) Check(packer, item.place, item.what, item.nodes);
}
