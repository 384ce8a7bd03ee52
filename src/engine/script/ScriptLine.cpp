#include "engine/script/ScriptLine.h"

#include <map>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Screen.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiTouchBox.h"

namespace {
struct PlaceWord {
    size_t words;
    ScriptLine::PlaceOf place;
};
std::map<std::string, PlaceWord, std::less<>>& PlaceWords() {
    static auto* words = new std::map<std::string, PlaceWord, std::less<>>;
    return *words;
}

bool IsInWindow(Vector2 pixels) {
    return Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(pixels);
}

/// Whether the node's path ends with the name, or the node shows the text.
bool IsCalled(const Node& node, const std::string& name, const std::string& text) {
    std::string path = "/" + node.Path();
    for (size_t mark; (mark = path.find("(Clone)")) != path.npos;) path.erase(mark, 7);
    Ref<UiLabel> label = node.GetComponent<UiLabel>();
    return path.ends_with("/" + name) || (label && label->Text() == text);
}

/// The middle of a node that a finger can reach: the first with that name, or with "Buy:3" the third.
Vector2 PlaceOfNode(std::string name) {
    int number = 1;
    if (size_t colon = name.rfind(':'); colon != name.npos)
        if (auto given = TryParse<int>(name.substr(colon + 1))) {
            number = *given;
            name.resize(colon);
        }
    std::string problem = "there is no " + name + " to touch", text = Localization::Get(name);
    if (text.empty()) text = name;
    std::optional<Vector2> place;
    auto look = [&](const Node& node) {
        if (place || !node.IsInSight() || !IsCalled(node, name, text)) return;
        Ref<UiTouchBox> box = node.GetComponent<UiTouchBox>();
        Ref<UiWidget> widget = node.GetComponent<UiWidget>();
        if (!box && !widget) return;
        Vector2 middle = UiEvents::InPixels(node, box ? box->LocalRect() : widget->LocalRect()).Center();
        // A text is touched through what is under it, which needn't be above it in the tree.
        Ref<Node> met = UiEvents::NodeAt(middle);
        bool isMet = box ? met == &node : met && met->GetComponent<UiTouchBox>()->Order() <= widget->Queue();
        if (!IsInWindow(middle))
            problem = node.Path() + " is outside the window";
        else if (!isMet)
            problem = node.Path() + (met ? " is covered by " + met->Path() : " can't be touched");
        else if (--number == 0)
            place = middle;
    };
    for (const Ref<Node>& top : TopNodes()) top->ForEachInTree(false, look);
    if (place) return *place;
    throw InvalidOperation(problem);
}
}  // namespace

ScriptLine::ScriptLine(std::string_view line) : m_words(Console::Split(line)) {}

std::string ScriptLine::Word() {
    if (IsDone()) throw FormatError("something is missing at the end of the line");
    return m_words[m_at++];
}

double ScriptLine::Number() {
    std::string word = Word();
    if (auto number = TryParse<double>(word)) return *number;
    throw FormatError(word + " is no number");
}

Vector2 ScriptLine::Place() {
    std::string word = Word();
    if (auto x = TryParse<double>(word)) return {float(*x), float(Screen::Height() - Number())};
    auto found = PlaceWords().find(word);
    if (found == PlaceWords().end()) return PlaceOfNode(word);
    std::vector<std::string> words;
    while (words.size() < found->second.words) {
        words.push_back(Word());
        word += " " + words.back();
    }
    Vector2 pixels = found->second.place(words);
    if (!IsInWindow(pixels)) throw InvalidOperation(word + " is outside the window");
    if (Ref<Node> above = UiEvents::NodeAt(pixels))
        throw InvalidOperation(word + " is covered by " + above->Path());
    return pixels;
}

std::vector<std::string> ScriptLine::Rest() {
    std::vector<std::string> rest(m_words.begin() + ptrdiff_t(m_at), m_words.end());
    m_at = m_words.size();
    return rest;
}

void ScriptLine::AddPlace(std::string_view word, size_t words, PlaceOf place) {
    PlaceWords()[std::string(word)] = {words, place};
}
