using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public class PerishableSpawnerTests
{
    [Theory]
    [InlineData(2, Makeup1)]
    [InlineData(1, Makeup2)]
    [InlineData(0, Makeup3)]
    public void PerishableSpawnerGivesItsItemsInOrder(int remainingCapacity, string expectedItem) =>
        Assert.Equal(expectedItem, CreateSpawner().GetNextItemInOrder(remainingCapacity)!.SetIDLevel);

    [Fact]
    public void PerishableSpawnerWithMoreCapacityThanItemsGivesTheLastItem() =>
        Assert.Equal(Makeup3, CreateSpawner().GetNextItemInOrder(3)!.SetIDLevel);

    [Fact]
    public void PerishableSpawnerGivesAnItemOfTheGroupForItsNumberOfUses()
    {
        Assert.Equal(Sportswear1, CreateSpawner().PickItemByUseCount(Capacity - 1)!.SetIDLevel);
        Assert.Equal(Sportswear3, CreateSpawner().PickItemByUseCount(Capacity - 3)!.SetIDLevel);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void PerishableSpawnerGivesAnItemOfTheLastGroupIfItsNumberOfUsesHasNone(int useCount) =>
        Assert.Equal(Sportswear3, CreateSpawner().PickItemByUseCount(Capacity - useCount)!.SetIDLevel);

    [Fact]
    public void PerishableSpawnerPicksRandomItemsByTheirProbability()
    {
        using var bench = new HeadlessEngine();
        // This item is the only one with a probability above zero.
        Assert.Equal(Makeup2, CreateSpawner().PickRandomItem()!.SetIDLevel);
    }

    private const int Capacity = 3;

    private static PerishableSpawnerEntity CreateSpawner()
    {
        return new()
        {
            Capacity = Capacity,
            SpawnedItems = [Item(Makeup1, 0), Item(Makeup2, 1), Item(Makeup3, 0)],
            IndexedSpawnedItemGroups =
            [
                new() { Index = 1, SpawnedItems = [Item(Sportswear1, 1)] },
                new() { Index = 3, SpawnedItems = [Item(Sportswear3, 1)] },
            ],
        };

        static SpawnableItemConfig Item(string item, float probability) => new() { SetIDLevel = item, Probability = probability };
    }
}
