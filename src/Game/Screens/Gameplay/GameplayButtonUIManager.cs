/*
 * Receives the clicks of the board screen's buttons and passes them to the info area, the sell
 * button, popups or ads. Most actions first check the game state: some accept play and tutorial,
 * others play alone. The accessors at the top assume a loaded scene with a board, so the handlers
 * must not run before that.
 */
namespace RibbonRoom;

/// <summary>What the buttons round the board do, and when they may.</summary>
public class GameplayButtonUIManager : BaseSubscriber
{
    private static SceneController Scene => SceneController.Instance!;
    private static BoardController BoardController => Scene.BoardController!;
    private static GameplayNonScaledCanvasView Strip => Scene.GameplayNonScaledCanvasView!;

    private bool IsPlaying => GameState == SceneController.State.GAMEPLAY_ACTIVE;
    private bool IsPlayingOrLearning => IsPlaying || GameState == SceneController.State.TUTORIAL;

    public static void ThrowWarning(Vector2 position, string text) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(position, text);

    public void InventoryClicked()
    {
        if (!IsPlayingOrLearning)
            return;
        // With an unlock level of 5, level 4 gets the warning over the button and level 5 opens
        // the bag.
        if (CurrentGame.Player!.User.Level < InventoryButtonController.UnlockLevel)
        {
            ThrowWarning(Scene.GameplayScaledCanvasView!.InventoryButton.Node.WorldPosition, LocalizedTexts.Get("key_keepplayingtounlock"));
            return;
        }

        Lessons.Finish(TutorialIndex.OpenBag);
        Lessons.Finish(TutorialIndex.OpenBagForArchive);
        PopupManager.Open<InventoryPopup>(popup => popup.Initialize());
    }

    public void SellButtonClicked() => Strip.SellButtonController.OnClick();

    public void UndoButtonClicked() => EventBus<CanvasEvent.UndoClicked>.Raise(new());

    public void SelectedItemInfoClicked()
    {
        if (Strip.InfoAreaController.SelectedItem?.ItemRuntimeData?.ItemEntity is { } entity)
            ItemTreePopup.Open(new ItemInfo(entity.SetID, entity.Level), entity: entity);
    }

    public void RewardedSkipClicked(bool isBubble)
    {
        // Stricter than AcceptPress: ads are not offered during a tutorial, and an item must be
        // selected.
        if (!IsPlaying || BoardController.SelectedPosition?.Item is not { } item)
            return;
        SoundRaiser.RaiseButtonPress();
        // Two non-bubble buttons share this handler, so the one now active is taken to be the one
        // pressed.
        var button =
            isBubble ? Strip.RewardedBubbleButton
            : Strip.RewardedButton.Node.Active ? Strip.RewardedButton
            : Strip.ChestRewardedButton;
        var prefix = isBubble ? ReportEvent.TriggerPrefix.Bubble : ReportEvent.TriggerPrefix.Spawner;
        // The callback is bound to the item selected at the press, so a later change of selection
        // does not redirect the reward.
        AdController.Watch(button.Node, $"{prefix.Value}_{item.ToItemInfo().GetActiveItemInfo()}", item.TakeClipReward);
    }

    public void GemSkipClicked()
    {
        if (AcceptPress())
            Strip.InfoAreaController.GemSkipClicked(BoardController);
    }

    public void BubblePopClicked()
    {
        if (AcceptPress())
            Strip.InfoAreaController.BubblePopClicked(BoardController);
    }

    public void OpenChestClicked()
    {
        if (AcceptPress())
            Strip.InfoAreaController.OpenChestClicked(BoardController);
    }

    public void JellySkipClicked()
    {
        // Unlike its neighbours, this is refused during a tutorial and raises no press sound here.
        if (IsPlaying)
            Strip.InfoAreaController.JellySkipClicked(BoardController);
    }

    public void OpenMetaScreen() => Scene.ScreenNavigator.OpenMetaScreen();

    /// <summary>Opens the shop over whatever is open; the popup that led there comes back afterwards.</summary>
    public void ClickGem()
    {
        if (PopupManager.IsPopupActive<ShopPopup>())
            return;
        // A copy, so that closing popups cannot disturb the loop or the check after it.
        var popups = PopupManager.GetActivePopups().ToList();
        // Closes from the last popup down to index 1: of three, numbers 2 and 1 go and 0 stays.
        for (var i = popups.Count - 1; i > 0; i--)
            popups[i].Close();
        // The remaining popup closes if it can return after the shop, and is told to do so; any
        // other kind stays open beneath the shop.
        if (popups is [IReturnsAfterShop returning, ..])
        {
            popups[0].Close();
            returning.OpenAgainLater();
        }

        ShopPopup.Open(new(IsUserClick: true));
    }

    /// <summary>
    /// Plays the press sound as a side effect, so call it once per click. A refused press is
    /// silent.
    /// </summary>
    private bool AcceptPress()
    {
        if (IsPlayingOrLearning)
            SoundRaiser.RaiseButtonPress();
        return IsPlayingOrLearning;
    }
}
