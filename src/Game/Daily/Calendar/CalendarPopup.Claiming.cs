namespace RibbonRoom;

// A claim runs from the tap through its show to the chests it has earned. The rewards fly when the popup closes.
public sealed partial class CalendarPopup
{
    private const float CloseDelay = 1.5f,
        ChestDelay = 0.3f;

    private bool _isClaiming;
    private bool _isCloseWaiting;

    /// <summary>Closing never leaves a gift or a chest behind: it is claimed first.</summary>
    public override void ClosePopupClick()
    {
        if (_isClaiming)
            return;
        var cell = CalendarRewardCells.Find(day => day.Status == CalendarDayStatus.Claimable);
        if (cell == null && Calendar.GetClaimableChestIndex() < 0)
        {
            Leave();
            return;
        }

        _isCloseWaiting = true;
        Claim(cell).Forget();
    }

    private async Task OpenChests()
    {
        while (Calendar.GetClaimableChestIndex() is >= 0 and var index)
            await CalendarShows.ShowChest(index, Life);
    }

    private void ClaimDay(CalendarRewardCell cell)
    {
        if (!_isClaiming)
            Claim(cell).Forget();
    }

    private void ChestClicked(int index)
    {
        if (!_isClaiming && Calendar.IsChestReached(index) && !Calendar.IsChestCollected(index))
            Claim(null).Forget();
    }

    /// <param name="cell">The day to claim, or none to open only the chests that wait.</param>
    private async Task Claim(CalendarRewardCell? cell)
    {
        _isClaiming = true;
        if (cell != null)
            await OpenGift(cell);
        if (Calendar.GetClaimableChestIndex() >= 0)
        {
            await Async.Delay(ChestDelay, Life);
            int round = Calendar.CycleStart;
            await OpenChests();
            // A chest ends the visit, unless today's gift is still to be had.
            _isCloseWaiting = !Calendar.IsDayClaimable;
            // The next round may have other chests.
            if (Calendar.CycleStart != round)
                LayTrack();
            else
                ShowTrack();
        }
        else if (_isCloseWaiting)
            await Async.Delay(CloseDelay - ProgressBar.Duration, Life);

        _isClaiming = false;
        if (_isCloseWaiting)
            Leave();
    }

    private async Task OpenGift(CalendarRewardCell cell)
    {
        SoundRaiser.RaiseButtonPress();
        if (cell == CalendarRewardCells[^1] && cell.Day.Read().Count > 0)
            await CalendarShows.ShowGiftBox(cell.Day, Life);
        else
        {
            var (payment, report) = Calendar.ClaimDay(cell.Day);
            await cell.Unwrap();
            await CalendarShows.ShowDay(payment, report, Life);
        }

        await Async.NextFrame(Life);
        Offer(-1);
        cell.StartTickAnimation();
        ProgressBar.SetFillAmount(CycleProgress);
        await Async.Delay(ProgressBar.Duration, Life);
        ShowTrack();
        _ = AnimationLoop.Named("Punch").StartAnim(TotalDaysText.Node);
    }

    private void Leave()
    {
        Close();
        GrantedRewards.FlyKept();
    }
}
