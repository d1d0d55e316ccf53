namespace RibbonRoom;

/// <summary>The shop's shelf of daily supplies.</summary>
public sealed class ShopDailySuppliesController
    : ShelfSection<ShopDailySupplyItem, DailySupplySlot, DailySuppliesHandler>,
        IEventReceiver<DailySuppliesEvents.Refresh>,
        IEventReceiver<DailySuppliesEvents.SlotGained>
{
    private const int LessonLevel = 3;

    protected override long RemainingTime => Handler.RemainingTime;

    protected override string CardView => "SupplyCard";

    protected override IEnumerable<DailySupplySlot> Slots => Handler.Slots.Where(slot => slot.IsActive);

    private ShopDailySupplyItem? FreeCard => Cards.Find(card => card.Slot.SlotType == SupplyPriceType.Free);

    public void InitializeDailySupplies(DailySuppliesHandler handler) => Initialize(handler);

    public override void OnShopOpened()
    {
        var album = ItemCollectionHandler.Current;
        foreach (var slot in Handler.Slots)
        {
            if (slot.Item is { SetID: ItemSetIDs.DailyEnergyBox } box)
                album?.TryAddToDiscoveredItemList(box);
            else if (slot.Item is { } item)
                album?.TryAddToSeenElseWhereItemList(item);
            if (slot.IsActive)
                EventBus<ReportEvent.DailySupplyShown>.Raise(new(slot));
        }

        CheckTutorialStep152();
    }

    public void OnEvent(DailySuppliesEvents.Refresh e) => CreateCards();

    public void OnEvent(DailySuppliesEvents.SlotGained e) => Refresh(e.DailySupplySlot);

    private void CheckTutorialStep152()
    {
        if (Live.PlayerLevel != LessonLevel)
            return;
        if (FreeCard?.Slot.HasCount() != true)
        {
            Lessons.Skip(TutorialIndex.ShopButton);
            Lessons.Skip(TutorialIndex.FreeSupply);
        }
        else if (Lessons.IsPending(TutorialIndex.FreeSupply))
            Lessons.Start(TutorialIndex.FreeSupply, [FreeCard.Node]);
    }
}
