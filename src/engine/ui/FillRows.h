#pragma once
#include <string_view>

#include "engine/core/Scene.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiGrid.h"

/// Shows a list: the grid gets one row per thing, made from the template and set up by `fill(row, thing)`.
/// Existing rows are reused, surplus ones are removed; other children of the grid stay. `Row` is the
/// template's component. If rows can come or go under the finger, it must call `UiIntent::RenewMoved`
/// when it gets another thing: nothing else notices.
///
///     FillRows<ShopRow>(m_grid, "Shop_Row", goods,
///                       [](ShopRow& row, const Good& good) { row.SetData(good); });
template <class Row, class Things, class Fill>
List<Ref<Row>> FillRows(const Ref<UiGrid>& grid, std::string_view rowTemplate, const Things& things,
                        Fill fill) {
    List<Ref<Row>> rows;
    if (!grid) return rows;
    std::vector<Ref<Row>> spare;
    for (Ref<Node> child : grid->GetNode()->Children())
        if (Ref<Row> row = child->GetComponent<Row>()) spare.push_back(row);
    size_t used = 0;
    for (const auto& thing : things) {
        Ref<Row> row = used < spare.size() ? spare[used++] : nullptr;
        if (!row)
            if (Ref<Node> made = AddChild(grid->GetNode(), FindTemplate(rowTemplate)))
                row = made->GetComponent<Row>();
        if (!row) break;  // a missing template has already been reported
        row->GetNode()->SetActive(true);
        fill(*row, thing);
        rows.Add(row);
    }
    for (; used < spare.size(); ++used) Destroy(spare[used]->GetNode());
    grid->Reposition();
    return rows;
}
