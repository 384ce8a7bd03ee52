#pragma once
#include <string>

#include "engine/core/Fields.h"

/// Objects that the server gives: the name of their template, and how many.
struct RewardData {
    std::string id;
    int num = 0;

    static void Describe(Fields<RewardData>& fields) {
        fields.Add<&RewardData::id>().Add<&RewardData::num>();
    }
};
