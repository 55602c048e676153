#include "engine/system/http.h"

#include <unistd.h>

#include "engine/flow/task.h"
#include "stage/engine_test.h"
#include "stage/local_server.h"

struct HttpTest : EngineTest {
    // Lets real time pass, as an exchange with a real server needs it.
    HttpAnswer Ask(HttpRequest request) {
        std::optional<HttpAnswer> answer;
        Keep(Send(std::move(request)), answer).Forget();
        // Each turn gives the loop 1 ms and sleeps about as long, so the wait ends after 5000
        // turns, at least 5 real seconds.
        for (int i = 0; i < 5000 && !answer; i++) {
            Loop::Frame(0.001);
            usleep(1000);
        }
        return answer.value_or(HttpAnswer{"The test waited in vain"});
    }
    static Task<> Keep(Task<HttpAnswer> task, std::optional<HttpAnswer>& answer) { answer = co_await task; }
};

TEST_F(HttpTest, ExchangesWithAServer) {
    SetHttpStandIn({});
    LocalServer server({
        "HTTP/1.1 200 OK\r\nDate: Tue, 15 Nov 1994 08:12:31 GMT\r\nContent-Length: 500\r\n\r\n",
        "HTTP/1.1 201 Created\r\nContent-Length: 11\r\n\r\n{\"id\": \"7\"}",
        "HTTP/1.1 302 Found\r\nLocation: /there\r\nX-Old: 1\r\nContent-Length: 0\r\n\r\n",
        "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone",
    });

    // A HEAD answer has no body in spite of its Content-Length of 500, so waiting for those bytes
    // would end in a timeout. The header is also found in lower case.
    HttpAnswer time = Ask({.url = server.Url(), .method = HttpMethod::Head, .seconds = 6});
    EXPECT_EQ(time.error, "");
    EXPECT_EQ(ReadHttpDate(time.Header("date")), Date(1994, 11, 15, 8, 12, 31));

    HttpAnswer made = Ask(PostJson(server.Url(), "{\"gems\": 5}"));
    EXPECT_EQ(made.error, "");
    EXPECT_EQ(made.body, "{\"id\": \"7\"}");
    EXPECT_THAT(server.Requests()[1], testing::AllOf(testing::StartsWith("POST / HTTP/1.1\r\n"),
                                                     testing::HasSubstr("Content-Type: application/json\r\n"),
                                                     testing::EndsWith("\r\n\r\n{\"gems\": 5}")));

    // This one request uses up two answers: the redirect is followed, and neither its status nor
    // its headers remain in the result.
    HttpAnswer gone = Ask({.url = server.Url()});
    EXPECT_EQ(gone.error, "The server answered with status 404") << "the final status counts";
    EXPECT_EQ(gone.Header("X-Old"), "");
}

TEST_F(HttpTest, FailuresAreAnswers) {
    SetHttpStandIn({});
    LocalServer silent({""});
    EXPECT_THAT(Ask({.url = silent.Url(), .seconds = 0.05}).error, testing::HasSubstr("timed out"));
    EXPECT_NE(Ask({.url = "http://127.0.0.1:1/"}).error, "");
    EXPECT_NE(Ask({.url = "file:///etc/passwd"}).error, "");
    EXPECT_NE(Ask({.url = "no address"}).error, "");
}

TEST_F(HttpTest, AnEndlessAnswerIsCutOff) {
    SetHttpStandIn({});
    // Exactly 1,048,576 bytes are still accepted and one more is an error. No length is announced,
    // so the limit has to be kept while reading.
    std::string mega(1 << 20, 'x');
    LocalServer server({"HTTP/1.1 200 OK\r\n\r\n" + mega, "HTTP/1.1 200 OK\r\n\r\n" + mega + "x"});
    EXPECT_EQ(Ask({.url = server.Url()}).body.size(), mega.size());
    HttpAnswer endless = Ask({.url = server.Url()});
    EXPECT_EQ(endless.error, "The answer is longer than 1 MB");
    EXPECT_LE(endless.body.size(), mega.size());
}

TEST_F(HttpTest, NobodyWaitsForARequestThatWasGivenUp) {
    SetHttpStandIn({});
    LocalServer silent({""});
    { Task<HttpAnswer> dropped = Send({.url = silent.Url()}); }
    // The task above is destroyed while its request is open, and this one is left to the loop.
    // Neither may hold up the end of the test.
    Send({.url = silent.Url()}).Forget();  // ends with the loop
    RunFrames(3);
}

TEST_F(HttpTest, TestsAnswerInPlaceOfTheNetwork) {
    EXPECT_EQ(Ask({.url = "https://example.org"}).error, "No network in tests");
    SetHttpStandIn([](const HttpRequest& request) { return HttpAnswer{.body = "Here is " + request.url}; });
    EXPECT_EQ(Ask({.url = "https://example.org"}).body, "Here is https://example.org");
    EXPECT_EQ(ReadHttpDate("some day"), std::nullopt);
}
