/*
 * Makes the server's departments, one of each listed type, and hands them back under their types.
 */
#include "support/departments/BackOffice.h"
#include "support/departments/Calendar.h"
#include "support/departments/ClubEvents.h"
#include "support/departments/Clubs.h"
#include "support/departments/Leagues.h"
#include "support/departments/Players.h"
#include "support/departments/Purchases.h"
#include "support/departments/Session.h"

namespace {

template <class... All>
Departments make(GameServer& server) {
    // The fold over the comma runs from left to right, so the departments are constructed in the
    // order in which allDepartments lists them.
    Departments made;
    (made.emplace(typeid(All), std::make_unique<All>(server)), ...);
    return made;
}

}  // namespace

Departments allDepartments(GameServer& server) {
    return make<          //
        Session,          //
        Players,          //
        Purchases,        //
        ClubOffice,       //
        BackOffice,       //
        Calendar,         //
        LeagueOffice,     //
        ClubEventOffice>  //
        (server);
}
