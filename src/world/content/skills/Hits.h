#pragma once

#include "common/framework/Man.h"
#include "resources/tables/Float3.h"
#include "world/battle/Battle.h"
#include "world/buffs/BuffInfo.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/Role.h"

// What skills do to those whom they reach.

/// The height within which most of them look for enemies.
constexpr float UsualBand = 20;

/// The shots of a cast. Each list has an entry for each of them, as the lists of the hits do.
struct Shots {
    std::vector<float> fireBulletTime; // shares of the clip
    std::vector<int> firePointType;
    std::vector<Float3> posOffset;
    std::vector<float> fireAngleOffset;
    std::vector<int> fireBulletID;

    template<class V>
    void Fields(V& v) {
        v("fireBulletTime", fireBulletTime, base::StoredArray(), EachShot);
        v("firePointType", firePointType, base::StoredArray(), EachShot);
        v("posOffset", posOffset, base::StoredArray(), EachShot);
        v("fireAngleOffset", fireAngleOffset, base::StoredArray(), EachShot);
        v("fireBulletID", fireBulletID, base::StoredArray(), EachShot);
    }
};

/// A box to one side of a role.
struct SideBox {
    int sideType = 0; // 1 is right, all else left
    float width = 0, length = 0, height = 0;

    template<class V>
    void Fields(V& v) {
        v("sideType", sideType);
        v("width", width);
        v("length", length);
        v("height", height);
    }
};
/// In the box as it lies from there to the right, or else to the left.
TargetList EnemiesBeside(const Role& role, const SideBox& box, base::Vec3 start, bool isRight);

/// Each living target gets a record of its own, straight from the script.
template<std::invocable Make>
void HurtEach(const TargetList& targets, Make make) {
    for (const auto& target : targets)
        if (target && !target->IsDead()) target->Hurt(*make());
}

/// For a buff that is to move its role another way: one that still runs would be renewed, with its old way.
void EndMove(const BuffInfo& move, const TargetList& targets);
/// Pulls each of them to the place, with a buff that takes the way as its values 1 to 3.
void DragTo(base::Vec3 place, const TargetList& targets, BuffInfo drag);

/// An area that harms the owner's enemies with the record. Null unless the row of the id is of this kind.
template<class Kind>
Kind* PlaceArea(Role& owner, int id, base::Vec3 position, base::Vec3 angles, HarmInfo::Ptr harm) {
    Kind* area = Man::Magic()->CreatMagicObject<Kind>(&owner, id, position, angles);
    if (!area) return nullptr;
    area->SetHarmInfo(std::move(harm));
    area->SetCheckValue(owner.Group(), CheckTargetType::Enemy);
    return area;
}

/// An area that gives buffs to those of a side while they stand in it. Null for a row of another kind.
MagicObject* PlaceBuffArea(Role& owner, int id, base::Vec3 position, CheckTargetType side, std::vector<BuffInfo> buffs);
