using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>The sale of items that the coming tasks ask for. Its slots are replaced at fixed times, or sooner for a price.</summary>
public sealed partial class HotSalesHandler : FeatureHandlerBase, IBoardEventProcessHandler, IShelf
{
    private const int DefaultStock = 5;

    private readonly HotSalesConfig _config;
    private readonly BoardEntity _player;
    private readonly HotSalesEntity _entity;
    private HotSalesCatalogueService _catalogue = null!;
    private HotSalesItemPicker _picker = null!;
    private bool _isActive;

    public HotSalesHandler(HotSalesConfig config, BoardEntity boardEntity)
    {
        (ID, _config, _player) = (FeatureIDs.HotSales, config, boardEntity);
        _entity = boardEntity.FeatureEntity.HotSalesEntity ?? boardEntity.FeatureEntity.CreateHotSales();
    }

    public static HotSalesHandler? Current => CurrentGame.Features?.GetHandler<HotSalesHandler>();

    /// <summary>In the order of the shelf.</summary>
    public List<HotSalesSlot> Slots { get; } = [];

    public override bool IsActive => _isActive;
    public int UnlockedLevel => _config.UnlockedLevel;
    IEnumerable<ShelfSlot> IShelf.Slots => Slots;
    long IShelf.RemainingTime => RefreshRemaining;
    public long RefreshRemaining => _entity.RefreshFinishTimeMs - DateUtils.CurrentMillisecond();

    private bool IsDue =>
        _config.HasGoods && _player.User.Level >= UnlockedLevel && _config.InitialStartTimeMs < DateUtils.CurrentMillisecond();

    public override void Initialize()
    {
        _catalogue = new(_config.CatalogueConfig);
        _picker = new(_config, _player, _catalogue);
        _isActive = IsDue;
        if (_isActive && _entity.Slots != null && _entity.Version == _config.Version)
            Arrange(_entity.Slots.Where(saved => _config.Slots.Any(slot => slot.Properties.SlotID == saved.ID)));
        else if (_isActive)
            CreateSlotsWriteEntity();
        _entity.Version = _config.Version;
        if (_entity.RefreshStartTimeMs == 0)
            _entity.RefreshStartTimeMs = _entity.RefreshFinishTimeMs - _config.RefreshDurationMs;
        SaveBoard();
        IsInitialized = true;
    }

    public override void Disable()
    {
        (_entity.Slots, _entity.GemRefreshCount, _entity.RewardedRefreshCount, _entity.RefreshFinishTimeMs) = (null, 0, 0, 0);
        IsInitialized = false;
    }

    public override void Process()
    {
        if (!IsDue)
            return;
        if (!_isActive)
            MakeActive();
        else if (RefreshRemaining < 1)
            Refresh();
        else if (DateUtils.CurrentMillisecond() < _entity.RefreshStartTimeMs)
            StartNewRefreshTime();
    }

    public void ProcessBoardEvent() => Process();

    public override void ProcessLevelUp()
    {
        if (!_isActive && IsDue)
            MakeActive();
    }

    /// <summary>Begins a period: new slots, and the paid refreshes may be had again.</summary>
    public void Refresh()
    {
        if (!_isActive)
            return;
        ResetCounts();
        Restock();
        EventBus<ShelfEvents.Restocked>.Raise(new(this));
    }

    /// <summary>The paid refreshes may be had again.</summary>
    public void ResetCounts()
    {
        _entity.GemRefreshCount = _entity.RewardedRefreshCount = 0;
        SaveBoard();
    }

    public bool TryGetHotSaleSlot(ItemInfo itemInfo, [NotNullWhen(true)] out HotSalesSlot? slot) =>
        (slot = Slots.Find(candidate => candidate.ItemInfo == itemInfo)) != null;

    public bool IsInHotSale(ItemInfo itemInfo) => TryGetHotSaleSlot(itemInfo, out _);

    private void MakeActive()
    {
        ResetCounts();
        Restock();
        _isActive = true;
        EventBus<ShelfEvents.Opened>.Raise(new());
    }

    private void Restock()
    {
        CreateSlotsWriteEntity();
        StartNewRefreshTime();
    }

    private void StartNewRefreshTime()
    {
        _entity.RefreshStartTimeMs = DateUtils.CurrentMillisecond();
        _entity.RefreshFinishTimeMs = ShopHandler.NextOnGrid(
            _config.InitialStartTimeMs,
            _config.RefreshDurationMs,
            _entity.RefreshStartTimeMs
        );
        SaveBoard();
    }

    private void CreateSlotsWriteEntity()
    {
        Arrange(_entity.Slots = _picker.GetSlots());
        foreach (var slot in Slots)
        {
            slot.SlotEntity.InitialStock = slot.SlotEntity.RemainingCount =
                slot.Order < _config.InitialStocks.Count ? _config.InitialStocks[slot.Order] : DefaultStock;
        }
        _picker.Tester?.Summarise(Slots);
    }

    /// <summary>What an ad buys stands first; within each kind, the cheapest.</summary>
    private void Arrange(IEnumerable<HotSalesEntity.SlotEntity> entities)
    {
        Slots.Clear();
        Slots.AddRange(entities.Select(entity => new HotSalesSlot(entity)).OrderBy(slot => (!slot.IsRewarded(), Worth(slot), slot.ID)));
        foreach (var (order, slot) in Slots.Index())
            slot.Order = order;

        int Worth(HotSalesSlot slot) =>
            !slot.IsRewarded() ? slot.GemCost
            : _catalogue.TryGetItemConfig(slot.ItemInfo, out var product) ? product.GemCost
            : int.MaxValue;
    }
}
