namespace RibbonRoom;

/// <summary>Starts and ends seasons, and determines the current one.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, IFeatureWithDownloadableContent
{
    private const float UpdateIntervalSeconds = 0.33f;

    private float _secondsSinceUpdate = UpdateIntervalSeconds;
    private List<SeasonConfig> _currentAndNextSeasons = [];
    private long _seasonListExpiryTimeMs;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Null until the player's save is loaded.</summary>
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public override bool IsActive => CurrentGame.Season != null;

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

    private static bool HasSeasonStarted(SeasonConfig season) => season.StartTime <= DateUtils.GetCurrentUnixMilliseconds();
}

/// <summary>A popup that shows the current season.</summary>
public interface ISeasonPopup;
