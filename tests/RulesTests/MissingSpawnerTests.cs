namespace RulesTests;

/// <summary>A player always gets back the spawners without which the tasks can't be completed.</summary>
public sealed class MissingSpawnerTests : RulesTestBase
{
    private static int GuaranteedLevel =>
        new SpawnersToKeep(CurrentGame.ItemChains).GetGuaranteedSpawnerLevelsBySetId()[ItemSetIDs.MakeUpBag];

    private static IEnumerable<int> RestoreMakeupBags()
    {
        new MissingSpawnerRestorer(Player, Board, CurrentGame.ItemChains).RestoreMissingSpawners();
        return Player.User.ActiveRewards.Where(won => won.SetID == ItemSetIDs.MakeUpBag).Select(won => won.Level);
    }

    [Fact]
    public void ALostSpawnerIsRestoredOnce()
    {
        Assert.Equal([GuaranteedLevel], RestoreMakeupBags());
        Assert.Equal([GuaranteedLevel], RestoreMakeupBags());
    }

    [Fact]
    public void NothingIsGrantedWhileTheSpawnerIsOnTheBoard()
    {
        PutItemsOnBoard($"{ItemSetIDs.MakeUpBag}_{GuaranteedLevel}");
        Assert.Empty(RestoreMakeupBags());
    }

    /// <summary>One spawner of the level below is half of the guaranteed one.</summary>
    [Fact]
    public void OnlyTheMissingPartsAreGranted()
    {
        PutItemsOnBoard($"{ItemSetIDs.MakeUpBag}_{GuaranteedLevel - 1}");
        Assert.Equal([GuaranteedLevel - 1], RestoreMakeupBags());
    }
}
