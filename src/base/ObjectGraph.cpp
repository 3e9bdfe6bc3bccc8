/*
 * Turns the bytes of a stored object graph into a Variant, building objects of the registered
 * classes that the records name. Reader works on the tables of nodes, items and classes in
 * graph::File: ToVariant handles values without a known type, ReadInto those whose place has a
 * TypeInfo. ObjectOf creates each object empty and queues it, and the loop in Read fills the queue
 * until nothing new turns up. Records that are referred to more than once are kept by node, so
 * that references meet in the same object. Input that doesn't fit ends the reading with a
 * FormatError.
 */
#include "base/ObjectGraph.h"

#include "base/GraphFile.h"

#include <cstring>
#include <deque>
#include <unordered_map>

namespace base {

namespace {

using graph::Item;
using graph::Node;
using graph::Primitive;

// Counts nested calls of ToVariant and ReadInto. A chain of objects doesn't add to it, as each is
// filled from the queue.
constexpr int MaxDepth = 100;

Variant::Kind KindOf(Primitive type) {
    using Kind = Variant::Kind;
    switch (type) {
    case Primitive::Boolean:
        return Kind::Bool;
    case Primitive::Byte:
        return Kind::UInt8;
    case Primitive::SByte:
        return Kind::Int8;
    case Primitive::Int16:
        return Kind::Int16;
    case Primitive::UInt16:
        return Kind::UInt16;
    case Primitive::Int32:
        return Kind::Int32;
    case Primitive::UInt32:
        return Kind::UInt32;
    case Primitive::Int64:
    // Times are handed on as their raw 64 bits, here and in Number.
    case Primitive::TimeSpan:
    case Primitive::DateTime:
        return Kind::Int64;
    case Primitive::UInt64:
        return Kind::UInt64;
    case Primitive::Single:
        return Kind::Float;
    case Primitive::Double:
        return Kind::Double;
    default:
        return Kind::None; // Char and Decimal have a form of their own in the file
    }
}

// Copies the bytes, because a number in the file may lie at an address that is not aligned for its
// type.
template<class N>
N Load(const char* bytes) {
    N value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

/// Gives the objects of a file their classes and members.
class Reader {
public:
    // The budget grows with the file: 1,000 bytes may unfold to 16,000,000 + 256,000. classes_ has
    // one state for each stored class, at the same index.
    explicit Reader(std::string_view bytes)
        : file_(bytes), classes_(file_.classes.size()), budget_(16'000'000 + bytes.size() * 256) {}

    Variant Read() {
        Variant root = ToVariant(file_.root);
        // Objects are filled here and not where they are met, so that long chains of them need no deep calls.
        for (std::size_t i = 0; i < unfilled_.size(); ++i) {
            // A copy, because ReadMembers can queue more objects, and a growing vector would leave
            // a reference dangling. The loop goes by index for the same reason.
            const Unfilled object = unfilled_[i];
            ReadMembers(file_.nodes[object.node], object.object, object.type->Fields());
        }
        return root;
    }

private:
    // How one stored class maps to one list of fields, worked out once by Bind and found again by
    // the address of that list.
    struct Binding {
        const std::vector<FieldInfo>* fields;
        std::vector<int> members; // for each field its place in the file's class, or -1
    };
    struct ClassState {
        const ClassInfo* type = nullptr;
        // Tells a class that was sought in vain from one not sought yet, so that an unknown name
        // is looked up once.
        bool isLookedUp = false;
        // ReadMembers holds a reference to a binding while nested members may add others for the
        // same class. A deque keeps such references valid when it grows at the end; a vector would
        // not.
        std::deque<Binding> bindings; // one, but for classes that several members hold by value
    };
    // What a node has become. The type is compared before the untyped pointer is used again, as it
    // says what the pointer leads to.
    struct Shared {
        std::shared_ptr<void> object;
        const void* type = nullptr; // ClassInfo of an object, TypeInfo of an array
    };
    // The plain pointer stays valid because shared_ owns the object for as long as the Reader
    // lives.
    struct Unfilled {
        std::uint32_t node;
        void* object;
        const ClassInfo* type;
    };
    // Counts one nested call while it lives, so that returns and exceptions alike count back.
    struct Level {
        explicit Level(int& depth) : depth_(depth) {
            if (++depth_ > MaxDepth) throw FormatError("values lie too deep in each other");
        }
        ~Level() { --depth_; }
        int& depth_;
    };

    /// A small file can name the same text or array again and again: what it unfolds to is limited.
    void Charge(std::uint64_t bytes) {
        // Compared before subtracting, since the unsigned budget would wrap around to a huge
        // number.
        if (bytes > budget_) throw FormatError("the file unfolds to more than it may");
        budget_ -= bytes;
    }

    Item Resolve(Item item) const {
        if (item.kind != Item::Reference) return item;
        // In a reference, index is the id of an object and may be negative, hence the cast. In the
        // Item returned below, it is a place in file_.nodes.
        const auto found = file_.nodeOfId.find(static_cast<std::int32_t>(item.index));
        if (found == file_.nodeOfId.end())
            throw FormatError("object " + std::to_string(static_cast<std::int32_t>(item.index)) + " is missing");
        return {Item::Object, {}, found->second, nullptr};
    }
    const graph::StoredClass& ClassOf(const Node& node) const { return file_.classes[node.classIndex]; }
    Item Member(const Node& node, std::string_view name) const {
        // The items of a record lie in the order of its class's members, starting at firstItem, so
        // a member's place is its offset.
        const int place = node.kind == Node::Class ? ClassOf(node).Find(name) : -1;
        return place < 0 ? Item() : Resolve(file_.items[node.firstItem + static_cast<std::uint32_t>(place)]);
    }
    static std::string_view TextOf(const Node& node) { return {node.bytes, node.length}; }

    /// Enumerations and boxed numbers are objects with one member.
    Item Unbox(Item item) const {
        if (item.kind != Item::Object || file_.nodes[item.index].kind != Node::Class) return item;
        const Node& node = file_.nodes[item.index];
        if (ClassOf(node).members.size() != 1) return item;
        const std::string_view name = ClassOf(node).members[0].name;
        // The name must fit as well as the count, so that a normal class with one member stays an
        // object.
        return name == "value__" || name == "m_value" ? Resolve(file_.items[node.firstItem]) : item;
    }

    static Variant Number(const Item& item) {
        const char* bytes = item.bytes;
        switch (item.type) {
        case Primitive::Boolean:
            return *bytes != 0;
        case Primitive::Byte:
            return Load<std::uint8_t>(bytes);
        case Primitive::SByte:
            return Load<std::int8_t>(bytes);
        case Primitive::Int16:
            return Load<std::int16_t>(bytes);
        case Primitive::UInt16:
            return Load<std::uint16_t>(bytes);
        case Primitive::Int32:
            return Load<std::int32_t>(bytes);
        case Primitive::UInt32:
            return Load<std::uint32_t>(bytes);
        case Primitive::Int64:
        case Primitive::TimeSpan:
        case Primitive::DateTime:
            return Load<std::int64_t>(bytes);
        case Primitive::UInt64:
            return Load<std::uint64_t>(bytes);
        case Primitive::Single:
            return Load<float>(bytes);
        case Primitive::Double:
            return Load<double>(bytes);
        case Primitive::Char: {
            const auto first = Load<std::uint8_t>(bytes);
            // A char is stored in UTF-8, and one UTF-16 unit needs at most three bytes. For E2 82
            // AC two more follow: 2, then 2 * 64 + 2 = 130, then 130 * 64 + 44 = 8364, the euro
            // sign.
            const int more = first < 0xC0 ? 0 : first < 0xE0 ? 1 : 2;
            int unit = more ? first & (0x3F >> more) : first;
            for (int i = 1; i <= more; ++i) unit = unit << 6 | (bytes[i] & 0x3F);
            return static_cast<std::uint16_t>(unit);
        }
        default:
            throw FormatError("numbers of this type are not supported");
        }
    }

    /// The elements of an array or generic list, whose spare places don't count.
    struct Elements {
        // Null for an empty list, so look at count or at this before following it.
        const Node* array = nullptr;
        std::uint32_t count = 0;
    };
    // Nothing comes back for what is no list; an empty list gives Elements with count 0. A list
    // with four places in "_items" and a "_size" of 3 has three elements, and a missing "_size"
    // counts as 0.
    std::optional<Elements> FindElements(const Node& node) const {
        if (node.kind == Node::Numbers || node.kind == Node::Items) return Elements{&node, node.length};
        if (node.kind != Node::Class || ClassOf(node).Find("_items") < 0) return {};
        const Item items = Member(node, "_items");
        const int count = Member(node, "_size").kind == Item::Number ? Number(Member(node, "_size")).ToInt32() : 0;
        // Returns before the array is looked at, so an empty list may lack one.
        if (count == 0) return Elements{};
        const Node* array = items.kind == Item::Object ? &file_.nodes[items.index] : nullptr;
        // The test for a negative count must precede the cast, which would make a large positive
        // number of it.
        if (!array || (array->kind != Node::Numbers && array->kind != Node::Items) || count < 0 ||
            static_cast<std::uint32_t>(count) > array->length)
            throw FormatError("a list claims more elements than it has");
        return Elements{array, static_cast<std::uint32_t>(count)};
    }
    template<class F>
    void ForEach(Elements elements, F&& visit) const {
        if (elements.count == 0) return;
        const Node& array = *elements.array;
        // Plain numbers have no items of their own; one is made up for each, pointing at its
        // bytes.
        if (array.kind == Node::Numbers) {
            const std::size_t size = SizeOf(array.type);
            for (std::uint32_t i = 0; i < elements.count; ++i)
                visit(i, Item{Item::Number, array.type, 0, array.bytes + i * size});
            return;
        }
        const Item* item = &file_.items[array.firstItem];
        for (std::uint32_t i = 0; i < elements.count; ++item) {
            // One null item stands for as many empty elements as its index says: A, null with 3, B
            // are three items but five elements. The run also ends at count, as it may reach into
            // the spare places.
            std::uint32_t run = item->kind == Item::Null ? item->index : 1;
            for (; run > 0 && i < elements.count; --run) visit(i++, *item);
        }
    }

    Variant ToVariant(Item item) {
        const Level level(depth_);
        item = Unbox(Resolve(item));
        if (item.kind == Item::Null) return {};
        if (item.kind == Item::Number) return Number(item);
        const Node& node = file_.nodes[item.index];
        if (node.kind == Node::Text) {
            Charge(node.length);
            return TextOf(node);
        }
        if (const auto elements = FindElements(node)) {
            // Charged before the memory is reserved, so that a large count fails first.
            Charge(elements->count * sizeof(Variant));
            VariantList list;
            list.reserve(elements->count);
            ForEach(*elements, [&](std::uint32_t, const Item& element) { list.push_back(ToVariant(element)); });
            return list;
        }
        // .NET stores a reference to a type as such a holder; its "Data" is what the value
        // becomes.
        if (IsTypeReference(node)) return ToVariant(Member(node, "Data"));
        return ObjectOf(item.index);
    }
    bool IsTypeReference(const Node& node) const {
        return node.kind == Node::Class && ClassOf(node).name == "System.UnitySerializationHolder";
    }

    /// The one object that stands for a record, made when it is first met.
    ObjectRef ObjectOf(std::uint32_t index) {
        const Node& node = file_.nodes[index];
        if (node.kind != Node::Class) throw FormatError("an object is expected");
        const ClassInfo* type = RegisteredClass(node);
        // The file names the class, so only registered classes that are marked as storable are
        // created.
        if (!type || !type->IsStorable())
            throw FormatError("no class for stored objects is registered as " + std::string(ClassOf(node).name));
        Shared& shared = shared_[index];
        if (!shared.object) {
            // Entered before its members are read. If A holds B and B holds A, the second meeting
            // with A finds it here instead of creating another.
            shared = {type->Create(), type};
            unfilled_.push_back({index, shared.object.get(), type});
        }
        // ReadList enters its storage in the same table under the type of the list, which must not
        // be taken for an object.
        if (shared.type != type) throw FormatError("one record is used as an array and as an object");
        return {shared.object.get(), type, {}, shared.object};
    }
    /// Null for what is no object of a registered class.
    const ClassInfo* RegisteredClass(const Node& node) {
        if (node.kind != Node::Class) return nullptr;
        ClassState& state = classes_[node.classIndex];
        if (!state.isLookedUp) state.type = ClassRegistry::FindFull(ClassOf(node).name);
        state.isLookedUp = true;
        return state.type;
    }

    const Binding& Bind(const Node& node, const std::vector<FieldInfo>& fields) {
        auto& bindings = classes_[node.classIndex].bindings;
        // Compared by address: the same list of fields must be passed each time for the binding to
        // be found again.
        for (const Binding& binding : bindings)
            if (binding.fields == &fields) return binding;
        Binding binding{&fields, std::vector<int>(fields.size(), -1)};
        const auto& members = ClassOf(node).members;
        for (std::size_t i = 0; i < members.size(); ++i) {
            // Private members of a base class stand as "Base+member". Those that a derived class names anew come later.
            const std::string_view name = members[i].name.substr(members[i].name.rfind('+') + 1);
            // Without a plus sign rfind gives npos, and npos + 1 is 0, which keeps the whole name.
            // The first member that matches keeps the field, so a later "Base+speed" doesn't
            // replace "speed". Fields that are not stored stay at -1.
            for (std::size_t k = 0; k < fields.size(); ++k)
                if (fields[k].stored && fields[k].name == name && binding.members[k] < 0)
                    binding.members[k] = static_cast<int>(i);
        }
        return bindings.emplace_back(std::move(binding));
    }

    void ReadMembers(const Node& node, void* object, const std::vector<FieldInfo>& fields) {
        const std::vector<int>& members = Bind(node, fields).members;
        // Declared outside the try, so that the handler can name the field that failed.
        std::size_t i = 0;
        try {
            for (; i < fields.size(); ++i) {
                const FieldInfo& field = fields[i];
                // A field that the file lacks, or that is not stored, is reset rather than
                // skipped.
                if (members[i] < 0)
                    Reset(field.In(object), *field.type);
                else
                    ReadInto(file_.items[node.firstItem + static_cast<std::uint32_t>(members[i])], field.In(object),
                             *field.type);
            }
        } catch (const Error& error) {
            throw FormatError(std::string(ClassOf(node).name) + "." + fields[i].name + ": " + error.what());
        }
    }
    static void Reset(void* place, const TypeInfo& type) {
        // A type without a reset function leaves its place as it is.
        if (type.reset) type.reset(place);
    }

    void ReadInto(Item item, void* place, const TypeInfo& type) {
        // The short way for a number of exactly the field's kind: its bytes are copied without a
        // Variant. Bool is left out because a stored byte may be other than 0 or 1; Number turns
        // it into a proper bool.
        if (item.kind == Item::Number && KindOf(item.type) == type.value && type.value > Variant::Kind::Bool) {
            std::memcpy(place, item.bytes, type.size);
            return;
        }
        const Level level(depth_);
        item = Resolve(item);
        if (item.kind == Item::Null || type.kind == TypeKind::Opaque) return Reset(place, type);
        switch (type.kind) {
        case TypeKind::Value:
        case TypeKind::Class:
            type.set(place, ToVariant(item));
            break;
        case TypeKind::Object:
            // The object may still be empty at this point; its turn in the queue comes later.
            type.set(place, ObjectOf(ObjectNode(item)));
            break;
        case TypeKind::Struct: {
            const Node& node = file_.nodes[ObjectNode(item)];
            if (node.kind != Node::Class) throw FormatError("an object is expected");
            // A struct lies inside its owner, so it is filled at once and not queued. Two
            // references to one record therefore fill two separate structs.
            ReadMembers(node, place, type.fields());
            break;
        }
        case TypeKind::List:
            ReadList(ObjectNode(item), place, type);
            break;
        case TypeKind::Map:
            ReadMap(file_.nodes[ObjectNode(item)], place, type);
            break;
        case TypeKind::Choice:
            ReadChoice(item, place, type);
            break;
        case TypeKind::Opaque:
            break;
        }
    }
    static std::uint32_t ObjectNode(const Item& item) {
        if (item.kind != Item::Object) throw FormatError("a number stands where an object is expected");
        return item.index;
    }

    void ReadList(std::uint32_t index, void* place, const TypeInfo& type) {
        const auto elements = FindElements(file_.nodes[index]);
        if (!elements) throw FormatError("a list is expected");
        if (type.adopt) {
            // A list that was already read as the same type is shared and not read again. Read as
            // another type, it gets storage of its own.
            const auto known = shared_.find(index);
            if (known != shared_.end() && known->second.type == &type) return type.adopt(place, known->second.object);
        }
        // Lists whose elements have no address are built as a Variant first and then converted.
        if (!type.at) return type.set(place, ToVariant(Item{Item::Object, {}, index, nullptr}));
        const TypeInfo& element = type.element();
        Charge(elements->count * element.size);
        Reset(place, type);
        type.resize(place, elements->count);
        // Entered before the elements are read, so that a list that contains itself finds its own
        // storage. An entry that the node already has stays.
        if (type.share) shared_.try_emplace(index, Shared{type.share(place), &type});
        if (elements->count == 0) return;
        auto* first = static_cast<char*>(type.at(place, 0));
        // Numbers of the element's own kind are copied in one go: 1,000 of type int32 are 4,000
        // bytes. The elements must lie side by side for this, as they must for the steps of
        // element.size below. Bool goes one by one, as in ReadInto.
        if (elements->array->kind == Node::Numbers && KindOf(elements->array->type) == element.value &&
            element.value > Variant::Kind::Bool) {
            std::memcpy(first, elements->array->bytes, elements->count * element.size);
            return;
        }
        ForEach(*elements,
                [&](std::uint32_t i, const Item& item) { ReadInto(item, first + i * element.size, element); });
    }

    void ReadMap(const Node& node, void* place, const TypeInfo& type) {
        // "HashSize" is a member that .NET writes for a Dictionary; Fits knows maps by it too.
        if (node.kind != Node::Class || ClassOf(node).Find("HashSize") < 0) throw FormatError("a map is expected");
        Reset(place, type);
        const Item pairs = Member(node, "KeyValuePairs"); // left out of empty maps
        if (pairs.kind == Item::Null) return;
        const auto elements = FindElements(file_.nodes[ObjectNode(pairs)]);
        if (!elements) throw FormatError("a map has no list of pairs");
        const TypeInfo& value = type.element();
        Charge(elements->count * value.size);
        ForEach(*elements, [&](std::uint32_t, Item item) {
            item = Resolve(item);
            if (item.kind != Item::Object) throw FormatError("a map has an empty pair");
            const Node& pair = file_.nodes[item.index];
            // The key is complete before insert is called, because it decides where the value
            // goes.
            const Variant key = ToVariant(Member(pair, "key"));
            if (key.IsNone()) throw FormatError("a map has a pair without key");
            // The value is read straight into the place that insert returns, before the next pair
            // is inserted.
            ReadInto(Member(pair, "value"), type.insert(place, key), value);
        });
    }

    void ReadChoice(const Item& item, void* place, const TypeInfo& type) {
        // The first choice that fits wins, so their order matters: null fits each of them and
        // takes the first.
        for (std::size_t i = 0; i < type.choices.size(); ++i) {
            const TypeInfo& choice = type.choices[i]();
            if (Fits(item, choice)) return ReadInto(item, type.choose(place, i), choice);
        }
        throw FormatError("a value of an unexpected type");
    }
    // Judges by the records alone and creates no object, so that trying a choice leaves nothing
    // behind.
    bool Fits(Item item, const TypeInfo& type) {
        item = Unbox(Resolve(item));
        if (item.kind == Item::Null) return true;
        // The kind must be exactly the same: a stored int32 doesn't fit a choice of float.
        if (item.kind == Item::Number) return type.kind == TypeKind::Value && KindOf(item.type) == type.value;
        const Node& node = file_.nodes[item.index];
        switch (type.kind) {
        case TypeKind::Value:
            return node.kind == Node::Text && type.value == Variant::Kind::Text;
        case TypeKind::Class:
            return IsTypeReference(node);
        case TypeKind::Map:
            return node.kind == Node::Class && ClassOf(node).Find("HashSize") >= 0;
        case TypeKind::List: {
            const auto elements = FindElements(node);
            if (!elements) return false;
            const TypeInfo& element = type.element();
            const Node* array = elements->array;
            if (array && array->kind == Node::Numbers) return KindOf(array->type) == element.value;
            // The first element that is not null decides for the whole list; later ones are not
            // looked at.
            for (std::uint32_t i = 0; array && i < array->itemCount; ++i) {
                const Item& first = file_.items[array->firstItem + i];
                if (first.kind != Item::Null) return Fits(first, element);
            }
            // Without elements to go by, it is at least no array of numbers.
            return element.kind != TypeKind::Value || element.value == Variant::Kind::Text;
        }
        case TypeKind::Object:
        case TypeKind::Struct: {
            // A class that is not registered just doesn't fit, where ObjectOf would throw. Derived
            // classes fit the choice of their base.
            const ClassInfo* held = RegisteredClass(node);
            return held && held->IsA(type.objectClass());
        }
        default:
            return false;
        }
    }

    // Must stay ahead of classes_, whose size is taken from it during construction.
    graph::File file_;
    std::vector<ClassState> classes_;
    // Owns the created objects while reading goes on, which the plain pointers in unfilled_ rely
    // on.
    std::unordered_map<std::uint32_t, Shared> shared_; // by node
    // Grows while Read walks through it; entries stay after they are filled.
    std::vector<Unfilled> unfilled_;
    std::uint64_t budget_;
    int depth_ = 0;
};

} // namespace

// Each call has a Reader of its own, so budget, depth and shared objects start afresh.
Variant ReadObjectGraph(std::string_view bytes) { return Reader(bytes).Read(); }

} // namespace base
