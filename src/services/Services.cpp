#include "services/Services.h"

#include "services/Conditions.h"

#include <stdexcept>

namespace services {

Services& Get() { throw std::logic_error("not built yet: services::Get"); }
void SetServerFolder(std::string) {}

} // namespace services
