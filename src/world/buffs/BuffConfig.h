#pragma once

#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalMapConfig.h"

#define BUFFER_EFFECT_TYPES(X) X(Attack, 1) X(Defense, 2) X(Recovery, 3) X(Aid, 4)
BASE_ENUM(BufferEffectType, int, BUFFER_EFFECT_TYPES)

/// A buff: its kind, how it stacks, and its values.
struct BuffData {
    static constexpr int Controlling = 1; // of negativeEffectType

    int id = 0;
    std::string name, des;
    int type = 0; // of BuffLocalConfig
    int logicType = 0;
    int classType = 0; // a role has one buff of each class, that of the highest priority; 0 for no class
    int classPriority = 0;
    int elementType = 0;
    BufferEffectType effectType{};
    int negativeEffectType = 0;
    std::vector<float> reserveValueArry; // attributes or skills, by kind
    std::vector<float> valueArray;       // the life in seconds, endless unless above 0; then those of the kind

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("name", name);
        v("des", des);
        v("type", type);
        v("logicType", logicType);
        v("classType", classType);
        v("classPriority", classPriority);
        v("elementType", elementType);
        v("effectType", effectType);
        v("negativeEffectType", negativeEffectType);
        v("reserveValueArry", reserveValueArry, base::StoredArray());
        v("valueArray", valueArray, base::StoredArray());
    }
};

class BuffDataConfig : public LocalMapConfig<BuffDataConfig, BuffData> {};

/// A kind of buffs: the class that runs them, and what they look like.
struct BuffLocalData {
    int buffTypeID = 0;
    base::ClassName scriptType;
    bool isShow = false;
    int icon = 0;
    std::string description;
    std::vector<int> bindLoopEffect; // each with an entry in the next three
    std::vector<int> bindType;       // points of the body
    std::vector<Float3> bindPosOffset, bindAngleOffset;
    int buffEffect1 = 0; // the main effect
    int buffEffect2 = 0, buffEffect3 = 0;
    int buffRes1 = 0; // a material to lay over the body
    int buffRes2 = 0, buffRes3 = 0;
    float buffData1 = 0;                               // the point of the body where the main effect sits
    float buffData2 = 0, buffData3 = 0, buffData4 = 0; // its offset from there
    float buffData5 = 0;                               // a height or a radius, by kind

    template<class V>
    void Fields(V& v) {
        v("buffTypeID", buffTypeID);
        v("scriptType", scriptType);
        v("isShow", isShow);
        v("icon", icon);
        v("description", description);
        v("bindLoopEffect", bindLoopEffect, base::StoredArray());
        v("bindType", bindType, base::StoredArray());
        v("bindPosOffset", bindPosOffset, base::StoredArray());
        v("bindAngleOffset", bindAngleOffset, base::StoredArray());
        v("buffEffect1", buffEffect1);
        v("buffEffect2", buffEffect2);
        v("buffEffect3", buffEffect3);
        v("buffRes1", buffRes1, ResourceMark);
        v("buffRes2", buffRes2, ResourceMark);
        v("buffRes3", buffRes3, ResourceMark);
        v("buffData1", buffData1);
        v("buffData2", buffData2);
        v("buffData3", buffData3);
        v("buffData4", buffData4);
        v("buffData5", buffData5);
    }
};

class BuffLocalConfig : public LocalListConfig<BuffLocalConfig, BuffLocalData, &BuffLocalData::buffTypeID> {};
