/*
 * Shows the booster popup, which is a panel of the gameplay canvas and not built by the factory.
 * The router opens it when a booster becomes active, and DismissBoosterPopup takes it down again.
 * The notice for an unusable booster is an ordinary factory popup.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    private static BoosterActivePopup BoosterPanel => SceneController.Instance!.GameplayScaledCanvasView.BoosterActivePopup;

    public static void ShowBoosterPopup(BoosterItemController controller, BoosterEntity entity) =>
        ShowNow(() =>
        {
            // Factory.Show is bypassed, so the panel is registered as active and its show event is
            // sent by hand. DismissBoosterPopup must undo the registration.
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

    public static void ShowNotUsableBooster(BoosterItemData boosterItemData, BoosterItemController controller, string notUsableText) =>
        ShowNow(() =>
            Factory.Show<BoosterNotUsablePopup>(
                true,
                popup => popup.Initialize(boosterItemData, controller, notUsableText),
                options: new() { UseSoundHapticOnClick = false }
            )
        );
}

public sealed partial class PopupManagerRouter : IEventReceiver<BoardEvent.BoosterPanelStatusChange>
{
    public void OnEvent(BoardEvent.BoosterPanelStatusChange e)
    {
        // Raised for both states and negated: an active booster sends false.
        EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(!e.BoosterActive));
        // An event with an active booster must carry both its controller and its entity.
        if (e.BoosterActive)
            PopupManager.ShowBoosterPopup(e.BoosterItemController!, e.BoosterEntity!);
    }
}
