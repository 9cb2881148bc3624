#pragma once
#include <string>

namespace Gushmere::Client {

class HalvaneSdkHelper {
public:
    inline static std::string ChannelNumber;  // through which the player got the game; stored at the start
};

}  // namespace Gushmere::Client
