/*
 * Builds the console's texts about the instances in ResourceManager's collection, reading them
 * without changing anything. The summary combines heap figures from the device with counts by
 * type, and the detailed text has a line per instance.
 */
#include "base/Format.h"
#include "engine/core/Object.h"
#include "engine/device/Device.h"
#include "resources/bundles/ResourceManager.h"

namespace Com::Res {

namespace {

// A shift by 20 bits divides by 1,048,576 and drops the rest, so 3,500,000 bytes show as 3.
constexpr int MegabyteShift = 20;

std::string TypeName(const engine::Object& object) { return base::ClassRegistry::NameOf(typeid(object)); }

} // namespace

std::string ResourceManager::GetMemoryOutput() const {
    base::OrderedMap<std::string, int> byType;
    std::unordered_set<int> counted;
    int statics = 0;
    for (const auto& [id, instance] : m_Collection) {
        // Instances without an object are missing from the types but not from the total, so the
        // counts by type may add up to less.
        if (!instance->ResObj()) continue;
        ++byType[TypeName(*instance->ResObj())];
        // Skips a static instance already counted as needed by an earlier one.
        if (!instance->IsStatic() || !counted.insert(id).second) continue;
        ++statics;
        for (const int needed : instance->m_Refrence) {
            if (!GetInstance(needed)) continue;
            counted.insert(needed);
            ++statics;
        }
    }
    std::string text = base::Format("Kemo:{0} M\nTotalReservedMemory:{1} M\n全部资源:0 M/{2}\n静态资源:0 M/{3}\n",
                                    engine::Device::UsedHeap() >> MegabyteShift,
                                    engine::Device::ReservedHeap() >> MegabyteShift, InstanceCount(), statics);
    for (const auto& [type, count] : byType) text += base::Format("{0}:0 M/{1}\n", type, count);
    return text;
}

std::string ResourceManager::GetMemoryOutputDetail() const {
    std::string text;
    for (const auto& [id, instance] : m_Collection) {
        const engine::Object* object = instance->ResObj();
        text += base::Format("{0}/ {1}/ {2}/ 0M/lastUseScene:{3}\n", id, object ? TypeName(*object) : "",
                             object ? object->Name() : "", instance->lastLoadSceneID);
    }
    return text;
}

std::string ResourceManager::GetAllLoadedSize() const { return "游戏目前为止总共加载了0M的资源"; }

} // namespace Com::Res
