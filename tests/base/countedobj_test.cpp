/*
 * Counts references to an object on the heap and checks that the last Release calls FinalRelease
 * before the destructor.
 */
#include "base/countedobj.h"

#include <gtest/gtest.h>

#include <string>

TEST(CountedObject, GoesWithTheLastWhoHoldsIt)
{
	std::string story;
	struct Witness : SimpleCountedObject {
		explicit Witness(std::string &story) : story(story) {}
		~Witness() override { this->story += "deleted"; }
		void FinalRelease() override { this->story += "released, "; }
		// Refers to a string outside the object, so it can be read after the deletion.
		std::string &story;
	};

	Witness *object = new Witness(story);
	EXPECT_EQ(object->AddRef(), 1);
	EXPECT_EQ(object->AddRef(), 2);
	EXPECT_EQ(object->Release(), 1);
	EXPECT_EQ(story, "");
	EXPECT_EQ(object->Release(), 0);
	EXPECT_EQ(story, "released, deleted");
}
