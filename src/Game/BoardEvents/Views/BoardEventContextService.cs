namespace VevazAzovaz.BoardEvents;

/// <summary>Dresses the board screen in an event's look.</summary>
public class BoardEventContextService : GameplayContextService
{
    public Picture SceneBackground = null!;
    public Label EventName = null!;

    protected override void ArrangeBoardEventUIChanges(BoardConfigurableUIData? data)
    {
        SceneBackground.Sprite = data?.SceneBackground ?? SceneBackground.Sprite;
        EventName.Text = BoardData!.EventData!.Text("key_event_name");
    }
}
