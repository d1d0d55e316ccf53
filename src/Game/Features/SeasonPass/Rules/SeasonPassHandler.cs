using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Starts and ends seasons, and determines the current one.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, IFeatureWithDownloadableContent
{
    private const float UpdateIntervalSeconds = 0.33f;

    /// <summary>The season's theme is downloaded this many player levels in advance, because the player may be offline later.</summary>
    private const int MaxMissingPlayerLevelsForThemeDownload = 2;

    private float _secondsSinceUpdate = UpdateIntervalSeconds;
    private List<SeasonConfig> _currentAndNextSeasons = [];
    private long _seasonListExpiryTimeMs;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Null until the player's save is loaded.</summary>
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => CurrentGame.Season != null;

    internal static List<PassType> PurchasedPassesToActivate => SavedSeasons.OwedPasses;

    private static SeasonPassEntity SavedSeasons => CurrentGame.Player!.User.SeasonPassEntity ??= new();

    /// <summary>True while a popup shows the season, which doesn't change during this time.</summary>
    private static bool IsSeasonPopupOpen => PopupManager.IsPopupActive<ISeasonPopup>();

    public override void Initialize() => IsInitialized = true;

    /// <summary>Returns the labels of the content that the player needs for current and unfinished seasons.</summary>
    public IEnumerable<string> GetContentLabels()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        return GetCurrentAndNextSeasons(now).Where(NeedsContent).Select(season => season.ContentLabel);

        bool NeedsContent(SeasonConfig season)
        {
            if (season.ContentLabel == "" || !IsSeasonAvailableToPlayer(season))
                return false;
            var isRunning = season.StartTime <= now && now < season.EndTime;
            return isRunning || SavedSeasons.FindSavedSeason(season.ID) is { IsOpenedBefore: true, IsFinished: false };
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
        if (CurrentGame.Season is { HasSeasonEnded: true } endedSeason)
            MarkSeasonAsFinished(endedSeason.SavedSeasonProgress);
        if (IsSeasonPopupOpen)
            return;
        if (CurrentGame.Season is { } season)
            ClearCurrentOrReopenEndedSeason(season);
        if (CurrentGame.Season == null)
            StartNextSeason();
    }

    private void ClearCurrentOrReopenEndedSeason(Season season)
    {
        var areRewardsSettled = season.SavedSeasonProgress.Removed;
        if (areRewardsSettled || !HasSeasonStarted(season.Config))
        {
            ClearCurrentSeason();
            return;
        }
        var wasFinishedTooEarly = !season.HasSeasonEnded && season.SavedSeasonProgress.IsFinished;
        if (!wasFinishedTooEarly)
            return;
        season.SavedSeasonProgress.ReopenSeason();
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
    }

    /// <summary>Clears the current season, because the next player's save has its own season.</summary>
    public override void RemoveFeatureHandler()
    {
        base.RemoveFeatureHandler();
        CurrentGame.Season = null;
    }

    private void ClearCurrentSeason()
    {
        CurrentGame.Season = null;
        _seasonListExpiryTimeMs = 0;
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
    }

    /// <summary>True if the player has joined the season, or can join it: it must be enabled, and its minimum level reached.</summary>
    private static bool IsSeasonAvailableToPlayer(SeasonConfig season) =>
        SavedSeasons.FindSavedSeason(season.ID)?.HasPlayerStartedSeason() == true
        || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel);

    private static bool HasSeasonStarted(SeasonConfig season) => season.StartTime <= DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>Starts the next season. Seasons with unclaimed rewards come before new ones.</summary>
    private void StartNextSeason()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var serverTime = Season.ServerTimeMs;
        var playableSeasons = FindPlayableSeasonsAndRequestThemes(now, serverTime);
        var seasonToSettleOrReopen = playableSeasons.Find(HasEndedForPlayer);
        var nextSeason = seasonToSettleOrReopen ?? playableSeasons.Find(season => season.IsSeasonRunningAt(now, serverTime));
        if (nextSeason != null)
            StartSeason(nextSeason);

        bool HasEndedForPlayer(SeasonConfig season)
        {
            var savedSeason = SavedSeasons.FindSavedSeason(season.ID);
            if (savedSeason == null)
                return false;
            var isOver = season.EndTime <= Math.Max(now, serverTime);
            return savedSeason.IsFinished || (isOver && savedSeason.HasPlayerStartedSeason());
        }
    }

    private List<SeasonConfig> FindPlayableSeasonsAndRequestThemes(long nowMs, long serverTimeMs)
    {
        List<SeasonConfig> playableSeasons = [];
        foreach (var season in GetCurrentAndNextSeasons(nowMs))
        {
            var areRewardsSettled =
                !season.IsSeasonRunningAt(nowMs, serverTimeMs) && SavedSeasons.FindSavedSeason(season.ID)?.Removed == true;
            if (areRewardsSettled)
                continue;
            var isOpen = IsSeasonAvailableToPlayer(season);
            var opensSoon = season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel + MaxMissingPlayerLevelsForThemeDownload;
            if (!isOpen && !opensSoon)
                continue;
            // The theme is requested before the season opens for the player.
            var isThemeAvailable = SeasonThemeLoader.FindOrRequestTheme(season.ContentLabel) is { LocalizationTableName: not "" };
            if (isThemeAvailable && isOpen)
                playableSeasons.Add(season);
        }
        return playableSeasons;
    }

    private static void StartSeason(SeasonConfig config)
    {
        var theme = SeasonThemeLoader.FindOrRequestTheme(config.ContentLabel)!;
        var season = new Season(config, theme, SavedSeasons.AddOrUpdateSeason(config));
        CurrentGame.Season = season;
        FinishOrReopenSavedSeason(season);
        season.RestoreSavedPhases();
        LogManager.Log(
            $"  Season ID={config.ID} Enabled={config.Enabled} Start={config.StartTime} End={config.EndTime} Label={config.ContentLabel}"
        );
        // A pass that was bought after the end of a season is meant for the next one.
        if (!season.HasSeasonEnded)
            ActivatePurchasedPass();
        EventBusRaiser.SavePlayerData();
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
        PopupManager.RequestCheckForDuePopups();
    }

    private static void FinishOrReopenSavedSeason(Season season)
    {
        if (season.HasSeasonEnded)
            MarkSeasonAsFinished(season.SavedSeasonProgress);
        else if (season.SavedSeasonProgress.IsFinished)
            season.SavedSeasonProgress.ReopenSeason();
    }

    /// <summary>Applies a paid pass to the current season, if the player doesn't have it yet.</summary>
    internal static void ActivatePurchasedPass()
    {
        if (CurrentGame.Season is not { SavedSeasonProgress.Removed: false } season)
            return;
        var passIndex = PurchasedPassesToActivate.FindIndex(season.SavedSeasonProgress.LacksPass);
        if (passIndex < 0)
            return;
        var pass = PurchasedPassesToActivate[passIndex];
        PurchasedPassesToActivate.RemoveAt(passIndex);
        ActivatePass(season, pass);
    }

    private static void ActivatePass(Season season, PassType pass)
    {
        season.SavedSeasonProgress.SetPassType(pass);
        if (pass is PassType.SuperPass or PassType.Upgrade)
            season.AddSeasonPoints(season.TrackConfig.SuperPointInitialReward);
        EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(
            new(SavedSeasonEntity.FreePhaseID, IsPaidPassReward: true, PlayerReportValues.LatestJoinedSeason)
        );
    }

    /// <summary>
    /// Returns the current and the next seasons. The list is cached until the current season is over or the next one begins.
    /// </summary>
    private List<SeasonConfig> GetCurrentAndNextSeasons(long nowMs)
    {
        var hasStartedSeason = _currentAndNextSeasons.Exists(season => season.StartTime <= nowMs);
        var hasNextSeasonStarted = nowMs >= _seasonListExpiryTimeMs;
        if (!hasStartedSeason || hasNextSeasonStarted)
            UpdateSeasonList(nowMs);
        return _currentAndNextSeasons;
    }

    private void UpdateSeasonList(long nowMs)
    {
        _currentAndNextSeasons = SeasonScheduler.GetCurrentAndNextSeasons(
            SeasonPassFeature.RemoteConfig.Value,
            RemoteFeatures.FeatureCalendar.Value.SeasonPassCycle,
            SavedSeasons,
            nowMs
        );
        _seasonListExpiryTimeMs = _currentAndNextSeasons
            .Select(season => season.StartTime)
            .Where(start => start > nowMs)
            .DefaultIfEmpty(long.MaxValue)
            .Min();
    }
}

/// <summary>A popup that shows the current season.</summary>
public interface ISeasonPopup;
