#pragma once

#include "base/Tracked.h"
#include "logic/config/ConfigFwd.h"

#include <memory>
#include <string>
#include <vector>

class LocalLogicData;

/// Base of the scripts whose classes data names: AIs, behaviours, magic objects, input schemes. Whoever makes one gives
/// it its row.
class CSScriptBase : public base::Tracked {
public:
    virtual ~CSScriptBase() = default;

    /// Null for scripts that can't be copied.
    virtual std::unique_ptr<CSScriptBase> Clone() const { return nullptr; }
    void LoadConfig(const ClientLogic::RowPtr& row) { configData = row; }
    virtual void LoadConfigFromRow(const ClientLogic::RowPtr& row) { LoadConfig(row); }
    /// Rows of scripts are shared and never change: a script keeps its own as the class that it knows.
    virtual void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& /*objectData*/) {}
    /// From the pieces of a text; `readPos` moves past those that were read.
    virtual void LoadConfigFromStr(const std::vector<std::string>& /*str*/, int& /*readPos*/) {}

protected:
    ClientLogic::RowPtr configData;
};

/// What a magic object tells those whom it hits.
struct EventData {
    virtual ~EventData() = default;
};
