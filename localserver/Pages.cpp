#include "localserver/Pages.h"

#include <array>

#include "localserver/Call.h"

namespace localserver {
namespace {
struct Page {
    const char* path;
    std::array<const char*, 3> words;  // English, German, Chinese
};
constexpr Page k_pages[] = {
    {"/yszc.html",
     {R"(<p>Hallowfen keeps your camp and your settings on this device. You have a player number; your name isn't asked for.</p>
<p>When you sign in, the game's server keeps your player number, what you own in the game, and copies of your camp, so that you find it again on another device.</p>
<p>The game notes how it was started, what it costs and where it fails, so that it can get better. Nothing of this says who you are.</p>
<p>You can sign out at any time, and have everything deleted that the game keeps of you.</p>)",
      R"(<p>Hallowfen bewahrt dein Camp und deine Einstellungen auf diesem Gerät auf. Du hast eine Spielernummer; nach deinem Namen wird nicht gefragt.</p>
<p>Wenn du dich anmeldest, behält der Server des Spiels deine Spielernummer, was du im Spiel besitzt, und Kopien deines Camps, damit du es auf einem anderen Gerät wiederfindest.</p>
<p>Das Spiel hält fest, wie es gestartet wurde, was es braucht und wo es versagt, damit es besser werden kann. Nichts davon sagt, wer du bist.</p>
<p>Du kannst dich jederzeit abmelden und alles löschen lassen, was das Spiel von dir aufbewahrt.</p>)",
      R"(<p>Hallowfen 将你的营地和设置保存在本设备上。你只有一个玩家编号，我们不会询问你的姓名。</p>
<p>登录后，游戏服务器会保存你的玩家编号、你在游戏中拥有的物品以及营地的副本，以便你在其他设备上继续游戏。</p>
<p>游戏会记录启动情况、资源占用和故障，以便改进。这些内容都不会表明你的身份。</p>
<p>你可以随时退出登录，并要求删除游戏保存的所有关于你的数据。</p>)"}},
    {"/yhxy.html",
     {R"(<p>Welcome to Hallowfen! You may play it as often as you like, for yourself.</p>
<p>Your account is yours alone: please don't sell it or give it away.</p>
<p>What you earn or buy in the game can be used in the game only, and can't be changed back into money.</p>
<p>Please play fair. Who changes the game or its server to have more than others may lose his account.</p>)",
      R"(<p>Willkommen in Hallowfen! Du darfst es für dich selbst spielen, so oft du magst.</p>
<p>Dein Konto gehört dir allein: Bitte verkaufe oder verschenke es nicht.</p>
<p>Was du im Spiel verdienst oder kaufst, gilt nur im Spiel und lässt sich nicht in Geld zurücktauschen.</p>
<p>Bitte spiele fair. Wer das Spiel oder seinen Server verändert, um mehr zu haben als andere, kann sein Konto verlieren.</p>)",
      R"(<p>欢迎来到 Hallowfen！你可以尽情地自己游玩。</p>
<p>账号仅供你本人使用，请勿出售或转让。</p>
<p>在游戏中获得或购买的物品只能在游戏内使用，不能兑换成现金。</p>
<p>请公平游戏。通过修改游戏或服务器来获取不当利益的玩家可能会失去账号。</p>)"}},
    {"/slts.html",
     {R"(<p>Hallowfen is made for players from 8 years on.</p>
<p>It is a quiet puzzle: things are merged, land is healed, dragons grow. Zomblins are driven off; nobody bleeds.</p>
<p>Some things can be bought. Grown-ups can lock purchases in the settings.</p>
<p>Please take a break now and then. Your camp waits for you.</p>)",
      R"(<p>Hallowfen ist für Spieler ab 8 Jahren gemacht.</p>
<p>Es ist ein ruhiges Rätselspiel: Dinge werden verbunden, Land wird geheilt, Drachen wachsen. Zomblins werden vertrieben; niemand blutet.</p>
<p>Manches kann gekauft werden. Erwachsene können Käufe in den Einstellungen sperren.</p>
<p>Bitte mach ab und zu eine Pause. Dein Camp wartet auf dich.</p>)",
      R"(<p>Hallowfen 适合 8 岁及以上的玩家。</p>
<p>这是一款轻松的益智游戏：合成物品、治愈土地、养育小龙。僵布林只会被赶走，没有血腥内容。</p>
<p>部分物品需要购买。家长可以在设置中锁定购买功能。</p>
<p>请适当休息，你的营地会一直等着你。</p>)"}},
    {"/tips.html",
     {R"(<p>Five alike give two. Wait for the fifth before you merge.</p>
<p>Tap a plant, and a dragon picks it. Tired dragons sleep in a home and come back rested.</p>
<p>Land heals where things merge. Merge at the edge of dead land.</p>
<p>Levels can be won again: each time they leave you an egg or a chest.</p>
<p>When the camp is full, merge the small things first, and put the rest into the trash.</p>)",
      R"(<p>Fünf Gleiche ergeben zwei. Warte auf das fünfte, bevor du verbindest.</p>
<p>Tippe auf eine Pflanze, und ein Drache pflückt sie. Müde Drachen schlafen in einem Haus und kommen ausgeruht zurück.</p>
<p>Land heilt dort, wo Dinge sich verbinden. Verbinde am Rand von totem Land.</p>
<p>Levels lassen sich noch einmal gewinnen: Jedes Mal bleibt dir ein Ei oder eine Truhe.</p>
<p>Ist das Camp voll, dann verbinde zuerst die kleinen Dinge und wirf den Rest weg.</p>)",
      R"(<p>五个相同的物品能合成两个。凑齐第五个再合成。</p>
<p>点击植物，龙就会去采摘。疲倦的龙在小屋里睡一觉，醒来精神饱满。</p>
<p>合成会治愈周围的土地。请在死地边缘合成。</p>
<p>关卡可以反复获胜：每次都会留给你一颗蛋或一个宝箱。</p>
<p>营地满了，就先合成小物品，再把多余的丢进垃圾桶。</p>)"}}};
}  // namespace

std::string PageOf(const std::string& path, const std::string& language) {
    size_t column = language.rfind("de", 0) == 0 ? 1 : language.rfind("zh", 0) == 0 ? 2 : 0;
    for (const Page& page : k_pages)
        if (path == page.path)
            return std::string("<!DOCTYPE html><meta charset=\"utf-8\"><title>Hallowfen</title>") +
                   page.words[column];
    throw Refusal{404, "E_NOROUTE"};
}

}  // namespace localserver
