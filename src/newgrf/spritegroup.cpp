/** The pool of sprite groups, and the walk through them. */
#include "newgrf/spritegroup.h"

SpriteGroupPool _spritegroup_pool("SpriteGroup");

const SpriteGroup *RealSpriteGroup::Resolve(ResolverObject &object) const { return object.ResolveReal(*this); }

const SpriteGroup *ResolverObject::Walk(const SpriteGroup *group)
{
	if (group == nullptr) return nullptr;
	this->walked = this->depth == MAX_DEPTH ? MAX_GROUPS + 1 : this->walked + 1;
	if (this->walked > MAX_GROUPS) return nullptr;

	this->depth++;
	const SpriteGroup *last = group->Resolve(*this);
	this->depth--;
	return this->walked > MAX_GROUPS ? nullptr : last;
}

std::optional<uint16_t> ResolverObject::GetAnswer(const SpriteGroup *root)
{
	const SpriteGroup *last = this->Walk(root);
	const std::optional<uint16_t> answer = last != nullptr ? last->GetCallbackResult() : std::nullopt;
	if (!answer.has_value()) return {};
	return *answer & ((1 << this->callback.answer_bits) - 1);
}
