namespace RibbonRoom;

/// <summary>The button that sells or removes the selected item. The player can undo this until the next click.</summary>
public partial class SellButtonController
    : GameComponent,
        IEventReceiver<BoardEvents.ItemSaleStarted>,
        IEventReceiver<ScreenEvents.UndoClicked>,
        IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<ScreenEvents.ClickedOutsideUndoButton>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.SelectedItemChanged>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>
{
    public Node UndoButton = null!;
    public Sprite EnabledSellButtonSprite = null!;
    public Sprite DisabledSellButtonSprite = null!;
    public Picture SellButtonImage = null!;
    public UndoButtonAnimation UndoButtonAnimation = null!;

    private ButtonState _buttonState;

    public enum ButtonState
    {
        Off,
        Undo,
    }

    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static PlayerSave PlayerSave => CurrentGame.Player!;
    private static bool IsSellingUnlocked => BoardController.IsEventBoard || HasPlayerReachedLevelForSelling();

    public static bool HasPlayerReachedLevelForSelling() => PlayerSave.User.Level > 1;

    public static ItemController? FindSelectedItem() =>
        BoardSceneController.Instance?.SelectedItemButtons?.SelectedItemInfoController.SelectedItem;

    public bool IsUndoButtonShown() => _buttonState == ButtonState.Undo;

    /// <summary>True while the animation of a removed item is playing.</summary>
    public bool IsSoldItemDisappearing => _itemRemovalTween != null;

    public void OnClicked()
    {
        if (!IsSellingUnlocked)
            ShowWarning("key_keepplayingtounlock");
        else if (IsUndoButtonShown())
            UndoSale();
        else if (FindSelectedItem() is { } item && !IsSellingPrevented(item))
            TrySellItem(item);
    }

    public void OnEvent(ScreenEvents.UndoClicked e) => UndoSale();

    public void OnEvent(ScreenEvents.ClickedOutsideUndoButton e)
    {
        if (_undoableSale != null)
            EndUndoPeriod();
    }

    public void OnEvent(BoardEvents.ItemsAboutToMerge e) => HideUndoButton();

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateUI();

    public void OnEvent(BoardEvents.SelectedItemChanged e) => UpdateUI();

    public void OnEvent(BoardEvents.BubbleDestroyed e) => UpdateUI();

    public void OnEvent(BoardEvents.JellyDestroyed e) => UpdateUI();

    private static bool IsSellingPrevented(ItemController item) =>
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

    private void UpdateUI()
    {
        if (FindSelectedItem() is { ItemRuntimeData.ItemEntity.SetID: not 0 } item)
            UpdateSellButton(IsSellingUnlocked && item.IsSellable());
    }

    private void UpdateSellButton(bool isSellable)
    {
        SellButtonImage.Sprite = isSellable ? EnabledSellButtonSprite : DisabledSellButtonSprite;
        Node.GetComponent<Button>()!.SetContentDimmed(!isSellable);
    }

    private void ShowWarning(string textKey) => BoardButtonActions.ShowWarning(Node.WorldPosition, LocalizedTexts.Get(textKey));
}
