/*
 * Decides what a press on the sell button means, and keeps the button's look in step with the
 * selection. OnClick warns, undoes or sells; selling leads through the item to the SellItemTrial
 * event, whose handling sets the Undo state. A tap elsewhere, a merge or an undo ends that state.
 * Level-ups, selection changes and destroyed bubbles or jellies refresh the sprite.
 */
namespace RibbonRoom;

/// <summary>Removes the selected item and offers to bring it back until the player's next tap.</summary>
public partial class SellButtonController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.SellItemTrial>,
        IEventReceiver<CanvasEvent.UndoClicked>,
        IEventReceiver<BoardEvent.Merge>,
        IEventReceiver<CanvasEvent.NonUndoClicked>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<BoardEvent.ActiveInfoItemChange>,
        IEventReceiver<BoardEvent.BubbleDestroyed>,
        IEventReceiver<BoardEvent.JellyDestroyed>
{
    public Node UndoButton = null!;
    public Sprite SellSpriteActive = null!;
    public Sprite SellSpriteInactive = null!;
    public Picture SellImage = null!;
    public SellButtonAnimationController ScaleAnimController = null!;

    private ButtonState _state;

    public enum ButtonState
    {
        Off,
        Undo,
    }

    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static BoardEntity Player => CurrentGame.Player!;
    /// <summary>
    /// Event boards skip the level rule.
    /// </summary>
    private static bool IsUnlocked => BoardController.IsEventBoard || IsLevelEnoughForSellButton();

    /// <summary>
    /// Level 1 is locked, level 2 is enough.
    /// </summary>
    public static bool IsLevelEnoughForSellButton() => Player.User.Level > 1;

    public static ItemController? GetSelectedItem() =>
        SceneController.Instance?.GameplayNonScaledCanvasView?.InfoAreaController.SelectedItem;

    public bool IsUndoUp() => _state == ButtonState.Undo;

    /// <summary>The item is still on its way out.</summary>
    public bool IsRemoving => _removal != null;

    /// <summary>
    /// The order matters: a locked button warns before anything else, and an open undo takes
    /// precedence over selling the item now selected.
    /// </summary>
    public void OnClick()
    {
        if (!IsUnlocked)
            Warn("key_keepplayingtounlock");
        else if (IsUndoUp())
            ProcessUndo();
        else if (GetSelectedItem() is { } item && !PreventSell(item))
            Sell(item);
    }

    public void OnEvent(CanvasEvent.UndoClicked e) => ProcessUndo();

    public void OnEvent(CanvasEvent.NonUndoClicked e)
    {
        // Such taps also arrive with no sale open, and then there is nothing to close.
        if (_sale != null)
            ProcessNonUndo();
    }

    /// <summary>
    /// Withdraws the offer without closing the sale record; if the item is still animating,
    /// FinishRemoval sees the state Off and closes it.
    /// </summary>
    public void OnEvent(BoardEvent.Merge e) => WithdrawUndo();

    public void OnEvent(TaskEvent.LevelUpDismissed e) => UpdateUI();

    public void OnEvent(BoardEvent.ActiveInfoItemChange e) => UpdateUI();

    public void OnEvent(BoardEvent.BubbleDestroyed e) => UpdateUI();

    public void OnEvent(BoardEvent.JellyDestroyed e) => UpdateUI();

    /// <summary>
    /// Refuses silently, in contrast to an unsellable item, which gets a warning in Sell. It covers
    /// items that are inactive, cannot be touched, or are on their way to a task.
    /// </summary>
    private static bool PreventSell(ItemController item) =>
        item.ItemRuntimeData is not { } runtime
        || !item.Node.Active
        || !item.IsColliderEnabled()
        || runtime.PreventItemSell()
        || runtime.IsFlyingToTask;

    private void Sell(ItemController item)
    {
        // Must precede item.Sell, whose handling may set the state to Undo; resetting afterwards
        // would take the new offer away.
        ResetButtons();
        if (item.IsSellable())
            item.Sell();
        else
            Warn("key_cantremove");
    }

    /// <summary>
    /// Closes the undo button through its animation and leaves _sale alone; CloseSale clears both.
    /// </summary>
    public void ResetButtons()
    {
        _state = ButtonState.Off;
        ScaleAnimController.CloseUndoButton(UndoButton);
    }

    public void WithdrawUndo()
    {
        // Running tweens are stopped first, so an opening animation cannot go on changing the
        // hidden button.
        UndoButton.KillTweens();
        UndoButton.SetActive(false);
        _state = ButtonState.Off;
    }

    private void UpdateUI()
    {
        // With nothing selected, or a set ID of 0, the button keeps its last look.
        if (GetSelectedItem() is { ItemRuntimeData.ItemEntity.SetID: not 0 } item)
            ShowSellable(IsUnlocked && item.IsSellable());
    }

    /// <summary>
    /// Changes the look alone; OnClick makes its own checks, so a muted button can still answer
    /// with a warning.
    /// </summary>
    private void ShowSellable(bool sellable)
    {
        SellImage.Sprite = sellable ? SellSpriteActive : SellSpriteInactive;
        Node.Get<Button>()!.MuteContent(!sellable);
    }

    private void Warn(string key) => GameplayButtonUIManager.ThrowWarning(Node.WorldPosition, LocalizedTexts.Get(key));
}
