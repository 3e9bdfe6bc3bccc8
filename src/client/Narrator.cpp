/*
 * Turns log entries and the state of the client into lines of text for a given callback. Entries
 * arrive through a log sink for as long as the narrator lives; the rest is polled by `Look`, whose
 * steps keep what they saw in members for the next call. `LookAtWorld` finds out whether the
 * player is in a scene, and the steps after it depend on that.
 */
#include "client/Narrator.h"

#include "app/boot/GameManager.h"
#include "base/Format.h"
#include "base/Text.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"

using ClientLogic::POS;

namespace {

constexpr std::string_view ScreenMark = "[screen] ";

std::string Place(const POS& pos) { return base::Format("({0:0}, {1:0})", pos.X, pos.Z); }

} // namespace

Narrator::Narrator(Teller tell)
    : tell_(std::move(tell)), sink_(base::Log::AddSink([this](const base::LogEntry& entry) { Hear(entry); })) {}

// The sink's callback holds `this`, so it must not outlive the narrator.
Narrator::~Narrator() { base::Log::RemoveSink(sink_); }

void Narrator::Hear(const base::LogEntry& entry) {
    // The mark may stand anywhere in the entry; what comes before it is dropped along with it.
    const std::size_t mark = entry.text.find(ScreenMark);
    if (mark != std::string::npos)
        tell_(entry.text.substr(mark + ScreenMark.size()));
    else if (entry.type == base::LogType::Warning && entry.text.find(" damaged") != std::string::npos)
        tell_(entry.text); // what the client found in its private storage, and does without
}

void Narrator::Look() {
    LookAtLoading();
    LookAtUpdate();
    // The two looks above need only the panels and can tell something earlier; what follows reads
    // the game's player and objects.
    if (!GameManager::initialize) return;
    LookAtWorld();
    // LookAtWorld has just set this flag, so it has to run first.
    if (!isInScene_) return ForgetFight();
    LookAtPlay();
    LookAtPing();
}

void Narrator::LookAtLoading() {
    PanelManager* panels = PanelManager::Current();
    const auto* loading = panels ? dynamic_cast<LoadingPanel*>(panels->GetPanel("LoadingPanel")) : nullptr;
    if (!loading || !loading->IsShow() || loading->Tips().empty()) return;
    const std::string& tips = loading->Tips();
    // Cuts off a figure at the end: "Loading... 45%" leaves "Loading" here and gives "45%" as the
    // figure below. A text of digits alone leaves no words, since npos + 1 is 0.
    const std::string_view words = std::string_view(tips).substr(0, tips.find_last_not_of("0123456789.% ") + 1);
    // What takes long shows its progress every second.
    if (words == tips_ && (tips.size() == words.size() || engine::Time::Real() - toldTips_ < 1)) return;
    tips_ = words;
    toldTips_ = engine::Time::Real();
    // The panel's texts needn't leave room for the figure.
    const std::string_view figure = base::TrimChars(std::string_view(tips).substr(words.size()), " .");
    tell_(figure.empty() ? tips_ : base::Format("{0} {1}", tips_, figure));
}

void Narrator::LookAtUpdate() {
    PanelManager* panels = PanelManager::Current();
    auto* update = panels ? dynamic_cast<UpdatePanel*>(panels->GetPanel("UpdatePanel")) : nullptr;
    // Also null when there is no panel manager yet, no such panel, or one that isn't rendered.
    const engine::Text* text = update && update->isRender ? update->GetText("/UpdatePanel/Panel/ContentText") : nullptr;
    if (std::exchange(isUpdateShown_, text != nullptr) != isUpdateShown_ && text)
        tell_("Update: " + text->GetText() + " (waiting for the player)");
}

void Narrator::LookAtWorld() {
    const ClientLogic::ClientMainPlayer& player = ClientLogic::LogicPlayer();
    if (std::exchange(isConnected_, player.GetIsConnected()) != isConnected_)
        tell_(isConnected_ ? "Connected to the game server" : "The connection to the game server has ended");
    Note("map", player.GetIsEnterScene() ? base::Format("Entering map {0}", player.GetMapID()) : "");
    if (std::exchange(isInScene_, player.GetIsEnterSceneComplete()) != isInScene_) {
        tell_(isInScene_ ? player.GetName() + " is in the world, at " + Place(player.GetPos()) : "Left the world");
        // Without this, the next sweep would tell of each object of the old scene that it is gone.
        objects_.clear();
    }
    if (!isInScene_) return;

    // Every known object counts as missing until LookAt finds it again; what is still unmarked
    // after the walk is told as gone and forgotten. Should it come back later, it appears as a new
    // one.
    for (auto& [id, seen] : objects_) seen.isHere = false;
    for (const auto& [id, object] : ClientLogic::LogicObjects().GetObjMap())
        if (!object->IsMainPlayer()) LookAt(*object);
    std::erase_if(objects_, [this](const auto& entry) {
        if (!entry.second.isHere) tell_(entry.second.name + " is gone");
        return !entry.second.isHere;
    });
}

void Narrator::LookAt(const ClientLogic::ClientObj& object) {
    const auto [entry, isNew] = objects_.try_emplace(object.GetObjID());
    Seen& seen = entry->second;
    seen.isHere = true;
    if (isNew) {
        // The name is kept because the object itself is no longer in the map when its going is
        // told.
        seen.name = (object.IsPlayer() ? "Player " : "") + object.GetName();
        tell_(seen.name + " appears at " + Place(object.GetPos()));
    } else if (object.IsMoving() && object.GetMovingInfo().DestPos.DistIsFar(object.GetPos(), 0.5f) &&
               !std::exchange(seen.hasWalked, true)) {
        tell_(seen.name + " walks to " + Place(object.GetMovingInfo().DestPos));
    }
    LookAtHealth(object);
}

void Narrator::LookAtPing() {
    // The result is told only while the count stands at exactly 2; if it goes from 1 to 3 between
    // two looks, nothing is told.
    const auto& sent = ClientLogic::PacketPool::GetSingleton().GetPacketCountInfo().GetItem(
        ClientLogic::MessageId<ClientLogic::PDPing>);
    // By the time of the second ping the first has been answered.
    if (std::exchange(pings_, sent.SendTimes) == pings_ || pings_ != 2) return;
    tell_(base::Format("Ping: {0} ms", ClientLogic::LogicModule<ClientLogic::BaseLogic>().GetLastPingResult()));
}
