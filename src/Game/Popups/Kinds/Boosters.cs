namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    private static BoosterActivePopup BoosterPanel => SceneController.Instance!.GameplayScaledCanvasView.BoosterActivePopup;

    public static void ShowBoosterPopup(BoosterItemController controller, BoosterEntity entity) => ShowNow(PopupType.BoosterPopup, () =>
        {
            Service.AddToActivePopups(BoosterPanel);
            BoosterPanel.Initialize(controller, entity);
            BoosterPanel.Show();
            PopupFactory.SendShowFirebaseEvents(BoosterPanel, true);
        });

    public static void DismissBoosterPopup(bool isBoosterUsed)
    {
        Service.RemoveFromActivePopups(BoosterPanel);
        BoosterPanel.Dismiss(isBoosterUsed);
        BoosterPanel.SendDismissEvent();
    }

    public static void ShowBoosterBuy(BoosterItemData boosterItemData, bool userClick) =>
        ShowNow(PopupType.BoosterBuy, () => Factory.ShowBoosterBuyPopup(boosterItemData, userClick));

    public static void EnqueueBoosterBuy(BoosterItemData boosterItemData) =>
        EnqueueForced(PopupType.BoosterBuy, () => Factory.ShowBoosterBuyPopup(boosterItemData, false));

    public static void ShowNotUsableBooster(BoosterItemData boosterItemData, BoosterItemController controller, string notUsableText) =>
        ShowNow(PopupType.BoosterNotUsable, () =>
            Factory.Show<BoosterNotUsablePopup>(
                true,
                popup => popup.Initialize(boosterItemData, controller, notUsableText),
                options: new() { UseSoundHapticOnClick = false }
            )
        );
}

public sealed partial class PopupFactory
{
    public void ShowBoosterBuyPopup(BoosterItemData boosterItemData, bool userClick) =>
        Show<BoosterBuyPopup>(userClick, popup => popup.Initialize(boosterItemData, Board.BoardEntity, Board.BoardData));
}

public sealed partial class PopupManagerRouter : IEventReceiver<BoardEvent.BoosterPanelStatusChange>
{
    public void OnEvent(BoardEvent.BoosterPanelStatusChange e)
    {
        EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(!e.BoosterActive));
        if (e.BoosterActive)
            PopupManager.ShowBoosterPopup(e.BoosterItemController!, e.BoosterEntity!);
    }
}
