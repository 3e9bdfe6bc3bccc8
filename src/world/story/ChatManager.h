#pragma once

#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"
#include "common/objects/CallBack.h"

class MSGArgs;
class Role;
struct ChatBubbleData;
namespace Utils {
class DelayTimer;
class Timer;
} // namespace Utils

/// Shows the scripted lines of stories and quests, which has nothing to do with the players' chat: one dialogue at a
/// time, told by a narrator or spoken with an NPC, and beside it bubbles and calls.
class ChatManager : public LogicObject {
public:
    int OnCreate() override;
    void OnRelease() override;

    // Each takes the place of the dialogue before.
    void ShowChatStory(int msgID, float delayTime);
    /// With an NPC. Calls back when it is closed.
    void ShowRoleChatStory(int msgID, float delayTime, CallBack call);
    /// The player's tap.
    void OnClickNextChat();
    /// Ends a dialogue with an NPC.
    void CloseChatPanel();

    /// Over the heads of those who speak; a call is only heard. Those of a story end when it is skipped.
    void ShowChatBubbleStory(int msgID, bool bPhoneCall, bool isOfStory = false);
    void ShowPhoneCallStory(int msgID, bool isOfStory = false) { ShowChatBubbleStory(msgID, true, isOfStory); }

    /// Whatever is being said is none of its lines.
    void OnStoryStart();
    /// Ends its lines, and the dialogue that has begun since then.
    void ShutDownStory();

    static void PlayVoice(int id, base::Vec3 position);
    /// What is no number counts as -1. Among roles 0 stands for the player's.
    static std::vector<int> GetListFromStr(std::string_view str, bool bRole);
    static int GetJobSoundID(std::string_view sSound, int msgID);
    static float GetNextChatDelayTime(const ChatBubbleData& line);
    /// Puts in the player's name.
    static std::string ParseSpecialParam(std::string_view text);

private:
    void OnHandleChatMsg(EventDefine id, const base::VariantList& param);
    void OnHandleChatBubbleMsg(EventDefine id, const base::VariantList& param);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);

    void StartDialogue(EventDefine mode, int msgID, float delayTime);
    /// The line that is over then; 0 for none.
    void ShowNextChatAfter(float seconds, int shownID);
    void GoOn(int shownID);
    /// False when there was none, and the dialogue is over.
    bool ShowNextChat();
    void ShowRoleChatMsg(int msgID);
    std::string TextOf(const ChatBubbleData& line) const;
    static void Speak(Role& role, const ChatBubbleData& line);
    bool IsQuestDialogue() const { return status == EventDefine::Mission_Chat; }
    /// Without a word to anybody.
    void StopDialogue();

    struct Bubble {
        std::shared_ptr<Utils::DelayTimer> timer;
        bool isOfStory;
    };

    EventDefine status = EventDefine::Chat_TXT_Delay; // by the event that starts its kind
    bool bAutoShow = false;                           // the line goes on by itself
    bool isEarlier_ = false;                          // the dialogue has begun before the last story
    std::vector<int> mNextIDs;
    int m_CurrentID = 0; // the first line of the dialogue with an NPC
    CallBack EndCall;
    std::shared_ptr<Utils::Timer> mTimerStory;
    std::vector<Bubble> mTimerBubble; // a line may be followed by several
};
