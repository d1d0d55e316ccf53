namespace RibbonRoom;

/// <summary>
/// Ignores taps before a step opens, but only for a limited time. Unlike <see cref="InputBlocker"/>, it does not block dragging and popups.
/// </summary>
public sealed class TutorialInputBlock
{
    private float _remainingSeconds;

    public bool IsActive => _remainingSeconds > 0;

    /// <summary>Ignores taps at least for this time.</summary>
    public void Extend(float seconds) => _remainingSeconds = Math.Max(_remainingSeconds, seconds);

    public void End() => _remainingSeconds = 0;

    /// <summary>Ends the block, unless it was started for a longer time.</summary>
    public void EndUnlessLongerThan(float seconds)
    {
        if (_remainingSeconds <= seconds)
            End();
    }

    /// <summary>Called in every frame. Returns true if the time has run out in this frame.</summary>
    public bool UpdateAndCheckIfTimeIsOver()
    {
        if (!IsActive)
            return false;
        _remainingSeconds -= Time.DeltaSeconds;
        return !IsActive;
    }
}
