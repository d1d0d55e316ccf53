using Tests.BoardWeeksTests;
using static Tests.ItemCodes;

namespace Tests.DailyChallengeTests;

public sealed class DailyChallengeOnEventBoardTests
{
    [Fact]
    public void MidnightOnAnEventsBoardRemovesTheChallengesItemsFromTheMainBoard()
    {
        using var game = new BoardWeekTestGame();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        var player = game.Master.PlayerSave;
        var challenge = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        var itemSet = challenge.GetItemSetsById().Keys.Single();
        game.PutItem($"{itemSet}_1", 3, 4);
        game.User.AddWonItem(itemSet, 2, "test");
        game.Board.SavePlayerData();
        game.OpenEventBoard();
        Assert.Contains(player.Positions, place => place.Item?.SetID == itemSet);

        game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        Assert.True(game.Board.IsEventBoard);
        Assert.DoesNotContain(player.Positions, place => place.Item?.SetID == itemSet);
        Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == itemSet);
        Assert.NotEqual(challenge.ID, CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!.ID);
    }

    [Fact]
    public void SpawnersOfTheEventStillWorkAfterMidnight()
    {
        using var game = new BoardWeekTestGame();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        game.OpenEventBoard();
        var place = game.Board.GetFreePositions().First().Coordinate;
        var spawner = game.PutItem(GardenSpawner4, place.x, place.y);
        var capacity = spawner.Entity.CurrentCapacity;

        game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        int items = game.Board.Items.Count();
        // The first tap only selects the spawner.
        game.Tap(GardenSpawner4);
        game.Tap(GardenSpawner4);
        game.RunFor(2);
        Assert.Equal(items + 1, game.Board.Items.Count());
        Assert.Equal(capacity - 1, spawner.Entity.CurrentCapacity);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void ChallengeItemsReturnWhenAWrongClockIsCorrected(int daysAhead)
    {
        using var game = new BoardWeekTestGame();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        var challenge = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        var itemSet = challenge.GetItemSetsById().Keys.Single();
        game.PutItem($"{itemSet}_1", 3, 4);
        game.User.AddWonItem(itemSet, 2, "test");

        game.ShiftClock(daysAhead * BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == itemSet);
        game.ShiftClock(-daysAhead * BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        game.SaveAndCrash();

        var challengeAfterwards = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        Assert.True(challengeAfterwards.IsActive);
        Assert.Equal(challenge.ID, challengeAfterwards.ID);
        int[] levelsOfBothItems = [1, 2];
        var returnedItems = game.User.ActiveRewards.Where(reward => reward.SetID == itemSet);
        Assert.Equal(levelsOfBothItems, returnedItems.Select(reward => reward.Level).Order());
    }
}
