#pragma once

#include "base/Enums.h"
#include "sample/player/Fighter.h"

#include <deque>
#include <string>

namespace sample {

#define SAMPLE_STATIONS(X)                                                                                             \
    X(Login, 0)                                                                                                        \
    X(Character, 1)                                                                                                    \
    X(Guide, 2)                                                                                                        \
    X(Joystick, 3) X(TakeQuest, 4) X(FightBySkill, 5) X(FightByItself, 6) X(HandIn, 7) X(PutOn, 8) X(Chat, 9)          \
        X(Setting, 10) X(Door, 11) X(Quarry, 12) X(Crypt, 13) X(Home, 14)
BASE_ENUM(Station, int, SAMPLE_STATIONS)

/// Plays the sample as a person would: it looks at the game as it likes, but acts through its hands alone. At each
/// station it tries until it sees the result, so it finds its way back after whatever goes wrong.
class ScriptedPlayer {
public:
    /// The player goes no farther than to that station.
    explicit ScriptedPlayer(Station last = Station::Home) : last_(last) {}

    /// Once per frame.
    void Step();
    Station At() const { return station_; }
    Fighter::Habits& Habits() { return fighter_.habits; }
    /// For whoever sits at the terminal, beside what the player does himself: "@HudPanel/Bag" taps that widget,
    /// anything else is said in the chat. Lines that come before he is in the world wait for that.
    void Say(std::string line) { lines_.push_back(std::move(line)); }

private:
    bool ComeIn();
    bool IsDone() const;
    void Act();
    void GoToElder();
    void Greet();
    void TakeLine();
    /// Opens the panel, a step at a time, and closes the one before. True when it is open; "" is none.
    bool Open(std::string_view panel);
    bool Tap(std::string_view widget, float pause = 0.5f, float across = 0.5f);

    Hands hands_;
    Fighter fighter_;
    Station station_ = Station::Login, last_;
    float nextAct_ = 0;
    int acts_ = 0; // at this station
    std::string opened_;
    base::Vec3 setOut_;
    std::deque<std::string> lines_;
    float patience_ = 0; // until when the first line may wait for its widget
    bool isLed_ = false; // a line may have sent him on a way, which he ends first
    float walkedAt_ = 0;
};

} // namespace sample
