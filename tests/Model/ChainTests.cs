/*
 * Tests the life of item chains: which set is active, what is retired when a link is archived, and
 * what a trade, a sale or the spawner shelf then allows. A test first puts items on the board, in
 * the inventory or among the won items and sets the player's level. It then archives through the
 * Archive helper or restarts the chains, and checks the set ids. Both ways read the level, so it
 * has to be set before them. In these ids, set 11 is followed by 100011 in the next link, and its
 * retired items become 1000011.
 */
namespace Tests.ModelTests;

public class ChainTests : ModelBench
{
    /// <summary>
    /// An archived id is 1,000,000 above a short form of its set. For 1005012 the rest is 5012: its
    /// thousands, 5, stand for 104000, which gives set 104012 and default set 12. A rest below 1000
    /// is the set itself, as 1000999 shows. The ids 5012 and 101012 are not archived and name
    /// themselves as their set.
    /// </summary>
    [Theory]
    [InlineData(-1, -1, -1)]
    [InlineData(1000, 1000, 0)]
    [InlineData(5012, 5012, 5012)]
    [InlineData(101012, 101012, 12)]
    [InlineData(1000999, 999, 999)]
    [InlineData(1001000, 100000, 0)]
    [InlineData(1005012, 104012, 12)]
    public void AnIdNamesItsSetAndItsDefaultSet(int id, int set, int defaultSet) =>
        Assert.Equal((set, defaultSet), (ItemChainManager.GetSetIDFromArchivedID(id), ItemChainManager.GetDefaultSetIDFromArchivedID(id)));

    [Theory]
    [InlineData(true, 5, "41_5")]
    [InlineData(false, 4, "")]
    public void TheBalanceChoosesTheDictionary(bool variant, int top, string afterFour)
    {
        // The flag is set before the chains start, so that the chosen dictionary is in place for
        // the lookups. With the variant, set 41 reaches level 5 and its level 4 can still be
        // merged; otherwise level 4 is the top.
        Balance.BalanceItemSetConfig.UseVariantItemDictionary = variant;
        User.Level = 10;
        StartChains();
        Assert.IsType<BoardItemPerishableSpawner>(Board.GetBoardItemData(41, top));
        Assert.Equal(afterFour, $"{Board.GetMergedItemData(41, 4)}");
    }

    [Fact]
    public void ArchivingRetiresWhatThePlayerHoldsAndMovesTheChainOn()
    {
        var (lipstick, soap) = (Place(0, 11, 3), Place(1, 31, 2));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(10, 4), "DP"));
        User.AddWonItem(22, 1, "gift");
        User.Level = 15;
        // Reaching the level changes nothing by itself: set 11 stays active until its link is
        // archived.
        Assert.Equal(11, Chains.GetActiveLinkSetID(11));

        Archive();
        Assert.Equal((1000011, 31, 1000010), (lipstick.SetID, soap.SetID, Player.Inventory.InventoryItems[0].SetID));
        // Set 12 has already moved on, so this gift is stored as 100012_2. The 22_1 won earlier
        // keeps its link until the archiving at level 19 and ends as 1000022_1.
        User.AddWonItem(12, 2, "gift");
        User.Level = 19;
        Archive();
        Assert.Equal(["1000022_1", "100012_2"], WonItems());
        // The retired lipstick still counts as an item of set 11 on the board.
        Assert.Equal(1, Player.GetActiveBoardItemCount(3, 11));
        // The exact lookup of a retired item finds the data of its old set, 11_3, while the usual
        // lookup of 11_3 follows the chain to 100011_3.
        Assert.Equal("11_3", $"{Board.GetExactItemData(lipstick.ToItemInfo())}");
        Assert.Equal("100011_3", $"{Board.GetBoardItemData(11, 3)}");
        Assert.All(Item<BoardItemData>(98, 1).GetSpawnedItems()!, entry => Assert.InRange(entry.itemData.SetID, 100011, 100012));
    }

    /// <summary>Its top level is 8, which is worth two pieces of level 7.</summary>
    [Theory]
    [InlineData(false, new[] { 6, 7, 3 }, new[] { 7, 2 }, "7 | 7")]
    [InlineData(false, new[] { 5, 1 }, new[] { 3, 2 }, "5 1 | 3 2")]
    [InlineData(true, new[] { 6, 7, 3 }, new[] { 7, 2 }, " | ")]
    public void ATradeLeavesWhatFillsTheSpawnersPlaceOnTheShelf(bool isShelved, int[] stored, int[] won, string kept)
    {
        foreach (int level in stored)
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(10, level), "DP"));
        foreach (int level in won)
            User.AddWonItem(10, level, "gift");
        User.Level = 15;
        // Retires the stored and won spawners to set 1000010, the one that is cleared below.
        Archive();
        if (isShelved)
            Player.Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(1000010, 8), "DP"), Chains.FindLinkOfItemSet(10)!, Chains);
        // A level is worth 2^(level - 1) pieces, so the top level 8 is worth 128. In the first
        // case the 7 in the inventory and the 7 among the won items give 64 + 64 = 128, and levels
        // 6, 3 and 2 go. In the second case all four are worth only 16 + 1 + 4 + 2 = 23, so they
        // all stay. With a level 8 on the shelf, none is needed.
        Chains.RemoveSpareSpawners([], 1000010);
        Assert.Equal(
            kept,
            $"{string.Join(' ', Player.Inventory.InventoryItems.Select(item => item.Level))} | {string.Join(' ', User.ActiveRewards.Select(reward => reward.Level))}"
        );
    }

    /// <summary>The shop prices both generations, and the one that is played goes by its own price.</summary>
    [Fact]
    public void AfterATradeAnItemIsOnSaleOnce()
    {
        User.Level = 15;
        Archive();
        // Set 100011 has its own price, so it costs 8 and the entry for 11 disappears. Nothing is
        // listed for 100012, so the entry for 12 is sold as 100012 at its price of 5.
        var prices = new (int Set, int Gems)[] { (11, 3), (100011, 8), (12, 5) };
        var catalogue = new HotSalesCatalogue(
            new()
            {
                CatalogueSetList =
                [
                    .. prices.Select(price => new HotSalesCatalogueConfig.BoardItemSetConfig
                    {
                        ItemSetID = price.Set,
                        Items = [new() { SetIDLevel = $"{price.Set}_4", GemCost = price.Gems }],
                    }),
                ],
            }
        );
        Assert.Equal(
            [("100011_4", 8), ("100012_4", 5)],
            catalogue.GetProductsByItemSet().SelectMany(set => set.Items).Select(item => ($"{item.ItemInfo}", item.GemCost))
        );
    }

    [Fact]
    public void TheLastSpawnerIsProtectedAsLongAsSomebodyAsksForWhatItMakes()
    {
        Place(0, 10, 6);
        // Another one on the shelf is no substitute.
        Assert.True(
            Player.Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(20, 8), "DP"), Chains.FindLinkOfItemSet(20)!, Chains)
        );
        Assert.False(Chains.IsSpawnerSellable(10, 6));
        User.Level = 15;
        var order = new BoardTaskItem { Goals = [new(12, 5, 1)], BoardTaskType = BoardTaskType.Sweeper };
        Player.BoardTask.ActiveTasks.Add(order);
        Archive();
        // The new spawner does not free the retired one while the order is open; only removing the
        // order does. The new one is then still the last of its own set and stays protected.
        Place(1, 100010, 5);
        Assert.False(Chains.IsSpawnerSellable(1000010, 6));
        Player.BoardTask.ActiveTasks.Remove(order);
        Assert.True(Chains.IsSpawnerSellable(1000010, 6));
        Assert.False(Chains.IsSpawnerSellable(100010, 5));
    }

    [Fact]
    public void WhatWasLeftBehindRetiresAtTheNextStart()
    {
        Place(0, 10, 4);
        Place(1, 21, 2);
        User.AddWonItem(12, 3, "gift");
        User.Level = 19;
        Restart();
        Assert.Equal(["1000010_4", "1000021_2", "1000012_3"], Player.Positions.Take(2).Select(place => $"{place.Item}").Concat(WonItems()));
        // Sets 10 and 12 belong to one chain and set 21 to another, so three retired items make
        // two trades.
        Assert.Equal(2, Player.Inventory.ArchiveTaskItems.Count);
        Assert.Equal([100010, 100020, 30, 40, 80], Chains.GetGuaranteedSpawners().Keys);

        // A further start finds these links already archived and must not add their trades again.
        Restart();
        Assert.Equal(2, Player.Inventory.ArchiveTaskItems.Count);

        // What is delivered from now on is for other trades.
        var links = RemoteFeatures
            .ItemChains.Value.ItemChains!.SelectMany(chain => chain.Links)
            .ToList()
            .FindAll(link => link.ArchiveReward != null);
        // ConvertAll copies the references at once, so the usual rewards can be put back after the
        // next line has replaced them.
        var usual = links.ConvertAll(link => link.ArchiveReward);
        links.ForEach(link => link.ArchiveReward = new() { SetID = 60, Level = 1 });
        Restart();
        // Chains 0 and 1 keep the reward 125 recorded with their trades, while chain 2 has no
        // trade yet and takes the new 60. ToList is needed here: without it the rewards would be
        // read only in the assertion, after the usual ones are back.
        var rewards = new[] { 0, 1, 2 }.Select(chain => Chains.GetArchiveReward(new(chain, 0))!.Id).ToList();
        // The record outlives the game.
        foreach (var (link, reward) in links.Zip(usual))
            link.ArchiveReward = reward;
        Assert.Equal([125, 125, 60], rewards);

        // Closes the running game first, then starts the chains and archives every link whose
        // level was passed in the meantime.
        static void Restart()
        {
            Close();
            StartChains();
            Chains.ArchiveOverdueLinks();
        }
    }

    [Theory]
    [InlineData("", 21, 21)]
    [InlineData("100020", 100021, 1000021)]
    public void WhoHasMovedOnStaysThereWhenTheBalancePutsTheNextLinkOff(string spawner, int active, int held)
    {
        if (spawner != "")
            Place(0, int.Parse(spawner), 5);
        // At level 17 the link of set 21 is not yet due. A spawner of set 100020 on the board is
        // enough to keep the player in the next link, where 21 counts as retired.
        User.Level = 17;
        StartChains();
        Assert.Equal((active, held), (Chains.GetActiveLinkSetID(21), Chains.GetSavedSetId(21)));
    }

    /// <summary>Its chest brings a level 5, which is worth 16 pieces.</summary>
    [Theory]
    [InlineData("", "100020_5")]
    [InlineData("100020_5", "")]
    [InlineData("100020_4", "100020_4")]
    [InlineData("100020_3 100020_1", "100020_4 100020_2 100020_1")]
    public void AChestBringsOnlySoMuchOfANewSpawnerAsIsStillMissing(string held, string brought)
    {
        foreach (string item in held.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            User.AddWonItem(100020, item[^1] - '0', "gift", isExactSet: true);
        // With 100020_3 and 100020_1 the player holds 4 + 1 = 5 of the 16 pieces. The missing 11
        // are brought as 8 + 2 + 1, which is levels 4, 2 and 1. The 20_2 passes through in each
        // case.
        List<RegularReward> chest = [new() { ItemSet = 100020, ItemLevel = 5 }, new() { ItemSet = 20, ItemLevel = 2 }];
        Assert.Equal(
            $"{brought} 20_2".Trim(),
            string.Join(' ', Chains.ExcludeOwnedSpawners(chest).Select(thing => $"{thing.ItemSet}_{thing.ItemLevel}"))
        );
    }

    [Fact]
    public void ATradeRunsOutOnlyOnceThePlayerKnowsOfIt()
    {
        long end = Chains.GetArchiveTaskEndTime();
        // Both trades end at the same second, so only the activation can tell them apart.
        Player.Inventory.ArchiveTaskItems = [new(end, new ItemLinkID(0, 0)), new(end, new ItemLinkID(1, 0)) { Activated = true }];
        var removed = new Heard<BoardEvents.RemoveArchiveTask>();
        Bench.ShiftClock(end - DateUtils.GetCurrentSeconds() - 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Empty(removed);
        // The trade ends exactly at its end time, one second after the check above. As a number,
        // ItemLinkID(1, 0) is 65536, with the chain index above the lower 16 bits.
        Bench.ShiftClock(1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(65536, (int)Assert.Single(removed).LinkID);
        Assert.True(Assert.Single(Player.Inventory.ArchiveTaskItems).IsWaitingForActivation());
    }

    [Theory]
    [InlineData(-200_000)]
    [InlineData(200_000)]
    public void AWrongClockCostsATradeNoTime(int seconds)
    {
        long end = Chains.GetArchiveTaskEndTime();
        Player.Inventory.ArchiveTaskItems = [new(end, new ItemLinkID(1, 0)) { Activated = true }];
        // The clock goes wrong and is then set right, and the timers move with it each time. The
        // two shifts cancel out, so the end must be the same to the second, and the update in
        // between must not remove the trade.
        foreach (var set in new[] { seconds, -seconds })
        {
            Bench.ShiftClock(set);
            // The clock is shifted in seconds, the timers in milliseconds.
            Player.ShiftAllTimers(set * 1000L);
            FeatureHandlers.UpdateFeatures();
        }
        Assert.Equal(end, Assert.Single(Player.Inventory.ArchiveTaskItems).EndTimeSeconds);
    }

    /// <summary>A customer whose wish can be exchanged keeps nobody from trading its chain.</summary>
    [Theory]
    [InlineData(BoardTaskType.Default, false, 0, 10, true)]
    [InlineData(BoardTaskType.Default, false, 14, 10, true)]
    [InlineData(BoardTaskType.Default, true, 0, 10, false)]
    [InlineData(BoardTaskType.Default, true, 0, 20, true)]
    [InlineData(BoardTaskType.GemIndex, false, 14, 10, false)]
    [InlineData(BoardTaskType.GemIndex, false, 15, 10, true)]
    [InlineData(BoardTaskType.GemIndex, false, 0, 10, true)]
    [InlineData(BoardTaskType.TimeLimited, false, 0, 10, false)]
    public void ATradeIsOfferedOnceNobodyWaitsForItsItems(BoardTaskType type, bool isSweeper, int createdAt, int wish, bool isOffered)
    {
        // The trade belongs to the chain of set 10. An order for that set holds it back if it is a
        // sweeper or time-limited one, or a GemIndex one created at level 14, before the link
        // retired. Created at 15 or at 0, a GemIndex order does not.
        User.Level = 15;
        Player.Inventory.ArchiveTaskItems = [new(Chains.GetArchiveTaskEndTime(), Chains.FindLinkOfItemSet(10)!.LinkID)];
        // Ends a minute from now, so the time-limited order is still running during the check.
        Player.BoardTask.TimeLimitedTaskEntity = new() { TaskEndTime = DateUtils.GetCurrentMilliseconds() + 60_000 };
        Player.BoardTask.ActiveTasks =
        [
            new()
            {
                BoardTaskType = type,
                IsSweeperTask = isSweeper,
                CreatedAtLevel = createdAt,
                Goals = [new() { ItemSet = wish, ItemLevel = 4 }],
            },
        ];
        Assert.Equal(isOffered, new ArchiveOffer().GetDuePopup() != null);

        // Nor before a level has been celebrated.
        User.TempLevelUpPopupInfo = new() { Set = true };
        Assert.Null(new ArchiveOffer().GetDuePopup());
    }

    /// <summary>
    /// Set 10 must keep a whole spawner of level 4. After selling the 4 from 4, 3, 3, the two left
    /// could be merged into one, but that does not count. For set 50 it is enough that another
    /// level 3 remains.
    /// </summary>
    [Theory]
    [InlineData(10, new[] { 4, 3, 3 }, 3, true)]
    [InlineData(10, new[] { 4, 3, 3 }, 4, false)]
    [InlineData(10, new[] { 4, 4 }, 4, true)]
    [InlineData(10, new[] { 3, 3, 1 }, 3, false)]
    [InlineData(50, new[] { 3, 3 }, 3, true)]
    public void ASpawnerIsSoldOnlyIfEnoughIsLeft(int set, int[] held, int sold, bool allowed)
    {
        foreach (var (cell, level) in held.Index())
            Place(cell, set, level);
        Assert.Equal(allowed, Chains.IsSpawnerSellable(set, sold));
    }

    [Fact]
    public void ALowerGuaranteeOfALaterLevelLetsNothingBeSold()
    {
        User.Level = 8;
        // One level 3 would remain after the sale and would meet the guarantee of 3, yet the sale
        // is refused.
        Chains.GetSpawnerGuarantees()[^1].SpawnerList.Find(spawner => spawner.SetID == 10)!.SpawnerLevel = 3;
        Place(0, 10, 3);
        Place(1, 10, 3);
        Assert.Equal((3, false), (Chains.GetGuaranteedSpawners()[10], Chains.IsSpawnerSellable(10, 3)));
    }

    [Fact]
    public void AnotherOneInTheBagOrAmongTheWonItemsCountsToo()
    {
        Place(0, 10, 4);
        Assert.False(Chains.IsSpawnerSellable(10, 4));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(10, 4), "gift"));
        Assert.True(Chains.IsSpawnerSellable(10, 4));
        // Empties the bag so that the won item below is the only other spawner that can allow the
        // sale.
        Player.Inventory.ClearItems();
        Assert.False(Chains.IsSpawnerSellable(10, 4));
        User.AddWonItem(10, 4, "gift");
        Assert.True(Chains.IsSpawnerSellable(10, 4));
    }

    [Fact]
    public void TheShelfTakesOneSpawnerOfARetiredLink()
    {
        var (bag, top) = (Player.Inventory, Item<BoardItemData>(10, 8));
        Assert.False(bag.BelongsOnSpawnerShelf(top));
        User.Level = 15;
        Archive();
        // Only from level 4 on does a spawner of the retired link belong on the shelf.
        Assert.False(bag.BelongsOnSpawnerShelf(Item<BoardItemData>(10, 3)));
        Assert.True(bag.BelongsOnSpawnerShelf(Item<BoardItemData>(10, 4)));
        Assert.True(bag.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(1000010, 8), "DP"), Chains.FindLinkOfItemSet(10)!, Chains));
        // The place of this link is taken, so even a spawner of the top level is turned away.
        Assert.False(bag.BelongsOnSpawnerShelf(top));
        Assert.Empty(bag.RemoveInvalidShelvedSpawners());

        // Lowers the shelved spawner below the accepted level, so the cleanup that has just kept
        // it must now return and remove it.
        bag.SpawnerItems[0].ItemEntity!.Level = 2;
        Assert.Single(bag.RemoveInvalidShelvedSpawners());
        Assert.Empty(bag.SpawnerItems);
    }

    /// <summary>
    /// Archives the links that retire at the player's current level and moves each chain to its
    /// link with index 1. It therefore fits only chains that are leaving their first link and have
    /// a second one.
    /// </summary>
    private void Archive()
    {
        var retiring = Chains.GetItemLinksAtArchiveLevel(User.Level);
        Chains.ArchiveOwnedItems(retiring, retiring.ConvertAll(link => Chains.GetItemChain(link.ChainIndex)!.GetLinkByIndex(1)!));
    }
}
