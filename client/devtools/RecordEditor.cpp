#include "client/devtools/RecordEditor.hpp"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <cfloat>
#include <map>

#include "base/Log.hpp"

namespace Gushmere::Client {
namespace {

// Explains why the last input is invalid. Shown below its field until the next click or key.
struct Refusal {
    ImGuiID Field = 0;
    std::string Reason;
};
Refusal refusal;

void ShowRefusal(ImGuiID field) {
    if (refusal.Field != field) return;
    if (ImGui::IsItemActive() || ImGui::IsMouseClicked(ImGuiMouseButton_Left)) {
        refusal.Field = 0;
        return;
    }
    ImGui::SetNextWindowPos({ImGui::GetItemRectMin().x, ImGui::GetItemRectMax().y + 4});
    ImGui::BeginTooltip();
    ImGui::TextUnformatted(refusal.Reason.c_str());
    ImGui::EndTooltip();
}

// Edits a number as text. The number is applied when its field loses focus or Return is pressed, because incomplete
// input could have side effects.
template <class T>
bool EditAsText(const char* label, T& value) {
    // The unfinished input of each field. There can be two at a time, because a newly selected field may receive input
    // before the previous field has been read.
    static std::map<ImGuiID, std::string> typed;
    const ImGuiID id = ImGui::GetID(label);
    const auto known = typed.find(id);
    std::string text = known == typed.end() ? ToFieldText(value) : known->second;
    ImGui::SetNextItemWidth(-FLT_MIN);
    ImGui::InputText(("##" + std::string(label)).c_str(), &text, ImGuiInputTextFlags_AutoSelectAll);
    if (ImGui::IsItemActive()) {
        typed[id] = text;
    } else {
        typed.erase(id);
    }
    const bool isTyped = ImGui::IsItemDeactivatedAfterEdit();
    ShowRefusal(id);
    if (!isTyped) return false;
    T read = value;
    if (!ReadFieldText(text, read)) {
        refusal = {id, fmt::format("\"{}\" isn't {}.", text, GetFieldRange(value))};
        Base::Log("DeveloperTools").Error("{}", refusal.Reason);
        return false;
    }
    if (read == value) return false;
    value = read;
    return true;
}

template <class T>
bool EditAsList(const char* label, std::vector<T>& list) {
    bool isChanged = false;
    ImGui::PushID(label);
    for (size_t i = 0; i < list.size(); ++i) {
        ImGui::PushID(static_cast<int>(i));
        isChanged |= EditAsText("entry", list[i]);
        ImGui::PopID();
    }
    if (ImGui::SmallButton(" + ")) {
        list.push_back({});
        isChanged = true;
    }
    ImGui::SameLine();
    if (ImGui::SmallButton(" - ") && !list.empty()) {
        list.pop_back();
        isChanged = true;
    }
    ImGui::PopID();
    return isChanged;
}

}  // namespace

bool EditValue(const char* label, Fix32& value) { return EditAsText(label, value); }
bool EditValue(const char* label, Fix64& value) { return EditAsText(label, value); }
bool EditValue(const char* label, int32_t& value) { return EditAsText(label, value); }
bool EditValue(const char* label, uint64_t& value) { return EditAsText(label, value); }
bool EditValue(const char* label, bool& value) { return ImGui::Checkbox(("##" + std::string(label)).c_str(), &value); }
bool EditValue(const char* label, std::string& value) {
    ImGui::SetNextItemWidth(-FLT_MIN);
    return ImGui::InputText(("##" + std::string(label)).c_str(), &value);
}
bool EditValue(const char* label, std::vector<Fix32>& value) { return EditAsList(label, value); }
bool EditValue(const char* label, std::vector<int32_t>& value) { return EditAsList(label, value); }

bool SearchField(const char* hint, std::string& search) {
    ImGui::SetNextItemWidth(-FLT_MIN);
    return ImGui::InputTextWithHint(("##" + std::string(hint)).c_str(), hint, &search);
}

bool BeginFieldTable(const char* label) {
    constexpr ImGuiTableFlags flags =
        ImGuiTableFlags_RowBg | ImGuiTableFlags_ScrollY | ImGuiTableFlags_SizingStretchProp;
    if (!ImGui::BeginTable(label, 3, flags)) return false;
    ImGui::TableSetupColumn("name", 0, 3);
    ImGui::TableSetupColumn("value", 0, 2);
    ImGui::TableSetupColumn("packaged", 0, 2);
    return true;
}

void BeginFieldRow(const char* name) {
    ImGui::PushID(name);
    ImGui::TableNextRow();
    ImGui::TableNextColumn();
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted(name);
    ImGui::TableNextColumn();
}

bool EndFieldRow(bool differs, const std::string& packaged) {
    ImGui::TableNextColumn();
    bool isWanted = false;
    if (differs) {
        isWanted = ImGui::Button((packaged + "##packaged").c_str());
        if (ImGui::IsItemHovered()) ImGui::SetTooltip("Back to %s", packaged.c_str());
    } else {
        ImGui::TextDisabled("%s", packaged.c_str());
    }
    ImGui::PopID();
    return isWanted;
}

void EndFieldTable() { ImGui::EndTable(); }

}  // namespace Gushmere::Client
