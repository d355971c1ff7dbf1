/*
 * Sends texts, the empty one included, through compression and back, and expects an error for
 * input that cannot be unpacked.
 */
#include "game/ui_services/zip.h"
#include "engine/io/compression.h"
#include <gtest/gtest.h>

using namespace ui_services;

TEST(Zip, TextsComeBackAndDamagedOnesRaise) {
    for (std::string text : {std::string(), std::string("abc"), std::string("Đèn lồng ☀"), std::string(50000, 'x')}) {
        EXPECT_EQ(Zip::DecompressString(Zip::CompressToString(text)), text);
        EXPECT_EQ(DefaultZip().Decompress(DefaultZip().Compress(text)), text);
    }
    // The length 13 is given because the literal holds zero bytes, at which a plain C string would
    // end.
    EXPECT_EQ(Zip::Compress("abc").substr(0, 13), std::string("\x5D\0\0\x20\0\x03\0\0\0\0\0\0\0", 13));
    EXPECT_EQ(engine::compression::Base64("ab"), "YWI=");
    for (auto* damaged : {"", "YWI", "****", "YWI=", "XQAAIAADAAAAAAAAAA=="})
        EXPECT_THROW(Zip::DecompressString(damaged), engine::Error) << damaged;
}
