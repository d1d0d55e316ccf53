namespace RibbonRoom;

/// <summary>Offers to free the selected item from its jelly.</summary>
public class JellyItemInfo : InfoArea
{
    public GemSkipButtonView JellyGemSkipButtonView = null!;

    public override void InitializeItem(ItemController item) =>
        JellyGemSkipButtonView.SetPrice(BoardData.GetItemJellyPrice(item.ItemRuntimeData.ItemEntity));

    public static bool CheckForHighlight() => !Lessons.IsPending(TutorialIndex.FirstJelly);
}
