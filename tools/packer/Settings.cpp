// Settings assets: content/settings/NAME.json, which the game reads directly. A name may have folders.
#include "JsonPlaces.h"
#include "Packer.h"
#include "data/ContentForms.h"
#include "data/RowReader.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/JsonCodec.h"
#include "engine/files/Files.h"
#include "events/features/UI_FeatureController.h"
#include "events/gacha/ZoGachaManager.h"
#include "text/LanguageManager.h"

namespace fs = std::filesystem;

namespace {
/// A live event of the local server's calendar.
struct CalendarEntry {
    int from = 0, days = 0;
    ZoLiveEventResponse record;
    static void Describe(Fields<CalendarEntry>& fields) {
        fields.Add<&CalendarEntry::from>().Add<&CalendarEntry::days>().Add<&CalendarEntry::record>();
    }
};
using Calendar = std::vector<CalendarEntry>;

struct Source {
    Packer& packer;
    fs::path file;
    std::string text;
    JsonPlaces places{text};

    void Problem(const std::string& path, const std::string& what) const {
        packer.ProblemAt(file, text, places.Of(path), path.empty() ? what : path + ": " + what);
    }

    /// Reads it into the type that the game uses, and returns that; none if nothing reads it.
    std::shared_ptr<void> Read(const std::string& form, const Json& json, const std::string& path) const {
        auto found = std::ranges::find(SettingsForms(), form, &SettingsForm::name);
        if (found == SettingsForms().end()) return nullptr;
        std::shared_ptr<void> value = found->make();
        JsonReader reader;
        reader.reportUnknown = true;
        reader.Read(json, *found->type, value.get());
        for (const std::string& problem : reader.problems) {
            size_t colon = std::min(problem.find(": "), problem.size());
            bool isInside = !path.empty();  // in a text that is JSON itself
            Problem(isInside ? path : problem.substr(0, colon),
                    isInside ? problem : problem.substr(std::min(colon + 2, problem.size())));
        }
        packer.AddNames(file, *found->type, value.get());
        return value;
    }

    void CheckSprite(const ZoEventCustomData& event, const std::string& name, const std::string& path) const {
        if (name.empty() || !MissingByForm(name).empty()) return;  // that is reported anyway
        std::string missing = MissingName(TypeOf<SpriteName>(), event.SpriteOf(name));
        if (!missing.empty()) Problem(path, missing);
    }
    void CheckEvent(const ZoLiveEventResponse& event, const std::string& path) const {
        for (const auto& [name, picture] : event.ExternalResources)
            if (!fs::exists(packer.Package() / picture.substr(std::min<size_t>(1, picture.size()))))
                Problem(path + "ExternalResources." + name, "there is no picture " + picture);
        for (auto [name, language] : LanguageManager::LocalizedLanguageNameToCode)
            if (event.GetLocalization("title", language).empty())
                Problem(path + "Localizations", "the event has no title in " + std::string(language));
        if (!event.CustomParameters || !event.RewardData)
            return Problem(path, "the event needs CustomParameters and RewardData");
        if (event.CustomParameters->levelName != event.Name)
            Problem(path + "CustomParameters.levelName", "the event has the name of another level");
        const ZoEventCustomData& data = *event.CustomParameters;
        CheckSprite(data, data.eventResourceIconSpriteName,
                    path + "CustomParameters.eventResourceIconSpriteName");
        CheckSprite(data, data.eventTimedOfferIconSpriteName,
                    path + "CustomParameters.eventTimedOfferIconSpriteName");
        if (event.GachaData)
            for (const auto& [name, vault] : event.GachaData->GachaTierMap)
                if (!std::ranges::count(ZoGachaManager::k_keys, name))
                    Problem(path + "GachaData.GachaTierMap." + name, "there is no such vault");
        const auto& tiers = event.RewardData->Tiers;
        for (size_t i = 1; i < tiers.size(); ++i)
            if (tiers[i].Tier <= tiers[i - 1].Tier)
                Problem(path + "RewardData.Tiers[" + std::to_string(i) + "].Tier",
                        "expected more than before");
        for (const auto& [name, settings] : event.CustomParameters->UILevelFeaturesConfig) {
            std::string place = path + "CustomParameters.UILevelFeaturesConfig." + name;
            try {
                if (!Read(ILevelFeature::k_settings + name, Json::Parse(settings), place))
                    Problem(place, "there is no such feature");
            } catch (const FormatError& error) {
                Problem(place, error.what());
            }
        }
    }
};
}  // namespace

void PackSettings(Packer& packer) {
    const std::string calendar = "events/Calendar", firstEvent = "events/InitalEvent";
    RegisterSettings<Calendar>(calendar);
    for (const fs::path& file : packer.Files("settings", {".json"})) {
        Json json = packer.ReadJson(file);
        if (json.IsNone()) continue;
        fs::path inPackage = fs::relative(file, packer.Content() / "settings");
        packer.Write(inPackage, json.Text());

        Source source{packer, file, Files::Read(file)};
        std::string name = fs::path(inPackage).replace_extension();
        std::shared_ptr<void> value = source.Read(name, json, "");
        if (!value) source.Problem("", "nothing reads the settings " + name);
        if (name == firstEvent) source.CheckEvent(*static_cast<ZoLiveEventResponse*>(value.get()), "");
        if (name != calendar) continue;
        const Calendar& events = *static_cast<Calendar*>(value.get());
        std::set<int> taken;
        for (size_t i = 0; i < events.size(); ++i) {
            std::string place = "[" + std::to_string(i) + "].";
            if (events[i].from < 0 || events[i].from > 6 || events[i].days < 1 || events[i].days > 7)
                source.Problem(place + "from", "the days of a week are 0 to 6");
            else
                for (int day = 0; day < events[i].days; ++day)
                    if (!taken.insert((events[i].from + day) % 7).second)
                        source.Problem(place + "from", "another event has one of its days");
            source.CheckEvent(events[i].record, place + "record.");
        }
    }
}
