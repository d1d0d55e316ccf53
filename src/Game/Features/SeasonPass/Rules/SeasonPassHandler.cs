using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Decides which season is in force. This part finds it, ends it and moves on to the next.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, IContentLabelsHandler
{
    private const float LookSeconds = 0.33f;

    /// <summary>So far before a season opens to her, the player's game fetches its look: she may be offline on the day.</summary>
    private const int LevelsAhead = 2;

    private float _secondsSinceLook = LookSeconds;
    private List<SeasonPassConfigItem> _seasons = [];
    private long _seasonsHoldUntil;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Exists once the player's record does.</summary>
    public static SeasonPassHandler? Current => Live.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => Season.Available;

    internal static List<PassType> OwedPasses => Record.OwedPasses;

    private static ActiveSeason Season => MasterController.Instance.ActiveSeason;
    private static SeasonPassEntity Record => Live.Player!.User.SeasonPassEntity ??= new();

    /// <summary>While the player looks at a season it does not change under her eyes.</summary>
    private static bool IsSeasonShown => PopupManager.IsPopupActive<ISeasonPopup>();

    public override void Initialize() => IsInitialized = true;

    /// <summary>Of the seasons that the player is in, or that still owe her something.</summary>
    public IEnumerable<string> GetContentLabels()
    {
        var now = DateUtils.CurrentMillisecond();
        return GetSeasons(now)
            .Where(season =>
                IsOpenTo(season)
                && season.ContentLabel != ""
                && (
                    season.StartTime <= now && now < season.EndTime
                    || Record.GetSeason(season.ID) is { IsOpenedBefore: true, IsFinished: false }
                )
            )
            .Select(season => season.ContentLabel);
    }

    public override void Process()
    {
        FlyPayments();
        if ((_secondsSinceLook += Time.Delta) < LookSeconds)
            return;
        _secondsSinceLook = 0;
        Look();
    }

    /// <summary>Brings the season in force into line with the clock.</summary>
    public void Look()
    {
        if (Season is { Available: true, IsOver: true })
            Season.FinishSeason();
        if (IsSeasonShown)
            return;
        if (Season is { Available: true, SeasonPassItemEntity: { } record } && (record.Removed || !HasBegun(Season.ActiveSeasonData!)))
            ResetActiveSeason();
        if (Season is { Available: true, IsOver: false } && Season.SeasonPassItemEntity!.Reopen())
            EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        if (!Season.Available)
            FindActiveSeason();
    }

    public void ResetActiveSeason()
    {
        Season.Reset();
        _seasonsHoldUntil = 0;
        EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
    }

    /// <summary>Switch and level are asked only of who has not joined.</summary>
    private static bool IsOpenTo(SeasonPassConfigItem season) =>
        Record.GetSeason(season.ID)?.IsTouched() == true || (season.Enabled && season.MinimumLevel <= Live.PlayerLevel);

    private static bool HasBegun(SeasonPassConfigItem season) => season.StartTime <= DateUtils.CurrentMillisecond();

    /// <summary>What a finished season still owes comes before anything new.</summary>
    private void FindActiveSeason()
    {
        var (now, remote) = (DateUtils.CurrentMillisecond(), ActiveSeason.RemoteTime);
        var seasons = GetSeasons(now)
            .FindAll(season =>
                (IsOpenTo(season) || (season.Enabled && season.MinimumLevel <= Live.PlayerLevel + LevelsAhead))
                && (season.IsInsideInterval(now, remote) || Record.GetSeason(season.ID)?.Removed != true)
                && SeasonLooks.GetSeasonPassContent(season.ContentLabel) is { LocalizationTableName: not "" }
                && IsOpenTo(season)
            );
        if ((seasons.Find(IsOwing) ?? seasons.Find(season => season.IsInsideInterval(now, remote))) is { } next)
            SetActiveSeason(next);

        bool IsOwing(SeasonPassConfigItem season) =>
            Record.GetSeason(season.ID) is { } record
            && (record.IsFinished || (record.IsTouched() && season.EndTime <= Math.Max(now, remote)));
    }

    private void SetActiveSeason(SeasonPassConfigItem season)
    {
        var record = Record.AddSeason(season);
        Season.Set(season, SeasonLooks.GetSeasonPassContent(season.ContentLabel)!, record);
        if (Season.IsOver)
            record.SetFinished(TutorialController.Instance.ActiveTutorial);
        else
            record.Reopen();
        record.TakeInWaitingPoints();
        record.KeepBegunSteps(season.JsonData);
        LogManager.Log(
            $"  Season ID={season.ID} Enabled={season.Enabled} Start={season.StartTime} End={season.EndTime} Label={season.ContentLabel}"
        );
        if (MasterController.Instance.IsRolloutSeason)
        {
            MasterController.Instance.RolloutSeasonPass();
            MasterController.Instance.SaveDataToCloud(Live.Player!);
            LogManager.LogAll("Balance Rollout for season pass");
        }
        // One that has had to wait was promised for the next.
        if (!Season.IsOver)
            TakePass();
        record.IsBonusBankFull = Season.IsTrackFull(record.Point);
        EventBusRaiser.SaveBoard();
        EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        // Who is at home already is not coming home, where popups have their turn.
        if (MasterController.Instance.IsMainSceneStarted && Live.IsHomeShown)
            PopupManager.InvokePopups();
    }

    /// <summary>A season without a pass takes one that is paid for.</summary>
    internal static void TakePass()
    {
        if (Season is not { Available: true, SeasonPassItemEntity: { Removed: false } record })
            return;
        var pass = OwedPasses.Find(record.Lacks);
        if (!OwedPasses.Remove(pass))
            return;
        record.SetPass(pass);
        if (pass is PassType.SuperPass or PassType.Upgrade)
            record.AddPoint(Season.ActiveSeasonJsonData!.SuperPointInitialReward);
        EventBus<ReportEvent.SeasonPassClaimClicked>.Raise(new(SeasonPassItemEntity.FreePhaseID, IsPaid: true, PlayerValues.SeasonNow));
    }

    /// <summary>They stay the same until hers is over or the next one begins.</summary>
    private List<SeasonPassConfigItem> GetSeasons(long now)
    {
        if (now < _seasonsHoldUntil && _seasons.Exists(season => season.StartTime <= now))
            return _seasons;
        _seasons = SeasonCalendar.Resolve(SeasonPassFeature.Config.Value, Features.FeatureCalendar.Value.SeasonPassCycle, Record, now);
        _seasonsHoldUntil = _seasons.Select(season => season.StartTime).Where(start => start > now).DefaultIfEmpty(long.MaxValue).Min();
        return _seasons;
    }
}

/// <summary>A popup that shows the season in force.</summary>
public interface ISeasonPopup;
