#include "engine/io/files.h"
#include "engine/core/log.h"
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <system_error>
#include <unistd.h>
#include <sys/file.h>
#include <sys/stat.h>

namespace engine::files {

static constexpr std::string_view frameHead("\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0\6\1\0\0\0", 22);
static constexpr char frameEnd = 0x0B;

[[noreturn]] static void Fail(const char* doing, const std::string& path, int code = errno) {
    Raise(ErrorKind::InvalidOperation, fmt::format("{} {}: {}", doing, path, std::generic_category().message(code)));
}

// One open file, closed on every way out.
struct Opened {
    int file;
    Opened(const std::string& path, int flags) : file(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    ~Opened() {
        if (file >= 0) close(file);
    }
};

// Where the folder belongs, also while it can't be made: another place would begin another account.
static std::string UsualFolder() {
    if (char* found = SDL_GetPrefPath("", "lantern-road")) {
        std::string path = found;
        SDL_free(found);
        while (path.size() > 1 && path.back() == '/') path.pop_back();
        return path;
    }
    if (const char* data = std::getenv("XDG_DATA_HOME")) return fmt::format("{}/lantern-road", data);
    const char* home = std::getenv("HOME");
    return home ? fmt::format("{}/.local/share/lantern-road", home) : ".";
}

static std::string& Folder() {
    static std::string folder = UsualFolder();
    return folder;
}
const std::string& Persistent() { return Folder(); }
void SetPersistent(std::string folder) { Folder() = std::move(folder); }

bool Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

bool IsMissing(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) == 0) return false;
    if (errno != ENOENT) Fail("can't reach", path);
    // A link that leads nowhere stands for a drive that isn't there.
    for (std::filesystem::path part = path; part.has_relative_path(); part = part.parent_path())
        if (lstat(part.c_str(), &status) == 0 && stat(part.c_str(), &status) != 0) Fail("can't reach", part);
    return true;
}

bool LockPersistent() {
    std::error_code error;
    std::filesystem::create_directories(Persistent(), error);
    const int folder = open(Persistent().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open
    if (folder < 0) return true;  // the first file that is needed there tells of it
    if (flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
    close(folder);
    return false;
}

std::string Read(const std::string& path) {
    Opened in(path, O_RDONLY);
    if (in.file < 0) Fail("can't open", path);
    std::string content;
    for (;;) {
        std::size_t size = content.size(), room = std::max<std::size_t>(1 << 16, size);
        content.resize(size + room);
        ssize_t got = read(in.file, content.data() + size, room);
        content.resize(size + std::max<ssize_t>(0, got));
        if (got < 0 && errno != EINTR) Fail("can't read", path);
        if (got == 0) return content;
    }
}

std::string ReadText(const std::string& path) {
    std::string text = Read(path);
    if (text.starts_with(mark)) text.erase(0, mark.size());
    return text;
}

void Write(const std::string& path, std::string_view content) {
    auto folder = std::filesystem::path(path).parent_path();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    const std::string beside = path + ".new";
    {
        Opened out(beside, O_WRONLY | O_CREAT | O_TRUNC);
        if (out.file < 0) Fail("can't write", beside);
        while (!content.empty()) {
            ssize_t put = write(out.file, content.data(), content.size());
            if (put < 0 && errno != EINTR) {
                int code = errno;
                unlink(beside.c_str());
                Fail("can't write", beside, code);
            }
            content.remove_prefix(std::max<ssize_t>(0, put));
        }
        if (fsync(out.file) != 0) Fail("can't flush", beside);
    }
    if (rename(beside.c_str(), path.c_str()) != 0) Fail("can't replace", path);
}

void Delete(const std::string& path) {
    if (unlink(path.c_str()) != 0 && errno != ENOENT) Fail("can't delete", path);
}

std::string MoveAside(const std::string& path) {
    std::string name;
    for (int i = 1; name.empty() || Exists(name); ++i) name = fmt::format("{}.unreadable{}", path, i);
    if (rename(path.c_str(), name.c_str()) != 0) Fail("can't move aside", path);
    return name;
}

std::string Frame(std::string_view text) {
    std::string bytes(frameHead);
    std::size_t length = text.size();
    for (; length > 0x7F; length >>= 7) bytes += char(0x80 | (length & 0x7F));
    bytes += char(length);
    return bytes.append(text) += frameEnd;
}

std::string Unframe(std::string_view bytes) {
    std::size_t at = frameHead.size(), length = 0;
    bool more = bytes.starts_with(frameHead);
    for (int shift = 0; more && shift < 35 && at < bytes.size(); shift += 7) {
        length |= std::size_t(bytes[at] & 0x7F) << shift;
        more = bytes[at++] & 0x80;
        if (!more && length < bytes.size() - at && bytes[at + length] == frameEnd)
            return std::string(bytes.substr(at, length));
    }
    Raise(ErrorKind::BadData, "this is no framed text");
}

}
