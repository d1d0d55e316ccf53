namespace RibbonRoom;

// Ends the current season when its time is over, finds the next one that the player can join, and starts it.
public sealed partial class SeasonPassHandler
{
    /// <summary>The season's theme is downloaded this many player levels in advance, because the player may be offline later.</summary>
    private const int PlayerLevelsBeforeUnlockToDownloadTheme = 2;

    /// <summary>Ends, continues or starts seasons according to the time.</summary>
    public void UpdateCurrentSeason()
    {
        if (CurrentSeason is { HasSeasonEnded: true } endedSeason)
            MarkSeasonAsFinished(endedSeason.SavedSeasonProgress);
        if (IsSeasonPopupOpen)
            return;
        if (CurrentSeason is { } season)
            ClearOrReopenCurrentSeason(season);
        if (CurrentSeason == null)
            StartNextSeason();
    }

    private void ClearOrReopenCurrentSeason(Season season)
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

    private void ClearCurrentSeason()
    {
        CurrentSeason = null;
        _seasonListExpiryTimeMs = 0;
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
    }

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
            var opensSoon = season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel + PlayerLevelsBeforeUnlockToDownloadTheme;
            if (!isOpen && !opensSoon)
                continue;
            // The theme is also requested if the player can't join the season yet, so that it is downloaded in advance.
            var isThemeAvailable = SeasonThemeLoader.FindOrRequestTheme(season.ContentLabel) is { LocalizationTableName: not "" };
            if (isThemeAvailable && isOpen)
                playableSeasons.Add(season);
        }
        return playableSeasons;
    }

    private void StartSeason(SeasonConfig config)
    {
        var theme = SeasonThemeLoader.FindOrRequestTheme(config.ContentLabel)!;
        var season = new Season(config, theme, SavedSeasons.AddOrUpdateSeason(config));
        CurrentSeason = season;
        FinishOrReopenSavedSeason(season);
        season.RestoreSavedPhases();
        LogManager.Log(
            $"  Season ID={config.ID} Enabled={config.Enabled} Start={config.StartTime} End={config.EndTime} Label={config.ContentLabel}"
        );
        // A pass that was bought after the end of a season is meant for the next one.
        if (!season.HasSeasonEnded)
            ActivatePurchasedPass();
        EventRaiser.RequestPlayerDataSave();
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

    /// <summary>True if the player has joined the season, or can join it: it must be enabled, and its minimum level reached.</summary>
    private static bool IsSeasonAvailableToPlayer(SeasonConfig season) =>
        SavedSeasons.FindSavedSeason(season.ID)?.HasPlayerStartedSeason() == true
        || (season.Enabled && season.MinimumLevel <= CurrentGame.PlayerLevel);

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
        _currentAndNextSeasons = CurrentAndNextSeasonFinder.GetCurrentAndNextSeasons(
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
