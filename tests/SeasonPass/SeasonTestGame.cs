using Tests.TasksTests;

namespace Tests.SeasonPassTests;

/// <summary>A player of level 9 in season 15.</summary>
public sealed class SeasonTestGame : IDisposable
{
    /// <summary>These are 6 days and 21 hours.</summary>
    public const double SecondsUntilSeasonEnd = 594_000;

    private const int SeasonId = 15;

    /// <param name="store">True if the game has a payment store, without which no pass is sold.</param>
    public SeasonTestGame(bool store = true)
    {
        Game = new HeadlessGame(isDeveloper: store);
        HeadlessGame.EnableGameFeatures("SeasonPass");
        Game.StartAtBeginningOfLevel(9);
        Game.SkipIntroductionPopups();
        Game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
    }

    public HeadlessGame Game { get; }
    public UserEntity User => Game.User;
    public Season Season => CurrentGame.Season!;
    public SavedSeasonEntity SavedSeason => User.SeasonPassEntity.FindSavedSeason(SeasonId)!;

    public int PointsForAllPhases => Season.TrackConfig.GetTotalTrackPoints();

    public int DisplayedGems => int.Parse(TopBarController.CurrentTopBar!.GemText.Text);

    public void Dispose() => Game.Dispose();

    public SeasonTestGame StartSeasonAndOpenTrack()
    {
        GoHome();
        Assert.Equal(nameof(SeasonPassStartPopup), Game.PopupName);
        Assert.Equal(SeasonId, Season.Config.ID);
        Tap("ContinueButton");
        Assert.Equal(nameof(SeasonPassTrackPopup), Game.PopupName);
        return this;
    }

    /// <summary>Creates a season without a bank. The running season stays as it is.</summary>
    public Season CreateSeasonWithThreePhases(SavedSeasonEntity save)
    {
        var rules = SeasonRulesTests.CreateTrack();
        rules.BonusBankTotalGem = 0;
        return new(new() { ID = save.ID, JsonData = rules }, Season.Theme, save);
    }

    public void GoHome()
    {
        if (Game.ScreenName == "board")
            Tap("HomeButton");
    }

    public void Tap(string target)
    {
        Game.Tap(target);
        WaitUntilRewardsHaveLanded();
    }

    /// <summary>Scrolls past the customers to the icons of the features.</summary>
    public void ScrollTaskStripToFeatureIcons()
    {
        Game.Drag("px:1000,660", "px:100,660");
        Game.RunFor(1);
    }

    public void CloseTopPopup()
    {
        Game.PressKey(Key.Escape);
        WaitUntilRewardsHaveLanded();
    }

    public void CloseBoardWeekPopup()
    {
        if (Game.PopupName == nameof(BoardWeekPopup))
            CloseTopPopup();
    }

    public void WaitUntilRewardsHaveLanded()
    {
        var freeFrames = 0;
        Game.RunUntil(
            () => (freeFrames = Game.AcceptsInput && !Game.GameRoot.RewardFlights.AreRewardsFlying ? freeFrames + 1 : 0) > 45,
            30
        );
    }

    /// <param name="store">The payment store after the restart, or null to keep the current one.</param>
    public void RestartLater(double secondsLater, IPaymentStore? store = null)
    {
        Game.Close();
        Game.ShiftClock(secondsLater);
        if (store != null)
            PlatformServices.Current.PaymentStoreFactory = () => store;
        Game.Start();
        WaitUntilRewardsHaveLanded();
        GoHome();
    }

    public void CrashAndRestart()
    {
        Game.SaveThenCrashAndRestart();
        WaitUntilRewardsHaveLanded();
    }
}
