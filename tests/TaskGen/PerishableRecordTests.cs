/*
 * Checks which item a perishable spawner gives for the capacity left after a use, in list order,
 * by use group and at random.
 */
namespace Tests.TaskGenTests;

public class PerishableRecordTests
{
    /// <summary>
    /// The use number is 3 minus the capacity left. With 1 left it is use 2: the second item in
    /// order, but no group has index 2, so the last group gives 21_3. With 3 left it is use 0,
    /// which neither list has, so both give their last item.
    /// </summary>
    [Theory]
    [InlineData(2, "11_1", "21_1")]
    [InlineData(1, "11_2", "21_3")]
    [InlineData(0, "11_3", "21_3")]
    [InlineData(3, "11_3", "21_3")]
    public void A_use_gives_the_item_of_its_turn_and_the_last_one_when_it_has_none(int capacityLeft, string inOrder, string byGroup)
    {
        using var bench = new HeadlessEngine();
        var spawner = new PerishableSpawnerEntity
        {
            Capacity = 3,
            SpawnedItems = [Item("11_1", 0), Item("11_2", 1), Item("11_3", 0)],
            IndexedSpawnedItemGroups =
            [
                new() { Index = 1, SpawnedItems = [Item("21_1", 1)] },
                new() { Index = 3, SpawnedItems = [Item("21_3", 1)] },
            ],
        };

        Assert.Equal(
            (inOrder, byGroup, "11_2"),
            (
                spawner.GetNextItemInOrder(capacityLeft)!.SetIDLevel,
                spawner.PickItemByUseCount(capacityLeft)!.SetIDLevel,
                spawner.PickRandomItem()!.SetIDLevel
            )
        );

        static SpawnOutput Item(string kind, float chance) => new() { SetIDLevel = kind, Probability = chance };
    }
}
