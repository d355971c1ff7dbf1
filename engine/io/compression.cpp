#include "engine/io/compression.h"
#include "engine/core/error.h"
#include <algorithm>
#include <lzma.h>
#include <sodium.h>
#include <zlib.h>

namespace engine::compression {

static constexpr int gzipWindow = MAX_WBITS + 16;

[[noreturn]] static void Damaged(const char* what) { Raise(ErrorKind::BadData, what); }

// Runs a coder until step(out, size) says that it has ended, over a buffer that grows with the output.
template <class Step>
static std::string Grow(std::size_t first, std::size_t limit, Step step) {
    std::string out(std::min(std::max<std::size_t>(first, 256), limit + 1), '\0');
    std::size_t size = 0;
    while (!step(out, size)) {
        if (size < out.size()) continue;
        if (size > limit) Damaged("compressed data is larger than expected");
        out.resize(std::min(out.size() * 2, limit + 1));
    }
    if (size > limit) Damaged("compressed data is larger than expected");
    out.resize(size);
    return out;
}

std::string Gzip(std::string_view data) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string out(deflateBound(&stream, data.size()), '\0');
    stream.next_in = (Bytef*)data.data();
    stream.avail_in = uInt(data.size());
    stream.next_out = (Bytef*)out.data();
    stream.avail_out = uInt(out.size());
    int result = deflate(&stream, Z_FINISH);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) Raise(ErrorKind::InvalidOperation, "can't compress");
    out.resize(stream.total_out);
    return out;
}

std::string Gunzip(std::string_view data, std::size_t limit) {
    struct Stream : z_stream {
        ~Stream() { inflateEnd(this); }
    } stream{};
    if (inflateInit2(&stream, gzipWindow) != Z_OK) throw std::bad_alloc();
    stream.next_in = (Bytef*)data.data();
    stream.avail_in = uInt(data.size());
    return Grow(data.size() * 4, limit, [&](std::string& out, std::size_t& size) {
        const uInt room = uInt(out.size() - size);
        stream.next_out = (Bytef*)out.data() + size;
        stream.avail_out = room;
        int result = inflate(&stream, Z_NO_FLUSH);
        size += room - stream.avail_out;
        if (result == Z_STREAM_END) return true;
        if (result != Z_OK || (stream.avail_in == 0 && stream.avail_out > 0)) Damaged("gzip data is damaged");
        return false;
    });
}

static void Room(lzma_stream& stream, std::string& out, std::size_t& size) {
    stream.next_out = (std::uint8_t*)out.data() + size;
    stream.avail_out = out.size() - size;
}

std::string Lzma(std::string_view data) {
    lzma_options_lzma options{};
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    options.dict_size = 2 << 20;
    options.nice_len = 128;
    options.ext_flags = 0;  // no end marker
    options.ext_size_low = std::uint32_t(data.size());
    options.ext_size_high = std::uint32_t(std::uint64_t(data.size()) >> 32);
    const lzma_filter filters[] = {{LZMA_FILTER_LZMA1EXT, &options}, {LZMA_VLI_UNKNOWN, nullptr}};
    struct Stream : lzma_stream {
        ~Stream() { lzma_end(this); }
    } stream{};
    if (lzma_raw_encoder(&stream, filters) != LZMA_OK) Raise(ErrorKind::InvalidOperation, "can't compress");
    stream.next_in = (const std::uint8_t*)data.data();
    stream.avail_in = data.size();
    std::string head(1, char((options.pb * 5 + options.lp) * 9 + options.lc));
    for (int i = 0; i < 4; ++i) head += char(options.dict_size >> (8 * i));
    for (int i = 0; i < 8; ++i) head += char(std::uint64_t(data.size()) >> (8 * i));
    return head + Grow(data.size() / 2, SIZE_MAX / 2, [&](std::string& out, std::size_t& size) {
               Room(stream, out, size);
               auto result = lzma_code(&stream, LZMA_FINISH);
               size = out.size() - stream.avail_out;
               if (result != LZMA_OK && result != LZMA_STREAM_END) Raise(ErrorKind::InvalidOperation, "can't compress");
               return result == LZMA_STREAM_END;
           });
}

// The head may ask for a dictionary of 4 GB, which would cost time even for an empty text. None needs to be larger than
// what may come out.
static std::string WithFittingDictionary(std::string_view data, std::size_t limit) {
    std::uint64_t size = 0;
    for (int i = 0; i < 4; ++i) size |= std::uint64_t(std::uint8_t(data[1 + i])) << (8 * i);
    size = std::min<std::uint64_t>(size, limit);
    std::string changed(data);
    for (int i = 0; i < 4; ++i) changed[1 + i] = char(size >> (8 * i));
    return changed;
}

std::string Unlzma(std::string_view data, std::size_t limit) {
    if (data.size() < 5) Damaged("input .lzma is too short");
    if (data.size() < 13) Damaged("Can't Read 1");
    struct Stream : lzma_stream {
        ~Stream() { lzma_end(this); }
    } stream{};
    const std::uint64_t mostMemory = std::uint64_t(limit) + (1 << 20);
    if (lzma_alone_decoder(&stream, mostMemory) != LZMA_OK) throw std::bad_alloc();
    const std::string input = WithFittingDictionary(data, limit);
    stream.next_in = (const std::uint8_t*)input.data();
    stream.avail_in = input.size();
    return Grow(data.size() * 4, limit, [&](std::string& out, std::size_t& size) {
        Room(stream, out, size);
        auto result = lzma_code(&stream, LZMA_FINISH);
        size = out.size() - stream.avail_out;
        if (result == LZMA_STREAM_END) return true;
        if (result != LZMA_OK || (stream.avail_in == 0 && stream.avail_out > 0)) Damaged("LZMA data is damaged");
        return false;
    });
}

std::string Base64(std::string_view data) {
    std::string text(sodium_base64_encoded_len(data.size(), sodium_base64_VARIANT_ORIGINAL), '\0');
    sodium_bin2base64(text.data(), text.size(), (const unsigned char*)data.data(), data.size(),
                      sodium_base64_VARIANT_ORIGINAL);
    text.pop_back();  // the zero at its end
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string data(text.size(), '\0');
    std::size_t size = 0;
    int failed = sodium_base642bin((unsigned char*)data.data(), data.size(), text.data(), text.size(), nullptr, &size,
                                   nullptr, sodium_base64_VARIANT_ORIGINAL);
    if (failed) Damaged("text is no Base64");
    data.resize(size);
    return data;
}

}
