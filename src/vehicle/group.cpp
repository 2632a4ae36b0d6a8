/** The groups' pool. */
#include "vehicle/group.h"

GroupPool _group_pool("Group");
GroupID _new_group_id = INVALID_GROUP;

void InitializeGroup() { _group_pool.CleanPool(); }
