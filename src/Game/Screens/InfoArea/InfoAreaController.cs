namespace RibbonRoom;

/// <summary>The strip under the board: names the selected item and offers what ends its waits.</summary>
public partial class InfoAreaController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.BoardItemRemoved>,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<BoardEvent.ItemDragStarted>,
        IEventReceiver<BoardEvent.ItemDragStopped>,
        IEventReceiver<BoardEvent.UndoItemSell>
{
    public Node NotSelectedText = null!;
    public ActiveItemInfo ActiveItemInfo = null!;
    public BubbledItemInfo BubbledItemInfo = null!;
    public JellyItemInfo JellyItemInfo = null!;
    public ChestItemInfo ChestItemInfo = null!;
    public RewardedButtonView RewardedButtonView = null!;
    public GemSkipButtonView GemSkipButtonView = null!;
    public Node BubblePopButton = null!;
    public InfoAreaClock Clock = null!;
    public InfoAreaAnimationService InfoAreaAnimationService = null!;
    public WarningBoxAnimationController WarningBoxAnimationController = null!;

    private BoardData? _boardData;
    private BoardEntity _boardEntity = null!;
    private bool _hasDraggingItem;

    public ItemController? SelectedItem { get; private set; }

    private static BoardController BoardController => CurrentGame.ShownBoard!;
    private static SellButtonController SellButton => SceneController.Instance!.GameplayNonScaledCanvasView!.SellButtonController;
    private static BalanceValues Balance => CurrentGame.Balance;

    protected override void OnStart()
    {
        base.OnStart();
        ShowItemInfo(null);
    }

    protected override void UpdatePlayingTick()
    {
        if (!_hasDraggingItem && !BlockBubbledItemInfo())
            ShowSelectedItemInfo(SelectedItem);
    }

    protected override void UpdateTutorialTick() => ShowSelectedItemInfo(SelectedItem);

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        _boardData = e.BoardData;
        _boardEntity = e.BoardEntity;
        ActiveItemInfo.Initialize(this, e.BoardData);
        ChestItemInfo.Initialize(this, e.BoardData);
        JellyItemInfo.Initialize(this, e.BoardData);
        BubbledItemInfo.Initialize(this, e.BoardData);
    }

    public void Select(ItemController? item)
    {
        ShowItemInfo(item);
        EventBus<BoardEvent.ActiveInfoItemChange>.Raise(new());
    }

    public void OnEvent(BoardEvent.BoardItemRemoved e)
    {
        if (e.Item != SelectedItem)
            return;
        ShowItemInfo(null);
        // What was sold keeps its name beside the undo button.
        SetActiveItemInfoActiveness(e.IsItemSell);
        NotSelectedText.SetActive(!e.IsItemSell);
    }

    public void OnEvent(BoardEvent.ItemDragStarted e) => _hasDraggingItem = true;

    public void OnEvent(BoardEvent.ItemDragStopped e) => _hasDraggingItem = false;

    public void OnEvent(BoardEvent.UndoItemSell e) => ShowItemInfo(null);

    public void ShowItemInfo(ItemController? selectedOne)
    {
        DisableAllButtons(disableActiveItemInfoArea: true);
        SelectedItem = selectedOne;
        ShowSelectedItemInfo(selectedOne);
        NotSelectedText.SetActive(selectedOne == null);
        SetActiveItemInfoActiveness(selectedOne != null);
    }

    public void DisableAllButtons(bool disableActiveItemInfoArea)
    {
        NotSelectedText.SetActive(false);
        ChestItemInfo.Node.SetActive(false);
        BubbledItemInfo.Node.SetActive(false);
        JellyItemInfo.Node.SetActive(false);
        BubblePopButton.SetActive(false);
        GemSkipButtonView.Disable();
        RewardedButtonView.Disable();
        Clock.Hide();
        ActiveItemInfo.ShowHint(null);
        if (!disableActiveItemInfoArea)
            return;
        SetActiveItemInfoActiveness(false);
        SellButton.Node.SetActive(false);
    }

    public void SetActiveItemInfoActiveness(bool isActive) => ActiveItemInfo.Node.SetActive(isActive);

    /// <summary>Makes the buttons glow that a double-tapped item is waiting for.</summary>
    public void ArrangeHighlight()
    {
        InfoAreaAnimationService.PlayHighlightAnimation(RewardedButtonView, GemSkipButtonView);
        InfoAreaAnimationService.PlayHighlightAnimation(BubbledItemInfo.BubbleRewardedButtonView, BubbledItemInfo.BubbleGemSkipButtonView);
        InfoAreaAnimationService.PlayHighlightAnimation(
            ChestItemInfo.ChestRewardedButtonView,
            ChestItemInfo.ChestUnlockButtonView,
            ChestItemInfo.ChestSkipButtonView
        );
        if (JellyItemInfo.CheckForHighlight())
            InfoAreaAnimationService.PlayHighlightAnimation(JellyItemInfo.JellyGemSkipButtonView);
    }

    // Refreshing would start the bubble lesson over and over.
    private bool BlockBubbledItemInfo() =>
        SelectedItem?.ItemRuntimeData?.ItemEntity is { IsBubbled: true }
        && !BoardController.IsEventBoard
        && Lessons.IsPending(TutorialIndex.PopBubble);
}
