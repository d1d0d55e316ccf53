namespace VevazAzovaz.Screens;

/// <summary>One reason why the player has to wait. Made by <see cref="ScreenInput.Hold"/>; ending it twice does no harm.</summary>
public sealed class InputHold : IDisposable
{
    private readonly EventSystemController? _keeper;
    private readonly CancellationTokenRegistration _ownersEnd;
    private readonly double _start = Time.RealNow;

    internal InputHold(EventSystemController? keeper, Component? owner, string caller)
    {
        (_keeper, Caller, Owner) = (keeper, caller, owner?.GetType().Name);
        keeper?.Add(this);
        // An owner that is gone already ends it here.
        _ownersEnd = owner?.Life.Register(Dispose) ?? default;
    }

    public string Caller { get; }

    public string? Owner { get; }

    public double Seconds => Time.RealNow - _start;

    public void Dispose()
    {
        _keeper?.Remove(this);
        _ownersEnd.Dispose();
    }
}
