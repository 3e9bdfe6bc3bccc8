/*
 * Sets up a fight whose level script is a single checkpoint, written as table rows in JSON. The
 * constructor adds the tables that a row may refer to and the player; Load then adds the
 * checkpoint's row and starts the level, and Tell sends it operations as text events. A row
 * reports back by sending Signal, which turns on a marked object that Signalled reads and turns
 * off again.
 */
#include "support/game/LevelFight.h"

#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "render/paths/GoPathConfig.h"
#include "resources/tables/OtherConfig.h"
#include "support/base/Seed.h"
#include "support/game/LocalTables.h"
#include "world/level/CheckpointBase.h"
#include "world/level/CheckpointManager.h"
#include "world/level/MarkSceneObject.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenePointConfig.h"

namespace {
// Has to be the number in Signal, which finds the object by it.
constexpr int Flag = 99;
}

LevelFight::LevelFight(bool isOnHill) {
    if (isOnHill) {
        // Multiples of 8 leave the hill unturned, so its way up is along z, and put the slope, not
        // the stairs, at the origin.
        const int ground = Seed() * 8;
        LayGround(ground, 20);
        MakeFramesUneven(ground);
    }
    AddToTable<OtherConfig>(R"({"StageMap": {"1": 1}})");
    AddToTable<ScenePointConfig>(R"({"data": {"7": {"ID": 7, "Points": [
        {"Position": [0, 0, 0]}, {"Position": [10, 0, 0]}, {"Position": [10, 0, 10]}]}}})");
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 7, "paths": [{"class": "GoTweenConfigItem", "duration": 2,
        "Positions": [[0, 0, 0], [10, 0, 0]]}]}]})");
    // Starts inactive, since Signalled takes an active object for a signal that was sent.
    Mark(Flag).SetActive(false);
    caster = &AddPlayer();
    Step(0.1f);
}

MarkSceneObject& LevelFight::Mark(int id, base::Vec3 position, engine::Node* parent) {
    engine::Node* node = engine::Node::Create("marked", parent);
    node->SetPosition(position);
    MarkSceneObject& object = *node->Add<MarkSceneObject>();
    object.ID = id;
    Man::Checkpoint()->RegisterObject(object);
    return object;
}

engine::Node& LevelFight::Marked(int id) { return *base::Deref(CheckpointBase::FindSceneObj(id)).GetNode(); }

void LevelFight::Load(const std::string& kind, const std::string& row) {
    // Row classes are named with or without an underscore; the registry tells which one this kind
    // has.
    const std::string rowClass =
        kind + (base::ClassRegistry::Find(kind + "_ConfigItem") ? "_ConfigItem" : "ConfigItem");
    AddToTable<CheckpointConfig>(
        R"({"dataList": [{"mapID": 1, "Name": "level", "checkpoints": [{"ID": 1, "Name": "first", "class": ")" +
        rowClass + R"(", "cpType": ")" + kind + "\", " + base::Replace(row, "$", std::string("\"") + Signal + "\"") +
        "}]}]}");
    Man::Checkpoint()->LoadMapCp(MapID);
}

void LevelFight::Unload() { Man::Checkpoint()->UnloadMapCp(); }

void LevelFight::Tell(const std::string& operation) {
    Man::Event().Send("Stage(1," + operation + ")");
    Step();
}

bool LevelFight::Signalled() {
    // Looking also resets the object, so several signals between two looks count as one.
    const bool wasSent = Marked(Flag).ActiveSelf();
    Marked(Flag).SetActive(false);
    return wasSent;
}

std::vector<base::Ref<Role>> LevelFight::RolesOf(int row) {
    auto roles = Man::Roles()->FindRolesByStaticID(row);
    std::erase_if(roles, [](const auto& role) { return role->IsDead(); });
    return roles;
}
