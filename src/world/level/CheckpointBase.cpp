/*
 * Builds the checkpoints of a level script from its rows and turns them back into rows. SetData
 * makes a node for each name and adds a component of the class in cpType; GetData collects the
 * rows from the components below. An id counts once per map: in both directions the first holder
 * wins and later ones are logged.
 */
#include "world/level/CheckpointBase.h"

#include "common/framework/Man.h"
#include "common/nodes/NodeTools.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"
#include "world/level/CheckpointManager.h"

using engine::Node;

namespace {

void ReportRepeated(int id) { ClientLogic::Debug::LogError("相同关卡ID:", id); }

} // namespace

std::string CheckpointConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Checkpoint";
}

void CheckpointBase::SetData(const std::shared_ptr<CheckpointConfigItem>& data) {
    SetName(base::Deref(data).Name);
    ID = data->ID;
}

std::shared_ptr<CheckpointConfigItem> CheckpointBase::GetData(std::shared_ptr<CheckpointConfigItem> data) const {
    base::Deref(data, "row of a checkpoint").Name = Name();
    data->ID = ID;
    data->cpType = base::DynamicClassOf(this)->ShortName();
    return data;
}

MarkSceneObject* CheckpointBase::FindSceneObj(int id) {
    const CheckpointManager* level = Man::Checkpoint();
    return level ? level->getSceneObject(id) : nullptr;
}

CheckpointMap::Registry CheckpointMap::SetData(const CheckpointMapConfigItem& data) {
    SetName(data.Name);
    mapID = data.mapID;
    Utility::NodeTools::RemoveAllChild(GetNode(), true);

    Registry registry;
    std::unordered_map<std::string, Node*> nodes;
    for (const auto& row : data.checkpoints) {
        if (!row) continue;
        // A new name yields a null entry, which the next line fills. Two rows of one name thus put
        // two components on one node.
        Node*& node = nodes[row->Name];
        if (!node) node = Node::Create(row->Name, GetNode());
        const base::ClassInfo* kind = base::ClassRegistry::Find(row->cpType);
        // The node exists by now, so a row of an unknown or unfit class still leaves its node
        // behind.
        if (!kind || kind->IsAbstract() || !kind->IsA(base::ClassOf<CheckpointBase>())) continue;

        auto* checkpoint = static_cast<CheckpointBase*>(node->Add(*kind));
        checkpoint->SetData(row);
        // A repeated one stays on its node but cannot be reached by id.
        if (!registry.TryAdd(row->ID, checkpoint)) ReportRepeated(row->ID);
    }
    return registry;
}

CheckpointMapConfigItem CheckpointMap::GetData() const {
    CheckpointMapConfigItem row{mapID, Name()};
    std::unordered_set<int> ids;
    for (CheckpointBase* checkpoint : GetNode()->AllBelow<CheckpointBase>(true))
        ids.insert(checkpoint->ID).second ? row.checkpoints.push_back(checkpoint->GetData())
                                          : ReportRepeated(checkpoint->ID);
    return row;
}
