/*
 * Gives the shared trials seven event scripts to run with no touch at all. Unanswered builds each
 * trial from a script name and a few fields, and sets up the camera, the config row and one
 * monster before the event starts.
 */
#include "support/game/Trials.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"

namespace {

// Has to match the 600 that the rows below write out as their camera ID.
constexpr int Rig = 600;

/// With the least of a row: its clips are missing, and its prompts close at once.
Trial Unanswered(const std::string& script, std::string row) {
    // The setup captures by value, because it runs after Unanswered has returned and its arguments
    // are gone.
    return {.name = script,
            .prepare =
                [=](Fight& fight) {
                    engine::Node::Create("Camera001", fight.assets.Template(Rig, "rig", TestAssets::Soon));
                    fight.AddRoleRow({}, 700);
                    AddToTable<QTEConfig>(R"({"data": {"1": {"class": ")" + script +
                                          R"(ConfigItem", "ID": 1, "scriptType": ")" + script + "\", " + row + "}}}");
                    fight.LineUp(true, {{0, 0, 3}});
                },
            .start = [](Fight& fight) { EXPECT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy())); },
            .isOver = [](Fight& fight) { return !fight.caster || !fight.caster->QTE()->IsQting(); },
            .stop = [](Fight& fight) { fight.Caster().QTE()->Stop(); }};
}

const std::string Filmed = R"("cameraID": 600, "step1SlowFactor": 0.5, "step1SlowTime": 1)";

} // namespace

TRIALS(BossQuickTimeEvents, Unanswered("QTEBoss1000", Filmed), Unanswered("QTEBoss1001", Filmed),
       Unanswered("QTEBoss1003", Filmed), Unanswered("QTEBoss1004", Filmed), Unanswered("QTEBoss10106", Filmed),
       Unanswered("QTETiankong", Filmed),
       Unanswered("QTESiWangLingZhu1", R"("cameraID1": 600, "cameraID2": 600, "monsterID": 700)"));
