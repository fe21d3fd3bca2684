// What happens on the decks of the sand ship.
#include "areas/carla/Map_Utatok.h"

void Map_Utatok::deckFields(Fields&) {}

void Map_Utatok::validateDeck(Problems&) {}

void Map_Utatok::enterDeck() {}

void Map_Utatok::watchDeck() {}
