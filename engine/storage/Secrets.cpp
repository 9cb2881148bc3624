#include "engine/storage/Secrets.hpp"

#include <libsecret/secret.h>

#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

#include "base/Log.hpp"

namespace Engine {
namespace {

const SecretSchema& Schema() {
    static const SecretSchema schema = [] {
        SecretSchema made{};
        made.name = "engine.Secret";
        made.attributes[0] = {"owner", SECRET_SCHEMA_ATTRIBUTE_STRING};
        made.attributes[1] = {"name", SECRET_SCHEMA_ATTRIBUTE_STRING};
        return made;
    }();
    return schema;
}

// The key store may wait for the player to unlock it, or for ever. The game doesn't.
constexpr std::chrono::seconds Patience{5};

struct Answer {
    std::mutex Lock;
    std::condition_variable Ready;
    bool Done = false;
    std::string Value, Failure;
};

// False when there was no answer in time or a failure.
bool Ask(const std::function<std::string(GCancellable*, GError**)>& question, std::string& value) {
    constexpr Base::Log log("Secrets");
    const auto answer = std::make_shared<Answer>();
    GCancellable* cancel = g_cancellable_new();
    std::thread([answer, question, cancel] {
        GError* error = nullptr;
        std::string found = question(cancel, &error);
        {
            const std::lock_guard lock(answer->Lock);
            answer->Value = std::move(found);
            if (error) answer->Failure = error->message;
            answer->Done = true;
        }
        answer->Ready.notify_all();
        g_clear_error(&error);
        g_object_unref(cancel);
    }).detach();
    std::unique_lock lock(answer->Lock);
    if (!answer->Ready.wait_for(lock, Patience, [&] { return answer->Done; })) {
        g_cancellable_cancel(cancel);
        answer->Failure = "no answer";
    }
    if (answer->Failure.empty()) {
        value = answer->Value;
        return true;
    }
    log.Warn("The key store doesn't open; secrets last until the game ends: {}", answer->Failure);
    return false;
}

}  // namespace

bool Secrets::UsesStore() { return !owner.empty() && !isStoreBroken; }

std::string Secrets::Get(std::string_view name) {
    if (const auto found = values.find(name); found != values.end()) return found->second;
    std::string value;
    if (UsesStore()) {
        const auto look = [owner = owner, key = std::string(name)](GCancellable* cancel, GError** error) {
            gchar* found = secret_password_lookup_sync(&Schema(), cancel, error, "owner", owner.c_str(), "name",
                                                       key.c_str(), nullptr);
            std::string text = found ? found : "";
            secret_password_free(found);
            return text;
        };
        isStoreBroken = !Ask(look, value);
    }
    values.emplace(name, value);
    return value;
}

void Secrets::Set(std::string_view name, const std::string& value) {
    if (Get(name) == value) return;
    values.insert_or_assign(std::string(name), value);
    if (!UsesStore()) return;
    const auto put = [owner = owner, key = std::string(name), value](GCancellable* cancel, GError** error) {
        if (value.empty()) {
            secret_password_clear_sync(&Schema(), cancel, error, "owner", owner.c_str(), "name", key.c_str(), nullptr);
        } else {
            secret_password_store_sync(&Schema(), SECRET_COLLECTION_DEFAULT, (owner + ": " + key).c_str(),
                                       value.c_str(), cancel, error, "owner", owner.c_str(), "name", key.c_str(),
                                       nullptr);
        }
        return std::string();
    };
    std::string ignored;
    isStoreBroken = !Ask(put, ignored);
}

}  // namespace Engine
