namespace Tests.RewardsTests;

public class ArchivedItemNameTests
{
    [Fact]
    public void AnItemOfAnArchivedSetHasTheNameOfTheSetThatReplacesIt()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(16);
        // An archived set has been replaced by another set in the current version of its item chain.
        var archivedSets = CurrentGame
            .MainBoardData.GetAllItemSets()
            .Select(set => set.SetID)
            .Where(id => GetReplacementOfSet(id) != id)
            .ToList();
        Assert.NotEmpty(archivedSets);
        Assert.All(archivedSets, id =>
            Assert.Equal(RewardEntry.CreateForItem(GetReplacementOfSet(id), 1, 1).Name, RewardEntry.CreateForItem(id, 1, 1).Name)
        );

        static int GetReplacementOfSet(int id) => CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(id);
    }
}
