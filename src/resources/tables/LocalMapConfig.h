#pragma once

#include "resources/tables/LocalTable.h"

/// The row of an id in a map of shared rows; null for an unknown one.
template<class Map>
const typename Map::mapped_type& FindRow(const Map& rows, int id) {
    static const typename Map::mapped_type none{};
    const auto found = rows.find(id);
    return found == rows.end() ? none : found->second;
}

/// A table whose file holds its rows as a map by id.
template<class T, class U>
class LocalMapConfig : public CLocalConfig<T> {
public:
    std::unordered_map<int, base::Shared<U>> data;

    /// Null for an unknown id.
    const base::Shared<U>& GetData(int id) const { return FindRow(data, id); }
    bool HaveData(int id) const { return data.contains(id); }
    base::VariantList GetDataObject(int id) const override { return {base::ToVariant(GetData(id))}; }
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("data", data);
    }
};

/// A table whose file holds its rows as a list, and whose key is another member than `id`.
template<class T, class U, int U::*Key>
class LocalListConfig : public LocalMapConfig<T, U> {
public:
    std::vector<base::Shared<U>> dataList; // until Init

    void Init() override {
        for (const base::Shared<U>& row : std::exchange(dataList, {}))
            if (row && !this->data.emplace((*row).*Key, row).second)
                this->ReportRepeated(base::ClassOf<T>(), (*row).*Key);
    }

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }
};
