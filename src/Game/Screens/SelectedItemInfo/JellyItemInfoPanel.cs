namespace RibbonRoom;

/// <summary>Offers to remove the jelly from the selected item.</summary>
public class JellyItemInfoPanel : SelectedItemPanelBase
{
    public GemPriceButton RemoveJellyWithGemsButton = null!;

    public override void ShowForItem(ItemController item) =>
        RemoveJellyWithGemsButton.ShowGemPrice(item.Board.BoardData.GetGemPriceToRemoveJelly(item.Entity));
}
