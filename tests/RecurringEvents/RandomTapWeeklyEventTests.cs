/*
 * Plays five weekly events through random input to show that they can be completed and that the
 * input does not stay blocked. One in three turns taps a random point, and the others call
 * PerformActionTowardsNextReward, which reads the state of the game and takes one step forward.
 * Both draw from the same seeded generator, so an added or removed draw changes the rest of the
 * run.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

public sealed class RandomTapWeeklyEventTests
{
    private readonly Random _random = new(3);

    /// <summary>The player also taps while rewards fly or are shown.</summary>
    [Theory]
    [SlowTest]
    [InlineData(WeeklyEventTestGame.PinataPartyId)]
    [InlineData(WeeklyEventTestGame.DateNightId)]
    [InlineData(WeeklyEventTestGame.ArtStudioId)]
    [InlineData(WeeklyEventTestGame.RushId)]
    [InlineData(WeeklyEventTestGame.GalacticDreamId)]
    public void TwentyMinutesOfRandomTapsCompleteTheEventAndNeverBlockTheInputForTenSeconds(int eventID)
    {
        const int TwentyMinutes = 20 * 60;
        using var game = new WeeklyEventTestGame(eventID).JoinEvent();
        game.ThrowOnLongInputBlocks(10);
        // The limit counts game time, not real time. A turn advances 1 to 11 frames of 0.1 s, so
        // taps also land in the middle of animations.
        for (var end = Time.GameSeconds + TwentyMinutes; Time.GameSeconds < end; game.RunFrames(_random.Next(1, 12), 0.1f))
        {
            if (_random.Next(3) == 0)
                game.Tap(new Vector2(_random.Next(1125), _random.Next(2436)));
            else
                PerformActionTowardsNextReward(game);
        }
        Assert.True(
            game.SavedEvent!.IsFinishedCompletely,
            $"step {game.SavedEvent.Step} with {game.SavedEvent.Progress}\n{game.DescribeGameState()}"
        );
    }

    /// <summary>
    /// The order of the checks matters: an open popup comes first, then the screen, then items to
    /// collect. The steps that change the game directly come after the AcceptsInput check.
    /// </summary>
    private void PerformActionTowardsNextReward(WeeklyEventTestGame game)
    {
        var icon = game.EventId switch
        {
            WeeklyEventTestGame.PinataPartyId => "PinataPartyIcon/PopupButton",
            WeeklyEventTestGame.DateNightId => "RecurringEventTaskStripIcon/PopupButton",
            WeeklyEventTestGame.ArtStudioId => "ArtStudioIcon/PopupButton",
            WeeklyEventTestGame.RushId => "RushIcon/PopupButton",
            _ => "GalacticDreamIcon/PopupButton",
        };
        // An event ID of 1 gives set 4101, and an ID of 2 gives 4201.
        var currencySet = 4001 + 100 * game.EventId;
        if (game.PopupName != "none")
            game.Tap(HeadlessEngine.FindVisibleNode("CloseButton") is null ? "px:560,2200" : "CloseButton");
        else if (game.ScreenName == "home")
            game.Tap("px:850,2230");
        else if (game.Board.IsEventBoard)
            game.Tap("px:80,2310");
        else if (game.Board.Items.FirstOrDefault(item => item.Entity.SetID == currencySet) is { } thing)
            game.Tap(Camera.WorldToScreen(thing.Node.WorldPosition));
        else if (_random.Next(2) == 0 && HeadlessEngine.FindVisibleNode(icon) is not null)
            game.Tap(icon);
        else if (!game.AcceptsInput)
            return;
        // The end popup opens on the home screen.
        else if (!game.Handler.IsActive)
            game.Tap("px:80,2310");
        else if (game.EventId is WeeklyEventTestGame.ArtStudioId or WeeklyEventTestGame.RushId)
            game.AddEventPoints(game.Handler.Progress.CurrentStep!.NeededPoint / _random.Next(1, 4));
        else if (game.Board.PlayerSave.Positions.Find(cell => cell.IsUnlockedAndEmpty()) is { } free)
            game.PutItem($"{currencySet}_{_random.Next(1, 4)}", free.Index.x, free.Index.y);
    }
}
