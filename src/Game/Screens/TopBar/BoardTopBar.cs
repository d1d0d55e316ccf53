namespace RibbonRoom;

/// <summary>The top bar above a board.</summary>
public class BoardTopBar : TopBarController, IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    public override bool IsOnHomeScreen => false;

    public void InitializeForBoard(BoardEvents.BoardInitialized e) => Initialize(e, e.EventEntity);

    public void OnEvent(CameraEvents.CameraChangeCompleted e)
    {
        if (e.CurrentCamera == e.CameraController.BoardCamera && PlayerAvatar != null && BoardEntity != null)
            XpBars.ShowXP(BoardEntity.User);
    }
}

/// <summary>The top bar above an event's board, which has no avatar and so no experience.</summary>
public class EventBoardTopBar : BoardTopBar
{
    protected override void OnStart()
    {
        PlayerAvatar?.Node.Destroy();
        PlayerAvatar = null;
    }
}
