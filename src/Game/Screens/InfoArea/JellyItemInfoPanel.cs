namespace RibbonRoom;

/// <summary>Offers to remove the jelly from the selected item.</summary>
public class JellyItemInfoPanel : InfoAreaPanel
{
    public GemPriceButton FreeItemWithGemsButton = null!;

    public override void ShowForItem(ItemController item) =>
        FreeItemWithGemsButton.ShowGemPrice(BoardData.GetJellyGemPrice(item.ItemRuntimeData.ItemEntity));

    public static bool ShouldHighlightButton() => !Tutorials.IsStepPending(TutorialStepId.FirstJelly);
}
