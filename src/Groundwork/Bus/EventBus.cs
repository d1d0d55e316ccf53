namespace Groundwork;

/// <summary>Registers objects for all event types that their class receives, and removes them again.</summary>
public static class EventBus
{
    // These dictionaries are not in the generic class EventBus<T>, because their code would be compiled there for each event type at every
    // start.
    private static readonly Dictionary<Type, IterationSafeSet<IEventReceiverBase>[]> ReceiverSetsByReceiverClass = [];
    private static readonly Dictionary<Type, IterationSafeSet<IEventReceiverBase>> ReceiversByEventType = [];

    public static void Register(IEventReceiverBase receiver)
    {
        foreach (var receivers in GetReceiverSetsOfClass(receiver.GetType()))
            receivers.Add(receiver);
    }

    public static void Unregister(IEventReceiverBase receiver)
    {
        foreach (var receivers in GetReceiverSetsOfClass(receiver.GetType()))
            receivers.Remove(receiver);
    }

    /// <summary>Raises an event whose type is only known at runtime.</summary>
    public static void Raise(IBusEvent e) =>
        typeof(EventBus<>).MakeGenericType(e.GetType()).GetMethod(nameof(EventBus<>.Raise))!.Invoke(null, [e]);

    /// <summary>Removes all receivers of all events, as in a new process.</summary>
    public static void RemoveAllReceivers()
    {
        foreach (var receivers in ReceiversByEventType.Values)
            receivers.Clear();
    }

    /// <summary>Returns the receivers of an event type in the order of their registration.</summary>
    public static IterationSafeSet<IEventReceiverBase> GetReceivers(Type eventType)
    {
        if (!ReceiversByEventType.TryGetValue(eventType, out var receivers))
        {
            receivers = new();
            ReceiversByEventType[eventType] = receivers;
        }
        return receivers;
    }

    // Returns the receivers of all event types that a class receives.
    private static IterationSafeSet<IEventReceiverBase>[] GetReceiverSetsOfClass(Type receiverClass)
    {
        if (ReceiverSetsByReceiverClass.TryGetValue(receiverClass, out var knownSets))
            return knownSets;
        var receiverInterfaces = receiverClass
            .GetInterfaces()
            .Where(type => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(IEventReceiver<>));
        var receiverSets = receiverInterfaces.Select(type => GetReceivers(type.GenericTypeArguments[0])).ToArray();
        ReceiverSetsByReceiverClass[receiverClass] = receiverSets;
        return receiverSets;
    }
}

/// <summary>
/// Raises events of one type. The receivers are called synchronously, in the order of their registration. But if a change of the save is in
/// progress, they are called when it is complete, and never if it is undone.
/// </summary>
public static class EventBus<T>
    where T : struct, IBusEvent
{
    private static readonly IterationSafeSet<IEventReceiverBase> Receivers = EventBus.GetReceivers(typeof(T));

    /// <summary>True if the event has receivers. Otherwise there is no need to create it.</summary>
    public static bool HasReceivers => !Receivers.IsEmpty;

    public static void Register(IEventReceiver<T> receiver) => Receivers.Add(receiver);

    public static void Unregister(IEventReceiver<T> receiver) => Receivers.Remove(receiver);

    /// <summary>
    /// Passes a copy of the event to each receiver. If a receiver throws, the error is logged and the others are still called.
    /// </summary>
    public static void Raise(T e)
    {
        if (SaveChanges.IsInProgress)
        {
            RaiseDuringSaveChange(e);
            return;
        }
        foreach (var receiver in Receivers)
            CallReceiver(receiver, e);
    }

    public static void RemoveAllReceivers() => Receivers.Clear();

    private static void RaiseDuringSaveChange(T e)
    {
        CallReceivers(duringSaveChange: true);
        SaveChanges.RunWhenComplete(() => CallReceivers(duringSaveChange: false));

        void CallReceivers(bool duringSaveChange)
        {
            foreach (var receiver in Receivers)
            {
                if (receiver.ReceivesEventsDuringSaveChanges == duringSaveChange)
                    CallReceiver(receiver, e);
            }
        }
    }

    private static void CallReceiver(IEventReceiverBase receiver, T e)
    {
        try
        {
            ((IEventReceiver<T>)receiver).OnEvent(e);
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction($"{receiver.GetType().Name} fails in {typeof(T).Name}", failure);
        }
    }
}
