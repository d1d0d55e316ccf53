using Tests.TasksTests;

namespace Tests.SeasonPassTests;

/// <summary>A player of level 9 in the fifteenth season, which ends in 594,000 seconds.</summary>
public sealed class SeasonGame : IDisposable
{
    public const double UntilTheEnd = 594_000;

    public SeasonGame(bool store = true)
    {
        Game = new HeadlessGame(isDeveloper: store);
        HeadlessEngine.EnableFeatures("SeasonPass");
        Game.StartAt(9);
        Game.SkipIntroductions();
        Game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
    }

    public HeadlessGame Game { get; }
    public UserEntity User => Game.User;
    public Season Season => CurrentGame.Season!;
    public SeasonPassItemEntity Record => User.SeasonPassEntity.GetSeason(15)!;

    /// <summary>The points that fill all phases.</summary>
    public int WholeTrack => Season.TrackConfig.GetTotalTrackPoints();

    public int ShownGems => int.Parse(TopBarController.CurrentTopBar!.GemText.Text);

    public void Dispose() => Game.Dispose();

    /// <summary>Comes home and reads the welcome; the track glides past.</summary>
    public SeasonGame OpenSeason()
    {
        GoHome();
        Assert.Equal((nameof(SeasonPassStartPopup), 15), (Game.PopupName, Season.Config.ID));
        Tap("ContinueButton");
        Assert.Equal(nameof(SeasonPassTrackPopup), Game.PopupName);
        return this;
    }

    /// <summary>A short season without a bank, beside the one in force.</summary>
    public Season Play(SeasonPassItemEntity record)
    {
        var rules = SeasonRulesTests.Track();
        rules.BonusBankTotalGem = 0;
        return new(new() { ID = record.ID, JsonData = rules }, Season.Theme, record);
    }

    public void GoHome()
    {
        if (Game.ScreenName == "board")
            Tap("HomeButton");
    }

    public void Tap(string place)
    {
        Game.Tap(place);
        Settle();
    }

    /// <summary>To the features' icons, which stand behind the customers.</summary>
    public void SwipeStrip()
    {
        Game.Drag("px:1000,660", "px:100,660");
        Game.RunFor(1);
    }

    public void Close()
    {
        Game.PressKey(Key.Escape);
        Settle();
    }

    /// <summary>The Moonlight Garden opens in the same days, and invites by itself.</summary>
    public void PassTheGarden()
    {
        if (Game.PopupName == nameof(BoardWeekPopup))
            Close();
    }

    public void Settle()
    {
        var freeFrames = 0;
        Game.RunUntil(() => (freeFrames = Game.AcceptsInput && !Game.Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 45, 30);
    }

    /// <summary>The game is closed, and opened again so much later.</summary>
    /// <param name="store">Sells from then on.</param>
    public void Return(double secondsLater, IPaymentStore? store = null)
    {
        Game.Close();
        Game.ShiftClock(secondsLater);
        if (store != null)
            IAPController.PlatformStoreFactory = () => store;
        Game.Start();
        Settle();
        GoHome();
    }

    public void Crash()
    {
        Game.CrashWhenSaved();
        Settle();
    }
}
