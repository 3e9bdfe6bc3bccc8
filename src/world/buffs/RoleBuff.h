#pragma once

#include "world/buffs/BuffInfo.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleEvents.h"

#include <algorithm>
#include <memory>
#include <span>
#include <unordered_map>

class BuffBase;
class BuffLogicHandle;
struct BuffData;

/// The buffs of a role: how they stack, their steps, and the looping effects that they share.
class RoleBuff : public RoleElement {
public:
    RoleBuff();
    ~RoleBuff() override;

    /// Adds the buff, or renews, replaces or yields to one that runs.
    void TryAddBuff(const BuffInfo& info);
    /// Whatever else runs; not to a dead role.
    void AddBuff(const BuffInfo& info);
    /// The first one of that id.
    void RemoveBuff(int id);
    void RemoveBuff(BuffBase& buff);
    // For whatever gives a buff as long as the role stays inside. Of a buff that several hold, each takes back no more
    // than its own.
    void Hold(const BuffInfo& info) { held_.push_back(info._buffID); }
    void LetGo(const BuffInfo& info);
    /// For whatever takes its buff back by itself: as long as that is so, the buff comes back after shorter ones.
    void Keep(int id, base::Delegate<bool()> isSo);
    bool Outlasts(int id) const;
    /// Without events. They stay listed until the next update.
    void ClearAllBuff();
    bool IsBuffAvailable(int id);
    static std::vector<float> ConvertBuffData(const BuffData& data, const BuffInfo& info);

    // The first one that is listed, or null.
    BuffBase* GetRunningBuffByID(int id) const;
    BuffBase* GetRunningBuffByClassType(int classType) const;
    BuffBase* GetRunningBuffByType(int type) const;
    BuffBase* GetBuffByIDAndSource(int id, const Role* source) const;
    bool HaveBuffByID(std::span<const int> id) const;
    bool HaveBuffByNegativeType(std::span<const int> type) const;
    const std::vector<std::shared_ptr<BuffBase>>& RunningBuff() const { return runningBuff; }
    BuffLogicHandle& BuffLogic();
    /// Whether a buff shows that material on the body.
    bool HasOverlay(int material) const;

    /// One looping effect for all buffs of a kind that ask for the same id and index. Its unique id, or -1.
    int AddBuffEffect(int buffType, int id, int index, base::Vec3 pos, base::Vec3 angle);
    /// The last one to give it up ends it.
    void RemoveBuffEffect(int bufftype, int id, int index, bool fade);

protected:
    void OnSpwan() override { bornBuffAdded = false; }
    void OnRelease() override;
    void OnDie() override { ClearAllBuff(); }
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnRenderActive(bool active) override;

private:
    struct BuffEffectData {
        int buffType, effectID, index;
        int effectid; // unique
        int count;
    };
    using BuffPtr = std::shared_ptr<BuffBase>;

    bool IsBuffAvailable(const BuffData& data);
    void AddBuff(const base::Shared<BuffData>& data, const BuffInfo& info);
    /// An idle object of the kind; null when there is no such kind.
    BuffPtr GetBuff(int type);
    template<class F>
    BuffBase* Find(F&& test) const;
    /// An error is logged and ends the buff.
    template<class F>
    void Attempt(BuffBase& buff, F&& step);
    void Tell(EventNotify event, BuffBase& buff) const;
    BuffEffectData* TryGetEffect(int buffType, int id, int index);

    std::vector<BuffPtr> runningBuff;
    std::vector<BuffPtr> ticked_;                    // those of the present update
    std::unordered_map<int, BuffPtr> buffCollection; // one of each kind, for reuse
    std::vector<BuffEffectData> buffEffectCollection;
    std::vector<int> held_; // once for each that holds it
    std::vector<std::pair<int, base::Delegate<bool()>>> kept_;
    std::unique_ptr<BuffLogicHandle> mBuffLogic;
    bool bornBuffAdded = false;
};
