/*
 * Delivers the activity's answers to the callbacks stored in HalvaneSdk. Send finds the receiving
 * component in the app's overlay by its node's name and picks the function for the answer; that
 * function fetches the matching event from the SDK's instance and calls it through Answer.
 */
#include "client/publisher/sdk/HalvaneSdkCallBack.hpp"

#include "base/Log.hpp"
#include "client/publisher/sdk/HalvaneSdk.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

constexpr Base::Log AnswerLog("HalvaneSdkCallBack");

// Calls a copy of the callback, because the callback may call the SDK again and thereby replace itself.
static void Answer(const HalvaneEvent::Callback& stored, const char* name, const std::string& data) {
    const HalvaneEvent::Callback kept = stored;
    // An answer that nobody waits for is normal and is merely logged; calling the empty callback
    // would throw.
    if (!kept) return AnswerLog.Info("{} object is null", name);
    kept(data);
}

// Can be called repeatedly: the node and the component are each added only if missing.
void HalvaneSdkCallBack::Init() {
    Engine::Node& root = GetRunningApp().GetOverlay().GetRoot();
    Engine::Node* node = root.Find(NodeName);
    if (!node) node = &root.AddChild(NodeName);
    if (!node->Get<HalvaneSdkCallBack>()) node->Add<HalvaneSdkCallBack>();
}

void HalvaneSdkCallBack::Send(const std::string& method, const std::string& data) {
    Init();  // creates the component again if the overlay has been cleared
    // Relies on the Init call above, since the result is used without a check for null.
    auto* receiver = GetRunningApp().GetOverlay().Find<HalvaneSdkCallBack>(NodeName);
    // Names are compared exactly; an answer with another name is dropped without a message.
    if (method == "InitCallBack") receiver->InitCallBack(data);
    if (method == "LoginCallBack") receiver->LoginCallBack(data);
    if (method == "LogoutCallBack") receiver->LogoutCallBack(data);
    if (method == "QuitCallBack") receiver->QuitCallBack(data);
}

// Has no event to call, so the end of the initialization shows only in the log.
void HalvaneSdkCallBack::InitCallBack(const std::string& data) { AnswerLog.Info("InitCallBack {}", data); }
void HalvaneSdkCallBack::LoginCallBack(const std::string& data) {
    Answer(HalvaneSdk::Instance().LoginEvent, "LoginEvent", data);
}
void HalvaneSdkCallBack::LogoutCallBack(const std::string& data) {
    Answer(HalvaneSdk::Instance().LogoutEvent, "LogoutEvent", data);
}
void HalvaneSdkCallBack::QuitCallBack(const std::string& data) {
    Answer(HalvaneSdk::Instance().QuitEvent, "QuitEvent", data);
}

}  // namespace Gushmere::Client
