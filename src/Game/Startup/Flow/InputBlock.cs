namespace RibbonRoom;

/// <summary>Blocks the player's input, or only automatic actions, until it is disposed. Disposing it twice is harmless.</summary>
public sealed class InputBlock : IDisposable
{
    private readonly InputBlockMonitor? _monitor;
    private readonly CancellationTokenRegistration _ownerDestroyedRegistration;
    private readonly double _startedAtSeconds = Time.RealSeconds;

    internal InputBlock(InputBlockMonitor? monitor, Component? owner, string caller, bool blocksOnlyAutomaticActions = false)
    {
        _monitor = monitor;
        CallerName = caller;
        OwnerName = owner?.GetType().Name;
        BlocksOnlyAutomaticActions = blocksOnlyAutomaticActions;
        monitor?.AddBlock(this);
        // Ends the block when its owner is destroyed. If the owner is already destroyed, the block ends at once.
        _ownerDestroyedRegistration = owner?.DestroyToken.Register(Dispose) ?? default;
    }

    public string CallerName { get; }

    public string? OwnerName { get; }

    /// <summary>True if the block delays only automatic actions, and not the player's input.</summary>
    public bool BlocksOnlyAutomaticActions { get; }

    public bool HasEnded { get; private set; }

    public double ElapsedSeconds => Time.RealSeconds - _startedAtSeconds;

    public void Dispose()
    {
        HasEnded = true;
        Log.RunAndLogErrors(() => _monitor?.RemoveBlock(this));
        _ownerDestroyedRegistration.Dispose();
    }
}
