using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;

namespace Tests.RecurringEventsTests;

/// <summary>The Moonlight Garden, a board week. It grants its rewards whenever the player completes a level.</summary>
internal sealed class TimedBoardWeek : TimedFeatureGame
{
    public TimedBoardWeek()
    {
        StartReportJournal();
        this.StartAtLevel(9, 6 * BoardWeekGame.Day);
        this.GoHomeAndClosePopupsUntil<BoardWeekPopup>();
    }

    public override double SecondsLeft => (Record.EventEndUnix - DateUtils.GetCurrentMilliseconds()) / 1000d;

    public override int CountDueEndPopups(bool hasJoined) => hasJoined ? 1 : 0;

    protected override string ReportName => "level_up";

    private EventEntity Record => Master.BoardEntity.GetEventEntity(BoardWeekGame.Index)!;

    public override void Join()
    {
        Enter();
        Tap("HomeButton");
        RunUntil(() => ScreenName == "home" && AcceptsInput);
    }

    public override void GoToBoard()
    {
        if (!Board.IsEventBoard)
            Enter();
    }

    public override void SkipToLastStep()
    {
        var levels = CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.Levels.LevelItems;
        (Record.Step, Record.Progress) = (levels.Count, levels[^1].TotalXP - 1);
        Record.SaveBoard();
    }

    /// <summary>Completes a level, and returns while its chest is open.</summary>
    public override void EarnReward()
    {
        GoToBoard();
        for (var tasks = 0; PopupName == "none"; tasks++)
        {
            Assert.InRange(tasks, 0, 12);
            PutTaskItems();
            RunFor(1.5f);
            Tap("DoneButton");
            RunFor(3.5f);
            RunUntil(() => AcceptsInput);
        }
    }

    public override void BeginClaim() => RunFor(1);

    protected override (string, JToken) CreateChangedConfig(ConfigChange plan)
    {
        var record = ReadBuiltInConfig(RemoteFeatures.EventBoards.Key);
        var item = record["Events"]![0]!;
        item["Disabled"] = plan == ConfigChange.Off;
        if (plan == ConfigChange.ForOlderPlayers)
            item["EventLevel"] = item["TeaserShowLevel"] = 30;
        return (RemoteFeatures.EventBoards.Key, record);
    }

    protected override bool IsEndPopup(string screen) => screen == $"BoardEvent{BoardWeekGame.Index}_finish";

    private void Enter()
    {
        if (PopupName == "none")
            Tap(BoardWeekGame.Icon);
        RunFor(1);
        Tap("BoardWeekPopup/PlayButton");
        RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && AcceptsInput);
        CloseAllPopups();
    }
}

/// <summary>The season pass, in the last days of a season.</summary>
internal sealed class TimedSeason : TimedFeatureGame
{
    private const int Phases = 3;

    private IReadOnlyList<string> _reached = [];

    public TimedSeason()
    {
        EnableFeatures("SeasonPass");
        StartReportJournal();
        this.StartAtLevel(9);
        this.GoHomeAndClosePopupsUntil<SeasonPassStartPopup>();
        _reached = PresentsOf(0);
    }

    public override double SecondsLeft => CurrentGame.Season!.RemainingMs / 1000d;

    public override IReadOnlyList<string> GrantedRewards => Sum(RewardReports, []);

    public override IReadOnlyList<string> ExpectedRewards => _reached;

    protected override string ReportName => "season_pass";

    public override void Join() => CloseAllPopups();

    public override void EarnReward()
    {
        var rules = CurrentGame.Season!.TrackConfig;
        SeasonPassCheats.AddSeasonPoints(rules.Phases.Take(Phases).Sum(phase => phase.TotalPoint) + 1);
        _reached = PresentsOf(Phases);
        RunFor(1);
    }

    /// <summary>Returns the rewards of the first phases, and the one that is free from the start.</summary>
    private IReadOnlyList<string> PresentsOf(int phases)
    {
        var rules = CurrentGame.Season!.TrackConfig;
        return Sum(
            [],
            rules
                .Phases.Take(phases)
                .Prepend(rules.FreePhase)
                .Select(phase => phase.GetReward(isPaid: false))
                .OfType<EndlessTreasureOfferData>()
        );
    }

    public override void BeginClaim()
    {
        Tap("SeasonPassIcon");
        RunUntil(() => PopupName == nameof(SeasonPassTrackPopup) && AcceptsInput);
        RunFor(1);
        Tap("ClaimButton");
        RunFor(0.3f);
    }

    protected override (string, JToken) CreateChangedConfig(ConfigChange plan)
    {
        var record = (JObject)SeasonPassFeature.Config.BuiltInJson.DeepClone();
        foreach (var season in record["SeasonPasses"]!)
            (season["Enabled"], season["MinimumLevel"]) = (plan != ConfigChange.Off, plan == ConfigChange.ForOlderPlayers ? 30 : 9);
        return (SeasonPassFeature.Config.Key, record);
    }

    protected override bool IsEndPopup(string screen) => screen is "seasonpass_claimrewards_meta" or "seasonpass_finish_meta";
}

/// <summary>The daily challenge. Rewards that were not claimed are lost at the end of the day, and there is no end popup.</summary>
internal sealed class TimedDailyChallenge : TimedFeatureGame
{
    public TimedDailyChallenge()
    {
        EnableFeatures("DailyChallenge");
        StartReportJournal();
        this.StartAtLevel(9);
        this.GoHomeAndClosePopupsUntil<DailyChallengeDayPopup>();
    }

    public override double SecondsLeft => Day.RemainingMs / 1000d;

    public override int CountDueEndPopups(bool hasJoined) => 0;

    protected override string ReportName => "daily_challenge";

    private static DailyChallengeDayHandler Day => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    public override void Join() => CloseAllPopups();

    public override void EarnReward()
    {
        DailyChallengeCheats.CompleteChallengeTask(2);
        RunFor(1);
    }

    public override void BeginClaim()
    {
        GoToBoard();
        for (var taps = 0; taps < 9 && PopupName != nameof(DailyChallengeDayPopup); taps++, RunFor(1))
            Tap("DailyChallengeBoardIcon/Button");
        RunFor(2);
        Tap("DailyChallengeTaskRow/ClaimButton");
        RunFor(0.5f);
    }

    protected override bool IsEndPopup(string screen) => screen.StartsWith("daily_challenge_finished", StringComparison.Ordinal);
}

/// <summary>A card album. It grants the reward of a page as soon as the page is full, so that none is left at the end.</summary>
internal sealed class TimedAlbum : TimedFeatureGame
{
    private int _farewells;

    public TimedAlbum()
    {
        EnableFeatures("CardAlbum");
        StartReportJournal();
        this.StartAtLevel(12);
        Journal!.EntryAdded += entry =>
            _farewells += entry.Name == "screen_shown" && $"{entry["type"]}" == "cardcollection_main" && Album.IsAlbumFinished ? 1 : 0;
    }

    public override double SecondsLeft => Album.RemainingMs / 1000d;

    public override int EndPopupCount => _farewells;

    protected override string ReportName => "cardcollection_";

    private static CardAlbumHandler Album => CardAlbumManager.Current!.CurrentAlbum!;

    public override void Join() => Album.StartAlbum();

    public override void EarnReward() => CallCheat("FillPage", "CategoryID=1");

    public override void BeginClaim() { }

    protected override (string, JToken) CreateChangedConfig(ConfigChange plan)
    {
        var record = ReadBuiltInConfig(CardAlbumFeature.Config.Key);
        foreach (var album in record["Collections"]!)
        {
            album["DisableCollection"] = plan == ConfigChange.Off;
            if (plan == ConfigChange.ForOlderPlayers)
                album["UnlockLevel"] = album["TeaserLevel"] = 30;
        }
        return (CardAlbumFeature.Config.Key, record);
    }

    protected override bool IsEndPopup(string screen) => false;
}

/// <summary>The endless treasure. The player buys one step, and at the end gets the free steps that follow it.</summary>
internal sealed class TimedEndlessTreasure : TimedFeatureGame
{
    public TimedEndlessTreasure()
    {
        EnableFeatures("EndlessTreasure");
        SetPaymentStoreOpen(true);
        StartReportJournal();
        this.StartAtLevel(12);
        this.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>();
    }

    public override double SecondsLeft => (Trail.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000d;

    public override int CountDueEndPopups(bool hasJoined) => 0;

    public override IReadOnlyList<string> GrantedRewards => Sum(RewardReports, []);

    public override IReadOnlyList<string> ExpectedRewards =>
        Sum(RewardReports, Trail.GetFreeStepsAfterOpenStep().Prepend(Trail.GetStep(0)!));

    protected override string ReportName => "endless_treasure";

    private static EndlessTreasureHandler Trail => EndlessTreasureHandler.Current!;

    public override void Join() => CloseAllPopups();

    public override void EarnReward()
    {
        while (Trail.IsOpenStepFree())
            Trail.ClaimFreeStep();
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        this.ConfirmPurchase();
        CloseAllPopups();
    }

    public override void BeginClaim() { }

    protected override bool IsEndPopup(string screen) => false;
}
