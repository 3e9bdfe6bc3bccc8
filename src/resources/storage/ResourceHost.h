#pragma once

#include <memory>
#include <string>

/// What the resources need of the floors above them. The client sets it once at start.
class ResourceHost {
public:
    virtual ~ResourceHost() = default;

    /// The publisher's id of the device; empty when there is none.
    virtual std::string DeviceUniqueID() const { return {}; }
    virtual std::string NetInfo() const { return {}; }

    static ResourceHost& Get();
    /// Forgotten by Statics::Reset.
    static void Set(std::unique_ptr<ResourceHost> host);
};
