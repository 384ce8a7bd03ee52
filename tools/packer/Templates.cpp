// Templates and scenes. A file of content/templates/ or content/effects/ holds any number of templates by
// name; one of content/scenes/ is a scene. Both are checked by building them.
#include <map>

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

std::vector<std::string> Words(const std::string& problem) {
    // "template X, Top/Kid.Component.field: why" leads to the line through its names.
    std::vector<std::string> words;
    size_t comma = problem.find(", "), colon = problem.find(": ");
    if (comma == problem.npos || colon < comma) return words;
    std::string path = problem.substr(comma + 2, colon - comma - 2);
    for (size_t start = 0, end; start < path.size(); start = end + 1) {
        end = std::min(path.find_first_of("/.[]", start), path.size());
        if (end > start) words.push_back("\"" + path.substr(start, end - start) + "\"");
    }
    return words;
}

void Check(Packer& packer, const Place& place, const std::string& what, const std::vector<Json>& nodes) {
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
                    packer.AddNames(place.file, *field.type, field.In(component));
        });
    }
    for (Ref<Node> node : tops) DestroyNow(node);  // only now: they may refer to each other
    problems.insert(problems.begin(), builder.Problems().begin(), builder.Problems().end());
    std::string name = what.substr(what.find(' ') + 1);
    for (const std::string& problem : problems) {
        std::vector<std::string> words = Words(problem);
        words.insert(words.begin(), "\"" + name + "\"");
        packer.ProblemAt(place.file, place.text, words, problem);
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
    // Now that all are there, those that name each other can be checked.
    for (const Item& item : items) Check(packer, item.place, item.what, item.nodes);
}
