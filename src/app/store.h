// What an app's store offers. The desktop has none: no update, no review prompt.
#pragma once
#include "engine/core/parse.h"
#include "engine/core/routine.h"

struct StoreAnswer : Operation {
  std::string error;  // the store's name for it; empty when all went well
};

struct UpdateStore {  // the<UpdateStore>()
  ENUM_IN_CLASS(Availability, Unknown, None, Available, InProgress)
  struct Info : StoreAnswer {
    Availability availability = Availability::Unknown;
  };
  std::function<std::shared_ptr<Info>()> query;       // none: there is no store
  std::function<std::shared_ptr<StoreAnswer>()> run;  // the store's own full screens, until the player leaves them
};

struct ReviewStore {                                              // the<ReviewStore>()
  std::function<std::shared_ptr<StoreAnswer>()> request, launch;  // none: there is no store
};
