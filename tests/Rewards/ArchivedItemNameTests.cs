namespace Tests.RewardsTests;

public class ArchivedItemNameTests
{
    [Fact]
    public void AnItemOfAnArchivedSetHasTheNameOfTheSetThatReplacesIt()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(16);
        var archivedSets = CurrentGame
            .MainBoardData.GetAllItemSets()
            .Select(set => set.SetID)
            .Where(id => CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(id) != id)
            .ToList();
        Assert.NotEmpty(archivedSets);
        Assert.All(archivedSets, id =>
            Assert.Equal(
                RewardEntry.CreateForItem(CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(id), 1, 1).Name,
                RewardEntry.CreateForItem(id, 1, 1).Name
            )
        );
    }
}
