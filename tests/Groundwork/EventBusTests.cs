/*
 * Tests the order, isolation and cost of delivering events to components through the static event
 * buses. Most tests add named listeners, raise an event and compare the string of names that the
 * listeners have appended. A listener is registered by being added to a node and leaves the bus
 * when its node is destroyed. Each test has its own engine, which Dispose ends.
 */
namespace Tests.GroundworkTests;

public sealed class EventBusTests : IDisposable
{
    /// <summary>Value is 0 unless a test needs another.</summary>
    private record struct Ping(int Value) : IEvent;

    private record struct Pong : IEvent;

    private sealed class Listener : GameComponent, IEventReceiver<Ping>, IEventReceiver<Pong>
    {
        /// <summary>
        /// AddListener assigns a callback that appends the name. A test that uses += keeps it and
        /// runs its own code after it, while = replaces it.
        /// </summary>
        public Action<Ping>? OnReceived;

        public void OnEvent(Ping e) => OnReceived?.Invoke(e);

        /// <summary>
        /// Passes a default Ping, so that one callback serves both event types.
        /// </summary>
        public void OnEvent(Pong e) => OnReceived?.Invoke(default);
    }

    private readonly HeadlessEngine _engine = new();

    /// <summary>The names of the listeners in the order in which they received events.</summary>
    private string _receiverNames = "";

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void ANewReceiverTakesThePositionOfTheOneThatWasRemovedLast()
    {
        var a = AddListener("a");
        AddListener("b");
        var c = AddListener("c");
        AddListener("d");
        a.Node.Destroy();
        c.Node.Destroy();
        AddListener("x"); // takes the position of c
        AddListener("y"); // takes the position of a
        AddListener("z"); // finds no free position and comes last

        // Removing a and then c leaves "_b_d". The positions are refilled in reverse order of
        // removal: x goes to c's, then y to a's.
        Assert.Equal("ybxdz", RaisePing());
    }

    [Fact]
    public void ReceiversThatAreRemovedOrAddedDuringAnEventDoNotReceiveIt()
    {
        // Declared before the callback that captures it and assigned further down, before the
        // first event is raised.
        Listener? removed = null;
        var first = AddListener("first ");
        first.OnReceived += _ =>
        {
            first.Node.Destroy();
            removed!.Node.Destroy();
            AddListener("added ");
        };
        removed = AddListener("removed ");
        AddListener("last ");

        Assert.Equal("first last ", RaisePing());
        // The added listener comes before "last " because it has taken a freed position instead of
        // one at the end.
        Assert.Equal("added last ", RaisePing());
    }

    [Fact]
    public void AnEventThatAReceiverRaisesIsDeliveredBeforeTheFirstOneContinues()
    {
        List<string> deliveries = [];
        AddListener("a").OnReceived = e =>
        {
            deliveries.Add($"a receives {e.Value}");
            if (e.Value == 0)
                EventBus<Ping>.Raise(new(1));
        };
        AddListener("b").OnReceived = e => deliveries.Add($"b receives {e.Value}");

        EventBus<Ping>.Raise(new(0));
        Assert.Equal(["a receives 0", "a receives 1", "b receives 1", "b receives 0"], deliveries);
    }

    [Fact]
    public void AnExceptionInAReceiverIsLoggedWithItsNameAndStopsNoOther()
    {
        _engine.ExpectedErrorText = $"{nameof(Listener)} fails in {nameof(Ping)}";
        AddListener("a").OnReceived += _ => throw new InvalidOperationException();
        AddListener("b");

        // The name of a is recorded although it fails, because the throwing callback was added
        // after the one that appends the name.
        Assert.Equal("ab", RaisePing());
        _engine.RunFrames();
        Assert.Single(_engine.ExpectedErrors);
    }

    [Fact]
    public void AComponentReceivesEachEventOnceUntilItIsDestroyed()
    {
        var listener = AddListener("a");
        // AddComponent has already registered the listener, so this second registration must not
        // cause a second delivery.
        EventBus.Register(listener);
        EventBus<Pong>.Raise(new());
        Assert.Equal("a", _receiverNames);

        listener.Node.Destroy();
        EventBus<Pong>.Raise(new());
        EventBus<Ping>.Raise(new());
        Assert.Equal("a", _receiverNames);
    }

    [Fact]
    public void AnEventWhoseTypeIsOnlyKnownAtRunTimeReachesItsReceivers()
    {
        AddListener("a");
        IEvent pong = new Pong();
        EventBus.Raise(pong);
        Assert.Equal("a", _receiverNames);
    }

    [Fact]
    public void ClearingTheBusOfAnEventTypeRemovesOnlyTheReceiversOfThisType()
    {
        AddListener("a");
        EventBus<Pong>.Clear();
        EventBus.Raise(new Pong());
        Assert.Equal("", _receiverNames);
        EventBus.Raise(new Ping(1));
        Assert.Equal("a", _receiverNames);
    }

    [Fact]
    public void RaisingAnEventAllocatesNoMemory()
    {
        var receivedCount = 0;
        for (var i = 0; i < 100; i++)
            new Node().AddComponent<Listener>().OnReceived = _ => receivedCount++;
        // The first delivery is not measured, so that one-time costs such as compiling the methods
        // do not count. Both deliveries reach 100 listeners, which makes 200 calls.
        EventBus<Ping>.Raise(new());

        var before = GC.GetAllocatedBytesForCurrentThread();
        EventBus<Ping>.Raise(new());

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(200, receivedCount);
    }

    private Listener AddListener(string name) =>
        new Node().AddComponent<Listener>(listener => listener.OnReceived = _ => _receiverNames += name);

    private string RaisePing()
    {
        // Starts with an empty string, so the result holds the receivers of this event alone.
        _receiverNames = "";
        EventBus<Ping>.Raise(new());
        return _receiverNames;
    }
}
