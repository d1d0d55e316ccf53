namespace RibbonRoom;

/// <summary>The season's icon at home: the phase in progress as a ring, and what waits to be claimed.</summary>
public sealed class SeasonPassHomeIcon : BaseHomeIcon
{
    public Picture CenterImage = null!;
    public CircleFillHandler ProgressBar = null!;
    public FeatureCountdownView Countdown = null!;

    private (Season Season, int Points, int Presents, bool IsOver, bool IsPaidSuper)? _shownState;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => SeasonPassHandler.Current?.OpenSeasonPopup();
    }

    protected override void UpdateTick()
    {
        if (CurrentGame.Season is not { } season)
            return;
        Countdown.SetRemainingTimeInTwoUnits(season.RemainingMs);
        var state = (season, season.SavedProgress.Point, season.ClaimableRewardCount, season.IsOver, season.SavedProgress.IsPaidSuper);
        if (state == _shownState)
            return;
        _shownState = state;
        ShowSeason(season, season.ClaimableRewardCount, season.IsOver);
    }

    private void ShowSeason(Season season, int rewardCount, bool isOver)
    {
        var (look, rules, points) = (season.Theme, season.TrackConfig, season.SavedProgress.Point);
        bool isWaiting = isOver || rewardCount > 0,
            isFull = rules.AreAllPhasesCompleted(points);
        CenterImage.Sprite = season.IconSprite;
        ProgressBar.Initialize(
            isFull ? 1 : rules.GetPhaseData(season.CurrentPhase)!.TotalPoint,
            isFull ? 1 : rules.GetPointsIntoPhase(points),
            look.ProgressBackgroundColor,
            look.CenterColor,
            isWaiting ? look.ProgressColorClaim : look.ProgressColor
        );
        // While it hops, the badge would go on counting after the season has ended.
        NotificationBadge?.HideBadge();
        UpdateNotificationBadge(isWaiting, $"{rewardCount}", showsText: !isOver);
        UpdateClaimText(isWaiting, isOver ? LocalizedTexts.Get("key_finished") : GetClaimText());
    }
}
