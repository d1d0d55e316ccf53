/*
 * Plays an event from joining to its end: seven claims in a loop, an eighth on the board that
 * leads home, and a rest after which the popup reports the event finished. Once closed, that popup
 * must not return, neither at home nor after a visit to the board.
 */
using VevazAzovaz.RecurringEvents;

namespace Tests.RecurringEventsTests;

/// <summary>The events as they are played, by pointer.</summary>
public sealed class EventWeekTests
{
    [Theory]
    [InlineData(EventWeek.PinataParty)]
    [InlineData(EventWeek.DateNight)]
    public void EightClaimsLeadHomeToOneFarewell(int eventID)
    {
        using var game = new EventWeek(eventID).Join();
        // Step starts at 1 and each claim raises it by one, so seven rounds end at step 8.
        for (var step = 1; step <= 7; step++)
        {
            Assert.Equal(step, game.Handler.Step);
            game.Points(game.Handler.CurrentRewardData!.NeededPoint);
            game.Step(1);
            game.Claim();
        }
        Assert.Equal((8, "board"), (game.Handler.Step, game.ScreenName));
        game.Points(90);
        game.Step(1);
        game.Claim();
        Assert.Equal("home", game.ScreenName);
        game.Rest();
        Assert.Equal(EventState.Finished, game.Popup?.State);
        Assert.True(game.Record!.IsFinishedCompletely);
        game.PressKey(Key.Escape);
        game.Step(2);
        Assert.Equal("none", game.PopupName);
        game.GoToBoard();
        Assert.False(EventWeek.IsOnStrip(eventID));
        game.GoHome();
        Assert.Equal("none", game.PopupName);
    }
}
