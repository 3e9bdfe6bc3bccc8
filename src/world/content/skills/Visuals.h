#pragma once

#include "common/nodes/BodyPoints.h"
#include "resources/tables/Float3.h"
#include "world/skills/SpellStage.h"

#include <memory>

class Role;

namespace engine {
class Node;
class TweenChain;
} // namespace engine

// What is seen of a skill: effects, clips, and flights of the camera.

/// Where on a body an effect hangs.
struct BodyPlace {
    int bindType = 0; // a CHILD_EFFECT_POINT
    Float3 offsetPos, offsetRot;

    template<class V>
    void Fields(V& v) {
        v("bindType", bindType);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
    }
};

// These give the unique id of the effect, or -1.
int ShowEffect(int effectID, base::Vec3 position, base::Vec3 angles = {});
int BindEffect(Role& role, int effectID, const BodyPlace& place);
/// At a point of the body. One that follows it doesn't turn with it.
int ShowAtPoint(Role& role, int effectID, const BodyPlace& place, bool follows);

/// Null once it has ended: by then its node may serve another effect.
engine::Node* NodeOfEffect(int uniqueID);
/// Nothing happens for one that has ended.
void MoveEffect(int uniqueID, base::Vec3 position);

/// With the usual cross-fade.
void PlayClip(Role& role, const std::string& clip, int effect = 0, int sound = 0, int shake = 0, int timeline = 0);
float ClipProgress(const Role& role);
/// The cast action of another role, cleared for a clip. Whoever starts it also has to update it.
RoleActionSpellAnimation& CastOn(Role& role, std::string_view clip);

/// Along a configured path. It may outlast the use; after it the camera follows the player again. Null when none
/// starts.
std::shared_ptr<engine::TweenChain> FlyCamera(int pathID);
