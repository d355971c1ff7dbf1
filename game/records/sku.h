#pragma once

namespace shop {

// How every product id in the store begins.
struct Sku {
    static constexpr const char* PREFIX = "com.ptwx.stormbane.";
};

}
