#pragma once

#include "common/objects/Singleton.h"
#include "engine/core/Object.h"

#include <map>
#include <memory_resource>
#include <vector>

namespace Com::Res {

class ResourceInstance;

/// Lends the main objects of loaded resources. One that nobody borrows any more is unloaded after a delay, which is the
/// longer the more often it was borrowed.
class EngineObjectManager : public Common::Singleton<EngineObjectManager, base::ResetStage::Resources> {
public:
    /// The ticket with which it is given back, which is the resource's id. 0, and null, for a resource that isn't
    /// loaded, that only others have asked for, or whose object is no T.
    template<class T>
    int GetEngineObject(int resID, T*& object) {
        object = dynamic_cast<T*>(Lendable(resID));
        return object ? Clam(resID) : 0;
    }
    template<class T>
    int GetEngineObject(int resID, base::Ref<T>& object) {
        T* lent = nullptr;
        const int useID = GetEngineObject(resID, lent);
        object = lent;
        return useID;
    }
    /// Clears the ticket; nothing happens for 0. The delay is in seconds; below 0 the manager chooses it.
    void ReturnEngineObject(int& useID, float delayTime = -1);
    template<class T>
    void ReturnEngineObject(int& useID, base::Ref<T>& obj, float delayTime) {
        obj = nullptr;
        ReturnEngineObject(useID, delayTime);
    }
    /// Lets a resource that was asked for go after the delay, unless somebody borrows it meanwhile.
    void StartDelay(int resID, float delayTime = -1);

    void SetDelayTime(float min, float max) { m_MinDeleteDelay = min, m_MaxDeleteDelay = max; }
    /// Of one resource that is lent or waits.
    void SetResDelayTime(int resID, float delayTime);
    /// Spares such a resource until the next clear. Twenty are spared at most: those borrowed most.
    void AddToCached(int resID);

    /// Unloads at once what nobody borrows.
    void ClearNoUse();
    /// One resource goes in each half second at most. Forced, all delays count as over.
    void Tick(float delta, bool is_force = false);

private:
    /// The loans of one resource.
    struct EngineObjectInstance {
        enum class STATE { IDLE, USING, DELAY_TIMING, WAIT_DELETE };

        int m_ResID = 0;
        base::Ref<ResourceInstance> m_ResInstance; // null when others have unloaded it
        STATE m_CurrentState = STATE::IDLE;
        int m_ClamCount = 0, m_ClamAllCount = 0;
        float m_FirstClamTime = 0;
        float m_DelayTime = 0, m_TimeCount = 0;
        bool m_Cached = false, m_InDelayList = false;

        bool IsInDelay() const { return m_CurrentState >= STATE::DELAY_TIMING; }
        /// Loans per second.
        float CalculateClamFrequency() const;
    };

    engine::Object* Lendable(int resID);
    int Clam(int resID);
    EngineObjectInstance* Find(int resID);
    EngineObjectInstance& Record(ResourceInstance& resource, float delayTime);
    void TryStartDelay(EngineObjectInstance& loans);
    void RemoveFromCacheList(EngineObjectInstance& loans);
    void Delete(EngineObjectInstance& loans);

    static constexpr float m_DeleteFrequrncy = 0.5f; // seconds
    static constexpr float m_FrequencyRate = 0.8f;   // loans per second that earn the longest delay
    static constexpr std::size_t m_MaxCachedCount = 20;

    std::pmr::unsynchronized_pool_resource memory_;
    std::pmr::map<int, EngineObjectInstance> m_Collection{&memory_};
    std::vector<EngineObjectInstance*> m_CachedList, m_DelayList;
    float m_MinDeleteDelay = 30, m_MaxDeleteDelay = 50;
    float m_TimeCount = 0;
    bool m_IsClear = false;
};

} // namespace Com::Res
