namespace RibbonRoom;

/// <summary>The icon of the day's challenge, with a countdown and the number of rewards to claim.</summary>
public sealed class DailyChallengeTaskStripIcon : FeatureTaskStripIcon
{
    public DailyChallengeThemedParts Theme = null!;
    public Picture EmblemPicture = null!;
    public FeatureCountdownView Countdown = null!;

    private int _shownClaimableCount;

    private DailyChallengeDayHandler Day => (DailyChallengeDayHandler)Feature!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Day.Concept.ApplyTheme(Theme);
        EmblemPicture.Sprite = Sprite.Get(Day.Concept.Emblem);
        UpdateBadge();
        EventBusRaiser.ReportElementShown(new("scrollable", Day.Concept.CodeName));
        Day.ReportTasksShown();
        Day.WeekHandler?.ReportWeekShown(Day);
    }

    protected override void OnClicked() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Day));

    protected override void UpdateEveryFrame()
    {
        Countdown.ShowCountdownOrFinished(Day.RemainingMs);
        UpdateBadge();
    }

    private void UpdateBadge()
    {
        int count = Day.ClaimableRewardCount;
        if (count > _shownClaimableCount)
            _ = AnimationPreset.GetByName("Punch").StartAnimation(EmblemPicture.Node);
        _shownClaimableCount = count;
        NotificationBadge.ShowCount(count);
    }
}
