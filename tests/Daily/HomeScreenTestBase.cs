/*
 * Brings a test user to the home screen and checks the counters there.
 * ReachPrizeWheelLevelAndGoHome changes the save first, RestartAndGoHome begins a new session, and
 * both end in GoHome, so a test continues from the same screen.
 */
using Tests.ScreensTests;

namespace Tests.DailyTests;

/// <summary>The album, the calendar and the prize wheel are unlocked.</summary>
public abstract class HomeScreenTestBase : ScreenTestBase
{
    protected const int SecondsPerDay = 24 * 3600;

    protected void ReachPrizeWheelLevelAndGoHome(Action<UserEntity>? changeUser = null)
    {
        User.Level = PrizeWheelFeature.RemoteConfig.Value.Level;
        RestartWithChangedSave(changeUser);
        GoHome();
    }

    /// <summary>
    /// The delay applies only to an ordinary restart; the crash branch ignores secondsLater.
    /// </summary>
    protected void RestartAndGoHome(bool isCrash = false, double secondsLater = 0)
    {
        if (isCrash)
        {
            Game.SimulateCrash();
            Game.Start();
        }
        else
            Game.Restart(secondsLater);
        WaitUntilIdle();
        GoHome();
    }

    /// <summary>
    /// Compares both counters as one pair of strings, so a failure shows gems and energy together.
    /// </summary>
    protected void AssertGemAndEnergyCountersMatchSave() =>
        Assert.Equal(($"{User.Gem}", $"{User.Energy}"), (GetText("MetaScreen/GemPanel"), GetText("MetaScreen/EnergyPanel")));

    protected void GoHome()
    {
        if (Game.ScreenName != "home")
            Tap("HomeButton");
        // Checked after the tap, because the discovery box can be open on the home screen.
        if (Game.PopupName == nameof(DiscoveryBoxPopup))
            Tap("DiscoveryBoxPopup/CloseButton");
    }
}
