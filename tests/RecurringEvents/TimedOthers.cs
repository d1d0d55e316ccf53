/*
 * Implements the scenario of TimedFeatureTestGame for a board week, a season, a daily challenge, a
 * card album and an endless treasure trail. Each constructor starts the analytics journal before
 * the game, so that reports from the start are recorded too, and the constructors that wait for a
 * popup leave it open for AcceptInvitation. The season and the trail compare total amounts by
 * currency, the others compare the triggers of the reports. The daily challenge and the trail do
 * not override CreateChangedConfig, so only the changes to the calendar can be published for them.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A board week, which grants rewards with each completed level.</summary>
internal sealed class TimedBoardWeekTestGame : TimedFeatureTestGame
{
    public TimedBoardWeekTestGame()
    {
        StartAnalyticsReportJournal();
        this.StartAtLevel(9, 6 * BoardWeekTestGame.SecondsPerDay);
        this.GoHomeAndClosePopupsUntil<BoardWeekPopup>();
    }

    /// <summary>
    /// Both times are in milliseconds. The result is negative once the event is over.
    /// </summary>
    public override double SecondsUntilFeatureEnds => (SavedEvent.EventEndUnix - DateUtils.GetCurrentUnixMilliseconds()) / 1000d;

    public override int GetExpectedEndPopupCount(bool hasJoined) => hasJoined ? 1 : 0;

    protected override string RewardNamePrefixForAnalytics => "level_up";

    /// <summary>
    /// Looked up on each use, so it follows the current player save. It needs a saved entity of the
    /// default week.
    /// </summary>
    private BoardWeekEntity SavedEvent => GameRoot.PlayerSave.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!;

    public override void AcceptInvitation()
    {
        OpenEventBoard();
        Tap("HomeButton");
        RunUntil(() => ScreenName == "home" && AcceptsInput);
    }

    /// <summary>
    /// The week has a board of its own, so being on some board is not enough.
    /// </summary>
    public override void GoToBoard()
    {
        if (!Board.IsEventBoard)
            OpenEventBoard();
    }

    public override void SkipToLastStep()
    {
        // Leaves the player one point short of the end: if the last of 10 levels has a TotalXP of
        // 500, this sets step 10 and progress 499, and the next completed task finishes the level.
        var levels = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.Levels.LevelItems;
        (SavedEvent.Step, SavedEvent.Progress) = (levels.Count, levels[^1].TotalXP - 1);
        SavedEvent.SavePlayerData();
    }

    /// <summary>Completes a level, and returns while its chest is open.</summary>
    public override void EarnFeatureReward()
    {
        GoToBoard();
        // Completes one task per round until a popup opens, which is the sign that the level is
        // complete.
        for (var tasks = 0; PopupName == "none"; tasks++)
        {
            // Both bounds are allowed, so the test fails after 13 tasks without a popup instead of
            // running forever.
            Assert.InRange(tasks, 0, 12);
            PutItemsForNextTaskOnBoard();
            RunFor(1.5f);
            Tap("DoneButton");
            RunFor(3.5f);
            RunUntil(() => AcceptsInput);
        }
    }

    /// <summary>
    /// EarnFeatureReward has already opened the chest, so there is nothing to tap.
    /// </summary>
    public override void StartClaimingReward() => RunFor(1);

    protected override (string, JToken) CreateChangedConfig(EventConfigChangeKind change)
    {
        var record = ReadBuiltInConfig(RemoteFeatures.BoardWeeks.Key);
        var item = record["Events"]![0]!;
        item["Disabled"] = change == EventConfigChangeKind.Off;
        // Raises the teaser's level as well, so that the player of level 9 is below both limits.
        if (change == EventConfigChangeKind.ForOlderPlayers)
            item["EventLevel"] = item["TeaserShowLevel"] = 30;
        return (RemoteFeatures.BoardWeeks.Key, record);
    }

    protected override bool IsEndPopup(string popupName) => popupName == $"BoardEvent{BoardWeekTestGame.DefaultBoardWeekId}_finish";

    private void OpenEventBoard()
    {
        // After the constructor the week's popup can still be open, and then its icon must not be
        // tapped again.
        if (PopupName == "none")
            Tap(BoardWeekTestGame.HomeIconNodePath);
        RunFor(1);
        Tap("BoardWeekPopup/PlayButton");
        // Waits for the board controller itself. While there is no instance, or the board is
        // another one or not yet initialized, the pattern does not match and the game runs on.
        RunUntil(() => BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && AcceptsInput);
        CloseAllPopups();
    }
}

/// <summary>The last days of a season.</summary>
internal sealed class TimedSeasonTestGame : TimedFeatureTestGame
{
    /// <summary>
    /// Used both for the points that are added and for the rewards that are expected, so the two
    /// stay in step.
    /// </summary>
    private const int CompletedPhaseCount = 3;

    /// <summary>
    /// Calculated when the points are added and then kept, so that the end of the season or a
    /// changed config does not alter what the test expects.
    /// </summary>
    private IReadOnlyList<string> _expectedTotalRewardsByCurrency = [];

    public TimedSeasonTestGame()
    {
        EnableGameFeatures("SeasonPass");
        StartAnalyticsReportJournal();
        this.StartAtLevel(9);
        this.GoHomeAndClosePopupsUntil<SeasonPassStartPopup>();
        // With no completed phase, only the reward of the free phase is expected.
        _expectedTotalRewardsByCurrency = DescribeTotalRewardsOfFirstPhases(0);
    }

    public override double SecondsUntilFeatureEnds => CurrentGame.Season!.RemainingMs / 1000d;

    /// <summary>
    /// Adds up the amounts: two "gold_get" reports of 20 and 30 become "gold_get 50".
    /// </summary>
    public override IReadOnlyList<string> GrantedRewardNames => DescribeTotalRewardsByCurrency(RewardReports, []);

    public override IReadOnlyList<string> ExpectedRewardNames => _expectedTotalRewardsByCurrency;

    protected override string RewardNamePrefixForAnalytics => "season_pass";

    public override void AcceptInvitation() => CloseAllPopups();

    public override void EarnFeatureReward()
    {
        var rules = CurrentGame.Season!.TrackConfig;
        // The extra point carries the player past the third phase: phases of 10, 20 and 30 points
        // give 61.
        SeasonPassCheats.AddSeasonPoints(rules.Phases.Take(CompletedPhaseCount).Sum(phase => phase.TotalPoint) + 1);
        _expectedTotalRewardsByCurrency = DescribeTotalRewardsOfFirstPhases(CompletedPhaseCount);
        RunFor(1);
    }

    private IReadOnlyList<string> DescribeTotalRewardsOfFirstPhases(int phaseCount)
    {
        // The free phase counts in addition to phaseCount. Only rewards of the free track are
        // used, and OfType drops phases without such a reward. Chests are then replaced by their
        // contents, and whatever is not a collectable is left out.
        var rules = CurrentGame.Season!.TrackConfig;
        return DescribeTotalRewardsByCurrency(
            [],
            rules
                .Phases.Take(phaseCount)
                .Prepend(rules.FreePhase)
                .Select(phase => phase.GetReward(isPaidPassReward: false))
                .OfType<RewardBundleData>()
        );
    }

    public override void StartClaimingReward()
    {
        Tap("SeasonPassIcon");
        RunUntil(() => PopupName == nameof(SeasonPassTrackPopup) && AcceptsInput);
        RunFor(1);
        Tap("ClaimButton");
        RunFor(0.3f);
    }

    protected override (string, JToken) CreateChangedConfig(EventConfigChangeKind change)
    {
        var record = (JObject)SeasonPassFeature.RemoteConfig.BuiltInJson.DeepClone();
        // Changes all seasons, so it does not matter which one is running. The usual minimum of 9
        // is just the player's level, which keeps the season open to them.
        foreach (var season in record["SeasonPasses"]!)
            (season["Enabled"], season["MinimumLevel"]) = (
                change != EventConfigChangeKind.Off,
                change == EventConfigChangeKind.ForOlderPlayers ? 30 : 9
            );
        return (SeasonPassFeature.RemoteConfig.Key, record);
    }

    /// <summary>
    /// The season can end with either screen: one to claim the remaining rewards, or one that only
    /// says it is over.
    /// </summary>
    protected override bool IsEndPopup(string popupName) => popupName is "seasonpass_claimrewards_meta" or "seasonpass_finish_meta";
}

/// <summary>Unclaimed rewards are lost at the end of the day, without an end popup.</summary>
internal sealed class TimedDailyChallengeTestGame : TimedFeatureTestGame
{
    public TimedDailyChallengeTestGame()
    {
        EnableGameFeatures("DailyChallenge");
        StartAnalyticsReportJournal();
        this.StartAtLevel(9);
        this.GoHomeAndClosePopupsUntil<DailyChallengeDayPopup>();
    }

    public override double SecondsUntilFeatureEnds => CurrentDailyChallenge.MsUntilEnd / 1000d;

    public override int GetExpectedEndPopupCount(bool hasJoined) => 0;

    protected override string RewardNamePrefixForAnalytics => "daily_challenge";

    private static DailyChallengeDayHandler CurrentDailyChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    public override void AcceptInvitation() => CloseAllPopups();

    public override void EarnFeatureReward()
    {
        DailyChallengeCheats.CompleteChallengeTask(2);
        RunFor(1);
    }

    public override void StartClaimingReward()
    {
        GoToBoard();
        // One tap on the icon may not be enough to open the popup, so it is tapped up to nine
        // times, a second apart.
        for (var taps = 0; taps < 9 && PopupName != nameof(DailyChallengeDayPopup); taps++, RunFor(1))
            Tap("DailyChallengeTaskStripIcon/Button");
        RunFor(2);
        Tap("DailyChallengeTaskRow/ClaimButton");
        RunFor(0.5f);
    }

    /// <summary>
    /// Although no end popup is expected, a report with this prefix would still be counted and so
    /// make the comparison with 0 fail.
    /// </summary>
    protected override bool IsEndPopup(string popupName) => popupName.StartsWith("daily_challenge_finished", StringComparison.Ordinal);
}

/// <summary>Plays the card album, which has no step to claim rewards: each page grants its reward as soon as it is full.</summary>
internal sealed class TimedAlbumTestGame : TimedFeatureTestGame
{
    /// <summary>
    /// The album reports its end with the same type as its main screen. Only the album's state at
    /// the moment of the report tells them apart, so the reports are counted as they arrive and not
    /// later from the journal.
    /// </summary>
    private int _shownEndPopupCount;

    public TimedAlbumTestGame()
    {
        EnableGameFeatures("CardAlbum");
        StartAnalyticsReportJournal();
        this.StartAtLevel(12);
        // The album is only looked up for reports of its main screen, because the conditions
        // before it are checked first.
        AnalyticsReportJournal!.ReportAdded += entry =>
            _shownEndPopupCount +=
                entry.Name == "screen_shown" && $"{entry["type"]}" == "cardcollection_main" && Album.IsAlbumFinished ? 1 : 0;
    }

    public override double SecondsUntilFeatureEnds => Album.MsUntilEnd / 1000d;

    public override int ShownEndPopupCount => _shownEndPopupCount;

    protected override string RewardNamePrefixForAnalytics => "cardcollection_";

    private static CardAlbum Album => CardAlbumManager.Current!.CurrentAlbum!;

    /// <summary>
    /// Starts the album directly, without going through a popup.
    /// </summary>
    public override void AcceptInvitation() => Album.StartAlbum();

    public override void EarnFeatureReward() => CallCheat("FillPage", "CategoryID=1");

    public override void StartClaimingReward() { }

    protected override (string, JToken) CreateChangedConfig(EventConfigChangeKind change)
    {
        var record = ReadBuiltInConfig(CardAlbumFeature.RemoteConfig.Key);
        foreach (var album in record["Collections"]!)
        {
            album["DisableCollection"] = change == EventConfigChangeKind.Off;
            if (change == EventConfigChangeKind.ForOlderPlayers)
                album["UnlockLevel"] = album["TeaserLevel"] = 30;
        }
        return (CardAlbumFeature.RemoteConfig.Key, record);
    }

    /// <summary>
    /// Not needed to count end popups here, because ShownEndPopupCount returns the album's own
    /// counter.
    /// </summary>
    protected override bool IsEndPopup(string popupName) => false;
}

/// <summary>The player buys one step, and gets the free steps after it at the end.</summary>
internal sealed class TimedEndlessTreasureTestGame : TimedFeatureTestGame
{
    public TimedEndlessTreasureTestGame()
    {
        EnableGameFeatures("EndlessTreasure");
        // EarnFeatureReward buys a package, which needs the payment store.
        SetPaymentStoreEnabled(true);
        StartAnalyticsReportJournal();
        this.StartAtLevel(12);
        this.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>();
    }

    public override double SecondsUntilFeatureEnds => (EndlessTreasure.TrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000d;

    public override int GetExpectedEndPopupCount(bool hasJoined) => 0;

    public override IReadOnlyList<string> GrantedRewardNames => DescribeTotalRewardsByCurrency(RewardReports, []);

    /// <summary>
    /// Adds the current step and the free steps after it to what was granted so far: 20 granted and
    /// 30 open give 50 of that currency. It depends on the trail's current step, so read it after
    /// the purchase and before the trail ends.
    /// </summary>
    public override IReadOnlyList<string> ExpectedRewardNames =>
        DescribeTotalRewardsByCurrency(
            RewardReports,
            EndlessTreasure.GetFreeStepsAfterCurrentStep().Prepend(EndlessTreasure.GetUpcomingStep(0)!)
        );

    protected override string RewardNamePrefixForAnalytics => "endless_treasure";

    private static EndlessTreasureHandler EndlessTreasure => EndlessTreasureHandler.Current!;

    public override void AcceptInvitation() => CloseAllPopups();

    public override void EarnFeatureReward()
    {
        // Free steps come first, and the package can only be bought when the current step is a
        // paid one.
        while (EndlessTreasure.IsCurrentStepFree())
            EndlessTreasure.ClaimRewardsOfFreeStep();
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        this.ConfirmPurchase();
        CloseAllPopups();
    }

    /// <summary>
    /// The free steps after the purchase stay unclaimed, so that their grant at the end can be
    /// tested.
    /// </summary>
    public override void StartClaimingReward() { }

    protected override bool IsEndPopup(string popupName) => false;
}
