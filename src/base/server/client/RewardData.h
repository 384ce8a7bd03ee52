#pragma once
#include <string>

#include "data/RowReader.h"

/// Objects given by the server: the name of their template, and how many.
struct RewardData {
    ObjectName id;
    int num = 0;

    static void Describe(Fields<RewardData>& fields) {
        fields.Add<&RewardData::id>().Add<&RewardData::num>();
    }
};
