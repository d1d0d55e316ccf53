/*
 * Holds the selection of the info area and keeps its display in step with the board.
 * BoardInitialized supplies the board data and passes it to the four sub-panels; until then
 * UpdateItemInfo does nothing. SetSelectedItem is the common path for a new selection: it clears
 * the display, stores the item and shows it again. Afterwards the update methods refresh the same
 * item, so countdowns and offers follow its state. Board events clear the selection on removal or
 * undo and pause the refresh during a drag.
 */
namespace RibbonRoom;

/// <summary>The info area below the board. It shows the selected item and offers to skip its waiting times.</summary>
public partial class InfoAreaController
    : GameComponent,
        IEventReceiver<BoardEvents.ItemRemovalStarted>,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.UndoItemSale>
{
    public Node NoSelectionText = null!;
    public SelectedItemInfo SelectedItemInfo = null!;
    public BubbledItemInfo BubbledItemInfo = null!;
    public JellyItemInfo JellyItemInfo = null!;
    public ChestItemInfo ChestItemInfo = null!;
    public AdButton RechargeWithAdButtonView = null!;
    public GemPriceButton RechargeWithGemsButtonView = null!;
    public Node PopBubbleButton = null!;
    public InfoAreaCountdown Countdown = null!;
    public InfoAreaButtonHighlighter ButtonHighlighter = null!;
    public ChestLimitWarningAnimation ChestLimitWarningAnimation = null!;

    /// <summary>
    /// Null until BoardInitialized. UpdateItemInfo tests it before anything else, which also
    /// protects _boardEntity, since the two are set together.
    /// </summary>
    private BoardData? _boardData;
    private BoardEntity _boardEntity = null!;
    private bool _isItemDragged;

    public ItemController? SelectedItem { get; private set; }

    /// <summary>
    /// Looked up on each access, so it follows a change of the shown board instead of holding on to
    /// an old one.
    /// </summary>
    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static SellButtonController SellButtonController => SceneController.Instance!.SelectedItemButtons!.SellButtonController;
    private static BalanceValues BalanceValues => CurrentGame.Balance;

    protected override void OnStart()
    {
        base.OnStart();
        // Starts with the "no selection" text. This works before the board data arrives, because a
        // null item needs none.
        SetSelectedItem(null);
    }

    protected override void UpdateWhilePlaying()
    {
        // A drag leaves the display as it was until ItemDragStopped clears the flag.
        if (!_isItemDragged && !IsBubbleTutorialPending())
            UpdateItemInfo(SelectedItem);
    }

    protected override void UpdateDuringTutorial() => UpdateItemInfo(SelectedItem);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _boardData = e.BoardData;
        _boardEntity = e.BoardEntity;
        SelectedItemInfo.Initialize(this, e.BoardData);
        ChestItemInfo.Initialize(this, e.BoardData);
        JellyItemInfo.Initialize(this, e.BoardData);
        BubbledItemInfo.Initialize(this, e.BoardData);
    }

    /// <summary>
    /// For selections that others must hear about. The event goes out after the selection is
    /// stored, so receivers read the new item; SetSelectedItem on its own raises no event.
    /// </summary>
    public void SelectItemAndNotify(ItemController? item)
    {
        SetSelectedItem(item);
        EventBus<BoardEvents.InfoAreaItemChanged>.Raise(new());
    }

    public void OnEvent(BoardEvents.ItemRemovalStarted e)
    {
        // The removal of an item that isn't selected must not clear the player's selection.
        if (e.Item != SelectedItem)
            return;
        // Must come before the two calls below, since it hides the item info and shows the "no
        // selection" text. For a sold item, those calls reverse both.
        SetSelectedItem(null);
        // The name of a sold item stays visible next to the undo button.
        SetSelectedItemInfoVisible(e.IsSold);
        NoSelectionText.SetActive(!e.IsSold);
    }

    public void OnEvent(BoardEvents.ItemDragStarted e) => _isItemDragged = true;

    public void OnEvent(BoardEvents.ItemDragStopped e) => _isItemDragged = false;

    public void OnEvent(BoardEvents.UndoItemSale e) => SetSelectedItem(null);

    public void SetSelectedItem(ItemController? item)
    {
        // Clearing first removes the previous item's panels even when the new item is null, as
        // UpdateItemInfo returns early then and would leave them up.
        HideAllPanels(hidesSelectedItemInfo: true);
        SelectedItem = item;
        UpdateItemInfo(item);
        // Set after the update, because UpdateItemInfo can call HideAllPanels, which switches this
        // text off.
        NoSelectionText.SetActive(item == null);
        SetSelectedItemInfoVisible(item != null);
    }

    public void HideAllPanels(bool hidesSelectedItemInfo)
    {
        NoSelectionText.SetActive(false);
        ChestItemInfo.Node.SetActive(false);
        BubbledItemInfo.Node.SetActive(false);
        JellyItemInfo.Node.SetActive(false);
        PopBubbleButton.SetActive(false);
        RechargeWithGemsButtonView.Hide();
        RechargeWithAdButtonView.Hide();
        Countdown.Hide();
        SelectedItemInfo.ShowHint(null);
        // With false, the item's name and the sell button keep their present state; UpdateItemInfo
        // relies on this while an undo is offered.
        if (!hidesSelectedItemInfo)
            return;
        SetSelectedItemInfoVisible(false);
        SellButtonController.Node.SetActive(false);
    }

    public void SetSelectedItemInfoVisible(bool isVisible) => SelectedItemInfo.Node.SetActive(isVisible);

    /// <summary>Highlights the buttons for the selected item after a double click.</summary>
    public void HighlightVisibleButtons()
    {
        ButtonHighlighter.HighlightButtons(RechargeWithAdButtonView, RechargeWithGemsButtonView);
        ButtonHighlighter.HighlightButtons(BubbledItemInfo.PopWithAdButton, BubbledItemInfo.PopWithGemsButton);
        ButtonHighlighter.HighlightButtons(
            ChestItemInfo.SkipWithAdButton,
            ChestItemInfo.StartUnlockingButton,
            ChestItemInfo.SkipWithGemsButton
        );
        if (JellyItemInfo.ShouldHighlightButton())
            ButtonHighlighter.HighlightButtons(JellyItemInfo.FreeItemWithGemsButton);
    }

    // True if the bubble tutorial is pending for the selected item. The info area is not updated then, because each update would start the
    // tutorial again.
    private bool IsBubbleTutorialPending() =>
        SelectedItem?.ItemRuntimeData?.ItemEntity is { IsBubbled: true }
        && !BoardController.IsEventBoard
        && Tutorials.IsStepPending(TutorialStepId.PopBubble);
}
