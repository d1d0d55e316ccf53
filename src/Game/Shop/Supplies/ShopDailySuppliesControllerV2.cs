/*
 * Shows a card for each active slot of the daily supplies. InitializeDailySupplies must run before
 * the rest, since the remaining time, the cards and the opening of the shop all read the handler.
 * A Refresh event rebuilds the whole shelf, while SlotGained redraws the one card that shows the
 * slot. Opening the shop records the items, reports the slots and then starts or skips the
 * tutorial.
 */
namespace VevazAzovaz.Shop;

/// <summary>The shop's shelf of daily supplies.</summary>
public sealed class ShopDailySuppliesControllerV2
    : ShopBaseUIPartControllerV2,
        IEventReceiver<DailySuppliesEvents.Refresh>,
        IEventReceiver<DailySuppliesEvents.SlotGained>
{
    private const int LessonLevel = 3;

    private readonly List<ShopDailySupplyItem> _cards = [];
    private DailySuppliesHandler _handler = null!;

    protected override long RemainingTime => _handler.RemainingTime;

    private ShopDailySupplyItem? FreeCard => _cards.Find(card => card.Slot.SlotType == SupplyPriceType.Free);

    public void InitializeDailySupplies(DailySuppliesHandler handler)
    {
        _handler = handler;
        CreateCards();
    }

    public override void OnShopOpened()
    {
        var album = Live.Features?.GetItemCollectionHandler();
        foreach (var slot in _handler.Slots)
        {
            // Items are recorded for inactive slots too, while the report below is limited to
            // active ones. Slots that give a booster or currency have no Item and are not
            // recorded.
            if (slot.Item is { SetID: ItemSetIDs.DailyEnergyBox } box)
                album?.TryAddToDiscoveredItemList(box);
            else if (slot.Item is { } item)
                album?.TryAddToSeenElseWhereItemList(item);
            if (slot.IsActive)
                EventBus<FirebaseEvent.DailySupplyShown>.Raise(new(slot));
        }

        CheckTutorialStep152();
    }

    public void OnEvent(DailySuppliesEvents.Refresh e) => CreateCards();

    /// <summary>
    /// Does nothing if the slot has no card, as is the case for an inactive one.
    /// </summary>
    public void OnEvent(DailySuppliesEvents.SlotGained e) => _cards.Find(card => card.Slot == e.DailySupplySlot)?.Refresh();

    private void CreateCards()
    {
        ClearShelf();
        _cards.Clear();
        foreach (var slot in _handler.Slots.Where(slot => slot.IsActive))
        {
            var card = Views.Create<ShopDailySupplyItem>("SupplyCard", Shelf);
            card.Initialize(slot, _handler, ShopUIController);
            _cards.Add(card);
        }
    }

    private void CheckTutorialStep152()
    {
        if (Live.PlayerLevel != LessonLevel)
            return;
        // Comparing with true covers both a missing free card and one with no stock left. Neither
        // can be tapped, so both lessons are skipped; past this test FreeCard is not null.
        if (FreeCard?.Slot.HasCount() != true)
        {
            Lessons.Skip(TutorialIndex.ShopButton);
            Lessons.Skip(TutorialIndex.FreeSupply);
        }
        else if (Lessons.IsPending(TutorialIndex.FreeSupply))
            Lessons.Start(TutorialIndex.FreeSupply, [FreeCard.Node]);
    }
}
