#pragma once

#include "base/ClassRegistry.h"
#include "base/Shared.h"
#include "base/Statics.h"
#include "logic/config/TableWatch.h"

#include <string>
#include <unordered_map>
#include <vector>

/// A table of the local world, stored as one object in a data file of its class's name.
class ILocalConfig {
public:
    virtual ~ILocalConfig() = default;

    /// Reads the table from its sources, in development.
    virtual void Load();
    /// Builds what the file doesn't hold. It may be called again.
    virtual void Init() {}
    /// The entry of an id for tools that know nothing of the table's class; some tables answer with none.
    virtual base::VariantList GetDataObject(int /*id*/) const { return {}; }
    base::VariantList GetInstanceData(int id) const { return GetDataObject(id); }
    void SetFlag(std::string s) { flag = std::move(s); }

    template<class V>
    void Fields(V& v) {
        v("flag", flag);
    }

protected:
    ILocalConfig() = default;

    /// The table of a class as the loader has it. Null when its file is missing or damaged, which is logged the first
    /// time; InvalidCast when it holds another class.
    static std::shared_ptr<ILocalConfig> Find(const base::ClassInfo* type, bool& isReported);
    /// For `Init`: the first row of an id stays, the others are logged.
    static void ReportRepeated(const base::ClassInfo* type, int id);

    bool dicInited = false; // what Init builds is there

private:
    std::string flag;
};

/// Gives each table its one object, taken from the loader when it is first asked for, and again when tables have been
/// loaded since:
///
///     class SysMessageConfig : public CLocalConfig<SysMessageConfig> { … };
///     SysMessageConfig::Instance().GetData(7);
///
/// The class is registered under the name that data files give it. Whoever keeps a row shares it.
template<class T>
class CLocalConfig : public ILocalConfig {
public:
    /// An empty table as long as there is none.
    static T& Instance() {
        State& state = state_.Get();
        if (state.tables.HaveChanged()) state.instance.reset();
        if (!state.instance) {
            const std::shared_ptr<ILocalConfig> found = Find(base::ClassOf<T>(), state.isReported);
            if (!found) return state.none;
            found->Init();
            state.instance = std::static_pointer_cast<T>(found);
        }
        return *state.instance;
    }
    /// The next use asks the loader again.
    static void Destrory() { state_.Get().instance.reset(); }

protected:
    /// For `Init`: moves the rows of a stored list into a map by one of their members.
    template<class U, class Map, class Key>
    static void IndexRows(std::vector<base::Shared<U>>& list, Map& map, Key U::*key) {
        for (const base::Shared<U>& row : std::exchange(list, {}))
            if (row && !map.emplace((*row).*key, row).second) ReportRepeated(base::ClassOf<T>(), (*row).*key);
    }

private:
    struct State {
        std::shared_ptr<T> instance;
        ClientLogic::TableWatch tables;
        T none;
        bool isReported = false;
    };
    static inline base::StaticSlot<State, base::ResetStage::World> state_;
};

/// Base of rows with a key.
struct DictConfigItem {
    virtual ~DictConfigItem() = default; // so that a row is stored with its own class

    int id = 0;

    template<class V>
    void Fields(V& v) {
        v("id", id);
    }
};
struct DictDictIntStringConfigItem : DictConfigItem {
    std::string name;

    template<class V>
    void Fields(V& v) {
        DictConfigItem::Fields(v);
        v("name", name);
    }
};

/// A table that is nothing but rows by id.
template<class T, class U, auto Key = &U::id>
class LocalDicConfig : public CLocalConfig<T> {
public:
    /// Null for an unknown id.
    const base::Shared<U>& GetData(int id) const {
        static const base::Shared<U> none;
        const auto found = data.find(id);
        return found == data.end() ? none : found->second;
    }
    base::VariantList GetDataObject(int id) const override { return {base::ToVariant(GetData(id))}; }
    void Load() override {}
    void Init() override {
        if (std::exchange(this->dicInited, true)) return;
        for (base::Shared<U>& row : std::exchange(dataList, {})) {
            if (!row) continue;
            const int id = (*row).*Key;
            if (!data.emplace(id, std::move(row)).second) this->ReportRepeated(base::ClassOf<T>(), id);
        }
    }

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    std::vector<base::Shared<U>> dataList; // until Init
    std::unordered_map<int, base::Shared<U>> data;
};
