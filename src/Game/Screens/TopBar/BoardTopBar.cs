namespace RibbonRoom;

public class BoardTopBar : TopBarController, IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    public override bool IsOnHomeScreen => false;

    public void InitializeForBoard(BoardEvents.BoardInitialized e) => Initialize(e, e.EventEntity);

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        if (e.CameraOfNewScreen == e.CameraController.BoardCamera && PlayerAvatar != null && PlayerSave != null)
            XpBars.ShowXP(PlayerSave.User);
    }
}

/// <summary>The top bar of an event board, which has no avatar and no experience bar.</summary>
public class EventBoardTopBar : BoardTopBar
{
    protected override void OnStart()
    {
        PlayerAvatar?.Node.Destroy();
        PlayerAvatar = null;
    }
}
