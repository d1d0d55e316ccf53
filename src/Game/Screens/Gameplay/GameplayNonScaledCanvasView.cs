/*
 * Holds the item buttons and the two controllers that others reach through this view. Initialize
 * connects each button to its handler in the button manager, which decides whether the click
 * counts.
 */
namespace RibbonRoom;

/// <summary>The buttons that act on the selected item.</summary>
public partial class GameplayNonScaledCanvasView : SceneService<GameplayNonScaledCanvasView>
{
    public Button SellButton = null!,
        InfoButton = null!,
        UndoButton = null!;
    public Button RewardedBubbleButton = null!,
        GemBubbleButton = null!,
        BubblePopButton = null!;
    public Button UnlockButton = null!,
        ChestGemSkipButton = null!,
        ChestRewardedButton = null!;
    public Button GemSkipButton = null!,
        RewardedButton = null!,
        GemJellyButton = null!;
    public SellButtonController SellButtonController = null!;
    public InfoAreaController InfoAreaController = null!;

    /// <summary>
    /// Call once: each call adds the handlers again, and a second would run every action twice per
    /// click.
    /// </summary>
    public void Initialize(GameplayButtonUIManager buttons)
    {
        UndoButton.Clicked += buttons.UndoButtonClicked;
        SellButton.Clicked += buttons.SellButtonClicked;
        InfoButton.Clicked += buttons.SelectedItemInfoClicked;
        RewardedBubbleButton.Clicked += () => buttons.RewardedSkipClicked(isBubble: true);
        // Both non-bubble ad buttons pass false; the manager tells them apart by which is active.
        RewardedButton.Clicked += () => buttons.RewardedSkipClicked(isBubble: false);
        ChestRewardedButton.Clicked += () => buttons.RewardedSkipClicked(isBubble: false);
        // The three gem buttons share one handler, as the info area works from the selected item;
        // jelly has its own.
        GemBubbleButton.Clicked += buttons.GemSkipClicked;
        GemSkipButton.Clicked += buttons.GemSkipClicked;
        ChestGemSkipButton.Clicked += buttons.GemSkipClicked;
        UnlockButton.Clicked += buttons.OpenChestClicked;
        GemJellyButton.Clicked += buttons.JellySkipClicked;
        BubblePopButton.Clicked += buttons.BubblePopClicked;
    }
}
