/*
 * Decides whether the item can be sold by passing its data, state and price to SellingRules.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public AnimationPreset SoldItemDisappearAnimation = null!;

    public bool IsSellable()
    {
        // Without an item collection, no item counts as undiscovered.
        SellingRules rules = new(Board, Board.SavedBoard, Board.Session.Features, isUndiscovered: item =>
            Board.Session.ItemCollection?.IsUndiscovered(item) == true
        );
        return rules.IsSellable(Data, Entity, ItemRuntimeData.SellPrice);
    }
}
