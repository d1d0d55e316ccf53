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
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => CurrentGame.Season != null;

    internal static List<PassType> OwedPasses => Record.OwedPasses;

    private static SeasonPassEntity Record => CurrentGame.Player!.User.SeasonPassEntity ??= new();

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
        if (CurrentGame.Season is { IsOver: true, Record: var over })
            Finish(over);
        if (IsSeasonShown)
            return;
        if (CurrentGame.Season is { } season && (season.Record.Removed || !HasBegun(season.Config)))
            Leave();
        if (CurrentGame.Season is { IsOver: false, Record: var running } && running.Reopen())
            EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        if (CurrentGame.Season == null)
            FindNext();
    }

    /// <summary>The next player has a season of her own.</summary>
    public override void RemoveCompletely()
    {
        base.RemoveCompletely();
        CurrentGame.Season = null;
    }

    private void Leave()
    {
        CurrentGame.Season = null;
        _seasonsHoldUntil = 0;
        EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
    }

    /// <summary>Switch and level are asked only of who has not joined.</summary>
    private static bool IsOpenTo(SeasonPassConfigItem season) =>
        Record.GetSeason(season.ID)?.IsTouched() == true || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel);

    private static bool HasBegun(SeasonPassConfigItem season) => season.StartTime <= DateUtils.CurrentMillisecond();

    /// <summary>What a finished season still owes comes before anything new.</summary>
    private void FindNext()
    {
        var (now, remote) = (DateUtils.CurrentMillisecond(), Season.RemoteTime);
        var seasons = GetSeasons(now)
            .FindAll(season =>
                (IsOpenTo(season) || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel + LevelsAhead))
                && (season.IsInsideInterval(now, remote) || Record.GetSeason(season.ID)?.Removed != true)
                && SeasonThemes.GetSeasonPassContent(season.ContentLabel) is { LocalizationTableName: not "" }
                && IsOpenTo(season)
            );
        if ((seasons.Find(IsOwing) ?? seasons.Find(season => season.IsInsideInterval(now, remote))) is { } next)
            Begin(next);

        bool IsOwing(SeasonPassConfigItem season) =>
            Record.GetSeason(season.ID) is { } record
            && (record.IsFinished || (record.IsTouched() && season.EndTime <= Math.Max(now, remote)));
    }

    private static void Begin(SeasonPassConfigItem next)
    {
        var season = CurrentGame.Season = new(next, SeasonThemes.GetSeasonPassContent(next.ContentLabel)!, Record.AddSeason(next));
        if (season.IsOver)
            Finish(season.Record);
        else
            season.Record.Reopen();
        season.Resume();
        LogManager.Log($"  Season ID={next.ID} Enabled={next.Enabled} Start={next.StartTime} End={next.EndTime} Label={next.ContentLabel}");
        // One that has had to wait was promised for the next.
        if (!season.IsOver)
            TakePass();
        EventBusRaiser.SaveBoard();
        EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        PopupManager.LookAgain();
    }

    /// <summary>A season without a pass takes one that is paid for.</summary>
    internal static void TakePass()
    {
        if (CurrentGame.Season is not { Record: { Removed: false } record } season)
            return;
        var pass = OwedPasses.Find(record.Lacks);
        if (!OwedPasses.Remove(pass))
            return;
        record.SetPass(pass);
        if (pass is PassType.SuperPass or PassType.Upgrade)
            season.AddPoints(season.Rules.SuperPointInitialReward);
        EventBus<ReportEvent.SeasonPassClaimClicked>.Raise(new(SeasonPassItemEntity.FreePhaseID, IsPaid: true, PlayerReportValues.SeasonNow));
    }

    /// <summary>They stay the same until hers is over or the next one begins.</summary>
    private List<SeasonPassConfigItem> GetSeasons(long now)
    {
        if (now < _seasonsHoldUntil && _seasons.Exists(season => season.StartTime <= now))
            return _seasons;
        _seasons = SeasonCalendar.Resolve(
            SeasonPassFeature.Config.Value,
            RemoteFeatures.FeatureCalendar.Value.SeasonPassCycle,
            Record,
            now
        );
        _seasonsHoldUntil = _seasons.Select(season => season.StartTime).Where(start => start > now).DefaultIfEmpty(long.MaxValue).Min();
        return _seasons;
    }
}

/// <summary>A popup that shows the season in force.</summary>
public interface ISeasonPopup;
