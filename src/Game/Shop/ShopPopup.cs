namespace VevazAzovaz.Shop;

/// <summary>The kind of popup that lists the store's packages; the screens ask whether one is open.</summary>
public abstract class ShopPopup : BasePopup;
