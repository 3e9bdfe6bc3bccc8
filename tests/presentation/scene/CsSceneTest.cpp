#include "presentation/scene/CsScene.h"

#include "support/logic/ConfigTables.h"
#include "support/logic/ManualClock.h"

using namespace Engine::Scene;
using base::Vec3;

namespace {

class CsSceneTest : public testing::Test, protected ManualClock, protected ConfigTables {
protected:
    CsSceneTest() {
        Add("Scene", R"(
            INT BOOL        INT  SET                                                    SET
            ID  IsServerMap Type ExtConfig                                              ClientExtConfig
            10  1           1    C_CLIENT_VIEW_ZONE_RADIUS=-1;C_VIEW_ZONE_RADIUS=7      禁用自动战斗=1
            11  0           0    -                                                      -)");
        Add("WallObj", "INT INT\nID Model\n5 100");
        Add("Wall", R"(
            INT INT        FLOAT FLOAT FLOAT FLOAT
            ID  TemplateID PosX  PosY  PosZ  AngleY
            1   5          1.5   2     3     90
            2   6          1     1     1     0)");
    }
    static ClientLogic::TablePtr Table(const char* name) {
        return ClientLogic::LogicClientConfig::Instance()->GetTable(name);
    }
    CsScene scene;
};

} // namespace

TEST_F(CsSceneTest, ReadsTheRowOfItsMap) {
    const struct {
        int map;
        bool isServerMap, forbidsAutoCombat;
        int type, radius;
    } cases[] = {{10, true, true, 1, 7}, {11, false, false, 0, 4}, {12, false, false, 0, 4}};
    for (const auto& [map, isServerMap, forbidsAutoCombat, type, radius] : cases) {
        CsScene fresh;
        fresh.PreInit(map);
        EXPECT_EQ(fresh.IsServerMap(), isServerMap) << map;
        EXPECT_EQ(fresh.IsForbidAutoCombat(), forbidsAutoCombat) << map;
        EXPECT_EQ(fresh.GetSceneType(), type) << map;
        EXPECT_EQ(fresh.GetClientViewRadius(), radius) << map;
        EXPECT_EQ(bool(fresh.GetSceneConf()), map != 12);
    }
}

TEST_F(CsSceneTest, OwnsTheObjectsOfItsMap) {
    scene.PreInit(11);
    scene.AddSceneTable("Obstacle", Table("Wall"));
    const base::Ref<CsObject::CsObj> wall = scene.CreatObstacle(1);
    ASSERT_TRUE(wall);
    EXPECT_EQ(wall->GetPosition(), Vec3(1.5f, 2, 3));
    EXPECT_EQ(wall->GetEulerAngles(), Vec3(0, 90, 0));
    EXPECT_EQ(scene.CreatObstacle(2), nullptr) << "without a template";
    EXPECT_EQ(scene.CreatObstacle(3), nullptr) << "without a row";
    EXPECT_EQ(scene.FindSceneObjBySceneID(1, SCENE_OBJ_OBSTACLE), wall.Get());
    EXPECT_EQ(scene.FindSceneObjBySceneID(1, SCENE_OBJ_MAGIC), nullptr);

    const base::Ref<CsObject::CsAvatar> hero = scene.CreateAvatar(7, 100), pet = scene.CreateLocalAvatar(101);
    EXPECT_EQ(scene.FindSceneObj(7), hero.Get());
    scene.DeleteSceneObjByUniqueID(pet->GetUniqueID(), false);
    EXPECT_FALSE(pet);
    scene.Close();
    EXPECT_FALSE(wall) << "only this client knew it";
    EXPECT_TRUE(hero) << "its character gives it back";
    EXPECT_EQ(scene.GetSceneTable("Obstacle"), nullptr);
}
