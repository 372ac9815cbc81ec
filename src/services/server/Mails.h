#pragma once

#include <string>

namespace services {

// `name`: its text in content/server/mails, with its subject. It names the command that answers it with the code. Throws Refused for an
// address that none can have.
void SendMail(const std::string& address, const std::string& name, const std::string& code);

}  // namespace services
