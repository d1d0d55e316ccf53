/*
 * Checks that the daily challenge's change of day works while a board week is running, even with
 * the event's board open. StartBoardWeekWithDailyChallenge prepares the game and
 * AddChallengeItemsAndGetItemSetId plants one item on the board and one among the won items. The
 * tests then shift the clock past midnight in the running game and look at the main board's save,
 * the won items and the spawners.
 */
using Tests.BoardWeeksTests;
using static Tests.ItemCodes;

namespace Tests.DailyChallengeTests;

public sealed class DailyChallengeOnEventBoardTests
{
    /// <summary>
    /// The levels differ, so that the two items can be told apart once both are won items.
    /// </summary>
    private const int LevelOfItemOnBoard = 1,
        LevelOfWonItem = 2;

    /// <summary>
    /// Looked up on each use, because midnight replaces the handler. A test that compares days must
    /// keep the old one in a variable.
    /// </summary>
    private static DailyChallengeDayHandler CurrentChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    private static BoardWeekTestGame StartBoardWeekWithDailyChallenge()
    {
        var game = new BoardWeekTestGame();
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        game.Restart(secondsLater: BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        return game;
    }

    /// <summary>Adds an item to the board and one to the won items, and returns their set ID.</summary>
    private static int AddChallengeItemsAndGetItemSetId(BoardWeekTestGame game)
    {
        // Single fails if the challenge has no item set or several, since the tests follow only
        // one.
        var itemSet = CurrentChallenge.GetItemSetsById().Keys.Single();
        game.PutItem($"{itemSet}_{LevelOfItemOnBoard}", 3, 4);
        game.User.AddWonItem(itemSet, LevelOfWonItem, "test");
        return itemSet;
    }

    [Fact]
    public void MidnightOnAnEventsBoardRemovesTheChallengesItemsFromTheMainBoard()
    {
        using var game = StartBoardWeekWithDailyChallenge();
        var player = game.GameRoot.PlayerSave;
        var challenge = CurrentChallenge;
        var itemSet = AddChallengeItemsAndGetItemSetId(game);
        // Writes the new item into the main board's save before the event's board takes over; the
        // checks below read that save and not the visible board.
        game.Board.SavePlayerData();
        game.OpenEventBoard();
        Assert.Contains(player.Positions, place => place.Item?.SetID == itemSet);

        game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        Assert.True(game.Board.IsEventBoard);
        Assert.DoesNotContain(player.Positions, place => place.Item?.SetID == itemSet);
        Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == itemSet);
        Assert.NotEqual(challenge.ID, CurrentChallenge.ID);
    }

    /// <summary>When a challenge ends at midnight, the game reloads all spawner configs.</summary>
    [Fact]
    public void SpawnersOfTheEventStillWorkAfterMidnight()
    {
        using var game = StartBoardWeekWithDailyChallenge();
        game.OpenEventBoard();
        // Takes a free position of the event's board, so the spawner replaces no other item.
        var place = game.Board.Grid.GetFreePositions().First().Coordinate;
        var spawner = game.PutItem(GardenSpawnerLevel4, place.x, place.y);
        var capacity = spawner.Entity.CurrentCapacity;

        game.ShiftClock(BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        // Counted after midnight, so that changes made by the new day are not mistaken for the
        // spawner's item.
        int items = game.Board.Items.Count();
        // The first tap only selects the spawner.
        game.Tap(GardenSpawnerLevel4);
        game.Tap(GardenSpawnerLevel4);
        game.RunFor(2);
        Assert.Equal(items + 1, game.Board.Items.Count());
        Assert.Equal(capacity - 1, spawner.Entity.CurrentCapacity);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void ChallengeItemsReturnAsWonItemsWhenAWrongClockIsCorrected(int daysAhead)
    {
        using var game = StartBoardWeekWithDailyChallenge();
        var challenge = CurrentChallenge;
        var itemSet = AddChallengeItemsAndGetItemSetId(game);

        game.ShiftClock(daysAhead * BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        // The wrong day must first take the item off the board; otherwise its return would prove
        // nothing.
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.SetID == itemSet);
        game.ShiftClock(-daysAhead * BoardWeekTestGame.SecondsPerDay);
        game.RunFor(1);
        // The checks below read a restarted game, so the returned items must have reached the
        // save.
        game.SaveThenCrashAndRestart();

        Assert.True(CurrentChallenge.IsActive);
        Assert.Equal(challenge.ID, CurrentChallenge.ID);
        int[] levelsOfBothItems = [LevelOfItemOnBoard, LevelOfWonItem];
        var returnedItems = game.User.ActiveRewards.Where(reward => reward.SetID == itemSet);
        // Sorted by level, so the order in which the items return does not matter. The item from
        // the board comes back as a won item too.
        Assert.Equal(levelsOfBothItems, returnedItems.Select(reward => reward.Level).Order());
    }
}
