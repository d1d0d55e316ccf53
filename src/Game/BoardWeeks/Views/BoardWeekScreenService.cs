namespace RibbonRoom;

/// <summary>The board screen of an event, which also shows the event's name. The rest of the theme is set in the view.</summary>
public class BoardWeekScreenService : BoardScreenService
{
    /// <summary>The ribbon with the event's name. It takes the place of the booster tray on boards without boosters.</summary>
    public Node NameRibbon = null!;
    public Label EventName = null!;

    protected override void UpdateEventBoardUI()
    {
        NameRibbon.SetActive(!BoardData!.ShowBoosters);
        EventName.Text = BoardData.EventData!.GetText("key_event_name");
    }
}
