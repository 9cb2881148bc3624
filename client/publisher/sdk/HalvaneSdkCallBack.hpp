#pragma once
#include <string>

#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Receives the SDK's answers and passes them to the waiting callbacks. The SDK finds this receiver by the name of its
// node, which survives changes of scenes.
class HalvaneSdkCallBack : public Engine::Component {
public:
    static constexpr const char* NodeName = "HalvaneSdk";
    static void Init();  // creates the node that receives the SDK's answers, if it is missing

    // Passes an answer to the callback that belongs to the method. Unknown methods and unexpected answers are ignored.
    static void Send(const std::string& method, const std::string& data);
    void InitCallBack(const std::string& data);
    void LoginCallBack(const std::string& data);
    void LogoutCallBack(const std::string& data);
    void QuitCallBack(const std::string& data);
    void UniversalLinkCallBack(const std::string& /*data*/) {}  // for other editions
    void QrCodeLoginCallback(const std::string& /*data*/) {}    // for other editions
};

}  // namespace Gushmere::Client
