/** The pool of sprite groups. */
#include "newgrf/spritegroup.h"

SpriteGroupPool _spritegroup_pool("SpriteGroup");

const SpriteGroup *RealSpriteGroup::Resolve(ResolverObject &object) const { return object.ResolveReal(*this); }
