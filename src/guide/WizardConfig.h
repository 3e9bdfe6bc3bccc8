#pragma once

#include "base/OrderedMap.h"
#include "resources/tables/LocalTable.h"

#include <optional>

// Rows name their conditions and operations by items: "name", "name$parameter" or "name(parameter)". "0" is none.

/// One guide.
struct WizardConfigData {
    int id = 0;
    int type = 0; // a WizardType
    std::vector<int> assistID;
    int preID = 0, nextID = 0;
    std::vector<int> commonTrigIDs; // trigger guides that become active with it
    std::vector<std::string> triggerID;
    std::vector<int> sceneTypeID;         // the kinds of map on which it may start; 0 for any
    std::vector<std::string> conditionID; // one of them has to hold at its start
    std::vector<std::string> preActions;
    int wizardID = 0; // of its steps
    std::vector<std::string> interruptCondition, interruptAction, exitActions;
    std::string desc;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("type", type);
        v("assistID", assistID, base::StoredArray());
        v("preID", preID);
        v("nextID", nextID);
        v("commonTrigIDs", commonTrigIDs, base::StoredArray());
        v("triggerID", triggerID, base::StoredArray());
        v("sceneTypeID", sceneTypeID, base::StoredArray());
        v("conditionID", conditionID, base::StoredArray());
        v("preActions", preActions, base::StoredArray());
        v("wizardID", wizardID);
        v("interruptCondition", interruptCondition, base::StoredArray());
        v("interruptAction", interruptAction, base::StoredArray());
        v("exitActions", exitActions, base::StoredArray());
        v("desc", desc);
    }
};

/// One step.
struct WizardContentConfigData {
    int id = 0;
    std::string preCondition; // whom it is for: "[职业]=2|[阵营]=1"
    std::vector<std::string> preActions;
    std::string trigCondition = "0"; // what its display waits for
    std::vector<std::string> wizard; // the display
    std::string finishCondition;
    std::vector<std::string> exitActions;
    float delayTime = 0; // seconds until it ends by itself; 0 for never

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("preCondition", preCondition);
        v("preActions", preActions, base::StoredArray());
        v("trigCondition", trigCondition);
        v("wizard", wizard, base::StoredArray());
        v("finishCondition", finishCondition);
        v("exitActions", exitActions, base::StoredArray());
        v("delayTime", delayTime);
    }
};

/// A type of condition or operation, and what items call it.
struct WizardTypeConfigData {
    int id = 0;
    std::string descName;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("descName", descName);
    }
};

/// The guides, and what they keep locked. The key of a lock is "panel_element", or a plain name.
class WizardConfig : public CLocalConfig<WizardConfig> {
public:
    base::OrderedMap<int, std::shared_ptr<WizardConfigData>> mWizard;
    std::unordered_map<int, std::vector<std::shared_ptr<WizardContentConfigData>>> mContent;
    std::unordered_map<int, std::shared_ptr<WizardTypeConfigData>> mCondition, mOperation;
    std::unordered_map<std::string, int> mConditionDescMaping, mOperationDescMaping;
    std::unordered_map<std::string, std::string> mParams; // the guide that opens a lock
    std::unordered_map<std::string, std::string> mType;   // how the lock shows
    std::unordered_map<std::string, std::vector<std::string>> mPanelTypeList;
    std::unordered_map<std::string, std::string> mRedDotList;
    std::unordered_map<int, std::string> mRedDotList2;

    void Load() override {}

    /// Null for an unknown id.
    std::shared_ptr<const WizardConfigData> GetWizard(int id) const;

    // Empty, and 0, for an unknown key.
    std::string_view GetValue(const std::string& key) const;
    int GetIntValue(const std::string& key) const;
    std::string_view GetTypeValue(const std::string& key) const;
    int GetTypeIntValue(const std::string& key) const;
    /// The elements of a panel that have a lock; null without any.
    const std::vector<std::string>* GetPanelKeyList(const std::string& panel_name) const;
    // The key of a red dot.
    std::optional<std::string> GetIDByRedDot(const std::string& reddot_name) const;
    std::optional<std::string> GetIDByRedDot(int reddot_name) const;

    // 0, with errors in the log that name the row's id, for an unknown name.
    int ChangeConDescNameToInt(const std::string& name, int id) const;
    int ChangeOpeDescNameToInt(const std::string& name, int id) const;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("mWizard", mWizard);
        v("mContent", mContent);
        v("mCondition", mCondition);
        v("mOperation", mOperation);
        v("mConditionDescMaping", mConditionDescMaping);
        v("mOperationDescMaping", mOperationDescMaping);
        v("mParams", mParams);
        v("mType", mType);
        v("mPanelTypeList", mPanelTypeList);
        v("mRedDotList", mRedDotList);
        v("mRedDotList2", mRedDotList2);
    }
};
