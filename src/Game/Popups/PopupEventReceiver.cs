namespace RibbonRoom;

/// <summary>What the popups hear of the rest of the game.</summary>
public sealed class PopupEventReceiver
    : BaseSubscriber,
        IEventReceiver<PurchaseEvent.PurchaseResult>,
        IEventReceiver<PurchaseEvent.InsufficientGemOpenShopPopup>,
        IEventReceiver<BoardEvent.ApplicationPause>,
        IEventReceiver<BoardEvent.BoosterPanelStatusChange>,
        IEventReceiver<CameraEvent.CameraChangeCompletedPostEvent>
{
    /// <summary>The features see first what has changed meanwhile.</summary>
    private const float WelcomeDelay = 1;

    public void OnEvent(PurchaseEvent.PurchaseResult e)
    {
        if (e.IsSuccess)
            PopupManager.Manners.Purchased();
    }

    public void OnEvent(PurchaseEvent.InsufficientGemOpenShopPopup e) =>
        ShopPopup.Open(new(IsUserClick: false, GemAmountRequired: Math.Max(0, e.GemAmountRequired), IsInventory: e.IsInventory));

    public void OnEvent(BoardEvent.ApplicationPause e)
    {
        if (e.PauseStatus || e.ElapsedTimeInPause < AutoPopupRules.SittingBreakMs)
            return;
        PopupManager.Manners.EndSitting();
        Tween.After(WelcomeDelay, PopupManager.LookAgain, Node);
    }

    public void OnEvent(BoardEvent.BoosterPanelStatusChange e)
    {
        EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(!e.BoosterActive));
        if (e.BoosterActive)
            BoosterActivePopup.Open(e.BoosterItemController!, e.BoosterEntity!);
    }

    public void OnEvent(CameraEvent.CameraChangeCompletedPostEvent e)
    {
        if (CurrentGame.ShownBoard?.EventEntity is { IsProgressPopupShown: false })
            PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize(), byItself: true);
        if (CurrentGame.IsBoardShown)
            PopupManager.Manners.EndVisit();
        // Whoever went elsewhere has done without what was to return after the shop.
        PopupManager.Forget<IReturnsAfterShop>();
        PopupManager.ForgetOtherScreens();
    }
}
