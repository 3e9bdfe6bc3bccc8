#pragma once

#include "common/pools/ComponentPools.h"
#include "engine/core/RectTransform.h"

#include <optional>
#include <unordered_map>

/// Empty rectangles for the scripts, known by the instance ids of their nodes. Returned ones are kept for a while.
class UIEmptyObjectCreator {
public:
    engine::RectTransform* Creat();
    int CreatReturnInt();
    /// Null for one that isn't in use.
    engine::RectTransform* GetRectTrans(int id) const;
    void Destroy(int id);
    /// One that wasn't made here is destroyed for good.
    void Destroy(engine::Node* node);

    void Tick();
    /// Drops all nodes, those in use too.
    void Clear();

private:
    std::optional<Common::SimpleTimerGOPool<engine::RectTransform>> m_Pool; // made when it is first needed
    std::unordered_map<int, base::Ref<engine::RectTransform>> m_LiveGO;
};
