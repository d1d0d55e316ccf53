/*
 * Checks what midnight does to the party's things and to spawners while the player is in a board
 * week. Each test enables the daily challenge, restarts a day later and goes home, then shifts the
 * clock in the running game. Handlers are fetched again after a shift, because the day handler
 * changes with the day.
 */
using Tests.BoardWeeksTests;

namespace Tests.DailyChallengeTests;

public sealed class AwayTests
{
    [Fact]
    public void MidnightOnAnEventsBoardClearsTheMainOne()
    {
        using var game = new EventPlay();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(EventPlay.Day);
        game.GoHome();
        var player = game.Master.BoardEntity;
        var party = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        // Single also demands that the party has exactly one item set.
        int set = party.GetItemSetsById().Keys.Single();
        game.PutItem($"{set}_1", 3, 4);
        game.User.AddWonItem(set, 2, "test");
        // Saved before entering the event's board, so that the main board's entity holds the item
        // while another board is shown.
        game.Board.Save();
        game.Enter();
        Assert.Contains(player.Positions, place => place.Item?.SetID == set);

        game.ShiftClock(EventPlay.Day);
        game.RunFor(1);
        Assert.True(game.Board.IsEventBoard);
        Assert.DoesNotContain(player.Positions, place => place.Item?.SetID == set);
        Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == set);
        Assert.NotEqual(party.ID, CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!.ID);
    }

    [Fact]
    public void TheEventsSpawnersWorkOnAfterMidnight()
    {
        using var game = new EventPlay();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(EventPlay.Day);
        game.GoHome();
        game.Enter();
        var place = game.Board.GetFreePositions().First().Coordinate;
        var barrow = game.PutItem("10101_4", place.x, place.y);
        var left = barrow.Entity.CurrentCapacity;

        game.ShiftClock(EventPlay.Day);
        game.RunFor(1);
        // Counted after midnight, so that only the taps can change the number. Two taps yield one
        // item, because the first one merely selects the spawner.
        int items = game.Board.Items.Count();
        game.Tap("10101_4");
        game.Tap("10101_4");
        game.RunFor(2);
        Assert.Equal(items + 1, game.Board.Items.Count());
        Assert.Equal(left - 1, barrow.Entity.CurrentCapacity);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void AClockThatIsWrongForAMomentCostsNoThingsOfTheParty(int days)
    {
        using var game = new EventPlay();
        HeadlessEngine.EnableFeatures("DailyChallenge");
        game.Restart(EventPlay.Day);
        game.GoHome();
        var party = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        int set = party.GetItemSetsById().Keys.Single();
        game.PutItem($"{set}_1", 3, 4);
        game.User.AddWonItem(set, 2, "test");

        // With 1 the clock runs ahead and is set back; with -1 it is the other way round.
        game.ShiftClock(days * EventPlay.Day);
        game.RunFor(1);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == set);
        game.ShiftClock(-days * EventPlay.Day);
        game.RunFor(1);
        game.CrashWhenSaved();

        Assert.True(CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>() is { IsActive: true } again && again.ID == party.ID);
        // The item from the board returns as a won item of level 1, beside the won item of level
        // 2. The crash before makes this a check of the save.
        Assert.Equal([1, 2], game.User.ActiveRewards.Where(reward => reward.SetID == set).Select(reward => reward.Level).Order());
    }
}
