namespace RibbonRoom;

// Offers an inventory slot once in each game and on each kind of board.
public partial class ShopOfferManager
{
    private bool _wasInventoryOfferShown;
    private bool _wasEventInventoryOfferShown;

    public bool WasInventoryOfferShown(bool isEventBoard) => isEventBoard ? _wasEventInventoryOfferShown : _wasInventoryOfferShown;

    public void MarkInventoryOfferAsShown(bool isEventBoard)
    {
        if (isEventBoard)
            _wasEventInventoryOfferShown = true;
        else
            _wasInventoryOfferShown = true;
    }
}
