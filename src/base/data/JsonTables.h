#pragma once
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Map.h"

/// The tables of the game's server, in its own format: files with a list of records in JSON.
namespace cfg {

class Table {
public:
    /// Throws if a record has no "id", or the same as another one.
    explicit Table(Json records) : m_records(std::move(records)) {
        for (const Json& record : m_records.Items()) {
            if (record["id"].IsNone()) throw FormatError("a record has no id: " + record.Text());
            m_byId.Add(Key(record["id"]), &record);
        }
    }
    Table(const Table&) = delete;

    const std::vector<Json>& DataList() const { return m_records.Items(); }
    /// By its number or its text; null if there is none.
    const Json* Get(const Json& id) const { return m_byId.Get(Key(id)); }

private:
    static std::string Key(const Json& id) { return id.IsText() ? id.AsText() : id.Text(); }

    Json m_records;
    Map<std::string, const Json*> m_byId;
};

struct Tables {
    /// Reads them all; the function gets the name of each file, without its extension.
    explicit Tables(const Callback<Json(std::string file)>& load)
        : TbItem(load("item_tbitem")),
          TbBilling(load("billing_tbbilling")),
          TbBonus(load("bonus_tbbonus")),
          TbMagic(load("magic_tbmagic")),
          TbLand(load("land_tbland")),
          TbSave(load("save_tbsave")),
          TbShop(load("shop_tbshop")),
          TbLimitShop(load("limitshop_tblimitshop")),
          TbEventContent(load("events_tbeventcontent")),
          TbEventManager(load("events_tbeventmanager")),
          TbVersion(load("pkg_version_tbversion")) {}

    const Table TbItem, TbBilling, TbBonus, TbMagic, TbLand, TbSave, TbShop, TbLimitShop, TbEventContent,
        TbEventManager, TbVersion;
};

}  // namespace cfg
