#include "text/ScriptLocalization.h"

#include "core/app/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/text/Localization.h"

namespace {
struct RegisterLocalization {
    Map<std::string, std::string> texts;
};
}  // namespace

std::string ScriptLocalization::Get(std::string_view term) {
    return Localization::Get(term);
}

std::string ScriptLocalization::GetAdv(std::string_view term, std::string_view defaultText) {
    std::string text = Get(term);
    if (!GameDebugHelper::S().isDebugMode || !text.empty() || term.empty()) return text;
    std::string mark = "[" + std::string(term) + "]\n";
    if (auto* registered = Static<RegisterLocalization>().texts.Find(term)) return mark + *registered;
    LogError("[本地化]没有找到该Term:[" + std::string(term) +
             "]对应的本地化内容,应该通过Register注册新加入的文字");
    return defaultText.empty() ? std::string(term) : mark + std::string(defaultText);
}

void ScriptLocalizationRegister::Register(std::string_view term, std::string_view text) {
    Static<RegisterLocalization>().texts.Set(std::string(term), std::string(text));
}
