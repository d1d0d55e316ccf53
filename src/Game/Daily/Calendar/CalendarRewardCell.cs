namespace RibbonRoom;

/// <summary>Where a day of the shown week stands.</summary>
public enum CalendarDayStatus
{
    Locked,
    Waiting,
    Claimable,
    Claimed,
}

/// <summary>One day of the calendar. Its gift stays wrapped until it is claimed.</summary>
public sealed class CalendarRewardCell : Component
{
    /// <summary>Then the gift leaps, and bursts.</summary>
    private const float CrouchSeconds = 0.14f;

    public Label DayText = null!;
    public Node GiftImage = null!;
    public Node ClaimableParent = null!;
    public Node ClaimedParent = null!;
    public Node TickImage = null!;

    /// <summary>The seventh day has none: its gift holds too much to show.</summary>
    public BaseRewardImage? CalendarRewardImage;

    private Tween? _beckoning;

    public event Action<CalendarRewardCell>? Clicked;

    public CalendarDayStatus Status { get; private set; }

    public DailyRewardData Day { get; private set; } = null!;

    public void Initialize(DailyRewardData day, CalendarDayStatus status)
    {
        (Day, Status) = (day, status);
        int number = day.ID % DailyCalendarHandler.DaysInWeek;
        DayText.Text = $"{Localizer.Text("key_day")} {(number == 0 ? DailyCalendarHandler.DaysInWeek : number)}";
        bool isClaimed = status == CalendarDayStatus.Claimed;
        ClaimableParent.SetActive(status == CalendarDayStatus.Claimable);
        ClaimedParent.SetActive(isClaimed);
        GiftImage.SetActive(!isClaimed || CalendarRewardImage is null);
        if (isClaimed)
            CalendarRewardImage?.Show(day.Read().LastOrDefault());

        _beckoning?.Kill();
        (GiftImage.Scale, GiftImage.Rotation) = (Vector2.One, 0);
        if (status == CalendarDayStatus.Claimable)
            _beckoning = AnimationLoop.Named("Pulse").StartAnim(GiftImage);
    }

    public void ClaimClicked()
    {
        if (Status == CalendarDayStatus.Claimable)
            Clicked?.Invoke(this);
        else if (Status != CalendarDayStatus.Claimed && !Tweens.IsRunning(GiftImage))
            GiftImage.PunchRotation(12, 0.4f);
    }

    public async Task Unwrap()
    {
        Initialize(Day, CalendarDayStatus.Locked);
        ClaimableParent.SetActive(true);
        AnimationLoop.FadeAway(ClaimableParent);
        // Its ring would still be there when the show has begun.
        Tween.After(CrouchSeconds, () => Effects.Play("CollectSparks", GiftImage.WorldPosition), Node);
        await AnimationLoop.Named("CalendarGiftLoop").StartAnim(GiftImage).Wait(Life);
    }

    public void StartTickAnimation()
    {
        Initialize(Day, CalendarDayStatus.Claimed);
        AnimationLoop.Named("PopIn").StartAnim(TickImage);
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
    }
}
