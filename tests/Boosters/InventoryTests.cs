/*
 * Plays the item inventory, the sale of its slots and its spawner tab in a headless game, by taps
 * and drags, and checks the result on the board and in the save. xUnit creates the class anew for
 * each test, so `_game` is never shared between tests. A test prepares the board, the user or the
 * `Inventory` save directly, and calls `OpenInventory` after that, so that the popup is built from
 * this state. Where a result must outlast the session, the game is restarted before the
 * assertions. The helpers at the end hold the steps that several tests share.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class InventoryTests : IDisposable
{
    /// <summary>
    /// With this many slots the inventory is complete: no slot is for sale and no pack is offered.
    /// It has to agree with the config the game loads.
    /// </summary>
    private const int MaxInventorySlots = 29;

    /// <summary>
    /// Much shorter than the 600 seconds for which `AssertChargingPausesInInventory` closes the
    /// game, so a timer that ran on would be long over.
    /// </summary>
    private const int RemainingChargingMs = 20_000;

    private const int PriceOfSixthSlot = 10,
        PriceOfSeventhSlot = 15;

    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard(2);

    /// <summary>
    /// Read through the board at each use, so a test can go on using it after a restart without
    /// fetching it again.
    /// </summary>
    private InventoryEntity Inventory => _game.Board.SavedBoard.Inventory;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AnEmptySpawnerInTheInventoryKeepsItsRemainingRechargeTime()
    {
        var spawner = _game.PutItem($"{MakeupBagLevel4} empty", 3, 4);
        // The finish is an absolute time. If it stayed as it is, it would lie 580 seconds in the
        // past after a break of 600 seconds, so a pause has to move it.
        spawner.Entity.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + RemainingChargingMs;
        DragItemIntoInventory(column: 3, row: 4);
        AssertChargingPausesInInventory(item => item.SpawnerState == SpawnerState.NO_CAPACITY);
    }

    /// <summary>An older save can hold a charging chest in the inventory.</summary>
    [Fact]
    public void AChargingChestInTheInventoryKeepsItsRemainingOpeningTime()
    {
        var chest = _game.PutItem($"{WelcomeChest} charging", 3, 4);
        chest.Entity.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + RemainingChargingMs;
        // Stores the chest without a drag. The assertion ends the test here if the inventory
        // refuses it.
        Assert.True(_game.Board.Inventory.TryStore(chest));
        AssertChargingPausesInInventory(item => item.ChestState == ChestState.CHARGING);
    }

    [Fact]
    public void AnItemLeavesTheInventoryOnlyIfTheBoardHasAFreeCell()
    {
        foreach (var item in new[] { MakeupLevel2, MakeupLevel3, MakeupLevel4 })
        {
            // Each drag empties the cell again, so the same cell serves all three items. They end
            // up in Slot0, Slot1 and Slot2 in this order.
            _game.PutItem(item, 3, 4);
            DragItemIntoInventory(column: 3, row: 4);
        }
        // One cell stays free.
        foreach (var position in _game.Board.Grid.GetFreePositions().Skip(1).ToList())
            _game.PutItem(SportswearLevel1, position.Coordinate.x, position.Coordinate.y);
        OpenInventory();
        // Slot1 holds MakeupLevel3, which takes the last free cell.
        _game.Tap("Slot1");
        _game.RunFor(0.3f);
        // The next item has moved to this slot. It stays there, because the board is full.
        _game.Tap("Slot1");
        _game.Tap("InventoryPopup/CloseButton");
        _game.RunFor(1.5f);
        _game.AssertSaveMatchesBoard();

        _game.Restart();
        // MakeupLevel4 has moved up behind MakeupLevel2, and the refused second tap has not
        // removed it.
        Assert.Equal([MakeupLevel2, MakeupLevel4], Inventory.InventoryItems.Select(item => $"{item}"));
        // Exactly one match shows that the item was neither lost nor doubled on its way to the
        // board.
        Assert.Single(_game.Board.Items, item => $"{item.Entity}" == MakeupLevel3);
    }

    /// <summary>The player has the slots Slot0 to Slot4.</summary>
    [Fact]
    public void OnlyTheNextInventorySlotIsForSale()
    {
        // 25 gems pay for both slots, so a refusal of Slot6 can't come from a lack of gems.
        _game.User.Gem = PriceOfSixthSlot + PriceOfSeventhSlot;
        OpenInventory();
        const int OwnedSlots = 5;
        // Slot names count from 0: Slot6 is the seventh slot, and Slot5, the sixth, has to be
        // bought before it.
        _game.Tap("Slot6");
        Assert.Equal(OwnedSlots, Inventory.InventorySize);
        Assert.Equal(PriceOfSixthSlot + PriceOfSeventhSlot, _game.User.Gem);

        _game.Tap("Slot5");
        _game.Restart();
        Assert.Equal(OwnedSlots + 1, Inventory.InventorySize);
        Assert.Equal(PriceOfSeventhSlot, _game.User.Gem);
    }

    [Fact]
    public void AnInventorySlotThatIsTooExpensiveIsNotBoughtAndOpensTheShop()
    {
        // 14 gems, one fewer than the seventh slot costs. The player starts with 24 and pays 10
        // for the sixth.
        const int GemsAfterFirstSlot = PriceOfSeventhSlot - 1;
        _game.User.Gem = PriceOfSixthSlot + GemsAfterFirstSlot;
        OpenInventory();
        // After the sixth slot, the player has too few gems for another one.
        _game.Tap("Slot5");
        _game.RunFor(0.5f);
        _game.Tap("Slot6");
        var reason = PopupManager.FindPopupInTopLayer<ShopPopup>()!.ShopOpenReason;
        // The shop is told the full price of 15, not the one gem that is missing.
        Assert.Equal(PriceOfSeventhSlot, reason.RequiredGems);
        Assert.True(reason.IsOpenedFromInventory);
        _game.Restart();
        const int SlotsWithFirstPurchase = 6;
        Assert.Equal(SlotsWithFirstPurchase, Inventory.InventorySize);
        Assert.Equal(GemsAfterFirstSlot, _game.User.Gem);
    }

    /// <summary>At least 16 slots are shown, and a save can have more slots than the config.</summary>
    [Theory]
    [InlineData("small", 8, 16, 1)]
    [InlineData("large", 20, 20 + 1, 1)]
    [InlineData("complete", MaxInventorySlots, MaxInventorySlots, 0)]
    [InlineData("larger than in the config", 33, 33, 0)]
    public void TheInventoryShowsOneSlotForSaleUntilItIsComplete(string inventoryState, int ownedSlots, int shownSlots, int slotsForSale)
    {
        // With 8 slots owned, 16 are shown: one is for sale and the other 7 are locked. With 20
        // owned, the one for sale is added as the 21st. With 33 owned, nothing is added and
        // nothing is cut off.
        Inventory.InventorySize = ownedSlots;
        var cells = OpenInventory().CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true);
        // A plain comparison with a message, so that a failure names the state of the inventory.
        Assert.True(shownSlots == cells.Count, $"The {inventoryState} inventory shows {cells.Count} slots");
        Assert.Equal(slotsForSale, cells.Count(cell => cell.IsSlotForSale()));
        Assert.Equal(ownedSlots, cells.Count(cell => !cell.IsLocked));
    }

    /// <summary>
    /// The first case has 4 items in 5 slots. The second is full with 28 slots, so a single slot is
    /// left to sell, and the pack is still offered.
    /// </summary>
    [Theory]
    [InlineData(5, 1)]
    [InlineData(MaxInventorySlots - 1, 0)]
    public void APackOfSlotsIsOfferedWithItsPriceWhenAtMostOneSlotIsFree(int slots, int freeSlots)
    {
        var offer = OpenInventoryAndGetSlotPackageOffer(slots, freeSlots);
        Assert.True(offer.Node.Active);
        Assert.Contains(offer.Node.GetComponentsInChildren<Label>(activeOnly: true), price => price.Text.Contains('$'));
    }

    /// <summary>
    /// Three items in 5 slots leave one more free slot than the offer allows.
    /// </summary>
    [Fact]
    public void NoPackOfSlotsIsOfferedWhenTwoSlotsAreFree() => AssertNoPackOfSlotsIsOffered(slots: 5, freeSlots: 2);

    /// <summary>
    /// No slot is free, so the offer can only be missing because there are no more slots to sell.
    /// </summary>
    [Fact]
    public void NoPackOfSlotsIsOfferedWhenThePlayerHasAllSlots() => AssertNoPackOfSlotsIsOffered(slots: MaxInventorySlots, freeSlots: 0);

    private void AssertNoPackOfSlotsIsOffered(int slots, int freeSlots)
    {
        var offer = OpenInventoryAndGetSlotPackageOffer(slots, freeSlots);
        Assert.False(offer.Node.Active);
        Assert.DoesNotContain(offer.Node.GetComponentsInChildren<Label>(activeOnly: true), price => price.Text.Contains('$'));
    }

    /// <summary>A spawner is archived at a certain player level, and then has one place in the spawner inventory.</summary>
    [Fact]
    public void TheSpawnerInventoryTakesOnlyOneOfTwoEqualArchivedSpawners()
    {
        DragTwoEqualArchivedSpawnersToInventory();
        Assert.Single(Inventory.SpawnerItems);
        // The second spawner was refused and is back in the cell from which it was dragged.
        Assert.Equal(MakeupBagLevel8, _game.GetItemCodeInCell(3, 4));
    }

    [Fact]
    public void ATapInTheSpawnerInventoryPutsTheSpawnerBackOnTheBoard()
    {
        DragTwoEqualArchivedSpawnersToInventory();
        OpenInventory();
        _game.Tap("SpawnerTabButton");
        _game.RunFor(0.3f);
        _game.Tap($"Slot{Inventory.SpawnerItems[0].Index}");
        Assert.Empty(Inventory.SpawnerItems);
        // The inventory had room for only one of the two spawners.
        const int BothSpawners = 2;
        Assert.Equal(BothSpawners, _game.Board.Items.Count());
    }

    [Fact]
    public void TheInventoryTabsSwitchBetweenOrdinaryItemsAndSpawners()
    {
        ArchiveMakeupSpawners();
        Inventory.InventorySize = 3;
        // Three items fill all three slots of the ordinary tab. They are written to the save
        // before the popup opens.
        Inventory.InventoryItems.AddRange(Enumerable.Range(1, 3).Select(level => ItemEntityFactory.Create(new(MakeupSetId, level), "DP")));
        var popup = OpenInventory();
        SelectTab("SpawnerTabButton");
        // One popup serves both tabs, and its name for analytics follows the tab that is open.
        Assert.Equal("spawner_inventory", popup.GetNameForAnalytics());
        Assert.True(HasEmptyPlaceOfSpawner());

        SelectTab("RegularTabButton");
        Assert.Equal("inventory", popup.GetNameForAnalytics());
        Assert.False(HasEmptyPlaceOfSpawner());

        // Going back a second time shows that the spawner tab also works after the ordinary one
        // was selected by its button.
        SelectTab("SpawnerTabButton");
        Assert.Equal("spawner_inventory", popup.GetNameForAnalytics());
        Assert.True(HasEmptyPlaceOfSpawner());

        void SelectTab(string button)
        {
            _game.Tap(button);
            _game.RunFor(0.3f);
        }

        // Only the empty place of a spawner shows a faint image.
        bool HasEmptyPlaceOfSpawner() => GetInventoryCells(popup).Exists(cell => cell.ItemImage.Alpha < 1);
    }

    [Fact]
    public void TheSpawnerInventoryHasSlotsOnlyForSpawnersThatThePlayerHasUnlocked()
    {
        const int BeachBagSetId = 100020,
            BakerySetId = 101010;
        int[] unlockedSpawnerSets = [MakeupBagSetId, SportsBagSetId, TheaterSpawnerSetId],
            lockedSpawnerSets = [BeachBagSetId, BakerySetId];
        // This raises the player to level 15. The locked spawners need at least level 19.
        ArchiveMakeupSpawners();
        var popup = OpenInventory();
        _game.Tap("SpawnerTabButton");
        _game.RunFor(0.3f);
        var images = GetInventoryCells(popup).ConvertAll(cell => cell.ItemImage.Sprite);
        Assert.All(unlockedSpawnerSets, set => Assert.Contains(GetImageOfSpawner(set), images));
        Assert.All(lockedSpawnerSets, set => Assert.DoesNotContain(GetImageOfSpawner(set), images));

        // A place shows the image of the last item in the spawner's set, whether or not the player
        // has that item.
        Sprite? GetImageOfSpawner(int set) => _game.Board.BoardData.GetItemSet(set)!.Items[^1].Image;
    }

    /// <summary>
    /// Takes the level from the item chain, so it follows the config. The new level makes the
    /// energy multiplier popup due. It is opened and closed here, because it would otherwise get in
    /// the way of later taps.
    /// </summary>
    private void ArchiveMakeupSpawners()
    {
        _game.User.Level = CurrentGame.ItemChains.FindChainVersionOfItemSet(MakeupBagSetId)!.ArchivedAtPlayerLevel;
        DuePopupOpener.TryOpenDuePopupImmediately();
        PopupManager.FindActivePopup<EnergyMultiplierPopup>()!.OnCloseClicked();
    }

    /// <summary>The ordinary inventory has no slots, so only the spawner inventory can take a spawner.</summary>
    private void DragTwoEqualArchivedSpawnersToInventory()
    {
        ArchiveMakeupSpawners();
        Inventory.InventorySize = 0;
        for (var i = 0; i < 2; i++)
        {
            _game.PutItem(MakeupBagLevel8, 3, 4);
            DragItemIntoInventory(column: 3, row: 4);
            // Checked after both drags: the refusal of the second spawner opens no popup either.
            Assert.Equal("none", _game.PopupName);
        }
    }

    [Fact]
    public void AnArchivedSpawnerStaysInTheInventoryWhenTheConfigOfAnotherSpawnerChanges()
    {
        ArchiveTheaterSpawnerAndChangeConfig(GetConfigPathOfSpawnerArchiveLevel(SportsBagSetId), ArchiveLevelOfNeverArchivedSpawner);
        // A spawner thrown out of the inventory would turn up among the rewards, as the next two
        // tests show.
        Assert.DoesNotContain(TheaterSpawnerCode, _game.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}"));
        // Closes the popup of the energy multiplier.
        _game.ClosePopupsUntil(() => _game.PopupName == "none");
        var popup = OpenInventory();
        _game.Tap("SpawnerTabButton");
        _game.RunFor(0.3f);
        // Only a place that holds a spawner can be tapped. `Single` fails if the spawner is gone
        // or if there is a second one.
        var cellOfArchivedSpawner = GetInventoryCells(popup).Single(cell => cell.CellButton.Interactable);
        _game.Tap(cellOfArchivedSpawner.Node.Name);
        Assert.Contains(_game.Board.Items, item => $"{item.Entity}" == TheaterSpawnerCode);
    }

    [Fact]
    public void AnArchivedSpawnerBecomesAWonItemIfTheNewConfigNoLongerArchivesIt()
    {
        ArchiveTheaterSpawnerAndChangeConfig(GetConfigPathOfSpawnerArchiveLevel(TheaterSpawnerSetId), ArchiveLevelOfNeverArchivedSpawner);
        Assert.Contains(TheaterSpawnerCode, _game.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}"));
    }

    [Fact]
    public void AnArchivedSpawnerBecomesAWonItemIfTheNewConfigHasNoSpawnerInventory()
    {
        ArchiveTheaterSpawnerAndChangeConfig("$.InventoryLogicActive", false);
        Assert.Contains(TheaterSpawnerCode, _game.User.ActiveRewards.Select(won => $"{won.ToItemInfo()}"));
    }

    /// <summary>
    /// Set and level of the item that `ArchiveTheaterSpawnerAndChangeConfig` creates, written as
    /// the game prints an item.
    /// </summary>
    private const string TheaterSpawnerCode = "1001010_8";
    /// <summary>
    /// The id under which the chains and their links list the spawner. It differs from the set in
    /// `TheaterSpawnerCode`, so the two can't be exchanged.
    /// </summary>
    private const int TheaterSpawnerSetId = 100010;

    /// <summary>
    /// As an archive level, 0 means that the spawner is not archived at any level, rather than from
    /// the start.
    /// </summary>
    private const int ArchiveLevelOfNeverArchivedSpawner = 0;

    /// <summary>
    /// Searches the links at any depth of the config. The path must match exactly one link:
    /// `SelectToken` throws if there are several and gives null if there is none.
    /// </summary>
    private static string GetConfigPathOfSpawnerArchiveLevel(int spawnerSetId) =>
        $"$..Links[?(@.SpawnerSetId == {spawnerSetId})].ArchiveLevel";

    /// <summary>
    /// The spawner is archived under the built-in config first. The changed config is published
    /// after that and takes effect with the restart, which is when the game has to decide what
    /// becomes of the spawner.
    /// </summary>
    private void ArchiveTheaterSpawnerAndChangeConfig(string configPath, object newValue)
    {
        _game.User.Level = 27;
        var link = CurrentGame.ItemChains.FindChainVersionOfItemSet(TheaterSpawnerSetId)!;
        Assert.True(Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(1001010, 8), "DP"), link, CurrentGame.ItemChains));
        // Changes a copy, because the built-in JSON is static and other tests read it too.
        var chains = (JObject)RemoteFeatures.ItemChains.BuiltInJson.DeepClone();
        chains.SelectToken(configPath)!.Replace(JToken.FromObject(newValue));
        _game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.ItemChains.Key, chains);
        _game.Restart();
    }

    private void DragItemIntoInventory(int column, int row) =>
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(column, row), _game.GetScreenPosition("InventoryButton"));

    /// <summary>
    /// The store is switched on before the restart, and the save is filled after it. For 5 slots
    /// with 1 empty, 4 equal items are added.
    /// </summary>
    private ShopPackageView OpenInventoryAndGetSlotPackageOffer(int slotCount, int emptySlotCount)
    {
        HeadlessGame.SetPaymentStoreEnabled(true);
        _game.Restart();
        Inventory.InventorySize = slotCount;
        var items = Enumerable.Range(0, slotCount - emptySlotCount).Select(_ => ItemEntityFactory.Create(new(MakeupSetId, 2), "DP"));
        Inventory.InventoryItems.AddRange(items);
        return OpenInventory().InventorySlotOfferView;
    }

    /// <summary>Closes the game for ten minutes while the item is in the inventory.</summary>
    private void AssertChargingPausesInInventory(Func<ItemEntity, bool> isStillCharging)
    {
        Assert.Empty(_game.Board.Items);
        var badge = HeadlessEngine.FindVisibleNode("InventoryButton")!.GetComponentInChildren<SimpleNotificationBadge>()!;
        Assert.Equal("1", badge.NotificationText.Text);

        _game.Restart(secondsLater: 600);
        OpenInventory();
        _game.Tap("Slot0");
        // Jelly on the board is left out, so the item from the inventory is the only one that
        // counts.
        var itemOnBoard = _game.Board.Items.Single(each => !each.Entity.IsJelly).Entity;
        var remainingWaitMs = itemOnBoard.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds();
        // Between 19 and 20 seconds must remain. The second of tolerance covers the time that
        // passes outside the inventory.
        Assert.InRange(remainingWaitMs, RemainingChargingMs - 1000, RemainingChargingMs);
        // After one more second the item must still be charging, so it was not completed on its
        // return.
        _game.RunFor(1);
        Assert.True(isStillCharging(itemOnBoard));
        Assert.Empty(Inventory.InventoryItems);
    }

    /// <summary>
    /// Waits until the popup has opened. The result is null if the tap opened none, and the test
    /// then fails at its first use.
    /// </summary>
    private InventoryPopup OpenInventory()
    {
        _game.Tap("InventoryButton");
        _game.RunFor(0.6f);
        return PopupManager.FindActivePopup<InventoryPopup>()!;
    }

    /// <summary>
    /// Hidden cells are left out, so the result depends on the tab that is open. Fetch the cells
    /// again after a switch.
    /// </summary>
    private static List<InventoryCell> GetInventoryCells(InventoryPopup popup) =>
        popup.CellsParent.Node.GetComponentsInChildren<InventoryCell>(activeOnly: true);
}
