#pragma once

#include "base/OrderedMap.h"
#include "engine/core/Component.h"
#include "world/level/CheckpointConfig.h"

class MarkSceneObject;

/// One part of a map's level script. It gets its row, then `Init` when all the others are there, and `Cleanup` when the
/// map closes. In between, the event "Stage(id,Operation,…)" calls the operations that its class has registered, with
/// the further arguments as one list of texts.
class CheckpointBase : public engine::Component {
public:
    int ID = 0;

    virtual void SetData(const std::shared_ptr<CheckpointConfigItem>& data);
    /// Its row, with its present id and name, for the tools.
    virtual std::shared_ptr<CheckpointConfigItem> GetData() = 0;
    /// The marked objects of the map are there.
    virtual void Init() {}
    /// Stops all that it has started, and restores what it has changed. Harmless when repeated.
    virtual void Cleanup() {}
    virtual bool IsPlaying() const { return false; }

    /// Null when the map has no such object.
    static MarkSceneObject* FindSceneObj(int id);

protected:
    std::shared_ptr<CheckpointConfigItem> GetData(std::shared_ptr<CheckpointConfigItem> data) const;
};

/// A kind of checkpoint with its class of rows.
template<class Row>
class CheckpointOf : public CheckpointBase {
public:
    void SetData(const std::shared_ptr<CheckpointConfigItem>& data) override {
        CheckpointBase::SetData(data);
        Data = std::dynamic_pointer_cast<Row>(data);
    }
    std::shared_ptr<CheckpointConfigItem> GetData() override { return CheckpointBase::GetData(Data); }

    /// Names the kind and its row class to the registry, the latter as "<name>ConfigItem" unless it has another name.
    template<class Kind>
    static base::ClassBuilder<Kind> Register(const std::string& name, const std::string& rowName = {}) {
        base::ClassRegistry::Register<Row>(rowName.empty() ? name + "ConfigItem" : rowName)
            .template Base<CheckpointConfigItem>();
        return base::ClassRegistry::Register<Kind>(name).template Base<CheckpointBase>();
    }

protected:
    base::Shared<Row> Data; // null for a row of another class
};

/// Stands on the node of a level script, above those of its checkpoints.
class CheckpointMap final : public engine::Component {
public:
    using Registry = base::OrderedMap<int, base::Ref<CheckpointBase>>;

    int mapID = 0;

    /// Builds the checkpoints anew, and gives the first of each id.
    Registry SetData(const CheckpointMapConfigItem& data);
    /// The way back, for the tools.
    CheckpointMapConfigItem GetData() const;
};
