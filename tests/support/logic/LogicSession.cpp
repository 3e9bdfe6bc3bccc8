/*
 * Plays the server's side to the client, one beat at a time. Tell queues a message and steps, so
 * its notifications are the answer. Login and EnterScene are chains of Tell whose order matters,
 * since each message is handled before the next one is sent.
 */
#include "support/logic/LogicSession.h"

#include "logic/protocol/player/CommandMessages.h"

using namespace ClientLogic;

PDNewPlayer NewPlayer(uint64_t char_guid, uint32_t obj_id) {
    PDNewPlayer player;
    player.CharGUID = char_guid;
    player.CharName.SetString("Player" + std::to_string(char_guid));
    player.BaseInfo.ObjID = player.ModelInfo.ObjID = obj_id;
    for (int bit = 0; bit < player.BaseInfo.UpdateFlag.GetMaxNum(); ++bit) player.BaseInfo.UpdateFlag.Set(bit, true);
    for (int bit = 0; bit < player.ModelInfo.UpdateFlag.GetMaxNum(); ++bit) player.ModelInfo.UpdateFlag.Set(bit, true);
    return player;
}

PDNewMonster NewMonster(int32_t template_id, uint32_t obj_id, uint8_t type) {
    PDNewMonster monster;
    for (const int bit : {0, 9}) monster.BaseInfo.UpdateFlag.Set(bit, true);
    monster.BaseInfo.ObjID = obj_id;
    monster.BaseInfo.TemplateID = template_id;
    monster.MonsterType = type;
    return monster;
}

// The clock moves first, so the beat already sees the new time. Step(0) beats without any time
// passing.
std::string LogicSession::Step(int milliseconds) {
    clock.Advance(milliseconds);
    Client().HeartBeat();
    return graphics.Take();
}

std::string LogicSession::Tell(uint16_t id, const IPacket& message) {
    server.Send(id, message);
    return Step();
}

// Flushes first, so that requests still waiting in the client are in the answer, too.
std::string LogicSession::Sent() {
    Client().GetNetHandler().Flush();
    return server.Received();
}

void LogicSession::Login() {
    Start();
    Step();
    Tell(PDClientRegisterResult());
    PDAccountLoginResult login;
    login.Result = 0;
    login.Account.SetString("account");
    login.NowServerTime = 1'700'000'000;
    login.UTCOffset = 0;
    Tell(login);
    PDGetCharListResult list;
    CharModel character;
    character.CharGUID = PlayerGUID;
    list.Data.Add(character);
    Tell(list);
    Sent();
}

// Each Tell takes its notifications from the recorder, so after the last Sent neither these nor
// the messages of the entry are left.
void LogicSession::EnterScene() {
    Login();
    Get<BaseLogic>().CharLogin_Request(PlayerGUID);
    PDCharLoginResult login;
    login.Result = 0;
    Tell(login);
    PDEnterSceneNotify scene;
    scene.SceneID = 1;
    scene.SceneKey.MapID = 1;
    Tell(scene);
    Tell(NewPlayer(PlayerGUID, PlayerObjID));
    Tell(PDEnterSceneComplete());
    Sent();
}
