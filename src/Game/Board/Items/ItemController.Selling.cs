namespace RibbonRoom;

public partial class ItemController
{
    public AnimationPreset SoldItemDisappearAnimation = null!;

    public bool IsSellable()
    {
        SellingRules rules = new(Board, Board.SavedBoard, Board.Session.Features, isUndiscovered: item =>
            Board.Session.ItemCollection?.IsUndiscovered(item) == true
        );
        return rules.IsSellable(Data, Entity, ItemRuntimeData.SellPrice);
    }

    public void Sell()
    {
        if (Board.Tutorial.ActiveStep is { CanSellItems: false })
        {
            Board.Mover.ReturnItemToCell(this);
            return;
        }
        Animations.FinishAll();
        GetCell().Deselect();
        EventBus<BoardEvents.ItemSaleStarted>.Raise(new(this));
    }
}
