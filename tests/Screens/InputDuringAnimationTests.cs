/*
 * Checks that input arriving in the middle of an animation still has its proper effect, for
 * customers, rewards, popups and changes of screen. Each test owns a game, brings it into an
 * animation, lets a short time pass and then taps or presses a key. The short waits are therefore
 * part of what is tested: with longer ones the animation would be over and the test would show
 * nothing. Assertions before the second input confirm, in some tests, that the animation is still
 * running.
 */
using Tests.RecurringEventsTests;
using Tests.StartupTests;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

/// <summary>The player taps again before the animations of earlier taps have ended.</summary>
public class InputDuringAnimationTests
{
    [Fact]
    public void TwoCustomersCanBeServedWithinHalfASecond()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(5);
        var (first, second) = (game.TaskCards[0], game.TaskCards[1]);
        game.PutTaskItemsOnBoard(second);
        game.PutTaskItemsOnBoard(first);
        // The sum is worked out before the first tap, because serving a customer already changes
        // the user's coins.
        var expectedCoins = game.User.Coin + first.CustomerTask.CoinReward + second.CustomerTask.CoinReward;
        game.TapDoneButton(first);
        game.RunFor(0.3f);
        game.TapDoneButton(second);
        game.WaitForIdleTaskStrip();
        Assert.Equal(expectedCoins, game.User.Coin);
        Assert.Equal(game.SavedTasks.ActiveTasks.Count, game.TaskCards.Count);
        // Completing one more task shows that the strip still works after the two overlapping
        // animations.
        game.CompleteTask(game.TaskCards[0]);
    }

    [Fact]
    public void TheCalendarOpensWhileRewardsOfAnEventStillFly()
    {
        using var game = new WeeklyEventTestGame(WeeklyEventTestGame.GalacticDreamId).JoinEvent();
        game.GoHomeAndCloseAllPopups();
        EarnAndCloseRewardsOfEvent();
        game.Tap("GalacticDreamMainPopup/CloseButton");
        game.RunFor(0.3f);
        // Guards the test itself: if no reward were flying any more, opening the calendar would
        // prove nothing.
        Assert.True(FlyingObject.FlyingObjectCount > 0);

        game.Tap("CalendarHomeIcon/Button");
        game.RunFor(0.6f);
        Assert.Equal(nameof(CalendarPopup), game.PopupName);

        void EarnAndCloseRewardsOfEvent()
        {
            const int PointsForSeveralRewards = 30;
            game.AddEventPoints(PointsForSeveralRewards);
            game.Tap("GalacticDreamHomeIcon");
            // The rewards are presented in a popup of their own first. Escape closes it, and only
            // then does the event's popup accept the tap on its close button.
            game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup) && game.AcceptsInput, 20);
            game.RunFor(2);
            game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == nameof(GalacticDreamMainPopup) && game.AcceptsInput);
            game.RunFor(1);
        }
    }

    [Fact]
    public void ATapOnPlayDuringTheScreenChangeAfterALevelUpStartsTheNextLevel()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(11);
        game.CallCheat("XPChange", "Amount=1000");
        game.RunUntil(() => game.PopupName == nameof(RewardPresentationPopup));
        game.RunFor(5);
        game.Tap("ContinueButton");
        game.RunFor(0.5f);
        // The tap takes effect when the home screen is shown.
        var positionOfPlayButton = new Vector2(852, Screen.Height - 2226);
        // The tap goes to a point on the screen, not to a named node, because the play button is
        // not shown yet.
        game.Tap(positionOfPlayButton);
        // Home has to appear first and the board after it. Waiting for the board alone could miss
        // that the tap was kept through the change of screen.
        game.RunUntil(() => game.ScreenName == "home", 2);
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput, 4);
        Assert.Equal("none", game.PopupName);
        // The flight was cut short, so the counters already include the rewards.
        Assert.Equal(game.User.Gem, CurrentGame.CurrencyCounters!.DisplayedGems);
        Assert.Equal(game.User.Energy, CurrentGame.CurrencyCounters!.DisplayedEnergy);
    }

    [Fact]
    public void EscapeClosesAPopupThatIsStillOpening()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(5);
        game.Tap("GemPanel/Pill");
        game.RunFrames(2);
        // After two frames the popup exists but the input is still blocked, which is the very
        // moment in which Escape has to work.
        Assert.True(Pointer.IsBlocked && game.PopupName != "none");
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        // The key closes only the popup.
        Assert.Equal("board", game.ScreenName);
    }

    [Fact]
    public void AWonItemCanBePlacedOnTheBoardWhileACustomerLeaves()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(5);
        // The won item waits above the board until the player taps it.
        BoardCheats.SpawnItem(HairSetId, 2);
        game.RunFor(2);
        // Counted after the item was won and before it is tapped, so exactly one fewer must be
        // waiting at the end.
        var waitingItemCount = game.User.ActiveRewards.Count;
        game.PutTaskItemsOnBoard(game.TaskCards[0]);
        game.TapDoneButton(game.TaskCards[0]);
        game.RunFor(0.5f);
        const string ButtonOfWonItem = "ContentNode/Button";
        game.Tap(ButtonOfWonItem);
        game.RunFor(0.3f);
        Assert.Equal(waitingItemCount - 1, game.User.ActiveRewards.Count);
    }

    /// <summary>Taps during an input block speed up only the animations.</summary>
    [Fact]
    public void TapsDuringAnInputBlockDoNotSpeedUpTheClock()
    {
        using var game = new HeadlessGame();
        // The game corrects its clock only while it is online.
        game.StartFakeOnlineServices();
        game.StartAtBeginningOfLevel(5);
        var (clockAtStart, start) = (TimeCorrectionService.GetCorrectedOrDeviceTimeMillis(), Time.RealSeconds);
        // Twenty taps, each followed by 0.25 seconds, keep the block going for five seconds of
        // game time, with x moving from 100 to 860.
        using (InputBlocker.Block())
            for (var taps = 0; taps < 20; taps++, game.RunFor(0.25f))
                game.Tap(new Vector2(100 + 40 * taps, 1200));
        // The corrected clock, turned from milliseconds into seconds, may differ from the real
        // time passed by 0.2 seconds at most. A clock sped up by the taps would run ahead of it.
        Assert.Equal(Time.RealSeconds - start, (TimeCorrectionService.GetCorrectedOrDeviceTimeMillis() - clockAtStart) / 1000.0, 0.2);
    }
}
