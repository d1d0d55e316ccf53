/*
 * Shows one calendar day as locked, waiting, claimable or claimed, and reports a click on a
 * claimable one through DayClicked. Initialize sets the whole look from the status, and the two
 * methods for claiming go through it again: PlayUnwrapAnimation opens the gift, and ShowAsClaimed
 * then leaves the cell in its final state.
 */
namespace RibbonRoom;

public enum CalendarDayStatus
{
    Locked,
    Waiting,
    Claimable,
    Claimed,
}

/// <summary>A day of the calendar. Its gift stays wrapped until it is claimed.</summary>
public sealed class CalendarDayCell : Component
{
    private const float SecondsBeforeGiftBurst = 0.14f;

    public Label DayText = null!;
    public Node WrappedGift = null!;
    public Node ClaimablePanel = null!;
    public Node ClaimedPanel = null!;
    public Node CheckMarkImage = null!;

    /// <summary>Null for the seventh day, whose gift contains too much to show.</summary>
    public RewardView? RewardView;

    /// <summary>
    /// Kept so that the pulse can be killed when the status changes.
    /// </summary>
    private Tween? _giftPulseAnimation;

    public event Action<CalendarDayCell>? DayClicked;

    public CalendarDayStatus Status { get; private set; }

    public DailyRewardData DayData { get; private set; } = null!;

    public void Initialize(DailyRewardData day, CalendarDayStatus status)
    {
        DayData = day;
        Status = status;
        // Days count on across weeks, but the label restarts: day 8 shows 1, while days 7 and 14
        // leave 0 and show 7.
        int dayOfWeek = day.ID % DailyCalendar.DaysInWeek;
        if (dayOfWeek == 0)
            dayOfWeek = DailyCalendar.DaysInWeek;
        DayText.Text = $"{Localizer.GetText("key_day")} {dayOfWeek}";
        bool isClaimed = status == CalendarDayStatus.Claimed;
        ClaimablePanel.SetActive(status == CalendarDayStatus.Claimable);
        ClaimedPanel.SetActive(isClaimed);
        // A claimed day without a RewardView keeps its wrapped gift, as it has nothing to show
        // instead.
        bool showsClaimedReward = isClaimed && RewardView is not null;
        WrappedGift.SetActive(!showsClaimedReward);
        if (showsClaimedReward)
            RewardView!.ShowReward(day.GetValidRewards().LastOrDefault());

        // Must come before a new pulse starts, or a repeated Initialize would leave two on the
        // same gift.
        StopGiftPulse();
        if (status == CalendarDayStatus.Claimable)
            _giftPulseAnimation = AnimationPreset.GetByName("Pulse").StartAnimation(WrappedGift);
    }

    private void StopGiftPulse()
    {
        // Killing the tween can leave the gift mid-pulse, so its scale and rotation are put back.
        _giftPulseAnimation?.Kill();
        WrappedGift.Scale = Vector2.One;
        WrappedGift.Rotation = 0;
    }

    public void OnClicked()
    {
        // A locked or waiting gift only wobbles, and not while another tween moves it. A claimed
        // one ignores clicks.
        if (Status == CalendarDayStatus.Claimable)
            DayClicked?.Invoke(this);
        else if (Status != CalendarDayStatus.Claimed && !ActiveTweens.IsTargetAnimated(WrappedGift))
            WrappedGift.PunchRotation(12, 0.4f);
    }

    public async Task PlayUnwrapAnimation()
    {
        // The locked status ends the pulse, which would disturb the unwrapping, and keeps a second
        // click from raising DayClicked.
        Initialize(DayData, CalendarDayStatus.Locked);
        // Initialize has just hidden the panel, so it is shown again to be faded out.
        ClaimablePanel.SetActive(true);
        AnimationPreset.HideWithFade(ClaimablePanel);
        // Starts the effect early. Otherwise, its ring would still be visible when the popup with the rewards opens.
        Tween.CallAfter(SecondsBeforeGiftBurst, () => VisualEffects.Play("CollectSparks", WrappedGift.WorldPosition), Node);
        await AnimationPreset.GetByName("CalendarGiftLoop").StartAnimation(WrappedGift).WaitForEnd(DestroyToken);
    }

    public void ShowAsClaimed()
    {
        Initialize(DayData, CalendarDayStatus.Claimed);
        AnimationPreset.GetByName("PopIn").StartAnimation(CheckMarkImage);
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
    }
}
