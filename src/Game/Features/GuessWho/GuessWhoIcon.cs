namespace RibbonRoom;

/// <summary>
/// The event's icon on the task strip, with the number of hammers. New hammers fly to it from the spawner that gave them.
/// </summary>
public sealed class GuessWhoIcon : OwnCurrencyEventIcon, IEventReceiver<RecurringEvent.EventItemsDroppedBySpawner>
{
    public void OnEvent(RecurringEvent.EventItemsDroppedBySpawner e)
    {
        if (e.EventId != Handler.ID)
            return;
        var spawnerPosition = CurrentGame.ShownBoard!.Grid.GetWorldPosition(e.SpawnerCoordinate);
        FlyGainedCurrencyToIcon(e.Amount, spawnerPosition, riseHeight: 1.1f, onLanded: null);
    }
}
