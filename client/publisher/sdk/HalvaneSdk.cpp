#include "client/publisher/sdk/HalvaneSdk.hpp"

#include "client/publisher/sdk/HalvaneSdkAndroid.hpp"
#include "client/publisher/sdk/HalvaneSdkCallBack.hpp"

namespace Gushmere::Client {

HalvaneEvent::Callback& HalvaneEvent::Callback::operator+=(Action other) {
    if (!action) {
        action = std::move(other);
    } else {
        action = [first = std::move(action), second = std::move(other)](const std::string& text) {
            first(text);
            second(text);
        };
    }
    return *this;
}

HalvaneSdk& HalvaneSdk::Instance() {
    Base::Members& services = GetRunningApp().Members;
    if (auto* made = services.Get<HalvaneSdkAndroid>()) return *made;
    HalvaneSdkCallBack::Init();
    return services.Add<HalvaneSdkAndroid>();
}

}  // namespace Gushmere::Client
