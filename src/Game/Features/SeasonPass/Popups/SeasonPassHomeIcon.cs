/*
 * Each frame, the icon updates its countdown and compares a snapshot of the season's state with
 * the one it last drew. Only a difference leads to ShowSeason, which redraws the picture, the
 * ring, the badge and the text. Without a current season the frame does nothing.
 */
namespace RibbonRoom;

/// <summary>The season's icon on the home screen, with the progress of the current phase and the number of rewards to claim.</summary>
public sealed class SeasonPassHomeIcon : BaseHomeIcon
{
    public Picture SeasonImage = null!;
    public ProgressRing ProgressRing = null!;
    public FeatureCountdownView Countdown = null!;

    /// <summary>
    /// Null until the first draw, so the first snapshot always counts as a change. A value that
    /// ShowSeason displays but this tuple lacks would stay outdated on the screen.
    /// </summary>
    private (Season Season, int Points, int Presents, bool IsOver, bool IsPaidSuper)? _shownSeasonProgress;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => SeasonPassHandler.Current?.OpenTrackOrSeasonEndPopup();
    }

    protected override void UpdateEveryFrame()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Countdown.UpdateZeroPaddedCountdownText(season.RemainingMs);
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
        // An ended season counts as claimable even with 0 rewards; its badge then appears without
        // a number.
        bool isClaimable = isOver || rewardCount > 0;
        SeasonImage.Sprite = season.IconSprite;
        ShowProgressRing(season, isClaimable ? season.Theme.ProgressColorClaim : season.Theme.ProgressColor);
        // Hides the badge first, because it would otherwise still show the old count during its animation.
        NotificationBadge?.HideBadge();
        UpdateNotificationBadge(isClaimable, $"{rewardCount}", showsText: !isOver);
        ShowClaimTextOrCountdown(isClaimable, isOver ? LocalizedTexts.Get("key_finished") : GetClaimText());
    }

    private void ShowProgressRing(Season season, Color progressColor)
    {
        var track = season.TrackConfig;
        int points = season.SavedSeasonProgress.Point;
        // With all phases completed there is no current phase to measure, so 1 of 1 point fills
        // the ring. Otherwise the current phase must exist in the track, because its data is read
        // without a null check.
        var (neededPoints, gainedPoints) = track.AreAllPhasesCompleted(points)
            ? (1, 1)
            : (track.GetPhaseData(season.CurrentPhaseNumber)!.TotalPoint, track.GetPointsWithinPhase(points));
        ProgressRing.Initialize(neededPoints, gainedPoints, season.Theme.ProgressBackgroundColor, season.Theme.CenterColor, progressColor);
    }
}
