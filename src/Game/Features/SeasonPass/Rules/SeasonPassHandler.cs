using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Decides which season is in force. This part finds it, ends it and moves on to the next.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, IContentLabelsHandler
{
    private const float UpdateIntervalSeconds = 0.33f;

    /// <summary>So far before a season opens to her, the player's game fetches its look: she may be offline on the day.</summary>
    private const int DownloadLeadLevels = 2;

    private float _secondsSinceUpdate = UpdateIntervalSeconds;
    private List<SeasonPassConfigItem> _relevantSeasons = [];
    private long _relevantSeasonsExpiryTime;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Exists once the player's record does.</summary>
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => CurrentGame.Season != null;

    internal static List<PassType> PendingPasses => SavedSeasons.OwedPasses;

    private static SeasonPassEntity SavedSeasons => CurrentGame.Player!.User.SeasonPassEntity ??= new();

    /// <summary>While the player looks at a season it does not change under her eyes.</summary>
    private static bool IsSeasonPopupOpen => PopupManager.IsPopupActive<ISeasonPopup>();

    public override void Initialize() => IsInitialized = true;

    /// <summary>Of the seasons that the player is in, or that still owe her something.</summary>
    public IEnumerable<string> GetContentLabels()
    {
        var now = DateUtils.GetCurrentMilliseconds();
        return GetRelevantSeasons(now).Where(NeedsContent).Select(season => season.ContentLabel);

        bool NeedsContent(SeasonPassConfigItem season)
        {
            if (season.ContentLabel == "" || !IsOpenToPlayer(season))
                return false;
            var isRunning = season.StartTime <= now && now < season.EndTime;
            return isRunning || SavedSeasons.GetSeason(season.ID) is { IsOpenedBefore: true, IsFinished: false };
        }
    }

    public override void UpdateFeature()
    {
        FlyQueuedRewards();
        _secondsSinceUpdate += Time.DeltaSeconds;
        if (_secondsSinceUpdate < UpdateIntervalSeconds)
            return;
        _secondsSinceUpdate = 0;
        UpdateCurrentSeason();
    }

    /// <summary>Brings the season in force into line with the clock.</summary>
    public void UpdateCurrentSeason()
    {
        if (CurrentGame.Season is { IsOver: true } endedSeason)
            MarkAsFinished(endedSeason.SavedProgress);
        if (IsSeasonPopupOpen)
            return;
        if (CurrentGame.Season is { } season && (season.SavedProgress.Removed || !HasStarted(season.Config)))
            ClearCurrentSeason();
        if (CurrentGame.Season is { IsOver: false } runningSeason)
        {
            var wasReopened = runningSeason.SavedProgress.TryReopen();
            if (wasReopened)
                EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
        }
        if (CurrentGame.Season == null)
            StartNextSeason();
    }

    /// <summary>The next player has a season of her own.</summary>
    public override void RemoveFeature()
    {
        base.RemoveFeature();
        CurrentGame.Season = null;
    }

    private void ClearCurrentSeason()
    {
        CurrentGame.Season = null;
        _relevantSeasonsExpiryTime = 0;
        EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
    }

    /// <summary>Switch and level are asked only of who has not joined.</summary>
    private static bool IsOpenToPlayer(SeasonPassConfigItem season) =>
        SavedSeasons.GetSeason(season.ID)?.HasAnyProgress() == true || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel);

    private static bool HasStarted(SeasonPassConfigItem season) => season.StartTime <= DateUtils.GetCurrentMilliseconds();

    /// <summary>What a finished season still owes comes before anything new.</summary>
    private void StartNextSeason()
    {
        var now = DateUtils.GetCurrentMilliseconds();
        var serverTime = Season.ServerTime;
        List<SeasonPassConfigItem> playableSeasons = [];
        foreach (var season in GetRelevantSeasons(now))
        {
            var isSettled = !season.IsRunningAt(now, serverTime) && SavedSeasons.GetSeason(season.ID)?.Removed == true;
            var isOpen = IsOpenToPlayer(season);
            var opensSoon = season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel + DownloadLeadLevels;
            if (isSettled || !(isOpen || opensSoon))
                continue;
            // FindTheme also requests the download of a missing theme, so it is called before the season opens, too.
            var isContentAvailable = SeasonThemes.FindTheme(season.ContentLabel) is { LocalizationTableName: not "" };
            if (isContentAvailable && isOpen)
                playableSeasons.Add(season);
        }

        var nextSeason = playableSeasons.Find(HasUnclaimedEnd) ?? playableSeasons.Find(season => season.IsRunningAt(now, serverTime));
        if (nextSeason != null)
            StartSeason(nextSeason);

        bool HasUnclaimedEnd(SeasonPassConfigItem season)
        {
            var savedSeason = SavedSeasons.GetSeason(season.ID);
            if (savedSeason == null)
                return false;
            var isOver = season.EndTime <= Math.Max(now, serverTime);
            return savedSeason.IsFinished || (isOver && savedSeason.HasAnyProgress());
        }
    }

    private static void StartSeason(SeasonPassConfigItem next)
    {
        var theme = SeasonThemes.FindTheme(next.ContentLabel)!;
        var season = new Season(next, theme, SavedSeasons.AddOrUpdateSeason(next));
        CurrentGame.Season = season;
        if (season.IsOver)
            MarkAsFinished(season.SavedProgress);
        else
            season.SavedProgress.TryReopen();
        season.RestoreSavedPhases();
        LogManager.Log($"  Season ID={next.ID} Enabled={next.Enabled} Start={next.StartTime} End={next.EndTime} Label={next.ContentLabel}");
        // One that has had to wait was promised for the next.
        if (!season.IsOver)
            ActivatePendingPass();
        EventBusRaiser.SaveBoard();
        EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
        PopupManager.RequestPopupCheck();
    }

    /// <summary>A season without a pass takes one that is paid for.</summary>
    internal static void ActivatePendingPass()
    {
        if (CurrentGame.Season is not { SavedProgress.Removed: false } season)
            return;
        var pass = PendingPasses.Find(season.SavedProgress.IsMissingPass);
        var wasPending = PendingPasses.Remove(pass);
        if (!wasPending)
            return;
        season.SavedProgress.SetPass(pass);
        if (pass is PassType.SuperPass or PassType.Upgrade)
            season.AddPoints(season.TrackConfig.SuperPointInitialReward);
        EventBus<ReportEvents.SeasonPassRewardClaimed>.Raise(
            new(SeasonPassItemEntity.FreePhaseID, IsPaid: true, PlayerReportValues.CurrentSeason)
        );
    }

    /// <summary>They stay the same until hers is over or the next one begins.</summary>
    private List<SeasonPassConfigItem> GetRelevantSeasons(long now)
    {
        if (now < _relevantSeasonsExpiryTime && _relevantSeasons.Exists(season => season.StartTime <= now))
            return _relevantSeasons;
        _relevantSeasons = SeasonCalendar.GetRelevantSeasons(
            SeasonPassFeature.Config.Value,
            RemoteFeatures.FeatureCalendar.Value.SeasonPassCycle,
            SavedSeasons,
            now
        );
        _relevantSeasonsExpiryTime = _relevantSeasons
            .Select(season => season.StartTime)
            .Where(start => start > now)
            .DefaultIfEmpty(long.MaxValue)
            .Min();
        return _relevantSeasons;
    }
}

/// <summary>A popup that shows the season in force.</summary>
public interface ISeasonPopup;
