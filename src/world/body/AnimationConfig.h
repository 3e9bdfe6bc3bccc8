#pragma once

#include "base/OrderedMap.h"
#include "resources/tables/LocalMapConfig.h"

/// What the game knows of a clip. Times are shares of its length.
struct AnimationData {
    int id = 0;
    float animationLength = 0;
    bool hasMove = false; // it moves the role
    bool useUp = false;   // upward, too
    float orignSpeed = 0; // the pace that it was made for
    float firePoint = 0;
    std::vector<float> leftFootPoint, rightFootPoint; // when each foot meets the ground
    float startMoveTime = 0, endMoveTime = 0;
    float attackEffective = 0; // from then on the attack may be left
    float attackWait = 0;      // the back-swing

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("animationLength", animationLength);
        v("hasMove", hasMove);
        v("useUp", useUp);
        v("orignSpeed", orignSpeed);
        v("firePoint", firePoint);
        v("leftFootPoint", leftFootPoint);
        v("rightFootPoint", rightFootPoint);
        v("startMoveTime", startMoveTime);
        v("endMoveTime", endMoveTime);
        v("attackEffective", attackEffective);
        v("attackWait", attackWait);
    }
};

class AnimationConfig : public LocalDicConfig<AnimationConfig, AnimationData> {};

/// What plays along with a state unless its caller names something else.
struct RoleAnimationItem : DictDictIntStringConfigItem {
    int Sound = 0, Effect = 0, Shake = 0;

    template<class V>
    void Fields(V& v) {
        DictDictIntStringConfigItem::Fields(v);
        v("Sound", Sound);
        v("Effect", Effect);
        v("Shake", Shake);
    }
};

/// The items of one animation rule, by the hashes of the names of their states.
class RoleAnimationContainerItem {
public:
    using Items = base::OrderedMap<int, base::Shared<RoleAnimationItem>>;

    int id = 0;

    const Items& Data() const { return data; }
    /// Null for a state without one.
    const RoleAnimationItem* GetData(int hash) const;
    /// For the tools that make the table; it counts from the next Init on.
    void AddData(std::string_view key, base::Shared<RoleAnimationItem> item);
    void Init();

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("keyLst", keyLst);
        v("valueLst", valueLst);
    }

private:
    Items data;
    std::vector<int> keyLst; // side by side with the items, until Init
    std::vector<base::Shared<RoleAnimationItem>> valueLst;
};

class RoleAnimationConfig : public CLocalConfig<RoleAnimationConfig> {
public:
    // Null where there is none.
    base::Shared<RoleAnimationContainerItem> Item(int id) const { return FindRow(data, id); }
    const RoleAnimationItem* Item(int id, int stateHash) const;
    /// The items of a rule.
    base::VariantList GetDataObject(int id) const override;
    void Load() override {}
    void Init() override;

    std::vector<base::Shared<RoleAnimationContainerItem>> dataList; // until Init

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    std::unordered_map<int, base::Shared<RoleAnimationContainerItem>> data;
};
