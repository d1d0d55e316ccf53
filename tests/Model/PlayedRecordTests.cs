/*
 * Plays a few merges and taps on a running game, then checks that the points the item chains
 * counted along the way equal those after the spawner dictionary is created again.
 */
namespace Tests.ModelTests;

public class PlayedRecordTests
{
    [Fact]
    public void TheCountOfHeldItemsFollowsRealPlay()
    {
        using var game = new PlayedGame().Start();
        game.Drag(game.Cell(1, 5), game.Cell(2, 5));
        game.Step(1);
        game.Drag(game.Cell(3, 4), game.Cell(1, 5));
        game.Step(1);
        game.Drag(game.Cell(3, 3), game.Cell(2, 5));
        game.Step(1);
        for (int tap = 0; tap < 3; tap++)
        {
            game.Tap(game.Cell(2, 5));
            game.Step(1);
        }
        Assert.True(game.User.Energy < game.Board.BoardData.MaxUserEnergy);

        var chains = game.Master.MasterFeatureHandler.ItemChainManager;
        // Points must be read before CreateSpawnerQueryDictionary runs, or both sides of the
        // comparison would hold the new numbers.
        var followed = Points();
        chains.CreateSpawnerQueryDictionary();
        Assert.Equal(Points(), followed);
        Assert.False(chains.IsSpawnerSellable(10, 4));

        int[] Points() => [.. new[] { 10, 11, 12 }.Select(chains.SpawnerQueryHandler.GetTotalPointsForSetIDQuery)];
    }
}
