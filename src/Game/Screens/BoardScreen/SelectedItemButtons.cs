/*
 * Connects the buttons for the selected item to BoardButtonActions, which does the work behind
 * them. Several buttons share a handler, so what a click means depends partly on an argument and
 * partly on what the handler looks up itself.
 */
namespace RibbonRoom;

public partial class SelectedItemButtons : SceneService<SelectedItemButtons>
{
    public Button SellButton = null!,
        InfoButton = null!,
        UndoButton = null!;
    public Button PopBubbleWithAdButton = null!,
        PopBubbleWithGemsButton = null!,
        PopBubbleButton = null!;
    public Button UnlockChestButton = null!,
        SkipChestWithGemsButton = null!,
        SkipChestWithAdButton = null!;
    public Button RechargeWithGemsButton = null!,
        RechargeWithAdButton = null!,
        FreeFromJellyButton = null!;
    public SellButtonController SellButtonController = null!;
    public InfoAreaController InfoAreaController = null!;

    public void Initialize(BoardButtonActions buttonActions)
    {
        UndoButton.Clicked += buttonActions.OnUndoClicked;
        SellButton.Clicked += buttonActions.OnSellClicked;
        InfoButton.Clicked += buttonActions.OnItemInfoClicked;
        // The flag is the only thing that tells the bubble's ad from the other two: recharging and
        // skipping a chest both pass false.
        PopBubbleWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: true);
        RechargeWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: false);
        SkipChestWithAdButton.Clicked += () => buttonActions.OnAdButtonClicked(isForBubble: false);
        // These three buttons share one handler without an argument, so it cannot learn from the
        // call which of them was clicked.
        PopBubbleWithGemsButton.Clicked += buttonActions.OnGemPriceButtonClicked;
        RechargeWithGemsButton.Clicked += buttonActions.OnGemPriceButtonClicked;
        SkipChestWithGemsButton.Clicked += buttonActions.OnGemPriceButtonClicked;
        UnlockChestButton.Clicked += buttonActions.OnUnlockChestClicked;
        FreeFromJellyButton.Clicked += buttonActions.OnFreeFromJellyClicked;
        PopBubbleButton.Clicked += buttonActions.OnPopBubbleClicked;
    }
}
