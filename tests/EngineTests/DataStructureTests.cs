/*
 * Checks the containers whose order matters to their callers, and the comparison of app versions.
 * The priority queue has to keep its order through removals, the linked map and the
 * insertion-order dictionary have to keep the order of their keys, and the configured dictionary
 * has to survive reading and writing. Each test builds its own small container and uses keys that
 * are out of numeric order, where needed, to tell insertion order from sorting.
 */
using Groundwork.Containers;

namespace Tests.EngineTests;

public sealed class DataStructureTests
{
    [Fact]
    public void APriorityQueueReturnsTheElementWithTheLowestPriorityFirst()
    {
        // The name is written in full because .NET has its own PriorityQueue with two type
        // parameters.
        var queue = new Groundwork.Containers.PriorityQueue<string, int>([("c", 5), ("b", 3)]);
        Assert.Equal("b", queue.Peek());
        Assert.Equal("b", queue.Dequeue(out var priority));
        Assert.Equal(3, priority);
        Assert.Equal("c", queue.Dequeue(out _));
    }

    [Fact]
    public void DequeueEnqueueOfAPriorityQueueNeverReturnsTheNewElement()
    {
        var queue = new Groundwork.Containers.PriorityQueue<string, int>([("c", 5)]);
        // The new element has the lower priority, 1 against 5, and would come first if it were
        // added before the removal. Getting "c" shows that the removal happens first.
        Assert.Equal("c", queue.DequeueEnqueue("new", 1));
    }

    [Fact]
    public void RemovingAnElementFromAPriorityQueueRemovesAllItsEntries()
    {
        // One "a" is at the front and the other lies between "b" and "c", so the queue has to
        // restore its order after removing from both places.
        var queue = new Groundwork.Containers.PriorityQueue<string, int>([("c", 5), ("a", 1), ("b", 3), ("a", 4)]);
        queue.RemoveAll(element => element == "a");
        Assert.Equal("b", queue.Dequeue(out _));
        Assert.Equal("c", queue.Dequeue(out _));
    }

    /// <summary>
    /// The Korean messages mean "nothing left to remove", "negative capacity" and "initial size below 0". The last two also apply to 0, and
    /// are in the ParamName of their exceptions.
    /// </summary>
    [Fact]
    public void InvalidCallsOfAPriorityQueueThrowWithAKoreanMessage()
    {
        var queue = new Groundwork.Containers.PriorityQueue<string, int>([]);

        Assert.Equal("PriorityQueue : 더이상 뺄 수 있는게 없음.", Assert.Throws<InvalidOperationException>(() => queue.Peek()).Message);
        Assert.Equal(
            "PriorityQueue : capacity이 음수.",
            Assert.Throws<ArgumentOutOfRangeException>(() => queue.EnsureCapacity(0)).ParamName
        );
        // The number 0 selects the constructor that takes an initial size, while the empty list
        // above selects the one that takes elements and is allowed.
        Assert.Equal(
            "PriorityQueue : 초기 사이즈가 0보다 작음",
            Assert.Throws<ArgumentOutOfRangeException>(() => new Groundwork.Containers.PriorityQueue<string, int>(0)).ParamName
        );
    }

    [Fact]
    public void AddingAKeyToALinkedMapAgainChangesNothing()
    {
        // The initializer calls Add for each pair. The second Add for key 5 is ignored without an
        // exception, unlike in a .NET Dictionary, and the first value stays.
        var map = new LinkedDictionary<int, string> { { 5, "a" }, { 5, "again" } };
        Assert.Equal("a", map[5]);
    }

    [Fact]
    public void SettingAValueOfALinkedMapMovesItsKeyToTheEnd()
    {
        var map = new LinkedDictionary<int, string> { { 5, "a" }, { 1, "b" } };
        // Unlike Add, the indexer replaces the value and also moves the key behind 1, so assigning
        // to existing keys changes the order of enumeration.
        map[5] = "moved";
        Assert.Equal([new(1, "b"), new(5, "moved")], map.ToArray());
        Assert.Equal(5, map.LastKeyNode!.Value);
    }

    [Fact]
    public void SettingAValueForARemovedKeyOfALinkedMapAddsTheKeyAtTheEnd()
    {
        var map = new LinkedDictionary<int, string> { { 5, "a" }, { 1, "b" } };
        map.Remove(5);
        map[5] = "back";
        Assert.Equal([new(1, "b"), new(5, "back")], map.ToArray());
        // The links between the keys are checked as well as the enumeration, because callers can
        // walk the map backwards from LastKeyNode.
        var keyBeforeLast = map.LastKeyNode!.Previous!.Value;
        Assert.Equal(1, keyBeforeLast);
    }

    [Fact]
    public void ARemovedNodeOfALinkedMapHasNoPreviousNode()
    {
        var map = new LinkedDictionary<int, string> { { 1, "b" }, { 3, "c" } };
        // The node is fetched before the removal, since the map no longer leads to it afterwards.
        // Code that still holds such a node must not get back into the map through it.
        var last = map.LastKeyNode!;
        map.Remove(3);
        Assert.Null(last.Previous);
    }

    [Fact]
    public void ALinkedMapCanBeUsedAsACollectionOfPairs()
    {
        var map = new LinkedDictionary<int, string> { new KeyValuePair<int, string>(7, "d") };
        var containsPair = map.Contains(new(7, "d"));
        var containsOtherValue = map.Contains(new(7, "e"));
        Assert.True(containsPair);
        Assert.False(containsOtherValue);
        // Removing a pair requires the value to match too, as Contains does above, where 7 with
        // "e" is not found.
        Assert.True(map.Remove(new KeyValuePair<int, string>(7, "d")));
        Assert.False(map.ContainsKey(7));
    }

    [Fact]
    public void AClearedLinkedMapIsEmpty()
    {
        var map = new LinkedDictionary<int, string> { { 5, "a" } };
        map.Clear();
        var count = map.Count;
        Assert.Equal(0, count);
        Assert.Null(map.FirstKeyNode);
    }

    [Fact]
    public void ADictionaryIsSavedAsAnObjectInTheOrderOfInsertion()
    {
        var map = JsonUtils.Deserialize<InsertionOrderDictionary<int, List<int>>>("""{"5":[1],"1":[],"3":[2]}""")!;
        map.Remove(5);
        // The new key must come last. A .NET Dictionary may put it into the gap that key 5 left,
        // which would write 7 before 1. The copy is part of the check because it must keep the
        // order too.
        map[7] = [];
        Assert.Equal("""{"1":[],"3":[2],"7":[]}""", JsonUtils.SerializeWithRetries(InMemorySaveCopier.CreateCopy(map)));
    }

    [Theory]
    [InlineData("different keys", """{"Items":[{"Key":3,"Value":10},{"Key":1,"Value":20}]}""", 3, 1)]
    [InlineData("a repeated key", """{"Items":[{"Key":3,"Value":10},{"Key":1,"Value":20},{"Key":3,"Value":30}]}""", 3, 1)]
    [InlineData("no items", """{"Items":null}""")]
    public void AConfiguredDictionaryIsReadFromItsItemsAndWrittenBackUnchanged(string situation, string json, params int[] expectedKeys)
    {
        // With a repeated key, Keys lists 3 only once, but all three items are written back, so
        // the items have to be kept beside the lookup. Items that were null stay null and do not
        // become an empty list. Without further arguments, expectedKeys is empty.
        var table = JsonUtils.Deserialize<JsonDictionaryWithIntKeys<int>>(json)!;
        Assert.True(expectedKeys.SequenceEqual(table.Keys), $"{situation}: {string.Join(' ', table.Keys)}");
        Assert.Equal(json, JsonUtils.SerializeWithRetries(table));
    }

    private const int ComparisonResultForLowerVersion = -1,
        ComparisonResultForEqualVersion = 0,
        ComparisonResultForHigherVersion = 1;

    /// <summary>
    /// Numbers are compared as numbers: 1.10 is higher than 1.9 because 10 is greater than 9, while
    /// a comparison of texts would say the opposite.
    /// </summary>
    [Theory]
    // A text that is no version counts as lower.
    [InlineData("", ComparisonResultForLowerVersion, "1.0")]
    [InlineData("1.10", ComparisonResultForHigherVersion, "1.9")]
    // A missing number counts as lower than 0.
    [InlineData("1.2", ComparisonResultForLowerVersion, "1.2.0")]
    [InlineData("4.4.0", ComparisonResultForEqualVersion, "4.4.0")]
    public void AppVersionsAreComparedNumberByNumber(string first, int expectedResult, string second) =>
        Assert.Equal(expectedResult, GeneralUtils.CompareAppVersions(first, second));
}
