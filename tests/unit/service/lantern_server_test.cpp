/*
 * Runs the server program on a temporary folder and talks to it over real sockets, to see how it
 * treats crowds, slow senders, shortage and its operator's commands. The fixture starts the server
 * and gets tokens; a Client carries one request over its own connection, which closes with it.
 * Send puts the server's word into the target, SendAsItIs leaves it out, and Answer reads until
 * the server closes. Tests keep the connections that burden the server in a deque, as a Client
 * can't be copied or moved.
 */
#include "service/database.h"
#include "tests/lantern_server.h"
#include "tests/unit/temporary_folder.h"
#include <arpa/inet.h>
#include <chrono>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <fstream>
#include <future>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <optional>
#include <sstream>
#include <sys/resource.h>
#include <sys/socket.h>

namespace {

std::string Post(const std::string& target, const std::string& body) {
    return "POST " + target + " HTTP/1.1\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

std::string Proof(const std::string& secret, const std::string& device = "a1") {
    return Post("/token", R"({"device":")" + device + R"(","secret":")" + secret + "\"}");
}

std::string SignUp(int number) {
    return R"({"password":"three words here","create":true,"name":"No)" + std::to_string(number) + "\"}";
}

constexpr int moreThanItHolds = 850;  // connections

class Client {
public:
    explicit Client(const std::string& address, in_addr_t from = INADDR_LOOPBACK)
        : word(address.substr(address.rfind('/'))) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(from);
        // The port is still 0, so the system picks one. On Linux the whole 127 block is the
        // machine itself, so a client may come from an address of its own.
        bind(socket, reinterpret_cast<sockaddr*>(&place), sizeof place);
        place.sin_port = htons(std::uint16_t(std::stoi(address.substr(address.rfind(':') + 1))));
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        connect(socket, reinterpret_cast<sockaddr*>(&place), sizeof place);
    }
    ~Client() { close(socket); }
    Client(const Client&) = delete;

    // Of what begins a request, the target gets the server's word.
    Client& Send(std::string request) {
        // GET /a becomes GET /word/a. The word is emptied then, as later pieces of the same
        // request must go out unchanged; a piece without a target leaves it for the next.
        const std::size_t method = request.find(" /");
        if (method != request.npos) request.insert(method + 1, std::exchange(word, ""));
        return SendAsItIs(request);
    }
    Client& SendAsItIs(std::string_view text) {
        // One send may take only a part. A server that has refused and closed already is no error,
        // as its answer may still be read; MSG_NOSIGNAL keeps SIGPIPE from ending the tests.
        while (!text.empty()) {
            const ssize_t sent = send(socket, text.data(), text.size(), MSG_NOSIGNAL);
            if (sent <= 0) break;
            text.remove_prefix(std::size_t(sent));
        }
        return *this;
    }
    // Gives an empty string where the server closes or breaks off without an answer.
    std::string Answer() {
        std::string answer;
        char text[4096];
        for (ssize_t size; (size = recv(socket, text, sizeof text, 0)) > 0;) answer.append(text, std::size_t(size));
        return answer;
    }
    bool HasAnswer() const {
        char first;
        return recv(socket, &first, 1, MSG_PEEK | MSG_DONTWAIT) > 0;
    }
    // In HTTP/1.1 200 the code begins at character 9. An answer of fewer than 9 characters makes
    // substr throw, so a test that expects none calls Answer itself.
    int Status() { return std::atoi(Answer().substr(0, 12).substr(9).c_str()); }

private:
    std::string word;
    const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
};

struct LanternServerTest : testing::Test {
    std::string WithSeed(const std::string& file) const {
        std::ofstream(file) << R"({"tree": {}, "giftCodes": {}})";
        return file;
    }
    std::string Ask(const std::string& request) const { return Client(server.Address()).Send(request).Answer(); }
    static std::string Member(const std::string& name, const std::string& answer) {
        const std::string beginning = '"' + name + R"(":")";
        const std::string ending = answer.substr(answer.find(beginning) + beginning.size());
        return ending.substr(0, ending.find('"'));
    }
    std::string Token(const std::string& device = "a1") const { return Member("token", Ask(Proof("s", device))); }

    // The order matters: data and seed need the folder, and the server needs both and ends before
    // the folder goes.
    TemporaryFolder folder;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lantern_server";
    const std::string data = folder.path + "/server", seed = WithSeed(folder.path + "/seed");
    LanternServer server{data, seed};
};

TEST_F(LanternServerTest, OpensToWhoeverSaysTheWordOfToday) {
    auto statusOf = [&](const std::string& request) { return Client(server.Address()).SendAsItIs(request).Status(); };
    const std::string clock = "/" + Token() + "/currentTimeInMillis HTTP/1.1\r\n\r\n";
    std::string word = server.Address().substr(server.Address().rfind('/'));
    for (const std::string& request : {"GET " + clock, "GET /0000-0000-0000-0000" + clock, "GET /x" + word + clock,
                                       Post("/token/db/set?path=usersData/a", "1").substr(0, 80), Proof("s")})
        EXPECT_EQ(statusOf(request), 401) << request;
    std::erase(word, '-');
    EXPECT_EQ(statusOf("GET " + word + clock), 200) << "dashes only help to read";
    EXPECT_EQ(statusOf("GET /%E2%80%93" + word.substr(1) + clock), 200) << "also those that a letter program makes";

    EXPECT_EQ(std::system((program + " --data " + data + " --new-word").c_str()), 0);
    EXPECT_EQ(statusOf("GET " + word + clock), 401);
    word = *service::Database(data + "/backend.sqlite").Text("SELECT value FROM facts WHERE name = 'word'");
    EXPECT_EQ(statusOf("GET /" + word + clock), 200) << "nothing else has changed";
}

TEST_F(LanternServerTest, AFriendsFewConnectionsWeighNoMoreThanAStrangersOne) {
    // Each stranger has his own address, and the two friendly connections share one. They come
    // between 425 strangers and 425 more, so a server that gave up the oldest, or first whoever
    // has two, might lose them.
    std::deque<Client> strangers;
    auto come = [&](int count) {
        for (int i = 0; i < count; ++i) strangers.emplace_back(server.Address(), 0x7f010001 + strangers.size());
    };
    come(moreThanItHolds / 2);
    Client first(server.Address()), second(server.Address());
    come(moreThanItHolds / 2);
    for (Client* friendly : {&first, &second}) EXPECT_EQ(friendly->Send(Proof("s")).Status(), 200);
}

TEST_F(LanternServerTest, SlowClientsKeepNobodyOutNorTheServerFromEnding) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds beforeSlowOnesAreGivenUp{9};
    constexpr std::string_view beginOfTls("\x16\x03\x01\x02\0\x01\0\x01\xfc\x03\x03", 11);
    const std::string beginnings[] = {"", "GET /", std::string(beginOfTls)};
    auto waitsForNobody = [&] {
        LanternServer besieged(folder.path + "/besieged", seed);
        std::deque<Client> slow;
        for (int i = 0; i < moreThanItHolds; ++i) slow.emplace_back(besieged.Address()).Send(beginnings[i % 3]);
        const Clock::time_point start = Clock::now();
        EXPECT_EQ(Client(besieged.Address()).Send(Proof("s")).Status(), 200);
        EXPECT_TRUE(besieged.End(SIGTERM));
        return Clock::now() - start < beforeSlowOnesAreGivenUp;
    };
    int tries = 1;  // a busy machine may need as long, but not each time
    while (!waitsForNobody() && tries < 5) ++tries;
    // Three slow tries are forgiven: a fourth makes tries 5.
    EXPECT_LT(tries, 5);
}

TEST_F(LanternServerTest, WhoeverAsksForMuchBreaksOffNobodyElse) {
    const std::string signIn = "/" + Token() + "/auth/player", read = Post("/" + Token("a2") + "/db/read?path=a", "1");
    Client friendly(server.Address());
    friendly.Send(read.substr(0, read.size() - 1));
    std::deque<Client> greedy;
    for (int i = 0; i < moreThanItHolds; ++i) greedy.emplace_back(server.Address()).Send(Post(signIn, SignUp(i)));
    EXPECT_EQ(Client(server.Address()).Send(Proof("s")).Status(), 200) << "so all others have arrived";
    // A 403 takes a whole request, so the unfinished one of before has outlived 850 others that
    // each want a password checked.
    EXPECT_EQ(friendly.Send("1").Status(), 403) << "that he may not read";
}

TEST_F(LanternServerTest, WhoeverSendsMuchAtOnceBreaksOffNobodysSave) {
    // Without its last byte a save stays pending: 2 MiB of the friend's and 80 times 512 KiB, or
    // 40 MiB, of the others.
    auto allButTheEnd = [](const std::string& token, std::size_t size) {
        const std::string save = Post("/" + token + "/db/set?path=usersData/a", std::string(size, 'x'));
        return save.substr(0, save.size() - 1);
    };
    Client friendly(server.Address());
    friendly.Send(allButTheEnd("his", 2 << 20));
    std::deque<Client> greedy;
    for (int i = 0; i < 80; ++i) greedy.emplace_back(server.Address()).Send(allButTheEnd("greedy", 512 << 10));
    EXPECT_EQ(Client(server.Address()).Send(Proof("s")).Status(), 200) << "so all others have arrived";
    EXPECT_EQ(friendly.Send("x").Status(), 401) << "all of it has come";
}

TEST_F(LanternServerTest, WhatAGameHasGivenUpReplacesNoLaterSaveOfAnotherDevice) {
    const std::string person = R"({"provider":"password","email":"kai@a.example","password":"123456"})";
    const std::string phone = "/" + Token(), tablet = "/" + Token("a2");
    const std::string place = "?path=usersData/" + Member("id", Ask(Post(phone + "/auth/create", person)));
    Ask(Post(tablet + "/auth/signIn", person));
    const std::string save = Post(phone + "/db/set" + place, "1");
    std::optional<Client> late(server.Address());
    late->Send(save.substr(0, save.size() - 1));
    Ask(Post(tablet + "/db/set" + place, "2"));
    // While the server stands still, both the last byte and the closing arrive, so on waking it
    // finds a complete save whose sender has gone. Without the pause it might handle the save
    // before the closing, and chance would decide.
    kill(server.Process(), SIGSTOP);
    late->Send("1");
    late.reset();
    kill(server.Process(), SIGCONT);
    EXPECT_TRUE(Ask(Post(phone + "/db/read" + place, "")).ends_with("\r\n2"));
}

TEST_F(LanternServerTest, WhatNeedsMoreMemoryThanThereIsEndsAlone) {
#if __has_feature(address_sanitizer)
    GTEST_SKIP() << "which ends the program where memory is short";
#endif
    std::size_t size, resident, shared, text, library, written;  // in pages
    std::ifstream("/proc/" + std::to_string(server.Process()) + "/statm") >> size >> resident >> shared >> text >>
        library >> written;
    // What the server has written already stays allowed, and 8 MiB more.
    const rlim_t most = written * std::size_t(getpagesize()) + (8 << 20);
    const rlimit limit{most, most};
    ASSERT_EQ(prlimit(server.Process(), RLIMIT_DATA, &limit, nullptr), 0);
    auto save = [](std::size_t length) { return Post("/token/db/set?path=usersData/a", std::string(length, 'x')); };
    std::deque<Client> begun;
    // Twenty saves announce 20 MiB together, far over the limit, but send about 200 characters
    // each, so reserving what is announced would fail here.
    for (int i = 0; i < 20; ++i) begun.emplace_back(server.Address()).Send(save(1 << 20).substr(0, 200));
    EXPECT_EQ(begun.back().Send(save(1 << 20).substr(200)).Status(), 401) << "what is only announced takes none";
    // A save of 8 MiB is allowed by its size, so it is memory that it lacks: its connection closes
    // unanswered, and the server serves the next client.
    EXPECT_EQ(Client(server.Address()).Send(save(8 << 20)).Answer(), "");
    EXPECT_EQ(Client(server.Address()).Send(Proof("s")).Status(), 200);
}

TEST_F(LanternServerTest, WhatAGameSendsInItsLastMomentIsKept) {
    const std::string token = "/" + Token(), path = "?path=arena/usersData/mainCharactersData/a1_Kai_";
    for (int i = 0; i < 30; ++i) {
        const std::string hero = path + std::to_string(i);
        // The client goes at once without reading the answer. That alone must not lose the save,
        // as here nobody has saved anything later; thirty heroes repeat the race.
        Client(server.Address()).Send(Post(token + "/db/set" + hero, R"({"displayName":"Kai","level":5,"power":90})"));
        std::string kept;
        for (int reads = 0; reads < 100 && kept.find("Kai") == kept.npos; ++reads)  // the first may overtake it
            kept = Client(server.Address()).Send(Post(token + "/db/read" + hero, "")).Answer();
        ASSERT_NE(kept.find("Kai"), kept.npos) << kept;
    }
}

TEST_F(LanternServerTest, WhatIsTooMuchIsRefusedBeforeItComes) {
    const std::string save = "/token/db/set?path=usersData/a", length = " HTTP/1.1\r\nContent-Length: ";
    std::string manyValues;
    // The path stands behind twenty values and isn't found there, so 20000 bytes are too many,
    // though a save to that path may have 8 MiB.
    for (int i = 0; i < 20; ++i) manyValues += std::to_string(i) + "=&";
    // Where a length is announced and no body follows, an answer at all shows that the header
    // decides. 8388609 is one byte over 8 MiB, and the last case sends exactly 8 MiB. Those with
    // 431 never end their line, so the server must stop by itself.
    const std::pair<std::string, int> cases[] = {
        {"POST /token" + length + "20000\r\n\r\n", 413},
        {"POST /token/db/set?" + manyValues + "path=usersData/a" + length + "20000\r\n\r\n", 413},  // isn't read on
        {"POST " + save + length + "8388609\r\n\r\n", 413},
        {"POST " + save + " HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", 411},
        {"GET /" + std::string(5'000, 'x'), 431},
        {"GET / HTTP/1.1\r\nA: " + std::string(5'000, 'x'), 431},
        {"\x16\x03\x01\x02 what speaks TLS\r\n\r\n", 400},
        {Post(save, std::string(8 << 20, 'x')), 401},  // the largest save is read, and then its sender isn't known
    };
    for (const auto& [request, status] : cases)
        EXPECT_EQ(Client(server.Address()).Send(request).Status(), status) << request.substr(0, 80);
}

TEST_F(LanternServerTest, ABackupOfARunningServerHasAllThatWasAnswered) {
    EXPECT_EQ(Client(server.Address()).Send(Proof("s")).Status(), 200);
    std::filesystem::create_directory(folder.path + "/copy");
    const std::string copy = folder.path + "/copy/backend.sqlite";
    EXPECT_EQ(std::system((program + " --data " + data + " --backup " + copy).c_str()), 0);
    LanternServer other(folder.path + "/copy", seed);
    EXPECT_EQ(Client(other.Address()).Send(Proof("another")).Status(), 403) << "the device is known there";
    EXPECT_NE(std::system((program + " --data " + folder.path + "/copy --admit a1:7b2c").c_str()), 0) << "half a key";
    EXPECT_EQ(Client(other.Address()).Send(Proof("s")).Status(), 200);
}

TEST_F(LanternServerTest, ItsOperatorComesToWriteHoweverBusyItIs) {
    EXPECT_EQ(Client(server.Address()).Send(Proof("s")).Status(), 200);
    service::Database database(data + "/backend.sqlite");
    std::optional<service::Transaction> busy(database);
    const std::string admit = program + " --data " + data + " --admit a1:" + std::string(64, 'a');
    std::future<int> admitted = std::async(std::launch::async, [&] { return std::system(admit.c_str()); });
    // If the command gave up meanwhile, its exit code would fail the check below. The transaction
    // has to end before get, as the command can't write until then.
    admitted.wait_for(std::chrono::seconds(6));  // longer than the server itself waits for others
    busy.reset();
    EXPECT_EQ(admitted.get(), 0);
}

TEST_F(LanternServerTest, ItsOperatorTypesANewPasswordTwiceThatTheGameTakes) {
    Ask(Post("/" + Token() + "/auth/player", SignUp(1)));
    auto isTaken = [&](const std::string& player, const std::string& typed) {
        // setsid takes the terminal away, so the program reads the passwords from the pipe, and -w
        // passes on its exit code. The doubled backslash leaves \n for printf to make a line end.
        const std::string withoutTerminal = "printf '" + typed + "' | setsid -w ";
        return std::system((withoutTerminal + program + " --data " + data + " --password " + player).c_str()) == 0;
    };
    // Each refusal has its own reason: the case of the name, five letters where six will do, and
    // two lines that differ.
    EXPECT_FALSE(isTaken("no1", "candle\\ncandle\\n")) << "capitals count";
    EXPECT_FALSE(isTaken("No1", "short\\nshort\\n"));
    EXPECT_FALSE(isTaken("No1", "candle\\ncandel\\n"));
    EXPECT_TRUE(isTaken("No1", "candle\\ncandle\\n"));
    const std::string signIn = R"({"name":"No1","password":"candle"})";
    EXPECT_EQ(Client(server.Address()).Send(Post("/" + Token() + "/auth/player", signIn)).Status(), 200);
}

// Where it can't even make its files beside the database.
TEST_F(LanternServerTest, AFullDiskIsCalledSo) {
    // unshare gives the shell user and mount namespaces of its own, so it may mount without root
    // and the disk goes when it ends. The quote stays open for what follows.
    const std::string inItsOwnWorld = "unshare --map-root-user --mount sh -c '";
    if (std::system((inItsOwnWorld + "mount -t tmpfs none /tmp'").c_str()) != 0) GTEST_SKIP() << "no small disk";
    // Its files must be at rest before they are copied.
    EXPECT_TRUE(server.End(SIGTERM));
    const std::string disk = folder.path + "/disk", told = folder.path + "/told";
    std::filesystem::create_directory(disk);
    // Fills a disk of 4 MiB beside the copied data until cat fails; the ! turns this failure into
    // success, so the chain goes on to the server. Its messages go to a file outside the full
    // disk.
    const std::string script = "mount -t tmpfs -o size=4m none " + disk + " && cp -r " + data + " " + disk +
                               " && ! cat /dev/zero >" + disk + "/rest && exec " + program + " --data " + disk +
                               "/server --seed " + seed + " --listen 127.0.0.1:0' 2>" + told;
    EXPECT_NE(std::system((inItsOwnWorld + script).c_str()), 0);
    std::stringstream text;
    text << std::ifstream(told).rdbuf();
    EXPECT_NE(text.str().find("the disk is full"), std::string::npos) << text.str();
}

}
