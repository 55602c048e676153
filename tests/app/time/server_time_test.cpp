/*
 * Checks where the game's clock gets its time: from a web answer, from a time server over UDP, or
 * from the machine itself where the settings allow it. The fixture puts its own functions behind
 * the UDP calls, and the tests set webTime, ntpReply and hearsQuestions before Fetch queues the
 * update and the wait for it. Whether sequence completes then tells if a time was found. The last
 * test needs no game and gives raw packets straight to the reader.
 */
#include "app/app_test.h"
#include "core/util/texts.h"
#include "engine/system/desktop.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"
#include "engine/system/udp.h"

// A time server's answer with these seconds since 1900 and this fraction.
static std::string Reply(uint32_t seconds, uint32_t fraction = 0, int mode = 4, int stratum = 2) {
    std::string reply(48, '\0');
    // Version 3 sits above the three mode bits: with mode 4, a server, this is 3 * 8 + 4 = 28.
    reply[0] = char(3 << 3 | mode);
    reply[1] = char(stratum);
    // The sending time is big-endian, seconds in bytes 40 to 43 and the fraction in 44 to 47, so
    // the shifts go 24, 16, 8, 0.
    for (int i = 0; i < 4; i++) {
        reply[40 + i] = char(seconds >> (24 - 8 * i));
        reply[44 + i] = char(fraction >> (24 - 8 * i));
    }
    return reply;
}

class ServerTimeTest : public AppTest {
protected:
    ServerTimeTest() {
        SetUdpStandIn(
            {[this](const std::string& host, int port) {
                 lookUps.push_back(host);
                 // An IPv4 and an IPv6 address for the same host. Only the second ever answers, so
                 // a fetch has to get past a silent server.
                 return std::vector<NetworkAddress>{{"\x01\x02\x03\x04", port}, {std::string(16, '\x05'), port}};
             },
             [this](const NetworkAddress& to, const std::string& request) {
                 // 27 is version 3 with mode 3, a client. The eight bytes from 40 on are left out
                 // of the comparison because they carry the question's own mark.
                 EXPECT_EQ(request.substr(0, 40), '\x1B' + std::string(39, '\0'));
                 EXPECT_EQ(to.port, 123);
                 std::string reply = to.bytes.size() == 16 ? ntpReply : "";
                 // A server that heard the question returns its bytes 40 to 47 as bytes 24 to 31
                 // of the answer. By this echo the game tells an answer to its own question from
                 // any other.
                 if (!reply.empty() && hearsQuestions) reply.replace(24, 8, request, 40, 8);
                 return reply;
             }});
    }
    void Fetch() {
        Run({Make<UpdateServerTimestamp>(), Make<EnsureServerTimeReceived>()});
        RunFrames(40);
    }
    std::vector<std::string> lookUps;
    std::string ntpReply;
    bool hearsQuestions = true;
};

TEST_F(ServerTimeTest, GoesOnByRealTimeFromWhatTheServersSaid) {
    EXPECT_NEAR(TotalSeconds(App::Time() - Noon), 0, 0.1);
    DateTime before = App::Time();
    // The frame after this has no length, so the hour can only come from the real clock. Counted
    // from noon it leaves 11 hours till midnight.
    Loop::PassRealTime(3600);  // asleep
    RunFrames(1, 0);
    EXPECT_EQ(App::Time() - before, std::chrono::hours(1));
    EXPECT_NEAR(TotalSeconds(App::ServerTimeController->TimeTillMidnight()), 11 * 3600, 0.1);
}

TEST_F(ServerTimeTest, IsAskedAgainFromTheSecondLoadOn) {
    EXPECT_EQ(webRequests, 1);  // at the start
    // The start has already asked, so the first round adds no request; the second and the third
    // add one each.
    for (int expected : {1, 2, 3}) {
        Run({Make<UpdateServerTimeIfRequired>(), Make<EnsureServerTimeReceived>()});
        RunFrames(3);
        EXPECT_TRUE(sequence->IsCompleted());
        EXPECT_EQ(webRequests, expected);
    }
}

TEST_F(ServerTimeTest, ComesFromTimeServersWhenNoWebSiteAnswers) {
    webTime = {};
    // The seconds from 1900 to the start of 2024, and 2^31 of 2^32 as the fraction, which is half
    // a second.
    ntpReply = Reply(3'913'056'000, 2'147'483'648);
    Fetch();
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_EQ(PartsOf(App::Time()).year, 2024);
    EXPECT_EQ(lookUps.size(), 1u);

    // The one that answered is asked first, without a look-up.
    EXPECT_EQ(Preference<std::string>("timeServer"), ToStringBase64(std::string(16, '\x05')));
    Fetch();
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_EQ(lookUps.size(), 1u);

    // A kept value that is no address must not end the search: the host is looked up again.
    SetPreference("timeServer", "no address");
    Fetch();
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_EQ(lookUps.size(), 2u);
}

TEST_F(ServerTimeTest, NobodyAnswersInTheServersNameWhoDidNotHearTheQuestion) {
    webTime = {};
    // A readable time, as the table below shows, so the missing echo alone has to rule it out.
    ntpReply = Reply(1000);
    hearsQuestions = false;
    Fetch();
    EXPECT_FALSE(sequence->IsFinished());
}

TEST_F(ServerTimeTest, HoldsTheSequenceAtAMessageUntilSomebodyAnswers) {
    DateTime before = App::Time();
    webTime = {};
    Fetch();
    EXPECT_FALSE(sequence->IsFinished());
    EXPECT_NEAR(TotalSeconds(App::Time() - before), 40 / 60.0, 0.01);  // the old time goes on
    ASSERT_TRUE(SeesMessage());

    Retry();
    RunFrames(40);
    ASSERT_TRUE(SeesMessage());

    PretendNetwork(false);  // then nobody is asked, and he hears so at once
    webRequests = 0;
    Retry();
    // Two frames are enough here, where the rounds before were given 40 to wait for answers.
    RunFrames(2);
    ASSERT_TRUE(SeesMessage());
    EXPECT_EQ(webRequests, 0);

    PretendNetwork(true);
    webTime = Date(2024, 5, 1);
    Retry();
    RunSeconds(1.7);
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_EQ(PartsOf(App::Time()).month, 5);
}

TEST_F(ServerTimeTest, ComesFromTheMachineWhereTheSettingsAllowIt) {
    webTime = {};
    timeSettings->sources.push_back(TimeSyncSource::Local);
    Fetch();
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_NEAR(TotalSeconds(App::Time() - MachineTime()), 0, 60);

    // Servers that take their time do not keep the player waiting.
    webRequests = 0;
    Run({Make<UpdateServerTimestamp>()});
    // Two long frames make 5.2 seconds, by which the machine's time has to do.
    RunFrames(2, 2.6);
    EXPECT_TRUE(sequence->IsCompleted());
    EXPECT_LT(webRequests, 3);
}

TEST(NTPTimeTest, TellsATimeFromARefusal) {
    // A refusal is told by the default DateTime. The seconds have 32 bits and run over on 7
    // February 2036 at 06:28:16, so 1000 means 1000 seconds after that moment and not after 1900.
    // Stratum 0 and 16, mode 3 and a time of zero are refused although all 48 bytes are there.
    DateTime none;
    struct {
        const char* what;
        std::string reply;
        DateTime time;
    } cases[] = {
        {"half a second into 2024", Reply(3'913'056'000, 2'147'483'648),
         Date(2024, 1, 1) + std::chrono::milliseconds(500)},
        {"after the seconds began anew in 2036", Reply(1000), Date(2036, 2, 7, 6, 28, 16) + std::chrono::seconds(1000)},
        {"nothing", "", none},
        {"too short", Reply(3'913'056'000).substr(0, 47), none},
        {"kiss of death", Reply(3'913'056'000, 0, 4, 0), none},
        {"a server without a time of its own", Reply(3'913'056'000, 0, 4, 16), none},
        {"a client's question", Reply(3'913'056'000, 0, 3), none},
        {"no time", Reply(0), none},
    };
    for (auto& [what, reply, time] : cases) EXPECT_EQ(NTPTime::ReadReply(reply), time) << what;
}
