namespace Groundwork;

/// <summary>Connects a receiver to the buses of all the event types its class receives.</summary>
public static class EventBus
{
    // By type and not in the generic class below: what is generic over a game's events is compiled anew for each of them at every start.
    private static readonly Dictionary<Type, IterationSafeSet<IEventReceiverBase>[]> ReceiversByClass = [];
    private static readonly Dictionary<Type, IterationSafeSet<IEventReceiverBase>> ReceiversByEvent = [];

    public static void Register(IEventReceiverBase target)
    {
        foreach (var receivers in GetReceiverSets(target.GetType()))
            receivers.Add(target);
    }

    public static void UnRegister(IEventReceiverBase target)
    {
        foreach (var receivers in GetReceiverSets(target.GetType()))
            receivers.Remove(target);
    }

    /// <summary>For an event whose type is known only as the game runs.</summary>
    public static void Raise(IEvent e) =>
        typeof(EventBus<>).MakeGenericType(e.GetType()).GetMethod(nameof(EventBus<>.Raise))!.Invoke(null, [e]);

    /// <summary>Nobody hears anything any more, as in a new process.</summary>
    public static void Clear()
    {
        foreach (var receivers in ReceiversByEvent.Values)
            receivers.Clear();
    }

    /// <summary>Those who receive an event, in the order in which they came.</summary>
    public static IterationSafeSet<IEventReceiverBase> GetReceivers(Type eventType)
    {
        if (!ReceiversByEvent.TryGetValue(eventType, out var receivers))
        {
            receivers = new();
            ReceiversByEvent[eventType] = receivers;
        }
        return receivers;
    }

    // Looked up at a class's first instance, so start-up pays only for the classes it uses.
    private static IterationSafeSet<IEventReceiverBase>[] GetReceiverSets(Type receiverClass)
    {
        if (ReceiversByClass.TryGetValue(receiverClass, out var knownSets))
            return knownSets;
        var receiverInterfaces = receiverClass
            .GetInterfaces()
            .Where(type => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IEventReceiver<>));
        var receiverSets = receiverInterfaces.Select(type => GetReceivers(type.GenericTypeArguments[0])).ToArray();
        ReceiversByClass[receiverClass] = receiverSets;
        return receiverSets;
    }
}
