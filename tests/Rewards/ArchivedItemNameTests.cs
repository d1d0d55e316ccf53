namespace Tests.RewardsTests;

public class PrizeNameTests
{
    [Fact]
    public void AWonThingIsCalledWhatItsPictureShows()
    {
        using var game = new HeadlessGame();
        game.ReturnAt(16);
        var retired = CurrentGame
            .MainBoardData.GetAllItemSets()
            .Select(set => set.SetID)
            .Where(id => CurrentGame.ItemChains.GetActiveLinkSetID(id) != id)
            .ToList();
        Assert.NotEmpty(retired);
        Assert.All(retired, id =>
            Assert.Equal(
                RewardEntry.CreateItem(CurrentGame.ItemChains.GetActiveLinkSetID(id), 1, 1).Name,
                RewardEntry.CreateItem(id, 1, 1).Name
            )
        );
    }
}
