namespace RibbonRoom;

/// <summary>The items on sale in the shop until its next refresh.</summary>
public class HotSalesEntity
{
    public int RewardedRefreshCount;
    public int GemRefreshCount;

    [SavedTime(SavedTimeKind.Date)]
    public long RefreshFinishTimeMs;

    /// <summary>The time at which the current items were put on sale; 0 in saves of older versions.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long RefreshStartTimeMs;
    public List<HotSaleItemEntity>? Slots;
    public int Version;

    public class HotSaleItemEntity
    {
        public int ID;
        public ItemInfo ItemInfo;
        public int InitialStock;
        public int RemainingCount;
        public int GemPrice;

        /// <summary>How the player pays for the item: 0 for watching an ad, 1 for gems.</summary>
        public int Type;
    }
}
