/*
 * Checks that a reward for a retired item set bears the same name as one for the set now active in
 * its place.
 */
namespace Tests.RewardsTests;

public class PrizeNameTests
{
    [Fact]
    public void AWonThingIsCalledWhatItsPictureShows()
    {
        using var game = new HeadlessGame();
        game.ReturnAt(16);
        var retired = CurrentGame.MainBoard.GetAllSets().Select(set => set.SetID).Where(id => CurrentGame.Chains.GetActiveIDFromSetID(id) != id).ToList();
        // Assert.All would also pass on an empty list.
        Assert.NotEmpty(retired);
        Assert.All(retired, id => Assert.Equal(RewardEntry.Item(CurrentGame.Chains.GetActiveIDFromSetID(id), 1, 1).Name, RewardEntry.Item(id, 1, 1).Name));
    }
}
