namespace Tests.RewardsTests;

public class ArchivedItemNameTests
{
    [Fact]
    public void AnItemOfAnArchivedSetHasTheNameOfTheSetThatReplacesIt()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(16);
        // Archived sets belong to another version of their item chain than the current one.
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
