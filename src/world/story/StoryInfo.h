#pragma once

#include "base/Enums.h"
#include "media/sound/MediaManager.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalTable.h"

// The language keeps the plain word for the first of these to itself.
#define STORY_STATE_TYPES(X)                                                                                           \
    X(NULL_, 0)                                                                                                        \
    X(GLOBAL, 1) X(INIT, 2) X(CAMERA, 3) X(ROLE, 4) X(EFFECT, 5) X(SOUND, 6) X(ANIMATION, 7) X(DIALOGUE, 8)            \
        X(SCRIPT, 9) X(MESSAGE, 10) X(ACTIVE, 11) X(END, 12)
BASE_ENUM(StoryStateType, int, STORY_STATE_TYPES)
#define STORY_CAMERA_TYPES(X)                                                                                          \
    X(MOVE, 0) X(SWITCH, 1) X(FILTER, 2) X(SHAKE, 3) X(BACK_WHITE, 4) X(BACK_EDGE, 5) X(FOLLOW, 6) X(NOMAL, 7) X(DOF, 8)
BASE_ENUM(CameraType, int, STORY_CAMERA_TYPES)
#define STORY_ROLE_CTRL_TYPES(X)                                                                                       \
    X(CREATE, 0) X(DELETE, 1) X(MOVE, 2) X(ANIMATION, 3) X(SKILL, 4) X(ROTATION, 5) X(BUFF, 6) X(DISAPPEAR, 7)
BASE_ENUM(RoleCtrlType, int, STORY_ROLE_CTRL_TYPES)
#define STORY_EFFECT_TYPES(X) X(CREATE, 0) X(DELETE, 1)
BASE_ENUM(EffectType, int, STORY_EFFECT_TYPES)
#define STORY_DIALOGUE_TYPES(X) X(BUBBLE, 0) X(NARRATOR, 1) X(TALK, 2)
BASE_ENUM(DialogueType, int, STORY_DIALOGUE_TYPES)

/// One step of a story. Its kind says which of the parameters count, and what they mean.
class StoryInfo {
public:
    StoryInfo();

    std::string guid;
    int id = 0;
    StoryStateType storyType = StoryStateType::NULL_;
    float storyTime = 1; // until the next step
    float totalTime = 0; // from the start of its story, for the tools
    int nextStoryID = 0; // an id without a row ends the story
    int jumpStoryID = 0; // of a GLOBAL row: what is played in its place when it is skipped
    bool isShow = true;
    bool isJump = true;   // of a GLOBAL row: it may be skipped
    bool isEnter = false; // it happens also when it is skipped
    std::string strData;  // the parameters as SaveData has written them

    int int_0 = 0, int_1 = 1, int_2 = 0, int_3 = 0;
    bool bool_value = true;
    float float_value = 1;
    std::string string_value = "idle";
    CameraType cameraType = CameraType::SWITCH;
    Float3 vPos, vRot;
    Float3 color{3 / 255.0f, 10 / 255.0f, 13 / 255.0f};
    Float2 fadeAphla;
    DialogueType dialogueType = DialogueType::NARRATOR;
    EffectType effectType = EffectType::CREATE;
    RoleCtrlType roleCtrlType = RoleCtrlType::CREATE;
    SOUND_TYPE soundType = SOUND_TYPE::MUSIC;
    std::vector<std::string> messages;

    // The text form, for the tools. Columns that are missing at the end leave their values as they are.
    /// Id, kind, time, next id, perhaps `isEnter`, and the parameters between "|".
    void ReadData(std::span<const std::string> data);
    void ReadData(StoryStateType type, std::span<const std::string> arrayList);
    void SaveData();
    void SetTotalTime(std::span<const std::shared_ptr<StoryInfo>> rows);

    template<class V>
    void Fields(V& v) {
        v("guid", guid);
        v("id", id);
        v("storyType", storyType);
        v("storyTime", storyTime);
        v("totalTime", totalTime);
        v("nextStoryID", nextStoryID);
        v("jumpStoryID", jumpStoryID);
        v("isShow", isShow);
        v("isJump", isJump);
        v("isEnter", isEnter);
        v("strData", strData);
        v("int_0", int_0);
        v("int_1", int_1);
        v("int_2", int_2);
        v("int_3", int_3);
        v("bool_value", bool_value);
        v("float_value", float_value);
        v("string_value", string_value);
        v("cameraType", cameraType);
        v("vPos", vPos);
        v("vRot", vRot);
        v("color", color);
        v("fadeAphla", fadeAphla);
        v("dialogueType", dialogueType);
        v("effectType", effectType);
        v("roleCtrlType", roleCtrlType);
        v("soundType", soundType);
        v("messages", messages);
    }

private:
    /// Hands the parameters of a kind to a reader or a writer, in the order of their columns.
    template<class Columns>
    void Parameters(StoryStateType type, Columns& columns);
};

class StoryConfig : public CLocalConfig<StoryConfig> {
public:
    std::vector<std::shared_ptr<StoryInfo>> StoryIdList; // the steps of all stories
    std::vector<int> StoryList;                          // the stories that the scripts offer

    /// Null for an unknown id; of several the last.
    std::shared_ptr<const StoryInfo> GetStoryInfo(int ID) const;
    base::VariantList GetDataObject(int id) const override;
    static std::string GetPath();
    void Load() override {}
    void Init() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("StoryIdList", StoryIdList);
        v("StoryList", StoryList);
    }

private:
    std::unordered_map<int, std::shared_ptr<StoryInfo>> byID_;
};
