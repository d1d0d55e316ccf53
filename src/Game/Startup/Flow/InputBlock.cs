namespace RibbonRoom;

/// <summary>One reason why the player has to wait. Made by <see cref="ScreenInput.Hold"/>; ending it twice does no harm.</summary>
public sealed class InputBlock : IDisposable
{
    private readonly InputBlockMonitor? _keeper;
    private readonly CancellationTokenRegistration _ownersEnd;
    private readonly double _start = Time.RealNow;

    internal InputBlock(InputBlockMonitor? keeper, Component? owner, string caller, bool letsPlay = false)
    {
        (_keeper, Caller, Owner, LetsPlay) = (keeper, caller, owner?.GetType().Name, letsPlay);
        keeper?.Add(this);
        // An owner that is gone already ends it here.
        _ownersEnd = owner?.Life.Register(Dispose) ?? default;
    }

    public string Caller { get; }

    public string? Owner { get; }

    /// <summary>The player need not wait for it, only what the game does by itself.</summary>
    public bool LetsPlay { get; }

    public bool HasEnded { get; private set; }

    public double Seconds => Time.RealNow - _start;

    public void Dispose()
    {
        HasEnded = true;
        _keeper?.Remove(this);
        _ownersEnd.Dispose();
    }
}
