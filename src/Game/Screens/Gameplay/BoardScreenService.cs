/*
 * Wires both canvas views to one button manager on start, keeps the data of the board last
 * initialized, and switches the board's items between playable and frozen through
 * ArrangeGameplayStatus.
 */
namespace RibbonRoom;

/// <summary>Ties the board screen's buttons to their actions, and holds the board still under popups.</summary>
public partial class BoardScreenService : SceneService<BoardScreenService>, IEventReceiver<BoardEvent.InitializeBoard>
{
    public GameplayScaledCanvasView ScaledCanvasView = null!;
    public GameplayNonScaledCanvasView NonScaledCanvasView = null!;
    public GameplayButtonUIManager GameplayButtonUIManager = null!;

    public BoardData? BoardData { get; private set; }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        BoardData = e.BoardData;
        ArrangeBoardEventUIChanges();
    }

    public void ArrangeGameplayStatus(bool enableGameplay, bool sendEvent)
    {
        // Raised before the board is looked up, so listeners hear of the change even when no board
        // is shown.
        if (sendEvent)
            EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(enableGameplay));
        if (CurrentGame.ShownBoard?.Node is not { } board)
            return;
        // Both loops reach active nodes alone; an item that is inactive now keeps its former
        // status and must get its own when it appears.
        foreach (var trigger in board.GetAllInChildren<OverlapTrigger>(activeOnly: true))
            trigger.Enabled = enableGameplay;
        var status = enableGameplay ? DraggableItem.InteractionStatus.ACTIVE : DraggableItem.InteractionStatus.NONCLICKABLE;
        foreach (var movable in board.GetAllInChildren<DraggableItem>(activeOnly: true))
            movable.SetInteractionStatus(status);
    }

    /// <summary>
    /// Hook for subclasses; it runs after BoardData has been set, so they can read it.
    /// </summary>
    protected virtual void ArrangeBoardEventUIChanges() { }

    protected override void OnStart()
    {
        base.OnStart();
        ScaledCanvasView.Initialize(GameplayButtonUIManager);
        NonScaledCanvasView.Initialize(GameplayButtonUIManager);
    }
}
