namespace Tests.RewardsTests;

public class PrizeNameTests
{
    [Fact]
    public void AWonThingIsCalledWhatItsPictureShows()
    {
        using var game = new PlayedGame();
        game.ReturnAt(16);
        var retired = Live.MainBoard.GetAllSets().Select(set => set.SetID).Where(id => Live.Chains.GetActiveIDFromSetID(id) != id).ToList();
        Assert.NotEmpty(retired);
        Assert.All(retired, id => Assert.Equal(Prize.Item(Live.Chains.GetActiveIDFromSetID(id), 1, 1).Name, Prize.Item(id, 1, 1).Name));
    }
}
