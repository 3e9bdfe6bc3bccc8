#pragma once

#include "logic/records/player/Positions.h"

namespace ClientLogic {

// Walks, paths and placements. The client asks for a walk, the server tells of every object's.

/// 567: the main player wants to walk along a path.
class PDMoveTo : public Message<PDMoveTo> {
public:
    uint32_t ObjID = INVALID_ID;
    CustomArray<POS, 16> NodeList;
    uint8_t MoveType = 1;
    float ReachArg = 0;
    POS SrcPos; // where the walk starts
    uint32_t TrackObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("NodeList", NodeList);
        v("MoveType", MoveType);
        v("ReachArg", ReachArg);
        v("SrcPos", SrcPos);
        v("TrackObjID", TrackObjID);
    }
};

/// 568: an object starts to move, or goes on.
class PDMoveToResult : public Message<PDMoveToResult> {
public:
    uint32_t ObjID = INVALID_ID;
    POS OwnerPos; // where it is now
    POS TargetPos;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("OwnerPos", OwnerPos);
        v("TargetPos", TargetPos);
    }
};

/// 569: a refused move.
class PDMoveToError : public Message<PDMoveToError> {
public:
    int32_t ErrorCode = 0;
    uint32_t ObjID = INVALID_ID;
    POS TargetPos;

    template<class V>
    void Fields(V& v) {
        v("ErrorCode", ErrorCode);
        v("ObjID", ObjID);
        v("TargetPos", TargetPos);
    }
};

/// 570: where a moving object is, or where it has stopped.
class PDMoveUpdatePos : public Message<PDMoveUpdatePos> {
public:
    uint32_t ObjID = INVALID_ID;
    POS CurPos;
    POS DestPos;
    uint8_t EndFlag = 0;          // 1: it has stopped
    uint8_t EndType = INVALID_ID; // how

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("CurPos", CurPos);
        v("DestPos", DestPos);
        v("EndFlag", EndFlag);
        v("EndType", EndType);
    }
};

/// 571: where the main player's walk has ended.
class PDMoveEnd : public Message<PDMoveEnd> {
public:
    POS LocalPos;

    template<class V>
    void Fields(V& v) {
        v("LocalPos", LocalPos);
    }
};

/// 572
class PDUpdateSpeed : public Message<PDUpdateSpeed> {
public:
    uint16_t Speed = 0;
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Speed", Speed);
        v("ObjID", ObjID);
    }
};

/// 573
class PDSetDir : public Message<PDSetDir> {
public:
    float Dir = 0;

    template<class V>
    void Fields(V& v) {
        v("Dir", Dir);
    }
};

/// 574
class PDSetDirResult : public Message<PDSetDirResult> {
public:
    uint32_t ObjID = INVALID_ID;
    float Dir = 0;

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Dir", Dir);
    }
};

/// 581
class PDFindPath : public Message<PDFindPath> {
public:
    POS BeginPos;
    POS EndPos;

    template<class V>
    void Fields(V& v) {
        v("BeginPos", BeginPos);
        v("EndPos", EndPos);
    }
};

/// 582
class PDFindPathResult : public Message<PDFindPathResult> {
public:
    CustomArray<POS, 16> NodeList;
    POS BeginPos;
    POS EndPos;

    template<class V>
    void Fields(V& v) {
        v("NodeList", NodeList);
        v("BeginPos", BeginPos);
        v("EndPos", EndPos);
    }
};

/// 583: an object is set down somewhere.
class PDGotoPos : public Message<PDGotoPos> {
public:
    uint32_t ObjID = INVALID_ID;
    POS Pos;
    float Dir = 0;
    uint16_t GotoType = INVALID_ID; // 65534: in silence; 65533: the end of the main player's transmission

    template<class V>
    void Fields(V& v) {
        v("ObjID", ObjID);
        v("Pos", Pos);
        v("Dir", Dir);
        v("GotoType", GotoType);
    }
};

} // namespace ClientLogic
