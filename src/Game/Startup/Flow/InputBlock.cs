namespace RibbonRoom;

/// <summary>One reason why the player has to wait. Made by <see cref="ScreenInput.Block"/>; ending it twice does no harm.</summary>
public sealed class InputBlock : IDisposable
{
    private readonly InputBlockMonitor? _monitor;
    private readonly CancellationTokenRegistration _ownerDestroyedRegistration;
    private readonly double _startedAt = Time.RealSeconds;

    internal InputBlock(InputBlockMonitor? monitor, Component? owner, string caller, bool allowsPlayerInput = false)
    {
        _monitor = monitor;
        Caller = caller;
        Owner = owner?.GetType().Name;
        AllowsPlayerInput = allowsPlayerInput;
        monitor?.Add(this);
        // An owner that is gone already ends it here.
        _ownerDestroyedRegistration = owner?.DestroyToken.Register(Dispose) ?? default;
    }

    public string Caller { get; }

    public string? Owner { get; }

    /// <summary>The player need not wait for it, only what the game does by itself.</summary>
    public bool AllowsPlayerInput { get; }

    public bool HasEnded { get; private set; }

    public double ElapsedSeconds => Time.RealSeconds - _startedAt;

    public void Dispose()
    {
        HasEnded = true;
        _monitor?.Remove(this);
        _ownerDestroyedRegistration.Dispose();
    }
}
