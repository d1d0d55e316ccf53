using Currency = VevazAzovaz.Model.BoardItemCollectable.CollectableType;

namespace VevazAzovaz.Screens;

/// <summary>The top bar above a board.</summary>
public class GameplayCollectableController : BaseCollectableController,
    IEventReceiver<CollectibleEvent.GetCollectibleImages>,
    IEventReceiver<CanvasEvent.StopBubbleTick>,
    IEventReceiver<TaskEvent.LastCoinArrived>,
    IEventReceiver<TaskEvent.LastEnergyArrived>,
    IEventReceiver<TaskEvent.LastGemArrived>,
    IEventReceiver<TaskEvent.LastXPArrived>,
    IEventReceiver<BoardEvent.SendOutPopupPurchaseRewards>,
    IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    private long? _stoppedTime;
    private string? _purchasedPackageID;

    public override bool IsMeta => false;

    public void InitializeFromUserInfo(BoardEvent.InitializeBoard e) => Initialize(e, e.EventEntity);

    public void OnEvent(CollectibleEvent.GetCollectibleImages e)
    {
        if (BoardData != null && GetIcon(e.Type) is { } icon) e.CollectableTarget(icon);
    }

    public void OnEvent(CanvasEvent.StopBubbleTick e) => _stoppedTime = e.StoppedTime;

    public void OnEvent(TaskEvent.LastCoinArrived e) => EndImpact(Currency.Coin);

    public void OnEvent(TaskEvent.LastEnergyArrived e) => EndImpact(Currency.Energy);

    public void OnEvent(TaskEvent.LastGemArrived e) => EndImpact(Currency.Gem);

    public void OnEvent(TaskEvent.LastXPArrived e) => EndImpact(Currency.XP);

    public void OnEvent(BoardEvent.SendOutPopupPurchaseRewards e)
    {
        if (BoardData == null) return;
        _purchasedPackageID = e.PackageID;
        ProcessPurchaseRewards(e.PackageID, e.IsShopPopup ? MasterController.Instance.MainBoardData : BoardData, null);
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        if (e.CurrentCamera == e.CameraController.GameplayCamera && AvatarButtonController != null && BoardEntity != null)
            XpBars.Reset(BoardEntity.User);
    }

    protected override void OnPurchasedGemsLanded()
    {
        // Gems that come without a stop before them must not hand the bubbles all the time since an older one.
        if (_stoppedTime is { } stopped) EventBus<CanvasEvent.ContinueBubbleTick>.Raise(new(DateUtils.CurrentMillisecond() - stopped));
        _stoppedTime = null;
        if (MetaData?.GetPackageFromID(_purchasedPackageID) is ShopGemPackage) PopupManager.InvokeForceTriggerPopups();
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
