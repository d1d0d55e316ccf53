namespace RibbonRoom;

/// <summary>Starts and ends seasons, and determines the current one.</summary>
public sealed partial class SeasonPassHandler : FeatureHandlerBase, ISeasonOwner, IFeatureWithDownloadableContent
{
    private const float UpdateIntervalSeconds = 0.33f;

    private float _secondsSinceUpdate = UpdateIntervalSeconds;
    private List<SeasonConfig> _currentAndNextSeasons = [];
    private long _seasonListExpiryTimeMs;

    public SeasonPassHandler() => ID = FeatureIDs.SeasonPass;

    /// <summary>Null until the player's save is loaded.</summary>
    public static SeasonPassHandler? Current => CurrentGame.Features?.GetHandler<SeasonPassHandler>();

    public Season? CurrentSeason { get; private set; }

    public override bool IsActive => CurrentSeason != null;

    private static SeasonPassEntity SavedSeasons => CurrentGame.Player!.User.SeasonPassEntity ??= new();

    /// <summary>True while a popup shows the season, which doesn't change during this time.</summary>
    private static bool IsSeasonPopupOpen => PopupManager.IsPopupActive<ISeasonPopup>();

    public override void Initialize() => IsAvailable = true;

    /// <summary>Returns the labels of the content that the player needs for current and unfinished seasons.</summary>
    public IEnumerable<string> GetContentPackLabels()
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
}

/// <summary>A popup that shows the current season.</summary>
public interface ISeasonPopup;
