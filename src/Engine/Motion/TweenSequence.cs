namespace Engine;

/// <summary>Tweens, pauses and callbacks on one timeline. Set the delay and loops of a tween before adding it.</summary>
public sealed class TweenSequence : Tween
{
    private readonly List<(float Start, Tween Tween)> _partsSortedByStartTime = [];
    private float _lastAppendedPartStartSeconds,
        _currentSeconds;

    internal TweenSequence(Node? owner)
        : base(owner, target: null) { }

    // True if the sequence's own node was destroyed. An endless sequence also ends when the nodes of all its tweens were destroyed. Other
    // sequences continue without them, because their callbacks may be needed.
    internal override bool IsOwnerDestroyed
    {
        get
        {
            if (base.IsOwnerDestroyed)
                return true;
            if (LoopCount >= 0)
                return false;
            var hasDestroyedNode = _partsSortedByStartTime.Exists(static part => part.Tween.IsOwnerDestroyed);
            return hasDestroyedNode && !_partsSortedByStartTime.Exists(static part => part.Tween.Owner is { IsDestroyed: false });
        }
    }

    public TweenSequence Append(Tween? tween)
    {
        _lastAppendedPartStartSeconds = Duration;
        return Insert(_lastAppendedPartStartSeconds, tween);
    }

    /// <summary>Starts the tween at the same time as the tween that was appended last.</summary>
    public TweenSequence AppendInParallel(Tween? tween) => Insert(_lastAppendedPartStartSeconds, tween);

    public TweenSequence Insert(float startSeconds, Tween? tween)
    {
        if (tween is null || tween.IsKilled)
            return this;
        tween.IsInSequence = true;
        var isEndless = tween.LoopCount < 0;
        if (isEndless)
            tween.LoopCount = 1;
        var start = startSeconds + tween.DelaySeconds;
        var lastEarlierPart = _partsSortedByStartTime.FindLastIndex(part => part.Start <= start);
        _partsSortedByStartTime.Insert(lastEarlierPart + 1, (start, tween));
        Duration = MathF.Max(Duration, start + tween.TotalDuration);
        return this;
    }

    public TweenSequence AppendInterval(float seconds)
    {
        _lastAppendedPartStartSeconds = Duration;
        Duration += seconds;
        return this;
    }

    /// <summary>Adds a pause at the beginning. Unlike a delay, it is repeated in each loop.</summary>
    public TweenSequence PrependInterval(float seconds)
    {
        for (var i = 0; i < _partsSortedByStartTime.Count; i++)
            _partsSortedByStartTime[i] = (_partsSortedByStartTime[i].Start + seconds, _partsSortedByStartTime[i].Tween);
        Duration += seconds;
        _lastAppendedPartStartSeconds += seconds;
        return this;
    }

    public TweenSequence AppendCallback(Action callback) => Append(CallAfter(0, callback));

    public TweenSequence InsertCallback(float atSeconds, Action callback) => Insert(atSeconds, CallAfter(0, callback));

    /// <summary>
    /// Applies the start values one frame before the sequence starts, so that a node that fades in is not visible before.
    /// </summary>
    private protected override void ApplyStartValues()
    {
        foreach (var (start, tween) in _partsSortedByStartTime)
            if (start <= 0 && tween is { TotalDuration: <= 0, Completed: null, Updated: null })
                tween.Seek(0);
    }

    private protected override void ApplyProgress(float progress)
    {
        var time = progress * Duration;
        var previousTime = _currentSeconds;
        _currentSeconds = time;
        if (time < previousTime)
            SeekPartsBack(previousTime, time);
        else
            SeekParts(time, toEndOfParts: progress >= 1);
    }

    private void SeekPartsBack(float previousTime, float time)
    {
        for (var i = _partsSortedByStartTime.Count - 1; i >= 0; i--)
            if (_partsSortedByStartTime[i].Start <= previousTime)
                _partsSortedByStartTime[i].Tween.SeekBack(time - _partsSortedByStartTime[i].Start);
    }

    private void SeekParts(float time, bool toEndOfParts)
    {
        for (var i = 0; i < _partsSortedByStartTime.Count; i++)
        {
            var (start, tween) = _partsSortedByStartTime[i];
            var isDue = start <= time + 1e-5f;
            if (!isDue || IsKilled)
                return;
            tween.Seek(toEndOfParts ? tween.TotalDuration : MathF.Max(0, time - start));
        }
    }

    private protected override void RewindToLoopStart()
    {
        _currentSeconds = 0;
        for (var i = _partsSortedByStartTime.Count - 1; i >= 0; i--)
            _partsSortedByStartTime[i].Tween.Rewind();
    }

    private protected override void KillSequenceParts()
    {
        foreach (var (_, tween) in _partsSortedByStartTime)
            tween.Kill();
    }
}
