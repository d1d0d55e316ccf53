/*
 * Keeps the info area in step with one item, held in _shownItem. ShowItem changes that item and
 * resets everything, then UpdatePanels fills in what the item's state allows. UpdatePanels also
 * runs regularly during play and tutorials, so prices and countdowns follow the state without
 * events, and it must be able to run repeatedly with the same result. Board events cover the rest:
 * the shown item's removal, the end of the undo period, and drags, which pause the updates during
 * normal play.
 */
namespace RibbonRoom;

/// <summary>The info area below the board. It describes the selected item, and shows what the player can do with it.</summary>
public class SelectedItemInfoController
    : GameComponent,
        IEventReceiver<BoardEvents.ItemRemovalStarted>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.UndoPeriodEnded>
{
    public Node NoItemSelectedText = null!;
    public SelectedItemNameAndLevel SelectedItemInfoPanel = null!;
    public SpawnerInfoPanel SpawnerInfoPanel = null!;
    public BubbledItemInfoPanel BubbledItemInfoPanel = null!;
    public JellyItemInfoPanel JellyItemInfoPanel = null!;
    public ChestInfoPanel ChestInfoPanel = null!;
    public Node OpenBubblePopupButton = null!;
    public SellButtonController SellButtonController = null!;
    public SelectedItemCountdown Countdown = null!;
    public SelectedItemButtonHighlighter ButtonHighlighter = null!;

    /// <summary>
    /// Null when nothing is selected. The item may also have left the board, which UpdatePanels
    /// checks for.
    /// </summary>
    private ItemController? _shownItem;
    private bool _isItemDragged;

    private static BoardController Board => CurrentGame.ShownBoard!;

    // True if a bubbled item is selected and the bubble tutorial has not started yet. The info area is not updated then, because each
    // update would start the tutorial again.
    private bool IsBubbleTutorialPending => _shownItem?.Entity is { IsBubbled: true } && Board.Tutorial.IsNextBubbleFree;

    protected override void OnStart()
    {
        base.OnStart();
        // Starts in the empty state, with the text for no selection and without offers.
        ShowItem(null);
    }

    protected override void UpdateWhilePlaying()
    {
        // Both conditions only pause the regular refresh. ShowItem still updates the panels
        // directly.
        if (!_isItemDragged && !IsBubbleTutorialPending)
            UpdatePanels();
    }

    /// <summary>
    /// Runs without the checks for drags and the pending bubble tutorial, so the area stays current
    /// while a tutorial is active.
    /// </summary>
    protected override void UpdateDuringTutorial() => UpdatePanels();

    public void OnEvent(BoardEvents.ItemRemovalStarted e)
    {
        // Other items can leave the board without changing what is shown.
        if (e.Item != _shownItem)
            return;
        // Has to come first, since it hides the name that the lines below may show again. The
        // name's text survives, because UpdatePanels returns early when there is no item.
        ShowItem(null);
        // Keeps showing the name of a sold item next to the undo button.
        var showsUndoButton = e.IsSold && Board.LastSale.CanUndo;
        SelectedItemInfoPanel.Node.SetActive(showsUndoButton);
        NoItemSelectedText.SetActive(!showsUndoButton);
    }

    public void OnEvent(BoardEvents.ItemDragStarted e) => _isItemDragged = true;

    public void OnEvent(BoardEvents.ItemDragStopped e) => _isItemDragged = false;

    /// <summary>
    /// Rebuilds the area without the undo state. If nothing is selected, this replaces the sold
    /// item's name with the text for no selection.
    /// </summary>
    public void OnEvent(BoardEvents.UndoPeriodEnded e) => ShowItem(_shownItem);

    public void ShowItem(ItemController? item)
    {
        _shownItem = item;
        // Everything is hidden before UpdatePanels runs, because that method returns early for
        // null or for an item off the board and would leave the old offers visible.
        HideButtonsAndHint();
        SellButtonController.Node.SetActive(false);
        SelectedItemInfoPanel.Node.SetActive(item != null);
        NoItemSelectedText.SetActive(item == null);
        UpdatePanels();
    }

    /// <summary>Updates the prices, the countdown and the offered actions, which depend on the item's state.</summary>
    public void UpdatePanels()
    {
        if (_shownItem is not { IsOnBoard: true } item)
            return;
        var canUndoSale = Board.LastSale.CanUndo;
        // With this setting, a bubble is popped through a popup that opens from its own button,
        // and the sell button is hidden meanwhile.
        var asksBeforeBubblePop = item.Entity.IsBubbled && Board.BoardData.ItemSetsConfig.UseVariantItemDictionary;
        SellButtonController.Node.SetActive(!asksBeforeBubblePop && !canUndoSale);
        SelectedItemInfoPanel.ShowForItem(item);
        // The undo button needs the space, so the offers go while the name and level set above
        // remain.
        if (canUndoSale)
        {
            HideButtonsAndHint();
            return;
        }

        var panel = FindPanelWithActions(item);
        // The panel is compared as well, because an empty spawner in a bubble gets the spawner
        // panel and must not show this button too.
        OpenBubblePopupButton.SetActive(asksBeforeBubblePop && panel == BubbledItemInfoPanel);
        ShowOnlyPanel(panel);
        if (panel != null)
            panel.ShowForItem(item);
        else
            Countdown.Hide();
        // Independent of the chosen panel, so a bubbled item under jelly can show both offers.
        var canRemoveJelly = item.Entity.IsJelly && Board.BoardData.GetGemPriceToRemoveJelly(item.Entity) > 0;
        JellyItemInfoPanel.Node.SetActive(canRemoveJelly);
        if (canRemoveJelly)
            JellyItemInfoPanel.ShowForItem(item);

        var isUnlockedChest = panel == ChestInfoPanel && item.Entity.ChestState == ChestState.CHARGED;
        // The hint shares its space with the offers. A charged chest has no buttons left and can
        // show one, but a waiting or charging chest can't.
        var hasSpaceForHint = !canRemoveJelly && (panel == null || isUnlockedChest);
        if (hasSpaceForHint)
            SelectedItemInfoPanel.ShowHint(item);
        else
            SelectedItemInfoPanel.HideHint();
        // Hides the level of a chest that is being unlocked, because the countdown needs the space.
        SelectedItemInfoPanel.LevelText.Node.SetActive(panel != ChestInfoPanel || item.Entity.ChestState != ChestState.CHARGING);
    }

    /// <summary>Highlights the buttons for the selected item after a double click.</summary>
    public void HighlightVisibleButtons()
    {
        // Passes buttons of all panels, whatever is selected, because the highlighter skips those
        // that are not visible.
        ButtonHighlighter.HighlightButtons(
            SpawnerInfoPanel.RechargeSpawnerWithAdButtonView,
            SpawnerInfoPanel.RechargeSpawnerWithGemsButtonView
        );
        ButtonHighlighter.HighlightButtons(BubbledItemInfoPanel.PopWithAdButton, BubbledItemInfoPanel.PopWithGemsButton);
        ButtonHighlighter.HighlightButtons(
            ChestInfoPanel.SkipUnlockTimeWithAdButton,
            ChestInfoPanel.StartUnlockingButton,
            ChestInfoPanel.SkipUnlockTimeWithGemsButton
        );
        // The jelly button stays without highlight until the tutorial step about jelly is done.
        if (Board.Tutorial.IsStepDone(TutorialStepId.FirstJelly))
            ButtonHighlighter.HighlightButtons(JellyItemInfoPanel.RemoveJellyWithGemsButton);
    }

    /// <summary>
    /// Returns the one panel that fits, or null if the item has no such offer. The order matters:
    /// an empty spawner wins over its bubble, and the bubble wins over the chest inside it.
    /// </summary>
    private SelectedItemPanelBase? FindPanelWithActions(ItemController item)
    {
        if (item is { SpawnerReadiness: SpawnerReadiness.Empty, Entity.IsJelly: false })
            return SpawnerInfoPanel;
        if (item.Entity.IsBubbled)
            return BubbledItemInfoPanel;
        return item is { Data: ChestBoardItem, Entity.IsJelly: false } ? ChestInfoPanel : null;
    }

    private void ShowOnlyPanel(SelectedItemPanelBase? shownPanel)
    {
        // Leaves out JellyItemInfoPanel, which can be visible beside one of these and is switched
        // separately. Null matches none of them and hides them all.
        foreach (var panel in (ReadOnlySpan<SelectedItemPanelBase>)[SpawnerInfoPanel, BubbledItemInfoPanel, ChestInfoPanel])
            panel.Node.SetActive(panel == shownPanel);
    }

    private void HideButtonsAndHint()
    {
        ShowOnlyPanel(null);
        JellyItemInfoPanel.Node.SetActive(false);
        OpenBubblePopupButton.SetActive(false);
        Countdown.Hide();
        SelectedItemInfoPanel.HideHint();
    }
}
