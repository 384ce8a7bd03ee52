#pragma once
#include "engine/core/List.h"
#include "save/records/RecordCodec.h"

/// Lists in a save tree: parts whose keys count from 0. A missing list reads as an empty one.
/// Given; nothing in the game uses it.
struct ZoSyncUtils {
    /// Of plain values.
    template <class T>
    static ZoSyncObject SerializeList(const List<T>& items) {
        return Write(items, [](const T& item) { return item; });
    }
    /// Of records.
    template <records::Record T>
    static ZoSyncObject SerializeSyncObjectList(const List<T>& items) {
        return Write(items, [](const T& item) { return records::Export(item); });
    }

    template <class T>
    static List<T> TryDeserializeList(const ZoSyncObject& syncData, const ZoSyncObject::Key& key) {
        return Read<T>(syncData, key, [](const ZoSyncObject& list, int i) { return list.GetValue<T>(i); });
    }
    static List<ZoSyncObject> TryDeserializeSyncObjectList(const ZoSyncObject& syncData,
                                                           const ZoSyncObject::Key& key) {
        return Read<ZoSyncObject>(syncData, key,
                                  [](const ZoSyncObject& list, int i) { return list.GetSyncObject(i); });
    }
    template <records::Record T>
    static List<T> TryDeserializeSaveDataList(const ZoSyncObject& syncData, const ZoSyncObject::Key& key) {
        return Read<T>(syncData, key, [](const ZoSyncObject& list, int i) {
            T record;
            records::Import(record, list.GetSyncObject(i));
            return record;
        });
    }

private:
    template <class T, class F>
    static ZoSyncObject Write(const List<T>& items, F valueOf) {
        ZoSyncObject list;
        for (int i = 0; i < items.Count(); ++i) list.SetValue(i, valueOf(items[i]));
        return list;
    }
    template <class T, class F>
    static List<T> Read(const ZoSyncObject& syncData, const ZoSyncObject::Key& key, F itemAt) {
        ZoSyncObject list = syncData.GetSyncObject(key);
        List<T> items;
        for (int i = 0; i < list.GetCount(); ++i) items.Add(itemAt(list, i));
        return items;
    }
};
