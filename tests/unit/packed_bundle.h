/*
 * Packs one text into a zip archive by way of a temporary file and returns the archive's bytes.
 */
#pragma once
#include "engine/io/files.h"
#include <filesystem>
#include <zip.h>

// The bytes of a bundle that holds one text, "Downloaded/Word".
inline std::string PackedBundle(const std::string& text) {
    // The process id keeps test programs running side by side from sharing the file.
    const std::string file = (std::filesystem::temp_directory_path() / fmt::format("bundle-{}", getpid())).string();
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    // libzip does not copy the buffer and reads it in zip_close, so `text` must live until then.
    zip_file_add(archive, "Downloaded/Word.txt", zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_close(archive);
    std::string bytes = engine::files::Read(file);
    engine::files::Delete(file);
    return bytes;
}
