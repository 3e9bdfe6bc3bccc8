#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// The records of a stored object graph before they mean anything to the program. For ObjectGraph only.
namespace base::graph {

enum class Record : std::uint8_t {
    Header = 0,
    ClassWithId = 1,
    SystemClassWithMembers = 2,
    ClassWithMembers = 3,
    SystemClassWithMembersAndTypes = 4,
    ClassWithMembersAndTypes = 5,
    String = 6,
    Array = 7,
    TypedPrimitive = 8,
    Reference = 9,
    Null = 10,
    End = 11,
    Library = 12,
    NullRun256 = 13,
    NullRun = 14,
    PrimitiveArray = 15,
    ObjectArray = 16,
    StringArray = 17
};

/// How a member or element is declared.
enum class Storage : std::uint8_t {
    Primitive = 0,
    String = 1,
    Object = 2,
    SystemClass = 3,
    Class = 4,
    ObjectArray = 5,
    StringArray = 6,
    PrimitiveArray = 7
};

enum class Primitive : std::uint8_t {
    None = 0,
    Boolean = 1,
    Byte = 2,
    Char = 3,
    Decimal = 5,
    Double = 6,
    Int16 = 7,
    Int32 = 8,
    Int64 = 9,
    SByte = 10,
    Single = 11,
    TimeSpan = 12,
    DateTime = 13,
    UInt16 = 14,
    UInt32 = 15,
    UInt64 = 16
};

/// The bytes of one value; 0 where the length varies.
std::size_t SizeOf(Primitive type);

/// A member or element as it stands in the file.
struct Item {
    enum Kind : std::uint8_t { Null, Number, Object, Reference };
    Kind kind = Null;
    Primitive type = Primitive::None; // of a Number
    std::uint32_t index = 1;          // Null: how many in a row; Object: its node; Reference: the id it names
    const char* bytes = nullptr;      // of a Number
};

struct Node {
    enum Kind : std::uint8_t { Class, Text, Numbers, Items };
    Kind kind = Text;
    Primitive type = Primitive::None;
    std::uint32_t classIndex = 0;
    std::uint32_t firstItem = 0, itemCount = 0; // of a Class or of Items
    std::uint32_t length = 0;                   // bytes of a Text, elements of an array
    const char* bytes = nullptr;                // of a Text or Numbers
};

struct StoredClass {
    struct Member {
        std::string_view name;
        Primitive type = Primitive::None; // where the values stand without a record
    };
    std::string_view name;
    std::vector<Member> members;

    /// The place of a member, or -1.
    int Find(std::string_view member) const;
};

/// Everything points into the given bytes.
struct File {
    /// FormatError with the place in the file.
    explicit File(std::string_view bytes);

    std::vector<Node> nodes;
    std::vector<Item> items;
    std::vector<StoredClass> classes;
    std::unordered_map<std::int32_t, std::uint32_t> nodeOfId;
    Item root;
};

} // namespace base::graph
