namespace Groundwork;

/// <summary>Marks a value record that travels on the event bus.</summary>
public interface IEvent;

/// <summary>Marks an object that receives events.</summary>
public interface IEventReceiverBase;

/// <summary>Receives the events of one type.</summary>
public interface IEventReceiver<T> : IEventReceiverBase
    where T : struct, IEvent
{
    void OnEvent(T e);
}
