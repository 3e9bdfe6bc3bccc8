#pragma once

#include "base/Delegate.h"
#include "engine/core/Component.h"

/// Places at which something is spawned, in the axes of whoever spawns it.
struct PosRotData {
    int PosCount = 1;
    bool isSnapMap = true; // they stand on the ground
    std::vector<base::Vec3> PosList, RotList;

    /// Adds places in a zone of that size until there are `PosCount`.
    void Init(base::Vec3 size);
    void ClearPosAndRot() { PosList.clear(), RotList.clear(); }

    // A zone stands on the origin of its node.
    static base::Vec3 RandomPlace(base::Vec3 size);
    static void DrawZone(const engine::Node& node, base::Vec3 size, base::Color color);

    template<class V>
    void Fields(V& v) {
        v("PosCount", PosCount);
        v("isSnapMap", isSnapMap);
        v("PosList", PosList);
        v("RotList", RotList);
    }
};

/// The marker by which a designer moves one of these places.
class PosRotPoint final : public engine::Component {
public:
    std::string MobName;
    int index = 0;
    /// Finds the places among its owner's, which may have been edited since; null when they are gone.
    base::Delegate<PosRotData*()> posRotData;

    void AutoSetToMap();
    void SetPosAndRot();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("MobName", MobName);
        v("index", index);
    }
};
