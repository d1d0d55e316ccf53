using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

public sealed class RestlessGuestTests
{
    private readonly Random _whim = new(3);

    /// <summary>Points rain, and the player taps at random: also into flights, claims and shows.</summary>
    [Theory]
    [TakesLong]
    [InlineData(EventWeek.PinataParty)]
    [InlineData(EventWeek.DateNight)]
    [InlineData(EventWeek.ArtStudio)]
    [InlineData(EventWeek.Rush)]
    [InlineData(EventWeek.GalacticDream)]
    public void TwentyMinutesOfTapsNeverBlockTheInputForLong(int eventID)
    {
        using var game = new EventWeek(eventID).Join();
        game.LimitInputBlocks(10);
        for (var end = Time.GameSeconds + 20 * 60; Time.GameSeconds < end; game.RunFrames(_whim.Next(1, 12), 0.1f))
        {
            if (_whim.Next(3) == 0)
                game.Tap(new Vector2(_whim.Next(1125), _whim.Next(2436)));
            else
                Play(game);
        }
        Assert.True(game.Record!.IsFinishedCompletely, $"step {game.Record.Step} with {game.Record.Progress}\n{game.DescribeState()}");
    }

    private void Play(EventWeek game)
    {
        var icon = game.ID switch
        {
            EventWeek.PinataParty => "PinataPartyIcon/PopupButton",
            EventWeek.DateNight => "RecurringEventIcon/PopupButton",
            EventWeek.ArtStudio => "ArtStudioIcon/PopupButton",
            EventWeek.Rush => "RushIcon/PopupButton",
            _ => "GalacticDreamIcon/PopupButton",
        };
        var currency = 4001 + 100 * game.ID;
        if (game.PopupName != "none")
            game.Tap(HeadlessEngine.FindVisibleNode("CloseButton") is null ? "px:560,2200" : "CloseButton");
        else if (game.ScreenName == "home")
            game.Tap("px:850,2230");
        else if (game.Board.IsEventBoard)
            game.Tap("px:80,2310");
        else if (game.Board.Items.FirstOrDefault(item => item.Entity.SetID == currency) is { } thing)
            game.Tap(Camera.WorldToScreen(thing.Node.WorldPosition));
        else if (_whim.Next(2) == 0 && HeadlessEngine.FindVisibleNode(icon) is not null)
            game.Tap(icon);
        else if (!game.AcceptsInput)
            return;
        // The farewell waits at home.
        else if (!game.Handler.IsActive)
            game.Tap("px:80,2310");
        else if (game.ID is EventWeek.ArtStudio or EventWeek.Rush)
            game.Points(game.Handler.CurrentRewardData!.NeededPoint / _whim.Next(1, 4));
        else if (game.Board.BoardEntity.Positions.Find(cell => cell.IsFree()) is { } free)
            game.PutItem($"{currency}_{_whim.Next(1, 4)}", free.Index.x, free.Index.y);
    }
}
