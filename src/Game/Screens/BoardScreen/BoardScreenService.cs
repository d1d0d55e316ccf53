namespace RibbonRoom;

/// <summary>Connects the board screen's buttons to their actions.</summary>
public partial class BoardScreenService : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public BoardScreenView BoardScreenView = null!;
    public SelectedItemButtons SelectedItemButtons = null!;
    public BoardButtonActions BoardButtonActions = null!;

    public BoardData? BoardData { get; private set; }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        BoardData = e.BoardData;
        UpdateEventBoardUI();
    }

    protected virtual void UpdateEventBoardUI() { }

    protected override void OnStart()
    {
        base.OnStart();
        BoardScreenView.Initialize(BoardButtonActions);
    }
}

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
