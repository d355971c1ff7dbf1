#pragma once
#include "service/database.h"

namespace service {

// Makes the tables of a new database, and brings those of a former version up to date, which can go on with them, too.
void PrepareTables(Database& database);

}
