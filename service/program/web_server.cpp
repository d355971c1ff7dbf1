/*
 * Serves HTTP, one request to a connection, on a single event loop. Accept starts a Serve
 * coroutine for a new socket; its Exchange registers itself in `exchanges` and passes through
 * AnswerTo, Send and Part until an exception ends it. The request itself is handled on a lane's
 * thread, and the Job is what both threads touch: its atomic flag decides who owns the request,
 * and its timer wakes the coroutine. The rest of the bookkeeping belongs to the loop's thread,
 * where Hold counts bytes and closes the greediest caller's exchanges when too many are held.
 */
#include "service/program/web_server.h"
#include "service/program/lane.h"
#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast.hpp>
#include <algorithm>
#include <atomic>
#include <cmath>
#include <list>
#include <unordered_map>

namespace service {

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using net::ip::tcp;
using std::chrono::seconds;
using Clock = std::chrono::steady_clock;

// Takes memory for what has come, not for what is announced.
struct GrowingBody : http::string_body {
    struct reader : http::string_body::reader {
        using http::string_body::reader::reader;
        // Hides the init of string_body's reader, which would reserve the announced length at
        // once. The error must still be cleared, for the parser looks at it afterwards.
        void init(const boost::optional<std::uint64_t>&, beast::error_code& error) { error = {}; }
    };
};
using HttpRequest = http::request<GrowingBody>;
using HttpParser = http::request_parser<GrowingBody>;

constexpr int usualPort = 8480;  // which games take if none is named
constexpr std::size_t mostConnections = 800;
// Compared with the sum of what the exchanges hold. With 800 connections that leaves about 41 KB
// for each on average.
constexpr std::size_t mostUnderWay = 32 << 20;  // bytes, of all exchanges together
constexpr std::size_t mostHeader = 4 << 10;
constexpr std::size_t mostAtOnce = 64 << 10;
// Covers the TLS handshake too, since AnswerTo starts this time before it calls Greet.
constexpr seconds timeOfHeader{10};
constexpr seconds timeOfBody{40};  // the game gives up after 30
constexpr seconds timeOfAnswer{40};
constexpr seconds timeToLeave{2};
constexpr seconds timeToEnd{2};

constexpr const char* noMemory = "no memory is left for a request, so it isn't answered";

// How far an exchange has come, which decides whether it may be closed: End spares those in
// Handling and Answering for a moment, and CloseFirst can't touch one whose job a lane has taken.
enum class Step { Receiving, Handling, Answering, Leaving };

// What a client sends and is sent, by TLS if it has begun with that.
struct Line {
    using executor_type = beast::tcp_stream::executor_type;
    using Secure = net::ssl::stream<beast::tcp_stream&>;

    // With its executor, async_read_some and async_write_some, a Line is a stream to Beast, so the
    // same HTTP code reads and writes with and without TLS.
    executor_type get_executor() { return plain.get_executor(); }
    template <class Buffers, class Token>
    auto async_read_some(const Buffers& buffers, Token&& token) {
        return secure ? secure->async_read_some(buffers, std::forward<Token>(token))
                      : plain.async_read_some(buffers, std::forward<Token>(token));
    }
    template <class Buffers, class Token>
    auto async_write_some(const Buffers& buffers, Token&& token) {
        return secure ? secure->async_write_some(buffers, std::forward<Token>(token))
                      : plain.async_write_some(buffers, std::forward<Token>(token));
    }

    beast::tcp_stream& plain;
    // Wraps `plain` by reference, so a time limit set on the plain stream, or closing it, also
    // ends what is under way by TLS.
    std::optional<Secure> secure = {};
};

// The name goes into the JSON unescaped, so pass plain words only. Refuse(unauthorized,
// "Uninvited") gives status 401 and {"code":1,"name":"Uninvited"}.
static Answer Refuse(http::status status, const std::string& name) {
    return {int(status), R"({"code":1,"name":")" + name + "\"}"};
}

// To what isn't HTTP. There is no answer for a client that has gone or was too slow.
static Answer Refuse(const beast::error_code& error) {
    if (error == http::error::body_limit) return Refuse(http::status::payload_too_large, "TooLarge");
    if (error == http::error::header_limit || error == http::error::buffer_overflow)
        return Refuse(http::status::request_header_fields_too_large, "TooLarge");
    // Errors of the HTTP parser share one category, borrowed here from bad_method; timeouts and
    // broken connections have others and are thrown on, which ends Serve without an answer. So is
    // end_of_stream, which is of this category but means that the client closed before it sent a
    // request.
    const bool isWrong = error.category() == make_error_code(http::error::bad_method).category();
    if (!isWrong || error == http::error::end_of_stream) throw beast::system_error(error);
    return Refuse(http::status::bad_request, "BadRequest");
}

// A home has all addresses of IPv6 that begin with the same 64 bits.
static std::string CallerAt(const net::ip::address& address) {
    // A socket for IPv6 shows IPv4 clients as mapped addresses. Cut to 64 bits these would all
    // become the same caller, so they keep their whole address.
    if (address.is_v4() || address.to_v6().is_v4_mapped()) return address.to_string();
    return net::ip::network_v6(address.to_v6(), 64).canonical().to_string();
}

// By TLS, all that follows a request is its client's farewell.
static bool HasLeft(Line& line) {
    char next;
    // Looks at one byte without waiting and without taking it. 0 is the client's orderly end,
    // EAGAIN a client that quietly waits, any other error a broken connection. Without TLS,
    // further bytes don't count as leaving.
    const ssize_t unread = recv(line.plain.socket().native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return unread == 0 || (unread < 0 && errno != EAGAIN) || (unread > 0 && line.secure);
}

class WebServer::House {
public:
    House(const std::string& host, int port, const std::string& certificate, Door& door, Handle handle, Report report)
        : door(door), handle(std::move(handle)), report(std::move(report)) {
        tls.use_certificate_chain(net::buffer(certificate));
        tls.use_private_key(net::buffer(certificate), net::ssl::context::pem);
        SSL_CTX_set1_groups_list(tls.native_handle(), "X25519:P-256");  // others take the server ten times as long
        SSL_CTX_set_num_tickets(tls.native_handle(), 0);                // nobody comes back to a connection
        // Listens before Run is called, so a port that can't be had fails the constructor, Address
        // has its answer at once, and early callers wait in the system's queue.
        Listen(host, port);
    }

    std::string Address() {
        const std::string host = Host();
        if (home.port() == usualPort) return host;
        // An IPv6 host gets brackets when a port follows, or its last colon couldn't be told from
        // the one before the port.
        const bool hasColons = host.find(':') != host.npos;
        return (hasColons ? '[' + host + ']' : host) + ':' + std::to_string(home.port());
    }

    void Run(Lane::Job everyMinute) {
        Lane upkeep;  // ends before Run returns, for its job uses what is the caller's
        endSignals.async_wait([this](const beast::error_code& error, int) {
            if (!error) End();
        });
        // Accept returns normally once isEnding is set. Any earlier failure, even a bad_alloc,
        // goes on from here as a runtime_error, which the catch below doesn't hold, so it leaves
        // Run.
        net::co_spawn(loop, Accept(), [this](const std::exception_ptr& failure) {
            if (failure && !isEnding)
                throw std::runtime_error("nobody can be let in any more");  // so it is started again
        });
        // Repeat keeps a reference to `upkeep`, which is gone after Run. It would touch it only
        // when resumed, and for that the loop must run.
        net::co_spawn(loop, Repeat(upkeep, std::move(everyMinute)), net::detached);
        while (!loop.stopped()) {
            try {
                // Returns when the loop has been stopped. An exception leaves the loop unstopped,
                // so after a bad_alloc the next round goes on with the other connections.
                loop.run();
            } catch (const std::bad_alloc&) {  // has ended the exchange that needed it
                report(noMemory);
            }
        }
    }

private:
    void Listen(const std::string& host, int port) {
        try {
            acceptor = tcp::acceptor(loop, *tcp::resolver(loop).resolve(host, std::to_string(port)).begin());
            // Asks the socket rather than trusting `port`, since for port 0 the system has picked
            // one.
            home = acceptor.local_endpoint();
        } catch (const beast::system_error& error) {
            // Tries again once at most: the second call has another host, so its failure ends in
            // the message below.
            if (host == "::") return Listen("0.0.0.0", port);  // this computer may have no IPv6
            throw std::runtime_error("can't listen on " + host + ":" + std::to_string(port) + ", " +
                                     error.code().message());
        }
    }

    // Of several addresses it is the one from which this computer would call others; without a network, its name.
    std::string Host() {
        if (!home.address().is_unspecified()) return home.address().to_string();
        // Connecting a UDP socket makes the system choose a route, and with it the local address.
        // connect also opens the socket for the family of the address, so each try has a fresh
        // one.
        for (const char* other : {"192.0.2.1", "2001:db8::1"}) {
            net::ip::udp::socket caller(loop);
            beast::error_code error;
            caller.connect({net::ip::make_address(other), 9}, error);  // which sends nothing
            if (!error) return caller.local_endpoint().address().to_string();
        }
        return net::ip::host_name();
    }

    // A request that waits for its lane. The thread that takes it first may handle it or throw it away.
    struct Job {
        Request request;
        net::steady_timer end;  // its exchange waits until that is cancelled
        // Whoever turns this from false to true owns `request`: the lane's thread to handle it, or
        // the loop's thread to drop it.
        std::atomic<bool> isTaken = false;
        Answer answer = {};

        // False if the lane's thread was faster. Otherwise Handled wakes up with an empty answer,
        // which isn't sent: CloseFirst closes the stream next, and Hold throws when Send calls it.
        bool Drop() {
            if (isTaken.exchange(true)) return false;
            const Request dropped = std::move(request);  // an assignment would keep its memory
            end.cancel();
            return true;
        }
    };

    // One connection, which brings one request.
    struct Exchange {
        // Members are set up in the order of their declaration: `caller` reads the address before
        // `stream` takes the socket, and `place` comes last. If the client has already gone,
        // remote_endpoint throws before the exchange is in the list, and there is nothing to undo.
        Exchange(House& house, tcp::socket socket)
            : house(house),
              caller(CallerAt(socket.remote_endpoint().address())),
              stream(std::move(socket)),
              place(house.Enter(*this)) {}
        ~Exchange() { house.Leave(*this); }
        // The list holds its address, so it can be neither copied nor moved.
        Exchange(const Exchange&) = delete;

        // In ticks of the clock; the unit doesn't matter, as ages are only weighed against each
        // other.
        double Age(Clock::time_point now) const { return double((now - start).count()); }

        House& house;
        std::string caller;  // by its address, until it shows a token
        const Clock::time_point start = Clock::now();
        beast::tcp_stream stream;
        Line line{stream};
        beast::flat_buffer buffer{mostAtOnce};
        Step step = Step::Receiving;
        // Its part of `underWay`: the bytes of the body so far, then those of the answer. Change
        // both together.
        std::size_t held = 0;
        std::shared_ptr<Job> job;
        const std::list<Exchange*>::iterator place;
    };

    std::list<Exchange*>::iterator Enter(Exchange& exchange) { return exchanges.insert(exchanges.end(), &exchange); }

    void Leave(Exchange& exchange) {
        // Whoever was closed by CloseFirst has `held` at 0 by now, so nothing is subtracted twice.
        underWay -= exchange.held;
        exchanges.erase(exchange.place);
        if (isEnding && exchanges.empty()) loop.stop();
    }

    // Sets what the exchange holds, rather than adding to it, then makes room if the sum is too
    // large. Throws if the exchange is closed, before or by this very call.
    void Hold(Exchange& exchange, std::size_t bytes) {
        if (!exchange.stream.socket().is_open()) throw beast::system_error(net::error::operation_aborted);
        // Also right when it shrinks: from 1000 bytes to 0 the unsigned difference wraps around,
        // and adding it takes 1000 away.
        underWay += bytes - exchange.held;
        exchange.held = bytes;
        auto held = [](const Exchange& other) { return double(other.held); };
        // Old exchanges weigh more: 200 KB in one that is 20 seconds old (4000) go before 1000 KB
        // in one of 2 seconds (2000).
        auto weight = [now = Clock::now()](const Exchange& other) { return double(other.held) * other.Age(now); };
        constexpr const char* fault =
            "too much is under way at once, so whoever has most of it loses what takes much room for long";
        while (underWay > mostUnderWay && CloseOfGreediest(fault, held, weight)) continue;
        if (!exchange.stream.socket().is_open()) throw beast::system_error(net::error::operation_aborted);
    }

    // The one that weighs most, if any weighs something.
    template <class Weight>
    bool CloseFirst(const Weight& weight) {
        Exchange* heaviest = nullptr;
        // decltype doesn't evaluate its operand, so the null pointer isn't followed. This is the
        // zero of whatever the weight returns: a bool or a pair.
        auto most = decltype(weight(*heaviest)){};
        for (Exchange* exchange : exchanges) {
            // Closed exchanges stay in the list until their coroutine ends, so they are passed
            // over here. In Handling `job` is set, for Send changes the step before it resets the
            // job.
            const bool canBeClosed =
                exchange->stream.socket().is_open() && (exchange->step != Step::Handling || !exchange->job->isTaken);
            const auto its = canBeClosed ? weight(*exchange) : most;
            // Among equals the first found stays, which is the oldest.
            if (its <= most) continue;
            heaviest = exchange;
            most = its;
        }
        if (!heaviest) return false;
        // The lane's thread may take the job between the look above and Drop. True makes a loop
        // try again, and this exchange is then passed over.
        if (heaviest->step == Step::Handling && !heaviest->job->Drop()) return true;  // is taken now
        // Given back now, not in Leave, which comes only when the coroutine resumes; until then
        // Hold would go on closing others.
        underWay -= std::exchange(heaviest->held, 0);
        heaviest->stream.close();
        return true;
    }

    // The caller with the largest share gives way, with what weighs most of his.
    template <class Share, class Weight>
    bool CloseOfGreediest(const char* fault, const Share& share, const Weight& weight) {
        // The keys are views of the exchanges' own `caller`, valid as nothing here changes or
        // removes one.
        std::unordered_map<std::string_view, double> shares;
        for (const Exchange* exchange : exchanges) shares[exchange->caller] += share(*exchange);
        const bool isClosed = CloseFirst([&](const Exchange& exchange) {
            const double its = weight(exchange);
            // Pairs compare the share first and the weight second. An exchange that weighs nothing
            // gets the zero pair and isn't chosen, however large its caller's share.
            return its > 0 ? std::pair(std::floor(shares[exchange.caller]), its) : std::pair(0., 0.);
        });
        if (isClosed) report(fault);
        return isClosed;
    }

    // A game has a few at once, and weighs no more than a stranger with a single one.
    void CloseOneOfMany() {
        constexpr double few = 8;
        CloseOfGreediest(
            "too many connections at once, so whoever has most of them loses his oldest",
            [](const Exchange&) { return 1 / few; },
            [now = Clock::now()](const Exchange& exchange) { return exchange.Age(now); });
    }

    net::awaitable<void> Accept() {
        while (!isEnding) {
            beast::error_code error;
            tcp::socket socket = co_await acceptor.async_accept(net::redirect_error(net::use_awaitable, error));
            if (!error) {
                Welcome(std::move(socket));
            } else if (!isEnding) {  // no file handles are left
                CloseOneOfMany();
                // Without a pause, an accept that keeps failing would be repeated at once, over
                // and over.
                co_await Pause(std::chrono::milliseconds(10));
            }
        }
    }

    void Welcome(tcp::socket socket) {
        try {
            // Starting a coroutine takes memory. If the bad_alloc got out of here it would end
            // Accept, and Run with it, instead of losing one client.
            net::co_spawn(loop, Serve(std::move(socket)), net::detached);
        } catch (const std::bad_alloc&) {
            report(noMemory);
        }
    }

    net::awaitable<void> Repeat(Lane& lane, Lane::Job everyMinute) {
        while (true) {
            co_await Pause(std::chrono::minutes(1));
            lane.Add("", everyMinute);
        }
    }

    net::awaitable<void> Pause(std::chrono::milliseconds time) {
        net::steady_timer timer(loop, time);
        co_await timer.async_wait(net::use_awaitable);
    }

    net::awaitable<void> Serve(tcp::socket socket) {
        try {
            Exchange exchange(*this, std::move(socket));
            // The new exchange is already counted, so the 801st makes one give way.
            if (exchanges.size() > mostConnections) CloseOneOfMany();
            exchange.stream.socket().set_option(tcp::no_delay(true));
            Answer answer = co_await AnswerTo(exchange);
            co_await Send(exchange, std::move(answer));
            co_await Part(exchange);
        } catch (const std::exception&) {  // the client has gone, was too slow or had to give way
        }
    }

    // A game begins with TLS. One of a former version speaks plain HTTP, and so may a proxy before the server.
    net::awaitable<void> Greet(Exchange& exchange) {
        if (!co_await beast::async_detect_ssl(exchange.stream, exchange.buffer, net::use_awaitable)) co_return;
        Line::Secure& secure = exchange.line.secure.emplace(exchange.stream, tls);
        // The detection has read the first bytes of the handshake into the buffer, so they are
        // handed over here, and what the handshake used is removed. Without TLS they stay for the
        // header's parser.
        exchange.buffer.consume(
            co_await secure.async_handshake(net::ssl::stream_base::server, exchange.buffer.data(), net::use_awaitable));
    }

    net::awaitable<Answer> AnswerTo(Exchange& exchange) {
        HttpParser parser;
        parser.header_limit(mostHeader);
        parser.body_limit(mostBody);
        exchange.stream.expires_after(timeOfHeader);
        co_await Greet(exchange);
        beast::error_code error;
        co_await http::async_read_header(exchange.line, exchange.buffer, parser,
                                         net::redirect_error(net::use_awaitable, error));
        if (error) co_return Refuse(error);
        HttpRequest& request = parser.get();
        const std::optional<std::string> target = door.Behind(request.target());
        if (!target) co_return Refuse(http::status::unauthorized, "Uninvited");
        // A chunked body doesn't tell its size ahead, so the limit below couldn't be applied
        // before reading.
        if (parser.chunked()) co_return Refuse(http::status::length_required, "LengthRequired");
        if (parser.content_length().value_or(0) > MostBytesOfBody(*target))
            co_return Refuse(http::status::payload_too_large, "TooLarge");
        // Searching from 1 skips the leading slash: "/abc/x" makes the caller "/abc". Without a
        // second slash he stays known by his address.
        const std::size_t endOfToken = target->find('/', 1);
        if (endOfToken != target->npos) exchange.caller = target->substr(0, endOfToken);
        co_await ReceiveBody(exchange, parser);
        // Must come before the next statement, which moves the body away.
        Lane& lane = ChecksPassword(*target, request.body()) ? passwords : hall;
        exchange.job = std::make_shared<Job>(Request{request.method_string(), *target, std::move(request.body()), 0,
                                                     exchange.start, HasLeft(exchange.line)},
                                             net::steady_timer(loop, Clock::time_point::max()));
        co_return co_await Handled(exchange, lane);
    }

    net::awaitable<void> ReceiveBody(Exchange& exchange, HttpParser& parser) {
        exchange.stream.expires_after(timeOfBody);
        // Such a client waits for leave before it sends the body. It comes after the checks in
        // AnswerTo, so a refused client isn't asked for one.
        if (beast::iequals(parser.get()[http::field::expect], "100-continue")) {
            http::response<http::empty_body> goOn(http::status::continue_, 11);
            co_await http::async_write(exchange.line, goOn, net::use_awaitable);
        }
        exchange.buffer.reserve(std::min<std::size_t>(parser.content_length().value_or(0), mostAtOnce));
        while (!parser.is_done()) {
            co_await http::async_read_some(exchange.line, exchange.buffer, parser, net::use_awaitable);
            Hold(exchange, parser.get().body().size());
        }
    }

    net::awaitable<Answer> Handled(Exchange& exchange, Lane& lane) {
        exchange.step = Step::Handling;
        const std::shared_ptr<Job> job = exchange.job;
        // The closure shares the Job, which thus outlives the exchange if need be. A job dropped
        // while it waited is skipped by its lane.
        lane.Add(exchange.caller, [this, job] {
            if (job->isTaken.exchange(true)) return;
            job->answer = handle(std::move(job->request));
            // Posted, because the timer belongs to the loop's thread. That thread is busy with
            // this coroutine until it waits below, so the cancel can't come too early and be lost.
            net::post(loop, [job] { job->end.cancel(); });
        });
        beast::error_code error;
        // Being cancelled is the normal end of this wait; without redirect_error it would throw.
        co_await job->end.async_wait(net::redirect_error(net::use_awaitable, error));
        co_return std::move(job->answer);
    }

    net::awaitable<void> Send(Exchange& exchange, Answer answer) {
        exchange.step = Step::Answering;
        exchange.job.reset();
        // Replaces the request's bytes by the answer's in the count, and must read the size before
        // the body is moved.
        Hold(exchange, answer.body.size());
        http::response<http::string_body> response(http::int_to_status(answer.status), 11, std::move(answer.body));
        response.set(http::field::content_type, "application/json");
        response.keep_alive(false);
        response.prepare_payload();
        exchange.stream.expires_after(timeOfAnswer);
        co_await http::async_write(exchange.line, response, net::use_awaitable);
    }

    // A client that still sends would lose the answer if its connection were simply closed.
    net::awaitable<void> Part(Exchange& exchange) {
        exchange.step = Step::Leaving;
        Hold(exchange, 0);
        exchange.stream.socket().shutdown(tcp::socket::shutdown_send);
        exchange.stream.expires_after(timeToLeave);
        // Throws away what still comes, read below TLS. The loop ends by an exception, at the
        // client's end or after timeToLeave, and Serve catches it.
        while (true) {
            exchange.buffer.clear();
            co_await exchange.stream.async_read_some(exchange.buffer.prepare(mostHeader), net::use_awaitable);
        }
    }

    // What has been asked is still answered, if that is quickly done.
    void End() {
        // Set before the acceptor closes, so that Accept takes its aborted wait for the end and
        // not for a lack of file handles.
        isEnding = true;
        acceptor.close();
        auto isIdle = [](const Exchange& other) {
            return other.step == Step::Receiving || other.step == Step::Leaving;
        };
        while (CloseFirst(isIdle)) continue;
        // Closed exchanges are still in the list until their coroutines end, and the last one to
        // leave stops the loop. With an empty list nobody would.
        if (exchanges.empty()) return loop.stop();
        lastMoment.expires_after(timeToEnd);
        lastMoment.async_wait([this](const beast::error_code&) { loop.stop(); });
    }

    Door& door;
    const Handle handle;
    const Report report;
    std::list<Exchange*> exchanges;  // in the order of their arrival
    std::size_t underWay = 0;
    bool isEnding = false;
    net::ssl::context tls{net::ssl::context::tlsv13_server};
    // Destroying the loop destroys coroutines still suspended in it, and their exchanges call
    // Leave. So `exchanges`, `underWay` and `isEnding` must be declared before it.
    net::io_context loop{1};
    net::signal_set endSignals{loop, SIGINT, SIGTERM};  // kept until Run, from the first moment on
    tcp::acceptor acceptor{loop};
    tcp::endpoint home;  // where it listens
    net::steady_timer lastMoment{loop};
    // Declared last and so destroyed first, while `loop` and `handle`, which their jobs use, still
    // exist.
    Lane hall, passwords;
};

WebServer::WebServer(const std::string& host, int port, const std::string& certificate, Door& door, Handle handle,
                     Report report)
    : house(std::make_unique<House>(host, port, certificate, door, std::move(handle), std::move(report))) {}
// Defined here, where House is complete, as unique_ptr needs it to delete one.
WebServer::~WebServer() = default;

std::string WebServer::Address() const { return house->Address(); }
void WebServer::Run(std::function<void()> everyMinute) { house->Run(std::move(everyMinute)); }

}
