/*
 * Runs the buffs of a role from the request until they leave the list. TryAddBuff decides by what
 * already runs whether to renew, replace or add; AddBuff takes an idle object from GetBuff, fills
 * it, lists it in runningBuff and starts it. OnUpdate then steps the listed buffs and drops the
 * ended ones. Objects are reused and may end while still listed, so being listed does not mean
 * being active.
 */
#include "world/buffs/RoleBuff.h"

#include "common/framework/Man.h"
#include "common/objects/NewObject.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/buffs/BuffBase.h"
#include "world/buffs/BuffLogicHandle.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using ClientLogic::Debug;

namespace {

// Asked before a buff is changed, so that a row with too few values leaves it as it was.
bool HasEnough(const BuffBase& buff, const BuffData& row, const std::vector<float>& values) {
    if (values.size() >= buff.ValueCount(row)) return true;
    Debug::LogErrorFormat("buff {0}: too few values", row.id);
    return false;
}

} // namespace

RoleBuff::RoleBuff() = default;
RoleBuff::~RoleBuff() = default;

// Goes in the order of adding and does not test IsActive: a caller that needs a live buff must
// test that itself.
template<class F>
BuffBase* RoleBuff::Find(F&& test) const {
    for (const BuffPtr& buff : runningBuff)
        if (test(*buff)) return buff.get();
    return nullptr;
}

BuffBase* RoleBuff::GetRunningBuffByID(int id) const {
    return Find([=](const BuffBase& buff) { return buff.BuffData().id == id; });
}

BuffBase* RoleBuff::GetRunningBuffByClassType(int classType) const {
    return Find([=](const BuffBase& buff) { return buff.BuffData().classType == classType; });
}

BuffBase* RoleBuff::GetRunningBuffByType(int type) const {
    return Find([=](const BuffBase& buff) { return buff.BuffType() == type; });
}

BuffBase* RoleBuff::GetBuffByIDAndSource(int id, const Role* source) const {
    return Find([=](const BuffBase& buff) { return buff.BuffData().id == id && buff.Source().As<Role>() == source; });
}

bool RoleBuff::HaveBuffByID(std::span<const int> id) const {
    return Find([=](const BuffBase& buff) { return std::ranges::count(id, buff.BuffData().id) > 0; });
}

bool RoleBuff::HaveBuffByNegativeType(std::span<const int> type) const {
    return Find([=](const BuffBase& buff) { return std::ranges::count(type, buff.BuffData().negativeEffectType) > 0; });
}

BuffLogicHandle& RoleBuff::BuffLogic() {
    if (!mBuffLogic) mBuffLogic = std::make_unique<BuffLogicHandle>(*_Role);
    return *mBuffLogic;
}

// A filled allValue replaces the row's values outright. Otherwise single ones are corrected: {5,
// 2, 0.3} with index {1} and correction {4} gives {5, 4, 0.3}. Lists of unequal length correct
// nothing, and an index out of range is skipped.
std::vector<float> RoleBuff::ConvertBuffData(const BuffData& data, const BuffInfo& info) {
    if (!info.allValue.empty()) return info.allValue;
    std::vector<float> values = data.valueArray;
    if (info._dataIndex.size() == info._dataCorrect.size())
        for (std::size_t i = 0; i < info._dataIndex.size(); ++i)
            if (const auto index = static_cast<std::size_t>(info._dataIndex[i]); index < values.size())
                values[index] = info._dataCorrect[i];
    return values;
}

RoleBuff::BuffPtr RoleBuff::GetBuff(int type) {
    if (const BuffPtr& known = FindRow(buffCollection, type); known && !known->IsActive()) return known;
    const auto& look = BuffLocalConfig::Instance().GetData(type);
    const BuffPtr buff = look ? Common::NewObject<BuffBase>(look->scriptType.Find()) : nullptr;
    if (!buff) {
        Debug::LogErrorFormat("there is no kind of buff {0}", type);
        return nullptr;
    }
    buff->LoadConfigFromObject(look);
    buff->Init(*_Role);
    // Does nothing if the type is already there: when the known object is busy, this further one
    // lives only through runningBuff.
    buffCollection.emplace(type, buff);
    return buff;
}

bool RoleBuff::IsBuffAvailable(int id) {
    const auto& row = BuffDataConfig::Instance().GetData(id);
    return row && IsBuffAvailable(*row);
}

bool RoleBuff::IsBuffAvailable(const BuffData& data) {
    const BuffPtr kind = GetBuff(data.type);
    // Class 0 has no rivals, and only a strictly higher priority blocks: a running 3 keeps out a
    // 2, but not another 3.
    return kind && kind->Available() && !Find([&](const BuffBase& buff) {
               const BuffData& other = buff.BuffData();
               return buff.IsActive() && other.classType != 0 && other.classType == data.classType &&
                      other.classPriority > data.classPriority;
           });
}

void RoleBuff::TryAddBuff(const BuffInfo& info) {
    const auto& row = BuffDataConfig::Instance().GetData(info._buffID);
    if (!row || !IsBuffAvailable(*row)) return;
    // The restart may fail or end the buff, and then no update is told.
    const auto renew = [&](BuffBase& buff, auto&& restart) {
        Attempt(buff, restart);
        if (buff.IsActive()) Tell(EventNotify::BuffUpdate, buff);
    };

    // One class runs one buff at a time here. A rival of the same type is renewed in place; one of
    // another type is removed and the new buff added.
    if (BuffBase* rival = Find([&](const BuffBase& buff) {
            return buff.IsActive() && row->classType > 0 && buff.BuffData().classType == row->classType;
        })) {
        if (rival->BuffData().type == row->type) {
            std::vector<float> values = ConvertBuffData(*row, info);
            // One that had an end of its own, and has none any more, is ended by whoever gave the new one: by its id.
            const bool isTakenOver = rival->LifeTime() > 0 && !values.empty() && values[0] <= 0;
            // Checks against the row that will apply afterwards: the new one if it takes over,
            // else the rival's own.
            if (!HasEnough(*rival, isTakenOver ? *row : rival->BuffData(), values)) return;
            if (isTakenOver) rival->SetData(row);
            return renew(*rival, [&] { rival->ResetState(info, std::move(values)); });
        }
        RemoveBuff(*rival);
    }
    // Tells buffs of one id apart by source, so two sources can each have theirs running. This
    // restart gets nothing from info.
    if (BuffBase* same = Find([&](const BuffBase& buff) {
            return buff.IsActive() && buff.BuffData().id == info._buffID && buff.Source() == info._source;
        }))
        return renew(*same, [&] { same->ResetState(); });
    AddBuff(row, info);
}

void RoleBuff::AddBuff(const BuffInfo& info) {
    if (const auto& row = BuffDataConfig::Instance().GetData(info._buffID)) AddBuff(row, info);
}

void RoleBuff::AddBuff(const base::Shared<BuffData>& data, const BuffInfo& info) {
    // For a dead or released role GetBuff is not even asked, so no object is created.
    const BuffPtr buff = _Role->IsDead() || IsRelease() ? nullptr : GetBuff(data->type);
    std::vector<float> values = ConvertBuffData(*data, info);
    if (!buff || !HasEnough(*buff, *data, values)) return;
    buff->SetData(data);
    buff->SetValues(std::move(values));
    buff->SetBuffData(info);
    // A second entry would let OnUpdate step the same object twice.
    std::erase(runningBuff, buff); // its last run may still be listed
    // Listed before it starts, since RemoveBuff ignores a buff that is not listed, and Active may
    // already lead there.
    runningBuff.push_back(buff);
    Attempt(*buff, [&] { buff->Active(); });
    if (buff->IsActive()) Tell(EventNotify::BuffAdd, *buff);
}

// After an error the buff ends without a BuffRemove event and stays listed until OnUpdate drops
// it.
template<class F>
void RoleBuff::Attempt(BuffBase& buff, F&& step) {
    if (!base::Guard("buff", step) && buff.IsActive()) buff.DeActive();
}

void RoleBuff::Tell(EventNotify event, BuffBase& buff) const {
    _Role->OnEvent(event, {.ObjectParam = base::ObjectRef(&buff)});
}

void RoleBuff::RemoveBuff(int id) {
    if (BuffBase* buff = Find([=](const BuffBase& each) { return each.IsActive() && each.BuffData().id == id; }))
        RemoveBuff(*buff);
}

void RoleBuff::RemoveBuff(BuffBase& buff) {
    const auto listed = std::ranges::find(runningBuff, &buff, &BuffPtr::get);
    if (listed == runningBuff.end() || !buff.IsActive()) return;
    // Keeps the object alive while listeners run, as they may change the list.
    const BuffPtr held = *listed;
    buff.DeActive();
    Tell(EventNotify::BuffRemove, buff);
    if (!buff.IsActive()) std::erase(runningBuff, held); // unless a listener has added it again
}

void RoleBuff::LetGo(const BuffInfo& info) {
    const int id = info._buffID;
    if (const auto held = std::ranges::find(held_, id); held != held_.end()) held_.erase(held);
    const auto runs = [=](const BuffPtr& buff) { return buff->IsActive() && buff->BuffData().id == id; };
    // With two holders and one running buff, the first to let go leaves one hold, 1 <= 1, and the
    // buff stays; the second leaves none, 1 > 0, and it goes.
    if (std::ranges::count_if(runningBuff, runs) <= std::ranges::count(held_, id)) return;
    BuffBase* own = Find([&](const BuffBase& buff) {
        return buff.IsActive() && buff.BuffData().id == id && buff.Source() == info._source;
    });
    own ? RemoveBuff(*own) : RemoveBuff(id);
}

void RoleBuff::Keep(int id, base::Delegate<bool()> isSo) {
    // Sweeps out lapsed entries here; until then Outlasts passes over them by asking again.
    std::erase_if(kept_, [](const auto& kept) { return !kept.second(); });
    kept_.emplace_back(id, std::move(isSo));
}

bool RoleBuff::Outlasts(int id) const {
    return std::ranges::count(held_, id) > 0 ||
           std::ranges::any_of(kept_, [=](const auto& kept) { return kept.first == id && kept.second(); });
}

void RoleBuff::ClearAllBuff() {
    // Emptied first, so that Outlasts says no while the buffs end.
    held_.clear();
    kept_.clear();
    for (const BuffPtr& buff : std::vector(runningBuff))
        if (buff->IsActive()) buff->DeActive();
    if (mBuffLogic) mBuffLogic->Clear();
}

bool RoleBuff::HasOverlay(int material) const {
    return Find([=](const BuffBase& buff) { return buff.IsActive() && buff.ShownOverlay() == material; });
}

bool RoleBuff::OnUpdate() {
    if (runningBuff.empty()) return true;
    // In a PVP battle no time is added, yet UpdateBuff still runs.
    const bool ages = !Battle::IsPVPBattle();
    // A buff may add and remove others, or end its role: the walk is on a copy.
    ticked_.assign(runningBuff.rbegin(), runningBuff.rend());
    for (std::size_t i = 0; i < ticked_.size(); ++i) {
        // OnRelease may empty ticked_ during a step. Hence the index, checked against the size
        // each round, and a pointer of its own.
        const BuffPtr buff = ticked_[i];
        if (!buff->IsActive())
            std::erase(runningBuff, buff);
        else if (buff->IsFinished())
            RemoveBuff(*buff);
        else
            Attempt(*buff, [&] {
                if (ages) buff->UpdateTime();
                // UpdateTime may have ended it.
                if (buff->IsActive()) buff->UpdateBuff();
            });
    }
    ticked_.clear();
    return true;
}

void RoleBuff::OnRender(bool bIsRender) {
    SetUpdate(bIsRender);
    // Born buffs come with the first rendering after a spawn, not with later ones.
    if (!bIsRender || std::exchange(bornBuffAdded, true)) return;
    for (const int id : _Role->Data().LocalDatas()->bornBuffID) AddBuff(BuffInfo(id, base::ObjectRef(_Role)));
}

void RoleBuff::OnRelease() {
    ClearAllBuff();
    // One of them may be what ends the role.
    base::Retire(new std::vector(std::exchange(runningBuff, {})));
    // Also stops a walk of OnUpdate that is still under way.
    ticked_.clear();
    buffEffectCollection.clear();
}

void RoleBuff::OnRenderActive(bool active) {
    for (const BuffEffectData& shared : buffEffectCollection)
        if (EffectObject* effect = FindEffect(shared.effectid)) effect->EnableEffect(active);
}

RoleBuff::BuffEffectData* RoleBuff::TryGetEffect(int buffType, int id, int index) {
    // Drops entries whose effect is gone, idle or not looping. The pointer returned holds only
    // until the collection next changes.
    std::erase_if(buffEffectCollection, [](const BuffEffectData& shared) {
        const EffectObject* effect = FindEffect(shared.effectid);
        return !effect || !effect->IsActive() || !effect->IsLoop();
    });
    for (BuffEffectData& shared : buffEffectCollection)
        if (shared.buffType == buffType && shared.effectID == id && shared.index == index) return &shared;
    return nullptr;
}

int RoleBuff::AddBuffEffect(int buffType, int id, int index, base::Vec3 pos, base::Vec3 angle) {
    BuffEffectData* shared = TryGetEffect(buffType, id, index);
    const int uniqueID = shared ? shared->effectid : Man::Effect()->CreatEffect(id, pos, angle);
    EffectObject* effect = FindEffect(uniqueID);
    // Without an effect nothing is counted, so -1 needs no removal.
    if (!effect) return -1;
    if (shared)
        ++shared->count;
    else
        buffEffectCollection.push_back({buffType, id, index, uniqueID, 1});
    effect->Scale(_Role->Body().RelativeScaleBaseOrign());
    return uniqueID;
}

void RoleBuff::RemoveBuffEffect(int bufftype, int id, int index, bool fade) {
    BuffEffectData* shared = TryGetEffect(bufftype, id, index);
    // Two requests make a count of 2: the first removal leaves 1 and returns, the second reaches 0
    // and ends the effect.
    if (!shared || --shared->count > 0) return;
    // Copied out because the erase below invalidates the pointer.
    const int ended = shared->effectid;
    buffEffectCollection.erase(buffEffectCollection.begin() + (shared - buffEffectCollection.data()));
    EndEffect(ended, fade);
}
