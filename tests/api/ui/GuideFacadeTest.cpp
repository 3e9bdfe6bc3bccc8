/*
 * Checks what scripts learn about unlocked functions, red dots and one-time marks. Answers are
 * computed from the player's level, the guide's progress and flag bits, so each test changes that
 * state and asks the same question again.
 */
#include "support/game/GuideTest.h"

namespace {

using GuideFacadeTest = GuideTest;

// Without a NewFunction table there is nothing to wait for, so everything counts as unlocked and
// the IDs are -1.
TEST_F(GuideFacadeTest, FunctionsOpenOneAfterTheOtherByLevelAndGuide) {
    Expect({{"return Other.GetCurrentNewFunctionID(), Other.GetFunctionUnlockLastID(), Other.IsNewFunctionAllUnlock()",
             "-1|-1|True"}});
    tables.Add("NewFunction", R"(
        INT INT   INT
        ID  Level WizardID
        1   10    0
        2   20    0
        3   20    10000)");
    // Both red dots lead to the panel Bag, and Bag waits for guide 10000.
    Begin(R"({"mWizard": {"10000": {"id": 10000, "type": 1}, "10001": {"id": 10001, "type": 1}},
              "mParams": {"Bag": "10000"}, "mRedDotList": {"bag": "Bag"}, "mRedDotList2": {"4": "Bag"}})");
    const char* ask = "return Other.GetCurrentNewFunctionID(), Other.IsNewFunctionUnlock(2), "
                      "Other.IsNewFunctionAllUnlock(), Other.IsRedDotUnlock('bag'), Other.IsRedDotUnlock(4)";
    session->Player().SetLevel(15);
    EXPECT_EQ(Run(ask), "2|False|False|False|False");
    // Level 20 satisfies rows 2 and 3, but row 3 also waits for its guide.
    session->Player().SetLevel(20);
    EXPECT_EQ(Run(ask), "3|True|False|False|False");
    Guide().UpdateMainWizard(10001);
    EXPECT_EQ(Run(ask), "3|True|True|True|True");
    Expect({{"return Other.GetUIByRedDot(4), Other.GetUIByRedDot('none') == nil, Other.IsRedDotUnlock('none')",
             "Bag|True|True"}});
}

TEST_F(GuideFacadeTest, MarksAreBitsOfTheCommonFlags) {
    const char* ask = "return Other.GetIsFirstClickTrans(), Other.GetSituationStartOpen(3), "
                      "Other.GetVipMonthCardHasOpen(), Other.GetSituationStartOpen(5000)";
    EXPECT_EQ(Run(ask), "False|False|False|False");
    Run("Other.SetIsFirstClickTrans() Other.SetSituationStartOpen(3) Other.SetVipMonthCardHasOpen()");
    EXPECT_EQ(Run(ask), "True|True|True|False");
    // The three setters must land on exactly these bits.
    for (const int bit : {160, 253, 260}) EXPECT_TRUE(session->Player().GetSetting().CommonFlag.Get(bit)) << bit;
    // Empties the record, so the check below sees only the two situation calls.
    session->Sent();
    Run("Other.UnLockSituation(7) Other.GetSituation({})");
    EXPECT_NE(session->Sent(), "");
}

} // namespace
