/*
 * Parses the bytes of a stored object graph into flat tables of nodes, items and classes. The File
 * constructor runs a Parser once over the bytes, and ReadItem, ReadClass and ReadElements call
 * each other for objects within objects. Members gather on a shared stack until their object is
 * complete, and then move as one run into the items table. References stay ids, and texts and
 * numbers stay pointers into the input. Damage that is found ends the parse with a FormatError
 * that names the byte.
 */
#include "base/GraphFile.h"

#include "base/Error.h"

#include <cstring>

namespace base::graph {

namespace {

// Nesting in the file is nesting on the call stack here, so this limit makes too deep a file fail
// with an error before the stack runs out.
constexpr int MaxDepth = 200;
constexpr std::size_t MaxMembers = 2000;

class Parser {
public:
    Parser(std::string_view bytes, File& file)
        : start_(bytes.data()), at_(start_), end_(start_ + bytes.size()), file_(file) {}

    void ReadFile() {
        if (ReadRecordType() != Record::Header) Fail("the file is no object graph");
        const std::int32_t rootId = ReadInt();
        ReadInt(); // header id
        if (ReadInt() != 1 || ReadInt() != 0) Fail("unknown format version");
        // Top-level items are dropped, because their nodes remain reachable through nodeOfId. The
        // root can be looked up only after the End record, since its id stands in the header,
        // before the objects.
        for (bool isEnd = false; !isEnd;) isEnd = !ReadItem(0, true);
        const auto root = file_.nodeOfId.find(rootId);
        if (root == file_.nodeOfId.end()) Fail("the root object is missing");
        file_.root = {Item::Object, {}, root->second, nullptr};
    }

private:
    [[noreturn]] void Fail(const std::string& what) const {
        throw FormatError("damaged object graph at byte " + std::to_string(at_ - start_) + ": " + what);
    }

    const char* Take(std::size_t size) {
        // Compares with what is left instead of adding to the pointer, which a huge size could
        // carry past the end of the buffer. The other reads go through here, so this one check
        // covers them.
        if (size > static_cast<std::size_t>(end_ - at_)) Fail("the file ends too early");
        const char* taken = at_;
        at_ += size;
        return taken;
    }
    std::uint8_t ReadByte() { return static_cast<std::uint8_t>(*Take(1)); }
    std::int32_t ReadInt() {
        std::int32_t value;
        // Values may lie at odd addresses, so they are copied out. Their bytes are taken in the
        // order of the machine.
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return value;
    }
    /// A count of things that take at least `size` bytes each.
    std::uint32_t ReadCount(std::size_t size) {
        // The product is made in 64 bits and can't wrap. Checking it here keeps a damaged count
        // from causing a large allocation.
        const std::int32_t count = ReadInt();
        if (count < 0 || static_cast<std::uint64_t>(count) * size > static_cast<std::uint64_t>(end_ - at_))
            Fail("a count of " + std::to_string(count) + " is more than the file holds");
        return static_cast<std::uint32_t>(count);
    }
    std::string_view ReadText() {
        // The length comes in groups of seven bits, lowest first, and the high bit says that
        // another byte follows: 0xAC 0x02 is 44 + 2 * 128 = 300. The fifth byte must be the last.
        std::uint64_t length = 0;
        for (int shift = 0;; shift += 7) {
            const std::uint8_t byte = ReadByte();
            length |= static_cast<std::uint64_t>(byte & 0x7F) << shift;
            if (!(byte & 0x80)) break;
            if (shift == 28) Fail("the length of a text is damaged");
        }
        return {Take(length), length};
    }
    Record ReadRecordType() { return static_cast<Record>(ReadByte()); }
    Primitive ReadPrimitiveType() {
        const auto type = static_cast<Primitive>(ReadByte());
        // SizeOf gives 0 both for values of varying length and for unknown types, so the two
        // varying ones are let through by name. None is refused, which leaves it free to mean "no
        // bare number" in ReadDeclaration.
        if (SizeOf(type) == 0 && type != Primitive::Char && type != Primitive::Decimal) Fail("unknown type of number");
        return type;
    }
    Item ReadNumber(Primitive type) {
        // The item keeps the address of the value before it is stepped over. For a Decimal, which
        // is stored as text, that is the address of the length in front of the text.
        Item item{Item::Number, type, 0, at_};
        if (const std::size_t size = SizeOf(type)) {
            Take(size);
        } else if (type == Primitive::Char) {
            const std::uint8_t first = ReadByte();
            // The first byte of a UTF-8 character tells its length: below 0xC0 nothing follows,
            // below 0xE0 one byte, otherwise two.
            Take(first < 0xC0 ? 0 : first < 0xE0 ? 1 : 2);
        } else {
            ReadText();
        }
        return item;
    }
    /// What a declaration of this kind is followed by. The type of numbers that stand without a record comes back.
    Primitive ReadDeclaration(Storage storage) {
        switch (storage) {
        case Storage::Primitive:
            return ReadPrimitiveType();
        case Storage::PrimitiveArray:
            // Read only to step over it, as the array's own record names its type again.
            ReadPrimitiveType();
            break;
        case Storage::SystemClass:
            ReadText();
            break;
        case Storage::Class:
            ReadText();
            ReadInt(); // library
            break;
        case Storage::String:
        case Storage::Object:
        case Storage::ObjectArray:
        case Storage::StringArray:
            break;
        default:
            Fail("unknown kind of member");
        }
        return Primitive::None;
    }

    // Called before the members or elements are read, so an object's node comes before the nodes
    // inside it. Callers keep the index and not a reference, because nodes may move as the table
    // grows.
    std::uint32_t AddNode(std::int32_t id, Node node) {
        const auto index = static_cast<std::uint32_t>(file_.nodes.size());
        file_.nodes.push_back(node);
        // Records held by value are never referred to; some writers give them ids below zero, or all the same.
        if (!file_.nodeOfId.try_emplace(id, index).second) {
            if (id > 0) Fail("two objects have the id " + std::to_string(id));
            file_.nodeOfId[id] = index;
        }
        return index;
    }
    // Moves what the object has put on the stack into one run of items. If an outer object holds
    // 5, an inner object with 1 and 2, and then 7, the inner one closes first and takes items 0
    // and 1; the outer one then takes items 2 to 4.
    void CloseItems(std::uint32_t node, std::size_t firstOpen) {
        file_.nodes[node].firstItem = static_cast<std::uint32_t>(file_.items.size());
        file_.nodes[node].itemCount = static_cast<std::uint32_t>(open_.size() - firstOpen);
        file_.items.insert(file_.items.end(), open_.begin() + static_cast<std::ptrdiff_t>(firstOpen), open_.end());
        open_.resize(firstOpen);
    }

    void ReadClass(Record record, int depth) {
        const std::int32_t id = ReadInt();
        std::uint32_t classIndex = 0;
        if (record == Record::ClassWithId) {
            // The id read here is that of an earlier object, whose class description is used
            // again. The record has no names or types of its own.
            const auto model = file_.nodeOfId.find(ReadInt());
            if (model == file_.nodeOfId.end() || file_.nodes[model->second].kind != Node::Class)
                Fail("an object names no class that came before");
            classIndex = file_.nodes[model->second].classIndex;
        } else {
            StoredClass stored{ReadText(), {}};
            stored.members.resize(ReadCount(1));
            if (stored.members.size() > MaxMembers) Fail("a class has too many members");
            for (auto& member : stored.members) member.name = ReadText();
            if (record == Record::SystemClassWithMembersAndTypes || record == Record::ClassWithMembersAndTypes) {
                // The kinds of all members stand together, one byte each, and the details follow
                // in the same order. So this pointer walks the kinds while ReadDeclaration reads
                // on behind them. In records without types each member keeps None and its value
                // comes as a record.
                const char* storage = Take(stored.members.size());
                for (auto& member : stored.members) member.type = ReadDeclaration(static_cast<Storage>(*storage++));
            }
            if (record == Record::ClassWithMembers || record == Record::ClassWithMembersAndTypes) ReadInt(); // library
            classIndex = static_cast<std::uint32_t>(file_.classes.size());
            file_.classes.push_back(std::move(stored));
        }
        const std::uint32_t node = AddNode(id, {Node::Class, {}, classIndex});
        const std::size_t firstOpen = open_.size();
        const std::size_t count = file_.classes[classIndex].members.size();
        for (std::size_t i = 0; i < count; ++i) {
            // Looked up anew for each member, because reading a nested object can add classes and
            // move the table.
            const Primitive type = file_.classes[classIndex].members[i].type;
            if (type != Primitive::None)
                open_.push_back(ReadNumber(type));
            else if (!ReadItem(depth + 1, false))
                Fail("the file ends inside an object");
            // Each member must leave exactly one item, so that its place in the class is also its
            // place in the node's items. A run of nulls that stands for any number but one would
            // break this.
            if (open_.size() != firstOpen + i + 1 || (open_.back().kind == Item::Null && open_.back().index != 1))
                Fail("an object has another number of members than its class");
        }
        CloseItems(node, firstOpen);
    }

    void ReadNumbers(std::int32_t id, std::uint32_t length, Primitive type) {
        if (const std::size_t size = SizeOf(type)) {
            // Dividing what is left avoids a product that could overflow. Numbers of fixed size
            // get no items; the node points straight at them.
            if (length > static_cast<std::size_t>(end_ - at_) / size) Fail("an array is longer than the file");
            AddNode(id, {Node::Numbers, type, 0, 0, 0, length, Take(length * size)});
            return;
        }
        const std::uint32_t node = AddNode(id, {Node::Items, type, 0, 0, 0, length, nullptr});
        const std::size_t firstOpen = open_.size();
        // The length isn't checked beforehand for these types, but each value takes at least one
        // byte, so too great a length ends in Take.
        for (std::uint32_t i = 0; i < length; ++i) open_.push_back(ReadNumber(type));
        CloseItems(node, firstOpen);
    }

    // The length can't be checked against the bytes left, since a short record can stand for many
    // nulls, so no space is set aside for it. Because nulls are merged, itemCount can be less than
    // length: an object, a run of 3, a single null and an object are 6 elements but 3 items, the
    // middle one with index 4.
    void ReadElements(std::int32_t id, std::uint32_t length, int depth) {
        const std::uint32_t node = AddNode(id, {Node::Items, {}, 0, 0, 0, length, nullptr});
        const std::size_t firstOpen = open_.size();
        for (std::uint32_t left = length; left > 0;) {
            if (!ReadItem(depth + 1, false)) Fail("the file ends inside an array");
            const std::uint32_t count = open_.back().kind == Item::Null ? open_.back().index : 1;
            // Must come before the subtraction, which would wrap around below zero.
            if (count > left) Fail("an array has more elements than announced");
            left -= count;
            // Nulls side by side become one item, whatever records they came in.
            if (open_.size() < firstOpen + 2 || open_.back().kind != Item::Null) continue;
            // The test above made sure of two items of this array, so a null that belongs to the
            // enclosing object is never merged.
            Item& before = open_[open_.size() - 2];
            if (before.kind != Item::Null) continue;
            before.index += count;
            open_.pop_back();
        }
        CloseItems(node, firstOpen);
    }

    void ReadArray(int depth) {
        const std::int32_t id = ReadInt();
        const std::uint8_t form = ReadByte(); // single, jagged, rectangular; then the same with lower bounds
        // Forms 2 and 5 are the rectangular ones and are refused even with a single dimension.
        if (ReadInt() != 1 || form > 5 || form % 3 == 2) Fail("arrays of several dimensions are not supported");
        const std::int32_t length = ReadInt();
        if (length < 0) Fail("an array has a negative length");
        if (form >= 3) ReadInt(); // lower bound
        const Primitive type = ReadDeclaration(static_cast<Storage>(ReadByte()));
        if (type != Primitive::None)
            ReadNumbers(id, static_cast<std::uint32_t>(length), type);
        else
            ReadElements(id, static_cast<std::uint32_t>(length), depth);
    }

    /// Reads on up to one item and leaves it on `open_`, or drops it at the top level. False at the end of the file.
    bool ReadItem(int depth, bool isTop) {
        if (depth > MaxDepth) Fail("objects lie too deep in each other");
        Record record;
        while ((record = ReadRecordType()) == Record::Library) {
            ReadInt();
            ReadText();
        }
        // This is the index that the next AddNode will give. It holds for the item because a
        // record adds its own node before the nodes inside it; records without a node replace the
        // item below.
        const auto node = static_cast<std::uint32_t>(file_.nodes.size());
        Item item{Item::Object, {}, node, nullptr};
        switch (record) {
        case Record::ClassWithId:
        case Record::SystemClassWithMembers:
        case Record::ClassWithMembers:
        case Record::SystemClassWithMembersAndTypes:
        case Record::ClassWithMembersAndTypes:
            ReadClass(record, depth);
            break;
        case Record::String: {
            const std::int32_t id = ReadInt();
            const std::string_view text = ReadText();
            AddNode(id, {Node::Text, {}, 0, 0, 0, static_cast<std::uint32_t>(text.size()), text.data()});
            break;
        }
        case Record::Array:
            ReadArray(depth);
            break;
        case Record::PrimitiveArray: {
            const std::int32_t id = ReadInt();
            const std::uint32_t length = ReadCount(1);
            ReadNumbers(id, length, ReadPrimitiveType());
            break;
        }
        case Record::ObjectArray:
        case Record::StringArray: {
            // Read into variables first, in file order, as the order in which call arguments are
            // evaluated isn't fixed.
            const std::int32_t id = ReadInt(), length = ReadInt();
            if (length < 0) Fail("an array has a negative length");
            ReadElements(id, static_cast<std::uint32_t>(length), depth);
            break;
        }
        case Record::TypedPrimitive:
            item = ReadNumber(ReadPrimitiveType());
            break;
        case Record::Reference:
            // The id may name an object that comes later, so it isn't looked up here.
            item = {Item::Reference, {}, static_cast<std::uint32_t>(ReadInt()), nullptr};
            break;
        case Record::Null:
            item = {};
            break;
        case Record::NullRun256:
            item = {Item::Null, {}, ReadByte(), nullptr};
            break;
        case Record::NullRun: {
            const std::int32_t count = ReadInt();
            if (count < 0) Fail("a run of nulls has a negative length");
            item = {Item::Null, {}, static_cast<std::uint32_t>(count), nullptr};
            break;
        }
        case Record::End:
            return false;
        default:
            // Steps back over the type byte, so that the error names the place of the record
            // itself.
            --at_;
            Fail("unknown record " + std::to_string(static_cast<int>(record)));
        }
        if (!isTop) open_.push_back(item);
        return true;
    }

    const char* start_;
    const char* at_;
    const char* end_;
    File& file_;
    std::vector<Item> open_; // of the objects being read, innermost last
};

} // namespace

std::size_t SizeOf(Primitive type) {
    switch (type) {
    case Primitive::Boolean:
    case Primitive::Byte:
    case Primitive::SByte:
        return 1;
    case Primitive::Int16:
    case Primitive::UInt16:
        return 2;
    case Primitive::Int32:
    case Primitive::UInt32:
    case Primitive::Single:
        return 4;
    case Primitive::Int64:
    case Primitive::UInt64:
    case Primitive::Double:
    case Primitive::TimeSpan:
    case Primitive::DateTime:
        return 8;
    default:
        return 0;
    }
}

// The place also counts from the firstItem of a node of this class. Of equal names the first is
// found.
int StoredClass::Find(std::string_view member) const {
    for (std::size_t i = 0; i < members.size(); ++i)
        if (members[i].name == member) return static_cast<int>(i);
    return -1;
}

// The tables are already constructed when the body runs, so the parser can fill them through the
// reference. If it throws, no File comes into being.
File::File(std::string_view bytes) { Parser(bytes, *this).ReadFile(); }

} // namespace base::graph
