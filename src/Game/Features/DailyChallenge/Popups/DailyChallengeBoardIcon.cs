/*
 * Shows the day's challenge as an icon with a countdown and a badge, and opens the day's popup on
 * a click. OnCreate sets the look and reports the icon as shown, then UpdateTick refreshes the
 * countdown and the badge.
 */
namespace RibbonRoom;

/// <summary>The party's icon above the board: it counts down to midnight, and what there is to claim.</summary>
public sealed class DailyChallengeBoardIcon : FeatureStripIcon
{
    public DailyChallengeTheme Look = null!;
    public Picture DailyChallengeImage = null!;
    public CountdownBackgroundController Countdown = null!;

    private int _shownCount;

    private DailyChallengeDayHandler Day => (DailyChallengeDayHandler)Feature!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Day.Concept.Dress(Look);
        DailyChallengeImage.Sprite = Sprite.Get(Day.Concept.Emblem);
        ShowBadge();
        EventBusRaiser.ReportElementShown(new("scrollable", Day.Concept.CodeName));
        Day.SendTaskShownEvent();
        Day.Week?.SendWeeklyShownEvent(Day);
    }

    protected override void OnClicked() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Day));

    protected override void UpdateTick()
    {
        Countdown.Show(Day.RemainingTimeToEnd);
        ShowBadge();
    }

    private void ShowBadge()
    {
        int count = Day.ClaimableCount;
        // Only a rising count plays the animation: 1 to 2 does, 2 to 1 does not. The field starts
        // at 0, so rewards already waiting at creation play it too.
        if (count > _shownCount)
            _ = AnimationLoop.Named("Punch").StartAnim(DailyChallengeImage.Node);
        _shownCount = count;
        NotificationBadge.ShowCount(count);
    }
}
