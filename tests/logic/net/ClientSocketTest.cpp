/*
 * Runs a NetHandler and its ClientSocket against a scripted network and checks the exact events,
 * frames and counters that come out. For input, a test puts bytes or errors into `net`, runs Beat
 * and compares the event text it answers; for output, it compares the bytes that FrameOf returns.
 * The fixture's constructor already opens one connection, and Connect replaces both the connection
 * and the whole script, so limits and errors must be set after it. The socket maker and
 * NetDefine::AllowCompress are static, so a test that changes them has to put them back.
 */
#include "base/Log.h"
#include "logic/net/NetEventArgs.h"
#include "logic/net/NetHandler.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "support/logic/ManualClock.h"
#include "support/logic/WireBytes.h"

#include <gtest/gtest.h>

using namespace ClientLogic;
using base::SocketError;

namespace {

/// The system's side of every socket, with all that it may do to the client.
struct Network {
    // Completions are kept instead of called, so a test can finish an attempt late, even after a
    // newer one has begun.
    std::vector<base::Socket::ConnectDone> attempts;
    SocketError startError = SocketError::None;
    std::vector<uint8_t> incoming, sent;
    std::size_t read = 0;
    bool isEndless = false;                           // `incoming` repeats
    SocketError afterInput = SocketError::WouldBlock; // None: the peer has closed
    std::size_t sendLimit = SIZE_MAX;                 // of one write
    SocketError sendError = SocketError::None;
};

// Holds just a reference to the script, so a test can change it under a live socket. The fixture
// declares `net` before `handler`, so that it is destroyed after it.
class ScriptedSocket : public base::Socket {
public:
    explicit ScriptedSocket(Network& net) : net_(net) {}
    void BeginConnect(const base::EndPoint&, ConnectDone done) override {
        if (net_.startError != SocketError::None) throw base::SocketException(net_.startError);
        net_.attempts.push_back(std::move(done));
    }
    Result Receive(char* buffer, std::size_t size) override {
        std::size_t count = 0;
        // The modulo matters for endless input, which needs a non-empty `incoming`. Otherwise
        // unread bytes stay for later calls.
        while (count < size && (net_.isEndless || net_.read < net_.incoming.size()))
            buffer[count++] = static_cast<char>(net_.incoming[net_.read++ % net_.incoming.size()]);
        // The error is held back until a call finds no bytes, so data from before a close or reset
        // is handed over first.
        return {count, count ? SocketError::None : net_.afterInput};
    }
    Result Send(const char* data, std::size_t size) override {
        const std::size_t count = net_.sendError == SocketError::None ? std::min(size, net_.sendLimit) : 0;
        net_.sent.insert(net_.sent.end(), data, data + count);
        return {count, net_.sendError};
    }
    bool PollWritable(int) override { return net_.sendLimit > 0; }

private:
    Network& net_;
};

/// 871 with a body of so many bytes, most of them 0x61.
PacketPtr ScriptMessage(int bodySize) {
    Request<PDCommonClientToServerCS> request;
    // Six bytes of the body lie outside the buffer, so `bodySize` must be at least 6. A size of
    // 4096 - 8 sets 4082 bytes here and makes a frame of 4096 with its 8-byte header.
    for (int i = 0; i < bodySize - 6; ++i) request->CommonBuff.Set(i, 0x61);
    return PacketPtr(std::move(request));
}

struct ClientSocketTest : testing::Test {
    ManualClock clock;
    Network net;
    NetHandler handler;
    ClientSocket& socket = handler.GetSocket();
    std::string events;

    ClientSocketTest() {
        PacketRegister::Register();
        base::Socket::SetMaker([this] { return std::make_unique<ScriptedSocket>(net); });
        handler.Init();
        handler.Event_ConnectSuccess = handler.Event_ConnectFail = handler.Event_Disconnect = handler.Event_RecvPacket =
            std::bind_front(&ClientSocketTest::Note, this);
        handler.Start(base::EndPoint::Parse("127.0.0.1", 1));
        Connect();
    }
    // The maker captures `this`, so it may not outlive the fixture.
    ~ClientSocketTest() override { base::Socket::SetMaker(nullptr); }

    void Connect() {
        // Clearing the script first makes attempts.back() the attempt begun here. What the old
        // connection's end and the new success report is thrown away below.
        net = {};
        handler.DoConnect();
        net.attempts.back()(SocketError::None);
        handler.DoHeartBeat();
        events.clear();
    }
    int Note(uint32_t event_id, const Packet* pack, Args* args) {
        const auto& event = dynamic_cast<NetEventArgs&>(*args);
        std::string detail;
        if (event_id == 3) {
            detail = event.ConnectResultEvent_GetArgs() ? "ok" : "failed";
        } else if (event_id == 4) {
            detail = std::to_string(pack->PacketID);
        } else if (event_id == 6) {
            int32_t reason;
            uint32_t id;
            event.DisconnectPakcetEvent_GetArgs(reason, id);
            // The end has to be told while the socket still bears the id given in the event,
            // before a new attempt changes it.
            EXPECT_EQ(id, socket.GetSocketID());
            detail = std::to_string(reason);
        } else {
            uint16_t id;
            uint32_t size;
            event.RecvErrorPacketEvent_GetArgs(id, size);
            detail = std::to_string(id) + "," + std::to_string(size);
        }
        events += (events.empty() ? "" : " ") + std::to_string(event_id) + ":" + detail;
        return RET_SUCCESS;
    }
    /// One beat after these bytes have arrived; answers the events as "id:what they bring".
    std::string Beat(std::span<const uint8_t> bytes = {}) {
        net.incoming.insert(net.incoming.end(), bytes.begin(), bytes.end());
        handler.DoHeartBeat();
        handler.Flush();
        return std::exchange(events, {});
    }
    // Writes the queue out at once instead of waiting for a beat. An empty result means that the
    // message was dropped.
    std::vector<uint8_t> FrameOf(const PacketPtr& pack) {
        socket.SendPacket(*pack);
        socket.ProcOutput();
        return std::exchange(net.sent, {});
    }
    static PacketPtr New(uint16_t id) { return PacketPool::GetSingleton().NewPacket(id); }
};

// After the marker and the mask byte comes a little-endian word with 18 bits of length, 2 of mode
// and 12 of id: 0x23600004 is length 4, mode 0, id 0x236 = 566.
const std::vector<uint8_t> LockFrame = Bytes("24 24 24 00 04 00 60 23 07 00 00 00");

} // namespace

TEST_F(ClientSocketTest, EachAttemptHasItsOwnIdAndResult) {
    EXPECT_EQ(socket.GetSocketID(), 210u);
    handler.DoConnect();
    handler.DoConnect();
    // The upper half counts the attempts from 0, so two after the fixture's own make it 2, while
    // the lower half stays 210.
    EXPECT_EQ(socket.GetSocketID(), 0x20000u + 210);
    net.attempts[1](SocketError::Other);
    // Each DoConnect ended what was there before with reason 30. The late failure of attempts[1]
    // adds no event, because attempts[2] has taken its place.
    EXPECT_EQ(Beat(), "6:30 6:30") << "the attempt that was given up ends late";
    net.attempts[2](SocketError::None);
    EXPECT_EQ(Beat(), "3:ok");

    handler.DoConnect();
    net.attempts[3](SocketError::Refused);
    EXPECT_EQ(Beat(), "6:30 6:16 3:failed");
    socket.Disconnect(28);
    EXPECT_EQ(Beat(), "");

    net.startError = SocketError::AccessDenied;
    handler.DoConnect();
    // An attempt that cannot even begin is told as an end alone, without a connect result.
    EXPECT_EQ(Beat(), "6:10013004");
    base::Socket::SetMaker([] { return nullptr; });
    handler.DoConnect();
    EXPECT_EQ(Beat(), "6:10000004");
    // Neither Init nor Start has been called on this handler.
    EXPECT_THROW(NetHandler().DoConnect(), base::InvalidOperation);
}

TEST_F(ClientSocketTest, AHandlerOfTheEndMayConnectOrThrow) {
    handler.Event_Disconnect = [&](auto...) {
        EXPECT_EQ(socket.GetStatus(), CS_CLOSING);
        handler.DoConnect();
        return RET_SUCCESS;
    };
    EXPECT_EQ(Beat(Bytes("24 24 24 00 00 00 70 2D")), "8:727,0");
    handler.DoConnect();
    // These are the fixture's attempt, the one after the bad frame, and the one after the end that
    // DoConnect itself causes. The outer call begins no fourth, since the handler has already
    // connected.
    ASSERT_EQ(net.attempts.size(), 3u) << "one for each end";
    net.attempts[2](SocketError::None);
    EXPECT_EQ(Beat(LockFrame), "3:ok 4:566");

    handler.Event_ConnectFail = handler.Event_Disconnect = [](auto...) -> int { throw base::Error("broken"); };
    // The exception reaches the caller of the beat, but the socket must still finish closing and
    // not stay in CS_CLOSING.
    EXPECT_THROW(Beat(Bytes("24 24 24 00 00 00 70 2D")), base::Error);
    EXPECT_EQ(socket.GetStatus(), CS_CLOSED);
}

TEST_F(ClientSocketTest, ReadsFramesOrSaysWhatIsWrong) {
    // The two top bits of the length sit in the third byte of the word: 00 F4 61 is 0xF400 +
    // 0x10000 = 128000 and is refused, FF F3 61 is 127999. In mode 2, 80 41 unpacks to nothing and
    // 84 07 to the four bytes that 566 needs, while 89 00 gives nine, which is a read error.
    const std::pair<const char*, const char*> cases[] = {
        {"24 24 24 5A 04 00 60 23 07 00 00 00", "4:566"},                      // the mask is not applied
        {"24 24 24 00 04 00 6C 23 84 00 00 00", "4:566"},                      // mode 3 is no compression
        {"24 24 24 00 04 00 68 23 80 41 84 07", "4:566"},                      // a run of no bytes
        {"24 24 24 00 02 00 84 2E 01 02", "4:744"},                            // mode 1 gives an empty body
        {"24 24 24 00 04 00 60 23 24 24 24 00 | 00 00 80 2E", "4:566"},        // a marker inside a body is none
        {"24 24 24 00 00 00 00 40", "8:1024,0 6:24"},                          // an id beyond all
        {"24 24 24 00 05 00 78 2D", "8:727,5 6:24"},                           // told before its body is there
        {"24 24 24 00 00 F4 61 23", "8:566,128000 6:24"},                      // too large
        {"24 24 24 00 FF F3 61 23", ""},                                       // the largest that is waited for
        {"24 24 24 00 02 00 68 23 89 00", "5:566,9 6:24"},                     // with the unpacked size
        {"24 24 24 00 00 00 60 23 | 24 24 24 00 00 00 80 2E", "5:566,0 6:24"}, // ends before its first field
    };
    for (const auto& [bytes, told] : cases) {
        EXPECT_EQ(Beat(Bytes(bytes)), told) << bytes;
        // Some rows close the connection and others leave part of a frame waiting, which would
        // spoil the next row.
        Connect();
    }
}

TEST_F(ClientSocketTest, FindsFramesOfEverySizeHoweverTheyArrive) {
    std::vector<uint8_t> stream;
    std::string expected;
    // The sizes 6, 2039 and 7 travel compressed and the others plain, so the stream mixes both
    // kinds.
    for (const int size : {6, 127992, 2039, 8184, 100000, 127992, 7}) {
        const auto frame = FrameOf(ScriptMessage(size));
        stream.insert(stream.end(), frame.begin(), frame.end());
        // An incomplete marker between frames has to be skipped without losing the real marker
        // right after it.
        stream.insert(stream.end(), {'$', '$', 0});
        expected += "4:871";
    }
    // Small pieces cut through markers, headers and bodies; the last one delivers the whole stream
    // in one beat. The connection is kept between rounds, so the noise at the end of one leads
    // into the next.
    for (const std::size_t piece : {1, 7, 8192, 50001, 1'000'000}) {
        std::string told;
        for (std::size_t at = 0; at < stream.size(); at += piece)
            told += Beat(std::span(stream).subspan(at, std::min(piece, stream.size() - at)));
        std::erase(told, ' ');
        EXPECT_EQ(told, expected) << piece;
    }

    Connect();
    EXPECT_EQ(Beat(std::vector<uint8_t>(136200, 'x')), "") << "held, in case a marker begins";
    EXPECT_EQ(Beat(LockFrame), "6:24");
}

TEST_F(ClientSocketTest, AnEndlessFloodGetsOneQueueInEachBeat) {
    // Input never runs dry here, so the client must stop reading by itself. It takes 32 * 524288 =
    // 16777216 bytes a beat, which is 4096 of these 4096-byte frames.
    net.incoming = FrameOf(ScriptMessage(4096 - 8));
    net.isEndless = true;
    std::size_t count = 0;
    handler.Event_RecvPacket = [&](auto...) { return ++count, RET_SUCCESS; };
    for (std::size_t beat = 1; beat <= 2; ++beat) {
        EXPECT_EQ(Beat(), "");
        EXPECT_EQ(net.read, beat * 32 * 524288);
        EXPECT_EQ(count, net.read / 4096);
    }
}

TEST_F(ClientSocketTest, ReasonsOfALostConnection) {
    for (const SocketError end : {SocketError::None, SocketError::Reset}) {
        net.afterInput = end;
        // Twelve bytes do not fill a read, so no second one follows in this beat and the end is
        // met in the next.
        EXPECT_EQ(Beat(LockFrame), "4:566") << "what came before the end is delivered";
        EXPECT_EQ(Beat(), "6:32");
        Connect();
    }
    net.afterInput = SocketError::Reset;
    // Here the reset is met by the second read of the same beat, which gives another reason than
    // the 32 above.
    EXPECT_EQ(Beat(std::vector<uint8_t>(8192)), "6:160054") << "a full read is followed by another";
    Connect();

    socket.InitRecvBufferQueue(SocketBufferType::Common, 0, 0);
    EXPECT_EQ(Beat(LockFrame), "6:15");
    Connect();

    net.sendError = SocketError::Reset;
    socket.SendPacket(*New(502));
    EXPECT_EQ(Beat(), "6:22");
    Connect();
    socket.ProcOutput();
    EXPECT_TRUE(net.sent.empty()) << "nothing of the old connection goes to the new one";
}

TEST_F(ClientSocketTest, SendsAtTheEndOfTheBeatOrOnceTheQueueIsLong) {
    net.sendLimit = 1000; // a peer that reads slowly loses nothing
    for (int i = 0; i < 4; ++i) socket.SendPacket(*ScriptMessage(8192 - 8));
    EXPECT_EQ(net.sent.size(), 0u) << "32768 bytes still wait";
    // Four frames of 8192 bytes may wait, but these 8 more make 32776 and SendPacket itself writes
    // everything out, at most 1000 bytes at a time.
    socket.SendPacket(*New(502));
    ASSERT_EQ(net.sent.size(), 32776u);
    EXPECT_TRUE(std::ranges::equal(std::span(net.sent).last(9), Bytes("61 | 24 24 24 00 00 00 60 1F")));

    // With the time moved on, the last second holds just the two 8-byte frames, while the total
    // becomes 32776 + 16 = 32792.
    TimeAPI::Reset(100, 0);
    for (int i = 0; i < 2; ++i) FrameOf(New(502));
    const auto& traffic = socket.GetTraffic();
    EXPECT_EQ(traffic.TotalSendSize, 32792u);
    EXPECT_EQ(traffic.LastSecSendSize, 16u);
    EXPECT_EQ(traffic.LastSendSize, 8u);
    EXPECT_EQ(Beat(), "");
}

TEST_F(ClientSocketTest, WhatIsDroppedIsNotCounted) {
    base::LogRecorder log;
    const PacketCountInfo& counts = PacketPool::GetSingleton().GetPacketCountInfo();
    EXPECT_EQ(FrameOf(ScriptMessage(127992)).size(), 128000u);
    EXPECT_EQ(FrameOf(ScriptMessage(127993)).size(), 0u);
    EXPECT_TRUE(log.Contains("message 871 is too large to be sent: 127993 bytes"));

    ClientSocket small(1, 1, 1, 1);
    for (int i = 0; i < 2; ++i) small.SendPacket(*ScriptMessage(9000));
    // The size is 9000 plus a header of 5 bytes, as this socket writes no marker.
    EXPECT_TRUE(log.Contains("message 871 is dropped, the send queue is full: 9005 bytes"));
    // Counted are the message of 127992 bytes and the first one given to `small`; the oversized
    // one and the one that found the queue full are not.
    EXPECT_EQ(counts.GetItem(871).SendTimes, 2);

    // A handler that answers RET_FAIL stops the message before it is written or counted. Its
    // `event_id` is the id of the message.
    socket.Event_SendPacket = [](uint32_t event_id, auto...) { return event_id == 502 ? RET_FAIL : RET_SUCCESS; };
    EXPECT_EQ(FrameOf(New(502)).size(), 0u);
    EXPECT_EQ(FrameOf(New(507)).size(), 8u);
    EXPECT_EQ(counts.GetItem(502).SendTimes, 0);
}

TEST_F(ClientSocketTest, CompressesSmallBodiesOnly) {
    const auto with = [&](uint16_t id, const char* body) {
        PacketPtr pack = New(id);
        EXPECT_GT(ReadFrom(*pack->Data, body), 0);
        return FrameOf(pack);
    };
    // Four equal bytes would pack into two, yet a body this short stays in mode 0.
    EXPECT_EQ(with(565, "00 00 00 00"), Bytes("24 24 24 00 04 00 50 23 00 00 00 00"));
    // Five bytes are packed: 81 looks like a run token and must be escaped as 81 81, so the body
    // grows to six and the mode becomes 2.
    EXPECT_EQ(with(692, "81 01 02 03 04"), Bytes("24 24 24 00 06 00 48 2B 81 81 01 02 03 04")) << "though it grows";
    EXPECT_EQ(with(574, "00 00 00 00 00 00 00 00"), Bytes("24 24 24 00 08 00 E0 23 00 00 00 00 00 00 00 00"))
        << "one of the ids that never are";
    // Sizes are counted before packing and with the 8-byte header, including frames left plain.
    // The one byte that 692 grew makes the saving -1.
    EXPECT_EQ(socket.GetCompressTotalSize(), 12 + 13 + 16);
    EXPECT_EQ(socket.GetCompressSavedSize(), -1);

    // The 2033 equal bytes become 66 runs of at most 31, about 132 bytes. One byte more in the
    // frame, 2048, and it is sent plain.
    EXPECT_LT(FrameOf(ScriptMessage(2047 - 8)).size(), 200u);
    EXPECT_EQ(FrameOf(ScriptMessage(2048 - 8)).size(), 2048u);
    NetDefine::AllowCompress = false;
    EXPECT_EQ(FrameOf(ScriptMessage(100)).size(), 108u);
    // Must be on again here, or the next check would pass without SetEnableCompress having any
    // effect.
    NetDefine::AllowCompress = true;
    socket.SetEnableCompress(false);
    EXPECT_EQ(FrameOf(ScriptMessage(100)).size(), 108u);
}

TEST_F(ClientSocketTest, ConnectionsBetweenServersHaveNoMarker) {
    // With 209 in the lower half instead of 210, the header is the mask byte and the word alone, 5
    // bytes.
    socket.SetSocketID(0x50000 + 209);
    EXPECT_EQ(FrameOf(New(502)), Bytes("00 00 00 60 1F"));
    // Without markers, frames are found by their length alone, so the marker bytes in this body
    // are plain data. The three bytes left over begin the frame that the next beat completes.
    EXPECT_EQ(Beat(Bytes("00 04 00 60 23 24 24 24 00 | 00 00 00")), "4:566");
    EXPECT_EQ(Beat(Bytes("80 2E")), "4:744");
}

// Bytes 80 to 9F are run tokens whose low five bits give the count, so 40 equal bytes become 9F 61
// (31) and 89 61 (9). A plain byte in that range is written as a run of one, as 85 becomes 81 85;
// 7F and A0 need no escape.
TEST(QCompress, CodesRuns) {
    const std::pair<std::vector<uint8_t>, const char*> cases[] = {
        {{}, ""},
        {Bytes("61 62 63"), "61 62 63"},
        {Bytes("61 61 61 61"), "84 61"},
        {std::vector<uint8_t>(32, 0x61), "9F 61 61"},
        {std::vector<uint8_t>(40, 0x61), "9F 61 89 61"},
        {Bytes("7F 80 85 9F A1"), "7F 81 80 81 85 81 9F A1"},
        {Bytes("A0 00 A0"), "A0 00 81 A0"},
    };
    const auto run = [](auto code, const std::vector<uint8_t>& input, std::size_t room = 100) {
        std::vector<uint8_t> output(room);
        output.resize(static_cast<std::size_t>(code(input, output)));
        return output;
    };
    for (const auto& [plain, packed] : cases) {
        EXPECT_EQ(run(QCompress::Compress, plain), Bytes(packed));
        EXPECT_EQ(run(QCompress::Decompress, Bytes(packed)), plain);
    }
    EXPECT_EQ(run(QCompress::Decompress, Bytes("80 41 85")), Bytes("85")) << "a last byte is never a token";
    // Output stops at the room given: the run of 31 is cut to 3 bytes.
    EXPECT_EQ(run(QCompress::Decompress, Bytes("9F 41 42"), 3), Bytes("41 41 41"));
    // A token and its byte are written together or not at all, so the third byte of room stays
    // unused.
    EXPECT_EQ(run(QCompress::Compress, Bytes("85 86"), 3), Bytes("81 85"));
}
