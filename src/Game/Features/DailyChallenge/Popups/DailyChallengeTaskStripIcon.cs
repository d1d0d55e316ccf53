/*
 * Shows the running challenge day on the task strip and opens its popup on a click. Creation
 * dresses the icon and reports it as shown; after that each frame reads the countdown and the
 * badge anew from the day's handler, so nothing has to tell the icon of a change.
 */
namespace RibbonRoom;

/// <summary>The icon of the day's challenge, with a countdown and the number of rewards to claim.</summary>
public sealed class DailyChallengeTaskStripIcon : FeatureTaskStripIcon
{
    public DailyChallengeThemedViewParts Theme = null!;
    public Picture EmblemPicture = null!;
    public FeatureCountdownView Countdown = null!;

    private int _shownClaimableRewardCount;

    private DailyChallengeDayHandler Day => (DailyChallengeDayHandler)Feature!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Day.Content.ApplyTheme(Theme);
        EmblemPicture.Sprite = Sprite.Get(Day.Content.Emblem);
        UpdateClaimableRewardBadge();
        EventRaiser.ReportScreenElementShown(new("scrollable", Day.Content.CodeName));
        Day.ReportTasksShown();
        Day.WeekHandler?.ReportWeekRewardsShown(Day);
    }

    protected override void OnClicked() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Day));

    protected override void UpdateEveryFrame()
    {
        Countdown.ShowCountdownOrFinishedText(Day.MsUntilEnd);
        UpdateClaimableRewardBadge();
    }

    private void UpdateClaimableRewardBadge()
    {
        int count = Day.ClaimableRewardCount;
        // The emblem punches only when the count has risen: 1 to 2 punches, 2 to 1 just lowers the
        // badge. The field starts at 0, so rewards already waiting at creation punch too.
        if (count > _shownClaimableRewardCount)
            _ = AnimationPreset.GetByName("Punch").StartAnimation(EmblemPicture.Node);
        _shownClaimableRewardCount = count;
        NotificationBadge.ShowCount(count);
    }
}
