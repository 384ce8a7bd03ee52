#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Task.h"
#include "features/orbmachine/OrbMachineData.h"

class DrawnObject;
class Level;
class MatchObjectDefinition;
struct IOrbMachineMgr;
enum class CurrencyID : int;
enum class TapBehaviorInput : int;
struct MagicPoolAction;
struct QuickEggOrder;

/// The bubble machine on its boat off the camp's shore. Steam wraps things into bubbles, magic sends bubbles
/// into the machine, and a full machine merges all of them into one.
///
/// The server takes the price of each, by an order that is on disk before (`ServerOrderMgr`). What came of it
/// is on disk together with the order's end.
class OrbMachineMgr : public Object {
public:
    static constexpr int OrbMachineMax = 60;  // bubbles
    static constexpr int UnlockPoint = 600;   // steam

    static OrbMachineMgr& GetInstance() { return Static<OrbMachineMgr>(); }
    static void Register();

    OrbMachineData MachineData;

    /// Shows the machine.
    void OnTap();
    /// From now on its boat is there.
    void ShowOrbMachine(bool isShown = true);
    Task<> UnlockWithServer();
    void SaveSettings();
    /// False when its bubbles are in order already.
    bool Sort();

    /// Puts a question over the present screen, which comes back as it was.
    static Task<bool> Ask(std::string view, std::string body, std::string more = {}, std::string object = {});

    /// "Steam: 12", for such a question.
    static std::string BalanceText(CurrencyID currency);

    // ---- What fits, and for how long ----
    /// The magic that fills the machine is at work.
    static bool IsAddOrb2MachineMode();
    bool CheckOrbMachineIsMax() const { return GetOrbMachineSpace() < 1; }
    int GetOrbMachineSpace() const;
    /// A bubble takes two minutes of magic.
    static int GetMaxCountByTime();
    static bool CanBeAdd2OrbMachine(const DrawnObject& object);
    static bool CanBecomeOrb(DrawnObject& object);
    /// Those that can become bubbles now: of the kind, or of its whole family.
    static List<Ref<DrawnObject>> QuerySameChainObjects(Ptr<MatchObjectDefinition> kind, bool onlySame);
    /// Bubbles with one such thing.
    static List<Ref<DrawnObject>> QuerySameOrbs(Ptr<MatchObjectDefinition> kind, bool onlySame);
    /// What a question about many things is about.
    Ptr<MatchObjectDefinition> ActiveDefinition() const { return m_activeDefinition; }

    // ---- What the player does (OrbMachineMgr_Orders.cpp). Refusals are shown to him ----
    Task<> ToBubbleAction(Ref<DrawnObject> object);
    /// Many at once, for a film.
    Task<> StartMakeOrbChain(Ref<DrawnObject> object);
    Task<> StartAddOrb2Machine(Ref<DrawnObject> orb);
    /// All bubbles like it.
    Task<> ShowAddMachinePanel(Ref<DrawnObject> orb);
    /// A tap takes one bubble or all like it, as the player chose; this does the other.
    void OnLongTouch(Ref<DrawnObject> orb);
    /// True when all became one.
    Task<bool> MergeOrbs();
    /// One comes back to the camp.
    Task<> ExitOrbMachine(Shared<LootBundle> bundle);

private:
    static void FollowGame();
    static void AddTools();
    void Init();
    void EnterHome();
    void SpawnShip();
    void ExitHome();
    Task<> StartTick();

    // Whether a tap did something here.
    bool CheckMakeBubble(Ref<DrawnObject> object, TapBehaviorInput input);
    bool CheckMergeBubble(Ref<DrawnObject> object, TapBehaviorInput input);
    void Add(Ref<DrawnObject> orb, bool onlyOne);

    bool Asks(OrbMachineSettingsEnum flag) const { return MachineData.IsSettingEnabled(flag); }
    bool RefuseToAdd(const Ref<DrawnObject>& orb) const;
    enum class Answer { Paid, Refused, TimedOut };
    static Task<Answer> SendMakeOrbSingle2Server(QuickEggOrder order, float minTime, bool quiet);
    static Task<bool> Add2MachineServer(QuickEggOrder order);
    static Task<> RefundAddMachineOrder(QuickEggOrder order);
    static Task<> RefundMakeOrbOrder(QuickEggOrder order);
    static void ToBubbleSingleOnly(const Ref<DrawnObject>& object);
    void AddSingleBundle(const Ref<DrawnObject>& orb);
    /// Lets a bubble with that loot go ashore; false, and nothing changed, when the player has left the camp.
    bool PutAshore(LootBundle& loot, bool isMerged);
    static void CheckBubbleMode();

    Ref<DrawnObject> _drawnShip;
    Ptr<MatchObjectDefinition> m_activeDefinition;
    void AddTempOrb(int count = 1) { tempOrbCnt += count; }
    void RemoveTempOrb(int count = 1) { tempOrbCnt -= count; }

    std::vector<Ptr<IOrbMachineMgr>> _mgrs;
    int tempOrbCnt = 0;  // on their way into the machine
    bool m_hasChanged = false;
    friend struct OrbMachineDataLazySave;
};
