/*
 * Checks how SpawnerRules derives the readiness of a board item from its kind and its saved state.
 * Both theories go through FindReadiness, which pairs empty item data of the given kind with an
 * entity that has just one state set.
 */
namespace RulesTests;

public sealed class SpawnerReadinessTests
{
    /// <summary>
    /// A perishable spawner stays Ready without capacity, unlike the tap and auto spawners. Null is
    /// expected for kinds to which readiness does not apply.
    /// </summary>
    [Theory]
    [InlineData(typeof(TapSpawnerBoardItem), SpawnerState.NO_CAPACITY, SpawnerReadiness.Empty)]
    [InlineData(typeof(TapSpawnerBoardItem), SpawnerState.SMALL_CAPACITY, SpawnerReadiness.Ready)]
    [InlineData(typeof(AutoSpawnerBoardItem), SpawnerState.NO_CAPACITY, SpawnerReadiness.Empty)]
    [InlineData(typeof(AutoSpawnerBoardItem), SpawnerState.BIG_CAPACITY, SpawnerReadiness.Ready)]
    [InlineData(typeof(PerishableSpawnerBoardItem), SpawnerState.NO_CAPACITY, SpawnerReadiness.Ready)]
    [InlineData(typeof(TaskSupportChestBoardItem), SpawnerState.NO_CAPACITY, null)]
    [InlineData(typeof(PlainBoardItem), SpawnerState.NO_CAPACITY, null)]
    public void OnlyRechargingSpawnersCanBeEmpty(Type kind, SpawnerState state, SpawnerReadiness? readiness) =>
        Assert.Equal(readiness, FindReadiness(kind, new() { SpawnerState = state }));

    [Theory]
    [InlineData(ChestState.WAITING, SpawnerReadiness.Locked)]
    [InlineData(ChestState.CHARGING, SpawnerReadiness.Unlocking)]
    [InlineData(ChestState.CHARGED, SpawnerReadiness.Ready)]
    public void AChestIsReadyWhenItIsUnlocked(ChestState state, SpawnerReadiness readiness) =>
        Assert.Equal(readiness, FindReadiness(typeof(ChestBoardItem), new() { ChestState = state }));

    /// <summary>
    /// Attribute arguments can hold a Type but no item data, so the object is created here. The
    /// kind needs a public parameterless constructor and must derive from BoardItemData.
    /// </summary>
    private static SpawnerReadiness? FindReadiness(Type kind, ItemEntity item) =>
        SpawnerRules.FindReadiness((BoardItemData)Activator.CreateInstance(kind)!, item);
}
