using Newtonsoft.Json.Linq;
using Tests.BoardTests;

namespace Tests.BoostersTests;

public sealed class InventoryTests : IDisposable
{
    private readonly Table _table = Table.Empty(2);

    private InventoryEntity Bag => _table.Board.GetInventoryEntity();

    public void Dispose() => _table.Dispose();

    [Theory]
    [InlineData("10_4 empty")]
    [InlineData("112_1 charging")]
    public void AWaitStandsStillInTheBag(string kind)
    {
        var item = _table.PutItem(kind, 3, 4);
        item.Entity.ChargingFinishAtTick = DateUtils.GetCurrentMilliseconds() + 20_000;

        // The hand may not drop a charging chest on the bag, but an older save can hold one.
        if (item.Data is BoardItemChestSpawner)
            EventBus<BoardEvents.AddToInventory>.Raise(new(item, item.Data, IsInventoryUpdated: false));
        else
            Store();
        Assert.Empty(_table.Board.Items);
        Assert.Equal(
            "1",
            HeadlessEngine.FindVisibleNode("InventoryButton")!.GetComponentInChildren<StaticNotificationBadge>()!.NotificationText.Text
        );

        _table.Return(600);
        Open();
        _table.Tap("Slot0");
        var back = _table.Board.Items.Single(each => !each.Entity.IsJelly).Entity;
        Assert.InRange(back.ChargingFinishAtTick - DateUtils.GetCurrentMilliseconds(), 19_000, 20_000);
        _table.RunFor(1);
        Assert.True(back.ChestState == ChestState.CHARGING || back.SpawnerState == SpawnerState.NO_CAPACITY);
        Assert.Empty(Bag.InventoryItems);
    }

    [Fact]
    public void ItemsCloseUpAndStayInWhileTheBoardIsFull()
    {
        foreach (var kind in new[] { "11_2", "11_3", "11_4" })
        {
            _table.PutItem(kind, 3, 4);
            Store();
        }
        foreach (var free in _table.Board.GetFreePositions().Skip(1).ToList())
            _table.PutItem("21_1", free.Coordinate.x, free.Coordinate.y);
        Open();
        _table.Tap("Slot1");
        _table.RunFor(0.3f);
        _table.Tap("Slot1");
        _table.Tap("InventoryPopup/CloseButton");
        _table.RunFor(1.5f);
        _table.AssertRecordMatchesBoard();

        _table.Return();
        Assert.Equal("11_2 11_4", string.Join(' ', Bag.InventoryItems));
        Assert.Single(_table.Board.Items, item => item.Entity.ToString() == "11_3");
    }

    [Fact]
    public void OnlyTheNextSlotIsSoldAndOnlyForItsPrice()
    {
        var lacks = new Heard<PurchaseEvents.OpenShopForMissingGems>();
        _table.User.Gem = 24;
        Open();
        _table.Tap("Slot6");
        Assert.Equal((5, 24), (Bag.InventorySize, _table.User.Gem));
        _table.Tap("Slot5");
        _table.RunFor(0.5f);
        _table.Tap("Slot6");
        Assert.Equal((15, "inventory_6", true), (Assert.Single(lacks).RequiredGems, lacks[0].Reason, lacks[0].IsForInventorySlot));
        _table.Return();
        Assert.Equal((6, 14), (Bag.InventorySize, _table.User.Gem));
    }

    [Theory]
    [InlineData(8, 16, 1)]
    [InlineData(20, 21, 1)]
    [InlineData(29, 29, 0)]
    [InlineData(33, 33, 0)]
    public void TheBagShowsWhatIsOwnedAndTheSlotForSale(int size, int shown, int forSale)
    {
        Bag.InventorySize = size;
        var cells = Open().CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true);
        Assert.Equal((shown, forSale, size), (cells.Count, cells.Count(cell => cell.IsSlotForSale()), cells.Count(cell => !cell.IsLocked)));
    }

    /// <summary>While all but one of its places are taken, and it can still grow by those that are sold.</summary>
    [Theory]
    [InlineData(5, 3, false)]
    [InlineData(5, 4, true)]
    [InlineData(28, 28, true)]
    [InlineData(29, 29, false)]
    public void MoreRoomIsForSaleToWhoHasAllButFilledTheBag(int size, int items, bool isOffered)
    {
        HeadlessEngine.SetPaymentStoreOpen(true);
        _table.Return();
        Bag.InventorySize = size;
        Bag.InventoryItems.AddRange(Enumerable.Range(0, items).Select(_ => ItemEntityFactory.Create(new(11, 2), "DP")));
        var offer = Open().SlotOffer;
        Assert.Equal(isOffered, offer.Node.Active);
        Assert.Equal(isOffered, offer.Node.GetComponentsInChildren<Label>(activeOnly: true).Exists(price => price.Text.Contains('$')));
    }

    [Fact]
    public void ARetiredSpawnerTakesItsPlaceOnTheShelfAndASecondOneIsNotLost()
    {
        _table.User.Level = CurrentGame.ItemChains.FindLinkOfItemSet(10)!.ArchiveLevel;
        Bag.InventorySize = 0;
        // That level also brings the multiplier.
        NextPopup.Look();
        PopupManager.FindActivePopup<EnergyMultiplierPopup>()!.OnCloseClicked();
        for (var i = 0; i < 2; i++)
        {
            _table.PutItem("10_8", 3, 4);
            Store();
            Assert.Equal("none", _table.PopupName);
        }
        Assert.Equal((1, "10_8"), (Bag.SpawnerItems.Count, _table.KindAt(3, 4)));

        Bag.InventorySize = 3;
        Bag.InventoryItems.AddRange(Enumerable.Range(1, 3).Select(level => ItemEntityFactory.Create(new(11, level), "DP")));
        var popup = Open();
        foreach (var tab in (string[])["spawner_inventory", "inventory", "spawner_inventory"])
        {
            _table.Tap(tab == "inventory" ? "RegularInventoryButton" : "SpawnerInventoryButton");
            _table.RunFor(0.3f);
            Assert.Equal(tab, popup.GetReportedName());
            // The shelf's empty places are faint, and none of the bag's things.
            var faint = popup
                .CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true)
                .Exists(cell => cell.ItemImage.Alpha < 1);
            Assert.Equal(tab == "spawner_inventory", faint);
        }
        // A place waits for each spawner that will retire, but none tells of those that she has not come to.
        var places = popup
            .CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true)
            .ConvertAll(cell => cell.ItemImage.Sprite);
        Assert.Equal(
            [true, true, true, false, false],
            ((int[])[10, 20, 100010, 100020, 101010]).Select(set =>
                places.Contains(_table.Board.BoardData.GetExactItemSet(set)!.Items[^1].Image)
            )
        );
        _table.Tap($"Slot{Bag.SpawnerItems[0].Index}");
        Assert.Empty(Bag.SpawnerItems);
        Assert.Equal(2, _table.Board.Items.Count());
    }

    /// <summary>She can always take it: from its place, or from among the won items where it has none any more.</summary>
    [Theory]
    [InlineData("$..Links[?(@.SpawnerSetId == 20)].ArchiveLevel", 0, true)]
    [InlineData("$..Links[?(@.SpawnerSetId == 100010)].ArchiveLevel", 0, false)]
    [InlineData("$.InventoryLogicActive", false, false)]
    public void ASpawnerStaysWithinReachThoughOthersRetireNow(string number, object value, bool isOnShelf)
    {
        _table.User.Level = 27;
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(100010)!;
        Assert.True(Bag.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(1001010, 8), "DP"), link, CurrentGame.ItemChains));
        var chains = (JObject)RemoteFeatures.ItemChains.BuiltInJson.DeepClone();
        chains.SelectToken(number)!.Replace(JToken.FromObject(value));
        _table.StartFakeServices().PublishFeature(RemoteFeatures.ItemChains.Key, chains);
        _table.Return();

        Assert.Equal(!isOnShelf, _table.User.ActiveRewards.Exists(won => $"{won.ToItemInfo()}" == "1001010_8"));
        if (!isOnShelf)
            return;
        // That level also brings the multiplier.
        _table.ListenFor(() => false);
        var popup = Open();
        _table.Tap("SpawnerInventoryButton");
        _table.RunFor(0.3f);
        _table.Tap(
            popup
                .CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true)
                .Single(cell => cell.CellButton.Interactable)
                .Node.Name
        );
        Assert.Contains(_table.Board.Items, item => $"{item.Entity}" == "1001010_8");
    }

    private void Store() => _table.Drop(Table.At(3, 4), _table.GetScreenPosition("InventoryButton"));

    private InventoryPopup Open()
    {
        _table.Tap("InventoryButton");
        _table.RunFor(0.6f);
        return PopupManager.FindActivePopup<InventoryPopup>()!;
    }
}
