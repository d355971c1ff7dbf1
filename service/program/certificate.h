#pragma once
#include <filesystem>
#include <string>

namespace service {

// The certificate that the server has made for itself at its first start, with its key, in PEM. Games know the server
// by it, so it lies in the database, which backups and moves take along.
std::string OwnCertificate(const std::filesystem::path& database);

}
