#include <algorithm>

#include "localserver/Call.h"

// The egg storage and the orb machine, paid with steam, storage points and orbs. The game distinguishes the
// codes E2, E3 and E4: the storage is closed, an earlier cell comes first, the player has too little.

namespace localserver {
namespace {
constexpr int k_unlockPrice = 600;  // for the storage and for the machine, in steam
constexpr int k_mostCells = 1500;
constexpr int k_mostCellsAhead = 10;  // the game offers one row of locked cells

pb::CLUnlockEggStorage UnlockStorage(Call& call, const pb::CLUnlockEggStorage&) {
    pb::DBEggStorage& storage = *call.info.mutable_eggstorage();
    if (!storage.unlocked()) call.Take(pb::STEAMS, k_unlockPrice, "E4");
    storage.set_unlocked(true);
    pb::CLUnlockEggStorage answer;
    *answer.mutable_storage() = storage;
    return answer;
}

pb::CLUnlockCell UnlockCell(Call& call, const pb::CLUnlockCell& request) {
    pb::DBEggStorage& storage = *call.info.mutable_eggstorage();
    if (!storage.unlocked()) throw Refusal{400, "E2"};
    bool isRepeated = request.has_order() && call.IsPaid(request.order().order_id(), "E1");
    int more = isRepeated ? 0 : std::min(request.cell_index(), k_mostCells) - storage.size();
    if (more > k_mostCellsAhead) throw Refusal{400, "E3"};
    if (more > 0) {
        // The cells in the table cost something else, which the game has already taken.
        int sold = 0;
        for (int cell = storage.size() + 1; cell <= storage.size() + more; ++cell)
            if (!call.tables.storageCells.Find("ID", std::to_string(cell))) ++sold;
        call.Take(pb::ESTORE, sold * call.tables.Global("EggStorage_CellUnlockCost", 1), "E4");
        storage.set_size(storage.size() + more);
    }
    if (request.has_order() && !isRepeated)  // the game takes the gold, which it stores itself
        call.Remember(request.order().order_id(), pb::GOLDEN, 0, std::max(request.order().egg_cnt(), 1));
    pb::CLUnlockCell answer;
    *answer.mutable_storage() = storage;
    return answer;
}

/// Orders that never arrived are refused from now on, as the game doesn't pay for them.
pb::CLUnlockOrders UnlockOrders(Call& call, const pb::CLUnlockOrders& request) {
    pb::CLUnlockOrders answer;
    for (const std::string& order : request.orders()) {
        if (call.IsHeld(order))
            answer.add_ret_orders(order);
        else
            call.TakeBack(order);
    }
    return answer;
}

pb::CLUnlockMachine UnlockMachine(Call& call, const pb::CLUnlockMachine&) {
    pb::DBEggStorage& storage = *call.info.mutable_eggstorage();
    if (!storage.machine_unlocked()) call.Take(pb::STEAMS, k_unlockPrice, "E4");
    storage.set_machine_unlocked(true);
    return {};
}

pb::CLMakeOrb MakeOrb(Call& call, const pb::CLMakeOrb& request) {
    call.Pay(request.order().order_id(), pb::STEAMS, request.order().egg_cnt(), "E4");
    return {};
}

pb::CLMergeOrb MergeOrb(Call& call, const pb::CLMergeOrb& request) {
    call.Pay(request.order().order_id(), pb::MACHIN, request.order().egg_cnt(), "E4");
    return {};
}

pb::CLRefundMakeOrb RefundMakeOrb(Call& call, const pb::CLRefundMakeOrb& request) {
    call.TakeBack(request.order().order_id());
    return {};
}

pb::CLCostMachine CostMachine(Call& call, const pb::CLCostMachine& request) {
    call.Pay(request.flow_id(), pb::MACHIN, call.tables.Global("OrbView_SortingCost", 10), "E4");
    return {};
}

pb::CLRecoveryFlow RecoverFlows(Call& call, const pb::CLRecoveryFlow& request) {
    for (const std::string& flow : request.ids()) call.TakeBack(flow);
    return {};
}
}  // namespace

void AddStorageCalls(Calls& calls) {
    calls.Add("/api/", UnlockStorage);
    calls.Add("/api/", UnlockCell);
    calls.Add("/api/", UnlockOrders);
    calls.Add("/api/", UnlockMachine);
    calls.Add("/api/", MakeOrb);
    calls.Add("/api/", MergeOrb);
    calls.Add("/api/", RefundMakeOrb);
    calls.Add("/api/", CostMachine);
    calls.Add("/api/", RecoverFlows);
}

}  // namespace localserver
