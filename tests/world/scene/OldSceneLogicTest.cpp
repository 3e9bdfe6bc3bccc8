/*
 * Checks that entering a scene plays the background music named by its map info and that leaving
 * brings the current music back to 0. The framework has to be registered and initialised before
 * the map info is touched.
 */
#include "world/scene/OldSceneLogic.h"

#include "common/framework/Framework.h"
#include "common/framework/Man.h"
#include "media/sound/MusicController.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

TEST(OldSceneLogic, PlaysTheMusicOfItsMap) {
    ManualClock clock;
    RegisterWorldFramework();
    Framework::Instance().OnInitialize();
    Man::Scene()->mapInfo.BgSound = 12;
    OldSceneLogic scene;
    const auto& music = MusicController::Instance();
    scene.Enter();
    EXPECT_EQ(music.CurrentBG(), 12);
    // Entering again without leaving must replace 12 by 13.
    Man::Scene()->mapInfo = {7, 13, true};
    scene.Enter();
    EXPECT_EQ(music.CurrentBG(), 13) << "what the local world takes for a duel is no map of the server's yet";
    scene.Exit();
    EXPECT_EQ(music.CurrentBG(), 0);
}
