/*
 * Counts the loans of each resource and unloads it some time after the last one comes back. A loan
 * goes through Lendable and Clam; its return leads through TryStartDelay to the delay list, from
 * which Tick deletes what has waited long enough. The records live in a map, whose nodes keep
 * their address, so both lists hold plain pointers to them, and a record must leave the lists
 * before it is erased.
 */
#include "resources/bundles/EngineObjectManager.h"

#include "engine/core/Time.h"
#include "resources/bundles/ResourceManager.h"

#include <algorithm>

namespace Com::Res {

float EngineObjectManager::EngineObjectInstance::CalculateClamFrequency() const {
    const float elapsed = engine::Time::Real() - m_FirstClamTime;
    // 8 loans within 20 seconds give 0.4. A single loan has no rate yet and counts as 0.
    return m_ClamAllCount < 2 || elapsed <= 0 ? 0 : static_cast<float>(m_ClamAllCount) / elapsed;
}

EngineObjectManager::EngineObjectInstance* EngineObjectManager::Find(int resID) {
    const auto found = m_Collection.find(resID);
    return found == m_Collection.end() ? nullptr : &found->second;
}

EngineObjectManager::EngineObjectInstance& EngineObjectManager::Record(ResourceInstance& resource, float delayTime) {
    EngineObjectInstance& loans = m_Collection[resource.ResID()];
    // A record whose resource is still there stays as it is, delay included. One whose resource
    // was unloaded by others is tied to the new load below.
    if (loans.m_ResInstance) return loans;
    loans.m_ResID = resource.ResID();
    loans.m_ResInstance = &resource;
    loans.m_DelayTime = delayTime < 0 ? m_MinDeleteDelay : delayTime;
    // Tickets for an earlier load of the resource look like new ones, and will come back.
    for (int i = 0; i < loans.m_ClamCount; ++i) resource.AddUseCount();
    return loans;
}

engine::Object* EngineObjectManager::Lendable(int resID) {
    const ResourceInstance* resource = ResourceManager::Instance().GetLoadedInstance(resID);
    if (!resource) return nullptr;
    if (resource->IsMainAssets()) return resource->ResObj();
    const EngineObjectInstance* loans = Find(resID);
    return loans && loans->m_ResInstance ? resource->ResObj() : nullptr;
}

int EngineObjectManager::Clam(int resID) {
    // Called only once Lendable has found an object, so the instance is used unchecked.
    EngineObjectInstance& loans = Record(*ResourceManager::Instance().GetInstance(resID), -1);
    if (loans.m_ClamAllCount++ == 0) loans.m_FirstClamTime = engine::Time::Real();
    ++loans.m_ClamCount;
    loans.m_ResInstance->AddUseCount();
    loans.m_CurrentState = EngineObjectInstance::STATE::USING;
    return resID;
}

void EngineObjectManager::ReturnEngineObject(int& useID, float delayTime) {
    EngineObjectInstance* loans = Find(std::exchange(useID, 0));
    if (!loans || loans->m_ClamCount == 0) return;
    if (loans->m_ResInstance) loans->m_ResInstance->RemoveUseCount();
    if (--loans->m_ClamCount > 0) return;
    // A rate of 0.4 is half of 0.8, so with limits of 30 and 50 the wait is 40 seconds. A delay
    // given by the caller also ends the sparing.
    if (delayTime < 0)
        delayTime = base::Lerp(m_MinDeleteDelay, m_MaxDeleteDelay, loans->CalculateClamFrequency() / m_FrequencyRate);
    else
        RemoveFromCacheList(*loans);
    loans->m_DelayTime = delayTime;
    TryStartDelay(*loans);
}

void EngineObjectManager::StartDelay(int resID, float delayTime) {
    // While ClearNoUse runs, a call that comes out of its deletions must not put in a new record.
    if (m_IsClear) return;
    ResourceInstance* resource = ResourceManager::Instance().GetInstance(resID);
    if (resource && (resource->IsMainAssets() || Find(resID))) TryStartDelay(Record(*resource, delayTime));
}

void EngineObjectManager::TryStartDelay(EngineObjectInstance& loans) {
    if (loans.m_ClamCount > 0) return;
    loans.m_TimeCount = 0;
    loans.m_CurrentState = EngineObjectInstance::STATE::DELAY_TIMING;
    // A spared record is not queued, and the flag keeps a queued one from being entered twice.
    if (!loans.m_Cached && !std::exchange(loans.m_InDelayList, true)) m_DelayList.push_back(&loans);
}

void EngineObjectManager::SetResDelayTime(int resID, float delayTime) {
    if (EngineObjectInstance* loans = Find(resID)) loans->m_DelayTime = delayTime;
}

void EngineObjectManager::AddToCached(int resID) {
    EngineObjectInstance* loans = Find(resID);
    if (!loans || loans->m_Cached || !loans->m_ResInstance || loans->m_ResInstance->IsStatic()) return;
    if (m_CachedList.size() >= m_MaxCachedCount) {
        // The first one with fewer loans in total makes room: for a newcomer with 6, a list that
        // begins 9, 4, 2 loses the 4. An equal total doesn't give way.
        const auto rarer = std::ranges::find_if(
            m_CachedList, [&](auto* other) { return other->m_ClamAllCount < loans->m_ClamAllCount; });
        if (rarer == m_CachedList.end()) return;
        EngineObjectInstance& ousted = **rarer;
        RemoveFromCacheList(ousted);
        TryStartDelay(ousted);
    }
    loans->m_Cached = true;
    m_CachedList.push_back(loans);
}

void EngineObjectManager::RemoveFromCacheList(EngineObjectInstance& loans) {
    if (std::exchange(loans.m_Cached, false)) std::erase(m_CachedList, &loans);
}

void EngineObjectManager::Tick(float delta, bool is_force) {
    using STATE = EngineObjectInstance::STATE;
    // Backwards, so that erasing an entry moves only those already seen.
    for (std::size_t i = m_DelayList.size(); i-- > 0;) {
        EngineObjectInstance& loans = *m_DelayList[i];
        const ResourceInstance* resource = loans.m_ResInstance.Get();
        if (!loans.IsInDelay() || loans.m_Cached || (resource && resource->IsStatic())) {
            loans.m_InDelayList = false;
            m_DelayList.erase(m_DelayList.begin() + static_cast<std::ptrdiff_t>(i));
        } else if (!resource) {
            Delete(loans);
        } else if (resource->IsLoadFinish()) {
            if ((loans.m_TimeCount += delta) >= loans.m_DelayTime || is_force)
                loans.m_CurrentState = STATE::WAIT_DELETE;
            // The manager's own counter is 0 only on the first tick and after it has run over.
            // With ticks of 0.25 seconds that allows a deletion on every second one.
            if (loans.m_CurrentState != STATE::WAIT_DELETE || m_TimeCount != 0) continue;
            Delete(loans);
            break;
        }
    }
    if ((m_TimeCount += delta) >= m_DeleteFrequrncy) m_TimeCount = 0;
}

void EngineObjectManager::Delete(EngineObjectInstance& loans) {
    // Copied because the record dies with its map entry below.
    const int resID = loans.m_ResID;
    const bool isThere = static_cast<bool>(loans.m_ResInstance); // a later load of the same id is none of ours
    std::erase(m_DelayList, &loans);
    RemoveFromCacheList(loans);
    m_Collection.erase(resID);
    if (isThere) ResourceManager::Instance().DeleteObject(resID);
}

void EngineObjectManager::ClearNoUse() {
    const bool wasClear = std::exchange(m_IsClear, true);
    for (EngineObjectInstance* loans : std::exchange(m_CachedList, {})) loans->m_Cached = false;
    // Delete changes the map, so the ids are collected first and each is looked up again.
    std::vector<int> ids;
    for (const auto& [id, loans] : m_Collection) ids.push_back(id);
    for (const int id : ids)
        if (EngineObjectInstance* loans = Find(id); loans && loans->m_ClamCount == 0) Delete(*loans);
    m_TimeCount = 0;
    m_IsClear = wasClear;
}

} // namespace Com::Res
