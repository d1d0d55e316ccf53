using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>
/// The sale of items that the next tasks will require. The items change at fixed times, or sooner if the player pays for it.
/// </summary>
public sealed partial class HotSalesHandler : FeatureHandlerBase, IEventBoardUpdateHandler, IShelf
{
    private const int DefaultStockPerSlot = 5;

    private readonly HotSalesConfig _config;
    private readonly BoardEntity _player;
    private readonly HotSalesEntity _entity;
    private HotSalesCatalogue _catalogue = null!;
    private HotSalesItemPicker _picker = null!;
    private bool _isActive;

    public HotSalesHandler(HotSalesConfig config, BoardEntity boardEntity)
    {
        ID = FeatureIDs.HotSales;
        _config = config;
        _player = boardEntity;
        _entity = boardEntity.FeatureEntity.HotSalesEntity ?? boardEntity.FeatureEntity.CreateHotSales();
    }

    public static HotSalesHandler? Current => CurrentGame.Features?.GetHandler<HotSalesHandler>();

    /// <summary>The slots in the order of the shop.</summary>
    public List<HotSalesSlot> Slots { get; } = [];

    public override bool IsActive => _isActive;
    public int UnlockLevel => _config.UnlockedLevel;
    IEnumerable<ShelfSlot> IShelf.Slots => Slots;
    long IShelf.RemainingMs => MsUntilRefresh;
    public long MsUntilRefresh => _entity.RefreshFinishTimeMs - DateUtils.GetCurrentUnixMilliseconds();

    private bool CanStartSale =>
        _config.HasItemsToSell && _player.User.Level >= UnlockLevel && _config.InitialStartTimeMs < DateUtils.GetCurrentUnixMilliseconds();

    public override void Initialize()
    {
        _catalogue = new(_config.CatalogueConfig);
        _picker = new(_config, _player, _catalogue);
        _isActive = CanStartSale;
        if (_isActive)
            RestoreOrPickSlots();
        _entity.Version = _config.Version;
        if (_entity.RefreshStartTimeMs == 0)
            _entity.RefreshStartTimeMs = _entity.RefreshFinishTimeMs - _config.RefreshDurationMs;
        SaveBoard();
        IsInitialized = true;
    }

    public override void OnDisabledByConfig()
    {
        _entity.Slots = null;
        _entity.GemRefreshCount = 0;
        _entity.RewardedRefreshCount = 0;
        _entity.RefreshFinishTimeMs = 0;
        IsInitialized = false;
    }

    public override void UpdateFeature()
    {
        if (!CanStartSale)
            return;
        if (!_isActive)
            StartSale();
        else if (MsUntilRefresh < 1)
            StartNewSalePeriod();
        else if (DateUtils.GetCurrentUnixMilliseconds() < _entity.RefreshStartTimeMs)
            UpdateRefreshTimes();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public override void OnLevelUp()
    {
        if (!_isActive && CanStartSale)
            StartSale();
    }

    /// <summary>Starts a new period: picks new items, and lets the player use all paid refreshes again.</summary>
    public void StartNewSalePeriod()
    {
        if (!_isActive)
            return;
        ResetPaidRefreshCounts();
        Restock();
        EventBus<ShelfEvents.ShelfRestocked>.Raise(new(this));
    }

    /// <summary>Lets the player use all paid refreshes again.</summary>
    public void ResetPaidRefreshCounts()
    {
        _entity.GemRefreshCount = 0;
        _entity.RewardedRefreshCount = 0;
        SaveBoard();
    }

    public bool TryFindSlot(ItemInfo itemInfo, [NotNullWhen(true)] out HotSalesSlot? slot)
    {
        slot = Slots.Find(candidate => candidate.ItemInfo == itemInfo);
        return slot != null;
    }

    public bool IsOnSale(ItemInfo itemInfo) => TryFindSlot(itemInfo, out _);

    private void StartSale()
    {
        ResetPaidRefreshCounts();
        Restock();
        _isActive = true;
        EventBus<ShelfEvents.ShelfOpenedOrClosed>.Raise(new());
    }

    private void Restock()
    {
        PickAndSaveSlots();
        UpdateRefreshTimes();
    }

    private void UpdateRefreshTimes()
    {
        _entity.RefreshStartTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        _entity.RefreshFinishTimeMs = ShopHelper.GetNextPeriodStart(
            _config.InitialStartTimeMs,
            _config.RefreshDurationMs,
            _entity.RefreshStartTimeMs
        );
        SaveBoard();
    }

    private void RestoreOrPickSlots()
    {
        var areSavedSlotsValid = _entity.Slots != null && _entity.Version == _config.Version;
        if (areSavedSlotsValid)
            SetSlots(_entity.Slots!.Where(saved => _config.Slots.Exists(slot => slot.Properties.SlotID == saved.ID)));
        else
            PickAndSaveSlots();
    }

    private void PickAndSaveSlots()
    {
        _entity.Slots = _picker.PickSlots();
        SetSlots(_entity.Slots);
        foreach (var slot in Slots)
        {
            int stock = slot.ShelfIndex < _config.InitialStocks.Count ? _config.InitialStocks[slot.ShelfIndex] : DefaultStockPerSlot;
            slot.SlotEntity.InitialStock = stock;
            slot.SlotEntity.RemainingCount = stock;
        }
        _picker.TesterLog?.LogSummary(Slots);
    }

    /// <summary>Sorts the slots: those that cost an ad first, and within each kind the cheapest.</summary>
    private void SetSlots(IEnumerable<HotSalesEntity.SlotEntity> entities)
    {
        var slots = entities.Select(entity => new HotSalesSlot(entity));
        Slots.Clear();
        Slots.AddRange(slots.OrderByDescending(slot => slot.IsPaidByAd()).ThenBy(GetGemValue).ThenBy(slot => slot.ID));
        foreach (var (index, slot) in Slots.Index())
            slot.ShelfIndex = index;

        int GetGemValue(HotSalesSlot slot)
        {
            if (!slot.IsPaidByAd())
                return slot.GemCost;
            return _catalogue.TryGetValue(slot.ItemInfo, out var product) ? product.GemCost : int.MaxValue;
        }
    }
}
