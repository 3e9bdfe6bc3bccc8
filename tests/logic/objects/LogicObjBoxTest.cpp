/*
 * Checks the box that finds client objects by their object id, and players by GUID as well. An
 * object is made by NewClientObj, given its ids and registered; later it is unregistered and
 * handed back through DeleteClientObj, which lets the box use it again. Box and callers share
 * ownership, so an object's life depends on who still holds a pointer to it.
 */
#include "logic/objects/LogicObjBox.h"

#include "support/logic/ManualClock.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

struct LogicObjBoxTest : testing::Test {
    ManualClock clock;
    LogicObjBox box;

    std::shared_ptr<ClientObj> Add(OBJ_TYPE type, uint32_t obj_id, uint64_t guid = INVALID_ID) {
        auto obj = box.NewClientObj(type);
        // The ids are set before registering, since the box files the object under the ids it has
        // at that moment.
        obj->SetObjID(obj_id);
        if (obj->IsPlayer()) static_cast<ClientPlayer&>(*obj).SetCharGUID(guid);
        box.RegisterClientObj(obj);
        return obj;
    }
};

TEST_F(LogicObjBoxTest, FindsObjectsOfTheRightKind) {
    Add(OBJ_PLAYER, 1, 10);
    Add(OBJ_MONSTER, 2);
    Add(OBJ_SPECIAL_OBJ, 3);
    Add(OBJ_DISPLAY_BOX, 4);
    for (uint32_t id = 0; id < 6; ++id) {
        EXPECT_EQ(static_cast<bool>(box.GetClientObj(id)), id >= 1 && id <= 4);
        // The display box, id 4, is a ClientObj but no ClientLogicObj, hence the upper bound 3.
        EXPECT_EQ(static_cast<bool>(box.GetClientLogicObj(id)), id >= 1 && id <= 3);
        EXPECT_EQ(static_cast<bool>(box.GetClientPlayer(id)), id == 1);
        EXPECT_EQ(static_cast<bool>(box.GetClientMonster(id)), id == 2);
        EXPECT_EQ(static_cast<bool>(box.GetClientSpecialObj(id)), id == 3);
    }
    EXPECT_EQ(box.GetDisplayBoxMap().size(), 1u);
    EXPECT_EQ(box.GetClientPlayerByGUID(10)->GetObjID(), 1u);
    EXPECT_FALSE(box.GetClientPlayerByGUID(INVALID_ID));
    EXPECT_FALSE(box.GetClientObj(INVALID_ID));
    // The box can't make this kind and answers null, so Add must not be called with it.
    EXPECT_EQ(box.NewClientObj(OBJ_ROBOT_PLAYER), nullptr);
}

TEST_F(LogicObjBoxTest, NeverAnswersWithWhatAnObjectIsNot) {
    Add(OBJ_MONSTER, INVALID_ID);
    EXPECT_FALSE(box.GetClientObj(INVALID_ID));
    EXPECT_FALSE(box.GetClientMonster(INVALID_ID));
    const auto plain = std::make_shared<ClientObj>();
    plain->SetObjID(1);
    box.RegisterClientObj(plain);
    EXPECT_TRUE(box.GetClientObj(1));
    // The id is known, but the object's own type decides: a plain ClientObj is not passed off as a
    // ClientLogicObj.
    EXPECT_FALSE(box.GetClientLogicObj(1));
}

TEST_F(LogicObjBoxTest, AnIdKeepsItsFirstObject) {
    const auto first = Add(OBJ_PLAYER, 1, 10);
    const auto second = Add(OBJ_PLAYER, 1, 20);
    EXPECT_EQ(box.GetClientObj(1), first.get());
    EXPECT_FALSE(box.GetClientPlayerByGUID(20));
    // Both objects carry the id 1, so the box must compare the object and not just the id, or the
    // first would vanish.
    box.UnRegisterClientObj(*second);
    EXPECT_EQ(box.GetClientObj(1), first.get()) << "that one was never registered";

    static_cast<ClientPlayer&>(*first).SetCharGUID(30);
    // Registering the same object again renews its GUID entry: 30 takes the place of 10.
    box.RegisterClientObj(first);
    EXPECT_FALSE(box.GetClientPlayerByGUID(10));
    EXPECT_EQ(box.GetClientPlayerByGUID(30), static_cast<ClientPlayer*>(first.get()));
}

TEST_F(LogicObjBoxTest, UsesObjectsAgainOnceNobodyHoldsThem) {
    auto monster = Add(OBJ_MONSTER, 1);
    const ClientObj* address = monster.get();
    const base::Ref<ClientObj> seen = monster.get();
    box.UnRegisterClientObj(*monster);
    // The move leaves the test without a share. A remaining one keeps the box from using the
    // object again, as the copy in held shows below.
    box.DeleteClientObj(std::move(monster));
    EXPECT_FALSE(seen) << "references end with the object's stay";
    monster = box.NewClientObj(OBJ_MONSTER);
    EXPECT_EQ(monster.get(), address);
    EXPECT_FALSE(monster->IsValid());

    const auto held = monster;
    box.DeleteClientObj(std::move(monster));
    EXPECT_NE(box.NewClientObj(OBJ_MONSTER), held);
}

TEST_F(LogicObjBoxTest, DroppedObjectsLiveToTheNextBeat) {
    // A weak pointer, so that the box is the sole owner once this statement ends.
    const std::weak_ptr<ClientObj> obj = Add(OBJ_MONSTER, 1);
    box.CleanUp();
    EXPECT_FALSE(box.GetClientObj(1));
    EXPECT_FALSE(obj.expired()) << "a handler may be at work on it";
    // The beat sets the dropped objects free. They aren't kept for reuse as after DeleteClientObj,
    // or the pointer wouldn't expire.
    box.HeartBeat(TimeAPI::GetTick());
    EXPECT_TRUE(obj.expired());
}
