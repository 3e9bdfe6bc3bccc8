/*
 * Checks the property tables: lookup by name or ID, and the size and offset that place a value in
 * a record. Base and player properties have separate tables whose IDs overlap, and the combined
 * lookup by number prefers the base table.
 */
#include "logic/records/player/GameProperties.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(GameProperties, AreFoundByEitherNameAndById) {
    for (const char* name : {"HP", "生命"}) {
        const PropertyInfo* hp = GamePropertyHelper::GetBasePropertyInfo(name);
        ASSERT_TRUE(hp);
        EXPECT_EQ(hp->Type, PropertyType::HP);
        EXPECT_EQ(hp->MaxType, PropertyType::MAX_HP);
        EXPECT_EQ(hp->PtrOffset, 270);
        EXPECT_NE(hp->Name, name);
    }
    // Two names for each of the 78 base properties, IDs 0 to 77, make 156 keys; 25 player
    // properties make 50.
    EXPECT_EQ(GameProperyInfo::PropList().size(), 156u) << "every name is unique";
    EXPECT_EQ(GameProperyInfo::PlayerPropList().size(), 50u);
    EXPECT_EQ(GamePropertyHelper::GetAllPropertyInfoByInt(5).Name, "魔法防御百分比") << "not the player's property 5";
    // The combined lookup answers an unknown ID with a record of type -1, the two separate ones
    // with null.
    EXPECT_EQ(GamePropertyHelper::GetAllPropertyInfoByInt(-1).Type, -1);
    EXPECT_EQ(GamePropertyHelper::GetBasePropertyInfoByInt(78), nullptr);
    EXPECT_EQ(GamePropertyHelper::GetPlayerPropertyInfoByInt(25), nullptr);
}

TEST(GameProperties, LieWhereTheServerPacksThem) {
    const struct {
        const PropertyInfo* info;
        int32_t size, offset;
    } cases[] = {
        {GamePropertyHelper::GetBasePropertyInfoByInt(66), 4, 264},
        {GamePropertyHelper::GetBasePropertyInfoByInt(68), 1, 269},
        {GamePropertyHelper::GetBasePropertyInfoByInt(70), 4, 274},
        {GamePropertyHelper::GetBasePropertyInfoByInt(72), 4, 279},
        {GamePropertyHelper::GetBasePropertyInfoByInt(73), 2, 283},
        {GamePropertyHelper::GetBasePropertyInfoByInt(76), 2, 287},
        {GamePropertyHelper::GetBasePropertyInfoByInt(77), 1, 289},
        {GamePropertyHelper::GetPlayerPropertyInfoByInt(24), 1, 96},
    };
    // Values lie without padding: ID 72 has 4 bytes at 279, so 73 starts at 283.
    for (const auto& c : cases) {
        EXPECT_EQ(c.info->TypeSize, c.size) << c.info->Name;
        EXPECT_EQ(c.info->PtrOffset, c.offset) << c.info->Name;
    }
}
