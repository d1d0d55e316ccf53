using static RibbonRoom.SoundController;

namespace RibbonRoom;

// What has happened since the last look is played before the player's eyes: locks spring open, the bar fills, presents come free.
public sealed partial class SeasonPassUIController
{
    private const float AdmireSeconds = 0.6f,
        LockSeconds = 1,
        RowSeconds = 0.15f,
        FastFill = 0.45f,
        NormalFill = 1.1f,
        LeastFill = 0.4f;

    // Where the show has left the track.
    private Vector2 _shown;
    private float _haste = 1;

    private async Task Play()
    {
        // Whoever claims, scrolls or leaves meanwhile need not see it to its end.
        using var show = ScreenInput.Show(this);
        // Whoever follows the track has no eye for the header, and to draw both would make the track jerk.
        HeaderAnimation.Frozen = true;
        InitScroll();
        await WaitUntilOpeningAnimationFinished();
        if (_isPassNew)
            await OpenLocks();
        if (Record.WaitingPopupPoint > 0)
        {
            await PlayNewPoints();
            if (FirstWaiting is { } row)
                await GlideTo(row.Node);
        }
        else if (_isFirstOpening)
            await GlideOverTrack();
        HeaderAnimation.Frozen = false;
        StartLessons();
    }

    /// <summary>The icon said that there is something to claim, so that is what the player sees.</summary>
    private SeasonPassPhaseItemUI? FirstWaiting => _rows.Find(row => row.HasWaitingPresent);

    /// <summary>A new season is shown from its grandest present up to the first.</summary>
    private void InitScroll()
    {
        Track.Content.Get<Layout>()!.Apply();
        if (_isFirstOpening && Record.WaitingPopupPoint == 0)
            Track.FocusToBottom();
        else if (_isPassNew)
            Track.FocusToTop();
        else
            Track.FocusOnItem((Record.WaitingPopupPoint == 0 ? FirstWaiting?.Node : null) ?? RowInFocus(ReachedPhase));
        _shown = Track.NormalizedPosition;
    }

    /// <summary>Whoever has scrolled meanwhile looks for something else, and the track stays where she has put it.</summary>
    private Task GlideTo(Node row, float speed = 1)
    {
        if (Vector2.Distance(Track.NormalizedPosition, _shown) > 0.001f)
            return Task.CompletedTask;
        _shown = Track.CalculateFocusedScrollPosition(row, isHorizontal: false);
        return Track.FocusOnNormalizePositionAsync(_shown, speed, Ease.InOutQuad);
    }

    /// <summary>The row of the phase in progress; behind the last stands the bank.</summary>
    private Node RowInFocus(int phase) => phase < _rows.Count ? _rows[phase].Node : _bank?.Node ?? _rows[^1].Node;

    private async Task GlideOverTrack()
    {
        await Async.Delay(AdmireSeconds, Life);
        await GlideTo(_rows[0].Node, Look.InitialScrollSpeed);
    }

    private async Task OpenLocks()
    {
        // She is to see them hang first.
        await Async.Delay(LockSeconds, Life);
        SoundRaiser.Raise(Sounds.EndlessLockAnimation);
        IsLocked = false;
        await Task.WhenAll([.. _rows.Select(row => row.Unlock()), _bank?.Unlock() ?? Task.CompletedTask]);
        _rows[0].PaidClaimableController?.Celebrate();
        await Async.Delay(AdmireSeconds, Life);
    }

    private async Task PlayNewPoints()
    {
        int points = Record.Point,
            from = ReachedPhase,
            to = Rules.FindPhaseFromPoints(points);
        // Many phases at once go by faster, so that the player never waits long.
        _haste = MathF.Max(1, (to - from) / 4f);
        // Behind a free track that stands alone there is no bank to fill.
        bool endsWithTrack = !Season.HasPassSide && Rules.IsAllPhasesCompleted(points);
        for (int phase = from; phase < to; phase++)
        {
            int total = Rules.GetPhaseData(phase)!.TotalPoint;
            await Fill(total, FastFill);
            SoundRaiser.Raise(Sounds.SeasonPassMainPopupProgressFull);
            Effects.Play("CounterStars", PhaseNoBackground.Node.WorldPosition);
            if (endsWithTrack && phase == Rules.Phases.Count)
                break;
            ShowPhaseNumber(phase + 1);
            _ = AnimationLoop.Named("Punch").StartAnim(PhaseNoBackground.Node);
            ProgressBar.Initialize(Rules.GetPhaseData(phase + 1)!.TotalPoint, 0);
            ProgressBar.SetText();
        }
        if (!endsWithTrack)
            await Fill(Rules.FindPhasePoints(points), NormalFill);
        if (from < to)
            await ProcessPhaseUpdate(from, to);
        if (Season.IsFull)
            _ = ProgressParent.ScaleTo(0, 0.5f).With(Ease.InBack).OnComplete(() => ProgressParent.SetActive(false));
        Record.WaitingPopupPoint = 0;
        EventBusRaiser.SaveBoard();
    }

    private async Task Fill(int points, float pace)
    {
        int from = ProgressBar.GetCurrentInt();
        if (points <= from)
            return;
        SoundRaiser.Raise(Sounds.SeasonPassMainPopupProgress);
        ProgressBar.Duration = MathF.Max((float)(points - from) / ProgressBar.Max * pace, LeastFill) / _haste;
        await ProgressBar.SetFillAmountAsync(
            points,
            new()
            {
                SliderEase = Ease.Linear,
                UpdateCallback = () =>
                    ProgressBar.SetText((int)MathF.Round(ProgressBar.GetSliderValue() * ProgressBar.Max), ProgressBar.Max),
            }
        );
        ProgressBar.SetText();
    }

    /// <summary>The line between what is reached and what is to come moves down, and leaves presents behind.</summary>
    private async Task ProcessPhaseUpdate(int from, int to)
    {
        SoundRaiser.Raise(Sounds.SeasonPassPhaseOpen);
        if (from < _rows.Count)
            await _rows[from].DisappearPhaseDivider();
        ReachedPhase = to;
        var glide = GlideTo(RowInFocus(to));
        foreach (var row in _rows.Skip(from).Take(to - from))
        {
            row.Refresh();
            row.EnableClaimButtons();
            await Async.Delay(RowSeconds / _haste, Life);
        }
        await glide;
        _bank?.Refresh();
        if (to < _rows.Count)
            await _rows[to].AppearPhaseDivider();
        SoundRaiser.Raise(Sounds.SeasonPassMainPopupPhaseClose);
    }
}
