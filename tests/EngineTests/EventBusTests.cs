/*
 * Checks who receives an event, in which order and when, including receivers that come and go
 * during delivery, nested events, changes of a save that are undone, and exceptions. Most tests
 * add listener components whose action appends a name to one shared string, raise an event and
 * compare that string with the expected order. Listeners register and unregister themselves as
 * their nodes are created and destroyed, so tests remove a receiver by destroying its node. The
 * bus is static, and the engine of each test is disposed after it.
 */
namespace Tests.EngineTests;

public sealed class EventBusTests : IDisposable
{
    private record struct PingEvent(int Value) : IBusEvent;

    private record struct PongEvent : IBusEvent;

    private sealed class Listener : Component, IEventReceiver<PingEvent>, IEventReceiver<PongEvent>
    {
        public Action<PingEvent>? ActionOnPing;

        protected override void OnCreate() => EventBus.Register(this);

        protected override void OnDestroy() => EventBus.Unregister(this);

        public void OnEvent(PingEvent e) => ActionOnPing?.Invoke(e);

        /// <summary>
        /// Both event types end in the same action, so a test can record either with one listener.
        /// The action gets a PingEvent with the value 0 here.
        /// </summary>
        public void OnEvent(PongEvent e) => ActionOnPing?.Invoke(default);
    }

    /// <summary>
    /// A receiver that is no component, so it must be registered by hand. Because of its property
    /// it gets events while a save is still being changed, whereas a Listener has to wait.
    /// </summary>
    private sealed class ReportOfPing(Action<PingEvent> onEvent) : IEventReceiver<PingEvent>
    {
        public bool ReceivesEventsDuringSaveChanges => true;

        public void OnEvent(PingEvent e) => onEvent(e);
    }

    private readonly HeadlessEngine _engine = new();

    private string _namesOfNotifiedReceivers = "";

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void ANewReceiverTakesThePositionOfTheMostRecentlyRemovedReceiver()
    {
        var a = AddEventListener("a");
        AddEventListener("b");
        var c = AddEventListener("c");
        AddEventListener("d");
        // The order of these two lines decides the result: the position freed last, that of c, is
        // filled first.
        a.Node.Destroy();
        c.Node.Destroy();
        AddEventListener("x"); // takes the position of c
        AddEventListener("y"); // takes the position of a
        AddEventListener("z"); // finds no free position and comes last

        Assert.Equal("ybxdz", RaisePingAndGetReceiverNames());
    }

    [Fact]
    public void ReceiversThatAreRemovedOrAddedDuringAnEventDoNotReceiveIt()
    {
        Listener? removed = null;
        var first = AddEventListener("first ");
        // The action is added to the one that notes the name, so "first " is noted before the
        // nodes are destroyed. The variable for the other listener is declared earlier because
        // this action needs it before it has a value.
        first.ActionOnPing += _ =>
        {
            first.Node.Destroy();
            removed!.Node.Destroy();
            AddEventListener("added ");
        };
        removed = AddEventListener("removed ");
        AddEventListener("last ");

        Assert.Equal("first last ", RaisePingAndGetReceiverNames());
        // The added listener took the position of the removed one, so it comes before "last ". In
        // the first round that position was still ahead, and yet the new listener was left out.
        Assert.Equal("added last ", RaisePingAndGetReceiverNames());
    }

    [Fact]
    public void AnEventRaisedByAReceiverIsDeliveredBeforeTheCurrentEventContinues()
    {
        const int FirstEvent = 0,
            EventRaisedByReceiver = 1;
        List<string> deliveries = [];
        AddEventListener("a").ActionOnPing = e =>
        {
            deliveries.Add($"a receives {e.Value}");
            // Only the first event raises another one. Without this condition, a would answer its
            // own event without end.
            if (e.Value == FirstEvent)
                EventBus<PingEvent>.Raise(new(EventRaisedByReceiver));
        };
        AddEventListener("b").ActionOnPing = e => deliveries.Add($"b receives {e.Value}");

        EventBus<PingEvent>.Raise(new(FirstEvent));
        Assert.Equal(
            [
                $"a receives {FirstEvent}",
                $"a receives {EventRaisedByReceiver}",
                $"b receives {EventRaisedByReceiver}",
                $"b receives {FirstEvent}",
            ],
            deliveries
        );
    }

    [Fact]
    public void EventsOfAChangeArriveWhenItIsCompleteAndNeverIfItIsUndone()
    {
        const int CompletedChange = 1,
            UndoneChange = 2,
            UndoStep = 3;
        List<string> deliveries = [];
        AddEventListener("").ActionOnPing = e => deliveries.Add($"view {e.Value}");
        EventBus.Register(new ReportOfPing(e => deliveries.Add($"report {e.Value}")));
        var save = new object();

        SaveChanges.ChangeOrRestore(save, () =>
        {
            // The inner change ends before the outer one, but the listener has to wait for the
            // outermost, since the save may still change. Hence "view 1" comes after the text
            // added below, while the report arrives at once.
            SaveChanges.ChangeOrRestore(save, () => EventBus<PingEvent>.Raise(new(CompletedChange)));
            deliveries.Add("end of outermost change");
        });
        Assert.Equal([$"report {CompletedChange}", "end of outermost change", $"view {CompletedChange}"], deliveries);

        deliveries.Clear();
        Assert.Throws<InvalidOperationException>(() => SaveChanges.ChangeOrRestore(save, () =>
            {
                // The step is only stored here and runs when the exception undoes the change. By
                // then events are no longer held back, so event 3 reaches both receivers in the
                // order of their registration, while event 2 is dropped for the listener. The
                // report had already received event 2.
                SaveChanges.RunIfUndone(() => EventBus<PingEvent>.Raise(new(UndoStep)));
                EventBus<PingEvent>.Raise(new(UndoneChange));
                throw new InvalidOperationException("interrupted");
            }));
        Assert.Equal([$"report {UndoneChange}", $"view {UndoStep}", $"report {UndoStep}"], deliveries);
    }

    [Fact]
    public void AnExceptionInAReceiverIsLoggedWithItsNameAndDoesNotStopOtherReceivers()
    {
        _engine.ExpectedErrorText = $"{nameof(Listener)} fails in {nameof(PingEvent)}";
        // The name is noted before the exception, so the expected text is "ab" and not just "b".
        AddEventListener("a").ActionOnPing += _ => throw new InvalidOperationException();
        AddEventListener("b");

        Assert.Equal("ab", RaisePingAndGetReceiverNames());
        _engine.RunFrames();
        Assert.Single(_engine.LoggedExpectedErrors);
    }

    [Fact]
    public void AComponentReceivesEachEventOnceUntilItIsDestroyed()
    {
        // The listener registered itself on creation, so the call below is a second registration.
        // It must not lead to a second delivery, which would give "aa".
        var listener = AddEventListener("a");
        // Components are already registered when they are created.
        EventBus.Register(listener);
        EventBus<PongEvent>.Raise(new());
        Assert.Equal("a", _namesOfNotifiedReceivers);

        listener.Node.Destroy();
        EventBus<PongEvent>.Raise(new());
        EventBus<PingEvent>.Raise(new());
        Assert.Equal("a", _namesOfNotifiedReceivers);
    }

    [Fact]
    public void AnEventWhoseTypeIsOnlyKnownAtRunTimeReachesItsReceivers()
    {
        AddEventListener("a");
        // The variable has the type of the interface, so the compiler cannot choose
        // EventBus<PongEvent>. The bus has to find the receivers by the type of the object itself.
        IBusEvent pong = new PongEvent();
        EventBus.Raise(pong);
        Assert.Equal("a", _namesOfNotifiedReceivers);
    }

    [Fact]
    public void ClearingAnEventTypeRemovesOnlyItsOwnReceivers()
    {
        AddEventListener("a");
        // The listener receives both types, so losing its registration for one must leave the
        // other intact.
        EventBus<PongEvent>.RemoveAllReceivers();
        EventBus.Raise(new PongEvent());
        Assert.Equal("", _namesOfNotifiedReceivers);
        EventBus.Raise(new PingEvent(1));
        Assert.Equal("a", _namesOfNotifiedReceivers);
    }

    [Fact]
    public void RaisingAnEventAllocatesNoMemory()
    {
        const int ReceiverCount = 100;
        var receivedCount = 0;
        for (var i = 0; i < ReceiverCount; i++)
            new Node().AddComponent<Listener>().ActionOnPing = _ => receivedCount++;
        // The first event of a type may allocate memory.
        EventBus<PingEvent>.Raise(new());
        Assert.Equal(ReceiverCount, receivedCount);

        // Only this thread's memory is counted, so work on other threads does not disturb the
        // result.
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        EventBus<PingEvent>.Raise(new());
        // The difference is taken before the assertions, which may allocate memory themselves.
        // Boxing the event or creating an enumerator during delivery would make it greater than 0.
        var allocatedBytes = GC.GetAllocatedBytesForCurrentThread() - bytesBefore;

        Assert.Equal(0, allocatedBytes);
        Assert.Equal(2 * ReceiverCount, receivedCount);
    }

    /// <summary>
    /// The action is set while the component is being added. Tests extend it with += to keep the
    /// note of the name, or replace it with = to record something else.
    /// </summary>
    private Listener AddEventListener(string name) =>
        new Node().AddComponent<Listener>(listener => listener.ActionOnPing = _ => _namesOfNotifiedReceivers += name);

    /// <summary>
    /// The names are cleared first, so each call returns just the receivers of its own event and a
    /// test can compare several rounds.
    /// </summary>
    private string RaisePingAndGetReceiverNames()
    {
        _namesOfNotifiedReceivers = "";
        EventBus<PingEvent>.Raise(new());
        return _namesOfNotifiedReceivers;
    }
}
