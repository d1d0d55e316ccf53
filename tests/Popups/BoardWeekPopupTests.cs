using Tests.BoardWeeksTests;

namespace Tests.PopupsTests;

/// <summary>Popups on the board of a board week.</summary>
public class BoardWeekPopupTests
{
    [Fact]
    public void TheLevelPopupOpensFromItsIconAndShowsThePlayersLevel()
    {
        using var game = new BoardWeekGame();
        game.OpenEventBoard();
        var icon = Node.Root.GetComponentInChildren<BoardWeekTaskStripIcon>()!.StarImage.Node;
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        var levelPopup = PopupManager.FindActivePopup()!.Node;
        Assert.True(Vector2.Distance(icon.WorldPosition, levelPopup.WorldPosition) < 0.01f);
        game.RunFor(1);
        Assert.Equal(Screen.Width / 2, Camera.WorldToScreen(levelPopup.WorldPosition).X, 1f);
        var list = levelPopup.GetComponentInChildren<ScrollView>()!;
        Assert.True(list.Node.ContainsWorldPoint(list.Content.Children[^1].WorldRect.Center), "The player's own level is not in view");
    }

    [Fact]
    public void PopupsForTheHomeScreenDoNotOpenOnTheEventBoard()
    {
        using var game = new BoardWeekGame();
        game.OpenEventBoard();
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);

        Teller.Add(() => new(PopupPriority.News, () => Assert.Fail("This popup belongs to the home screen")));
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
        foreach (var next in new[] { nameof(EnergyPopup), "none" })
        {
            game.PressKey(Key.Escape);
            game.RunFor(1.5f);
            Assert.Equal(next, game.PopupName);
        }
        Assert.True(game.AcceptsInput);
    }

    [Fact]
    public void TheItemTreeShowsTheContentsOfAChestOnTheEventBoard()
    {
        using var game = new BoardWeekGame();
        game.OpenEventBoard();
        ItemTreePopup.Open(new(ItemSetIDs.PinkChest, 1));
        Assert.Contains(PopupManager.FindActivePopup()!.Node.GetComponentsInChildren<ItemTreeCellPanel>(), group =>
            group.Content == ItemTreeCellPanel.PanelContent.Creation
        );
    }
}
