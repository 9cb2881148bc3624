#pragma once
#include <string>

#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Receives the SDK's answers, each with one text, and hands them to whoever waits for them. It is found by the name of
// its node, which no change of scene takes away.
class HalvaneSdkCallBack : public Engine::Component {
public:
    static constexpr const char* NodeName = "HalvaneSdk";
    static void Init();  // there is one

    // An answer by its method's name; others, and those that nobody waits for, are dropped.
    static void Send(const std::string& method, const std::string& data);
    void InitCallBack(const std::string& data);
    void LoginCallBack(const std::string& data);
    void LogoutCallBack(const std::string& data);
    void QuitCallBack(const std::string& data);
    void UniversalLinkCallBack(const std::string& /*data*/) {}
    void QrCodeLoginCallback(const std::string& /*data*/) {}
};

}  // namespace Gushmere::Client
