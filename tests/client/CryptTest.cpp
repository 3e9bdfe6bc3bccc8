#include "base/Random.h"
#include "base/Text.h"
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleManager.h"
#include "world/story/StoryManager.h"

#include <random>

namespace {

using sample::Realm;
using sample::Station;
using Lines = std::vector<std::string>;
using Results = std::vector<Realm::Result>;

/// The player begins in the map that the client runs itself.
class CryptTest : public SampleTest {
protected:
    explicit CryptTest(bool startsThere = true) : SampleTest(Station::Home, startsThere) {}
    void TearDown() override {
        EXPECT_EQ(log.Texts(base::LogType::Error), Lines());
        EXPECT_EQ(log.Texts(base::LogType::Exception), Lines());
        EXPECT_EQ(Server().Refusals(), Lines());
    }

    Realm& Server() { return world.Game()->World(); }
    /// Within five minutes of the game.
    bool Reaches(Station station) {
        for (float time = 0; time < 300 && world.Player().At() != station; time += frameLength) Step();
        if (world.Player().At() == station) return true;
        ADD_FAILURE() << "stuck:\n" << base::Join(told, "\n");
        return false;
    }
    void Play(float seconds) {
        for (; seconds > 0; seconds -= frameLength) Step();
    }
};

class CryptRateTest : public CryptTest, public testing::WithParamInterface<int> {};

TEST_P(CryptRateTest, IsWon) {
    frameLength = 1 / static_cast<float>(GetParam());
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
    for (const char* skill : {"Searing blow", "Ring of embers", "Lunge", "Grave chill", "Funeral pyre"})
        EXPECT_NE(base::Join(told, "\n").find(skill), std::string::npos) << skill;
    for (const char* line : {"A story is told", "Something rattles", "2 x archer", "No foe is left", "1 x warden",
                             "x skeleton, 1 x warden", "quick-time event", "staggers", "finishes it off", "Victory"})
        ASSERT_TRUE(Tells(line));
}

INSTANTIATE_TEST_SUITE_P(FramesPerSecond, CryptRateTest, testing::Values(15, 30, 60));

struct WholeRoadTest : CryptTest {
    WholeRoadTest() : CryptTest(false) {}
};

TEST_F(WholeRoadTest, LeadsThroughTheTownIntoTheCryptAndBack) {
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsLostByAPlayerWhoDoesNothing) {
    world.Player().Habits().fights = false;
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Died});
}

TEST_F(CryptTest, IsWonWithTheStorySkipped) {
    world.Player().Habits().skipsStories = true;
    ASSERT_TRUE(Tells("A story is told"));
    Play(1);
    EXPECT_FALSE(Man::Story()->IsRuning());
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsWonAfterTheConnectionWasCutAtRandomMoments) {
    std::minstd_rand chance(7);
    for (int visit = 0; visit < 4; ++visit) {
        ASSERT_TRUE(Tells("is in the world"));
        Play(std::uniform_real_distribution<float>(0, 25)(chance));
        told.clear();
        world.Game()->DropConnections();
    }
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsWonAfterItWasLeftAtRandomMoments) {
    std::minstd_rand chance(3);
    for (int visit = 0; visit < 6; ++visit) {
        ASSERT_TRUE(Reaches(Station::Crypt));
        Play(std::uniform_real_distribution<float>(0, 45)(chance));
        Server().SendAllTo(Realm::Meadow);
        ASSERT_TRUE(Reaches(Station::Home));
        EXPECT_EQ(Man::Roles()->Roles().size(), 1u);
        EXPECT_EQ(Man::Magic()->Count(), 0);
        EXPECT_FALSE(Man::Story()->IsRuning());
        Play(2);
        EXPECT_EQ(engine::Time::Scale(), 1);
        Server().SendAllTo(Realm::Crypt);
    }
    const std::size_t before = Server().CryptResults().size();
    ASSERT_TRUE(Reaches(Station::Crypt) && Reaches(Station::Home));
    ASSERT_EQ(Server().CryptResults().size(), before + 1);
    EXPECT_EQ(Server().CryptResults().back(), Realm::Won);
}

/// Fails in about half of its runs, mostly from frame 99 on. The cause has not been found.
TEST_F(CryptTest, DISABLED_TheSameSeedGivesTheSameFight) {
    // So that it makes no difference at which time a visit begins.
    engine::Time::SetFixedDelta(frameLength = 1 / 32.0f);
    const auto fight = [&](std::uint64_t seed) {
        EXPECT_TRUE(Tells("Something rattles"));
        base::Random::Seed(seed);
        std::vector<float> health;
        for (int frame = 0; frame < 900; ++frame, Step()) health.push_back(Man::Roles()->Current()->HP());
        Server().SendAllTo(Realm::Crypt);
        return health;
    };
    const std::vector<float> first = fight(1);
    EXPECT_NE(fight(2), first);
    const std::vector<float> again = fight(1);
    const auto differs = std::ranges::mismatch(again, first).in2;
    EXPECT_EQ(differs, first.end()) << "from frame " << differs - first.begin();
}

/// Beside the player, who finds his way on after whatever it does.
TEST_F(CryptTest, BearsAMonkey) {
    constexpr int Finger = 5;
    std::minstd_rand chance(11);
    const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
    const auto anywhere = [&] {
        return base::Vec2(draw(engine::Screen::Get().width), draw(engine::Screen::Get().height));
    };
    ASSERT_TRUE(Reaches(Station::Crypt));
    for (int act = 0; act < 600; ++act) {
        if (const int kind = draw(200); kind == 0) {
            world.Game()->DropConnections();
        } else if (kind < 4) {
            engine::Frame::Step(2);
        } else if (kind < 8) {
            engine::Frame::SetPaused(true);
            Step();
            engine::Frame::SetPaused(false);
        }
        const base::Vec2 from = anywhere(), to = draw(2) == 0 ? from : anywhere();
        engine::Input::Get().TouchDown(Finger, from);
        Step();
        engine::Input::Get().TouchMove(Finger, to);
        Step();
        engine::Input::Get().TouchUp(Finger, to);
        Step();
    }
}

} // namespace
