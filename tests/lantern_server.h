#pragma once
#include <csignal>
#include <filesystem>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

// The program lantern_server on 127.0.0.1, on any free port unless one is named. A new one on the same folder goes on
// where the last one was.
class LanternServer {
public:
    LanternServer(const std::string& data, const std::string& seed, const std::string& port = "0",
                  const std::string& gigabytes = "10") {
        std::string listen = "127.0.0.1:" + port;
        std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lantern_server";
        int output[2];
        if (pipe(output) != 0) return;
        process = fork();
        if (process == 0) {
            dup2(output[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--data", data.c_str(), "--listen", listen.c_str(), "--seed",
                  seed.c_str(), "--room", gigabytes.c_str(), nullptr);
            _exit(1);
        }
        close(output[1]);
        std::string line;  // "… --server HOST:PORT/WORD"
        for (char letter; read(output[0], &letter, 1) == 1 && letter != '\n';) line += letter;
        close(output[0]);
        address = "http://" + line.substr(line.rfind(' ') + 1);
    }
    ~LanternServer() { End(SIGTERM); }
    LanternServer(const LanternServer&) = delete;

    bool IsOpen() const { return address.size() > 7; }
    const std::string& Address() const { return address; }  // with the word that friends say
    std::string Port() const {
        const std::size_t port = address.rfind(':') + 1;
        return address.substr(port, address.rfind('/') - port);
    }
    pid_t Process() const { return process; }

    // True when it has ended as asked, without a fault.
    bool End(int signal) {
        int status = 0;
        if (process > 0) {
            kill(process, signal);
            waitpid(process, &status, 0);
        }
        process = 0;
        return status == 0;
    }

private:
    pid_t process = 0;
    std::string address;
};
