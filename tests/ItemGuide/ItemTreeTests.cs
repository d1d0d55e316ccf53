using Tests.BoardTests;
using Tests.DiariesTests;

namespace Tests.ItemGuideTests;

public sealed class ItemTreeTests : IDisposable
{
    private const string BathSpongeCode = "31_3",
        EnergyBoxCode = "60_1";

    private const int BathroomSpawnerSetId = 30,
        PinkChestSetId = 170;

    private readonly BoardTestGame _table = BoardTestGame.StartWithEmptyBoard();

    public void Dispose() => _table.Dispose();

    [Fact]
    public void TheSourcesOfAnItemAreAllItsSpawnersUntilThePlayerOwnsOne()
    {
        const string SportsSocks = "21_2",
            AllSportsBags = "20_4 20_5 20_6 20_7 20_8",
            Backpack = "20_5",
            SportsParcel = "99_1";
        Assert.Equal(AllSportsBags, ListProductsOrSources(SportsSocks));

        // A spawner in a bubble and a box that can be emptied do not count.
        _table.PutItem("20_6 bubbled", 2, 4);
        _table.PutItem(SportsParcel, 1, 4);
        Assert.Equal(AllSportsBags, ListProductsOrSources(SportsSocks));

        _table.PutItem(Backpack, 3, 4);
        _table.PutItem(Backpack, 4, 4);
        Assert.Equal(Backpack, ListProductsOrSources(SportsSocks));
    }

    [Fact]
    public void OnlyTheTopLevelOfTheSewingMachineIsASourceOfClothes()
    {
        var topLevel = _table.Board.BoardData.FindItems(ItemSetIDs.SewingMachine)!.Count;
        Assert.Equal($"{ItemSetIDs.SewingMachine}_{topLevel}", ListProductsOrSources($"{ItemCodes.ClothesSetId}_1"));
    }

    /// <summary>The sewing machine and the vending machine are empty at level 1.</summary>
    [Theory]
    [InlineData(ItemSetIDs.SewingMachine)]
    [InlineData(ItemSetIDs.VendingMachine)]
    public void AnEmptyMachineHasNeitherProductsNorSources(int machine) => Assert.Equal("", ListProductsOrSources($"{machine}_1"));

    [Fact]
    public void TheItemTreeShowsOwnedItemsFullyAndSeenItemsFaintlyAndHidesAllOthers()
    {
        const string SeenItem = "31_2 jelly";
        _table.PutItem(SeenItem, 2, 4);
        OpenItemTreeOf(BathSpongeCode);
        var cells = FindPanels()[0].Node.GetComponentsInChildren<ItemTreeCell>();
        var levels2To7 = cells[1..7]
            .Select(cell =>
                cell.QuestionMark.Active ? "hidden"
                : cell.ItemImage.Alpha < 1 ? "faint"
                : "full"
            );
        Assert.Equal(["faint", "full", "hidden", "hidden", "hidden", "hidden"], levels2To7);

        var selectedCell = cells.Single(cell => cell.SelectedFrame.Active);
        Assert.Equal(BathSpongeCode, $"{selectedCell.Item}");
        // Each row has four cells, and the last one has no arrow to the next item.
        Assert.Equal([4, 8], cells.Where(cell => !cell.ArrowToNextItem.Active).Select(cell => cell.Item.Level));

        // The panel with the sources is missing until the player has had one of them.
        Assert.Single(FindPanels());
    }

    [Fact]
    public void TheItemTreeOpensAgainAfterAVisitToTheShop()
    {
        OpenItemTreeOf(BathSpongeCode);
        OpenAndCloseGemShop();
        _table.RunUntil(() => _table.PopupName == nameof(ItemTreePopup));
        var selectedCell = FindPanels()[0].Node.GetComponentsInChildren<ItemTreeCell>().Single(cell => cell.SelectedFrame.Active);
        Assert.Equal(BathSpongeCode, $"{selectedCell.Item}");

        void OpenAndCloseGemShop()
        {
            SceneController.Instance!.BoardScreenView.GemButton.Click();
            _table.RunUntil(() => _table.PopupName == nameof(ShopPopup) && _table.AcceptsInput);
            _table.RunFor(0.5f);
            _table.PressKey(Key.Escape);
        }
    }

    [Fact]
    public void TheItemTreeOfASpawnerShowsItsProductsAndTheNewProductsOfItsNextLevel()
    {
        ItemTreePopup.Open(new(BathroomSpawnerSetId, 4));
        var panels = FindPanels().Cast<ItemTreeCellPanel>().ToList();
        Assert.Equal(
            [ItemTreeCellPanel.PanelContent.Set, ItemTreeCellPanel.PanelContent.Creation, ItemTreeCellPanel.PanelContent.NextLevel],
            panels.Select(panel => panel.Content)
        );
        var products = panels[1..]
            .SelectMany(panel => panel.Node.GetComponentsInChildren<ItemTreeCell>())
            .Select(cell => cell.Item)
            .ToList();
        Assert.Distinct(products);
        // Products in the item tree count as seen.
        Assert.Equal(ItemCollectionElement.Type.SeenElseWhere, _table.Board.ItemCollection!.GetDiscoveryState(products[^1].ToItemInfo()));
    }

    /// <summary>An opened chest cannot be merged any more.</summary>
    [Theory]
    [InlineData(ChestState.WAITING, true)]
    [InlineData(ChestState.CHARGED, false)]
    public void TheItemTreeOfAChestShowsItsNextLevelOnlyUntilTheChestIsOpened(ChestState state, bool isNextLevelShown)
    {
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
            FindPanels().Exists(panel => panel is ItemTreeCellPanel { Content: ItemTreeCellPanel.PanelContent.NextLevel })
        );
    }

    [Fact]
    public void TheItemTreeOfABoxShowsTheProbabilitiesOfItsItems()
    {
        OpenItemTreeOf(EnergyBoxCode);
        var probabilities = FindPanels()
            .SelectMany(panel => panel.Node.GetComponentsInChildren<Label>())
            .Select(label => label.Text)
            .Where(text => text.EndsWith('%'));
        Assert.Equal(["40%", "50%", "10%"], probabilities);
    }

    [Fact]
    public void TheItemTreeDoesNotOpenForAnUnknownItem()
    {
        const int UnknownLevel = 99;
        ItemTreePopup.Open(new(ItemSetIDs.MakeUp, UnknownLevel));
        Assert.False(PopupManager.IsAnyPopupActive());
        Assert.True(_table.AcceptsInput);
    }

    [Fact]
    public void TheItemTreesOfAllItemSetsLookAsRecorded()
    {
        var sets = _table.Board.BoardData.GetAllItemSets();
        var snapshot = new StringWriter();
        MarkLevels1To3AsFoundAndLevel4AsSeen();
        var firstAndLastItems = sets.SelectMany(set => new[] { set.Items[0], set.Items[^1] }).Distinct();
        foreach (var item in firstAndLastItems)
        {
            ItemTreePopup.Open(item.ToItemInfo());
            var popup = PopupManager.FindActivePopup<ItemTreePopup>()!;
            CheckSizeAndTexts(popup);
            snapshot.WriteLine(
                $"{item}: {string.Join(' ', popup.Node.GetComponentsInChildren<Visual>(activeOnly: true).Select(Describe).OfType<string>())}"
            );
            popup.OnCloseClicked();
        }
        SnapshotRecorder.CompareWithRecordedSnapshot("item guide", snapshot.ToString());

        void MarkLevels1To3AsFoundAndLevel4AsSeen()
        {
            foreach (var item in sets.SelectMany(set => set.Items))
                if (item.Level <= 3)
                    _table.Board.ItemCollection!.TryMarkFound(item.ToItemInfo());
                else if (item.Level == 4)
                    _table.Board.ItemCollection!.TryMarkSeenElsewhere(item.ToItemInfo());
        }

        static void CheckSizeAndTexts(ItemTreePopup popup)
        {
            Assert.InRange(popup.Node.Size.Y, 800, 1700);
            Assert.DoesNotContain(popup.Node.GetComponentsInChildren<Label>(activeOnly: true), label => label.Text.Contains("key_"));
            Assert.InRange(popup.Node.GetComponentsInChildren<ItemTreeCell>().Count(cell => cell.DetailsButton.Active), 0, 1);

            var chances = popup.Node.GetComponentsInChildren<ItemTreeCell>().FindAll(cell => cell.ChanceText.Text.EndsWith('%'));
            if (chances.Count > 0)
                Assert.Equal(100, chances.Sum(cell => float.Parse(cell.ChanceText.Text[..^1])), 1f);
        }
    }

    /// <summary>Puts an item on the board and opens its tree with the button in the info area.</summary>
    private void OpenItemTreeOf(string item)
    {
        _table.PutItem(item, 3, 4);
        _table.Restart();
        _table.Tap("3,4");
        _table.RunFor(0.4f);
        _table.Tap("InfoButton");
    }

    private string ListProductsOrSources(string item) =>
        string.Join(' ', new RelatedItemsFinder(_table.Board).FindProductsOrSources(ItemKeyParser.ParseItemInfo(item)));

    private static string? Describe(Visual visual) =>
        visual switch
        {
            Label { Text: not "" } text => $"“{text.Text}”",
            Picture { Sprite: { } sprite } => sprite.Name + (visual.Alpha < 1 ? "~" : ""),
            _ => null,
        };

    private static List<ItemTreePanel> FindPanels() =>
        PopupManager.FindActivePopup<ItemTreePopup>()!.Node.GetComponentsInChildren<ItemTreePanel>();
}
