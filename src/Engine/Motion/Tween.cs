namespace Engine;

/// <summary>
/// A change over time. It plays from the next frame. Killing is not completing: completing runs all outstanding notices,
/// killing only the kill notice.
/// </summary>
public abstract partial class Tween
{
    // An endless one may play for days. Counted from its beginning, a frame would in the end be too short to count.
    private const float LongestCount = 3600;

    private TaskCompletionSource? _awaited;
    private bool _begun;
    private int _cycle;
    private float _elapsed;
    private long _madeInFrame = Time.Frame;

    private protected Tween(Node? owner, object? target)
    {
        (Owner, Target) = (owner, target ?? owner);
        if (owner is not null)
            owner.HasTweens = true;
        Tweens.Add(this);
    }

    /// <summary>Of one pass, without the delay.</summary>
    public float Duration { get; private protected set; }

    public float TotalDuration => LoopCount < 0 ? float.PositiveInfinity : Duration * LoopCount;
    public bool IsKilled { get; private set; }
    public bool IsComplete { get; private set; }
    public bool IsPaused { get; private set; }
    public bool IsRunning => !IsKilled && !IsComplete && !IsPaused;
    public float Speed { get; set; } = 1f;

    /// <summary>What <see cref="Tweens.Kill"/> and its kin know it by.</summary>
    public object? Target { get; internal set; }

    internal Node? Owner { get; private set; }
    internal float DelaySeconds { get; set; }
    internal int LoopCount { get; set; } = 1;
    internal bool Yoyo { get; set; }
    internal bool InRealTime { get; set; }
    internal bool StaysAlive { get; set; }
    internal bool IsNested { get; set; }
    internal Ease Ease { get; set; } = Ease.Linear;
    internal float Overshoot { get; set; } = Eases.DefaultOvershoot;
    internal Func<float, float>? CustomEase { get; set; }
    internal Action? Updated,
        Completed,
        Killed;

    /// <summary>It plays from the next frame.</summary>
    internal bool IsNew => _madeInFrame == Time.Frame;

    /// <summary>Nothing is left that it could move.</summary>
    internal virtual bool IsOrphan => Owner is { IsDestroyed: true };

    public void Pause() => IsPaused = true;

    public void Play() => IsPaused = false;

    /// <summary>From the beginning, with the start values of the first time.</summary>
    public void Restart()
    {
        if (IsKilled)
            return;
        Rewind();
        (_elapsed, IsPaused, _madeInFrame) = (0, false, Time.Frame);
    }

    /// <summary>Jumps to the end. An endless tween has none and plays on.</summary>
    public void Complete()
    {
        if (IsKilled || IsComplete || LoopCount < 0)
            return;
        _elapsed = DelaySeconds + TotalDuration;
        PlayTo(TotalDuration);
    }

    public void Kill(bool complete = false)
    {
        if (complete)
            Complete();
        if (IsKilled)
            return;
        IsKilled = true;
        KillParts();
        Log.Guard(Killed);
        Release();
        LetGo();
    }

    /// <summary>Until it is complete or killed. The waiting step ends there if <paramref name="life"/> has.</summary>
    public async Task Wait(CancellationToken life)
    {
        App.ClaimThread();
        if (!IsKilled && !IsComplete)
            await (_awaited ??= new TaskCompletionSource()).Task;
        life.ThrowIfCancellationRequested();
    }

    internal void Update()
    {
        if (IsKilled || IsNested)
            return;
        if (IsOrphan)
            Kill();
        if (!IsRunning)
            return;
        if (IsNew)
        {
            if (DelaySeconds <= 0)
                ShowStart();
            return;
        }
        _elapsed += (InRealTime ? Time.RealDelta : Time.Delta) * Speed;
        if (_elapsed >= DelaySeconds)
            PlayTo(_elapsed - DelaySeconds);
        if (LoopCount < 0 && _elapsed > LongestCount)
            ForgetPasses();
    }

    /// <summary>Moves on to a time counted from the end of the delay, through every pass that lies between.</summary>
    internal void Seek(float time)
    {
        if (IsKilled || IsComplete)
            return;
        if (!_begun)
        {
            _begun = true;
            Begin();
        }

        var atEnd = time >= TotalDuration - 1e-5f;
        var cycle =
            atEnd ? LoopCount - 1
            : Duration > 0 ? (int)(time / Duration)
            : _cycle;
        while (_cycle < cycle && !IsKilled)
        {
            ShowPass(1);
            _cycle++;
            if (!Yoyo)
                RewindParts();
        }
        if (IsKilled)
            return;

        ShowPass(atEnd || Duration <= 0 ? 1 : time / Duration - cycle);
        Log.Guard(Updated);
        if (!atEnd || IsKilled || IsComplete)
            return;
        IsComplete = true;
        Log.Guard(Completed);
        if (IsNested)
            Release();
    }

    /// <summary>For a sequence on its way back: shows an earlier moment and gives no notice.</summary>
    internal void SeekBack(float time)
    {
        if (!_begun || IsKilled || time >= TotalDuration)
            return;
        IsComplete = false;
        _cycle = time > 0 && Duration > 0 ? (int)(time / Duration) : 0;
        ShowPass(time > 0 && Duration > 0 ? time / Duration - _cycle : 0);
    }

    internal void Rewind()
    {
        (IsComplete, _cycle) = (false, 0);
        if (!_begun || IsKilled)
            return;
        RewindParts();
    }

    private protected virtual void Begin() { }

    /// <summary>In the frame before it plays.</summary>
    private protected virtual void ShowStart() { }

    private protected abstract void Show(float progress);

    private protected virtual void RewindParts() => Show(0);

    private protected virtual void KillParts() { }

    /// <summary>Whoever still knows a tween that is over does not keep in memory what it moved, and with that a whole scene.</summary>
    private protected virtual void LetGo()
    {
        (Owner, Target, CustomEase) = (null, null, null);
        Updated = Completed = Killed = null;
    }

    private void ForgetPasses()
    {
        // There and back again.
        var passes = _cycle / 2 * 2;
        _cycle -= passes;
        _elapsed -= passes * Duration;
    }

    private void PlayTo(float time)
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
        if (!IsComplete)
            return;
        if (StaysAlive)
            Release();
        else
            Kill();
    }

    private void ShowPass(float share)
    {
        if (Yoyo && _cycle % 2 == 1)
            share = 1 - share;
        Show(CustomEase?.Invoke(share) ?? Ease.At(share, Overshoot));
    }

    private void Release()
    {
        var awaited = _awaited;
        _awaited = null;
        awaited?.TrySetResult();
    }
}
