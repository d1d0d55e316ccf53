/*
 * Plays what follows a claim, one step after another. Day grants the reward and changes the saved
 * state first, and the rows, bars and rewards on screen then catch up through awaited animations.
 * Task rewards and the big reward share one flag, which ignores a second claim while the first is
 * still being shown. A task claim ends by refreshing the big reward, because that claim may have
 * made it claimable.
 */
using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

// Rewards are granted as soon as the player claims them. After that, the popup shows the rewards, the claimed row, the flying points, the
// rewards of the week, and the extra tasks.
public sealed partial class DailyChallengeDayPopup
{
    private const float TaskRowMoveSeconds = 0.32f,
        SecondsBetweenTaskRowMoves = 0.05f,
        RewardsFadeOutSeconds = 0.3f;

    /// <summary>The rows that were claimed while the popup was open, in the order of the list.</summary>
    private readonly List<DailyChallengeTaskRow> _claimedRowsInListOrder = [];

    /// <summary>Claimed rows that stay in place while the player can claim more.</summary>
    private readonly List<DailyChallengeTaskRow> _rowsToMoveToEnd = [];

    private bool _isClaimingReward,
        _hasClaimedReward;

    private async Task ClaimTaskReward(DailyChallengeTaskRow row)
    {
        if (_isClaimingReward)
            return;
        var claim = Day.ClaimTaskReward(row.Config.TaskID);
        // Returns before the flag is set, so a claim that yields nothing does not block the next
        // tap.
        if (claim == null)
            return;
        _isClaimingReward = true;
        _hasClaimedReward = true;
        // The flag is cleared even if an awaited step throws, for example when DestroyToken
        // cancels it. Otherwise, all later claims would be ignored.
        try
        {
            await ShowClaimedTaskRewards(row, claim);
        }
        finally
        {
            _isClaimingReward = false;
        }
    }

    private async Task ShowClaimedTaskRewards(DailyChallengeTaskRow row, ClaimedDailyChallengeRewards claimResult)
    {
        await claimResult.TaskRewards.ShowAndQueueForFlight(new() { RibbonColor = Day.Content.ShowRibbon }, DestroyToken);
        // Input is blocked only during the popup's own animations. The block ends before the
        // rewards of the week are shown, and a new one starts after them.
        using (InputBlocker.Block(this))
            await AnimateTaskRowAndFlyPoints(row);
        await ShowWeekRewards(claimResult.WeekRewards);
        _taskRows.ForEach(other => other.UpdateWeeklyPointsBadge());

        using (InputBlocker.Block(this))
        {
            // Rows collect here over several claims. With three claimable tasks, the first two
            // claims only add their rows, and the third moves all three.
            _rowsToMoveToEnd.Add(row);
            // Claimed rows move only when nothing is left to claim. Otherwise, the player's next tap could hit the wrong button.
            var hasMoreToClaim = _taskRows.Exists(other => other.ShownTaskState == State.ReadyToClaim);
            if (!hasMoreToClaim)
                await MoveRowsWithClaimedRewardToEnd();
            await ShowUnlockedExtraTasks();
        }
        UpdateBigReward();
    }

    private async Task AnimateTaskRowAndFlyPoints(DailyChallengeTaskRow row)
    {
        await Async.Delay(RewardsFadeOutSeconds, DestroyToken);
        // Not awaited yet, so the points fly while the row and the daily bar change. The await at
        // the end keeps the week's rewards from appearing before the points have landed.
        var pointsFlight = WeekRewardsBar.FlyPointsToBar(row.WeeklyPointsBadge, row.Config.WeeklyPoint);
        await row.AnimateToTaskState(State.Claimed);
        await AnimateDailyProgressBar();
        await pointsFlight;
    }

    private async Task ShowWeekRewards(List<DailyChallengeWeekReward> weekRewards)
    {
        foreach (var (step, reward) in weekRewards)
        {
            await reward.ShowAndQueueForFlight(new() { RibbonColor = Day.Content.ShowRibbon }, DestroyToken);
            // Marked only after the reward was shown, so the bar advances reward by reward. The
            // step counts from 1.
            WeekRewardsBar.MarkRewardClaimed(step);
        }
    }

    private async Task ClaimBigReward()
    {
        if (_isClaimingReward)
            return;
        var bigReward = Day.ClaimBigReward();
        if (bigReward == null)
            return;
        _isClaimingReward = true;
        _hasClaimedReward = true;
        try
        {
            await bigReward.ShowAndQueueForFlight(
                new() { RibbonColor = Day.Content.ShowRibbon, ChestArtName = Day.Content.ShowFigure },
                DestroyToken
            );
            UpdateBigReward();
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(BigRewardCheckMark);
        }
        finally
        {
            _isClaimingReward = false;
        }
    }

    private async Task AnimateDailyProgressBar()
    {
        // The count stays the same when an extra task was claimed, so there is nothing to animate.
        if (DailyProgressBar.GetCurrentValue() == Day.ClaimedOrdinaryTaskRewardCount)
            return;
        DailyProgressBar.UpdateProgressText(Day.ClaimedOrdinaryTaskRewardCount, DailyProgressBar.MaxValue);
        await DailyProgressBar.AnimateToValueAndWait(Day.ClaimedOrdinaryTaskRewardCount);
        foreach (var row in _taskRows.Where(row => row.ShownTaskState == State.Locked))
            row.UpdateUnlockConditionText();
    }

    private async Task MoveRowsWithClaimedRewardToEnd()
    {
        // ConvertAll starts all animations before the wait begins, so the rows disappear together.
        await Task.WhenAll(
            _rowsToMoveToEnd.ConvertAll(row =>
                AnimationPreset.GetByName("PopOut").StartAnimation(row.AnimatedRowContent).WaitForEnd(DestroyToken)
            )
        );
        _claimedRowsInListOrder.AddRange(_rowsToMoveToEnd);
        // The rows change places while they are popped out, and the remaining rows slide into the
        // gaps.
        AnimateRowSortingAndUpdateVisibility();
        await Async.Delay(TaskRowMoveSeconds, DestroyToken);
        await Task.WhenAll(
            _rowsToMoveToEnd.ConvertAll(row =>
                AnimationPreset.GetByName("PopIn").StartAnimation(row.AnimatedRowContent).WaitForEnd(DestroyToken)
            )
        );
        // Without this, the next claim would animate these rows again and add them to the claimed
        // rows twice.
        _rowsToMoveToEnd.Clear();
    }

    private async Task ShowUnlockedExtraTasks()
    {
        // The shown state lags behind the saved one: rows still look locked here although the
        // claim may already have unlocked their tasks.
        var lockedRows = _taskRows.FindAll(row => row.ShownTaskState == State.Locked);
        if (lockedRows.Count == 0 || !Day.AreExtraTasksUnlocked)
            return;
        // The lock of the first row opens, and the other rows appear below it.
        var rowShownForAllLockedTasks = lockedRows[0];
        var hiddenRows = lockedRows[1..];
        await rowShownForAllLockedTasks.PlayUnlockAnimation(Node);
        rowShownForAllLockedTasks.Entity.MarkProgressSeen();
        foreach (var row in hiddenRows)
        {
            row.Entity.MarkProgressSeen();
            row.ShowTaskState(row.Entity.TaskState);
            // Keeps the row invisible when the sorting makes room for it, until its own animation
            // below. These rows appear one by one.
            row.AnimatedRowContent.SetScale(0);
        }
        AnimateRowSortingAndUpdateVisibility();
        foreach (var row in hiddenRows)
            await AnimationPreset.GetByName("PopIn").StartAnimation(row.AnimatedRowContent).WaitForEnd(DestroyToken);
    }

    private void AnimateRowSortingAndUpdateVisibility()
    {
        // Heights are read before the sorting changes them. Rows that only now become visible have
        // no old place and are left out.
        var visibleRows = _taskRows.FindAll(row => row.Node.Active);
        var oldHeights = visibleRows.ConvertAll(row => row.Node.Position.Y);
        SortTaskRowsAndUpdateVisibility();
        var movedRowCount = 0;
        foreach (var (row, oldHeight) in visibleRows.Zip(oldHeights))
        {
            var offsetToOldHeight = oldHeight - row.Node.Position.Y;
            var hasMoved = MathF.Abs(offsetToOldHeight) > 1;
            if (!hasMoved)
                continue;
            // Only rows that move take a turn: the first starts at once, the second after 0.05
            // seconds, the third after 0.1.
            MoveRowFromOldPosition(row, offsetToOldHeight, delaySeconds: movedRowCount * SecondsBetweenTaskRowMoves);
            movedRowCount++;
        }
    }

    private static void MoveRowFromOldPosition(DailyChallengeTaskRow row, float offsetToOldY, float delaySeconds)
    {
        // The row itself is already in its new place. Only its content is shifted back, then
        // slides to zero: from height 300 to 100, it starts with an offset of 200.
        row.AnimatedRowContent.AnchoredPosition = new(0, offsetToOldY);
        _ = row.AnimatedRowContent.MoveToAnchoredPosition(Vector2.Zero, TaskRowMoveSeconds).SetEase(Ease.OutCubic).SetDelay(delaySeconds);
    }
}
