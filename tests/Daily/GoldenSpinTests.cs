/*
 * Plays a bought spin of the jackpot wheel through a kill of the game, from purchase to the end of
 * the day's spins. The test writes its starting state into the save and reopens the game, and
 * OpenWheel leads back to the wheel in both sessions.
 */
namespace Tests.DailyTests;

public class GoldenSpinTests
{
    private const string Icon = "DailyJackpotButtonController/ButtonComponent";

    [Fact]
    public void ABoughtSpinSurvivesAKillAndEndsTheDay()
    {
        using var game = new PlayedGame(developer: true).Start();
        (game.User.Level, game.User.DailyJackpotSpinLevel, game.User.SeenDailyJackpotBefore) = (6, 1, true);
        game.SkipIntroductions();
        game.User.SaveBoard();
        game.Reopen();
        OpenWheel();
        Assert.Null(Bench.Visible("StopButton"));
        game.Tap("DailyJackpot/PurchaseButton");
        game.StepUntil(() => PopupManager.GetActivePopup<DailyJackpot>()!.IsSpinning);
        game.Step(2);
        // The wheel must ignore the back button while it spins: it stays open, offers the stop
        // button and shows no close button.
        PopupManager.DismissPopupBackButton();
        game.Step(1);
        Assert.NotNull(Bench.Visible("StopButton"));
        Assert.Equal(nameof(DailyJackpot), game.PopupName);
        Assert.Null(Bench.Visible("DailyJackpot/CloseButton"));

        game.Kill();
        game.Start();
        OpenWheel();
        // The stop button is there without a second purchase, so the bought spin came from the
        // save. Stopping it moves the spin level from 1 to 3.
        game.Tap("StopButton");
        Assert.Equal((3, true), (game.User.DailyJackpotSpinLevel, game.User.AllDailyJackpotCompleted));
        Assert.Null(Bench.Visible(Icon));

        void OpenWheel()
        {
            game.Step(2);
            if (game.ScreenName != "home") game.Tap("HomeButton");
            // Steps before each attempt, so a popup that opens only after another has closed is
            // dismissed as well.
            do game.Step(5);
            while (PopupManager.TryForceDismissPopup<BasePopup>());
            game.Tap(Icon);
            game.Step(1);
        }
    }
}
