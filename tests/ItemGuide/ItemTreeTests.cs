/*
 * Tests the item tree popup and the search for the spawners of an item or the products of a
 * spawner. The search tests place items on an empty board and compare the result as a line of item
 * codes. The popup tests open the tree either by tapping an item on the board or directly through
 * ItemTreePopup.Open, and then inspect its panels and cells. A final test opens the tree for the
 * first and last item of every set and compares all texts and pictures with a recorded snapshot.
 */
using Tests.BoardTests;
using Tests.DiariesTests;
using static Tests.ItemCodes;

namespace Tests.ItemGuideTests;

public sealed class ItemTreeTests : IDisposable
{
    /// <summary>
    /// An item code consists of the set id and the level, so "31_3" is level 3 of set 31. The bags
    /// are listed in the order in which the search returns them.
    /// </summary>
    private const string BathSpongeCode = "31_3",
        AllSportsBags = "20_4 20_5 20_6 20_7 20_8";

    private const int BathroomSpawnerSetId = 30,
        PinkChestSetId = 170;

    private static readonly ItemInfo Washbasin = new(BathroomSpawnerSetId, 4);

    /// <summary>
    /// The test framework creates an instance of the class per test, so every test starts with its
    /// own empty board and Dispose ends that game.
    /// </summary>
    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AllSpawnersOfAnItemAreItsSourcesIfThePlayerOwnsNone() =>
        Assert.Equal(AllSportsBags, DescribeSpawnerProductsOrItemSources(SportswearLevel2));

    [Fact]
    public void OnlyTheOwnedSpawnerOfAnItemIsItsSource()
    {
        PutSportsBagInBubbleAndParcel();
        // Two bags of the same level must yield their code once. The bags of other levels,
        // including the one in the bubble, must be missing.
        _game.PutItem(SportsBagLevel5, 3, 4);
        _game.PutItem(SportsBagLevel5, 4, 4);
        Assert.Equal(SportsBagLevel5, DescribeSpawnerProductsOrItemSources(SportswearLevel2));
    }

    [Fact]
    public void SpawnersInBubblesAndParcelsDoNotCountAsOwned()
    {
        PutSportsBagInBubbleAndParcel();
        Assert.Equal(AllSportsBags, DescribeSpawnerProductsOrItemSources(SportswearLevel2));
    }

    /// <summary>
    /// Uses the cells 2,4 and 1,4, which leaves 3,4 and 4,4 free for bags that the player really
    /// owns.
    /// </summary>
    private void PutSportsBagInBubbleAndParcel()
    {
        const string SportsBagInBubble = "20_6 bubbled",
            SportsParcel = "99_1";
        _game.PutItem(SportsBagInBubble, 2, 4);
        _game.PutItem(SportsParcel, 1, 4);
    }

    [Fact]
    public void OnlyTheTopLevelOfTheSewingMachineIsASourceOfClothes()
    {
        // Levels count from 1 without gaps, so the number of items in the set is also its top
        // level.
        var topLevel = _game.Board.BoardData.FindItems(ItemSetIDs.SewingMachine)!.Count;
        Assert.Equal($"{ItemSetIDs.SewingMachine}_{topLevel}", DescribeSpawnerProductsOrItemSources($"{ItemCodes.ClothesSetId}_1"));
    }

    /// <summary>The sewing machine and the vending machine are empty at level 1.</summary>
    [Theory]
    [InlineData(ItemSetIDs.SewingMachine)]
    [InlineData(ItemSetIDs.VendingMachine)]
    public void AnEmptyMachineHasNeitherProductsNorSources(int machineSetId) =>
        Assert.Equal("", DescribeSpawnerProductsOrItemSources($"{machineSetId}_1"));

    [Fact]
    public void TheItemTreeShowsOwnedItemsFullyAndSeenItemsFaintlyAndHidesAllOthers()
    {
        const string SeenItemOfLevel2 = "31_2 jelly",
            OwnedItemOfLevel3 = BathSpongeCode;
        // This item must be on the board before OpenItemTree restarts the game. The jelly makes it
        // count as seen but not as owned.
        _game.PutItem(SeenItemOfLevel2, 2, 4);
        OpenItemTree(OwnedItemOfLevel3);
        var cells = FindItemTreePanels()[0].Node.GetComponentsInChildren<ItemTreeCell>();
        // The question mark is checked first, because a hidden cell counts as hidden whatever the
        // alpha of its image. Level 2 has no question mark but an alpha below 1, so it is "faint".
        var looksByItemLevel = cells.Select(cell =>
            cell.QuestionMark.Active ? "hidden"
            : cell.ItemImage.Alpha < 1 ? "faint"
            : "full"
        );
        Assert.Equal(["hidden", "faint", "full", "hidden", "hidden", "hidden", "hidden", "hidden"], looksByItemLevel);
    }

    [Fact]
    public void TheItemTreeSelectsTheItemForWhichItWasOpened()
    {
        OpenItemTree(BathSpongeCode);
        var cells = FindItemTreePanels()[0].Node.GetComponentsInChildren<ItemTreeCell>();
        var selectedCell = cells.Single(cell => cell.SelectionFrame.Active);
        Assert.Equal(BathSpongeCode, $"{selectedCell.Item}");
    }

    /// <summary>Each row of the item tree has four cells.</summary>
    [Fact]
    public void ArrowsInTheItemTreeLeadToTheNextItemExceptAtTheEndOfARow()
    {
        OpenItemTree(BathSpongeCode);
        var cells = FindItemTreePanels()[0].Node.GetComponentsInChildren<ItemTreeCell>();
        // The eight levels fill two rows, which end at levels 4 and 8. Level 8 also has no next
        // item to point to.
        Assert.Equal([4, 8], cells.Where(cell => !cell.ArrowToNextItem.Active).Select(cell => cell.Item.Level));
    }

    [Fact]
    public void TheItemTreeHasNoPanelForSourcesThatThePlayerHasNeverHad()
    {
        OpenItemTree(BathSpongeCode);
        var panelOfItemSet = Assert.Single(FindItemTreePanels());
        Assert.Equal(ItemTreeCellsPanel.CellContentType.Set, Assert.IsType<ItemTreeCellsPanel>(panelOfItemSet).Content);
    }

    [Fact]
    public void TheItemTreeOpensAgainAfterAVisitToTheShop()
    {
        OpenItemTree(BathSpongeCode);
        OpenAndCloseGemShop();
        // Nothing in the test reopens the tree: it must come back by itself once Escape has closed
        // the shop.
        _game.RunUntil(() => _game.PopupName == nameof(ItemTreePopup));
        var selectedCell = FindItemTreePanels()[0].Node.GetComponentsInChildren<ItemTreeCell>().Single(cell => cell.SelectionFrame.Active);
        Assert.Equal(BathSpongeCode, $"{selectedCell.Item}");

        void OpenAndCloseGemShop()
        {
            BoardSceneController.Instance!.BoardScreenView.GemButton.Click();
            _game.RunUntil(() => _game.PopupName == nameof(ShopPopup) && _game.AcceptsInput);
            _game.RunFor(0.5f);
            _game.PressKey(Key.Escape);
        }
    }

    [Fact]
    public void TheItemTreeOfASpawnerShowsItsProductsAndTheNewProductsOfItsNextLevel()
    {
        ItemTreePopup.Open(Washbasin);
        // The cast also checks the panels, since it throws if one of them is of another type.
        var panels = FindItemTreePanels().Cast<ItemTreeCellsPanel>().ToList();
        Assert.Equal(
            [
                ItemTreeCellsPanel.CellContentType.Set,
                ItemTreeCellsPanel.CellContentType.Creation,
                ItemTreeCellsPanel.CellContentType.NextLevel,
            ],
            panels.Select(panel => panel.Content)
        );
        // Skips the panel of the spawner's own set and joins the products of both other panels, so
        // that a product shown in both appears twice and fails the check below.
        var products = panels[1..]
            .SelectMany(panel => panel.Node.GetComponentsInChildren<ItemTreeCell>())
            .Select(cell => cell.Item)
            .ToList();
        // The panel of the next level leaves out the products that the spawner already has.
        Assert.Distinct(products);
    }

    [Fact]
    public void NewProductsOfTheNextSpawnerLevelCountAsSeenWhenTheItemTreeShowsThem()
    {
        ItemTreePopup.Open(Washbasin);
        var panelOfNextLevel = FindItemTreePanels()
            .Single(panel => panel is ItemTreeCellsPanel { Content: ItemTreeCellsPanel.CellContentType.NextLevel });
        var newProducts = panelOfNextLevel.Node.GetComponentsInChildren<ItemTreeCell>().ConvertAll(cell => cell.Item);
        // Without this check, an empty panel would pass, because Assert.All accepts an empty list.
        Assert.NotEmpty(newProducts);
        Assert.All(newProducts, product =>
            Assert.Equal(DiscoverableItem.Type.SeenElseWhere, _game.Board.Session.ItemCollection!.GetDiscoveryState(product.ToItemInfo()))
        );
    }

    /// <summary>An opened chest cannot be merged any more.</summary>
    [Theory]
    [InlineData(ChestState.WAITING, true)] // The chest is closed.
    [InlineData(ChestState.CHARGED, false)] // The chest is open.
    public void TheItemTreeOfAChestShowsItsNextLevelOnlyUntilTheChestIsOpened(ChestState state, bool isNextLevelShown)
    {
        // The item info holds set and level alone, so the state of the chest has to come from the
        // entity.
        ItemTreePopup.Open(
            new(PinkChestSetId, 1),
            entity: new()
            {
                SetID = PinkChestSetId,
                Level = 1,
                ChestState = state,
            }
        );
        Assert.Equal(
            isNextLevelShown,
            FindItemTreePanels().Exists(panel => panel is ItemTreeCellsPanel { Content: ItemTreeCellsPanel.CellContentType.NextLevel })
        );
    }

    [Fact]
    public void TheItemTreeOfABoxShowsTheProbabilitiesOfItsItems()
    {
        OpenItemTree(EnergyBox);
        var probabilities = FindItemTreePanels()
            .SelectMany(panel => panel.Node.GetComponentsInChildren<Label>())
            .Select(label => label.Text)
            .Where(text => text.EndsWith('%'));
        Assert.Equal(["40%", "50%", "10%"], probabilities);
    }

    [Fact]
    public void TheItemTreeDoesNotOpenForAnUnknownItem()
    {
        const int UnknownLevel = 99;
        // The request must be dropped completely: no popup appears, and the game must not stay
        // blocked for input.
        ItemTreePopup.Open(new(ItemSetIDs.MakeUp, UnknownLevel));
        Assert.False(PopupManager.IsAnyPopupActive());
        Assert.True(_game.AcceptsInput);
    }

    [Fact]
    public void TheItemTreesOfAllItemSetsAreCompleteAndMatchTheirSnapshots()
    {
        var sets = _game.Board.BoardData.GetAllItemSets();
        var snapshot = new StringWriter();
        // This must happen before the first popup opens, so that the snapshot covers found, seen
        // and unknown items. Items from level 5 on stay unmarked here.
        MarkLevels1To3AsFoundAndLevel4AsSeen();
        // A set with eight items contributes levels 1 and 8. In a set with a single item both are
        // the same, and Distinct drops the duplicate.
        var firstAndLastItems = sets.SelectMany(set => new[] { set.Items[0], set.Items[^1] }).Distinct();
        foreach (var item in firstAndLastItems)
        {
            ItemTreePopup.Open(item.ToItemInfo());
            var popup = PopupManager.FindActivePopup<ItemTreePopup>()!;
            AssertPopupIsComplete(popup);
            snapshot.WriteLine(
                $"{item}: {string.Join(' ', popup.Node.GetComponentsInChildren<Visual>(activeOnly: true).Select(DescribeTextOrSprite).OfType<string>())}"
            );
            // The popup is closed before the next round, so that the search for the active popup
            // finds the tree of the next item.
            popup.OnCloseClicked();
        }
        SnapshotRecorder.CompareWithRecordedSnapshot("item guide", snapshot.ToString());

        void MarkLevels1To3AsFoundAndLevel4AsSeen()
        {
            foreach (var item in sets.SelectMany(set => set.Items))
                if (item.Level <= 3)
                    _game.Board.Session.ItemCollection!.TryMarkObtained(item.ToItemInfo());
                else if (item.Level == 4)
                    _game.Board.Session.ItemCollection!.TryMarkSeenButNotObtained(item.ToItemInfo());
        }

        static void AssertPopupIsComplete(ItemTreePopup popup)
        {
            const int MinPopupHeight = 800,
                MaxPopupHeight = 1700;
            Assert.InRange(popup.Node.Size.Y, MinPopupHeight, MaxPopupHeight);
            // The placeholder for a missing text contains its key.
            Assert.DoesNotContain(popup.Node.GetComponentsInChildren<Label>(activeOnly: true), label => label.Text.Contains("key_"));
            // Only the selected item can have this button.
            Assert.InRange(popup.Node.GetComponentsInChildren<ItemTreeCell>().Count(cell => cell.SpawnerInfoButton.Active), 0, 1);

            // Popups without percentages skip this check. Otherwise the numbers without their
            // percent signs must add up to 100, as 40, 50 and 10 do; the tolerance of 1 allows for
            // rounded texts.
            var chances = popup.Node.GetComponentsInChildren<ItemTreeCell>().FindAll(cell => cell.SpawnChanceText.Text.EndsWith('%'));
            if (chances.Count > 0)
                Assert.Equal(100, chances.Sum(cell => float.Parse(cell.SpawnChanceText.Text[..^1])), 1f);
        }
    }

    /// <summary>
    /// Puts the item on the cell 3,4, which must be free, and restarts the game with it. The tap
    /// selects the item, and after a short wait the info button opens its tree.
    /// </summary>
    private void OpenItemTree(string itemCode)
    {
        _game.PutItem(itemCode, 3, 4);
        _game.Restart();
        _game.Tap("3,4");
        _game.RunFor(0.4f);
        _game.Tap("InfoButton");
    }

    /// <summary>
    /// Joins the codes with spaces in the order of the search, so an empty result becomes an empty
    /// string.
    /// </summary>
    private string DescribeSpawnerProductsOrItemSources(string itemCode) =>
        string.Join(' ', new ItemSourceFinder(_game.Board).FindSpawnedItemsOrSources(ItemKeyConverter.ParseItemInfo(itemCode)));

    /// <summary>
    /// Puts texts in quotation marks and adds "~" to the sprite name of a translucent picture.
    /// Empty labels and pictures without a sprite give null, which the snapshot leaves out.
    /// </summary>
    private static string? DescribeTextOrSprite(Visual visual) =>
        visual switch
        {
            Label { Text: not "" } text => $"“{text.Text}”",
            Picture { Sprite: { } sprite } => sprite.Name + (visual.Alpha < 1 ? "~" : ""),
            _ => null,
        };

    private static List<ItemTreePanel> FindItemTreePanels() =>
        PopupManager.FindActivePopup<ItemTreePopup>()!.Node.GetComponentsInChildren<ItemTreePanel>();
}
