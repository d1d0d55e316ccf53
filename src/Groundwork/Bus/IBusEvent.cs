namespace Groundwork;

/// <summary>Marks a struct that can be raised on the event bus.</summary>
public interface IBusEvent;

/// <summary>Marks an object that can receive events.</summary>
public interface IEventReceiverBase;

/// <summary>Receives the events of one type.</summary>
public interface IEventReceiver<T> : IEventReceiverBase
    where T : struct, IBusEvent
{
    void OnEvent(T e);
}
