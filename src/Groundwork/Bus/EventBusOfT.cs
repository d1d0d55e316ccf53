namespace Groundwork;

/// <summary>Raises events of one type. The receivers are called synchronously, in the order of their registration.</summary>
public static class EventBus<T>
    where T : struct, IEvent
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
        foreach (var receiver in Receivers)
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

    public static void RemoveAllReceivers() => Receivers.Clear();
}
