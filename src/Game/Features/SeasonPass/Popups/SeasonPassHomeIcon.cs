namespace RibbonRoom;

/// <summary>
/// The season's icon on the home screen. A ring shows the progress of the current phase, and a badge the rewards to claim.
/// </summary>
public sealed class SeasonPassHomeIcon : BaseHomeIcon
{
    public Picture CenterImage = null!;
    public ProgressRing ProgressRing = null!;
    public FeatureCountdownView Countdown = null!;

    private (Season Season, int Points, int Presents, bool IsOver, bool IsPaidSuper)? _shownSeasonProgress;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => SeasonPassHandler.Current?.OpenSeasonPopup();
    }

    protected override void UpdateEveryFrame()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Countdown.UpdateCountdownTextInTwoUnits(season.RemainingMs);
        var state = (
            season,
            season.SavedSeasonProgress.Point,
            season.ClaimableRewardCount,
            season.HasSeasonEnded,
            season.SavedSeasonProgress.IsPaidSuper
        );
        if (state == _shownSeasonProgress)
            return;
        _shownSeasonProgress = state;
        ShowSeason(season, season.ClaimableRewardCount, season.HasSeasonEnded);
    }

    private void ShowSeason(Season season, int rewardCount, bool isOver)
    {
        var theme = season.Theme;
        var track = season.TrackConfig;
        int points = season.SavedSeasonProgress.Point;
        bool isClaimable = isOver || rewardCount > 0;
        bool isTrackFull = track.AreAllPhasesCompleted(points);
        CenterImage.Sprite = season.IconSprite;
        const int fullBar = 1;
        ProgressRing.Initialize(
            isTrackFull ? fullBar : track.GetPhaseData(season.CurrentPhaseNumber)!.TotalPoint,
            isTrackFull ? fullBar : track.GetPointsWithinPhase(points),
            theme.ProgressBackgroundColor,
            theme.CenterColor,
            isClaimable ? theme.ProgressColorClaim : theme.ProgressColor
        );
        // Hides the old count, which would otherwise be visible while the badge animates after the end of the season.
        NotificationBadge?.HideBadge();
        UpdateNotificationBadge(isClaimable, $"{rewardCount}", showsText: !isOver);
        UpdateClaimText(isClaimable, isOver ? LocalizedTexts.Get("key_finished") : GetClaimText());
    }
}
