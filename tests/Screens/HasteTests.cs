/*
 * Plays the whole game headlessly and presses the next button while the effects of the previous
 * one are still running. Each test creates its own game, steps it by fractions of a second to
 * reach the middle of a transition, acts there and then checks that the input counted. The short
 * steps are therefore part of what is tested: longer ones would let the transition end first.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.ScreensTests;

/// <summary>Whoever plays as fast as a hand moves is answered as fast.</summary>
public class HasteTests
{
    [Fact]
    public void TwoCustomersAreServedWithinHalfASecond()
    {
        using var game = new HeadlessGame().StartAt(5);
        var (first, second) = (game.Cards[0], game.Cards[1]);
        game.Supply(second);
        game.Supply(first);
        // The sum is taken before either order is handed over, while both cards still carry their
        // tasks.
        var coins = game.User.Coin + first.BoardTaskItem.CoinReward + second.BoardTaskItem.CoinReward;
        game.PressDone(first);
        game.Step(0.3f);
        game.PressDone(second);
        game.Settle();
        Assert.Equal(coins, game.User.Coin);
        // Both cards must have been replaced to match the active tasks, and the next customer must
        // still be servable.
        Assert.Equal(game.Tasks.ActiveTasks.Count, game.Cards.Count);
        game.Serve(game.Cards[0]);
    }

    [Fact]
    public void TheDaysGiftOpensWhileTheStationsOfAnEventFlyHome()
    {
        using var game = new EventWeek(EventWeek.GalacticDream).Join();
        game.ComeHomeTo(() => false);
        game.Points(30);
        game.Tap("GalacticDreamHomeIcon");
        game.StepUntil(() => game.PopupName == nameof(RewardsShowAreaPopup) && game.TakesInput, 20);
        game.Step(2);
        game.PressKey(Key.Escape);
        game.StepUntil(() => game.PopupName == nameof(GalacticDreamMainPopup) && game.TakesInput);
        game.Step(1);
        game.Tap("GalacticDreamMainPopup/CloseButton");
        game.Step(0.3f);
        // Makes sure that objects are still in flight. Otherwise the tap on the calendar would
        // prove nothing.
        Assert.True(FlyingObject.Airborne > 0);
        game.Tap("CalendarHomeIcon/ButtonComponent");
        game.Step(0.6f);
        Assert.Equal(nameof(CalendarPopup), game.PopupName);
    }

    [Fact]
    public void PlayIsPressedBehindTheCurtainThatALevelUpDraws()
    {
        using var game = new HeadlessGame();
        game.ReturnAt(11);
        game.CallCheat("XPChange", "Amount=1000");
        game.StepUntil(() => game.PopupName == nameof(RewardsShowAreaPopup));
        game.Step(5);
        game.Tap("ContinueButton");
        game.Step(0.5f);
        // This tap comes before the home screen is reached. No further tap follows, so the board
        // can only open below if this one was accepted.
        game.Tap(new Vector2(852, Screen.Height - 2226));
        game.StepUntil(() => game.ScreenName == "home", 2);
        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput, 4);
        Assert.Equal("none", game.PopupName);
        Assert.Equal((game.User.Gem, game.User.Energy), (CurrentGame.Counters!.Gem, CurrentGame.Counters.Energy));
    }

    [Fact]
    public void EscapeClosesWhatIsStillOpening()
    {
        using var game = new HeadlessGame().StartAt(5);
        game.Tap("GemBackground/Pill");
        game.Frames(2);
        // After two frames the popup exists but the pointer is still blocked, which is the state
        // in which Escape has to work.
        Assert.True(Pointer.Blocked && game.PopupName != "none");
        game.PressKey(Key.Escape);
        game.Step(1);
        Assert.Equal(("board", "none"), (game.ScreenName, game.PopupName));
    }

    [Fact]
    public void WhatWasWonIsLaidOnTheBoardWhileACustomerLeaves()
    {
        using var game = new HeadlessGame().StartAt(5);
        BoardCheats.SpawnItem(12, 2);
        game.Step(2);
        // Counted after the item was spawned and before the tap, so exactly one reward must be
        // gone at the end.
        var won = game.User.ActiveRewards.Count;
        game.Supply(game.Cards[0]);
        game.PressDone(game.Cards[0]);
        game.Step(0.5f);
        game.Tap("ParentView/Button");
        game.Step(0.3f);
        Assert.Equal(won - 1, game.User.ActiveRewards.Count);
    }

    [Fact]
    public void WhoeverHammersWhileSheWaitsHurriesNoClock()
    {
        using var game = new HeadlessGame();
        game.OpenServices();
        game.StartAt(5);
        // Both clocks are read together, so that their progress can be compared afterwards.
        var (clock, start) = (TimeCorrectionService.GetBestTimeMillis(), Time.RealNow);
        // The hold lasts for the whole loop: 20 taps, 0.25 seconds apart, that move from x = 100
        // to x = 860. The corrected clock must advance as far as real time, within 0.2 seconds.
        using (ScreenInput.Hold())
            for (var taps = 0; taps < 20; taps++, game.Step(0.25f))
                game.Tap(new Vector2(100 + 40 * taps, 1200));
        Assert.Equal(Time.RealNow - start, (TimeCorrectionService.GetBestTimeMillis() - clock) / 1000.0, 0.2);
    }
}
