namespace RibbonRoom;

/// <summary>Removes the selected item. The player can undo this until the next click.</summary>
public partial class SellButtonController
    : GameComponent,
        IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<CanvasEvents.UndoClicked>,
        IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<CanvasEvents.ClickedOutsideUndo>,
        IEventReceiver<TaskEvents.LevelUpClosed>,
        IEventReceiver<BoardEvents.InfoAreaItemChanged>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>
{
    public Node UndoButton = null!;
    public Sprite SellSpriteActive = null!;
    public Sprite SellSpriteInactive = null!;
    public Picture SellImage = null!;
    public UndoButtonAnimation UndoButtonAnimation = null!;

    private ButtonState _state;

    public enum ButtonState
    {
        Off,
        Undo,
    }

    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static BoardEntity Player => CurrentGame.Player!;
    private static bool IsSellingUnlocked => BoardController.IsEventBoard || HasPlayerReachedSellLevel();

    public static bool HasPlayerReachedSellLevel() => Player.User.Level > 1;

    public static ItemController? FindSelectedItem() => SceneController.Instance?.SelectedItemButtons?.InfoAreaController.SelectedItem;

    public bool IsUndoOffered() => _state == ButtonState.Undo;

    /// <summary>True while the animation of a removed item is playing.</summary>
    public bool IsItemDisappearing => _removalTween != null;

    public void OnClicked()
    {
        if (!IsSellingUnlocked)
            ShowWarning("key_keepplayingtounlock");
        else if (IsUndoOffered())
            UndoSale();
        else if (FindSelectedItem() is { } item && !IsSellBlocked(item))
            TrySellItem(item);
    }

    public void OnEvent(CanvasEvents.UndoClicked e) => UndoSale();

    public void OnEvent(CanvasEvents.ClickedOutsideUndo e)
    {
        if (_undoableSale != null)
            EndUndoOffer();
    }

    public void OnEvent(BoardEvents.ItemsAboutToMerge e) => HideUndoButton();

    public void OnEvent(TaskEvents.LevelUpClosed e) => UpdateUI();

    public void OnEvent(BoardEvents.InfoAreaItemChanged e) => UpdateUI();

    public void OnEvent(BoardEvents.BubbleDestroyed e) => UpdateUI();

    public void OnEvent(BoardEvents.JellyDestroyed e) => UpdateUI();

    private static bool IsSellBlocked(ItemController item) =>
        item.ItemRuntimeData is not { } runtime
        || !item.Node.Active
        || !item.IsPointerEnabled()
        || runtime.IsSellingPrevented()
        || runtime.IsFlyingToTask;

    private void TrySellItem(ItemController item)
    {
        HideUndoButtonAnimated();
        if (item.IsSellable())
            item.Sell();
        else
            ShowWarning("key_cantremove");
    }

    public void HideUndoButtonAnimated()
    {
        _state = ButtonState.Off;
        UndoButtonAnimation.HideUndoButton(UndoButton);
    }

    public void HideUndoButton()
    {
        UndoButton.KillTweens();
        UndoButton.SetActive(false);
        _state = ButtonState.Off;
    }

    private void UpdateUI()
    {
        if (FindSelectedItem() is { ItemRuntimeData.ItemEntity.SetID: not 0 } item)
            UpdateSellButton(IsSellingUnlocked && item.IsSellable());
    }

    private void UpdateSellButton(bool isSellable)
    {
        SellImage.Sprite = isSellable ? SellSpriteActive : SellSpriteInactive;
        Node.GetComponent<Button>()!.SetContentDisabled(!isSellable);
    }

    private void ShowWarning(string textKey) => BoardButtonActions.ShowWarning(Node.WorldPosition, LocalizedTexts.Get(textKey));
}
