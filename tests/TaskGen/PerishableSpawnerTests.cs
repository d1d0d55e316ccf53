/*
 * Checks the three ways a perishable spawner picks an item: by its place in the list, by the group
 * for the current use, and by probability. The tests share one configuration from CreateSpawner,
 * which builds a new spawner for each call, so no test sees what another did.
 */
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public class PerishableSpawnerTests
{
    /// <summary>
    /// The place in the list is the capacity minus what remains after this item, minus one: 3 - 2 -
    /// 1 = 0 gives the first item.
    /// </summary>
    [Theory]
    [InlineData(2, MakeupLevel1)]
    [InlineData(1, MakeupLevel2)]
    [InlineData(0, MakeupLevel3)]
    public void PerishableSpawnerGivesItsItemsInOrder(int remainingCapacity, string expectedItem) =>
        Assert.Equal(expectedItem, CreateSpawner().GetNextItemInConfigOrder(remainingCapacity)!.SetIDLevel);

    [Fact]
    public void PerishableSpawnerWithMoreCapacityThanItemsGivesTheLastItem()
    {
        // Three more items are to follow this one, but the list has only three in all.
        const int CapacityAfterThisItem = 3;
        Assert.Equal(MakeupLevel3, CreateSpawner().GetNextItemInConfigOrder(CapacityAfterThisItem)!.SetIDLevel);
    }

    /// <summary>The spawner has item groups for its first and third use.</summary>
    [Theory]
    [InlineData(1, ItemOfFirstUse)]
    [InlineData(3, ItemOfThirdUse)]
    public void PerishableSpawnerGivesAnItemOfTheGroupForItsNumberOfUses(int useCount, string expectedItem) =>
        Assert.Equal(expectedItem, PickItemByUseCount(useCount));

    /// <summary>The spawner has item groups for its first and third use.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void PerishableSpawnerGivesAnItemOfTheLastGroupIfThereIsNoGroupForItsNumberOfUses(int useCount) =>
        Assert.Equal(ItemOfThirdUse, PickItemByUseCount(useCount));

    /// <summary>
    /// The spawner is told what remains, not how often it was used, so the count is turned round:
    /// the third use leaves 0, and a count of 0 leaves the full 3.
    /// </summary>
    private static string PickItemByUseCount(int useCount) =>
        CreateSpawner().PickItemForCurrentTap(remainingCapacity: SpawnerCapacity - useCount)!.SetIDLevel;

    [Fact]
    public void PerishableSpawnerPicksRandomItemsByTheirProbability()
    {
        using var game = new HeadlessGame();
        // Only this item has a probability above zero.
        Assert.Equal(MakeupLevel2, CreateSpawner().PickRandomItem()!.SetIDLevel);
    }

    /// <summary>
    /// Equal to the number of items in the list, which the expected items of the order tests depend
    /// on.
    /// </summary>
    private const int SpawnerCapacity = 3;

    private const string ItemOfFirstUse = SportswearLevel1,
        ItemOfThirdUse = SportswearLevel3;

    private static PerishableSpawnerEntity CreateSpawner()
    {
        return new()
        {
            Capacity = SpawnerCapacity,
            SpawnedItems = [Item(MakeupLevel1, 0), Item(MakeupLevel2, 1), Item(MakeupLevel3, 0)],
            IndexedSpawnedItemGroups =
            [
                new() { Index = 1, SpawnedItems = [Item(ItemOfFirstUse, 1)] },
                new() { Index = 3, SpawnedItems = [Item(ItemOfThirdUse, 1)] },
            ],
        };

        static SpawnableItemConfig Item(string item, float probability) => new() { SetIDLevel = item, Probability = probability };
    }
}
