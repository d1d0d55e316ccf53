using Tests.BoardTests;
using Tests.DiariesTests;

namespace Tests.ItemGuideTests;

public sealed class ItemTreeTests : IDisposable
{
    private readonly Table _table = Table.Empty();

    public void Dispose() => _table.Dispose();

    [Fact]
    public void AnItemComesFromWhatThePlayerOwnsOrElseFromEverySpawner()
    {
        Assert.Equal("20_4 20_5 20_6 20_7 20_8", Related("21_2"));
        _table.PutItem("20_6 bubbled", 2, 4);
        _table.PutItem("99_1", 1, 4);
        Assert.Equal("20_4 20_5 20_6 20_7 20_8", Related("21_2"));
        _table.PutItem("20_5", 3, 4);
        _table.PutItem("20_5", 4, 4);
        Assert.Equal("20_5", Related("21_2"));
        Assert.Equal($"85_{_table.Board.BoardData.FindItems(85)!.Count}", Related("86_1"));
        Assert.Equal(("", ""), (Related("85_1"), Related("95_1")));

        string Related(string kind) =>
            string.Join(' ', new RelatedItemsFinder(_table.Board).FindProductsOrSources(ItemKeyParser.ParseItemInfo(kind)));
    }

    [Fact]
    public void TheChainShowsWhatWasHadFaintlyWhatWasSeenAndHidesTheRest()
    {
        _table.PutItem("31_2 jelly", 2, 4);
        _table.PutItem("31_3", 3, 4);
        _table.Return();
        _table.Tap("3,4");
        _table.RunFor(0.4f);
        _table.Tap("InfoButton");
        var cells = Groups()[0].Node.GetComponentsInChildren<ItemTreeCell>();
        Assert.Equal(
            "~!????",
            string.Concat(
                cells[1..7]
                    .Select(cell =>
                        cell.QuestionMark.Active ? '?'
                        : cell.ItemImage.Alpha < 1 ? '~'
                        : '!'
                    )
            )
        );
        Assert.Equal([4, 8], cells.Where(cell => !cell.Arrow.Active).Select(cell => cell.Item.Level));
        Assert.Equal(3, cells.Single(cell => cell.SelectedFrame.Active).Item.Level);

        // Of several possible sources none is given away before the player has had it.
        Assert.Single(Groups());

        // She looks for gems in between, and reads on.
        SceneController.Instance!.BoardScreenView.GemButton.Click();
        _table.RunUntil(() => _table.PopupName == nameof(ShopPopup) && _table.AcceptsInput);
        _table.RunFor(0.5f);
        _table.PressKey(Key.Escape);
        _table.RunUntil(() => _table.PopupName == nameof(ItemTreePopup));
        Assert.Equal("31_3", $"{Groups()[0].Node.GetComponentsInChildren<ItemTreeCell>().Single(cell => cell.SelectedFrame.Active).Item}");
    }

    [Fact]
    public void ASpawnerShowsEachProductOnceAndRevealsThoseOfItsNextLevel()
    {
        ItemTreePopup.Open(new(30, 4));
        var groups = Groups().Cast<ItemTreeCellPanel>().ToList();
        Assert.Equal(
            [ItemTreeCellPanel.PanelContent.Set, ItemTreeCellPanel.PanelContent.Creation, ItemTreeCellPanel.PanelContent.NextLevel],
            groups.Select(group => group.Content)
        );
        var products = groups[1..]
            .SelectMany(group => group.Node.GetComponentsInChildren<ItemTreeCell>())
            .Select(cell => cell.Item)
            .ToList();
        Assert.Distinct(products);
        Assert.Equal(ItemCollectionElement.Type.SeenElseWhere, _table.Board.ItemCollection!.GetDiscoveryState(products[^1].ToItemInfo()));
    }

    /// <summary>One that is open merges no more.</summary>
    [Theory]
    [InlineData(ChestState.WAITING, true)]
    [InlineData(ChestState.CHARGED, false)]
    public void AChestPromisesItsNextLevelWhileItCanHaveOne(ChestState state, bool isPromised)
    {
        ItemTreePopup.Open(
            new(170, 1),
            entity: new()
            {
                SetID = 170,
                Level = 1,
                ChestState = state,
            }
        );
        Assert.Equal(
            isPromised,
            Groups().Exists(group => group is ItemTreeCellPanel { Content: ItemTreeCellPanel.PanelContent.NextLevel })
        );
    }

    [Fact]
    public void ABoxTellsItsChances()
    {
        _table.PutItem("60_1", 3, 4);
        _table.Return();
        _table.Tap("3,4");
        _table.RunFor(0.4f);
        _table.Tap("InfoButton");
        Assert.Equal(
            ["40%", "50%", "10%"],
            Groups()
                .SelectMany(group => group.Node.GetComponentsInChildren<Label>())
                .Select(label => label.Text)
                .Where(text => text.EndsWith('%'))
        );
    }

    [Fact]
    public void EverySetOpensAndAnUnknownItemDoesNot()
    {
        var sets = _table.Board.BoardData.GetAllItemSets();
        var diary = new StringWriter();
        // She has had the first three of each chain, and has seen the fourth.
        foreach (var item in sets.SelectMany(set => set.Items))
            if (item.Level <= 3)
                _table.Board.ItemCollection!.TryMarkFound(item.ToItemInfo());
            else if (item.Level == 4)
                _table.Board.ItemCollection!.TryMarkSeenElsewhere(item.ToItemInfo());
        foreach (var item in sets.SelectMany(set => new[] { set.Items[0], set.Items[^1] }).Distinct())
        {
            ItemTreePopup.Open(item.ToItemInfo());
            var popup = PopupManager.FindActivePopup<ItemTreePopup>()!;
            Assert.InRange(popup.Node.Size.Y, 800, 1700);
            Assert.DoesNotContain(popup.Node.GetComponentsInChildren<Label>(activeOnly: true), label => label.Text.Contains("key_"));
            Assert.InRange(popup.Node.GetComponentsInChildren<ItemTreeCell>().Count(cell => cell.DetailsButton.Active), 0, 1);
            // All that it may give is certain to come to a hundred.
            var chances = popup.Node.GetComponentsInChildren<ItemTreeCell>().FindAll(cell => cell.ChanceText.Text.EndsWith('%'));
            if (chances.Count > 0)
                Assert.Equal(100, chances.Sum(cell => float.Parse(cell.ChanceText.Text[..^1])), 1f);
            diary.WriteLine(
                $"{item}: {string.Join(' ', popup.Node.GetComponentsInChildren<Visual>(activeOnly: true).Select(Tell).OfType<string>())}"
            );
            popup.OnCloseClicked();
        }
        Diary.Compare("item guide", diary.ToString());
        ItemTreePopup.Open(new(11, 99));
        Assert.False(PopupManager.IsAnyPopupActive());
        Assert.True(_table.AcceptsInput);
    }

    private static string? Tell(Visual visual) =>
        visual switch
        {
            Label { Text: not "" } text => $"“{text.Text}”",
            Picture { Sprite: { } sprite } => sprite.Name + (visual.Alpha < 1 ? "~" : ""),
            _ => null,
        };

    private static List<ItemTreePanel> Groups() =>
        PopupManager.FindActivePopup<ItemTreePopup>()!.Node.GetComponentsInChildren<ItemTreePanel>();
}
