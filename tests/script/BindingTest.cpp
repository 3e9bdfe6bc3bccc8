/*
 * Checks how C++ values, objects and functions behave in Lua scripts, and script functions in C++.
 * SetUpTestSuite names the classes and their bases, the constructor adds their methods to the
 * script state, and the tests add modules and globals of their own. Run executes a text and joins
 * its results with |, showing nil as nothing; if the script fails, it gives the error message
 * instead. Many tests are therefore tables of script texts and expected strings, while others
 * follow the life of objects through garbage collection, loans and the closing of the state.
 */
#include "base/Log.h"
#include "support/game/ScriptTest.h"

using namespace script;
using base::Variant;
using base::VariantList;

namespace {

#define MODES(X) X(Walk, 1) X(Ride, 7)
BASE_ENUM(Mode, std::uint8_t, MODES)

struct Price {
    int gold = 0;
    template<class V>
    void Fields(V& v) {
        v("gold", gold);
    }
};

// Scripts read and set the members under the names given in Fields. The fixture adds number, a
// property that goes through GetID and SetID to the same ID.
struct Item {
    int ID = 0;
    std::uint64_t Guid = 0;
    std::string Name;
    std::vector<int> Levels;
    std::vector<Price> Prices;
    Price Cost;
    base::Color Tint;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("Guid", Guid);
        v("Name", Name);
        v("Levels", Levels);
        v("Prices", Prices);
        v("Cost", Cost);
        v("Tint", Tint);
    }
    int GetID() const { return ID; }
    void SetID(int id) { ID = id; }
    // Points into the Item, so a script that sets gold on the result changes the Item itself, and
    // the result equals what w.Cost gives.
    Price* GetCost() { return &Cost; }
    std::string Print() const { return "item " + std::to_string(ID); }
};

struct Weapon : Item {
    float Damage = 1.5f;
    template<class V>
    void Fields(V& v) {
        Item::Fields(v);
        v("Damage", Damage);
    }
    float GetDamage() const { return Damage; }
};

// GetName is not virtual, so its result tells which class a call was made through: a script that
// holds a Player gets "player", while C++ code with an Actor& gets "actor".
struct Actor : base::Tracked {
    virtual ~Actor() = default;
    std::string GetName() const { return "actor"; }
    int Jump(int height) { return height * 2; }
};
struct Player : Actor {
    std::string GetName() const { return "player"; }
};

/// Like a byte stream: good for one call only.
struct Stream {
    // Without a copy constructor a Stream can't be handed over by value: a script gets it as a
    // loan or through a shared pointer.
    Stream() = default;
    Stream(const Stream&) = delete;
    void Write(int value) { written.push_back(value); }
    std::vector<int> written;
    Mode mode = Mode::Walk;
};

/// Its Price is not where the object begins.
struct Offer : Stream, Price {};

// Takes and returns by value, so one call tests the conversion from Lua and the one back.
template<class T>
T Echo(T value) {
    return value;
}

class Binding : public ScriptTest {
protected:
    // Runs once for the whole suite, because the class registry is static. The constructor below
    // runs again for each test.
    static void SetUpTestSuite() {
        using base::ClassRegistry;
        ClassRegistry::Register<Price>("Test.Price");
        ClassRegistry::Register<Item>("Test.Item");
        ClassRegistry::Register<Weapon>("Test.Weapon").Base<Item>();
        // Jump is given to the class registry and not to the script state, yet scripts can call
        // it, also on a Player, which finds it through its base.
        ClassRegistry::Register<Actor>("Test.Actor").Operation("Jump", &Actor::Jump);
        ClassRegistry::Register<Player>("Test.Player").Base<Actor>();
        ClassRegistry::Register<Stream>("Test.Stream");
        ClassRegistry::Register<Offer>("Test.Offer").Base<Price>();
    }
    Binding() {
        // __tostring serves the script's own tostring, which gives "item 5". An Item returned to
        // Run is shown by its class name instead, as Test.Item.
        lua.GetClass<Item>("Test.Item")
            .New()
            .Function("GetID", &Item::GetID)
            .Function("GetCost", &Item::GetCost)
            .Function("__tostring", &Item::Print)
            .Variable("number", &Item::GetID, &Item::SetID);
        lua.GetClass<Weapon>().Function("GetDamage", &Weapon::GetDamage);
        lua.GetClass<Actor>().Function("GetName", &Actor::GetName);
        lua.GetClass<Player>().Function("GetName", &Player::GetName);
        lua.GetClass<Stream>().Function("Write", &Stream::Write).Variable("mode", &Stream::mode);
    }
};

} // namespace

// Narrow integers keep their low bits: 300 as a byte is 300 - 256 = 44, and 65535 as a signed
// short is -1. The 32-bit ones are clamped instead: 1e10 becomes 2147483647 and -5 as unsigned
// becomes 0. Fractions are cut towards zero, so -3.9 gives -3, and not-a-number gives 0.
TEST_F(Binding, ValuesCrossBothWays) {
    lua.GetModule("Test")
        .Function("Bool", &Echo<bool>)
        .Function("Byte", &Echo<std::uint8_t>)
        .Function("Short", &Echo<std::int16_t>)
        .Function("UShort", &Echo<std::uint16_t>)
        .Function("Int", &Echo<int>)
        .Function("UInt", &Echo<unsigned>)
        .Function("Float", &Echo<float>)
        .Function("Long", &Echo<std::int64_t>)
        .Function("ULong", &Echo<std::uint64_t>)
        .Function("Mode", &Echo<Mode>)
        .Function("Text", &Echo<std::string>)
        .Function("MaybeText", &Echo<std::optional<std::string>>)
        .Function("Vector", &Echo<base::Vec3>)
        .Function("Color", &Echo<base::Color>)
        .Function("Vector4", &Echo<base::Vec4>)
        .Function("Vector2", &Echo<base::Vec2>)
        .Function("Quaternion", &Echo<base::Quat>)
        .Function("Rect", &Echo<base::Rect>)
        .Function("List", &Echo<std::vector<int>>)
        .Function("Array", &Echo<base::SharedArray<std::uint8_t>>)
        .Function("Map", &Echo<base::OrderedMap<std::string, int>>)
        .Function("Table", &Echo<LuaTable>)
        .Function("Function", &Echo<LuaFunction>)
        .Function("Any", &Echo<Variant>)
        .Enum<Mode>("Modes");

    struct Case {
        const char *text, *result;
    };
    // What nil becomes depends on the C++ type: a string or vector is empty, while an optional or
    // a shared array has a null state and comes back as nil. Strings cross with their length, so a
    // zero byte inside doesn't end them.
    const Case cases[] = {
        {"return Test.Bool(true), Test.Bool(false)", "True|False"},
        {"return Test.Byte(255), Test.Byte(-1), Test.Byte(300)", "255|255|44"},
        {"return Test.Short(65535), Test.UShort(-1)", "-1|65535"},
        {"return Test.Int(3.9), Test.Int(-3.9), Test.Int(1e10), Test.Int(0/0)", "3|-3|2147483647|0"},
        {"return Test.UInt(4294967295), Test.UInt(-5)", "4294967295|0"},
        {"return Test.Float(0.5)", "0.5"},
        {"return Test.Mode(Test.Modes.Ride), Test.Modes.Walk", "7|1"},
        {"return Test.Text('a\\0甲') == 'a\\0甲', Test.Text(nil) == ''", "True|True"},
        {"return Test.MaybeText() == nil, Test.MaybeText('') == ''", "True|True"},
        {"local v = Test.Vector(Vector3.New(1, 2.5, -3)) return v, v.y, tostring(v)",
         "(1.0, 2.5, -3.0)|2.5|(1, 2.5, -3)"},
        {"local c = Test.Color(Color.New(1, 0.5, 0, 1)) return c.r, c.g, c.b, c.a", "1|0.5|0|1"},
        {"return Test.Vector4(Vector4.New(1, 2, 3, 4)).w", "4"},
        {"return tostring(Test.Vector2(Vector2.New(1, 2))), Test.Quaternion(Quaternion.New(0, 1, 0, 0)).y", "(1, 2)|1"},
        {"local r = Test.Rect(Rect.New(1, 2, 3, 4)) return r.x, r.y, r.width, r.height", "1|2|3|4"},
        {"return Test.Long(int64.New('-9007199254740993')), Test.Long(-2.5)", "-9007199254740993|-2"},
        {"return Test.ULong(uint64.New('18446744073709551614')), Test.ULong(int64.New(-1))",
         "18446744073709551614|18446744073709551615"},
        {"local l = Test.List({5, 6.5, 7}) return #l, l[1], l[2], l[3], #Test.List(nil)", "3|5|6|7|0"},
        {"return Test.Array(nil) == nil, #Test.Array({}), Test.Array({300})[1]", "True|0|44"},
        {"local m = Test.Map({a = 1, b = 2}) return m.a, m.b, m.c", "1|2|"},
        {"local t = {} return Test.Table(t) == t, Test.Table(nil)", "True|"},
        {"return Test.Function(print) == print", "True"},
        {"local t = {} return Test.Any(t) == t, Test.Any(nil), Test.Any(10902203), Test.Any('x'), Test.Any(print) == "
         "print",
         "True||10902203|x|True"},
        // what is of another kind is refused, without conversion
        {"return Test.Int('3')", "bad argument #1 to 'Test.Int' (number expected, got string)"},
        {"return Test.Text(3)", "bad argument #1 to 'Test.Text' (string expected, got number)"},
        {"return Test.Bool(nil)", "bad argument #1 to 'Test.Bool' (boolean expected, got nil)"},
        {"return Test.Table(Vector3.New(1, 2, 3))", "bad argument #1 to 'Test.Table' (table expected, got Vector3)"},
        {"return Test.Vector({x = 1, y = 2, z = 3})", "bad argument #1 to 'Test.Vector' (Vector3 expected, got table)"},
        {"return Test.List({1, 'a'})", "element of a list: number expected, got string"},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.text), c.result) << c.text;
}

// A Lua number is a double and exact only up to 53 bits, so 64-bit integers are values of their
// own kind in scripts. They are equal by value within one signedness; -1 is not equal to the
// unsigned value with the same bits, nor is a wide 5 equal to the plain number 5.
TEST_F(Binding, WideIntegersAreExactValues) {
    lua.Globals().Push("id", std::uint64_t(0xffffffffffffffff));
    lua.Globals().Push("same", std::uint64_t(0xffffffffffffffff));
    lua.Globals().Push("signed", std::int64_t(-1));
    lua.Globals().Push("low", std::int64_t(std::numeric_limits<std::int64_t>::min()));
    lua.Globals().Push("five", std::int64_t(5));
    struct Case {
        const char *text, *result;
    };
    // Comparison for order goes by value across signedness, so -1 is less than id. Arithmetic
    // wraps, hence id + 1 is 0. Division cuts towards zero and the remainder takes the sign of the
    // dividend: -5 % 3 is -2, where plain Lua numbers give 1. The lowest value divided by -1 has
    // no result in 64 bits; it must give itself with remainder 0, and not stop the process.
    const Case cases[] = {
        {"return id, signed, low", "18446744073709551615|-1|-9223372036854775808"},
        {"return id == same, id == signed, five == 5, ({[id] = 'found'})[same]", "True|False|False|found"},
        {"return tostring(id), 'id ' .. five .. '!', five .. id", "18446744073709551615|id 5!|518446744073709551615"},
        {"return signed < five, five <= id, signed < id, id < signed, low < signed", "True|True|True|False|True"},
        {"return five + 1, 1 - five, five * five, -five, five / 2, -five / 2, -five % 3", "6|-4|25|-5|2|-2|-2"},
        {"return id + 1, id / 2, low / signed, low % signed", "0|9223372036854775807|-9223372036854775808|0"},
        {"return uint64.New('18446744073709551615') == id, int64.New(5) == five", "True|True"},
        {"return five / 0", "division by zero"},
        {"return five + {}", "a table does not calculate with 64-bit integers"},
        {"return int64.New('9223372036854775808')", "'9223372036854775808' is no 64-bit integer"},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.text), c.result) << c.text;
    EXPECT_EQ(lua.RunText("return id")[0], Variant(std::uint64_t(0xffffffffffffffff)));
    // Equality must also hold between a value that lived through a collection and one made after
    // it.
    lua.CollectAll();
    EXPECT_EQ(Run("return id == uint64.New('18446744073709551615')"), "True");
}

TEST_F(Binding, OverloadsAreChosenByNumberAndKind) {
    // The dotted name makes nested tables, so scripts write LuaInterfaces.Test.Pick. In Only, a
    // missing b and a nil b both count as 100, giving 101 for a = 1. More can tell them apart:
    // without further arguments its parameter tests false, while an explicit nil counts as one
    // argument.
    lua.GetModule("LuaInterfaces.Test")
        .Function(
            "Pick", [](const Item*, int) { return "item"; }, [](int, int) { return "int"; },
            [](std::int64_t, std::int64_t) { return "long"; }, [](std::uint64_t, std::uint64_t) { return "ulong"; },
            [](std::uint64_t, int) { return "mixed"; }, [](std::string_view, int) { return "text"; },
            [](int) { return "one"; })
        .Function("Only", [](int a, std::optional<int> b) { return a + b.value_or(100); })
        .Function("More", [](int, const ExtraArguments& more) { return more ? static_cast<int>(more->size()) : -1; });
    // A Weapon, though Pick asks for an Item: an object of a derived class fits a parameter of its
    // base.
    lua.Globals().Push("item", std::make_shared<Weapon>());
    struct Case {
        const char *text, *result;
    };
    // An overload that fits the kinds exactly wins, so plain numbers choose int and two unsigned
    // wide integers choose ulong. With an unsigned and a signed one no overload is exact, and the
    // signed pair, listed before the unsigned one, takes them.
    const Case cases[] = {
        {"Pick(1, 2)", "int"},
        {"Pick(1)", "one"},
        {"Pick(item, 1)", "item"},
        {"Pick(nil, 1)", "item"}, // the first that takes nil
        {"Pick('1', 1)", "text"},
        {"Pick(int64.New(1), int64.New(1))", "long"},
        {"Pick(uint64.New(1), uint64.New(1))", "ulong"},
        {"Pick(uint64.New(1), 1)", "mixed"},
        {"Pick(uint64.New(1), int64.New(1))", "long"}, // none fits exactly
        {"Pick()", "invalid arguments to method: LuaInterfaces.Test.Pick"},
        {"Pick(true, 1)", "invalid arguments to method: LuaInterfaces.Test.Pick"},
        {"Only(1)", "101"},
        {"Only(1, nil)", "101"},
        {"Only(1, 2)", "3"},
        {"Only(1, 2, 3)", "no overload for method takes '3' arguments"},
        {"More(1)", "-1"},
        {"More(1, nil)", "1"},
        {"More(1, 2, 'three')", "2"},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(std::string("return LuaInterfaces.Test.") + c.text), c.result) << c.text;
    // New was bound without parameters, so an argument is refused and not ignored.
    EXPECT_EQ(Run("return Test.Item.New(1)"), "invalid arguments to ctor method: Test.Item.New");
}

// A parameter taken by non-const reference is both an argument and a further result. Position
// returns nothing itself, so x and y are its only results; Fill gives its true first and then the
// table.
TEST_F(Binding, ValuesByReferenceComeBackAfterTheResult) {
    lua.GetModule("Test")
        .Function("Position",
                  [](unsigned id, float& x, float& y) {
                      // The comma puts both assignments under the if. For id 9 neither runs, and
                      // the 2 and 3 that were passed in come back.
                      if (id == 1) x = 10, y = 20;
                  })
        .Function("Fill", [](LuaTable& table) {
            table.Push("id", std::uint64_t(7));
            table.Push(1, "first");
            return true;
        });
    EXPECT_EQ(Run("return Test.Position(1, 2, 3)"), "10|20");
    EXPECT_EQ(Run("return Test.Position(9, 2, 3)"), "2|3");
    EXPECT_EQ(Run("local t = {} local ok, same = Test.Fill(t) return ok, t == same, t.id, t[1]"), "True|True|7|first");
    // A LuaTable may be nil, as Test.Table(nil) shows, so the call is let in and the error comes
    // from the first Push on the empty reference.
    EXPECT_EQ(Run("return Test.Fill(nil)"), "null reference: a value of a closed script state, or none");
}

TEST_F(Binding, TablesFromTheOutside) {
    LuaTable table = lua.NewTable();
    lua.Globals().Push("t", table);
    // The first handler logs each new key and stores it with rawset, since a plain assignment
    // would call the handler again. The second answers missing keys with the key and "!", and
    // raises an error for 'bad'.
    Run("log = '' setmetatable(t, {__newindex = function(t, k, v) log = log .. k rawset(t, k, v) end,"
        " __index = function(t, k) if k == 'bad' then error('no') end return k .. '!' end})");
    table.Push("name", "x");
    table.Push(1, 12);
    EXPECT_EQ(Run("return log, #t"), "name|1") << "only text keys go through the metatable";
    EXPECT_EQ(table.GetString("other"), "other!");
    EXPECT_EQ(table.GetString("bad"), "") << "what can't be read is absent";
    table.SetPushArgs({13, 14});
    // SetPushArgs does go through the metatable. Key 2 is new and gets logged; key 1 already holds
    // 12, and Lua calls __newindex only for absent keys.
    EXPECT_EQ(Run("return log, t[1], t[2]"), "name2|13|14");

    // A fresh table without a metatable, so that a failed lookup below gives the plain default and
    // not the answer of a handler.
    table = lua.NewTable();
    table.Push("text", "12");
    table.Push("number", 12);
    table.Push("long", std::int64_t(12));
    table.AddTable("inner").Push("deep", 1.5);
    table.Push("vector", base::Vec3{1, 2, 3});
    // The getters don't convert between kinds: the text "12" is no number, the number 12 is no
    // text and no wide integer, and a Vector3 is no table. A mismatch gives 0, an empty string or
    // an empty LuaTable.
    EXPECT_EQ(table.GetDouble("text"), 0);
    EXPECT_EQ(table.GetString("number"), "");
    EXPECT_EQ(table.GetLong("number"), 0);
    EXPECT_EQ(table.GetLong("long"), 12);
    EXPECT_EQ(table.GetLuaTable("inner").GetDouble("deep"), 1.5);
    EXPECT_FALSE(table.GetLuaTable("vector"));
    EXPECT_FALSE(table.AddTable("inner").GetLuaTable("deep"));

    // Values are written from index 1 on, and the rest is left alone. The second call replaces 1,
    // clears 2 with its empty value and keeps the 3 and 4 behind them.
    table.SetPushArgs({1, 2, 3, 4});
    table.SetPushArgs({"a", Variant()});
    EXPECT_EQ(table.Get<std::string>(1), "a");
    EXPECT_EQ(table.GetDouble(2), 0);
    EXPECT_EQ(table.GetDouble(4), 4);
    EXPECT_THROW(LuaTable().Push("x", 1), base::NullReference);
}

TEST_F(Binding, SharedObjects) {
    auto weapon = std::make_shared<Weapon>();
    weapon->ID = 5;
    // This is 9223372036854775808, one more than a signed 64-bit integer can hold, so Guid must
    // reach the script as unsigned.
    weapon->Guid = 1ull << 63;
    weapon->Levels = {1, 2};
    weapon->Prices = {{10}, {20}};
    lua.Globals().Push("w", weapon);
    lua.Globals().Push("again", weapon);
    lua.GetModule("Test").Function("Take", [](Item& item) { return item.ID; });
    struct Case {
        const char *text, *result;
    };
    // The cases run in this order on one object, and some build on earlier ones. ID is set to 6.5,
    // stored as 6, then raised to 7 through number. The gold of Cost ends at 4 and is read once
    // more after the loop.
    const Case cases[] = {
        {"return w == again, tostring(w), w:GetID(), w:GetDamage(), Test.Take(w)", "True|item 5|5|1.5|5"},
        {"return w.ID, w.Guid, w.Name, w.Damage, w.number", "5|9223372036854775808||1.5|5"},
        {"w.ID = 6.5 w.Name = 'sword' w.number = w.number + 1 return w.ID, w.Name", "7|sword"},
        {"w.Levels = {3, 4, 5} return #w.Levels, w.Levels[3]", "3|5"},
        {"w.Cost.gold = 3 w:GetCost().gold = w.Cost.gold + 1 return w.Cost.gold, w.Cost == w:GetCost()", "4|True"},
        {"w.Prices[1].gold = 11 return w.Prices[1].gold", "10"}, // elements are copies, a whole list can be set
        {"local p = w.Prices p[1].gold = 11 w.Prices = p return w.Prices[1].gold, w.Prices[2].gold", "11|20"},
        {"w.Tint = Color.New(1, 0, 0, 1) return w.Tint.r", "1"},
        {"local i = Test.Item.New() i.ID = 9 return i, i:GetID()", "Test.Item|9"},
        {"return w.id", "a Weapon has no member 'id'"},
        {"w.ID = 'x'", "the value is no number"},
        {"return Test.Take(nil)", "null reference: argument 1 is nil"},
        {"return Test.Take(1)", "bad argument #1 to 'Test.Take' (Item expected, got number)"},
        {"return getmetatable(w).__gc", ""},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.text), c.result) << c.text;

    // The script's share keeps the object, and a part keeps the whole.
    const std::weak_ptr<Weapon> watch = weapon;
    weapon.reset();
    // Both globals name the same Weapon, so both must go before part, which refers to the Cost
    // inside it, is the last hold. CollectAll is needed before each check because Lua lets go of
    // objects only when it collects.
    Run("part = w.Cost w = nil again = nil");
    lua.CollectAll();
    EXPECT_FALSE(watch.expired());
    EXPECT_EQ(Run("return part.gold"), "4");
    Run("part = nil");
    lua.CollectAll();
    EXPECT_TRUE(watch.expired());
}

TEST_F(Binding, EngineObjectsAreHeldWeakly) {
    auto player = std::make_unique<Player>();
    // Pushed as an Actor, but the script value gets the class of the object itself, so p:GetName()
    // finds the method of Player.
    lua.Globals().Push("p", static_cast<Actor*>(player.get()));
    lua.GetModule("Test")
        .Function("IsNull", [](const Actor* actor) { return !actor; })
        .Function("Name", [](Actor& actor) { return actor.GetName(); })
        .Function(
            "Kind", [](Player*) { return "player"; }, [](Actor*) { return "actor"; });
    // Test.Name answers "actor" because its C++ code calls GetName on an Actor&. The table seen
    // uses p as a key, which the next check needs to show that another reference to the player is
    // the same value.
    EXPECT_EQ(Run("seen = {[p] = true} return p:GetName(), Test.Name(p), Test.IsNull(p), p:Jump(4)"),
              "player|actor|False|8");
    lua.Globals().Push("q", base::Ref<Player>(player.get()));
    EXPECT_EQ(Run("return seen[q]"), "True") << "one object is one value";

    // The object stays in memory, but references made before this point become null. A pointer
    // parameter then receives null, while a method call or a reference parameter raises an error.
    player->EndLife(); // as a pool does
    EXPECT_EQ(Run("return Test.IsNull(p), Test.Kind(p)"), "True|player") << "it keeps its class";
    // The address is that of p, yet this is a new life of the object, so the value must not equal
    // the old one.
    lua.Globals().Push("reborn", player.get());
    EXPECT_EQ(Run("return reborn == p, Test.IsNull(reborn)"), "False|False");
    player.reset();
    EXPECT_EQ(Run("return p:GetName()"), "null reference: the Player is gone");
    EXPECT_EQ(Run("return Test.Name(reborn)"), "null reference: the Player is gone");
}

TEST_F(Binding, LentObjectsEndWithTheCall) {
    // The function keeps the stream in a global beyond the call, which is what the checks after it
    // try to use. Adding 6 to the mode takes it from Walk, 1, to Ride, 7.
    Run("function write(stream, n) kept = stream stream:Write(n) stream.mode = stream.mode + 6 return kept == stream "
        "end");
    Stream stream;
    // The loan is a temporary and ends with this statement. The script's value is cut off then,
    // although the Stream itself lives on.
    EXPECT_TRUE(lua.GetFunction("write").Call<bool>(Lent(stream), 5));
    EXPECT_EQ(stream.written, std::vector<int>{5});
    EXPECT_EQ(stream.mode, Mode::Ride);
    EXPECT_EQ(Run("kept:Write(6)"), "null reference: the Stream is gone");
    // Still one value: the refused call must not have reached the Stream.
    EXPECT_EQ(stream.written.size(), 1u);

    // A callable lends what can't be copied by itself; inside a Variant it works the same.
    lua.GetModule("Test").Function("Each", [](const std::function<void(Stream&, const Item&)>& call) {
        Stream own;
        call(own, Item{3});
        return static_cast<int>(own.written.size());
    });
    // The Item came as a const reference and can be copied, so the script's item still reads 3
    // after the call. The Stream given along with it was a loan and has ended.
    EXPECT_EQ(Run("return Test.Each(function(s, i) kept = s item = i s:Write(1) end), item.ID"), "1|3");
    EXPECT_EQ(Run("kept:Write(6)"), "null reference: the Stream is gone");
    {
        // A named loan lasts as long as its variable, so the block has to close before the next
        // check finds kept dead.
        const Lent lent(stream);
        lua.GetFunction("write").CallList({base::ObjectRef(lent), 7});
    }
    EXPECT_EQ(stream.written.back(), 7);
    EXPECT_EQ(Run("kept:Write(6)"), "null reference: the Stream is gone");
    EXPECT_THROW(lua.Globals().Push("s", &stream), base::InvalidOperation) << "neither lent nor shared";

    // A record that is only pointed at becomes the script's own.
    Item message{4};
    lua.Globals().Push("m", Variant(base::ObjectRef(&message)));
    // Changed after the push: the script still reads 4, since it has a copy.
    message.ID = 0;
    EXPECT_EQ(Run("return m.ID"), "4");
}

TEST_F(Binding, ALoanEndsNoOtherHoldOnTheObject) {
    Stream stream;
    // This loan lasts through the test, while the one for inner below ends with its own statement.
    // Each ends by itself, though both are for the same Stream.
    const Lent outer(stream);
    lua.Globals().Push("outer", outer);
    lua.Globals().Push("inner", Lent(stream));
    // Arguments are evaluated before pcall starts, so looking up inner.Write must still work on an
    // ended loan; only the call may fail. The outer parentheses keep the first result and drop the
    // message.
    EXPECT_EQ(Run("outer:Write(1) return (pcall(inner.Write, inner, 2))"), "False");

    Player player;
    lua.Globals().Push("held", &player);
    // The loan ends at once, but held was pushed as a plain pointer to a living Player and must go
    // on working.
    lua.Globals().Push("lent", Lent(player));
    EXPECT_EQ(Run("return held:GetName()"), "player");
}

TEST_F(Binding, ACallbackWritesToWhatItIsGivenByReference) {
    // An Item could be copied, but the non-const reference makes it a loan. With a copy the
    // script's 8 would be lost and item.ID would stay 0.
    lua.GetModule("Test").Function("Fill", [](const std::function<void(Item&)>& fill) {
        Item item;
        fill(item);
        return item.ID;
    });
    EXPECT_EQ(Run("return Test.Fill(function(item) item.ID = 8 kept = item end)"), "8");
    EXPECT_EQ(Run("return kept.ID"), "null reference: the Item is gone");
}

TEST_F(Binding, MembersOfABaseClassAreFoundWhereItLies) {
    const auto offer = std::make_shared<Offer>();
    offer->gold = 7;
    // A plain Price has gold at its very start, an Offer has it behind the Stream. Reading both
    // under one name shows that the address is adjusted for each class.
    lua.Globals().Push("price", Price{1});
    lua.Globals().Push("offer", offer);
    // Stops the test if the read goes to the wrong place, as the write that follows would then
    // overwrite part of the Stream.
    ASSERT_EQ(Run("return price.gold, offer.gold"), "1|7");
    Run("offer.gold = 9");
    EXPECT_EQ(offer->gold, 9);
}

TEST_F(Binding, AnObjectThatAFinalizerBringsBackIsGone) {
    // Both locals become garbage together, and the proxy's __gc then stores item in a global
    // again. The C++ object of item is released in the same collection, so the revived value must
    // report that it is gone. The proxy is used because in this Lua a finalizer of a script's own
    // needs a userdata.
    Run("do local item, proxy = Test.Item.New(), newproxy(true) getmetatable(proxy).__gc = function() back = item end "
        "end");
    lua.CollectAll();
    EXPECT_EQ(Run("return back.ID"), "null reference: the Item is gone");
}

TEST_F(Binding, ErrorsCrossInBothDirections) {
    // Static because the destructor of the local class Trace can't use ordinary locals of the
    // test. It keeps its content between runs, hence the clear.
    static std::vector<std::string> order;
    order.clear();
    struct Trace {
        ~Trace() { order.push_back("destroyed"); }
    };
    lua.GetModule("Test")
        .Function("Fail",
                  [](int index) {
                      // Leaves a mark when the stack is unwound, also when At throws for index 5.
                      const Trace trace;
                      const std::vector<int> list{1, 2};
                      return base::At(list, index);
                  })
        .Function("Nested", [](const LuaFunction& function) { function.Call(); });

    // The expected message is taken from a real exception, so the test doesn't depend on its
    // wording. Index 5 fails inside pcall, and index 1 of {1, 2} then gives the 2 at the end.
    EXPECT_EQ(
        Run("local ok, text = pcall(Test.Fail, 5) return ok, text, Test.Fail(1)"), "False|" + [] {
            try {
                base::ThrowIndexOutOfRange(5, 2);
            } catch (const base::Error& error) {
                return std::string(error.what());
            }
        }() + "|2");
    EXPECT_EQ(order.size(), 2u) << "no C++ object is skipped by a script error";

    Run("function bad() local x = nil return x.y end function good() return 'text' end");
    try {
        lua.GetFunction("bad").Call();
        FAIL();
    } catch (const ScriptError& error) {
        const std::string text = error.what();
        EXPECT_TRUE(text.starts_with("text:1: attempt to index")) << text;
        EXPECT_NE(text.find("stack traceback:"), std::string::npos);
    }
    EXPECT_THROW(lua.GetFunction("good").Call<int>(), base::ArgumentError);
    // The error goes from a script through the C++ function Nested and back into a script, where
    // pcall must still catch it with its text.
    EXPECT_NE(Run("return select(2, pcall(Test.Nested, bad))").find("attempt to index"), std::string::npos);
    EXPECT_EQ(Run("error({})"), "(the error is a table)");
    EXPECT_EQ(Run("local x = = 1"), "unexpected symbol near '='");
    EXPECT_EQ(Run("return 1"), "1") << "the state goes on";
}

TEST_F(Binding, ThreadsMayHandOverTheirFunctions) {
    static std::function<int(int)> kept;
    lua.GetModule("Test")
        .Function("Keep", [](const std::function<int(int)>& function) { kept = function; })
        .Function("Use", [](int value) { return kept(value); });
    // The first resume stores the function and yields 10 + 1 = 11; the second returns 10 + 2 = 12.
    // In both, kept is called while the coroutine that made it is the one running.
    EXPECT_EQ(Run(R"(
        local thread = coroutine.create(function()
            local base = 10
            Test.Keep(function(n) return base + n end)
            coroutine.yield(Test.Use(1))
            return Test.Use(2)
        end)
        local _, first = coroutine.resume(thread)
        local _, second = coroutine.resume(thread)
        return first, second)"),
              "11|12");
    lua.CollectAll(); // the thread is gone
    // The function was made in the collected coroutine, so it must keep its base of 10 and be
    // callable without that thread.
    EXPECT_EQ(kept(5), 15);
    EXPECT_EQ(Run("return Test.Use(6)"), "16");
    lua.Close();
    // A function of a closed state does nothing and gives the default of its result type; it
    // doesn't throw.
    EXPECT_EQ(kept(5), 0);
    // The static would otherwise hold the function beyond the end of the test.
    kept = nullptr;
}

TEST_F(Binding, AClosedStateIsDeadForEveryReference) {
    Run("calls = 0 function count() calls = calls + 1 return calls end");
    const LuaFunction function = lua.GetFunction("count");
    LuaTable table = lua.Globals();
    EXPECT_EQ(function.Call<int>(), 1);

    // Closing from inside a script waits for it.
    static State* state;
    state = &lua;
    lua.GetModule("Test").Function("Close", [] { state->Close(); });
    // Close is called while this text is still running, so the text must finish and deliver its
    // result before the state goes away.
    const VariantList results = lua.RunText("Test.Close() return 'went on'");
    EXPECT_EQ(results.at(0), Variant("went on"));
    EXPECT_FALSE(lua.IsOpen());
    EXPECT_FALSE(function);
    // Calls on a dead function give 0 or an empty list, while writing to a dead table or running a
    // text throws.
    EXPECT_EQ(function.Call<int>(), 0);
    EXPECT_TRUE(function.CallList({}).empty());
    EXPECT_THROW(table.Push("x", 1), base::NullReference);
    EXPECT_THROW(lua.RunText("return 1"), base::ObjectDisposed);
    // Closing a state that is already closed is allowed.
    lua.Close();
}

TEST_F(Binding, ModulesComeThroughTheLoader) {
    std::vector<std::string> asked;
    // The loader returns the source, or nothing if there is no such script. It notes each name it
    // is asked for, which shows later what was loaded and how often.
    lua.SetLoader([&](const std::string& name) -> std::optional<std::string> {
        asked.push_back(name);
        if (name == "UI/Login") return "local M = {} function M.Name() return 'login' end return M";
        if (name == "Main")
            return "local login = require 'UI/Login' assert(login == require 'UI.Login' and login == require 'UI/Login.lua')"
                   "return login.Name()";
        if (name == "Broken") return "return +";
        if (name == "Compiled") return "\x1bLJ\x02";
        return {};
    });
    EXPECT_EQ(lua.RunFile("Main").at(0), Variant("login"));
    // The three spellings in Main, with slash, with dot and with .lua, mean one module, so the
    // loader is asked for it a single time.
    EXPECT_EQ(asked, (std::vector<std::string>{"Main", "UI/Login"}));
    EXPECT_THROW(lua.RunFile("Missing"), ScriptError);
    EXPECT_NE(Run("require 'Missing'").find("no script 'Missing'"), std::string::npos);
    EXPECT_NE(Run("require 'Broken'").find("Broken:1:"), std::string::npos);
    EXPECT_THROW(lua.RunFile("Compiled"), ScriptError);

    // Created only now, so that its list holds just the messages of the two statements that
    // follow.
    base::LogRecorder log;
    Run("print('a', 1, nil)");
    // An unknown function gives an empty reference and a line in the log, not an exception.
    EXPECT_FALSE(lua.GetFunction("Panel.Show"));
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"a\t1\tnil", "there is no script function Panel.Show"}));
}

TEST_F(Binding, VariablesOfModules) {
    static int quality = 3;
    static std::string region = "east";
    // Quality has a getter and a setter, Fixed only a getter, which makes it read-only for
    // scripts. Region is bound by its address, so scripts work on the C++ string directly.
    lua.GetModule("Test")
        .Variable(
            "Quality", [] { return quality; }, [](int value) { quality = value; })
        .Variable("Fixed", [] { return 8; })
        .Variable("Region", &region)
        .Constant("Version", "1.2");
    // Raises quality from 3 to 4 through both functions. The name own was never bound, and the
    // module accepts it like an ordinary table.
    EXPECT_EQ(
        Run("Test.Quality = Test.Quality + 1 Test.own = 5 return Test.Quality, Test.Fixed, Test.Version, Test.own"),
        "4|8|1.2|5");
    EXPECT_EQ(quality, 4);
    EXPECT_EQ(Run("Test.Region = Test.Region .. 'ern' return Test.Region"), "eastern");
    EXPECT_EQ(Run("Test.Fixed = 1"), "'Fixed' is read-only");
    EXPECT_THROW(lua.GetModule("Test").Constant("Version", 2), base::InvalidOperation);
    // A constant and a variable both hold their name: neither a new variable nor a function may
    // take it. The check after the loop makes sure that the failed attempts left the old values in
    // place.
    for (const char* name : {"Version", "Fixed"}) {
        EXPECT_THROW(lua.GetModule("Test").Variable(name, [] { return 9; }), base::InvalidOperation);
        EXPECT_THROW(lua.GetModule("Test").Function(name, [] { return 9; }), base::InvalidOperation);
    }
    EXPECT_EQ(Run("return Test.Version, Test.Fixed"), "1.2|8");
}

TEST_F(Binding, ArraysAreSharedAndChecked) {
    // Returns a view of the vector and no copy, so what a script writes to the array lands in the
    // Stream.
    lua.GetClass<Stream>().Function("Written", [](Stream& stream) { return std::span(stream.written); });
    lua.GetModule("Test").Function("Double", [](std::span<int> values) {
        for (int& value : values) value *= 2;
    });
    // Arrays count from 0 and the table from ToTable counts from 1, so a[1] and a:ToTable()[2] are
    // the same 4. Two arrays with equal content are still different values. Elements are narrowed
    // as elsewhere, 300 to 44, and the length 2^31 is clamped to 2147483647 before it is refused.
    Expect({
        {"local a = IntArray.New({1, 2}) Test.Double(a) return a[0], a[1], a.Length, a:ToTable()[2]", "2|4|2|4"},
        {"local a = ByteArray.New(2) a[1] = 300 return a[0], a[1], a == ByteArray.New({0, 44})", "0|44|False"},
        {"local a = ULongArray.New(1) a[0] = uint64.New('18446744073709551614') return a[0]", "18446744073709551614"},
        {"return IntArray.New(2)[2]", "index 2 is outside of a list of 2"},
        {"IntArray.New(2)[-1] = 0", "index -1 is outside of a list of 2"},
        {"return IntArray.New(2)[{}]", "bad argument #2 to 'IntArray.Item' (number expected, got table)"},
        {"return ByteArray.New(-1)", "an array of -1 values"},
        {"return LongArray.New(2^31)", "an array of 2147483647 values"},
        {"Test.Double(ByteArray.New(4))", "bad argument #1 to 'Test.Double' (IntArray expected, got ByteArray)"},
        {"Test.Double(nil)", "null reference: argument 1 is nil"},
        {"return Test.Item.New()[1]", "a Item can't be read by index"},
    });

    Stream stream;
    stream.Write(1);
    // kept outlives the call, but its memory belongs to the lent Stream. Once the loan ends,
    // reading it must fail, although the write of 5 made during the call remains.
    Run("function use(stream) kept = stream:Written() kept[0] = 5 end");
    lua.GetFunction("use").Call(Lent(stream));
    EXPECT_EQ(stream.written[0], 5);
    EXPECT_EQ(Run("return kept[0]"), "null reference: the object of the array is gone");
}
