/*
 * Sends messages from the server to a session inside a scene and compares the presentation calls
 * that come back as text. Where a screen asks for data later, the test then reads it from the
 * player or the module that keeps it. All steps share one session, so a later message meets
 * whatever the earlier ones left behind.
 */
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

TEST(MessagesTest, PlainNewsReachTheirModuleAndThePresentation) {
    LogicSession session;
    session.EnterScene();
    // Fills a default message and delivers it in one expression. The message is taken by value, so
    // each call starts from a new one, and the template parameter keeps its exact type for Tell.
    const auto tell = [&]<class M>(M message, const auto& fill) {
        fill(message);
        return session.Tell(message);
    };
    EXPECT_EQ(tell(PDAddExp(), [](auto& exp) { std::tie(exp.Val, exp.WorldAdd, exp.PropAdd) = std::tuple(50, 10, 5); }),
              "OnExpUp(true,50,10,5)");
    EXPECT_EQ(tell(PDOperateNotice(), [](auto& notice) { notice.OprateType = 3, notice.Result = 4; }),
              "OperateNotice(3,4)");
    EXPECT_EQ(tell(PDChangeBranchResult(), [](auto& result) { result.Branch = 1; }), "OnChangeBranch(1)");
    EXPECT_EQ(tell(PDMallOpenResult(), [](auto& result) { result.IsUpdate = true; }), "OnMallOpenResult(true)");
    std::string words;
    // The text of the call shows no arguments for a board, so the words are caught by watching the
    // object handed to the presentation.
    session.graphics.Watch<PDBoard>([&](const PDBoard& board) { words = board.Words.GetString(); });
    EXPECT_EQ(tell(PDBoard(), [](auto& board) { board.Words.SetString("Storm"); }), "OnBoard()");
    EXPECT_EQ(words, "Storm");
    EXPECT_EQ(session.Tell(PDCampSettlement()), "CampSettlement()");
    EXPECT_EQ(session.Tell(PDSellItemBatchResult()), "OnSellItemBatch()");

    // What the screens ask for afterwards.
    EXPECT_EQ(tell(PDSelectCampResult(), [](auto& result) { result.Camp = 2; }), "OnSelectCampResult()");
    // The camp is kept by the player object, not by one of the modules asked below.
    EXPECT_EQ(session.Player().GetCampID(), 2);
    EXPECT_EQ(tell(PDSceneLineNumList(), [](auto& lines) { lines.LineNumList.Add(7); }), "OnSceneLineNumList()");
    EXPECT_EQ(session.Get<BaseLogic>().GetSceneLineList().LineNumList[0], 7);
    CombatDamageInfo damage;
    std::tie(damage.CharGUID, damage.Damage) = std::tuple(1, 900);
    EXPECT_EQ(tell(PDCombatDamage(), [&](auto& damages) { damages.DamageList.Add(damage); }), "OnCombatDamageList()");
    EXPECT_EQ(session.Get<CombatLogic>().GetCombatDamage().DamageList[0].Damage, 900);

    // The reference is taken before the messages are told, so the checks below see each change in
    // the module's own boxes.
    const ItemLogic& items = session.Get<ItemLogic>();
    WishInfo wish;
    wish.WishID = 5;
    EXPECT_EQ(tell(PDGetWishBoxResult(), [&](auto& box) { box.WishBox.WishList.Add(wish); }), "OnGetWishBox()");
    EXPECT_TRUE(items.GetWishBox().FindWish(5).IsValid());
    EXPECT_EQ(tell(PDGetSuitBoxResult(), [](auto& box) { box.SuitBox.ActiveLevel = 3; }), "OnGetSuitBox()");
    EXPECT_EQ(items.GetSuitBox().ActiveLevel, 3);
    EXPECT_EQ(session.Tell(PDLotteryInfoResult()), "OnGetLotteryBox()");
    ShopItemInfo bought;
    bought.ShopID = 8;
    EXPECT_EQ(tell(PDShopItemBox(), [&](auto& box) { box.Box.ItemList.Add(bought); }), "OnGetShopBox()");
    EXPECT_TRUE(items.GetPlayerDBShopBox().FindItem(8).IsValid());
}
