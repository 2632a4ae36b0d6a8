#include "script/scrsort.h"

#include "script/scrarray.h"
#include "script/scrvm.h"

namespace {

/**
 * A quicksort around the middle element that keeps its promises whatever the compare function does: it only touches
 * elements of the array, it needs little of the program's stack, and every comparison is an instruction spent.
 */
class Sorter {
public:
	Sorter(ScrVM *v, ScrArray *array, const tagScrObject &compare) : v(v), array(array), compare(compare)
	{
		for (int32_t n = 0; n < ARGUMENTS; n++) v->Push({});
	}
	~Sorter() { this->v->Pop(ARGUMENTS); }
	Sorter(const Sorter &) = delete;
	Sorter &operator=(const Sorter &) = delete;

	/** Sorts more than one element. */
	bool Sort(int32_t first, int32_t last)
	{
		do {
			int32_t middle;
			if (!this->Partition(first, last, middle)) return false;
			/* Recursion takes the smaller part, so that it never goes deeper than the bits of the size. */
			if (middle - first < last - middle) {
				if (!this->SortPart(first, middle - 1)) return false;
				first = middle + 1;
			} else {
				if (!this->SortPart(middle + 1, last)) return false;
				last = middle - 1;
			}
		} while (last - first >= SMALL);
		return this->Insert(first, last);
	}

private:
	static constexpr int32_t ARGUMENTS = 3;        ///< of the compare function; their places on the stack stay
	static constexpr int32_t SMALL = 6;            ///< parts of so many elements are sorted by insertion
	static constexpr int32_t COMPARISON_DELAY = 1; ///< of anything but integers

	ScrObjectPtr &Element(int32_t n) { return this->array->values[n]; }

	/** False after an error: the compare function has shortened the array, maybe while another part was sorted. */
	bool HasElement(int32_t n) { return n < this->array->Size() || this->Fail("the array shrank while it was sorted"); }

	bool SortPart(int32_t first, int32_t last)
	{
		return last - first >= SMALL ? this->Sort(first, last) : this->Insert(first, last);
	}

	/** Moves each element down to its place among those before it. */
	bool Insert(int32_t first, int32_t last)
	{
		if (!this->HasElement(last)) return false;
		for (int32_t next = first + 1; next <= last; next++) {
			for (int32_t n = next; n > first; n--) {
				bool is_after;
				if (!this->IsAfter(ScrObjectPtr(this->Element(n - 1)), ScrObjectPtr(this->Element(n)), last, is_after))
					return false;
				if (!is_after) break;
				std::swap(this->Element(n - 1), this->Element(n));
			}
		}
		return true;
	}

	/** Moves what belongs before the pivot before it, and the rest behind it; `middle` is where the pivot then is. */
	bool Partition(int32_t first, int32_t last, int32_t &middle)
	{
		if (!this->HasElement(last)) return false;
		std::swap(this->Element(first), this->Element(first + (last - first) / 2));
		const ScrObjectPtr pivot = this->Element(first);
		int32_t low = first, high = last + 1;
		bool goes_on;
		for (;;) {
			do {
				if (++low > last) break;
				if (!this->IsAfter(pivot, ScrObjectPtr(this->Element(low)), last, goes_on)) return false;
			} while (goes_on);
			do {
				/* At the start of the array even the pivot is asked for, which unmasks a defective function. */
				if (--high == first && first > 0) break;
				if (high < 0) return this->Fail("Invalid qsort, probably compare function defect");
				if (!this->IsAfter(ScrObjectPtr(this->Element(high)), pivot, last, goes_on)) return false;
			} while (goes_on);
			if (low >= high) break;
			std::swap(this->Element(low), this->Element(high));
		}
		std::swap(this->Element(first), this->Element(high));
		middle = high;
		return true;
	}

	/**
	 * Whether one value belongs after another: the only question asked, since many a compare function answers 1 or 0.
	 * The elements up to `last` are still there afterwards.
	 */
	bool IsAfter(const ScrObjectPtr &left, const ScrObjectPtr &right, int32_t last, bool &is_after)
	{
		if (!this->v->Spend(1)) return false;
		if (this->compare.IsNull() && left.type == SCRT_INTEGER && right.type == SCRT_INTEGER) {
			is_after = left.Integer() > right.Integer();
			return true;
		}
		this->v->_shared_state->_account.Delay(COMPARISON_DELAY);
		int32_t order;
		if (!(this->compare.IsNull() ? this->v->ObjCmp(left, right, order) : this->CallCompare(left, right, order)))
			return false;
		is_after = order > 0;
		return this->HasElement(last);
	}

	bool CallCompare(const ScrObjectPtr &left, const ScrObjectPtr &right, int32_t &order)
	{
		this->v->GetUp(-3) = this->v->_root_table;
		this->v->GetUp(-2) = left;
		this->v->GetUp(-1) = right;
		ScrObjectPtr result;
		const bool succeeded =
			this->v->Call(this->compare, ARGUMENTS, this->v->_stack_top - ARGUMENTS, result, false, false);
		if (!succeeded) return this->v->_last_error.type != SCRT_STRING && this->Fail("compare func failed");
		/* Nothing is often returned for equal elements, and the truth of a > b is an answer, too. */
		order = result.IsNumeric() || result.type == SCRT_BOOL ? result.ToInteger() : 0;
		return true;
	}

	bool Fail(const char *message)
	{
		this->v->Raise_Error("%s", message);
		return false;
	}

	ScrVM *const v;
	ScrArray *const array;
	const tagScrObject compare;
};

} // namespace

bool ScrSort(ScrVM *v, ScrArray *array, const tagScrObject &compare)
{
	return array->Size() < 2 || Sorter(v, array, compare).Sort(0, array->Size() - 1);
}
