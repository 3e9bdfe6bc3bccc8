/*
 * Fixes how object graphs are read from and written to .NET's binary serialization format. The
 * inputs are spelled as hex with quoted texts, GraphBytes turns them into bytes, and the reader
 * builds registered classes or plain Variants from them. Writing is checked once byte for byte and
 * once by reading back, where shared objects must stay shared. The last test feeds damaged bytes
 * and expects a FormatError that tells the cause.
 */
#include "base/ObjectGraph.h"

#include "base/Error.h"
#include "base/Text.h"
#include "support/base/GraphBytes.h"
#include "support/base/StoredClasses.h"

#include <gtest/gtest.h>

using namespace base;
using namespace stored;

namespace {

// Stands before the records of the reading tests. It declares library 2, "Client", and the class
// records refer to it by that number, written with the low byte first as 02000000.
const std::string Header = "00 01000000 FFFFFFFF 01000000 00000000 0C 02000000 \"Client\" ";

class ObjectGraph : public testing::Test {
protected:
    // Runs once before the first test of the suite, so one registration serves them all.
    static void SetUpTestSuite() { RegisterStoredClasses(); }
};

// Gives the message of the FormatError that reading ends with. Another type of exception passes
// through and fails the test, so damaged bytes may not surface as, say, std::bad_alloc.
std::string ErrorOf(const std::string& bytes) {
    try {
        ReadObjectGraph(bytes);
    } catch (const FormatError& error) {
        return error.what();
    }
    return "no error";
}

} // namespace

TEST_F(ObjectGraph, ReadsATableWithSharedCellsSpareListPlacesAndNullRuns) {
    // References may come before the record they mean, as 09 05000000 does here, so the reader
    // can't settle them on sight.
    const auto table = ReadObjectGraphAs<Table>(GraphBytes(
        Header +
        // Table: name, and data as a list whose array has room for four
        R"(05 01000000 "Test.Table" 02000000 "name" "data" 01 03 "List" 02000000  06 03000000 "Skill" 09 04000000
           04 04000000 "List" 03000000 "_items" "_size" "_version" 04 00 00 "Test.Row[][]" 02000000 08 08
              09 05000000 02000000 09000000
           07 05000000 01 01000000 04000000 04 "Test.Row[]" 02000000  09 06000000 0D 03
           07 06000000 00 01000000 02000000 04 "Test.Row" 02000000  09 07000000 09 08000000)"
        // two rows; the second comes before its arrays, and both share one of them
        R"(05 07000000 "Test.Row" 02000000 "ushortValues" "objectValues" 07 05 08 02000000  09 09000000 09 0A000000
           01 08000000 07000000  0A 09 0B000000
           0F 09000000 03000000 08 01000000 02000000 FDFFFFFF
           10 0A000000 03000000 09 0C000000 0D 02
           10 0B000000 03000000 09 0D000000 0A 09 0C000000
           07 0C000000 00 01000000 01000000 04 "Test.Entry" 02000000 09 0E000000
           0F 0D000000 02000000 02 0AFF
           05 0E000000 "Test.Entry" 01000000 "KeyInt" 00 08 02000000 2A000000
           0B)"));
    EXPECT_EQ(table->name, "Skill");
    // The array holds one group of rows and a run of three nulls. The list's size of 2 keeps the
    // first null and cuts off the other two places.
    ASSERT_EQ(table->data.size(), 2u);
    EXPECT_EQ(table->data[1], nullptr);
    const auto& rows = *table->data[0];
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0]->numbers, (std::vector<std::int32_t>{1, 2, -3}));
    // The second row has null here; a plain vector can't express that and reads as empty.
    EXPECT_TRUE(rows[1]->numbers.empty());

    ASSERT_EQ(rows[0]->cells.size(), 3u);
    const auto set = std::get<SharedArray<std::shared_ptr<Entry>>>(rows[0]->cells[0]);
    EXPECT_EQ(set->at(0)->key, 42);
    // One run of two nulls fills both the second and the third place.
    EXPECT_EQ(rows[0]->cells[2], Cell());
    EXPECT_EQ(*std::get<SharedArray<std::uint8_t>>(rows[1]->cells[0]), (std::vector<std::uint8_t>{10, 255}));
    EXPECT_EQ(rows[1]->cells[2], rows[0]->cells[0]) << "the same array, not an equal one";
}

TEST_F(ObjectGraph, WhatTheFileLacksIsZeroWhateverTheClassSays) {
    // Members come in any order, privately inherited ones as "Base+name"; unknown ones of unknown classes don't matter.
    // A member that hides an inherited one stands before it.
    const auto spell = ReadObjectGraphAs<Spell>(
        GraphBytes(Header + R"(05 01000000 "Test.Spell" 05000000 "next" "mood" "Script+id" "Extra" "id" 04 04 00 02 00
                    "Test.Script" 02000000 "Test.Mood" 02000000 08 08  02000000
                    09 01000000  05 FDFFFFFF "Test.Mood" 01000000 "value__" 00 07 02000000 0100  09000000  09 03000000  07000000
                    05 03000000 "Test.Unknown" 00000000 02000000 0B)"));
    // The object refers to itself, so it must be known under its number before its members are
    // complete.
    EXPECT_EQ(spell->next, spell);
    spell->next = nullptr; // or else it keeps itself alive
    EXPECT_EQ(spell->mood, Mood::Angry);
    // The bytes hold 9 under "Script+id" and 7 under plain "id"; the prefix decides which of them
    // lands here.
    EXPECT_EQ(spell->id, 9);
    // From here on the members are absent from the bytes and come out zero, empty or null, not
    // with an initial value of the class.
    EXPECT_EQ(spell->type.name, "");
    EXPECT_EQ(spell->offset.x, 0);
    EXPECT_TRUE(spell->flags.empty());
    EXPECT_EQ(spell->note, std::nullopt);
    EXPECT_EQ(spell->cache, 0);
}

TEST_F(ObjectGraph, RootsMayBeListsAndPlainValues) {
    // Without a class to fill, lists and arrays become a VariantList and a boxed number becomes
    // the bare number. Array lengths count elements, not bytes: the two characters 41 and E4BDA0
    // take four bytes and read as the UTF-16 units 0x41 and 0x4F60.
    const struct {
        std::string bytes;
        Variant value;
    } cases[] = {
        {"06 01000000 \"abc\"", "abc"},
        {"04 01000000 \"System.Int32\" 01000000 \"m_value\" 00 08 2A000000", 42},
        {"11 01000000 04000000 06 03000000 \"a\" 0A 0A 09 03000000", VariantList{"a", {}, {}, "a"}},
        {"0F 01000000 02000000 03 41 E4BDA0", VariantList{std::uint16_t{0x41}, std::uint16_t{0x4F60}}},
        {"10 01000000 02000000 08 0B 0000C03F 08 01 01", VariantList{1.5f, true}},
        {"03 01000000 \"List\" 03000000 \"_items\" \"_size\" \"_version\" 02000000 0A 08 08 00000000 08 08 01000000",
         VariantList{}},
    };
    for (const auto& [bytes, value] : cases)
        EXPECT_EQ(ReadObjectGraph(GraphBytes(Header + bytes + "0B")), value) << bytes;
}

TEST_F(ObjectGraph, WritesTheBytesOfTheFormat) {
    const auto entry = std::make_shared<Entry>();
    entry->key = 42;
    // The writer spells the library out in full, while the reader is content with the short
    // "Client" of the other tests.
    const std::string library = "\"Client, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null\"";
    // Compared as hex, so that a mismatch prints readably.
    EXPECT_EQ(ToHex(WriteObjectGraph(ToVariant(entry))),
              ToHex(GraphBytes("00 01000000 FFFFFFFF 01000000 00000000 0C 02000000" + library +
                               R"(05 01000000 "Test.Entry" 01000000 "KeyInt" 00 08 02000000 2A000000 0B)")));
}

TEST_F(ObjectGraph, ReadsBackWhatItWrote) {
    auto first = std::make_shared<Spell>();
    auto second = std::make_shared<Spell>();
    first->type.name = "Com.Skill.Fireball";
    first->path = {{1, 2}, {3, 4}};
    first->next = second;
    first->note = std::nullopt;
    first->flags = {true, false, true};
    second->note = "";
    auto table = std::make_shared<Table>();
    auto row = std::make_shared<Row>();
    const auto bytes = std::make_shared<std::vector<std::uint8_t>>(3, 9);
    row->numbers = {5, -5};
    row->cells = {bytes, {}, bytes};
    // Long enough for a length of two bytes, which carry 7 bits apiece: 300 is written as AC 02.
    table->name = std::string(300, 'n');
    // Both places hold the same row, whose first and last cells in turn hold the same bytes;
    // neither may come back as two copies.
    table->data = {nullptr, std::make_shared<std::vector<std::shared_ptr<Row>>>(2, row)};
    // The higher key goes in first, so a map sorted by key would give itself away below.
    table->texts[8] = {"x", "", "x"};
    table->texts[3] = {};

    // Written as one graph: objects are shared within a single call, and a->next could not be the
    // same object as b if the two were written apart.
    const Variant root =
        ReadObjectGraph(WriteObjectGraph(VariantList{ToVariant(first), ToVariant(second), ToVariant(table)}));
    const auto a = FromVariant<std::shared_ptr<Spell>>(root.ToList().at(0));
    const auto b = FromVariant<std::shared_ptr<Spell>>(root.ToList().at(1));
    EXPECT_EQ(a->type.name, "Com.Skill.Fireball");
    EXPECT_EQ(a->path.at(1).y, 4);
    EXPECT_EQ(a->next, b);
    // Null and the empty text are different values and have to stay so; the second spell carries
    // the empty one.
    EXPECT_EQ(a->note, std::nullopt);
    EXPECT_EQ(a->flags, first->flags);
    EXPECT_EQ(a->mood, Mood::Angry);
    EXPECT_EQ(b->note, "");
    const auto t = FromVariant<std::shared_ptr<Table>>(root.ToList().at(2));
    EXPECT_EQ(t->name, table->name);
    EXPECT_EQ(t->data.at(0), nullptr);
    EXPECT_EQ(t->data.at(1)->at(0), t->data.at(1)->at(1));
    EXPECT_EQ(t->data[1]->at(0)->cells.at(0), t->data[1]->at(0)->cells.at(2));
    // The order of arrival survives the trip: 8 still stands before 3.
    EXPECT_EQ(t->texts.begin()->first, 8);
    EXPECT_EQ(t->texts.At(8), (std::vector<std::string>{"x", "", "x"}));
}

TEST_F(ObjectGraph, RefusesDamagedData) {
    // Lengths must be checked before memory is set aside for them: FFFFFF7F announces 2147483647
    // elements in four bytes. A run of nulls needs a limit of its own, since it fills any number
    // of places with hardly a byte behind them. An array that holds itself is refused because a
    // Variant would unfold it without end, whereas the spell above may refer to itself.
    const struct {
        std::string bytes;
        std::string_view error;
    } cases[] = {
        {"", "the root object is missing"},
        {"09 01000000", "the root object is missing"},
        {"10 01000000 01000000 09 07000000", "object 7 is missing"},
        {"01 01000000 02000000", "names no class"},
        {"06 01000000 FFFFFFFF0F", "ends too early"},
        {"06 01000000 FFFFFFFFFF", "length of a text"},
        {"0F 01000000 FFFFFF7F 08", "more than the file holds"},
        {"0F 01000000 04000000 0D 00000000", "longer than the file"},
        {"10 01000000 FFFFFFFF", "negative length"},
        {"10 01000000 02000000 0D 03", "more elements than announced"},
        {"10 01000000 01000000", "ends inside an array"},
        {"10 01000000 FFFFFF7F 0E FFFFFF7F", "unfolds to more"},
        {"10 01000000 01000000 09 01000000", "too deep"},
        {"07 01000000 02 02000000 01000000 01000000 08", "several dimensions"},
        {"06 01000000 \"a\" 06 01000000 \"b\"", "two objects"},
        {"15 00", "unknown record 21"},
        {"05 01000000 \"Test.Unknown\" 00000000 02000000", "Test.Unknown"},
        {"05 01000000 \"Test.Creature\" 00000000 02000000", "Test.Creature"}, // a part of the running world
        {"05 01000000 \"Test.Entry\" 01000000 \"KeyInt\" 01 02000000 06 03000000 \"x\"", "Test.Entry.KeyInt"},
        {"04 01000000 \"List\" 02000000 \"_items\" \"_size\" 07 00 08 08 09 03000000 02000000 0F 03000000 01000000 08 "
         "00000000",
         "more elements than it has"},
    };
    // The expected text is just a part of the message, so the wording around it can change.
    for (const auto& [bytes, error] : cases)
        EXPECT_NE(ErrorOf(GraphBytes(Header + bytes + "0B")).find(error), std::string::npos)
            << bytes << ErrorOf(GraphBytes(Header + bytes + "0B"));

    const std::string whole = WriteObjectGraph(VariantList{1, "text", ToVariant(std::make_shared<Table>())});
    // Cuts after every length short of the whole; even a missing last byte, the end record, must
    // be noticed.
    for (std::size_t size = 0; size < whole.size(); ++size)
        EXPECT_NE(ErrorOf(whole.substr(0, size)), "no error") << "cut after " << size;
}
