/*
 * Brings a test player to the home screen and checks the counters there. ComeHome prepares the
 * player through Arrange, Restart begins a new session, and both end in GoHome, so a test
 * continues from the same screen.
 */
using Tests.ScreensTests;

namespace Tests.DailyTests;

/// <summary>A player at home, on a level at which the album, the calendar and the wheel are open.</summary>
public abstract class DailyTest : ScreenTest
{
    protected const int Day = 24 * 3600;

    protected void ComeHome(Action<UserEntity>? player = null)
    {
        User.Level = PrizeWheelFeature.Config.Value.Level;
        Arrange(player);
        GoHome();
    }

    /// <summary>
    /// The delay applies only to an ordinary restart; the branch for a killed game ignores
    /// secondsLater.
    /// </summary>
    protected void Restart(bool isKilled = false, double secondsLater = 0)
    {
        if (isKilled)
        {
            Game.SimulateCrash();
            Game.Start();
        }
        else
            Game.Restart(secondsLater);
        Settle();
        GoHome();
    }

    protected void AssertCountersShowTheRecord() =>
        Assert.Equal(($"{User.Gem}", $"{User.Energy}"), (TextOf("MetaScreen/GemPanel"), TextOf("MetaScreen/EnergyPanel")));

    protected void GoHome()
    {
        if (Game.ScreenName != "home")
            Tap("HomeButton");
        // Checked after the tap, because the discovery box can be open on the home screen.
        if (Game.PopupName == nameof(DiscoveryBoxPopup))
            Tap("DiscoveryBoxPopup/CloseButton");
    }
}
