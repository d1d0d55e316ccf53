namespace VevazAzovaz.Screens;

/// <summary>One reason why the player has to wait. Made by <see cref="ScreenInput.Hold"/>; ending it twice does no harm.</summary>
public sealed class InputHold : IDisposable
{
    private readonly EventSystemController? _keeper;
    private readonly CancellationTokenRegistration _ownersEnd;

    internal InputHold(EventSystemController? keeper, Component? owner, string caller)
    {
        (_keeper, Caller) = (keeper, caller);
        keeper?.Add(this);
        // An owner that is gone already ends it here.
        _ownersEnd = owner?.Life.Register(Dispose) ?? default;
    }

    public string Caller { get; }

    public void Dispose()
    {
        _keeper?.Remove(this);
        _ownersEnd.Dispose();
    }
}
