#include "localserver/PolicyCalls.h"

#include <filesystem>
#include <vector>

namespace localserver {
namespace {
struct Chapter {
    const char *title, *text;
};
/// The same in each language, one below the other.
std::string Page(const std::vector<Chapter>& chapters) {
    std::string page =
        R"(<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Hallowfen</title>
<style>body{max-width:40em;margin:2em auto;padding:0 1em;font:1.1em/1.6 sans-serif;color:#0d3b47;background:#fff6e0}h1{color:#c8414f}</style>)";
    for (const Chapter& chapter : chapters)
        page += std::string("\n<h1>") + chapter.title + "</h1><p>" + chapter.text + "</p>";
    return page;
}

std::vector<std::string> TablesWith(Database& database, const std::string& column) {
    Rows rows = database.Query(
        "SELECT tables.name FROM sqlite_master tables, pragma_table_info(tables.name) columns"
        " WHERE tables.type = 'table' AND columns.name = ?",
        column);
    std::vector<std::string> names;
    while (rows.Next()) names.push_back(rows.Text(0));
    return names;
}
}  // namespace

const std::map<std::string, std::string>& PolicyPages() {
    static const std::map<std::string, std::string> pages = {
        {"/yhxy.html",
         Page({{"Terms of Service",
                "Hallowfen is yours to play. Please play fair, and keep what signs you in to yourself. What "
                "you buy "
                "belongs to your account. The game changes from time to time, and these terms may change "
                "with it; "
                "you are asked again then."},
               {"Nutzungsbedingungen",
                "Hallowfen darfst du gern spielen. Bitte spiele fair und behalte für dich, womit du dich "
                "anmeldest. Was "
                "du kaufst, gehört zu deinem Konto. Das Spiel ändert sich ab und zu, und diese Bedingungen "
                "vielleicht "
                "mit ihm; dann wirst du wieder gefragt."},
               {"用户协议",
                "欢迎畅玩 "
                "Hallowfen。请公平游戏，并妥善保管你的登录信息。你购买的内容归属于你的账号。游戏会不时更新，"
                "本协议也可能随之变更，届时会再次征求你的同意。"}})},
        {"/yszc.html",
         Page({{"Privacy Policy",
                "The game keeps your progress and your settings on your device. Its server has your player "
                "id, copies of "
                "your progress, and what you bought, so that nothing is lost. Nobody else gets them. Under "
                "Settings, "
                "About, Privacy you can delete all of it at any time."},
               {"Datenschutzerklärung",
                "Das Spiel speichert deinen Fortschritt und deine Einstellungen auf deinem Gerät. Sein "
                "Server hat deine "
                "Spielernummer, Kopien deines Fortschritts und deine Käufe, damit nichts verloren geht. "
                "Niemand sonst "
                "bekommt sie. Unter Einstellungen, Über, Datenschutz kannst du alles jederzeit löschen."},
               {"隐私政策",
                "游戏会在你的设备上保存进度和设置。为避免丢失，服务器会保存你的玩家编号、进度副本和购买记录，"
                "不会提供给任何第三方。你可以随时在“设置 - 关于 - 隐私”中删除全部数据。"}})},
        {"/slts.html",
         Page({{"For whom the game is",
                "Hallowfen is a calm puzzle game for players from eight years on. Children should play with "
                "their "
                "parents' consent, not for too long at a time, and not buy anything by themselves."},
               {"Für wen das Spiel ist",
                "Hallowfen ist ein ruhiges Rätselspiel für Spieler ab acht Jahren. Kinder sollten mit "
                "Erlaubnis ihrer "
                "Eltern spielen, nicht zu lange am Stück, und nichts allein kaufen."},
               {"适龄提示",
                "Hallowfen "
                "是一款轻松的益智游戏，适合八岁及以上的玩家。未成年人应在家长同意下游戏，注意控制时长，"
                "不要自行消费。"}})}};
    return pages;
}

void ForgetPlayer(Database& database, const std::string& player) {
    Rows account = database.Query("SELECT open_id FROM players WHERE id = ?", player);
    if (!account.Next()) return;
    std::string openId = account.Text(0);
    database.Script("PRAGMA secure_delete = ON");  // its bytes leave the file, too
    // A receipt that was used must not work again, whoever brings it. It says nothing of him.
    database.Run("UPDATE purchases SET player = '' WHERE player = ?", player);
    // What belongs to a player says so by either of his ids; stored files lie in a folder of that name.
    constexpr const char* k_his[][2] = {
        {"player", "player IN (?1, ?2)"},
        {"bucket", "instr(name, ?1 || '/') = 1 OR instr(name, ?2 || '/') = 1"}};
    for (auto [column, isHis] : k_his)
        for (const std::string& table : TablesWith(database, column))
            database.Run(("DELETE FROM " + table + " WHERE " + isHis).c_str(), player, openId);
    database.Run("DELETE FROM players WHERE id = ?", player);
    // What a repair has put aside.
    Rows file = database.Query("SELECT file FROM pragma_database_list WHERE name = 'main'");
    if (file.Next()) std::filesystem::remove(file.Text(0) + ".damaged");
}

}  // namespace localserver
