using Newtonsoft.Json.Linq;
using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class InventoryTests : IDisposable
{
    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard(2);

    private InventoryEntity Inventory => _game.Board.GetInventoryEntity();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData($"{MakeupBag4} empty")]
    [InlineData($"{WelcomeChest} charging")]
    public void AnItemInTheInventoryKeepsItsRemainingWait(string kind)
    {
        var item = _game.PutItem(kind, 3, 4);
        item.Entity.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + 20_000;

        // A charging chest cannot be dragged into the inventory, but an older save can hold one there.
        if (item.Data is BoardItemChestSpawner)
            EventBus<BoardEvents.AddToInventory>.Raise(new(item, item.Data, IsInventoryUpdated: false));
        else
            PutItemIntoInventory();
        Assert.Empty(_game.Board.Items);
        var badge = HeadlessEngine.FindVisibleNode("InventoryButton")!.GetComponentInChildren<StaticNotificationBadge>()!;
        Assert.Equal("1", badge.NotificationText.Text);

        _game.Restart(secondsLater: 600);
        OpenInventory();
        _game.Tap("Slot0");
        var itemOnBoard = _game.Board.Items.Single(each => !each.Entity.IsJelly).Entity;
        Assert.InRange(itemOnBoard.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds(), 19_000, 20_000);
        _game.RunFor(1);
        Assert.True(itemOnBoard.ChestState == ChestState.CHARGING || itemOnBoard.SpawnerState == SpawnerState.NO_CAPACITY);
        Assert.Empty(Inventory.InventoryItems);
    }

    [Fact]
    public void AnItemLeavesTheInventoryOnlyIfTheBoardHasAFreeCellAndTheOthersCloseTheGap()
    {
        foreach (var item in new[] { Makeup2, Makeup3, Makeup4 })
        {
            _game.PutItem(item, 3, 4);
            PutItemIntoInventory();
        }
        // One cell stays free.
        foreach (var position in _game.Board.GetFreePositions().Skip(1).ToList())
            _game.PutItem(Sportswear1, position.Coordinate.x, position.Coordinate.y);
        OpenInventory();
        _game.Tap("Slot1");
        _game.RunFor(0.3f);
        _game.Tap("Slot1");
        _game.Tap("InventoryPopup/CloseButton");
        _game.RunFor(1.5f);
        _game.AssertSaveMatchesBoard();

        _game.Restart();
        Assert.Equal([Makeup2, Makeup4], Inventory.InventoryItems.Select(item => $"{item}"));
        Assert.Single(_game.Board.Items, item => $"{item.Entity}" == Makeup3);
    }

    [Fact]
    public void OnlyTheNextInventorySlotIsForSaleAndOnlyForItsPrice()
    {
        // The player has Slot0 to Slot4. The next two cost 10 and 15 gems.
        const int FirstPrice = 10,
            SecondPrice = 15,
            Gems = FirstPrice + SecondPrice - 1;
        var shopRequests = new RecordedEvents<PurchaseEvents.OpenShopForMissingGems>();
        _game.User.Gem = Gems;
        OpenInventory();
        _game.Tap("Slot6");
        Assert.Equal((5, Gems), (Inventory.InventorySize, _game.User.Gem));

        _game.Tap("Slot5");
        _game.RunFor(0.5f);
        _game.Tap("Slot6");
        var request = Assert.Single(shopRequests);
        Assert.Equal((SecondPrice, "inventory_6", true), (request.RequiredGems, request.Reason, request.IsForInventorySlot));
        _game.Restart();
        Assert.Equal((6, Gems - FirstPrice), (Inventory.InventorySize, _game.User.Gem));
    }

    [Theory]
    [InlineData(8, 16, 1)]
    [InlineData(20, 21, 1)]
    [InlineData(29, 29, 0)]
    [InlineData(33, 33, 0)]
    public void TheInventoryShowsItsSlotsAndOneForSaleUntilItIsComplete(int ownedSlots, int shownSlots, int slotsForSale)
    {
        Inventory.InventorySize = ownedSlots;
        var cells = OpenInventory().CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true);
        Assert.Equal(shownSlots, cells.Count);
        Assert.Equal(slotsForSale, cells.Count(cell => cell.IsSlotForSale()));
        Assert.Equal(ownedSlots, cells.Count(cell => !cell.IsLocked));
    }

    /// <summary>At most one slot is free, and the inventory has not reached its largest size.</summary>
    [Theory]
    [InlineData(5, 3, false)]
    [InlineData(5, 4, true)]
    [InlineData(28, 28, true)]
    [InlineData(29, 29, false)]
    public void APackOfSlotsIsOfferedWhenTheInventoryIsNearlyFull(int slots, int items, bool isOffered)
    {
        HeadlessEngine.SetPaymentStoreOpen(true);
        _game.Restart();
        Inventory.InventorySize = slots;
        Inventory.InventoryItems.AddRange(Enumerable.Range(0, items).Select(_ => ItemEntityFactory.Create(new(MakeupSetId, 2), "DP")));
        var offer = OpenInventory().SlotOfferView;
        Assert.Equal(isOffered, offer.Node.Active);
        var labels = offer.Node.GetComponentsInChildren<Label>(activeOnly: true);
        Assert.Equal(isOffered, labels.Exists(price => price.Text.Contains('$')));
    }

    [Fact]
    public void OneArchivedSpawnerFitsIntoTheSpawnerInventoryAndASecondStaysOnTheBoard()
    {
        ArchiveMakeupSpawners();
        Inventory.InventorySize = 0;
        for (var i = 0; i < 2; i++)
        {
            _game.PutItem(MakeupBag8, 3, 4);
            PutItemIntoInventory();
            Assert.Equal("none", _game.PopupName);
        }
        Assert.Single(Inventory.SpawnerItems);
        Assert.Equal(MakeupBag8, _game.GetItemCode(3, 4));

        OpenInventory();
        _game.Tap("SpawnerInventoryButton");
        _game.RunFor(0.3f);
        _game.Tap($"Slot{Inventory.SpawnerItems[0].Index}");
        Assert.Empty(Inventory.SpawnerItems);
        Assert.Equal(2, _game.Board.Items.Count());
    }

    [Fact]
    public void TheTabsOfTheInventoryShowOrdinaryItemsAndThePlacesOfSpawners()
    {
        ArchiveMakeupSpawners();
        Inventory.InventorySize = 3;
        Inventory.InventoryItems.AddRange(Enumerable.Range(1, 3).Select(level => ItemEntityFactory.Create(new(MakeupSetId, level), "DP")));
        var popup = OpenInventory();
        foreach (var tab in (string[])["spawner_inventory", "inventory", "spawner_inventory"])
        {
            _game.Tap(tab == "inventory" ? "RegularInventoryButton" : "SpawnerInventoryButton");
            _game.RunFor(0.3f);
            Assert.Equal(tab, popup.GetReportedName());
            // Only empty places of spawners are faint.
            var hasFaintImage = popup
                .CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true)
                .Exists(cell => cell.ItemImage.Alpha < 1);
            Assert.Equal(tab == "spawner_inventory", hasFaintImage);
        }

        // There is a place for each spawner that the player knows or will get next, but none that gives later spawners away.
        var images = popup
            .CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true)
            .ConvertAll(cell => cell.ItemImage.Sprite);
        int[] spawnerSets = [10, 20, 100010, 100020, 101010];
        Assert.Equal(
            [true, true, true, false, false],
            spawnerSets.Select(set => images.Contains(_game.Board.BoardData.GetExactItemSet(set)!.Items[^1].Image))
        );
    }

    /// <summary>Raises the player to the level at which the make-up spawners are archived.</summary>
    private void ArchiveMakeupSpawners()
    {
        _game.User.Level = CurrentGame.ItemChains.FindLinkOfItemSet(MakeupBagSetId)!.ArchiveLevel;
        // This level also opens the popup of the energy multiplier.
        DuePopup.TryOpenNext();
        PopupManager.FindActivePopup<EnergyMultiplierPopup>()!.OnCloseClicked();
    }

    [Fact]
    public void AnArchivedSpawnerKeepsItsPlaceWhenTheConfigOfAnotherSpawnerChanges()
    {
        ArchiveTheatreAndRestartWithConfig("$..Links[?(@.SpawnerSetId == 20)].ArchiveLevel", 0);
        Assert.DoesNotContain(TheatreSpawnerCode, _game.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}"));
        // Closes the popup of the energy multiplier, which this level opens.
        _game.ClosePopupsUntil(() => false);
        var popup = OpenInventory();
        _game.Tap("SpawnerInventoryButton");
        _game.RunFor(0.3f);
        var cells = popup.CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true);
        _game.Tap(cells.Single(cell => cell.CellButton.Interactable).Node.Name);
        Assert.Contains(_game.Board.Items, item => $"{item.Entity}" == TheatreSpawnerCode);
    }

    [Theory]
    [InlineData("$..Links[?(@.SpawnerSetId == 100010)].ArchiveLevel", 0)]
    [InlineData("$.InventoryLogicActive", false)]
    public void AnArchivedSpawnerBecomesAWonItemIfTheNewConfigHasNoPlaceForIt(string changedValue, object newValue)
    {
        ArchiveTheatreAndRestartWithConfig(changedValue, newValue);
        Assert.Contains(TheatreSpawnerCode, _game.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}"));
    }

    /// <summary>The spawner that the tests put into the spawner inventory. Its item chain has the set 100010.</summary>
    private const string TheatreSpawnerCode = "1001010_8";

    private void ArchiveTheatreAndRestartWithConfig(string changedValue, object newValue)
    {
        const int TheatreSet = 100010;
        _game.User.Level = 27;
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(TheatreSet)!;
        Assert.True(Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(1001010, 8), "DP"), link, CurrentGame.ItemChains));
        var chains = (JObject)RemoteFeatures.ItemChains.BuiltInJson.DeepClone();
        chains.SelectToken(changedValue)!.Replace(JToken.FromObject(newValue));
        _game.StartFakeServices().PublishFeature(RemoteFeatures.ItemChains.Key, chains);
        _game.Restart();
    }

    /// <summary>Drags the item of cell 3,4 onto the button of the inventory.</summary>
    private void PutItemIntoInventory() =>
        _game.DragAndDrop(BoardTestGame.GetCellPosition(3, 4), _game.GetScreenPosition("InventoryButton"));

    private InventoryPopup OpenInventory()
    {
        _game.Tap("InventoryButton");
        _game.RunFor(0.6f);
        return PopupManager.FindActivePopup<InventoryPopup>()!;
    }
}
