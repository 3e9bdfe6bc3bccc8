/*
 * Turns a Variant and what it refers to into one string of binary records. Write puts the header
 * and the root, then runs a queue of arrays, lists, maps and objects that earlier records only
 * referred to; running it may add more. Type descriptions become TypeName values, from which
 * BeginClass and BeginArray write declarations, and PutValue writes data that must match them. One
 * counter numbers objects, texts and libraries, and maps remember numbers already given, so
 * repeats become references. The queue keeps addresses into the graph, which must stay alive and
 * unchanged until Write returns.
 */
#include "base/GraphFile.h"
#include "base/ObjectGraph.h"

#include <deque>
#include <map>
#include <unordered_map>

namespace base {

namespace {

using graph::Primitive;
using graph::Record;
using graph::Storage;

/// How readers of the format know a type.
struct TypeName {
    // The defaults describe a plain object. NameOf returns them wherever the declared type tells
    // nothing, and the values then go through PutAny or carry their own class record.
    Storage storage = Storage::Object;
    std::string name = "System.Object";
    std::string library; // of our own classes
    // Set for numbers and bool, and kept by Array(), so that PutDeclaration can name the element
    // type of a primitive array.
    Primitive primitive = Primitive::None;

    /// As it stands inside the name of a generic type.
    std::string Argument() const {
        static const std::string system = "mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";
        return "[" + name + ", " + (library.empty() ? system : library) + "]";
    }
    // An array of our own class keeps Storage::Class and its library, so it is declared by name
    // and library like the class itself. Primitive, string and object arrays have storages of
    // their own; other arrays count as system classes.
    TypeName Array() const {
        TypeName array{*this};
        array.name += "[]";
        if (storage == Storage::Primitive)
            array.storage = Storage::PrimitiveArray;
        else if (storage == Storage::String)
            array.storage = Storage::StringArray;
        else if (storage == Storage::Object)
            array.storage = Storage::ObjectArray;
        else if (storage != Storage::Class)
            array.storage = Storage::SystemClass;
        return array;
    }
};

TypeName System(std::string name) { return {Storage::SystemClass, "System." + std::move(name), {}, {}}; }
const TypeName Int{Storage::Primitive, "System.Int32", {}, Primitive::Int32};
const TypeName Text{Storage::String, "System.String", {}, {}};

// Kinds without a fixed type, such as None, List and Object, fall to the plain object type.
// PutList relies on this when it passes None for mixed values.
TypeName NameOf(Variant::Kind kind) {
    using Kind = Variant::Kind;
    const auto number = [](Primitive type, const char* name) { return TypeName{Storage::Primitive, name, {}, type}; };
    switch (kind) {
    case Kind::Bool:
        return number(Primitive::Boolean, "System.Boolean");
    case Kind::Int8:
        return number(Primitive::SByte, "System.SByte");
    case Kind::UInt8:
        return number(Primitive::Byte, "System.Byte");
    case Kind::Int16:
        return number(Primitive::Int16, "System.Int16");
    case Kind::UInt16:
        return number(Primitive::UInt16, "System.UInt16");
    case Kind::Int32:
        return Int;
    case Kind::UInt32:
        return number(Primitive::UInt32, "System.UInt32");
    case Kind::Int64:
        return number(Primitive::Int64, "System.Int64");
    case Kind::UInt64:
        return number(Primitive::UInt64, "System.UInt64");
    case Kind::Float:
        return number(Primitive::Single, "System.Single");
    case Kind::Double:
        return number(Primitive::Double, "System.Double");
    case Kind::Text:
        return Text;
    case Kind::Vector:
        throw InvalidOperation("object graphs hold vectors as described classes only");
    default:
        return {};
    }
}

std::string LibraryOf(const ClassInfo& type) {
    return type.Library() + ", Version=1.0.0.0, Culture=neutral, PublicKeyToken=null";
}
TypeName NameOf(const ClassInfo* type) {
    if (!type) throw InvalidOperation("a class in the object graph is not registered");
    return {Storage::Class, type->FullName(), LibraryOf(*type), {}};
}

// The result has to agree with what PutValue writes for the same type and the same asArray. A list
// is declared as an array when it is shared or asked for as one, and as a generic list otherwise;
// a choice falls to the plain object type.
TypeName NameOf(const TypeInfo& type, bool asArray = false) {
    switch (type.kind) {
    case TypeKind::Value:
        return NameOf(type.value);
    case TypeKind::Struct:
    case TypeKind::Object:
        return NameOf(type.objectClass());
    case TypeKind::Class:
        return System("Type");
    case TypeKind::List: {
        const TypeName element = NameOf(type.element());
        if (asArray || type.share) return element.Array();
        return System("Collections.Generic.List`1[" + element.Argument() + "]");
    }
    case TypeKind::Map:
        return System("Collections.Generic.Dictionary`2[" + NameOf(type.key()).Argument() + "," +
                      NameOf(type.element()).Argument() + "]");
    default:
        return {};
    }
}

class Writer {
public:
    // A Writer serves for one call: the output is moved out at the end, while the numbers and the
    // maps stay as they were.
    std::string Write(const Variant& root) {
        if (root.IsNone()) throw ArgumentError("there is no object to write");
        Put(Record::Header);
        // The root id of 1 holds because lastId_ starts at 0 and each branch below takes the
        // root's number before any other is given.
        for (std::int32_t value : {1, -1, 1, 0}) PutRaw(value); // root id, header id, version
        if (root.IsNumber() || root.GetKind() == Variant::Kind::Bool) {
            const TypeName type = NameOf(root.GetKind());
            // A lone number is written as an object with the single member m_value. System() adds
            // the prefix "System." again, so its 7 characters are cut off first: "System.Int32"
            // becomes "Int32" and then "System.Int32" once more.
            BeginClass(NewId(), System(type.name.substr(7)), {{"m_value", type}});
            PutNumber(root);
        } else if (root.IsText()) {
            PutText(root.ToText());
        } else if (root.GetKind() == Variant::Kind::List) {
            PutList(NewId(), root);
        } else {
            const ObjectRef& object = root.ToObject();
            PutObject(IdOf(object.Get(), object.Type()).first, object);
        }
        // Each task is taken off the queue before it runs, since it may append others. Working
        // through a queue keeps long chains of objects from nesting calls, and cycles end because
        // IdOf reports an object as new only once.
        while (!waiting_.empty()) {
            const auto next = std::move(waiting_.front());
            waiting_.pop_front();
            next();
        }
        Put(Record::End);
        return std::move(out_);
    }

private:
    using Members = std::vector<std::pair<std::string_view, TypeName>>;

    std::int32_t NewId() { return ++lastId_; }
    /// The number of something that others may share, and whether it is new.
    std::pair<std::int32_t, bool> IdOf(const void* object, const void* type) {
        // The address alone is not enough, as an object and its first member may share it; the
        // type tells them apart.
        const auto [entry, isNew] = ids_.try_emplace({object, type}, 0);
        if (isNew) entry->second = NewId();
        return {entry->second, isNew};
    }

    template<class T>
    void PutRaw(T value) {
        // Writes exactly sizeof(T) bytes in the machine's own order, while the format is
        // little-endian. The argument's type decides the width, hence the explicit std::int32_t at
        // the callers.
        out_.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    template<class E>
    void Put(E record) {
        out_ += static_cast<char>(record);
    }
    void PutLength(std::string_view text) {
        std::size_t length = text.size();
        // Seven bits go out at a time, lowest first, with the high bit set while more follow. A
        // length of 300 gives 0xAC, then 300 >> 7 = 2 gives 0x02; lengths below 128 take one byte.
        // The length counts bytes, not characters.
        for (; length >= 0x80; length >>= 7) out_ += static_cast<char>(length | 0x80);
        out_ += static_cast<char>(length);
        out_ += text;
    }
    void PutText(const std::string& text) {
        // Equal texts are written once; each later use is a reference to the first, wherever it
        // stands in the graph.
        const auto [entry, isNew] = texts_.try_emplace(text, 0);
        if (!isNew) return PutReference(entry->second);
        entry->second = NewId();
        Put(Record::String);
        PutRaw(entry->second);
        PutLength(text);
    }
    void PutReference(std::int32_t id) {
        Put(Record::Reference);
        PutRaw(id);
    }
    // Writes the bare value with no type tag, so the reader depends on a declaration or on the tag
    // that PutAny puts first. Small signed numbers keep their bits when cast: an Int16 of -1
    // becomes FF FF.
    void PutNumber(const Variant& value) {
        using Kind = Variant::Kind;
        switch (value.GetKind()) {
        case Kind::Bool:
        case Kind::Int8:
        case Kind::UInt8:
            return PutRaw(static_cast<std::uint8_t>(value.ToInt64()));
        case Kind::Int16:
        case Kind::UInt16:
            return PutRaw(static_cast<std::uint16_t>(value.ToInt64()));
        case Kind::Int32:
        case Kind::UInt32:
            return PutRaw(value.ToUInt32());
        case Kind::Float:
            return PutRaw(value.ToFloat());
        case Kind::Double:
            return PutRaw(value.ToDouble());
        default:
            return PutRaw(value.ToUInt64());
        }
    }
    /// A reference to something that is written after the present record.
    template<class F>
    void PutLater(F&& write) {
        // The number is given now and handed to the task later, so the reference written here
        // points forward to a record that does not exist yet.
        const std::int32_t id = NewId();
        PutReference(id);
        waiting_.push_back([id, write = std::forward<F>(write)] { write(id); });
    }

    // The first call for a library writes a whole record into the output. It must therefore come
    // before a record begins, never in the middle of one.
    std::int32_t LibraryId(const std::string& library) {
        const auto [entry, isNew] = libraries_.try_emplace(library, 0);
        if (isNew) {
            entry->second = NewId();
            Put(Record::Library);
            PutRaw(entry->second);
            PutLength(library);
        }
        return entry->second;
    }
    // What follows the storage byte depends on it: a primitive type, a class name, a class name
    // with its library number, or nothing for texts and plain objects.
    void PutDeclaration(const TypeName& type) {
        if (type.primitive != Primitive::None) Put(type.primitive);
        if (type.storage == Storage::SystemClass || type.storage == Storage::Class) PutLength(type.name);
        if (type.storage == Storage::Class) PutRaw(LibraryId(type.library));
    }
    /// Names the members the first time, and the earlier object of the class after that.
    void BeginClass(std::int32_t id, const TypeName& type, const Members& members) {
        // Classes are known by name alone. From the second object on, the member list is ignored
        // and only the number of the first object is written, so the values must follow the same
        // layout every time.
        const auto [entry, isNew] = classes_.try_emplace(type.name, id);
        if (!isNew) {
            Put(Record::ClassWithId);
            PutRaw(id);
            return PutRaw(entry->second);
        }
        // Libraries of the members are written ahead of the class record. PutDeclaration then
        // finds them in the map and puts only their numbers; without this loop a library record
        // would land inside the class record.
        for (const auto& [name, member] : members)
            if (member.storage == Storage::Class) LibraryId(member.library);
        const bool isOwn = type.storage == Storage::Class;
        const std::int32_t library = isOwn ? LibraryId(type.library) : 0;
        Put(isOwn ? Record::ClassWithMembersAndTypes : Record::SystemClassWithMembersAndTypes);
        PutRaw(id);
        PutLength(type.name);
        PutRaw(static_cast<std::int32_t>(members.size()));
        // The layout goes by columns: all names, then all storage bytes, then all declarations.
        // The three loops must run over the same members in the same order.
        for (const auto& [name, member] : members) PutLength(name);
        for (const auto& [name, member] : members) Put(member.storage);
        for (const auto& [name, member] : members) PutDeclaration(member);
        if (isOwn) PutRaw(library);
    }
    void BeginArray(std::int32_t id, const TypeName& element, std::size_t count) {
        const auto length = static_cast<std::int32_t>(count);
        // As in BeginClass, the library has to be out before the array record starts, because
        // PutDeclaration asks for its number.
        if (element.storage == Storage::Class) LibraryId(element.library);
        // Relies on Primitive, String and Object being the first three storages, in the order of
        // the table below. Other element types need the general array record.
        if (element.storage <= Storage::Object) {
            constexpr Record records[] = {Record::PrimitiveArray, Record::StringArray, Record::ObjectArray};
            Put(records[static_cast<int>(element.storage)]);
            PutRaw(id);
            PutRaw(length);
            if (element.storage == Storage::Primitive) Put(element.primitive);
            return;
        }
        Put(Record::Array);
        PutRaw(id);
        // An element type that is itself an array, such as "System.Int32[]", makes the array
        // jagged. Generic names end in "]]" and so count as single.
        out_ += element.name.ends_with("[]") ? '\1' : '\0'; // jagged or single
        PutRaw(std::int32_t{1});                            // dimensions
        PutRaw(length);
        Put(element.storage);
        PutDeclaration(element);
    }

    /// A value whose declared type says nothing.
    void PutAny(const Variant& value) {
        if (value.IsNone())
            Put(Record::Null);
        else if (value.IsText())
            PutText(value.ToText());
        else if (value.GetKind() == Variant::Kind::List)
            PutLater([this, value](std::int32_t id) { PutList(id, value); });
        else if (value.GetKind() == Variant::Kind::Object)
            PutObjectReference(value.ToObject());
        else {
            Put(Record::TypedPrimitive);
            Put(NameOf(value.GetKind()).primitive);
            PutNumber(value);
        }
    }
    // The object gets its number at the first reference and is queued just then. An object that
    // refers back to itself finds its number taken and adds only a reference. The task keeps its
    // own ObjectRef.
    void PutObjectReference(const ObjectRef& object) {
        if (!object) return Put(Record::Null);
        const auto [id, isNew] = IdOf(object.Get(), object.Type());
        PutReference(id);
        if (isNew) waiting_.push_back([this, id = id, object] { PutObject(id, object); });
    }
    void PutObject(std::int32_t id, const ObjectRef& object) {
        const ClassInfo* type = object.Type();
        if (!type || !type->IsStorable())
            throw InvalidOperation("the class " + (type ? type->FullName() : "of an object") + " can't be stored");
        PutMembers(id, NameOf(type), object.Get(), type->Fields());
    }
    void PutMembers(std::int32_t id, const TypeName& type, const void* object, const std::vector<FieldInfo>& fields) {
        Members members;
        // The member list matters only for the first object of a class, so later ones skip
        // building it, and the check for opaque fields with it.
        if (!classes_.contains(type.name))
            for (const FieldInfo& field : fields) {
                if (!field.stored) continue;
                if (field.type->kind == TypeKind::Opaque)
                    throw InvalidOperation(type.name + "." + field.name + " is of a type that can't be stored");
                members.emplace_back(field.name, NameOf(*field.type, field.asArray));
            }
        BeginClass(id, type, members);
        // Values carry no names, so this loop must pass over the same fields as the one above and
        // keep their order.
        for (const FieldInfo& field : fields)
            if (field.stored) PutValue(field.In(object), *field.type, field.asArray);
    }

    /// A member or element, as its declared type wants it.
    void PutValue(const void* place, const TypeInfo& type, bool asArray = false) {
        switch (type.kind) {
        case TypeKind::Value: {
            const Variant value = type.get(place);
            // A member declared as a number has its type in the class record and is written bare.
            // Texts and undeclared values need a record of their own, and an absent one becomes a
            // null record.
            const bool isDeclared = type.value != Variant::Kind::None && type.value != Variant::Kind::Text;
            return isDeclared ? PutNumber(value) : PutAny(value);
        }
        case TypeKind::Struct:
            // An object by value is written in place, nested in its owner. It takes a fresh number
            // without IdOf, so it is never shared.
            return PutMembers(NewId(), NameOf(type), place, type.fields());
        case TypeKind::Object:
            return PutObjectReference(type.get(place).IsNone() ? ObjectRef() : type.get(place).ToObject());
        case TypeKind::Class:
            return PutClassName(type.get(place).ToText());
        case TypeKind::Choice: {
            const auto [index, held] = type.chosen(place);
            if (index < 0) return Put(Record::Null);
            const TypeInfo& choice = type.choices[static_cast<std::size_t>(index)]();
            // The member is declared as a plain object, so a number must bring its type along. An
            // Int32 of 5 goes out as a tag, its type and four bytes; PutValue would write the four
            // bytes alone.
            return choice.kind == TypeKind::Value ? PutAny(choice.get(held)) : PutValue(held, choice);
        }
        case TypeKind::Map:
            return PutLater([this, place, &type](std::int32_t id) { PutMap(id, place, type); });
        case TypeKind::List:
            break;
        case TypeKind::Opaque:
            throw InvalidOperation("a value of a type that can't be stored");
        }
        if (type.share) {
            const auto list = type.share(place);
            if (!list) return Put(Record::Null);
            // Sharing goes by the address of the list and the description of its type: two members
            // holding the same list get one array and two references.
            const auto [id, isNew] = IdOf(list.get(), &type);
            PutReference(id);
            if (isNew) waiting_.push_back([this, id = id, place, &type] { PutArray(id, place, type); });
        } else if (asArray) {
            PutLater([this, place, &type](std::int32_t id) { PutArray(id, place, type); });
        } else {
            PutLater([this, place, &type](std::int32_t id) {
                BeginList(id, NameOf(type.element()));
                // The reference to the array takes the place of _items, and EndList then adds
                // _size and _version. A list of three numbers gives a reference, 3 and 0; the
                // array itself follows later.
                PutLater([this, place, &type](std::int32_t items) { PutArray(items, place, type); });
                EndList(type.count(place));
            });
        }
    }

    void BeginList(std::int32_t id, const TypeName& element) {
        BeginClass(id, System("Collections.Generic.List`1[" + element.Argument() + "]"),
                   {{"_items", element.Array()}, {"_size", Int}, {"_version", Int}});
    }
    void EndList(std::size_t count) {
        PutRaw(static_cast<std::int32_t>(count));
        PutRaw(std::int32_t{0}); // version
    }
    void PutArray(std::int32_t id, const void* place, const TypeInfo& type) {
        const TypeInfo& element = type.element();
        const std::size_t count = type.count(place);
        BeginArray(id, NameOf(element), count);
        // An empty list may have no first element, so its address is not asked for.
        if (count == 0) return;
        // Lists that give no address for their elements are read as Variants and written as bare
        // numbers, so their elements must be numbers or bool.
        if (!type.at) {
            for (const Variant& value : type.get(place).ToList()) PutNumber(value);
            return;
        }
        // Elements lie side by side, element.size bytes apart: with a size of 8, the third starts
        // at byte 16. The cast only satisfies the signature of at; nothing is changed here.
        const auto* first = static_cast<const char*>(type.at(const_cast<void*>(place), 0));
        for (std::size_t i = 0; i < count; ++i) PutValue(first + i * element.size, element);
    }
    void PutList(std::int32_t id, const Variant& list) {
        const VariantList& values = list.ToList();
        // One common kind gives a typed list, anything else a list of plain objects. Two Int32
        // values are written bare under "System.Int32", while an Int32 and a text are each written
        // with their own record. An empty list counts as plain objects.
        auto kind = values.empty() ? Variant::Kind::None : values[0].GetKind();
        for (const Variant& value : values)
            if (value.GetKind() != kind) kind = Variant::Kind::None;
        const TypeName element = NameOf(kind);
        BeginList(id, element);
        PutLater([this, list, element](std::int32_t items) {
            BeginArray(items, element, list.ToList().size());
            for (const Variant& value : list.ToList())
                element.primitive != Primitive::None ? PutNumber(value) : PutAny(value);
        });
        EndList(values.size());
    }

    void PutMap(std::int32_t id, const void* place, const TypeInfo& type) {
        const TypeName key = NameOf(type.key()), value = NameOf(type.element());
        // Ends with the bracket that closes the one opened in the name of the pair below.
        const std::string arguments = key.Argument() + "," + value.Argument() + "]";
        const TypeName pair = System("Collections.Generic.KeyValuePair`2[" + arguments);
        // The four members are filled in this order by the code below: the count, a reference to
        // the comparer, the count again and a reference to the pairs.
        BeginClass(id, NameOf(type),
                   {{"Version", Int},
                    {"Comparer", System("Collections.Generic.IEqualityComparer`1[" + key.Argument() + "]")},
                    {"HashSize", Int},
                    {"KeyValuePairs", pair.Array()}});
        const auto count = static_cast<std::int32_t>(type.count(place));
        PutRaw(count); // version
        // The comparer is an object without members, so its class record is all there is to write.
        PutLater([this, key](std::int32_t comparer) {
            BeginClass(comparer, System("Collections.Generic.GenericEqualityComparer`1[" + key.Argument() + "]"), {});
        });
        PutRaw(count); // hash size
        PutLater([this, key, value, pair, place, &type, count](std::int32_t pairs) {
            BeginArray(pairs, pair, static_cast<std::size_t>(count));
            type.each(place, [&](const Variant& entryKey, const void* entryValue) {
                // Pairs stand inside the array as objects with numbers of their own. The first
                // carries the full declaration, the rest refer to it by BeginClass.
                BeginClass(NewId(), pair, {{"key", key}, {"value", value}});
                key.primitive != Primitive::None ? PutNumber(entryKey) : PutAny(entryKey);
                PutValue(entryValue, type.element());
            });
        });
    }

    void PutClassName(const std::string& name) {
        if (name.empty()) return Put(Record::Null);
        // A class is stored as a small holder object with its name and library. Each mention gets
        // a new holder, though the texts within are shared through PutText.
        PutLater([this, name](std::int32_t id) {
            BeginClass(id, System("UnitySerializationHolder"),
                       {{"Data", Text}, {"UnityType", Int}, {"AssemblyName", Text}});
            PutText(name);
            PutRaw(std::int32_t{4}); // a class that exists by itself
            const ClassInfo* type = ClassRegistry::FindFull(name);
            PutText(type ? LibraryOf(*type) : std::string());
        });
    }

    std::string out_;
    std::int32_t lastId_ = 0;
    // Tasks capture this Writer by address, so it must stay in place until the queue is empty.
    std::deque<std::function<void()>> waiting_;
    std::map<std::pair<const void*, const void*>, std::int32_t> ids_; // by place and type
    // Texts and libraries map to their own numbers, classes to the number of the first object
    // written with that layout.
    std::unordered_map<std::string, std::int32_t> texts_, libraries_, classes_;
};

} // namespace

std::string WriteObjectGraph(const Variant& root) { return Writer().Write(root); }

} // namespace base
