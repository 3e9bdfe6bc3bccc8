/*
 * Pins down how loose texts and variants turn into numbers, enumerations, colours and vectors, and
 * how the splitting, classifying, path and stopwatch helpers treat odd input. Failure takes
 * several forms here: a fallback value with or without a log line, an empty optional, or an
 * exception, and callers depend on which one they get. Where the log matters, a recorder is read
 * and emptied between groups of checks. The tests that create nodes register the engine first and
 * destroy their node themselves.
 */
#include "base/Log.h"
#include "common/text/Convert.h"
#include "common/text/GFString.h"
#include "common/text/PropertyCollection.h"
#include "common/text/StringToolkit.h"
#include "common/text/Toolkit.h"
#include "common/text/UtilityFunction.h"
#include "engine/Register.h"
#include "engine/assets/Assets.h"
#include "engine/core/Node.h"
#include "support/logic/ManualClock.h"

#include <filesystem>

using namespace Utility;
using Assets::Scripts::Utility::OBJECT_TYPE;
using Assets::Scripts::Utility::Toolkit;
using base::Variant;
using Texts = StringToolkit::Texts;

namespace {

// Red is declared first but has the greater value, so the {1, 3} expected from GetEnumValues shows
// an order by value and not by declaration.
#define COLOURS(X) X(Red, 3) X(Green, 1)
BASE_ENUM(Colour, int, COLOURS)

} // namespace

TEST(Convert, LooseValuesBecomeNumbers) {
    base::LogRecorder log;
    // Joins the recorded lines, each closed by "|", and empties the recorder, so a check sees just
    // the lines since the last take(). An empty result means that the conversions in between were
    // silent.
    const auto take = [&log] {
        std::string all;
        for (const std::string& line : log.Texts()) all += line + "|";
        log.Clear();
        return all;
    };
    EXPECT_EQ(Convert::ToInt(" 42 "), 42);
    // A fraction is neither cut nor rounded: "4.2" becomes 0, not 4, and nothing is logged.
    EXPECT_EQ(Convert::ToInt("4.2"), 0);
    EXPECT_EQ(Convert::ToInt(""), 0);
    // "FALSE" in capitals gives 0 silently, while "false" further down gives the same 0 but leaves
    // a log line.
    EXPECT_EQ(Convert::ToFloat("FALSE"), 0);
    EXPECT_EQ(Convert::ToFloat("-1.5e2"), -150);
    EXPECT_EQ(take(), "");
    EXPECT_EQ(Convert::ToFloat("false"), 0);
    // A negative text doesn't wrap round to a huge number, it gives 0 and a log line. The next
    // check takes the greatest 64-bit value, so the whole unsigned range has to be readable.
    EXPECT_EQ(Convert::ToUlong("-1"), 0u);
    EXPECT_EQ(Convert::ToUlong("18446744073709551615"), ~0ull);
    // The message follows the rejected text without a separator, hence "falseCan't". The unsigned
    // conversion also speaks of "int" in its message.
    EXPECT_EQ(take(), "falseCan't Convert to float!|-1Can't Convert to int!|");

    EXPECT_EQ(Convert::Get<float>(3), 3.0f);
    EXPECT_EQ(Convert::Get<float>(true), 1.0f);
    EXPECT_EQ(Convert::Get<float>("2.5"), 2.5f);
    // A database null is a quiet zero, whereas the empty variant checked below gives the same zero
    // with a log line.
    EXPECT_EQ(Convert::Get<float>(DBNull::Value()), 0.0f);
    EXPECT_EQ(take(), "");
    EXPECT_EQ(Convert::Get<float>("abc"), 0.0f);
    EXPECT_EQ(Convert::Get<float>({}), 0.0f);
    EXPECT_EQ(take(), "'abc' is no number|Try convert unknow type ! Empty => Single|");
}

TEST(Convert, EnumerationsAndVectors) {
    const auto& colours = base::EnumOf<Colour>();
    // Both results start with values that no check expects, so it shows that a failed lookup
    // overwrites them, with -1 for the index and "" for the name.
    int index = 5;
    std::string name = "x";
    EXPECT_TRUE(Convert::TryGetIndexByEnum(colours, "Red", index));
    EXPECT_EQ(index, 3);
    // Names are matched with their case, so "red" doesn't find Red.
    EXPECT_FALSE(Convert::TryGetIndexByEnum(colours, "red", index));
    EXPECT_EQ(index, -1);
    EXPECT_TRUE(Convert::TryGetEnumByIndex(colours, 1, name));
    EXPECT_EQ(name, "Green");
    EXPECT_FALSE(Convert::TryGetEnumByIndex(colours, 2, name));
    EXPECT_EQ(name, "");
    EXPECT_EQ(UtilityFunction::GetEnumValues(colours), (std::vector<int>{1, 3}));

    EXPECT_EQ(Convert::GetColor("RGBA(1, 0.5, 0, 1)"), (base::Color{1, 0.5f, 0, 1}));
    // A null colour falls back to opaque white, while an empty vector falls back to zeros.
    EXPECT_EQ(Convert::GetColor(DBNull::Value()), (base::Color{1, 1, 1, 1}));
    EXPECT_EQ(Convert::GetVector3("(1.0, 2.0, 3.0)"), (base::Vec3{1, 2, 3}));
    EXPECT_EQ(Convert::GetVector3({}), base::Vec3());
    // Surplus components are ignored, so "1,2,3" gives (1, 2). Too few are an error: three numbers
    // for a Vector4 throw instead of being filled up with zero.
    EXPECT_EQ(Convert::GetVector2("1,2,3"), (base::Vec2{1, 2}));
    EXPECT_THROW(Convert::GetVector4("1,2,3"), base::FormatError);
    EXPECT_THROW(Convert::GetVector2("1,x"), base::FormatError);
}

TEST(StringToolkit, SplitsTexts) {
    // Lines are cut at "\n" alone, so the "\r" stays on "a". The "#x" line, the empty line and the
    // "c" after it are all missing from the result.
    EXPECT_EQ(StringToolkit::SplitByLine("a\r\n#x\nb\n\nc"), (Texts{"a\r", "b"}));
    // The "#" drops just its own piece and not the rest of the line, so "y" survives.
    EXPECT_EQ(StringToolkit::Split("#x,y", ","), Texts{"y"});
    // An empty text gives no list at all rather than an empty one, so callers have to check the
    // optional before they use it.
    EXPECT_EQ(StringToolkit::Split("", ","), std::nullopt);
    // Pieces that begin with "//" or "#" are dropped, but the empty piece between two commas is
    // kept and holds its place.
    EXPECT_EQ(StringToolkit::SplitArray("a,,//b,#c,d", ","), (Texts{"a", "", "d"}));
    // Rows are cut at line ends and cells at tabs. Unlike in SplitArray, empty cells vanish, and a
    // row of nothing but a tab leaves no row behind.
    EXPECT_EQ(StringToolkit::SplitConfigs("a\t\tb\n\t\nc"), (std::vector<Texts>{{"a", "b"}, {"c"}}));
    // Six lines leave two entries. Blanks around name and value are trimmed, "flag", "=x" and "y="
    // lack a part and are skipped, and the doubled sign in "a==d" counts as one, so "a" ends up as
    // "d".
    const auto map = StringToolkit::SplitDictionary("name = Alice\nflag\na=b=c\na==d\n=x\ny=").value();
    EXPECT_EQ(map.size(), 2u);
    EXPECT_EQ(map.At("name"), "Alice");
    EXPECT_EQ(map.At("a"), "d");

    auto first = StringToolkit::SplitGF("a,b", ",").value()[0];
    // The copy shares its text with the original. The sums below are thrown away on purpose, as
    // operator+ changes the shared text: "a" grows by "x", "1" and "True", and the empty variant
    // adds nothing.
    const GFString same = first;
    first + "x" + 1 + true + Variant();
    EXPECT_EQ(same.ToString(), "ax1True") << "appending changes the text itself";
}

TEST(StringToolkit, FindsMarkedSections) {
    // Just the marks handed to ParseSymbol open a section, so "[other]" stays plain text. Text
    // between sections, like the "x" and "y" of the first case, is lost, but when no section is
    // complete the whole text comes back under an empty mark.
    const struct {
        const char* text;
        std::vector<std::pair<std::string, std::string>> sections;
    } cases[] = {
        {"x[item]sword[/]y[甲]剑[/]", {{"item", "sword"}, {"甲", "剑"}}},
        {"plain", {{"", "plain"}}},
        {"[item]open", {{"", "[item]open"}}},
        {"[other]a[/]", {{"", "[other]a[/]"}}},
        {"[item][/][/]", {{"item", "[/]"}}}, // the content has at least one character
    };
    for (const auto& c : cases) EXPECT_EQ(StringToolkit::ParseSymbol(c.text, {"甲", "item"}), c.sections) << c.text;
}

TEST(StringToolkit, TellsChineseCharacters) {
    // One fitting character is enough for the first four flags, as "中a" shows, while the last one
    // needs every character to fit. An empty text therefore fails the first four and passes the
    // last. "龍" is in GBK and Big5 but not in GB, and still counts as Chinese.
    const struct {
        const char* text;
        bool isGB, isGBK, isBig5, isChina, isOnly;
    } cases[] = {
        {"中", true, true, true, true, true},   {"A", false, false, false, false, false},
        {"é", false, true, false, true, true}, // GBK has it among its letters
        {"中a", true, true, true, true, false}, {"龍", false, true, true, true, true},
        {"", false, false, false, false, true},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(StringToolkit::IsGBCode(c.text), c.isGB) << c.text;
        EXPECT_EQ(StringToolkit::IsGBKCode(c.text), c.isGBK) << c.text;
        EXPECT_EQ(StringToolkit::IsBig5Code(c.text), c.isBig5) << c.text;
        EXPECT_EQ(StringToolkit::IsChina(c.text), c.isChina) << c.text;
        EXPECT_EQ(StringToolkit::IsOnlyContainsChinese(c.text), c.isOnly) << c.text;
    }
    EXPECT_TRUE(StringToolkit::IsChineseLetter("a中", 1));
    EXPECT_FALSE(StringToolkit::IsChineseLetter("a中", 0));
    // An index behind the end throws instead of answering false.
    EXPECT_THROW(StringToolkit::IsChineseLetter("a", 1), base::IndexOutOfRange);
    EXPECT_TRUE(StringToolkit::WordsIScn("ab中"));
}

TEST(UtilityFunction, ValuesInTexts) {
    const UtilityFunction::Groups groups{{1, 2}, {-3}};
    // "|" parts the groups and "&" the numbers in them. The blank before the 2 is accepted when
    // reading but not written back, so a round trip may change the text.
    EXPECT_EQ(UtilityFunction::AnalyticalStringValue("1& 2|-3"), groups);
    EXPECT_EQ(UtilityFunction::AnalyticalIntValue(groups), "1&2|-3");
    // An empty group is an error and isn't skipped.
    EXPECT_THROW(UtilityFunction::AnalyticalStringValue("1||2"), base::FormatError);
    // The input holds a backslash and a letter, two characters each time, which become one real
    // line end and one real tab.
    EXPECT_EQ(UtilityFunction::ConvertSpace("a\\nb\\tc"), "a\nb\tc");
    EXPECT_TRUE(UtilityFunction::IsStringIDEffective("Null"));
    EXPECT_FALSE(UtilityFunction::IsStringIDEffective("null"));
}

TEST(PropertyCollection, KeepsKindsApart) {
    engine::RegisterEngine();
    PropertyCollection properties;
    properties.SetInt("a", 1);
    properties.SetInt("a", 2);
    properties.SetVector3("groundPos", {1, 2, 3});
    EXPECT_EQ(properties.GetInt("a", 0), 2);
    // Each kind has its own names: the int stored as "a" is invisible to GetUint, which answers
    // with the default 7.
    EXPECT_EQ(properties.GetUint("a", 7), 7u);
    engine::Node* node = engine::Node::Create("Node");
    properties.SetProperty("node", base::ObjectRef(node));
    EXPECT_EQ(properties.GetProperty<engine::Node>("node"), node);
    // Asking for the wrong class throws, but an object destroyed in the meantime reads as null, so
    // the two cases can be told apart.
    EXPECT_THROW(properties.GetProperty<engine::Texture>("node"), base::InvalidCast);
    engine::DestroyNow(node);
    EXPECT_EQ(properties.GetProperty<engine::Node>("node"), nullptr);
    properties.ClearProperty();
    EXPECT_EQ(properties.GetVector3("groundPos", {}), base::Vec3());
}

TEST(Toolkit, ListsPathsAndStopwatches) {
    const std::map<int, int> numbers{{1, 10}, {2, 25}, {3, 30}};
    const auto isRound = [](int n) { return n % 10 == 0; };
    // The search runs from the greatest key down: 30 at key 3 is found before 10 at key 1, and
    // FindAll lists them in that order too.
    EXPECT_EQ(Toolkit::Find(numbers, isRound), 30);
    EXPECT_EQ(Toolkit::FindAll(numbers, isRound), (std::vector<int>{30, 10}));
    // No match gives an empty optional, not an empty vector.
    EXPECT_EQ(Toolkit::FindAll(numbers, [](int) { return false; }), std::nullopt);

    // The columns follow the order of the checks below. In "a.b/c" the extension is looked for in
    // the last part alone and is empty, but RemoveExtensionName cuts at the last dot of the whole
    // path and leaves "a". The lone dot of "c." counts as no extension, yet it is removed.
    const struct {
        const char *path, *extension, *name, *bare, *folder, *cut;
    } cases[] = {
        {"a/b/c.txt", ".txt", "c.txt", "c", "a/b", "a/b/c"},
        {"a.b/c", "", "c", "c", "a.b", "a"},
        {"c.tar.gz", ".gz", "c.tar.gz", "c.tar", "", "c.tar"},
        {"c.", "", "c.", "c", "", "c"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Toolkit::GetExtension(c.path), c.extension);
        EXPECT_EQ(Toolkit::GetFileName(c.path), c.name);
        EXPECT_EQ(Toolkit::GetFileNameWithoutExtension(c.path), c.bare);
        EXPECT_EQ(Toolkit::GetDirectoryName(c.path), c.folder);
        EXPECT_EQ(Toolkit::RemoveExtensionName(c.path), c.cut);
    }
    const std::string temporary = Toolkit::GetTempFileName();
    // remove() is true only if there was a file, so this proves that GetTempFileName creates one,
    // and it tidies up as well.
    EXPECT_TRUE(std::filesystem::remove(temporary));

    ManualClock clock;
    // Stopping a watch that was never started gives 0 and no error.
    EXPECT_EQ(Toolkit::Stop_SimpleStopwatch("mission"), 0);
    Toolkit::Start_SimpleStopwatch("mission");
    clock.Advance(1500);
    // One unit of the clock counts 10'000 in the answer: 1500 give 15'000'000, and 500 more
    // without a new start give 20'000'000.
    EXPECT_EQ(Toolkit::Stop_SimpleStopwatch("mission"), 15'000'000);
    clock.Advance(500);
    EXPECT_EQ(Toolkit::Stop_SimpleStopwatch("mission"), 20'000'000) << "the mark stays";
}

TEST(Toolkit, KindsOfValuesAndFiles) {
    engine::RegisterEngine();
    engine::Node* node = engine::Node::Create("Node");
    const auto texture = std::make_shared<engine::Texture>();
    // A 64-bit integer has no type of its own here and counts as Empty, like null. A texture falls
    // back to the general object type, whereas a node has its own.
    const std::pair<Variant, OBJECT_TYPE> cases[] = {{"x", OBJECT_TYPE::String},
                                                     {1, OBJECT_TYPE::Int32},
                                                     {1.5f, OBJECT_TYPE::Single},
                                                     {std::int64_t(1), OBJECT_TYPE::Empty},
                                                     {Variant(), OBJECT_TYPE::Empty},
                                                     {DBNull::Value(), OBJECT_TYPE::Empty},
                                                     {base::Vec3(), OBJECT_TYPE::Vector3},
                                                     {base::ObjectRef(node), OBJECT_TYPE::SceneNode},
                                                     {base::ObjectRef(texture), OBJECT_TYPE::VexaEngine_Object}};
    for (const auto& [value, type] : cases) EXPECT_EQ(Toolkit::OBJ_TYPE_OF(value), type) << value.Print();
    EXPECT_EQ(Toolkit::GetObjectTypeByName("Vector2"), OBJECT_TYPE::Vector2);
    EXPECT_EQ(Toolkit::GetObjectTypeByName("vector2"), OBJECT_TYPE::Empty);
    EXPECT_EQ(Toolkit::GetAssetTypeByPath("a/hit.WAV"), base::ClassOf<engine::AudioClip>());
    // The extension is read from the last part of the path, so ".wav" in a folder name doesn't
    // count and the general class is the answer. The check before shows that its case is ignored.
    EXPECT_EQ(Toolkit::GetAssetTypeByPath("a.wav/hit"), base::ClassOf<engine::Object>());
    engine::DestroyNow(node);
}
