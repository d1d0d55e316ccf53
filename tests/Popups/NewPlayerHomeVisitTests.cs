/*
 * Lets a simulated player begin a new game and reach level 8, and records the windows that open
 * unasked on each visit home. RecordAutomaticWindow runs after every completed frame and fills
 * _visits, while the test method plays and decides when to go home. The recorded visits are then
 * checked against the limits per visit and, grouped by level, against one of two tables. Which
 * table applies depends on whether the player also comes home for makeovers.
 */
using Step = RibbonRoom.TutorialStepId;

namespace Tests.PopupsTests;

public sealed class NewPlayerHomeVisitTests
{
    private const int PlayerLevelToReach = 8;

    private static readonly Step[] TutorialsOfIcons = [Step.ShopButton, Step.PrizeWheelIcon, Step.BoardEventIcon, Step.SeasonIcon];

    /// <summary>
    /// One entry for each arrival at home, with the level at that moment. The names are a set
    /// because the same window is seen again in frame after frame.
    /// </summary>
    private readonly List<(int PlayerLevel, HashSet<string> Windows)> _visits = [];
    /// <summary>
    /// Whether the previous frame was at home. Only the change from false to true starts a visit.
    /// </summary>
    private bool _wasHome;

    /// <summary>
    /// The windows of each visit, by player level. A window is a popup or the tutorial of an icon that nobody has asked for.
    /// </summary>
    private static readonly string[] WindowsIfComingHomeOnlyAfterLevelUps =

        [
            "3: newitembox ShopButton",
            "4: newitembox calendar",
            "5: newitembox PrizeWheelIcon",
            "6: newitembox feature_start_roadtrip",
            "7: newitembox starter_pack_offer",
        ],
        WindowsIfAlsoComingHomeForMakeovers =

        [
            "3: newitembox ShopButton, starter_pack_offer",
            "4: newitembox calendar, PrizeWheelIcon, segmented_daily_offer",
            "5: newitembox feature_start_roadtrip",
            "6: newitembox",
            "7: newitembox",
        ];

    [Theory]
    [SlowTest]
    [InlineData(false)]
    [InlineData(true)]
    public void NewPlayersSeeEveryWindowButAtMostTwoAtEachVisitAndOneOfThemAnOffer(bool comesHomeForMakeovers)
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
            // Stops at the next level or, in the makeover case from level 3 on, as soon as the
            // makeover icon shows.
            player.PlayUntil(() => game.User.Level > level || (comesHomeForMakeovers && level > 2 && IsMakeoverIconVisible()));
            // An unchanged level means that the icon ended the play, so the test goes home itself.
            // After a level-up it taps nothing.
            if (game.User.Level == level)
                game.Tap("HomeButton");
            // Gives the windows of the visit three seconds to appear and be recorded.
            game.RunFor(3);
        }
        player.PlayUntil(() => true);

        // The limits hold for all visits, also those at level 8 and those without windows, which
        // the summary below leaves out.
        Assert.All(_visits, visit => Assert.InRange(visit.Windows.Count, 0, 2));
        Assert.All(_visits, visit => Assert.InRange(visit.Windows.Count(name => name.EndsWith("_offer")), 0, 1));
        // Spaces separate the windows of one visit, commas the visits of one level. "3: newitembox
        // ShopButton, starter_pack_offer" means two visits at level 3, the first with two windows
        // and the second with one.
        var windowsOfEachLevel = _visits
            .Where(visit => visit.PlayerLevel < PlayerLevelToReach && visit.Windows.Count > 0)
            .GroupBy(visit => visit.PlayerLevel, visit => string.Join(' ', visit.Windows))
            .Select(level => $"{level.Key}: {string.Join(", ", level)}");
        Assert.Equal(
            comesHomeForMakeovers ? WindowsIfAlsoComingHomeForMakeovers : WindowsIfComingHomeOnlyAfterLevelUps,
            windowsOfEachLevel
        );
    }

    /// <summary>
    /// A missing icon counts as not visible, and a running tutorial hides the chance to go home for
    /// it.
    /// </summary>
    private static bool IsMakeoverIconVisible() =>
        Tutorials.ActiveStepId == Step.None
        && Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()?.IsMakeoverIconVisible == true;

    private void RecordAutomaticWindow(HeadlessGame game)
    {
        var isHome = game.ScreenName == "home";
        // The visit must be added before any window is recorded, because the code below writes to
        // the last entry.
        if (isHome && !_wasHome)
            _visits.Add((game.User.Level, []));
        _wasHome = isHome;
        if (!isHome)
            return;
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        // These popups follow a makeover or a reward, which the player has asked for.
        if (popup is { IsOpenedAutomatically: true } and not (MakeoverTaskPopup or RewardPresentationPopup))
            _visits[^1].Windows.Add(popup.GetNameForAnalytics());
        var step = Tutorials.ActiveStepId;
        // Tutorials outside the list are not counted as windows.
        if (TutorialsOfIcons.Contains(step))
            _visits[^1].Windows.Add($"{step}");
    }
}
