/*
 * Runs the claim sequence of the popup, whether it starts from a day, a chest or the close button.
 * All three lead to ClaimDayGiftAndChests, which claims the day first, because that check-in may
 * be what makes a chest reachable. _isClaimingReward keeps a second sequence from starting, and
 * _shouldCloseAfterClaim decides whether the popup closes at the end.
 */
namespace RibbonRoom;

// Claims a day's gift, and then the chests that this day unlocks.
public sealed partial class CalendarPopup
{
    private const float CloseDelayAfterClaimSeconds = 1.5f,
        ChestOpeningDelaySeconds = 0.3f;

    /// <summary>
    /// Also pauses UpdateEveryFrame, so the cells aren't rebuilt in the middle of an animation.
    /// </summary>
    private bool _isClaimingReward;
    private bool _shouldCloseAfterClaim;

    /// <summary>Claims the remaining gift and chests before the popup closes.</summary>
    public override void OnCloseClicked()
    {
        if (_isClaimingReward)
            return;
        var cell = DayCells.Find(day => day.Status == CalendarDayStatus.Claimable);
        if (cell == null && Calendar.GetClaimableChestIndex() < 0)
        {
            CloseAndFlyRewards();
            return;
        }

        // Set before the claim starts, as ClaimDayGiftAndChests reads it once the gift has been
        // shown. The cell may be null here if only a chest is left.
        _shouldCloseAfterClaim = true;
        RunOrClose(ClaimDayGiftAndChests(cell));
    }

    private async Task OpenClaimableChests()
    {
        var chestIndex = Calendar.GetClaimableChestIndex();
        while (chestIndex >= 0)
        {
            await CalendarRewardPopupOpener.ShowChestUntilClaimed(chestIndex, DestroyToken);
            // Asked again after each chest, since claiming changes which one is next, until the
            // result is negative.
            chestIndex = Calendar.GetClaimableChestIndex();
        }
    }

    private void OnDayClicked(CalendarDayCell cell)
    {
        if (!_isClaimingReward)
            RunOrClose(ClaimDayGiftAndChests(cell));
    }

    /// <summary>
    /// A tap on one reached chest opens all that are claimable, not only the tapped one.
    /// </summary>
    private void OnChestClicked(int chestIndex)
    {
        if (!_isClaimingReward && Calendar.IsChestReached(chestIndex) && !Calendar.IsChestClaimed(chestIndex))
            RunOrClose(ClaimDayGiftAndChests(null));
    }

    /// <param name="dayCell">The day to claim, or null to open only the chests that the player has reached.</param>
    private async Task ClaimDayGiftAndChests(CalendarDayCell? dayCell)
    {
        _isClaimingReward = true;
        try
        {
            if (dayCell != null)
                await OpenDayGiftAndFillProgressBar(dayCell);
            if (Calendar.GetClaimableChestIndex() >= 0)
                await ClaimChests();
            else if (_shouldCloseAfterClaim)
            {
                // The bar has already been awaited, so its duration is subtracted: with a fill of
                // 0.5 seconds, 1 second remains of the 1.5.
                var secondsSpentFillingProgressBar = ProgressBar.Duration;
                await Async.Delay(CloseDelayAfterClaimSeconds - secondsSpentFillingProgressBar, DestroyToken);
            }
        }
        finally
        {
            // Reset even if a wait is cancelled or fails. Otherwise the popup would ignore further
            // taps, including the one on close.
            _isClaimingReward = false;
        }
        if (_shouldCloseAfterClaim)
            CloseAndFlyRewards();
    }

    private async Task ClaimChests()
    {
        await Async.Delay(ChestOpeningDelaySeconds, DestroyToken);
        int round = Calendar.CheckInsInEarlierChestRounds;
        await OpenClaimableChests();
        // The popup closes after a chest, unless today's gift can still be claimed.
        _shouldCloseAfterClaim = !Calendar.IsTodaysGiftClaimable;
        // Claiming the last chest starts a new round, which may contain other chests.
        if (Calendar.CheckInsInEarlierChestRounds != round)
            CreateChestRow();
        else
            UpdateChestRow();
    }

    private async Task OpenDayGiftAndFillProgressBar(CalendarDayCell dayCell)
    {
        SoundEffects.PlaySoundOfButtonPress();
        // The last cell's gift is claimed by a tap on the box. Without valid rewards there, the
        // day takes the ordinary path below, which claims before the animation.
        var isGiftBoxOfWeek = dayCell == DayCells[^1] && dayCell.DayData.GetValidRewards().Count > 0;
        if (isGiftBoxOfWeek)
            await CalendarRewardPopupOpener.ShowGiftBoxUntilClaimed(dayCell.DayData, DestroyToken);
        else
        {
            var (rewards, report) = Calendar.ClaimDayReward(dayCell.DayData);
            await dayCell.PlayUnwrapAnimation();
            await CalendarRewardPopupOpener.ShowDayRewards(rewards, report, DestroyToken);
        }

        await Async.WaitForNextFrame(DestroyToken);
        // UpdateEveryFrame is paused during a claim, so the hint is swapped for the countdown
        // here.
        ShowClaimableDay(NoClaimableDayIndex);
        dayCell.ShowAsClaimed();
        ProgressBar.AnimateToValue(CheckInsInCurrentChestRound);
        await Async.Delay(ProgressBar.Duration, DestroyToken);
        // Waits for the bar, so that a chest is marked as reached only when the fill arrives.
        UpdateChestRow();
        _ = AnimationPreset.GetByName("Punch").StartAnimation(ClaimedDayCountText.Node);
    }

    private void CloseAndFlyRewards()
    {
        Close();
        GrantedRewards.FlyQueuedRewards();
    }
}
