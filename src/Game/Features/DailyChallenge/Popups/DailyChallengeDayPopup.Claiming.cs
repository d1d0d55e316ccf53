using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

// A claim is paid at the press. Then its show, the row's bounce, the hopping points, the week's prizes, and the golden tasks.
public sealed partial class DailyChallengeDayPopup
{
    private const float MoveSeconds = 0.32f,
        MoveStagger = 0.05f,
        ShowFadeSeconds = 0.3f;

    /// <summary>The rows that were claimed while the popup was open, and stand at the end in that order.</summary>
    private readonly List<DailyChallengeTaskItem> _claimed = [];

    /// <summary>Claimed rows that have yet to go there: none leaves its place while there is more to claim.</summary>
    private readonly List<DailyChallengeTaskItem> _staying = [];

    private bool _isClaiming,
        _hasClaimed;

    private async Task Claim(DailyChallengeTaskItem row)
    {
        if (_isClaiming || Day.TaskClaim(row.Config.TaskID) is not { } claim)
            return;
        (_isClaiming, _hasClaimed) = (true, true);
        try
        {
            await claim.Payment.ShowAndKeep(new() { Ribbon = Day.Concept.ShowRibbon }, Life);
            using (ScreenInput.Hold(this))
            {
                await Async.Delay(ShowFadeSeconds, Life);
                var points = WeekTrack.Collect(row.WeeklyPoints, row.Config.WeeklyPoint);
                await row.ChangeTo(State.Claimed);
                await UpdateProgressBar();
                await points;
            }
            foreach (var (step, prize) in claim.WeekSteps)
            {
                await prize.ShowAndKeep(new() { Ribbon = Day.Concept.ShowRibbon }, Life);
                WeekTrack.Tick(step);
            }

            _rows.ForEach(other => other.ShowWeeklyPoints());
            using (ScreenInput.Hold(this))
            {
                _staying.Add(row);
                // Else another button would lie under her next press.
                if (!_rows.Exists(other => other.Shown == State.ReadyToClaim))
                    await PutLast();
                await OpenExtraTasks();
            }
            ShowBigReward();
        }
        finally
        {
            _isClaiming = false;
        }
    }

    private async Task ClaimBigReward()
    {
        if (_isClaiming || Day.BigRewardClaim() is not { } payment)
            return;
        (_isClaiming, _hasClaimed) = (true, true);
        try
        {
            await payment.ShowAndKeep(new() { Ribbon = Day.Concept.ShowRibbon, Figure = Day.Concept.ShowFigure }, Life);
            ShowBigReward();
            _ = AnimationLoop.Named("PopIn").StartAnim(BigRewardTick);
        }
        finally
        {
            _isClaiming = false;
        }
    }

    private async Task UpdateProgressBar()
    {
        if (DailyProgressBar.GetCurrentInt() == Day.CompletedTaskCount)
            return;
        DailyProgressBar.SetText(Day.CompletedTaskCount, DailyProgressBar.Max);
        await DailyProgressBar.SetFillAmountAsync(Day.CompletedTaskCount);
        foreach (var row in _rows.Where(row => row.Shown == State.Locked))
            row.ShowLockedText();
    }

    /// <summary>The claimed rows shrink away, the others close the gaps, and they come back at the end of the list.</summary>
    private async Task PutLast()
    {
        await Task.WhenAll(_staying.ConvertAll(row => AnimationLoop.Named("PopOut").StartAnim(row.Body).Wait(Life)));
        _claimed.AddRange(_staying);
        Rearrange();
        await Async.Delay(MoveSeconds, Life);
        await Task.WhenAll(_staying.ConvertAll(row => AnimationLoop.Named("PopIn").StartAnim(row.Body).Wait(Life)));
        _staying.Clear();
    }

    private async Task OpenExtraTasks()
    {
        var golden = _rows.FindAll(row => row.Shown == State.Locked);
        if (golden.Count == 0 || !Day.IsExtraTasksOpened)
            return;
        await golden[0].PlayLockedOpenAnimation(Node);
        foreach (var row in golden)
        {
            row.Entity.NoteSeen();
            if (row == golden[0])
                continue;
            row.Show(row.Entity.TaskState);
            row.Body.SetScale(0);
        }
        Rearrange();
        foreach (var row in golden.Skip(1))
            await AnimationLoop.Named("PopIn").StartAnim(row.Body).Wait(Life);
    }

    /// <summary>Each row takes its new place in the list, and glides there from the old one.</summary>
    private void Rearrange()
    {
        var before = _rows.ConvertAll(row => (row, row.Node.Active, row.Node.Position.Y));
        Arrange();
        var moved = before.FindAll(place => place.Active && MathF.Abs(place.Y - place.row.Node.Position.Y) > 1);
        foreach (var (index, (row, _, y)) in moved.Index())
        {
            row.Body.AnchoredPosition = new(0, y - row.Node.Position.Y);
            _ = row.Body.MoveAnchored(Vector2.Zero, MoveSeconds).With(Ease.OutCubic).Delay(index * MoveStagger);
        }
    }
}
