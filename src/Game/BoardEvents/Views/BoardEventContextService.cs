namespace VevazAzovaz.BoardEvents;

/// <summary>The board screen of an event, which bears the event's name. What else it wears, its view names.</summary>
public class BoardEventContextService : GameplayContextService
{
    public Label EventName = null!;

    protected override void ArrangeBoardEventUIChanges() => EventName.Text = BoardData!.EventData!.Text("key_event_name");
}
