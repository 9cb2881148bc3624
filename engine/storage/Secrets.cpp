#include "engine/storage/Secrets.hpp"

#include <libsecret/secret.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "base/Log.hpp"

namespace Engine {
namespace {

using namespace std::chrono_literals;
constexpr std::chrono::milliseconds PatienceAtEnd = 1s;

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

}  // namespace

// Accesses the system's key store on a separate thread, since a request can take minutes while the store is locked. The
// thread shares ownership of this object, which can therefore exist longer than Secrets.
class Secrets::Store : public std::enable_shared_from_this<Store> {
public:
    explicit Store(std::string owner) : owner(std::move(owner)) {}

    std::string Read(const std::string& name) {
        const auto answer = std::make_shared<std::optional<std::string>>();
        Ask([this, name, answer](GError** error) {
            std::string found = Find(name, error);
            const std::lock_guard guard(lock);
            *answer = std::move(found);
        });
        if (!Wait(Patience)) Fail("no answer");
        const std::lock_guard guard(lock);
        return failed ? "" : answer->value_or("");
    }

    void Write(const std::string& name, const std::string& value) {
        Ask([this, name, value](GError** error) {
            const char *whose = owner.c_str(), *key = name.c_str();
            if (value.empty()) {
                secret_password_clear_sync(&Schema(), cancel, error, "owner", whose, "name", key, nullptr);
            } else {
                secret_password_store_sync(&Schema(), SECRET_COLLECTION_DEFAULT, (owner + ": " + name).c_str(),
                                           value.c_str(), cancel, error, "owner", whose, "name", key, nullptr);
            }
        });
    }

    void Close() {
        Wait(std::max(Patience, PatienceAtEnd));
        {
            const std::lock_guard guard(lock);
            failed = true;  // makes the thread skip the remaining requests
        }
        g_cancellable_cancel(cancel);
    }

    ~Store() { g_object_unref(cancel); }

private:
    using Question = std::function<void(GError**)>;

    void Ask(Question question) {
        const std::lock_guard guard(lock);
        if (failed) return;
        questions.push_back(std::move(question));
        if (std::exchange(isWorking, true)) return;
        std::thread([self = shared_from_this()] { self->Work(); }).detach();
    }

    void Work() {
        std::unique_lock guard(lock);
        while (!failed && !questions.empty()) {
            const Question question = std::move(questions.front());
            questions.pop_front();
            guard.unlock();
            GError* error = nullptr;
            question(&error);
            if (error) Fail(error->message);
            g_clear_error(&error);
            guard.lock();
        }
        isWorking = false;
        changed.notify_all();
    }

    bool Wait(std::chrono::milliseconds time) {
        std::unique_lock guard(lock);
        return changed.wait_for(guard, time, [this] { return failed || !isWorking; });
    }

    void Fail(const char* reason) {
        {
            const std::lock_guard guard(lock);
            if (std::exchange(failed, true)) return;
            questions.clear();
        }
        changed.notify_all();
        Base::Log("Secrets").Warn("The key store doesn't open; secrets last until the game ends: {}", reason);
    }

    // Reads a secret from the system's key store. Doesn't ask the player to unlock the store.
    std::string Find(const std::string& name, GError** error) {
        GList* found = secret_password_search_sync(&Schema(), SECRET_SEARCH_NONE, cancel, error, "owner", owner.c_str(),
                                                   "name", name.c_str(), nullptr);
        std::string text;
        if (found) {
            SecretValue* value =
                secret_retrievable_retrieve_secret_sync(SECRET_RETRIEVABLE(found->data), cancel, error);
            if (value) text = secret_value_get_text(value);
            if (value) secret_value_unref(value);
        }
        g_list_free_full(found, g_object_unref);
        return text;
    }

    const std::string owner;
    GCancellable* const cancel = g_cancellable_new();
    std::mutex lock;
    std::condition_variable changed;
    std::deque<Question> questions;
    bool isWorking = false, failed = false;
};

Secrets::Secrets(std::string owner) : store(owner.empty() ? nullptr : std::make_shared<Store>(std::move(owner))) {}

Secrets::~Secrets() {
    if (store) store->Close();
}

std::string Secrets::Get(std::string_view name) {
    if (const auto found = values.find(name); found != values.end()) return found->second;
    const std::string value = store ? store->Read(std::string(name)) : "";
    values.emplace(name, value);
    return value;
}

void Secrets::Set(std::string_view name, const std::string& value) {
    const auto known = values.find(name);
    if (known != values.end() && known->second == value) return;
    values.insert_or_assign(std::string(name), value);
    if (store) store->Write(std::string(name), value);
}

}  // namespace Engine
