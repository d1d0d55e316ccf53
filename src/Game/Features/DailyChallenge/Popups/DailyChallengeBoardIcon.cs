namespace VevazAzovaz.TimedFeatures;

/// <summary>The party's icon above the board: it counts down to midnight, and what there is to claim.</summary>
public sealed class DailyChallengeBoardIcon : FeatureStripIcon
{
    public DailyChallengeLook Look = null!;
    public Picture DailyChallengeImage = null!;
    public CountdownBackgroundController Countdown = null!;

    private int _shownCount;

    private DailyChallengeDayHandler Day => (DailyChallengeDayHandler)Feature!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Day.Concept.Dress(Look);
        DailyChallengeImage.Sprite = Sprite.Get(Day.Concept.Emblem);
        Day.Changed += ShowBadge;
        ShowBadge();
        EventBusRaiser.FirebaseElementShown(new("scrollable", $"daily_challenge_{Day.Concept.CodeName}"));
        Day.SendTaskShownEvent();
        Day.Week?.SendWeeklyShownEvent();
    }

    protected override void OnClicked() => PopupManager.ShowDailyChallengeMain(Day);

    protected override void OnDestroy()
    {
        Day.Changed -= ShowBadge;
        base.OnDestroy();
    }

    protected override void UpdateTick()
    {
        if (Day.RemainingTimeToEnd > 0)
            Countdown.ArrangeCountdown(Day.RemainingTimeToEnd);
        else
            Countdown.ArrangeFinished();
    }

    private void ShowBadge()
    {
        int count = Day.ClaimableCount;
        if (count > _shownCount)
            _ = AnimationLoop.Named("Punch").StartAnim(DailyChallengeImage.Node);
        _shownCount = count;
        NotificationBadge.ShowCount(count);
    }
}
