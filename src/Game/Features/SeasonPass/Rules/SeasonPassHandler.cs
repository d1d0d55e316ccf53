using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Starts and ends seasons, and determines the current one.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, IContentLabelsHandler
{
    private const float UpdateIntervalSeconds = 0.33f;

    /// <summary>
    /// The theme of a season is downloaded this many player levels before the season opens, because the player may be offline when it
    /// opens.
    /// </summary>
    private const int ThemeDownloadLeadLevels = 2;

    private float _secondsSinceUpdate = UpdateIntervalSeconds;
    private List<SeasonPassConfigItem> _relevantSeasons = [];
    private long _relevantSeasonsExpiryTime;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Null until the player's save is loaded.</summary>
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => CurrentGame.Season != null;

    internal static List<PassType> PendingPasses => SavedSeasons.OwedPasses;

    private static SeasonPassEntity SavedSeasons => CurrentGame.Player!.User.SeasonPassEntity ??= new();

    /// <summary>True while a popup shows the season. During this time the season doesn't change.</summary>
    private static bool IsSeasonPopupOpen => PopupManager.IsPopupActive<ISeasonPopup>();

    public override void Initialize() => IsInitialized = true;

    /// <summary>Returns the labels of the content that the player needs for current and unfinished seasons.</summary>
    public IEnumerable<string> GetContentLabels()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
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

    /// <summary>Ends, continues or starts seasons according to the time.</summary>
    public void UpdateCurrentSeason()
    {
        if (CurrentGame.Season is { IsOver: true } endedSeason)
            MarkSeasonAsFinished(endedSeason.SavedProgress);
        if (IsSeasonPopupOpen)
            return;
        if (CurrentGame.Season is { } season)
        {
            var areRewardsSettled = season.SavedProgress.Removed;
            if (areRewardsSettled || !HasSeasonStarted(season.Config))
                ClearCurrentSeason();
        }
        if (CurrentGame.Season is { IsOver: false } runningSeason)
        {
            var wasReopened = runningSeason.SavedProgress.TryReopenSeason();
            if (wasReopened)
                EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
        }
        if (CurrentGame.Season == null)
            StartNextSeason();
    }

    /// <summary>Resets the season, because the next player has a different one.</summary>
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

    /// <summary>
    /// True if the player can take part in the season. The switch and the level only matter for players who have not joined yet.
    /// </summary>
    private static bool IsOpenToPlayer(SeasonPassConfigItem season) =>
        SavedSeasons.GetSeason(season.ID)?.HasAnyProgress() == true || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel);

    private static bool HasSeasonStarted(SeasonPassConfigItem season) => season.StartTime <= DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>Starts the next season. Seasons with unclaimed rewards come before new ones.</summary>
    private void StartNextSeason()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var serverTime = Season.ServerTime;
        var playableSeasons = FindPlayableSeasonsAndRequestThemes(now, serverTime);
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

    private List<SeasonPassConfigItem> FindPlayableSeasonsAndRequestThemes(long now, long serverTime)
    {
        List<SeasonPassConfigItem> playableSeasons = [];
        foreach (var season in GetRelevantSeasons(now))
        {
            var areRewardsSettled = !season.IsRunningAt(now, serverTime) && SavedSeasons.GetSeason(season.ID)?.Removed == true;
            if (areRewardsSettled)
                continue;
            var isOpen = IsOpenToPlayer(season);
            var opensSoon = season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel + ThemeDownloadLeadLevels;
            if (!isOpen && !opensSoon)
                continue;
            // The theme is requested before the season opens for the player, so that it is downloaded in time.
            var isThemeAvailable = SeasonThemes.FindOrRequestTheme(season.ContentLabel) is { LocalizationTableName: not "" };
            if (isThemeAvailable && isOpen)
                playableSeasons.Add(season);
        }
        return playableSeasons;
    }

    private static void StartSeason(SeasonPassConfigItem next)
    {
        var theme = SeasonThemes.FindOrRequestTheme(next.ContentLabel)!;
        var season = new Season(next, theme, SavedSeasons.AddOrUpdateSeason(next));
        CurrentGame.Season = season;
        if (season.IsOver)
            MarkSeasonAsFinished(season.SavedProgress);
        else
            season.SavedProgress.TryReopenSeason();
        season.RestoreSavedPhases();
        LogManager.Log($"  Season ID={next.ID} Enabled={next.Enabled} Start={next.StartTime} End={next.EndTime} Label={next.ContentLabel}");
        // A pending pass was sold for the next season, so a season that is over must not use it.
        if (!season.IsOver)
            ActivatePendingPass();
        EventBusRaiser.SaveBoard();
        EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
        PopupManager.RequestPopupCheck();
    }

    /// <summary>Applies a pass that was paid for to the current season, if the player doesn't have it yet.</summary>
    internal static void ActivatePendingPass()
    {
        if (CurrentGame.Season is not { SavedProgress.Removed: false } season)
            return;
        var passIndex = PendingPasses.FindIndex(season.SavedProgress.IsMissingPass);
        if (passIndex < 0)
            return;
        var pass = PendingPasses[passIndex];
        PendingPasses.RemoveAt(passIndex);
        season.SavedProgress.SetPassType(pass);
        if (pass is PassType.SuperPass or PassType.Upgrade)
            season.AddPoints(season.TrackConfig.SuperPointInitialReward);
        EventBus<ReportEvents.SeasonPassRewardClaimed>.Raise(
            new(SeasonPassItemEntity.FreePhaseID, IsPaid: true, PlayerReportValues.LastJoinedSeason)
        );
    }

    /// <summary>Returns the relevant seasons. They are cached until the current one is over or the next one begins.</summary>
    private List<SeasonPassConfigItem> GetRelevantSeasons(long now)
    {
        var hasStartedSeason = _relevantSeasons.Exists(season => season.StartTime <= now);
        var hasNextSeasonStarted = now >= _relevantSeasonsExpiryTime;
        if (hasStartedSeason && !hasNextSeasonStarted)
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

/// <summary>A popup that shows the current season.</summary>
public interface ISeasonPopup;
