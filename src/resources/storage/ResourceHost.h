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
    virtual bool IsTailPackComplete() const { return false; }
    /// Asks the player to start the download of the rest of the game, unless that runs.
    virtual void OfferTailPack() {}
    /// To the update server.
    virtual void ReportMessage(const std::string& /*mainMessage*/, const std::string& /*error*/) {}

    static ResourceHost& Get();
    /// Forgotten by Statics::Reset.
    static void Set(std::unique_ptr<ResourceHost> host);
};
