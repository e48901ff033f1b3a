#include "club_pages/Components.h"

#include "club_pages/ClubCollection.h"
#include "club_pages/ClubFriendsController.h"
#include "club_pages/ClubHouseCollection.h"
#include "club_pages/ClubLeaderboards.h"
#include "club_pages/ClubLists.h"
#include "club_pages/ClubLivesController.h"
#include "club_pages/ClubMessagesController.h"
#include "club_pages/ClubPopupController.h"
#include "club_pages/CreateNewClub.h"

void addClubComponents(ComponentTypes& types) {
    types.add<ClubCheckInternetConnection, ClubsNotOpenYet, RandomClubFind, ClubSearchCollection,
        ClubCollection, ClubHouseCollection, CreateNewClub, ClubLivesController, ClubMessagesController,
        ClubFriendsController, ClubLeaderboards>();
}
