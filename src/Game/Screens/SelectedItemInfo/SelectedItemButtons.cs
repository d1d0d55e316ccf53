namespace RibbonRoom;

public partial class SelectedItemButtons : GameComponent
{
    public Button SellButton = null!,
        InfoButton = null!,
        UndoButton = null!;
    public Button PopBubbleWithAdButton = null!,
        PopBubbleWithGemsButton = null!,
        OpenBubblePopupButton = null!;
    public Button UnlockChestButton = null!,
        SkipChestUnlockTimeWithGemsButton = null!,
        SkipChestUnlockTimeWithAdButton = null!;
    public Button RechargeSpawnerWithGemsButton = null!,
        RechargeSpawnerWithAdButton = null!,
        FreeFromJellyButton = null!;
    public SellButtonController SellButtonController = null!;
    public SelectedItemInfoController SelectedItemInfoController = null!;

    public void Initialize(BoardButtonActions buttonActions)
    {
        UndoButton.Clicked += buttonActions.OnUndoClicked;
        SellButton.Clicked += buttonActions.OnSellClicked;
        InfoButton.Clicked += buttonActions.OnItemInfoClicked;
        PopBubbleWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: true);
        RechargeSpawnerWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: false);
        SkipChestUnlockTimeWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: false);
        PopBubbleWithGemsButton.Clicked += buttonActions.OnSkipWaitWithGemsClicked;
        RechargeSpawnerWithGemsButton.Clicked += buttonActions.OnSkipWaitWithGemsClicked;
        SkipChestUnlockTimeWithGemsButton.Clicked += buttonActions.OnSkipWaitWithGemsClicked;
        UnlockChestButton.Clicked += buttonActions.OnUnlockChestClicked;
        FreeFromJellyButton.Clicked += buttonActions.OnFreeFromJellyClicked;
        OpenBubblePopupButton.Clicked += buttonActions.OnPopBubbleClicked;
    }
}
