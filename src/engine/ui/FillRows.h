#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiGrid.h"

/// Shows a list: the grid gets one row a thing, made from the template, and `fill(row, thing)` sets it up.
/// Rows that are there already are used again, the rest go. `Row` is the template's component.
///
///     FillRows<ShopRow>(m_grid, "Shop_Row", goods, [&](ShopRow& row, const Good& good) { row.SetData(good);
///     });
template <class Row, class Things, class Fill>
List<Ref<Row>> FillRows(const Ref<UiGrid>& grid, std::string_view rowTemplate, const Things& things,
                        Fill fill) {
    List<Ref<Row>> rows;
    if (!grid) return rows;
    std::vector<Ref<Node>> spare;
    for (Ref<Node> child : grid->GetNode()->Children()) spare.push_back(child);
    size_t used = 0;
    for (const auto& thing : things) {
        Ref<Row> row;
        while (!row && used < spare.size()) {
            row = spare[used]->GetComponent<Row>();
            if (!row) Destroy(spare[used]);
            ++used;
        }
        if (!row)
            if (Ref<Node> made = AddChild(grid->GetNode(), FindTemplate(rowTemplate)))
                row = made->GetComponent<Row>();
        if (!row) break;  // the missing template is reported where it is looked up
        row->GetNode()->SetActive(true);
        fill(*row, thing);
        rows.Add(row);
    }
    for (; used < spare.size(); ++used) Destroy(spare[used]);
    grid->Reposition();
    return rows;
}
