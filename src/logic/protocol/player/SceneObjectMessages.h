#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/ObjectMessages.h"

namespace ClientLogic {

// What happens to objects after they came into view: levels, camps and effects; special objects, which can be touched,
// gathered from or run into; and the doors of the scene.

/// 616
class PDObjLevelUp : public Message<PDObjLevelUp> {
public:
    uint32_t ObjID = INVALID_ID;
    uint16_t NewLevel = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("NewLevel", NewLevel);
    }
};

/// 672: the new look of a special object.
class PDSpecialObjBaseInfo : public Message<PDSpecialObjBaseInfo> {
public:
    uint32_t ObjID = INVALID_ID;
    int32_t ModelID = INVALID_ID;
    uint8_t Status = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("ModelID", ModelID);
        v("Status", Status);
    }
};

/// 674
class PDForceFieldTrigger : public Message<PDForceFieldTrigger> {
public:
    POS Pos;
    int32_t TemplateID = 0;

    template<class V>
    void Fields(V& v) {
        v("Pos", Pos);
        v("TemplateID", TemplateID, base::ResetTo(INVALID_ID));
    }
};

/// A request about one object.
class ObjectRequest : public Message<ObjectRequest> {
public:
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
    }
};
class PDTouchObj : public ObjectRequest {};       // 675: the player gathered from a special object
class PDReqObjBaseInfo : public ObjectRequest {}; // 720: asks for its camp and effects
class PDReqCampUpdate : public ObjectRequest {};  // 722

/// 676
class PDTouchObjResult : public Message<PDTouchObjResult> {
public:
    uint32_t ObjID = 0;
    uint32_t TouchTime = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID, base::ResetTo(INVALID_ID));
        v("TouchTime", TouchTime, base::ResetTo(INVALID_ID));
    }
};

/// 677: a player or monster ran into a special object.
class PDCollideObj : public Message<PDCollideObj> {
public:
    uint32_t ObjID = INVALID_ID;
    uint32_t SpecialObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("SpecialObjID", SpecialObjID);
    }
};

/// 718: a door closes or opens.
class PDUpdateObstacle : public Message<PDUpdateObstacle> {
public:
    bool IsObstacle = false;
    int32_t DoorID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("IsObstacle", IsObstacle);
        v("DoorID", DoorID);
    }
};

/// 719: all doors of the scene, and whether each blocks the way.
class PDOpenDynamicObstacles : public Message<PDOpenDynamicObstacles> {
public:
    CustomArrayValue<int32_t, 64> OpenObstacles;
    CustomBitArray<64> ObstaclesFlag;

    template<class V>
    void Fields(V& v) {
        v("OpenObstacles", OpenObstacles);
        v("ObstaclesFlag", ObstaclesFlag);
    }
};

/// 721
class PDReqObjBaseInfoResult : public Message<PDReqObjBaseInfoResult> {
public:
    uint32_t ObjID = INVALID_ID;
    int32_t CampRelation = 0;
    uint16_t CampID = INVALID_ID;
    EFFECT_ID_LIST EffectIDList;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("CampRelation", CampRelation);
        v("CampID", CampID);
        v("EffectIDList", EffectIDList.EffectIDList);
    }
};

/// 723
class PDCampUpdateResult : public Message<PDCampUpdateResult> {
public:
    uint32_t ObjID = INVALID_ID;
    int32_t CampRelation = 0;
    uint16_t CampID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("CampRelation", CampRelation);
        v("CampID", CampID);
    }
};

class PDCampSettlement : public PDCommonCmd {}; // 724

} // namespace ClientLogic
