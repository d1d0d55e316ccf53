namespace Tests.GroundworkTests;

public sealed class EventBusTests : IDisposable
{
    private record struct Ping(int Value) : IEvent;

    private record struct Pong : IEvent;

    private sealed class Listener : GameComponent, IEventReceiver<Ping>, IEventReceiver<Pong>
    {
        public Action<Ping>? Heard;

        public void OnEvent(Ping e) => Heard?.Invoke(e);

        public void OnEvent(Pong e) => Heard?.Invoke(default);
    }

    private readonly HeadlessEngine _bench = new();
    private string _order = "";

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ANewcomerTakesThePlaceVacatedLast()
    {
        var (a, _, c, _) = (Listen("a"), Listen("b"), Listen("c"), Listen("d"));
        a.Node.Destroy();
        c.Node.Destroy();
        Listen("x");
        Listen("y");
        Listen("z");

        Assert.Equal("ybxdz", Raise());
    }

    [Fact]
    public void ARaiseSkipsWhoLeftAndLeavesNewcomersToTheNext()
    {
        Listener? b = null;
        var a = Listen("a");
        a.Heard += _ =>
        {
            a.Node.Destroy();
            b!.Node.Destroy();
            Listen("new");
        };
        b = Listen("b");
        Listen("c");

        Assert.Equal("ac", Raise());
        Assert.Equal("newc", Raise());
    }

    [Fact]
    public void ANestedRaiseIsDeliveredWholeBeforeTheOuterGoesOn()
    {
        Listen("a").Heard += e =>
        {
            if (e.Value == 0)
                EventBus<Ping>.Raise(new(1));
        };
        Listen("b");

        Assert.Equal("aabb", Raise());
    }

    [Fact]
    public void AReceiverThatFailsIsNamedAndStopsNeitherTheOthersNorTheRaiser()
    {
        _bench.ExpectedErrorText = $"{nameof(Listener)} fails in {nameof(Ping)}";
        Listen("a").Heard += _ => throw new InvalidOperationException();
        Listen("b");

        Assert.Equal("ab", Raise());
        _bench.RunFrames();
        Assert.Single(_bench.ExpectedErrors);
    }

    [Fact]
    public void AComponentIsOnAllItsBusesOnceForExactlyItsLife()
    {
        var listener = Listen("a");
        EventBus.Register(listener);
        EventBus<Pong>.Raise(new());
        Assert.Equal("a", _order);

        listener.Node.Destroy();
        EventBus<Pong>.Raise(new());
        EventBus<Ping>.Raise(new());
        Assert.Equal("a", _order);
    }

    [Fact]
    public void AnEventOfAnyTypeFindsItsBusUntilThatIsCleared()
    {
        Listen("a");
        IEvent any = new Pong();
        EventBus.Raise(any);
        EventBus<Pong>.Clear();
        EventBus.Raise(any);
        EventBus.Raise(new Ping(1));
        Assert.Equal("aa", _order);
    }

    [Fact]
    public void RaisingAllocatesNothing()
    {
        var heard = 0;
        for (var i = 0; i < 100; i++)
            new Node().AddComponent<Listener>().Heard = _ => heard++;
        EventBus<Ping>.Raise(new());

        var before = GC.GetAllocatedBytesForCurrentThread();
        EventBus<Ping>.Raise(new());

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(200, heard);
    }

    private Listener Listen(string name) => new Node().AddComponent<Listener>(listener => listener.Heard = _ => _order += name);

    private string Raise()
    {
        _order = "";
        EventBus<Ping>.Raise(new());
        return _order;
    }
}
