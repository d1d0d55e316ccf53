namespace Engine;

/// <summary>
/// An animation, which starts in the frame after its creation. Completing a tween jumps to its end and runs all remaining callbacks.
/// Killing it stops it and runs only the OnKill callbacks.
/// </summary>
public abstract partial class Tween
{
    // An endless tween may play for days. Its time is reduced after an hour, because adding the short time of a frame to a very large
    // number would be lost in rounding.
    private const float MaxElapsedSecondsOfEndlessTween = 3600;

    private TaskCompletionSource? _endCompletionSource;
    private bool _hasStarted;
    private int _completedLoopCount;
    private float _elapsedSeconds;
    private readonly long _creationFrameNumber = Time.FrameNumber;

    private protected Tween(Node? owner, object? target)
    {
        Owner = owner;
        Target = target ?? owner;
        if (owner is not null)
            owner.HasTweens = true;
        ActiveTweens.Add(this);
    }

    /// <summary>The duration of one round, without the delay.</summary>
    public float Duration { get; private protected set; }

    public float TotalDuration => LoopCount < 0 ? float.PositiveInfinity : Duration * LoopCount;
    public bool IsKilled { get; private set; }
    public bool IsComplete { get; private set; }
    public bool IsPaused { get; private set; }
    public bool IsRunning => !IsKilled && !IsComplete && !IsPaused;
    public float PlaybackSpeed { get; set; } = 1f;

    /// <summary>The object by which methods such as <see cref="ActiveTweens.KillByTarget"/> find the tween.</summary>
    public object? Target { get; internal set; }

    internal Node? Owner { get; private set; }
    internal float DelaySeconds { get; set; }
    internal int LoopCount { get; set; } = 1;
    internal bool IsYoyo { get; set; }
    internal bool UsesRealTime { get; set; }
    internal bool IsInSequence { get; set; }
    internal Ease Ease { get; set; } = Ease.Linear;
    internal float Overshoot { get; set; } = EaseExtensions.DefaultOvershoot;
    internal Func<float, float>? CustomEase { get; set; }
    internal Action? Updated,
        Completed,
        Killed;

    internal bool WasCreatedThisFrame => _creationFrameNumber == Time.FrameNumber;

    /// <summary>True if the node to which the tween belongs was destroyed.</summary>
    internal virtual bool IsOwnerDestroyed => Owner is { IsDestroyed: true };

    public void Pause() => IsPaused = true;

    public void Play() => IsPaused = false;

    /// <summary>Jumps to the end. An endless tween has no end and continues.</summary>
    public void Complete()
    {
        if (IsKilled || IsComplete || LoopCount < 0)
            return;
        _elapsedSeconds = DelaySeconds + TotalDuration;
        SeekAndFinishIfComplete(TotalDuration);
    }

    public void Kill(bool complete = false)
    {
        if (complete)
            Complete();
        if (IsKilled)
            return;
        IsKilled = true;
        KillSequenceParts();
        Log.RunAndLogErrors(Killed);
        NotifyWaitersOfEnd();
        ReleaseReferences();
    }

    /// <summary>
    /// Waits until the tween is complete or killed. Throws afterwards if <paramref name="cancellationToken"/> is canceled.
    /// </summary>
    public async Task WaitForEnd(CancellationToken cancellationToken)
    {
        App.RestoreSynchronizationContext();
        if (!IsKilled && !IsComplete)
        {
            _endCompletionSource ??= new TaskCompletionSource();
            await _endCompletionSource.Task;
        }
        cancellationToken.ThrowIfCancellationRequested();
    }

    internal void Update()
    {
        if (IsKilled || IsInSequence)
            return;
        if (IsOwnerDestroyed)
            Kill();
        if (!IsRunning)
            return;
        if (WasCreatedThisFrame)
        {
            if (DelaySeconds <= 0)
                ApplyStartValues();
            return;
        }
        var frameSeconds = UsesRealTime ? Time.RealDeltaSeconds : Time.DeltaSeconds;
        _elapsedSeconds += frameSeconds * PlaybackSpeed;
        if (_elapsedSeconds >= DelaySeconds)
            SeekAndFinishIfComplete(_elapsedSeconds - DelaySeconds);
        if (LoopCount < 0 && _elapsedSeconds > MaxElapsedSecondsOfEndlessTween)
            SubtractCompletedLoopsFromTime();
    }

    /// <summary>Advances to a time, which counts from the end of the delay, and completes all rounds before this time.</summary>
    internal void Seek(float time)
    {
        if (IsKilled || IsComplete)
            return;
        if (!_hasStarted)
        {
            _hasStarted = true;
            ReadStartValues();
        }

        const float RoundingTolerance = 1e-5f;
        var isAtEnd = time >= TotalDuration - RoundingTolerance;
        var targetLoop = isAtEnd ? LoopCount - 1 : GetLoopIndexAt(time);
        CompleteLoopsBefore(targetLoop);
        if (IsKilled)
            return;

        var hasInstantLoops = Duration <= 0;
        ApplyLoopProgress(isAtEnd || hasInstantLoops ? 1 : time / Duration - targetLoop);
        Log.RunAndLogErrors(Updated);
        var wasEndedByCallback = IsKilled || IsComplete;
        if (isAtEnd && !wasEndedByCallback)
            MarkComplete();
    }

    private void MarkComplete()
    {
        IsComplete = true;
        Log.RunAndLogErrors(Completed);
        if (IsInSequence)
            NotifyWaitersOfEnd();
    }

    private int GetLoopIndexAt(float time) => Duration > 0 ? (int)(time / Duration) : _completedLoopCount;

    /// <summary>Shows an earlier state without running callbacks, for a sequence that plays backwards.</summary>
    internal void SeekBack(float time)
    {
        if (!_hasStarted || IsKilled || time >= TotalDuration)
            return;
        IsComplete = false;
        var rounds = time > 0 && Duration > 0 ? time / Duration : 0;
        _completedLoopCount = (int)rounds;
        ApplyLoopProgress(rounds - _completedLoopCount);
    }

    internal void Rewind()
    {
        IsComplete = false;
        _completedLoopCount = 0;
        if (_hasStarted && !IsKilled)
            RewindToLoopStart();
    }

    private protected virtual void ReadStartValues() { }

    /// <summary>Called one frame before the tween starts.</summary>
    private protected virtual void ApplyStartValues() { }

    private protected abstract void ApplyProgress(float progress);

    private protected virtual void RewindToLoopStart() => ApplyProgress(0);

    private protected virtual void KillSequenceParts() { }

    /// <summary>Removes all references, so that a finished tween does not keep a whole scene in memory.</summary>
    private protected virtual void ReleaseReferences()
    {
        Owner = null;
        Target = null;
        CustomEase = null;
        Updated = null;
        Completed = null;
        Killed = null;
    }

    private void CompleteLoopsBefore(int targetLoop)
    {
        while (_completedLoopCount < targetLoop && !IsKilled)
        {
            ApplyLoopProgress(1);
            _completedLoopCount++;
            if (!IsYoyo)
                RewindToLoopStart();
        }
    }

    private void SubtractCompletedLoopsFromTime()
    {
        // An even number of rounds is subtracted, because a yoyo tween needs two rounds to return to its start.
        var roundsToSubtract = _completedLoopCount / 2 * 2;
        _completedLoopCount -= roundsToSubtract;
        _elapsedSeconds -= roundsToSubtract * Duration;
    }

    private void SeekAndFinishIfComplete(float time)
    {
        try
        {
            Seek(time);
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            Kill();
        }
        if (IsComplete)
            Kill();
    }

    private void ApplyLoopProgress(float progress)
    {
        if (IsYoyo && _completedLoopCount % 2 == 1)
            progress = 1 - progress;
        ApplyProgress(CustomEase?.Invoke(progress) ?? Ease.Evaluate(progress, Overshoot));
    }

    private void NotifyWaitersOfEnd()
    {
        var awaited = _endCompletionSource;
        _endCompletionSource = null;
        awaited?.TrySetResult();
    }
}
