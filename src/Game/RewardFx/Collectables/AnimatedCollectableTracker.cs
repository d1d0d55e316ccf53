namespace RibbonRoom.RewardFx;

/// <summary>
/// Counts the flying pieces of a completed task and calls back once: when all have landed, or when time is up. A task that is completed
/// meanwhile joins in, as their pieces cannot be told apart.
/// </summary>
public sealed class AnimatedCollectableTracker
{
    public const float DEFAULT_TIMEOUT_SECONDS = 3;

    private Action? _onAllCompleted;
    private CancellationTokenSource? _timeoutCts;

    public bool IsTracking { get; private set; }
    public int PendingCount { get; private set; }

    public void StartTracking(int totalCount, Action onAllCompleted, float timeoutSeconds = DEFAULT_TIMEOUT_SECONDS)
    {
        var (before, pending) = (_onAllCompleted, PendingCount);
        Cancel();
        (_onAllCompleted, PendingCount, IsTracking) = (before + onAllCompleted, pending + totalCount, true);
        if (PendingCount < 1)
        {
            Complete();
            return;
        }

        _timeoutCts = new();
        CompleteAfter(timeoutSeconds, _timeoutCts.Token).Forget();
    }

    public void ItemCompleted()
    {
        if (IsTracking && --PendingCount <= 0)
            Complete();
    }

    public void Cancel()
    {
        (_onAllCompleted, PendingCount, IsTracking) = (null, 0, false);
        _timeoutCts?.Cancel();
        _timeoutCts?.Dispose();
        _timeoutCts = null;
    }

    private async Task CompleteAfter(float seconds, CancellationToken cancellation)
    {
        await Async.Delay(seconds, cancellation);
        LogManager.LogWarning($"AnimatedCollectableTracker: Timeout! {PendingCount} items remaining. Force completing...");
        Complete();
    }

    private void Complete()
    {
        var callback = _onAllCompleted;
        Cancel();
        callback?.Invoke();
    }
}
