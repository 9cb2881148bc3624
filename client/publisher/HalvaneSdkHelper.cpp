#include "client/publisher/HalvaneSdkHelper.hpp"

#include <algorithm>
#include <array>

#include "base/Log.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Client::HalvaneLoginCallback)

namespace Gushmere::Client {

HalvaneSdkHelper::HalvaneSdkHelper()
    : ChannelNumber(HalvaneWrapper::Instance()->GetProperties(PropEnum::channelType)) {}

void HalvaneSdkHelper::TakeLogin(const HalvaneLoginCallback& login) {
    constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;
    ActiveLogin = login;
    TokenExpiration = {DateTime::Now().Ticks + 7 * Day};
    ChannelNumber = login.channelNo;
    ExtendJson = HalvaneWrapper::Instance()->GetDeviceInfo("0");
    DeviceInfo = {};
    try {
        if (!ExtendJson.empty()) DeviceInfo = FromJson<Client::DeviceInfo>(ExtendJson);
    } catch (const std::exception&) {  // the exception's text isn't logged, because it quotes the login data
        Base::Log("HalvaneSdkHelper").Warn("The device's description can't be read ({} bytes).", ExtendJson.size());
    }
    if (DeviceInfo.imei.empty()) DeviceInfo.imei = "000000000000000";
    if (DeviceInfo.mac.empty()) DeviceInfo.mac = "02:00:00:00:00:00";
}

bool HalvaneSdkHelper::IsThirdPartyChina() const {
    constexpr std::array stores{"130005", "130002", "130008", "110006", "130061", "110003", "130009"};
    return std::ranges::find(stores, ChannelNumber) != stores.end();
}

}  // namespace Gushmere::Client
