namespace RibbonRoom;

/// <summary>The top bar above a board.</summary>
public class GameplayCollectableController : BaseCollectableController, IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    public override bool IsMeta => false;

    public void InitializeFromUserInfo(BoardEvent.InitializeBoard e) => Initialize(e, e.EventEntity);

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        if (e.CurrentCamera == e.CameraController.GameplayCamera && AvatarButtonController != null && BoardEntity != null)
            XpBars.Reset(BoardEntity.User);
    }
}

/// <summary>The top bar above an event's board, which has no avatar and so no experience.</summary>
public class EventGameplayCollectableController : GameplayCollectableController
{
    protected override void OnStart()
    {
        AvatarButtonController?.Node.Destroy();
        AvatarButtonController = null;
    }
}
