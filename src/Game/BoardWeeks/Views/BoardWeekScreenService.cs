namespace RibbonRoom;

/// <summary>The board screen of an event, with the event's name.</summary>
public class BoardWeekScreenService : BoardScreenService
{
    /// <summary>The ribbon with the event's name, in place of the booster tray.</summary>
    public Node EventNameRibbon = null!;
    public Label EventNameText = null!;

    protected override void UpdateEventBoardUI()
    {
        EventNameRibbon.SetActive(!BoardData!.ShowBoosters);
        EventNameText.Text = BoardData.EventData!.GetText("key_event_name");
    }
}
