// Policies that players of some shops read without a server: the same pages as the local server has.
#include "localserver/Pages.h"
#include "Packer.h"

void PackPages(Packer& packer) {
    for (std::string page : {"yszc", "yhxy", "slts"})
        for (std::string language : {"", ".de", ".zh-CN"})
            packer.Write(
                "html/" + page + language + ".html",
                localserver::PageOf("/" + page + ".html", language.empty() ? language : language.substr(1)));
}
