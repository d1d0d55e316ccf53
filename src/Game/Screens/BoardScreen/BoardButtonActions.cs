namespace RibbonRoom;

/// <summary>Handles clicks on the buttons around the board, and decides when these clicks are allowed.</summary>
public class BoardButtonActions : GameComponent
{
    private static BoardSceneController SceneController => BoardSceneController.Instance!;
    private static BoardController BoardController => SceneController.BoardController!;
    private static SelectedItemButtons SelectedItemButtons => SceneController.SelectedItemButtons!;

    private bool IsBoardActive => SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE;
    private bool IsBoardOrTutorialActive => IsBoardActive || SceneState == BoardSceneController.State.TUTORIAL;

    public static void ShowWarning(Vector2 position, string text) => CurrentGame.WarningTexts.Show(position, text);

    public void OnInventoryClicked()
    {
        if (!IsBoardOrTutorialActive)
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

    public void OnSellClicked() => SelectedItemButtons.SellButtonController.OnClicked();

    public void OnUndoClicked()
    {
        if (IsBoardActive)
            BoardController.Sales.UndoLastSale(SelectedItemButtons.SellButton.Node);
    }

    public void OnItemInfoClicked()
    {
        if (SelectedItemButtons.SelectedItemInfoController.SelectedItem?.ItemRuntimeData?.ItemEntity is { } entity)
            ItemTreePopup.Open(new ItemInfo(entity.SetID, entity.Level), entity: entity);
    }

    public void OnAdButtonClicked(bool isForBubble)
    {
        if (!IsBoardActive || BoardController.Selection.SelectedPosition?.Item is not { } item)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        var prefix = isForBubble ? AnalyticsEvents.AnalyticsReasonPrefix.Bubble : AnalyticsEvents.AnalyticsReasonPrefix.Spawner;
        var reason = $"{prefix.Text}_{item.ToItemInfo().GetItemInCurrentChainVersion()}";
        AdController.ShowRewardedAdOrWarning(GetAdButton(isForBubble).Node, reason, new ItemAdReward(item).Grant);
    }

    private static Button GetAdButton(bool isForBubble)
    {
        if (isForBubble)
            return SelectedItemButtons.PopBubbleWithAdButton;
        var rechargeButton = SelectedItemButtons.RechargeSpawnerWithAdButton;
        return rechargeButton.Node.Active ? rechargeButton : SelectedItemButtons.SkipChestUnlockTimeWithAdButton;
    }

    public void OnSkipWaitWithGemsClicked()
    {
        if (TryAcceptClick())
            SelectedItemButtons.SelectedItemInfoController.OnSkipWaitWithGemsClicked(BoardController);
    }

    public void OnPopBubbleClicked()
    {
        if (TryAcceptClick())
            SelectedItemButtons.SelectedItemInfoController.OnPopBubbleClicked(BoardController);
    }

    public void OnUnlockChestClicked()
    {
        if (TryAcceptClick())
            SelectedItemButtons.SelectedItemInfoController.OnUnlockChestClicked(BoardController);
    }

    public void OnFreeFromJellyClicked()
    {
        if (IsBoardActive)
            SelectedItemButtons.SelectedItemInfoController.OnRemoveJellyClicked(BoardController);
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

    private bool TryAcceptClick()
    {
        if (IsBoardOrTutorialActive)
            SoundEffects.PlaySoundOfButtonPress();
        return IsBoardOrTutorialActive;
    }
}
