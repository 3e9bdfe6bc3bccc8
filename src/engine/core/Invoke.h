#pragma once

#include <string>
#include <string_view>

namespace engine {

class Component;

// Later calls of a component's registered operation, in game time, and once per frame at most. They also reach a
// component that is disabled, and end with it.

void Invoke(Component& component, std::string operation, float delay);
void InvokeRepeating(Component& component, std::string operation, float delay, float period);
/// Without a name all of the component's.
void CancelInvoke(const Component& component, std::string_view operation = {});
bool IsInvoking(const Component& component, std::string_view operation = {});

} // namespace engine
