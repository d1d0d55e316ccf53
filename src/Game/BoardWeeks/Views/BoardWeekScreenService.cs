namespace RibbonRoom;

/// <summary>The board screen of an event. It also shows the event's name. The view applies the rest of the event's theme.</summary>
public class BoardWeekScreenService : BoardScreenService
{
    /// <summary>The ribbon with the event's name. It takes the place of the booster tray on boards without boosters.</summary>
    public Node NameRibbon = null!;
    public Label EventNameText = null!;

    protected override void UpdateEventBoardUI()
    {
        NameRibbon.SetActive(!BoardData!.ShowBoosters);
        EventNameText.Text = BoardData.EventData!.GetText("key_event_name");
    }
}
