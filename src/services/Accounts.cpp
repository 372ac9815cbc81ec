#include "services/Accounts.h"

#include "engine/records/Fields.h"

namespace services {

void Credential::Describe(engine::Fields& f) { FIELDS(provider, email, secret); }
void Account::Describe(engine::Fields& f) { FIELDS(id, email, emailVerified, providers, createdMS); }

}  // namespace services
