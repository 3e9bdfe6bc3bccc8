/*
 * Plays the lines of ChatStoryConfig as one dialogue and as any number of bubbles beside it. The
 * dialogue is a quest talk or a narrated one, depending on status, and its lines still to come are
 * in mNextIDs. ShowNextChatAfter waits, GoOn holds back while the screen is hidden, and
 * ShowNextChat shows the lines, each of which puts its followers into mNextIDs. When none is left,
 * CloseChatPanel ends a quest talk and tells those who wait for it. Bubbles have a timer each in
 * mTimerBubble and start their own followers.
 */
#include "world/story/ChatManager.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/objects/CleanupFunc.h"
#include "common/text/Convert.h"
#include "common/time/Timer.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/tables/LangConfig.h"
#include "script/host/UIEventManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleBody.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryManager.h"

using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

constexpr int None = -1;
constexpr std::size_t Jobs = 3;
constexpr EventDefine DialogueEvents[] = {EventDefine::Mission_Chat, EventDefine::Chat_TXT_Delay,
                                          EventDefine::Click_Screen_Chat};

bool SaysNothing(std::string_view text) { return text.empty() || text == "null"; }

// The index into texts and sounds that differ by job. It is 0 without a player, and also, after a
// log entry, for a job outside 0 to 2.
std::size_t PlayersJob(const char* complaint) {
    const Role* player = Client::CurrentRole();
    const std::size_t job = player ? player->JopType() : 0;
    if (job < Jobs) return job;
    Debug::Log(complaint, job);
    return 0;
}

Role* FindSpeaker(int staticID) {
    Role* role = Man::Roles() && staticID != None ? Man::Roles()->FindRoleByStaticID(staticID) : nullptr;
    // A role that has been released counts as not found, though the manager may still return it.
    return role && !role->IsReleased() ? role : nullptr;
}

bool IsOfLastMap() { return Man::Scene() && Man::Scene()->HasJustLeft(); }

/// The id of the line that a text event names first; 0 when it names none.
int LineOf(const base::VariantList& param, const char* handler) {
    if (param.empty()) return 0;
    if (param[0].IsInteger()) return param[0].ToInt32();
    Debug::LogError(handler, " 请检查消息配置是否有误，param[0]: ", param[0].Print(),
                    ", param[1]:", param.size() > 1 ? param[1].Print() : "");
    return 0;
}

} // namespace

int ChatManager::OnCreate() {
    // Deregisters first, so that a second call doesn't leave the event handlers registered twice.
    OnRelease();
    for (const EventDefine id : DialogueEvents) Man::Event().Register(id, {this, &ChatManager::OnHandleChatMsg});
    Man::Event().Register(EventDefine::Chatbubble_TXT_Delay, {this, &ChatManager::OnHandleChatBubbleMsg});
    Man::Message().Register(GlobleMSGType::SceneLoad, {this, &ChatManager::OnMessageSceneLoad});
    return 1;
}

void ChatManager::OnRelease() {
    for (const EventDefine id : DialogueEvents) Man::Event().Deregister(id, {this, &ChatManager::OnHandleChatMsg});
    Man::Event().Deregister(EventDefine::Chatbubble_TXT_Delay, {this, &ChatManager::OnHandleChatBubbleMsg});
}

void ChatManager::OnHandleChatMsg(EventDefine id, const base::VariantList& param) {
    if (IsOfLastMap()) return;
    // A tap names no line, so it has to be handled before the check of the id, which would drop
    // it.
    if (id == EventDefine::Click_Screen_Chat) return OnClickNextChat();
    const int line = LineOf(param, "OnHandleChatMsg");
    if (line <= 0) return;
    const bool isQuest = id == EventDefine::Mission_Chat;
    // The second parameter is the delay in seconds. Without it a quest talk starts at once and a
    // narrated one after 1 second.
    const float delay = param.size() > 1 ? Utility::Convert::Get<float>(param[1]) : isQuest ? 0 : 1;
    isQuest ? ShowRoleChatStory(line, delay, {}) : ShowChatStory(line, delay);
}

void ChatManager::OnHandleChatBubbleMsg(EventDefine, const base::VariantList& param) {
    const int line = param.size() == 2 && !IsOfLastMap() ? LineOf(param, "OnHandleChatBubbleMsg") : 0;
    if (line > 0) ShowChatBubbleStory(line, false);
}

void ChatManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    // Loading within the same map leaves dialogue and bubbles running.
    if (!static_cast<ArgsSceneLoad&>(args).LeavesMap()) return;
    for (const Bubble& bubble : std::exchange(mTimerBubble, {})) bubble.timer->Cleanup();
    StopDialogue();
    // Nobody has heard the rest of a talk, which therefore has no consequences.
    EndCall = {};
    // The panel is told to close only if a quest talk was open. With the id at 0, a later
    // CloseChatPanel has nothing to report either.
    if (std::exchange(m_CurrentID, 0) != 0) UIEventManager::Raise(UI_EVENT_QUEST_DIALOG_CLOSE);
}

void ChatManager::ShowChatStory(int msgID, float delayTime) {
    CloseChatPanel(); // a talk that was cut off would never end
    StartDialogue(EventDefine::Chat_TXT_Delay, msgID, delayTime);
}

void ChatManager::ShowRoleChatStory(int msgID, float delayTime, CallBack call) {
    // The id of the first line stands for the whole talk: it is what CloseChatPanel reports at the
    // end, whichever line came last.
    m_CurrentID = msgID;
    EndCall = std::move(call);
    StartDialogue(EventDefine::Mission_Chat, msgID, delayTime);
}

void ChatManager::StartDialogue(EventDefine mode, int msgID, float delayTime) {
    status = mode;
    // Started now, the dialogue belongs to the running story, and ShutDownStory may end it.
    isEarlier_ = false;
    mNextIDs = {msgID};
    ShowNextChatAfter(delayTime, 0);
}

void ChatManager::ShowNextChatAfter(float seconds, int shownID) {
    // There is one timer for the dialogue, so a new wait replaces the one before.
    CleanupFunc::Cleanup(mTimerStory);
    const auto goOn = [this, shownID] { GoOn(shownID); };
    // A talk goes on with a tap, but a guide that has stopped the time may wait for the end of a narrator's line.
    WizardManager* guide = IsQuestDialogue() || seconds == 0 ? nullptr : Man::Wizard();
    if (guide)
        mTimerStory = guide->Holds().Wait(seconds, base::Delegate<void()>::Guarded(this, goOn));
    else
        mTimerStory =
            Utils::DelayTimer::Create(seconds, Utils::Timer::OnTimer::Guarded(this, [goOn](Utils::Timer&) { goOn(); }));
}

void ChatManager::GoOn(int shownID) {
    constexpr float UntilNextLook = 0.1f;
    // Nobody sees a line behind the screen of a map that loads.
    if ((Man::Scene() && Man::Scene()->IsLoading()) || StoryManager::IsScreenCovered()) {
        // In real time, as a guide that waits for the line may have stopped the game's.
        const auto look = Utils::Timer::OnTimer::Guarded(this, [this, shownID](Utils::Timer&) { GoOn(shownID); });
        // Each look that finds the screen hidden sets up another one 0.1 seconds later, with the
        // same shownID, so the end of the line is reported once and only when the screen is back.
        mTimerStory = Utils::DelayTimer::Create(UntilNextLook, look, true, {}, true);
        return;
    }
    // 0 means that the dialogue is just starting and no line has ended yet.
    if (shownID != 0) WizardManager::Report(WizardConditionType::OnDialogueEnd, shownID);
    ShowNextChat();
}

bool ChatManager::ShowNextChat() {
    bool isShown = false;
    for (std::size_t i = 0; i < mNextIDs.size(); ++i) { // each line puts its own list in the place
        if (mNextIDs[i] == None) continue;
        ShowRoleChatMsg(mNextIDs[i]);
        isShown = true;
    }
    // An empty list, or one of nothing but -1, is the end of the talk. For a narrated one
    // CloseChatPanel does nothing.
    if (!isShown) CloseChatPanel();
    return isShown;
}

void ChatManager::OnClickNextChat() {
    // A line that runs by its own duration can't be tapped away.
    if (bAutoShow) return;
    CleanupFunc::Cleanup(mTimerStory);
    if (ShowNextChat()) CleanupFunc::Cleanup(mTimerStory); // the new line waits for the next tap
}

std::string ChatManager::TextOf(const ChatBubbleData& line) const {
    std::string text = Man::Localization().GetString(line.sChatTxt);
    // A text may have one variant for each job, divided by bars: of "a|b|c", job 1 gets "b". If
    // there are fewer variants than the job needs, that is logged and the first one is used.
    if (const auto parts = base::Split(text, "|"); parts.size() > 1) {
        const std::size_t job = PlayersJob("！！！！！！！！！！！！！！异常！剧情对白对应职业索引异常：");
        if (job >= parts.size())
            Debug::LogError("剧情对白配置异常，剧情内容对应职业个数不匹配，对白ID ： ", line.id, " , 内容：", text);
        text = std::string(parts[job < parts.size() ? job : 0]);
    }
    // A quest text stays without the name, which goes to the panel as a value of its own.
    if (IsQuestDialogue() || SaysNothing(line.TalkerName)) return text;
    const Role* player = line.TalkerName == "[PlayerSelf]" ? Client::CurrentRole() : nullptr;
    return "<color=#cc8851>" + (player ? player->NickName() : line.TalkerName) + "：</color>" + text;
}

void ChatManager::Speak(Role& role, const ChatBubbleData& line) {
    // "-1" in either column means that the line has no sound or no animation.
    if (line.nSound != "-1") PlayVoice(GetJobSoundID(line.nSound, line.id), role.Body().HeadPosition());
    if (line.sActionName != "-1") role.AI().PlayAnimation(line.sActionName, 0, 0, 0, false);
}

void ChatManager::ShowRoleChatMsg(int msgID) {
    // Cleared before the lookup, so that an unknown id leaves no followers and the dialogue can
    // end at the next step.
    mNextIDs.clear();
    const auto line = ChatStoryConfig::Instance().GetData(msgID);
    if (!line) return;
    const bool isQuest = IsQuestDialogue();
    const std::string text = TextOf(*line);
    const std::vector<int> roles = GetListFromStr(line->sRoleStaticIDs, true);
    const bool hasPanel = isQuest && !roles.empty() && roles[0] != None;
    // The line goes on by itself only if it has a duration and no panel that waits for a tap.
    bAutoShow = line->fDuration > 0 && !hasPanel;
    // A quest line gives an empty list here, so its roles neither speak nor move. On a server map
    // roles aren't looked up, and the voice comes from the head of the main character's avatar.
    for (const int staticID : isQuest ? std::span<const int>() : roles) {
        if (!Client::IsServerMap()) {
            if (Role* role = FindSpeaker(staticID)) Speak(*role, *line);
        } else if (const auto& player = Client::MainCharacter(); player && player->GetAvatar()) {
            PlayVoice(GetJobSoundID(line->nSound, msgID), player->GetAvatar()->HeadPosition());
        }
    }
    // The scripts hear of the line last: they may answer with a tap.
    mNextIDs = GetListFromStr(line->sNextIDs, false);
    CleanupFunc::Cleanup(mTimerStory);
    // A narrated line always gets a timer, even without followers, since GoOn has to report its
    // end. A quest line without a delay gets none and waits for the tap.
    if (const float delay = GetNextChatDelayTime(*line); !isQuest || delay > 0) ShowNextChatAfter(delay, msgID);
    if (hasPanel) {
        base::Vec3 ang; // which few lines have
        if (!SaysNothing(line->ang))
            base::Guard("angles of a dialogue", [&] { ang = Utility::Convert::GetVector3(line->ang); });
        UIEventManager::Raise(UI_EVENT_QUEST_DIALOG_OPEN, text, roles[0], line->TalkerName, line->bClickTimer,
                              line->sacal, line->offsetX, line->offsetY, ang.x, ang.y, ang.z, line->autoTime, msgID);
    } else if (!isQuest && line->sChatTxt != None) {
        UIEventManager::Raise(UI_EVENT_STORY_DIALOG_OPEN, text, line->fDuration);
    }
}

void ChatManager::CloseChatPanel() {
    // Only a quest talk has an end that others wait for.
    if (!IsQuestDialogue()) return;
    // It is closed before anybody hears of it, who may start the next one.
    StopDialogue();
    // Callback and id are taken out before anyone is told, because a listener that starts a new
    // talk writes to the same members. Without an id no talk was open, and the callback is
    // dropped.
    const CallBack call = std::exchange(EndCall, {});
    const int id = std::exchange(m_CurrentID, 0);
    if (id == 0) return;
    WizardManager::Report(WizardConditionType::OnDialogueEnd, id);
    if (MissionManager* missions = Man::Mission()) missions->OnNpcDialogueFinish(id);
    call();
}

void ChatManager::StopDialogue() {
    // No longer a quest talk, so a CloseChatPanel from one of the listeners returns at once.
    status = EventDefine::Chat_TXT_Delay;
    mNextIDs.clear();
    CleanupFunc::Cleanup(mTimerStory);
}

// What is already running is marked as older than the story, so that ShutDownStory leaves it
// alone.
void ChatManager::OnStoryStart() {
    isEarlier_ = true;
    for (Bubble& bubble : mTimerBubble) bubble.isOfStory = false;
}

void ChatManager::ShutDownStory() {
    std::erase_if(mTimerBubble, [](const Bubble& bubble) {
        // The timer has to be cleaned up along with its entry, or it would stay on its own.
        if (bubble.isOfStory) bubble.timer->Cleanup();
        return bubble.isOfStory;
    });
    // A quest talk is closed with all its consequences, while a narrated one just stops.
    if (!isEarlier_) IsQuestDialogue() ? CloseChatPanel() : StopDialogue();
}

void ChatManager::ShowChatBubbleStory(int msgID, bool bPhoneCall, bool isOfStory) {
    const auto line = ChatStoryConfig::Instance().GetData(msgID);
    if (!line) return;
    const std::vector<int> roles = GetListFromStr(line->sRoleStaticIDs, true);
    // A list that is empty or just -1 means a line without a speaker, which still runs its time
    // and goes on to its followers.
    const bool isNobody = roles.empty() || roles == std::vector{None};
    for (const int staticID : roles) {
        if (staticID == None) continue;
        Debug::LogWarning("roles：", staticID);
        if (Role* role = FindSpeaker(staticID))
            Speak(*role, *line); // the plates of roles have no bubble that could show the text
        else
            Debug::LogWarning("ShowChatBubbleStory 角色静态ID错误：", staticID);
    }
    // A -1 after real roles ends the chain: with "12,-1" role 12 speaks, but neither followers nor
    // message come. "-1" alone passes, because isNobody is true.
    if (!isNobody && roles.back() == None) return;
    const auto goOn = [this, line, isCall = bPhoneCall && !isNobody](Utils::Timer& timer) {
        // Each bubble finds its entry by the address of its timer. If there is none, the bubble
        // was removed in the meantime and must not go on.
        const auto own = std::ranges::find(mTimerBubble, &timer, [](const Bubble& kept) { return kept.timer.get(); });
        if (own == mTimerBubble.end()) return;
        // Read now and not captured at the start, since OnStoryStart may have changed it
        // meanwhile. It is copied before the entry is erased, and the entry goes before the
        // followers are added, as adding to the vector could invalidate the iterator.
        const bool isStillOfStory = own->isOfStory;
        mTimerBubble.erase(own);
        for (const int next : GetListFromStr(line->sNextIDs, false)) ShowChatBubbleStory(next, isCall, isStillOfStory);
        // Sent after the followers have started. "null" in any case counts as no message.
        if (!SaysNothing(base::ToLower(line->message))) Man::Event().Send(line->message);
    };
    mTimerBubble.push_back(
        {Utils::DelayTimer::Create(GetNextChatDelayTime(*line), Utils::Timer::OnTimer::Guarded(this, goOn)),
         isOfStory});
}

void ChatManager::PlayVoice(int id, base::Vec3 position) {
    if (MediaManager* media = Man::Media()) media->PlaySimpleSound(SOUND_TYPE::FX, position, id, 1);
}

// Keeps one entry for each part: what is no number becomes -1, and with bRole a 0 becomes the
// player's static id. "0,15,x" gives the player's id, 15 and -1. Without a player the 0 stays.
std::vector<int> ChatManager::GetListFromStr(std::string_view str, bool bRole) {
    std::vector<int> ids;
    if (str.empty()) return ids;
    const Role* player = bRole ? Client::CurrentRole() : nullptr;
    for (const auto& part : base::Split(str, ",")) {
        const int id = base::ParseInt32(part).value_or(None);
        ids.push_back(id == 0 && player ? player->StaticID() : id);
    }
    return ids;
}

// A line has one sound for everybody or one for each of the three jobs: of "31,32,33", job 2 gets
// 33. Another number of sounds is logged and gives 0.
int ChatManager::GetJobSoundID(std::string_view sSound, int msgID) {
    const std::vector<int> sounds = GetListFromStr(sSound, false);
    if (sounds.size() == 1) return sounds[0];
    if (sounds.size() == Jobs)
        return sounds[PlayersJob("！！！！！！！！！！！！！！异常！剧情声音对应职业索引异常：")];
    Debug::LogError("剧情声音配置异常，声音个数对应职业个数不匹配，对白ID ： ", msgID, " , 声音：", sSound);
    return 0;
}

float ChatManager::GetNextChatDelayTime(const ChatBubbleData& line) {
    // -1, or the same time as the duration, means 0.1 seconds after the line's end: a duration of
    // 3 gives 3.1, whereas an fNextIDTime of 5 is taken as it is. If both are -1 the sum is -0.9,
    // which becomes 0, and a quest line then waits for a tap.
    const bool followsDuration = line.fNextIDTime == -1 || line.fNextIDTime == line.fDuration;
    return std::max(followsDuration ? line.fDuration + 0.1f : line.fNextIDTime, 0.0f);
}

std::string ChatManager::ParseSpecialParam(std::string_view text) {
    const Role* player = Client::CurrentRole();
    // Without a player the placeholder stays in the text.
    return player ? base::Replace(text, "{#nickname}", player->NickName()) : std::string(text);
}
