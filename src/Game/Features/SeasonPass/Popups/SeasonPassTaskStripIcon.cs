namespace RibbonRoom;

/// <summary>The season's icon on the task strip. The points of completed tasks fly to it.</summary>
public sealed class SeasonPassTaskStripIcon
    : FeatureTaskStripIcon,
        IEventReceiver<TaskEvents.BoardTaskCompleted>,
        IEventReceiver<TaskEvents.SeasonPassPointsArrived>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    public Picture SeasonImage = null!;
    public Picture StatusBackground = null!;
    public Label StatusText = null!;

    private bool _hasCompletedPhase;
    private (int Count, long Seconds, bool IsOver)? _shownStatus;

    public void OnEvent(TaskEvents.BoardTaskCompleted e) =>
        _hasCompletedPhase |= SeasonPassHandler.Current?.ArePointsFlyingToCompletePhase == true;

    /// <summary>Plays the hit effects when the first season points arrive, and shows the new points after the last ones.</summary>
    public void OnEvent(TaskEvents.SeasonPassPointsArrived e)
    {
        if (e.IsFirstPiece)
            PlayPointsArrivedEffects();
        if (e.IsLastPiece)
            ShowNewPoints();
    }

    private void PlayPointsArrivedEffects()
    {
        SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        VisualEffects.Play("CounterStars", SeasonImage.Node.WorldPosition);
        AnimationPreset.GetByName("Punch").StartAnimation(SeasonImage.Node);
    }

    private void ShowNewPoints()
    {
        UpdateStatus();
        if (_hasCompletedPhase)
        {
            SoundEffects.Play(SoundController.Sounds.SeasonPassIconProgressBar);
            VisualEffects.Play("StarShower", SeasonImage.Node.WorldPosition);
        }
        _hasCompletedPhase = false;
    }

    public void OnEvent(CameraEvents.CameraChangeCompleted e)
    {
        var savedSeasons = CurrentGame.Player?.User.SeasonPassEntity;
        if (savedSeasons is not { IsSeasonPassScrollableSeen: false } || !CurrentGame.IsBoardShown)
            return;
        savedSeasons.IsSeasonPassScrollableSeen = true;
        EventBusRaiser.SavePlayerData();
        string name = CurrentGame.Season is { SavedSeasonProgress.IsPaidSuper: true } ? "super_pass_scrollable" : "season_pass_scrollable";
        EventBusRaiser.ReportElementShown(new("scrollable", name));
    }

    protected override void OnCreate()
    {
        ElementType = TaskStripElementType.SeasonPassIcon;
        base.OnCreate();
        UpdateStatus();
    }

    protected override void UpdateEveryFrame()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SeasonImage.Sprite = season.IconSprite;
        if (SeasonPassHandler.Current?.ArePointsFlyingToCompletePhase != true)
            UpdateStatus();
    }

    /// <summary>Opens the track. After the season, opens the home screen, where the remaining rewards are granted.</summary>
    protected override void OnClicked()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundEffects.PlayButtonPress();
        if (season.HasSeasonEnded)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            SeasonPassTrackPopup.OpenTrackPopup(season);
    }

    private void UpdateStatus()
    {
        if (CurrentGame.Season is not { } season)
            return;
        int rewardCount = season.ClaimableRewardCount;
        var state = (rewardCount, season.RemainingMs / 1000, season.HasSeasonEnded);
        if (state == _shownStatus)
            return;
        _shownStatus = state;
        NotificationBadge.ShowCount(rewardCount);
        var isClaimShown = rewardCount > 0 && !season.HasSeasonEnded;
        StatusBackground.Sprite = Sprite.Get(isClaimShown ? "claim-pill" : "timer-pill");
        StatusText.Outline = isClaimShown ? Color.Parse("#1F6A17") : Color.Transparent;
        StatusText.Text = GetStatusText(season, isClaimShown);
    }

    private static string GetStatusText(Season season, bool hasClaimableRewards)
    {
        if (season.HasSeasonEnded)
            return LocalizedTexts.Get("key_finished");
        return hasClaimableRewards ? LocalizedTexts.Get("key_claim_big") : TimeTexts.GetCountdownText(season.RemainingMs);
    }
}
