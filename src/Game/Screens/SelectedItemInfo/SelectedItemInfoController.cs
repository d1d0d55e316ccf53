namespace RibbonRoom;

/// <summary>The info area below the board. It shows the selected item and offers to skip its waiting times.</summary>
public partial class SelectedItemInfoController
    : GameComponent,
        IEventReceiver<BoardEvents.ItemRemovalStarted>,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.UndoPeriodEnded>
{
    public Node NoItemSelectedText = null!;
    public SelectedItemNameAndLevel SelectedItemInfoPanel = null!;
    public BubbledItemInfoPanel BubbledItemInfoPanel = null!;
    public JellyItemInfoPanel JellyItemInfoPanel = null!;
    public ChestInfoPanel ChestInfoPanel = null!;
    public WatchAdButton RechargeSpawnerWithAdButtonView = null!;
    public GemPriceButton RechargeSpawnerWithGemsButtonView = null!;
    public Node OpenBubblePopupButton = null!;
    public SelectedItemCountdown Countdown = null!;
    public SelectedItemButtonHighlighter ButtonHighlighter = null!;

    private BoardData? _boardData;
    private PlayerSave _playerSave = null!;
    private bool _isItemDragged;

    public ItemController? SelectedItem { get; private set; }

    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static SellButtonController SellButtonController => BoardSceneController.Instance!.SelectedItemButtons!.SellButtonController;
    private static BalanceValues BalanceValues => CurrentGame.Balance;

    protected override void OnStart()
    {
        base.OnStart();
        SetSelectedItem(null);
    }

    protected override void UpdateWhilePlaying()
    {
        if (!_isItemDragged && !IsBubbleTutorialPending())
            ShowPanelsForItem(SelectedItem);
    }

    protected override void UpdateDuringTutorial() => ShowPanelsForItem(SelectedItem);

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _boardData = e.BoardData;
        _playerSave = e.PlayerSave;
        SelectedItemInfoPanel.Initialize(this, e.BoardData);
        ChestInfoPanel.Initialize(this, e.BoardData);
        JellyItemInfoPanel.Initialize(this, e.BoardData);
        BubbledItemInfoPanel.Initialize(this, e.BoardData);
    }

    public void SelectItemAndRaiseEvent(ItemController? item)
    {
        SetSelectedItem(item);
        EventBus<BoardEvents.SelectedItemChanged>.Raise(new());
    }

    public void OnEvent(BoardEvents.ItemRemovalStarted e)
    {
        if (e.Item != SelectedItem)
            return;
        SetSelectedItem(null);
        // Keeps showing the name of a sold item next to the undo button.
        var showsUndoButton = e.IsSold && BoardController.LastSale.CanUndo;
        SetSelectedItemInfoVisible(showsUndoButton);
        NoItemSelectedText.SetActive(!showsUndoButton);
    }

    public void OnEvent(BoardEvents.ItemDragStarted e) => _isItemDragged = true;

    public void OnEvent(BoardEvents.ItemDragStopped e) => _isItemDragged = false;

    public void OnEvent(BoardEvents.UndoPeriodEnded e) => SetSelectedItem(SelectedItem);

    public void SetSelectedItem(ItemController? item)
    {
        HidePanels(hidesSelectedItemInfo: true);
        SelectedItem = item;
        ShowPanelsForItem(item);
        NoItemSelectedText.SetActive(item == null);
        SetSelectedItemInfoVisible(item != null);
    }

    /// <summary>Highlights the buttons for the selected item after a double click.</summary>
    public void HighlightVisibleButtons()
    {
        ButtonHighlighter.HighlightButtons(RechargeSpawnerWithAdButtonView, RechargeSpawnerWithGemsButtonView);
        ButtonHighlighter.HighlightButtons(BubbledItemInfoPanel.PopWithAdButton, BubbledItemInfoPanel.PopWithGemsButton);
        ButtonHighlighter.HighlightButtons(
            ChestInfoPanel.SkipUnlockTimeWithAdButton,
            ChestInfoPanel.StartUnlockingButton,
            ChestInfoPanel.SkipUnlockTimeWithGemsButton
        );
        if (JellyItemInfoPanel.ShouldHighlightRemoveJellyButton())
            ButtonHighlighter.HighlightButtons(JellyItemInfoPanel.RemoveJellyWithGemsButton);
    }

    // True if a bubbled item is selected and the bubble tutorial has not started yet. The info area is not updated then, because each
    // update would start the tutorial again.
    private bool IsBubbleTutorialPending() =>
        SelectedItem?.ItemRuntimeData?.ItemEntity is { IsBubbled: true }
        && !BoardController.IsEventBoard
        && Tutorials.IsStepPending(TutorialStepId.PopBubble);
}
