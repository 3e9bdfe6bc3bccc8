/*
 * Compares a few codes, texts and counts of the error tables with fixed values; a code may have an
 * empty text, as 10 does, or no entry, as 20000.
 */
#include "logic/support/GameError.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(GameError, HasTheTextsOfTheServer) {
    const auto& texts = GameErrorInfo::ErrorList();
    EXPECT_EQ(texts.size(), 581u);
    EXPECT_EQ(texts.at(ERR_ACCOUNT_PASSWORD), "账号或密码错误");
    EXPECT_EQ(texts.at(10), "");
    EXPECT_EQ(texts.at(1242), "耐拉斯层数限制");
    EXPECT_FALSE(texts.contains(20000));
    EXPECT_EQ(GameErrorHelper::ClientErrorList().size(), 6u);
    EXPECT_EQ(base::EnumOf<GameError>().ValueOf("ERR_BASE_CHAR_DEVICE_NOT_LOGIN"), 5012);
    EXPECT_EQ(base::EnumOf<CLIENT_GAME_ERROR>().ValueOf("CLIENT_GAME_ERROR_END"), 20006);
}
