/*
 * Builds a small map with lava between two shores and lets the sample's player cross it on a raft,
 * with the automatic play switched on. The constructor writes the scene, its graph and the level
 * script into the sources before Install; the test then steps the game until the server has a
 * result for the ride. The parameter decides where the raft stops, which message ends the ride and
 * whether the player interrupts the automatic play.
 */
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "world/roles/RoleManager.h"

namespace {

using sample::Realm;

// The tops of the shores and of the deck are at height 0. South ends at z 10, the deck covers 10
// to 20 at first, and North begins at 35. ROWS is replaced by the rows of the graph.
constexpr const char* Scene = R"json([
 {"name": "South", "layer": "Ground", "position": [10, -0.5, 5], "components": [
   {"class": "BoxCollider", "fields": {"size": [20, 1, 10]}}]},
 {"name": "North", "layer": "Ground", "position": [10, -0.5, 40], "components": [
   {"class": "BoxCollider", "fields": {"size": [20, 1, 10]}}]},
 {"name": "Lava", "layer": "Ground", "position": [10, -3, 22.5], "components": [
   {"class": "BoxCollider", "fields": {"size": [20, 1, 25]}}]},
 {"name": "Deck", "layer": "Ground", "position": [10, -0.5, 15], "components": [
   {"class": "BoxCollider", "fields": {"size": [10, 1, 10]}}, {"class": "MarkSceneObject", "fields": {"ID": 1}}]},
 {"name": "Boarding", "position": [10, 1, 15], "components": [
   {"class": "BoxCollider", "fields": {"size": [10, 2, 2]}},
   {"class": "ScriptTrigger", "fields": {"TriggerId": 1, "checkType": "TriggerEnter", "SpawnCount": 1,
     "SendMessage": ["Stage(1,Active)", "Stage(1,ActiveNpc)"]}}]},
 {"name": "Landing", "position": [10, 1, 40], "components": [
   {"class": "BoxCollider", "fields": {"size": [20, 2, 2]}},
   {"class": "ScriptTrigger", "fields": {"TriggerId": 2, "checkType": "TriggerEnter", "SpawnCount": 1, "delayTime": 1,
     "SendMessage": ["Stage(1,OutPlane)", "MapCopy(2)"]}}]},
 {"name": "Way", "components": [
   {"class": "PathPoints", "fields": {"ID": 1, "isMainPath": true, "points": [[10, 0, 16], [10, 0, 42]]}}]},
 {"name": "Graph", "components": [{"class": "NavGraph", "fields": {"rows": [ROWS]}}]}])json";

// LANDING and MESSAGE are replaced from the parameter. The last brackets also close the list of
// maps and the file itself, to which this text is appended.
constexpr const char* Crossing = R"json({"mapID": 5, "Name": "Crossing", "checkpoints": [
  {"class": "CheckpointTriggerRongyanOneConfigItem", "ID": 1, "Name": "Raft", "cpType": "CheckpointTriggerRongyanOne",
   "PlaneID": 1, "NpcData": {"MonsterID": 41, "Trans": [{"Pos": [8, 0, 13]}]}, "spawnMonsters": [
     {"duration": 8, "movePoint": [10, LANDING], "allDeath": "MESSAGE", "spawnMonsters": [
       {"IntervalTime": [3, 3], "SpawnData": {"MonsterID": 11, "Radius": 2, "Count": [2, 2]}}]}]}]}]})json";

struct Landing {
    const char* name;
    // Goes into movePoint as text, so "-0.5, 30" gives [10, -0.5, 30]. The deck is 10 long: at 30
    // it reaches to 35 and touches the shore, at 29.6 it leaves a gap of 0.4.
    const char* place; // the height and the distance at which the raft stops; the shore would be at -0.5, 30
    const char* message;
    bool isInterrupted = false; // he fights by hand for a moment on the way
};
// PrintToStringParamName uses this to name the tests, so the names have to be unique and free of
// spaces.
std::ostream& operator<<(std::ostream& out, const Landing& landing) { return out << landing.name; }

/// In the place of the ridge, a raft over lava, on which the player, his squire and two monsters cross. The graph
/// knows the shores and the place where the raft lies at first.
class RaftTest : public SampleTest, public testing::WithParamInterface<Landing> {
protected:
    RaftTest() : SampleTest(sample::Station::Home) {
        Server().firstMap = sample::Ridge;
        Change("Tables/Client/Scene.txt", "Path=5_path", "");
        const base::Path source = root / "source", map = source / "Maps/5-Ridge",
                         levels = source / "Local/CheckpointConfig.json";
        std::filesystem::remove(map / "Ground.map");
        std::vector<std::string> rows(45, "\"" + std::string(20, '.') + "\"");
        // The rows run from north to south, so rows 25 to 34 are z 19 down to 10, and ten dots
        // behind five spaces are x 5 to 14: the deck before it leaves. Rows 10 to 24, the lava
        // beyond it, stay empty.
        for (int row = 10; row < 35; ++row) rows[row] = row < 25 ? R"("")" : R"("     ..........")";
        base::WriteFile(map / "Scene.json", base::Replace(Scene, "ROWS", base::Join(rows, ",")));
        const std::string others = base::ReadFile(levels).value();
        // Keeps the levels in front of map 5 and puts the crossing in place of all that follows.
        base::WriteFile(levels, others.substr(0, others.find(R"({"mapID": 5)")) +
                                    base::Replace(base::Replace(Crossing, "LANDING", GetParam().place), "MESSAGE",
                                                  GetParam().message));
        Install();
    }
};

TEST_P(RaftTest, CarriesAllWhoFightOnItToTheOtherShore) {
    constexpr int Squire = 41;
    constexpr float LongestRide = 60, Shore = 34;
    frameLength = 1 / 20.0f;
    world.Player().Habits().fights = false;
    ASSERT_TRUE(Tells("is in the world"));
    world.Player().Say("@HudPanel/Auto");
    base::Vec3 squire;
    const auto isOver = [&] {
        // Remembers the last place at which he was seen, since he may no longer be found when the
        // result arrives.
        if (const Role* role = Man::Roles()->FindRoleByStaticID(Squire)) squire = role->Position();
        return !Server().CryptResults().empty();
    };
    if (GetParam().isInterrupted) {
        Play(8);
        // The button switches back and forth: this tap ends the automatic play, and the next one
        // resumes it after a second.
        world.Player().Say("@HudPanel/Auto");
        Play(1);
        world.Player().Say("@HudPanel/Auto");
    }
    StepUntil(isOver, LongestRide);
    EXPECT_EQ(Server().CryptResults(), std::vector{Realm::Won});
    EXPECT_GT(squire.z, Shore) << "he was left behind";
    EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
    EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());
}

// Where nothing lets him off, he has to find out himself that the ride is over.
INSTANTIATE_TEST_SUITE_P(Landings, RaftTest,
                         testing::Values(Landing{"AtTheShore", "-0.5, 30", "Stage(1,OutPlane)"},
                                         Landing{"BeforeAGap", "-0.5, 29.6", ""}, Landing{"AboveTheShore", "0, 30", ""},
                                         Landing{"AboveTheShoreAfterASecondTap", "0, 30", "", true}),
                         testing::PrintToStringParamName());

} // namespace
