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
/// into the machine, and a full machine merges them all into one.
///
/// The server takes the price of each step, through an order that is on disk first (`ServerOrderMgr`). The
/// result is on disk together with the end of the order.
class OrbMachineMgr : public Object {
public:
    static constexpr int OrbMachineMax = 60;  // bubbles
    static constexpr int UnlockPoint = 600;   // steam, to unlock it

    static OrbMachineMgr& GetInstance() { return Static<OrbMachineMgr>(); }
    static void Register();

    OrbMachineData MachineData;

    /// Opens the machine's screen.
    void OnTap();
    /// Shows its boat from now on.
    void ShowOrbMachine(bool isShown = true);
    Task<> UnlockWithServer();
    void SaveSettings();
    /// False if its bubbles are already sorted.
    bool Sort();

    /// Shows a question over the current screen, which returns unchanged.
    static Task<bool> Ask(std::string view, std::string body, std::string more = {}, std::string object = {});

    /// "Steam: 12", for these questions.
    static std::string BalanceText(CurrencyID currency);

    // ---- What fits, and for how long ----
    /// Whether the magic that fills the machine is active.
    static bool IsAddOrb2MachineMode();
    bool CheckOrbMachineIsMax() const { return GetOrbMachineSpace() < 1; }
    int GetOrbMachineSpace() const;
    /// A bubble takes two minutes of magic.
    static int GetMaxCountByTime();
    static bool CanBeAdd2OrbMachine(const DrawnObject& object);
    static bool CanBecomeOrb(DrawnObject& object);
    /// The objects that can now become bubbles: of that kind, or of its whole family.
    static List<Ref<DrawnObject>> QuerySameChainObjects(Ptr<MatchObjectDefinition> kind, bool onlySame);
    /// Bubbles with a single such thing.
    static List<Ref<DrawnObject>> QuerySameOrbs(Ptr<MatchObjectDefinition> kind, bool onlySame);
    /// The kind in a question about many things.
    Ptr<MatchObjectDefinition> ActiveDefinition() const { return m_activeDefinition; }

    // ---- The player's actions (OrbMachineMgr_Orders.cpp). Refusals are shown ----
    Task<> ToBubbleAction(Ref<DrawnObject> object);
    /// Many at once, for a film.
    Task<> StartMakeOrbChain(Ref<DrawnObject> object);
    Task<> StartAddOrb2Machine(Ref<DrawnObject> orb);
    /// Takes all bubbles like it.
    Task<> ShowAddMachinePanel(Ref<DrawnObject> orb);
    /// A tap takes one bubble or all like it, as the player prefers; a long touch does the opposite.
    void OnLongTouch(Ref<DrawnObject> orb);
    /// True if all became one.
    Task<bool> MergeOrbs();
    /// Returns a bubble to the camp.
    Task<> ExitOrbMachine(Shared<LootBundle> bundle);

private:
    static void FollowGame();
    static void AddTools();
    void Init();
    void EnterHome();
    void SpawnShip();
    void ExitHome();
    Task<> StartTick();

    // Whether the tap was used here.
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
    /// Puts a bubble with that loot ashore. False, with nothing changed, if the player has left the camp.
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
