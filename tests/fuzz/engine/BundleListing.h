/*
 * Builds zip archives in memory from JSON listings and makes random changes to such listings. The
 * fuzzer calls the mutator at the end, which parses the input, lets a Mutator survey it and change
 * it once, and writes the text back. A fuzz target then turns the text into a bundle with Open,
 * which packs the entries through Archive. The registered classes steer the changes, so they have
 * to be registered before the first one.
 */
#pragma once

#include "base/Text.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Json.h"
#include "support/engine/TemplateClasses.h"

#include <cstring>
#include <random>

// Changed bytes rarely get past an archive's checksums, and hardly ever spell a class with one of its members. So what
// lies inside bundles is fuzzed as a listing, a JSON object of the entries by their names, which is changed by somebody
// who knows the registered classes. One source file of a program includes this.

namespace listing {

using base::ClassInfo;
using base::TypeInfo;
using base::TypeKind;
using engine::Json;

/// A text stands for an entry's bytes, so that entries can be something else than JSON.
inline std::string Archive(const Json& entries) {
    // Lowest byte first, as zip wants it: 300 in two bytes becomes 44, 1.
    const auto little = [](std::size_t value, int width) {
        std::string bytes;
        for (int i = 0; i < width; ++i) bytes += static_cast<char>(value >> 8 * i);
        return bytes;
    };
    std::string files, directory;
    for (const auto& [name, value] : entries.items()) {
        const std::string content = value.is_string() ? value.get<std::string>() : value.dump();
        // The part that an entry's local header and its directory record have in common. The hash
        // fills the place of the CRC-32, and the name's length is written four bytes wide so that
        // the two bytes of the extra length after it are 0.
        const std::string common = little(20, 2) + std::string(8, 0) + // version; not packed, no date
                                   little(static_cast<std::uint32_t>(base::StringHash(content)), 4) +
                                   little(content.size(), 4) + little(content.size(), 4) + little(name.size(), 4);
        // Has to come before the entry is added to files, whose size is at this point the offset
        // of the entry's local header.
        directory += "PK\1\2" + little(20, 2) + common + std::string(10, 0) + little(files.size(), 4) + name;
        files += "PK\3\4" + common + name + content;
    }
    // The directory follows right after the files, so their total size is also its offset. The
    // number of entries stands twice: for this disk and for all.
    return files + directory + "PK\5\6" + std::string(4, 0) + little(entries.size(), 2) + little(entries.size(), 2) +
           little(directory.size(), 4) + little(files.size(), 4) + little(0, 2);
}

/// Null for what is no listing.
inline engine::Bundle* Open(std::string_view text) {
    // Without exceptions a failed parse gives a discarded value, which is no object and so ends as
    // null.
    const Json entries = Json::parse(text, nullptr, false);
    return entries.is_object() ? engine::Bundle::Open(Archive(entries)) : nullptr;
}

/// Makes one small change to a listing; most changes leave it sound.
class Mutator {
public:
    // Surveys the listing once and notes what can be changed or referred to. An entry counts when
    // its name has three parts, as in a.Node.json; a list of nodes, as in a scene, is searched
    // node by node.
    Mutator(Json& entries, unsigned seed) : entries_(entries), random_(seed) {
        for (auto& [file, content] : entries.items()) {
            const std::vector<std::string> parts = base::Split(file, ".", true);
            if (parts.size() != 3) continue;
            const ClassInfo* type = base::ClassRegistry::Find(parts[1]);
            if (type) targets_.push_back({parts[0], type});
            if (type == base::ClassOf<engine::Node>())
                Survey(content);
            else if (type && content.is_object())
                filled_.push_back({&content, type});
            else if (content.is_array())
                for (Json& node : content) Survey(node);
        }
    }

    // Of 20 draws 10 set a member, 5 change a node, 2 add an entry and 3 do damage. Where there is
    // nothing to set or change, the draw falls through to the next kind, so in an empty listing 17
    // of 20 add an entry.
    void Change() {
        const std::size_t kind = Below(20);
        if (kind < 10 && !filled_.empty()) return SetMember();
        if (kind < 15 && !nodes_.empty()) return ChangeNode(*Any(nodes_));
        if (kind < 17) return AddEntry();
        Damage(entries_);
    }

private:
    // Gives 0 to limit - 1; a limit of 0 would divide by zero, so lists are to be checked for
    // emptiness before Any.
    std::size_t Below(std::size_t limit) { return random_() % limit; }
    template<class C>
    const typename C::value_type& Any(const C& list) {
        return list[Below(list.size())];
    }
    // Just eight names, so that invented entries and texts often meet or replace each other.
    std::string Name() { return std::string(1, static_cast<char>('a' + Below(8))); }

    void Survey(Json& node) {
        if (!node.is_object()) return;
        nodes_.push_back(&node);
        NoteId(node, base::ClassOf<engine::Node>());
        // Asks before it reads, since the index operator would add a missing member to the
        // listing.
        if (node.contains("components"))
            for (Json& component : node["components"]) {
                if (!component.contains("class") || !component["class"].is_string()) continue;
                const ClassInfo* type = base::ClassRegistry::Find(component["class"].get<std::string>());
                if (!type) continue;
                NoteId(component, type);
                if (component.contains("fields")) filled_.push_back({&component["fields"], type});
            }
        if (node.contains("children"))
            for (Json& child : node["children"]) Survey(child);
    }
    void NoteId(const Json& object, const ClassInfo* type) {
        if (object.contains("id") && object["id"].is_string())
            targets_.push_back({'#' + object["id"].get<std::string>(), type});
    }

    void SetMember() {
        const auto [fields, type] = Any(filled_);
        // The fields come from the input and may be something else than an object.
        if (type->Fields().empty() || !fields->is_object()) return;
        const base::FieldInfo& field = Any(type->Fields());
        if (field.stored) (*fields)[field.name] = Invent(*field.type, 0);
    }

    void ChangeNode(Json& node) {
        const auto append = [&](const char* list, Json element) {
            // A missing list is created as null by the index operator and becomes an array with
            // the first element; a value of another kind is left alone.
            if (node[list].is_null() || node[list].is_array()) node[list].push_back(std::move(element));
        };
        static const std::array poses{"position", "rotation", "scale"};
        const std::size_t kind = Below(12);
        if (kind < 6) append("components", InventComponent());
        if (kind == 6 || kind == 7) append("children", InventNode());
        if (kind == 8 || kind == 9) node[Any(poses)] = Invent(base::TypeOf<base::Vec3>(), 0);
        if (kind == 10) node["active"] = Below(2) == 0;
        if (kind == 11) node["layer"] = Below(34);
    }

    void AddEntry() {
        const ClassInfo* type = AnyClass<engine::Asset>();
        const std::size_t kind = Below(8);
        if (kind == 0) entries_[Name() + ".Node.json"] = InventNode();
        if (kind == 1) entries_[Name() + ".Scene.json"] = Json::array({InventNode()});
        if (kind > 1) entries_[Name() + '.' + type->ShortName() + ".json"] = InventMembers(type->Fields(), 0);
    }

    /// Takes something out, doubles it or puts in a value of any type.
    void Damage(Json& value) {
        // Goes down a random path. A plain or empty value is always replaced, a filled one with a
        // chance of 1 in 8, but the listing itself only when it is empty.
        if (!value.is_structured() || value.empty() || (&value != &entries_ && Below(8) == 0)) {
            const Json others[] = {nullptr, true, -1, 1ull << 63, 1e300, Text(), Json::array(), Json::object()};
            value = others[Below(std::size(others))];
            return;
        }
        const auto member = std::next(value.begin(), static_cast<std::ptrdiff_t>(Below(value.size())));
        const std::size_t kind = Below(10);
        if (kind < 2) return void(value.erase(member));
        if (kind == 2 && value.is_array()) return value.push_back(Json(*member));
        Damage(*member);
    }

    template<class Base>
    const ClassInfo* AnyClass() {
        // Made once for each base at the first call, so a class registered later would never be
        // chosen.
        static const auto classes = [] {
            auto all = base::ClassRegistry::All();
            std::erase_if(all, [](const ClassInfo* type) { return !type->IsA(base::ClassOf<Base>()); });
            return all;
        }();
        return Any(classes);
    }
    Json InventComponent() {
        const ClassInfo* type = AnyClass<engine::Component>();
        return {{"id", Id()}, {"class", type->ShortName()}, {"fields", InventMembers(type->Fields(), 0)}};
    }
    Json InventNode() { return {{"id", Id()}, {"name", Name()}, {"components", Json::array({InventComponent()})}}; }
    std::string Id() { return std::to_string(Below(1000)); }

    Json InventMembers(const std::vector<base::FieldInfo>& fields, int depth) {
        Json members = Json::object();
        for (const base::FieldInfo& field : fields)
            if (field.stored && field.name != "enabled" && Below(fields.size()) < 3)
                members[field.name] = Invent(*field.type, depth + 1);
        return members;
    }

    Json Invent(const TypeInfo& type, int depth) {
        using base::TypeOf;
        // These types are written as plain lists of numbers, so they have to be caught before the
        // switch on the kind.
        if (&type == &TypeOf<base::Vec2>()) return {Number(), Number()};
        if (&type == &TypeOf<base::Vec3>()) return {Number(), Number(), Number()};
        if (&type == &TypeOf<base::Quat>() || &type == &TypeOf<base::Vec4>() || &type == &TypeOf<base::Color>() ||
            &type == &TypeOf<base::Rect>())
            return {Number(), Number(), Number(), Number()};
        switch (type.kind) {
        case TypeKind::Value:
            return InventValue(type);
        case TypeKind::Struct:
            return InventMembers(type.fields(), depth);
        case TypeKind::Object:
            return InventObject(type.objectClass(), depth);
        case TypeKind::List: {
            Json list = Json::array();
            // Up to 6 elements near the top but at most 1 from depth 3 on, which keeps nested
            // lists from growing without bound.
            for (std::size_t count = Below(depth < 3 ? 7 : 2); count > 0; --count)
                list.push_back(Invent(type.element(), depth + 1));
            return list;
        }
        case TypeKind::Map:
            // A pair that begins with a text makes an object with one member, not a list.
            return {{Below(2) ? Name() : Id(), Invent(type.element(), depth + 1)}};
        default:
            return Text();
        }
    }
    Json InventValue(const TypeInfo& type) {
        using Kind = base::Variant::Kind;
        // One time in four an enumeration goes on to the cases below and gets a value that need
        // not be one of its names.
        if (type.enumeration && Below(4) != 0) return std::string(Any(type.enumeration->Entries()).name);
        if (type.value == Kind::Bool) return Below(2) == 0;
        if (type.value == Kind::Text) return Text();
        if (type.value == Kind::Float || type.value == Kind::Double) return Number();
        static const std::array edges{-1, 32, 255, 65536, 1'000'000'000, INT32_MAX, INT32_MIN};
        return Below(4) == 0 ? Any(edges) : static_cast<int>(Below(6));
    }
    Json InventObject(const ClassInfo* type, int depth) {
        // Ends the descent through classes that hold members of their own kind.
        if (!type || depth > 4) return nullptr;
        // Classes outside the engine's objects are written in place with their members; the others
        // are referred to by name or id.
        if (!type->IsA(base::ClassOf<engine::Object>())) return InventMembers(type->Fields(), depth);
        std::vector<std::string> fitting;
        for (const auto& [name, targetType] : targets_)
            if (targetType->IsA(type) || Below(100) == 0) fitting.push_back(name);
        return fitting.empty() ? Json() : Json(Any(fitting));
    }
    double Number() {
        // Zero and one stand twice and so come twice as often. Of the extremes 3e38 is close to
        // the largest float, so doubling it overflows.
        static const std::array usual{0., 0., 1., 1., -1., 0.5, 0.01, 2., 5., 90., 100., -100., 1000.};
        static const std::array extreme{1e-38, 1e-20, 1e-6, 1e9, 1e20, 3e38, -1e20, -3e38};
        return Below(6) == 0 ? Any(extreme) : Any(usual);
    }
    std::string Text() {
        static const std::array texts{"", "7", "two words\nand a line", "<color=#ff0000>火</color><size=99>x"};
        return Below(2) ? Name() : Any(texts);
    }

    Json& entries_;
    std::minstd_rand random_;
    // Points into entries_, as filled_ does. A change may move or remove what is pointed to, so a
    // Mutator is good for one change.
    std::vector<Json*> nodes_;
    std::vector<std::pair<Json*, const ClassInfo*>> filled_; // the members of components and assets
    // What a reference may name: an asset by the first part of its entry name, a node or component
    // by # and its id.
    std::vector<std::pair<std::string, const ClassInfo*>> targets_;
};

} // namespace listing

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    templates::RegisterTemplateClasses();
    return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(char* data, std::size_t size, std::size_t room, unsigned seed) {
    engine::Json entries = engine::Json::parse(std::string_view(data, size), nullptr, false);
    // Input that is no listing is replaced by an empty one, from which entries can grow.
    if (!entries.is_object()) entries = engine::Json::object();
    listing::Mutator(entries, seed).Change();
    const std::string text = entries.dump();
    // Nothing may be written beyond room, so a text that is too long is dropped and the input
    // stays as it was.
    if (text.size() > room) return size;
    std::memcpy(data, text.data(), text.size());
    return text.size();
}
