/*
 * Checks the helpers that turn table cells and text files into typed values, and the dictionary
 * that keeps its pairs in order. Most results are arrays that may be absent, so Print turns them
 * into one text in which absent, empty and filled arrays look different. The cases show where the
 * converters disagree about bad input: some put a zero in its place, some drop it and some reject
 * the whole cell. The file tests write small tables into a temporary folder and read them back by
 * folder, by file and by pattern.
 */
#include "resources/tables/ConfigFunction.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "common/files/FileIO.h"
#include "common/files/SerializableDictionary.h"
#include "engine/device/Application.h"
#include "support/base/TempFolder.h"

using Texts = std::vector<std::string>;

namespace {

// Exists to be registered, so that a cell can name a class that is found and another that is not.
struct ScriptClass {};

/// "absent", or the elements with their commas.
template<class T>
std::string Print(const base::SharedArray<T>& array) {
    // A null pointer has its own word, since an empty array prints as an empty text.
    if (!array) return "absent";
    std::string text;
    for (const auto& element : *array) {
        // The last branch converts with T(element) because the elements of a vector of bool are
        // proxies, which have to become real bools before they go into a Variant.
        if constexpr (std::is_same_v<T, std::string>)
            text += element;
        else if constexpr (std::is_same_v<T, base::ClassName>)
            text += element.name;
        else if constexpr (requires { element.ToString(); })
            text += element.ToString();
        else
            text += base::Variant(T(element)).Print();
        text += ";";
    }
    return text;
}

} // namespace

TEST(ConfigFunction, CombinedCells) {
    using F = ConfigFunction;
    base::ClassRegistry::Register<ScriptClass>("Test.ScriptClass");
    // Comma, semicolon and bar all separate by default, and empty pieces vanish. An unreadable
    // piece becomes 0 among the ints but is dropped from the other two: "1||-2.5" gives the ints 1
    // and 0, the unsigned 1, and the floats 1 and -2.5. If nothing is left, as for "x", those
    // arrays are absent.
    const struct {
        const char *cell, *ints, *unsignedInts, *floats;
    } cases[] = {
        {"1,a,3", "1;0;3;", "1;3;", "1;3;"},  {"4;5|6", "4;5;6;", "4;5;6;", "4;5;6;"},
        {"1||-2.5", "1;0;", "1;", "1;-2.5;"}, {"null", "absent", "absent", "absent"},
        {"", "absent", "absent", "absent"},   {"x", "0;", "absent", "absent"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Print(F::GetIntFromCombineStr(c.cell)), c.ints) << c.cell;
        EXPECT_EQ(Print(F::GetUInt32FromCombineStr(c.cell)), c.unsignedInts) << c.cell;
        EXPECT_EQ(Print(F::GetFloatFromCombineStr(c.cell)), c.floats) << c.cell;
    }
    // With the bar as the sole separator "4;5" is a single piece and no number, hence 0.
    EXPECT_EQ(Print(F::GetIntFromCombineStr("4;5|6", "|")), "0;6;");
    EXPECT_EQ(Print(F::GetDoubleFromCombineStr("0.1;1e3")), "0.1;1000;");
    EXPECT_EQ(Print(F::GetBooltFromCombineStr("TRUE|1|0|yes")), "True;True;False;False;");
    EXPECT_EQ(Print(F::GetStringFromCombineStr("a;;b", ";")), "a;b;");
    // Unlike for numbers, an empty cell of texts gives an empty array and not an absent one.
    EXPECT_EQ(Print(F::GetStringFromCombineStr("", ";")), "");
    // A class that is not found keeps its place with an empty name, so positions stay aligned with
    // the cell.
    EXPECT_EQ(Print(F::GetTypetFromCombineStr("ScriptClass|Missing")), "ScriptClass;;");

    F::Array<int> numbers;
    // This one is strict: a single bad piece fails the whole cell and clears the result of the
    // call before. The word "null" is a valid cell, the empty text is not.
    EXPECT_TRUE(F::TryConvertIntArray("1|2", numbers));
    EXPECT_EQ(Print(numbers), "1;2;");
    EXPECT_FALSE(F::TryConvertIntArray("1|x", numbers));
    EXPECT_EQ(Print(numbers), "absent");
    EXPECT_FALSE(F::TryConvertIntArray("", numbers));
    EXPECT_TRUE(F::TryConvertIntArray("null", numbers));

    // The text falls into four pieces at "//". The piece equal to the last argument, "-", is left
    // out, while "null" stays as an absent list, which makes three.
    const auto lists = F::GetIntLstFromCombineStr("1,2//-//null//3", "//", ",", "-");
    ASSERT_EQ(lists.size(), 3u);
    EXPECT_EQ(Print(lists[0]) + Print(lists[1]) + Print(lists[2]), "1;2;absent3;");
    // Commas inside brackets do not separate, and a comma at the end adds no empty piece.
    EXPECT_EQ(F::SplitStringWithComma("A(1,2),B(2),C(3)"), (Texts{"A(1,2)", "B(2)", "C(3)"}));
    EXPECT_EQ(F::SplitStringWithComma("A(1),"), Texts{"A(1)"});

    // Starts as true to show that a failed conversion writes false; only the return value tells
    // "yes" from "False".
    bool isTrue = true;
    EXPECT_FALSE(F::TryConvertBool("yes", isTrue));
    EXPECT_FALSE(isTrue);
    EXPECT_TRUE(F::TryConvertBool("False", isTrue));
    EXPECT_FALSE(isTrue);
}

TEST(ConfigFunction, Vectors) {
    using F = ConfigFunction;
    // GetVector3FromStr is all or nothing, whereas ConverToFloat3 keeps the parts it can read:
    // "1,x,3" gives zero and (1,0,0). With too few or too many parts both give zero.
    const struct {
        const char* text;
        base::Vec3 whole;
        Float3 partly;
    } cases[] = {
        {"(1,2,3)", {1, 2, 3}, {1, 2, 3}},
        {"1,2.5, -3", {1, 2.5f, -3}, {1, 2.5f, -3}},
        {"1,x,3", {}, {1, 0, 0}},
        {"1,2", {}, {}},
        {"1,2,3,4", {}, {}},
        {"", {}, {}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(F::GetVector3FromStr(c.text), c.whole) << c.text;
        EXPECT_EQ(F::ConverToFloat3(c.text), c.partly) << c.text;
    }
    EXPECT_EQ(F::GetVector2FromStr("(1,2)"), (base::Vec2{1, 2}));
    EXPECT_EQ(F::GetVector4FromStr("1,2,3,4"), (base::Vec4{1, 2, 3, 4}));
    EXPECT_EQ(Print(F::GetFloat3FromCombineStr("(1,2,3)|x|(4,5,6)")), "(1,2,3);(4,5,6);");
    EXPECT_EQ(Print(F::GetVector3FromCombineStr("null")), "absent");

    Float3 v(3, 0, 4);
    EXPECT_EQ(F::ConverToFloat3(v.ToString()), v);
    // The length of (3,0,4) is 5, hence 0.6 and 0.8.
    v.Normalized();
    EXPECT_EQ(v, Float3(0.6f, 0, 0.8f));
    // Index 3 lies outside: Set ignores it, and reading 3 or -1 gives 0, so the sum is just the z
    // of 0.8.
    v.Set(3, 9);
    EXPECT_EQ(v[3] + v[-1] + v[2], 0.8f);
    v = Float3::zero;
    // A vector without length stays zero instead of being divided by 0.
    v.Normalized();
    EXPECT_EQ(v, Float3::zero);
    // The factor is held between 0 and 1.
    EXPECT_EQ(Float3::Lerp(Float3::zero, Float3::one, 1.5f), Float3::one);
    EXPECT_EQ(Float3::Lerp(Float3::zero, Float3::one, -1), Float3::zero);
}

TEST(ConfigFunction, TextTables) {
    using F = ConfigFunction;
    const TempFolder folder;
    // Written in another encoding than the next file, though both are read by the same calls.
    Utility::FileIO::WriteFile("#c\r\n 1\t甲#note\r\n//x\r\n\r\n2\t<color=#ff0000>x</color>", folder / "t/b.txt",
                               {"UTF-16LE", true});
    Utility::FileIO::WriteFile("0\t#5\t1.5", folder / "t/a/a.x.txt");
    Utility::FileIO::WriteFile("no table", folder / "t/README");
    // Whole lines are trimmed, and those starting with # or // are dropped, but a # further in
    // stays. The file of the subfolder comes first.
    EXPECT_EQ(Print(F::GetLineString(folder / "t")), "0\t#5\t1.5;1\t甲#note;2\t<color=#ff0000>x</color>;");
    EXPECT_EQ(F::GetLineStringAndFilePath(folder / "t/b.txt")->At(folder / "t/b.txt").size(), 2u);
    // Single cells follow other rules: a # cuts the rest of its cell, "//x" counts as text, and
    // the space before 1 remains. The # of a colour tag is spared, or the tag would be torn apart.
    EXPECT_EQ(Print(F::GetSingleStringFromFile(folder / "t")), "0;1.5; 1;甲;//x;2;<color=#ff0000>x</color>;");
    EXPECT_EQ(Print(F::GetSingleFloat("1.5\t#2\t3")), "1.5;3;");
    EXPECT_EQ(Print(F::GetSingleString("\t")), "absent");
    EXPECT_EQ(F::GetLineFromString("a\r b \n#c\r\n//d"), (Texts{"a", "b", "//d"}));
    EXPECT_EQ(F::RemoveInvalidString("12 #note"), "12 ");

    // Names end at the first dot, so a.x.txt in the subfolder becomes "a".
    EXPECT_EQ(Print(F::GetDirectoryFileName(folder / "t", "*.txt", false)), "a;b;");
    EXPECT_EQ(Print(F::GetDirectoryFileName(folder / "t", "READ??", true)), "README;");
    EXPECT_EQ(Print(F::GetDirectoryFileName(folder / "t", "*.dat", true)), "absent");
    // An empty pattern matches all names, but the paths are those of this folder alone, without
    // the subfolder.
    EXPECT_EQ(Print(F::GetDirectoryFilePath(folder / "t", "")), (folder / "t/README;") + (folder / "t/b.txt;"));

    base::LogRecorder log;
    EXPECT_FALSE(F::GetLineString(folder / "none"));
    EXPECT_FALSE(F::GetSingleStringFromFile(folder / "none"));
    // Two failed reads leave one entry: one of the two calls returns nothing without logging.
    EXPECT_EQ(log.Texts(), Texts{folder / "none"});

    // The data folder is shared by the process, hence a reset before and after.
    base::Statics::Reset();
    engine::Application::Get().dataFolder = "/data/app/Assets";
    EXPECT_EQ(F::ConvertFullPathToEnginePath("/data/app/Assets/a.txt"), "Assets/a.txt");
    EXPECT_EQ(F::ConvertEnginePathToFullPath("Assets/a.txt"), "/data/app/Assets/a.txt");
    base::Statics::Reset();
}

TEST(SerializableDictionary, KeepsPairsInOrder) {
    SerializableDictionaryIntString pairs({3, 1}, {"c", "a"});
    pairs.Add(2, "b");
    pairs.Insert(0, 9, "z");
    // Set changes existing keys only; for 7 it does nothing, and Get then yields an empty text.
    pairs.Set(7, "never added");
    EXPECT_EQ(pairs.Keys(), (std::vector<int>{9, 3, 1, 2}));
    EXPECT_EQ(pairs.Get(1) + pairs.Get(7), "a");
    try {
        pairs.Add(3, "x");
        // FAIL leaves by return and not by an exception, so the handler below sees nothing but the
        // error of Add.
        FAIL();
    } catch (const base::ArgumentError& error) {
        EXPECT_STREQ(error.what(), "3 is contains!");
    }
    // Remove returns the index the key had, or -1 if there was none.
    EXPECT_EQ(pairs.Remove(9), 0);
    EXPECT_EQ(pairs.Remove(9), -1);
    EXPECT_TRUE(pairs.ContainsValue("b"));
    EXPECT_EQ(pairs.GetDictionary().begin()->second, "c");
    // Keys that are already there do not throw here as they do in Add, and the count stays 3.
    pairs.AddRange(pairs.GetDictionary());
    EXPECT_EQ(pairs.Count(), 3);

    // Keys and values are two lists and may differ in length. Get answers with an empty text for
    // the key without a value, but building the dictionary throws.
    const SerializableDictionaryIntString cut({1, 2}, {"a"}); // as a damaged file gives it
    EXPECT_EQ(cut.Get(2), "");
    EXPECT_THROW(cut.GetDictionary(), base::IndexOutOfRange);
    EXPECT_THROW(SerializableDictionaryInt({1, 1}, {1, 2}).GetDictionary(), base::ArgumentError);
}
