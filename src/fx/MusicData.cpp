#include "fx/MusicData.h"

#include "data/RowReader.h"

void MusicData::LoadMusicData() {
    for (const ExcelRow& row : ExcelTextDatabaseLoader("HomeMusic"))
        if (MusicData data = ReadRow<MusicData>(row); !data.ID.empty()) S().MusicDataMap.Set(data.ID, data);
}
