/*
 * Checks popups on the separate board of the board week event: how the progress popup moves and
 * scrolls, which waiting popups may open there, and what the item tree shows. Each test creates
 * its own BoardWeekTestGame, opens the event board first and disposes of the game at the end.
 * Popups are opened through the same PopupManager as elsewhere, and time passes only when the test
 * lets the game run.
 */
using Tests.BoardWeeksTests;

namespace Tests.PopupsTests;

public class BoardWeekPopupTests
{
    [Fact]
    public void TheLevelPopupMovesFromItsIconToTheMiddleAndShowsThePlayersLevel()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var icon = Node.Root.GetComponentInChildren<BoardWeekTaskStripIcon>()!.StarImage.Node;
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        var levelPopup = PopupManager.FindActivePopup()!.Node;
        // This has to be checked before the game runs on, because the popup leaves its icon during
        // the following second.
        AssertPopupIsAtItsIcon();
        game.RunFor(1);
        AssertPopupIsInTheMiddle();
        AssertPlayersLevelIsInView();

        void AssertPopupIsAtItsIcon()
        {
            var distanceFromIcon = Vector2.Distance(icon.WorldPosition, levelPopup.WorldPosition);
            Assert.Equal(0, distanceFromIcon, 0.01f);
        }

        // Only the horizontal position is compared, in screen pixels and with a tolerance of one
        // pixel.
        void AssertPopupIsInTheMiddle() => Assert.Equal(Screen.Width / 2, Camera.WorldToScreen(levelPopup.WorldPosition).X, 1f);

        void AssertPlayersLevelIsInView()
        {
            // The player's own level is the last in the list.
            var list = levelPopup.GetComponentInChildren<ScrollView>()!;
            var playersLevel = list.Content.Children[^1];
            // The centre of the last row must lie within the visible list, so the list has to be
            // scrolled to its end if it is longer than the view.
            Assert.True(list.Node.ContainsWorldPoint(playersLevel.WorldRect.Center), "The player's own level is not in view");
        }
    }

    [Fact]
    public void PopupsForTheHomeScreenDoNotOpenOnTheEventBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);

        AddDuePopupForHomeScreen();
        // The progress popup is still open, so this one has to wait. It opens after the first call
        // of CloseTopPopup. The second call would give the news popup its chance to open.
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
        CloseTopPopup();
        Assert.Equal(nameof(EnergyPopup), game.PopupName);
        CloseTopPopup();
        Assert.Equal("none", game.PopupName);
        Assert.True(game.AcceptsInput);

        // The request is due each time the game asks, and the test fails as soon as the game tries
        // to open it on this board.
        static void AddDuePopupForHomeScreen() =>
            PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() =>
                new(PopupPriority.News, () => Assert.Fail("This popup belongs to the home screen")) { RequiredScreen = ScreenType.Meta }
            );

        void CloseTopPopup()
        {
            game.PressKey(Key.Escape);
            // The time must be enough for the popup to close and for a waiting one to open,
            // because the assertions follow directly.
            game.RunFor(1.5f);
        }
    }

    /// <summary>The chest exists only on the main board.</summary>
    [Fact]
    public void TheItemTreeShowsTheContentsOfAChestOnTheEventBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        ItemTreePopup.Open(new(ItemSetIDs.PinkChest, 1));
        const ItemTreeCellsPanel.CellContentType ContentsOfChest = ItemTreeCellsPanel.CellContentType.Creation;
        Assert.Contains(PopupManager.FindActivePopup()!.Node.GetComponentsInChildren<ItemTreeCellsPanel>(), panel =>
            panel.Content == ContentsOfChest
        );
    }
}
