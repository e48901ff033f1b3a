#include "departments/BackOffice.h"
#include "departments/Calendar.h"
#include "departments/ClubEvents.h"
#include "departments/Clubs.h"
#include "departments/Leagues.h"
#include "departments/Players.h"
#include "departments/Purchases.h"
#include "departments/Session.h"

namespace {

template <class... All>
Departments make(GameServer& server) {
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
