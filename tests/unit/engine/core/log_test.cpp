/*
 * Follows log lines to a listener that notes each level as a digit before the message. Lines from
 * a worker thread, and lines logged by a listener while it reads, wait until RunPosted on the main
 * thread.
 */
#include "engine/core/log.h"
#include "engine/core/posted.h"
#include <gtest/gtest.h>
#include <thread>

using namespace engine;

struct LogReader : Object {
    std::vector<std::string> lines;
    void Read(LogLine line) {
        lines.push_back(std::to_string(int(line.level)) + line.message);
        if (line.message == "answer me") LogError("answer");
        if (line.message == "refuse me") Raise(ErrorKind::InvalidOperation, "refused");
    }
};

TEST(Log, LinesReachListenersOnTheMainThreadOnly) {
    auto reader = Make<LogReader>();
    LogStream::Lines().Add(reader.Raw(), &LogReader::Read);
    LogWarning("{} of {}", 1, "two");
    LogStream::Enable(LogLevel::Information, false);
    Log("dropped");
    LogStream::Enable(LogLevel::Information, true);
    LogException(Error(ErrorKind::Index, "no place 3"), "bag");
    EXPECT_EQ(reader->lines, (std::vector<std::string>{"11 of two", "3bag: no place 3"}));

    reader->lines.clear();
    std::thread([] { LogError("from a worker"); }).join();
    LogError("answer me");
    EXPECT_EQ(reader->lines, std::vector<std::string>{"2answer me"});
    RunPosted();
    // The worker's line was posted first, so it comes before the answer.
    EXPECT_EQ(reader->lines, (std::vector<std::string>{"2answer me", "2from a worker", "2answer"}));
    // Neither a listener that throws nor a posted action that throws may reach the caller.
    EXPECT_NO_THROW(LogError("refuse me"));
    Post([] { throw 5; });
    EXPECT_NO_THROW(RunPosted());
    LogStream::Lines().Remove(reader.Raw(), &LogReader::Read);
}
