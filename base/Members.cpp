#include "base/Members.hpp"

#include <stdexcept>
#include <string>

namespace Base {

void Members::Put(std::type_index type, std::shared_ptr<void> object) {
    for (const auto& [present, there] : list) {
        if (present == type) throw std::logic_error(std::string("there is one already of type ") + type.name());
    }
    list.emplace_back(type, std::move(object));
}

}  // namespace Base
