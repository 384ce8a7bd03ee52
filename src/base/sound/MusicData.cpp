#include "sound/MusicData.h"

#include "data/RowReader.h"

MusicData::Statics::Statics() {
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::HomeMusic))
        if (MusicData data = ReadRow<MusicData>(row); !data.ID.empty()) MusicDataMap.Set(data.ID, data);
}
