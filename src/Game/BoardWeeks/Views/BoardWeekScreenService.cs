namespace RibbonRoom;

/// <summary>The board screen of an event, which bears the event's name. What else it wears, its view names.</summary>
public class BoardWeekScreenService : BoardScreenService
{
    /// <summary>Lies where the tray of boosters is, on boards that have one.</summary>
    public Node NameRibbon = null!;
    public Label EventName = null!;

    protected override void UpdateEventBoardUI()
    {
        NameRibbon.SetActive(!BoardData!.ShowBoosters);
        EventName.Text = BoardData.EventData!.GetText("key_event_name");
    }
}
