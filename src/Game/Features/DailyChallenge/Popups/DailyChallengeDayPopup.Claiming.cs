using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

// A claim is paid at the press. Then its show, the row's bounce, the hopping points, the week's prizes, and the golden tasks.
public sealed partial class DailyChallengeDayPopup
{
    private const float RowMoveSeconds = 0.32f,
        RowMoveDelaySeconds = 0.05f,
        RewardsFadeSeconds = 0.3f;

    /// <summary>The rows that were claimed while the popup was open, and stand at the end in that order.</summary>
    private readonly List<DailyChallengeTaskRow> _claimedRows = [];

    /// <summary>Claimed rows that have yet to go there: none leaves its place while there is more to claim.</summary>
    private readonly List<DailyChallengeTaskRow> _rowsToMoveLast = [];

    private bool _isClaiming,
        _hasClaimed;

    private async Task ClaimTask(DailyChallengeTaskRow row)
    {
        if (_isClaiming || Day.ClaimTask(row.Config.TaskID) is not { } claim)
            return;
        (_isClaiming, _hasClaimed) = (true, true);
        try
        {
            await claim.TaskRewards.ShowAndQueueForFlight(new() { RibbonColor = Day.Concept.ShowRibbon }, DestroyToken);
            using (ScreenInput.Block(this))
            {
                await Async.Delay(RewardsFadeSeconds, DestroyToken);
                var points = WeekTrack.FlyPointsToBar(row.WeeklyPointsBadge, row.Config.WeeklyPoint);
                await row.AnimateToState(State.Claimed);
                await UpdateProgressBar();
                await points;
            }
            foreach (var (step, prize) in claim.WeekRewards)
            {
                await prize.ShowAndQueueForFlight(new() { RibbonColor = Day.Concept.ShowRibbon }, DestroyToken);
                WeekTrack.MarkStepClaimed(step);
            }

            _taskRows.ForEach(other => other.UpdateWeeklyPoints());
            using (ScreenInput.Block(this))
            {
                _rowsToMoveLast.Add(row);
                // Else another button would lie under her next press.
                if (!_taskRows.Exists(other => other.ShownState == State.ReadyToClaim))
                    await MoveClaimedRowsLast();
                await UnlockExtraTasks();
            }
            UpdateBigReward();
        }
        finally
        {
            _isClaiming = false;
        }
    }

    private async Task ClaimBigReward()
    {
        if (_isClaiming || Day.ClaimBigReward() is not { } payment)
            return;
        (_isClaiming, _hasClaimed) = (true, true);
        try
        {
            await payment.ShowAndQueueForFlight(
                new() { RibbonColor = Day.Concept.ShowRibbon, ChestFigureName = Day.Concept.ShowFigure },
                DestroyToken
            );
            UpdateBigReward();
            _ = AnimationLoop.Named("PopIn").StartAnimation(BigRewardCheckMark);
        }
        finally
        {
            _isClaiming = false;
        }
    }

    private async Task UpdateProgressBar()
    {
        if (DailyProgressBar.GetCurrentValue() == Day.CompletedTaskCount)
            return;
        DailyProgressBar.SetText(Day.CompletedTaskCount, DailyProgressBar.Max);
        await DailyProgressBar.AnimateToValueAndWait(Day.CompletedTaskCount);
        foreach (var row in _taskRows.Where(row => row.ShownState == State.Locked))
            row.UpdateLockedText();
    }

    /// <summary>The claimed rows shrink away, the others close the gaps, and they come back at the end of the list.</summary>
    private async Task MoveClaimedRowsLast()
    {
        await Task.WhenAll(
            _rowsToMoveLast.ConvertAll(row => AnimationLoop.Named("PopOut").StartAnimation(row.RowBody).WaitForEnd(DestroyToken))
        );
        _claimedRows.AddRange(_rowsToMoveLast);
        AnimateRowSorting();
        await Async.Delay(RowMoveSeconds, DestroyToken);
        await Task.WhenAll(
            _rowsToMoveLast.ConvertAll(row => AnimationLoop.Named("PopIn").StartAnimation(row.RowBody).WaitForEnd(DestroyToken))
        );
        _rowsToMoveLast.Clear();
    }

    private async Task UnlockExtraTasks()
    {
        var golden = _taskRows.FindAll(row => row.ShownState == State.Locked);
        if (golden.Count == 0 || !Day.AreExtraTasksUnlocked)
            return;
        await golden[0].PlayUnlockAnimation(Node);
        foreach (var row in golden)
        {
            row.Entity.MarkProgressSeen();
            if (row == golden[0])
                continue;
            row.ShowState(row.Entity.TaskState);
            row.RowBody.SetScale(0);
        }
        AnimateRowSorting();
        foreach (var row in golden.Skip(1))
            await AnimationLoop.Named("PopIn").StartAnimation(row.RowBody).WaitForEnd(DestroyToken);
    }

    /// <summary>Each row takes its new place in the list, and glides there from the old one.</summary>
    private void AnimateRowSorting()
    {
        var before = _taskRows.ConvertAll(row => (row, row.Node.Active, row.Node.Position.Y));
        SortRows();
        var moved = before.FindAll(place => place.Active && MathF.Abs(place.Y - place.row.Node.Position.Y) > 1);
        foreach (var (index, (row, _, y)) in moved.Index())
        {
            row.RowBody.AnchoredPosition = new(0, y - row.Node.Position.Y);
            _ = row.RowBody.MoveAnchored(Vector2.Zero, RowMoveSeconds).SetEase(Ease.OutCubic).SetDelay(index * RowMoveDelaySeconds);
        }
    }
}
