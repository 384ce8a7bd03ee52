#include "engine/drawing/SortingGroup.h"

#include "engine/core/Json.h"
#include "engine/drawing/Stage.h"

SortingGroup::SortingGroup() : m_age(Stage::NextAge()) {}

void SortingGroup::OnEnable() {
    Stage::Get().GroupsChanged(+1);
}
void SortingGroup::OnDisable() {
    Stage::Get().GroupsChanged(-1);
}

void SortingGroup::Describe(Fields<SortingGroup>& fields) {
    fields.Add("sortingLayer", &SortingGroup::m_layer).Add("order", &SortingGroup::m_order);
}
