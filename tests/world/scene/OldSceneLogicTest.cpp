#include "world/scene/OldSceneLogic.h"

#include "common/framework/Framework.h"
#include "common/framework/Man.h"
#include "media/sound/MusicController.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

TEST(OldSceneLogic, PlaysTheMusicOfItsMap) {
    struct Fighter : Player {
        void StopFight() override { isFighting = false; }
        bool isFighting = true;
    };
    ManualClock clock;
    RegisterWorldFramework();
    Framework::Instance().OnInitialize();
    Fighter player;
    Man::Roles()->SetCurrent(&player);
    Man::Scene()->mapInfo.BgSound = 12;
    OldSceneLogic scene;
    const auto& music = MusicController::Instance();
    scene.Enter();
    EXPECT_EQ(music.CurrentBG(), 12);
    Man::Scene()->mapInfo = {7, 13, true};
    scene.Enter();
    EXPECT_EQ(music.CurrentBG(), 12) << "the server's maps keep what plays";
    EXPECT_TRUE(player.isFighting);
    scene.Exit();
    EXPECT_EQ(music.CurrentBG(), 0);
    EXPECT_FALSE(player.isFighting);
}
