using Step = RibbonRoom.TutorialStepId;

namespace Tests.PopupsTests;

public sealed class NewPlayerHomeVisitTests
{
    private const int PlayerLevelToReach = 8;

    private static readonly Step[] TutorialsOfIcons = [Step.ShopButton, Step.PrizeWheelIcon, Step.BoardEventIcon, Step.SeasonIcon];

    private readonly List<HashSet<string>> _windowsOfEachVisit = [];
    private bool _wasHome;

    /// <summary>
    /// The player comes home after each level and for each makeover. A window is a popup or the tutorial of an icon that nobody has asked for.
    /// </summary>
    [Fact]
    [SlowTest]
    public void NewPlayersSeeAtMostTwoAutomaticWindowsAndOneOfferAtEachVisit()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        HeadlessGame.SetPaymentStoreEnabled(true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.Start();
        game.FrameCompleted += () => RecordAutomaticWindow(game);
        var player = new SimulatedPlayer(game);
        while (game.User.Level < PlayerLevelToReach)
        {
            var level = game.User.Level;
            player.PlayUntil(() => game.User.Level > level || (level > 2 && IsMakeoverIconVisible()));
            if (game.User.Level == level)
                game.Tap("HomeButton");
            game.RunFor(3);
        }
        player.PlayUntil(() => true);

        Assert.All(_windowsOfEachVisit, windows => Assert.InRange(windows.Count, 0, 2));
        Assert.All(_windowsOfEachVisit, windows => Assert.InRange(windows.Count(name => name.EndsWith("_offer")), 0, 1));
        // Nothing is lost because it had to wait.
        string[] expectedWindows =
        [
            "newitembox",
            "starter_pack_offer",
            nameof(Step.ShopButton),
            "calendar",
            nameof(Step.PrizeWheelIcon),
            "feature_start_roadtrip",
        ];
        var seenWindows = _windowsOfEachVisit.SelectMany(windows => windows);
        Assert.Empty(expectedWindows.Except(seenWindows));
    }

    private static bool IsMakeoverIconVisible() =>
        Tutorials.ActiveStepId == Step.None
        && Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()?.IsMakeoverIconVisible == true;

    private void RecordAutomaticWindow(HeadlessGame game)
    {
        var isHome = game.ScreenName == "home";
        if (isHome && !_wasHome)
            _windowsOfEachVisit.Add([]);
        _wasHome = isHome;
        if (!isHome)
            return;
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        // These popups follow a makeover or a reward, which the player has asked for.
        if (popup is { IsOpenedAutomatically: true } and not (MakeoverTaskPopup or RewardPresentationPopup))
            _windowsOfEachVisit[^1].Add(popup.GetNameForAnalytics());
        var step = Tutorials.ActiveStepId;
        if (TutorialsOfIcons.Contains(step))
            _windowsOfEachVisit[^1].Add($"{step}");
    }
}
