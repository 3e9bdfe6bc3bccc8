#pragma once

#include "support/game/Fight.h"

class MarkSceneObject;

/// A fight on a map whose level script is one checkpoint, with the player in the origin as the caster.
class LevelFight : public Fight {
public:
    /// A group of scene points, and a path of 2 s: from (0, 0, 0) to (10, 0, 0); the points go on to (10, 0, 10).
    static constexpr int Way = 7;
    /// A text event for the rows to send.
    static constexpr const char* Signal = "MarkObj(99,SetActive,1)";

    /// On a hillside its way up leads along z, and frames are uneven.
    explicit LevelFight(bool isOnHill = false);

    static MarkSceneObject& Mark(int id, base::Vec3 position = {}, engine::Node* parent = nullptr);
    static engine::Node& Marked(int id);
    /// The fields of its row; "$" stands for the signal, in quotes.
    void Load(const std::string& kind, const std::string& row);
    static void Unload();
    /// An operation of the checkpoint with its arguments, and the frame that handles it.
    void Tell(const std::string& operation);
    /// Whether the signal was sent since the last look.
    static bool Signalled();
    /// Of that row of the role table, alive.
    static std::vector<base::Ref<Role>> RolesOf(int row);
};
