namespace Groundwork;

/// <summary>Marks a struct that can be raised on the event bus.</summary>
public interface IBusEvent;

/// <summary>Marks an object that can receive events.</summary>
public interface IEventReceiverBase
{
    /// <summary>
    /// True to receive events during a change of the save, before it is certain that the change is complete. See <see cref="SaveChanges"/>.
    /// </summary>
    bool ReceivesEventsDuringSaveChanges => false;
}

/// <summary>Receives the events of one type.</summary>
public interface IEventReceiver<T> : IEventReceiverBase
    where T : struct, IBusEvent
{
    void OnEvent(T e);
}
