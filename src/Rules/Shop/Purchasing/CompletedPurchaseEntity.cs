namespace RibbonRoom;

/// <summary>One entry of the purchase history.</summary>
public class CompletedPurchaseEntity
{
    public int ID;
    public string Name = "";
    public int PriceCent;
    public string AndroidPackageID = "";
    public string IOSPackageID = "";

    [SavedTime(SavedTimeKind.Date)]
    public long PurchaseTime;
    public string? PurchaseVersion;

    /// <summary>The store's transaction id. It prevents granting the same purchase twice to this save.</summary>
    public string? TransactionID;

    /// <summary>
    /// The contents of the purchase. They are saved only if an account is linked: a save from another device may then replace this save,
    /// and the contents must be granted again to the new save.
    /// </summary>
    [JsonProperty("Slip")]
    public PendingPurchase? PurchaseDetails;

    /// <summary>
    /// The account that was linked at the time of the purchase. It is saved because another player may use this device later.
    /// </summary>
    public string? Account;

    public string GetProductId() => AndroidPackageID;
}
