#include "engine/text/Localization.h"

#include <algorithm>
#include <array>

#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/drawing/TextLayout.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Device.h"
#include "engine/text/Csv.h"

namespace {
constexpr const char* k_languageKey = "LanguageCode";
constexpr std::array<std::string_view, 14> k_codes = {"en",    "de",    "ru", "pt", "fr", "nl", "sv",
                                                      "zh-CN", "zh-TW", "ja", "es", "ko", "it", "th"};
constexpr size_t k_english = 0;

size_t IndexOf(std::string_view code) {
    return size_t(std::ranges::find(k_codes, code) - k_codes.begin());
}

std::string DeviceLanguage() {
    if (Device::Language() == SystemLanguage::ChineseSimplified) return "zh-CN";
    if (Device::Language() == SystemLanguage::ChineseTraditional) return "zh-TW";
    std::string code = Device::Locale().substr(0, 2);
    return IndexOf(code) < k_codes.size() ? code : "en";
}

struct Terms {
    using Texts = std::array<std::string, k_codes.size()>;
    Map<std::string, Texts> all;
    std::string code;
    size_t language = k_english;
    bool isLoaded = false;

    Terms() { Speak(Preferences::GetText(k_languageKey, DeviceLanguage())); }
    void Speak(std::string_view newCode) {
        code = newCode;
        language = IndexOf(code);
        SetTextLanguage(code);
    }
    std::string Find(std::string_view term, size_t inLanguage) const {
        const Texts* texts = all.Find(term);
        if (!texts) return {};
        bool isThere = inLanguage < k_codes.size() && !(*texts)[inLanguage].empty();
        return (*texts)[isThere ? inLanguage : k_english];
    }
    static Terms& Get() { return Static<Terms>(); }
};
}  // namespace

void Localization::Initialize() {
    if (std::exchange(Terms::Get().isLoaded, true)) return;
    std::string folder = Files::Join(Places::Package(), "terms");
    for (const std::string& file : Files::List(folder))
        if (file.ends_with(".csv"))
            Import(file.substr(0, file.size() - 4), Files::TryRead(Files::Join(folder, file)).value_or(""));
}

std::string Localization::Get(std::string_view term) {
    return Terms::Get().Find(term, Terms::Get().language);
}
std::string Localization::Get(std::string_view term, std::string_view code) {
    return Terms::Get().Find(term, IndexOf(code));
}

std::string Localization::LanguageCode() {
    return Terms::Get().code;
}

void Localization::SetLanguageCode(std::string_view code) {
    Terms::Get().Speak(code);
    Preferences::SetText(k_languageKey, std::string(code));
    Preferences::Save();
}
void Localization::ForgetLanguage() {
    Preferences::Delete(k_languageKey);
}
void Localization::ReadLanguage() {
    Terms::Get().Speak(Preferences::GetText(k_languageKey, DeviceLanguage()));
}

void Localization::Import(std::string_view category, std::string_view csv) {
    std::vector<CsvRow> rows = ParseCsv(csv);
    if (rows.empty()) return;
    std::vector<size_t> languages;
    for (const std::string& caption : rows[0].cells) languages.push_back(IndexOf(caption));
    for (size_t row = 1; row < rows.size(); ++row) {
        const std::vector<std::string>& cells = rows[row].cells;
        Terms::Texts& texts = Terms::Get().all.GetOrAdd(std::string(category) + "/" + cells[0]);
        for (size_t i = 1; i < std::min(cells.size(), languages.size()); ++i)
            if (languages[i] < k_codes.size() && !cells[i].empty()) texts[languages[i]] = cells[i];
    }
}
