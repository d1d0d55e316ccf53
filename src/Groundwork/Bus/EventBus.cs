namespace RibbonRoom;

/// <summary>Connects a receiver to the buses of all the event types its class receives.</summary>
public static class EventBus
{
    private sealed record BusMap(
        Action<IEventReceiverBase> Register,
        Action<IEventReceiverBase> UnRegister,
        Action<IEvent> Raise,
        Action Clear
    );

    private static readonly Dictionary<Type, BusMap[]> BusesByClass = [];
    private static readonly Dictionary<Type, BusMap> BusesByEvent = [];

    public static void Register(IEventReceiverBase target)
    {
        foreach (var bus in BusesOf(target.GetType()))
            bus.Register(target);
    }

    public static void UnRegister(IEventReceiverBase target)
    {
        foreach (var bus in BusesOf(target.GetType()))
            bus.UnRegister(target);
    }

    /// <summary>For an event whose type is known only as the game runs.</summary>
    public static void Raise(IEvent e) => BusOf(e.GetType()).Raise(e);

    /// <summary>Nobody hears anything any more, as in a new process.</summary>
    public static void Clear()
    {
        foreach (var bus in BusesByEvent.Values)
            bus.Clear();
    }

    // Looked up at a class's first instance, so start-up pays only for the classes it uses.
    private static BusMap[] BusesOf(Type receiverClass)
    {
        if (BusesByClass.TryGetValue(receiverClass, out var buses))
            return buses;
        return BusesByClass[receiverClass] = receiverClass
            .GetInterfaces()
            .Where(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(IEventReceiver<>))
            .Select(face => BusOf(face.GenericTypeArguments[0]))
            .ToArray();
    }

    private static BusMap BusOf(Type eventType)
    {
        if (BusesByEvent.TryGetValue(eventType, out var map))
            return map;
        var bus = typeof(EventBus<>).MakeGenericType(eventType);
        return BusesByEvent[eventType] = new BusMap(
            bus.GetMethod(nameof(Register))!.CreateDelegate<Action<IEventReceiverBase>>(),
            bus.GetMethod(nameof(UnRegister))!.CreateDelegate<Action<IEventReceiverBase>>(),
            bus.GetMethod("RaiseAsInterface")!.CreateDelegate<Action<IEvent>>(),
            bus.GetMethod("Clear")!.CreateDelegate<Action>()
        );
    }
}
