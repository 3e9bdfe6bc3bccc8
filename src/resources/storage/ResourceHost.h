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
    /// 0 outside of a map.
    virtual int CurrentMapID() const { return 0; }

    // For a bundle that is nowhere on the device.
    /// Whether the download of the rest of the game may still bring it. Asks the player to start that, unless it runs.
    virtual bool OfferTailPack() { return false; }
    virtual bool IsTailPackComplete() const { return false; }
    /// To the update server.
    virtual void ReportMessage(const std::string& /*mainMessage*/, const std::string& /*error*/) {}

    static ResourceHost& Get();
    /// Forgotten by Statics::Reset.
    static void Set(std::unique_ptr<ResourceHost> host);
};
