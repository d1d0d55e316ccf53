using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public class PerishableSpawnerTests
{
    [Theory]
    [InlineData(2, Makeup1, Sportswear1)]
    [InlineData(1, Makeup2, Sportswear3)]
    [InlineData(0, Makeup3, Sportswear3)]
    [InlineData(3, Makeup3, Sportswear3)]
    public void PerishableSpawnerGivesItsItemsInOrderAndThenRepeatsTheLast(int capacityLeft, string itemInOrder, string itemByUseCount)
    {
        using var bench = new HeadlessEngine();
        var spawner = new PerishableSpawnerEntity
        {
            Capacity = 3,
            SpawnedItems = [Item(Makeup1, 0), Item(Makeup2, 1), Item(Makeup3, 0)],
            IndexedSpawnedItemGroups =
            [
                new() { Index = 1, SpawnedItems = [Item(Sportswear1, 1)] },
                new() { Index = 3, SpawnedItems = [Item(Sportswear3, 1)] },
            ],
        };

        Assert.Equal(itemInOrder, spawner.GetNextItemInOrder(capacityLeft)!.SetIDLevel);
        Assert.Equal(itemByUseCount, spawner.PickItemByUseCount(capacityLeft)!.SetIDLevel);
        // This item is the only one with a chance above zero.
        Assert.Equal(Makeup2, spawner.PickRandomItem()!.SetIDLevel);

        static SpawnOutput Item(string item, float chance) => new() { SetIDLevel = item, Probability = chance };
    }
}
