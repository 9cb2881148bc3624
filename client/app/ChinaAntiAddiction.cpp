#include "client/app/ChinaAntiAddiction.hpp"

#include <chrono>

#include "base/Log.hpp"
#include "client/foundation/running/Edition.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ChinaAntiAddiction);

constexpr const char *MinutesOf = "antiAddictionTimePlayedMinutes", *StartDayOf = "antiAddictionStartDay";
constexpr int64_t SecondsPerDay = 24 * 3600;
constexpr Base::Log TimeLog("AntiAddiction");

// Returns whether the game comes from one of the two stores that limit the playing time themselves.
static bool IsExempt() {
    const std::string& channel = HalvaneSdkHelper::Instance()->ChannelNumber;
    return channel == "130009" || channel == "130061";
}

static DateTime GetChinaTime(DateTime now) { return {now.Ticks + 8 * 3600 * DateTime::TicksPerSecond}; }

static int64_t GetDay(const std::string& date) {
    return DateTime::FromText(date + "T00:00:00Z").UnixSeconds() / SecondsPerDay;
}

static double ReadSteadyClock() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void ChinaAntiAddiction::Created() {
    TimeLog.Info("Object name = {}", GetNode().GetId());
    if (!SteadySeconds) SteadySeconds = ReadSteadyClock;
    startTime = SteadySeconds();
    Listen(HalvaneHelper::Instance()->loginEvent, [this] { Init(); });
    Listen(GetApp().FocusLost, [this] {
        Save();
        startTimePlayed = TotalTimePlayed();
        isAway = true;
    });
    Listen(GetApp().FocusGained, [this] {
        isAway = false;
        Load();
        Init();
    });
}

void ChinaAntiAddiction::Destroyed() {
    if (!user.empty()) TimeLog.Info("OnDestroy: save total time '{}' minutes", TotalTimePlayed());
    Save();
}

// ---- Counting minutes

void ChinaAntiAddiction::Init() {
    const auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
    if (!IsChinese || !login || login->userId != user || IsExempt()) return;
    isMinor = !login->IsAdult();
    isGuest = login->IsGuestAccount();
    Engine::Preferences& preferences = GetApp().Preferences;
    const std::string today = GetChinaDate(), key = StartDayOf + login->userId;
    TimeLog.Info("init get playerpref '{}' = '{}'", StartDayOf, preferences.GetString(key));  // without the user's id
    int64_t passed = 0;
    try {
        passed = GetDay(today) - GetDay(preferences.GetString(key, today));
    } catch (const std::runtime_error&) {
        preferences.Remove(key);  // the stored date is invalid, so the days are counted from today
    }
    if ((isMinor && passed >= RESETTIME_DAYS_MINOR) || (isGuest && passed >= RESETTIME_DAYS_GUEST)) {
        preferences.SetString(key, today);
        preferences.SetFloat(MinutesOf + login->userId, 0);
        startTimePlayed = 0;
    } else if (!preferences.Has(key)) {
        preferences.SetString(key, today);
    }
    TimeLog.Info("init: Start Day '{}'", preferences.GetString(key));
    TimeLog.Info("init: Time already played: '{}'", startTimePlayed);
}

void ChinaAntiAddiction::Load() {
    startTime = lastSaved = SteadySeconds();
    startTimePlayed = user.empty() ? 0 : GetApp().Preferences.GetFloat(MinutesOf + user);
    TimeLog.Info("OnEnable Start time: {}", Now().ToText());
    TimeLog.Info("OnEnable Time already played: {}", startTimePlayed);
}

void ChinaAntiAddiction::Save() {
    if (user.empty() || isAway) return;
    GetApp().Preferences.SetFloat(MinutesOf + user, static_cast<float>(TotalTimePlayed()));
    lastSaved = SteadySeconds();
}

double ChinaAntiAddiction::TotalTimePlayed() const {
    return startTimePlayed + (isAway ? 0 : (SteadySeconds() - startTime) / 60);
}

// ---- The limits

std::string ChinaAntiAddiction::GetChinaDate() const { return GetChinaTime(Now()).ToText().substr(0, 10); }

bool ChinaAntiAddiction::IsNightTime() const {
    const int64_t hour = GetChinaTime(Now()).UnixSeconds() % SecondsPerDay / 3600;
    return hour >= 22 || hour < 8;
}

void ChinaAntiAddiction::Update() {
    if (quitMenu) held = TimeManager::HoldAll();  // in each frame, because other scenes may open
    const auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
    if (const std::string now = login ? login->userId : std::string(); now != user) {
        Save();
        user = now;
        isMinor = isGuest = false;
        Load();
        Init();
    }
    if (!login || IsExempt() || !IsLimited()) return;
    // Saves the playing time once a minute, so that a player who kills the game can gain at most one minute.
    constexpr double SaveSeconds = 60;
    if (SteadySeconds() - lastSaved >= SaveSeconds) Save();
    if (IsNightTime()) return QuitGame("play_time_night");
    if (isGuest && TotalTimePlayed() >= PLAYTIME_MINUTES_GUEST) return QuitGame("play_time_guest");
    if (isMinor && TotalTimePlayed() >= PLAYTIME_MINUTES_MINOR) return QuitGame("play_time_minor");
}

void ChinaAntiAddiction::QuitGame(const char* messageKey) {
    if (quitMenu) return;
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(Localization::GetString(messageKey));
    popup.OkButtonText = Localization::GetString("confirm");
    popup.OkButtonCallback = {Engine::NoOwner, [] { GetRunningApp().Quit(); }};
    quitMenu = &GlobalPopup::Display(std::move(popup));
}

}  // namespace Gushmere::Client
