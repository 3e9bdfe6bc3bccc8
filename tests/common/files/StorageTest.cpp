/*
 * Stores objects as JSON, XML, binary data and text, and checks both the stored form and the
 * objects read back. Entry and Item name their members in a Fields template, through which the
 * serializers visit them. The fixture registers the classes under names before the first test and
 * gives each test its own folder, file path and log recorder. Bad input is treated differently by
 * format: the JSON and text readers throw, while the XML reader logs a warning and returns
 * nothing.
 */
#include "base/Log.h"
#include "common/files/JsonIO.h"
#include "common/files/SDerializeToolkit.h"
#include "common/files/XmlSaveLoad.h"
#include "support/base/TempFolder.h"

#include <nlohmann/json.hpp>

using namespace Assets::Scripts::Utility;
using GameFormatters::SDerializeToolkit;
using Utility::JsonIO;
using namespace std::string_literals;

namespace {

struct Entry {
    std::string M, S;
    // The visitor gets each member by reference with its name, so one function serves for writing
    // and for reading.
    template<class V>
    void Fields(V& v) {
        v("M", M);
        v("S", S);
    }
};
using Manifest = base::OrderedMap<std::string, Entry>;

struct Item : XmlDataItem {
    Item() = default;
    Item(int id, std::string name) : Name(std::move(name)) { ID = id; }
    std::string Name;
    std::vector<int> Levels;
    std::shared_ptr<Entry> Part;
    bool IsRare = false;
    double Weight = 0;
    template<class V>
    void Fields(V& v) {
        // The base class adds its own fields first. Without this call the ID wouldn't be stored,
        // and lists are merged by it.
        XmlDataItem::Fields(v);
        v("Name", Name);
        v("Levels", Levels);
        v("Part", Part);
        v("IsRare", IsRare);
        v("Weight", Weight);
    }
};

class Storage : public testing::Test {
protected:
    static void SetUpTestSuite() {
        base::ClassRegistry::Register<Entry>("Test.Entry");
        base::ClassRegistry::Register<XmlDataItem>("Test.XmlDataItem");
        // Naming the base class ties Item to XmlDataItem, the type whose ID and Fields it
        // inherits.
        base::ClassRegistry::Register<Item>("Test.StoredItem").Base<XmlDataItem>();
    }
    TempFolder folder;
    const std::string path = folder / "stored";
    base::LogRecorder log;
};

} // namespace

TEST_F(Storage, JsonFiles) {
    Manifest manifest;
    manifest["b/甲"] = {"\"q\\\n\x01", "/"};
    manifest["a"] = {"", "2"};
    JsonIO::SaveJson(manifest, path, true);
    EXPECT_EQ(base::ReadFile(path), R"({"b/\u7532":{"M":"\"q\\\n\u0001","S":"/"},"a":{"M":"","S":"2"}})");
    const auto read = JsonIO::ReadJson<Manifest>(path);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->begin()->first, "b/甲") << "the order stays";
    EXPECT_EQ(read->At("b/甲").M, "\"q\\\n\x01");
    // The text holds a real backslash followed by u00ff. The backslash must be doubled, or reading
    // it back would give ÿ.
    JsonIO::SaveJson(std::make_shared<Entry>(Entry{"é\\u00ff", "\x1F"}), path, false);
    EXPECT_EQ(base::ReadFile(path), R"({"M":"é\\u00ff","S":"\u001F"})");

    EXPECT_EQ(JsonIO::ToObject<Entry>(R"({"M":"1","more":[{}]})")->M, "1") << "what the class lacks is passed over";
    // An empty object counts as no object, just like empty text or a missing file, so callers must
    // check the result before using it.
    for (const char* none : {"", "{}"}) EXPECT_FALSE(JsonIO::ToObject<Manifest>(none)) << none;
    EXPECT_FALSE(JsonIO::ReadJson<Manifest>(folder / "none"));
    // Broken syntax, an array in place of an object and a number in place of an Entry are all
    // format errors, not empty results.
    for (const char* bad : {"{", "[1]", R"({"a":1})"})
        EXPECT_THROW(JsonIO::ToObject<Manifest>(bad), base::FormatError) << bad;

    log.Clear();
    // A null pointer is only logged, and no file is made, not even an empty one.
    JsonIO::SaveJson(std::shared_ptr<Entry>(), folder / "null", true);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"Json obj is null!"});
    EXPECT_FALSE(std::filesystem::exists(folder / "null"));
}

TEST_F(Storage, XmlFilesCollectRecordsByTheirIds) {
    auto sword = std::make_shared<Item>(7, "<sword> & \"shield\"");
    sword->Levels = {1, 2};
    sword->Part = std::make_shared<Entry>(Entry{"m", ""});
    sword->IsRare = true;
    // The sum is 0.30000000000000004 as a double; written with 15 digits it would come back as 0.3
    // and fail the exact comparison.
    sword->Weight = 0.1 + 0.2;
    XmlSaveLoad::SaveXml(path, sword);
    const auto copy = XmlSaveLoad::LoadXml<Item>(path);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Name, sword->Name);
    EXPECT_EQ(copy->Levels, sword->Levels);
    EXPECT_EQ(copy->Part->M, "m");
    EXPECT_TRUE(copy->IsRare);
    EXPECT_EQ(copy->Weight, sword->Weight) << "to the last digit";

    const std::string list = folder / "list";
    const auto isNamed = [](const Item& item) { return !item.Name.empty(); };
    XmlSaveLoad::SaveXmlList<Item>(list, {sword, std::make_shared<Item>(5, "old")}, isNamed);
    // Saving merges with the list in the file: 5 is replaced at its old place and 6 is added at
    // the end, which gives 7, 5, 6.
    XmlSaveLoad::SaveXmlList<Item>(list, {std::make_shared<Item>(6, "axe"), std::make_shared<Item>(5, "new")}, isNamed);
    log.Clear();
    // One item failing the check stops the whole save: 9 has no name, so 8 isn't stored either.
    XmlSaveLoad::SaveXmlList<Item>(list, {std::make_shared<Item>(8, "lost"), std::make_shared<Item>(9, "")}, isNamed);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"Not check 9"});
    // Loading must replace the old content; if the null pointer stayed, the loop below would
    // dereference it.
    XmlSaveLoad::Items<Item> items{nullptr};
    XmlSaveLoad::LoadXmlList(list, items);
    std::string names;
    for (const auto& item : items) names += item->Name + "|";
    EXPECT_EQ(names, sword->Name + "|new|axe|");

    log.Clear();
    // For a repeated ID the first item wins and the ID is logged.
    items = {std::make_shared<Item>(7, "first"), std::make_shared<Item>(7, "second")};
    EXPECT_EQ(XmlSaveLoad::ConvertTo(items).At(7)->Name, "first");
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"Warning 7"});
}

TEST_F(Storage, BadXmlGivesNothing) {
    const std::string pair = "<item><key><int>5</int></key><value><Entry><M>x</M></Entry></value></item>";
    std::string deep;
    for (int i = 0; i < 200; ++i) deep += "<a>";
    for (int i = 0; i < 200; ++i) deep += "</a>";
    using Dictionary = SerializableDictionaryEx<int, Entry>;
    // Each call overwrites the same file, so a result comes only from the text just given.
    const auto load = [&](const std::string& text) {
        base::WriteFile(path, text);
        return XmlSaveLoad::LoadXml<Dictionary>(path);
    };
    ASSERT_TRUE(load("<dictionary>" + pair + "</dictionary>"));
    // The name of the root element doesn't matter, and a root without items is an empty
    // dictionary, which differs from the null result for bad input.
    EXPECT_EQ(load("<any>" + pair + "</any>")->At(5).M, "x");
    EXPECT_TRUE(load("<any/>")->empty());
    // In order: a repeated key, an unknown element, a key without content, an unclosed root and
    // 200 nested elements. Each must give exactly one warning and no exception.
    for (const std::string& bad : {"<any>" + pair + pair + "</any>", "<any><entry/></any>"s,
                                   "<any><item><key/></item></any>"s, "<any>"s, deep}) {
        log.Clear();
        EXPECT_FALSE(load(bad)) << bad;
        EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 1u) << bad;
    }
    EXPECT_FALSE(XmlSaveLoad::LoadXml<Item>(folder / "none"));
}

TEST_F(Storage, ObjectGraphs) {
    auto item = std::make_shared<Item>(3, "bow");
    item->Part = std::make_shared<Entry>(Entry{"part", ""});
    // The cast succeeds only if the copy is a full Item and not just its base part. The different
    // Part pointers show that the members are copied too, not shared.
    const auto clone = std::dynamic_pointer_cast<Item>(item->Clone());
    ASSERT_TRUE(clone);
    EXPECT_EQ(clone->Part->M, "part");
    EXPECT_NE(clone->Part, item->Part);

    XmlSaveLoad::SaveBinary(path, item);
    EXPECT_EQ(XmlSaveLoad::LoadBinary<Item>(path)->ID, 3);
    // The stored data tells its class, so asking for another one gives null instead of an Entry
    // filled with foreign data.
    EXPECT_FALSE(XmlSaveLoad::LoadBinary<Entry>(path)) << "another class";

    const base::Variant value = base::ObjectRef(item);
    const std::string text = SDerializeToolkit::SerializeToString(value);
    EXPECT_EQ(SDerializeToolkit::DeserializeStringToObject(text).As<Item>()->Name, "bow");
    SDerializeToolkit::SerializeToFile(path, value);
    EXPECT_EQ(SDerializeToolkit::DeserializeToObject(path).As<Item>()->Name, "bow");
    SDerializeToolkit::SerializeToStringFile(path, value);
    EXPECT_EQ(base::ReadFile(path), text);
    // The zero byte in the middle must survive, so the length can't be taken from a terminator.
    EXPECT_EQ(SDerializeToolkit::StringToBytes(SDerializeToolkit::BytesToString("a\0b"s)), "a\0b"s);

    // Returns the message so that it can be compared in full. A call that doesn't throw gives
    // "none", which matches no expected text.
    const auto failure = [](const auto& call) -> std::string {
        try {
            call();
            return "none";
        } catch (const base::Error& error) {
            return error.what();
        }
    };
    // The empty braces make a Variant without a value, which is refused just as an empty path is.
    EXPECT_EQ(failure([&] { SDerializeToolkit::SerializeToFile("x", {}); }), "SerializeToFile error : x");
    EXPECT_EQ(failure([&] { SDerializeToolkit::SerializeToFile("", value); }), "SerializeToFile error : ");
    EXPECT_EQ(failure([&] { SDerializeToolkit::DeserializeToObject("none"); }), "SerializeToFile error : none");
    EXPECT_EQ(failure([&] { SDerializeToolkit::SerializeToString({}); }), "SerializeToString error !");
    EXPECT_EQ(failure([&] { SDerializeToolkit::StringToBytes(""); }), "DeserializeStringToObject error : ");
    EXPECT_THROW(SDerializeToolkit::DeserializeStringToObject("AAAA"), base::FormatError);
}
