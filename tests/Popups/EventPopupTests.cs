/*
 * Follows the popups of an event board through one running game, from the icon in the task strip
 * to the item tree. The steps build on each other: the ladder opens first, two more popups are
 * queued behind it, and Escape then works through what may open there.
 */
using Tests.BoardWeeksTests;

namespace Tests.PopupsTests;

public class EventPopupTests
{
    [Fact]
    public void The_ladder_flies_out_at_the_players_level_and_only_what_belongs_on_the_events_board_follows_it()
    {
        using var game = new EventPlay();
        game.Enter();
        var icon = Node.Root.GetComponentInChildren<BoardWeekTaskStripIcon>()!.StarImage.Node;
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        var ladder = PopupManager.FindActivePopup()!.Node;
        Assert.True(Vector2.Distance(icon.WorldPosition, ladder.WorldPosition) < 0.01f);
        game.RunFor(1);
        Assert.Equal(Screen.Width / 2, Camera.WorldToScreen(ladder.WorldPosition).X, 1f);
        var list = ladder.GetComponentInChildren<ScrollView>()!;
        Assert.True(list.Node.ContainsWorldPoint(list.Content.Children[^1].WorldRect.Center), "The player's own level is not in view");

        // Running this action on the event board fails the test, so the popup has to stay in the
        // queue.
        Teller.Add(() => new(PopupPriority.News, () => Assert.Fail("It belongs at home")));
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
        // The first Escape closes the ladder and lets the energy popup follow; the second must
        // leave no popup.
        foreach (var next in new[] { nameof(EnergyPopup), "none" })
        {
            game.PressKey(Key.Escape);
            game.RunFor(1.5f);
            Assert.Equal(next, game.PopupName);
        }
        Assert.True(game.AcceptsInput);

        // What a prize is goes for here, too.
        ItemTreePopup.Open(new(ItemSetIDs.PinkChest, 1));
        Assert.Contains(PopupManager.FindActivePopup()!.Node.GetComponentsInChildren<ItemTreeCellPanel>(), group =>
            group.Content == ItemTreeCellPanel.PanelContent.Creation
        );
    }
}
