/*
 * Describes sample classes to the object graph code. Each Fields hands its members to a visitor
 * under their stored names, which may differ from the names in C++, and RegisterStoredClasses ties
 * the types to their class names. Nested values, shared pointers, arrays and inheritance all
 * occur, so a change here alters the stored form that tests may expect.
 */
#pragma once

#include "base/ObjectGraph.h"
#include "base/OrderedMap.h"

// Classes as data files hold them, one member of every kind: for the tests and the fuzzing of object graphs.
namespace stored {

using namespace base;

enum class Mood : std::int16_t { Calm, Angry };

struct Point {
    // The defaults are not zero, so a member that reading left alone can be told from a stored 0.
    float x = 1, y = 1;
    template<class V>
    void Fields(V& v) {
        v("_x", x);
        v("_y", y);
    }
};
struct Entry {
    std::int32_t key = 0;
    template<class V>
    void Fields(V& v) {
        v("KeyInt", key);
    }
};
using Cell = std::variant<std::monostate, SharedArray<std::int32_t>, SharedArray<std::uint8_t>,
                          SharedArray<std::shared_ptr<Entry>>>;

struct Script {
    virtual ~Script() = default;
    std::int32_t id = 7;
    ClassName type{"unset"};
    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("scriptType", type);
    }
};
struct Spell : Script {
    Point offset;
    std::vector<Point> path;
    // May hold a plain Script or another Spell, so the real class of the object matters, and
    // spells can form a chain.
    std::shared_ptr<Script> next;
    Mood mood = Mood::Angry;
    std::vector<bool> flags{true};
    std::optional<std::string> note = "unset";
    int cache = 5;
    template<class V>
    void Fields(V& v) {
        // The inherited id and scriptType come before the members of Spell itself.
        Script::Fields(v);
        v("offset", offset);
        v("path", path, StoredArray());
        v("next", next);
        v("mood", mood);
        v("flags", flags, StoredArray());
        v("note", note);
        // The visitor is told of this member too; the tag marks it as no part of the stored form.
        v("cache", cache, NotStored());
    }
};
struct Row {
    std::vector<std::int32_t> numbers;
    std::vector<Cell> cells;
    template<class V>
    void Fields(V& v) {
        v("ushortValues", numbers, StoredArray());
        v("objectValues", cells, StoredArray());
    }
};
struct Table {
    std::string name;
    std::vector<SharedArray<std::shared_ptr<Row>>> data;
    OrderedMap<std::int32_t, std::vector<std::string>> texts;
    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("data", data);
        v("texts", texts);
    }
};
struct Creature : Tracked {
    std::int32_t id = 0;
    template<class V>
    void Fields(V& v) {
        v("id", id);
    }
};

inline void RegisterStoredClasses() {
    ClassRegistry::Register<Point>("Test.Point");
    ClassRegistry::Register<Entry>("Test.Entry");
    ClassRegistry::Register<Script>("Test.Script");
    ClassRegistry::Register<Spell>("Test.Spell").Base<Script>();
    ClassRegistry::Register<Row>("Test.Row");
    ClassRegistry::Register<Table>("Test.Table");
    ClassRegistry::Register<Creature>("Test.Creature");
}

} // namespace stored
