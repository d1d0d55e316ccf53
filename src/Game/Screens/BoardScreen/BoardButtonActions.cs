namespace RibbonRoom;

/// <summary>Handles clicks on the buttons of the top bar and of the bottom row.</summary>
public class BoardButtonActions : GameComponent
{
    private static BoardSceneController SceneController => BoardSceneController.Instance!;

    public static void ShowWarning(Vector2 position, string text) => CurrentGame.WarningTexts.Show(position, text);

    public void OnInventoryClicked()
    {
        if (SceneState is not (BoardSceneController.State.GAMEPLAY_ACTIVE or BoardSceneController.State.TUTORIAL))
            return;
        if (!SceneController.BoardScreenView!.InventoryButton.IsInventoryUnlocked)
        {
            ShowWarning(SceneController.BoardScreenView!.InventoryButton.Node.WorldPosition, LocalizedTexts.Get("key_keepplayingtounlock"));
            return;
        }

        Tutorials.NotifyOfStepActionDone(TutorialStepId.OpenBag);
        Tutorials.NotifyOfStepActionDone(TutorialStepId.OpenBagForArchive);
        PopupManager.Open<InventoryPopup>(popup => popup.Initialize());
    }

    public void OpenHomeScreen() => SceneController.ScreenNavigator.OpenMetaScreen();

    /// <summary>
    /// Opens the shop and closes all popups except the first one, which stays open behind the shop. If the first popup is an
    /// <see cref="IReopensAfterShop"/>, it closes too, and opens again after the shop.
    /// </summary>
    public void OnGemCounterClicked()
    {
        if (PopupManager.IsPopupActive<ShopPopup>())
            return;
        var popups = PopupManager.GetActivePopups().ToList();
        var popupBehindShop = popups.FirstOrDefault();
        foreach (var laterPopup in popups.Skip(1).Reverse())
            laterPopup.Close();
        if (popupBehindShop is IReopensAfterShop reopeningPopup)
        {
            popupBehindShop.Close();
            reopeningPopup.ScheduleReopeningAfterShop();
        }

        ShopPopup.Open(new(IsOpenedByPlayer: true));
    }
}
