#pragma once

#include "base/Math.h"
#include "base/Tracked.h"

#include <vector>

class BaseUI;
namespace engine {
class Node;
}

/// The idle copies of one kind of panel. The one that came last goes out first; those that wait too long are destroyed.
class UIGameObjectPool {
public:
    /// Where a panel lies that is hidden without being switched off.
    static constexpr base::Vec3 HiddenPlace{0, 0, -30000};

    void SetMaxAmount(int amount) { m_MaxCount = amount; }
    /// So many of the oldest wait for ever.
    void PreWarm(int amount) { m_PrewarmAmount = amount; }
    /// Idle ones stay active then, disabled and far away: switching them back on costs less.
    void SetMoveDeactive(bool move) { m_MovePosDeactive = move; }
    void SetRecyclePos(base::Vec3 pos) { m_RecyclePos = pos; }

    int GetPoolNum() const { return static_cast<int>(m_Pool.size()); }
    /// An idle one, below the parent where there is one. Null when none is left.
    BaseUI* GetOne(engine::Node* parent = nullptr);
    /// An idle panel, or else a new copy of the template.
    BaseUI* Create(const engine::Node& orign, engine::Node* parent);
    /// Destroys it when the pool is full.
    void Recycle(BaseUI& ui);
    void HeartBeat(std::uint32_t tick);
    void Clear();

    static void DestroyUI(BaseUI& ui);
    /// Whether it is neither switched off nor moved away, itself or with a panel that it is part of.
    static bool IsShown(const engine::Node& node);

private:
    static constexpr std::uint32_t m_TickInterval = 20000; // milliseconds
    struct Idle {
        base::Ref<BaseUI> ui; // null when others destroyed it
        std::uint32_t expiry;
    };
    void ActiveUI(BaseUI& ui, bool active) const;
    void DestroyAt(int index);

    std::vector<Idle> m_Pool;
    int m_MaxCount = 1, m_PrewarmAmount = 0;
    bool m_MovePosDeactive = false;
    base::Vec3 m_RecyclePos = HiddenPlace;
};
