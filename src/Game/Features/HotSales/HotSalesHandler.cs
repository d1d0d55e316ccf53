/*
 * Runs a timed sale whose slots, period and refresh counts live in the player's save. Initialize
 * must come first, because it builds the catalogue and the item picker that restocking uses. After
 * that UpdateFeature drives the sale: it opens it once CanStartSale holds, restocks when the
 * period is over, and renews the period if the clock lies before its start. Level-ups and item
 * chain changes lead into the same steps: pick items, save the period, then raise an event.
 */
using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>
/// The sale of items that the next tasks will require. The items change at fixed times, or sooner if the player pays for it.
/// </summary>
public sealed partial class HotSalesHandler
    : FeatureHandlerBase,
        IFeatureUpdatedOnEventBoard,
        IItemChainFollower,
        IFeatureWithShopSection,
        IShopShelf
{
    private const int DefaultStockPerSlot = 5;

    private readonly HotSalesConfig _config;
    private readonly PlayerSave _player;
    private readonly HotSalesEntity _savedHotSales;
    private HotSalesCatalogue _productCatalogue = null!;
    private HotSalesItemPicker _itemPicker = null!;
    private bool _isSaleActive;

    public HotSalesHandler(HotSalesConfig config, PlayerSave playerSave)
    {
        ID = FeatureIDs.HotSales;
        _config = config;
        _player = playerSave;
        _savedHotSales = playerSave.FeatureEntity.HotSalesEntity ?? playerSave.FeatureEntity.CreateHotSalesEntity();
    }

    public static HotSalesHandler? Current => CurrentGame.Features?.GetHandler<HotSalesHandler>();

    /// <summary>The slots in the order of the shop.</summary>
    public List<HotSalesSlot> Slots { get; } = [];

    public override bool IsActive => _isSaleActive;
    public int UnlockLevel => _config.UnlockedLevel;
    IEnumerable<ShelfSlot> IShopShelf.Slots => Slots;
    long IShopShelf.MsUntilRestock => MsUntilRestock;
    /// <summary>
    /// Drops to zero or below once the period is over. A saved finish time of 0 also gives a
    /// negative value, so UpdateFeature then restocks an active sale.
    /// </summary>
    public long MsUntilRestock => _savedHotSales.RefreshFinishTimeMs - DateUtils.GetCurrentUnixMilliseconds();

    private bool CanStartSale =>
        _config.HasItemsToSell && _player.User.Level >= UnlockLevel && _config.InitialStartTimeMs < DateUtils.GetCurrentUnixMilliseconds();

    public override void Initialize()
    {
        _productCatalogue = new(_config.CatalogueConfig);
        _itemPicker = new(_config, _player, _productCatalogue);
        _isSaleActive = CanStartSale;
        if (_isSaleActive)
            RestoreOrPickSlotItems();
        _savedHotSales.Version = _config.Version;
        // A start of 0 would defeat the clock check in UpdateFeature, so it is worked out
        // backwards: a finish of 10,000 and a duration of 4,000 give 6,000.
        if (_savedHotSales.RefreshStartTimeMs == 0)
            _savedHotSales.RefreshStartTimeMs = _savedHotSales.RefreshFinishTimeMs - _config.RefreshDurationMs;
        SavePlayerData();
        IsAvailable = true;
    }

    public override void OnDisabledByConfig()
    {
        _savedHotSales.Slots = null;
        _savedHotSales.GemRefreshCount = 0;
        _savedHotSales.RewardedRefreshCount = 0;
        _savedHotSales.RefreshFinishTimeMs = 0;
        IsAvailable = false;
    }

    /// <summary>
    /// A clock that was set back must not stretch the period. With a start of 9,000 and a finish of
    /// 12,000, a clock at 2,000 would leave 10,000 ms to wait, so the period is saved anew while
    /// the items stay.
    /// </summary>
    public override void UpdateFeature()
    {
        if (!CanStartSale)
            return;
        if (!_isSaleActive)
            StartSale();
        else if (MsUntilRestock < 1)
            StartNewSalePeriod();
        else if (DateUtils.GetCurrentUnixMilliseconds() < _savedHotSales.RefreshStartTimeMs)
            SaveSalePeriodStartAndEnd();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public ShopSectionOrder ShopSectionOrder => ShopSectionOrder.HotSales;

    /// <summary>
    /// Adds nothing when the level suffices but the sale is not active, for example before its
    /// start time.
    /// </summary>
    public void AddShopSection(ShopPagesController shop)
    {
        if (IsActive)
            shop.AddSectionToTodayPage<ShopHotSalesSection>("HotSalesSection").Initialize(this);
        else if (UnlockLevel > CurrentGame.PlayerLevel)
            shop.AddLockedSectionToTodayPage("key_hot_sales", "shop/sale-tag", UnlockLevel);
    }

    public override void OnLevelUp()
    {
        if (!_isSaleActive && CanStartSale)
            StartSale();
    }

    public void OnItemChainsChanged() => StartNewSalePeriod();

    /// <summary>Starts a new sale period: picks new items, and resets how often the player has paid to replace them.</summary>
    public void StartNewSalePeriod()
    {
        if (!_isSaleActive)
            return;
        ResetPaidStockRefreshCounts();
        RestockSlots();
        EventBus<ShopShelfEvents.ShelfRestocked>.Raise(new(this));
    }

    /// <summary>
    /// Compares with the current version of each slot's item, so an ItemInfo that still carries a
    /// replaced set's ID finds no match.
    /// </summary>
    public bool TryFindSlotWithItem(ItemInfo itemInfo, [NotNullWhen(true)] out HotSalesSlot? slot)
    {
        slot = Slots.Find(candidate => candidate.ItemInfo == itemInfo);
        return slot != null;
    }

    public bool IsOnSale(ItemInfo itemInfo) => TryFindSlotWithItem(itemInfo, out _);

    private void StartSale()
    {
        ResetPaidStockRefreshCounts();
        RestockSlots();
        // Must be set before the event, so that listeners who read IsActive see the open sale.
        _isSaleActive = true;
        EventBus<ShopShelfEvents.ShelfAvailabilityChanged>.Raise(new());
    }

    private void RestockSlots()
    {
        PickAndSaveSlotItems();
        SaveSalePeriodStartAndEnd();
    }

    private void SaveSalePeriodStartAndEnd()
    {
        _savedHotSales.RefreshStartTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        // The end is derived from the sale's first start and the duration, so a period that begins
        // late does not delay the ones after it.
        _savedHotSales.RefreshFinishTimeMs = ShelfRestocker.GetNextStockPeriodStart(
            _config.InitialStartTimeMs,
            _config.RefreshDurationMs,
            _savedHotSales.RefreshStartTimeMs
        );
        SavePlayerData();
    }
}
