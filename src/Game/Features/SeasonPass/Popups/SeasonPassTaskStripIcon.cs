/*
 * Keeps the season's icon on the task strip up to date and reacts to season points that fly to it.
 * A completed task records whether the flying points will complete a phase, and the arrival events
 * then play the effects and reveal the new state. Every frame the badge and countdown are
 * refreshed too, except while such points are in the air, so that a new reward is not revealed
 * early. The first screen change that shows the board also marks the icon as seen and reports it
 * once.
 */
namespace RibbonRoom;

/// <summary>The season's icon on the task strip. The points of completed tasks fly to it.</summary>
public sealed class SeasonPassTaskStripIcon
    : FeatureTaskStripIcon,
        IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>,
        IEventReceiver<CustomerTaskEvents.SeasonPassPointsArrived>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    public Picture SeasonImage = null!;
    public Picture ClaimOrCountdownBackground = null!;
    public Label ClaimOrCountdownText = null!;

    /// <summary>
    /// Stays true until the last points icon arrives, so several tasks completed in quick
    /// succession share one phase effect.
    /// </summary>
    private bool _haveNewPointsCompletedPhase;
    /// <summary>
    /// What the badge and pill show now. It is null before the first update, so that update always
    /// draws.
    /// </summary>
    private (int Count, long Seconds, bool IsOver)? _shownBadgeAndCountdown;

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e) =>
        _haveNewPointsCompletedPhase |= SeasonPassHandler.Current?.WillFlyingPointsCompletePhase == true;

    /// <summary>Plays the hit effects when the first season points arrive, and shows the new points after the last ones.</summary>
    public void OnEvent(CustomerTaskEvents.SeasonPassPointsArrived e)
    {
        if (e.IsFirstPointsIcon)
            PlayPointsArrivedEffects();
        if (e.IsLastPointsIcon)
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
        // Called directly, without the check made every frame, so the new reward count appears
        // together with the last points.
        UpdateBadgeAndCountdown();
        if (_haveNewPointsCompletedPhase)
        {
            SoundEffects.Play(SoundController.Sounds.SeasonPassIconProgressBar);
            VisualEffects.Play("StarShower", SeasonImage.Node.WorldPosition);
        }
        _haveNewPointsCompletedPhase = false;
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        var savedSeasons = CurrentGame.Player!.User.SeasonPassEntity;
        // The pattern also rejects a missing entity. The seen flag is set only past this check, so
        // a change to a screen other than the board does not use up the single report.
        if (savedSeasons is not { IsSeasonPassScrollableSeen: false } || !CurrentGame.IsBoardShown)
            return;
        savedSeasons.IsSeasonPassScrollableSeen = true;
        EventRaiser.RequestPlayerDataSave();
        string name = CurrentGame.Season is { SavedSeasonProgress.IsPaidSuper: true } ? "super_pass_scrollable" : "season_pass_scrollable";
        EventRaiser.ReportScreenElementShown(new("scrollable", name));
    }

    protected override void OnCreate()
    {
        EntryType = TaskStripEntryType.SeasonPassIcon;
        base.OnCreate();
        UpdateBadgeAndCountdown();
    }

    protected override void UpdateEveryFrame()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SeasonImage.Sprite = season.IconSprite;
        // A missing handler counts as "no phase pending", so the countdown goes on without one.
        if (SeasonPassHandler.Current?.WillFlyingPointsCompletePhase != true)
            UpdateBadgeAndCountdown();
    }

    /// <summary>Opens the track. After the season, opens the home screen, where the remaining rewards are granted.</summary>
    protected override void OnClicked()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        if (season.HasSeasonEnded)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            SeasonPassTrackPopup.OpenTrackPopup(season);
    }

    private void UpdateBadgeAndCountdown()
    {
        if (CurrentGame.Season is not { } season)
            return;
        int rewardCount = season.ClaimableRewardCount;
        // Dividing by 1000 drops the milliseconds, so the texts and sprites change at most once a
        // second unless the reward count or the end of the season changes.
        var state = (rewardCount, season.RemainingMs / 1000, season.HasSeasonEnded);
        if (state == _shownBadgeAndCountdown)
            return;
        _shownBadgeAndCountdown = state;
        NotificationBadge.ShowCount(rewardCount);
        // The end of the season wins over open rewards: with 2 rewards left after the end, the
        // badge still shows 2, but the pill uses the timer look and the "finished" text.
        var isClaimShown = rewardCount > 0 && !season.HasSeasonEnded;
        ClaimOrCountdownBackground.Sprite = Sprite.Get(isClaimShown ? "claim-pill" : "timer-pill");
        ClaimOrCountdownText.Outline = isClaimShown ? Color.Parse("#1F6A17") : Color.Transparent;
        ClaimOrCountdownText.Text = GetClaimOrCountdownText(season, isClaimShown);
    }

    private static string GetClaimOrCountdownText(Season season, bool hasClaimableRewards)
    {
        if (season.HasSeasonEnded)
            return LocalizedTexts.Get("key_finished");
        return hasClaimableRewards ? LocalizedTexts.Get("key_claim_big") : TimeFormatter.GetCountdownText(season.RemainingMs);
    }
}
