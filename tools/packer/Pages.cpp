// Policies that players of some shops read without a server: the same pages as the local server's.
#include "localserver/Pages.h"
#include "Packer.h"
#include "text/LanguageManager.h"

void PackPages(Packer& packer) {
    if (!std::filesystem::exists(packer.Content() / "terms/Pages.csv")) return;
    for (std::string page : {"yszc", "yhxy", "slts"})
        for (auto& [name, code] : LanguageManager::LocalizedLanguageNameToCode)
            packer.Write("html/" + page + (code == "en" ? "" : "." + std::string(code)) + ".html",
                         localserver::PageOf(packer.Package(), "/" + page + ".html", std::string(code)));
}
