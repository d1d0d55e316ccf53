/*
 * Sells the selected item on a click and swaps places with the undo button. OnClicked checks the
 * player's level, then whether the item can be acted on, then whether it is sellable, and hands
 * the sale to the board. The resulting ItemSold event hides this button and opens the undo button,
 * which closes when the undo period ends or another item is selected. The other events only
 * refresh the button's look.
 */
namespace RibbonRoom;

/// <summary>The button that sells the selected item. After a sale, the undo button takes its place.</summary>
public class SellButtonController
    : GameComponent,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.UndoPeriodEnded>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.SelectedItemChanged>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>
{
    private const int MinPlayerLevelForSelling = 2;

    public UndoSaleButton UndoButton = null!;
    public Sprite EnabledSellButtonSprite = null!;
    public Sprite DisabledSellButtonSprite = null!;
    public Picture SellButtonImage = null!;

    private static BoardController Board => CurrentGame.ShownBoard!;
    /// <summary>
    /// On the main board, level 1 is refused and level 2 may sell; event boards ignore the level.
    /// </summary>
    private static bool IsSellingUnlocked => Board.IsEventBoard || CurrentGame.PlayerLevel >= MinPlayerLevelForSelling;

    private static ItemController? SelectedItem => Board.Selection.SelectedItem;

    public void OnClicked()
    {
        // The level is checked before the selection, so the hint appears even when nothing is
        // selected. A prevented item gives no message, whereas an unsellable one gives a warning.
        if (!IsSellingUnlocked)
            ShowWarning("key_keepplayingtounlock");
        else if (SelectedItem is { } item && !IsSellingPrevented(item))
            TrySellItem(item);
    }

    public void OnEvent(BoardEvents.ItemSold e)
    {
        Node.SetActive(false);
        UndoButton.Open();
    }

    public void OnEvent(BoardEvents.UndoPeriodEnded e) => UndoButton.Close();

    public void OnEvent(BoardEvents.SelectedItemChanged e)
    {
        // When the selection becomes empty, the undo button stays open, so losing the sold item's
        // selection does not hide it.
        var isSellButtonShownAgain = SelectedItem != null;
        if (isSellButtonShownAgain)
            UndoButton.CloseWithoutAnimation();
        UpdateAppearance();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateAppearance();

    public void OnEvent(BoardEvents.BubbleDestroyed e) => UpdateAppearance();

    public void OnEvent(BoardEvents.JellyDestroyed e) => UpdateAppearance();

    private static bool IsSellingPrevented(ItemController item) => !item.Node.Active || !item.IsPointerEnabled() || !item.Locks.CanSell();

    private void TrySellItem(ItemController item)
    {
        if (item.IsSellable())
            Board.Sales.SellItem(item);
        else
            ShowWarning("key_cantremove");
    }

    private void UpdateAppearance()
    {
        // With no selected item, or one whose set id is 0, the button keeps its last look. The
        // look is no guard: OnClicked repeats the checks.
        if (SelectedItem is not { ItemRuntimeData.ItemEntity.SetID: not 0 } item)
            return;
        var isSellable = IsSellingUnlocked && item.IsSellable();
        SellButtonImage.Sprite = isSellable ? EnabledSellButtonSprite : DisabledSellButtonSprite;
        Node.GetComponent<Button>()!.SetContentDimmed(!isSellable);
    }

    private void ShowWarning(string textKey) => BoardButtonActions.ShowWarning(Node.WorldPosition, LocalizedTexts.Get(textKey));
}
