/*
 * Calls the script facades for plain values and compares the printed results, several of one call
 * being joined by a bar. Expect takes pairs of a Lua chunk and its result, Run a single chunk.
 * What a script sends is read from session.Sent as the message's number and its bytes in hex;
 * reading it also empties it, so an empty text afterwards shows that nothing more has left.
 */
#include "logic/modules/activities/OtherLogic.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "platform/SystemSetting.h"
#include "support/game/FacadeTest.h"

using namespace ClientLogic;

namespace {

class ValueFacades : public FacadeTest {
protected:
    ValueFacades() {
        RegisterFacades(lua);
        // fails gives true when the call raises an error. It goes through show, which prints true
        // in Lua's way, whereas a bare boolean from Run reads True.
        lua.RunText("S, O = SystemInterface, OtherInterface; function fails(...) return show(not pcall(...)) end");
    }
};

TEST_F(ValueFacades, AMessageOfAScriptLeavesAsItsBytes) {
    // The 3 selects message 873. Its bytes are low byte first: 0C00 is the 12, 04000000 the length
    // of the content and 02010000 the number 258.
    Run("S.NewCommonClientToServerMsg(3, 12, function(stream) kept = stream; stream:WriteInt(258) end)");
    EXPECT_EQ(session.Sent(), "873:0C000400000002010000");
    Run("S.NewCommonClientToServerMsg(1, 2, nil)");
    EXPECT_EQ(session.Sent(), "871:020000000000");
    // A stream is usable only during its callback, and an error in the callback stops the whole
    // message.
    Expect({{"return fails(function() kept:WriteInt(1) end)", "true"},
            {"return fails(S.NewCommonClientToServerMsg, 0, 1, nil), fails(S.NewCommonClientToServerMsg, 5, 1, nil)",
             "true|true"},
            {"return fails(S.NewCommonClientToServerMsg, 2, 1, function() error('no') end)", "true"}});
    EXPECT_EQ(session.Sent(), "");

    // What a frame has room for leaves whole, and nothing else leaves.
    constexpr int Most = NetDefine::MAX_PACKET_SIZE - NetDefine::FRAME_HEADER_LEN - 6;
    // Writes length - 1 bytes and then one more, so both writes meet the limit: with Most + 1 the
    // array just fits and the last byte is too much, with Most + 2 the array is already too long.
    lua.RunText("function send(length) return pcall(S.NewCommonClientToServerMsg, 1, 1, function(stream) "
                "stream:WriteArrayByte(S.NewArrayByte(length - 1)) stream:WriteByte(7) end) end");
    EXPECT_EQ(Run("return (send(" + std::to_string(Most) + "))"), "True");
    // Four characters for the number and its colon, then two hex digits a byte; the 6 are the
    // two-byte number and the four-byte length.
    EXPECT_EQ(session.Sent().size(), 4 + 2 * (6 + Most));
    for (const int length : {Most + 1, Most + 2, Most + 20, 2 * Most})
        EXPECT_EQ(Run("return (send(" + std::to_string(length) + "))"), "False") << length;
    EXPECT_EQ(Run("return fails(S.NewCommonClientToServerMsg, 1, 1, function(stream) "
                  "stream:WriteByteString(('x'):rep(256)) end)"),
              "true");
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(ValueFacades, PacksNumbersAndTexts) {
    // BytesToInt puts its first argument into the top byte: 1, 2, 3, 4 is 0x01020304, or 16909060,
    // and 256 wraps to 0. A 32-bit shift counts modulo 32, so 33 shifts by 1 and gives 1 + 2 = 3.
    // SplitLongToYi cuts towards zero, and SplitIntToYi adds two products: 100 * 100000000 + 5 *
    // 1. CopyString stops at the array's end and leaves the rest of it alone: after wxy, a changes
    // only the first byte.
    Expect({
        {"return S.BytesToInt(1, 2, 3, 4), S.BytesToInt(1, 256), S.BytesToInt(128), S.BytesToInt(0, 0, 1)",
         "16909060|16777216|-2147483648|256"},
        {"return S.ToIntShift(1, 1, 33), S.ToIntRight(-16, 2, 255)", "3|252"},
        {"return S.ToIntShiftEx(1, 1, 32), S.ToIntRightEx(S.ToIntShiftEx(0, 5, 40), 40, -1)", "4294967297|5"},
        {"return S.IntToLong(-1), S.ShortToLong(65535), S.ByteToLong(-1), S.LongToInt(2 ^ 32 + 1)", "-1|-1|255|1"},
        {"return S.SplitLongToYi(-150000000), S.SplitLongToWan(99999)", "-1|9"},
        {"return S.SplitIntToYi(100, 100000000, 5, 1), S.SplitIntToYi(S.ToIntShiftEx(0, 1, 40), 2, 1, 1)",
         "10000000005|2199023255553"},
        {"local b = S.EncodingGetBytes('GBK', '汉'); return b.Length, S.EncodingGetString('GBK', b)", "2|汉"},
        {"return show(S.CopyFixString('ab', nil):ToTable())", "{97,98}"},
        {"local b = S.NewArrayByte(3); S.CopyString('wxyz', b); S.CopyString('a', b); return show(b:ToTable())",
         "{97,120,121}"},
        {"local n = 0; for _, t in ipairs{'UShort', 'Short', 'UInt', 'Int', 'Long', 'ULong'} do n = n + S['NewArray' "
         ".. t](2).Length end return n",
         "12"},
        {"return fails(S.NewArrayInt, -1), fails(S.CopyString, nil, nil), fails(S.EncodingGetBytes, 'none', 'a')",
         "true|true|true"},
    });
}

TEST_F(ValueFacades, HelpsWithDatesBitsAndIds) {
    // GetDeltaDays is the first time minus the second, (0 - 129600) / 86400 = -1.5. Shifts count
    // modulo 64, so 65 moves by 1. Text that is no number becomes the invalid id, all bits set,
    // which equals -1. The number -9007199254740993 has no exact double, so it comes through only
    // as a true 64-bit value. StringFormat rounds 0.07 * 100, slightly more than 7 in binary, to
    // 7. A bit outside the array reads as false or as the default given.
    Expect({
        {"return got(O.GetDateTime, 1700000000), O.GetShortDateString(1700000000)",
         "{2023,11,14,22,13,20,2}|2023/11/14"},
        {"return O.GetCurDay0Time(86400 + 10810), O.GetDeltaDays(0, 129600), #O.GetHourAndMin()", "86400|-1.5|5"},
        {"return O.BitAnd(6, 3), O.BitRShift(-8, 1), O.BitLShift(1, 65)", "2|-4|2"},
        {"none = O.StrToUlong('x'); return O.UlongToStr(none), O.LongToStr(O.StrToLong('-9007199254740993'))",
         "18446744073709551615|-9007199254740993"},
        {"return O.UlongToInt(none), O.IntToUInt(-1), O.UIntToInt(4294967295), O.StrToInt(nil)", "-1|4294967295|-1|-1"},
        {"local l = O.StrToLong(''); return show{O.IsValid(none), O.IsInvalid(none), O.IsValid_long(l), "
         "O.IsInvalid_long(l), O.IsEqual(none, -1), O.IsEqual(l, l), O.IsEqual(O.LongToULong(l), none), "
         "O.IsEqual(none, 1)}",
         "{false,true,false,true,true,true,true,false}"},
        {"return O.StringFormat('{1}{0,3}', {7, 'a'}), O.StringFormat(nil, {})", "a  7|"},
        {"return O.StringFormat('{0}% {1}', {0.07 * 100, 2 ^ 53 - 1})", "7% 9007199254740991"},
        {"local b = ClientLogic.CustomBitArray.New(10); b[0] = true; b[9] = true; return "
         "show{O.GetBitArrayValidNum(b), O.GetBitArrayBool(b, 9), O.GetBitArrayBool(b, 10), O.GetBitArrayBool(b, -1), "
         "O.GetBitArrayBool(b, 10, true)}",
         "{2,true,false,false,true}"},
    });
}

TEST_F(ValueFacades, WritesChineseNumerals) {
    // Covers the rules of the numerals: a run of zeros inside a number is read as one 零, as in
    // 1005, zeros at the end aren't read, and a leading 十 goes without 一, so 15 is 十五 but 110 in
    // 1100000 is 一百一十. Decimals are passed as text, where either side of the point may be empty.
    const std::pair<std::string, const char*> cases[] = {{"0", "零"},
                                                         {"10", "十"},
                                                         {"15", "十五"},
                                                         {"105", "一百零五"},
                                                         {"1005", "一千零五"},
                                                         {"10050", "一万零五十"},
                                                         {"15000", "一万五千"},
                                                         {"100010", "十万零一十"},
                                                         {"110000", "十一万"},
                                                         {"1100000", "一百一十万"},
                                                         {"100000005", "一亿零五"},
                                                         {"2147483647", "二十一亿四千七百四十八万三千六百四十七"},
                                                         {"'-3.5'", "负三点五"},
                                                         {"'.5'", "零点五"},
                                                         {"'2.'", "二"},
                                                         {"''", ""}};
    for (const auto& [number, numeral] : cases) EXPECT_EQ(Run("return O.NumToChn(" + number + ")"), numeral);
    // Reads digit by digit and drops the sign.
    EXPECT_EQ(Run("return O.FormateToChineseNum(-105)"), "一零五");
    for (const std::string bad : {"-", "1a", "1.2.3", "1234567890123"})
        EXPECT_EQ(Run("return fails(O.NumToChn, '" + bad + "')"), "true") << bad;
}

TEST_F(ValueFacades, TellsOfWhispersLinesAndTheRegion) {
    auto& box = Edit(session.Get<OtherLogic>().GetWisperBox());
    // The pieces differ in what finishes them: 4 is active, 5 has the state 2 and 6 has neither,
    // so IsPicesFinish is false for 6 alone. The flag 70 + id tells whose list was returned: 75 is
    // that of 5.
    for (const auto& [id, isActive, state] : {std::array<uint8_t, 3>{4, 1, 0}, {5, 0, 2}, {6, 0, 0}}) {
        WisperPiece piece;
        piece.PieceID = id, piece.IsActive = isActive, piece.State = state;
        piece.FlagList[0] = 70 + id;
        box.PieceList.Add(piece);
    }
    WisperInfo wisper;
    wisper.WisperID = 9, wisper.IsActive = 1;
    box.WisperList.Add(wisper);
    Edit(session.Get<BaseLogic>().GetSceneLineList()).LineNumList.Add(3);
    // An id that isn't in the lists, such as 7, raises an error. The region is set back to 0 so
    // that the 7 doesn't stay behind.
    Expect({
        {"return O.GetPicesId(), show{O.IsPicesFinish(4), O.IsPicesFinish(5), O.IsPicesFinish(6), O.IsWisperActive(9)}",
         "5|{true,true,false,true}"},
        {"return filled(O.GetCurPicesInfo, 5)[1], fails(O.IsPicesFinish, 7), fails(O.IsWisperActive, 7)",
         "75|true|true"},
        {"return show{O.GetDragonLanguageInfo({}, {}, {})}", "{{9=1},{4=1,5=0,6=0},{4=0,5=2,6=0}}"},
        {"return got(O.GetServerLineList), O.GetLastPing(), O.GetErrorMsg(-5), show(O.GetMissionLst())", "{3}|50||{}"},
        {"O.SetRegionID(7); local id = O.GetRegionID(); O.SetRegionID(0); return id .. type(id)", "7string"},
        {"O.BindPhone('12a')", ""},
    });
    // The number with a letter in it isn't sent, while 123 below is.
    EXPECT_EQ(session.Sent(), "");
    for (const char* request : {"O.BindPhone('123')", "O.RequestForServerLine()", "O.RequestLineTransmission(2)"}) {
        EXPECT_EQ(Run(request), "");
        EXPECT_NE(session.Sent(), "") << request;
    }
    Run("O.OnServerError(12); O.OnServerError(13, 'text')");
    EXPECT_EQ(session.graphics.calls.size(), 2u);
}

TEST_F(ValueFacades, TheFirstTextOfARelationStays) {
    // An empty first text also stays: the later c isn't taken for NIL, and reading it gives the
    // default y, as for MONSTER, which has no text here.
    Run("S.RelationSetting('WIFE', 'a'); S.RelationSetting('WIFE', 'b'); S.RelationSetting('NIL', ''); "
        "S.RelationSetting('NIL', 'c')");
    EXPECT_EQ(Run("return S.GetRelation('WIFE', 'x'), S.GetRelation('NIL', 'y'), S.GetRelation('MONSTER', 'z')"),
              "a|y|z");
}

} // namespace
