/*
 * Carries a message to the command registered under its name, or else to the views that listen for
 * it. Registrations and lookups share one mutex, while commands and views run outside it. Views
 * are held by references that can become empty, so one that has gone is skipped and later cleared
 * away.
 */
#include "app/boot/Controller.h"

#include <algorithm>

std::string Message::ToString() const {
    const auto orNull = [](std::string text) { return text.empty() ? "null" : text; };
    return "Notification Name: " + m_name + "\nBody:" + (Body.IsNone() ? "null" : Body.Print()) +
           "\nType:" + orNull(Type);
}

void Controller::RegisterCommand(const std::string& messageName, CommandType commandType) {
    const std::lock_guard lock(m_syncRoot);
    m_commandMap.Set(messageName, commandType);
}

void Controller::RemoveCommand(const std::string& messageName) {
    const std::lock_guard lock(m_syncRoot);
    m_commandMap.Remove(messageName);
}

bool Controller::HasCommand(const std::string& messageName) const {
    const std::lock_guard lock(m_syncRoot);
    return m_commandMap.Contains(messageName);
}

Controller::ViewCommands* Controller::FindView(const IView* view) {
    // Clears entries of views that have gone. Callers must hold the lock, and the pointer returned
    // lasts only until the list changes.
    std::erase_if(m_viewCmdMap, [](const ViewCommands& entry) { return !entry.view; });
    const auto found = std::ranges::find_if(m_viewCmdMap, [&](const auto& entry) { return entry.view == view; });
    return found == m_viewCmdMap.end() ? nullptr : &*found;
}

void Controller::RegisterViewCommand(IView* view, const std::vector<std::string>& commandNames) {
    const std::lock_guard lock(m_syncRoot);
    ViewCommands* entry = FindView(view);
    if (!entry) entry = &m_viewCmdMap.emplace_back(ViewCommands{view, {}});
    // A name is kept once per view, so registering it twice doesn't bring a message twice.
    for (const std::string& name : commandNames)
        if (std::ranges::find(entry->names, name) == entry->names.end()) entry->names.push_back(name);
}

void Controller::RemoveViewCommand(IView* view, const std::vector<std::string>& commandNames) {
    const std::lock_guard lock(m_syncRoot);
    if (ViewCommands* entry = FindView(view))
        for (const std::string& name : commandNames) std::erase(entry->names, name);
}

void Controller::ExecuteCommand(const Message& message) {
    CommandType command = nullptr;
    // The receivers are collected under the lock and called after it, since a command or view may
    // itself register, remove or send, and locking this mutex again on the same thread isn't
    // allowed.
    std::vector<base::Ref<IView>> views;
    {
        const std::lock_guard lock(m_syncRoot);
        if (const CommandType* registered = m_commandMap.Find(message.Name()))
            command = *registered;
        else
            for (const auto& [view, names] : m_viewCmdMap)
                if (std::ranges::find(names, message.Name()) != names.end()) views.push_back(view);
    }
    if (command) command()->Execute(message);
    for (const auto& view : views)
        if (view) view->OnMessage(message);
}
