/*
 * Lets a test compare what an avatar reports, and which action stages of an object are running,
 * with plain lists.
 */
#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"
#include "presentation/avatar/CsAvatar.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionStage.h"

/// Notes the events of an avatar.
struct AvatarEvents final : base::Tracked, Com::Event::IEventObject {
    AvatarEvents(Engine::Scene::CsObject::CsAvatar& avatar, std::initializer_list<Engine::AVATAR_EVENT_TYPE> types) {
        for (const auto type : types) avatar.EventCenter().Register(type, this);
    }
    // Settles which base answers: the interface gets the life of the tracked object.
    base::Life Life() const override { return Tracked::Life(); }
    void OnEvent(const base::ObjectRef&, Com::Event::EventParam& param) override {
        heard.push_back(Engine::AvatarEvent::TypeOf(param));
    }

    // In order of arrival with repeats kept, and only of the types given to the constructor.
    std::vector<Engine::AVATAR_EVENT_TYPE> heard;
};

/// Their ids, in the order in which they were started.
inline std::vector<int> RunningStages(const Engine::Scene::CsObject::CsLogicObj& object) {
    std::vector<int> ids;
    const auto& stages = object.ActionPlayer().StageLst();
    for (int i = 0; i < stages.Count(); ++i)
        if (stages[i]->IsRuning()) ids.push_back(stages[i]->ID());
    return ids;
}
