#pragma once

#include "base/OrderedMap.h"
#include "base/Tracked.h"
#include "base/Variant.h"

#include <memory>
#include <mutex>
#include <string>
#include <vector>

/// What the facade sends to a command or to the views.
class Message {
public:
    explicit Message(std::string name, base::Variant body = {}, std::string type = {})
        : Body(std::move(body)), Type(std::move(type)), m_name(std::move(name)) {}
    const std::string& Name() const { return m_name; }
    std::string ToString() const;

    base::Variant Body;
    std::string Type;

private:
    std::string m_name;
};

/// Made for one message, and gone after it.
class ICommand {
public:
    virtual ~ICommand() = default;
    virtual void Execute(const ::Message& message) = 0;
};

class IView {
public:
    virtual ~IView() = default;
    virtual base::Life Life() const = 0;
    virtual void OnMessage(const ::Message& message) = 0;
};

/// Brings each message to the command that is registered under its name; without one, to the views that listen to it.
class Controller {
public:
    using CommandType = std::unique_ptr<ICommand> (*)();

    template<class T>
    void RegisterCommand(const std::string& messageName) {
        RegisterCommand(messageName, [] { return std::unique_ptr<ICommand>(std::make_unique<T>()); });
    }
    /// Replaces the present one.
    void RegisterCommand(const std::string& messageName, CommandType commandType);
    void RemoveCommand(const std::string& messageName);
    bool HasCommand(const std::string& messageName) const;

    void RegisterViewCommand(IView* view, const std::vector<std::string>& commandNames);
    void RemoveViewCommand(IView* view, const std::vector<std::string>& commandNames);

    void ExecuteCommand(const ::Message& message);

private:
    struct ViewCommands {
        base::Ref<IView> view;
        std::vector<std::string> names;
    };
    ViewCommands* FindView(const IView* view);

    mutable std::mutex m_syncRoot; // never held while a command or a view runs
    base::OrderedMap<std::string, CommandType> m_commandMap;
    std::vector<ViewCommands> m_viewCmdMap;
};
